/*
 * Turns text into the edited graph and the graph back into text, and lists its properties,
 * degrees, adjacency and incidence. Applying a field parses it, lays the vertices out and hands
 * the graph to the graph tab, whose session stores it in the shared state. The other field is then
 * rewritten to match, and the read-out is drawn anew from that state. One variable remembers which
 * graph the two texts stand for, so that a later visit can tell texts overtaken by edits in the
 * drawing from texts that the user has written.
 */
import { checkBox, textButton } from '../../../kit/frames/controls.ts'
import {
  type Block,
  badge,
  card,
  drawing,
  fold,
  note,
  type Parts,
  table,
} from '../../../kit/frames/kit/blocks.ts'
import { drawBlocks } from '../../../kit/frames/kit/blocks-view.ts'
import { createKitForm } from '../../../kit/frames/kit/kit-form.ts'
import { type KitTab, showKitError } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { forceLayout } from '../drawing/layouts.ts'
import {
  adjacencyLists,
  adjacencyMatrix,
  degreeTable,
  type GraphModel,
  incidenceMatrix,
  isWeighted,
} from '../graph/model.ts'
import { formatGraphNumber, namesOf } from '../graph/naming.ts'
import { bipartition, graphProperties } from '../graph/properties.ts'
import { formatAdjacencyMatrix, formatEdgeList, parseAdjacencyMatrix, parseEdgeList } from '../graph/text.ts'
import type { TabContext } from '../state.ts'
import type { GraphTab } from './graph.ts'
import { facts, listSymbols, MAX_OPEN_MATRIX, mono, vertexTable } from './parts.ts'

/** The graph as text, in both directions, and what can be read off it. */
export function createDataTab(context: TabContext, { replaceGraph }: GraphTab): KitTab {
  const { state, persist, ctx } = context
  const form = createKitForm(context, 'plain')
  const list = form.field(
    'edgeText',
    'Lista de aristas (una por línea: «A B 4», «A->B 2», un nombre solo = vértice aislado)',
    'A B 4\nB C 1\nA C 7',
    { rows: 6, words: true },
  )
  const matrix = form.field(
    'matrixText',
    'Matriz de adyacencia (0 = sin arista; otro número = peso)',
    '0 1 1\n1 0 1\n1 1 0',
    { rows: 4 },
  )
  const directed = checkBox('Dirigido', false, () => {})
  const isDirected = directed.control as HTMLInputElement
  isDirected.ariaLabel = 'Forzar grafo dirigido'
  /** The graph that both texts say, as a list. They follow it until somebody writes in them. */
  let said: string | undefined =
    state.edgeText === formatEdgeList(state.graph) && state.matrixText === formatAdjacencyMatrix(state.graph)
      ? state.edgeText
      : undefined
  // Once the user types, the text is theirs: with said undefined, onShow no longer takes it for
  // outdated and offers a rewrite only if the list is empty.
  for (const text of [list, matrix])
    text.addEventListener('input', () => {
      said = undefined
    })
  const fault = h('div')
  const readOut = h('div')
  // Reads state.graph at the time of the call, so a new graph must be in place before it. Notes
  // last until the next refresh.
  const refresh = (notes: string[] = []) =>
    readOut.replaceChildren(...drawBlocks([notes.map((text) => note(text)), describe(state.graph)], ctx))

  function apply(key: 'edgeText' | 'matrixText', parse: typeof parseEdgeList) {
    fault.replaceChildren()
    let notes: string[] = []
    // Only kept here; they are shown after success, and a failed parse drops them.
    const tell = (told: string[]) => {
      notes = told
    }
    try {
      // An unchecked box passes undefined rather than false: it can demand a directed graph but
      // does not demand an undirected one. A parse that fails throws before replaceGraph, so the
      // graph in use stays as it was.
      const graph = form.read(key, (text) =>
        forceLayout(parse(text, { directed: isDirected.checked || undefined, tell })),
      )
      replaceGraph(graph)
      // The list in its standard form, not as typed, because onShow compares it with
      // formatEdgeList of the current graph. Extra spaces in the field would otherwise look like a
      // change.
      said = formatEdgeList(graph)
      // The other field would still show the matrix, or the list, of the last graph.
      if (key === 'edgeText') state.matrixText = formatAdjacencyMatrix(graph)
      else state.edgeText = formatEdgeList(graph)
      // replaceGraph has already saved once, through the session's changed, but before the other
      // text was rewritten; this saves that text too.
      persist()
      form.sync()
      ctx.toast(`Grafo con ${graph.nodes.length} vértices y ${graph.edges.length} aristas.`, 'ok')
      refresh(notes)
    } catch (error) {
      // One fault element serves both fields and moves below the one that failed.
      const field = key === 'edgeText' ? list : matrix
      field.after(fault)
      showKitError(fault, (error as Error).message)
      fault.scrollIntoView({ block: 'nearest' })
    }
  }
  const applyList = () => apply('edgeText', parseEdgeList)
  const applyMatrix = () => apply('matrixText', parseAdjacencyMatrix)

  // Brings both texts, said and the box in line with the graph at once. For a directed graph the
  // box ends up checked, so applying either text again asks for a directed one.
  function copyFromEditor() {
    state.edgeText = said = formatEdgeList(state.graph)
    state.matrixText = formatAdjacencyMatrix(state.graph)
    persist()
    form.sync()
    directed.set(state.graph.directed)
  }

  return {
    el: h(
      '.gr-data',
      {},
      h(
        '.lgk-stack',
        {},
        list,
        listSymbols(context.symbolTarget, '→'),
        h(
          '.row',
          {},
          textButton('Aplicar lista', applyList, { primary: true }),
          directed,
          textButton('Copiar del editor', copyFromEditor),
        ),
        matrix,
        h('.row', {}, textButton('Aplicar matriz', applyMatrix)),
        fault,
      ),
      readOut,
    ),
    answer: readOut,
    fields: form.fields,
    // Applies the matrix only while the focus is in its field; from anywhere else, the list.
    run: () => (document.activeElement === matrix.control ? applyMatrix() : applyList()),
    // The graph has steps of its own.
    runAgain: () => fault.replaceChildren(),
    onShow() {
      // Compares with the graph as it is now, perhaps edited in the other tab. If said is A B and
      // an edge B C was drawn since, the texts are old and copyFromEditor is offered to rewrite
      // them.
      const isOld = said !== undefined && said !== formatEdgeList(state.graph)
      if (!state.edgeText || isOld) ctx.bus.emit('app:found', { write: copyFromEditor })
      refresh()
    },
  }
}

