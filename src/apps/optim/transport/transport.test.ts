/*
 * Runs the transport and assignment solvers to their end on small text tables and checks costs,
 * the number of pairs and whether other optima exist. The tables are parsed with readEntry, so the
 * numbers stay exact until a test turns a cost into text or a double. The initial method may
 * change the first cost but not the optimum, which is why the general cases run through all three
 * methods.
 */
import { expect, test } from 'vitest'
import { parseMatrixText, parseVectorText } from '../../../engines/numeric/numerical-tools.ts'
import { runAtOnce } from '../../../engines/slices.ts'
import { hungarianAssignment } from './hungarian.ts'
import type { InitialMethod } from './initial.ts'
import { formatAmount, readEntry } from './table.ts'
import { solveTransport } from './transport.ts'

function solve(
  costs: string,
  supply: string,
  demand: string,
  method: InitialMethod,
  sense: 'min' | 'max' = 'min',
) {
  const list = (text: string) => parseVectorText(text, readEntry)
  const problem = { costs: parseMatrixText(costs, readEntry), supply: list(supply), demand: list(demand) }
  return runAtOnce(solveTransport(problem, method, sense))
}

test.each([
  ['nw', '520'],
  ['mincost', '475'],
  ['vogel', '475'],
] as const)('%s starts at %s and MODI ends at 435', (method, initial) => {
  const { steps } = solve('10 2 20 11; 12 7 9 20; 4 14 16 18', '15 25 10', '5 15 15 15', method)
  expect(`${steps[0]!.cost} ${steps.at(-1)!.cost}`).toBe(`${initial} 435`)
})

// Supply 50 against demand 35 in the third case calls for a dummy destination, and 1 against 2 in
// the fourth for a dummy origin. The last has two optima, 0,1 + 0,7 + 0,1 and 0,3 + 0,2 + 0,4,
// equal only if no digit is lost beside 1e15.
test.each([
  ['1 2 3; 2 1 2; 3 2 1', '10 10 10', '10 10 10', 'min', 30, false],
  ['1 2; 2 3', '10 10', '10 10', 'min', 40, true],
  ['1 2; 3 5', '20 30', '10 25', 'max', 145, false],
  ['1 2; 3 5', '1/3 2/3', '1 1', 'min', 7 / 3, false],
  ['0,1 1e15 0,3; 0,2 0,7 1e15; 1e15 0,4 0,1', '1 1 1', '1 1 1', 'min', 0.9, true],
] as const)('costs %s, supply %s, demand %s', (costs, supply, demand, sense, cost, multiple) => {
  for (const method of ['nw', 'mincost', 'vogel'] as const) {
    const result = solve(costs, supply, demand, method, sense)
    const last = result.steps.at(-1)!
    expect([last.cost.toNumber(), result.multiple], method).toEqual([cost, multiple])
    expect(last.text).toContain(`con ${sense === 'max' ? 'ganancia' : 'costo'} ${formatAmount(last.cost)}.`)
  }
})

/**
 * The least total pairs row i with column 17 − i, and the sum of i·(17 − i) for i from 1 to 16 is
 * 816.
 */
const products = Array.from({ length: 16 }, (_, i) => Array.from({ length: 16 }, (_, j) => (i + 1) * (j + 1)))

test.each([
  ['1 4 6 3; 9 7 10 9; 4 5 11 7; 8 7 8 5', 'min', '21', 4],
  ['1 5 2; 4 9 3', 'max', '11', 2],
  ['-1 5; 4 0; -3 9', 'min', '-3', 2],
  [products.join(';'), 'min', '816', 16],
] as const)('assignment %#', (text, sense, total, pairs) => {
  const { cost, assignment } = runAtOnce(hungarianAssignment(parseMatrixText(text, readEntry), sense))
  expect([`${cost}`, assignment.length]).toEqual([total, pairs])
})
