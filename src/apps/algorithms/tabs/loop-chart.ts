import { createSurface } from '../../../kit/plot/surface.ts'
import type { ThemeColors } from '../../../kit/plot/theme-colors.ts'
import { Viewport } from '../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

/** One column of a loop's table, row by row. */
export interface Series {
  values: (number | null)[]
  current: number
  /** What the rows are called under the axis. */
  across: string
}

/** A small chart that follows its size and the theme by itself. */
export function createLoopChart() {
  const canvas = h('canvas', { role: 'img' })
  const size = new Viewport({ width: 200, height: 100 })
  let series: Series | undefined
  const surface = createSurface(canvas, size, (ctx, colors) => series && paint(ctx, colors, size, series), {
    least: [60, 40],
  })
  return {
    el: h('.alg-chart', {}, canvas),
    show(next: Series, label: string) {
      series = next
      canvas.ariaLabel = label
      surface.resize()
      surface.redraw()
    },
  }
}

const MOST_DOTS = 60

/** Between the axes and the first point, so that its ring keeps clear of their labels. */
const CLEARANCE = 8

function paint(
  ctx: CanvasRenderingContext2D,
  colors: ThemeColors,
  { width, height }: Viewport,
  { values, current, across }: Series,
): void {
  const numbers = values.filter((value) => value !== null)
  let [low, high] = [Math.min(...numbers), Math.max(...numbers)]
  const widening = low < high ? 0 : Math.abs(low) / 10 || 1
  low -= widening
  high += widening
  const labels = endLabels(low, high)
  ctx.font = `${9.5 * colors.textScale}px ${colors.mono}`
  const left = 8 + Math.max(...labels.map((label) => ctx.measureText(label).width))
  const [right, top, bottom] = [width - 10, 8, height - 8 - 10 * colors.textScale]
  const [first, lowest] = [left + CLEARANCE, bottom - CLEARANCE]
  const x = (k: number) => first + (values.length > 1 ? k / (values.length - 1) : 0.5) * (right - first)
  const y = (value: number) => lowest - ((value - low) / (high - low)) * (lowest - top)
  const stroke = (color: string, lineWidth: number, trace: () => void, dashes: number[] = []) => {
    Object.assign(ctx, { strokeStyle: color, lineWidth, lineJoin: 'round' }).setLineDash(dashes)
    ctx.beginPath()
    trace()
    ctx.stroke()
  }
  const through =
    (...points: [number, number][]) =>
    () => {
      for (const point of points) ctx.lineTo(...point)
    }

  stroke(colors.axis, 1, through([left, top], [left, bottom], [right, bottom]))
  if (low < 0 && high > 0) stroke(colors.major, 1, through([left, y(0)], [right, y(0)]), [3, 3])
  stroke(colors.series[0]!, 2, () => {
    for (const [k, value] of values.entries()) {
      if (value !== null) ctx[values[k - 1] === null ? 'moveTo' : 'lineTo'](x(k), y(value))
    }
  })
  ctx.fillStyle = colors.series[0]!
  for (const [k, value] of values.entries()) {
    if (value === null || values.length > MOST_DOTS) continue
    ctx.beginPath()
    ctx.arc(x(k), y(value), 2.2, 0, 2 * Math.PI)
    ctx.fill()
  }
  const marked = values[current]
  if (typeof marked === 'number')
    stroke(colors.warn, 2, () => ctx.arc(x(current), y(marked), 5, 0, 2 * Math.PI))

  ctx.fillStyle = colors.label
  const write = (
    text: string,
    at: [number, number],
    textAlign: CanvasTextAlign,
    textBaseline: CanvasTextBaseline,
  ) => Object.assign(ctx, { textAlign, textBaseline }).fillText(text, ...at)
  write(labels[0]!, [left - 4, lowest], 'right', 'middle')
  write(labels[1]!, [left - 4, top], 'right', 'middle')
  write(across, [(left + right) / 2, bottom + 5], 'center', 'top')
  if (values.length === 1) return
  write('1', [first, bottom + 5], 'center', 'top')
  write(String(values.length), [right + 4, bottom + 5], 'right', 'top')
}

/** As short as they can be and still differ. */
function endLabels(low: number, high: number): string[] {
  for (let digits = 4; ; digits++) {
    const labels = [low, high].map((value) => {
      const rounded = Number(value.toPrecision(Number.isInteger(value) && Math.abs(value) < 1e6 ? 6 : digits))
      return (Math.abs(rounded) >= 1e6 ? rounded.toExponential() : String(rounded)).replaceAll('-', '−')
    })
    if (labels[0] !== labels[1] || digits === 12) return labels
  }
}
