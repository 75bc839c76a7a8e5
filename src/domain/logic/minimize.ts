/** The shortest sums of products and products of sums, by Quine and McCluskey. Variables are numbered as in `truth.ts`. */
import { type Cover, cheapestCover } from './cover.ts'
import { connectAll, type Formula, looksLikeProduct, negation } from './formula.ts'
import { bitOf } from './truth.ts'

/** The rows that agree with `value` outside `mask`, which has a bit for each eliminated variable. */
export interface Implicant {
  value: number
  mask: number
}

export type NormalForm = 'sop' | 'pos'

export interface QmResult {
  /** The terms of each round; `used` says that one was combined into the next. */
  columns: (Implicant & { used: boolean })[][]
  primes: Implicant[]
  essential: Implicant[]
  /** The minterms that the essential primes leave uncovered, and the primes that were added for them. */
  rest?: Omit<Cover, 'rows'> & { minterms: number[]; added: Implicant[] }
  chosen: Implicant[]
}

export function minimizeBoolean(vars: readonly string[], minterms: number[], dontCares: number[] = []) {
  const ones = new Set(minterms)
  const free = new Set(dontCares.filter((row) => !ones.has(row)))
  const zeros = allRows(vars.length).filter((row) => !ones.has(row) && !free.has(row))
  const side = (form: NormalForm, rows: number[]) => {
    const qm = quineMcCluskey(vars.length, rows, [...free])
    const implicants = qm.chosen
    return {
      qm,
      implicants,
      formula: normalForm(implicants, vars, form),
      isMinimal: qm.rest?.isMinimal ?? true,
    }
  }
  return { sop: side('sop', minterms), pos: side('pos', zeros) }
}

/** Rows out of range are ignored; one in both lists is a minterm. */
export function quineMcCluskey(n: number, ones: number[], dontCares: number[]): QmResult {
  const [required, allowed] = [new Set(ones), new Set([...ones, ...dontCares])]
  const minterms = allRows(n).filter((row) => required.has(row))
  const rows = allRows(n).filter((row) => allowed.has(row))
  if (!minterms.length || rows.length === 2 ** n) {
    const primes = minterms.length ? [{ value: 0, mask: 2 ** n - 1 }] : []
    return { columns: [], primes, essential: primes, chosen: primes }
  }
  const columns: QmResult['columns'] = []
  for (
    let column = rows.map((value) => ({ value, mask: 0, used: false }));
    column.length;
    column = combine(column, n)
  ) {
    columns.push(column)
  }
  const primes: Implicant[] = columns.flatMap((column) => column.filter(({ used }) => !used))
  const covering = minterms.map((row) => primes.filter((prime) => covers(prime, row)))
  const essential = [...new Set(covering.filter((list) => list.length === 1).flat())]
  const isOpen = (_: unknown, at: number) => !essential.some((prime) => covers(prime, minterms[at]!))
  const open = covering.filter(isOpen)
  const byPattern = (one: Implicant, other: Implicant) =>
    literalCount(one, n) - literalCount(other, n) || one.mask - other.mask || one.value - other.value
  if (!open.length) return { columns, primes, essential, chosen: essential.toSorted(byPattern) }

  const candidates = [...new Set(open.flat())]
  const indexOf = new Map(candidates.map((prime, at) => [prime, at]))
  const { rows: picked, ...how } = cheapestCover({
    columns: open.map((list) => list.map((prime) => indexOf.get(prime)!)),
    // A product fewer is worth more than any number of literals.
    costs: candidates.map((prime) => 100_000 + literalCount(prime, n)),
  })
  const added = picked.map((at) => candidates[at]!)
  const rest = { ...how, minterms: minterms.filter(isOpen), added }
  return { columns, primes, essential, rest, chosen: [...essential, ...added].sort(byPattern) }
}

export const covers = ({ value, mask }: Implicant, row: number) => (row & ~mask) === value

/** 1-0-: a sign for each variable. */
export const implicantPattern = ({ value, mask }: Implicant, n: number) =>
  Array.from({ length: n }, (_, k) => (bitOf(mask, k, n) ? '-' : bitOf(value, k, n))).join('')

