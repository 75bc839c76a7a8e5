/*
 * Builds the third law's panel: a table that compares measured periods with a³, a log-log plot and
 * a calculator for a or T. The calculator hands each result, or null when it refuses one, to the
 * panel, which stores it and redraws the plot. Typing in a field first records which value is
 * given; the calculation then reads the settings, fills in the other value and shows the working.
 */
import {
  DAYS_PER_YEAR,
  orbitPeriod,
  orbitSemiMajorAxis,
  SOLAR_MASS,
} from '../../../../domain/physics/mechanics/orbit.ts'
import { bodyPeriod, KeplerBodyTable } from '../../../../domain/physics/mechanics/solar-system.ts'
import { clearFaults } from '../../../../kit/frames/answer.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import { tgError, tgFill, tgLatex, tgNote, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { selectOldValue } from '../../../../shell/writing/field.ts'
import { alignedLatex, formatFixed, measureLatex, operandLatex, typedNumber } from '../../kit/format.ts'
import type { Lab } from '../../kit/lab.ts'
import { withSwatch, wrappedTable } from '../../kit/readouts.ts'
import { bodyColor } from './bodies.ts'
import { type Orbit, periodPlot } from './period-plot.ts'
import { type FIELDS, formatOrbitNumber } from './settings.ts'

/** T² against a³: the table, its plot and a calculator. */
export function createPeriodsPanel(lab: Lab<typeof FIELDS>): HTMLElement {
  // Shared by the plot, which looks it up when drawing, and the calculator's callback, which
  // replaces it. Null means that no ring is drawn.
  let calculated: Orbit | null = null
  const plot = lab.plane({ style: lab.settings.styleLog, ...periodPlot(() => calculated) })
  plot.el.classList.add('kp-log')
  // The plot has to exist already, because the calculator starts a calculation while it is being
  // created.
  const calculator = createCalculator(lab, (orbit) => {
    calculated = orbit
    plot.redraw()
  })
  const rows = KeplerBodyTable.map((body) => {
    const [a, T] = [body.a, bodyPeriod(body)]
    const numbers = [a, T, T ** 2, a ** 3].map(formatOrbitNumber)
    // The period in the table is not derived from a, so this quotient is a comparison and not 1 by
    // construction.
    return [withSwatch(body.nombre, bodyColor(body)), formatFixed(T ** 2 / a ** 3, 4), ...numbers]
  })
  // The quotient first: it is the law, and the last columns lie out of sight in a narrow panel.
  const table = wrappedTable(['Cuerpo', 'T²/a³', 'a (UA)', 'T (años)', 'T²', 'a³'], rows)
  return h(
    '.tg-out',
    {},
    tgLatex(lab.ctx, LAW, true),
    table,
    tgNote(SOURCES),
    h('h4', {}, 'T² frente a a³ en escala log-log: una recta de pendiente 1 (la marca n del eje vale 10ⁿ)'),
    plot.el,
    h('h4', {}, 'Calculadora: escribe a o T (y la masa central, 1 = el Sol)'),
    calculator,
  )
}

