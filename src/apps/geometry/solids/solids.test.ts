/*
 * Checks the catalogue's closed formulas against volumes and areas measured on the meshes, and the
 * counts of faces, vertices and edges of some polyhedra.
 */
import { expect, test } from 'vitest'
import { cross, dot } from '../../../domain/geometry/space.ts'
import { SOLIDS } from './catalogue.ts'
import { countParts, minus } from './meshes.ts'

const cases = [
  ...Object.values(SOLIDS).map(({ name, params, build }) => ({
    name,
    solid: build(Object.fromEntries(params.map(([key, , value]) => [key, value]))),
  })),
  ...[1, 2, 3, 5].map((tipo) => ({
    name: `poliedro ${tipo}`,
    solid: SOLIDS.poliedro.build({ tipo, a: 3e-9 }),
  })),
  { name: 'casquete mayor', solid: SOLIDS.casquete.build({ R: 2, h: 3 }) },
]

// Each face is cut into a fan of triangles from its first vertex. Each triangle adds the signed
// volume of its tetrahedron with the origin, so inward-facing faces would subtract.
test.each(cases)('the formulas of $name agree with its mesh', ({ solid: { mesh, volume, total, look } }) => {
  let [meshVolume, meshArea] = [0, 0]
  for (const face of mesh.f) {
    const [first, ...rest] = face.map((i) => mesh.v[i]!)
    for (let i = 1; i < rest.length; i++) {
      const normal = cross(minus(rest[i - 1]!, first!), minus(rest[i]!, first!))
      meshVolume += dot(first!, normal) / 6
      meshArea += Math.hypot(...normal) / 2
    }
  }
  // Flat faces match up to rounding; curved surfaces are only approximated. The error is relative,
  // so solids with edges of 3e-9 are tested as strictly.
  const slack = look === 'faceted' ? 1e-12 : 0.02
  expect(Math.abs(meshVolume / volume[0] - 1)).toBeLessThan(slack)
  expect(Math.abs(meshArea / total[0] - 1)).toBeLessThan(slack)
})

// Every row satisfies faces + vertices − edges = 2, as in 6 + 8 − 12.
test.each([
  [SOLIDS.poliedro.build({ tipo: 2, a: 1 }), 6, 8, 12],
  [SOLIDS.poliedro.build({ tipo: 4, a: 1 }), 12, 20, 30],
  [SOLIDS.piramide.build({ n: 5, l: 1, h: 1 }), 6, 6, 10],
  [SOLIDS.prisma.build({ n: 60, l: 1, h: 1 }), 62, 120, 180],
])('faces, vertices and edges: %#', ({ mesh }, faces, vertices, edges) => {
  expect(countParts(mesh)).toEqual({ faces, vertices, edges })
})
