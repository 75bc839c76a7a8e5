/*
 * Pins how model text is read: accepted spellings, refusals, warnings, the thousands mark, and the
 * way to standard form and LaTeX. Expected models are written as one string of costs, rows and
 * signs, so a single comparison covers the whole reading.
 */
import { expect, test } from 'vitest'
import { lpModelToLatex, standardFormToLatex } from './latex.ts'
import { parseLpModel } from './model.ts'
import { buildStandardForm } from './standard-form.ts'

// A bound at 0 on one variable becomes its sign and not a row, while x = 0 stays a row. Like terms
// are gathered across the relation: 2x*3 + x gives 7, and 3/2 x + 1 =< 4 - y becomes 3/2 x + y ≤
// 3. A chain such as 2 ≤ x ≤ 5 makes two rows.
test.each([
  [
    'MAXIMIZAR 2x*3 − 1,5y + x; s.a.:; 3/2 x + 1 =< 4 - y # tope; 2x ≥ y',
    '7,-3/2 | R1 3/2,1 <= 3; R2 2,-1 >= 0 | pos,pos',
  ],
  ['max x + y; x >= 0; y <= 0; x = 0', '1,1 | R1 1,0 = 0 | pos,neg'],
  ['max y - x; x <= 0; x + y <= 4; x, y >= 0', '1,-1 | R1 0,1 <= 0; R2 1,1 <= 4 | pos,pos'],
  ['max x; x <= 0; binaria x', '1 | R1 1 <= 0; x ≤ 1 1 <= 1 | pos'],
  ['max bin1; bin1 + bin2 <= 4; libre bin2', '1,0 | R1 1,1 <= 4 | pos,free'],
  ['Max: Z = x₁/2 – 3x₂/4; s.a. x₁ + x₂ ⩽ 4; x₁ ≥ 0, x₂ ≤ 0', '1/2,-3/4 | R1 1,1 <= 4 | pos,neg'],
  ['min f(a, sa) = a + sa; sujeto a: a >= 0,5; sa >= 1', '1,1 | R1 1,0 >= 1/2; R2 0,1 >= 1 | pos,pos'],
  ['max 2(x - (y - x))/4; x >= 0.3(x + y + 10)', '1,-1/2 | R1 7/10,-3/10 >= 3 | pos,pos'],
  ['max z = (3/2)x - (1/2)*(y - x); (x + y)*2 <= (1 + 2)/3', '2,-1/2 | R1 2,2 <= 1 | pos,pos'],
  ['max 1 200x; x <= 10 000; 2x <= 1 500,5', '1200 | R1 1 <= 10000; R2 2 <= 3001/2 | pos'],
  ['max 8% x + 2,5 %y,; x + y <= 5.', '2/25,1/40 | R1 1,1 <= 5 | pos,pos'],
  ['max x; 2 ≤ x ≤ 5; 9 >= 2x >= 0', '1 | R1 1 >= 2; R2 1 <= 5; R3 2 <= 9 | pos'],
  [
    'Máx f(x, y) = 2x + y, con_y <= 3, x, y >= 0 s.a. x + y <= 4, x <= 3, y ≥ 0 e x ≥ 0',
    '2,1,0 | R1 0,0,1 <= 3; R2 1,1,0 <= 4; R3 1,0,0 <= 3 | pos,pos,pos',
  ],
  ['max 3x₁ + 2x₂; x_1 + x2 <= 4', '3,2 | R1 1,1 <= 4 | pos,pos'],
  ['min 3e1; e1 >= 2', '3 | R1 1 >= 2 | pos'],
  ['max x + y; Restricciones:; x + y <= 4; y es libre; x, y enteros', '1,1 | R1 1,1 <= 4 | pos,free'],
])('reads %s', (text, expected) => {
  const { c, cons, sign } = parseLpModel(text)
  // Arrays turn into text joined by commas, so the row 3/2,1 holds two coefficients.
  const rows = cons.map(({ label, a, op, b }) => `${label} ${a} ${op} ${b}`)
  expect(`${c} | ${rows.join('; ')} | ${sign}`).toBe(expected)
})

