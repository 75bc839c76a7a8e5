import type { MenuItem } from '../../../kit/menu.ts'
import { type Ctx, layer, type Point } from '../../kit/canvas.ts'
import { vtIcon } from '../../kit/icons.ts'
import { DEVICE_COLORS as D } from '../../kit/palette.ts'
import { vtBox, vtLine } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtSpan } from '../../kit/timing.ts'

/** The menu is opened, and walked from entry to entry, each picked at a fraction of the beat. The last one closes it. */
export interface MenuWalk {
  beat: number
  opens: number
  menu: readonly MenuItem[]
  picks: readonly (readonly [label: string, at: number])[]
}

const [X, Y, WIDTH, HEAD, ROW] = [744, 178, 410, 40, 29]
/** Of a chapter: how long a click is seen before it acts. */
const CLICK = 0.006

const middleOf = (row: number) => Y + HEAD + 4 + (row + 0.5) * ROW

/** The lists that the walk opens, each with the row that is picked in it. */
function listsOf({ menu, picks }: MenuWalk) {
  let items = menu
  return picks.map(([label, at]) => {
    const list = { items, at, row: items.findIndex((item) => item.label === label) }
    items = items[list.row]?.children ?? []
    return list
  })
}

/** The pointer's clicks, the first of them on the menu's button. */
export function menuStops(t: SceneTime, walk: MenuWalk, button: Point) {
  const { beat, opens } = walk
  return [
    [t.at(beat, opens), button, 1] as const,
    ...listsOf(walk).map(({ at, row }) => [t.at(beat, at), [X + 0.86 * WIDTH, middleOf(row)], 1] as const),
  ]
}

export function drawGraphMenu(ctx: Ctx, t: SceneTime, walk: MenuWalk) {
  const { beat, opens, picks } = walk
  const lists = listsOf(walk)
  const picked = ({ at }: { at: number }) => t.at(beat, at) + CLICK
  const depth = lists.slice(0, -1).filter((list) => t.p >= picked(list)).length
  const { items, ...pick } = lists[depth]!
  const selected = t.p >= picked(pick) - 2 * CLICK ? pick.row : 0
  const ink = { size: 16, color: D.tinta }
  layer(ctx, vtSpan(t.p, t.at(beat, opens) + CLICK, picked(lists.at(-1)!), CLICK / 2), () => {
    const height = HEAD + 8 + ROW * items.length
    vtBox(ctx, X, Y, WIDTH, height, { r: 10, fill: D.lcd, stroke: D.linea, lw: 1, sombra: 10 })
    vtText(ctx, picks[depth - 1]?.[0] ?? 'Menú', X + 14, Y + 21, { ...ink, w: 700 })
    vtIcon(ctx, 'x', X + WIDTH - 20, Y + 20, 16, D.tinta2)
    vtLine(ctx, X, Y + HEAD, X + WIDTH, Y + HEAD, { color: D.linea })
    for (const [row, { label, children }] of items.entries()) {
      const y = middleOf(row)
      if (row === selected) vtBox(ctx, X + 5, y - ROW / 2, WIDTH - 10, ROW, { r: 6, fill: D.acentoSuave })
      vtText(ctx, row + 1, X + 23, y + 1, { size: 15, color: D.tinta2, align: 'center' })
      vtText(ctx, label, X + 42, y + 1, { ...ink, color: row === selected ? D.acento : D.tinta })
      if (children) vtIcon(ctx, 'chevron-right', X + WIDTH - 20, y, 15, D.tinta2)
    }
  })
}
