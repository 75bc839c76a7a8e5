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
}

const MOST_STEPS = 100
/** In characters: a step in a long list holds all of it twice. */
const ROOM = 10_000_000

/** What somebody has changed in a record, step by step. `roles` gives what its parts are. */
export class RecordSteps {
  private steps: Record<Direction, Step[]> = { undo: [], redo: [] }
  /** The record as it was when what is being done now began. */
  present: object | undefined

  constructor(private readonly roles: () => Roles) {}

  /** Takes the record as its app has read it, or changed it with a history of its own; true when it is another one. */
  adopt(record: object): boolean {
    const isOther = record !== this.present
    this.present = record
    return isOther
  }

  /** The same for one into which its app has written what it found out from the last step: that comes and goes with it. */
  complete(record: object): void {
    const step = this.steps.undo.at(-1)
    if (step) {
      const { was, is }: Change = JSON.parse(step.change)
      const before = join(is, this.present, was, this.roles())
      step.change = JSON.stringify(changeBetween(before, record, this.roles()) ?? {})
    }
    this.adopt(record)
  }

  /**
   * Compares the record with what it was; true when there is a new step. `written` is asked for what it was made with.
   * `hasSteppedBack`: nobody has done anything since a step was taken back. What leads further back follows from that, then,
   * and belongs to it.
   */
  note(record: object, written = (): Written[] => [{ followers: [] }], hasSteppedBack = false): boolean {
    const made = this.present && this.changeTo(record)
    this.present = record
    if (!made) return false
    const { undo, redo } = this.steps
    const change = JSON.stringify(made)
    const reversed = JSON.stringify({ was: made.is, is: made.was })
    if (hasSteppedBack && undo.at(-1)?.change === reversed) redo.push(undo.pop()!)
    else if (redo.at(-1)?.change === change) undo.push({ ...redo.pop()!, written: written().at(-1)! })
    else {
      const places = Object.entries(record).filter(([name]) => rolesIn(this.roles(), name).is === 'place')
      const place = Object.fromEntries(places)
      const added = written().map((one) => ({ change: one.isRefused ? '{}' : change, place, written: one }))
      const steps = [...undo, ...added]
      const size = () => steps.reduce((taken, { change }) => taken + change.length, 0)
      while (steps.length > MOST_STEPS || (steps.length > 1 && size() > ROOM)) steps.shift()
      this.steps = { undo: steps, redo: [] }
    }
    return true
  }

  /** The record as it was before the last step, or with the next one again; none when there is no such step. */
  travel(direction: Direction): { record: object; written: Written } | undefined {
    const step = this.steps[direction].pop()
    if (!step) return undefined
    const { was, is }: Change = JSON.parse(step.change)
    const [other, from, to] =
      direction === 'undo' ? (['redo', is, was] as const) : (['undo', was, is] as const)
    this.steps[other].push(step)
    this.present = { ...(join(from, this.present, to, this.roles()) as object), ...step.place }
    return { record: this.present, written: step.written }
  }

  /**
   * How a record differs from the present one. None, when there is nothing to take back: somebody has only looked elsewhere,
   * or got an answer. Only what was deleted of those comes back.
   */
  changeTo(record: object): Change | undefined {
    const change = changeBetween(this.present, record, this.roles())
    const kinds = change ? kindsOf(change, this.roles()) : []
    return kinds.includes('work') && !kinds.includes('answer') ? change : undefined
  }
}

function changeBetween(was: unknown, is: unknown, roles: Roles): Change | undefined {
  if (!isFields(was) || !isFields(is)) return same(was, is) ? undefined : { was, is }
  const names = Object.keys({ ...was, ...is })
  const changes = new Map(
    names.map((name) => [name, changeBetween(was[name], is[name], rolesIn(roles, name))]),
  )
  for (const group of roles.together ?? []) {
    if (group.some((name) => changes.get(name)))
      for (const name of group) changes.set(name, { was: was[name], is: is[name] })
  }
  const changed = [...changes].filter(([, change]) => change)
  const side = (at: keyof Change) => Object.fromEntries(changed.map(([name, change]) => [name, change![at]]))
  return changed.length ? { was: side('was'), is: side('is') } : undefined
}

/** Whether there is somebody's work in a change, and a new answer. */
function kindsOf({ was, is }: Change, roles: Roles): ('work' | 'answer')[] {
  if (roles.is === 'answer' && (Array.isArray(was) || Array.isArray(is))) {
    const [before, after] = [was, is].map((list) => new Set([...((list as unknown[]) ?? [])].map(idOf)))
    if ([...after!].some((id) => !before!.has(id))) return ['answer']
    return after!.size < before!.size ? ['work'] : []
  }
  if (roles.is && roles.is !== 'draft') return []
  if (!isFields(was) || !isFields(is)) return ['work']
  const names = Object.keys({ ...was, ...is }).filter((name) => !isUnopened(was, name, roles))
  return names.flatMap((name) => kindsOf({ was: was[name], is: is[name] }, rolesIn(roles, name)))
}

const idOf = (item: unknown) => (item as { id?: unknown } | null)?.id ?? JSON.stringify(item)
