/*
 * Answers a counting operation written over a set by listing the groupings themselves. The
 * arguments arrive already read; one of two readers checks them and turns them into a common
 * shape: the distinct elements, the plain numbers for the exact count, and a generator that has
 * not started yet. The count comes from those numbers and not from the list, so the total holds
 * even when the list is cut short. Elements travel as their LaTeX, and their plain text is looked
 * up only when the answer is written.
 */
import {
  enumerateCircular,
  enumerateCombinations,
  enumerateCombinationsRep,
  enumerateMultiset,
  enumeratePermutations,
  enumerateTuples,
} from '../../../../domain/counting/generators.ts'
import { takeFirst } from '../../../../domain/counting/listing.ts'
import { bigIntLatex, groupDigits } from '../../../../domain/counting/numbers.ts'
import { CombinatoricsError } from '../../../../engines/exact/counts.ts'
import { runAtOnce } from '../../../../engines/slices.ts'
import { type Answer, step } from '../submissions.ts'
import { countExact } from './count.ts'
import { COUNT_DEFINITIONS, type CountKind, notation } from './definitions.ts'
import { type CountArgument, type CountLine, latexOf } from './read-line.ts'

const MOST_SHOWN = 200
/**
 * Bounds the size of one grouping, not of the set: 50 elements taken 2 at a time pass. For `PR`
 * the two are the same.
 */
const MOST_ELEMENTS = 30
/** Characters in a row of groupings, so that a phone shows it whole. */
const ROW_WIDTH = 26

/** Lists the groupings of a set themselves, as in C_{\{a,b,c\},2}. */
export function listGroupings(
  line: CountLine,
  args: readonly CountArgument[],
  sup: readonly CountArgument[],
): Answer {
  const { kind } = line
  const warnings = line.warn ? [line.warn] : []
  // `selectionsOf` adds to `warnings` itself, so its remark on repeated elements lands between the
  // line's own warning and the one on a shortened list.
  const { elements, numbers, reps, cases } =
    kind === 'PR' ? orderingsOf(args, sup) : selectionsOf(kind, args, sup, warnings)
  const { value, steps } = countExact(kind, numbers, reps)
  // The generator must stay lazy up to here: 30 elements taken 15 at a time have 155117520
  // groupings, of which only the first 200 are wanted.
  const { items, truncated } = runAtOnce(takeFirst(cases(), MOST_SHOWN))
  if (truncated) {
    warnings.push(`Se muestran las primeras ${items.length} de ${groupDigits(value)} agrupaciones.`)
  }
  const groups = items.map((group) => ({
    text: `{${group.map((item) => elements.get(item)).join(',')}}`,
    latex: `\\{${group.join(',')}\\}`,
  }))
  // The left side of the equation keeps what was typed and the right side has numbers in its
  // place: the size of C_{{a,b,c},2} equals C_{3,2}, which is 3.
  const typed = notation(kind, line.args.map(latexOf), line.sup.map(latexOf))
  const shown = truncated ? `Se listan las primeras ${items.length}.` : 'Se listan todas.'
  return {
    text: `{${groups.map(({ text }) => text).join(',')}${truncated ? ',…' : ''}}`,
    latex: groupingsLatex(groups, truncated ? value : null),
    store: String(value),
    warnings,
    steps: [
      steps[0]!,
      step(
        'Cuántas agrupaciones hay',
        `\\left|${typed}\\right| = ${notation(kind, numbers, reps)} = ${bigIntLatex(value, 60)}`,
        `${shown} ${COUNT_DEFINITIONS[kind].order}`,
      ),
      ...steps.slice(1),
    ],
  }
}

interface Groupings {
  /** Each element's LaTeX with its plain text. */
  elements: Map<string, string>
  /**
   * What `countExact` counts with, the set replaced by its size: {a,b,c},2 gives 3 and 2.
   */
  numbers: bigint[]
  /**
   * How often each distinct element occurs; empty for every kind but `PR`.
   */
  reps: bigint[]
  cases(): Generator<string[]>
}

const LISTS: Record<Exclude<CountKind, 'PR'>, (items: string[], size: number) => Generator<string[]>> = {
  C: enumerateCombinations,
  binom: enumerateCombinations,
  V: arrangements,
  P: enumeratePermutations,
  CR: enumerateCombinationsRep,
  VR: enumerateTuples,
  PC: enumerateCircular,
}

