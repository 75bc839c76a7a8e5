import type { Worked } from '../formulas.ts'
import { dot, type Mesh, normalOf } from './meshes.ts'

export interface Solid {
  volume: Worked
  /** Absent when the solid has no bases to tell it from. */
  lateral?: Worked
  total: Worked
  extra: [label: string, value: number][]
  mesh: Mesh
  /** A polyhedron, which has an Euler relation; a round solid with seams; or one without. */
  look: 'faceted' | 'round' | 'smooth'
  /** Lines for the 3D graphs. */
  plot3d: string[]
}

/** A number inside a graph line. */
export function lineNumber(value: number): string {
  const text = String(Number(value.toPrecision(10)))
  return /[-e]/.test(text) ? `(${text})` : text
}

/** A convex polyhedron. Its line says that a point is on one face and beyond none. */
export function faceted(mesh: Mesh): Pick<Solid, 'mesh' | 'look' | 'plot3d'> {
  const planes = mesh.f.map(([i, j, k]) => {
    const normal = normalOf(mesh.v[i!]!, mesh.v[j!]!, mesh.v[k!]!)
    const terms = [
      ...normal.map((value, axis) => [Number(value.toFixed(10)), `*${'xyz'[axis]}`] as const),
      [-dot(normal, mesh.v[i!]!), ''] as const,
    ]
    return terms
      .filter(([value]) => value)
      .map(([value, letter]) => lineNumber(value) + letter)
      .join(' + ')
  })
  return { mesh, look: 'faceted', plot3d: [`max(${planes.join(', ')}) = 0`] }
}
