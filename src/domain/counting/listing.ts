/*
 * Turns the fields of a count into its first concrete cases. An entry of `LISTS` reads the fields
 * and answers with either an iterator tagged with its shape or a text saying why nothing is
 * listed. `listCases` picks the entry, passes a text on as `note`, and otherwise lets `takeFirst`
 * draw cases until a limit is reached. Both pause after each case and deliver their result as the
 * generator's return value, so the caller must run them to the end.
 */
import { readBoxKinds } from './boxes.ts'
import type { CountFields, CountTypeId } from './count-types.ts'
import {
  enumerateBrackets,
  enumerateCircular,
  enumerateCombinations,
  enumerateCombinationsRep,
  enumerateCycles,
  enumerateDerangements,
  enumerateMultiset,
  enumerateNecklaces,
  enumeratePartitions,
  enumeratePermutations,
  enumerateSetPartitions,
  enumerateTuples,
  enumerateVariations,
  sequences,
} from './generators.ts'
import { readCountInteger, readRepetitions, readStages, type WholeInput } from './inputs.ts'

/** The first cases of a count; `note` says why there are none to show. */
export type CaseListing = { truncated: boolean; note?: string } & (
  | { shape: 'tuple'; cases: (string | number)[][] }
  | { shape: 'blocks'; cases: string[][][] }
  | { shape: 'text'; cases: string[] }
)

/** The largest n for which cycles, and ways to leave no box empty, are listed. */
const LISTING_LIMITS = { S1: 9, boxSurj: 10 } as const

/** So many names fill any screen, however few cases they are. */
const MOST_NAMES = 1_000_000

interface Source {
  shape: CaseListing['shape']
  cases: Iterator<unknown>
}

type Listed = Source | string

const tuple = (cases: Iterator<unknown>): Source => ({ shape: 'tuple', cases })
const blocks = (cases: Iterator<unknown>): Source => ({ shape: 'blocks', cases })

const LISTS: Partial<Record<CountTypeId, (fields: CountFields, own?: string[]) => Listed>> = {
  V: ({ n, r }, own) => tuple(enumerateVariations(elementNames(size(n, 'n'), own), size(r, 'r'))),
  VR: ({ n, r }, own) => tuple(enumerateTuples(elementNames(size(n, 'n'), own), size(r, 'r'))),
  P: ({ n }, own) => tuple(enumeratePermutations(elementNames(size(n, 'n'), own))),
  PC: ({ n }, own) => tuple(enumerateCircular(elementNames(size(n, 'n'), own))),
  C: ({ n, r }, own) => tuple(enumerateCombinations(elementNames(size(n, 'n'), own), size(r, 'r'))),
  CR: ({ n, r }, own) => tuple(enumerateCombinationsRep(elementNames(size(n, 'n'), own), size(r, 'r'))),
  D: ({ n }, own) => tuple(enumerateDerangements(elementNames(size(n, 'n'), own))),
  SUB: ({ n }, own) => tuple(subsets(elementNames(size(n, 'n'), own))),
  // A stage has at most 10^12 options, which a number still holds exactly.
  PROD: ({ factors }) => tuple(choices(readStages(factors).stages.map(Number))),
  PR: ({ reps }, own) => tuple(orderings(enumerateMultiset, reps, own)),
  multi: ({ reps }, own) => tuple(orderings(enumerateMultiset, reps, own)),
  PCR: ({ reps }, own) => tuple(orderings(enumerateNecklaces, reps, own)),
  S1({ n, k }, own) {
    // Checked before any enumeration is built: n = 10 yields only this text, n = 9 the cycles.
    if (size(n, 'n') > LISTING_LIMITS.S1) return `Para listar los ciclos se usa n ≤ ${LISTING_LIMITS.S1}.`
    return blocks(enumerateCycles(elementNames(size(n, 'n'), own), size(k, 'k')))
  },
  S2: ({ n, k }, own) => blocks(enumerateSetPartitions(elementNames(size(n, 'n'), own), size(k, 'k'))),
  bell: ({ n }, own) => blocks(enumerateSetPartitions(elementNames(size(n, 'n'), own))),
  cat: ({ n }) => ({ shape: 'text', cases: enumerateBrackets(size(n, 'n')) }),
  part: ({ n }) => tuple(partitionsUpTo(size(n, 'n'), size(n, 'n'))),
  partk: ({ n, k }) => tuple(enumeratePartitions(size(n, 'n'), size(k, 'k'))),
  boxes: listBoxCases,
}