/** The product that is true on an implicant, or for `pos` the sum that is false on it. */
export function implicantTerm(
  implicant: Implicant,
  vars: readonly string[],
  form: NormalForm = 'sop',
): Formula {
  const literals = literalsOf(implicant, vars, form).map(
    ({ name, isNegated }): Formula => (isNegated ? negation({ type: 'var', name }) : { type: 'var', name }),
  )
  return connectAll(form === 'sop' ? 'and' : 'or', literals)
}

export const normalForm = (implicants: Implicant[], vars: readonly string[], form: NormalForm) =>
  connectAll(
    form === 'sop' ? 'or' : 'and',
    implicants.map((implicant) => implicantTerm(implicant, vars, form)),
  )

/** As Boolean algebra writes it: AB' + C, or (A + B')(A' + C). Of a single variable AB the negation is (AB)'. */
export function booleanText(implicants: Implicant[], vars: readonly string[], form: NormalForm): string {
  const times = vars.some((name) => name.length > 1) ? '·' : ''
  const terms = implicants.map((implicant) =>
    literalsOf(implicant, vars, form).map(({ name, isNegated }) =>
      isNegated ? `${looksLikeProduct(name) ? `(${name})` : name}'` : name,
    ),
  )
  return form === 'sop'
    ? terms.map((literals) => literals.join(times) || '1').join(' + ') || '0'
    : terms.map((literals) => (literals.length ? `(${literals.join(' + ')})` : '0')).join('') || '1'
}

/** "0, 1, 2, 5-7" or "F = Σm(0, 1)" as rows of a function of n variables, each once and in order. Throws for what is none. */
export function parseMintermList(text: string, n: number): number[] {
  const rows = new Set<number>()
  for (const item of text
    .replace(/^(?:[^=]*=)?\s*[Σ∑]?\s*[md]?\s*\((.*)\)\s*$/, '$1')
    .replace(/\s*(?:[-–−]|\.\.)\s*/g, '-')
    .split(/[\s,;]+/)
    .filter(Boolean)) {
    const [, first, last = first] = /^(\d+)(?:-(\d+))?$/.exec(item) ?? []
    if (!first)
      throw new Error(`«${item}» no es un mintérmino: escribe números o intervalos, como 0, 1, 5-7.`)
    const ends = [Number(first), Number(last)]
    const beyond = [first, last].find((end) => Number(end) >= 2 ** n)
    if (beyond)
      throw new Error(`El mintérmino ${beyond} no existe con ${n} variables (máximo ${2 ** n - 1}).`)
    for (let row = Math.min(...ends); row <= Math.max(...ends); row++) rows.add(row)
  }
  return [...rows].sort((one, other) => one - other)
}

export const countOnes = (bits: number): number => bits && 1 + countOnes(bits & (bits - 1))

const literalCount = ({ mask }: Implicant, n: number) => n - countOnes(mask)

function allRows(n: number): number[] {
  if (!(n >= 1 && n <= 12)) throw new Error('Quine-McCluskey admite de 1 a 12 variables.')
  return Array.from({ length: 2 ** n }, (_, row) => row)
}

function literalsOf({ value, mask }: Implicant, vars: readonly string[], form: NormalForm) {
  return vars.flatMap((name, k) =>
    bitOf(mask, k, vars.length)
      ? []
      : { name, isNegated: bitOf(value, k, vars.length) === (form === 'sop' ? 0 : 1) },
  )
}

/** The next column, marking the terms that go into it. Each term's partners are looked up: all pairs would be too many. */
function combine(column: QmResult['columns'][number], n: number): typeof column {
  const byKey = new Map(column.map((term) => [(term.mask << n) | term.value, term]))
  const next: typeof byKey = new Map()
  for (const [key, term] of byKey) {
    for (let bit = 1; bit < 1 << n; bit *= 2) {
      const partner = (term.mask | term.value) & bit ? undefined : byKey.get(key | bit)
      if (!partner) continue
      term.used = partner.used = true
      if (!next.has(key | (bit << n)))
        next.set(key | (bit << n), { value: term.value, mask: term.mask | bit, used: false })
    }
  }
  return [...next.values()]
}
