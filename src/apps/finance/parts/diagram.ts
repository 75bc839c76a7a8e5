/*
 * Draws a timeline of cash flows on a canvas. `createCashFlowDiagram` holds the current timeline,
 * and its `draw` replaces that and repaints. Painting first chooses the periods that fit the
 * width, then turns the flows on those periods into scaled arrows. Lines and arrows come before
 * the labels, and each line is also reported to the label room.
 */
import { writeNumber } from '../../../engines/text/write-number.ts'
/** The cash-flow diagram: a time line, with an arrow up for what is received and down for what is paid. */
import { nxFormatNumber } from '../../../kit/frames/numeric/numeric-frame.ts'
import { labelRoom, writeLabel } from '../../../kit/plot/labels/labels.ts'
import { createSurface } from '../../../kit/plot/surface.ts'
import type { ThemeColors } from '../../../kit/plot/theme-colors.ts'
import { Viewport } from '../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type DecimalNumber, ZERO } from '../numbers/decimal.ts'
import { formatPlain } from '../numbers/format.ts'

export interface CashFlow {
  t: number
  amount: DecimalNumber
  label?: string
}

export interface Timeline {
  flows: CashFlow[]
  last: number
}

export function createCashFlowDiagram(label: string) {
  const canvas = h('canvas', { role: 'img', 'aria-label': label })
  const size = new Viewport({ width: 300, height: 150 })
  // Read by the painter each time it runs, so a later repaint shows the timeline set last.
  let timeline = EMPTY
  const surface = createSurface(canvas, size, (ctx, colors) => paint(ctx, colors, size, timeline), {
    least: [120, 90],
  })
  return {
    el: h('figure.plot.drawing.fi-diagram', {}, canvas),
    // Called without a timeline, it goes back to the bare axis.
    draw(shown = EMPTY) {
      timeline = shown
      surface.paint()
    },
  }
}

/** The flows of `count` payments from period `first` on; of a long series, only the two ends that a diagram can show. */
export function paymentFlows(
  first: number,
  count: number,
  amount: (index: number) => DecimalNumber,
  label?: string,
) {
  const length = Math.min(count, 400)
  return Array.from({ length }, (_, at): CashFlow => {
    // For 1000 payments, positions 0–199 keep their index and 200–399 become 800–999. Up to 400
    // payments, `count - length` is zero and nothing is skipped.
    const index = at < 200 ? at : count - length + at
    return { t: first + index, amount: amount(index), label }
  })
}

/** The periods from 0 to `last` that fit in a width; null stands for those left out in the middle. */
export function shownPeriods(last: number, width: number): (number | null)[] {
  // A width of 300 has room for 10 ticks, and there are never fewer than 6.
  const room = Math.max(6, Math.floor((width - 30) / 26))
  if (last < room) return Array.from({ length: last + 1 }, (_, t) => t)
  const gap = Math.ceil((room - 1) / 2)
  // With room for 10 and `last` = 30, the gap is at position 5, giving 0–4, null, 27–30.
  return Array.from({ length: room }, (_, at) => (at < gap ? at : at > gap ? last - (room - 1 - at) : null))
}

const EMPTY: Timeline = { flows: [], last: 1 }

