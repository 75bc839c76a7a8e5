import { writeNumber } from '../../engines/text/write-number.ts'
/** What a set may hold: numbers, texts, tuples and other sets. */
export type SetValue = number | string | readonly SetValue[] | FiniteSet

const MOST_PAIRS = 20_000
const MOST_ELEMENTS_FOR_SUBSETS = 14

/**
 * A finite set that never changes: every operation gives a new one. Elements are equal when they are built alike, or
 * when another `keyOf` says so.
 */
export class FiniteSet {
  private readonly map = new Map<string, SetValue>()
  private sorted: SetValue[] | undefined

  constructor(
    elements: Iterable<SetValue> = [],
    private readonly keyOf = setValueKey,
  ) {
    for (const element of elements) this.map.set(keyOf(element), element)
  }

  get size(): number {
    return this.map.size
  }

  has(value: SetValue): boolean {
    return this.map.has(this.keyOf(value))
  }

  /** The elements in order. */
  values(): SetValue[] {
    this.sorted ??= [...this.map.values()].sort(compareSetValues)
    return [...this.sorted]
  }

  union(other: FiniteSet): FiniteSet {
    const both = new FiniteSet([], this.keyOf)
    for (const { map } of [this, other]) map.forEach((value, key) => void both.map.set(key, value))
    return both
  }

  inter(other: FiniteSet): FiniteSet {
    return this.filter((key) => other.map.has(key))
  }

  minus(other: FiniteSet): FiniteSet {
    return this.filter((key) => !other.map.has(key))
  }

  /** What only one of the two has. */
  sym(other: FiniteSet): FiniteSet {
    return this.minus(other).union(other.minus(this))
  }

  subsetOf(other: FiniteSet): boolean {
    return [...this.map.keys()].every((key) => other.map.has(key))
  }

  equals(other: FiniteSet): boolean {
    return this.size === other.size && this.subsetOf(other)
  }

  /** All pairs of an element of this set with one of the other. */
  product(other: FiniteSet): FiniteSet {
    const pairs = this.size * other.size
    if (pairs > MOST_PAIRS) throw new Error(`El producto tendría ${pairs} pares (máximo ${MOST_PAIRS}).`)
    const second = other.values()
    return new FiniteSet(this.values().flatMap((a) => second.map((b) => [a, b])))
  }

  /** All subsets. */
  power(): FiniteSet {
    const elements = this.values()
    if (elements.length > MOST_ELEMENTS_FOR_SUBSETS) {
      throw new Error(
        `𝒫 de un conjunto de ${elements.length} elementos tiene 2^${elements.length} subconjuntos (máximo 2^${MOST_ELEMENTS_FOR_SUBSETS}).`,
      )
    }
    const subsets: FiniteSet[] = []
    for (let mask = 0; mask < 1 << elements.length; mask++) {
      subsets.push(new FiniteSet(elements.filter((_, i) => mask & (1 << i))))
    }
    return new FiniteSet(subsets)
  }

  toString(): string {
    return formatSetValue(this)
  }

  /** Equal sets have equal keys. */
  key(): string {
    return `{${[...this.map.keys()].sort().join(',')}}`
  }

  private filter(keep: (key: string) => boolean): FiniteSet {
    const kept = [...this.map].filter(([key]) => keep(key)).map(([, value]) => value)
    return new FiniteSet(kept, this.keyOf)
  }
}

/** A text that only equal values share. Signs that structure the key are escaped where they occur in a text. */
export function setValueKey(value: SetValue): string {
  if (typeof value === 'number') return String(value + 0 === 0 ? 0 : value)
  if (typeof value === 'string') return `'${value.replace(/[\\,(){}]/g, '\\$&')}`
  if (value instanceof FiniteSet) return value.key()
  // A × B × C holds (a, b, c) as ((a, b), c).
  const [first] = value
  return value.length > 1 && Array.isArray(first) && first.length > 1
    ? setValueKey([...first, ...value.slice(1)])
    : `(${value.map(setValueKey).join(',')})`
}

const spanish = new Intl.Collator('es', { numeric: true })

/** The one order of all values: numbers, texts, tuples, sets. Different values never compare as equal. */
export function compareSetValues(a: SetValue, b: SetValue): number {
  const difference = rank(a) - rank(b)
  if (difference) return difference
  if (typeof a === 'number') return a - (b as number)
  if (typeof a === 'string')
    return spanish.compare(a, b as string) || (a < (b as string) ? -1 : +(a > (b as string)))
  if (a instanceof FiniteSet)
    return a.size - (b as FiniteSet).size || compareItems(a.values(), (b as FiniteSet).values())
  return compareItems(a, b as readonly SetValue[])
}

export function formatSetValue(value: SetValue): string {
  if (typeof value === 'string') return value
  if (typeof value === 'number') return formatNumber(value)
  if (!(value instanceof FiniteSet)) return `(${value.map(formatSetValue).join(', ')})`
  return value.size ? `{${value.values().map(formatSetValue).join(', ')}}` : '∅'
}

function rank(value: SetValue) {
  if (typeof value === 'number') return 0
  if (typeof value === 'string') return 1
  return value instanceof FiniteSet ? 3 : 2
}

function compareItems(a: readonly SetValue[], b: readonly SetValue[]) {
  for (let i = 0; i < Math.min(a.length, b.length); i++) {
    const difference = compareSetValues(a[i]!, b[i]!)
    if (difference) return difference
  }
  return a.length - b.length
}

/** No digit that a double does not hold. */
const formatNumber = (value: number) =>
  writeNumber(value, { digits: Number.isSafeInteger(value) ? 16 : 12, full: [-6, 16] }).typed
