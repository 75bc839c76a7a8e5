import { joinEntries } from '../join-records.ts'

/** What lies between two versions of a record: out of it and the one, the other can be made. */
export type Change =
  | { was: unknown; is: unknown }
  /** By the fields of a record, or the places of a list that is as long as it was. */
  | { parts: Record<string, Change> }

/** None, when nothing has changed. */
export function changeBetween(was: unknown, is: unknown, name = ''): Change | undefined {
  if (was === is) return undefined
  if (isBlank(was) || !isParted(was) || !isParted(is) || ANSWERS.test(name) || lengthOf(was) !== lengthOf(is))
    return JSON.stringify(was) === JSON.stringify(is) ? undefined : { was, is }
  const parts: Record<string, Change> = {}
  let isEmpty = true
  function compare(key: string | number) {
    if ((was as Parts)[key] === (is as Parts)[key]) return
    const part = changeBetween((was as Parts)[key], (is as Parts)[key], String(key))
    if (!part) return
    parts[key] = part
    isEmpty = false
  }
  if (Array.isArray(is)) for (let at = 0; at < is.length; at++) compare(at)
  else for (const key in { ...was, ...is }) compare(key)
  return isEmpty ? undefined : { parts }
}

/** The value with the change taken back, or made again. What else has changed in it since stays. */
export function applyChange(change: Change, value: unknown, to: 'was' | 'is', name = ''): unknown {
  if ('parts' in change) {
    const whole = (Array.isArray(value) ? [...value] : { ...(value as object) }) as Parts
    for (const [key, part] of Object.entries(change.parts)) {
      const made = applyChange(part, whole[key], to, key)
      if (made === undefined) delete whole[key]
      else whole[key] = made
    }
    return whole
  }
  if (!ANSWERS.test(name)) return change[to]
  const [from, wanted, now] = [change[to === 'was' ? 'is' : 'was'], change[to], value].map(entriesOf)
  return joinEntries(from!, wanted!, now!).map(({ item }) => item)
}

/**
 * Whether a change is something to take back. To look elsewhere is not, and neither is an answer that was given: only
 * what was deleted of those comes back.
 */
export function isStep(change: Change): boolean {
  const changes = 'parts' in change ? leavesOf(change.parts) : []
  const answers = changes
    .filter(({ name }) => ANSWERS.test(name))
    .map(({ was, is }) => ({ was: idsOf(was), is: idsOf(is) }))
  if (answers.some(({ was, is }) => [...is].some((id) => !was.has(id)))) return false
  return (
    answers.some(({ was, is }) => is.size < was.size) ||
    changes.some(({ name, was, isTop }) => !ANSWERS.test(name) && !(isTop && isBlank(was)))
  )
}

/** Where in the app somebody is, by the fields of its record that say so. */
export const placeIn = (record: object): object =>
  Object.fromEntries(Object.entries(record).filter(([name]) => PLACE.test(name)))

/** Fields of these names hold the open tab, and the chosen tool of each. */
const PLACE = /^(?:tab|zone)$|Tool$/
/** Fields of these names say what is looked at there and how it is shown, or follow from the others. */
const ASIDE = /^(?:view\d?|sel|cur|cursor|show\w*|textMode|style|settings|display|last\w?|ans|unitAns|modes)$/
/** Lists of these names hold what has been computed. */
const ANSWERS = /^(?:history|entries)$/

type Parts = Record<string | number, unknown>

const isParted = (value: unknown): value is object => typeof value === 'object' && value !== null
const lengthOf = (value: object) => (Array.isArray(value) ? value.length : null)

/** A tab that is opened for the first time brings its part of the record. */
const isBlank = (value: unknown) =>
  value === undefined || (isParted(value) && !Array.isArray(value) && !Object.keys(value).length)

function leavesOf(
  parts: Record<string, Change>,
  isTop = true,
): { name: string; was: unknown; is: unknown; isTop: boolean }[] {
  return Object.entries(parts).flatMap(([name, change]) => {
    if (PLACE.test(name) || ASIDE.test(name)) return []
    return 'parts' in change ? leavesOf(change.parts, false) : { name, isTop, ...change }
  })
}

const idOf = (item: unknown) => (item as { id?: unknown } | null)?.id ?? JSON.stringify(item)
const entriesOf = (list: unknown) =>
  [...((list as unknown[]) ?? [])].map((item) => ({ id: idOf(item), item }))
const idsOf = (list: unknown) => new Set([...((list as unknown[]) ?? [])].map(idOf))
