import { textButton } from '../../../kit/frames/controls.ts'
import { createKitForm, createKitOutput, formBehaviour } from '../../../kit/frames/kit/kit-form.ts'
import { type KitTab, kitBadge, kitCard, kitTable } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { classMark, type Marks } from '../algorithms/trace.ts'
import { createGraphDrawing } from '../drawing/drawing.ts'
import { forceLayout } from '../drawing/layouts.ts'
import { ISOMORPHISM_EXAMPLES } from '../examples.ts'
import { isomorphismTest } from '../graph/isomorphism.ts'
import { type GraphModel, verticesOf } from '../graph/model.ts'
import { parseEdgeList } from '../graph/text.ts'
import type { TabContext } from '../state.ts'
import { listSymbols, mono, withExamples } from './parts.ts'

const BOX = { width: 300, height: 240 }

export function createIsomorphismTab(context: TabContext): KitTab {
  const form = createKitForm(context, 'plain')
  const read = (key: 'iso1' | 'iso2') => form.read(key, (text) => forceLayout(parseEdgeList(text), BOX))
  const output = createKitOutput(() => comparison(read('iso1'), read('iso2')))
  const examples = ISOMORPHISM_EXAMPLES.map(({ label, first, second }) => ({
    label,
    iso1: first,
    iso2: second,
  }))
  return {
    el: h(
      '.lgk-stack',
      {},
      h(
        '.gr-two',
        {},
        form.field('iso1', 'Grafo G₁ (lista de aristas)', 'A B\nB C\nC D\nD A', { rows: 5, words: true }),
        form.field('iso2', 'Grafo G₂ (lista de aristas)', '1 3\n1 4\n2 3\n2 4', { rows: 5, words: true }),
      ),
      listSymbols(context.symbolTarget, '→'),
      h('div', {}, textButton('¿Son isomorfos?', output.show, { primary: true })),
      output.el,
    ),
    ...withExamples(context, formBehaviour(form, output), examples),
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
