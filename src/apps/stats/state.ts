import { distributionList } from '../../domain/statistics/distributions/tables.ts'
import { REGRESSION_MODEL_IDS } from '../../domain/statistics/regression/models.ts'
import { optionsOf } from '../../kit/frames/controls.ts'
import * as saved from '../../kit/frames/schema.ts'
import {
  exampleDataset,
  hasData,
  type ListName,
  MAX_ROWS,
  namedLists,
  STATS_LISTS,
  shownList,
} from './data/lists.ts'

export const QUARTILE_METHODS = optionsOf({
  mitades: 'TI-84 / Casio (mitades)',
  r7: 'R tipo 7 (Excel INC)',
  r6: 'R tipo 6 (Excel EXC, Minitab)',
})

export const CLASS_RULES = optionsOf({
  sturges: 'Sturges',
  scott: 'Scott',
  fd: 'Freedman–Diaconis',
  rice: 'Rice',
  sqrt: '√n',
})

export const GROUPING_TYPES = optionsOf({ auto: 'automática', no: 'sin agrupar', yes: 'en intervalos' })

export const CHART_KINDS = optionsOf({
  hist: 'Histograma',
  poly: 'Polígono de frecuencias',
  ogive: 'Ojiva (acumulada)',
  box: 'Caja y bigotes',
  bars: 'Barras (valores)',
  scatter: 'Dispersión',
})

export const PROBABILITY_TYPES = optionsOf({
  le: 'P(X ≤ a)',
  lt: 'P(X < a)',
  ge: 'P(X ≥ a)',
  gt: 'P(X > a)',
  eq: 'P(X = a)',
  between: 'P(a ≤ X ≤ b)',
  outside: 'P(X < a o X > b)',
  quantile: 'Cuantil: x con P(X ≤ x) = p',
})

/** The most rows, and the most columns, of a contingency table. */
export const MAX_TABLE_SIDE = 20

const oneOf = <Id extends string>(options: readonly (readonly [Id, string])[], initial?: NoInfer<Id>) =>
  saved.choice(
    options.map(([id]) => id),
    initial,
  )
const cells = saved.cells(saved.nullable(0), MAX_ROWS)
/** Empty until somebody chooses one; see `shownList`. */
const chosenList = saved.choice(['', ...STATS_LISTS])
const pair = { x: chosenList, y: chosenList }
const counts = saved.cells(saved.cells('0', MAX_TABLE_SIDE), MAX_TABLE_SIDE)

const record = saved.record({
  lists: saved.required({ L1: cells, L2: cells, L3: cells, L4: cells, L5: cells, L6: cells }),
  titles: saved.dictionary('', STATS_LISTS.length),
  frequencies: saved.dictionary('', STATS_LISTS.length),
  classWidths: saved.dictionary('', STATS_LISTS.length),
  predictions: saved.dictionary('', STATS_LISTS.length),
  derivations: saved.dictionary('', STATS_LISTS.length),
  comparisons: saved.dictionary('', STATS_LISTS.length),
  /** The chosen cell. */
  cur: saved.view({ r: saved.whole(0, 0, MAX_ROWS), c: saved.whole(0, 0, STATS_LISTS.length - 1) }),
  example: saved.example(),
  tab: saved.place('data'),
  /** One sample, for the descriptive tab and the charts. */
  desc: {
    list: chosenList,
    method: oneOf(QUARTILE_METHODS),
    rule: oneOf(CLASS_RULES),
    grouped: oneOf(GROUPING_TYPES),
  },
  charts: { kind: oneOf(CHART_KINDS), ...pair },
  reg: {
    ...pair,
    model: saved.choice(REGRESSION_MODEL_IDS),
    degree: saved.whole(2, 2, 8),
    method: saved.choice(['lm', 'linearized']),
    compare: false,
    view: saved.view(saved.choice(['curve', 'residuals'])),
    band: saved.choice(['mean', 'pred', 'none']),
    edit: false,
  },
  dist: {
    id: saved.choice([...distributionList.map(({ id }) => id), 'multinomial'], 'normal'),
    params: saved.dictionary(saved.dictionary('', 10), 50),
    mode: oneOf(PROBABILITY_TYPES, 'between'),
    /** Absent until somebody writes them. */
    a: saved.optional(''),
    b: saved.optional(''),
    p: '0.975',
    ks: '2, 1, 1',
    ps: '0.5, 0.25, 0.25',
  },
  inf: {
    proc: 't1',
    /** By procedure, what was written in its form. */
    v: saved.dictionary(saved.dictionary(saved.either('', counts), 100), 100),
  },
})

