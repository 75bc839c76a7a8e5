/*
 * Drives `CasWorkerClient` with a hand-operated worker and a fake clock, so that starts, answers
 * and the passing of time happen exactly where a test puts them. The client gets a factory that
 * records the workers it makes in `workers`, and its status reports gather in `statuses`. A test
 * lets the client make a worker, has that worker report ready, and then answers the request sent
 * last. Replacements show as further entries in `workers`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PythonFiles } from '../python/start.ts'
import { CasWorkerClient, type FromCasWorker, type ToCasWorker } from './client.ts'

/** A worker that answers only when the test says so. */
class FakeWorker {
  readonly received: ToCasWorker[] = []
  /**
   * Only noted, not enforced: an ended fake can still speak, which the test of late answers relies
   * on.
   */
  ended = false
  onmessage?: (event: { data: FromCasWorker }) => void
  onerror?: (event: { message: string; preventDefault(): void }) => void

  postMessage(message: ToCasWorker) {
    // Keeps the very object, where a real worker would receive a structured clone.
    this.received.push(message)
  }
  terminate() {
    this.ended = true
  }
  /**
   * Delivers synchronously, so whatever the client does in its handler has happened when this
   * returns, and tests can check `requests` without waiting.
   */
  say(data: FromCasWorker) {
    this.onmessage?.({ data })
  }
  start() {
    // The files differ from the `first` that the client was built with, so a later `init` message
    // shows which of the two it was given.
    this.say({ type: 'ready', info: { sympy: '1.13.3' }, files: { base: 'kept' } })
  }
  /** The requests that reached it. */
  get requests() {
    return this.received.flatMap((message) => (message.type === 'run' ? [message.request.op] : []))
  }
  /**
   * Takes the id of the latest `run` message, even if the client has given that request up. Throws
   * when none was sent, so a request that is wrongly held back makes the test fail here.
   */
  answer(text: string) {
    const last = this.received.findLast((message) => message.type === 'run')!
    this.say({ type: 'result', id: last.id, json: JSON.stringify({ ok: true, text }) })
  }
}

let workers: FakeWorker[]
let statuses: string[]
let client: CasWorkerClient

beforeEach(() => {
  vi.useFakeTimers()
  workers = []
  statuses = []
  client = new CasWorkerClient(
    () => {
      workers.push(new FakeWorker())
      return workers.at(-1) as unknown as Worker
    },
    { base: 'first' } as PythonFiles,
    (status, message = '') => statuses.push(`${status} ${message}`.trim()),
  )
})
afterEach(() => vi.useRealTimers())

/**
 * Looked up anew at every call, so after a replacement it means the new worker; a test that still
 * needs the old one must keep its own reference.
 */
const last = () => workers.at(-1)!

test('requests wait for the start and are sent one at a time, in order', async () => {
  const first = client.call({ op: 'diff' })
  const second = client.call({ op: 'solve' })
  // Both count as pending although no worker is ready yet; there was no `client.start()`, as the
  // first call brings up the worker by itself.
  expect(client.pending).toBe(2)
  last().start()
  expect(last().requests).toEqual(['diff'])
  last().answer('2*x')
  expect(last().requests).toEqual(['diff', 'solve'])
  last().answer('{1}')
  expect(await first).toMatchObject({ ok: true, text: '2*x' })
  expect(await second).toMatchObject({ ok: true, text: '{1}' })
  expect([client.pending, workers.length]).toEqual([0, 1])
})

test('a request out of time is answered at its limit, and the worker goes on when it could interrupt itself', async () => {
  client.start()
  last().start()
  const slow = client.submit({ op: 'integrate' }, { timeoutMs: 15_000 })
  const next = client.call({ op: 'diff' })
  vi.advanceTimersByTime(15_000)
  expect(await slow.promise).toEqual({
    ok: false,
    error: 'Tiempo agotado (15 s). El cálculo es demasiado costoso; prueba a simplificarlo.',
    timeout: true,
    steps: [],
    warnings: [],
  })
  // This message frees the worker for the next request. Without it `diff` would still be waiting,
  // and the answer below would carry the id of `integrate`.
  last().say({ type: 'interrupted', id: slow.id })
  last().answer('1')
  expect(await next).toMatchObject({ text: '1' })
  expect(workers.length).toBe(1)
})

test('a worker that does not come back is replaced from what it had loaded, and the queue goes on', async () => {
  client.start()
  last().start()
  client.submit({ op: 'integrate' }, { timeoutMs: 2000 })
  const next = client.call({ op: 'diff' })
  // 2000 ms use up the limit of the request, and the other 1000 ms pass without an `interrupted`
  // from the worker, which is then replaced.
  vi.advanceTimersByTime(3000)
  const [stuck, fresh] = workers as [FakeWorker, FakeWorker]
  expect(stuck.ended).toBe(true)
  // Exact equality also shows that `diff` is held back until the new worker reports ready.
  expect(fresh.received).toEqual([{ type: 'init', files: { base: 'kept' } }])
  fresh.start()
  stuck.answer('late') // answers of an ended worker count for nobody
  fresh.answer('1')
  expect(await next).toMatchObject({ text: '1' })
})