/**
 * A graph with 61 edges gets no incidence matrix, which has one column per edge.
 */
const MAX_INCIDENCE_COLUMNS = 60

function describe(graph: GraphModel): Parts<Block> {
  if (!graph.nodes.length) return [note('El grafo está vacío.')]
  const { name } = namesOf(graph)
  const weighted = isWeighted(graph)
  // The columns must follow the headings below: in, out and total for a directed graph, the degree
  // alone otherwise.
  const degrees = degreeTable(graph).map((degree, v) => [
    name(v),
    ...(graph.directed ? [degree.in, degree.out] : []),
    degree.deg,
  ])
  // In a weighted graph a neighbour B at weight 4 reads B(4). A vertex without neighbours joins to
  // an empty text and gets ∅.
  const lists = adjacencyLists(graph).map((neighbours, v) => {
    const entries = neighbours.map(({ to, w }) => name(to) + (weighted ? `(${formatGraphNumber(w)})` : ''))
    return `${name(v)}: ${entries.join(', ') || '∅'}`
  })
  const matrixTitle = `Matriz de adyacencia${weighted ? ' (pesos)' : ''}`
  // A function, so the table is not built here but when the drawing asks for it.
  const matrix = () => vertexTable(graph, entriesOf(adjacencyMatrix(graph, { weights: true }))).el
  return [
    card('Propiedades', properties(graph)),
    card(
      'Grados',
      table(['Vértice', ...(graph.directed ? ['Entrada', 'Salida', 'Total'] : ['Grado'])], degrees),
    ),
    card('Listas de adyacencia', mono(lists.join('\n'))),
    fold(matrixTitle, () => [drawing(matrix)], graph.nodes.length <= MAX_OPEN_MATRIX),
    graph.edges.length <= MAX_INCIDENCE_COLUMNS && fold('Matriz de incidencia', () => incidence(graph)),
  ]
}

function properties(graph: GraphModel): Block {
  const { n, m, simple, connected, components, regular, complete, tree, density, degreeSequence } =
    graphProperties(graph)
  const answer = (holds: boolean) => (holds ? badge('sí', 'ok') : badge('no'))
  // regular is compared with null because 0 is a valid degree: isolated vertices alone are regular
  // of degree 0. The last row is worked out from m, not added up from the degrees: with 3 edges it
  // says 6 = 2·3, or 3 = |E| for the out-degrees of a directed graph.
  return facts(
    ['Tipo', graph.directed ? 'dirigido' : 'no dirigido'],
    ['Orden |V|', n],
    ['Tamaño |E|', m],
    ['Simple', answer(simple)],
    ['Conexo', connected ? answer(true) : `no (${components} componentes)`],
    ['Bipartito', answer(bipartition(graph).bipartite)],
    ['Regular', regular === null ? 'no' : `sí, de grado ${regular}`],
    ['Completo', answer(complete)],
    ['Árbol', answer(tree)],
    ['Densidad', density.toFixed(3)],
    ['Sucesión de grados', degreeSequence.join(', ')],
    graph.directed ? ['Σ grados de salida', `${m} = |E|`] : ['Σ grados = 2|E|', `${2 * m} = 2·${m}`],
  )
}

const incidence = (graph: GraphModel) => [
  note(
    graph.directed
      ? '+1: la arista sale del vértice; −1: entra; 2: lazo.'
      : '1: el vértice es extremo de la arista; 2: lazo.',
  ),
  drawing(
    () =>
      vertexTable(graph, entriesOf(incidenceMatrix(graph)), {
        columns: graph.edges.map((_, e) => namesOf(graph).edge(e, '')),
      }).el,
  ),
]

/**
 * Takes the matrix first and gives back a function from a vertex to its row of cells, the form
 * vertexTable asks for. Anything but 0 is marked, the −1 of an incoming edge included.
 */
const entriesOf = (matrix: number[][]) => (v: number) =>
  matrix[v]!.map((x) => h('span', { class: x ? 'is-true' : 'st-zero' }, formatGraphNumber(x)))
