/*
 * Declares the settings that the app keeps, with their defaults and permitted values, and derives
 * the types of the state and of the tabs' API from that one declaration. A field renamed here
 * therefore shows up as a type error wherever a tab still reads the old name.
 */
import type { NxApi } from '../../kit/frames/numeric/numeric-frame.ts'
import * as saved from '../../kit/frames/schema.ts'
import { MODEL_EXAMPLES } from './examples.ts'
import { TAB_NAMES } from './tab-names.ts'

/**
 * graph.level is a position on the slider, not a value of Z: the graph tab converts it with the
 * range of the current model, so 500 is the middle of whatever that range is.
 */
export const schema = saved.record({
  tab: saved.place(saved.choice(Object.keys(TAB_NAMES) as (keyof typeof TAB_NAMES)[])),
  model: { text: MODEL_EXAMPLES[0]![1] },
  graph: { level: saved.between(500, 0, 1000) },
  simplex: {
    method: saved.choice(['bigM', 'twoPhase', 'dual']),
    rule: saved.choice(['auto', 'dantzig', 'bland']),
    display: saved.view(saved.choice(['frac', 'dec'])),
    view: saved.view(saved.choice(['all', 'step'])),
    step: saved.whole(0, 0, 10_000),
  },
  integer: { ints: '', order: saved.choice(['dfs', 'bfs']) },
  transport: {
    mode: saved.choice(['transport', 'assign']),
    sense: saved.choice(['min', 'max']),
    cost: '10 2 20 11\n12 7 9 20\n4 14 16 18',
    supply: '15 25 10',
    demand: '5 15 15 15',
    method: saved.choice(['vogel', 'nw', 'mincost']),
    acost: '1 4 6 3\n9 7 10 9\n4 5 11 7\n8 7 8 5',
  },
  nonlinear: {
    method: saved.choice(['newton', 'gradient', 'golden']),
    sense: saved.choice(['min', 'max']),
    f: '100(y - x^2)^2 + (1 - x)^2',
    vars: '',
    start: '-1.2 1',
    curve: 'x^2 - ln(x)',
    a: '0.1',
    b: '2',
    search: saved.choice(['armijo', 'fixed']),
    step: '0.1',
    momentum: '',
    tol: '',
    maxIter: '',
  },
})

export type OptimState = saved.StateOf<typeof schema>
export type OptimApi = NxApi<OptimState, OptimState['tab']>
