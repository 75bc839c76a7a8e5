/*
 * Builds a tab that takes two edge lists, tests the graphs for isomorphism and shows a verdict, a
 * table of invariants and both drawings. Each field's text is parsed and laid out while the answer
 * is computed, so the comparison receives graphs that already have positions. When a mapping is
 * found, it ties the two pictures together: corresponding vertices get the same colour and number.
 */
import { counted } from '../../../engines/text/wording.ts'
import { textButton } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import {
  type Block,
  badge,
  card,
  drawing,
  type Parts,
  paragraph,
  table,
} from '../../../kit/frames/kit/blocks.ts'
import { createKitForm, formBehaviour } from '../../../kit/frames/kit/kit-form.ts'
import type { KitTab } from '../../../kit/frames/kit/kit-frame.ts'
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

/**
 * Shared by the layout and the drawing, so that the positions computed for a graph fit the picture
 * it is drawn in.
 */
const BOX = { width: 300, height: 240 }

export function createIsomorphismTab(context: TabContext): KitTab {
  const form = createKitForm(context, 'plain')
  const output = form.output((_, read) => {
    const graph = (key: 'iso1' | 'iso2') => read(key, (text) => forceLayout(parseEdgeList(text), BOX))
    return comparison(graph('iso1'), graph('iso2'))
  })
  // Apart from `label`, the keys must equal the form's field keys, because `withExamples` assigns
  // them to the state as they are.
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
        // The answer draws them.
        unsaid(
          form.field('iso1', 'Grafo G₁ (lista de aristas)', 'A B\nB C\nC D\nD A', { rows: 5, words: true }),
        ),
        unsaid(
          form.field('iso2', 'Grafo G₂ (lista de aristas)', '1 3\n1 4\n2 3\n2 4', { rows: 5, words: true }),
        ),
      ),
      listSymbols(context.symbolTarget, '→'),
      h('div', {}, textButton('¿Son isomorfos?', output.show, { primary: true })),
      output.el,
    ),
    ...withExamples(context, formBehaviour(form, output), examples),
  }
}

function comparison(first: GraphModel, second: GraphModel): Parts<Block> {
  const { mapping, invariants, explored, reason } = isomorphismTest(first, second)
  const verdict = mapping ? badge('Isomorfos', 'ok') : badge('No isomorfos', 'bad')
  const rows = invariants.map((row) => [
    row.name,
    row.g,
    row.h,
    row.ok ? badge('=', 'ok') : badge('≠', 'bad'),
  ])
  // The index is a vertex of the first graph and the value its image in the second: [2, 0, 1]
  // pairs vertex 0 with vertex 2, 1 with 0 and 2 with 1. Without a mapping this stays undefined,
  // and so does the bijection card.
  const pairs = mapping?.map((image, v) => `${first.nodes[v]!.label} ↦ ${second.nodes[image]!.label}`)
  return [
    card(
      'Resultado',
      paragraph(
        verdict,
        ` ${reason}`,
        explored > 0 && ` (${counted(explored, 'asignación probada', 'asignaciones probadas')})`,
      ),
      table(['Invariante', 'G₁', 'G₂', ''], rows),
    ),
    pairs && card('Biyección f: G₁ → G₂', mono(pairs.join(',  '))),
    card(
      'Dibujos (mismo color = vértices correspondientes)',
      drawing(() =>
        h(
          '.gr-pictures',
          {},
          picture(first, 'Grafo G₁', mapping ? verticesOf(first) : []),
          picture(second, 'Grafo G₂', mapping ?? []),
        ),
      ),
    ),
  ]
}

/** The vertices in `paired` get the colour and the number of their place in it: colours alone run out. */
function picture(graph: GraphModel, label: string, paired: number[]): SVGElement {
  const step: Marks = { nodes: [], edges: [], labels: {} }
  // The place in `paired` is what both pictures share. With the mapping [2, 0, 1], vertex 2 of the
  // second graph stands at place 0 and is labelled #1, like vertex 0 of the first. This relies on
  // the first graph's vertices being listed in index order.
  for (const [pair, v] of paired.entries()) {
    step.nodes[v] = classMark(pair)
    step.labels[v] = `#${pair + 1}`
  }
  const { el, drawGraph } = createGraphDrawing(BOX)
  drawGraph(graph, { label, step, scale: graph.nodes.length > 8 ? 0.75 : 1 })
  return el
}
