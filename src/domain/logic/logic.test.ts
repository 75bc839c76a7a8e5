/*
 * Checks the reading and writing of formulas, the truth tables and the minimising of Boolean
 * functions, partly against each other. Tables of typed lines fix how ambiguous input is read.
 * Other tests print random formulas and parse them again, or compare random minimal forms with an
 * exhaustive search. The random draws share one seed, so reordering tests or running one alone
 * changes the inputs of those that draw.
 */
import { expect, test } from 'vitest'
import { CONNECTIVES, type Connective } from './connectives.ts'
import {
  connect,
  type Formula,
  formulaToText,
  formulaVariables,
  negation,
  otherReading,
  parseFormula,
} from './formula.ts'
import { booleanText, covers, minimizeBoolean, parseMintermList, quineMcCluskey } from './minimize.ts'
import { checkArgument, checkEquivalence, formulaMinterms, truthTable } from './truth.ts'

/**
 * Fixed, so that a full run draws the same numbers again. The products in `random` stay below 2 **
 * 53, hence exact.
 */
let seed = 7
function random(below: number) {
  seed = (seed * 48271) % 2147483647
  return seed % below
}

/**
 * The left operand is one level shallower, the right one of any smaller depth, so trees are
 * lopsided. A leaf is a constant one time in nine. `random(7)` needs seven connectives; the key of
 * an eighth would not be drawn.
 */
function randomFormula(depth: number): Formula {
  if (!depth)
    return random(9)
      ? { type: 'var', name: ['p', 'q', 'x10', '__proto__'][random(4)]! }
      : { type: 'const', value: !random(2) }
  if (!random(4)) return negation(randomFormula(depth - 1))
  return connect(
    Object.keys(CONNECTIVES)[random(7)] as Connective,
    randomFormula(depth - 1),
    randomFormula(random(depth)),
  )
}

test('what is printed reads back', () => {
  for (let round = 0; round < 500; round++) {
    const formula = randomFormula(5)
    expect(parseFormula(formulaToText(formula))).toEqual(formula)
  }
})

// Neighbouring rows differ in what decides the reading: in AB' ∧ CD no letter stands alone, so AB
// is a name, while the lone A in AB + (A ∧ C) makes AB a product. Likewise y is a variable beside
// x or z, but "and" in A' y B.
test.each([
  ['p -> q => r', 'p → (q → r)'],
  ['p + q * r', 'p ∨ (q ∧ r)'],
  ['p v q y no r o (V V s)', 'p ∨ (q ∧ ¬r) ∨ (⊤ ∨ s)'],
  ['p nand q and r', '(p ↑ q) ∧ r'],
  ['pvq^(AvB)vr', 'p ∨ (q ∧ (A ∨ B)) ∨ r'],
  ['(avb)→cvd', 'a ∨ b → c ∨ d'],
  ['(pVq)→p1vp2', 'p ∨ q → p1 ∨ p2'],
  ['uvw → nova ∧ ave', 'uvw → nova ∧ ave'],
  ['~pv~q -> (p v~uva)', '¬p ∨ ¬q → p ∨ ¬uva'],
  ['p ⊕ q || r <=> no s', '(p ⊻ (q ∨ r)) ↔ ¬s'],
  ["!p' && [V or Vx]'", '¬¬p ∧ ¬(⊤ ∨ Vx)'],
  ['{[(p→q)∧p]→q}', '(p → q) ∧ p → q'],
  ["A'B + AB'", '(¬A ∧ B) ∨ (A ∧ ¬B)'],
  ["(A + B)(A' + C)", '(A ∨ B) ∧ (¬A ∨ C)'],
  ["F = AB + AB'", '(A ∧ B) ∨ (A ∧ ¬B)'],
  ["xy' + x₁x₂", '(x ∧ ¬y) ∨ (x₁ ∧ x₂)'],
  ["AB + Cin(A ⊕ B)'", '(A ∧ B) ∨ (Cin ∧ ¬(A ⊻ B))'],
  ["AB' ∧ CD", '¬AB ∧ CD'],
  ['AB + (A ∧ C)', '(A ∧ B) ∨ (A ∧ C)'],
  ["luz' + p1", '¬luz ∨ p1'],
  ["p' + F", '¬p ∨ ⊥'],
  ["A.B + A'.C", '(A ∧ B) ∨ (¬A ∧ C)'],
  ["x' y z + w y z'", '(¬x ∧ y ∧ z) ∨ (w ∧ y ∧ ¬z)'],
  ["A' y B + p' o q", '(¬A ∧ B) ∨ ¬p ∨ q'],
])('%s is %s', (typed, printed) => {
  expect(formulaToText(parseFormula(typed))).toBe(printed)
})

