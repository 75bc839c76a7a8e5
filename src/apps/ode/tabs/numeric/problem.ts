/*
 * Turns the text fields of the numeric tab into one problem in first-order form. The way numbers
 * are written is settled first, over the fields in use; the reader then parses each field by it,
 * and readSystem builds the right-hand side for the chosen kind. What cannot be used is refused at
 * its field, so the order of reading decides which fault is reported first.
 */
import { asSystem } from '../../../../domain/ode/runge-kutta.ts'
import { listItems } from '../../../../engines/text/items.ts'
import { readTogether } from '../../../../engines/tree/one-writer.ts'
import { METHOD_IDS, type OdeProblem } from '../../analysis/comparison.ts'
import { readerOf } from '../../parts/reading.ts'
import { type OdeState, odeSchema } from '../../state.ts'
import { NUMERIC_EXAMPLES } from './examples.ts'

type Section = OdeState['num']

const MOST_EQUATIONS = 20

/** Where nobody writes another one. */
export const [ORDER, RK45_TOLERANCE] = ['2', '1e-6']

/** What the fields ask for; `step` is h as it was typed. What will not do throws a refusal. */
export function readProblem(state: Section) {
  const { written, notes } = readNumerals(state)
  const read = readerOf(state, written)
  const [t0, tf] = [read.number('t0', 't₀', '0'), read.number('tf', 't final')]
  // The notes are added because the reading of a number may be the cause: 1.250 beside 2,5 is read
  // as 1250, which puts the start after the end.
  if (tf <= t0) read.refuse('tf', ['t final debe ser mayor que t₀.', ...notes].join(' '))
  const system = readSystem(state, read)
  const exact = state.exact ? read.formula('exact', ['t']).fn : undefined
  const step = read.number('h', 'h')
  if (step <= 0) read.refuse('h', 'h debe ser positivo.')
  const methods = METHOD_IDS.filter((id) => state.methods[id])
  // A plain error, for there is no text field to blame.
  if (!methods.length) throw new Error('Elige al menos un método.')
  // The tolerance is read only when RK45 is ticked, the same condition that shows its field, so a
  // bad text in the hidden field cannot refuse the problem. The 1 just fills the place.
  const tol = state.methods.rk45 ? read.number('tol', 'tolerancia', RK45_TOLERANCE) : 1
  // A whole number of steps, at least one: h = 5 over an interval of 1 gives 0.2, which rounds to
  // 0 and becomes 1. `step` is returned as typed so that the report can tell when another step is
  // used.
  const steps = Math.max(1, Math.round((tf - t0) / step))
  return { problem: { ...system, t0, tf, exact, tol, steps }, step, methods, notes }
}

/**
 * Only the fields of the current kind take part, so text left in hidden ones cannot sway how the
 * visible numbers are read.
 */
function readNumerals({ kind, methods, ...state }: Section) {
  const { f, y0, g, fs, y0s, t0, tf, h, tol, exact } = state
  const system: Record<string, string> = { scalar: { f, y0 }, order: { g, y0s }, system: { fs, y0s } }[kind]
  const fields = { ...system, t0, tf, h, exact, ...(methods.rk45 && { tol }) }
  const given = [odeSchema.defaults().num, ...NUMERIC_EXAMPLES.map(([, example]) => example)]
  return readTogether(fields, given, { y0s: listItems })
}

function readSystem(
  state: Section,
  read: ReturnType<typeof readerOf<keyof Section>>,
): Pick<OdeProblem, 'F' | 'y0' | 'names'> {
  if (state.kind === 'scalar') {
    const f = read.slope('f', ['t', 'y'], ['t', 'y']).fn
    return { F: (t, y) => [f(t, y[0]!)], y0: [read.number('y0', 'y(t₀)')], names: ['y'] }
  }
  const y0 = read.numbers('y0s', 'valor inicial')
  if (state.kind === 'order') {
    // The order is rounded before it is checked, so 8.4 is accepted as 8.
    const n = Math.round(read.number('n', 'n', ORDER))
    if (n < 1 || n > 8) read.refuse('n', 'El orden debe estar entre 1 y 8.')
    const names = Array.from({ length: n }, (_, k) => `y${'′'.repeat(k)}`)
    // The formula calls y and its derivatives y0, y1 and so on, while `names` holds the primed
    // forms for display. The list stops at order n − 1: with n = 2, y2 is refused, being what the
    // equation gives.
    const states = names.map((_, k) => `y${k}`)
    const g = read.slope('g', ['t', ...states], ['t', ...states]).fn
    if (y0.length !== n) read.refuse('y0s', `Hacen falta ${n} valores iniciales: y(t₀), y′(t₀), …`)
    return { F: asSystem(g), y0, names }
  }
  // Blank parts are dropped, so a trailing semicolon adds no equation.
  const texts = state.fs.split(';').filter((text) => text.trim())
  if (!texts.length || texts.length > MOST_EQUATIONS)
    read.refuse('fs', `Escribe de 1 a ${MOST_EQUATIONS} ecuaciones, separadas por «;».`)
  const names = texts.map((_, k) => `y${k + 1}`)
  const sides = texts.map((text, k) => read.slope('fs', ['t', names[k]!], ['t', ...names], text).fn)
  if (y0.length !== texts.length)
    read.refuse('y0s', `Hay ${texts.length} ecuaciones y ${y0.length} valores iniciales.`)
  // Each side receives t and then all components in the order y1, y2…, the same order in which its
  // variables were declared.
  return { F: (t, y) => sides.map((side) => side(t, ...y)), y0, names }
}
