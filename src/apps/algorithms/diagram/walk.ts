import type { FlowEdge, FlowGraph } from '../../../kit/flowchart/graph.ts'

/** The selected node of a flowchart, moved along its arrows by the four keys. */
export class FlowWalk {
  private trail: string[] = []
  /** While ◀ is pressed again and again: the node whose predecessors it goes round, and how many it has shown. */
  private round?: { of: string; shown: number }

  constructor(public at: string) {}

  move(direction: 'up' | 'down' | 'left' | 'right', { nodes, edges }: FlowGraph): void {
    const into = (id: string) =>
      edges.filter(({ to }) => to === id).sort((a, b) => Number(a.back) - Number(b.back))
    const round = this.round ?? { of: this.at, shown: 0 }
    this.round = undefined
    let next: string | undefined
    if (direction === 'up') {
      const last = this.trail.pop()
      this.at = nodes.find(({ id }) => id === last)?.id ?? into(this.at)[0]?.from ?? this.at
      return
    }
    if (direction === 'left') {
      const sources = [...new Set(into(round.of).map(({ from }) => from))]
      next = sources[round.shown % sources.length]
      this.round = next ? { of: round.of, shown: round.shown + 1 } : undefined
    } else {
      const out = edges.filter(({ from }) => from === this.at).sort((a, b) => leadsOut(a) - leadsOut(b))
      next = out.at(direction === 'down' ? 0 : -1)?.to
    }
    if (!next) return
    if (next !== this.at && !(direction === 'left' && round.shown)) this.trail.push(this.at)
    this.at = next
  }
}

const leadsOut = ({ label }: FlowEdge) => Number(label === 'No' || label === 'fin')
