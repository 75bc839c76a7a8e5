import { pairClean } from '../../../domain/statistics/lists.ts'
import type { ModelComparison } from '../../../domain/statistics/regression/compare-models.ts'
import { oversize } from '../../../engines/text/line-size.ts'
import { formAndFigure } from '../../../kit/frames/answer.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { createLatest } from '../../../kit/latest.ts'
import { createStepList } from '../../../kit/steps.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { UNDO_HINT } from '../data/history.ts'
import { holdsOwnData } from '../data/lists.ts'
import { refill, toolButton } from '../parts/controls.ts'
import { busyNote, errorNote, note } from '../parts/report.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { RegressionCanvas } from './canvas.ts'
import { fitControls, viewTools } from './controls.ts'
import type { RegressionExample } from './examples.ts'
import { fitInWorker } from './fit-in-worker.ts'
import { fitPoints } from './fitting.ts'
import { addPoint, loadRegressionExample, movePoint, removePoint } from './point-edits.ts'
import { anovaSection, coefficientTable, fitEquation, fitFigures, modelComparison } from './report.ts'
import { procedureSteps } from './steps.ts'
import { derivedQuantityBox, predictionBox } from './uses.ts'

/** More points than these are fitted off the main thread, and not at all while one of them is being dragged. */
const FEW_POINTS = 200
/** Typesetting the summary costs more than the fit, and nobody reads it sixty times a second. */
const SUMMARY_PAUSE_MS = 100
const NO_FITS: ModelComparison = { ranked: [], failed: [] }
const [COMPARISON, COEFFICIENTS] = ['Comparación de modelos', 'Coeficientes e inferencia']

export function RegressionTab(api: StatsApi): StatsTab & { sendToGraph(): Promise<void> } {
  const { state, persist, ctx, history } = api
  const settings = state.reg
  const [form, tools, prediction, sections] = [h('.form'), h('.row'), h('div'), h('div')]
  const [summary, figures] = [h('.sta-stack'), h('div')]
  const unfolded = new Set([COMPARISON, COEFFICIENTS])
  const latest = createLatest()
  let fits = NO_FITS
  let fitting = Promise.resolve()
  let [exampleName, frame] = ['', 0]
  let isDragging = false
  let report: () => Children = () => null
  let reportTimer: ReturnType<typeof setTimeout> | undefined

  const canvas = RegressionCanvas(settings, {
    move(index, x, y) {
      if (!isDragging) history.keep()
      isDragging = true
      movePoint(state, index, x, y)
      frame ||= requestAnimationFrame(() => compute(true))
    },
    drop() {
      isDragging = false
      render()
    },
    add(x, y) {
      history.keep()
      addPoint(state, x, y)
      render()
    },
    remove(index) {
      history.keep()
      removePoint(state, index)
      render()
    },
  })
  const points = () => pairClean(state.lists[settings.x], state.lists[settings.y])

  /** A `quick` fit follows a drag: it starts from the last one, and renews only the summary. */
  function compute(quick = false) {
    cancelAnimationFrame(frame)
    frame = 0
    const { model, compare, degree, method } = settings
    const request = { ...points(), model, compare, degree, method, from: quick ? fits.ranked : undefined }
    const isLong = request.x.length > FEW_POINTS
    function show(found: ModelComparison, say: typeof report) {
      fits = found
      report = say
      canvas.draw(request, fits.ranked)
      if (quick) reportTimer ??= setTimeout(showSummary, SUMMARY_PAUSE_MS)
      else {
        showSummary()
        showSections()
      }
    }
    if (isLong && quick) return canvas.draw(request, fits.ranked)
    if (isLong) show(NO_FITS, busyNote)
    const prompt = `Escribe datos en ${settings.x} (x) y ${settings.y} (y), o carga un ejemplo.`
    fitting = latest.run(
      (signal) => (isLong ? fitInWorker(request, signal) : fitPoints(request)),
      (found) => show(found, () => fitEquation(ctx, found.ranked[0]!)),
      (error) => show(NO_FITS, () => [errorNote(error), !request.x.length && note(prompt)]),
    )
  }

  function showSummary() {
    clearTimeout(reportTimer)
    reportTimer = undefined
    refill(summary, report())
    refill(figures, fits.ranked[0] && fitFigures(ctx, fits.ranked[0]))
  }

  function showSections() {
    const [best] = fits.ranked
    refill(prediction, best && fold('Predicción', () => predictionBox(api, best), unfolded))
    if (!best) return refill(sections)
    const choose = (model: string) => {
      Object.assign(settings, { model, compare: false })
      refit()
    }
    refill(
      sections,
      settings.compare && fold(COMPARISON, () => modelComparison(fits, choose), unfolded),
      fold(COEFFICIENTS, () => coefficientTable(best), unfolded),
      fold('ANOVA', () => anovaSection(ctx, best), unfolded),
      fold('Procedimiento', () => createStepList(procedureSteps(best), ctx), unfolded),
      fold(
        'Magnitud derivada (propagación de la incertidumbre)',
        () => derivedQuantityBox(api, best),
        unfolded,
      ),
    )
  }

  function showTools() {
    const redraw = () => {
      persist()
      showTools()
      canvas.draw(points(), fits.ranked)
    }
    refill(tools, viewTools(settings, redraw))
  }

  function refit() {
    persist()
    refill(form, fitControls(state, exampleName, refit, loadExample))
    showTools()
    compute()
  }

  /** The lists may have changed. */
  function render() {
    exampleName = ''
    refit()
  }

  function loadExample(example?: RegressionExample) {
    if (!example) return
    const isOwn = !exampleName && holdsOwnData(state)
    history.keep()
    loadRegressionExample(state, example)
    exampleName = example.n
    refit()
    ctx.toast(
      `Ejemplo «${example.n}» cargado en ${settings.x} y ${settings.y}. ${isOwn ? UNDO_HINT : example.t}`,
      'ok',
    )
  }

  async function sendToGraph() {
    await fitting
    const expr = fits.ranked[0]?.expr
    if (!expr) return ctx.toast('Primero ajusta un modelo.', 'error')
    const { x, y } = points()
    const data = `datos(${x.map((at, i) => `(${at}, ${y[i]})`).join(', ')})`
    if (!oversize(data)) ctx.bus.emit('expr:plot', { expr: data, fit: true })
    ctx.bus.emit('expr:plot', { expr })
    ctx.bus.emit('app:open', { id: 'graph2d' })
    ctx.toast(`Enviado a Gráficas 2D: y = ${expr}`, 'ok')
  }

  const send = toolButton('Graficar en Gráficas 2D', sendToGraph, 'Enviar la curva ajustada al graficador')
  send.classList.add('primary')

  return {
    el: h(
      'div',
      {},
      // The equation comes first: a phone's drawing hides what is below.
      formAndFigure({
        form: [summary, prediction, form],
        figure: canvas.el,
        details: [tools, figures, send],
      }),
      sections,
    ),
    answer: summary,
    render,
    sendToGraph,
    onHide() {
      latest.cancel()
      canvas.cancelAdding()
    },
  }
}

/** A section that is built when it is opened. `unfolded` remembers the open ones from one fit to the next. */
function fold(title: string, build: () => Children, unfolded: Set<string>): HTMLElement {
  const body = h('.sta-stack')
  const el = h('details.fold', { open: unfolded.has(title) }, h('summary', {}, title), body)
  function follow() {
    if (el.open) unfolded.add(title)
    else unfolded.delete(title)
    if (el.open && !body.firstChild) refill(body, build())
  }
  follow()
  el.addEventListener('toggle', follow)
  return el
}