// Messages are matched in part, and positions count from 1: the q of "p q" has index 2 and is
// reported at 3. Titles show the index, as two inputs are very long.
test.each([
  ['10', 'Constante no válida en la posición 1'],
  ['0.5', 'Constante no válida en la posición 1'],
  ['F(A, B) = A + C', '«C» no está entre las variables'],
  ['p ∧ 2', '«2» en la posición 5'],
  ['(p ∧ q', 'Falta cerrar'],
  ['p q', 'Falta un conectivo en la posición 3'],
  ['∧ p', '«∧ p» (posición 1)'],
  ['sin(30) ∧ p', '«sin» no se calcula aquí con proposiciones, sino en la Calculadora.'],
  ['p ∧ integrate(2)', 'Las integrales no se calculan aquí, sino en la Calculadora y en el CAS.'],
  ['p ∧ π', 'Símbolo no reconocido «π» en la posición 5.'],
  ['p ∧ sqrt(q)', '«sqrt» no se calcula aquí con proposiciones, sino en la Calculadora.'],
  [`${'('.repeat(400)}p`, 'demasiados niveles'],
  [`${'p ∧ '.repeat(5000)}p`, 'demasiado larga'],
])('%# is refused', (typed, message) => {
  expect(() => parseFormula(typed)).toThrow(message)
})

// Undefined also covers a second reading that fails to parse: without products, the C in A'C lacks
// a connective.
test.each([
  ["AB + AB'", 'Ab ∨ ¬Ab'],
  ["AB + A'C", undefined],
  ['AF → B', 'A ∧ f → B'], // F would be false
  ['x y z', 'x ∧ y ∧ z'],
  ["x' y w", '¬x ∧ w'],
  ["n' o p", '¬n ∨ p'],
  ['AB ∧ C', undefined],
  ['si p entonces q', undefined],
  ['lluvia → luz', undefined],
  ['p v q', undefined],
])('%s could also mean %s', (typed, other) => {
  expect(otherReading([typed])?.[0]).toBe(other)
})

// The first declared variable is the highest bit, so xyz'w is 1101, row 13. Declared variables
// count even if unused: AB of A, B, C, D leaves two bits free and gives 12 to 15.
test.each([
  ["F(A,B,C) = A'B + AB'", 'A B C', [2, 3, 4, 5]],
  ["F(x,y,z,w) = xyz'w", 'x y z w', [13]],
  ["F(C; B; A) = AB'C'", 'C B A', [1]],
  ['F(ABCD) = AB', 'A B C D', [12, 13, 14, 15]],
  ["f(luz, agua) = luz'·agua", 'luz agua', [1]],
  ['F(x,y,z) = x y', 'x y z', [6, 7]],
  ['S(x, y, z) = z y x', 'x y z', [7]],
  ['G(a, b, c) = a y b o c', 'a b c', [1, 3, 5, 6, 7]],
])('%s is a function of %s', (typed, vars, minterms) => {
  const formula = parseFormula(typed)
  expect(formulaVariables(formula)).toEqual(vars.split(' '))
  expect(formulaMinterms(formula, vars.split(' '))).toEqual(minterms)
  expect(otherReading([typed])).toBeUndefined()
})

test('tables, equivalences and arguments', () => {
  const [p, q, arrow] = ['p', 'q', 'p → q'].map(parseFormula) as [Formula, Formula, Formula]
  const { columns, result, kind } = truthTable(arrow)
  expect([columns.map(({ text }) => text), [...result], kind]).toEqual([
    ['p', 'q', 'p → q'],
    [1, 1, 0, 1],
    'contingencia',
  ])
  expect(checkEquivalence(arrow, parseFormula('q → p'))).toMatchObject({ counterexample: 0b10, first: 0 })
  // With p false and q true both premises hold and the conclusion fails.
  expect(checkArgument([arrow, q], p).counterexamples).toEqual([0b01])
  // Premises that are never true together have no counterexample, so the argument is valid though
  // inconsistent.
  expect(checkArgument([p, negation(p)], q)).toMatchObject({ valid: true, consistent: false })
  expect(formulaVariables(parseFormula('x10 ∧ x2 ∧ a'))).toEqual(['a', 'x2', 'x10'])
  // Sixteen letters here and the p of the other formula make seventeen variables.
  expect(() => checkEquivalence(p, parseFormula([...'abcdefghijklmnoq'].join('∧')))).toThrow('Máximo 16')
})

