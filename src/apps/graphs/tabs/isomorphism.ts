import {
  type KitTab,
  kitBadge,
  kitCard,
  kitField,
  kitTable,
  showKitError,
} from '../../../kit/frames/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { classMark, type Marks } from '../algorithms/trace.ts'
import { createGraphDrawing } from '../drawing/drawing.ts'
import { ISOMORPHISM_EXAMPLES, layoutFor } from '../examples.ts'
import { isomorphismTest } from '../graph/isomorphism.ts'
import { type GraphModel, verticesOf } from '../graph/model.ts'
import { parseEdgeList } from '../graph/text.ts'
import type { TabContext } from '../state.ts'
import { button, fill, listSymbols, mono } from './parts.ts'

const BOX = { width: 300, height: 240 }

export function createIsomorphismTab({ state, persist, target, expectAnswer }: TabContext): KitTab {
  const field = (name: string, key: 'iso1' | 'iso2', placeholder: string) =>
    kitField({ label: `Grafo ${name} (lista de aristas)`, key, state, persist, rows: 5, placeholder })
  const first = field('G₁', 'iso1', 'A B\nB C\nC D\nD A')
  const second = field('G₂', 'iso2', '1 3\n1 4\n2 3\n2 4')
  const output = h('div', { 'aria-live': 'polite' })

  function run() {
    const read = (text: string) => layoutFor(text)(parseEdgeList(text), BOX)
    try {
      output.replaceChildren(...comparison(read(state.iso1), read(state.iso2)))
    } catch (error) {
      showKitError(output, (error as Error).message)
    }
  }

  const examples = ISOMORPHISM_EXAMPLES.map((example) => ({
    label: example.label,
    run() {
      fill(first.input, example.first)
      fill(second.input, example.second)
      expectAnswer()
      run()
    },
  }))
  return {
    el: h(
      'div',
      {},
      h('.gr-two', {}, first.wrap, second.wrap),
      listSymbols(target, '→'),
      button('¿Son isomorfos?', run, { primary: true }),
      output,
    ),
    fields: () => [first.input, second.input],
    menu: () => [{ label: 'Ejemplos', children: examples }],
    onShow: () => output.hasChildNodes() || run(),
    run,
  }
}

function comparison(first: GraphModel, second: GraphModel): HTMLElement[] {
  const { mapping, invariants, explored, reason } = isomorphismTest(first, second)
  const badge = mapping ? kitBadge('Isomorfos', 'ok') : kitBadge('No isomorfos', 'bad')
  const rows = invariants.map((row) => [
    row.name,
    row.g,
    row.h,
    row.ok ? kitBadge('=', 'ok') : kitBadge('≠', 'bad'),
  ])
  const pairs = mapping?.map((image, v) => `${first.nodes[v]!.label} ↦ ${second.nodes[image]!.label}`)
  return [
    kitCard(
      'Resultado',
      h('p', {}, badge, ` ${reason}`, explored > 0 && ` (${explored} asignaciones probadas)`),
      kitTable(['Invariante', 'G₁', 'G₂', ''], rows),
    ),
    ...(pairs ? [kitCard('Biyección f: G₁ → G₂', mono(pairs.join(',  ')))] : []),
    kitCard(
      'Dibujos (mismo color = vértices correspondientes)',
      h(
        '.gr-pictures',
        {},
        picture(first, 'Grafo G₁', mapping ? verticesOf(first) : []),
        picture(second, 'Grafo G₂', mapping ?? []),
      ),
    ),
  ]
}

/** The vertices in `paired` get the colour and the number of their place in it: colours alone run out. */
function picture(graph: GraphModel, label: string, paired: number[]): SVGElement {
  const step: Marks = { nodes: [], edges: [], labels: {} }
  for (const [pair, v] of paired.entries()) {
    step.nodes[v] = classMark(pair)
    step.labels[v] = `#${pair + 1}`
  }
  const { el, drawGraph } = createGraphDrawing(BOX)
  drawGraph(graph, { label, step, scale: graph.nodes.length > 8 ? 0.75 : 1 })
  return el
}