/**
 * The first cases of what `countByType` counts with the same fields, with the user's own elements if given.
 * For `runInSlices`: fifty thousand of them take a second.
 */
export function* listCases(
  id: string,
  fields: CountFields,
  own?: string[],
  cap = 2000,
): Generator<void, CaseListing> {
  // The id is any string, so an inherited name such as "toString" must not be found as an entry.
  const list = Object.hasOwn(LISTS, id) ? LISTS[id as CountTypeId] : undefined
  const listed = list ? list(fields, own?.length ? own : undefined) : 'Este tipo no tiene listado de casos.'
  if (typeof listed === 'string') return { shape: 'tuple', cases: [], truncated: false, note: listed }
  const { items, truncated } = yield* takeFirst(listed.cases, cap)
  return { shape: listed.shape, cases: items, truncated } as CaseListing
}

/** At most `cap` items, fewer when they are very long, and whether there would be more. */
export function* takeFirst<T>(
  source: Iterator<T>,
  cap: number,
): Generator<void, { items: T[]; truncated: boolean }> {
  const items: T[] = []
  let names = 0
  for (let next = source.next(); !next.done; next = source.next()) {
    // Tested after one more item has been drawn, which is how `truncated` is known: with cap 3, a
    // source of three ends the loop and gives false, while a source of four has its fourth item
    // dropped and gives true. The item that takes `names` over the limit is itself kept.
    if (items.length >= cap || names > MOST_NAMES) return { items, truncated: true }
    items.push(next.value)
    names += namesIn(next.value)
    yield
  }
  return { items, truncated: false }
}

/**
 * Measures how much a case takes to show: a text by its characters, a list by its entries plus
 * one, so that empty cases weigh something too. Blocks are recognised by the first entry alone:
 * [[1, 2], [3]] counts 1 + 3 = 4.
 */
function namesIn(item: unknown): number {
  if (!Array.isArray(item)) return typeof item === 'string' ? item.length : 1
  return 1 + (Array.isArray(item[0]) ? item.reduce((sum, block) => sum + block.length, 0) : item.length)
}

/** The user's names, or 1, 2, 3…, or A, B, C… */
function elementNames(count: number, own?: string[], letters = false): string[] {
  if (own) return own.slice(0, count)
  return Array.from({ length: count }, (_, i) => {
    if (!letters) return String(i + 1)
    // The 27th element, i = 26, becomes E27.
    return i < 26 ? String.fromCharCode(65 + i) : `E${i + 1}`
  })
}

function size(input: WholeInput, name: string): number {
  return Number(readCountInteger(input, name, { max: 100_000n }))
}

function orderings(
  enumerate: (elements: string[], counts: number[]) => Generator<string[]>,
  reps: CountFields['reps'],
  own?: string[],
) {
  const counts = readRepetitions(reps).map(Number)
  return enumerate(elementNames(counts.length, own, true), counts)
}

function* subsets(elements: string[]) {
  // The empty set gets a visible sign of its own, and the loop therefore starts at size 1. With n
  // = 0 this is the only case.
  yield ['∅']
  for (let r = 1; r <= elements.length; r++) yield* enumerateCombinations(elements, r)
}

/** One option of each stage: ten are digits, twenty-six letters, others are numbered. */
function* choices(stages: number[]) {
  const name = (options: number, choice: number) => {
    if (options === 10) return String(choice)
    return options === 26 ? String.fromCharCode(65 + choice) : String(choice + 1)
  }
  // The length of the prefix is the index of the stage to fill next, so each position gets its own
  // number of options.
  for (const chosen of sequences({ length: stages.length, to: (before) => stages[before.length]! })) {
    yield chosen.map((choice, i) => name(stages[i]!, choice))
  }
}

