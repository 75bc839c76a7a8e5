// The last beat of the keypad lesson: from the library into an app and through its tabs, by keys alone.
import { allApps, app } from '../../kit/apps.ts'
import { type Ctx, layer, type Point, type Rect } from '../../kit/canvas.ts'
import { drawSuperKeyboard } from '../../kit/device/super-keyboard.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D } from '../../kit/palette.ts'
import { drawFormField, vtTabRow } from '../../kit/screen/controls.ts'
import { vtHomeScreen } from '../../kit/screen/home.ts'
import { vtDot, vtLine, vtPolygon } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import type { SceneTime } from '../../kit/timing.ts'

/**
 * Used for the route, for the steps and for the grid itself, so the selection lands on the right
 * tile whatever the number of columns.
 */
const COLUMNS = 4
/**
 * `n` counts from 1 and the place from 0. With four columns, place 6 takes two steps right and one
 * down: 2 + 4 = 6.
 */
const PLACE = app('trig').n - 1
/** The arrows that lead from the library's first tile to the app's. */
const ARROWS = [
  ...Array<string>(PLACE % COLUMNS).fill('right'),
  ...Array<string>(Math.floor(PLACE / COLUMNS)).fill('down'),
]
/**
 * Spreads the arrows evenly from 0.02 and keeps the last one before 0.21, ahead of ok at 0.22.
 * Three arrows fall at about 0.02, 0.08 and 0.15.
 */
const arrowAt = (i: number) => 0.02 + (0.19 * i) / ARROWS.length

/**
 * Names and times match by position. The effects are timed elsewhere and follow each press
 * closely: ok at 0.22 opens the app at 0.25, shift and alpha raise the panel at 0.35, esc at 0.49
 * sinks it at 0.5, and the two tabs change page at once.
 */
export const NAVIGATION_KEYS: [keys: string, at: number[]] = [
  `${ARROWS.join(' ')} ok shift alpha esc tab tab`,
  [...ARROWS.map((_, i) => arrowAt(i)), 0.22, 0.3, 0.34, 0.49, 0.68, 0.84],
]

const isOpen = (t: SceneTime) => t.after(4, 0.25)

/**
 * Uses the same test as drawNavigation, so the title changes together with the screen.
 */
export const navigationTitle = (t: SceneTime) => (isOpen(t) ? app('trig').nombre : 'Inicio')

/** For a screen 560 wide. */
export function drawNavigation(ctx: Ctx, rect: Rect, t: SceneTime): void {
  if (isOpen(t)) drawApp(ctx, rect, t)
  else drawTiles(ctx, rect, t)
}

function drawApp(ctx: Ctx, [x, y, w]: Rect, t: SceneTime) {
  layer(ctx, 1, () => {
    // Moves the origin to the screen's corner, which lets the pages use fixed coordinates.
    ctx.translate(x, y)
    // Each tab press adds one, giving 0, 1 and then 2, which is also the index into PAGES.
    const tab = Number(t.after(4, 0.68)) + Number(t.after(4, 0.84))
    vtTabRow(ctx, 8, 21, Object.values(app('trig').tabs), tab, { size: 16, max: w })
    vtLine(ctx, 0, 42, w, 42, { color: D.linea })
    PAGES[tab]!(ctx)
  })
}

/** Something for esc to close: the super keyboard rises over the keys in `rect`, and sinks again. */
export function drawRisingPanel(ctx: Ctx, rect: Rect, t: SceneTime): void {
  // The difference of two cues goes from 0 to 1 and back to 0.
  drawSuperKeyboard(ctx, rect, t.cue(4, 0.35, 0.04) - t.cue(4, 0.5, 0.04))
}

function drawTiles(ctx: Ctx, rect: Rect, t: SceneTime) {
  // Adds up the arrows already pressed: a right moves one tile, a down moves a whole row.
  const place = ARROWS.filter((_, i) => t.after(4, arrowAt(i))).reduce(
    (place, arrow) => place + (arrow === 'down' ? COLUMNS : 1),
    0,
  )
  vtHomeScreen(ctx, rect, 1, { columnas: COLUMNS, sel: allApps()[place]!.id })
}

