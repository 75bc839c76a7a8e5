/*
 * Times the building of geometry from lines that were parsed beforehand, and for a sphere the
 * extraction of its triangles.
 */
import { extractSurface, type ImplicitJob } from '../implicit/sampling.ts'
import { parseObjectLine } from '../language.ts'
import { normalizeGraph3dState } from '../state.ts'
import { buildObjectGeometry } from './objects.ts'

function meshing(line: string) {
  const [descriptor, { box }] = [parseObjectLine(line), normalizeGraph3dState(null).settings]
  return () => buildObjectGeometry(descriptor, {}, box)
}

/**
 * An implicit equation yields only a job here, so its lattice work is timed by extractSurface.
 */
const sphere = meshing('x^2 + y^2 + z^2 = 9')() as ImplicitJob

export default {
  'meshing z = sin(x)·cos(y) at normal quality (aim: 16 ms)': meshing('z = sin(x) cos(y)'),
  'meshing z = tan(x·y), all poles': meshing('z = tan(x y)'),
  'meshing a torus': meshing('((3 + cos v) cos u, (3 + cos v) sin u, sin v)'),
  'extracting a sphere': () => extractSurface(sphere),
}
