/*
 * Tests the derivation checker with typed derivations that must be accepted, with others whose
 * last line must be refused for a given reason, and with random ones. The random test grows
 * derivations out of lines the checker accepts and, whenever no subproof is open, asks
 * checkArgument whether the premises really entail the last line. The fixed seed makes every run
 * try the same lines.
 */
import { expect, test } from 'vitest'
import { parseFormula } from '../../../domain/logic/formula.ts'
import { checkArgument } from '../../../domain/logic/truth.ts'
import { checkDerivation } from './derivation.ts'
import { deductionRules } from './rules.ts'

/**
 * Lets a case be written on one line: each "; " becomes a line break, so a formula in a case
 * cannot contain that pair of characters.
 */
const check = (text: string) => checkDerivation(text.replaceAll('; ', '\n'))

test.each([
  'p → q prem; ¬q Premisa; ¬p modus tollens 2, 1',
  'p → q P; r → s P; r ∨ p P; s ∨ q DC 3, 1, 2',
  'p → q P; r → s P; ¬q ∨ ¬s P; ¬p ∨ ¬r dilema destructivo 1 2 3',
  'p ∨ q P; ¬p ∨ r P; r ∨ q Resolucion 1, 2',
  '¬p Sup; p Sup; ⊥ Res 1, 2; ¬p RAA 2¬3; ¬p → ¬p PC 1, 4',
  'p ∧ 1 P; 1 Simp. 1',
  'p ↔ q P; (p → q) ∧ (q → p) equivalencia (bicondicional) 1',
  'p → q P; ¬q → ¬p contrarrecíproca 1',
  '1 p → q Pr; 2 ¬q P; 3 ¬p MT 1, 2',
  ...[
    'MP 1 y 2',
    'MP(1,2)',
    'M.P. 1, 2',
    'M. P. (1) y (2)',
    'MP: 1, 2',
    '(MP 1, 2)',
    'por MP de 1 y 2',
    '1, 2 MP',
    '(1, 2 MPP)',
    '/ E→ 1, 2 ✓',
  ].map((cited) => `1.- p → q P; 2) p P; q   ${cited}`),
])('%s is correct', (text) => {
  expect(check(text).summary).toContain('Derivación correcta')
})

test.each([
  ['p Sup; q Sup; q → q PC 2-2; p → q PC 1-2', 'La línea 2 no pertenece a la subprueba.'],
  ['p Sup; ⊥ Sup; ¬⊥ RAA 2-2; ¬p RAA 1-2', 'La línea 2 no pertenece a la subprueba.'],
  ['1. p Sup; 2. p Reit 1; 3. p → p PC 1-2; 1. q Sup; 4. p Reit 2', 'subprueba ya cerrada'],
  ['2. p Sup; 3. p Reit 2; 2. q ∨ p Ad 3', 'No se puede citar'],
  ['2. p Sup; 1. p ∨ q Sup; 5. (p ∨ q) → p PC 1-2', 'no pertenece'],
  ['p → q P; q P; p MP 1, 2', 'MP necesita'],
  ['p → ¬q P; q P; ¬p MT 1, 2', 'MT necesita'],
  ['p Sup; q Premisa', 'fuera de las subpruebas'],
  ['q ∧ p', 'Falta la regla'],
  ['p ∧ P 1', 'Fórmula:'],
  ['p → q P; p P; q XYZ 1, 2', 'No conozco la regla «XYZ»'],
  ['p P; p ∨ q regla rara 1', 'No conozco la regla «regla rara»'],
  ['p P; p q 1', 'Fórmula:'],
  [' 1. p ∧ # q   P', 'posición 9'],
  [`${[...'abcdefghijklmnopq'].join('∨')} P; a DN 1`, 'Máximo 16'],
])('%s fails at its last line', (text, message) => {
  // Only the last verdict is looked at, since the lines before it merely set up the situation.
  expect(check(text).lines.at(-1)).toMatchObject({ ok: false, msg: expect.stringContaining(message) })
})

test('whatever is accepted, of lines tried at random, is a valid argument', () => {
  // A fixed start for a multiplicative generator. The largest product, about 1.04e14, stays below
  // 2^53, so the arithmetic is exact.
  let seed = 11
  const pick = <Item>(items: Item[]) => {
    seed = (seed * 48271) % 2147483647
    return items[seed % items.length]!
  }
  const simple = ['p', 'q', '¬p', '¬q', '⊥']
  // The five simple formulas go in three times against 50 compound ones, 15 chances in 65, because
  // rules such as MP need them to match anything.
  const formulas = [
    ...simple,
    ...simple,
    ...simple,
    ...simple.flatMap((a) => simple.flatMap((b) => [`${a} → ${b}`, `${a} ∨ ${b}`])),
  ]
  // Chosen by position in deductionRules: 1 to 15 run from Sup to DN, and 13 and 14 are PC and
  // RAA. With eight more copies of those two, they make up 18 of the 31 entries, so that subproofs
  // do get closed. Reordering the table changes what is tested.
  const rules = [...deductionRules.slice(1, 16), ...Array(8).fill(deductionRules.slice(13, 15)).flat()]
  let discharged = 0
  for (let round = 0; round < 25; round++) {
    const lines = [`1. ${pick(formulas)} P`, `2. ${pick(formulas)} Sup`]
    for (let tries = 0; tries < 400 && lines.length < 8; tries++) {
      const numbers = [...lines.keys()].map((at) => at + 1)
      const { id, refs } = pick(rules)
      // Assumptions get through on one try in eight; otherwise they would fill the eight lines
      // with open subproofs.
      if (id === 'Sup' && tries % 8) continue
      const cited = Array.from({ length: refs }, () => pick(numbers))
      // A conditional between two earlier lines, so that subproofs get closed.
      const earlier = () => pick(checkDerivation(lines.join('\n')).lines).formula
      const formula = id === 'PC' ? `(${earlier()}) → (${earlier()})` : pick(formulas)
      // One time in three the line takes the number of an earlier one, to test that reused numbers
      // do not let a closed subproof be cited.
      const line = `${pick([lines.length + 1, lines.length + 1, pick(numbers)])}. ${formula} ${id} ${cited}`
      const report = checkDerivation([...lines, line].join('\n'))
      if (!report.lines.at(-1)!.ok) continue
      lines.push(line)
      // Every line kept so far is correct, so what makes the report fail here is a subproof still
      // open.
      if (!report.ok) continue
      discharged++
      const { valid } = checkArgument(
        report.premises.map(parseFormula),
        parseFormula(report.lines.at(-1)!.formula),
      )
      expect(valid, lines.join('; ')).toBe(true)
    }
  }
  // Without this the test would also pass if no random derivation were ever completed.
  expect(discharged).toBeGreaterThan(10)
}, 60_000)
