import { dot } from '../../../domain/geometry/space.ts'
import type { Worked } from '../formulas.ts'
import { type Mesh, normalOf } from './meshes.ts'

export interface Solid {
  volume: Worked
  /** Absent when the solid has no bases to tell it from. */
  lateral?: Worked
  total: Worked
  extra: Record<string, number>
  mesh: Mesh
  /** A polyhedron, which has an Euler relation; a round solid with seams; or one without. */
  look: 'faceted' | 'round' | 'smooth'
  /** Lines for the 3D graphs. */
  plot3d: string[]
}

/** A number of a graph line, with the digits that a drawing needs. */
export function lineNumber(value: number): string {
  return String(Number(value.toPrecision(6)))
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
      .replaceAll('+ -', '- ')
  })
  return { mesh, look: 'faceted', plot3d: [`max(${planes.join(', ')}) = 0`] }
}
