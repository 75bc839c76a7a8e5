import { readNumber } from '../../../engines/typed/numbers.ts'
import { shortcuts } from '../../../kit/frames/d-pad.ts'
import {
  formAndFigure,
  type TgApi,
  tgCheckbox,
  tgError,
  tgFill,
  tgPlayButton,
  tgRow,
  tgSlider,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { createPlotBox } from '../../../kit/plot/plot-box.ts'
import { attachPanZoom } from '../../../kit/plot/plot-canvas.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconFit } from '../../../shell/ui/icons.ts'
import {
  expandAt,
  hasPolynomial,
  readFunction,
  type TaylorFunction,
  type TaylorModel,
} from '../approximation/model.ts'
import type { TaylorAppState } from '../state.ts'
import { createTaylorPanel } from './panel.ts'
import { fitAround, isOnCentre, paintError, paintPolynomials } from './plots.ts'

const LAST_ANIMATED_DEGREE = 20

/** The Taylor tab: a function, its polynomials about a centre that can be dragged, and their error. */
export function createTaylorView(api: TgApi<TaylorAppState>) {
  const { ctx, persist } = api
  const { t } = api.state
  let fn: TaylorFunction | null = null
  let model: TaylorModel | null = null
  let isDragging = false
  let animation = 0
  let panelTimer = 0

  const main = createPlotBox('Función y polinomios de Taylor')
  const errors = createPlotBox('Error absoluto')
  const panel = createTaylorPanel(api, rebuild)
  const alert = h('div')
  const formula = tgTextField('f(x) =', t.expr, (text) => text && text !== t.expr && setExpr(text), {
    wide: true,
    title: 'Función f(x)',
  })
  const centre = tgTextField('a =', '', typeCentre, { title: 'Centro a', w: '5.5em' })
  const play = tgPlayButton(
    { play: 'Animar: aumentar N (Enter)', pause: 'Pausar la animación (Enter)' },
    togglePlay,
  )
  const degreeSlider = tgSlider('N', t.N, 1, 30, 1, setDegree)
  const centreSlider = tgSlider('a', t.a, -5, 5, 0.05, dragCentre, (a) => String(rounded(a, 3)))
  const centreRange = centreSlider.control as HTMLInputElement
  degreeSlider.control!.ariaLabel = 'Grado N (▲▼)'
  centreRange.ariaLabel = 'Centro a (◀▶)'
  centreRange.addEventListener('change', dropCentre)
  const fitButton = iconButton(iconFit, 'Encuadrar la vista')
  fitButton.addEventListener('click', () => rebuild({ fit: true }))
  const option = (label: string, field: 'showAll' | 'log') =>
    tgCheckbox(label, t[field], (isOn) => {
      t[field] = isOn
      redraw()
    })

  const { vp } = main.plot
  vp.assign(t.view)
  const detach = attachPanZoom(main.canvas, vp, {
    redraw,
    onHandle: (px, py) => model !== null && isOnCentre(model, vp, px, py),
    onHandleMove(px) {
      main.canvas.style.cursor = 'ew-resize'
      dragCentre(rounded(vp.toWorldX(px), 2))
    },
    onHandleEnd: dropCentre,
  })
  // The error plot takes its view from the main one, which a new size may have changed.
  const sizes = new ResizeObserver(() => model && redraw())
  sizes.observe(main.canvas)

  function rebuild({ fit = false } = {}) {
    try {
      fn ??= readFunction(t.expr)
      model = expandAt(fn, t.a)
      const lacking = `f no tiene polinomio de Taylor de grado ${t.N} en a = ${centreText()}: ahí no está definida o no es derivable tantas veces.`
      tgFill(alert, !hasPolynomial(model, t.N) && tgError(lacking))
      if (fit) fitAround(main.plot, model)
    } catch (error) {
      model = null
      tgFill(alert, tgError((error as Error).message || 'Expresión no válida.', formula))
    }
    degreeSlider.set(t.N)
    const reach = Math.max(5, Math.ceil(Math.abs(t.a) + 1))
    // A range that grew under the finger would run away with it.
    if (!isDragging) Object.assign(centreRange, { min: -reach, max: reach })
    centreSlider.set(t.a)
    if (document.activeElement !== centre.control) centre.set(centreText())
    redraw()
    panel.forget({ isBusy: true })
    clearTimeout(panelTimer)
    panelTimer = window.setTimeout(() => panel.update(model), isDragging ? 160 : 30)
  }

  function redraw() {
    if (model) {
      main.plot.draw(paintPolynomials(model, t))
      paintError(model, t, errors.plot, vp)
      t.view = vp.toJSON()
    } else for (const { plot } of [main, errors]) plot.draw(() => {})
    persist()
  }

  function setExpr(text: string) {
    t.expr = text
    fn = null
    rebuild({ fit: true })
  }

  function setDegree(degree: number) {
    t.N = Math.max(1, Math.min(30, degree))
    rebuild()
  }

  const centreText = () => t.typedCentre || String(rounded(t.a, 4))

  function setCentre(a: number, typed = '') {
    Object.assign(t, { a, typedCentre: typed })
    if (a < Math.min(...t.interval) || a > Math.max(...t.interval))
      t.interval = [rounded(a - 1, 6), rounded(a + 1, 6)]
    rebuild({ fit: !isDragging && (a < vp.xmin || a > vp.xmax) })
  }

  function typeCentre(text: string) {
    const a = readNumber(text)
    if (a === null) ctx.toast('a debe ser un número.', 'error')
    else if (text !== centreText()) setCentre(a, text)
  }

  function dragCentre(a: number) {
    isDragging = true
    if (a !== t.a) setCentre(a)
  }

  function dropCentre() {
    isDragging = false
    main.canvas.style.cursor = ''
    rebuild()
  }

  function togglePlay() {
    if (stop()) return
    if (t.N >= LAST_ANIMATED_DEGREE) setDegree(1)
    play.set(true)
    animation = window.setInterval(() => {
      setDegree(t.N + 1)
      if (t.N >= LAST_ANIMATED_DEGREE) stop()
    }, 650)
  }

  /** False when nothing was running. */
  function stop(): boolean {
    if (!animation) return false
    clearInterval(animation)
    animation = 0
    play.set(false)
    return true
  }

  const figure = h('.plot-pair', {}, main.el, errors.el)
  return {
    el: formAndFigure({
      form: [
        h('.tay-inputs', {}, formula, centre),
        alert,
        h(
          'div',
          {},
          h('.tg-player', {}, play, degreeSlider),
          h('.tg-player', {}, fitButton, centreSlider),
          tgRow(option('T₁…Tɴ', 'showAll'), option('Error log', 'log')),
        ),
      ],
      figure,
      details: panel.el,
    }),
    /** What is typed in a section of the panel is answered there. */
    get answer() {
      return panel.el.contains(document.activeElement) ? undefined : panel.el
    },
    render: () => rebuild({ fit: !t.view }),
    handleKey: shortcuts(figure, {
      up: () => setDegree(t.N + 1),
      down: () => setDegree(t.N - 1),
      right: () => setCentre(rounded(t.a + 0.1, 2)),
      left: () => setCentre(rounded(t.a - 0.1, 2)),
      enter: togglePlay,
      esc: stop,
    }),
    togglePlay,
    loadExpr(text: string) {
      Object.assign(t, { a: 0, typedCentre: '', interval: [-1, 1] })
      formula.set(text)
      setExpr(text)
      formula.scrollIntoView({ block: 'nearest' })
    },
    focusInput() {
      const input = formula.control as HTMLInputElement
      input.focus()
      input.select()
    },
    onHide() {
      stop()
      clearTimeout(panelTimer)
      panel.forget()
    },
    destroy() {
      detach()
      sizes.disconnect()
    },
  }
}

const rounded = (value: number, decimals: number) => Number(value.toFixed(decimals))
