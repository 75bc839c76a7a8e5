/*
 * Runs the solvers on small models written as text and compares them with known answers and with
 * one another. `runAtOnce` drives each generator to its end and hands back its result. The
 * broadest check solves random models by several routes, with the listed corners as the reference;
 * the others pin messages, tables, ranges and limits that such a comparison would miss.
 */
import { describe, expect, test } from 'vitest'
import { runAtOnce } from '../../../engines/slices.ts'
import { schema } from '../state.ts'
import { branchAndBound } from './branch-and-bound.ts'
import { solveDualSimplex } from './dual-simplex.ts'
import { buildDualProblem } from './duality.ts'
import { clipRegionToView, graphicalMethod, satisfies } from './graphical.ts'
import { parseLpModel } from './model.ts'
import { sensitivityAnalysis } from './sensitivity.ts'
import { quickSolveLp, solveSimplex } from './simplex.ts'
import { createSimplexSession } from './simplex-session.ts'
import { formatLpValue } from './values.ts'

const PRODUCTION = 'max z = 3x + 5y; x <= 4; 2y <= 12; 3x + 2y <= 18'

const solve = (text: string, options?: Parameters<typeof solveSimplex>[1]) =>
  runAtOnce(solveSimplex(parseLpModel(text), options))

/**
 * Two methods times three rules give six results for each text.
 */
const byEveryMethod = (text: string) =>
  (['bigM', 'twoPhase'] as const).flatMap((method) =>
    (['auto', 'dantzig', 'bland'] as const).map((rule) => solve(text, { method, rule })),
  )

test('the tables are walked through one by one, and another model starts at its first', async () => {
  // Step 7 lies beyond the three tables of this model, so the page below must fall back to the
  // last one, index 2.
  const { model, simplex } = schema.restore({ model: { text: PRODUCTION }, simplex: { step: 7 } })
  const session = createSimplexSession({ model, simplex })
  const solveNow = async () => session.show(await session.solve(new AbortController().signal))
  expect(session.page()).toEqual({ tables: [] })
  await solveNow()
  expect(session.page().tables).toHaveLength(3)
  // The session was given these same objects, so what is assigned to them here is what it reads.
  simplex.view = 'step'
  expect(session.page()).toMatchObject({ at: 2, last: 2 })
  session.move(-1)
  // Solving an unchanged model again must keep the place, here 1.
  await solveNow()
  expect(session.page()).toMatchObject({ at: 1, tables: [{ note: expect.stringContaining('Entra x') }] })
  session.move(-5)
  expect(session.page().at).toBe(0)
  // Moves away from 0 first, so that the 0 expected below can only come from the change of model.
  session.move(1)
  model.text = 'max z = x; x <= 1'
  await solveNow()
  expect(session.page()).toMatchObject({ at: 0, last: 1 })
})

