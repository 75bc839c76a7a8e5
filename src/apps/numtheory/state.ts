/*
 * Defines the saved state as one flat record of strings and derives its schema from the lists of
 * tabs and operations, so that a new operation or field gets its entry from its declaration alone.
 */
import * as saved from '../../kit/frames/schema.ts'
import { initialText } from './operations/operation.ts'
import { OPERATIONS, TABS } from './operations/tabs.ts'

/** One flat record: the open tab, the operation chosen in each, and the text of every field. */
export type NumberTheoryState = { tab: string; [key: string]: string }

export const operationKey = (tab: string) => `${tab}Op`
/**
 * The operation's id keeps equal field names apart: `f_prim_n` and `f_fact_n` are two texts.
 */
export const fieldKey = (op: string, field: string) => `f_${op}_${field}`

const oneOf = (items: readonly { id: string }[]) => saved.choice(items.map(({ id }) => id))

export const stateSchema: saved.Schema<NumberTheoryState> = saved.record({
  tab: saved.place(oneOf(TABS)),
  ...Object.fromEntries(TABS.map(({ id, ops }) => [operationKey(id), saved.place(oneOf(ops))])),
  ...Object.fromEntries(
    OPERATIONS.flatMap(({ id, fields }) =>
      Object.entries(fields).map(([key, field]) => [
        fieldKey(id, key),
        field.options ? saved.choice(field.options.map(([value]) => value)) : initialText(field),
      ]),
    ),
  ),
})
