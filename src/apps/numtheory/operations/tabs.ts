/*
 * Gathers the operations of all tabs and answers a request: the operation is found by its id, run
 * on the field values, and its blocks or an error text are returned, so failures travel as data.
 */
import { BASE_OPERATIONS } from './bases.ts'
import { type Block, present } from './blocks.ts'
import { CLASSIC_OPERATIONS } from './classics.ts'
import { CRYPTO_OPERATIONS } from './crypto.ts'
import { GCD_OPERATIONS } from './gcd.ts'
import { MODULAR_OPERATIONS } from './modular.ts'
import type { Values } from './operation.ts'
import { PRIME_OPERATIONS } from './primes.ts'

export const TABS = [
  { id: 'primos', ops: PRIME_OPERATIONS },
  { id: 'mcd', ops: GCD_OPERATIONS },
  { id: 'mod', ops: MODULAR_OPERATIONS },
  { id: 'clas', ops: CLASSIC_OPERATIONS },
  { id: 'bases', ops: BASE_OPERATIONS },
  { id: 'cripto', ops: CRYPTO_OPERATIONS },
]

/**
 * Lookup takes the first match, so an id must be unique across all tabs.
 */
export const OPERATIONS = TABS.flatMap(({ ops }) => ops)

export interface Request {
  op: string
  values: Values
}

export type Answer = { blocks: Block[] } | { error: string }

/** It may take minutes: the page asks a worker. */
export function answerTo({ op, values }: Request): Answer {
  try {
    return { blocks: present(OPERATIONS.find(({ id }) => id === op)!.run(values)) }
  } catch (error) {
    // JavaScript throws a `RangeError` when a BigInt grows past its maximum size; its engine
    // wording is replaced here.
    return {
      error: error instanceof RangeError ? 'El cálculo es demasiado grande.' : (error as Error).message,
    }
  }
}
