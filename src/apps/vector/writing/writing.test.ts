/*
 * Compares the LaTeX preview and the three scripts with exact strings for formulas whose brackets,
 * names or numbers need care.
 */
import { expect, test } from 'vitest'
import { initialModel } from '../fields/model.ts'
import { previewLatex } from './latex.ts'
import { matlabScript, sympyScript, wolframScript } from './scripts.ts'

const scalar = (f: string) => initialModel({ system: 'cartesian', kind: 'scalar', f, consts: 'I=1' })

test.each([
  ['a-(b+c)', 'a - \\left(b + c\\right)'],
  ['a+(b+c)', 'a + b + c'],
  ['(x^2)^3', '\\left(x^{2}\\right)^{3}'],
  ['(-x)^2', '\\left(-x\\right)^{2}'],
  ['2*(1/2)', '2 \\cdot \\frac{1}{2}'],
  ['mu0*I', '{\\mu_{0}}\\,I'],
  ['5ΔT', '5\\,\\Delta T'],
  ['sin(', null],
])('the preview of %s', (text, latex) => {
  expect(previewLatex(text, scalar(''))).toBe(latex)
})

// After the text come Python, MATLAB and Wolfram. MATLAB groups 2^x^2 from the left, so it needs
// brackets there, and sym(-3) keeps its fraction exact.
test.each([
  ['2^x^2', '2**x**2', '2^(x^2)', '2^x^2'],
  ['1/log(x, 2)', '1/sp.log(x, 2)', '1/(log(x)/log(2))', '1/Log[2, x]'],
  ['x/30°', 'x/(30*sp.pi/180)', 'x/(30*pi/180)', 'x/(30*Pi/180)'],
  ['x^(-3/2)', 'x**(sp.Rational(-3, 2))', 'x^(sym(-3)/2)', 'x^(-3/2)'],
  ['1e-7*asin(x_1)', '1e-7*sp.asin(x_1)', '1e-7*asin(x_1)', '1*^-7*ArcSin[x1]'],
  ['lambda*I*N*F', 'lambda_*I*N*F_', 'lambda_*I*N*F_', 'lambdav*vI*vN*Fv'],
])('%s in each script', (text, python, matlab, wolfram) => {
  // The line breaks on both sides make the whole line count, so an extra bracket or factor fails.
  expect(sympyScript(scalar(text))).toContain(`\nf = ${python}\n`)
  expect(matlabScript(scalar(text))).toContain(`\nf = sym(${matlab});\n`)
  expect(wolframScript(scalar(text))).toContain(`\nf = ${wolfram};\n`)
})
