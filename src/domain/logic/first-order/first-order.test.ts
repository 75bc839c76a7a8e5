/*
 * Checks the reader and the evaluator of first-order formulas together, from typed text to truth
 * value. The first table holds formulas with their expected value, the second those that must be
 * refused, and the last test reads lists and faulty definitions directly. Each row builds its own
 * evaluator, so no row spends the steps of another.
 */
import { expect, test } from 'vitest'
import { parseElementList, parseFolDefinitions } from './definitions.ts'
import { evalFol } from './evaluate.ts'
import { parseFolFormula } from './syntax.ts'

/**
 * The `errors` of the definitions are not looked at here: a line that cannot be read shows up only
 * through what the formula then lacks.
 */
const judge = (definitions: string, formula: string) =>
  evalFol(parseFolDefinitions(definitions)).evaluate(parseFolFormula(formula))

// Definitions, formula and value. Many rows join several claims with ∧, so a single false one
// turns the row. Among the false rows, ∀x ∃y | |x − y| = 3 over 1 to 5 fails at x = 3, whose
// distances reach only 2.
test.each([
  ['D = {1..10}', '∀x ∃y (y > x)', false],
  ['D = {1.234; 2,5}', '∃x (x > 1000)', true],
  ['D = {1..10}', 'existe x todo y (x <= y)', true],
  ['D = {-3, …, 3}', '∃!x (x*x = 0) ∧ ¬∃!x (x^2 = 1) ∧ exists! x ∈ {1, 1} (x = 1)', true],
  ['D = {1..3}', '∀x, y: x + y = y + x', true],
  ['D = {1..3}', '(∀x)(∃y)(x + y = 4) ∧ (∃x ∈ {2, 9}) x > 8 ∧ (∃x, x > 2)', true],
  ['D = {1..3}', '(∀x x > 0) → ∄x x > 2', false],
  ['D = {1..5}', '∀x ∃y, x + y = 6', true],
  ['D = {1..5}', '(para todo x)(existe y), x + y = 7', false],
  ['D = {1..5}', 'Para todo x, existe un y / x + y = 6', true],
  ['D = {1..5}', '∀x ∃y | |x − y| = 3', false],
  ['D = {1..5}', '∀x > 1 (x ≥ 2) ∧ ∃x > 2,5, x < 4 ∧ ¬∃x > 5, x = x', true],
  ['D = {1..3}', '∃x (1 < x < 3) ∧ ¬∃x (1 < x < 2)', true],
  ['D = {a, b, c}; R = {(a,b), (b,c)}', '∀x ∀y ∀z (R(x,y) ∧ R(y,z) → R(x,z))', false],
  ['D = {1..8}; constructor(x) := mod(x, 3) = 0', '∃x (constructor(x) ∧ x > 4)', true],
  ['D = {1}; A = {}', '∀y ∀x ∈ A ⊥ ∧ ¬∃x ∈ A ⊤', true],
  ['D = {1..5000}', '∀x (sqrt(x)^2 = x ∧ sqrt(x)^2 ≤ x ∧ sqrt(x)^2 - x = 0 ∧ sqrt(x)^2 ∈ D)', true],
  ['D = {1..26}', '∀x (3 ∣ 4^x - 1)', true],
  ['D = {1..100}', '∀x (1 - 1/2^x < 1 ∧ 1 + 2^-x ≠ 1)', true],
  ['D = {1..5000}', '∀x ((x + 1)/x - 1 = 1/x ∧ x + 0.1 - x = 0.1 ∧ (1 + 1/x)^x < 3)', true],
  ['D = {1..150}', '∀x ∀y (x/y*y = x)', true],
  ['P(x) := 3x = 1', 'P(1/3) ∧ ∀x ∈ {1/3, 2/3} (3x ≥ 1)', true],
  ['A = {0.3}', '0.1 + 0.2 ∈ A ∧ 1e-13 ≠ 0 ∧ 2^52 + 1 ≠ 2^52', true],
  ['', '7 mod -3 = -2 ∧ -7 mod 3 = 2 ∧ -2^2 = -4 ∧ 2^3^2 = 512 ∧ 2(1 + 2) = 6 ∧ mcm(0, 0) = 0', true],
  ['', 'primo(97) ∧ ¬primo(91) ∧ ¬primo(1) ∧ impar(-3) ∧ cuadrado(49) ∧ ¬(0 ∣ 5) ∧ 2^70 > 3^40', true],
  ['D = {9, 10}', '∃x (x > 9,5) ∧ ¬∀x (x > 9,5)', true],
  ['D = {1..12}', '∀x ((x | 12 y x es primo) → x = 2 o x es igual a 3)', true],
  ['D = {1..6}', 'para todo x, existe y tal que (xy es múltiplo de 4 y |x − y| ≥ 0)', true],
  ['D = {1..6}', '∀x, y (x ≡ y (mod 2) → (x + y)(x − y) no es impar ∧ √(x²) = x)', true],
  ['D = {1..9}; P(x, y) := xy = 12 v x(y + 1) = 12', 'P(3, 4) ∧ P(4, 2) ∧ ¬P(2, 2)', true],
  ['', 'sqrt(-1) = sqrt(-1) ∨ 1/0 > 0 ∨ 1/0 ≠ 1', false],
])('%s: %s', (definitions, formula, value) => {
  expect(judge(definitions, formula)).toBe(value)
})

