/*
 * Joins the controls of the plate capacitor to its three views: the stage, the graph and the
 * results. Whatever alters a setting ends in `change`, which stores it, derives a new state and
 * shows that state in all three. The stage and the graph get `change` as well, so dragging in them
 * takes the same path as the sliders. `connect` is the one way to switch between battery and
 * isolated plates, as it must store the charge too.
 */
import { demand } from '../../../../domain/physics/checks.ts'
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { parseElectricValue } from '../../../../domain/physics/electricity/typed-values.ts'
import { formAndFigure } from '../../../../kit/frames/answer.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import {
  tgButton,
  tgRow,
  tgSection,
  tgSegmented,
  tgSlider,
  tgTextField,
} from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { typedNumber } from '../../kit/format.ts'
import { createPlateGraph } from './plate-graph.ts'
import { createPlateResults } from './plate-results.ts'
import { type CapacitorsLab, FIELDS, MOST_VOLTS, plateState, type Settings } from './settings.ts'
import { createPlateStage } from './stage.ts'

export function createPlateSection(lab: CapacitorsLab) {
  const { settings } = lab
  let state = plateState(settings)
  // Gives the isolated mode a charge to start from when none is stored. A stored 0 is kept, as
  // `??=` replaces only null and undefined.
  settings.Q ??= state.Q
  // `change` goes to the views before all of them exist, so they may keep it but not call it while
  // they are being created.
  const stage = createPlateStage(lab, state, change, connect)
  const graph = createPlateGraph(lab, state, change)
  const results = createPlateResults(lab.ctx)

  // The settings must be assigned before the state is derived from them. Without changes it just
  // recomputes and shows.
  function change(changes: Partial<Settings> = {}) {
    lab.assign(changes)
    state = plateState(settings)
    for (const view of [stage, graph, results]) view.show(state)
  }
  /** The plates keep the charge that they have when the battery is taken away. */
  function connect(modo: Settings['modo']) {
    change({ modo, Q: state.Q })
  }

  const mode = tgSegmented('Pila', FIELDS.modo.options, settings.modo, connect)
  // `connect` is also called from the menu, the stage and the button below, so the control has to
  // follow the setting.
  lab.watch(() => mode.set(settings.modo))
  const reconnect = tgButton('Volver a conectar la pila', () => connect('V'), {
    title: 'Cerrar el interruptor: la pila vuelve a fijar V',
  })
  // The last argument turns a shown number back into the stored one: 50 % becomes 0.5, and for the
  // side 10 cm becomes 0.1 m.
  const slab = lab.slider('f', 'Lámina dentro', change, (f) => `${Math.round(100 * f)} %`, inHundredths)
  const gap = lab.slider(
    'd',
    'Separación d',
    change,
    (d) => `${formatDecimal(1000 * d, 3)} mm`,
    (mm) => mm / 1000,
  )
  const side = lab.slider('l', 'Lado l', change, (l) => `${formatDecimal(100 * l, 3)} cm`, inHundredths)
  saidAs(slab, { name: 'Lámina' })
  saidAs(gap, { name: 'd' })
  saidAs(side, { name: 'l' })
  const [battery, voltage] = voltageControls(lab, (V) => change({ V }))
  const controls = h(
    '.ph-controls',
    {},
    // The line under the plates says the one, the answer the other.
    tgRow(unsaid(mode), unsaid(lab.select('mat', 'Dieléctrico', change))),
    tgRow(slab, gap, side),
    lab.showWhen(() => settings.modo === 'V', tgRow(battery, voltage)),
    lab.showWhen(() => settings.modo === 'Q', reconnect),
  )
  const layout = formAndFigure({
    form: controls,
    figure: h('.ph-scene', {}, stage.el, results.live),
    details: h(
      '.tg-out',
      {},
      results.panel,
      h('.ph-choices', {}, unsaid(lab.segmented('graf', 'Gráfica', change))),
      graph.el,
    ),
  })
  return {
    el: tgSection('Condensador de placas', layout),
    stage,
    numbers: results.capacitance,
    connect,
    refresh: () => change(),
    // A getter, because `state` is replaced at every change; a plain number would go stale.
    capacitance: () => state.C,
  }
}

const inHundredths = (shown: number) => shown / 100

/** A slider for the usual voltages, and a field for any other. */
function voltageControls({ ctx, settings, watch }: CapacitorsLab, onChange: (V: number) => void) {
  const slider = tgSlider('Pila V', settings.V, 0, 100, 0.5, onChange, (V) => `${formatDecimal(V)} V`)
  const field = tgTextField('V exacto (V)', '', read, { w: '96px' })
  // The limit is on the magnitude, so negative voltages pass. If the text is refused, the message
  // is shown as a toast, the setting stays and false is returned.
  function read(text: string) {
    try {
      const V = parseElectricValue(text, 'V')
      demand(Math.abs(V) <= MOST_VOLTS, 'Ese voltaje es demasiado grande.')
      onChange(V)
      return true
    } catch (error) {
      ctx.toast((error as Error).message, 'error')
      return false
    }
  }
  // Slider and field show the same setting, so a change through one must be written into the
  // other.
  watch(() => {
    slider.set(settings.V)
    field.set(typedNumber(settings.V))
  })
  return [saidAs(slider, { name: 'V' }), unsaid(field)] as const
}