/** The partitions of n in at most so many parts, fewer parts first. */
function* partitionsUpTo(n: number, most: number) {
  // Zero parts are tried only for n = 0, whose single partition is the empty one. For n = 4 and
  // most = 2 the counts are 1 and 2.
  for (let count = n ? 1 : 0; count <= Math.min(n, most); count++) yield* enumeratePartitions(n, count)
}

function listBoxCases(fields: CountFields): Listed {
  const n = size(fields.n, 'n')
  const k = size(fields.k, 'k')
  const { objects, boxes, rule } = readBoxKinds(fields)
  const names = elementNames(n)
  if (objects === 'distinct' && boxes === 'distinct') {
    if (rule === 'atLeastOne' && n > LISTING_LIMITS.boxSurj) {
      return `Para listar repartos sin cajas vacías se usa n ≤ ${LISTING_LIMITS.boxSurj}.`
    }
    return tuple(assignments(names, k, rule))
  }
  if (objects === 'identical' && boxes === 'distinct') return tuple(occupations(n, k, rule))
  // The boxes are identical from here on, so with at most one object in each there is a single
  // case if the objects fit and none otherwise. For n = 3, k = 5 it is three blocks of one name,
  // or 1, 1, 1 for identical objects.
  if (rule === 'atMostOne') {
    const alone = objects === 'distinct' ? names.map((name) => [name]) : names.map(() => 1)
    const cases = (n <= k ? [alone] : []).values()
    return objects === 'distinct' ? blocks(cases) : tuple(cases)
  }
  if (objects === 'distinct') {
    return blocks(
      rule === 'any' ? enumerateSetPartitions(names, undefined, k) : enumerateSetPartitions(names, k),
    )
  }
  return tuple(rule === 'any' ? partitionsUpTo(n, k) : enumeratePartitions(n, k))
}

/** Each object with the number of its box. */
function* assignments(objects: string[], k: number, rule: string) {
  const n = objects.length
  const supply = rule === 'atMostOne' ? new Array<number>(k).fill(1) : undefined
  const used = (chosen: number[]) => new Set(chosen)
  // True once the objects left are just enough for the boxes still empty. With n = 3, k = 2 and
  // both first objects in box 0, one object is left for one empty box, so it must open box 1.
  const mustOpen = (chosen: number[]) => rule === 'atLeastOne' && n - chosen.length <= k - used(chosen).size
  let before: number[] = []
  const search = {
    length: n,
    to(chosen: number[]) {
      // `fits` decides from the boxes chosen so far, which it takes from `before`; `to` has to run
      // for a prefix before its candidates are tested.
      before = chosen
      return k
    },
    ...(supply && { supply }),
    fits: (_: number, box: number) => !mustOpen(before) || !before.includes(box),
  }
  // With more boxes than objects `mustOpen` would hold from the start and let through cases that
  // leave boxes empty.
  if (rule === 'atLeastOne' && k > n) return
  for (const chosen of sequences(search)) yield chosen.map((box, i) => `${objects[i]}→${box + 1}`)
}

/** How many objects each box holds. */
function* occupations(n: number, k: number, rule: string) {
  const boxes = Array.from({ length: k }, (_, i) => i)
  const inEach = rule === 'atLeastOne' ? 1 : 0
  if (inEach * k > n || (rule === 'atMostOne' && n > k)) return
  const enumerate = rule === 'atMostOne' ? enumerateCombinations : enumerateCombinationsRep
  // Only the objects beyond the compulsory one per box are distributed. For n = 4, k = 3 and at
  // least one in each, a single box is chosen; choosing index 2 gives C1:1, C2:1, C3:2.
  for (const chosen of enumerate(boxes, n - inEach * k)) {
    const held = new Array<number>(k).fill(inEach)
    for (const box of chosen) held[box]!++
    yield held.map((count, i) => `C${i + 1}:${count}`)
  }
}
