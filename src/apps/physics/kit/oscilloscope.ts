import {
  axisScale,
  formatDecimal,
  formatEngineering,
} from '../../../domain/physics/electricity/electric-values.ts'
import { clamp } from '../../../engines/numeric/clamp.ts'
import { drawHaloText, plotFont } from '../../../kit/plot/painters/texts.ts'
import { createSurface } from '../../../kit/plot/surface.ts'
import { type ThemeColors, withAlpha } from '../../../kit/plot/theme-colors.ts'
import { niceStep } from '../../../kit/plot/ticks.ts'
import { Viewport } from '../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

/** A value v is drawn v/div + pos divisions above the centre line. */
export interface ScopeScale {
  div: number
  pos: number
}

/** Samples, with the least and the greatest value since the one before. NaN breaks the trace; an infinity is a spike. */
export type ScopeTrace = Record<'value' | 'lo' | 'hi', Float64Array>

export interface ScopeChannel {
  /** As in CH1. */
  n: number
  name: string
  unit: string
  /** Which of the theme's six colours, from 0. */
  tone: number
  scale: ScopeScale
  trace: ScopeTrace
  /** The sweep before, which fades ahead of the beam. */
  previous?: ScopeTrace
  /** Drawn whole, in dashes. */
  ghost?: ScopeTrace
  /** For each sample: 1 gets an amber band, 2 a red one. */
  lim?: Uint8Array
}

export interface ScopeData {
  /** The first has its scale on the left; the first other one whose scale differs, on the right. */
  channels: ScopeChannel[]
  /** Seconds in each of the ten divisions. */
  tdiv: number
  header: string
}

/**
 * Around zero where the swing shows there, or there is next to none; else the range fills the screen and its middle is
 * moved to the centre. Give the `swing` of the liveliest trace where several share the scale: two flat ones that lie
 * close together are no ripple to look into.
 */
export function computeScopeScale(lo: number, hi: number, swing = hi - lo): ScopeScale {
  const size = Math.max(-lo, hi)
  if (!(size > 0 && size < 1e300)) return { div: 1, pos: 0 }
  const centred = niceStep(size / 3.6).step
  if (hi - lo >= 1.5 * centred || swing <= 1e-4 * size) return { div: centred, pos: 0 }
  const div = niceStep((hi - lo) / 5).step
  return { div, pos: -Math.round((lo + hi) / 2 / div) }
}

/** The first of 1, 2, 5, 10… that holds the wanted time, and then `zoom` steps further along. */
export function scopeTimeDivision(wanted: number, zoom: number): number {
  const { mantissa, exp } = niceStep(wanted * (1 - 1e-9))
  const at = 3 * exp + [1, 2, 5].indexOf(mantissa) + zoom
  return Number(`${[1, 2, 5][((at % 3) + 3) % 3]}e${Math.floor(at / 3)}`)
}

/** `show` draws the data with the beam so far along, from 0 to 1. */
export function createOscilloscope(label: string) {
  const canvas = h('canvas', { role: 'img', 'aria-label': label })
  const view = new Viewport({ width: 300, height: 210 })
  let shown: { data: ScopeData; progress: number } | undefined
  const surface = createSurface(canvas, view, (ctx, colors) =>
    paint(ctx, colors, view, shown?.data, shown?.progress ?? 1),
  )
  return {
    el: h('.plot.ph-scope', {}, canvas),
    show(data: ScopeData | undefined, progress: number) {
      shown = data && { data, progress }
      surface.paint()
    },
    destroy: surface.dispose,
  }
}

