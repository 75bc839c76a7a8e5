import { vertexPairKey } from '../graph/model.ts'

/** An edge of a simple graph. */
export type Pair = [number, number]

/** The neighbours of each vertex that has any, in the order of the pairs. */
export function neighboursIn(pairs: Pair[]): Map<number, number[]> {
  const neighbours = new Map(pairs.flat().map((v): [number, number[]] => [v, []]))
  for (const [u, v] of pairs) {
    neighbours.get(u)!.push(v)
    neighbours.get(v)!.push(u)
  }
  return neighbours
}

export const pairsAlong = (path: number[]): Pair[] => path.slice(1).map((v, at) => [path[at]!, v])

/** The parts of a simple graph that no single vertex cuts in two. A bridge is a block of one pair. */
export function biconnectedBlocks(count: number, neighbours: Map<number, number[]>): Pair[][] {
  const discovered = new Map<number, number>()
  const stack: Pair[] = []
  const blocks: Pair[][] = []

  /** Gives the earliest discovery that can be reached from the vertex's subtree. */
  function visit(v: number, parent: number): number {
    const time = discovered.size
    let low = time
    discovered.set(v, time)
    for (const w of neighbours.get(v) ?? []) {
      const known = discovered.get(w)
      if (w === parent || (known !== undefined && known > time)) continue
      const height = stack.push([v, w]) - 1
      const reach = known ?? visit(w, v)
      low = Math.min(low, reach)
      if (reach >= time) blocks.push(stack.splice(height).reverse())
    }
    return low
  }
  for (let v = 0; v < count; v++) if (!discovered.has(v)) visit(v, -1)
  return blocks
}

/**
 * Lays a block in the plane by the method of Demoucron, Malgrange and Pertuiset: a cycle, then path after path, each
 * across a face. `order` holds them as far as it came.
 */
export function embedBlock(pairs: Pair[]): { planar: boolean; order: number[][] } {
  const neighbours = neighboursIn(pairs)
  const cycle = firstCycle(neighbours, pairs[0]![0])
  const faces = [cycle, cycle]
  const order: number[][] = []
  const placed = new Set<number>()
  const pending = new Map(pairs.map((pair) => [vertexPairKey(...pair), pair]))

  function embed(path: number[]) {
    order.push(path)
    for (const v of path) placed.add(v)
    for (const pair of pairsAlong(path)) pending.delete(vertexPairKey(...pair))
  }

  embed([...cycle, cycle[0]!])
  while (pending.size) {
    let choice: { fragment: Fragment; face: number[] } | undefined
    for (const fragment of fragmentsOf(pending.values(), neighbours, placed)) {
      const [face, other] = faces.filter((each) => fragment.contacts.every((v) => each.includes(v)))
      if (!face) return { planar: false, order }
      if (!choice || !other) choice = { fragment, face }
      if (!other) break
    }
    const { fragment, face } = choice!
    const path = pathAcross(fragment, neighbours)
    faces.splice(faces.indexOf(face), 1, ...splitFace(face, path))
    embed(path)
  }
  return { planar: true, order }
}

/** A piece that is still to be placed, and the placed vertices that it hangs from. */
interface Fragment {
  inner: Set<number>
  contacts: number[]
}

function* fragmentsOf(
  pending: Iterable<Pair>,
  neighbours: Map<number, number[]>,
  placed: Set<number>,
): Generator<Fragment> {
  for (const pair of pending) if (pair.every((v) => placed.has(v))) yield { inner: new Set(), contacts: pair }
  const seen = new Set(placed)
  for (const first of neighbours.keys()) {
    if (seen.has(first)) continue
    const [inner, contacts] = [new Set([first]), new Set<number>()]
    for (const v of inner) {
      seen.add(v)
      for (const w of neighbours.get(v)!) (placed.has(w) ? contacts : inner).add(w)
    }
    yield { inner, contacts: [...contacts] }
  }
}

/** In a block every vertex has a way on, so a walk that never turns back meets itself. */
function firstCycle(neighbours: Map<number, number[]>, start: number): number[] {
  const walk = [start]
  for (;;) {
    const next = neighbours.get(walk.at(-1)!)!.find((w) => w !== walk.at(-2))!
    if (walk.includes(next)) return walk.slice(walk.indexOf(next)).reverse()
    walk.push(next)
  }
}

/** A shortest way through the fragment from its first contact to another one. */
function pathAcross({ inner, contacts }: Fragment, neighbours: Map<number, number[]>): number[] {
  if (!inner.size) return contacts
  const start = contacts[0]!
  const paths = new Map([[start, [start]]])
  for (const [v, path] of paths) {
    for (const w of neighbours.get(v)!) {
      if (paths.has(w)) continue
      if (inner.has(w)) paths.set(w, [...path, w])
      else if (v !== start) return [...path, w]
    }
  }
  throw new Error('A fragment of a block has two contacts.')
}

function splitFace(face: number[], path: number[]): number[][] {
  const from = face.indexOf(path[0]!)
  const turned = [...face.slice(from), ...face.slice(0, from)]
  const to = turned.indexOf(path.at(-1)!)
  return [
    [...turned.slice(0, to + 1), ...path.slice(1, -1).reverse()],
    [...turned.slice(to), ...path.slice(0, -1)],
  ]
}
