/*
 * Runs lines as a student types them through a small graph and checks what becomes of the last
 * one, while the lines before it supply definitions. The large tables fix its kind with its
 * sliders, its value at one x, the message that refuses it and the note it gives. Separate tests
 * cover the text of a range, the unknown of a slope field, points that share a line and a long
 * list of data. As the cases run the whole path, a change in parsing, compiling or writing
 * formulas can show up in several tables at once.
 */
import { expect, test } from 'vitest'
import { graphWith } from '../control/test-graph.ts'
import { functionOf } from '../control/tracer.ts'
import { parseRangeSuffix, writeRangeSuffix } from './range-suffix.ts'

/**
 * The separator needs a space on both sides. That keeps `si(x<0; 1; 2)` or the point `(1,5; 2)` in
 * one line, so a case must not put a space before a semicolon of its own.
 */
const read = (lines: string) => graphWith(lines.split(' ; '), { width: 100, height: 100 })

// The third column lists the sliders in sorted order, capitals before small letters and Greek
// letters under their names: A sen(ωx + α) gives A alpha omega. Earlier lines can change the kind
// of the last: f(t) = t is an equation to solve once f(t) = t^2 stands above it, while f(x) = x^2
// - a after f(x) = x^2 is still a function.
test.each([
  ['y = a x^2 + b', 'function', 'a b'],
  ['y(x) = 3x + b', 'function', 'b'],
  ['y = y₀(1 + x)^2', 'function', 'y0'],
  ['f(x) = f₀(1 + x/340)', 'function', 'f_0'],
  ['y - y1 = (y2-y1)/(x2-x1)·(x - x1)', 'implicit', 'x1 x2 y1 y2'],
  ['g(t) = k1 t + m_0', 'function', 'k1 m_0'],
  ['sen²x + √2 + sin2x + lnx + x mod 2', 'function', ''],
  ['A sen(ωx + α)', 'function', 'A alpha omega'],
  ['y = x^2, -oo < x <= 2', 'function', ''],
  ['sin(x) = 0.5', 'implicit', ''],
  ['x = 2', 'implicit', ''],
  ['f(t) = t^2 ; f(t) = t', 'implicit', ''],
  ['f(x) = x^2 ; f(x) = f′(x)', 'implicit', ''],
  ['f(x) = x^2 ; f(x) = x^2 - a', 'function', 'a'],
  ['y = y0 + vx', 'function', 'v y0'],
  ['y = ½ax² + v0x + 3', 'function', 'a v0'],
  ['y = (vy/vx) x − 5x²/vx²', 'function', 'v_x v_y'],
  ['(v0x t, vy t − 5t²)', 'parametric', 'v_0x v_y'],
  ['x(t) = vx t', 'function', 'v_x'],
  ['Ec(v) = ½mv²', 'function', 'm'],
  ['CT(q) = 100 + 5q ; y = CT(x)/x', 'function', ''],
  ['T(t) = Ta + (T0 − Ta)e^(−kt)', 'function', 'T0 T_a k'],
  ['R(T) = R0(1 + αT)', 'function', 'R0 alpha'],
  ['E(λ) = hc/λ', 'function', 'c h'],
  ['F = −kx', 'function', 'k'],
  ['r = 2x + a', 'function', 'a'],
  ['π = 2x', 'implicit', ''],
  ['UC(t) = U0 e^(−t/RC)', 'function', 'C R U0'],
  ['f(x) = x² ; Af(x) = 3', 'implicit', 'A'],
  ['ax² + bxy + cy² + dx = f', 'implicit', 'a b c d f'],
  ['x^2 ≤ y', 'inequality', ''],
  ['0,5<x<1,5', 'inequality', ''],
  ['y > a y x < 3', 'inequality', 'a'],
  ['1 <= x^2 + y^2 <= R', 'inequality', 'R'],
  ['2x + y ≤ 4,5, x ≥ 0, y ≥ a', 'inequality', 'a'],
  ['A = (1, 2)', 'point', ''],
  ['v = (3, k)', 'vector', 'k'],
  ['vector((1,1),(2,3))', 'vector', ''],
  ['(t, t^2), -2 <= t <= 2', 'parametric', ''],
  ['x(t) = 5t ; y(t) = 20t - 5t^2 ; (x(t), y(t)), 0 <= t <= 4', 'parametric', ''],
  ['y(t) = 5t^2 ; vector((0, 0), (t, y(t)))', 'vector', 't'],
  ['r = cos3θ, 0 <= θ <= b', 'polar', 'b'],
  ['r₁(θ) = 1 + cos θ, 0 <= θ <= π', 'polar', ''],
  ['dy/dx = xy', 'slopefield', ''],
  ["y'(x) = a - y(x)", 'slopefield', 'a'],
  ["y'(t) = t y(t)", 'slopefield', ''],
  ['dy/dt = k(20 - y)', 'slopefield', 'k'],
  ["y' = -2t y", 'slopefield', ''],
  ['dy/dx = t y', 'slopefield', 't'],
  ['dP/dt = kP(1 − P/K)', 'slopefield', 'K k'],
  ['x(t) = x0 + 5t', 'function', 'x0'],
  ['A(b) = k b(10 - b), 0 < b < 10', 'function', 'k'],
  ['k(b) = ax + 1', 'implicit', 'a b k'],
  ['campo vectorial((-y, x))', 'vectorfield', ''],
  ['datos((1,2),(3,4,0.1))', 'scatter', ''],
  ['área(a x, 0, b)', 'region', 'a b'],
  ['normal(x^2, 0)', 'implicit', ''],
  ['f(x) = x^2 ; (a, f′(a))', 'point', 'a'],
])('%s is a %s', (lines, kind, params) => {
  // The error comes first in the compared list, so a line that fails to parse shows its message in
  // the diff and not just a missing kind.
  const { last, error } = read(lines)
  expect([error, last.info?.kind, last.info?.params.join(' ')]).toEqual([undefined, kind, params])
})

