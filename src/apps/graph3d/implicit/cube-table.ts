/** Corner k of a cube lies at (k & 1, k >> 1 & 1, k >> 2). An edge is numbered 3 × its lower corner + its axis. */
const edgeNumber = (p: number, q: number) => 3 * (p & q) + Math.log2(p ^ q)

/** Each counter-clockwise as seen from outside. */
const FACES = [
  [0, 2, 3, 1],
  [4, 5, 7, 6],
  [0, 1, 5, 4],
  [2, 6, 7, 3],
  [0, 4, 6, 2],
  [1, 3, 7, 5],
]

/**
 * For each set of corners below the level (bit k for corner k), the edges that carry the corners of its polygons. Their
 * normals point to the corners above the level.
 */
export const CUBE_TABLE: number[][][] = Array.from({ length: 256 }, (_, inside) =>
  polygonsOf(inside).map((edges) => edges.toReversed()),
)

/** On each face every inside corner, or run of them, is cut off by itself: neighbouring cubes then agree. */
function polygonsOf(inside: number): number[][] {
  const isInside = (corner: number) => Boolean((inside >> corner) & 1)
  const links = new Map<number, number>()
  for (const face of FACES) {
    const crossings = face
      .map((p, k) => [p, face[(k + 1) % 4]!] as const)
      .filter(([p, q]) => isInside(p) !== isInside(q))
    for (const [k, [p, q]] of crossings.entries()) {
      if (isInside(p)) links.set(edgeNumber(p, q), edgeNumber(...crossings.at(k - 1)!))
    }
  }
  const polygons: number[][] = []
  for (const start of links.keys()) {
    const polygon: number[] = []
    for (let edge = start; links.has(edge); ) {
      polygon.push(edge)
      edge = links.get(edge)!
      links.delete(polygon.at(-1)!)
    }
    polygons.push(polygon)
  }
  return polygons
}
