import { joinCells } from '../../shell/records/join.ts'
import type { Roles } from '../../shell/records/roles.ts'
import { noteExample, noteOwnText } from '../../shell/writing/examples.ts'

/**
 * What an app's saved record holds, said once: its defaults, its type and its check all follow from it.
 *
 *     import * as saved from './schema.ts'
 *
 *     const schema = saved.record({
 *       tab: 'roots',
 *       roots: { f: 'x^2 - 2', method: saved.choice(['newton', 'secant']), steps: saved.whole(20, 1, 200) },
 *       points: saved.list({ x: 0, y: 0 }, 500),
 *     })
 *     type State = saved.StateOf<typeof schema>
 *
 * What does not fit takes its default, a bad item of a list is dropped, the rest stays. Everything has a bound, because
 * whatever was saved is drawn and computed again at each start.
 *
 * A part that is not simply somebody's work says so: `place`, `view`, `draft`, `answer`, `example`, `together`. A step back reads it
 * there, and so do several windows.
 */
export class Schema<Value> {
  constructor(
    /** A fresh default, shared with nobody. */
    readonly defaults: () => Value,
    /** A copy of what can be kept of a saved value; undefined when nothing can. */
    readonly salvage: (saved: unknown) => Value | undefined,
    readonly isRequired = false,
    readonly roles: Roles = {},
  ) {}

  restore(saved: unknown): Value {
    const salvaged = this.salvage(saved)
    const value = salvaged === undefined ? this.defaults() : salvaged
    if (this.roles.fields && value) rolesWithin.set(value, this.roles.fields)
    return value
  }

  /** Checks a part that its record left `unchecked`, in its place, and gives the live value. */
  restoreIn<Key extends string>(holder: Partial<Record<Key, unknown>>, key: Key): Value {
    const value = this.restore(holder[key])
    holder[key] = value
    Object.assign(rolesWithin.get(holder) ?? {}, { [key]: this.roles })
    return value
  }

  /** The same with one more condition, such as `({ lo, hi }) => lo < hi`. */
  where(holds: (value: Value) => boolean): Schema<Value> {
    const salvage = (saved: unknown) => {
      const value = this.salvage(saved)
      return value !== undefined && holds(value) ? value : undefined
    }
    return new Schema(this.defaults, salvage, this.isRequired, this.roles)
  }

  /** Also takes what an older version has saved, once `renew` has given its fields the names and the places of today. */
  after(renew: (saved: Record<string, unknown>) => unknown): Schema<Value> {
    const salvage = (saved: unknown) => this.salvage(isRecord(saved) ? renew(saved) : saved)
    return new Schema(this.defaults, salvage, this.isRequired, this.roles)
  }

  /** Some fields of a record mean something only with each other, such as a number and its unit: they change as one. */
  together(...names: (keyof Value & string)[]): Schema<Value> {
    const roles = { ...this.roles, together: [...(this.roles.together ?? []), names] }
    return new Schema(this.defaults, this.salvage, this.isRequired, roles)
  }

  /** Somebody gives all of it at once, as the vertices of a polygon: some of his and some of another window's are neither. */
  undivided(): Schema<Value> {
    const roles: Roles = { ...this.roles, joinWhole: (_base, _theirs, ours) => ours }
    return new Schema(this.defaults, this.salvage, this.isRequired, roles)
  }
}

/** What the fields of a live record are, also of those that are checked later. */
const rolesWithin = new WeakMap<object, Record<string, Roles>>()

/** Where somebody is in the app: the open tab, a chosen tool. Each window has its own, and a step back leads there. */
export const place = <S extends Shape>(shape: S) => being('place', shape)

/** What is looked at, and how: a selection, a zoom, a grid. Each window has its own, and it is nothing to take back. */
export const view = <S extends Shape>(shape: S) => being('view', shape)

/** What is being written, and was not given to its app yet. Each window has its own. */
export const draft = <S extends Shape>(shape: S) => being('draft', shape)

/** What was computed: an answer, or a list of them. Nobody takes it back, but he may have deleted it by mistake. */
export const answer = <S extends Shape>(shape: S) => being('answer', shape)

