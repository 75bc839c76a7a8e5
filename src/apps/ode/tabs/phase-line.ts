import { findLandmarks } from '../../../engines/numeric/analysis/landmarks.ts'
import { nxFormatNumber as format } from '../../../kit/frames/table.ts'
import { slopeAtZero } from '../analysis/linearization.ts'

const MOST_LISTED = 8

/** What is said of the equilibria of y′ = g(y). */
export function phaseLine(g: (y: number) => number): string[] {
  const { roots, zeroSpans, zeroThroughout, complete } = findLandmarks(g, -20, 20)
  // The nearest to 0, where the plane is. A population may have its balance at thousands.
  const near = nearest(roots)
  const isFull = near.length === MOST_LISTED || zeroThroughout
  const far = isFull ? [] : FAR.map(([a, b]) => findLandmarks(g, a, b, FAR_SEARCH))
  const beyond = far.flatMap((part) => (part.complete ? part.roots : [])).filter((y) => Math.abs(y) > 20)
  const listed = nearest([...near, ...beyond]).sort((a, b) => a - b)
  const lines = listed.map((y) => {
    const slope = slopeAtZero(g, y, 1)
    const kind =
      slope < 0 ? 'estable (atractor)' : slope > 0 ? 'inestable (repulsor)' : 'semiestable o degenerado'
    return `y = ${format(y, 6)}: f′(y*) = ${format(slope, 4)} → ${kind}`
  })
  if (zeroThroughout) lines.push('f es 0 en todas partes: toda constante es un equilibrio.')
  else
    for (const [a, b] of zeroSpans.slice(0, MOST_LISTED))
      lines.push(`f se anula en todo el tramo de ${format(a, 4)} a ${format(b, 4)}.`)
  if (roots.length > near.length) lines.push(`Hay ${roots.length - near.length} más en [−20, 20].`)
  if (!complete) lines.push('La búsqueda no ha sido completa: puede haber más equilibrios.')
  if (far.some((part) => !part.complete && part.roots.length)) lines.push('Hay más fuera de [−20, 20].')
  return lines.length ? lines : ['No hay equilibrios en [−20, 20].']
}

const nearest = (roots: readonly number[]) =>
  roots.toSorted((a, b) => Math.abs(a) - Math.abs(b)).slice(0, MOST_LISTED)

const FAR = [20, 200, 2000].flatMap(
  (y) =>
    [
      [y, 10 * y],
      [-10 * y, -y],
    ] as const,
)
/** Short, for it is done while the formula is typed. */
const FAR_SEARCH = { samples: 200, maxEvaluations: 4000 }
