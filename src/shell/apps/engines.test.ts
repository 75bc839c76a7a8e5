import { expect, test } from 'vitest'
import { type EngineId, EngineManager } from './engines.ts'

class Engine {
  init = async () => {}
}

/** A manager of one engine, `cas`, with everything that it told the bus. */
function managerOf(load: () => Promise<{ default: new () => { init(): Promise<void> } }>) {
  const told: string[] = []
  const events = {
    emit: (_: string, { status, message }: { status?: string; message?: string }) =>
      void told.push([status, message].filter(Boolean).join(': ')),
  }
  return { told, engines: new EngineManager(events as never, { cas: load }) }
}

test('everybody gets the same engine, started once', async () => {
  let started = 0
  const { told, engines } = managerOf(async () => ({
    default: class extends Engine {
      override init = async () => void started++
    },
  }))
  const [first, second] = await Promise.all([engines.get('cas'), engines.get('cas')])
  expect(first).toBe(second)
  expect(await engines.get('cas')).toBe(first)
  expect(started).toBe(1)
  expect(told).toEqual(['loading', 'ready'])
})

test('a failed start reaches every caller, and the next call tries again', async () => {
  let works = false
  const { told, engines } = managerOf(async () => {
    if (!works) throw new Error('sin red')
    return { default: Engine }
  })
  const calls = await Promise.allSettled([engines.get('cas'), engines.get('cas')])
  expect(calls.map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(engines.status.cas).toBe('error')
  works = true
  await engines.get('cas')
  expect(told).toEqual(['loading', 'error: sin red', 'loading', 'ready'])
})

test('unknown and locked engines are refused without a word on the bus', async () => {
  const { told, engines } = managerOf(async () => ({ default: Engine }))
  await expect(engines.get('python' as EngineId)).rejects.toThrow('Motor desconocido: python')
  await expect(engines.get('constructor' as EngineId)).rejects.toThrow('Motor desconocido: constructor')
  engines.setBlocked((id) => id === 'cas')
  await expect(engines.get('cas')).rejects.toThrow('El CAS está bloqueado en modo examen.')
  expect(told).toEqual([])
})