function createCalculator(lab: Lab<typeof FIELDS>, onResult: (orbit: Orbit | null) => void) {
  const { settings } = lab
  const result = h('.kp-result', { 'aria-live': 'polite' })
  // Remembers the last of the two values typed. A later change of mass leaves `from` alone, so it
  // recalculates the other one: after typing a, a new M gives a new T.
  const edited = (from: 'a' | 'T') => () => {
    lab.assign({ from })
    calculate()
  }
  const fields = {
    // The formula shows which were given, and gives the other.
    a: unsaid(lab.textField('calcA', 'a (UA)', edited('a'), { w: '11ch' })),
    T: unsaid(lab.textField('calcT', 'T (años)', edited('T'), { w: '11ch' })),
    M: unsaid(lab.textField('calcM', 'M central (M☉)', calculate, { w: '11ch', placeholder: '1' })),
  }
  const row = tgRow(Object.values(fields))

  // Withdraws the previous orbit as well, so the plot does not go on showing a result that the
  // fields no longer give. A failure to load has no field to blame.
  function refuse(message: string, field?: HTMLElement) {
    tgFill(result, tgError(message, field?.querySelector('input') ?? undefined))
    onResult(null)
  }

  async function calculate() {
    // The reader of expressions is large, and nothing else in the lab needs it.
    reader ??= await import('../../../../kit/written-value.ts').catch(() => undefined)
    // A failed import leaves `reader` undefined, so the next edit tries again.
    if (!reader) return refuse('No se pudo cargar la calculadora. Inténtalo de nuevo.')
    clearFaults(row)
    // The settings are read after the wait, so a calculation that was held up by loading uses what
    // is in them by then.
    const { from } = settings
    // An empty mass means the Sun, as the placeholder shows.
    const mass = settings.calcM || '1'
    // Tried first in solar masses, then in kilograms. If neither can be read it becomes 0, which
    // is refused below.
    const M = reader.readValue(mass, 'M☉') ?? (reader.readValue(mass, 'kg') ?? 0) / SOLAR_MASS
    const given =
      (from === 'a' ? reader.readValue(settings.calcA, 'UA') : reader.readValue(settings.calcT, 'año')) ?? 0
    if (M <= 0) return refuse(REFUSALS.M, fields.M)
    if (given <= 0) return refuse(REFUSALS[from], fields[from])
    // With M = 1, a = 4 gives T = √64 = 8. With M = 4 the same orbit takes √(64/4) = 4.
    const [a, T] = from === 'a' ? [given, orbitPeriod(given, M)] : [orbitSemiMajorAxis(given, M), given]
    // Written as a negation so that NaN fails too. A result that has shrunk to 0 is caught by the
    // comparisons, and one that overflows, even just in days, by isFinite.
    if (!(a > 0 && T > 0 && Number.isFinite(a + T * DAYS_PER_YEAR))) {
      return refuse('El resultado es demasiado grande o demasiado pequeño para calcularlo.')
    }
    // The given value stays as it was typed; only the derived one is overwritten.
    lab.assign(from === 'a' ? { calcT: typedNumber(T) } : { calcA: typedNumber(a) })
    // It may have been entered meanwhile, and is still to be replaced.
    const written = fields[from === 'a' ? 'T' : 'a'].querySelector('input')
    if (written && written === document.activeElement) selectOldValue(written)
    tgFill(result, tgLatex(lab.ctx, WORKINGS[from]({ a, T, M }), true))
    onResult({ a, T, M })
  }
  // Works from the stored settings at once, so the panel opens with a result without waiting for
  // an edit.
  void calculate()
  return [row, result]
}

/** Once it is there, the other value follows at once. */
let reader: typeof import('../../../../kit/written-value.ts') | undefined

const num = (value: number) => measureLatex(value, '', 6)

/**
 * Keyed by the given value, like `from`: the entry `a` shows how T is obtained, and `T` how a is.
 */
const WORKINGS = {
  a: ({ a, T, M }: Orbit) =>
    alignedLatex(
      'T &= 2\\pi\\sqrt{\\frac{a^3}{GM}} = \\sqrt{\\frac{a^3}{M}}',
      `&= \\sqrt{\\frac{${operandLatex(a, 6)}^3}{${num(M)}}}`,
      `&= ${num(T)}\\ \\text{años}`,
      `&= ${num(T * DAYS_PER_YEAR)}\\ \\text{días}`,
    ),
  T: ({ a, T, M }: Orbit) =>
    alignedLatex(
      'a &= \\sqrt[3]{\\frac{GM\\,T^2}{4\\pi^2}} = \\sqrt[3]{M\\,T^2}',
      `&= \\sqrt[3]{${operandLatex(M, 6)}\\cdot ${operandLatex(T, 6)}^2}`,
      `&= ${num(a)}\\ \\text{UA}`,
    ),
}

/**
 * The keys a and T match `from`, so the refusal names the value that was being used as given.
 */
const REFUSALS = {
  M: 'La masa central tiene que ser un número positivo, en masas solares (el Sol = 1).',
  a: 'Escribe un semieje a positivo, en UA.',
  T: 'Escribe un periodo T positivo, en años.',
}

/**
 * In these units 4π²/G is 1, since a mass of 1 and an orbit of 1 UA give a year; that is why the
 * constants vanish on the right.
 */
const LAW = alignedLatex(
  '&T^2 = \\frac{4\\pi^2}{GM}\\,a^3 \\;\\Longrightarrow\\; T^2 = \\frac{a^3}{M}',
  '&\\text{(UA, años, masas solares)}',
)

const SOURCES =
  'a viene de los elementos orbitales J2000 y T es el periodo sidéreo medido, también el de los cometas. Son dos medidas independientes y T²/a³ sale 1 con menos del 0,2 % de diferencia; esa pizca viene de la masa del propio planeta (Júpiter tiene 1/1047 de la del Sol) y de los tirones entre planetas.'
