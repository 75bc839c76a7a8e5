/*
 * Checks how typed text becomes numbers, integers and callable formulas, and with what message a
 * reading is rejected. A real numeric engine stands behind the spy `get`, which the tests share,
 * so its calls show whether a reader needed the engine. How a point or comma is meant is settled
 * with the help of the other texts in `written`, which `nxReadTogether` collects from the fields.
 */
import { expect, test, vi } from 'vitest'
import NumericEngine from '../../../engines/numeric/engine.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { nxCompile, nxReadInt, nxReadNumber, nxReadTogether } from './numeric-readers.ts'

const get = vi.fn(async () => new NumericEngine())
const ctx = { engines: { get } } as unknown as AppContext

test('numbers are read with the engine only where they need it', async () => {
  expect(await nxReadNumber(ctx, ' 2e3 ', 'x₀')).toBe(2000)
  expect(await nxReadNumber(ctx, '-.5', 'x₀')).toBe(-0.5)
  // Both texts above match the plain numeral pattern and go through Number. This has to stand
  // before sqrt(2), as the spy keeps its calls.
  expect(get).not.toHaveBeenCalled()
  expect(await nxReadNumber(ctx, 'sqrt(2)', 'x₀')).toBeCloseTo(Math.SQRT2, 15)
  expect(await nxReadNumber(ctx, '1,5', 'x₀')).toBe(1.5)
  expect(await nxReadInt(ctx, '1.000', 'n', 1, 10_000)).toBe(1000)
  expect((await nxCompile(ctx, 'x - 2y', ['x', 'y']))(5, 1)).toBe(3)
  expect((await nxCompile(ctx, 'log(x) + ln(e)', ['x']))(100)).toBeCloseTo(3, 14)
})

test('what else was written tells how a number is meant, but never splits or joins the items of a call', async () => {
  // 2,5 shows a decimal comma, so the point in 1.250 groups thousands: 1250, and 2500 for x = 2.
  const told = { ...ctx, written: ['2,5'] }
  expect(await nxReadNumber(told, '1.250', 'x₀')).toBe(1250)
  expect((await nxCompile(told, '1.250x', ['x']))(2)).toBe(2500)
  // A formula goes by its own numbers first.
  expect((await nxCompile(told, '1.250x + 0.5', ['x']))(2)).toBe(3)
  expect(await nxReadNumber(told, 'max(10,250)', 'x₀')).toBe(250)
})

test('the tight commas of a matrix are no decimal ones', () => {
  const fields = [{ key: 'A', label: 'A', type: 'textarea' } as const, { key: 'b', label: 'b' } as const]
  const { written } = nxReadTogether(fields, { A: '1,2\n3,4', b: '1.125,2.25' }, [], ['A', 'b'])
  expect(written).toEqual(['1', '2', '3', '4', '1.125', '2.25'])
})

// The rows hold functions, so that a promise rejects inside the test that awaits it.
test.each([
  [() => nxCompile(ctx, ' ', ['x']), 'Falta una expresión.'],
  [() => nxCompile(ctx, 'k x', ['x']), 'Sobra la letra «k»: usa solo x.'],
  [() => nxReadNumber(ctx, '  ', 'la tolerancia'), 'Falta la tolerancia.'],
  [() => nxReadNumber(ctx, '1/0', 'x₀'), 'x₀ no es un número válido.'],
  [() => nxReadInt(ctx, '2.5', 'n', 1, 10), 'n debe ser un entero entre 1 y 10.'],
  [() => nxReadInt(ctx, '11', 'n', 1, 10), 'n debe ser un entero entre 1 y 10.'],
])('what cannot be read is told: %s', async (read, message) => {
  await expect(read()).rejects.toThrow(message)
})
