/*
 * Declares what the app keeps for each tab, with its initial values and limits, and derives from
 * that the types that the tabs work with. The slider table serves twice: the sinusoid tab builds
 * its controls from it, and the schema takes from it the limits of the saved values. Vertices of
 * the triangle are likewise bounded by a constant of the solver.
 */
import * as saved from '../../kit/frames/schema.ts'
import type { TgApi } from '../../kit/frames/tool-frame.ts'
import { planeStyleSchema as style } from '../../kit/plot/plane-style.ts'
import { TRIG_RATIO_NAMES } from './angles/ratios.ts'
import { TEMPLATE_IDS } from './applications/problems.ts'
import { LONGEST_SIDE } from './triangle/solver.ts'

/**
 * Each coordinate is limited to the solver's longest side, in both directions from 0.
 */
const coordinate = (initial: number) => saved.between(initial, -LONGEST_SIDE, LONGEST_SIDE)
const vertex = (x: number, y: number) => saved.tuple(coordinate(x), coordinate(y))

/** What the sliders offer, and how far a value may be written. */
export const SINUSOID_SLIDERS = {
  A: { label: 'A (amplitud)', reach: 5, step: 0.1, farthest: 1e5 },
  B: { label: 'B (frecuencia)', reach: 4, step: 0.05, farthest: 1000 },
  C: { label: 'C (desfase)', reach: 6.3, step: 0.05, farthest: 100 },
  D: { label: 'D (vertical)', reach: 4, step: 0.1, farthest: 1e5 },
}

/** Of sen x = k, on one turn. */
export const EQUATION_DEFAULTS = { a: '1', B: '1', C: '0', D: '0', lo: '0', hi: '2pi' }

/**
 * Takes the limit for written values, not that of the track, so that a number typed beyond the
 * slider is still valid when saved: B may go from −1000 to 1000 though its track ends at 4.
 */
function slider(key: keyof typeof SINUSOID_SLIDERS, initial: number) {
  const { farthest } = SINUSOID_SLIDERS[key]
  return saved.between(initial, -farthest, farthest)
}

/**
 * The keys beside `tab` are those of `TAB_NAMES`. Texts are grouped with their unit where they
 * mean nothing without it: 210 is another angle in radians than in degrees. Fields of `wav` bear
 * the names of `Sinusoid`, so that record is passed to the analysis as it is.
 */
export const trigSchema = saved.record({
  tab: saved.place('tri'),
  tri: saved
    .record({
      mode: saved.choice(['datos', 'rect', 'vertices']),
      unit: saved.choice(['deg', 'rad']),
      d: { a: '7', b: '5', c: '8', A: '', B: '', C: '' },
      r: { a: '3', b: '4', c: '', al: '', be: '' },
      pts: { A: vertex(0, 0), B: vertex(6, 0), C: vertex(2, 4) },
      sol: saved.whole(0, 0, 1),
      show: saved.view({
        medians: false,
        altitudes: false,
        mediatrices: false,
        bisectors: false,
        euler: false,
        nine: false,
        circum: false,
        incircle: false,
      }),
      style,
    })
    .together('d', 'unit'),
  circ: {
    deg: 30,
    snap: false,
    show: saved.view({ sin: true, cos: true, tan: true, cot: false, sec: false, csc: false }),
    style,
  },
  ang: saved
    .record({ value: '210', unit: saved.choice(['deg', 'dms', 'rad', 'grad', 'rev']), inv: '1/2' })
    .together('value', 'unit'),
  idn: {
    mode: saved.choice(['verify', 'simplify']),
    lhs: 'tan(x) + cot(x)',
    rhs: 'sec(x) csc(x)',
    expr: '(1 - cos(x)^2)/sin(x)',
  },
  eq: {
    mode: saved.choice(['basic', 'free']),
    f: saved.choice(['sin', 'cos', 'tan']),
    /** Left empty, these are what `EQUATION_DEFAULTS` says. */
    ...{ a: '', B: '', C: '', D: '', lo: '', hi: '' },
    k: '1/2',
    eq: 'sin(x) = cos(x)',
    style,
  },
  app: {
    tpl: saved.choice(TEMPLATE_IDS),
    vals: saved.dictionary(saved.dictionary('', 8), TEMPLATE_IDS.length),
    s1: '3, 4, 5',
    s2: '6, 8, 10',
    style,
  },
  wav: {
    f: saved.choice(TRIG_RATIO_NAMES),
    A: slider('A', 2),
    B: slider('B', 1),
    C: slider('C', 0),
    D: slider('D', 0),
    base: true,
    style,
  },
})

export type TrigAppState = saved.StateOf<typeof trigSchema>
/**
 * What a tab's factory receives; each tab reads its own record from `state`.
 */
export type TrigApi = TgApi<TrigAppState>
