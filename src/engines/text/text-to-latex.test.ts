import { expect, test } from 'vitest'
import NumericEngine from '../numeric/engine.ts'
import { latexToEngineText } from './engine-text.ts'
import { drawLine, textToLatex } from './text-to-latex.ts'

/** Values by hand or from a table. */
test.each([
  ['15%*240', '36'],
  ['1/2/5', '1/10'],
  ['2^3^2', '512'],
  ['-3^2', '-9'],
  ['(1+2)/(3*4)+1', '5/4'],
  ['2(3+4)', '14'],
  ['6/2(1+2)', '9'],
  ['3/4x', '3'],
  ['1/x^2', '1/16'],
  ['log2(1024)', '10'],
  ['log(81, 3)', '4'],
  ['log(1000)', '3'],
  ['cbrt(-27)+nthRoot(81, 4)', '0'],
  ['det([[1,2],[3,4]])', '-2'],
  ['sum(1, 2, 3, 4)', '10'],
  ['atan2(0, 1)', '0'],
  ['5!/3!', '20'],
  ['17 mod 5', '2'],
  ['3e2+1.5e-1', '6003/20'],
  ['sin(pi/6)', '1/2'],
  ['abs(-3/4)', '3/4'],
  ['floor(-2.5)', '-3'],
  ['nCr(5, 2)', '10'],
  ['a_1+x', '7'],
  ['6÷2e3', '3/1000'],
  ['12÷2/3', '18'],
  ['5 : 2/3 + 12 : 3·2', '31/2'],
  ['6·10^8 : 3·10^5 + 12 : 3·10^2', '2400'],
  ['8:2(1+3)/2', '8'],
  ['3/4 : 5/8', '6/5'],
  ['-2/3·3/4 : 5/8', '-4/5'],
  ['2e3^2', '4000000'],
  ['2(1)/3', '2/3'],
  ['ln(exp(3)^2)', '6'],
  ['||-2|-5|/2', '3/2'],
  ['sen^2(pi/6)/2', '1/8'],
  ['raíz(8)', '2*sqrt(2)'],
])('%s keeps its value on the way through a formula field', async (text, value) => {
  const latex = textToLatex(text)
  const scope = { x: '4', a_1: '3' }
  const result = await new NumericEngine().evaluate(latexToEngineText(latex), { mode: 'exact', scope })
  expect(result).toMatchObject({ ok: true, text: value })
  expect(await new NumericEngine().evaluate(text, { mode: 'exact', scope })).toMatchObject({ text: value })
})

test.each(['2 3', '(1+2', 'a)', '1/', 'hola "x"', '#'])('%s is no formula', (text) => {
  expect(textToLatex(text)).toBeNull()
})

