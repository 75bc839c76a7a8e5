/*
 * Checks the optics tab without drawing anything: benchOf fills a partial setting with defaults
 * and traces it. The resulting bench is then compared with its Spanish verdict, its surviving rays
 * and its notes.
 */
import { expect, test } from 'vitest'
import { record } from '../../../../kit/frames/schema.ts'
import { EXAMPLES, FIELDS, traceBench } from './settings.ts'
import { describeImage, opticsSteps, rayNotes, readoutRows } from './texts.ts'

const benchOf = (saved: object) => traceBench(record(FIELDS).restore(saved))

// In the third case rays 2 and 4 are chosen, but with p = 2f ray 4 cannot exist, so ray 1 stands
// in and the result is [1, 2].
test.each([
  [{ f: 10, p: 10 }, 'imagen en el infinito', [1, 2]],
  [{ kind: 'concavo', f: 10, p: 10 }, 'imagen en el infinito', [1, 2, 4]],
  [{ kind: 'concavo', f: 10, p: 20, ray1: false, ray3: false }, 'real, invertida y de igual tamaño', [1, 2]],
  [{ kind: 'plano' }, 'virtual, derecha y de igual tamaño', [1, 2]],
  [{ f: 10, p: 6 }, 'virtual, derecha y mayor', [1, 2, 3]],
])('%o: %s', (saved, verdict, rays) => {
  const bench = benchOf(saved)
  expect(describeImage(bench)).toContain(verdict)
  expect(bench.rays.filter(({ hit }) => hit).map(({ n }) => n)).toEqual(rays)
  expect(JSON.stringify([opticsSteps(bench), readoutRows(bench)])).not.toMatch(/NaN|Infinity/)
})

test.each(EXAMPLES)('every ray of "%s" gets through the aperture', (_, example) => {
  expect(benchOf(example).rays.filter(({ hit }) => !hit)).toEqual([])
})

// With f = 5 and p = 2 the mirror surface passes at h² = 2·(20 − 2) = 36, so h = 8 pokes through
// and h = 5 does not.
test('the back of a mirror reflects nothing, and an object that pokes through it is told so', () => {
  const bench = benchOf({ kind: 'concavo', f: 5, p: 2, h: 8 })
  expect(bench.rays.find(({ n }) => n === 2)!.hit).toEqual([expect.closeTo(0), expect.closeTo(0)])
  expect(rayNotes(bench)).toEqual([expect.stringContaining('atraviesa el espejo')])
  expect(rayNotes(benchOf({ kind: 'concavo', f: 5, p: 2, h: 5 })).join()).not.toContain('atraviesa')
})
