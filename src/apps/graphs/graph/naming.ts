import { writeNumber } from '../../../engines/text/write-number.ts'
import type { GraphModel } from './model.ts'

/** A distance or a weight. */
export const formatGraphNumber = (x: number, atMost = 4): string =>
  writeNumber(x, { atMost, full: [-6, 21] }).text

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
