import { expect, test } from 'vitest'
import { type Formula, readFormula } from '../../../engines/numeric/formula.ts'
import type { GetCas } from '../../../kit/frames/cas-panel.ts'
import { integratePiecesExact, naturalExactPieces, numberToCasText, parseSolutionList } from './exact.ts'
import { alongCurve, demandValue, pappusVolume } from './measures.ts'
import { endsOf, regionBetween, sampleRegion, withMeetingEnds } from './region.ts'
import { volumeAlongU, volumeAlongW } from './volumes.ts'

const { PI, SQRT2 } = Math
const formula = (text: string) => readFormula(text) as Formula
const sampled = (f: string, g: string, a: number, b: number) =>
  sampleRegion(formula(f).fn, formula(g).fn, a, b)
const X_AXIS = { A: 0, B: 1, C: 0 }

test.each([
  ['2x/3', '0', 0, 3, true, 0, 4 * PI, false],
  ['sqrt(1-x^2)', '0', -1, 1, true, 0, (4 * PI) / 3, false],
  ['x', 'x^2', 0, 1, false, 0, PI / 6, false],
  ['sqrt(x)', '0', 0, 4, true, 2, (40 * PI) / 3, false],
  ['3+sqrt(1-x^2)', '3-sqrt(1-x^2)', -1, 1, true, 0, 6 * PI * PI, false],
  ['sqrt(2-x^2)', '0', -SQRT2, SQRT2, true, 0, (8 * SQRT2 * PI) / 3, false],
  ['x+0.0005', 'x', 0, 1, true, 0, PI * 0.0005 * 1.0005, false],
  ['1e-9*sin(1e-9*x)', '0', 0, 1e9 * PI, false, 0, 2 * PI * PI * 1e9, false],
  ['x', 'x-1', 0, 1, true, 0, (7 * PI) / 12, true],
  ['sin(x)', '0', 0, 2 * PI, true, 0, PI * PI, true],
  ['1', '0', -1, 2, false, 0, 4 * PI, true],
  ['floor(x)', '0', 0, 3, true, 0, 5 * PI, false],
])('both methods and Pappus: %s and %s on [%d, %d]', (f, g, a, b, par, k, volume, crosses) => {
  const region = sampled(f, g, a, b)
  const pappus = pappusVolume(region, { A: par ? 0 : 1, B: par ? 1 : 0, C: -k })
  expect(pappus.crosses).toBe(crosses)
  const results = [
    volumeAlongU(region, { par, k }),
    volumeAlongW(region, { par, k }),
    ...(crosses ? [] : [pappus.V!]),
  ]
  for (const result of results) expect(demandValue(result).value / volume).toBeCloseTo(1, 10)
})

test.each<[f: string, g: string, a: number | undefined, b: number | undefined, from: number, to: number]>([
  ['x', 'x^2', undefined, undefined, 0, 1],
  ['sqrt(x)', '0', undefined, 4, 0, 4],
  ['sin(x)', '0', 0, undefined, 0, PI],
  ['sqrt(1-x^2)', '0', undefined, undefined, -1, 1],
  ['x^2+1', '0', 0, 3, 0, 3],
])('the region between %s and %s from %s to %s', (f, g, a, b, ...ends) => {
  const found = endsOf(formula(f).fn, formula(g).fn, a, b)
  for (const [i, end] of ends.entries()) expect(found[i]).toBeCloseTo(end, 12)
})

test.each([
  ['tan(x)', 0, 2, '1.571'],
  ['1/x', -1, 1, 'en 0'],
  ['sqrt(x)', -4, 4, 'no está definida'],
])('%s on [%d, %d] has neither volume nor area', (f, a, b, message) => {
  expect(() => sampled(f, '0', a, b)).toThrow(message)
  expect(() =>
    pappusVolume(
      regionBetween(formula(f).fn, () => 0, a, b),
      X_AXIS,
    ),
  ).toThrow(message)
})

test.each([
  ['sqrt(1-x^2)', -1, 1, PI],
  ['sqrt(2-x^2)', -SQRT2, SQRT2, SQRT2 * PI],
  ['x^(3/2)', 0, 4, (80 * Math.sqrt(10) - 8) / 27],
  ['abs(x)', -1, 2, 3 * SQRT2],
])('the length of %s', (f, a, b, length) => {
  expect(demandValue(alongCurve(sampled(f, '0', a, b), formula(f))).value).toBeCloseTo(length, 8)
})

test('the centroid weighs both sides of a crossing alike', () => {
  const [x, y] = pappusVolume(sampled('x', '0', -1, 2), X_AXIS).centroid!
  expect([x, y]).toEqual([expect.closeTo(14 / 15, 12), expect.closeTo(7 / 15, 12)])
})

test('a semicircle meets its diameter at both ends, though rounding puts them outside it', () => {
  expect(withMeetingEnds(sampled('sqrt(2-x^2)', '0', -SQRT2, SQRT2), [])).toEqual([-SQRT2, SQRT2])
  expect(withMeetingEnds(sampled('x', 'x^2', 0, 2), [0, 1])).toEqual([0, 1])
})

test('the outer curve changes where the two mirror each other', () => {
  const [F, G, k] = [formula('x'), formula('x-1'), formula('0')]
  const pieces = naturalExactPieces({
    F,
    G,
    k,
    region: sampled('x', 'x-1', 0, 1),
    u: 'x',
    w: 'y',
    axis: { par: true, k: 0 },
  })
  expect(pieces.map(({ lo, hi }) => [lo, hi])).toEqual([
    ['0', '1/2'],
    ['1/2', '1'],
  ])
  expect(pieces[1]!.expr).toBe('pi*(x)^2')
})

test.each([
  ['{-sqrt(y), Max(y, 1)**2}', ['-sqrt(y)', 'Max(y, 1)^2']],
  ['ImageSet(Lambda(n, n), {1})', []],
])('the solutions in %s', (text, solutions) => {
  expect(parseSolutionList(text)).toEqual(solutions)
})

test.each([
  [{ text: 'diverge' }, 'diverge'],
  [{ text: 'Integral(x**x, (x, 0, 1))', numeric: '2' }, 'forma cerrada'],
  [{ text: '3', numeric: '3' }, 'no coincide'],
])('the answer %o is not given as exact', async (answer, reason) => {
  const cas = (async () => ({
    run: async () => ({ ok: true, warnings: [], ...answer }),
  })) as unknown as GetCas
  await expect(integratePiecesExact(cas, [{ expr: 'x', lo: '0', hi: '2' }], 'x', 2)).rejects.toThrow(reason)
})

test('a limit known only in decimals gives no exact form', () => {
  expect(() => numberToCasText(0.7390851332151607)).toThrow('solo se conoce con decimales')
})
