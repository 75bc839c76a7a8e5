import { CombinatoricsError } from '../../engines/exact/counts.ts'
import { wholeNumeral } from '../../engines/tree/number-marks.ts'
import { plainNumeral } from '../../engines/tree/plain-numeral.ts'
import { plainSigns } from '../../engines/tree/signs.ts'

/** A whole number as a form delivers it. */
export type WholeInput = number | bigint | string | null | undefined

export type ListInput = string | readonly WholeInput[] | null | undefined

/** The largest inputs: with them every count is done in a blink. */
export const COUNT_LIMITS = {
  /** Of every input that has no bound of its own. */
  n: 10_000n,
  /** Wherever n! is formed. */
  factorial: 10_000n,
  /** Of the numbers that come from a table: Stirling, Bell, boxes. */
  table: 500n,
  partitions: 10_000n,
} as const

interface Bounds {
  min?: bigint
  max?: bigint
}

/** Reads a whole number within its bounds; `name` is how the refusals call it. */
export function readCountInteger(
  input: WholeInput,
  name: string,
  { min = 0n, max = COUNT_LIMITS.n }: Bounds = {},
): bigint {
  const value = wholeNumber(input, name)
  if (value < min) {
    const wanted = min === 0n ? 'un entero no negativo' : `al menos ${min}`
    throw new CombinatoricsError(`${name} debe ser ${wanted} (recibido: ${value}).`)
  }
  if (value > max) {
    throw new CombinatoricsError(`${name} = ${value} es demasiado grande: el máximo aquí es ${max}.`)
  }
  return value
}

/** How often each element occurs: a list, or text such as "4, 4, 2, 1". */
export function readRepetitions(input: ListInput): bigint[] {
  const pieces = listed(input, /[\s,;]+/)
  if (!pieces.length) {
    throw new CombinatoricsError('Escribe las repeticiones de cada elemento, p. ej. 4, 4, 2, 1.')
  }
  const max = COUNT_LIMITS.factorial
  const counts = pieces.map((piece, i) =>
    readCountInteger(piece, `la repetición n.º ${i + 1}`, { min: 1n, max }),
  )
  const total = counts.reduce((sum, count) => sum + count, 0n)
  if (total > max) throw new CombinatoricsError(`El total n = ${total} supera el máximo (${max}).`)
  return counts
}

/** The options of each stage, and how the user wrote them: "26^3, 10^3" is six stages in two pieces. */
export function readStages(input: ListInput): { stages: bigint[]; written: string[] } {
  const pieces = listed(input, /[\s,;*]+/)
  if (!pieces.length) {
    throw new CombinatoricsError('Escribe las opciones de cada etapa, p. ej. 26^3, 10^3 (placas).')
  }
  const stages: bigint[] = []
  const written: string[] = []
  for (const piece of pieces) {
    const [, options, times = '1'] = String(piece).match(/^(\d+)(?:\^(\d+))?$/) ?? []
    if (!options) {
      throw new CombinatoricsError(`Etapa no válida: «${piece}». Usa números o bloques como 26^3.`)
    }
    const base = readCountInteger(options, 'las opciones de una etapa', { max: 10n ** 12n })
    const exponent = readCountInteger(times, 'el exponente', { min: 1n, max: 1000n })
    if (BigInt(stages.length) + exponent > COUNT_LIMITS.n) {
      throw new CombinatoricsError(`Demasiadas etapas (máximo ${COUNT_LIMITS.n}).`)
    }
    for (let i = 0n; i < exponent; i++) stages.push(base)
    written.push(exponent === 1n ? `${base}` : `${base}^{${exponent}}`)
  }
  return { stages, written }
}

function wholeNumber(input: WholeInput, name: string): bigint {
  if (typeof input === 'bigint') return input
  const refuse = (received: string) =>
    new CombinatoricsError(`${name} debe ser un número entero (recibido: ${received}).`)
  if (typeof input === 'number') {
    if (!Number.isInteger(input)) throw refuse(String(input))
    return BigInt(input)
  }
  const typed = String(input ?? '')
    .replaceAll('_', '')
    .trim()
  const text = plainNumeral(wholeNumeral(typed)) ?? typed
  if (!text) throw new CombinatoricsError(`Falta el valor de ${name}.`)
  if (!/^[+-]?\d+$/.test(text)) throw refuse(`«${input}»`)
  if (text.length > 400) throw new CombinatoricsError(`${name} es demasiado grande.`)
  return BigInt(text.replace('+', ''))
}

/** "26³, 10 000 y 3x2" has four items: blanks group digits where other signs part the items. */
function listed(input: ListInput, separator: RegExp): readonly WholeInput[] {
  if (input && typeof input !== 'string') return input
  const text = plainSigns(input ?? '')
    .replace(/\s+[ye]\s+/g, ', ')
    .replace(/(?<=\d)\s*x\s*(?=\d)/gi, ' * ')
  const isParted = /[,;*]/.test(text)
  return text
    .replace(/(?<=\d) (?=(\d)\d\d(?!\d))/g, (blank, digit) => (isParted || digit === '0' ? '' : blank))
    .split(separator)
    .filter(Boolean)
}