function paint(
  ctx: CanvasRenderingContext2D,
  colors: ThemeColors,
  size: Viewport,
  data: ScopeData | undefined,
  progress: number,
) {
  /** Beside the controls, on a phone. */
  const isNarrow = size.width < 240
  const [main, ...others] = data?.channels ?? []
  const differs = ({ scale, unit }: ScopeChannel) =>
    unit !== main!.unit || scale.div !== main!.scale.div || scale.pos !== main!.scale.pos
  const second = isNarrow ? undefined : others.find(differs)
  ctx.font = plotFont(colors, 10.5, 600)
  const roomFor = (channel: ScopeChannel) =>
    Math.max(
      isNarrow ? 0 : 42,
      10 + Math.max(...[-4, 4].map((i) => ctx.measureText(levelText(channel, i)).width)),
    )
  const [left, top] = [main ? roomFor(main) : 42, 22]
  const [width, height] = [size.width - left - (second ? roomFor(second) : 12), size.height - top - 34]
  const screen = { left, top, width, height }
  drawGraticule(ctx, colors, screen)
  if (!data) return
  drawTraces(ctx, colors, screen, data.channels.toReversed(), progress)

  const write = (text: string, x: number, y: number, align: CanvasTextAlign, color: string, weight = 500) => {
    ctx.font = plotFont(colors, 10.5, weight)
    Object.assign(ctx, { textAlign: align, textBaseline: 'middle', fillStyle: color, lineWidth: 3 })
    drawHaloText(ctx, text, x, y, colors.bg)
  }
  const grounds: number[] = []
  for (const { n, scale, tone } of data.channels.toSorted((one, other) => one.n - other.n)) {
    const y = heightOf(screen, clamp(scale.pos, -3.7, 3.3)) - 7
    const before = grounds.filter((taken) => Math.abs(taken - y) < 10).length
    grounds.push(y)
    const mark = scale.pos > 4 ? '▲' : scale.pos < -4 ? '▼' : '▸'
    write(n + mark, left + 2 + 16 * before, y, 'left', colors.series[tone]!, 700)
  }
  for (const [channel, x, edge, towards, away] of [
    [main, left - 5, 4, 'right', 'left'],
    [second, left + width + 5, size.width - 4, 'left', 'right'],
  ] as const) {
    if (!channel) continue
    const color = colors.series[channel.tone]!
    for (let i = -4; i <= 4; i += height > 200 ? 1 : 2)
      write(levelText(channel, i), x, heightOf(screen, i), towards, color, 600)
    write(`${channel.name} (${scaleUnit(channel).u})`, edge, 9, away, color, 700)
  }
  const time = axisScale(10 * data.tdiv, 's')
  for (let i = 0; i <= 10; i += width > 360 ? 1 : isNarrow ? 5 : 2) {
    const x = left + (i * width) / 10
    write(formatDecimal((i * data.tdiv) / time.f), x, top + height + 11, 'center', colors.muted)
  }
  const division = `${formatEngineering(data.tdiv, 's')}/div`
  const legend = isNarrow ? division : `t (${time.u}) · ${division}`
  write(legend, left + width, size.height - 8, 'right', colors.muted)
  if (!isNarrow) write(data.header, size.width / 2, 9, 'center', colors.muted)
}

/** Where the graticule lies, in pixels. */
type Screen = Record<'left' | 'top' | 'width' | 'height', number>

const heightOf = ({ top, height }: Screen, divisions: number) => top + height / 2 - (divisions * height) / 8

