import { finiteRange } from '../painters/data.ts'
import { colorMapColor } from './color-maps.ts'
import { type Crossing, contourLevels, joinSegments, marchingSquares } from './contours.ts'
import type { Field, FieldLayer, FieldView, LayerOf } from './layers.ts'

/** A function layer ready to be drawn, in world coordinates: it also serves other views until there is a new one. */
export interface Pictures {
  heat: { image: HTMLCanvasElement; view: FieldView }
  contours: { lines: { level: number; shade?: string; paths: number[][] }[]; step?: number }
  implicit: number[][]
  region: number[][]
}
export type SampledLayer = Extract<FieldLayer, { type: keyof Pictures }>

/** The values of a function on a grid that covers a view. */
interface Samples {
  xs: Float64Array
  ys: Float64Array
  values: Float64Array
  /** Where the values lie, as the first sampling in this view has it: colours and levels then stay. */
  range: [number, number]
  cell: number
}

/** Pixels between two samples: rough while the view moves, fine when it rests. */
const ROUGH = 8
const FINE = 3

/**
 * Takes the pictures of the function layers for one view: rough ones at once, fine ones when there is time. Samples are
 * kept for as long as the view and the function hold.
 */
export function createPictureTaker() {
  const pictures = new Map<SampledLayer, { picture?: Pictures[keyof Pictures]; from: Samples }>()
  let samples = new Map<Field, Samples>()
  let view: FieldView = { x: [0, 0], y: [0, 0] }
  let size = [0, 0] as [number, number]
  let layers: SampledLayer[] = []
  let work: Generator<void, void> | null = null
  let isRough = true
  let rough = ROUGH

  function* takeAll(cell: number) {
    for (const layer of layers) {
      const f = functionOf(layer)
      let from = samples.get(f)
      if (!from || from.cell > cell) {
        const taken = yield* sample(f, view, size, cell)
        from = { ...taken, range: from?.range ?? taken.range }
        samples.set(f, from)
      }
      if (pictures.get(layer)?.from === from) continue
      const make = makers[layer.type] as (
        layer: SampledLayer,
        from: Samples,
      ) => Generator<void, Pictures[keyof Pictures]>
      pictures.set(layer, { picture: yield* make(layer, from), from })
    }
  }

  return {
    /** Begins anew; what was under way for the view before is dropped. */
    begin(newLayers: readonly FieldLayer[], newView: FieldView, newSize: [number, number]) {
      layers = newLayers.filter((layer): layer is SampledLayer => layer.type in makers)
      const holds = JSON.stringify([view, size]) === JSON.stringify([newView, newSize])
      const functions = new Set(layers.map(functionOf))
      samples = new Map(holds ? [...samples].filter(([f]) => functions.has(f)) : [])
      for (const layer of pictures.keys()) if (!layers.includes(layer)) pictures.delete(layer)
      // What was not ready in time is taken more roughly until the view rests, or it would never be seen.
      if (work && isRough && !holds) rough = Math.min(4 * ROUGH, 2 * rough)
      view = newView
      size = newSize
      isRough = true
      work = takeAll(rough)
    },
    /** Works for about `ms` milliseconds; true when it has come to the end of the rough or the fine pictures. */
    advance(ms: number): boolean {
      const end = performance.now() + ms
      while (work && performance.now() < end) {
        if (!work.next().done) continue
        work = isRough ? takeAll(FINE) : null
        if (!isRough) rough = ROUGH
        isRough = false
        return true
      }
      return false
    },
    /** What there is still to do. */
    pending: () => (work ? (isRough ? 'rough' : 'fine') : null),
    pictureOf: <Type extends keyof Pictures>(layer: LayerOf<Type>) =>
      pictures.get(layer)?.picture as Pictures[Type] | undefined,
  }
}

const functionOf = (layer: SampledLayer) => (layer.type === 'region' ? (layer.inside as Field) : layer.f)

