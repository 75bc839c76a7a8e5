import { comparedLists, type ListName, STATS_LISTS, shownList } from '../data/lists.ts'
import { type StatsState, shownSample } from '../state.ts'
import { completeValues, type Values } from './procedures/fields.ts'
import type { InferenceProcedure } from './procedures/procedure.ts'

/** What the form of a procedure holds: what somebody has written there, and else its examples and the lists with data. */
export function enteredValues(state: StatsState, { id, fields }: InferenceProcedure): Values {
  const written = state.inf.v[id] ?? {}
  const values: Values = {}
  for (const [key, { kind, def, isSample }] of Object.entries(fields)) {
    if (kind !== 'list' || !def) continue
    if (!isSample) values[key] = shownList(state, '', STATS_LISTS.indexOf(def as ListName))
    else if (!state.example) values[key] = shownSample(state)
  }
  const needed = Object.values({ ...values, ...written })
  const others = comparedLists(state).filter((name) => !needed.includes(name))
  for (const [key, { kind }] of Object.entries(fields)) {
    // Predictors are chosen one by one: all of them may depend on each other.
    if (kind === 'lists') values[key] = others.slice(0, Object.keys(values).length ? 1 : undefined).join()
  }
  return completeValues(fields, { ...values, ...written })
}
