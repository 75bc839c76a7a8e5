import { Schema } from '../src/kit/frames/schema.ts'
import { type Fields, isFields, type Roles } from '../src/shell/records/roles.ts'

const modules = import.meta.glob<Record<string, unknown>>([
  '../src/apps/*/state.ts',
  '../src/apps/{calculus,finance,numerical,physics}/index.ts',
  '../src/apps/cas/notebook/state.ts',
  '../src/apps/program/files/files.ts',
  '../src/apps/algorithms/program/library.ts',
])

/** What an app's saved record holds. */
export async function schemaOf(id: string): Promise<Schema<object>> {
  const load = Object.entries(modules).find(([path]) => path.includes(`/${id}/`))![1]
  const schemas = Object.values(await load()).filter((part) => part instanceof Schema)
  // Beside it may stand that of a tab.
  return schemas.find(({ roles }) => roles.fields?.tab) ?? schemas[0]!
}

/** A record without what is looked at, computed or half written. */
export function workIn(value: unknown, roles: Roles): unknown {
  if (roles.is) return undefined
  if (value?.constructor !== Object) return value
  const parts = Object.entries(value).map(([name, part]) => [name, workIn(part, rolesOf(roles, name))])
  return JSON.parse(JSON.stringify(Object.fromEntries(parts)))
}

export const rolesOf = (roles: Roles, name: string): Roles => roles.fields?.[name] ?? roles.items ?? {}

/**
 * Where two records differ: the paths, with what stands there in each. A tab that had not been opened yet differs from nothing,
 * and neither does the time of a change.
 */
export function differences(one: unknown, other: unknown, path = ''): string[] {
  const [a, b] = [one, other].map((value) => JSON.stringify(value, inOrder)?.replace(/"updated":\d+/g, ''))
  if (a === b || (/^\.\w+$/.test(path) && (!a || a === '{}'))) return []
  if (one?.constructor !== Object || other?.constructor !== Object)
    return [`${path}: ${a?.slice(0, 200)} → ${b?.slice(0, 200)}`]
  const names = Object.keys({ ...one, ...other })
  return names.flatMap((name) =>
    differences((one as Fields)[name], (other as Fields)[name], `${path}.${name}`),
  )
}

const inOrder = (_: string, part: unknown) =>
  isFields(part) ? Object.fromEntries(Object.entries(part).sort(([a], [b]) => (a < b ? -1 : 1))) : part

/** Numbers below a limit, the same for the same seed. */
export function randomFrom(seed: number): (limit: number) => number {
  let state = seed + 1
  const next = () => {
    state = (state * 48271) % 2147483647
    return state
  }
  return (limit) => {
    // The first numbers of neighbouring seeds are neighbours, too.
    next()
    return next() % limit
  }
}