// Each row gives x and the value expected there, with sliders standing at 1: h(t) + a t at 3 is 45
// + 3 = 48. NaN means that the function has no value at that x. Square brackets round down when
// they stand alone but only group in 3[(x + 1)^2 + 1] + [x]^2, which at 1.5 is 3 · 7.25 + 1 =
// 22.75. The Taylor polynomial of 1/(1-x) is asked for order 20 and gives 13 at x = 1, one for
// each order from 0 to 12, because the order stops there.
test.each([
  ['log(x) + ln(x)', 100, 2 + Math.log(100)],
  ['gamma(x) + 2Γ(x - 4.5) + γ(x + 1)', 5, 24 + 2 * Math.sqrt(Math.PI) + 6],
  ['xΓ(x) + xgamma (x)', 4, 48],
  ['derivada(x ln x)', 10, Math.log(10) + 1],
  ['diff(x^3, x, 2)', 2, 12],
  ['f(x) = x^3 ; g(x) = derivada(f) ; g(x) + 1', 2, 13],
  ['f(x) = x^2, 0 <= x <= 3 ; f′(x)', 5, Number.NaN],
  ['x(t) = 5t^2 ; f(t) = x(t) + x′(t)', 2, 40],
  ['y(t) = 20t - 5t^2 ; y′(t)', 3, -10],
  ['h(t) = 5t^2 ; h(t) + a t', 3, 48],
  ['h(t) = 5t^2 ; h(t - 1) + h(a t)', 3, 65],
  ['x(t) = 5t^2 ; x(2t) + x′(t - 1)', 3, 200],
  ['C(q) = q^2 + 10 ; C(q)/q + C′(q) - a q', 2, 9],
  ['V(r) = r^3 ; f(x) = r x ; V′(r) + f(4)', 2, 16],
  ['v(t) = 3 - 2t ; |v(t)|', 2, 1],
  ['x(t) = 5t^2 ; x(3) + x(2,5)', 0, 76.25],
  ['y1 = x^2 ; y2 = 2x ; y2(3) + y1(x)', 2, 10],
  ['x^3 ; diff(y1)', 2, 12],
  ['f₁(x) = x^2 - 4 ; f₁(x) + f₁′(2x) + k₁(x + 1)', 3, 21],
  ['v₁(t) = 3 - 2t ; y₂ = x^2 ; y₂(x) + v₁(2) + log₂(x)', 4, 17],
  ['f(x) = ln x ; g(t) = f(t^2) ; g(x) + f′′(x)', 10, Math.log(100) - 0.01],
  ['x^3 ; derivada(y1, 2)', 2, 12],
  ['f(x) = x^4 ; derivada(f′(2x))', 1, 96],
  ['tangente(x^3 - 3x, 2)', 0, -16],
  ['Tangente(x^2,1)', 3, 5],
  ['Derivar(x^3)', 2, 12],
  ['normal(x^2, 1)', 3, 0],
  ['taylor(tan x, 0, 7)', 1, 1 + 1 / 3 + 2 / 15 + 17 / 315],
  ['taylor(1/(1-x), 0, 20)', 1, 13],
  ['ajuste((1,0), (e,2), (e^2,4), logarítmica)', 10, 2 * Math.log(10)],
  ['If(x<0, -x, If(x<1, x^2, 2))', -3, 3],
  ['si(x<0, -x, x^2)', 3, 9],
  ['y = Si(x<0; 1; si(x<2; 5x; 2))', 1, 5],
  ['x^(1/3) + ∛x + |x|', -8, 4],
  ['ln(x) - ln(x - 1)', -1, Number.NaN],
  ['derivada(ln x)', -1, Number.NaN],
  ['taylor(sin(x)/x, 0)', 3, -0.5],
  ['log_2(x) + log₂x + log_(1/2)(x) + log_4 x', 16, 6],
  ['y = 0,5x + Sen(0,5πx) + 2(0,5)^x', 1, 2.5],
  ['x^(1,5), 0,5 < x < 4,5', 4, 8],
  ['x^2,0<x<1', 2, Number.NaN],
  ['x^2,0<x<1,5', 1.25, 1.5625],
  ['log(1,5x) + C(5,2)', 20, Math.log10(30) + 10],
  ['y=[x]', -2.5, -3],
  ['x - [x/2] + [x + 1]', 3.5, 6.5],
  ['y = Ent(x) + ENT[2x]', 1.5, 4],
  ['y = x² con x ∈ (0,5; 2]', 2, 4],
  ['x², x ∈ [0, 2)', 2, Number.NaN],
  ['3[(x + 1)^2 + 1] + [x]^2', 1.5, 22.75],
  ['x^2 + e^-kx·0 + sen x e^x', 0, 0],
  ['f(x) = x^2, 0 <= x <= 3 ; f(x) + f(1) + f(x + 1)', 2, 14],
  ['f(x) = x^2, 0 <= x <= 3 ; 2f(x)', 4, Number.NaN],
  ['f(x) = {x<0: -x, x^2} ; tangente(f, 3) ', 4, 15],
  ['f(x) = {x<0 || x>5: 0, x^2} ; f(f(x)), 0<x<9', 2, 16],
  ['f(x) = {x<1: x, 1} ; f(f(x))', -2, -2],
  ['f(x) = {x<1: x, 1} ; g(x) = {x<2: f(x), 4} ; g(x) + 1', 1.5, 2],
  ['f(x) = {x + 1 si x <= 0, x^2 si x > 0}', 3, 9],
  ['f(x) = {x + 1, x <= 0, 2x, x > 0}', -3, -2],
  ['f(x)=x² si x<0', -3, 9],
  ['x > 0 ? 1 : 2x', -3, -6],
  ['f(x)=x² si x<0', 3, Number.NaN],
  ['f(x) = x^2 si x < 0, 2x si 0 <= x < 2, 7 en otro caso', 5, 7],
  ['y = x + 1, si x <= 0; x^2, si x > 0', 3, 9],
  ['g(x) = {-x para x < 0; x si no}', 3, 3],
  ['φ(x) = x² ; θ(x) = φ(x) + 1 ; φ(x) + θ(2)', 3, 14],
  ['CT(q) = 100 + 5q ; CT(x)/x', 10, 15],
  ['y1 = 2[x + 1] ; y1(x) + ||x| - 3|', 1, 6],
])('%s at %d', (lines, x, y) => {
  const { last, error } = read(lines)
  // Checked before the value, so that a refused line fails with its message instead of a call on a
  // missing function.
  expect(error).toBeUndefined()
  // `closeTo` never matches NaN, as a difference with NaN is NaN too, so that case is compared by
  // `toEqual`, which takes NaN as equal to itself.
  expect(functionOf(last)!(x)).toEqual(Number.isNaN(y) ? y : expect.closeTo(y, 8))
})

