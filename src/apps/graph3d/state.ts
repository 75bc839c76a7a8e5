import { clamp } from '../../engines/numeric/clamp.ts'
import * as saved from '../../kit/frames/schema.ts'
import { colorMapIds } from '../../kit/plot/field/color-maps.ts'
import { sliderSchema } from '../../kit/sliders.ts'
import { AXES, type Box, type Interval, isUsableInterval } from './geometry/box.ts'
import { DEFAULT_VIEW } from './scene/orbit.ts'

export const MOST_ITEMS = 30
export const LONGEST_LINE = 4000

const opacity = new saved.Schema(
  () => 1,
  (value) => (Number.isFinite(value) ? clamp(value as number, 0.1, 1) : undefined),
)

/** An empty id and a colour of −1 stand for "none yet". */
const item = saved.record({
  id: '',
  /** As it was typed. */
  src: saved.required(saved.text('', LONGEST_LINE)),
  /** Which of the theme's series colours. */
  color: saved.whole(-1, 0, 1e9),
  visible: true,
  cmap: saved.choice(colorMapIds),
  opacity,
  fill: true,
  mesh: true,
  contours: false,
  /** The app begins with it, and it makes way for what is typed first, unless somebody has changed it. */
  isExample: false,
})

const interval = saved.tuple(-5, 5).where(isUsableInterval)

const settings = saved.record({
  box: { x: interval, y: interval, z: interval },
  /** The box was chosen for the objects that are there, and goes with the last of them. */
  isSceneBox: false,
  aspect: saved.choice(['cubo', 'igual']),
  quality: saved.choice(['baja', 'media', 'alta'], 'media'),
  axes: true,
  grid: true,
  showBox: true,
  ticks: true,
  clip: true,
  proj: saved.choice(['persp', 'ortho']),
  mode: saved.choice(['3d', 'contour']),
  autoRotate: false,
})

const { theta, phi, dist } = DEFAULT_VIEW
const coordinate = saved.between(0, -1e6, 1e6)

const record = saved.record({
  items: saved.list(item, MOST_ITEMS, [item.restore({ src: 'z = x^2 - y^2', isExample: true })]),
  settings: saved.view(settings),
  /** The line that is being written, which is taken back as any text is: no step of the app's. */
  draft: saved.draft(''),
  sliders: saved.dictionary(sliderSchema, 100),
  view: saved.view({
    theta: saved.required(theta),
    phi,
    dist,
    target: saved.tuple(coordinate, coordinate, coordinate),
  }),
  /** The id of the chosen line. */
  cur: saved.view(saved.nullable('')),
})

export type Graph3dState = saved.StateOf<typeof record>
export type Graph3dItem = saved.StateOf<typeof item>
export type Graph3dSettings = saved.StateOf<typeof settings>

/** A valid record from whatever was saved. */
export function normalizeGraph3dState(stored: unknown): Graph3dState {
  const state = record.restore(stored)
  const { items } = state
  for (const [at, one] of items.entries()) {
    if (!one.id || items.findIndex(({ id }) => id === one.id) < at) one.id = freshId(items)
    if (one.color < 0) one.color = at
  }
  if (!items.some(({ id }) => id === state.cur)) state.cur = items[0]?.id ?? null
  return state
}

export const graph3dSchema = new saved.Schema(
  () => normalizeGraph3dState(null),
  normalizeGraph3dState,
  false,
  record.roles,
)

/** An item to go after the others, in the first colour that none of them has. What does not fit of `style` is left out. */
export function newItem(src: string, style: object, others: Graph3dItem[]): Graph3dItem {
  const made = item.restore({ ...style, src, id: freshId(others) })
  if (made.color < 0) made.color = firstFree((color) => others.some((other) => other.color === color))
  return made
}

/** A copy of a box that came from elsewhere; null unless all three of its intervals can be shown. */
export function readBox(box: unknown): Box | null {
  const [x, y, z] = AXES.map((axis) =>
    interval.salvage((box as Partial<Record<string, Interval>> | null)?.[axis]),
  )
  return x && y && z ? { x, y, z } : null
}

export const usualBox = (): Box => settings.defaults().box

export const sliderValues = ({ sliders }: Graph3dState): Record<string, number> =>
  Object.fromEntries(Object.entries(sliders).map(([name, { value }]) => [name, value]))

const freshId = (items: Graph3dItem[]) => `o${firstFree((n) => items.some(({ id }) => id === `o${n}`))}`

function firstFree(isTaken: (n: number) => boolean): number {
  let n = 0
  while (isTaken(n)) n++
  return n
}
