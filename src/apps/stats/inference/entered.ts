import { comparedLists, hasData, type ListName, listsToShow, namedLists } from '../data/lists.ts'
import type { StatsState } from '../state.ts'
import { completeValues, type FieldSpec, usedNames, type Values } from './procedures/fields.ts'
import type { InferenceProcedure } from './procedures/procedure.ts'

/**
 * What the form of a procedure holds: what somebody has written there, as far as it belongs to the data that the lists have now.
 * `keep` takes other values. `isEarlier` when they were written before some of the data, as the summary of another sample.
 */
export function enteredValues(state: StatsState, { id, fields }: InferenceProcedure) {
  const { v, editions } = state.inf
  const written = v[id] ?? {}
  const values = completeValues(fields, { ...written })
  const keysOf = (wanted: FieldSpec['kind']) =>
    Object.entries(fields).flatMap(([key, { kind, def }]) => (kind === wanted && def ? key : []))
  const listOf = (key: string) => values[key] as ListName
  /** Other data have come into it since the values were written, or it has been emptied. */
  const isOld = (name: ListName) => state.editions[name] !== editions[id]?.[name]
  const isWritten = (name: ListName) => isOld(name) && hasData(state.lists[name])
  const needed = keysOf('list')
  const { list: latest } = state.desc
  const areOld = (names: ListName[]) => names.every(isOld)
  const first = needed.map((key) => fields[key]!.def as ListName)
  /** A new table counts, not the older lists that were chosen, or one of them beside a new one. */
  const isNewTable = areOld(first) && !areOld(needed.map(listOf))
  for (const [i, key] of needed.entries()) {
    const { isSample } = fields[key]!
    if (isSample && !state.example && (!written[key] || isOld(latest))) values[key] = latest
    if (!isSample && isNewTable) values[key] = first[i]!
  }
  const shown = listsToShow(state, needed.map(listOf))
  for (const [i, key] of needed.entries()) values[key] = shown[i]!

  const [marked] = keysOf('lists')
  const others = comparedLists(state).filter((name) => !shown.includes(name))
  // Predictors are chosen one by one: all of them may depend on each other.
  const proposed = others.slice(0, needed.length ? 1 : undefined).join()
  if (marked && written[marked] !== '') {
    const names = namedLists(String(written[marked]))
    if (names.every(isOld)) values[marked] = proposed
    // Those that are left of the last table are none of the new one.
    else if (names.some(isOld)) values[marked] = names.filter((name) => others.includes(name)).join()
  }

  for (const [key, { kind, def, opts, of = [] }] of Object.entries(fields)) {
    const isWithoutData = kind === 'list' && !def && !hasData(state.lists[listOf(key)] ?? [])
    // Who writes other data means those, not the summary of the last sample, which hides their list.
    const without = { ...values, [key]: opts?.[0]?.[0] ?? '' }
    const belongsToOld = of.some(
      (owner) =>
        needed.includes(owner) &&
        fields[owner]!.when?.(without) !== false &&
        (isWritten(listOf(owner)) || (written[owner] ?? values[owner]) !== values[owner]),
    )
    if (isWithoutData || belongsToOld) values[key] = without[key]!
  }

  function keep(values: Values) {
    v[id] = { ...values }
    // What nobody has changed is not kept: to look at a procedure is no step to take back.
    if (marked && values[marked] === proposed) delete v[id][marked]
    editions[id] = { ...state.editions }
  }
  const isEarlier = id in editions && usedNames(fields, values).some(isWritten)
  return { values, keep, isEarlier }
}
