/*
 * Pins down how a typed line is read, from the text alone: its label and free letters, the
 * sentence that refuses it, its value at a point, its remarks and the coefficients of a plane.
 * Refusals go through tryParseObjectLine, which turns the thrown error into a result; the other
 * tests call parseObjectLine, so an unexpected refusal fails them by throwing. The rows share no
 * state.
 */
import { expect, test } from 'vitest'
import { parseObjectLine, tryParseObjectLine } from './language.ts'

// Many rows differ from a neighbour in one point. In `z = a r^2 ; r=0..2` the range makes r a
// coordinate, while in `x^2 + z^2 = r^2` it stays a free letter. The constant 1e9 tries the
// tolerance of planeOf: slopes taken as differences of such numbers are off by up to about 1e-7,
// which a probe a thousand away turns into 1e-4, still below the allowed 1e-9 × 1e9 = 1. `abs(x +
// 3) + y + z` fits the near probe at x = -2.2 and misses by 2020 at x = -1013.
test.each([
  ['x^2 + y^2', 'Superficie z = f(x,y)', []],
  ['x^2 = z', 'Superficie z = f(x,y)', []],
  ['y = x^2', 'Superficie y = f(x,z)', []],
  ['x = y z ; y=0..a', 'Superficie x = f(y,z)', ['a']],
  ['z = b y^2 + a x^2 + phi', 'Superficie z = f(x,y)', ['a', 'b', 'phi']],
  ['z = A cos(x + φ)', 'Superficie z = f(x,y)', ['A', 'phi']],
  ['z = x >= 0 ? 1 : 0', 'Superficie z = f(x,y)', []],
  ['(x+1)^2 + atan2(y, x)', 'Superficie z = f(x,y)', []],
  ['z = x ; y=0..1 ; x=0..2y', 'Superficie sobre una región', []],
  ['z = 1 ; r=0..1+cos(θ) ; θ=0..2π', 'Superficie sobre una región', []],
  ['z = 2z^2', 'Superficie implícita', []],
  ['z = a r^2 ; r=0..2', 'Superficie sobre una región', ['a']],
  ['r = 2', 'Superficie implícita', []],
  ['x^2 + z^2 = r^2', 'Superficie implícita', ['r']],
  ['x²+y²+z²=4', 'Superficie implícita', []],
  ['(x-1)^2 + y^2 = max(z, 1)', 'Superficie implícita', []],
  ['x + y + z = a', 'Superficie implícita', ['a']],
  ['abs(x + 3) + y + z = 0', 'Superficie implícita', []],
  ['0.1x + 0.7y + z = 1e9', 'Plano', []],
  ['(2u, 3v, 1)', 'Superficie paramétrica', []],
  ['(u, v, t)', 'Superficie paramétrica', ['t']],
  ['(cos t, sen t)', 'Curva en el espacio', []],
  ['(1, 2)', 'Punto', []],
  ["Q1' = (1, k, 2)", "Punto Q1'", ['k']],
  ['z = abxy(s + abs(x))', 'Superficie z = f(x,y)', ['a', 'b', 's']],
  ['A(1, 2, 3)', 'Punto A', []],
  ['r(t) = (0,5t, t, k1)', 'Curva en el espacio', ['k1']],
  ['f(x, y) = x y', 'Superficie z = f(x,y)', []],
  ['z = vx + vy + ΔT', 'Superficie z = f(x,y)', ['DeltaT', 'v']],
  ['(vx t, vy t, vz t)', 'Curva en el espacio', ['v_x', 'v_y', 'v_z']],
  ['T = 20 + x² + ay²', 'Superficie z = f(x,y)', ['a']],
  ['z = Ta + (T0 − Ta)e^(−kx)', 'Superficie z = f(x,y)', ['T0', 'T_a', 'k']],
  ['(R cos t, R sen t, vt)', 'Curva en el espacio', ['R', 'v']],
  ['V(x, y) = k x y', 'Superficie z = f(x,y)', ['k']],
  ['A(1,5; 2; 3)', 'Punto A', []],
  ['r = (1, 2, 3)', 'Punto', []],
  ['(x, y, z) = (1, 2, a) + t(1, 1, 1)', 'Recta', ['a']],
  ['r: (x,y,z) = (1,2,3) - 2λ(1,0,1)', 'Recta', []],
  ['r = (1+t, 2-t, 3t)', 'Recta', []],
  ['x = 1,5 + t; y = 2 - t; z = 3t', 'Recta', []],
  ['x = 1 + 2λ; y = a; z = 5λ', 'Recta', ['a']],
  ['x = 1 + λ + 2μ; y = 2 - μ; z = λ', 'Superficie paramétrica', []],
  ['u = (1, λ, 2)', 'Punto', ['lambda']],
  ['(x - 1)/2 = (y + 3)/4 = z', 'Recta', []],
  ['r: (x - 1)/2 = (y + 3)/4 = z/5', 'Recta', []],
  ['π: x + y + z = 1', 'Plano', []],
  ['π₁ ≡ x + 2y = 4', 'Plano', []],
  ['f(x; y) = x y', 'Superficie z = f(x,y)', []],
  ['(1, 2, 3) + t^2(1, 1, 1)', 'Curva en el espacio', []],
  ['x(t) = 1,5cos t, y(t) = sin t, z(t) = a t, 0 ≤ t ≤ 2π', 'Curva en el espacio', ['a']],
  ['(x,y,z) = (1,0,0) + s(1,1,0) + t(0,1,1)', 'Superficie paramétrica', []],
  ['x^(1,5) + y', 'Superficie z = f(x,y)', []],
  ['r = (x^2 + y^2)', 'Superficie implícita', ['r']],
  ['rev(0,5x, 0, 1,5)', 'Sólido de revolución (eje x)', []],
  ['<-y, x, z', 'Campo vectorial', []],
  ['F = ⟨−y, x⟩', 'Campo vectorial', []],
  ['F(x, y, z) = (−y, x, 0)', 'Campo vectorial', []],
  ['z = x² + y², 0 ≤ x ≤ 1', 'Superficie sobre una región', []],
  ['(cos t, sen t, t), t ∈ [0; 4π]', 'Curva en el espacio', []],
  ['REVOLUCIÓN (x^2, 0, b, Y)', 'Sólido de revolución (eje y)', ['b']],
])('%s is: %s', (line, label, params) => {
  // Kind, data and remarks go unchecked here, but params must match in full and in order. The sort
  // is by character code, so capitals come first: T0, T_a, k.
  expect(parseObjectLine(line)).toMatchObject({ label, params })
})

