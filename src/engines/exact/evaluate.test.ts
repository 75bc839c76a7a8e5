/*
 * Checks `evaluateExactly` from formula text to result: values that have to come out exactly,
 * Spanish messages for input that is refused, and warnings about ambiguous readings. Most cases
 * use the default reading for formulas checked by hand; the last test passes `calculatorReading`,
 * where names and the first argument of PR mean something else.
 */
import { expect, test } from 'vitest'
import { calculatorReading, evaluateExactly } from './evaluate.ts'

/**
 * Writes the fraction as text, so that a table row can hold it: 7/8 stays "7/8", and a denominator
 * of 1 is left out. Without `reading` the default parameter of `evaluateExactly` applies.
 */
const value = (text: string, reading?: Parameters<typeof evaluateExactly>[1]) => {
  const { num, den } = evaluateExactly(text, reading)
  return den === 1n ? `${num}` : `${num}/${den}`
}

// Counts from the OEIS and from R's choose() and factorial().
test.each([
  ['10!/(3!·7!)', '120'],
  ['C(52,5)', '2598960'],
  [String.raw`\binom{8}{3}+\frac{10!}{3!\,7!}`, '176'],
  [String.raw`\frac78`, '7/8'],
  ['10C3 + 10P3', '840'],
  ['P(5)/p(5)', '120/7'],
  ['P_{11}^{1,4,4,2}', '34650'],
  ['P_{11}^{4,4,2}', '34650'], // who occurs once may be left out
  ['2^3^2', '512'],
  ['-2^2', '-4'],
  ['2^-1 + 2(3+4)', '29/2'],
  ['7!!', '105'],
  ['S2(10,3) + S1(5,2)', '9380'],
  ['D(8)', '14833'],
  ['Bell(10)', '115975'],
  ['Catalan(10)', '16796'],
  ['p(100)', '190569292'],
  ['p(7,3)', '4'],
  ['PCR(3,3)', '4'],
  ['CR(5,3) + VR(2,10)', '1059'],
  ['1 000 000/3', '1000000/3'], // digits in groups, as results are copied
])('%s = %s', (text, expected) => {
  expect(value(text)).toBe(expected)
})

test.each([
  ['', 'Escribe una fórmula para verificar.'],
  ['3 + ', 'La fórmula está incompleta.'],
  ['(3', 'Se esperaba «)» en la fórmula.'],
  ['3 4)', 'Sobra algo al final de la fórmula: «)».'],
  ['3 4', 'dos números separados por un espacio'],
  ['C3', 'Falta el paréntesis con los argumentos.'],
  [String.raw`\sqrt{4}`, String.raw`Comando LaTeX no admitido: \sqrt.`],
  ['3 # 4', 'Símbolo no reconocido en la fórmula: «#».'],
  ['foo(3)', 'Función desconocida en la fórmula: foo.'],
  ['C(1,2,3)', 'C necesita 2 argumento(s); recibió 3.'],
  ['(1/2)!', 'El factorial necesita un entero no negativo (recibió 1/2).'],
  ['2^(1/2)', 'El exponente tiene que ser un número entero'],
  ['1/(2-2)', 'No se puede dividir entre cero.'],
  ['9^9^9', 'demasiado grande'],
  ['C(10^9, 5·10^8)', 'demasiado grande'],
  ['('.repeat(5000), 'demasiad'],
])('%s is refused: %s', (text, message) => {
  // A string given to `toThrow` has to occur somewhere in the message, so a row may hold just a
  // fragment: "demasiad" fits both messages about nesting.
  expect(() => evaluateExactly(text)).toThrow(message)
})

test('readings that the user may not have meant are told', () => {
  expect(evaluateExactly('P(10,3)')).toEqual({
    num: 720n,
    den: 1n,
    warnings: ['P(n, k) se interpretó como variaciones V(n, k) = n!/(n−k)! (nPr).'],
  })
  expect(evaluateExactly('C(3,5)').warnings).toHaveLength(1)
})

test('in calculator lines PR starts with n, and variables have their values', () => {
  // With x = 1/2, C(5,2)x is the implicit product 10 · 1/2 = 5.
  const reading = calculatorReading((name) => (name === 'x' ? { num: 1n, den: 2n } : undefined))
  expect(value('PR(11,1,4,4,2)', reading)).toBe('34650')
  expect(value('C(5,2)x', reading)).toBe('5')
  expect(() => value('PR(5,2,2)', reading)).toThrow('las repeticiones deben sumar n: 2 + 2 = 4 ≠ 5.')
  expect(() => value('C(y,2)', reading)).toThrow('La variable «y» no está definida.')
})
