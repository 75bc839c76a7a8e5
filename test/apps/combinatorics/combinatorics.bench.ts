/*
 * Times the combinatorics page on two heavy counts, by their longest pause, and on one click in a
 * triangle of 30 rows, each from prepared state.
 */
import { timeClick, timePause } from '../../timing.ts'

const pause = (fields: object) => timePause('combinatorics', { selected: [], ...fields }, '.cmb-cases')

export default {
  'the longest pause of C(52, 5) with 50 000 cases (aim: 50 ms)': pause({ n: '52', r: '5', limit: 50_000 }),
  'the longest pause of Catalan of 5000 (aim: 50 ms)': pause({ type: 'cat', n: '5000' }),
  'a move in a triangle of 30 rows (aim: 16 ms)': timeClick(
    'combinatorics',
    { tab: 'pascal', pascal: { rows: 30 } },
    '[role=gridcell]',
  ),
}
