/*
 * Measures the longest pause of the page during five heavy computations, each started from a saved
 * tab and its fields.
 */
import { timePause } from '../../timing.ts'

/**
 * The tab's name is also the key under which its fields are saved. The selector matches an answer
 * that is no longer busy.
 */
const pause = (tab: string, fields: object) =>
  timePause('numerical', { tab, [tab]: fields }, '.beside-answer > [aria-busy=false]')

/** Twenty equations with as many unknowns. */
const largest = Array.from({ length: 20 }, (_, i) =>
  Array.from({ length: 20 }, (_, j) => (i === j ? 30 : ((7 * i + 3 * j) % 11) / 7)),
)

/**
 * `largest` has one solution: off the diagonal a row adds up to at most 19 · 10/7 ≈ 27.1, less
 * than the 30 on it. x² + 1 has no real root, so Newton cannot stop early at one.
 */
export default {
  'the longest pause of 100 000 iterations of Newton (aim: 50 ms)': pause('roots', {
    f: 'x^2 + 1',
    maxIter: '100000',
  }),
  'the longest pause of adaptive Simpson on sin(1/x) (aim: 50 ms)': pause('calc', {
    method: 'adapt',
    f: 'sin(1/x)',
    a: '1e-9',
    tol: '1e-12',
  }),
  'the longest pause of 100 000 trapezoids (aim: 50 ms)': pause('calc', { method: 'trap', n: '100000' }),
  'the longest pause of 200 000 steps of RK4 (aim: 50 ms)': pause('ode', { h: '1e-5' }),
  'the longest pause of Gauss with 20 unknowns (aim: 50 ms)': pause('systems', {
    A: largest.map((row) => row.join(' ')).join('\n'),
    b: largest.map(() => 1).join(' '),
  }),
}