/** A yes as long as the record holds example data, which are nobody's work. */
export const example = () => being('example', false)

function being<S extends Shape>(is: Roles['is'], shape: S): Schema<StateOf<S>> {
  const { defaults, salvage, isRequired, roles } = schemaOf(shape)
  return new Schema(defaults, salvage, isRequired, { ...roles, is })
}

/** A schema, or for short a default: any text, any finite number, a yes or no, or a record of such. */
export type Shape =
  { defaults(): unknown; isRequired: boolean; roles: Roles } | string | number | boolean | Fields
type Fields = { readonly [field: string]: Shape }

export type StateOf<S> =
  S extends Schema<infer Value>
    ? Value
    : S extends string
      ? string
      : S extends number
        ? number
        : S extends boolean
          ? boolean
          : { -readonly [Field in keyof S]: StateOf<S[Field]> }

/** Named fields. Saved ones that it does not name are dropped. */
export function record<S extends Fields>(fields: S): Schema<{ -readonly [F in keyof S]: StateOf<S[F]> }> {
  const schemas = Object.entries(fields).map(([name, shape]) => [name, schemaOf(shape)] as const)
  const build = (read: (schema: Schema<unknown>, name: string) => unknown) =>
    Object.fromEntries(schemas.map(([name, schema]) => [name, read(schema, name)])) as {
      [F in keyof S]: StateOf<S[F]>
    }
  return new Schema(
    () => build((schema) => schema.defaults()),
    (saved) => {
      if (!isRecord(saved)) return undefined
      const lacking = schemas.some(
        ([name, { isRequired, salvage }]) => isRequired && salvage(saved[name]) === undefined,
      )
      return lacking ? undefined : build((schema, name) => schema.restore(saved[name]))
    },
    false,
    { fields: Object.fromEntries(schemas.map(([name, { roles }]) => [name, roles])) },
  )
}

/** One of the values; by default the first. */
export function choice<const Value extends string | number>(
  values: readonly Value[],
  initial: NoInfer<Value> = values[0]!,
): Schema<Value> {
  return plain(initial, (saved) => values.includes(saved as Value))
}

/** A number from `min` to `max`. */
export function between(initial: number, min: number, max: number): Schema<number> {
  return plain(initial, (saved) => Number.isFinite(saved)).where((value) => value >= min && value <= max)
}

export function whole(initial: number, min: number, max: number): Schema<number> {
  return between(initial, min, max).where(Number.isInteger)
}

/** For a text that may be longer than a form's field, or must be shorter. */
export function text(initial: string, maxLength = 20_000): Schema<string> {
  noteExample(initial)
  return new Schema(
    () => initial,
    (saved) => {
      if (typeof saved !== 'string' || saved.length > maxLength) return undefined
      if (saved !== initial) noteOwnText(saved)
      return saved
    },
  ).undivided()
}

/** At most `maxLength` items. Those that do not fit are dropped. */
export function list<S extends Shape>(
  item: S,
  maxLength: number,
  initial: readonly StateOf<S>[] = [],
): Schema<StateOf<S>[]> {
  const { salvage, roles } = schemaOf(item)
  return new Schema(
    () => structuredClone([...initial]),
    (saved) =>
      Array.isArray(saved)
        ? saved
            .map(salvage)
            .filter((value) => value !== undefined)
            .slice(0, maxLength)
        : undefined,
    false,
    { items: roles },
  )
}

/** A history, oldest first: of a longer one the newest items stay. */
export function history<S extends Shape>(item: S, maxLength: number): Schema<StateOf<S>[]> {
  const { defaults, salvage } = list(item, Number.POSITIVE_INFINITY)
  return new Schema(defaults, (saved) => salvage(saved)?.slice(-maxLength))
}

