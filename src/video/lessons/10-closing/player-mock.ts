// The film's own player, as a picture inside the film.
import { ChevronUp, Maximize2, Minimize2 } from 'lucide'
import { formatFilmTime } from '../../../shell/panels/tutorial.ts'
import { type Ctx, clipped, type Rect } from '../../kit/canvas.ts'
import { drawLogoBeam } from '../../kit/figures/prism.ts'
import { drawIconRow, type Icon, vtIcon } from '../../kit/icons.ts'
import { VIDEO_COLORS as V, withAlpha } from '../../kit/palette.ts'
import { vtBox } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import type { SceneTime } from '../../kit/timing.ts'
import type { PlayerMode } from '../../player/header.ts'

/** The buttons of the header, from the right. */
const BUTTONS: Record<PlayerMode, Icon[]> = {
  grande: ['x', Minimize2, 'list-video'],
  mini: ['x', Maximize2, 'chevron-down', 'pause'],
  barra: ['x', Maximize2, ChevronUp, 'pause'],
}

/**
 * Lays everything out from `rect`, so the caller can resize the player from frame to frame. The
 * mode decides what is drawn inside and isn't derived from the size, so the caller has to change
 * both together.
 */
export function drawPlayerMock(ctx: Ctx, rect: Rect, t: SceneTime, mode: PlayerMode): void {
  const [x, y, w, h] = rect
  const big = mode === 'grande'
  vtBox(ctx, ...rect, { r: 14, fill: V.panel2, stroke: big ? V.linea : V.acento, lw: 1.5 })
  if (big) vtIcon(ctx, 'clapperboard', x + 24, y + 23, 20, V.acento)
  // The small forms have no chapter list, so their title names the current chapter instead of the
  // film.
  const title = big ? 'Video tutorial · Tavelo CAS' : `${t.k.n}. ${t.k.ch}`
  vtText(ctx, title, x + (big ? 44 : 14), y + 24, { size: 16, w: 600, max: w - 150 })
  // The negative step lays the icons out leftwards from the right edge, so the cross keeps its
  // corner in all three modes.
  drawIconRow(ctx, BUTTONS[mode], x + w - 24, y + 23, -30, 18, V.mut)
  // The bar leaves here, before the picture and the track, for which its height has no room.
  if (mode === 'barra') {
    vtText(ctx, '…y la narración sigue.', x + w / 2, y + h - 22, { size: 16, color: V.mut, align: 'center' })
    return
  }
  const width = big ? 0.62 * w : w - 20
  // 46 units go to the header; the rest of the deduction, 44 at full size or 24 in the corner,
  // leaves room for the controls or the bare track.
  drawPicture(ctx, [x + 10, y + 46, width, h - (big ? 90 : 70)])
  if (big) {
    drawControls(ctx, x + 10, y + h - 22, width, t)
    drawChapters(ctx, [x + width + 20, y + 46, w - width - 30, h - 56], t)
  } else drawTrack(ctx, x + 12, y + h - 12, w - 24, t)
}

function drawPicture(ctx: Ctx, rect: Rect) {
  const [x, y, w, h] = rect
  // Limited by height and width alike, so that the prism fits both the wide and the narrow
  // picture.
  const size = Math.min(0.5 * h, 0.3 * w)
  vtBox(ctx, ...rect, { r: 6, fill: V.bg })
  clipped(ctx, rect, () =>
    drawLogoBeam(ctx, x + 0.35 * w, y + 0.55 * h, size, 1, 1, (ray) => [
      x + w,
      y + 0.55 * h + (0.22 * ray - 0.5) * size,
    ]),
  )
}

function drawControls(ctx: Ctx, x: number, y: number, w: number, t: SceneTime) {
  drawIconRow(ctx, ['skip-back', 'pause', 'skip-forward'], x + 16, y, 30, 18)
  drawTrack(ctx, x + 104, y, w - 240, t)
  vtText(ctx, '1×', x + w - 110, y + 1, { size: 16, align: 'center' })
  drawIconRow(ctx, ['volume-2', 'captions', Maximize2], x + w - 76, y, 30, 18)
}

function drawTrack(ctx: Ctx, x: number, y: number, w: number, { p, k }: SceneTime) {
  vtBox(ctx, x, y - 2, w, 4, { fill: V.linea })
  // Chapters count as equally long: halfway through chapter 3 of 10, the bar is filled to (3 - 1 +
  // 0.5) / 10, a quarter.
  vtBox(ctx, x, y - 2, (w * (k.n - 1 + p)) / k.total, 4, { fill: V.acento })
}

/** As many of the last chapters as there is room for. */
function drawChapters(ctx: Ctx, [x, y, w, h]: Rect, { k }: SceneTime) {
  vtText(ctx, 'Capítulos', x + 8, y + 14, { size: 16, w: 600 })
  // One row's height is set aside for the heading: a height of 278 gives floor(7.18), the last 7
  // chapters. The height must be at least 68, since a count of zero would make `slice` return the
  // whole list.
  for (const [i, { n, ch, inicio }] of k
    .capitulos()
    .slice(-Math.floor(h / 34 - 1))
    .entries()) {
    const top = y + 34 * (i + 1)
    const look = { size: 15, color: ch === k.ch ? V.acento : V.mut }
    // The current chapter is recognised by its title, so titles have to be distinct for a single
    // row to light up.
    if (ch === k.ch) vtBox(ctx, x, top, w, 32, { r: 8, fill: withAlpha(V.acento, 0.16) })
    vtText(ctx, n, x + 24, top + 17, { ...look, align: 'right' })
    vtText(ctx, ch, x + 34, top + 17, { ...look, max: w - 92 })
    vtText(ctx, formatFilmTime(inicio), x + w - 6, top + 17, { ...look, align: 'right' })
  }
}
