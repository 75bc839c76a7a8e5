/*
 * Drives the exam controller, the data transition and the block rules against a storage kept in a
 * map, whose budget of changes and total size a test can lower. `start` and `stop` leave a pending
 * state, and the `applyPending` that follows, like the next page start, moves the records. The
 * tests compare the storage before and after that trip, with cuts and shortages in between. The
 * rest covers PINs, the log, app blocking and the elapsed time.
 */
import { describe, expect, test, vi } from 'vitest'
import type { StorageAccess } from '../records/storage.ts'
import { examBlockReason, normalizeExamConfig } from './config.ts'
import { createExamController, formatElapsed } from './controller.ts'
import { callOff } from './transition.ts'

/** A storage that can be cut off after a number of changes, as when the device goes out, or be full. */
function memoryStorage(entries: Record<string, string> = {}) {
  const map = new Map(Object.entries(entries))
  const limits = { changes: Number.POSITIVE_INFINITY, size: Number.POSITIVE_INFINITY }
  const change = (act: () => void) => {
    // The budget is checked before the change is made, so a cut one leaves no trace. Removals
    // count as well as writes.
    if (limits.changes-- <= 0) throw new Error('cut off')
    act()
  }
  const size = () => [...map].reduce((sum, [key, text]) => sum + key.length + text.length, 0)
  const access: StorageAccess = {
    keys: () => [...map.keys()],
    get: (key) => map.get(key) ?? null,
    set: (key, value) =>
      change(() => {
        // A new key also costs its own length: key `ab` with value `xyz` grows by 3 - (-2) = 5,
        // while replacing a value costs just the difference.
        const growth = String(value).length - (map.get(key)?.length ?? -key.length)
        if (size() + growth > limits.size) throw new DOMException('full', 'QuotaExceededError')
        map.set(key, String(value))
      }),
    remove: (key) => change(() => map.delete(key)),
  }
  // The log outlives the exam, so it is left out to let the result equal the user's records.
  const data = () => Object.fromEntries([...map].filter(([key]) => key !== 'tavelo-exam-log').sort())
  return { access, limits, data, size }
}

/**
 * `osKeyboard` and `lastApp` are not among the kept settings, and `tavelo-superkb` lies outside
 * the `tavelo:` prefix, so it never moves.
 */
const OWN = {
  'tavelo:settings': '{"theme":"aurora","angle":"deg","osKeyboard":true,"lastApp":"calculator"}',
  'tavelo:calculator': '{"history":[1,2,3]}',
  'tavelo:stats': '{"lists":[[4,5]]}',
  'tavelo-superkb': '["sin"]',
}

/** Five records of 100 000 characters, and room for hardly more than one of them. */
const LARGE = Object.fromEntries([...'abcde'].map((name) => [`tavelo:${name}`, name.repeat(100_000)]))
/**
 * The five records take 500 000 and the reserve 16 000, which leaves about 104 000: one copy fits,
 * a second does not.
 */
const TIGHT = 620_000

async function examRunning(own: Record<string, string> = OWN) {
  const storage = memoryStorage(own)
  const exam = createExamController(storage.access)
  await exam.start({ cas: true }, '1234')
  return { storage, exam }
}