test.each([
  ['f(x)/2', String.raw`\frac{f\left(x\right)}{2}`],
  ['1/x(x+1)', String.raw`\frac{1}{x}\left(x+1\right)`],
  ['S/n − x̄₁ȳ + z̄', String.raw`\frac{S}{n}-\bar{x}_{1}\bar{y}+\operatorname{conj}\left(z\right)`],
  ["y'=1/y(x)", String.raw`y^{\prime}=\frac{1}{y\left(x\right)}`],
  ['a(n+1)/a(n)=2', String.raw`\frac{a\left(n+1\right)}{a\left(n\right)}=2`],
  ['senx/cosx', String.raw`\frac{\sin x}{\cos x}`],
  ['d^2y/dx^2', String.raw`\frac{d^{2}y}{dx^{2}}`],
  ['2pir+capital', String.raw`2\pi r+capital`],
  ['pib:=1', 'pib:=1'],
  ['raíz(8)', String.raw`\sqrt{8}`],
  ['1/°C', String.raw`\frac{1}{\degree C}`],
  ['3 rad/s a °/s', String.raw`3\,\frac{rad}{s}\,a\,\frac{\degree}{s}`],
  ['x^', String.raw`x^{\placeholder{}}`],
  ['lim x->0 sin(x)/x', String.raw`\lim_{x\to 0}\,\frac{\sin\left(x\right)}{x}`],
  ['lim(x->0^+) ln x', String.raw`\lim_{x\to 0^{+}}\,\ln x`],
  ['lim sin(x)', String.raw`\lim_{\placeholder{}\to\placeholder{}}\,\sin\left(x\right)`],
  ['lim(sin(x); x; 0)', String.raw`\operatorname{lim}\left(\sin\left(x\right);x;0\right)`],
  ['lim_{x→0} ∑_{k=1}^{10} kx', String.raw`\lim_{x\to 0}\,\sum_{k=1}^{10}\,kx`],
  ['∫_{0}^{1} x dx', String.raw`\int_{0}^{1}\,x\,dx`],
  ['sum k=1 to 10 k', String.raw`\sum_{k=1}^{10}\,k`],
  ['suma k=1 a n de k', String.raw`\sum_{k=1}^{n}\,k`],
  ['int(x^2) dx', String.raw`\int\,\left(x^{2}\right)\,dx`],
  // What is said in words is read by the grammar of commands.
  ['integral de x^2 dx entre 0 y 1', String.raw`\operatorname{integral}\,de\,x^{2}\,dx\,entre\,0\,y\,1`],
  ['int 0 to 1 x dx', String.raw`\int_{0}^{1}\,x\,dx`],
  ["y^(3)+4y'=0", String.raw`y^{\prime\prime\prime}+4y^{\prime}=0`],
  ['y^(3)-y=0', String.raw`y^{\left(3\right)}-y=0`],
  ["y'=y⁴", 'y^{\\prime}=y^{4}'],
  ['sen2 x', String.raw`\sin^{2} x`],
  ['∫ de 0 a 2 de x² dx', String.raw`\int_{0}^{2}\,x^{2}\,dx`],
  ['4π10^-7+π2+π0', String.raw`4\pi 10^{-7}+\pi 2+\pi_{0}`],
  ['∫₀^2π sen x dx', String.raw`\int_{0}^{2\pi}\,\sin x\,dx`],
  ['∫ₐᵇ x dx', String.raw`\int_{a}^{b}\,x\,dx`],
  // A limit ends where the formula begins.
  ['∫_0^1x² dx', String.raw`\int_{0}^{1}\,x^{2}\,dx`],
  ['2 x √x + 3 x e^x', String.raw`2\,x\,\sqrt{x}+3\,x\,e^{x}`],
  ['2e + 3p = 12', String.raw`2e\,+3p=12`],
  ['C₅,₂', String.raw`C\left(5,2\right)`],
  ['lim x→0 (e^x−1)(x+1)/x', String.raw`\lim_{x\to 0}\,\frac{\left(e^{x}-1\right)\left(x+1\right)}{x}`],
  ['∑_{k=1}^3 2·(k+1)(k+2)/k', String.raw`\sum_{k=1}^{3}\,\frac{2\cdot \left(k+1\right)\left(k+2\right)}{k}`],
  ['∫_0^πsen x dx', String.raw`\int_{0}^{\pi}\,\sin x\,dx`],
  ['∫₀¹∫_0^2 xy dxdy', String.raw`\int_{0}^{1}\,\int_{0}^{2}\,xy\,dxdy`],
  ['∑_{n=1}^∞1/n²', String.raw`\sum_{n=1}^{\infty}\,\frac{1}{n^{2}}`],
  ['lim x→0(1+x)^2', String.raw`\lim_{x\to 0}\,\left(1+x\right)^{2}`],
  ['∑_{k=1}^3(k+1)/k', String.raw`\sum_{k=1}^{3}\,\frac{k+1}{k}`],
  ['∫0^1 x dx', String.raw`\int_{0}^{1}\,x\,dx`],
  ['∫5^2 x dx', String.raw`\int\,5^{2}\,x\,dx`],
  ['∫2^x dx', String.raw`\int\,2^{x}\,dx`],
  ['lim x->2 100x', String.raw`\lim_{x\to 2}\,100x`],
  ['integral dx/x', String.raw`\int\,\frac{dx}{x}`],
])('typed, %s is %s', (text, latex) => {
  expect(drawLine(text).latex).toBe(latex)
})

test.each([
  ['x^2', 1],
  ['x^2 ', 0],
  ['x^(2)', 0],
  ['1/x^2', 2],
  ['sen(1/(x', 3],
  ['sqrt(4)', 0],
  ['lim ', 3],
  ['lim x->', 1],
  ['lim x->0 ', 0],
  ['sum k=1', 3],
  ['sum k=1 ', 1],
])('after %j the caret stands %d levels deep', (text, depth) => {
  expect(drawLine(text).depth).toBe(depth)
})
