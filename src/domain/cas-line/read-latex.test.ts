import { expect, test } from 'vitest'
import { drawLine } from '../../engines/text/text-to-latex.ts'
import { latexToCasText } from './read-latex.ts'
import { requestFromText } from './request.ts'

const tex = String.raw

test.each([
  [tex`\int x^2\sin x\,dx`, 'integrate(x^2*sin(x), x)'],
  [tex`\int_0^{\pi}\sin\left(x\right)dx+1`, 'integrate(sin(x), x, 0, pi)+1'],
  [tex`2\frac{d^2}{dx^2}\left(x^3\right)`, '2*diff(x^3, x, 2)'],
  [tex`\lim_{x\to0^+}\frac1x`, 'limit(1/x, x, 0, +)'],
  [tex`\sum_{k=1}^{n}k^2`, 'summation(k^2, k, 1, n)'],
  [tex`\int_0^1\int_0^x xy\,dy\,dx`, 'integrate(integrate(x*y, y, 0, x), x, 0, 1)'],
  ['solve\\left(x^2-5x+6=0,x\\right)', 'solve(x^2-5*x+6=0, x)'],
  [tex`\sin30^{\circ}`, 'sin(30°)'],
  [tex`5\to Px`, '5 -> Px'],
  [tex`\frac{dy}{dx}=y`, 'dy/dx=y'],
  [tex`y'=y\left(x\right)^{2}+\delta\left(x-1\right)`, "y'=y(x)^2+delta(x-1)"],
  [tex`y''=-y\left(x\right)`, "y''=-y(x)"],
  [tex`\frac{d^{2}y}{dx^{2}}+y=0`, 'd^2y/dx^2+y=0'],
  [tex`\frac{d}{dx}y=2x`, 'dy/dx=2*x'], // not 0 = 2x
  [tex`y''+y=0,y\left(0\right)=1`, "y''+y=0, y(0)=1"],
  [tex`\left(2xy+3\right)dx+\left(x^2-2y\right)dy=0`, '(2*x*y+3)*dx+(x^2-2*y)*dy=0'],
  [tex`\nabla\cdot\left(x,y,z\right)`, 'div(x, y, z)'],
  [tex`\nabla^{2}\left(x^2\right)`, 'laplacian(x^2)'],
  [tex`\nabla\times\begin{pmatrix}y&x&0\end{pmatrix}`, 'rot([[y, x, 0]])'],
  [tex`\left\Vert\left\Vert v\right\Vert\right\Vert`, 'norm(norm(v))'],
  [tex`\sin^{-1}\left(x\right)`, 'asin(x)'],
  [tex`\log_{2}\left(8\right)`, 'log(8, 2)'],
  [tex`\log\left(8\right)+\ln x`, 'log10(8)+ln(x)'], // the engine's own log is natural
  [tex`\operatorname{\mathrm{simplificar}}\,\frac{x^2-1}{x-1}`, 'simplificar((x^2-1)/(x-1))'],
  [tex`integrar\,x\,\sin x\,dx`, 'integrate(x*sin(x), x)'],
  [tex`\left(1,2,3\right)\times\left(x,y,z\right)`, 'cross([1, 2, 3], [x, y, z])'],
  [tex`17\bmod5+20\%\cdot3`, 'Mod(17, 5)+(20/100)*3'],
  [tex`\begin{vmatrix}1&2\\3&4\end{vmatrix}`, 'det([[1, 2], [3, 4]])'],
  [tex`A:=\begin{bmatrix}1&2\\3&4\end{bmatrix}`, 'A:=[[1, 2], [3, 4]]'],
  [tex`\begin{cases}x&x>0\\0&x\le0\end{cases}`, 'Piecewise((x, x > 0), (0, x <= 0))'],
  ['ab', 'a*b'],
  [tex`x\left|x\right|^{2}-x\left|x-2\right|`, 'x*Abs(x)^2-x*Abs(x-2)'],
  [tex`3xi+\xi`, '3*x*i+ξ'],
  ['Define\\,ab:=3', 'Define ab:=3'],
  ['ab+1', 'ab+1', ['ab']],
  ['ecuacion:=x^{2}=4', 'ecuacion:=x^2=4'], // no «ecuación x² = 4»
  ['matriz\\cdot2', 'matriz*2', ['matriz']],
  [tex`\frac{dU}{dV}`, 'diff(U, V, 1)', ['U']],
  [tex`\frac{dy}{dx}`, 'diff(y, x, 1)', ['y']],
  ['2h30+2h_{1}', '2*h30+2*h_1', ['h30']],
  ['integrte\\left(x^2,x\\right)', 'integrte(x^2, x)'], // a mistyped name is no product
])('%s reads %s', (latex, text, names = []) => {
  expect(
    latexToCasText(
      latex,
      names.map((name) => ({ name, params: [], body: '' })),
    ),
  ).toBe(text)
})

test.each<[string, string | RegExp, string[]?]>([
  [tex`\nabla f`, 'Escribe el operando de ∇ entre paréntesis'],
  [tex`\frac{\placeholder{}}{2}\pm1`, 'Completa los huecos'],
  [tex`x\pm1`, '«±» da dos resultados'],
  [tex`\oint x\,dx`, 'integral iterada'],
  [tex`1+\lim_{x\to0^+}\frac1x`, 'Un límite lateral'],
  [tex`\int x^2`, 'Falta el diferencial'],
  [tex`\log\left(2,5\right)`, 'Escribe log(2.5) o log(2; 5)'],
  [tex`1h45min+2h30min`, /app Unidades\.$/, ['h']], // no question about the digits behind an h that was defined
  [tex`5x\cdot min`, /app Unidades\.$/], // its signs are there
  ['72\\,\\frac{km}{h}', 'en la app Unidades'],
  [tex`100\,m\to km`, /app Unidades\.$/], // which defines no km
  ['5\\,\\frac{W}{m^2\\cdot\\degree C}', 'en la app Unidades'],
])('%s is refused', (latex, reason, names = []) => {
  const definitions = names.map((name) => ({ name, params: [], body: '3' }))
  expect(() => latexToCasText(latex, definitions)).toThrow(reason)
})

test.each([
  '330 mL*6 a L',
  '5 km*x',
  '100 m -> km',
  '5 -> Px',
  'solve(x**2 - 4, x)',
  'P₅/(P₂·P₃)',
  'x₀ := 4',
  'dU/dV',
  'd/dT (T²)',
])('%s asks the same as text and as a formula', (line) => {
  const asked = (text: () => string) => {
    try {
      const { invalid, ...request } = requestFromText(text())
      return invalid ?? request
    } catch (error) {
      return (error as Error).message
    }
  }
  expect(asked(() => line)).toEqual(asked(() => latexToCasText(drawLine(line).latex)))
})