describe('the simplex', () => {
  // Messages are matched in part. The last two optimal cases stress degeneracy and redundancy:
  // with y ≤ 1 and x + y ≤ 1 three lines meet at (0, 1), and 2x + 2y = 4 merely repeats x + y = 2.
  test.each([
    [PRODUCTION, 'Solución óptima encontrada.'],
    ['max z = x; y <= 1; y >= 2', 'infactible'],
    ['max z = x + y; x - y <= -1; x - y >= 1', 'infactible'],
    ['max z = x; x >= 1', 'no acotada'],
    ['min z = x + y; x + y >= 2', 'el segmento'],
    ['max z = y; y <= 1; x >= 1', 'rayo óptimo'],
    [`${PRODUCTION}; libre x`, 'Solución óptima encontrada.'],
    ['max z = y; y <= 1; x + y <= 1', 'encontrada. Hay degeneración'],
    ['max z = x + y; x + y <= 2; x = 2', 'Solución óptima encontrada.'],
    ['max z = x + 2y; x + y = 2; 2x + 2y = 4', 'Solución óptima encontrada.'],
  ])('%s: %s', (text, message) => {
    for (const result of byEveryMethod(text)) expect(result.message).toContain(message)
  })

  test('the tables tell the way', () => {
    // The first quotients are 12/2 = 6 and 18/2 = 9, so s2 leaves. Then x has 4/1 = 4 and 6/3 = 2,
    // so s3 leaves.
    expect(solve(PRODUCTION).steps.map(({ note }) => note)).toEqual([
      'Tabla inicial: las holguras forman la base. Entra y (zⱼ − cⱼ = −5, el más negativo); sale s2 (cociente mínimo 6).',
      'Entra x (zⱼ − cⱼ = −3, el más negativo); sale s3 (cociente mínimo 2).',
      'Todos los zⱼ − cⱼ ≥ 0: tabla óptima.',
    ])
    const text = 'min z = 3x + y; 2x + 1/2y >= 2'
    // The artificial variable starts in the basis at cost −M, so zⱼ − cⱼ for x is −2M + 3, for y
    // −M/2 + 1, for the excess M and for the artificial itself 0.
    expect(solve(text).steps[0]!.zrow.map((cost) => formatLpValue(cost))).toEqual([
      '3 − 2M',
      '1 − (1/2)M',
      'M',
      '0',
    ])
    const phases = solve(text, { method: 'twoPhase' }).steps.map(({ phase, cols }) => `${phase} ${cols}`)
    // The second phase must have dropped the column a1.
    expect(new Set(phases)).toEqual(new Set(['1 x,y,e1,a1', '2 x,y,e1']))
  })

  // A cycle never reaches an optimal table, so only the limit on iterations can end it. The second
  // solve names no rule and must still arrive at 5/4.
  test("Beale's cycle is an error under Dantzig's rule, and Bland's ends it", () => {
    const text =
      'max z = 3/4a - 20b + 1/2c - 6d; 1/4a - 8b - c + 9d <= 0; 1/2a - 12b - 1/2c + 3d <= 0; c <= 1'
    expect(solve(text, { rule: 'dantzig' }).status).toBe('error')
    expect(`${solve(text).optimum?.z}`).toBe('5/4')
  })

  test('on random models every method agrees with the listing of the vertices', () => {
    let seed = 7
    const pick = <Item>(...items: Item[]) => {
      // A multiplicative generator with a fixed seed, so each run sees the same models. The
      // products stay below 2^53 and are therefore exact.
      seed = (seed * 48271) % 2147483647
      return items[seed % items.length]!
    }
    const side = () => `${pick(-2, -1, 1, 2)}x ${pick('- 1', '+ 0', '+ 1', '+ 2')}y`
    const row = () => `${side()} ${pick('<=', '<=', '>=', '>=', '=')} ${pick(-2, 0, 1, 2, 4)}`
    const seen = new Set<string>()
    for (let trial = 0; trial < 300; trial++) {
      // The box keeps the region bounded, so a feasible model has its optimum at a corner and the
      // listing can serve as reference.
      const box = 'x <= 5; y <= 5; x >= -5; y >= -5'
      const text = `${pick('max', 'min')} ${side()}; ${row()}; ${row()}; ${box}; ${pick('', '', 'libre x', 'y <= 0')}`
      const model = parseLpModel(text)
      const { vertices, halfplanes } = runAtOnce(graphicalMethod(model))
      const [best, second] = vertices
        .map(({ z }) => z)
        .sort((p, q) => (model.sense === 'max' ? q.cmp(p) : p.cmp(q)))
      // Corners are listed without repeats, so two equal best values mean two different optimal
      // points. With no corners `best` is undefined, and so is `multiple`, as for a solver that
      // returns no optimum.
      const multiple = best && Boolean(second?.eq(best))
      seen.add(`${multiple}`)
      for (const { optimum } of byEveryMethod(text)) {
        expect([optimum?.z, optimum?.multiple], text).toEqual([best, multiple])
        // An alternative optimum must be feasible too, not just the first one.
        for (const x of [optimum?.x, optimum?.alternative?.x]) {
          expect(!x || halfplanes.every((plane) => satisfies(x, plane)), text).toBe(true)
        }
      }
      // Strong duality: both optima are equal, and if the primal is infeasible the dual has no
      // optimum either.
      expect(runAtOnce(quickSolveLp(buildDualProblem(model).dual)).optimum?.z, text).toEqual(best)
      const { status, optimum } = runAtOnce(solveDualSimplex(model))
      // Models whose first table is not dual feasible are skipped, as that method cannot start on
      // them.
      if (status !== 'not-applicable') expect(optimum?.z, text).toEqual(best)
    }
    // Undefined, false and true must all have occurred: infeasible models, single optima and ties.
    expect(seen.size).toBe(3)
  })
})

