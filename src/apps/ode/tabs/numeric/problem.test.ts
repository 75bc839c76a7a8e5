/*
 * Checks readProblem on plain data, with no interface built. Each case lays a few fields over the
 * schema's defaults and looks at the resulting system, steps, notes or refusal. Changing those
 * defaults can therefore change what these cases expect.
 */
import { expect, test } from 'vitest'
import { type OdeState, odeSchema } from '../../state.ts'
import { readProblem } from './problem.ts'

const read = (fields: Partial<OdeState['num']>) => readProblem({ ...odeSchema.defaults().num, ...fields })

// The last column is F(3, y0). For y - 2t it is 0.5 − 6 = −5.5. For -4y0 + t the pair is y′ = 2
// and −6 + 3 = −3. For the system it is 2 · 3 = 6 and 3 − 3 = 0, and its trailing semicolon adds
// no equation.
test.each<[Partial<OdeState['num']>, string[], number[], number[]]>([
  [{ f: 'y - 2t', y0: '0,5' }, ['y'], [0.5], [-5.5]],
  [{ kind: 'order', n: '2', g: '-4y0 + t', y0s: '1,5; 2' }, ['y', 'y′'], [1.5, 2], [2, -3]],
  [{ kind: 'system', fs: 'y1 y2; t - y2;', y0s: '(2, 3)' }, ['y1', 'y2'], [2, 3], [6, 0]],
])('%o is a system with its initial values', (fields, names, y0, slopes) => {
  const { problem } = read(fields)
  expect(problem).toMatchObject({ names, y0 })
  expect(problem.F(3, y0)).toEqual(slopes)
})

// An interval of 1 holds 3.33 steps of 0.3, rounded to 3, while `step` stays as typed. The three
// methods are those ticked by default.
test('the interval is divided into whole steps, and the ticked methods run in their order', () => {
  const { problem, step, methods } = read({ tf: '1', h: '0,3' })
  expect([problem.steps, step, methods]).toEqual([3, 0.3, ['euler', 'heun', 'rk4']])
})

// `slope` is the first component of F(0, y0), and `count` the number of notes. A decimal comma in
// one field makes 1.250 mean 1250 in another: 1.250 - y at 2.5 gives 1247.5. In the third row the
// first component is y′, hence 2.5.
test.each<[Partial<OdeState['num']>, y0: number[], slope: number, count: number]>([
  [{ f: 'y', y0: '1.250', tf: '2,5' }, [1250], 1250, 1],
  [{ f: '1.250 - y', y0: '2,5' }, [2.5], 1247.5, 1],
  [{ kind: 'order', n: '2', g: '-y0', y0s: '1.250; 2,5' }, [1250, 2.5], 2.5, 1],
  // Tight commas part the values, and an example's points are not the user's.
  [{ kind: 'order', n: '2', g: '1.125y0', y0s: '1,0' }, [1, 0], 0, 0],
  [{ f: 'y', y0: '1.250', h: '0.1', tf: '2,5' }, [1250], 1250, 1],
])('the numbers of %o are read by one another', (fields, y0, slope, count) => {
  const { problem, notes } = read(fields)
  expect([problem.y0, problem.F(0, y0)[0], notes.length]).toEqual([y0, slope, count])
})

// Each sentence need only be part of the message, so some rows name just the offending symbol. The
// second row holds the full text, since a note on how 1.250 was read must follow the refusal.
test.each<[Partial<OdeState['num']>, field: string, sentence: string]>([
  [{ tf: '0' }, 'tf', 't final debe ser mayor que t₀.'],
  [
    { t0: '1.250', tf: '2,5' },
    'tf',
    't final debe ser mayor que t₀. «1.250» se lee como 1250, con separador de miles. Si es de decimales, escribe 1.25.',
  ],
  [{ h: '-1' }, 'h', 'h debe ser positivo.'],
  [{ h: '' }, 'h', 'Falta h.'],
  [{ y0: '1 2 x' }, 'y0', 'y(t₀): «1 2 x» no es un número válido.'],
  [{ kind: 'order', n: '9' }, 'n', 'El orden debe estar entre 1 y 8.'],
  [{ kind: 'order', n: '2', g: 'y0', y0s: '1' }, 'y0s', 'Hacen falta 2 valores iniciales'],
  // The third derivative is what the equation gives.
  [{ kind: 'order', n: '2', g: 'y2', y0s: '1; 0' }, 'g', 'y2'],
  [{ kind: 'system', fs: 'y1; y2', y0s: '1' }, 'y0s', 'Hay 2 ecuaciones y 1 valores iniciales.'],
  [{ kind: 'system', fs: ' ; ' }, 'fs', 'Escribe de 1 a 20 ecuaciones'],
  [{ exact: 'e^(x)' }, 'exact', 'x'],
])('%o is refused at its field', (fields, field, sentence) => {
  expect(() => read(fields)).toThrow(
    expect.objectContaining({ field, message: expect.stringContaining(sentence) }),
  )
})
