import { netSum } from '../../../domain/geometry/cancellation.ts'

type Point3 = [number, number, number]

/** How far each nappe reaches from the apex, along the axis. */
export const NAPPE_HEIGHT = 3

export interface ConeSection {
  type: string
  why: string
  /** The third coordinate runs along the axis. A single point is the apex. */
  curves: Point3[][]
}

/** The cut of a double cone of half-angle α with the plane z = c + x·tan β, as far as generatrices of length L go. */
export function coneSection(alpha: number, beta: number, c: number, L: number): ConeSection {
  const [slope, cos, sin, rim] = [Math.tan(alpha), Math.cos(beta), Math.sin(beta), L * Math.cos(alpha)]
  const steepness = netSum(slope * sin, -cos)
  const [type, why] = (c ? CURVES : THROUGH_APEX)[
    c && !beta ? 'level' : steepness < 0 ? 'gentle' : steepness ? 'steep' : 'parallel'
  ]
  if (!c && steepness < 0) return { type, why, curves: [[[0, 0, 0]]] }

  // At the distance s up the plane's slope, the cut is at y = ±√g(s), and g is the product of two linear factors.
  const rates = [steepness, slope * sin + cos]
  const g = (s: number) => (slope * c + rates[0]! * s) * (slope * c + rates[1]! * s)
  const vertices = rates.map((rate) => (-slope * c) / rate)
  const [low, high] = [(-rim - c) / sin, (rim - c) / sin]
  const cuts = [...new Set([low, high, ...vertices])]
    .filter((s) => Number.isFinite(s) && s >= low && s <= high)
    .sort((s, t) => s - t)
  const curves = cuts.slice(1).flatMap((to, i) => {
    const from = cuts[i]!
    if (g((from + to) / 2) < 0) return []
    const half = (side: number) =>
      Array.from({ length: 61 }, (_, k): Point3 => {
        const s = from + ((to - from) * (1 - Math.cos((Math.PI * k) / 60))) / 2
        return [s * cos, side * Math.sqrt(Math.max(0, g(s))), c + s * sin]
      })
    return [
      vertices.includes(from) ? [...half(-1).reverse(), ...half(1)] : [...half(1), ...half(-1).reverse()],
    ]
  })
  return { type, why, curves }
}

/** The planes that give each kind of section of a cone of half-angle α, in degrees. */
export const CONE_PRESETS: [label: string, plane: (alpha: number) => { beta: number; c: number }][] = [
  ['Circunferencia', () => ({ beta: 0, c: 1.5 })],
  ['Elipse', (alpha) => ({ beta: Math.round((90 - alpha) / 2), c: 1.3 })],
  ['Parábola', (alpha) => ({ beta: 90 - alpha, c: 1.3 })],
  ['Hipérbola', (alpha) => ({ beta: 90 - Math.round(alpha / 5), c: 2 })],
  ['Punto', () => ({ beta: 0, c: 0 })],
  ['Recta', (alpha) => ({ beta: 90 - alpha, c: 0 })],
  ['Dos rectas', (alpha) => ({ beta: 90 - Math.round(alpha / 5), c: 0 })],
]

/** Both nappes, about the upright y axis. */
export function coneMesh(alpha: number) {
  return gridMesh(16, 40, (u, v) => {
    const height = NAPPE_HEIGHT * (1 - 2 * u)
    const radius = Math.abs(height) * Math.tan(alpha)
    return [radius * Math.cos(2 * Math.PI * v), height, radius * Math.sin(2 * Math.PI * v)]
  })
}

/** A piece of the cutting plane that holds all of the section. */
export function planeMesh(alpha: number, beta: number, c: number) {
  const [cos, sin] = [Math.cos(beta), Math.sin(beta)]
  const [height, radius] = [NAPPE_HEIGHT + 0.3, NAPPE_HEIGHT * Math.tan(alpha) + 0.3]
  const [from, to] = [
    Math.max(-radius / cos, (-height - c) / sin),
    Math.min(radius / cos, (height - c) / sin),
  ]
  return gridMesh(6, 6, (u, v) => {
    const s = from + (to - from) * u
    return [s * cos, c + s * sin, radius * (2 * v - 1)]
  })
}

function gridMesh(rows: number, columns: number, place: (u: number, v: number) => Point3) {
  const v: Point3[] = []
  const f: number[][] = []
  for (let i = 0; i <= rows; i++) {
    for (let j = 0; j <= columns; j++) {
      const at = v.push(place(i / rows, j / columns)) - 1
      if (i && j) f.push([at - columns - 2, at - columns - 1, at, at - 1])
    }
  }
  return { v, f }
}

type Verdicts = Record<'level' | 'gentle' | 'parallel' | 'steep', [type: string, why: string]>

const CURVES: Verdicts = {
  level: ['Circunferencia', 'El plano es perpendicular al eje del cono.'],
  gentle: [
    'Elipse',
    'El plano está menos inclinado que las generatrices y las corta todas en una misma hoja.',
  ],
  parallel: [
    'Parábola',
    'El plano es paralelo a una generatriz: corta una sola hoja y la curva no se cierra.',
  ],
  steep: ['Hipérbola', 'El plano está más inclinado que las generatrices y corta las dos hojas.'],
}

const POINT: [string, string] = [
  'Punto (elipse degenerada)',
  'El plano pasa por el vértice y no toca el cono en ningún otro punto.',
]
const THROUGH_APEX: Verdicts = {
  level: POINT,
  gentle: POINT,
  parallel: [
    'Recta doble',
    'El plano pasa por el vértice y es tangente al cono a lo largo de una generatriz.',
  ],
  steep: ['Par de rectas que se cortan', 'El plano pasa por el vértice y contiene dos generatrices.'],
}
