/*
 * Checks the Spanish sentence given for a plain Error by its message alone: captured names and
 * positions carry over, the two matrix failures stay apart, Spanish passes through, and unknown
 * wording gets the general reply.
 */
import { expect, test } from 'vitest'
import { translateMathError } from './errors.ts'

test.each([
  ['Undefined symbol q', 'La variable «q» no está definida.'],
  ['Value expected (char 7)', 'Falta un valor (posición 7).'],
  ['Matrix must be square (size: [2, 3])', 'La matriz debe ser cuadrada.'],
  [
    'Cannot calculate inverse, determinant is zero',
    'La matriz es singular (determinante 0): no tiene inversa.',
  ],
  ['Falta cerrar las comillas.', 'Falta cerrar las comillas.'],
  ['Something else', /^No se pudo calcular esta operación/],
])('%s', (message, expected) => {
  expect(translateMathError(new Error(message))).toMatch(expected)
})
