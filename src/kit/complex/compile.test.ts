import { expect, test } from 'vitest'
import { complex } from '../../engines/complex/number.ts'
import { compileZFunction, evalComplexExpr } from './compile.ts'

const env = new Map([
  ['z', complex(3, 4)],
  ['x', complex(2)],
])

test.each([
  // Products without a sign, bars and powers
  ['2z', '6+8i'],
  ['z(2)', '6+8i'],
  ['||z|-1|', '4'],
  ['|z||z|', '25'],
  ['|(2|z|)|', '10'],
  ['-2^2', '-4'],
  ['2^3^2', '512'],
  ['2^-1', '0.5'],
  ['x²3', '12'],
  // Calls without parentheses take what is written together
  ['sin 2x', '-0.7568024953'],
  ['sin x cos x', '-0.3784012477'],
  ['sin x/x', '0.4546487134'],
  ['2cis 2π/3', '-1+1.732050808i'],
  ['cos 60° i', '0.5i'],
  ['√2i', '1.414213562i'],
  ['sinx^2', '-0.7568024953'],
  ['sin2.5', '0.5984721441'],
  ['√2.5', '1.58113883'],
  ['2ⅇ3', '16.30969097'],
  // Functions
  ['e^(iπ)', '-1'],
  ['(1+i)!', '0.6529654964+0.3430658398i'],
  ['log(8, 2)', '3'],
  ['conjugate(z) + Re(z)', '6-4i'],
  ['root(-8, 3)', '1+1.732050808i'],
  ['cbrt(-8)', '1+1.732050808i'],
  ['i^2025', 'i'],
  ['(20+5i)%*200', '40+10i'],
  ['min(3, -1, 2)', '-1'],
  // As books write them
  ['z·z̄', '25'],
  ['1/j40-j0,5', '-0.525i'],
  ['e^(j90°)', 'i'],
  // Decimal commas
  ['1,5+2i', '1.5+2i'],
  ['sqrt(2,25)', '1.5'],
  ['root(8,3)', '2'],
  ['10 000', '10000'],
  ['4^(0,5)', '2'],
  ['2(3,4)', '6.8'],
  ['nthRoot((2,25),2)', '1.5'],
  // Rounding is no value, but a small number is
  ['e^(iπ)+1', '0'],
  ['0.1+0.2-0.3', '0'],
  ['1e-15+2e-15i', '1e-15+2e-15i'],
  ['im(1+1e-20i)', '1e-20'],
  ['sqrt(e^(-iπ))', 'i'],
  // Angles in radians
  ['sin 30°', '0.5'],
  ['sin(π)', '0'],
  ['tan(π/2)', 'Infinity'],
  // An argument that is lowered, as Spanish textbooks write it
  ['2_{60°}·3_30°', '6i'],
  ['2_30°^3', '8i'],
  ['√2_45°', '1+i'],
  ['4_{−π/2}', '-4i'],
  ['0/0', 'NaN'],
  ['arg(0)', 'NaN'],
])('%s is %s', (text, value) => {
  expect(String(evalComplexExpr(text, env))).toBe(value)
})

test.each([
  ['5∠30', 'deg', '4.330127019+2.5i'],
  ['5∠90 + 5∠-90', 'deg', '0'],
  ['1∠45°', 'grad', '0.7071067812+0.7071067812i'],
  ['sin 30°', 'deg', '0.5'],
  ['cos(270)', 'deg', '0'],
  ['asin(1)', 'deg', '90'],
  ['asec(2)', 'deg', '60'],
  ['arg(i)', 'grad', '100'],
  ['cis(60)', 'deg', '0.5+0.8660254038i'],
  ['6∠120°/2∠30°', 'deg', '3i'],
  ['10∠30/(2+i)', 'deg', '4.464101615+0.2679491924i'],
  ['e^(i*90°) + exp(i*90°)', 'deg', '2i'],
  ['e^(i*asin(1)*1°)', 'deg', 'i'],
] as const)('%s in %s is %s', (text, angle, value) => {
  expect(String(evalComplexExpr(text, env, { angle }))).toBe(value)
})

test.each([
  ['', 'Escribe una expresión.'],
  ['(2', 'Falta cerrar un paréntesis.'],
  ['|2', 'Falta cerrar una barra «|» del valor absoluto.'],
  ['5∠', 'Fasor incompleto: usa la forma r∠θ (p. ej. 5∠30°).'],
  ['2, 3', 'Aquí va un solo valor.'],
  ['(3,4)', '«(3, 4)» es ambiguo: escribe el par como a+bi, o el decimal con punto.'],
  ['root(z)', '«root» necesita dos argumentos.'],
  ['log(1,5)', '¿1.5, o 1 y 5? Escribe log(1.5) o log(1; 5).'],
  ['2∠(30+i)', 'En r∠θ, r y θ deben ser reales: escribe cada fasor entre paréntesis.'],
  ['floor(2.5)', '«floor» no se calcula aquí con números complejos, sino en la Calculadora.'],
  ['foo(2)', 'No conozco «foo».'],
  // Names that every object has
  ['toString', 'No conozco «toString».'],
  ['constructor(2)', 'No conozco «constructor».'],
])('%s fails with %s', (text, message) => {
  expect(() => evalComplexExpr(text, env)).toThrow(expect.objectContaining({ message }))
})

test('functions of a plane know their variable and their constants only', () => {
  expect(compileZFunction('z^2 + c', { env: new Map([['c', complex(0, 1)]]) })(complex(2))).toEqual(
    complex(4, 1),
  )
  expect(compileZFunction('f(z) = 1/z')(complex(0, 1))).toEqual(complex(0, -1))
  expect(() => compileZFunction('z + w')).toThrow(new Error('Variable no definida: «w». Usa z.'))
})
