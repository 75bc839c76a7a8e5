import katex from 'katex'
import { expect, test } from 'vitest'
import { complex } from '../../../engines/complex/number.ts'
import { compileComplexTree, evalComplexExpr } from '../../../kit/complex/compile.ts'
import { parseComplexExpr } from '../../../kit/complex/parser.ts'
import { exactReal, formatExactReal } from './exact-real.ts'
import { complexForms } from './forms.ts'
import { chooseSteps, divisionSteps, rootSteps } from './steps.ts'

test.each([
  [0.75, '\\frac{3}{4}'],
  [-Math.sqrt(8), '-2\\sqrt{2}'],
  [Math.sqrt(0.6), '\\frac{\\sqrt{15}}{5}'],
  [1234 / 9999, '\\frac{1234}{9999}'],
  [Math.PI, '3.141592654'],
  [1e-15, '1\\times10^{-15}'],
  [1e6 * Math.E, '2718281.828'],
  [2 ** 35, '34359738368'],
])('%d is written %s', (x, latex) => {
  expect(formatExactReal(x)).toBe(latex)
})

test('numbers without a closed form are not given one, whatever their size', () => {
  const numbers = Array.from({ length: 3000 }, (_, k) => Math.exp(Math.sqrt(k + 2) / 2 - 6.1))
  expect(numbers.filter((x) => exactReal(x, true))).toEqual([])
})

test.each([
  [
    '3+4i',
    'deg',
    { binomial: '3+4i', polar: '5\\angle 53.13010235^{\\circ}', exponential: '5\\,e^{0.927295218\\,i}' },
  ],
  ['-i', 'rad', { binomial: '-i', argGeneral: '-\\frac{\\pi}{2} + 2k\\pi,\\ k\\in\\mathbb{Z}' }],
  ['1+sqrt(3)i', 'grad', { binomial: '1+\\sqrt{3}i', modulus: '2' }],
  ['ln(-1)', 'rad', { binomial: '\\pi i', conj: '-\\pi i', signs: { binomial: '=' } }],
  ['e+2i', 'rad', { binomial: '2.718281828+2i' }],
  ['1/(2+3i)', 'rad', { binomial: '\\frac{2}{13}-\\frac{3}{13}i' }],
  ['e^(iπ)+1', 'rad', { binomial: '0', polar: '0', exponential: '0', argPrincipal: '\\text{no definido}' }],
  ['1e-15+2e-15i', 'rad', { binomial: '1\\times10^{-15}+2\\times10^{-15}i' }],
] as const)('the forms of %s in %s', (text, unit, forms) => {
  expect(complexForms(evalComplexExpr(text), unit)).toMatchObject(forms)
})

test.each([
  ['(3+2i)/(1-i)', 'División por el conjugado', 4],
  ['6/(1+0i)', undefined, 0],
  ['root(-8, 3)', 'Raíces cúbicas (De Moivre)', 6],
  ['(1+i)^(1/12)', 'Raíces de índice 12 (De Moivre)', 15],
  ['sqrt(0)', 'Raíces cuadradas (De Moivre)', 1],
  ['root(2i, 25)', undefined, 0],
  ['root(2i, 2.5)', undefined, 0],
  ['(1-i)^(-3)', 'Potencia por De Moivre', 4],
  ['(1+i)^101', undefined, 0],
  ['0^2', undefined, 0],
  ['π^2', undefined, 0],
])('%s is explained by %s, in formulas that typeset', (text, title, count) => {
  for (const unit of ['rad', 'deg', 'grad'] as const) {
    const plan = chooseSteps(parseComplexExpr(text), (node) => compileComplexTree(node)(new Map()), unit)
    expect([plan.title, plan.steps.length]).toEqual([title, count])
    for (const { latex } of plan.steps) katex.renderToString(latex)
  }
})

test('a negative part is squared in parentheses', () => {
  expect(divisionSteps(complex(1), complex(-1, 2))[2]!.latex).toContain('\\left(-1\\right)^{2} + 2^{2} = 5')
})

test('a trace below the negative axis does not turn the principal root', () => {
  expect(rootSteps(complex(-8, -1e-15), 3, 'deg')[3]!.latex).toBe(
    'w_{0} = 2\\angle 60^{\\circ} = 1+\\sqrt{3}i',
  )
})
