/*
 * Builds the regression screen and keeps form, drawing, summary and foldable sections in step with
 * one session. A changed setting goes through `refit`, which saves, rebuilds the controls and asks
 * for a fit; the session's callback then redraws the results. Changed lists go through `render`,
 * which first forgets the example's name. A drag takes a shorter way: at most one quick fit per
 * animation frame, a summary at intervals, and sections that wait for the drop.
 */
import { oversize } from '../../../engines/text/line-size.ts'
import { formAndFigure } from '../../../kit/frames/answer.ts'
import { type Children, fold } from '../../../kit/frames/controls.ts'
import { createStepList } from '../../../kit/steps.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { countTogether } from '../data/lists.ts'
import { refill, toolButton } from '../parts/controls.ts'
import { busyNote, errorNote, note } from '../parts/report.ts'
import { shownPair } from '../state.ts'
import { type StatsApi, type StatsTab, UNDO_HINT } from '../tab.ts'
import { RegressionCanvas } from './canvas.ts'
import { fitControls, viewTools } from './controls.ts'
import type { RegressionExample } from './examples.ts'
import { anovaSection, coefficientTable, fitEquation, fitFigures, modelComparison } from './report.ts'
import { createSession } from './session.ts'
import { procedureSteps } from './steps.ts'
import { derivedQuantityBox, predictionBox } from './uses.ts'

/** Typesetting the summary costs more than the fit, and nobody reads it sixty times a second. */
const SUMMARY_PAUSE_MS = 100
const [COMPARISON, COEFFICIENTS] = ['Comparación de modelos', 'Coeficientes e inferencia']

export function RegressionTab(api: StatsApi): StatsTab & { sendToGraph(): Promise<void> } {
  const { state, persist, ctx } = api
  const settings = state.reg
  const [form, tools, prediction, sections] = [h('.form'), h('.row'), h('div'), h('div')]
  const [summary, figures] = [h('.sta-stack', { 'aria-live': 'polite' }), h('div')]
  const section = createSections(COMPARISON, COEFFICIENTS)
  let frame = 0
  let summaryTimer: ReturnType<typeof setTimeout> | undefined

  // `canvas` is declared further down. That works because `createSession` only keeps this
  // callback, and calls it in answer to `fit`.
  const session = createSession(api, (quick) => {
    canvas.draw(session.points(), session.fits.ranked)
    // `??=` keeps a timer that is already running. Outcomes at 0, 16 and 32 ms share one summary
    // at 100 ms; restarting the timer each time would hold the summary back until the drag paused.
    if (quick) summaryTimer ??= setTimeout(showSummary, SUMMARY_PAUSE_MS)
    else {
      showSummary()
      showSections()
    }
  })
  const afterwards =
    <Place extends unknown[]>(edit: (...place: Place) => void) =>
    (...place: Place) => {
      edit(...place)
      render()
    }
  const canvas = RegressionCanvas(settings, {
    move(...place) {
      session.move(...place)
      // Each move is written to the lists at once, but moves within the same frame share one fit,
      // which reads the latest position.
      frame ||= requestAnimationFrame(() => {
        frame = 0
        session.fit(true)
      })
    },
    // The moves changed the state without calling `persist`. The drop saves it and asks for the
    // full fit, which is also the first one when the session has too many points to refit during
    // the drag.
    drop: () => render(),
    add: afterwards(session.add),
    remove: afterwards(session.remove),
  })

  function showSummary() {
    // A full outcome may arrive while a drag's timer is pending, and this spares a second summary.
    // The handle must become undefined again, or `??=` would never start another timer.
    clearTimeout(summaryTimer)
    summaryTimer = undefined
    const { ranked, error, isBusy } = session.fits
    const [best] = ranked
    const { x, y } = shownPair(state, settings)
    const { remarks } = countTogether(state, [x, y], true)
    const prompt = `Escribe datos en ${x} (x) y ${y} (y), o carga un ejemplo.`
    refill(
      summary,
      isBusy && busyNote(),
      error && [errorNote(error), !session.points().x.length && note(prompt)],
      best && [...remarks.map(note), fitEquation(ctx, best)],
    )
    refill(figures, best && fitFigures(ctx, best))
  }

  function showSections() {
    const { fits } = session
    const [best] = fits.ranked
    refill(prediction, best && section('Predicción', () => predictionBox(api, best)))
    if (!best) return refill(sections)
    // Choosing a row of the comparison also ends the comparison, so its section is gone after the
    // next fit.
    const choose = (model: string) => {
      Object.assign(settings, { model, compare: false })
      refit()
    }
    refill(
      sections,
      settings.compare && section(COMPARISON, () => modelComparison(fits, choose)),
      section(COEFFICIENTS, () => coefficientTable(best)),
      section('ANOVA', () => anovaSection(ctx, best)),
      section('Procedimiento', () => createStepList(procedureSteps(best), ctx)),
      section('Magnitud derivada (propagación de la incertidumbre)', () => derivedQuantityBox(api, best)),
    )
  }

  function showTools() {
    const redraw = () => {
      persist()
      showTools()
      canvas.draw(session.points(), session.fits.ranked)
    }
    refill(tools, viewTools(settings, redraw))
  }

  function refit() {
    persist()
    refill(form, fitControls(state, session.example, refit, loadExample))
    showTools()
    // A quick fit still queued from a drag would start after the full one and take its place,
    // leaving the sections without their update. Since the cancelled callback can no longer reset
    // `frame`, it is set to 0 here; otherwise `||=` would block every later drag.
    cancelAnimationFrame(frame)
    frame = 0
    session.fit()
  }

  /** The lists may have changed. */
  function render() {
    // `session.load` counts the lists as the user's own only while this name is empty.
    // `loadExample` therefore calls `refit` directly, which keeps the name it has just set.
    session.example = ''
    refit()
  }

  function loadExample(example?: RegressionExample) {
    if (!example) return
    const isOwn = session.load(example)
    refit()
    ctx.toast(
      `Ejemplo «${example.n}» cargado en ${settings.x} y ${settings.y}. ${isOwn ? UNDO_HINT : example.t}`,
      'ok',
    )
  }

  async function sendToGraph() {
    // A fit may still be on its way, and its equation is the one to send.
    await session.ready
    const expr = session.fits.ranked[0]?.expr
    if (!expr) return ctx.toast('Primero ajusta un modelo.', 'error')
    const { x, y } = session.points()
    // The points (1, 2) and (2, 4) become `datos((1, 2), (2, 4))`. If that text is too long, only
    // the curve is sent.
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
      // A fit that is given up here is asked for again by `render` when the tab is next shown.
      session.cancel()
      canvas.cancelAdding()
    },
  }
}

/** Makes sections that are built when they are opened. Open ones stay open from one fit to the next. */
function createSections(...unfolded: string[]) {
  // Shared by all sections made here and keyed by title, so a section rebuilt after a fit finds
  // its state only under an unchanged title.
  const isOpen = new Map(unfolded.map((title) => [title, true]))
  return (title: string, build: () => Children): HTMLElement => {
    const body = h('.sta-stack')
    const el = fold(title, isOpen.get(title) ?? false, body)
    function follow() {
      isOpen.set(title, el.open)
      // The content is built once per element, at its first opening; folding and unfolding it
      // later reuses what is there.
      if (el.open && !body.firstChild) refill(body, build())
    }
    // Sections that start open are filled now, without waiting for a toggle.
    follow()
    el.addEventListener('toggle', follow)
    return el
  }
}