function paint(
  ctx: CanvasRenderingContext2D,
  colors: ThemeColors,
  { width, height }: Viewport,
  timeline: Timeline,
) {
  // At least 1, so there are two ticks or more and `placeOf` does not divide by zero.
  const last = Math.max(1, Math.round(timeline.last))
  const periods = shownPeriods(last, width)
  const axis = height / 2 + 4
  // Takes a tick's position on the axis, not its period: at width 300 with ten ticks, the first
  // stands at 18 and the last at 282.
  const placeOf = (tick: number) => 18 + (tick * (width - 36)) / (periods.length - 1)
  line(ctx, 12, axis, width - 12, axis, colors.axis, 1.5)
  for (const [tick, t] of periods.entries()) {
    if (t !== null) line(ctx, placeOf(tick), axis - 3, placeOf(tick), axis + 3, colors.axis, 1.5)
  }
  // The 26 pixels taken off the full length leave space for the amounts beyond the tips.
  const arrows = placeArrows(timeline.flows, periods, placeOf, height / 2 - 26)
  for (const { x, rise } of arrows) drawArrow(ctx, x, axis, rise, rise > 0 ? colors.good : colors.bad)

  const look = { size: 10, weight: 500, mono: true, color: colors.label, side: [0, 0], gap: 0 } as const
  let payments = 0
  for (const { x, rise, label, amount } of arrows) {
    // The counter rises only for flows labelled PMT, so the first keeps its label and the later
    // ones count as repeated. It is also used below to decide on the note.
    const isRepeated = label === 'PMT' && payments++ > 0
    // From eight arrows on, repeated payments go without an amount.
    if (isRepeated && arrows.length >= 8) continue
    const number = formatFlowAmount(amount)
    writeLabel(ctx, {
      ...look,
      text: `${(!isRepeated && label) || ''} ${number}`.trim(),
      at: [x, axis - rise],
      side: [0, -Math.sign(rise)],
      gap: 4,
      reach: 11,
      weight: 600,
      color: rise > 0 ? colors.good : colors.bad,
      // Repeated payments take what room is left.
      minor: isRepeated,
    })
  }
  for (const [tick, t] of [...periods.entries()].reverse()) {
    // A number stands on the side that its arrows leave free.
    const isAbove = t === null || arrows.some((arrow) => arrow.t === t && arrow.rise < 0)
    const at = [placeOf(tick), axis + (isAbove ? -10 : 11)] as const
    writeLabel(ctx, { ...look, text: t === null ? '…' : nxFormatNumber(t), at, reach: 0 })
  }
  // The note needs both a gap in the axis and at least one PMT among the arrows drawn.
  if (periods.includes(null) && payments) {
    const text = `${nxFormatNumber(last)} periodos (centro comprimido)`
    // At the top, or where the arrow of a loan leaves room.
    const at = [9, height - 8].flatMap((y) => [4, width - 4].map((x) => [x, y] as const))
    writeLabel(ctx, { ...look, text, at, mono: false, color: colors.muted, minor: true })
  }
}

/** `rise` is an arrow's length in pixels, negative downwards. Those of one period stand side by side. */
function placeArrows(
  flows: CashFlow[],
  periods: (number | null)[],
  placeOf: (tick: number) => number,
  full: number,
) {
  // Taken over all the flows, even those in the gap. It is zero only when no flow has an amount,
  // and then `shown` is empty and nothing is divided by it.
  const largest = flows.reduce((most, { amount }) => (amount.abs().gt(most) ? amount.abs() : most), ZERO)
  const shown = flows.filter(({ t, amount }) => periods.includes(t) && !amount.isZero())
  return shown.map((flow) => {
    const together = shown.filter(({ t }) => t === flow.t)
    // Even the smallest flow gets 12 pixels: with a full length of 49, an amount of 1 beside 1000
    // would otherwise vanish.
    const length = Math.max(12, flow.amount.abs().div(largest).toNumber() * full)
    // Arrows of one period are spread 7 pixels apart around its tick: two stand at −3.5 and +3.5,
    // three at −7, 0 and +7.
    const x = placeOf(periods.indexOf(flow.t)) + (together.indexOf(flow) - (together.length - 1) / 2) * 7
    return { ...flow, x, rise: flow.amount.isNeg() ? -length : length }
  })
}

function drawArrow(ctx: CanvasRenderingContext2D, x: number, axis: number, rise: number, colour: string) {
  // Canvas y grows downwards, so a positive rise ends above the axis. `back` points from the tip
  // towards the axis, which lets the same code draw both directions.
  const [end, back] = [axis - rise, Math.sign(rise)]
  // The shaft stops 4 pixels short of the end, under the head, so its width does not blunt the
  // tip.
  line(ctx, x, axis, x, end + 4 * back, colour, 2)
  ctx.beginPath()
  ctx.moveTo(x, end - back)
  ctx.lineTo(x - 4, end + 6 * back)
  ctx.lineTo(x + 4, end + 6 * back)
  ctx.fillStyle = colour
  ctx.fill()
}

function line(
  ctx: CanvasRenderingContext2D,
  x0: number,
  y0: number,
  x1: number,
  y1: number,
  colour: string,
  width: number,
) {
  ctx.beginPath()
  ctx.moveTo(x0, y0)
  ctx.lineTo(x1, y1)
  ctx.strokeStyle = colour
  ctx.lineWidth = width
  ctx.stroke()
  labelRoom(ctx)?.line([x0, y0], [x1, y1])
}

/**
 * Chosen by the decimal exponent, largest first: 1234567 becomes 1.23 M, 12345.6 loses its
 * decimals, and smaller amounts keep up to two.
 */
function formatFlowAmount(amount: DecimalNumber): string {
  if (amount.e >= 12) return writeNumber(amount, 3).text
  if (amount.e >= 6) return `${formatPlain(amount.div(1e6), 2)} M`
  return formatPlain(amount, amount.e >= 4 ? 0 : 2)
}
