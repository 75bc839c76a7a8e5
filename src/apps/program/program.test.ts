/*
 * Tests the logic behind the Python app without a browser or a real Python: running programs,
 * asking the intel worker, limiting output and keeping files. Fake workers record what they are
 * sent and answer only when a test makes them, while fake timers let minutes pass at once. The
 * order of `say` and the timer steps is therefore what each worker test is about.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ProgramFiles, programSchema } from './files/files.ts'
import { JediClient } from './intel/client.ts'
import { OutputBatcher } from './runner/batcher.ts'
import { PythonRunner, type RunHandlers } from './runner/client.ts'

class FakeWorker {
  sent: { type: string; id?: number; args?: unknown }[] = []
  isEnded = false
  onmessage?: (event: { data: unknown }) => void
  postMessage = (message: FakeWorker['sent'][0]) => this.sent.push(message)
  terminate() {
    this.isEnded = true
  }
  /**
   * Delivers a message as the worker would, then advances by 0 ms so that pending promises and due
   * timers run before the test goes on.
   */
  async say(data: object) {
    this.onmessage!({ data })
    await vi.advanceTimersByTimeAsync(0)
  }
}

/**
 * `workers` fills up as the client under test creates them, so its length tells how many were
 * started.
 */
function fakes() {
  const workers: FakeWorker[] = []
  const createWorker = () => workers[workers.push(new FakeWorker()) - 1] as unknown as Worker
  return { workers, options: { createWorker, files: { base: '' }, onStatus() {} } }
}

const READY = { type: 'ready', info: {}, files: {} }
const handlers = {} as RunHandlers

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('two presses while Python loads start one program, and a spare takes over when it is stopped', async () => {
  const { workers, options } = fakes()
  const runner = new PythonRunner(options)
  const first = runner.run('a', {}, handlers)
  // The second call is refused at once, while the first still waits for Python.
  expect((await runner.run('b', {}, handlers)).error?.title).toBe('Ocupado')
  await workers[0]!.say(READY)
  expect(workers[0]!.sent.map(({ type }) => type)).toEqual(['init', 'run'])
  // Within this second the runner has started its spare, which becomes `workers[1]`.
  await vi.advanceTimersByTimeAsync(1000)
  await workers[1]!.say(READY)
  runner.stop()
  expect(await first).toEqual({ ok: false, stopped: true })
  runner.run('c', {}, handlers)
  await vi.advanceTimersByTimeAsync(0)
  expect([workers.length, workers[0]!.isEnded, workers[1]!.sent.at(-1)!.type]).toEqual([2, true, 'run'])
})

test('a start that fails ends the run, and the next run tries again', async () => {
  const { workers, options } = fakes()
  const runner = new PythonRunner(options)
  const run = runner.run('a', {}, handlers)
  // Three minutes without a word from the worker end the start.
  await vi.advanceTimersByTimeAsync(180_000)
  expect((await run).error).toMatchObject({ title: 'Python no disponible', message: /tardó demasiado/ })
  runner.run('a', {}, handlers)
  expect(workers).toHaveLength(2)
})

test('of the waiting questions only the newest is asked; a download is no time-out, silence is', async () => {
  const { workers, options } = fakes()
  const intel = new JediClient(options)
  // Both are asked before the worker is ready, so the second takes the place of the first, which
  // resolves to null.
  const [old, newest] = ['a', 'ab'].map((code) => intel.request('diagnose', { code }))
  const worker = workers[0]!
  await worker.say(READY)
  // The first message is `init`, hence the slice.
  expect([await old, worker.sent.slice(1).map(({ args }) => args)]).toEqual([null, [{ code: 'ab' }]])
  await vi.advanceTimersByTimeAsync(10_000)
  await worker.say({ type: 'progress', message: '' })
  // 20 seconds have passed since the question, but only 10 since the progress message, so the
  // limit of 15 is not reached. The 5 seconds further down complete it.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(worker.isEnded).toBe(false)
  await vi.advanceTimersByTimeAsync(5000)
  expect([await newest, worker.isEnded]).toEqual([null, true])
})

test('two million characters of output pass; one more is told once', () => {
  const posted: string[] = []
  const batcher = new OutputBatcher((_, text) => posted.push(text))
  // The first text fills the limit exactly, `y` goes over it and brings the notice, and `z` adds
  // nothing: two posts in all.
  for (const text of ['x'.repeat(2_000_000), 'y', 'z']) batcher.push('stdout', text)
  batcher.flush()
  expect(posted.map((text) => text.slice(0, 9))).toEqual(['xxxxxxxxx', '\n[Salida '])
})

test('names stay unique, and there is always a current file', () => {
  // The second entry, with a number as its code, does not survive `restore`; otherwise it would be
  // left when the others are removed, and no blank program would appear.
  const state = programSchema.restore({
    files: [
      { id: 'a', name: 'datos.PY', code: '1' },
      { id: 'b', code: 7 },
    ],
  })
  const files = new ProgramFiles({ state, persist() {} })
  const copies = [files.duplicate('a')!, files.duplicate('a')!]
  expect(copies.map(({ name }) => name)).toEqual(['datos (copia).py', 'datos (copia) (2).py'])
  // Moves the clock on so that the rename is later than the copies; the next removal is expected
  // to return the renamed file.
  vi.advanceTimersByTime(1)
  files.rename('a', 'datos.PY')
  expect(files.remove(copies[1]!.id).name).toBe('datos.PY')
  files.remove(copies[0]!.id)
  // Removing the last program yields a blank one instead of an empty list.
  expect(files.remove('a')).toMatchObject({ name: 'programa.py', code: '' })
  // The last one first, in the place of the one that stood in for it.
  expect(files.bringBack()).toMatchObject({ id: 'a', name: 'datos.PY' })
  expect(files.bringBack()?.id).toBe(copies[0]!.id)
  // Two programs and not three: the blank one gave way when `a` came back.
  expect([files.list().length, files.current().id]).toEqual([2, copies[0]!.id])
})
