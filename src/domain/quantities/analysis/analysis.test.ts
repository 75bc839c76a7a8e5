/*
 * Checks three things that can be done with the dimensions of a formula's letters: judging whether
 * it is homogeneous, reading the units that a user declares, and finding the Π groups of some
 * variables. Most homogeneity cases declare nothing, so they also fix which meanings are assumed
 * for bare letters. Spanish messages are compared word for word or in part, and a change of
 * wording breaks these tests.
 */
import { expect, test } from 'vitest'
import { buckinghamPi } from './buckingham.ts'
import { checkHomogeneity, parseDeclarations } from './homogeneity.ts'

/**
 * Three outcomes come back: true, false, and null for a formula that couldn't be judged, such as
 * one with an unknown name or unit. A null must not be taken for a false.
 */
const verdict = (formula: string, declared = '') => {
  const { ok, homogeneous } = checkHomogeneity(formula, parseDeclarations(declared))
  return ok ? homogeneous : null
}

test.each([
  ['v² = v₀² + 2·a·x', '', true],
  ['F = G*M*m/r^2', '', true],
  ['T = 2*pi*sqrt(L/g)', 'T: s', true],
  ['T = 2*pi*(k/m)^(-1/2)', 'T: s', true],
  ['v = sqrt(v0^2 - 2*g*h)', '', true], // with every letter worth 1, the root of a negative number
  ['t = t0/sqrt(1 - v^2/c^2)', 't0: s', true],
  ['F - m*a = 0', '', true],
  ['s = v0 t + 1/2 a t^2', '', true], // no half of a year
  ['E = h*f', 'h: J*s', true],
  ['E = h*f', '', true], // where h is no height
  ['V = I*R', '', true],
  ['P*V = n*R*T', '', true],
  ['T = 2*pi*sqrt(L/g)', '', true],
  ['F = q*v*B', '', true],
  ['V = 4/3*pi*r^3', '', true],
  ['F = G*m1*m2/r^2', '', true],
  ['P₁*V₁/T₁ = P₂*V₂/T₂', '', true],
  ['e = v*t', '', true],
  ['d = m/V', '', true],
  ['PV = nRT', '', true],
  ['v = v0 + at', '', true], // no technical atmospheres
  ['x = x0 + v0t + 1/2at^2', '', true],
  ['P = mg', '', true], // nor milligrams
  ['Q = mcΔT', '', true],
  ['N = N0e^(-t/τ)', '', true],
  ['F = K·q1·q2/r²', '', true],
  ['x(t) = A·cos(ω·t)', '', true],
  ['H = v0²/(2g)', '', true], // no two grams
  ['v = sqrt(2 G M/R)', '', true], // nor two gauss
  ['s = 2² h', '', true],
  ['ΔS = Q/T', '', true],
  ['v = sqrt(γ*R*T/M)', '', true],
  ['E = mc', '', false],
  ['masa = 3', '', null],
  ['s2 = s1 + v*t', '', true],
  ['m1*v1 = m2*a2', '', false],
  ['E = m*v', '', false],
  ['P*V = n*R', '', false],
  ['v = sqrt(2*g*h) + t', '', false],
  ['v = 1 - 1', '', false],
  ['x = 3 s', '', false],
  ['m*g = 2 m', '', false],
  ['a = b = c', 'a: m; b: m; c: s', false],
  ['a == b', '', null],
  ['F = foo*a', '', null],
  ['x = y', 'x: foo', null],
])('%s with "%s"', (formula, declared, expected) => {
  expect(verdict(formula, declared)).toBe(expected)
})

