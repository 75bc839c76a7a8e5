import { join } from '../records/join.ts'
import { isFields, isUnopened, type Roles, rolesIn, same } from '../records/roles.ts'
import type { Written } from './written.ts'

export type Direction = 'undo' | 'redo'

/** The parts in which two versions of a record differ, and no others: as they were, and as they are. */
interface Change {
  was?: unknown
  is?: unknown
}

interface Step {
  /** The `Change` as text: compact, and quickly compared. */
  change: string
  /** Where it was made: whoever takes it back sees what comes back. */
  place: object
  /** What it was made with. */
  written: Written
  when: DOMHighResTimeStamp
}

const MOST_STEPS = 100
/** In characters: a step in a long list holds all of it twice. */
const ROOM = 10_000_000

/**
 * What somebody has changed in a record, step by step: every change of his work is a step, and only what he does makes one.
 * `roles` gives what the record's parts are.
 */
export class RecordSteps {
  private steps: Record<Direction, Step[]> = { undo: [], redo: [] }
  /** The record as it was when what is being done now began. */
  present: object | undefined

  constructor(private readonly roles: () => Roles) {}

  /**
   * Takes the record as its app has made it by itself, when it read it or after a step: that is no step, and comes and goes with
   * the last one.
   */
  adopt(record: object): void {
    if (this.present && this.changeTo(record))
      for (const way of ['undo', 'redo'] as const) this.lead(way, record)
    this.present = record
  }

  /**
   * The same for one into which its app has written what it found out from the last step. Where it stands over what that step
   * has written, it is a step of its own: nothing that somebody has written is lost.
   */
  complete(record: object): void {
    const [last, change] = [this.steps.undo.at(-1), this.changeTo(record)]
    if (last && change && isMet(JSON.parse(last.change).is, change.is)) this.note(record)
    else this.adopt(record)
  }

  /** Lets the next step lead from or to this record, in the place of the present one. */
  private lead(way: Direction, record: object) {
    const step = this.steps[way].findLast(({ written }) => !written.isRefused)
    if (!step) return
    const { was, is }: Change = JSON.parse(step.change)
    const roles = this.roles()
    const change =
      way === 'undo'
        ? stepBetween(across(this.present, is, was, roles), record, roles)
        : stepBetween(record, across(this.present, was, is, roles), roles)
    if (change) step.change = JSON.stringify(change)
    else this.steps[way] = this.steps[way].filter((one) => one !== step)
  }

  /** Compares the record with what it was; true when there is a new step. `written` is asked for what it was made with. */
  note(record: object, written = (): Written[] => [{ followers: [] }]): boolean {
    const made = this.present && this.changeTo(record)
    this.present = record
    if (!made) return false
    const { undo, redo } = this.steps
    const change = JSON.stringify(made)
    if (redo.at(-1)?.change === change) undo.push({ ...redo.pop()!, written: written().at(-1)! })
    else {
      const places = Object.entries(record).filter(([name]) => rolesIn(this.roles(), name).is === 'place')
      const place = Object.fromEntries(places)
      const when = performance.now()
      const added = written().map((one) => ({
        change: one.isRefused ? '{}' : change,
        place,
        written: one,
        when,
      }))
      const steps = [...undo, ...added]
      const size = () => steps.reduce((taken, { change }) => taken + change.length, 0)
      while (steps.length > MOST_STEPS || (steps.length > 1 && size() > ROOM)) steps.shift()
      this.steps = { undo: steps, redo: [] }
    }
    return true
  }

  /** When the last step was made; 0 without one. */
  get latest(): DOMHighResTimeStamp {
    return this.steps.undo.at(-1)?.when ?? 0
  }

  /** The record as it was before the last step, or with the next one again; none when there is no such step. */
  travel(direction: Direction): { record: object; written: Written } | undefined {
    const step = this.steps[direction].pop()
    if (!step) return undefined
    const { was, is }: Change = JSON.parse(step.change)
    const [other, from, to] =
      direction === 'undo' ? (['redo', is, was] as const) : (['undo', was, is] as const)
    this.steps[other].push(step)
    this.present = { ...(across(this.present, from, to, this.roles()) as object), ...step.place }
    return { record: this.present, written: step.written }
  }

  /** How a record differs from the present one in somebody's work; none, when there is nothing to take back. */
  changeTo = (record: object): Change | undefined => stepBetween(this.present, record, this.roles())
}

/** What differs where there is somebody's work; none, when he has only looked elsewhere, or got an answer. */
function stepBetween(was: unknown, is: unknown, roles: Roles): Change | undefined {
  const change = changeBetween(was, is, roles)
  return change && hasWork(change, roles) ? change : undefined
}

/** An answer stays where it is, and so does a line that is being written; but answers that were deleted may come back. */
function changeBetween(was: unknown, is: unknown, roles: Roles): Change | undefined {
  if (roles.is === 'draft' || (roles.is === 'answer' && !isShortened(was, is))) return undefined
  if (!isFields(was) || !isFields(is)) return same(was, is) ? undefined : { was, is }
  const changed = Object.keys({ ...was, ...is })
    .filter((name) => !isUnopened(was, name, roles))
    .flatMap((name) => {
      const change = changeBetween(was[name], is[name], rolesIn(roles, name))
      return change ? [[name, change] as const] : []
    })
  const side = (at: keyof Change) => Object.fromEntries(changed.map(([name, change]) => [name, change[at]]))
  return changed.length ? { was: side('was'), is: side('is') } : undefined
}

function hasWork({ was, is }: Change, roles: Roles): boolean {
  if (roles.is) return roles.is === 'answer'
  if (!isFields(was) || !isFields(is)) return true
  return Object.keys({ ...was, ...is }).some((name) =>
    hasWork({ was: was[name], is: is[name] }, rolesIn(roles, name)),
  )
}

/** A record on the other side of a change: its work just as it was there. What has been looked at or answered since stays. */
function across(now: unknown, from: unknown, to: unknown, roles: Roles): unknown {
  if (roles.is && roles.is !== 'example') return join(from, to, now, roles)
  if (!isFields(now) || !isFields(from) || !isFields(to)) return to
  const changed = Object.keys({ ...from, ...to }).map((name) => [
    name,
    across(now[name], from[name], to[name], rolesIn(roles, name)),
  ])
  return Object.fromEntries(
    Object.entries({ ...now, ...Object.fromEntries(changed) }).filter(([, value]) => value !== undefined),
  )
}

/** Whether a list has lost something, and got nothing new. */
function isShortened(was: unknown, is: unknown): boolean {
  if (!Array.isArray(was) || !Array.isArray(is) || is.length >= was.length) return false
  const known = new Set(was.map(idOf))
  return is.every((item) => known.has(idOf(item)))
}

/** Whether something was written, and not only emptied, where something else stands now. */
const isMet = (written: unknown, now: unknown): boolean =>
  isFields(written) && isFields(now)
    ? Object.keys(written).some((name) => name in now && isMet(written[name], now[name]))
    : written !== ''

const idOf = (item: unknown) => (item as { id?: unknown } | null)?.id ?? JSON.stringify(item)
