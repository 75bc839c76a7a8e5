/*
 * Holds one request open with a promise of its own, so that later ones pile up behind it, and
 * checks which of them start and which answers are shown.
 */
import { expect, test, vi } from 'vitest'
import { createTurns } from './requests.ts'

test('of three wishes during a run only the last is worked out, and only its answer is shown', async () => {
  const [started, shown] = [[] as string[], [] as unknown[]]
  const turns = createTurns(
    (answer) => shown.push(answer),
    (error) => shown.push(error),
  )
  let finish = () => {}
  // A stays unfinished until `finish` is called, so B, C and D surely arrive during its run.
  const slow = new Promise<void>((resolve) => (finish = resolve))
  const ask = (name: string) =>
    turns.ask(async () => {
      started.push(name)
      await slow
      return name
    })
  ask('A')
  await vi.waitFor(() => expect(started).toEqual(['A']))
  for (const name of 'BCD') ask(name)
  finish()
  await vi.waitFor(() => expect(shown).toEqual(['D']))
  expect(started).toEqual(['A', 'D'])
})
