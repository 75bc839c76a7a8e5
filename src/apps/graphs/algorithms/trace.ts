export type ClassMark = `c${number}`
export type NodeMark = 'src' | 'sink' | 'cur' | 'front' | 'vis' | 'path' | 'neg' | 'cS' | 'cT' | ClassMark
export type EdgeMark = 'tree' | 'try' | 'path' | 'back' | 'neg' | 'cut' | 'flow' | 'match' | 'rej' | ClassMark

/** What is drawn on a graph, by the index of the vertex or edge. */
export interface Marks {
  nodes: (NodeMark | undefined)[]
  edges: (EdgeMark | undefined)[]
  /** Texts beside the vertices. Under `e` and an edge's index, a text in the place of its weight. */
  labels: Record<number | `e${number}`, string>
}

export interface Step extends Marks {
  msg: string
  /** What the step adds to the table of states. */
  row?: string[]
  /** What it shows in the place of that table. */
  matrix?: number[][]
}

/** What the result of every algorithm holds besides its own findings. */
export interface Recording {
  headers: string[]
  steps: Step[]
}

export interface Path {
  nodes: number[]
  edges: number[]
}

export type StepTrace = ReturnType<typeof createStepTrace>

/** An algorithm changes the marks as it likes; each `step` keeps them as they then are. */
export function createStepTrace(headers: string[] = []) {
  const marks: Marks = { nodes: [], edges: [], labels: {} }
  const steps: Step[] = []
  const { nodes, edges, labels } = marks

  function step(msg: string, row?: (string | number)[], matrix?: number[][]) {
    steps.push({
      msg,
      nodes: nodes.slice(),
      edges: edges.slice(),
      labels: { ...labels },
      row: row?.map(String),
      matrix,
    })
  }
  return {
    ...marks,
    steps,
    step,
    mark(path: Path, mark: NodeMark & EdgeMark) {
      for (const v of path.nodes) nodes[v] = mark
      for (const e of path.edges) edges[e] = mark
    },
    /** Takes one kind of mark from all edges. */
    unmark(mark: EdgeMark) {
      for (const e of edges.keys()) if (edges[e] === mark) edges[e] = undefined
    },
    /** Records the last step. */
    end(msg: string, matrix?: number[][]): Recording {
      step(msg, undefined, matrix)
      return { headers, steps }
    },
  }
}

/** There are eight colours; further classes repeat them. */
export const classMark = (index: number): ClassMark => `c${index % 8}`

/** How each vertex was reached: from which vertex and by which edge, −1 for none. */
export interface Predecessors {
  prev: number[]
  prevEdge: number[]
}

export const noPredecessors = (count: number): Predecessors => ({
  prev: Array(count).fill(-1),
  prevEdge: Array(count).fill(-1),
})

/** The path that leads to the target. On a cycle of predecessors it goes round once. */
export function tracePath({ prev, prevEdge }: Predecessors, target: number): Path {
  const path: Path = { nodes: [], edges: [] }
  for (let v = target; v >= 0 && !path.nodes.includes(v); v = prev[v]!) {
    path.nodes.unshift(v)
    if (prevEdge[v]! >= 0) path.edges.unshift(prevEdge[v]!)
  }
  return path
}