function* sample(f: Field, { x, y }: FieldView, [width, height]: [number, number], cell: number) {
  const spread = ([from, to]: [number, number], px: number) => {
    const steps = Math.max(8, Math.ceil(px / cell))
    return Float64Array.from({ length: steps + 1 }, (_, i) => from + ((to - from) * i) / steps)
  }
  const [xs, ys] = [spread(x, width), spread(y, height)]
  const values = new Float64Array(xs.length * ys.length)
  for (let j = 0, at = 0; j < ys.length; j++) {
    for (let i = 0; i < xs.length; i++, at++) values[at] = Number(f(xs[i]!, ys[j]!))
    yield
  }
  return { xs, ys, values, range: rangeOf(values, xs.length), cell } satisfies Samples
}

/**
 * The least and the greatest finite value. Beside a pole, where the value two steps further has already fallen by half,
 * that would be any number: there the outermost 2 % of the values do not count.
 */
function rangeOf(values: Float64Array, columns: number): [number, number] {
  let [least, greatest] = [-1, -1]
  for (let at = 0; at < values.length; at++) {
    const value = values[at]!
    if (!Number.isFinite(value)) continue
    if (least < 0 || value < values[least]!) least = at
    if (greatest < 0 || value > values[greatest]!) greatest = at
  }
  if (least < 0) return [0, 0]
  const some = values
    .filter((value, at) => at % Math.ceil(values.length / 2500) === 0 && Number.isFinite(value))
    .sort()
  const part = (fraction: number) => some[Math.round((some.length - 1) * fraction)] ?? 0
  const edge = (extreme: number, fraction: number) => {
    const height = values[extreme]! - part(0.5)
    const isPole = [-2, 2, -2 * columns, 2 * columns].some(
      (step) => (values[extreme + step]! - part(0.5)) / height < 0.5,
    )
    return isPole ? part(fraction) : values[extreme]!
  }
  return [edge(least, 0.02), edge(greatest, 0.98)]
}

const makers: {
  [Type in keyof Pictures]: (
    layer: LayerOf<Type>,
    samples: Samples,
  ) => Generator<void, Pictures[Type] | undefined>
} = {
  *heat({ range, cmap, stops }, samples) {
    const { xs, ys, values } = samples
    const [lo, hi] = range ?? samples.range
    if (!(hi > lo)) return undefined
    const shades = Uint32Array.from({ length: 256 }, (_, i) => {
      const [r, g, b] = colorMapColor(cmap, i / 255, stops).map((part) => Math.round(part * 255))
      return new Uint32Array(Uint8Array.of(r!, g!, b!, 200).buffer)[0]!
    })
    const image = document.createElement('canvas')
    image.width = xs.length
    image.height = ys.length
    const ctx = image.getContext('2d')!
    const pixels = ctx.createImageData(image.width, image.height)
    const colors = new Uint32Array(pixels.data.buffer)
    for (let j = 0, from = 0; j < ys.length; j++) {
      for (let to = xs.length * (ys.length - 1 - j), i = 0; i < xs.length; i++) {
        const part = (values[from++]! - lo) / (hi - lo)
        if (Number.isFinite(part)) colors[to + i] = shades[Math.round(Math.min(1, Math.max(0, part)) * 255)]!
      }
      if (j % 16 === 0) yield
    }
    ctx.putImageData(pixels, 0, 0)
    // Each value colours a pixel around its place, so the image reaches half a step beyond the grid.
    const reach = (places: Float64Array): [number, number] => {
      const half = (places[1]! - places[0]!) / 2
      return [places[0]! - half, places.at(-1)! + half]
    }
    return { image, view: { x: reach(xs), y: reach(ys) } }
  },

  *contours({ f, levels, count = 10, cmap, stops }, { xs, ys, values, range: [lo, hi] }) {
    const lines: Pictures['contours']['lines'] = []
    const shown = levels ?? contourLevels(lo, hi, count)
    // Around a pole the values reach so far that chosen levels would all have the colour of the middle.
    const [first, last] = levels ? finiteRange(levels) : [lo, hi]
    for (const level of shown) {
      const paths = joinSegments(marchingSquares(xs, ys, values, level, passage(f, level)))
      const rgb = cmap && colorMapColor(cmap, (level - first) / (last - first || 1), stops)
      const shade = rgb ? `rgb(${rgb.map((part) => Math.round(part * 255)).join(', ')})` : undefined
      if (paths.length) lines.push({ level, shade, paths })
      yield
    }
    return { lines, step: levels || shown.length < 2 ? undefined : shown[1]! - shown[0]! }
  },

  *implicit({ f }, { xs, ys, values }) {
    yield
    return joinSegments(marchingSquares(xs, ys, values, 0, passage(f, 0)))
  },

  *region({ inside }, { xs, ys, values }) {
    const shapes: number[][] = []
    const columns = xs.length
    for (let j = 0; j + 1 < ys.length; j++) {
      const [bottom, top] = [ys[j]!, ys[j + 1]!]
      let start = -1
      const endRun = (i: number) => {
        if (start >= 0) shapes.push([xs[start]!, bottom, xs[i]!, bottom, xs[i]!, top, xs[start]!, top])
        start = -1
      }
      for (let i = 0; i + 1 < columns; i++) {
        const at = i + columns * j
        const corners = [values[at]!, values[at + 1]!, values[at + columns + 1]!, values[at + columns]!]
        const full = corners.filter(Boolean).length
        if (full === 4) {
          if (start < 0) start = i
          continue
        }
        endRun(i)
        if (full) shapes.push(cutCell(inside, xs[i]!, xs[i + 1]!, bottom, top, corners))
      }
      endRun(columns - 1)
      if (j % 8 === 0) yield
    }
    return shapes
  },
}

