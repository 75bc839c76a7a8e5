export type Fields = { readonly [name: string]: unknown }

/** What the parts of a record are, where they are not simply somebody's work. An app says it with its schema. */
export interface Roles {
  /** Each is told at the function of its name in `kit/frames/schema.ts`, with which an app says it. */
  is?: 'place' | 'view' | 'draft' | 'answer' | 'example'
  /** Fields that mean something only with each other, such as a number and its unit. */
  together?: readonly (readonly string[])[]
  /** Makes one value of two, as `join` does, where its parts can't be joined each for itself; nothing where it can't either. */
  joinWhole?(base: unknown, theirs: unknown, ours: unknown): unknown
  fields?: Record<string, Roles>
  /** Of each item in a list, and of each entry in a dictionary. */
  items?: Roles
}

export const rolesIn = (roles: Roles, name: string): Roles => roles.fields?.[name] ?? roles.items ?? {}

/** A record from elsewhere, seen from where somebody is: whoever writes on must not find himself in another cell. */
export function seenFrom(here: Fields, record: Fields, roles: Roles): Fields {
  const fields = Object.entries(record).map(([name, value]) => {
    const [own, role] = [here[name], rolesIn(roles, name)]
    if (own !== undefined && OWN.includes(role.is)) return [name, own]
    return [name, role.fields && isFields(value) && isFields(own) ? seenFrom(own, value, role) : value]
  })
  return Object.fromEntries(fields)
}

/** Of these, each window has its own. */
const OWN: Roles['is'][] = ['place', 'view', 'draft']

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** A tab that is opened for the first time brings its part of the record: fields of its own, not an item under a name that somebody gives. */
export const isUnopened = (record: Fields, name: string, roles: Roles): boolean =>
  Boolean(roles.fields?.[name]?.fields) && (record[name] === undefined || same(record[name], {}))

/** Whether two values are saved alike, in whatever order their fields stand. */
export function same(a: unknown, b: unknown): boolean {
  if (a === b || JSON.stringify(a) === JSON.stringify(b)) return true
  if (Array.isArray(a) && Array.isArray(b))
    return a.length === b.length && a.every((item, at) => same(item, b[at]))
  return isFields(a) && isFields(b) && Object.keys({ ...a, ...b }).every((name) => same(a[name], b[name]))
}