// The second column is only a piece of the message. `{x: 1}` fails because x is taken as the
// condition and is no comparison, and `{1, x<0: 2}` because a branch without a condition stands
// before the last. `y = [1:3e7]` is refused while its tree is walked, before anything is compiled.
// In the last row each function multiplies the one before five times, 1, 5, 25, 125, 625, 3125 and
// so on, which passes the limit of 3000 parts; its names skip e, since a function called e is
// refused for another reason.
test.each([
  ['foo(x)', 'Función desconocida: «foo»'],
  ['ans + x', 'la tecla ans de este teclado escribe aquí su valor'],
  ['2∠30', 'aquí solo se dibujan valores reales'],
  ['nCr()', 'Faltan argumentos para «nCr»'],
  ['nthRoot(8)', 'Faltan argumentos para «nthRoot»'],
  ['integrate(x,x,0,1)', 'Las integrales no se calculan aquí'],
  ['lim(sin(x)/x, x, 0)', 'Los límites no se calculan aquí'],
  ['x, 2x', 'No entiendo la coma'],
  ['f(x)=x², g(x)=2x', 'cada ecuación en su propia línea'],
  ['r^2 = cos(2θ)', 'necesita x o y'],
  ['v = v0 + at', 'v(t) = …'],
  ['E = ½mv²', 'E(v) = …'],
  ['a_n = 2n + 1', ' a(n) = …'],
  ['ρ = 2 sen θ', 'polar se escribe r = …'],
  ['dx/dy = y', 'No entiendo «dx»'],
  ['x^2 + i', 'unidad imaginaria'],
  ['(x, 1)', 'Un punto no puede depender'],
  ['x + y', 'Para usar y escribe una ecuación'],
  ['y > x || y < 0', 'Entre inecuaciones usa &&'],
  ['y >', 'falta algo al final'],
  ['x2 + 1', '¿x² o 2x?'],
  ['Y = x^2', 'Escribe y en minúscula'],
  ['y = X^2 + 1', 'Escribe x en minúscula'],
  ['segunda x', 'No conozco «segunda»'],
  ['area + x', 'area(…)'],
  ['{x: 1}', 'Condición no válida: «x»'],
  ['{1, x<0: 2}', 'Solo la última rama'],
  ['datos((1,pi))', 'Usa datos('],
  ['y = [1:3e7]', 'un solo valor'],
  ['ajuste((config(1), 1), (2, 2))', 'Función desconocida: «config»'],
  ['ajuste((a, 1), (2, 2))', 'Uso: ajuste'],
  ['riemann(x^2, 0, 2, ∞)', 'n debe ser un número entero'],
  ['riemann(x^2, 0, 2, 4, arriba)', 'izq, der, medio, trapecio o simpson'],
  ['taylor(sin(x), 0, n)', 'no admite deslizadores'],
  ['x + diff(x^2)', 'va en una línea propia'],
  ['F(x) = area(x^2, 0, x)', 'va en una línea propia'],
  ["f'(x)", 'ninguna función «f»'],
  ['x(t) + 1', 'p. ej. x(t) = t^2'],
  ['g(x) + 3', 'ninguna función «g»'],
  ['y = p(x)', 'ninguna función «p»'],
  ['a x ; area(a, 0, 1)', 'ninguna función «a»'],
  ['y1 + 3 ; f(x) = x ; f + 3', '«f» es una función'],
  ['f(x) = f(x - 1)', 'Referencia circular'],
  ['e(t) = 20t - 5t^2', 'escribe E(t) = …'],
  ['e(x) = 2x + 1', 'escribe E(x) = …'],
  ['e = 2x + 1', 'escribe E(x) = …'],
  ['r = p/(1 + e cos θ)', '¿e es el número'],
  ['d²y/dx² = −y', 'No entiendo'],
  ['B(q) = IT(q) − 3', 'ninguna función «IT»'],
  ['f(x,y) = x^2 + y^2', 'Gráficas 3D'],
  ['(x,y,z) = (1,2,3) + t(1,1,1)', 'Gráficas 3D'],
  ['A(1;2;3)', 'Gráficas 3D'],
  ['r = (1+t,2-t,3t)', 'Gráficas 3D'],
  ['area(r, 0, π)', 'p. ej. r = 1 + cos θ'],
  ['r = 1 ; r = 2 ; area(r, 0, π)', 'varias curvas'],
  ['r = 1 ; area(x, r1)', 'dos funciones'],
  ['derivada(x!)', 'No se puede derivar'],
  [
    [...'abcdfgh'].map((f, k) => `${f}(x) = ${k ? `${'abcdfgh'[k - 1]}(x)`.repeat(5) : 'x'}`).join(' ; '),
    'demasiado larga',
  ],
])('%s is refused', (lines, message) => {
  // A line that is accepted has no error text, so it fails here as well.
  expect(read(lines).error).toContain(message)
})