/** The part of a cell inside the region; `corners` from the lower left one counter-clockwise. */
function cutCell(
  inside: (x: number, y: number) => unknown,
  left: number,
  right: number,
  bottom: number,
  top: number,
  corners: number[],
) {
  const places = [
    [left, bottom],
    [right, bottom],
    [right, top],
    [left, top],
  ] as const
  const shape: number[] = []
  for (let k = 0; k < 4; k++) {
    const [here, next] = [places[k]!, places[(k + 1) % 4]!]
    const [isIn, isNextIn] = [Boolean(corners[k]), Boolean(corners[(k + 1) % 4])]
    if (isIn) shape.push(...here)
    if (isIn === isNextIn) continue
    let [within, without] = isIn ? [here, next] : [next, here]
    for (let i = 0; i < 7; i++) {
      const middle = [(within[0] + without[0]) / 2, (within[1] + without[1]) / 2] as const
      if (inside(...middle)) within = middle
      else without = middle
    }
    shape.push(...within)
  }
  return shape
}

/**
 * Where f itself passes the level between two samples. A jump or a pole passes none, although the values on its sides
 * lie above and below.
 */
export function passage(f: Field, level: number): Crossing {
  return (x1, y1, v1, x2, y2, v2) => {
    let [a, va, b, vb] = [0, v1 - level, 1, v2 - level]
    const step = Math.abs(vb - va)
    for (let i = 0; i < 40; i++) {
      const t = i % 2 ? (a + b) / 2 : a + ((b - a) * va) / (va - vb)
      const v = f(x1 + (x2 - x1) * t, y1 + (y2 - y1) * t) - level
      if (Math.abs(v) <= 0.1 * Math.min(Math.abs(va), Math.abs(vb))) return t
      if (!Number.isFinite(v)) return Number.NaN
      if (v > 0 === vb > 0) [b, vb] = [t, v]
      else [a, va] = [t, v]
    }
    return Math.abs(vb - va) < step / 2 ? (a + b) / 2 : Number.NaN
  }
}