test('the verdict in words, with what was assumed', () => {
  expect(checkHomogeneity('F = m*a')).toMatchObject({
    message:
      'Es homogénea, con F: fuerza, m: masa, a: aceleración. Todos los miembros tienen dimensión L·M·T⁻² (longitud · masa · tiempo⁻²) → kg·m/s².',
    assumed: ['F: fuerza [N]', 'm: masa [kg]', 'a: aceleración [m/s^2]'],
  })
  expect(checkHomogeneity('F = m*v').message).toBe(
    'NO es homogénea con F: fuerza, m: masa, v: velocidad. El miembro izquierdo es L·M·T⁻² (longitud · masa · tiempo⁻²) y el derecho es L·M·T⁻¹ (longitud · masa · tiempo⁻¹). Si una letra es otra cosa, declara su unidad.',
  )
  expect(checkHomogeneity('a = b = c', { a: 'm', b: 'm', c: 's' }).message).toBe(
    'NO es homogénea: el miembro izquierdo es L (longitud) y el 3.º es T (tiempo).',
  )
  // As one force, Fe would make it false.
  expect(checkHomogeneity('Fe = k*x^2').message).toMatch(
    /^Es homogénea, con Fe = F·e, F: fuerza, e: espacio, /,
  )
})

// The formulas are read strictly from left to right: v^2/2 g is (v²/2) · g, in m³/s⁴, which can't
// be a height. The message must then offer the parenthesis that makes both sides agree.
test.each([
  ['h=v^2/2 g', 'h = v^2/(2 g)'],
  ['v=sqrt(2) g h', 'v = sqrt(2 g h)'],
  ['T=2 pi sqrt(l)/g', 'T = 2 pi sqrt(l/g)'],
])('%s is not what a book means by it', (typed, meant) => {
  const { homogeneous, message } = checkHomogeneity(typed)
  expect(homogeneous).toBe(false)
  expect(message).toContain(`Con un paréntesis sí lo es: ${meant}.`)
})

test('declarations', () => {
  // A comma inside parentheses belongs to the unit, while outside them a semicolon, a comma or a
  // new line ends a declaration. An empty unit becomes 1.
  expect(parseDeclarations('E: J; m = kg, f: J/(kg, K)\nx:')).toEqual({
    E: 'J',
    m: 'kg',
    f: 'J/(kg, K)',
    x: '1',
  })
  expect(() => parseDeclarations('T: s; T: K')).toThrow('dos veces')
  expect(() => parseDeclarations('T: s; g m/s^2')).toThrow('«g m/s^2» no es una declaración')
})

// The columns are the declarations, the dependent variable, the groups, the relation and the
// repeated variables. In the first row m is repeated but ends with exponent 0, since no other
// variable holds mass, so it is in neither the group nor the relation. In the third, zz is no
// variable and the first one, u, takes its place. In the last, length and time can't cancel, so
// there is no group.
test.each([
  ['T: s; L: m; g: m/s^2; m: kg', 'T', ['T²·g/L'], 'T = C · L^(1/2) · g^(-1/2)', 'L g m'],
  ['F: N; rho: kg/m^3; v: m/s; D: m; mu: Pa*s', 'F', ['F/(ρ·v²·D²)', 'μ/(ρ·v·D)'], 'Π₁ = f(Π₂)', 'rho v D'],
  [
    'u: J/m^3; T: K; k_B: J/K; hbar: J*s; c: m/s',
    'zz',
    ['u·ħ³·c³/(T⁴·k_B⁴)'],
    'u = C · T^4 · k_B^4 · ħ^-3 · c^-3',
    'T k_B hbar c',
  ],
  ['a: m; b: s', 'a', [], '', 'b a'],
])('the Π groups of %s', (variables, dependent, groups, relation, repeating) => {
  const result = buckinghamPi(Object.entries(parseDeclarations(variables)), { dependent })
  expect(result.groups.map(({ text }) => text)).toEqual(groups)
  expect([result.relation, result.repeating.join(' ')]).toEqual([relation, repeating])
})

test('Π groups that cannot be looked for', () => {
  expect(() => buckinghamPi([['x', 'm']])).toThrow('Hacen falta al menos dos variables.')
  expect(() =>
    buckinghamPi([
      ['x', 'm'],
      ['x', 's'],
    ]),
  ).toThrow('Hay variables con el mismo nombre.')
  // The error has to name the variable too, because the unit alone doesn't tell which declaration
  // to mend.
  expect(() =>
    buckinghamPi([
      ['x', 'm'],
      ['y', 'foo'],
    ]),
  ).toThrow('Unidad de «y»: No conozco la unidad «foo».')
})
