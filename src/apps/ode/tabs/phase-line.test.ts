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
  // Far from the plane: a fished population, and one that nothing but rounding brings to a halt.
  [
    '0.5y(1 - y/100) - 8',
    ['y = 20: f′(y*) = 0.3 → inestable (repulsor)', 'y = 80: f′(y*) = −0.3 → estable (atractor)'],
  ],
  [
    '0.1y(1 - y/5000)',
    ['y = 0: f′(y*) = 0.1 → inestable (repulsor)', 'y = 5000: f′(y*) = −0.1 → estable (atractor)'],
  ],
  ['sin(y/10)', ['y = 0: f′(y*) = 0.1 → inestable (repulsor)', 'Hay más fuera de [−20, 20].']],
  ['e^(-y)', ['No hay equilibrios en [−20, 20].']],
  ['sqrt(y^2 + 1) - y', ['No hay equilibrios en [−20, 20].']],
  ['1/(1 + y^2)', ['No hay equilibrios en [−20, 20].']],
  ['-y ln(y)', ['y = 1: f′(y*) = −1 → estable (atractor)']],
  ['1/(y - 0.01)', ['No hay equilibrios en [−20, 20].']],
  ['0 y', ['f es 0 en todas partes: toda constante es un equilibrio.']],
  ['sin(2y)', expect.arrayContaining([expect.stringContaining('más en [−20, 20]')])],
])('the phase line of y′ = %s', (text, lines) => {
  const formula = readFormula(text, ['y'])
  expect(formula.ok && phaseLine(formula.fn)).toEqual(lines)
})
