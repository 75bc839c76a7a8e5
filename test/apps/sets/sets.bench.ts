/*
 * Times one click in the sets app from each of two saved states, a relation and a diagram.
 */
import { timeClick } from '../../timing.ts'

export default {
  'an order on 40 elements (aim: 100 ms)': timeClick(
    'sets',
    { tab: 'rel', relA: '1..40', relRule: 'x ≤ y' },
    '.primary',
  ),
  'a tap on a region of four sets (aim: 16 ms)': timeClick(
    'sets',
    { tab: 'venn', vennSets: 'A, B, C, D' },
    '.st-venn button',
  ),
}
