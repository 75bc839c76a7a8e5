import type { AngleUnit } from '../../engines/engine.ts'
import type { ComplexEnvironment } from '../../kit/complex/compile.ts'
import * as saved from '../../kit/frames/schema.ts'
import type { TgApi } from '../../kit/frames/tool-frame.ts'
import { VISUAL_OP_IDS } from './mathematics/visual-operations.ts'
import { MAX_ROOT_INDEX } from './writing/steps.ts'

export const MAX_HISTORY = 15
export const MAX_POINTS = 8
export const MAX_EXPONENT = 12
export const MAX_SIZE = 6
/** Of a text field: f(z) is evaluated at every pixel. */
export const MAX_TEXT = 300

const field = (initial: string) => saved.text(initial, MAX_TEXT)

export const schema = saved.record({
  tab: saved.place('calc'),
  calc: {
    history: saved.answer(saved.list({ latex: saved.required(''), result: saved.required('') }, MAX_HISTORY)),
    line: saved.draft(''),
  },
  argand: {
    /** With the text that it was typed as: 1/3 is no 0.333333. */
    points: saved.list(
      saved.record({ re: 0, im: 0, typed: field('') }).together('re', 'im', 'typed'),
      MAX_POINTS,
      [
        { re: 2, im: 1, typed: '' },
        { re: 1, im: 2, typed: '' },
      ],
    ),
    op: saved.choice(VISUAL_OP_IDS),
    n: saved.whole(3, -MAX_EXPONENT, MAX_EXPONENT),
  },
  roots: { expr: field('-8'), n: saved.whole(3, 1, MAX_ROOT_INDEX), unity: false },
  domain: {
    expr: field('(z^2-1)(z-2-i)^2/(z^2+2+2i)'),
    mode: saved.choice(['color', 'map']),
    contours: true,
    grid: saved.choice(['cart', 'polar']),
    mob: { a: field('1'), b: field('-i'), c: field('1'), d: field('i') },
  },
  matrix: {
    n: saved.whole(3, 1, MAX_SIZE),
    A: saved.cells(saved.cells(field('0'), MAX_SIZE), MAX_SIZE, [
      ['2', '1-i', '0'],
      ['1+i', '3', '0'],
      ['0', 'i', '2i'],
    ]),
    b: saved.cells(field('0'), MAX_SIZE, ['1', 'i', '0']),
  },
  ac: {
    R: field('100'),
    L: field('0.5'),
    C: field('10e-6'),
    f: field('50'),
    V: field('220'),
    mode: saved.choice(['serie', 'paralelo']),
  },
})

export type ComplexState = saved.StateOf<typeof schema>

/** What the factory of a tab gets. */
export interface ComplexTabContext extends TgApi<ComplexState> {
  getAngle(): AngleUnit
  /** The numbers of the Argand plane by name, once that tab has been opened and has said how to get them. */
  plane: { env(): ComplexEnvironment }
}