// `x = y = 2` has the three sides of a symmetric line, but none with z, so it falls through to the
// count of equals signs.
test.each([
  [' ; t=0..1', 'Escribe una expresión.'],
  ['z =', 'Escribe una expresión.'],
  ['x^2 + 2z', 'Si la expresión usa z, escribe una ecuación: F(x,y,z) = 0.'],
  ['x = y = 2', 'Una ecuación lleva un solo signo «=».'],
  ['z = x^2 + Y^2', 'Escribe y en minúscula: Y es otra letra, con su deslizador.'],
  ['X^2 + y^2', 'Escribe x en minúscula: X es otra letra, con su deslizador.'],
  ['<x>', 'Un campo vectorial lleva 2 o 3 componentes: <P, Q, R>.'],
  ['(1,5,2, 3)', 'Una tupla lleva 2 o 3 componentes.'],
  ['rev(x, 1)', 'Usa rev(f(x), a, b) o rev(f(x), a, b, y).'],
  ['rev(x, 0, 1, z)', 'El eje de revolución debe ser x o y.'],
  ['z = x ; w=0..1', 'El rango de «w» no aplica a esta superficie.'],
  ['(t, t) ; t=3', expect.stringContaining('No entiendo el rango «t=3»: escríbelo como t=0..2pi')],
  ['x^2 + y^2 <= 4', 'Una desigualdad va tras una superficie: z = xy; x²+y² ≤ 4.'],
  ['z = log(1,5)', expect.stringContaining('¿1.5, o 1 y 5?')],
  ['z = {x² si x < 0; 0 si x ≥ 0}', 'Por trozos se escribe aquí If(x < 0, x^2, 0).'],
  ['z = sqr(x)', 'La función «sqr» no se puede usar aquí.'],
  ['z = Abc', 'No reconozco «Abc».'],
  ['V(r, h) = πr²h', 'Una función se escribe aquí con x e y: V(x, y) = …'],
  ['E = ½mv²', expect.stringContaining('necesita x, y o z')],
  ['T = aT + 5x', expect.stringContaining('T_a')],
])('%s is refused: %s', (line, error) => {
  expect(tryParseObjectLine(line)).toEqual({ ok: false, error })
})

// Conditions become terms 0*sqrt(more - less). At (2, 3), x² + y² is 13: the limit 13 adds 0 and
// leaves 6, the limit 12 gives sqrt(-1) and so NaN. In `z ≥ 0` the z stands for the function
// itself, here 4 - 4 - 9 = -9. The difference of two logarithms without a value must not be merged
// into ln(2/3).
test.each([
  ['z = 1,5x + max(1, 2)', 5],
  ['z = Sen(0,5x) + [x + 1]y', Math.sin(1) + 9],
  ['If(x < 0, 1, log10(50x))', 2],
  ['z = ln(x) + log(x) + sen(y)', Math.log(2) + Math.log10(2) + Math.sin(3)],
  ['z = ln(-x) - ln(-y)', Number.NaN],
  ['z = xy; x² + y² ≤ 13', 6],
  ['z = 2θ', 2 * Math.atan2(3, 2)],
  ['z = xy; x² + y² ≤ 12', Number.NaN],
  ['z = 4 − x² − y²; z ≥ 0', Number.NaN],
  ['z = x + y, 1 < x < y, x + y ≤ a + 4', 5],
])('%s at (2, 3)', (line, value) => {
  const { kind, data } = parseObjectLine(line)
  // Any other kind yields false and fails. toBe compares with Object.is, so NaN matches NaN.
  expect(kind === 'surface' && data.f.bind()(2, 3)).toBe(value)
})

// `z ≥ 0` has one limit only, so it is a condition and not a range, and a surface alone uses
// conditions. A decimal comma elsewhere in the line, as in 2,5t, turns the dot of 1.234 into a
// thousands sign.
test.each([
  ['z = ln x + log10(x) + log(x, 2) ; x=1..2', []],
  ['x^2 + y^2 = 4 ; z=0..1', ['el rango de «z» no se usa']],
  ['x² + y² + z² = 4; z ≥ 0', ['«z ≥ 0» no se usa']],
  ['(2,5t; t; 0) ; t=0..1.234', [expect.stringContaining('«1.234» se lee como 1234')]],
  ['z = 1.236x + 2.5y', []],
])('%s remarks: %j', (line, remarks) => {
  expect(parseObjectLine(line).remarks).toEqual(remarks)
})

test('a plane knows its coefficients', () => {
  // F is left minus right, so d is -F(0, 0, 0) = 1.5, and z from the right side counts -1.
  expect(parseObjectLine('x + 2y = 1,5 + z').data).toMatchObject({ coef: [1, 2, -1, 1.5] })
  expect(parseObjectLine('x + 2,5y = 1.234 + z').data).toMatchObject({ coef: [1, 2.5, -1, 1234] })
})
