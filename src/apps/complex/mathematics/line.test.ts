/*
 * Follows a line of LaTeX through readLine to each of its outcomes: a value, a remark on an angle,
 * a refusal or an equation for the engine. The last test ties two of these together, by evaluating
 * the text meant for the engine and comparing it with the value worked out here.
 */
import { expect, test } from 'vitest'
import { complex } from '../../../engines/complex/number.ts'
import { evalComplexExpr } from '../../../kit/complex/compile.ts'
import { readLine } from './line.ts'

const env = new Map([
  ['z1', complex(2, 1)],
  ['z2', complex(1, 2)],
  ['ans', complex(1 / 3, Math.SQRT2)],
])

// The root of −8 is the principal one, 1 + √3i, and not −2. The parts near 1e-15 must survive the
// cleaning of rounding, and a decimal comma is read inside brackets too.
test.each([
  ['\\frac{3+2i}{1-i}', '0.5+2.5i'],
  ['\\sqrt[3]{-8}', '1+1.732050808i'],
  ['2\\angle90^{\\circ}', '2i'],
  ['1e-15+2e-15i', '1e-15+2e-15i'],
  ['z_1z_2', '5i'],
  ['z1^{2}', '3+4i'],
  ['z_{1}\\overline{z_2}', '4-3i'],
  ['3\\mathrm{ans}', '1+4.242640687i'],
  ['\\left(1,5+2i\\right)\\times\\left(0,5+i\\right)', '-1.25+2.5i'],
  ['\\frac{1,5}{\\exp\\left(0,0\\right)}+4^{\\left(0,5\\right)}', '3.5'],
  ['\\left|3+4i\\right|', '5'],
  ['\\log\\left(-1\\right)', '3.141592654i'],
  ['\\log_{2}\\left(8\\right)', '3'],
  ['\\operatorname{Re}\\left(2+j\\right)', '2'],
])('%s is %s', (latex, value) => {
  const line = readLine(latex, env, 'rad')
  expect(line.kind === 'value' && String(line.value)).toBe(value)
})

// Only an angle without a degree sign draws a remark, so in the first case 45 is named and 30 is
// not.
test.each([
  ['5\\angle45+2\\angle30^{\\circ}', 'Son 45 rad, no 45°.'],
  ['V=220\\angle-30', 'Son -30 rad, no -30°.'],
  ['5\\angle45^{\\circ}', undefined],
])('in radians, of the angle in %s is said: %s', (latex, remark) => {
  expect(readLine(latex, env, 'rad').angles[0]).toBe(remark)
})

test.each([
  ['z1z2', 'Variable no definida: «z1». Disponibles: ninguna.'],
  ['z^2=z3', 'Variable no definida: «z3». Disponibles: ninguna.'],
  ['\\frac00', 'Resultado indefinido (0/0 o forma indeterminada).'],
  [
    '2e+3i',
    '«2e+3» se puede leer de dos formas: escribe 2×10^3 para la potencia de diez, o 2·e + 3 para el número e.',
  ],
  ['Z=j4^2', '¿4^…·j o (4j)^…? Escribe uno de los dos.'],
  ['\\left(3,4\\right)', '«(3, 4)» es ambiguo: escribe el par como a+bi, o el decimal con punto.'],
  ['z=1=2', 'Escribe una sola ecuación.'],
  ['\\int 2\\,dx', 'Las integrales no se calculan aquí, sino en la Calculadora y en el CAS.'],
  ['5\\bmod2', '«mod» no se calcula aquí con números complejos, sino en la Calculadora.'],
  ['\\infty', '∞ no es un número: escribe uno muy grande, o usa un límite en el CAS.'],
])('%s is refused', (latex, message) => {
  // Matching an object compares the whole message, where a plain string would accept any message
  // that contains it.
  expect(() => readLine(latex, new Map(), 'rad')).toThrow(expect.objectContaining({ message }))
})

// No variable has a value here, so every name reaches the text as a symbol.
test.each([
  ['ZT=Z1+Z2', 'Z_T=(Z1+Z2)'],
  ['iz=Az+3', '(i*z)=((A*z)+3)'],
  ['Z=\\frac{1}{j2\\pi fC}+j31,4', 'Z=((1/((i*2)*((pi*f)*C)))+(i*31.4))'],
  ['ZL=j31,4', 'Z_L=(i*31.4)'],
  ['S=V\\overline{I}', 'S=(V*conj(I))'],
  ['5e=10', '(5*e)=10'],
  ['az=3+i', '(a*z)=(3+i)'],
])('the names of %s are those of a circuit, and j the unit', (latex, expr) => {
  expect(readLine(latex, new Map(), 'rad')).toMatchObject({ request: { expr } })
})

test.each([
  ['z^2+2iz-1', true],
  ['jz^3-z_1+\\mathrm{ans}', true],
  ['\\frac{z}{2}-2\\angle45^{\\circ}+3\\angle50', true],
  ['z-\\sqrt[3]{-8}', true],
  ['\\sin\\left(z\\right)+\\arg\\left(i\\right)', false],
  ['\\frac{1}{z}+\\overline{z}', false],
])('the engine is sent what %s means here', (side, isPolynomial) => {
  const z = complex(0.7, -0.4)
  for (const angle of ['rad', 'deg', 'grad'] as const) {
    const equation = readLine(`${side}=0`, env, angle)
    const value = readLine(side, new Map([...env, ['z', z]]), angle)
    // The throw also narrows both unions, so that request and value can be read below.
    if (equation.kind !== 'equation' || value.kind !== 'value') throw new Error('Misread')
    // Only z is supplied and no angle unit is given, so z1, ans and the unit must already be
    // written into the text.
    const sent = evalComplexExpr(equation.request.expr!.split('=')[0]!, new Map([['z', z]]))
    expect(sent.equals(value.value)).toBe(true)
    expect(equation.isPolynomial).toBe(isPolynomial)
  }
})