// `undefined` stands for a line without a note. For area(x^2 - 2x, 0, 3) the integral is 9 − 9 =
// 0, while the area adds 4/3 on each side of the cut at 2, which makes 2.6666667. The right
// Riemann sum is 0.5 · (0.25 + 1 + 2.25 + 4) = 3.75. In the series of sin x the coefficient −1/6
// is recognized as a fraction and written − x^3/6, zero terms vanish and the leading plus is
// dropped. The pieces of {x^2<2: x^2, 2} meet at the value 2, so no jump is reported.
test.each([
  ['area(x^2, x)', '∫[0, 1] (x^2 − x) dx = −0.16666667 · |A| = 0.16666667'],
  ['f(x) = x^2 - 1 ; area(f,0,1)', '∫[0, 1] f(x) dx = −0.66666667 · |A| = 0.66666667'],
  ['f(x) = 3x ; g(x) = x ; area(f,g,0,1)', '∫[0, 1] (f(x) − g(x)) dx = 1 · |A| = 1'],
  ['area(x^2 - 2x, 0, 3)', '∫[0, 3] (x^2-2x) dx = 0 · |A| = 2.6666667  (cortes en x = 0, 2)'],
  ['area(sen x, 0, 2π)', '∫[0, 2π] sin(x) dx = 0 · |A| = 4  (cortes en x = 0, π, 2π)'],
  ['area(ln x, 0, 1)', '∫[0, 1] ln(x) dx = −1 · |A| = 1'],
  ['area(1/x, -1, 2)', 'La integral no converge en ese intervalo.'],
  ['area(tan x, 0, 3)', 'La integral no converge en ese intervalo.'],
  ['area(x^2)', 'La curva no corta el eje x dos veces: usa area(f, a, b).'],
  ['r = 1 + cos θ ; area(r, 0, π)', 'A = ½∫[0, π] r² dθ = 2.3561945 = 3π/4'],
  ['r = 2 ; area(r,0,2π)', 'A = ½∫[0, 2π] r² dθ = 12.566371 = 4π'],
  ['area(r = 1 + cos(θ))', 'A = ½∫[0, 2π] r² dθ = 4.712389 = 3π/2'],
  ['f(x) = {x<1: x, 3} ; area(f(x), 0, 2)', '∫[0, 2] f(x) dx = 3.5 · |A| = 3.5'],
  [
    'riemann(x^2, 0, 2, 4, der)',
    'Suma de Riemann (derecha, n = 4): S = 3.75 · ∫ ≈ 2.666666667 · error = 1.08',
  ],
  ['riemann(x^2, 0, 3, 5, simpson)', 'Suma de Riemann (Simpson, n = 6): S = 9 · ∫ ≈ 9 · error = 0'],
  ['riemann(x, 0, b, 1e9)', 'Suma de Riemann (izquierda, n = 10000)'],
  ['area(r = sqrt(4cos(2θ)))', 'A = ½∫[0, 2π] r² dθ = 4'],
  ['derivada(x^8, 7)', 'El orden va de 1 a 6: se dibuja la derivada de orden 6.'],
  ['tangente((x^2-1)/(x-1), 1)', 'La función no es derivable en ese punto.'],
  ['ajuste((1,3), (2,5), (3,7.3))', 'Lineal: y = 2.15x + 0.8 · R² = 0.998380 (3 puntos)'],
  ['ajuste((0,2), (1,2e), (2,2e^2), exponencial)', 'Exponencial: y = 2 e^(1x) · R² = 1.000000 (3 puntos)'],
  [
    'ajuste((2020,1), (2021,4), (2022,9), cuadratica)',
    'Cuadrática: y = x^2 − 4038x + 4076361 · R² = 1.000000 (3 puntos)',
  ],
  ['ajuste((0,0), (1,1), (2,4), cuadrático)', 'Cuadrática: y = x^2 · R² = 1.000000 (3 puntos)'],
  ['tangente(x^3 - 3x, 2)', 'y = 9x − 16'],
  ['normal(x^2, 1)', 'y = −0.5x + 1.5'],
  ['taylor(sin x, 0, 5)', 'y = x − x^3/6 + x^5/120'],
  ['taylor(sin(x),0,5)', 'y = x − x^3/6 + x^5/120'],
  ['taylor(ln x, 1, 2)', 'y = (x − 1) − (x − 1)^2/2'],
  ['derivada(x^3 - 3x)', 'y = 3x^2 − 3'],
  ['derivada(x^2 - 2,5x)', 'y = 2x − 5/2'],
  ['derivada(e^(x^2))', 'y = 2e^x^2·x'],
  ['derivada(e^(-x^2/2))', 'y = −(e^(x^2·−1/2)·x)'],
  ['f(x) = x sin(2x) ; f′(x)', 'y = sin(2x) + 2x·cos(2x)'],
  ['derivada(a ln x + log x)', 'y = (a + 0.434294)/x'],
  ['r = cos(3θ)', 'θ ∈ [0, π] (periodo detectado)'],
  ['piecewise(x^2, x<1, 3-x, x>=1)', '⚠ Discontinuidad de salto en x = 1'],
  ['{x<0: -x, x>=0: x^2}', undefined],
  ['{x^2<2: x^2, 2}', undefined],
  ['tangente(|x|, 0)', 'La función no es derivable en ese punto.'],
  ['2,5x + 1234', undefined],
  ['y = 20t - 5t^2', 'Aquí t es un deslizador. La gráfica en función de t es y(t) = …'],
  ['f(τ) = 2τ + φ₁', undefined],
  ['5(1 - e^(-x/τ))', undefined], // τ has its slider
  [
    'area(2,5x; 0; 1.000)',
    '«1.000» se lee como 1000, con separador de miles. Si es de decimales, escribe 1. · ∫[0, 1000] 2.5x dx = 1250000 · |A| = 1250000',
  ],
])('the note of %s', (lines, text) => {
  // Compared in full, so spaces, the long minus sign − and the number of digits all count.
  expect(read(lines).last.note()?.text).toBe(text)
})

