import { expect, test } from 'vitest'
import { isOneValue, valueShown } from './shown-value.ts'

const VALUES = `90  -3,5  10 000  1.234,50  1e-6  1.8e-5  2·10^-3  2/3  −√2  √3/2  sqrt(3)/2  3π/4  7π/6  pi/2  2*pi  π  3√2/2  1/√2  2√3  (1+√5)/2
  2+3i  1-i  -i  i/2  √3/2+1/2i  (√3+i)/2  1/2-√3/2  (2/3)  45°  30° 15′  40°30'  12:30  3:2  5 %  12 €  ∞  -oo  2 rad  2∠30°  24/12/2026  2026-12-24  0x1A  0b1100
  (0,0)  (1, −2)  [1, -2]  (1/2; √3/2)  (1,2,3)  A(3, 4)  A = (3,4)  (0,5; 1,5)
  \\frac{\\sqrt{3}}{2}  \\frac{3\\pi}{4}  \\frac23  -\\sqrt2  2+3i  \\left(0,0\\right)  \\lbrack1,-2\\rbrack  45^{\\circ}  2\\cdot10^{-3}  \\frac{1+\\sqrt5}{2}  2\\pi  3\\mathrm{.}125`
const OTHERS = `7+2  12*5  2+3*4  1/2+1/3  x  2x  3ab  x^2+1  5m  x/2  sen(30)  e^x  2^10  10!  x = 3  y = 2x+1  2x+3y=5  A*B  ab  abc  hola  H2O  [[1,2],[3,4]]
  1, 2, 3, 4  1, -2  3, 5, 7  100; 220; 470  2 4 10  0 1 2 3  {1,2}  [1,2,3,4]  0, 0; 5, 1  ]1,4]  (2+i)(3-i)  (3+2)·4  p → q  √(9+16)  5 cm
  \\frac{x}{2}  x^2  \\sqrt{x}  \\sin\\left(30\\right)  3+2  \\begin{bmatrix}1&2\\\\3&4\\end{bmatrix}  \\left(3+2\\right)^2  \\frac{x^2-4}{x-2}`
const each = (texts: string) => texts.split(/\s{2,}/)

test.each(each(VALUES))('%s is one value', (text) => expect(isOneValue(text)).toBe(true))
test.each(each(OTHERS))('%s is none', (text) => expect(isOneValue(text)).toBe(false))
test.each(
  each(
    '50 cm  90 km/h  4k7  4,7k  10m  1,5 kΩ  2·10^3 Pa  20 °C  -9,81 m/s²  2π/3  √3/2 cm  5  máx. 1.00  ← 20 m/s',
  ),
)('%s is one amount', (text) => expect(isOneValue(text, { units: true })).toBe(true))
test.each(each('1, -2  2,3  0; 0  1, 2, 3  -3,5; 0  1/2, √3/2'))('%s is one point', (text) =>
  expect(isOneValue(text, { points: true })).toBe(true),
)
test('long texts are refused at once', () => {
  const start = performance.now()
  for (const text of [
    `${'1'.repeat(5000)}x`,
    '1,'.repeat(2000),
    '√'.repeat(3000),
    `${'1 '.repeat(2000)}y`,
    `${'πi'.repeat(2000)}!`,
  ])
    expect(isOneValue(text, { units: true, points: true })).toBe(false)
  expect(performance.now() - start).toBeLessThan(200)
})

test.each([
  ['≈ 41.569219', '41.569219'],
  ['1/6 ≈ 0.16666667', '1/6'],
  ['ln(2) ≈ 0.693', 'ln(2)'],
  ['u·v = 13', '13'],
  ['abs(u)=sqrt(13) ≈ 3.6056', 'sqrt(13)'],
  ['θ ≈ 53.13°', '53.13°'],
  ['A_T=48+2*6*sqrt(3) ≈ 68.7846', '48+2*6*sqrt(3)'],
  ['d=sqrt(6^2+4.5^2)=15/2=7.5', '15/2'],
  ['F_1=[1, -2]', '[1, -2]'],
  ['[1+sqrt(3), -2] ≈ [2.7321, -2], [1-sqrt(3), -2] ≈ [-0.7321, -2]', '[1+sqrt(3), -2], [1-sqrt(3), -2]'],
  ['w_0=1+sqrt(3)*i=2∠(pi/3)', '1+sqrt(3)*i'],
  ['f(2) = 3', '3'],
  ['x_1 = 3', '3'],
  ['x=25/3 ≈ 8.3333', 'x=25/3'],
  ['x+0.45*y-4.9 ≈ 0', 'x+0.45*y-4.9 = 0'],
  ['y=5/4*x-17/4', 'y=5/4*x-17/4'],
  ['M=((x_1+x_2)/2, (y_1+y_2)/2)=(1, 5/4)', '(1, 5/4)'],
  ['P(2)=30', '30'],
  ['T=2*pi/omega=2 s', '2 s'],
  ['integrate(pi*x, x, 0, 4)=F(4)-F(0)=8*pi', '8*pi'],
  ['General: x^2+y^2=4', 'x^2+y^2=4'],
  ['Mínimo: (1, −2)', '(1, −2)'],
  ['y = 2x, x < 3', 'y = 2x, x < 3'],
  ['x^2+y^2=4', 'x^2+y^2=4'],
  ['sin(x)=1/2', 'sin(x)=1/2'],
  ["f'(x)=2*x", "f'(x)=2*x"],
  ['A=[[1, 2], [3, 4]]', '[[1, 2], [3, 4]]'],
])('%s is pasted as %s', (text, value) =>
  expect(valueShown(text, { isAnswer: true, isValue: false })).toBe(value),
)

test('what a person has named keeps its name, and x = 3 is a value only where one stood', () => {
  expect(valueShown('k = 3', { isAnswer: false, isValue: true })).toBe('k = 3')
  expect(valueShown('x=25/3 ≈ 8.3333', { isAnswer: true, isValue: true })).toBe('25/3')
  expect(valueShown('2a = 5 cm', { isAnswer: true, isValue: true })).toBe('5 cm')
})