/** A first start, or a record without lists, begins with the example data. */
export const statsSchema = new saved.Schema(
  () => withExample(record.defaults()),
  (stored) => withoutUnchosen(record.salvage(byList(stored)), stored),
  false,
  record.roles,
)

/** What is kept by list now, and once stood in the settings of a tab, for the list that was chosen there. */
const OF_LISTS = [
  ['frequencies', 'desc', 'freq', 'desc', 'list', 'L3'],
  ['classWidths', 'desc', 'width', 'desc', 'list', 'L3'],
  ['comparisons', 'charts', 'beside', 'desc', 'list', 'L3'],
  ['predictions', 'reg', 'x0', 'reg', 'x', 'L1'],
  ['derivations', 'reg', 'expr', 'reg', 'x', 'L1'],
] as const

function byList(stored: unknown): unknown {
  const tabs = Object(stored) as Record<string, Record<string, string> | undefined>
  const moved = OF_LISTS.flatMap(([name, tab, field, chooser, list, usual]) => {
    const value = tabs[tab]?.[field]
    return value && !tabs[name] ? [[name, { [tabs[chooser]?.[list] || usual]: value }]] : []
  })
  return moved.length ? { ...tabs, ...Object.fromEntries(moved) } : stored
}

/** A record with `editions` held also what nobody had chosen or written. */
function withoutUnchosen(state: StatsState | undefined, stored: unknown): StatsState | undefined {
  if (!state || !('editions' in (stored as object))) return state
  forgetLists(state, (name) => !hasData(state.lists[name]))
  if (state.dist.a === '-1.96' && state.dist.b === '1.96')
    Object.assign(state.dist, { a: undefined, b: undefined })
  return state
}

export type StatsState = saved.StateOf<typeof record>

/** Loads the example data. */
export function withExample(state: StatsState): StatsState {
  Object.assign(state, exampleDataset())
  state.desc.list = 'L3'
  for (const pair of [state.reg, state.charts]) Object.assign(pair, { x: 'L1', y: 'L2' })
  return state
}

/** Empties all lists. Which of them was chosen anywhere, also as the frequencies of another, goes along. */
export function emptyLists(state: StatsState): void {
  const { lists, titles, frequencies, comparisons } = record.defaults()
  Object.assign(state, { lists, titles, frequencies, comparisons, example: false })
  forgetLists(state)
}

/** Nobody has chosen these anywhere. */
function forgetLists({ desc, reg, charts, inf }: StatsState, isForgotten = (_name: ListName) => true) {
  const isGone = (chosen: unknown) => namedLists(String(chosen)).some(isForgotten)
  if (isGone(desc.list)) desc.list = ''
  for (const pair of [reg, charts]) if (isGone([pair.x, pair.y])) Object.assign(pair, { x: '', y: '' })
  for (const values of Object.values(inf.v))
    for (const key in values) if (isGone(values[key])) delete values[key]
}

/** Empties the lists if they hold the example; true when they did. */
export function dropExampleData(state: StatsState): boolean {
  if (!state.example) return false
  emptyLists(state)
  return true
}

/** The one sample that the descriptive tab and the charts show. */
export const shownSample = (state: StatsState): ListName => shownList(state, state.desc.list)

/** The lists that are x and y of the regression or of the charts. */
export const shownPair = (state: StatsState, { x, y }: Pick<StatsState['reg'], 'x' | 'y'>) => ({
  x: shownList(state, x),
  y: shownList(state, y, 1),
})
