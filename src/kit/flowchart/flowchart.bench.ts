import type { FlowEdge, FlowNode } from './graph.ts'
import { layoutFlowchart } from './layout.ts'

/** One long chain of conditions, the worst case: every branch runs down to the end, past all the others. */
function conditions(count: number) {
  const nodes: FlowNode[] = []
  const edges: FlowEdge[] = []
  for (let n = 0; n < count / 2; n++) {
    nodes.push(
      { id: `if${n}`, type: 'decision', label: `x = ${n}` },
      { id: `do${n}`, type: 'process', label: 'y := 1' },
    )
    edges.push(
      { from: `if${n}`, to: `do${n}` },
      { from: `if${n}`, to: `if${n + 1}` },
      { from: `do${n}`, to: 'end' },
    )
  }
  nodes.push({ id: 'end', type: 'end', label: 'Fin' })
  return () => layoutFlowchart({ nodes, edges })
}

export default {
  'the layout of 100 nodes (aim: 50 ms)': conditions(100),
  'the layout of 400 nodes': conditions(400),
}
