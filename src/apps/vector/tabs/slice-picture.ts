/*
 * Samples a slice of a field for one view and turns the samples into two painters, one for the
 * heat map below and one for streamlines and arrows above. `sampleSlice` yields after each row of
 * samples and each streamline, so the work can be paused or dropped in between. The painters keep
 * the samples in field coordinates and convert them with the viewport of each painting, while
 * colours are looked up at painting time.
 */
import { drawArrow, type PlanePainter } from '../../../kit/complex/plane.ts'
import { type PlaneColors, parseCssColor } from '../../../kit/complex/plane-colors.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  hasDirection,
  rankScale,
  type SliceField,
  type Streamline,
  traceStreamlines,
} from '../fields/slice.ts'
import type { VectorState } from '../state.ts'

/** A slice as it was sampled for one view. It can be painted in any other, which is what a moving view does. */
export interface SlicePicture {
  under: PlanePainter
  over: PlanePainter
}

const HEAT_COLUMNS = 90
/** Strokes of one shade go in one path. */
const SHADES = 32

/** Work for `runInSlices`. */
export function* sampleSlice(
  field: SliceField,
  view: Viewport,
  settings: VectorState['plot'],
): Generator<void, SlicePicture> {
  const { xmin, xmax, ymin, ymax } = view
  const [{ density }, aspect] = [settings, view.height / Math.max(view.width, 1)]
  // Samples the centres of cells, row by row from the top, as an image is stored. With 4 columns
  // from 0 to 8 the samples lie at 1, 3, 5 and 7. Rows follow the shape of the view to keep cells
  // about square: 90 columns in a view of 600 by 400 make 60 rows.
  function* grid<Value>(columns: number, fewestRows: number, sample: (a: number, b: number) => Value) {
    const rows = Math.max(fewestRows, Math.round(columns * aspect))
    const values: Value[] = []
    for (let j = 0; j < rows; j++) {
      const b = ymax - ((j + 0.5) * (ymax - ymin)) / rows
      for (let i = 0; i < columns; i++) values.push(sample(xmin + ((i + 0.5) * (xmax - xmin)) / columns, b))
      yield
    }
    return values
  }

  const samples = settings.arrows
    ? yield* grid(density, 4, (a, b) => ({ a, b, vector: field.vec(a, b) }))
    : []
  const arrows = samples.filter(({ vector }) => hasDirection(vector))
  const heat = settings.heat && field.scalar ? yield* grid(HEAT_COLUMNS, 10, field.scalar) : []
  const lines: Streamline[] = []
  // In field units, a little wider than the spacing of the arrows: a view 10 wide at density 20
  // has arrows 0.5 apart and a separation of about 0.56.
  const sep = (xmax - xmin) / (0.9 * density)
  for (const line of settings.stream ? traceStreamlines(field.vec, { xmin, xmax, ymin, ymax }, sep) : []) {
    lines.push(line)
    yield
  }
  // Arrows and streamlines share one scale, so that the same magnitude has the same colour in
  // both.
  const scale = rankScale([...arrows.map(({ vector }) => vector[2]), ...lines.flatMap(({ mags }) => mags)])
  const shadeOf = (magnitude: number) => Math.round(scale(magnitude) * (SHADES - 1))
  const lineShades = lines.map(({ mags }) => mags.map(shadeOf))
  let image: { canvas: HTMLCanvasElement; ramp: string } | undefined

  return {
    under(ctx, vp, colors) {
      if (!heat.length) return
      const ramp = colors.series.join()
      // The image is made again only when the series colours differ from the last ones; moving the
      // view just stretches the one there is.
      if (image?.ramp !== ramp) image = { canvas: heatImage(heat, colors), ramp }
      ctx.drawImage(
        image.canvas,
        vp.toScreenX(xmin),
        vp.toScreenY(ymax),
        (xmax - xmin) * vp.sx,
        (ymax - ymin) * vp.sy,
      )
    },
    over(ctx, vp, colors) {
      const ramp = rampOf(colors)
      const shades = Array.from({ length: SHADES }, (_, k) => `rgb(${ramp(k / (SHADES - 1))})`)
      const paths = shades.map(() => new Path2D())
      for (const [line, { pts }] of lines.entries()) {
        const shade = lineShades[line]!
        for (let k = 1; k < pts.length; k++) {
          const [path, from, to] = [paths[shade[k]!]!, pts[k - 1]!, pts[k]!]
          // A segment takes the shade of its end point. The pen moves at the start of a line and
          // wherever the shade changes; otherwise the path runs on. Shades 3, 3, 3, 7 give two
          // joined segments in path 3 and one in path 7 that starts at the third point.
          if (k === 1 || shade[k] !== shade[k - 1]) path.moveTo(vp.toScreenX(from[0]), vp.toScreenY(from[1]))
          path.lineTo(vp.toScreenX(to[0]), vp.toScreenY(to[1]))
        }
      }
      Object.assign(ctx, { lineWidth: 1.3, globalAlpha: 0.75 })
      for (const [k, path] of paths.entries()) {
        ctx.strokeStyle = shades[k]!
        ctx.stroke(path)
      }
      ctx.globalAlpha = 1
      const length = (0.8 * vp.width) / density
      for (const { a, b, vector } of arrows) {
        // Dividing by the length in the plane makes all arrows equally long, so only the colour
        // tells the magnitude. At density 16 on 640 pixels that is 32 pixels, half on each side of
        // the sample.
        const half = length / 2 / Math.hypot(vector[0], vector[1])
        const [x, y, dx, dy] = [vp.toScreenX(a), vp.toScreenY(b), vector[0] * half, -vector[1] * half]
        drawArrow(ctx, x - dx, y - dy, x + dx, y + dy, {
          color: shades[shadeOf(vector[2])]!,
          width: 1.6,
          head: Math.max(4, 0.35 * length),
        })
      }
    },
  }
}

/**
 * One pixel for each sample, stretched when drawn. The length is a multiple of HEAT_COLUMNS
 * because `grid` fills whole rows. Values that are not finite keep the transparent pixel that
 * ImageData starts with.
 */
function heatImage(values: number[], colors: PlaneColors): HTMLCanvasElement {
  const [scale, ramp] = [rankScale(values), rampOf(colors)]
  const pixels = new ImageData(HEAT_COLUMNS, values.length / HEAT_COLUMNS)
  for (const [k, value] of values.entries()) {
    if (Number.isFinite(value)) pixels.data.set([...ramp(scale(value)), 120], 4 * k)
  }
  const canvas = h('canvas', { width: pixels.width, height: pixels.height })
  canvas.getContext('2d')!.putImageData(pixels, 0, 0)
  return canvas
}

/** Red, green and blue at each place from 0 to 1. */
function rampOf({ p1, p6, p3, p5, p2 }: PlaneColors) {
  const stops = [p1, p6, p3, p5, p2].map(parseCssColor)
  return (place: number) => {
    // Five stops make four stretches. Place 0.375 is halfway along the second; the limit of 3
    // keeps place 1 in the last, where 4 * 1 - 3 = 1 gives the final stop.
    const k = Math.min(3, Math.floor(4 * place))
    return stops[k]!.map((from, channel) =>
      Math.round(from + (stops[k + 1]![channel]! - from) * (4 * place - k)),
    )
  }
}
