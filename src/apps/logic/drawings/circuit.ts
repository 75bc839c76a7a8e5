/*
 * Turns a computed circuit layout into SVG and lets the caller light it up. Each bus, wire and
 * gate, and the output lamp, is made through `part`, which remembers the element with the formula
 * it shows. `light` then goes through those pairs and switches a class, so new input values need
 * no new drawing.
 */
import { type Formula, formulaToText } from '../../../domain/logic/formula.ts'
import { svgElement as svg } from '../../../kit/frames/kit/kit-frame.ts'
import { type CircuitLayout, GATE_WIDTH, gatePath, isInverting } from './circuit-layout.ts'

/** `light` marks the parts whose formulas are true. */
export function drawCircuit(layout: CircuitLayout, whole: Formula) {
  const { width, height, buses, gates, wires, output } = layout
  // Filled while the drawing is built and read by `light`; an element made without `part` never
  // lights up by itself.
  const live: [el: SVGElement, formula: Formula][] = []
  function part(formula: Formula, attributes: Record<string, string>, ...children: (SVGElement | false)[]) {
    const el = svg('g', attributes, ...children)
    live.push([el, formula])
    return el
  }
  const label = (x: number, y: number, text: string, cls = 'lg-name') =>
    svg('text', { x, y, 'text-anchor': 'middle', class: cls }, text)

  const el = svg(
    'svg',
    {
      class: 'lg-circuit',
      viewBox: `0 0 ${width} ${height}`,
      style: `--width: ${width}px`,
      role: 'img',
      'aria-label': `Circuito de ${formulaToText(whole)}`,
    },
    buses.map(({ name, x }) =>
      part(
        { type: 'var', name },
        { class: 'lg-bus' },
        svg('line', { x1: x, y1: 18, x2: x, y2: height - 6 }),
        label(x, 12, name),
      ),
    ),
    wires.map(({ points, formula }) => {
      // The first point is where the signal comes from: a variable gets a dot there, on its bus,
      // and a constant its 0 or 1 just to the left.
      const [x, y] = points[0]!
      return part(
        formula,
        { class: 'lg-wire' },
        svg('polyline', { points: points.join(' ') }),
        formula.type === 'var' && svg('circle', { cx: x, cy: y, r: 2.6 }),
        formula.type === 'const' && label(x - 8, y + 4, formula.value ? '1' : '0'),
      )
    }),
    gates.map(({ type, x, y, h, formula }) =>
      part(
        formula,
        { class: 'lg-gate', 'data-type': type, transform: `translate(${x} ${y})` },
        svg('title', {}, `${type}: ${formulaToText(formula)}`),
        svg('path', { d: gatePath(type, h) }),
        isInverting(type) && svg('circle', { cx: GATE_WIDTH + 4, r: 3.6 }),
        type !== 'NOT' && label(GATE_WIDTH / 2 + 1, 4, type, 'lg-index'),
      ),
    ),
    part(
      whole,
      { class: 'lg-lamp' },
      svg('circle', { cx: output[0] + 8, cy: output[1], r: 8 }),
      label(output[0] + 8, output[1] - 13, 'S'),
    ),
  )
  return {
    el,
    // `isTrue` is asked once for each part, so a formula shown by both a gate and its wire is
    // evaluated repeatedly. The second argument of toggle sets the class outright, whatever the
    // state before.
    light(isTrue: (formula: Formula) => boolean) {
      for (const [el, formula] of live) el.classList.toggle('is-on', isTrue(formula))
    },
  }
}
