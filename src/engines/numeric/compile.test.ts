import { expect, test } from 'vitest'
import { compileExpression, splitArgs } from './compile.ts'
import NumericEngine from './engine.ts'

const compile = (text: string, variables = ['x'], values = {}) => {
  const compiled = compileExpression(text, variables)
  if (!compiled.ok) throw new Error(compiled.error)
  return { ...compiled, fn: compiled.bind(values) }
}

test('free letters are parameters, 1 until they are given', () => {
  const { params, bind } = compile('a x^2 + b')
  expect(params).toEqual(['a', 'b'])
  expect(bind({ a: 2 })(3)).toBe(19)
  expect(() => compile('speed*x')).toThrow('No reconozco «speed».')
  expect(compile('theta*x + σ').params).toEqual(['sigma', 'theta'])
})

test.each([
  ['sqrt(x)', 4, 2],
  ['sqrt(x)', -4, Number.NaN],
  ['sqrt(x)^2', -4, -4], // complex on the way, real at the end
  ['re(e^(i x))', Math.PI, -1],
  ['det([[x,1],[1,x]])', 3, 8],
  ['ln(x)+log(x)', Math.E, 2], // a formula's log is natural
  ['x<0 ? -x : x^2', -3, 3],
  ['(x>1)*x', 3, 3],
  ['x mod 3', -1, 2],
  ['x!', 4, 24],
  ['tan(x)', Math.PI / 2, Number.NaN], // 1.6e16 in doubles
  ['sin(x)', Math.PI, 0],
  ['sin(x)', 1e-20, 1e-20],
  ['sin(x°)', 90, 1],
  ['x > 1', 3, Number.NaN], // true is no height
])('%s at %d is %d', (text, x, expected) => {
  const value = compile(text).fn(x)
  if (Number.isNaN(expected)) expect(value).toBeNaN()
  else expect(value).toBeCloseTo(expected, 12)
})

test('variables are given in their order, by any of their spellings', () => {
  expect(compile('x^y', ['y', 'x']).fn(3, 2)).toBe(8)
  expect(compile('2θ', ['θ']).fn(3)).toBe(6)
  expect(compile('xyz', ['x', 'y', 'z']).fn(2, 3, 4)).toBe(24)
})

test.each([
  ['   ', 'Escribe una expresión.'],
  ['y = x', 'Aquí no se permiten asignaciones.'],
  ['Vel*x', 'No reconozco «Vel».'],
  ['import(x)', 'La función «import» no está permitida.'],
  ['F(x)', 'La función «F» no está definida.'],
  ['(x', 'Falta cerrar un paréntesis.'],
])('%s does not compile', (text, error) => {
  expect(compileExpression(text, ['x'])).toEqual({ ok: false, error })
})

test('the engine compiles in an angle unit, with a decimal logarithm', async () => {
  const compiled = await new NumericEngine().compile('sin(x)+log(x)', ['x'], { angle: 'deg' })
  expect(compiled.ok && compiled.fn(90)).toBeCloseTo(1 + Math.log10(90), 12)
})

test('splitting at the separators outside brackets', () => {
  expect(splitArgs('f(a,b), [1,2], c')).toEqual(['f(a,b)', '[1,2]', 'c'])
  expect(splitArgs('a;', ';')).toEqual(['a', ''])
  expect(splitArgs('')).toEqual([])
})
