import { type Fields, isFields, type Roles } from './roles.ts'
import { attempt } from './storage.ts'

/** Kept for the tab alone, by the keys of the records: what is being written belongs to its window, and is in no saved record. */
const DRAFTS_KEY = 'tavelo-drafts'

const allDrafts = (): Record<string, Fields> =>
  attempt(() => JSON.parse(sessionStorage.getItem(DRAFTS_KEY) ?? '{}'), {})

export const dropDrafts = () => attempt(() => sessionStorage.removeItem(DRAFTS_KEY), undefined)

/** The record with what was last being written of it in this window; only an earlier version has saved that with the rest. */
export const withOwnDrafts = (key: string, record: Fields, roles: Roles): Fields =>
  withDrafts(record, allDrafts()[key] ?? draftsIn(record, roles) ?? {}, roles)

export function keepDrafts(key: string, record: Fields, roles: Roles): void {
  const drafts = draftsIn(record, roles)
  if (drafts)
    attempt(
      () => sessionStorage.setItem(DRAFTS_KEY, JSON.stringify({ ...allDrafts(), [key]: drafts })),
      undefined,
    )
}

/** A record with these drafts, and none of its own. */
export function withDrafts(record: Fields, drafts: Fields, roles: Roles): Fields {
  const parts = { ...record }
  for (const [name, role] of Object.entries(roles.fields ?? {})) {
    const [part, own] = [record[name], drafts[name]]
    if (role.is === 'draft') {
      delete parts[name]
      if (own !== undefined) parts[name] = own
    } else if (isFields(part)) parts[name] = withDrafts(part, isFields(own) ? own : {}, role)
  }
  return parts
}

function draftsIn(record: Fields, roles: Roles): Fields | undefined {
  const drafts = Object.entries(roles.fields ?? {}).flatMap(([name, role]) => {
    const part = record[name]
    const draft = role.is === 'draft' ? part : isFields(part) ? draftsIn(part, role) : undefined
    return draft === undefined ? [] : [[name, draft]]
  })
  return drafts.length ? Object.fromEntries(drafts) : undefined
}
