/*
 * Draws a searchable keyboard of formula templates that slides up from below. It is laid out at a
 * fixed width and scaled into the caller's rectangle, so the positions it returns are in that
 * fixed width's units. The query decides the middle part: when empty, the tab's page shows,
 * sliding over from the previous one; otherwise the matches replace it and no tab is marked. Keys
 * in pages and in results share one painter, which fits each formula to its key.
 */
import { SUPER_KEYBOARD, type SuperKeyboardKey } from '../../../shell/super-keyboard/keys.ts'
import { searchSuperKeys } from '../../../shell/super-keyboard/search.ts'
import { type Ctx, clipped, layer, type Rect, vtRectCenter, vtScaledView } from '../canvas.ts'
import { vtDrawTex, vtMeasureTex } from '../math/draw.ts'
import { DEVICE_COLORS as D } from '../palette.ts'
import { drawCaret, rowOf } from '../screen/controls.ts'
import { vtBox } from '../shapes.ts'
import { vtText, vtTextBlock } from '../text.ts'
import { type StepState, vtClamp, vtEase, vtLerp } from '../timing.ts'
import { vtKey } from './keys.ts'

export interface SuperKeyboardState {
  /** By the tabs' ids. */
  tab: StepState<string>
  query: string
  /** While the search field has the caret: the seconds by which it blinks. */
  caret?: number | undefined
}

/**
 * A tab change already finished, so no page is sliding.
 */
const JUST_OPENED: SuperKeyboardState = { tab: { v: 'basico', prev: 'basico', p: 1 }, query: '' }

const TABS = [{ id: 'favoritas', icon: '★', name: 'Favoritas' }, ...SUPER_KEYBOARD]
const FOOT = ['★', '◀', '▶', '␣', '⌫', 'esc', 'enter']
const WIDTH = 480
const COLUMNS = 6
const KEY_HEIGHT = 48
const GAP = 6

