import { newEntryId } from '../../kit/entry-id.ts'
import type { Selection } from './drawing/drawing.ts'
import { distance, type Point } from './drawing/geometry.ts'
import { exampleGraph, type GraphExample } from './examples.ts'
import {
  type GraphModel,
  hasVertex,
  isWeighted,
  nextFreeLabel,
  sizeFault,
  withoutVertex,
} from './graph/model.ts'
import { namesOf } from './graph/naming.ts'
import type { EditorMode, GraphsState } from './state.ts'

/** Where a finger or the pointer comes down: on a vertex, on an edge, or on the paper. */
export interface Spot {
  point: Point
  vertex?: number
  edge?: number
  /** The vertex beside it, for a finger that may have missed. */
  near?: number
  /** In milliseconds, to tell a double tap by. */
  time: number
}

export interface SessionScreen {
  /** The graph or the algorithm is another one: what was shown of a run belongs to the old one. */
  changed(): void
  /** Only what is chosen has changed. */
  selected(): void
  say(text: string): void
  /** Asks for the weight of an edge; without one, asks no longer. */
  askWeight(edge?: number): void
}

const ENDS = [
  ['src', 'origen'],
  ['dst', 'destino'],
] as const

const DOUBLE_TAP = { ms: 380, distance: 12 }

export type GraphSession = ReturnType<typeof createGraphSession>

/** A graph while it is edited: what is chosen in it, and what a press does. */
export function createGraphSession(state: GraphsState, screen: SessionScreen) {
  /** Whether weights of 1 were shown before there were others. */
  let showedOnes = false
  let hasWeights = isWeighted(state.graph)
  state.showW ||= hasWeights
  let selection: Selection = {}
  let lastPress: { time: number; point: Point } | undefined

  /** An end that has gone no longer counts. */
  function changed(message = '') {
    if (hasWeights !== isWeighted(state.graph)) {
      hasWeights = !hasWeights
      if (hasWeights) showedOnes = state.showW
      state.showW = hasWeights || showedOnes
    }
    const gone = ENDS.filter(([key]) => state[key] && !hasVertex(state.graph, state[key]))
    const told = gone.map(([key, name]) => `${name} ${state[key]}`).join(', ')
    for (const [key] of gone) state[key] = ''
    selection = {}
    screen.askWeight()
    screen.changed()
    screen.say(told ? `${message} Ya no cuenta: ${told}.`.trim() : message)
  }

  function setGraph(graph: GraphModel, message?: string) {
    state.graph = graph
    changed(message)
  }

  /** Puts another graph in the place of the whole one. */
  function replaceGraph(graph: GraphModel) {
    setGraph({ ...graph, id: newEntryId() })
  }

  function select(next: Selection) {
    selection = next
    screen.selected()
  }

  function addVertex(point: Point) {
    const { graph } = state
    const fault = sizeFault(graph.nodes.length + 1, 0)
    if (fault) return screen.say(fault)
    const label = nextFreeLabel(graph)
    setGraph({ ...graph, nodes: [...graph.nodes, { label, ...point }] }, `Vértice ${label} añadido.`)
  }

  function connect(vertex?: number) {
    const { graph } = state
    const { name, list } = namesOf(graph)
    const { pending } = selection
    if (vertex === undefined || pending === undefined) {
      select({ pending: vertex })
      if (vertex === undefined) return screen.say('Toca el vértice de origen.')
      return screen.say(`Origen ${name(vertex)}: toca el destino (el mismo vértice crea un lazo).`)
    }
    const fault = sizeFault(0, graph.edges.length + 1)
    if (fault) return screen.say(fault)
    const edge = list([pending, vertex], graph.directed ? '→' : '–')
    setGraph(
      { ...graph, edges: [...graph.edges, { u: pending, v: vertex, w: 1 }] },
      `Arista ${edge} añadida (peso 1; modo «peso» para cambiarlo).`,
    )
  }

  /** False when there is nothing to delete. */
  function remove(vertex?: number, edge?: number): boolean {
    const { graph } = state
    const names = namesOf(graph)
    if (vertex !== undefined) setGraph(withoutVertex(graph, vertex), `Vértice ${names.name(vertex)} borrado.`)
    else if (edge !== undefined)
      setGraph({ ...graph, edges: graph.edges.toSpliced(edge, 1) }, `Arista ${names.edge(edge)} borrada.`)
    else return false
    return true
  }

  function isSecondTap({ time, point }: Spot): boolean {
    const isSecond =
      !!lastPress &&
      time - lastPress.time < DOUBLE_TAP.ms &&
      distance(point, lastPress.point) < DOUBLE_TAP.distance
    lastPress = isSecond ? undefined : { time, point }
    return isSecond
  }

  return {
    changed,
    setGraph,
    replaceGraph,
    selection: () => selection,
    removeSelected: () => remove(selection.selected, selection.selectedEdge),
    setWeight(edge: number, w: number, message?: string) {
      const edges = state.graph.edges.with(edge, { ...state.graph.edges[edge]!, w })
      setGraph({ ...state.graph, edges }, message)
    },

    setMode(mode: EditorMode) {
      state.cur = mode
      screen.askWeight()
      select({ ...selection, pending: undefined })
    },

    /** Does there what the mode says. The vertex that it takes, if any, follows the pointer, or an edge from it does. */
    press(spot: Spot): number | undefined {
      const { point, edge, near } = spot
      const mode = state.cur
      const mayMiss = mode === 'edge' || (mode !== 'node' && edge === undefined)
      const vertex = spot.vertex ?? (mayMiss ? near : undefined)
      const isDouble = isSecondTap(spot) && mode === 'move' && vertex === undefined
      if (mode === 'del') remove(vertex, edge)
      else if (mode === 'edge') {
        if (vertex === undefined) connect()
        return vertex
      } else if (mode === 'weight' || (isDouble && edge !== undefined)) {
        if (edge === undefined) return
        select({ selectedEdge: edge })
        screen.askWeight(edge)
      } else if (vertex !== undefined) {
        select({ selected: vertex })
        return vertex
      } else if (isDouble || (mode === 'node' && edge === undefined)) addVertex(point)
      else select({ selectedEdge: edge })
    },

    /** An edge was drawn from one vertex to another, or to none. On the same one that was a tap: one of the two that make an edge. */
    link(from: number, to?: number) {
      if (from !== to) selection = { pending: from }
      connect(to)
    },

    load(example: GraphExample) {
      const { algo, src, dst = '' } = example
      Object.assign(state, { algo, src, dst })
      replaceGraph(exampleGraph(example))
    },
  }
}
