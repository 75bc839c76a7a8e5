import { translateMathError } from '../../../engines/numeric/errors.ts'

/** A failure whose message is already the sentence that the user reads. */
export class AlgorithmError extends Error {
  /** The block, branch or case at fault: null for none, undefined until the interpreter has said. */
  bloque?: string | null
}

export function fail(message: string): never {
  throw new AlgorithmError(message)
}

/** The Spanish sentence for whatever a run throws. */
export function translateRunError(error: unknown): string {
  if (error instanceof AlgorithmError) return error.message
  return /No ordering relation/.test(String(error)) ? COMPLEX_UNORDERED : translateMathError(error)
}

export const GIVES_NOTHING =
  'no devuelve ningún valor: termínalo con «devolver …» para usarlo en una fórmula.'

export const COMPLEX_UNORDERED = 'Los números complejos no se ordenan con <, >, ≤ o ≥.'

/** A count as messages write it: "1.000.000". */
export const grouped = (count: number) => count.toLocaleString('es-ES')

export const cutAfter = (text: string, most: number) =>
  text.length > most ? `${text.slice(0, most)}…` : text
