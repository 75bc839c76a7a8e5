/*
 * Shows what the test charge meets, from a short summary down to a table and worked steps. `show`
 * probes the settings and fills the summary on each call, but rebuilds the details only when no
 * drag is going on. Without charges, or with the test charge on top of one, the details are hidden
 * and the summary says why.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { tgError, tgFill, tgNote, tgSection, tgTable } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatReadings } from '../../kit/format.ts'
import { headline } from '../../kit/outcome.ts'
import { withSwatch } from '../../kit/readouts.ts'
import { toneCss } from '../../kit/tones.ts'
import type { ChargesLab } from './editor.ts'
import { chargeName, chargeTone, formatCharge, type Probe, probe, type Settings } from './settings.ts'
import { coulombSteps } from './steps.ts'

/** The field, the force and the potential at the test charge: in short, charge by charge, and step by step. */
export function createResults({ settings, ...lab }: ChargesLab) {
  const [summary, table, units] = [h('.tg-out', { 'aria-live': 'polite' }), h('div'), tgNote('')]
  // `singular` is the index of the charge under the test charge and is negative when there is
  // none. An empty list has no parts and counts as undefined too.
  const isDefined = ({ field }: Probe) => field.parts.length > 0 && field.singular < 0
  // Probes the settings itself instead of relying on what `show` found. No steps are given where r
  // would be 0, as their formulas divide by it.
  const steps = lab.steps(() => {
    const found = probe(settings)
    return isDefined(found) ? coulombSteps(settings, found) : []
  })
  const details = h('.tg-out', {}, table, tgSection('Pasos: ley de Coulomb y superposición', steps.el, units))
  return {
    summary,
    details,
    /** During a drag only the summary keeps up; the rest fades until the release. */
    show(isDragging: boolean) {
      const found = probe(settings)
      tgFill(
        summary,
        summarize(settings, found),
        isDragging && isDefined(found) && tgNote('Suelta para ver los pasos.'),
      )
      // Set before the early return so that a drag fades the details and the call on release
      // restores them. In between, the table, units and steps keep their contents from before the
      // drag.
      details.style.opacity = isDragging ? '0.4' : ''
      if (isDragging) return
      details.hidden = !isDefined(found)
      tgFill(table, isDefined(found) && contributions(settings, found))
      const lengths = settings.len === 'm' ? 'metros' : 'cm (se pasan a metros: 1 cm = 0,01 m)'
      const factor = settings.unit === 'µC' ? '10⁻⁶' : '10⁻⁹'
      units.textContent = `Unidades SI: posiciones en ${lengths}, cargas en culombios (1 ${settings.unit} = ${factor} C). k = 8,9875517923×10⁹ N·m²/C².`
      steps.refresh()
    },
  }
}

/**
 * Rounds to two decimals, and `Number` drops trailing zeros: 45.678 becomes 45.68 and 90.00
 * becomes 90. NaN, an angle without direction, becomes a dash.
 */
const formatAngleDeg = (angle: number) =>
  Number.isNaN(angle) ? '—' : `${formatDecimal(Number(angle.toFixed(2)), 5)}°`

function summarize({ list, test }: Settings, { field, force }: Probe) {
  if (!list.length) {
    return tgNote(
      'No hay cargas. Elige «+ Añadir positiva» o «− Añadir negativa» y toca el plano, o coloca una configuración.',
    )
  }
  // Index 0 is a valid answer, so the comparison is with 0 and not for truth: otherwise the first
  // charge would be missed.
  if (field.singular >= 0) {
    return tgError(
      `q₀ está encima de ${chargeName(field.singular)}: ahí r = 0 y el campo no está definido. Mueve la carga de prueba.`,
    )
  }
  const sense = `${formatAngleDeg(force.angle)} (${test.q > 0 ? 'mismo sentido que E' : 'opuesta a E: q₀ < 0'})`
  // A zero force has no direction, so its angle is left out and F is followed directly by V.
  const readings = [
    `F = q₀·E = ${formatDecimal(force.F)} N`,
    ...(force.F > 0 ? [sense] : []),
    `V = ${formatDecimal(field.V)} V`,
  ]
  return [
    headline(
      field.zero
        ? 'E = 0 N/C en P'
        : formatReadings(`E = ${formatDecimal(field.E)} N/C`, `θ = ${formatAngleDeg(field.angle)}`),
    ),
    h('p', {}, formatReadings(...readings)),
    field.zero &&
      h(
        'p.verdict',
        { dataset: { ok: 'true' } },
        'Las contribuciones se anulan: el campo resultante es cero en P (por simetría), y la fuerza sobre q₀ también. El potencial NO tiene por qué ser cero.',
      ),
  ]
}

/**
 * The parts stand in the order of the list, which is how row, name, colour and charge are matched
 * by index. It needs a defined field.
 */
function contributions({ list, unit }: Settings, { field }: Probe) {
  // Serves both the parts and the total, which share these four values. The Σ row shows the size
  // of the resultant, not the sum of the column: two opposite fields of 5 N/C give 0.
  const vector = ({ E, Ex, Ey, angle }: Record<'E' | 'Ex' | 'Ey' | 'angle', number>) => [
    ...[E, Ex, Ey].map((value) => formatDecimal(value)),
    formatAngleDeg(angle),
  ]
  return tgTable(
    ['Carga', 'q', 'r (m)', '|Eᵢ| (N/C)', 'Eᵢₓ', 'Eᵢᵧ', 'θᵢ'],
    [
      ...field.parts.map((part, at) => [
        withSwatch(chargeName(at), toneCss(chargeTone(at))),
        formatCharge(list[at]!.q, unit),
        formatDecimal(part.r),
        ...vector(part),
      ]),
      [withSwatch('Σ', toneCss('accent')), '', '', ...vector(field).map((text) => h('b', {}, text))],
    ],
  )
}