// Each row gives the cost ranges, then shadow price and range for each right side. In the first
// model x = (18 − b₂)/3 must stay between 0 and 4, so b₂ may run from 6 to 18; with x free the
// lower limit on x goes and 18 becomes ∞. Redundant equalities allow no change at all: 2..2 and
// 4..4.
test.each([
  [PRODUCTION, '0..15/2 2..∞', '0: 2..∞ | 3/2: 6..18 | 1: 12..24'],
  [`${PRODUCTION}; libre x`, '0..15/2 2..∞', '0: 2..∞ | 3/2: 6..∞ | 1: ∞..24'],
  ['max z = x + 2y; x + y = 2; 2x + 2y = 4', '∞..2 1..∞', '2: 2..2 | 0: 4..4'],
  ['min z = 2x - 3y; -x + y <= -4; y <= 0', '0..3 ∞..-2', '-2: ∞..0'],
])('sensitivity of %s', (text, coefficients, sides) => {
  const model = parseLpModel(text)
  const { vars, cons } = sensitivityAnalysis(model, runAtOnce(quickSolveLp(model)).optimum!)
  // An absent bound prints as ∞ on either side, so ∞..24 has no lower limit.
  const range = ({ lo, hi }: (typeof vars | typeof cons)[number]) => `${lo ?? '∞'}..${hi ?? '∞'}`
  expect(vars.map(range).join(' ')).toBe(coefficients)
  expect(cons.map((entry) => `${entry.shadow}: ${range(entry)}`).join(' | ')).toBe(sides)
})

test('the region is listed counter-clockwise and cut to the window', () => {
  const { vertices, halfplanes } = runAtOnce(graphicalMethod(parseLpModel(`${PRODUCTION}; x + y <= 8`)))
  expect(vertices.map(({ x, y }) => `${x},${y}`)).toEqual(['0,0', '4,0', '4,3', '2,6', '0,6'])
  // The added x + y ≤ 8 also passes through (2, 6), so this corner must name three lines.
  expect(vertices.filter(({ optimal }) => optimal)).toMatchObject([{ on: ['R2', 'R3', 'R4'] }])
  const corners = clipRegionToView(halfplanes, { xmin: 3, xmax: 7, ymin: 1, ymax: 9 })
  // The window cuts 3x + 2y = 18 at x = 3, which gives y = 4.5. Sorting makes the check
  // independent of where the polygon starts.
  expect(corners.map(String).sort()).toEqual(['3,1', '3,4.5', '4,1', '4,3'])
})

describe('branch and bound', () => {
  const search = (text: string, options?: Parameters<typeof branchAndBound>[1]) =>
    runAtOnce(branchAndBound(parseLpModel(text), options))

  // Whole numbers below zero are covered by 2x ≥ −7, where −3.5 must go up to −3. In the third
  // model only x is whole, so y may stay 3/2. Since 2x − 2y = 1 has no whole solution but an
  // unbounded region, branching goes on until the limit.
  test.each([
    ['max z = 5x + 4y; x + y <= 5; 10x + 6y <= 45; entera x, y', 'optimal', '3,2'],
    ['min z = x; 2x >= -7; libre x; entera x', 'optimal', '-3'],
    ['max z = 3x + y; 2x + y <= 3.5; entera x', 'optimal', '1,3/2'],
    ['max z = x; 2x = 1; entera x', 'infeasible', 'undefined'],
    ['max z = x; x >= 1; entera x', 'unbounded', 'undefined'],
    ['min z = x + y; 2x - 2y = 1; entera x, y', 'limit', 'undefined'],
  ])('%s is %s', (text, status, x) => {
    for (const order of ['dfs', 'bfs'] as const) {
      const result = search(text, { order })
      expect([result.status, `${result.best?.relaxation?.x}`]).toEqual([status, x])
    }
  })

  test('a relaxation that runs out of iterations is not called infeasible', () => {
    // Klee and Minty's cube: Dantzig's rule visits all its 1024 corners.
    const sum = (count: number, top: number) =>
      Array.from({ length: count }, (_, j) => `+ ${2 ** (top - j)}x${j}`).join(' ')
    // The first rows read x0 <= 5 and x1 + 4x0 <= 25.
    const rows = Array.from({ length: 10 }, (_, i) => `x${i} ${sum(i, i + 1)} <= ${5 ** (i + 1)}`)
    expect(search(`max ${sum(10, 9)}; ${rows.join(';')}; entera x0`).status).toBe('error')
  })
})
