import * as saved from '../../kit/frames/schema.ts'
import { planeStyleSchema } from '../../kit/plot/plane-style.ts'
import { validateObjectName } from './language/names.ts'
import { COLORS } from './objects/edits.ts'
import type { VectorItem } from './objects/evaluation.ts'
import { OPERATION_IDS } from './operations/table.ts'
import { TAB_NAMES } from './tab-names.ts'
import { HOME_VIEW, PITCH, ZOOM } from './views/camera.ts'

export type Zone = keyof typeof TAB_NAMES

const MAX_ITEMS = 1000
const texts = saved.cells('0', 3)

const savedItem = saved.record({
  id: saved.required(''),
  name: saved.required(
    saved.text('').where((name) => /^\p{L}+(?:\d+[xyz]?)?$/u.test(name) && !validateObjectName(name, [])),
  ),
  kind: saved.required(saved.choice(['vec', 'num'])),
  color: saved.whole(0, 0, COLORS - 1),
  visible: true,
  def: saved.optional(''),
  comps: saved.optional(texts),
  tail: saved.nullable(saved.either(texts, { after: saved.required('') })),
  value: saved.optional(''),
  min: saved.optional(0),
  max: saved.optional(0),
  step: saved.optional(0),
}) as saved.Schema<VectorItem>
const item = savedItem.where(
  ({ kind, def, comps = [] }) => kind === 'num' || def !== undefined || comps.length > 1,
)

const areDistinct = (items: readonly VectorItem[]) => new Set(items.map(({ id }) => id)).size === items.length

/** Two windows may have given the same name at the same time. */
function withNamesOfTheirOwn(items: readonly VectorItem[]): VectorItem[] {
  const names = new Set<string>()
  return items.map((item) => {
    let { name } = item
    for (let n = 2; names.has(name); n++) name = item.name.replace(/\d*$/, String(n))
    names.add(name)
    return { ...item, name }
  })
}

const items = saved
  .list(item, MAX_ITEMS, [
    { id: 'o1', name: 'u', kind: 'vec', color: 0, visible: true, comps: ['3', '2'], tail: null },
    { id: 'o2', name: 'v', kind: 'vec', color: 1, visible: true, comps: ['1', '-4'], tail: null },
  ])
  .where(areDistinct)

export const schema = saved.record({
  dim: saved.choice([2, 3]),
  items: new saved.Schema(items.defaults, (stored) => {
    const found = items.salvage(stored)
    return found && withNamesOfTheirOwn(found)
  }),
  /** Ids, in the order in which they were chosen. */
  sel: saved.view(saved.list('', MAX_ITEMS, ['o1'])),
  /** Names of the vectors made since the last answer. */
  made: saved.view(saved.list('', MAX_ITEMS)),
  /** What waits in the command line. */
  line: saved.draft(''),
  zone: saved.place(saved.choice(Object.keys(TAB_NAMES) as Zone[])),
  /** Drags and arrow keys move in whole units. */
  snap: true,
  /** Each vector's components are drawn along the axes. */
  comps: false,
  op: {
    id: saved.choice(OPERATION_IDS),
    a: 'u',
    b: 'v',
    c: 'w',
    k: '2',
    ka: '1',
    kb: '1',
    /** The vectors that are asked about. */
    list: saved.view(saved.list('', MAX_ITEMS)),
    /** By how many vectors an operation takes, those that somebody chose for it, each in its place; the others are empty. */
    chosen: saved.view(saved.dictionary(saved.list('', 3), 3)),
    P: '(1, 2)',
    Q: '(4, 6)',
  },
  view3: saved.view({
    yaw: saved.between(HOME_VIEW.yaw, -1e6, 1e6),
    pitch: saved.between(HOME_VIEW.pitch, ...PITCH),
    zoom: saved.between(HOME_VIEW.zoom, ...ZOOM),
  }),
  style: planeStyleSchema,
})

export type VectorsAppState = saved.StateOf<typeof schema>