// Limits stay as written text: 6π is not worked out. The comma inside max(x, 1) must not be taken
// for the start of the range.
test.each([
  ['sqrt(x), x >= 1', 'x', '1', ''],
  ['max(x, 1), x <= 2π', 'x', '', '2π'],
  ['r = θ, -1 <= θ <= 6π', 'θ', '-1', '6π'],
])('the range of %s is read and written back', (line, v, min, max) => {
  const range = parseRangeSuffix(line, v)
  // Other fields of the range are left open here. The next check covers them in part, since the
  // whole line, expression included, has to be rebuilt from this object alone.
  expect(range).toMatchObject({ v, min, max })
  expect(writeRangeSuffix(range)).toBe(line)
})

// Here y is the unknown of the equation, so y(1 - t) is a product: at t = 0.5 and y = 4 it gives 4
// · 0.5 = 2. Taken as a call of y(t) = 3t it would give 1.5.
test('in the field of dy/dt = y(1 - t), y is no function of the list', () => {
  const { figure } = read('y(t) = 3t ; dy/dt = y(1 - t)').last
  // For a figure of another kind the expression is false, which fails the comparison with 2.
  expect(figure?.kind === 'slopefield' && figure.Q(0.5, 4)).toBe(2)
})

test('several points in one line are a line each', () => {
  // The commas between points split the line, those inside a point do not, and in (1,5; 2) the
  // comma is a decimal one. A(0,0) is rewritten with an equals sign, and the point without a name
  // stays as it was typed.
  const { graph } = read('A(0,0), B = (1,5; 2), (4, a)')
  expect(graph.state.objects.map(({ id, src }) => `${id}: ${src}`)).toEqual([
    'P1: A = (0,0)',
    'P2: B = (1,5; 2)',
    'P3: (4, a)',
  ])
  // A space alone is enough to separate points that have names.
  expect(read('A(1,2) B(3,5)').graph.state.objects.map(({ src }) => src)).toEqual(['A = (1,2)', 'B = (3,5)'])
})

// Counted as one formula, 2000 pairs would exceed the 3000 parts that `refuseLong` allows, so data
// must not fall under that limit.
test('a sheet may send thousands of points', () => {
  const points = Array.from({ length: 2000 }, (_, k) => `(${k / 7}, ${Math.sin(k)})`)
  // An array in a template is joined with bare commas, which gives the list of points as `datos`
  // takes it.
  const { last, error } = read(`datos(${points})`)
  expect([error, last.figure?.kind === 'scatter' && last.figure.pts.length]).toEqual([undefined, 2000])
})