function selectionsOf(
  kind: Exclude<CountKind, 'PR'>,
  [set, size, ...others]: readonly CountArgument[],
  sup: readonly CountArgument[],
  warnings: string[],
): Groupings {
  // A missing size passes, and so does one that is no number, which gets a more precise refusal
  // below.
  if (set?.type !== 'set' || size?.type === 'set' || others.length || sup.length) {
    throw new CombinatoricsError(
      `Para listar, el conjunto va en el primer lugar y, si hace falta, el tamaño de cada grupo (un número) en el segundo, como en ${kind === 'binom' ? 'C' : kind}_{{a,b,c},2}.`,
    )
  }
  // The map drops repeats by comparing LaTeX, not values, and keeps the order of first appearance:
  // {b,a,b} becomes b, a.
  const elements = new Map(set.items)
  const items = [...elements.keys()]
  if (items.length < set.items.length) {
    const instead = kind === 'P' ? '; para ordenar con repetidos usa P_n^{{a,a,b}}.' : '.'
    warnings.push(`El conjunto tenía elementos repetidos y se tomaron una sola vez${instead}`)
  }
  if (size && size.type !== 'num') {
    throw new CombinatoricsError('Para listar, el tamaño de cada grupo tiene que ser un número.')
  }
  // Without a size the whole set is used, but `numbers` then holds only the set's size, as the
  // notation was typed.
  const length = size?.value ?? BigInt(items.length)
  // This also keeps the later conversion from bigint to number exact for large sizes.
  if (length > MOST_ELEMENTS) {
    throw new CombinatoricsError(
      `Para listar, cada agrupación puede tener como mucho ${MOST_ELEMENTS} elementos.`,
    )
  }
  const numbers = [BigInt(items.length), ...(size ? [length] : [])]
  return { elements, numbers, reps: [], cases: () => LISTS[kind](items, Number(length)) }
}

function orderingsOf([subscript]: readonly CountArgument[], sup: readonly CountArgument[]): Groupings {
  const [set] = sup
  if (sup.length !== 1 || set?.type !== 'set' || subscript?.type === 'set') {
    throw new CombinatoricsError(
      'Para listar, el conjunto va en el superíndice y el número de elementos en el subíndice, como en P_{3}^{{a,a,b}}.',
    )
  }
  // Counts repeats too, so {a,a,b} has 3 elements although only 2 are distinct.
  const total = set.items.length
  if (subscript?.type !== 'num') {
    throw new CombinatoricsError(`El subíndice tiene que ser el número de elementos: ${total}.`)
  }
  // Once this holds, the repetitions add up to the subscript, as the formula for permutations with
  // repetition requires.
  if (subscript.value !== BigInt(total)) {
    throw new CombinatoricsError(
      `El conjunto tiene ${total} elementos y el subíndice dice ${subscript.value}: tienen que coincidir.`,
    )
  }
  if (total > MOST_ELEMENTS) {
    throw new CombinatoricsError(`Para listar, como mucho ${MOST_ELEMENTS} elementos.`)
  }
  const elements = new Map(set.items)
  const items = [...elements.keys()]
  // Runs parallel to `items`: {a,a,b} gives a, b with 2, 1, hence 3!/(2!·1!) = 3 orderings.
  const times = items.map((item) => set.items.filter(([latex]) => latex === item).length)
  return {
    elements,
    numbers: [BigInt(total)],
    reps: times.map(BigInt),
    cases: () => enumerateMultiset(items, times),
  }
}

/**
 * Chooses first and orders afterwards, so the orders of one combination come out together: 3
 * elements taken 2 at a time give 3 combinations with 2 orders each, 6 in all.
 */
function* arrangements(items: string[], size: number) {
  for (const group of enumerateCombinations(items, size)) yield* enumeratePermutations(group)
}

/** The groupings in rows; `count` is how many there are when not all are shown. */
function groupingsLatex(groups: { text: string; latex: string }[], count: bigint | null): string {
  const rows: string[][] = []
  let width = 0
  for (const { text, latex } of groups) {
    // Widths are measured on the plain text, since LaTeX commands are longer than what they draw.
    // {a,b} takes 6 with its comma, so four fit in 24 and a fifth would reach 30 and opens a new
    // row. A group wider than the limit still gets a row of its own.
    if (!rows.length || width + text.length + 1 > ROW_WIDTH) {
      rows.push([])
      width = 0
    }
    rows.at(-1)!.push(latex)
    width += text.length + 1
  }
  const lines = rows.map((row) => row.join(',\\ '))
  const last = count === null ? '' : ',\\ \\ldots'
  // A single row needs no array, and an empty list leaves just the braces.
  const body =
    lines.length > 1
      ? `\\begin{array}{l}${lines.join(',\\\\ ')}${last}\\end{array}`
      : `${lines[0] ?? ''}${last}`
  const total = count === null ? '' : `\\;\\text{(}${bigIntLatex(count, 60)}\\text{ en total)}`
  return `\\left\\{${body}\\right\\}${total}`
}