function drawTraces(
  ctx: CanvasRenderingContext2D,
  colors: ThemeColors,
  screen: Screen,
  channels: readonly ScopeChannel[],
  progress: number,
) {
  const { left, top, width, height } = screen
  ctx.save()
  ctx.beginPath()
  ctx.rect(left, top, width, height)
  ctx.clip()
  Object.assign(ctx, { lineJoin: 'round', lineCap: 'round' })
  for (const { scale, tone, trace, previous, ghost, lim } of channels) {
    const [color, last] = [colors.series[tone]!, trace.value.length - 1]
    const beam = Math.round(progress * last)
    const xOf = (k: number) => left + (k * width) / last
    const yOf = (value: number) => heightOf(screen, clamp(value / scale.div + scale.pos, -4.1, 4.1))
    const line = (samples: ScopeTrace, from: number, to: number, stroke: string, lineWidth: number) => {
      tracePath(ctx, samples, from, to, xOf, yOf)
      Object.assign(ctx, { strokeStyle: stroke, lineWidth }).stroke()
    }
    ctx.setLineDash([5, 4])
    if (ghost) line(ghost, 0, last, withAlpha(color, 0.55), 1.4)
    ctx.setLineDash([])
    if (previous && beam < last) line(previous, beam, last, withAlpha(color, 0.22), 1.8)
    for (let from = 0, to = 0; lim && from <= beam; from = ++to) {
      while (to < beam && lim[to + 1] === lim[from]) to++
      const band = withAlpha(lim[from] === 2 ? colors.bad : colors.warn, 0.45)
      if (lim[from]) line(trace, Math.max(0, from - 1), to, band, 7)
    }
    line(trace, 0, beam, color, 2.1)
    if (beam === last) continue
    ctx.beginPath()
    ctx.arc(xOf(beam), yOf(trace.value[beam]!), 4.2, 0, 2 * Math.PI)
    ctx.fillStyle = colors.bg
    ctx.fill()
    ctx.stroke()
  }
  ctx.restore()
}

const scaleUnit = ({ scale, unit }: ScopeChannel) => axisScale((4 + Math.abs(scale.pos)) * scale.div, unit)

/** The value at a division, with all the digits that part it from its neighbours. */
function levelText(channel: ScopeChannel, i: number): string {
  const { div, pos } = channel.scale
  const digits = 3 + Math.ceil(Math.log10(4 + Math.abs(pos)))
  return formatDecimal(((i - pos) * div) / scaleUnit(channel).f, digits)
}

/** What happens between two samples is drawn as the band that it covers. */
function tracePath(
  ctx: CanvasRenderingContext2D,
  { value, lo, hi }: ScopeTrace,
  from: number,
  to: number,
  xOf: (k: number) => number,
  yOf: (value: number) => number,
) {
  ctx.beginPath()
  for (let k = from, before = Number.NaN; k <= to; k++) {
    const [x, y, bottom, top] = [xOf(k), yOf(value[k]!), yOf(lo[k]!), yOf(hi[k]!)]
    if (Number.isNaN(before)) ctx.moveTo(x, y)
    if (bottom > Math.max(y, before) + 0.5) ctx.lineTo(x, bottom)
    if (top < Math.min(y, before) - 0.5) ctx.lineTo(x, top)
    ctx.lineTo(x, y)
    before = y
  }
}

function drawGraticule(
  ctx: CanvasRenderingContext2D,
  { ink }: ThemeColors,
  { left, top, width, height }: Screen,
) {
  ctx.beginPath()
  ctx.roundRect(left, top, width, height, 6)
  Object.assign(ctx, { fillStyle: withAlpha(ink, 0.04), strokeStyle: withAlpha(ink, 0.35), lineWidth: 1.2 })
  ctx.fill()
  ctx.stroke()
  // A mark at every fifth of a division: a line at the whole ones, else a tick on the centre line.
  for (let i = 1; i < 50; i++) {
    ctx.fillStyle = withAlpha(ink, i % 5 || i === 25 ? 0.3 : 0.1)
    ctx.fillRect(
      Math.round(left + (i * width) / 50),
      i % 5 ? top + height / 2 - 3 : top,
      1,
      i % 5 ? 6 : height,
    )
  }
  // On a low screen the ticks would run into each other.
  const step = height < 120 ? 5 : 1
  for (let i = step; i < 40; i += step) {
    ctx.fillStyle = withAlpha(ink, i % 5 || i === 20 ? 0.3 : 0.1)
    ctx.fillRect(
      i % 5 ? left + width / 2 - 3 : left,
      Math.round(top + (i * height) / 40),
      i % 5 ? 6 : width,
      1,
    )
  }
}
