import type { GraphModel } from './model.ts'

/** A distance or a weight, to four decimals. One too small for them keeps three digits instead of passing for 0. */
export function formatGraphNumber(x: number, decimals = 4): string {
  if (!Number.isFinite(x)) return x > 0 ? '∞' : '−∞'
  return String(Number(Math.abs(x) < 10 ** -decimals ? x.toPrecision(3) : x.toFixed(decimals)))
}

/** How the messages and tables write the parts of a graph. */
export function namesOf({ nodes, edges }: GraphModel) {
  const name = (vertex: number) => nodes[vertex]?.label ?? '?'
  const list = (vertices: Iterable<number>, between = ', ') => Array.from(vertices, name).join(between)
  return {
    name,
    list,
    route: (vertices: number[]) => list(vertices, ' → '),
    /** A queue or a stack. */
    pile: (vertices: number[]) => list(vertices, ' ') || '∅',
    edge: (e: number, between = '–') => list([edges[e]!.u, edges[e]!.v], between),
  }
}
