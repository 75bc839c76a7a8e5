/*
 * Gives each active stage its drawing by joining a fixed layout with the values of its parts.
 * Layouts are kept as coordinates per stage type, and stages of the same shape share a builder
 * that only needs to know which part takes which place. The names in `values` decide what is
 * drawn, so they must match the keys of the layout.
 */
import { kindOf, type PartValues, type StageType } from '../circuits/stages.ts'
import type { Diagram } from './diagram.ts'

/**
 * Parts come in the key order of `values`, which is also the order in which their labels are
 * rewritten later. Leads are appended just for parts that are there, and since each path begins
 * with M, the strings can be joined without a separator.
 */
export function stageDiagram(tipo: StageType, values: PartValues): Diagram {
  const { places, leads = {}, wires, ...layout } = STAGE_LAYOUTS[tipo]
  const names = Object.keys(values)
  return {
    ...layout,
    wires: wires + names.map((name) => leads[name] ?? '').join(''),
    parts: names.map((name) => ({ name, kind: kindOf(name), value: values[name]!, path: places[name]! })),
  }
}

interface Layout extends Omit<Diagram, 'parts'> {
  /**
   * Keyed by part name. A name in the values without a place here would yield a part with no path,
   * which the `!` hides from the type checker.
   */
  places: Record<string, string>
  /** The wires of a part that a stage may lack. */
  leads?: Record<string, string>
}

/**
 * The arguments name the parts by their role, so exchanging resistors and capacitors turns the
 * low-pass into the high-pass. An op-amp at [270, 140] has its inputs at heights 118 and 162 and
 * its output at x = 354. The output wire is cut in two at x = 366, because wires join where one
 * ends on another; a single line would merely cross the feedback wire.
 */
const sallenKey = (first: string, second: string, feedback: string, grounded: string): Layout => ({
  size: [440, 222],
  input: [38, 118],
  output: [404, 140],
  wires: 'M38 118H44M204 118H270M124 118V60H200M290 60H366V200H252V162H270M354 140H366M366 140H404',
  places: {
    [first]: 'M44 118H124',
    [second]: 'M124 118H204',
    [feedback]: 'M200 60H290',
    [grounded]: 'M204 198V118',
  },
  grounds: [[204, 198]],
  opamps: [{ at: [270, 140], name: 'A', plusAbove: true }],
})

/**
 * `outer` leads from the middle node back to the output, `inner` from the inverting input to the
 * output. The other input goes to a ground of its own at [244, 206], so the signal enters below
 * the feedback and `plusAbove` is not set.
 */
const multipleFeedback = (
  first: string,
  grounded: string,
  second: string,
  outer: string,
  inner: string,
): Layout => ({
  size: [440, 236],
  input: [38, 136],
  output: [404, 158],
  wires: 'M38 136H44M124 136V96M124 16H366V158M214 96V136H262M262 180H244V206M346 158H404',
  places: {
    [first]: 'M44 136H124',
    [grounded]: 'M124 136V212',
    [second]: 'M124 136H214',
    [outer]: 'M124 96V16',
    [inner]: 'M214 16V96',
  },
  grounds: [
    [124, 212],
    [244, 206],
  ],
  opamps: [{ at: [262, 158], name: 'A' }],
})

/**
 * The op-amp's output returns to its lower input at height 106, which makes it a follower; the RC
 * node feeds the upper one at 62.
 */
const followedRc = (along: string, grounded: string): Layout => ({
  size: [440, 184],
  input: [38, 62],
  output: [404, 84],
  wires: 'M38 62H70M170 62H270M270 106H252V144H366V84M354 84H404',
  places: { [along]: 'M70 62H170', [grounded]: 'M190 142V62' },
  grounds: [[190, 142]],
  opamps: [{ at: [270, 84], name: 'A', plusAbove: true }],
  notes: [{ at: [316, 166], text: 'seguidor: no carga la red RC' }],
})

