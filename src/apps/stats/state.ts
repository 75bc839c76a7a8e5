import { distributionList } from '../../domain/statistics/distributions/tables.ts'
import { REGRESSION_MODEL_IDS } from '../../domain/statistics/regression/models.ts'
import { optionsOf } from '../../kit/frames/controls.ts'
import * as saved from '../../kit/frames/schema.ts'
import { exampleDataset, hasData, type ListName, listToShow, MAX_ROWS, STATS_LISTS } from './data/lists.ts'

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
const pair = { x: saved.choice(STATS_LISTS, 'L1'), y: saved.choice(STATS_LISTS, 'L2'), chosen: false }
const edition = saved.whole(0, 0, Number.MAX_SAFE_INTEGER)
const editions = saved.dictionary(edition, STATS_LISTS.length)
const counts = saved.cells(saved.cells('0', MAX_TABLE_SIDE), MAX_TABLE_SIDE)

const record = saved.record({
  lists: saved.required({ L1: cells, L2: cells, L3: cells, L4: cells, L5: cells, L6: cells }),
  titles: saved.dictionary('', STATS_LISTS.length),
  frequencies: saved.dictionary('', STATS_LISTS.length),
  classWidths: saved.dictionary('', STATS_LISTS.length),
  predictions: saved.dictionary('', STATS_LISTS.length),
  derivations: saved.dictionary('', STATS_LISTS.length),
  comparisons: saved.dictionary('', STATS_LISTS.length),
  editions,
  problem: edition,
  begun: saved.dictionary(
    { rows: saved.whole(0, 0, MAX_ROWS), old: saved.dictionary('', 10), isAgain: false },
    STATS_LISTS.length,
  ),
  /** The chosen cell. */
  cur: saved.view({ r: saved.whole(0, 0, MAX_ROWS), c: saved.whole(0, 0, STATS_LISTS.length - 1) }),
  example: saved.example(),
  tab: saved.place('data'),
  /** One sample, for the descriptive tab and the charts. */
  desc: {
    list: saved.choice(STATS_LISTS, 'L3'),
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
    /** The model is that of an example. */
    isExample: false,
    compare: false,
    view: saved.view(saved.choice(['curve', 'residuals'])),
    band: saved.choice(['mean', 'pred', 'none']),
    edit: false,
  },
  dist: {
    id: saved.choice([...distributionList.map(({ id }) => id), 'multinomial'], 'normal'),
    params: saved.dictionary(saved.dictionary('', 10), 50),
    mode: oneOf(PROBABILITY_TYPES, 'between'),
    a: '-1.96',
    b: '1.96',
    p: '0.975',
    ks: '2, 1, 1',
    ps: '0.5, 0.25, 0.25',
  },
  inf: {
    proc: 't1',
    v: saved.dictionary(saved.dictionary(saved.either('', counts), 100), 100),
    /** By procedure, those of the lists for which its values were written. */
    editions: saved.dictionary(editions, 100),
  },
})

/** A first start, or a record without lists, begins with the example data. */
export const statsSchema = new saved.Schema(
  () => ({ ...record.defaults(), ...exampleDataset() }),
  (stored) => record.salvage(withFrequencies(stored)),
  false,
  record.roles,
)

/** A record without `frequencies` may name those of one list in the settings of the descriptive tab. */
function withFrequencies(stored: unknown): unknown {
  const { desc, frequencies } = (stored ?? {}) as {
    desc?: { list?: string; freq?: string }
    frequencies?: unknown
  }
  return desc?.freq && !frequencies
    ? { ...(stored as object), frequencies: { [desc.list ?? 'L3']: desc.freq } }
    : stored
}

export type StatsState = saved.StateOf<typeof record>

/**
 * Makes new data x and y of the regression and the charts, unless somebody has chosen others, none of which they have replaced. The model
 * of an example is none of theirs, and a touch adds no point to them before somebody wants that again.
 */
export function proposePair({ lists, reg, charts }: StatsState, x: ListName = 'L1', y: ListName = 'L2') {
  const isGone = (name: ListName) => name === x || name === y || !hasData(lists[name])
  for (const pair of [reg, charts]) {
    if (!pair.chosen || isGone(pair.x) || isGone(pair.y)) Object.assign(pair, { x, y, chosen: false })
  }
  reg.edit = false
  if (reg.isExample) Object.assign(reg, { model: record.defaults().reg.model, isExample: false })
}

/**
 * No empty list is shown in place of those that now hold data. Belongs to the change of the data: were it written when a tab
 * shows, a window that is only looked at would write, and a step back would make it again.
 */
export function showFilled(state: StatsState): void {
  state.desc.list = listToShow(state, state.desc.list)
  state.charts.x = listToShow(state, state.charts.x)
}
