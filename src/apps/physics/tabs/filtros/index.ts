/*
 * Builds the filters tab and keeps its views in step with its settings. Each refresh computes one
 * filter, from a basic network or from a design, and shares it through `filter`; the frequency
 * chart redraws from it, and the folds are first expired and later caught up one by one. Changes
 * from the controls are gathered into an animation frame, while examples and menu entries refresh
 * at once.
 */
import './style.css'
import { unsaid } from '../../../../kit/frames/given.ts'
import { tgError, tgExamples, tgFill, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { toolIndex } from '../../../../kit/tool-list.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { isTextField } from '../../../../shell/ui/text-field.ts'
import { defineTab } from '../../kit/lab.ts'
import { analyzeBasicNetwork } from './circuits/network-analysis.ts'
import { NETWORK_IDS, PassiveNetworkTable } from './circuits/networks.ts'
import { designControls } from './controls/design.ts'
import { networkControls } from './controls/network.ts'
import { designFilter } from './designer/design.ts'
import { EXAMPLES } from './examples.ts'
import { FILTER_FIELDS } from './settings.ts'
import { createBodeView } from './views/bode.ts'
import { createCircuitView } from './views/circuit.ts'
import { createDigitalFilterView } from './views/digital.ts'
import { basicNetworkSummary, createNetworkFigure } from './views/network.ts'
import { createPoleZeroView } from './views/poles.ts'
import { createSignalView } from './views/signal.ts'
import { createStepsView } from './views/steps.ts'
import { createTimeResponseView } from './views/time.ts'
import { createFold, type Filter, stack, warningNote } from './views/view.ts'

/** How long the controls must be still before the slow views follow. */
const REST_MS = 140

export default defineTab('filtros', FILTER_FIELDS, (lab) => {
  const { settings, showWhen } = lab
  let filter: Filter | undefined
  // Handles of the waiting frame and timeout; a `frame` of 0 means that no refresh is due.
  let [frame, timer] = [0, 0]

  const bode = createBodeView(lab)
  const figure = createNetworkFigure(lab)
  const network = networkControls(lab, changed)
  const [remarks, summary] = [stack(), h('.fl-pila.fl-datos')]
  const numbers = h('.tg-out', {}, summary)
  const poles = createFold('Polos y ceros', () => createPoleZeroView(lab))
  const time = createFold('Respuesta en el tiempo', (again) => createTimeResponseView(lab, again))
  const circuit = createFold('Circuito', () => createCircuitView(settings))
  const digital = createFold(
    'Versión digital (IIR o FIR)',
    (again) => createDigitalFilterView(lab, again),
    false,
  )
  const signal = createFold('Una señal a través del filtro', (again) =>
    createSignalView(lab, () => {
      // The digital view is expired as well as the signal's own, because its warnings depend on
      // the signal, though the filter has not changed.
      again()
      // It warns of the components that would alias.
      digital.expire(filter)
      digital.catchUp()
    }),
  )
  const steps = createFold('Paso a paso', () => createStepsView(lab))
  const folds = [poles, time, circuit, signal, digital, steps]
  const redrawBode = () => bode.pon(filter)
  // Wrapped in arrow functions so that `follow` can queue them alongside `redrawBode`.
  const catchUps = folds.map(({ catchUp }) => catchUp)

  function refresh() {
    try {
      // Both paths may throw on bad input. The message then takes the place of the warnings, and
      // `filter` becomes undefined, so no view goes on showing the previous filter as if it
      // matched the form.
      filter = settings.modo === 'basico' ? analyzeBasicNetwork(settings.basico) : designFilter(settings)
      tgFill(remarks, filter.avisos.map(warningNote))
    } catch (error) {
      filter = undefined
      tgFill(remarks, tgError((error as Error).message))
    }
    // Only the result for a basic network has a `basico` key; for a design or an error the figure
    // and the summary receive undefined.
    const analysis = filter && 'basico' in filter ? filter : undefined
    figure.pon(analysis)
    tgFill(summary, analysis && basicNetworkSummary(analysis))
    // Must come before `follow`: it stops the chain of the previous refresh, whose handle the new
    // timeout would overwrite, and marks the folds with the new filter.
    rest()
    if (!analysis) return follow([redrawBode, ...catchUps], 0)
    // Only a basic network has sliders. The charts in sight follow their every move, and the rest waits.
    redrawBode()
    // These two are caught up within the same frame if visible, yet stay in the queue below, which
    // serves them when they are not.
    for (const fold of [poles, time]) if (fold.isInSight()) fold.catchUp()
    follow(catchUps, REST_MS)
  }

  /** Each in a task of its own. */
  function follow([next, ...later]: (() => unknown)[], delay: number) {
    // The list shrinks by one at each step and an empty one ends the chain. Only one timeout is
    // pending at a time, so clearing `timer` stops everything after it; the first waits `delay`,
    // the others 10 ms.
    if (!next) return
    timer = window.setTimeout(() => {
      next()
      follow(later, 10)
    }, delay)
  }
  function changed() {
    // However many changes arrive before the next frame, one refresh answers them all, reading the
    // settings as they stand by then.
    frame ||= requestAnimationFrame(refresh)
  }
  /** Drops all that is waiting or under way. */
  function rest() {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
    // Without this reset `changed` would take the old handle for a pending frame and never ask for
    // another.
    frame = 0
    for (const fold of folds) fold.expire(filter)
  }
  // No frame or timeout may outlive the tab and draw into removed elements.
  lab.onDestroy(rest)

  const entry = (label: string, apply: () => void) => ({
    label,
    // Settings go in first, then a direct refresh computes from them, so the chart is already
    // redrawn when it scrolls into view.
    run() {
      apply()
      refresh()
      bode.main.scrollIntoView({ block: 'nearest' })
    },
  })
  // The example is spread last, so it can override these defaults: the Chebyshev and Bessel one
  // turns `comparar` back on, while the others clear a comparison left by an earlier design.
  const examples = EXAMPLES.map(([label, example]) =>
    entry(label, () => lab.assign({ modo: 'diseno', comparar: false, redondeo: false, ...example })),
  )
  // The circuit and its values are what one designs a filter for.
  const index = toolIndex({
    Circuito: circuit.el,
    Polos: poles.el,
    Tiempo: time.el,
    Señal: signal.el,
    Digital: digital.el,
    Pasos: steps.el,
  })
  const inMode = (mode: typeof settings.modo, el: HTMLElement) => showWhen(() => settings.modo === mode, el)
  const form = stack(
    inMode('diseno', designControls(lab, changed)),
    inMode('basico', stack(network.picker, figure.el, network.editor)),
    remarks,
    inMode('diseno', index),
  )
  const frequency = stack(
    bode.el,
    tgRow(
      lab.checkbox('fase', 'Fase', redrawBode),
      inMode('diseno', lab.checkbox('plantilla', 'Plantilla', redrawBode)),
      lab.checkbox('asintota', 'Asíntota', redrawBode),
      lab.checkbox('retardo', 'Retardo de grupo', redrawBode),
    ),
  )
  frequency.classList.add('fl-bode', 'tg-out')
  // A basic network is answered by its numbers.
  lab.watch(() => {
    // With a second argument `toggle` sets the class to that condition and returns it, so the
    // removal runs only in basic mode.
    if (frequency.classList.toggle('is-form', settings.modo === 'basico'))
      frequency.querySelector('.given')?.remove()
  })

  return {
    content: h(
      '.fl-pila.fl-raiz',
      {},
      h('.fl-modo', {}, unsaid(lab.segmented('modo', 'Modo', changed))),
      inMode('diseno', tgExamples(examples)),
      h('.fl-par', {}, form, frequency),
      inMode('basico', numbers),
      h('.fl-par', {}, poles.el, time.el),
      inMode('diseno', circuit.el),
      signal.el,
      inMode('diseno', digital.el),
      steps.el,
    ),
    // The chart doesn't say with which source and load.
    answer: () => (settings.modo === 'basico' && isTextField(document.activeElement) ? numbers : bode.main),
    render: refresh,
    onHide: rest,
    compute: refresh,
    // Enter in a field of a view only hands its text over: the filter stays, and so does the page.
    handleKey({ action }) {
      // Other keys, and Enter outside a text field of a block, return false as not handled here.
      const field = document.activeElement
      if (action !== 'enter' || !field?.matches('.fl-bloque input[type=text]')) return false
      // Setting off `change` by hand commits the text without moving the focus; it bubbles so that
      // listeners on enclosing elements hear it too.
      field.dispatchEvent(new Event('change', { bubbles: true }))
      return true
    },
    menu: () => [
      { label: 'Ejemplos de diseño', children: examples },
      {
        label: 'Filtro básico',
        children: NETWORK_IDS.map((red) =>
          entry(PassiveNetworkTable[red].nombre, () => {
            // Leaves design mode as well, or the refresh that `entry` runs next would still
            // compute the design.
            lab.assign({ modo: 'basico' })
            network.set({ red })
          }),
        ),
      },
    ],
  }
})
