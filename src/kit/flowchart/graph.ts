/** A program's flowchart, whether it comes from blocks or from Python. Its first node is the entry. */
export interface FlowGraph<Node extends FlowNode = FlowNode> {
  nodes: Node[]
  edges: FlowEdge[]
  /** The auxiliary functions, each of which has a flowchart of its own. */
  functions: { name: string; line: number | null; endLine: number | null; id: string }[]
  /** The function that is drawn; null for the main program. */
  scope: string | null
  /** The program was too long to be drawn whole. */
  truncated: boolean
}

/** In place of the graph of a program that cannot be read. */
export interface FlowFailure {
  error: string
  line?: number | null
}

export type FlowNodeType =
  'start' | 'end' | 'process' | 'decision' | 'loop' | 'io' | 'call' | 'return' | 'jump' | 'note' | 'def'

export interface FlowNode {
  id: string
  type: FlowNodeType
  /** May hold line breaks. */
  label: string
  /** The source lines that it stands for, counted from 1. */
  line?: number | null
  endLine?: number | null
}

/** What a question or the head of a loop says on the arrows that leave it, and how they are told apart. `python/program/flow.py` writes the same. */
export type FlowLabel = 'Sí' | 'No' | 'repetir' | 'fin'

export interface FlowEdge {
  from: string
  to: string
  label?: FlowLabel | null
  /** Returns to the head of a loop. */
  back?: boolean
}

/** The id of the innermost statement that holds a source line, or else that of the start of its function. */
export function findFlowNodeAtLine(nodes: readonly FlowNode[], line: number): string | null {
  const span = (node: FlowNode) => (node.endLine ?? node.line!) - node.line!
  const holding = nodes.filter(
    (node) => node.line != null && node.line <= line && line <= node.line + span(node),
  )
  const [innermost] = holding
    .filter(({ type }) => type !== 'start' && type !== 'end')
    .sort((a, b) => span(a) - span(b))
  return (innermost ?? holding.find(({ type }) => type === 'start'))?.id ?? null
}
