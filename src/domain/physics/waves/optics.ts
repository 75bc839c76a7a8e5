import { demand } from '../checks.ts'

/** The optical axis is the x axis, and the mirror's vertex or the lens's centre the origin. Any one unit of length. */
type Point = readonly [x: number, y: number]

/** An object of height h at the distance p; f > 0 for a concave mirror or a converging lens, infinite for a plane mirror. */
export interface OpticalSetup {
  p: number
  h: number
  f: number
  /** The full height of the mirror or lens. */
  aperture?: number
  /** 1 parallel to the axis, 2 to the origin, 3 along the line through F, 4 through a mirror's centre of curvature. */
  rays?: readonly number[]
}

/** From the object's tip to `hit`, and on along the unit vector `dir`; both are null for a ray that misses. */
export interface TracedRay {
  n: number
  /** Whether it goes through the Gauss image exactly. */
  exact: boolean
  from: Point
  hit: Point | null
  dir: Point | null
}

/** Where rays i and j meet: `real` when the light does, not their backward extensions. */
export interface RayCrossing {
  i: number
  j: number
  x: number
  y: number
  real: boolean
}

/** The paraxial image has its tip at (q, hi), and is real when q > 0. For an object in the focus both are infinite. */
function gaussImage(p: number, f: number, h: number): { q: number; hi: number } {
  const q = !Number.isFinite(f) ? -p : coincide(p, f) ? Infinity : (p * f) / (p - f)
  return { q, hi: h && (-h * q) / p }
}

/** The mirror faces +x, where the object stands. */
export function traceMirrorRays({ p, h, f, aperture, rays }: OpticalSetup) {
  demand(p > 0, 'El objeto debe estar a la derecha del vértice (p > 0).')
  const isPlane = !Number.isFinite(f)
  const from: Point = [p, h]
  const [F, C]: (Point | null)[] = isPlane
    ? []
    : [
        [f, 0],
        [2 * f, 0],
      ]
  const half = (aperture ?? (isPlane ? 1e6 : 3.8 * Math.abs(f))) / 2
  const targets: Targets = { 1: [0, h], 2: [0, 0], 3: F, 4: coincide(p, 2 * f) ? null : C }

  const traced = aimRays(from, targets, rays ?? (isPlane ? [1, 2] : [2, 4])).map(({ n, dir }): TracedRay => {
    const flat = C ? null : crossOrigin(from, dir, half)
    const met = C
      ? intersectSphericalMirror(from, dir, C, 2 * f, half)
      : flat && { Q: flat, n: [1, 0] as Point }
    const ray = { n, exact: isPlane || n % 2 === 0, from }
    if (!met) return { ...ray, hit: null, dir: null }
    const twice = 2 * dot(dir, met.n)
    return { ...ray, hit: met.Q, dir: [dir[0] - twice * met.n[0], dir[1] - twice * met.n[1]] }
  })
  const gauss = gaussImage(p, f, h)
  return { gauss, F: F ?? null, C: C ?? null, half, rays: traced, ...findRayCrossings(traced) }
}

/** A thin lens; the object stands at x = −p and the light goes towards +x. */
export function traceLensRays({ p, h, f, aperture = 1e6, rays = [1, 2, 3] }: OpticalSetup) {
  demand(p > 0, 'El objeto debe estar a la izquierda de la lente (p > 0).')
  const [from, F, Fp]: [Point, Point, Point] = [
    [-p, h],
    [-f, 0],
    [f, 0],
  ]
  const targets: Targets = { 1: [0, h], 2: [0, 0], 3: coincide(p, f) ? null : F }
  const traced = aimRays(from, targets, rays).map(({ n, dir }): TracedRay => {
    const hit = crossOrigin(from, dir, aperture / 2)
    return { n, exact: true, from, hit, dir: hit && unit([1, dir[1] / dir[0] - hit[1] / f]) }
  })
  return { gauss: gaussImage(p, f, h), F, Fp, rays: traced, ...findRayCrossings(traced) }
}

/** Where a ray meets the cap of the sphere around the vertex, and the unit normal there, away from the centre. */
function intersectSphericalMirror(from: Point, dir: Point, centre: Point, R: number, half: number) {
  const offset = minus(from, centre)
  const nearest = -dot(offset, dir)
  const reach = Math.sqrt(R ** 2 - cross(offset, dir) ** 2)
  const slack = 1e-11 * Math.abs(R)
  // The back does not reflect: a concave mirror is met on the way out of its sphere, a convex one on the way in.
  const t = nearest + Math.sign(centre[0]) * reach
  const Q = along(from, dir, t)
  const isOnCap = Math.abs(Q[1]) <= half + slack && (Q[0] - centre[0]) * centre[0] < 0
  return t > slack && isOnCap ? { Q, n: unit(minus(Q, centre)) } : null
}

/** The crossings of each two outgoing rays, and the largest distance between them: the blur of the image. */
function findRayCrossings(rays: readonly TracedRay[]): { cuts: RayCrossing[]; spread: number } {
  const cuts = rays.flatMap((first, at) =>
    rays.slice(at + 1).flatMap((second): RayCrossing[] => {
      if (!first.hit || !first.dir || !second.hit || !second.dir) return []
      const turn = cross(first.dir, second.dir)
      if (Math.abs(turn) < 1e-12) return []
      const gap = minus(second.hit, first.hit)
      const [ti, tj] = [cross(gap, second.dir) / turn, cross(gap, first.dir) / turn]
      const [x, y] = along(first.hit, first.dir, ti)
      return [{ i: first.n, j: second.n, x, y, real: ti > 0 && tj > 0 }]
    }),
  )
  const distances = cuts.flatMap((a) => cuts.map((b) => Math.hypot(a.x - b.x, a.y - b.y)))
  return { cuts, spread: Math.max(0, ...distances) }
}

type Targets = Record<number, Point | null | undefined>

/** Each ray runs along the line through its target, in the sense that leads to the mirror or lens. */
function aimRays(from: Point, targets: Targets, wanted: readonly number[]) {
  return wanted.flatMap((n) => {
    const target = targets[n]
    if (!target) return []
    const [dx, dy] = unit(minus(target, from))
    const dir: Point = dx * from[0] > 0 ? [-dx, -dy] : [dx, dy]
    return Number.isNaN(dx) ? [] : [{ n, dir }]
  })
}

/** Where a ray crosses the plane x = 0, if within `half` of the axis. */
function crossOrigin(from: Point, dir: Point, half: number): Point | null {
  const y = from[1] - (from[0] * dir[1]) / dir[0]
  return Math.abs(y) <= half ? [0, y] : null
}

const coincide = (p: number, other: number) => Math.abs(p - other) <= 1e-12 * p
const minus = (a: Point, b: Point): Point => [a[0] - b[0], a[1] - b[1]]
const along = (from: Point, dir: Point, t: number): Point => [from[0] + t * dir[0], from[1] + t * dir[1]]
const dot = (a: Point, b: Point) => a[0] * b[0] + a[1] * b[1]
const cross = (a: Point, b: Point) => a[0] * b[1] - a[1] * b[0]
const unit = ([x, y]: Point): Point => [x / Math.hypot(x, y), y / Math.hypot(x, y)]
