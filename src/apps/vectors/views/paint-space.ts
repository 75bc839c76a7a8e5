/*
 * Paints space without a depth buffer. Each stroke, face and disc is projected at once and queued
 * with a depth and a closure; only when floor, axes and scene are all queued are the pieces sorted
 * and painted, farthest first. Long shapes are therefore cut up, since a piece has a single depth
 * and lies wholly before or behind another. Names are written after the last piece.
 */
import { cross } from '../../../domain/geometry/space.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../kit/plot/painters/stroke.ts'
import { parseColor, type ThemeColors } from '../../../kit/plot/theme-colors.ts'
import { formatTick } from '../../../kit/plot/ticks.ts'
import type { PlaneStyle } from '../../../kit/plot/tool-plane.ts'
import { colorOf, type Primitive, type VectorScene } from '../scene/primitives.ts'
import { across, add, BASIS, length, lerp, type Point, scale, sub, unit } from '../scene/space.ts'
import { type Camera, type Grid, halfLengths, turn } from './camera.ts'
import { arrowWidth, writeNames } from './paint-plane.ts'

interface Pen {
  color: string
  width: number
  alpha?: number
  dash?: number[]
}

/** Floor, axes and scene, cut into small pieces and painted from far to near; the texts come last. */
export function paintSpace(
  ctx: CanvasRenderingContext2D,
  camera: Camera,
  colors: ThemeColors,
  style: PlaneStyle,
  grid: Grid,
  scene: VectorScene,
) {
  const pieces: { depth: number; paint(): void }[] = []

  /** A path through points of space, painted at their mean depth or at the given one. */
  function piece(points: Point[], alpha: number, paint: () => void, depth?: number) {
    const seen = points.map(camera.project)
    // The third projected coordinate grows with the distance from the viewer.
    pieces.push({
      depth: depth ?? seen.reduce((sum, p) => sum + p[2], 0) / seen.length,
      paint() {
        ctx.globalAlpha = alpha
        ctx.beginPath()
        // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
        for (const [x, y] of seen) ctx.lineTo(x, y)
        paint()
      },
    })
  }

  const stroke = (points: Point[], { color, width, alpha = 1, dash }: Pen, depth?: number) =>
    piece(points, alpha, () => strokePath(ctx, color, width, dash), depth)

  const face = (points: Point[], color: string, alpha: number, rim: Pen) =>
    piece(points, alpha, () => {
      ctx.closePath()
      ctx.fillStyle = color
      ctx.fill()
      // The rim may be stronger than the fill: a polygon is filled at 0.15 by default and outlined
      // at 0.55.
      ctx.globalAlpha = rim.alpha ?? alpha
      strokePath(ctx, rim.color, rim.width)
    })

  const disc = (p: Point, pen: Pen, radius: number) =>
    piece([p], pen.alpha ?? 1, () => {
      // The path already holds the centre from piece(); the line from there to the arc lies inside
      // the disc and does not show once filled.
      const [x, y] = camera.project(p)
      ctx.arc(x, y, radius, 0, 2 * Math.PI)
      ctx.fillStyle = pen.color
      ctx.fill()
    })

  /** A text of an axis would mark another place if it moved: it gives way to a name instead. */
  function write(text: string, p: Point, side: [number, number], color: string, size: number) {
    const [x, y] = camera.project(p)
    writeLabel(ctx, { text, at: [x, y], side, gap: 3, reach: 0, color, size, weight: 500 })
  }

  function arrow(a: Point, b: Point, pen: Pen, isSelected = false) {
    const size = length(sub(b, a))
    if (size * camera.pixelsPerUnit < 0.5) return disc(a, pen, 3)
    const d = unit(sub(b, a))
    // The head has a fixed size in pixels but never takes more than 40% of the arrow. A pen of 2.5
    // asks for 16 pixels, which is 0.4 units at 40 pixels per unit; an arrow 0.5 long gets 0.2
    // instead.
    const head = Math.min(0.4 * size, (11 + 2 * pen.width) / camera.pixelsPerUnit)
    const base = add(b, d, -head)
    // Quarters are sorted separately, so an arrow can pass behind a face and come out in front. A
    // dashed one stays whole, because the dashes would start afresh at each cut.
    const cuts = pen.dash ? 1 : 4
    for (let i = 0; i < cuts; i++) stroke([lerp(a, base, i / cuts), lerp(a, base, (i + 1) / cuts)], pen)
    if (isSelected)
      stroke([a, base], { color: pen.color, width: pen.width + 6, alpha: 0.25 * (pen.alpha ?? 1) })

    const p = across(d)
    const q = cross(d, p)
    const outwards = (k: number) => add(scale(p, Math.cos((k * Math.PI) / 5)), q, Math.sin((k * Math.PI) / 5))
    const rgb = parseColor(pen.color).slice(0, 3)
    // The head is a cone of ten triangles, 36 degrees each, with a base radius of 0.4 times its
    // height. The same 0.4 tilts the normal of each side towards the tip.
    for (let k = 0; k < 10; k++) {
      const [, up, away] = turn(unit(add(outwards(k + 0.5), d, 0.4)), camera.view)
      // Brightness starts at 0.5, so no side turns black, and the absolute value lights sides
      // facing the viewer and those facing away alike.
      const brightness = 0.5 + 0.35 * Math.abs(away) + 0.25 * Math.max(0, up)
      const color = `rgb(${rgb.map((channel) => Math.min(255, Math.trunc(channel * brightness))).join()})`
      const rim = [k, k + 1].map((at) => add(base, outwards(at), 0.4 * head))
      face([b, ...rim], color, pen.alpha ?? 1, { color, width: 0.6 })
    }
  }

  function floorAndAxes({ step, half }: Grid) {
    // Rounded because the quotient may miss a whole number slightly. With half = 6 and step = 2 it
    // is 3: seven lines each way, the middle one in the major colour.
    const count = Math.round(half / step)
    for (let i = -count; i <= count; i++) {
      const [at, pen] = [i * step, { color: i ? colors.minor : colors.major, width: 1 }]
      // The largest finite depth puts the floor behind everything else. Infinity would not do: the
      // sort subtracts depths, and Infinity minus Infinity is NaN.
      stroke(
        [
          [at, -half, 0],
          [at, half, 0],
        ],
        pen,
        Number.MAX_VALUE,
      )
      stroke(
        [
          [-half, at, 0],
          [half, at, 0],
        ],
        pen,
        Number.MAX_VALUE,
      )
    }
    for (const [i, reach] of halfLengths(grid).entries()) {
      const along = (at: number) => scale(BASIS[i]!, at)
      arrow(along(-reach), along(reach + 0.8 * step), { color: colors.axis, width: 1.4 })
      write('xyz'[i]!, along(reach + 1.15 * step), [0, 0], colors.axis, 13)
      // An axis that is seen foreshortened has room for fewer numbers.
      const [right, up] = turn(along(step), camera.view)
      // Keeps numbers at least 16 pixels apart: where a step looks 12 pixels long, every second
      // one is written. For an axis seen end-on this becomes Infinity and the loop writes none.
      // Starting at `every` also leaves out the zero.
      const every = Math.ceil(16 / (Math.hypot(right, up) * camera.pixelsPerUnit))
      for (let n = every; n * step <= reach; n += every) {
        write(formatTick(n * step, step), along(n * step), [1, 1], colors.label, 10)
      }
    }
  }

  // A line is queued segment by segment, each with its own depth, whereas a polygon is one face at
  // its mean depth.
  function primitive(prim: Primitive) {
    const { alpha, dash } = prim
    const color = colorOf(prim.col, colors)
    const pen = { color, width: prim.w ?? 1.5, alpha, dash }
    if (prim.k === 'arrow') arrow(prim.a, prim.b, { ...pen, width: arrowWidth(prim, style) }, prim.sel)
    else if (prim.k === 'dot') disc(prim.p, pen, 4)
    else if (prim.k === 'poly') face(prim.pts, color, alpha ?? 0.15, { color, width: 1, alpha: 0.55 })
    else if (prim.k === 'line')
      for (const [i, p] of prim.pts.slice(1).entries()) stroke([prim.pts[i]!, p], pen)
  }

  floorAndAxes(grid)
  for (const prim of scene.prims) primitive(prim)
  ctx.lineCap = 'round'
  // The sort is stable, so pieces of equal depth keep the order in which they were queued.
  for (const { paint } of pieces.sort((p, q) => q.depth - p.depth)) paint()
  writeNames(ctx, colors, style, scene, camera.project)
}
