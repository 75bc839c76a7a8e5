/*
 * Defines what the geometry app saves, with one branch for each tab, and derives the state's types
 * from it. The catalogues supply the ids that can be chosen, and the tabs work on their own branch
 * through a sheet. Most measures are kept as the text that was typed and are read only when a tab
 * computes.
 */
import * as saved from '../../kit/frames/schema.ts'
import type { TgApi } from '../../kit/frames/tool-frame.ts'
import { planeStyleSchema as style } from '../../kit/plot/plane-style.ts'
import { FIGURES } from './plane/figures.ts'
import { LATTICE_REACH } from './plane/pick.ts'
import { MOST_VERTICES } from './plane/polygon.ts'
import { SHADED } from './plane/shaded.ts'
import { SOLIDS } from './solids/catalogue.ts'

/**
 * The composite form also reads this, to disable its add button at the limit.
 */
export const MOST_COMPOSITE_ROWS = 30

/**
 * NoInfer leaves the ids to be inferred from the catalogue alone, so an initial id that is not in
 * it fails to compile.
 */
const idIn = <Id extends string>(catalogue: Record<Id, unknown>, initial: NoInfer<Id>) =>
  saved.choice(Object.keys(catalogue) as Id[], initial)
/** For each entry of a catalogue, the texts of its measures. */
const typedMeasures = saved.dictionary(saved.dictionary('', 8), 40)
const latticeCoordinate = saved.whole(0, -LATTICE_REACH, LATTICE_REACH)

/**
 * The initial values are also the first example shown: the polygon has area 25, and the composite
 * is a 6 × 4 rectangle less a circle of radius 1, 24 − π. In `rev`, the old `v` is dropped in
 * either case; with v = 'y', a lone f = '3' becomes 'x = 3', while 'y^2' stays as it is.
 */
export const schema = saved.record({
  tab: saved.place('area'),
  area: {
    mode: saved.choice(['figura', 'irregular', 'sombreada', 'compuesta']),
    style,
    fig: idIn(FIGURES, 'trapecio'),
    vals: typedMeasures,
    poly: saved
      .list(saved.tuple(0, 0), MOST_VERTICES, [
        [0, 0],
        [5, 0],
        [6, 3],
        [3, 5],
        [-1, 3],
      ])
      .undivided(),
    shaded: idIn(SHADED, 'cuadradoCirculo'),
    svals: typedMeasures,
    comp: saved.list(
      {
        sign: saved.choice([1, -1]),
        fig: saved.required(idIn(FIGURES, 'cuadrado')),
        p: '2',
        at: '0, 0',
        /** What was typed while it was another figure: it is back with that. */
        others: saved.dictionary('', Object.keys(FIGURES).length),
      },
      MOST_COMPOSITE_ROWS,
      [
        { sign: 1, fig: 'rectangulo', p: '6, 4', at: '0, 0', others: {} },
        { sign: -1, fig: 'circulo', p: '1', at: '3, 2', others: {} },
      ],
    ),
  },
  pick: {
    pts: saved
      .list(saved.tuple(latticeCoordinate, latticeCoordinate), MOST_VERTICES, [
        [0, 0],
        [5, 1],
        [3, 4],
        [1, 3],
      ])
      .undivided(),
    style,
  },
  sol: { id: idIn(SOLIDS, 'prisma'), vals: typedMeasures },
  rev: saved
    .record({
      f: 'sqrt(x)',
      g: '',
      a: '0',
      b: '4',
      axis: saved.choice(['ex', 'ey', 'hk', 'vk']),
      k: '0',
      method: saved.choice(['disc', 'shell']),
      s: saved.between(0.5, 0, 1),
      theta: saved.whole(270, 10, 360),
      style,
    })
    // Once, a list said of which letter the curves are functions. Without one in them, x = 3 says it.
    .after(({ v, ...rest }) =>
      v === 'y' && rest.f && !/[xy]/.test(`${rest.f}${rest.g}`) ? { ...rest, f: `x = ${rest.f}` } : rest,
    ),
  intg: {
    f: 'x',
    g: 'x^2',
    a: '',
    b: '',
    auto: true,
    axis: saved.choice(['ex', 'ey', 'hk', 'vk', 'ob']),
    k: '0',
    m: '1',
    c: '-2',
    style,
  },
  ana: {
    mode: saved.choice(['puntos', 'puntoRecta', 'rectas', 'conica']),
    P: saved.tuple(-2, -1),
    Q: saved.tuple(4, 3.5),
    r: '',
    PL: '4, 3',
    L1: '3, 4, -4',
    L2: '1, -1, 1',
    conic: '1, 0, 4, -2, 16, 13',
    style,
  },
})

/**
 * Taken from the schema, so a field changed there reaches the types that the tabs take from this
 * one.
 */
export type GeometryState = saved.StateOf<typeof schema>
export type GeometryApi = TgApi<GeometryState>
