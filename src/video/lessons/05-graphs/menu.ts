import { type Ctx, layer, type Point } from '../../kit/canvas.ts'
import { vtIcon } from '../../kit/icons.ts'
import { DEVICE_COLORS as D } from '../../kit/palette.ts'
import { vtBox, vtLine } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtSpan } from '../../kit/timing.ts'

/** A list of the menu, and the entry that is picked from it at a fraction of the beat. " ▸" ends one that opens another. */
type Level = readonly [entries: readonly string[], pick: string, at: number]

/** The menu is opened, and walked list by list to an entry that closes it. */
export interface MenuWalk {
  beat: number
  opens: number
  levels: readonly Level[]
}

export const submenus = (names: readonly string[]): string[] => names.map((name) => `${name} ▸`)

const [X, Y, WIDTH, HEAD, ROW] = [744, 178, 410, 40, 29]
/** Of a chapter: how long a click is seen before it acts. */
const CLICK = 0.006

const bare = (entry: string) => entry.replace(' ▸', '')
const rowOf = ([entries, pick]: Level) => entries.map(bare).indexOf(pick)
const middleOf = (row: number) => Y + HEAD + 4 + (row + 0.5) * ROW

/** The pointer's clicks, the first of them on the menu's button. */
export function menuStops(t: SceneTime, { beat, opens, levels }: MenuWalk, button: Point) {
  return [
    [t.at(beat, opens), button, 1] as const,
    ...levels.map((level) => [t.at(beat, level[2]), [X + 0.86 * WIDTH, middleOf(rowOf(level))], 1] as const),
  ]
}

export function drawGraphMenu(ctx: Ctx, t: SceneTime, { beat, opens, levels }: MenuWalk) {
  const picked = (level: Level) => t.at(beat, level[2]) + CLICK
  const depth = levels.slice(0, -1).filter((level) => t.p >= picked(level)).length
  const level = levels[depth]!
  const selected = t.p >= picked(level) - 2 * CLICK ? rowOf(level) : 0
  const ink = { size: 16, color: D.tinta }
  layer(ctx, vtSpan(t.p, t.at(beat, opens) + CLICK, picked(levels.at(-1)!), CLICK / 2), () => {
    const height = HEAD + 8 + ROW * level[0].length
    vtBox(ctx, X, Y, WIDTH, height, { r: 10, fill: D.lcd, stroke: D.linea, lw: 1, sombra: 10 })
    vtText(ctx, levels[depth - 1]?.[1] ?? 'Menú', X + 14, Y + 21, { ...ink, w: 700 })
    vtIcon(ctx, 'x', X + WIDTH - 20, Y + 20, 16, D.tinta2)
    vtLine(ctx, X, Y + HEAD, X + WIDTH, Y + HEAD, { color: D.linea })
    for (const [row, entry] of level[0].entries()) {
      const y = middleOf(row)
      if (row === selected) vtBox(ctx, X + 5, y - ROW / 2, WIDTH - 10, ROW, { r: 6, fill: D.acentoSuave })
      vtText(ctx, row + 1, X + 23, y + 1, { size: 15, color: D.tinta2, align: 'center' })
      vtText(ctx, bare(entry), X + 42, y + 1, { ...ink, color: row === selected ? D.acento : D.tinta })
      if (entry !== bare(entry)) vtIcon(ctx, 'chevron-right', X + WIDTH - 20, y, 15, D.tinta2)
    }
  })
}
