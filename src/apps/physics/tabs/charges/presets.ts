/*
 * Offers the ready-made configurations and puts the chosen one in place of the list of charges.
 * The fields write to the saved preset, and `place` reads it, converts it and passes it to the
 * placing function of its kind. Faults and remarks share one live region, while the note below
 * describes the chosen kind. The button and the returned menu both go through `place`, so the same
 * checks hold for both.
 */
import { demand } from '../../../../domain/physics/checks.ts'
import {
  type PointCharge,
  placeChargeLine,
  placeChargePolygon,
  placeDipole,
  placeQuadrupole,
} from '../../../../domain/physics/electricity/electrostatics.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import {
  tgButton,
  tgError,
  tgFill,
  tgNote,
  tgRow,
  tgSection,
  tgTextField,
} from '../../../../kit/frames/tool-parts.ts'
import { readValue } from '../../../../kit/written-value.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { fire } from '../../../../shell/ui/text-field.ts'
import { bindControls } from '../../kit/controls.ts'
import { typedNumber } from '../../kit/format.ts'
import { setText } from '../../kit/readouts.ts'
import type { ChargesLab, Editor } from './editor.ts'
import { COULOMBS, LARGEST, PRESET_FIELDS, readChargeText, type Settings } from './settings.ts'

type Kind = Settings['preset']['kind']

/** Ready-made configurations, each centred on the origin. `onPlaced` shows one that has taken the place of the list. */
export function createPresetPanel(lab: ChargesLab, editor: Editor, onPlaced: () => void) {
  const { settings } = lab
  const { preset } = settings
  const controls = bindControls(PRESET_FIELDS, preset, () => lab.assign({}))
  const [note, remark] = [tgNote(''), h('div', { 'aria-live': 'polite' })]
  controls.watch(() => {
    setText(note, PRESETS[preset.kind].note)
    tgFill(remark)
  })
  // It is about the charges as they were placed. A fault stays until it is mended.
  lab.watch(() => remark.querySelector('.note') && tgFill(remark))

  // The kind is assigned first because it decides which fields are visible. An invalid radius
  // therefore does not stop a dipole, where that field is hidden.
  function place(kind = preset.kind) {
    controls.assign({ kind })
    const refused = [...el.querySelectorAll('[aria-invalid="true"]')].find((field) => field.checkVisibility())
    if (refused) return fire(refused, 'change') // which says why
    try {
      // The preset keeps q in the chosen unit, so 2 with µC becomes 2e-6 C here. The count may be
      // typed with decimals and is rounded on the next line: 3.6 gives 4 charges.
      const q = preset.q * COULOMBS[settings.unit]
      const charges = PRESETS[kind].place({ ...preset, q, n: Math.round(preset.n), alternate: preset.alt })
      // The test charge moves before the list is replaced, so whatever `editor.place` sets off
      // already finds it at its new position.
      if (preset.center) Object.assign(settings.test, centreOf(charges))
      editor.place(charges)
      // The remark has to follow the placing, since the lab's watcher above clears such notes. A y
      // other than 0 means that `centreOf` found a charge on the origin.
      if (preset.center && settings.test.y)
        tgFill(remark, tgNote('En el centro hay una carga: q₀ queda en el eje y.'))
      onPlaced()
    } catch (error) {
      tgFill(remark, tgError((error as Error).message))
      remark.scrollIntoView({ block: 'nearest' })
    }
  }

  // Without `kinds` the field is there for every configuration. The two fields for `n` edit the
  // same number under different labels, each keeping its own shown text.
  function field(key: 'q' | 'n' | 'R' | 'd' | 'L', label: () => string, ...kinds: Kind[]) {
    let shown = ''
    /** What was refused stays until it is mended. */
    function show() {
      const text = typedNumber(preset[key], 10)
      if (text !== shown) el.set(text)
      shown = text
    }
    // Gives false when the text is refused. For q the coulombs are turned back into the chosen
    // unit: `3n` with µC is 3e-9 C and is kept as 0.003.
    function read(text: string) {
      const { unit, len } = settings
      try {
        const value =
          key === 'q' ? readChargeText(text, unit) / COULOMBS[unit] : readValue(text, key === 'n' ? '' : len)
        // The lower limit is 1e-15 and is itself refused; the upper limit, 1e15, is accepted.
        demand(value !== null && value > 1 / LARGEST && value <= LARGEST, 'Escribe un número mayor que cero.')
        // With the shown text forgotten, `show` writes the number afresh even if it has not
        // changed, as when `4.0` replaces `4`.
        shown = ''
        controls.assign({ [key]: value })
      } catch (error) {
        tgFill(remark, tgError((error as Error).message))
        remark.scrollIntoView({ block: 'nearest' })
        return false
      }
    }
    const el = tgTextField(label(), '', read, { w: '74px' })
    // Some labels contain a unit, so a change from µC to nC must reach both the visible text and
    // the input's accessible name.
    lab.watch(() => {
      if (el.firstChild!.textContent !== label())
        el.firstChild!.textContent = el.querySelector('input')!.ariaLabel = label()
    })
    controls.watch(show)
    return controls.showWhen(() => !kinds.length || kinds.includes(preset.kind), unsaid(el))
  }

  const el = tgSection(
    'Configuraciones',
    h('.ph-choices', {}, unsaid(controls.segmented('kind', 'Configuración', () => {}))),
    tgRow(
      field('q', () => `q (${settings.unit})`),
      field('n', () => 'lados n', 'poly'),
      field('n', () => 'número de cargas', 'line'),
      field('R', () => `radio R (${settings.len})`, 'poly'),
      field('d', () => `separación d (${settings.len})`, 'dip', 'quad'),
      field('L', () => `longitud L (${settings.len})`, 'line'),
      controls.showWhen(
        () => preset.kind === 'poly',
        controls.checkbox('alt', 'Signos alternados', () => {}),
      ),
      controls.checkbox('center', 'q₀ en el centro', () => {}),
      // Not a primary button: the d-pad passes those over, and Enter does not stand for this one.
      tgButton('Colocar', place),
    ),
    remark,
    note,
  )
  return { el, menu: PRESET_FIELDS.kind.options.map(([kind, label]) => ({ label, run: () => place(kind) })) }
}

/** Where a charge sits on the centre there is no field to read: then it is the point as far above as the ends are beside. */
function centreOf(charges: readonly PointCharge[]) {
  // Distances of 2, 0 and 2 give the point (0, 2), and no zero among them gives the origin. A
  // single charge on the origin has a largest distance of 0, hence the fallback of 1.
  const distances = charges.map(({ x, y }) => Math.hypot(x, y))
  return { x: 0, y: distances.includes(0) ? Math.max(...distances) || 1 : 0 }
}

/**
 * The keys must match the options of `PRESET_FIELDS.kind`, by which `place` and the note look them
 * up.
 */
const PRESETS = {
  poly: {
    place: placeChargePolygon,
    note: 'Cargas iguales en los vértices: en el centro el campo se anula por simetría (con signos alternados y n par desde 4, también).',
  },
  dip: { place: placeDipole, note: '−q y +q separadas d; el momento p = q·d va de −q a +q.' },
  quad: {
    place: placeQuadrupole,
    note: 'Cuadrupolo lineal +q, −2q, +q: carga neta y dipolo nulos; el campo lejano cae como 1/r⁴.',
  },
  line: {
    place: placeChargeLine,
    note: 'n cargas iguales repartidas en un segmento: se parece a una línea cargada cuando n crece.',
  },
}
