import { timeClick } from '../../timing.ts'

const counting = (fields: object) => timeClick('combinatorics', { selected: [], ...fields }, '.primary')

export default {
  'C(52, 5) with 2000 cases (aim: 200 ms)': counting({ n: '52', r: '5' }),
  'Catalan of 5000 (aim: 200 ms)': counting({ type: 'cat', n: '5000' }),
  'a move in a triangle of 30 rows (aim: 16 ms)': timeClick(
    'combinatorics',
    { tab: 'pascal', pascal: { rows: 30 } },
    '[role=gridcell]',
  ),
}
