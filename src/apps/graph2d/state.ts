import * as saved from '../../kit/frames/schema.ts'
import { sliderSchema } from '../../kit/sliders.ts'
import { ARROW_HEADS, DASHES, PALETTE, type PlotStyle, POINT_SHAPES, STYLE_RANGES } from './objects/style.ts'

export const LIMITS = { objects: 100, seeds: 60 }

/** Long lists of numbers are read quickly; that many names are not. */
export const isOfBearableLength = (src: string) =>
  src.length <= 200_000 && src.replace(/[^a-df-z]/gi, '').length <= 4000

const color = saved.text(PALETTE[0]!).where((text) => PALETTE.includes(text) || /^#[\da-f]{6}$/i.test(text))

const styleFields: Record<string, { salvage(value: unknown): unknown }> = {
  ...Object.fromEntries(
    Object.entries(STYLE_RANGES).map(([name, [min, max]]) => [name, saved.between(min, min, max)]),
  ),
  dash: saved.choice(Object.keys(DASHES)),
  arrow: saved.choice(Object.keys(ARROW_HEADS)),
  pointShape: saved.choice(Object.keys(POINT_SHAPES)),
  velocity: saved.required(false),
  color,
}

/** Only the fields that were set: the others follow the defaults. */
const overrides = new saved.Schema<Partial<PlotStyle> & { color?: string }>(
  () => ({}),
  (style) =>
    Object.fromEntries(
      Object.entries(style ?? {}).filter(
        ([name, value]) =>
          Object.hasOwn(styleFields, name) && styleFields[name]!.salvage(value) !== undefined,
      ),
    ),
)

const plotObject = saved.record({
  id: '',
  /** As it was typed. */
  src: saved.required(saved.text('', Infinity).where(isOfBearableLength)),
  color,
  visible: true,
  style: overrides,
  /** Where the solution curves of a field begin. */
  seeds: saved.list(saved.tuple(0, 0), LIMITS.seeds),
})

const settings = saved.record({
  grid: true,
  minorGrid: true,
  majorGrid: true,
  axes: true,
  numbers: true,
  piX: false,
  pinchAxis: true,
  gridType: saved.choice(['cartesian', 'polar']),
  polarDeg: false,
  logX: false,
  logY: false,
  mode: saved.choice(['select', 'move']),
  table: false,
  panel: true,
})

export const graph2dSchema = saved.record({
  v: saved.choice([2]),
  view: saved.view(saved.nullable({ cx: 0, cy: 0, sx: saved.required(40), sy: 40 })),
  settings: saved.view(settings),
  /** The part of the plane and its scales were chosen for graphs: where those are gone, also by a step back, the next one begins anew. */
  isViewOfGraphs: saved.view(false),
  /** For every object that does not say otherwise; the colour, for new ones. */
  defaults: overrides,
  sliders: saved.dictionary(sliderSchema, 500),
  /** Null follows the view. */
  table: { x0: saved.nullable(0), dx: saved.nullable(saved.between(1, 1e-300, 1e300)) },
  objects: saved.list(plotObject, LIMITS.objects),
  /** The line that is being written, which is taken back as any text is: no step of the app's. */
  draft: saved.draft(''),
  /** Names that lines use as functions, or have used: without its definition, `p(2)` does not become a product. */
  functions: saved.list(saved.text(''), LIMITS.objects),
})

export type Graph2dState = saved.StateOf<typeof graph2dSchema>
export type Graph2dSettings = saved.StateOf<typeof settings>
export type PlotObject = saved.StateOf<typeof plotObject>
