import * as saved from '../../kit/frames/schema.ts'

export const MOST_TERMS = 1000
export const FARTHEST_START = 1000

export const taylorTabSchema = saved
  .record({
    expr: 'sin(x)',
    a: 0,
    /** The centre as it was typed, such as pi/2, for the exact forms; empty when it was dragged there. */
    typedCentre: '',
    N: saved.whole(5, 1, 30),
    showAll: saved.view(true),
    log: true,
    cas: false,
    interval: saved.tuple(-1, 1),
    /** Which of its ends somebody has typed. The others follow the centre. */
    typedEnds: saved.tuple(false, false),
    eps: saved.between(1e-6, Number.MIN_VALUE, Infinity),
    pade: { on: false, L: saved.whole(2, 0, 12), M: saved.whole(2, 0, 12) },
    view: saved.view(saved.nullable({ cx: 0, cy: 0, sx: 40, sy: 40 })),
  })
  .together('a', 'typedCentre')
  .together('interval', 'typedEnds')

export const taylorSchema = saved.record({
  tab: saved.place('taylor'),
  t: taylorTabSchema,
  s: {
    expr: '1/n^2',
    n0: saved.whole(1, -FARTHEST_START, FARTHEST_START),
    count: saved.whole(30, 2, MOST_TERMS),
    mode: saved.choice(['serie', 'sucesion']),
    cas: false,
  },
})

export type TaylorAppState = saved.StateOf<typeof taylorSchema>
export type TaylorTabState = TaylorAppState['t']