/** The fewest products that cover `ones`, by trying ever longer lists of all implicants. */
function fewestProducts(n: number, ones: number[], allowed: number[]): number {
  const rows = [...Array(2 ** n).keys()]
  // Bits in `mask` are free, and `value` holds the fixed ones. Demanding zeros under the mask
  // lists each cube once.
  const all = rows.flatMap((mask) =>
    rows.filter((value) => !(value & mask)).map((value) => ({ value, mask })),
  )
  const fitting = all.filter((cube) => rows.every((row) => !covers(cube, row) || allowed.includes(row)))
  // A cube inside a larger fitting one can be replaced by it, so dropping it cannot raise the
  // minimum.
  const largest = fitting.filter(
    (cube) =>
      !fitting.some(
        (big) => big.mask !== cube.mask && (big.mask & cube.mask) === cube.mask && covers(big, cube.value),
      ),
  )
  // Some cube must cover the first row left, so trying only those that do misses no solution.
  const suffice = (left: number[], count: number): boolean =>
    !left.length ||
    (count > 0 &&
      largest.some(
        (cube) =>
          covers(cube, left[0]!) &&
          suffice(
            left.filter((row) => !covers(cube, row)),
            count - 1,
          ),
      ))
  // The row numbers serve as counts here, rising from 0, so the first that suffices is the
  // minimum.
  return rows.find((count) => suffice(ones, count))!
}

test('both minimal forms are the function, and no sum has fewer products', () => {
  for (let round = 0; round < 80; round++) {
    const vars = [...'ADEFG'.slice(0, 3 + (round % 3))]
    const kinds = Array.from({ length: 2 ** vars.length }, () => '0011111X'[random(8)])
    const rowsOf = (wanted: string) => [...kinds.keys()].filter((row) => wanted.includes(kinds[row]!))
    const { sop, pos } = minimizeBoolean(vars, rowsOf('1'), rowsOf('X'))
    for (const form of ['sop', 'pos'] as const) {
      const { formula, implicants } = { sop, pos }[form]
      // Rows marked X may come out either way and are left out of the comparison.
      expect(formulaMinterms(formula, vars).filter((row) => kinds[row] !== 'X')).toEqual(rowsOf('1'))
      const written = parseFormula(booleanText(implicants, vars, form))
      // A lone product such as AF has neither + nor ' and would be read back as one name.
      if (implicants.length > 1) expect(checkEquivalence(written, formula).equivalent).toBe(true)
    }
    expect(sop.implicants.length).toBe(fewestProducts(vars.length, rowsOf('1'), rowsOf('1X')))
  }
})

test('dense functions of six variables are settled; where that is given up, it is said', () => {
  expect(quineMcCluskey(6, parseMintermList('1-62', 6), [])).toMatchObject({
    chosen: { length: 6 },
    rest: { isMinimal: true },
  })
  const dense = (n: number) =>
    quineMcCluskey(
      n,
      [...Array(2 ** n).keys()].filter(() => random(5)),
      [],
    )
  // `rest` may be absent, which passes as well; only an explicit false fails.
  for (let round = 0; round < 50; round++) expect(dense(6).rest?.isMinimal).not.toBe(false)
  expect(dense(10).rest?.isMinimal).toBe(false)
})

test('the classic map, written as Boolean algebra', () => {
  const vars = [...'ABCD']
  const { sop, pos } = minimizeBoolean(vars, parseMintermList('0-2, 5 - 10; 14', 4))
  // Sorted, as the order of products is free. A'BD covers 5 and 7, B'C' covers 0, 1, 8 and 9, and
  // CD' covers 2, 6, 10 and 14.
  expect(booleanText(sop.implicants, vars, 'sop').split(' + ').sort()).toEqual(["A'BD", "B'C'", "CD'"])
  // This sum is 0 just where B is 1 and C and D are 0: rows 4 and 12, both missing from the list.
  expect(booleanText(pos.implicants, vars, 'pos')).toContain("(B' + C + D)")
  expect(parseMintermList('F(A, B, C, D) = Σm(1, 3)', 4)).toEqual([1, 3])
  expect(() => parseMintermList('ΠM(1, 3)', 4)).toThrow('no es un mintérmino') // maxterms are the other rows
  expect(() => parseMintermList('0-99999999999', 4)).toThrow(
    '99999999999 no existe con 4 variables (máximo 15)',
  )
})
