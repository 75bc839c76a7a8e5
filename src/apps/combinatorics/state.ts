/*
 * Declares what the counting app saves, with defaults and, for choices and whole numbers, the
 * values allowed. Ids, categories and patterns come from the tables that define them, so an entry
 * added there is valid here too. The type of the state is derived from the schema, which keeps
 * both in step.
 */
import { COUNT_TYPES } from '../../domain/counting/count-types.ts'
import type { KitTabContext } from '../../kit/frames/kit/kit-form.ts'
import * as saved from '../../kit/frames/schema.ts'
import { CATEGORIES } from './elements.ts'
import { MOST_ROWS, PATTERNS, type Pattern } from './patterns.ts'

/**
 * `as const` keeps the four numbers as literal types, which the menu in index.ts uses. The
 * schema's default of 2000 has to stay among them.
 */
export const LIMITS = [500, 2000, 10_000, 50_000] as const

/**
 * Typed fields such as n and r are kept as text. In `pascal`, n and k are each bounded on their
 * own, so a saved k may exceed n until `change` in pascal.ts clamps it.
 */
export const combinatoricsSchema = saved
  .record({
    tab: saved.place('calc'),
    type: saved.choice(
      COUNT_TYPES.map(({ id }) => id),
      'C',
    ),
    n: '5',
    r: '3',
    k: '2',
    reps: '1, 4, 4, 2',
    word: '',
    alpha: '1/2',
    factors: '26^3, 10^3',
    objects: saved.choice(['distinct', 'identical']),
    boxes: saved.choice(['distinct', 'identical']),
    rule: saved.choice(['any', 'atLeastOne', 'atMostOne'], 'atLeastOne'),
    category: saved.choice(CATEGORIES, 'letters'),
    selected: saved.list('', 40, [...'ABCDE']),
    /** What somebody has chosen: it comes back after a typed number that was too small for it, or too large for its category. */
    chosen: saved.list('', 40),
    custom: '',
    limit: saved.choice(LIMITS, 2000),
    pascal: {
      rows: saved.whole(10, 1, MOST_ROWS),
      n: saved.whole(4, 0, MOST_ROWS),
      k: saved.whole(2, 0, MOST_ROWS),
      pattern: saved.choice(Object.keys(PATTERNS) as Pattern[]),
      mod: saved.whole(2, 2, 7),
    },
  })
  .together('n', 'reps', 'word', 'category', 'selected', 'chosen', 'custom')

export type CombinatoricsContext = KitTabContext<saved.StateOf<typeof combinatoricsSchema>>
