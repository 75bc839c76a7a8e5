import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { LineVerdict } from '../deduction/derivation.ts'

/** A derivation with what is right or wrong about each line; subproofs stand further in. */
export const drawProof = (lines: LineVerdict[]) =>
  h(
    'ol.lg-proof',
    {},
    lines.map(({ n, formula, rule, refs, ok, msg, depth }) =>
      h(
        'li',
        { style: `--depth: ${Math.min(depth, 8)}` },
        h('span', {}, `${n}.`),
        h('b', {}, formula),
        h('span', {}, `${rule} ${refs.join(',')}`.trim()),
        h('small', { class: ok ? 'is-true' : 'is-false' }, ok ? `✓ ${msg.replace(' ✓', '')}` : `✗ ${msg}`),
      ),
    ),
  )