describe('the exam round trip', () => {
  test('begins with blank data and the kept settings, and gives everything back', async () => {
    const { storage, exam } = await examRunning()
    expect(exam.applyPending()).toBe('entered')
    expect(storage.data()).toMatchObject({
      'tavelo:settings': '{"theme":"aurora","angle":"deg"}',
      'tavelo-vault:calculator': OWN['tavelo:calculator'],
    })
    expect(Object.keys(storage.data()).filter((key) => key.startsWith('tavelo:'))).toEqual([
      'tavelo:settings',
    ])
    // One exam record reuses a key of the user's and one is new; leaving must restore the first
    // and delete the second.
    storage.access.set('tavelo:calculator', 'answers')
    storage.access.set('tavelo:graph2d', 'curves')
    await exam.stop('1234')
    expect(exam.applyPending()).toBe('exited')
    expect(storage.data()).toEqual(Object.fromEntries(Object.entries(OWN).sort()))
    expect(exam.applyPending()).toBe(null)
  })

  test('loses nothing when the device goes out after any write, also during the repeat', async () => {
    const own = { ...OWN, ...LARGE }
    // Entering takes `performTransition` 20 changes: the reserve, a copy and a removal for each of
    // eight records, then state, settings and state. Budgets of 0 to 19 therefore stop it at each
    // point, and larger ones let it finish.
    for (let first = 0; first < 22; first++) {
      for (let second = 0; second < 22; second++) {
        const { storage, exam } = await examRunning(own)
        storage.limits.size = TIGHT
        const start = (changes: number) => {
          storage.limits.changes = changes
          try {
            exam.applyPending()
          } catch {}
          storage.limits.changes = Number.POSITIVE_INFINITY
        }
        start(first)
        start(second)
        // A third start without a cut must finish whatever the first two left.
        exam.applyPending()
        expect(exam.isActive()).toBe(true)
        expect(storage.access.get('tavelo:calculator')).toBe(null)
        storage.access.set('tavelo:calculator', 'answers')
        // A hundred entries make about 4 500 characters, so the way back is also tried with a
        // grown log.
        storage.access.set(
          'tavelo-exam-log',
          JSON.stringify(Array(100).fill({ type: 'pin-incorrecto', at: 1e12 })),
        )
        await exam.stop('1234')
        start(first)
        start(second)
        exam.applyPending()
        expect(storage.data(), `cut after ${first}, then ${second}`).toEqual(own)
      }
    }
  })

  test.each(['tavelo:sheet', 'of-another-page'])(
    'can be left when %s has filled the storage',
    async (key) => {
      const { storage, exam } = await examRunning(LARGE)
      storage.limits.size = TIGHT
      exam.applyPending()
      // Fills the storage to exactly `TIGHT`, which still passes because only a larger size
      // throws. A `tavelo:` record is deleted on leaving, but the other page's stays, so
      // `bringBack` must remove a vault copy before it can write the record.
      storage.access.set(key, 'x'.repeat(TIGHT - storage.size() - key.length))
      expect(await exam.stop('1234')).toEqual({ ok: true })
      expect(exam.applyPending()).toBe('exited')
      expect(storage.data()).toMatchObject(LARGE)
      expect(exam.log().at(-1)?.type).toBe('fin')
    },
  )

  test('can be called off half way, when there is no room for a large record', async () => {
    const { storage, exam } = await examRunning({ ...OWN, ...LARGE })
    // Small records still fit, but a copy of 100 000 does not. The state stays at `enter`, the
    // only one that `callOff` accepts.
    storage.limits.size = storage.size() + 50_000
    expect(() => exam.applyPending()).toThrow('full')
    callOff(storage.access)
    expect(storage.data()).toEqual({ ...OWN, ...LARGE })
    expect(exam.isActive()).toBe(false)
  })

  test('never overwrites an older vault that differs', async () => {
    const { storage, exam } = await examRunning()
    // `setAside` compares before it writes or removes anything of that record, so both versions
    // survive the error.
    storage.access.set('tavelo-vault:calculator', 'older')
    expect(() => exam.applyPending()).toThrow('La copia de reserva tiene datos diferentes.')
    expect(storage.access.get('tavelo:calculator')).toBe(OWN['tavelo:calculator'])
  })
})

test('only the right PIN ends an exam, and every attempt is noted', async () => {
  const { exam } = await examRunning()
  expect(await exam.start({})).toBe(false)
  expect(await exam.stop('')).toEqual({ ok: false, reason: 'PIN incorrecto.' })
  expect(await exam.stop('4321')).toEqual({ ok: false, reason: 'PIN incorrecto.' })
  expect(await exam.stop(' 1234 ')).toEqual({ ok: true })
  // The exam counts as over before `applyPending` has run, and this late attempt adds nothing to
  // the log.
  expect(await exam.stop('1234')).toEqual({ ok: false, reason: 'El modo examen no está activo.' })
  expect(exam.log().map((entry) => entry.type)).toEqual(['inicio', 'pin-incorrecto', 'pin-incorrecto', 'fin'])
})

test('a storage too full for the log still starts the exam; one too full for the state does not', async () => {
  const storage = memoryStorage(OWN)
  const exam = createExamController(storage.access)
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  storage.limits.changes = 0
  await expect(exam.start({})).rejects.toThrow()
  expect(exam.isActive()).toBe(false)
  // The single change goes to the state; the log entry then fails, which only warns.
  storage.limits.changes = 1
  expect(await exam.start({})).toBe(true)
  expect(warned).toHaveBeenCalledOnce()
  warned.mockRestore()
})

// Without an entry, `cas` and `python` are locked but `units` is free; `cas` opens with an
// explicit false. An app is also blocked through what it `requires`.
test.each([
  [{}, { id: 'cas' }, 'CAS'],
  [{}, { id: 'ode', requires: ['cas' as const] }, 'CAS'],
  [{}, { id: 'algorithms', requires: ['python' as const] }, 'Programación'],
  [{}, { id: 'units' }, null],
  [{ units: true, cas: 'yes' }, { id: 'units' }, 'Unidades'],
  [{ apps: ['calculator', 7] }, { id: 'calculator' }, 'bloqueada por el docente'],
  [{ cas: false }, { id: 'cas' }, null],
])('with %o the app %o is blocked as %s', (config, plugin, reason) => {
  expect(examBlockReason(normalizeExamConfig(config), plugin)).toBe(reason)
})

// Parts of a second are dropped, and hours run past 24: 3 909 s is 3 600 + 5 × 60 + 9, hence
// 1:05:09.
test.each([
  [0, '0:00:00'],
  [3_599_999, '0:59:59'],
  [3_909_000, '1:05:09'],
  [97_200_000, '27:00:00'],
])('%d ms of exam read %s', (ms, text) => {
  expect(formatElapsed(ms)).toBe(text)
})
