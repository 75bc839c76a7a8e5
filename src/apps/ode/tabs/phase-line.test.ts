import { expect, test } from 'vitest'
import { readFormula } from '../../../engines/numeric/formula.ts'
import { phaseLine } from './phase-line.ts'

test.each([
  ['y(1 - y/3)', ['y = 0: f′(y*) = 1 → inestable (repulsor)', 'y = 3: f′(y*) = −1 → estable (atractor)']],
  // Zeros that touch the axis, an end of the domain, a pole.
  [
    '(y^2 - 2)^2',
    [
      'y = −1.41421: f′(y*) = 0 → semiestable o degenerado',
      'y = 1.41421: f′(y*) = 0 → semiestable o degenerado',
    ],
  ],
  ['-y ln(y)', ['y = 1: f′(y*) = −1 → estable (atractor)']],
  ['1/(y - 0.01)', ['No hay equilibrios en [−20, 20].']],
  ['0 y', ['f es 0 en todas partes: toda constante es un equilibrio.']],
  ['sin(2y)', expect.arrayContaining([expect.stringContaining('más en [−20, 20]')])],
])('the phase line of y′ = %s', (text, lines) => {
  const formula = readFormula(text, ['y'])
  expect(formula.ok && phaseLine(formula.fn)).toEqual(lines)
})
