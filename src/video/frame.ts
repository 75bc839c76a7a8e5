import type { FrameLocation, VideoScene } from './chapter.ts'
import { type Ctx, layer } from './kit/canvas.ts'
import { RAYOS, siteAddress, VIDEO_COLORS } from './kit/palette.ts'
import { vtBox } from './kit/shapes.ts'
import { vtMeasure, vtText, wrapLines } from './kit/text.ts'
import { vtClamp } from './kit/timing.ts'

const WIDTH = 1280
const HEIGHT = 720
/** Seconds in which a chapter comes and goes. */
const FADE = 0.35

const FRAME_COLORS = {
  bg: VIDEO_COLORS.bg,
  bg2: VIDEO_COLORS.bg2,
  orbe1: 'rgba(62,198,180,.13)',
  orbe0: 'rgba(62,198,180,0)',
  orbe2: 'rgba(242,165,65,.09)',
  orbe02: 'rgba(242,165,65,0)',
  grid: 'rgba(143,163,170,.09)',
  mut: VIDEO_COLORS.mut,
}
const RAINBOW_STOPS = RAYOS

/** Chapters whose failure has been logged: it comes again sixty times a second. */
const failed = new WeakSet<VideoScene>()

const prepared = new WeakSet<VideoScene['draw']>()

/** Fetches what the chapter's picture needs. Should that fail, it is drawn with what there is. */
export async function prepareChapter(chapter: VideoScene): Promise<void> {
  await chapter.prepare?.().catch(() => {})
  prepared.add(chapter.draw)
}

/** One whole frame, centred on a canvas of `w` × `h` pixels; `progress` is the fraction of the film that has run. */
export function paintFrame(
  ctx: Ctx,
  { i, bi, sc, lt }: FrameLocation,
  { w, h, progress, subtitulos }: { w: number; h: number; progress: number; subtitulos: boolean },
): void {
  const scale = Math.min(w / WIDTH, h / HEIGHT)
  if (!(scale > 0)) return
  const begin = () => {
    ctx.resetTransform()
    ctx.fillStyle = FRAME_COLORS.bg
    ctx.fillRect(0, 0, w, h)
    ctx.setTransform(scale, 0, 0, scale, (w - WIDTH * scale) / 2, (h - HEIGHT * scale) / 2)
    vtBackground(ctx, sc, lt)
  }
  begin()
  try {
    if (!sc.prepare || prepared.has(sc.draw))
      layer(ctx, vtClamp(Math.min(lt, sc.dur - lt) / FADE), () => sc.draw(ctx, lt / sc.dur, sc.k, lt))
  } catch (error) {
    if (!failed.has(sc)) console.error(`[video] capítulo ${i + 1}:`, error)
    failed.add(sc)
    // Drops the saved states and clips that the chapter left open; `reset()` is missing in older web views.
    ctx.canvas.setAttribute('width', String(ctx.canvas.width))
    begin()
  }
  if (!sc.sinPie) {
    const look = { size: 15, color: FRAME_COLORS.mut }
    vtText(ctx, `${i + 1}/${sc.k.total} · ${sc.ch}`, 1240, 703, { ...look, align: 'right' })
    vtText(ctx, ['Tavelo CAS', siteAddress()].filter(Boolean).join(' · '), 40, 703, look)
  }
  ctx.fillStyle = 'rgba(255,255,255,.06)'
  ctx.fillRect(0, 717, WIDTH, 3)
  ctx.fillStyle = rainbow(ctx.createLinearGradient(0, 0, WIDTH, 0))
  ctx.fillRect(0, 717, WIDTH * progress, 3)
  if (subtitulos) vtSubtitle(ctx, sc.beats[bi]!.t)
}

function vtBackground(ctx: Ctx, { arcoiris }: VideoScene, lt: number): void {
  const { backdrop, wash } = backdropsAt(ctx.getTransform().a)
  ctx.drawImage(backdrop, 0, 0, WIDTH, HEIGHT)
  if (arcoiris) layer(ctx, 0.07 + 0.02 * Math.sin(0.8 * lt), () => ctx.drawImage(wash, 0, 0, WIDTH, HEIGHT))
}

/** Two lines stay below y = 606. */
function vtSubtitle(ctx: Ctx, text: string): void {
  const size = 26
  const lineHeight = 33
  let lines = wrapLines(ctx, text, 1140, size)
  // Lines of like length are read faster than a full one and a stray word.
  if (lines.length === 2) {
    const even = wrapLines(ctx, text, Math.min(1140, vtMeasure(ctx, text, size) / 2 + 90), size)
    if (even.length === 2) lines = even
  }
  const w = Math.max(...lines.map((line) => vtMeasure(ctx, line, size))) + 44
  const h = lines.length * lineHeight + 14
  const top = Math.min(647, 687 - h / 2) - h / 2
  vtBox(ctx, (WIDTH - w) / 2, top, w, h, { fill: 'rgba(5,8,9,.84)' })
  for (const [i, line] of lines.entries()) {
    vtText(ctx, line, WIDTH / 2, top + 8 + (i + 0.5) * lineHeight, { size, align: 'center', color: '#fff' })
  }
}

let kept: { scale: number; backdrop: HTMLCanvasElement; wash: HTMLCanvasElement } | undefined

/** Gradients over the whole frame cost more than a chapter does, so they are painted once for each size. */
function backdropsAt(scale: number) {
  if (kept?.scale === scale) return kept
  const sheet = (paint: (ctx: Ctx) => void) => {
    const canvas = document.createElement('canvas')
    canvas.width = Math.ceil(WIDTH * scale)
    canvas.height = Math.ceil(HEIGHT * scale)
    const ctx = canvas.getContext('2d')!
    ctx.scale(canvas.width / WIDTH, canvas.height / HEIGHT)
    paint(ctx)
    return canvas
  }
  const wash = sheet((ctx) => {
    ctx.fillStyle = rainbow(ctx.createLinearGradient(0, HEIGHT, WIDTH, 0))
    ctx.fillRect(0, 0, WIDTH, HEIGHT)
  })
  kept = { scale, backdrop: sheet(paintBackdrop), wash }
  return kept
}

function paintBackdrop(ctx: Ctx) {
  const { bg, bg2, orbe1, orbe0, orbe2, orbe02, grid } = FRAME_COLORS
  for (const [gradient, from, to] of [
    [ctx.createLinearGradient(0, 0, 0, HEIGHT), bg2, bg],
    [ctx.createRadialGradient(1120, 40, 20, 1120, 40, 620), orbe1, orbe0],
    [ctx.createRadialGradient(140, 700, 20, 140, 700, 560), orbe2, orbe02],
  ] as const) {
    gradient.addColorStop(0, from)
    gradient.addColorStop(1, to)
    ctx.fillStyle = gradient
    ctx.fillRect(0, 0, WIDTH, HEIGHT)
  }
  ctx.fillStyle = grid
  for (let x = 16; x < WIDTH; x += 32) for (let y = 16; y < HEIGHT; y += 32) ctx.fillRect(x - 1, y - 1, 2, 2)
}

function rainbow(gradient: CanvasGradient): CanvasGradient {
  for (const [j, color] of RAINBOW_STOPS.entries())
    gradient.addColorStop(j / (RAINBOW_STOPS.length - 1), color)
  return gradient
}
