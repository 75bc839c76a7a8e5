import { expect, test } from 'vitest'
import NumericEngine from '../numeric/engine.ts'
import { readFormula } from '../numeric/formula.ts'
import { copiedFormula, formulaLine } from './copied-formula.ts'
import { latexToEngineText } from './engine-text.ts'

const x = 1.3

test.each([
  [
    String.raw`\frac{4 \left(4 - x\right) \cos{\left(2 x \right)}}{x} + \frac{8 \sin{\left(2 x \right)}}{3}`,
    (4 * (4 - x) * Math.cos(2 * x)) / x + (8 * Math.sin(2 * x)) / 3,
  ],
  [String.raw`\displaystyle \frac{2 \sqrt{2}}{3 \sqrt[3]{x}}`, (2 * Math.SQRT2) / (3 * Math.cbrt(x))],
  ['- x^{2 x - 1} e^{- x^{2}}', -(x ** (2 * x - 1)) * Math.exp(-(x ** 2))],
  [
    String.raw`\sin^{2}{\left(x \right)} + \ln{\left(x \right)} \log_{2}{\left(x \right)}`,
    Math.sin(x) ** 2 + Math.log(x) * Math.log2(x),
  ],
  [String.raw`\left|{x - 2}\right| + \frac{\pi}{6} + 1{,}5`, 2 - x + Math.PI / 6 + 1.5],
  [String.raw`2.6\times 10^{-3} \cdot x^{\frac{1}{3}}`, 2.6e-3 * Math.cbrt(x)],
])('%s is copied as a line of the same value', async (latex, expected) => {
  const line = copiedFormula(latex)
  const field = readFormula(line, ['x'])
  expect(field.ok && field.fn(x)).toBeCloseTo(expected, 10)
  const answer = await new NumericEngine().evaluate(latexToEngineText(line), {
    angle: 'rad',
    scope: { x: String(x) },
  })
  expect(answer.ok && Number(answer.value)).toBeCloseTo(expected, 8)
})

test.each([
  [String.raw`\left[\begin{matrix}1 & \frac{1}{2}\\x & 4\end{matrix}\right]`, '[[1, 1/2], [x, 4]]'],
  [String.raw`A = \left[\begin{array}{cc}2 & 1 \\ -3 & 2\end{array}\right]`, 'A=[[2, 1], [-3, 2]]'],
  [String.raw`\left(1,\ -2\right)`, '(1, -2)'],
  [String.raw`x_{1} = - \frac{1}{2}`, 'x_1=-(1/2)'],
  [String.raw`x \left(x + 1\right) + \pi \left(f{\left(x \right)} + 1\right)`, 'x*(x+1)+pi*(f(x)+1)'],
  [String.raw`x = \sqrt{2}\quad\text{o}\quad x = - \sqrt{2}`, 'x=sqrt(2) o x=-sqrt(2)'],
  [String.raw`\approx 0.46\ \text{rad} \approx 26.5^{\circ}`, '≈ 0.46 rad ≈ 26.5°'],
  [
    String.raw`\begin{aligned}V &= A\,h\\[4pt] &= 6\sqrt{3}\cdot 4\\ &\approx 41.57\end{aligned}`,
    'V=A*h=6*sqrt(3)*4 ≈ 41.57',
  ],
  [
    String.raw`f'_{\text{delante}} = 500\cdot\frac{343 + 0}{343 - 30} = 547{,}92\ \mathrm{Hz}`,
    "f'_(delante)=500*(343+0)/(343-30)=547.92 Hz",
  ],
  [String.raw`P_{2} = \frac{P_1 V_1}{V_2} = 0{,}6667\ \mathrm{atm}`, 'P_2=P_1*V_1/V_2=0.6667 atm'],
  [String.raw`\mathbf{F} = \left(\cancel{3} x,\ 1\right)`, 'F=(3*x, 1)'],
  [String.raw`\lnot (p \to q) \land p`, '¬ (p → q) ∧ p'],
  [String.raw`\text{Verdadero}`, 'Verdadero'],
  [
    String.raw`\begin{cases} x & \text{si } x > 0 \end{cases}`,
    String.raw`\begin{cases} x & \text{si } x > 0 \end{cases}`,
  ],
])('%s is copied as %s', (latex, line) => {
  expect(copiedFormula(latex)).toBe(line)
})

test.each(['3+', '(x', 'x)', '⋅4', 'sin'])('%s is only a piece of a formula', (piece) => {
  expect(formulaLine(piece)).toBeUndefined()
})
