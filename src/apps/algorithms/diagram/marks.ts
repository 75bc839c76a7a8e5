import { counted } from '../../../engines/text/wording.ts'
import type { FlowEdge } from '../../../kit/flowchart/graph.ts'
import type { RunResult } from '../run/run.ts'
import { type BlockGraph, type BlockNode, EMPTY_LINE } from './graph.ts'

/** Where a run went, by node id. */
export interface FlowRunMarks {
  count: Map<string, number>
  unvisited: Set<string>
  /** By `edgeKey`. */
  taken: Set<string>
  badges: Map<string, { text: string; title: string }>
  /** What to say of a node when it is selected. */
  notes: Map<string, string>
  error: string | null
}

export const edgeKey = ({ from, to, label }: FlowEdge): string => `${from} ${to} ${label ?? ''}`

export function flowRunMarks({ nodes, edges }: BlockGraph, result: RunResult): FlowRunMarks {
  const failed = result.error?.bloque
  const error = failed
    ? (nodes.find(({ id }) => id === failed) ?? nodes.find(({ block }) => block === failed))
    : undefined
  const marks: FlowRunMarks = {
    count: new Map(),
    unvisited: new Set(),
    taken: new Set(),
    badges: new Map(),
    notes: new Map(),
    error: error?.id ?? null,
  }
  const byId = new Map(nodes.map((node) => [node.id, node]))
  const visits = (id: string | null) => (id && result.visitas[id]) || 0
  const wasCalled = nodes.some(({ type, block }) => type !== 'start' && visits(block) > 0)

  /** The arm of the node's block at which the run stopped, or −1. That last time has no outcome to be counted by. */
  const failedArm = ({ block }: BlockNode) =>
    error?.block === block && visits(block) ? (error.armIndex ?? -1) : -1

  /** How often the run went along an arrow. Its source comes earlier among the nodes, unless it is a back edge. */
  function passes({ from, label }: FlowEdge): number {
    const source = byId.get(from)!
    const stopped = Number(source === error)
    if (source.armIndex !== undefined) {
      const { yes, asked } = armCounts(source, result)
      return label === 'Sí' ? yes : asked - yes + Number(failedArm(source) > source.armIndex)
    }
    if (!source.leavers) return (marks.count.get(from) ?? 0) - stopped
    const rounds = result.vueltas[from] ?? 0
    const reached = visits(from) - rounds
    if (label === (source.kind === 'repetir' ? 'No' : source.kind === 'mientras' ? 'Sí' : 'repetir')) {
      return source.kind === 'repetir' ? rounds - reached : rounds
    }
    return reached - stopped - source.leavers.reduce((sum, id) => sum + visits(id), 0)
  }

  function timesRun(node: BlockNode): number {
    if (node.type === 'start') return Number(node.kind === 'inicio' || wasCalled)
    if (node.type === 'end') return Number(result.ok && marks.count.get(nodes[0]!.id)! > 0)
    if (node.armIndex !== undefined)
      return armCounts(node, result).asked + Number(failedArm(node) >= node.armIndex)
    if (!takesNoStep(node, result) && node.kind !== 'repetir') return visits(node.block)
    const arrivals = edges
      .filter(({ to, back }) => to === node.id && !back)
      .reduce((sum, edge) => sum + passes(edge), 0)
    return node.kind === 'repetir' && arrivals > 0 ? visits(node.block) : Math.max(0, arrivals)
  }

  for (const node of nodes) {
    const count = timesRun(node)
    marks.count.set(node.id, count)
    if (!count) marks.unvisited.add(node.id)
    const [note, badge] = told(node, count, result)
    if (note) marks.notes.set(node.id, note)
    if (badge) marks.badges.set(node.id, { text: badge, title: note! })
  }
  for (const edge of edges) {
    if (passes(edge) > 0 && !marks.unvisited.has(edge.from) && !marks.unvisited.has(edge.to))
      marks.taken.add(edgeKey(edge))
  }
  return marks
}

/** Notes, definitions and empty lines are passed without being counted. */
const takesNoStep = ({ type, label, block }: BlockNode, { visitas }: RunResult) =>
  type === 'note' || type === 'def' || (label === EMPTY_LINE && !visitas[block!])

/** Arms are tried in order: one is asked whenever the outcome was its own or a later one. */
function armCounts({ block, armIndex }: BlockNode, { ramas }: RunResult) {
  const outcomes = Object.entries(ramas[block!] ?? {})
  const asked = outcomes.reduce(
    (sum, [outcome, times]) => (Number(outcome) < armIndex! ? sum : sum + times),
    0,
  )
  return { asked, yes: ramas[block!]?.[armIndex!] ?? 0 }
}

function told(node: BlockNode, count: number, result: RunResult): [note?: string, badge?: string] {
  const times = (count: number) => counted(count, 'vez', 'veces')
  if (node.type === 'start' || node.type === 'end' || takesNoStep(node, result)) return []
  if (node.armIndex !== undefined) {
    const { yes } = armCounts(node, result)
    if (!yes) return [count ? 'no se cumplió nunca' : 'no se llegó a preguntar']
    return [`se cumplió ${times(yes)}`, yes > 1 ? `✓${yes}` : '✓']
  }
  if (!count) return ['no se ejecutó']
  const rounds = result.vueltas[node.id] ?? 0
  return node.leavers ? [counted(rounds, 'vuelta'), `×${rounds}`] : [`se ejecutó ${times(count)}`]
}
