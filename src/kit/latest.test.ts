import { expect, test } from 'vitest'
import { runInSlices } from '../engines/slices.ts'
import { createLatest } from './latest.ts'

function* endless(): Generator<void, string> {
  for (;;) yield
}
const later = () => new Promise((resolve) => setTimeout(resolve))

test.each<[string, (signal: AbortSignal) => Promise<string>]>([
  ['work in slices that would never end', (signal) => runInSlices(endless(), signal)],
  ['an answer that comes late', () => later().then(() => 'old')],
  ['a failure that comes late', () => later().then(() => Promise.reject(new Error('old')))],
])('a newer request takes the place of %s', async (_, older) => {
  const latest = createLatest()
  const told: string[] = []
  const run = (work: typeof older) =>
    latest.run(
      work,
      (answer) => told.push(answer),
      ({ message }) => told.push(`failed: ${message}`),
    )
  await Promise.all([run(older), run(async () => 'new')])
  await run(() => Promise.reject(new Error('no root')))
  expect(told).toEqual(['new', 'failed: no root'])
})
