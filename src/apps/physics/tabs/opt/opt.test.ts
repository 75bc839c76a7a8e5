import { expect, test } from 'vitest'
import { record } from '../../../../kit/frames/schema.ts'
import { EXAMPLES, FIELDS, traceBench } from './settings.ts'
import { describeImage, opticsSteps, readoutRows } from './texts.ts'

const benchOf = (saved: object) => traceBench(record(FIELDS).restore(saved))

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
