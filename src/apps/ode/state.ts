/*
 * Defines the saved state of the app, one section for each tab, with the values a new user starts
 * from. Controls and planes write into a section and then persist it. Engine replies are kept
 * beside the inputs, and `askEngine` reuses one only while its `input` equals the new request.
 */
import * as saved from '../../kit/frames/schema.ts'
import type { TgApi } from '../../kit/frames/tool-frame.ts'
import { METHOD_IDS } from './analysis/comparison.ts'
import { FAMILY_IDS } from './analysis/orthogonal.ts'
import { MOST_SEEDS } from './parts/plane.ts'
import { laplaceReply, seriesReply, solveReply, transferReply } from './replies.ts'

/**
 * Pixels per unit: at 40, a plane 600 pixels wide shows 15 units. It must stay above zero, because
 * `drawStroke` divides by a view's scales.
 */
const scale = saved.required(saved.between(40, 1e-9, 1e12))
/**
 * Null means fitted: the plane writes it when its edges agree with the figure's bounds.
 */
const view = saved.view(
  saved.nullable({ cx: saved.required(0), cy: saved.required(0), sx: scale, sy: scale }),
)
/**
 * The cap is the one `setSeeds` applies, so what a plane writes fits: a 61st tap drops the oldest
 * seed.
 */
const seeds = (initial: [number, number][]) => saved.list(saved.tuple(0, 0), MOST_SEEDS, initial)

/** Where the first solutions of a slope field begin. */
export const firstSeeds = (): [number, number][] => [
  [0, 1],
  [0, -1],
  [0, 2.5],
]

/**
 * Typed numbers such as `h` are text, the form `readerOf` parses. A `Refusal` finds its field by
 * key.
 */
export const odeSchema = saved.record({
  tab: saved.place('solve'),
  solve: {
    expr: "y'' + 4y = sin(2x), y(0)=1, y'(0)=0",
    method: '',
    field: true,
    last: saved.answer(saved.nullable(solveReply)),
  },
  field: {
    f: 'x - y',
    iso: '-1, 0, 1',
    seeds: seeds(firstSeeds()),
    showIso: saved.view(true),
    showField: saved.view(true),
    arrows: false,
    view,
  },
  phase: {
    f: 'y',
    g: '-sin(x)',
    box: saved.tuple(-4, 4, -4, 4).where(([x0, x1, y0, y1]) => x0 < x1 && y0 < y1),
    seeds: seeds([
      [1, 0],
      [2.5, 0],
      [0, 2.4],
    ]),
    showField: saved.view(true),
    showNull: saved.view(true),
    showEig: saved.view(true),
    time: false,
    view,
  },
  num: {
    kind: saved.choice(['scalar', 'order', 'system']),
    f: 'y - t^2 + 1',
    g: '',
    n: '',
    fs: '',
    t0: '0',
    tf: '2',
    h: '0.2',
    tol: '',
    y0: '0.5',
    y0s: '',
    exact: '(t+1)^2 - e^t/2',
    main: saved.choice(METHOD_IDS, 'rk4'),
    methods: {
      euler: true,
      heun: true,
      midpoint: false,
      rk4: true,
      ab2: false,
      ab4: false,
      abm4: false,
      rk45: false,
    },
  },
  lap: {
    mode: saved.choice(['ivp', 'tf']),
    expr: "y'' + 2y' + 5y = 5u(t-1), y(0)=1, y'(0)=0",
    H: '4/(s^2 + s + 4)',
    last: saved.answer(saved.nullable(laplaceReply)),
    lastH: saved.answer(saved.nullable(transferReply)),
  },
  special: {
    mode: saved.choice(['series', 'bessel', 'airy', 'euler', 'qho', 'well', ...FAMILY_IDS], 'bessel'),
    sexpr: "y'' - x y = 0",
    x0: '',
    terms: '',
    nmax: '3',
    kind: saved.choice(['J', 'Y', 'JY']),
    a: '1',
    b: '4',
    z0: '5',
    last: saved.answer(saved.nullable(seriesReply)),
  },
})

export type OdeState = saved.StateOf<typeof odeSchema>
export type OdeApi = TgApi<OdeState>
