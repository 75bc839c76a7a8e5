/** What tells that a message has been altered: a hash, and a code that mends one bit. */
import { digitsOf } from './bases.ts'

export function fnv1a32(text: string): { hash: number; hex: string; steps: string[] } {
  const bytes = new TextEncoder().encode(text)
  const steps = ['h₀ = 0x811C9DC5 (base FNV)']
  let hash = 0x811c9dc5
  for (const [at, byte] of bytes.entries()) {
    hash = Math.imul(hash ^ byte, 16777619) >>> 0
    if (at < 8) steps.push(`byte ${byte} → h = (h ⊕ ${byte}) · 16777619 mod 2³² = 0x${digitsOf(hash, 16, 8)}`)
  }
  if (bytes.length > 8) steps.push(`… (${bytes.length} bytes en total)`)
  return { hash, hex: digitsOf(hash, 16, 8), steps }
}

/** Positions count from 1; the parity bits stand at the powers of two. */
export function hammingEncode(data: string) {
  if (!/^[01]{1,57}$/.test(data)) throw new Error('Los datos deben ser de 1 a 57 bits (0 y 1).')
  const bits: number[] = []
  for (const bit of data) {
    while (isParityPosition(bits.length + 1)) bits.push(0)
    bits.push(Number(bit))
  }
  const parity = parityChecks(bits).map((check) => ({ ...check, covers: check.covers.slice(1) }))
  for (const { pos, value } of parity) bits[pos - 1] = value
  return { code: bits.join(''), parity }
}

/** The syndrome is the position of the wrong bit, 0 for none. It is not `valid` when it lies beyond the word. */
export function hammingDecode(word: string) {
  if (!/^[01]{3,63}$/.test(word)) throw new Error('La palabra debe tener de 3 a 63 bits (0 y 1).')
  const bits = [...word].map(Number)
  const checks = parityChecks(bits)
  const syndrome = checks.reduce((sum, { pos, value }) => sum + pos * value, 0)
  const corrected = bits.map((bit, at) => (at + 1 === syndrome ? 1 - bit : bit))
  const data = corrected.filter((_, at) => !isParityPosition(at + 1))
  return {
    syndrome,
    valid: syndrome <= bits.length,
    corrected: corrected.join(''),
    data: data.join(''),
    checks,
  }
}

export const isParityPosition = (position: number): boolean => (position & (position - 1)) === 0

function parityChecks(bits: readonly number[]) {
  const positions = bits.map((_, at) => at + 1)
  return positions.filter(isParityPosition).map((pos) => {
    const covers = positions.filter((position) => position & pos)
    return { pos, covers, value: covers.reduce((parity, position) => parity ^ bits[position - 1]!, 0) }
  })
}