const LABEL = { size: 18, color: D.tinta, align: 'center' } as const

/** The first three tabs, with the data that they open with. */
const PAGES = [drawTriangle, drawUnitCircle, drawAngle]

function drawTriangle(ctx: Ctx) {
  // Converts triangle units to pixels: 48 for each unit, from (90, 350), with y pointing up.
  const at = (x: number, y: number): Point => [90 + 48 * x, 350 - 48 * y]
  // The third corner lies 5 from the origin at 60°: (2.5, 4.33). Its distance to (8, 0) is √(30.25
  // + 18.75) = 7, so the drawing agrees with the sides 7, 5 and 8 in the fields.
  const corners = [at(0, 0), at(8, 0), at(2.5, 2.5 * Math.sqrt(3))]
  for (const [i, [side, length]] of Object.entries({ a: '7', b: '5', c: '8' }).entries())
    drawFormField(ctx, 20 + 178 * i, 66, `lado ${side}`, length, 164, 1, { mono: true })
  vtPolygon(ctx, corners, { fill: D.acentoSuave, stroke: D.acento, lw: 3 })
  for (const corner of corners) vtDot(ctx, ...corner, 6, { fill: D.acento })
  vtText(ctx, 'a = 7', ...at(5.8, 2.5), LABEL)
  vtText(ctx, 'b = 5', ...at(0.5, 2.4), LABEL)
  vtText(ctx, 'c = 8', ...at(4, -0.45), LABEL)
  vtText(ctx, '60°', ...at(0.85, 0.4), { ...LABEL, color: D.bueno })
}

function drawUnitCircle(ctx: Ctx) {
  const [cx, cy, r] = [250, 228, 140]
  // The point at 30°: the sine is one half, so it lies r / 2 above the centre, and the minus sign
  // is there because y grows downwards on the canvas. The labels below are fixed texts and must
  // match this angle.
  const [x, y] = [cx + r * Math.cos(Math.PI / 6), cy - r / 2]
  vtLine(ctx, cx - 170, cy, cx + 170, cy, { color: D.ejes })
  vtLine(ctx, cx, cy - 165, cx, cy + 165, { color: D.ejes })
  vtDot(ctx, cx, cy, r, { stroke: D.tinta })
  vtLine(ctx, cx, cy, x, cy, { color: D.curvas[1], w: 4 })
  vtLine(ctx, x, cy, x, y, { color: D.curvas[0], w: 4 })
  vtLine(ctx, cx, cy, x, y, { color: D.acento, w: 2.5 })
  vtDot(ctx, x, y, 7, { fill: D.acento })
  vtText(ctx, 'θ = 30°', cx + 62, cy + 20, { ...LABEL, color: D.acento })
  vtText(ctx, 'P = (0.866, 0.5)', x + 82, y - 14, LABEL)
}

function drawAngle(ctx: Ctx) {
  drawFormField(ctx, 20, 66, 'Ángulo', '210', 252, 1, { mono: true })
  drawFormField(ctx, 288, 66, 'Unidad', 'grados', 252)
  // The same angle in three notations, written out rather than computed: 210 / 180 = 7/6, hence
  // 7π/6. Changing the field above means changing all three.
  const rows = { Grados: '210°', DMS: "210°\\;0'\\;0''", Radianes: '\\frac{7\\pi}{6}' }
  for (const [i, [unit, value]] of Object.entries(rows).entries()) {
    const y = 170 + 76 * i
    vtText(ctx, unit, 28, y, { size: 20, color: D.tinta })
    vtDrawTex(ctx, value, 530, y + 7, { size: 26, color: D.tinta, align: 'right' })
    vtLine(ctx, 20, y + 38, 540, y + 38, { color: D.linea })
  }
}