/** A list in which the place of an item matters, as in the row of a matrix: a bad one takes its default. */
export function cells<S extends Shape>(
  item: S,
  maxLength: number,
  initial: readonly StateOf<S>[] = [],
): Schema<StateOf<S>[]> {
  const schema = schemaOf(item)
  return new Schema(
    () => structuredClone([...initial]),
    (saved) =>
      Array.isArray(saved)
        ? Array.from(saved.slice(0, maxLength), (cell) => schema.restore(cell))
        : undefined,
    false,
    { joinWhole: joinCells },
  )
}

/** So many items and no other number, such as `tuple(0, 0)` for a point. All of them fit, or none. */
export function tuple<S extends Shape[]>(...items: S): Schema<{ [At in keyof S]: StateOf<S[At]> }> {
  type Value = { [At in keyof S]: StateOf<S[At]> }
  const schemas = items.map(schemaOf)
  return new Schema(
    () => schemas.map((schema) => schema.defaults()) as Value,
    (saved) => {
      if (!Array.isArray(saved) || saved.length !== schemas.length) return undefined
      const values: unknown[] = schemas.map((schema, at) => schema.salvage(saved[at]))
      return values.includes(undefined) ? undefined : (values as Value)
    },
  ).undivided()
}

/** Items under keys of the app's or the user's choosing. It inherits nothing: `constructor` is a key like any other. */
export function dictionary<S extends Shape>(
  item: S,
  maxSize: number,
  initial: Readonly<Record<string, StateOf<S>>> = {},
): Schema<Record<string, StateOf<S>>> {
  const { salvage } = schemaOf(item)
  const bare = (entries: object) => Object.assign(Object.create(null), entries)
  return new Schema(
    () => bare(structuredClone(initial)),
    (saved) => {
      if (!isRecord(saved)) return undefined
      const entries = Object.entries(saved).map(([key, value]) => [key, salvage(value)] as const)
      return bare(Object.fromEntries(entries.filter(([, value]) => value !== undefined).slice(0, maxSize)))
    },
  )
}

/** The shape, or null, which is the default unless another is given. */
export function nullable<S extends Shape>(
  shape: S,
  initial: StateOf<S> | null = null,
): Schema<StateOf<S> | null> {
  const { salvage, roles } = schemaOf(shape)
  return new Schema(
    () => structuredClone(initial),
    (saved) => (saved === null ? null : salvage(saved)),
    false,
    roles,
  )
}

/** A field that may be absent, and is when it does not fit. */
export function optional<S extends Shape>(shape: S): Schema<StateOf<S> | undefined> {
  return new Schema<StateOf<S> | undefined>(() => undefined, schemaOf(shape).salvage)
}

/** A field that no default can stand in for: when it does not fit, its whole record does not. */
export function required<S extends Shape>(shape: S): Schema<StateOf<S>> {
  const { defaults, salvage } = schemaOf(shape)
  return new Schema(defaults, salvage, true)
}

/** The first of the shapes that fits. Records are told apart by a field like `kind: required(choice(['line']))`. */
export function either<S extends [Shape, ...Shape[]]>(...shapes: S): Schema<StateOf<S[number]>> {
  const schemas = shapes.map(schemaOf) as Schema<StateOf<S[number]>>[]
  return new Schema(schemas[0]!.defaults, (saved) =>
    schemas.map(({ salvage }) => salvage(saved)).find((value) => value !== undefined),
  )
}

/** A part that is checked later, with `restoreIn`: the record of a tab whose code is not loaded yet. */
export function unchecked(): Schema<unknown> {
  return new Schema<unknown>(
    () => ({}),
    (saved) => structuredClone(saved),
  )
}

function schemaOf<S extends Shape>(shape: S): Schema<StateOf<S>>
function schemaOf(shape: Shape): unknown {
  if (shape instanceof Schema) return shape
  if (typeof shape === 'string') return text(shape)
  if (typeof shape === 'number') return between(shape, -Infinity, Infinity)
  if (typeof shape === 'boolean') return plain(shape, (saved) => typeof saved === 'boolean')
  return record(shape as Fields)
}

function plain<Value>(initial: Value, fits: (saved: unknown) => boolean): Schema<Value> {
  return new Schema(
    () => initial,
    (saved) => (fits(saved) ? (saved as Value) : undefined),
  )
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