/** A key's template as a formula, with a box in each gap. */
export const capOf = ({ latex }: SuperKeyboardKey): string => latex.replace(/#[0?@]/g, '□')

/**
 * The super keyboard rises into `rect` as `open` goes to 1. Returns its search field, its tabs, the first key found and
 * the key that closes it, from the corner of a `rect` 480 wide; nothing while it is shut.
 */
export function drawSuperKeyboard(ctx: Ctx, rect: Rect, open: number, state = JUST_OPENED) {
  let hits: ReturnType<typeof drawPanel> | undefined
  // Opacity is full from an eighth of the way, so the rest of the rise is seen as movement.
  layer(ctx, 8 * open, () =>
    vtScaledView(ctx, rect, WIDTH, (ctx, panel) => {
      // Only the drawing is shifted: the positions returned are those of the panel at rest, even
      // while it rises.
      ctx.translate(0, (1 - open) * panel[3])
      hits = drawPanel(ctx, panel, state)
    }),
  )
  return hits
}

function drawPanel(ctx: Ctx, [x, y, w, h]: Rect, { tab, query, caret }: SuperKeyboardState) {
  vtBox(ctx, x, y, w, h, { r: 16, grad: [D.cuerpo, D.cuerpo2], stroke: D.borde, lw: 1 })
  const search: Rect = [x + 12, y + 12, w - 24, 36]
  vtBox(ctx, ...search, { r: 9, fill: D.lcd })
  const look = { size: 18, w: 400, color: query ? D.tinta : D.tinta2 }
  const written = vtText(ctx, query || 'Buscar símbolo o función', x + 24, y + 31, look)
  // With no query the caret stands at the start of the field, not after the placeholder.
  if (caret) drawCaret(ctx, x + 23 + (query ? written + 2 : 0), y + 30, 20, caret)

  const tabs = drawTabs(ctx, [x + 12, y + 56, w - 24, 36], tab, !query)
  // The page ends 58 above the panel's bottom, 8 clear of the foot keys.
  const page: Rect = [x + 12, y + 100, w - 24, h - 158]
  clipped(ctx, page, () => {
    if (query) return drawFound(ctx, page, query)
    const q = vtEase(tab.p)
    // The pages take turns instead of overlapping: the old one is gone at q = 0.5, where the new
    // one starts to appear. At 0.25 the old page is at half opacity, 22.5 to the left.
    layer(ctx, 1 - 2 * q, () => drawPage(ctx, page, tab.prev, -90 * q))
    layer(ctx, 2 * q - 1, () => drawPage(ctx, page, tab.v, 90 * (1 - q)))
  })

  const step = (w - 24 + GAP) / FOOT.length
  const foot = FOOT.map((label, i): Rect => {
    const rect: Rect = [x + 12 + i * step, y + h - 50, step - GAP, 38]
    // The arrows take the d-pad's ids so that the key painter draws arrowheads instead of these
    // characters.
    const id = { '◀': 'left', '▶': 'right' }[label] ?? label
    vtKey(ctx, { id, label, kind: label === 'enter' ? 'enter' : 'sys', main: {} }, rect)
    return rect
  })
  return { search, tabs, found: foundAt(page, 0), close: foot[FOOT.indexOf('esc')]! }
}

/** The row scrolls to keep the chosen tab in its middle. Returns where each tab stands now. */
function drawTabs(ctx: Ctx, rect: Rect, tab: StepState<string>, marked: boolean) {
  const [x, y, w, h] = rect
  const labels = TABS.map(({ icon, name }) => `${icon}  ${name}`)
  const row = rowOf(ctx, x, y + h / 2, labels, 16, 1.4, 2)
  const placeOf = (id: string) => row[TABS.findIndex((tab) => tab.id === id)]!
  const [lastLeft, , lastWidth] = row.at(-1)!
  // Centres the tab but stops at the row's ends. In a view 456 wide, a tab centred at 600 in a row
  // 1000 long scrolls by 372, and the limit is 544.
  const scrollTo = (id: string) =>
    vtClamp(vtRectCenter(placeOf(id))[0] - x - w / 2, 0, lastLeft + lastWidth - x - w)
  const scroll = vtLerp(scrollTo(tab.prev), scrollTo(tab.v), vtEase(tab.p))
  clipped(ctx, rect, () => {
    for (const [i, [left, top, width, height]] of row.entries()) {
      const on = marked && TABS[i]!.id === tab.v
      if (on) vtBox(ctx, left - scroll, top, width, height, { r: 15, fill: D.lcd })
      const ink = on ? D.acento : D.tintaCuerpo
      vtText(ctx, labels[i]!, left - scroll + width / 2, y + h / 2 + 1, {
        size: 16,
        color: ink,
        align: 'center',
      })
    }
  })
  // Uses the scroll of this instant, so a tab far from the chosen one may be placed outside the
  // visible row.
  return (id: string): Rect => {
    const [left, ...rest] = placeOf(id)
    return [left - scroll, ...rest]
  }
}

/**
 * The id must be that of a tab in `SUPER_KEYBOARD`, since the lookup has no fallback.
 */
function drawPage(ctx: Ctx, [x, y, w, h]: Rect, id: string, slide: number) {
  const step = (w + GAP) / COLUMNS
  let top = y
  for (const { title, keys } of SUPER_KEYBOARD.find((tab) => tab.id === id)!.sections) {
    vtText(ctx, title, x + slide + 2, top + 11, { size: 15, w: 600, color: D.tintaCuerpo })
    top += 26
    let column = 0
    for (const key of keys) {
      const span = key.wide ? 2 : 1
      // A wide key that meets only one free column starts a new row and leaves that cell empty.
      if (column + span > COLUMNS) [column, top] = [0, top + KEY_HEIGHT + GAP]
      // Rows only go down, so the first one below the page ends the whole drawing, later sections
      // included.
      if (top > y + h) return
      drawTemplateKey(ctx, key, [x + slide + column * step, top, span * step - GAP, KEY_HEIGHT])
      column += span
    }
    top += KEY_HEIGHT + GAP
  }
}

/**
 * Also gives the first result's place to the hit map, so drawing and pointing agree.
 */
const foundAt = ([x, y, w]: Rect, place: number): Rect => [x + 6, y + 6 + place * 60, w - 12, 54]

function drawFound(ctx: Ctx, page: Rect, query: string) {
  for (const [i, key] of searchSuperKeys(query).slice(0, 5).entries()) {
    const [x, y, w, h] = foundAt(page, i)
    vtBox(ctx, x, y, w, h, { r: 9, fill: D.tNum })
    drawTemplateKey(ctx, key, [x, y, 140, h])
    vtTextBlock(ctx, key.name.split(',')[0]!, x + 150, y + h / 2 + 1, w - 160, {
      size: 17,
      color: D.tNumTinta,
    })
  }
}

function drawTemplateKey(ctx: Ctx, key: SuperKeyboardKey, rect: Rect) {
  const cap = capOf(key)
  const em = vtMeasureTex(ctx, cap, 1)
  // Measured at size 1, the formula's extent divides the room directly: 4 wide in a key of 71
  // gives 61 / 4 = 15.25. Short ones stop at 21.
  const size = Math.min(21, (rect[2] - 10) / em.w, (rect[3] - 6) / (em.asc + em.desc))
  const [x, y] = vtRectCenter(rect)
  vtBox(ctx, ...rect, { r: 9, fill: D.tNum })
  // Moves the baseline so that the formula's box is centred: with 0.8 above, 0.2 below and size
  // 20, it lies 6 under the middle.
  vtDrawTex(ctx, cap, x, y + (size * (em.asc - em.desc)) / 2, { size, color: D.tNumTinta, align: 'center' })
}