// A semicolon ends a line, so the first constraint is on «Línea 2». Each message is matched as a
// part of the error text.
test.each([
  [' # nada', 'Escribe el modelo'],
  ['z = x; x <= 1', 'La primera línea'],
  ['max z = 3x 5y; x <= 1', 'Falta un signo + o − cerca de «5y».'],
  ['max x; 2 <= x >= 1', 'Línea 2: cada restricción necesita un solo'],
  ['max x; x < 4', 'Línea 2: cada restricción necesita un solo'],
  ['max x; x <= 1; x - x <= 3', 'Línea 3: la restricción no tiene variables.'],
  ['max x*y; x <= 1', 'Falta un número tras «*».'],
  ['max (x + 1)(y + 1); x <= 1', 'Falta un signo + o − cerca de «(y + 1)».'],
  ['max x(y + 1); x <= 1', 'Falta un signo'],
  ['max 2x + nCr(5,2)y; x <= 1', '«nCr» no se calcula aquí: escribe cada coeficiente como número'],
  ['max 3!x; x <= 1', '«!» no se calcula aquí'],
  ['max πx + y; x + y <= 4', 'No entiendo «πx + y»'],
  ['max x; x <= 7 mod 4', '«mod» no se calcula aquí'],
  ['max 2(x + y; x <= 1', 'Falta cerrar un paréntesis'],
  ['max x + y; x + y <= 40 horas; x <= 9', '«40 horas»: escribe solo el número'],
  ['max x + y); x <= 1', 'No entiendo «)».'],
  ['max x/0; x <= 1', 'División por cero'],
  ['max x; x + <= 1', 'No entiendo «x +».'],
  ['max x; x >= 0', 'El modelo no tiene restricciones.'],
  [`max x${'; x <= 1'.repeat(61)}`, 'Como mucho'],
])('refuses %s', (text, message) => {
  expect(() => parseLpModel(text)).toThrow(message)
})

// The model is still accepted, and exactly one warning must come out. For instance 1e9 is read as
// 1 times the variable e9.
test.each([
  ['max z = x + 10; x <= 1', 'La constante 10'],
  ['max z = x; x <= 1e9', '«1e9» se lee como 1 por la variable e9'],
  ['max z = 3X; x <= 1', 'X y x son variables distintas'],
  ['max z = x; 2x + 3y <= 1.275', '«1.275» se lee como 1.275'],
  ['max xy; x + y <= 4', '«xy» se lee como una sola variable'],
  ['max z = x; x <= 1; x >= 0; libre x', 'x se declaró libre'],
])('warns of what %s does not mean', (text, warning) => {
  expect(parseLpModel(text).warnings).toEqual([expect.stringContaining(warning)])
})

// The last value is the number of warnings. Beside 2.125 the text 1.500 means 3/2, but beside
// 2,125 the comma is the decimal mark and 1.500 means 1500. In the fourth model 0.5 already shows
// that the dot marks decimals, so 2.125 needs no warning.
test.each([
  ['max z = 2.125x; x <= 1.500', '17/8', '3/2', 1],
  ['max z = 2.125x + 0.5y; x <= 1.500', '17/8,1/2', '3/2', 1],
  ['max z = 2,125x; x <= 1.500', '17/8', '1500', 1],
  ['max z = 2.125x + 0.5y; x <= 4', '17/8,1/2', '4', 0],
  ['max z = 2.125x; x <= 4', '17/8', '4', 1],
])('the thousands of %s', (text, c, b, told) => {
  const model = parseLpModel(text)
  expect([`${model.c}`, `${model.cons[0]!.b}`, model.warnings.length]).toEqual([c, b, told])
})

test('the standard form turns rows, splits free variables and takes no name of the user', () => {
  // The user's own s1 clashes with the name the first slack would get, w needs splitting because
  // it is free, and the second row has a negative right side.
  const model = parseLpModel('min z = s1 - w; s1 + w <= 3; -s1 <= -2; libre w')
  const latex = standardFormToLatex(buildStandardForm(model), 'z')
  // The minimum of s1 − w is written as the maximum of −s1 + w, with w replaced by w' − w''.
  expect(latex).toContain("(-z) = -s_{1} + w' - w''")
  // The slack takes a star because s1 is in use.
  expect(latex).toContain("s_{1} + w' - w'' + s_{1}^{*} = 3")
  // −s1 ≤ −2 was turned into s1 ≥ 2, so it needs an excess and an artificial variable.
  expect(latex).toContain('s_{1} - e_{2} + a_{2} = 2')
  expect(lpModelToLatex(model)).toContain('s_{1} \\ge 0,\\ w\\ \\text{libres}')
})
