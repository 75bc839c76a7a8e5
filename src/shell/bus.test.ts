import { describe, expect, test, vi } from 'vitest'
import { EventBus } from './bus.ts'

const work = (expr: string) => ({ expr })

describe('work for an app that is not there yet', () => {
  test('waits and reaches the first listener that asks for it, once and in order', async () => {
    const bus = new EventBus()
    const plain: string[] = []
    const late: string[] = []
    const later: string[] = []
    bus.emit('cas:input', work('a'))
    bus.emit('cas:input', work('b'))
    const leave = bus.on('cas:input', ({ expr }) => plain.push(expr))
    bus.emit('cas:input', work('c'))
    leave()
    bus.emit('cas:input', work('d'))
    bus.on('cas:input', ({ expr }) => late.push(expr), { replay: true })
    bus.on('cas:input', ({ expr }) => later.push(expr), { replay: true })
    expect(late).toEqual([])
    await Promise.resolve()
    expect([plain, late, later]).toEqual([['c'], ['a', 'b', 'd'], []])
  })

  test('other events are dropped when nobody listens', async () => {
    const bus = new EventBus()
    const heard = vi.fn()
    bus.emit('theme:change', { theme: 'nord' })
    bus.on('theme:change', heard, { replay: true })
    await Promise.resolve()
    expect(heard).not.toHaveBeenCalled()
  })
})

test('a listener that throws, leaves or joins again during an emission disturbs nobody', () => {
  const bus = new EventBus()
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const calls: string[] = []
  const restless = () => {
    calls.push('restless')
    leave()
    leave = bus.on('theme:change', restless)
  }
  let leave = bus.on('theme:change', restless)
  bus.on('theme:change', () => {
    calls.push('thrower')
    leaveNeighbour()
    throw new Error('no')
  })
  const leaveNeighbour = bus.on('theme:change', () => calls.push('neighbour'))
  const leaveAtOnce = bus.on('theme:change', () => {
    leaveAtOnce()
    calls.push('once')
    bus.emit('app:open', { id: 'cas' })
  })
  bus.emit('theme:change', { theme: 'nord' })
  bus.emit('theme:change', { theme: 'nord' })
  expect(calls).toEqual(['restless', 'thrower', 'once', 'thrower', 'restless'])
  expect(log).toHaveBeenCalledTimes(2)
  log.mockRestore()
})