test('cancelling a waiting request leaves the others alone; of the one in flight, the worker only when it is quick', async () => {
  client.start()
  last().start()
  const running = client.submit({ op: 'integrate' })
  const waiting = client.submit({ op: 'solve' })
  const behind = client.call({ op: 'diff' })
  // The calls run in order: the first removes the request, the second no longer finds it, and 99
  // was never given out.
  expect([client.cancel(waiting.id), client.cancel(waiting.id), client.cancel(99)]).toEqual([
    true,
    false,
    false,
  ])
  expect(await waiting.promise).toMatchObject({ error: 'Cálculo cancelado.', cancelled: true })

  expect([client.cancel(running.id), client.cancel(running.id)]).toEqual([true, false])
  expect(await running.promise).toMatchObject({ cancelled: true })
  // No time has passed since the cancelling, so this answer comes soon enough to save the worker;
  // its content is dropped and `diff` is sent.
  last().answer('nobody waits for this')
  expect(last().requests).toEqual(['integrate', 'diff'])
  last().answer('1')
  expect(await behind).toMatchObject({ text: '1' })
  expect(workers.length).toBe(1)

  // Here the worker stays silent for 1000 ms after the cancelling and is replaced, even with
  // nothing left in the queue.
  client.cancel(client.submit({ op: 'integrate' }).id)
  vi.advanceTimersByTime(1000)
  expect(workers.length).toBe(2)
})

test('a request whose answer is out of sight gives way to one that somebody waits for, and is asked again after it', async () => {
  client.start()
  last().start()
  let isSeen = true
  // `isSeen` is a function because the answer changes while the request runs: `factor` arrives
  // while it is still true and has to wait, `limit` arrives after it turned false and sets off the
  // replacement.
  const left = client.submit({ op: 'integrate' }, { isSeen: () => isSeen })
  client.call({ op: 'factor' })
  expect(last().requests).toEqual(['integrate'])
  isSeen = false
  const looked = client.call({ op: 'limit' })
  vi.advanceTimersByTime(250)
  expect(workers.length).toBe(2)
  last().start()
  last().answer('x')
  last().answer('0')
  expect(await looked).toMatchObject({ text: '0' })
  // The interrupted request goes behind those already waiting, although it was submitted first.
  expect(last().requests).toEqual(['factor', 'limit', 'integrate'])
  last().answer('x^2')
  expect(await left.promise).toMatchObject({ text: 'x^2' })
})

test.each([
  ['reports that it broke', () => last().say({ type: 'fatal', message: '' })],
  ['dies', () => last().onerror?.({ message: 'out of memory', preventDefault() {} })],
])(
  'when the worker %s in the middle, the request fails at once and the next one gets a new worker',
  async (_, fail) => {
    client.start()
    last().start()
    const lost = client.call({ op: 'integrate' })
    const next = client.call({ op: 'diff' })
    fail()
    expect(await lost).toMatchObject({ ok: false, error: 'El motor CAS falló.' })
    // The clock was not moved, so the new worker must already exist; otherwise `last()` would
    // still be the broken one.
    last().start()
    last().answer('1')
    expect(await next).toMatchObject({ text: '1' })
  },
)

test('a failed start answers the queue and says why; the next request tries again', async () => {
  const start = client.start()
  const lost = client.call({ op: 'diff' })
  last().say({ type: 'boot-error', message: 'No se pudo cargar SymPy: falta el archivo x.' })
  await expect(start).rejects.toThrow('falta el archivo x')
  // The queue gets the short text, while the rejected start and the status carry the full reason.
  expect(await lost).toMatchObject({ error: 'No se pudo cargar SymPy.' })
  expect(statuses.at(-1)).toBe('error No se pudo cargar SymPy: falta el archivo x.')

  const retried = client.call({ op: 'diff' })
  last().start()
  last().answer('1')
  expect(await retried).toMatchObject({ text: '1' })
})

test('a start that takes too long fails; one that was restarted or given up never reports it later', async () => {
  const first = client.start()
  const second = client.restart()
  last().start()
  // The first start was overtaken by the restart, yet its promise settles with what the second
  // worker reports.
  expect(await first).toEqual({ sympy: '1.13.3' })
  expect(await second).toEqual({ sympy: '1.13.3' })
  client.restart()
  client.terminate()
  // Longer than the 120 s allowed for a start, so a timer left over from the abandoned ones would
  // have reported an error by now.
  vi.advanceTimersByTime(200_000)
  expect(statuses.filter((status) => status.startsWith('error'))).toEqual([])
  expect(workers.every((worker) => worker.ended)).toBe(true)

  const slow = client.start()
  vi.advanceTimersByTime(119_000)
  last().say({ type: 'progress', message: 'Descargando SymPy', arrived: '6 de 15 MB' })
  // 238 s have passed in all, but only 119 s since the progress message, from which the limit
  // counts anew; one more second reaches 120 s and the start fails.
  vi.advanceTimersByTime(119_000) // something has come meanwhile
  expect(last().ended).toBe(false)
  vi.advanceTimersByTime(1000)
  await expect(slow).rejects.toThrow('La carga de SymPy tardó demasiado. Revisa tu conexión.')
})