/** `tap` leads from one of the three outputs to the terminal, at the height `y`. */
const stateVariable = (tap: string, y: number): Layout => ({
  size: [790, Math.max(304, y + 32)],
  input: [38, 192],
  output: [754, y],
  wires: [
    'M38 192H50M140 192H170M170 148H150V50H330M420 50H710V214M254 170H270V104',
    'M358 120V170H390M474 192H490M490 120V284H250M160 284H150V192M390 214H378V246',
    'M578 142V192H610M610 236H598V268M694 214H710',
    tap,
  ].join(''),
  places: {
    R2: 'M50 192H140',
    Rf: 'M150 104H270',
    R1: 'M330 50H420',
    R3: 'M160 284H250',
    Ri1: 'M270 170H358',
    C1: 'M358 120H490',
    Ri2: 'M490 192H578',
    C2: 'M578 142H710',
  },
  grounds: [
    [378, 246],
    [598, 268],
  ],
  opamps: [
    { at: [170, 170], name: 'Σ' },
    { at: [390, 192], name: '∫' },
    { at: [610, 214], name: '∫' },
  ],
  notes: [
    { at: [284, 192], text: 'HP', color: 'var(--plot-3)' },
    { at: [504, 214], text: 'BP', color: 'var(--plot-3)' },
    { at: [724, 200], text: 'LP', color: 'var(--plot-3)' },
  ],
})

/**
 * The Record type demands a layout for each stage type. The three khn entries share one circuit
 * and differ in where the output is tapped; taps at 304 make the drawing 336 high instead of 304.
 * In `tt` the parts R1, C1, R5 and R3 have leads, so a stage without one of them shows no loose
 * wire. R1 and C1 both run between x = 76 and x = 170, and are in parallel when both are there.
 */
const STAGE_LAYOUTS: Record<StageType, Layout> = {
  rcLP: followedRc('R', 'C'),
  rcHP: followedRc('C', 'R'),
  ap1: {
    size: [440, 260],
    input: [38, 130],
    output: [404, 130],
    wires:
      'M38 130H84M100 108H84V152H100M190 108H270M190 152H270M220 152V166M220 108V52H240M340 52H366V130M354 130H404',
    places: { rg: 'M100 108H190', rf: 'M240 52H340', R: 'M190 152H100', C: 'M220 166V236' },
    grounds: [[220, 236]],
    opamps: [{ at: [270, 130], name: 'A' }],
  },
  skLP: sallenKey('R1', 'R2', 'C1', 'C2'),
  skHP: sallenKey('C1', 'C2', 'R1', 'R2'),
  mfbLP: multipleFeedback('R1', 'C1', 'R2', 'R3', 'C2'),
  mfbHP: multipleFeedback('C1', 'R1', 'C2', 'C3', 'R2'),
  mfbBP: multipleFeedback('R1', 'R2', 'C1', 'C2', 'R3'),
  khnLP: stateVariable('M710 214H754', 214),
  khnHP: stateVariable('M270 170V304H754', 304),
  khnBP: stateVariable('M490 284V304H754', 304),
  tt: {
    size: [820, 344],
    input: [38, 178],
    output: [784, 66],
    wires: [
      'M38 178H76M200 178H170V14H530M620 14H740V244M284 200H300V66H784M200 222H188V254',
      'M388 150V200H420M504 222H520V150M420 244H408V276',
      'M608 172V222H640M724 244H740M640 266H628V298',
    ].join(''),
    places: {
      Rd: 'M170 66H300',
      Ca: 'M170 132H300',
      Rc: 'M300 200H388',
      Cb: 'M388 150H520',
      r1: 'M520 222H608',
      r2: 'M608 172H740',
      Rb: 'M620 14H530',
      R1: 'M76 178H156',
      C1: 'M156 222H76',
      R5: 'M290 300H380',
      R3: 'M500 326H590',
    },
    leads: {
      R1: 'M156 178H170',
      C1: 'M76 178V222M156 222V178H170',
      R5: 'M76 178V300H290M380 300H388V200',
      R3: 'M76 178V326H500M590 326H608V222',
    },
    grounds: [
      [188, 254],
      [408, 276],
      [628, 298],
    ],
    opamps: [
      { at: [200, 200], name: 'A₁' },
      { at: [420, 222], name: 'A₂' },
      { at: [640, 244], name: 'A₃' },
    ],
  },
}