// The third entry is a part of the message. 2^60 + 1 = 2^60 must be refused because both sides are
// the same double, while 2^70 > 3^40 above is judged, its sides being far apart.
test.each([
  ['D = {1..30}', '∀x (3 ∣ 4^x - 1)', '2⁵³'],
  ['', '2^60 + 1 = 2^60', '2⁵³'],
  ['', '2^60 + 1 - 2^60 > 0', '2⁵³'],
  ['D = {1..200}', '∀x (x^x > 0)', 'demasiado grande'],
  ['D = {1..2000}', '∀x (2^-x > 0)', 'demasiado pequeño'],
  ['P(x) := Q(x); Q(x) := P(x)', 'P(1)', 'circulares'],
  ['D = {1..200}', '∀x ∀y ∀z (x + y + z > 0)', 'demasiado larga'],
  ['', 'primo(9007199254740881)', 'demasiado larga'],
  ['', '∀x (x = x)', 'define D'],
  ['D = {1}', '∀x par(x) ∨ x = 1', 'variable libre'],
  ['', 'par(2, 3)', 'par lleva 1 argumento(s).'],
  ['', 'abs(1, 2) = 1', 'abs lleva 1 argumento(s).'],
  ['', `${'('.repeat(300)}1 = 1`, 'demasiados niveles'],
])('%s: %s is refused', (definitions, formula, message) => {
  // Wrapped in a function, so that `expect` itself catches the error, whether reading or judging
  // throws it.
  expect(() => judge(definitions, formula)).toThrow(message)
})

test('lists of elements', () => {
  expect(parseElementList('3..1')).toEqual([3, 2, 1])
  expect(parseElementList('1, 3, ..., 10')).toEqual([1, 3, 5, 7, 9])
  expect(parseElementList(`a, 'a', -1.0, (1 2), (1, 2)`)).toEqual(['a', -1, [1, 2]])
  expect(() => parseElementList('1..5001')).toThrow('demasiado grande')
  expect(() => parseElementList('5, 6, …, 1')).toThrow('Progresión no válida.')
  expect(parseFolDefinitions('D = 1\n\nP(x) := x >\nE = {1}; Q(x) := x > &\nD = ℕ').errors).toEqual([
    'Línea 1: usa «D = {…}» o «P(x) := fórmula».',
    'Línea 3: Falta un término.',
    'Línea 4: Se esperaba un número o una variable en la posición 22.',
    'Línea 5: el conjunto es infinito. Escribe un dominio finito, como D = {1, …, 20}.',
  ])
})
