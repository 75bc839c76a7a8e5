import { join, joinEntries, renamed } from '../../../shell/records/join.ts'
import type { GraphModel } from './model.ts'

/**
 * One graph out of what two windows have made of `base`. One that was given as a whole is joined with no other. Edges know their
 * ends by place, which changes as soon as somebody deletes a vertex: here they go by name.
 */
export function joinGraphs(base: unknown, theirs: unknown, ours: unknown): unknown {
  if (!isGraph(base) || !isGraph(theirs) || !isGraph(ours)) return undefined
  if (ours.id !== base.id) return { ...theirs, ...ours }
  if (theirs.id !== base.id) return theirs
  const [was, there] = [verticesOf(base), verticesOf(theirs)]
  const here = renamed(verticesOf(ours), was, there)
  const vertices = joinEntries(was, there, here)
  const edgesOf = ({ edges }: GraphModel, ends: Vertex[]) =>
    edges.map((edge) => ({ ...edge, u: ends[edge.u]?.id, v: ends[edge.v]?.id }))
  const place = (end: unknown) => vertices.findIndex(({ id }) => id === end)
  const joined = join(edgesOf(base, was), edgesOf(theirs, there), edgesOf(ours, here))
  const edges = (joined as ReturnType<typeof edgesOf>)
    .map((edge) => ({ ...edge, u: place(edge.u), v: place(edge.v) }))
    .filter(({ u, v }) => u >= 0 && v >= 0)
  const made = { nodes: vertices.map(({ node }) => node), edges }
  return join(base, { ...theirs, ...made }, { ...ours, ...made })
}

type Vertex = ReturnType<typeof verticesOf>[number]

/** Until the graph is read again, two may have one name. */
function verticesOf({ nodes }: GraphModel) {
  const names = nodes.map(({ label }) => label)
  const namesakes = (at: number) => names.slice(0, at).filter((name) => name === names[at])
  return nodes.map((node, at) => ({ id: `${names[at]} ${namesakes(at).length}`, node }))
}

const isGraph = (saved: unknown): saved is GraphModel => {
  const { nodes, edges } = (saved ?? {}) as Partial<GraphModel>
  return Array.isArray(nodes) && Array.isArray(edges)
}
