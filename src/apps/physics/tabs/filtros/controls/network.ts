/*
 * Builds the picker of basic networks and the editor of their values. Both are bound to one state,
 * in which each value is kept as the text typed. A slider writes such text, and a watcher reads
 * the text back to show the value and place the slider, so field, slider and buttons meet in the
 * same state. The sliders work on powers of ten.
 */
import { isPositive } from '../../../../../domain/physics/checks.ts'
import { formatEngineering } from '../../../../../domain/physics/electricity/electric-values.ts'
import { capitalized } from '../../../../../engines/text/wording.ts'
import { saidAs, unsaid } from '../../../../../kit/frames/given.ts'
import { tgButton, tgNote, tgRow } from '../../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../../shell/ui/dom.ts'
import { sliderFields } from '../../../../../shell/writing/slider.ts'
import { bindControls, type Controls } from '../../../kit/controls.ts'
import { setText } from '../../../kit/readouts.ts'
import {
  NETWORK_IDS,
  PassiveNetworkTable,
  readNetworkValue,
  VALUE_NOUNS,
  type ValueKey,
} from '../circuits/networks.ts'
import { formatInputValue, type PartKind, UNITS } from '../numbers.ts'
import { type BasicNetworkState, NETWORK_FIELDS } from '../settings.ts'
import { type FilterLab, stack } from '../views/view.ts'

/** The choice of a basic network, and the sliders and fields of its values. */
export function networkControls({ settings: { basico }, persist }: FilterLab, changed: () => void) {
  const bound = bindControls(NETWORK_FIELDS, basico, persist)
  // The state is written before changed is called, so that the listener sees the new values. The
  // two buttons of the editor use it, and so can the caller.
  function set(changes: Partial<BasicNetworkState>) {
    bound.assign(changes)
    changed()
  }
  // A Set keeps the order of first appearance, so the groups follow the order of
  // PassiveNetworkTable.
  const groups = [...new Set(NETWORK_IDS.map((id) => PassiveNetworkTable[id].grupo))].map((grupo) => {
    const members = NETWORK_FIELDS.red.options.filter(([id]) => PassiveNetworkTable[id].grupo === grupo)
    // Each group gets its own row of buttons, but all the rows write the same field, red.
    return h(
      'div',
      {},
      h('.tg-lab', {}, grupo),
      saidAs(bound.segmented('red', grupo, changed, members), { name: 'Red' }),
    )
  })
  // Rs and RL, the keys of more than one letter, belong to every network. For rcLP the editor
  // shows R, C, Rs and RL, and hides L.
  const isUsed = (key: ValueKey) =>
    key.length > 1 || PassiveNetworkTable[basico.red].usa.includes(key as PartKind)
  // The fields appear in the order of the keys of DECADES.
  return {
    set,
    picker: h('.fl-pila.fl-redes.ph-choices', { role: 'group', 'aria-label': 'Filtro básico' }, groups),
    editor: stack(
      (Object.keys(DECADES) as ValueKey[]).map((key) =>
        bound.showWhen(() => isUsed(key), logValueControl(bound, basico, key, changed)),
      ),
      tgRow(
        tgButton('Fuente ideal', () => set({ Rs: '0' }), { title: 'Fuente ideal: Rs = 0' }),
        tgButton('Sin carga', () => set({ RL: '' }), { title: 'Quitar la resistencia de carga' }),
        bound.checkbox('corriente', 'Puntos de corriente', changed),
      ),
      tgNote(
        'Escribe con prefijo (4,7k, 100n, 10m) o mueve el deslizador (escala logarítmica). Rs = 0 es una fuente ideal; RL vacía es «sin carga».',
      ),
    ),
  }
}

/** The ends of each slider, as powers of ten. */
const DECADES: Record<ValueKey, [number, number]> = {
  R: [0, 6],
  L: [-6, 1],
  C: [-12, -3],
  Rs: [0, 5],
  RL: [0, 6],
}

/** An ideal source, and no load. */
const EMPTY: Partial<Record<ValueKey, string>> = { Rs: '0', RL: '∞' }

function logValueControl(
  bound: Controls<typeof NETWORK_FIELDS>,
  state: BasicNetworkState,
  key: ValueKey,
  changed: () => void,
) {
  const [min, max] = DECADES[key]
  // The first letter is enough: Rs and RL are resistances and share the unit of R.
  const unit = UNITS[key[0] as PartKind]
  const noun = capitalized(VALUE_NOUNS[key])
  const slider = unsaid(
    h('input.tg-range', {
      type: 'range',
      min,
      max,
      step: 0.01,
      'aria-label': `${noun}: deslizador`,
    }),
  )
  const reading = h('span.tg-sval')
  // The text the slider wrote last, by which the watcher tells a drag from any other change.
  let dragged: string | undefined
  slider.oninput = () => {
    // The position is an exponent: −7 stands for 1e-7. A step of 0.01 changes the value by about
    // 2.3 %. The text is noted before it is assigned, so that the watcher can recognise it.
    dragged = formatInputValue(10 ** slider.valueAsNumber)
    bound.assign({ [key]: dragged })
    changed()
  }
  bound.watch(() => {
    const value = attempt(key, state[key])
    // Only Rs can be read as 0 and only RL as Infinity, so the two wordings need no look at the
    // key.
    setText(
      reading,
      value === 0 ? 'ideal (0 Ω)' : value === Infinity ? 'sin carga' : formatEngineering(value, unit, 3),
    )
    // Otherwise the thumb would be placed anew from the text while the user is dragging it.
    if (state[key] === dragged) return
    dragged = undefined
    // 1 kΩ lies at 3. Without a logarithm to take, RL goes to the right end, the nearest to no
    // load, and the others to the left. The range input clamps a value beyond its ends, while the
    // text stays as typed.
    slider.value = String(isPositive(value) ? Math.log10(value) : key === 'RL' ? max : min)
  })
  const field = bound.textField(key, `${key} (${unit})`, changed, {
    title: `${noun} (${unit})`,
    placeholder: EMPTY[key],
  })
  saidAs(field, { value: () => (state[key].trim() ? undefined : (EMPTY[key] ?? '')) })
  sliderFields.set(slider, field.querySelector('input')!)
  return h('.fl-des', {}, field, h('.slider', {}, slider, reading))
}

/**
 * Half-typed or refused text gives NaN, so that the watcher does not throw while the user writes.
 */
function attempt(key: ValueKey, text: string): number {
  try {
    return readNetworkValue(key, text)
  } catch {
    return Number.NaN
  }
}
