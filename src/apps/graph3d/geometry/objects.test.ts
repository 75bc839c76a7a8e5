/*
 * Checks the geometry of typed lines by what can be measured on it: areas, an enclosed volume, the
 * side of a pole on which corners lie, numbers of pieces. A line goes through the parser and the
 * builder, and meshOf brings the kinds that have triangles to one shape, running the extraction
 * for implicit equations. The helpers above the tests turn index lists into triangles and these
 * into normals and areas. The last test runs the whole gallery through the same path at the lowest
 * quality.
 */
import { expect, test } from 'vitest'
import { GALLERY } from '../gallery.ts'
import { extractSurface } from '../implicit/sampling.ts'
import { parseObjectLine } from '../language.ts'
import { AXES, type Box, makeBoxTransform, type Vec3 } from './box.ts'
import { levelCurve } from './level-curves.ts'
import { buildObjectGeometry, type ObjectGeometry } from './objects.ts'

const BOX: Box = { x: [-5, 5], y: [-5, 5], z: [-5, 5] }
/** No sample falls on a round number. */
const SKEW: Box = { ...BOX, x: [-4.7, 5.1], y: [-5.2, 4.9] }

function build<Type extends ObjectGeometry['type'] = 'mesh'>(line: string, box = BOX, progress = 1) {
  // The cast only informs the compiler. A wrong type argument shows up as missing fields when the
  // test runs.
  return buildObjectGeometry(parseObjectLine(line), {}, box, { progress }) as Extract<
    ObjectGeometry,
    { type: Type }
  >
}

type Mesh = { positions: Float32Array; indices: Uint32Array }

function trianglesOf({ positions, indices }: Mesh): Vec3[][] {
  const corner = (at: number) => [...positions.subarray(3 * indices[at]!, 3 * indices[at]! + 3)] as Vec3
  return Array.from({ length: indices.length / 3 }, (_, k) => [
    corner(3 * k),
    corner(3 * k + 1),
    corner(3 * k + 2),
  ])
}

/**
 * The cross product of two sides. Its length is twice the area of the triangle, hence the half in
 * areaOf and the sixth in the volume further down.
 */
function normalOf([a, b, c]: Vec3[]): Vec3 {
  const [u, v] = [b!, c!].map((point) => point.map((value, k) => value - a![k]!)) as [Vec3, Vec3]
  return [u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0]]
}

const sum = (values: number[]) => values.reduce((all, value) => all + value, 0)
const areaOf = (mesh: Mesh) => sum(trianglesOf(mesh).map((one) => Math.hypot(...normalOf(one)) / 2))

/**
 * Of a solid of revolution this is the turned side alone; its caps are not in the area.
 */
function meshOf(line: string, box = BOX): Mesh {
  const geo = build<'mesh' | 'implicit' | 'revolution'>(line, box)
  return geo.type === 'implicit' ? extractSurface(geo) : geo.mesh
}

// Expected areas come from geometry. The region 0 ≤ x ≤ 2y, 0 ≤ y ≤ 1 has area 1, and z = x tilts
// it by √2. A plane reaches 5% past the box on each side, so 2z = 4 measures 11 · 11 = 121, while
// implicit surfaces reach 2% and give 10.4 a side. Squares and absolute values touch zero without
// changing sign, so they need more than a sign test.
test.each([
  ['z = sqrt(1-x^2-y^2)', 2 * Math.PI, 0.03],
  ['x = sqrt(9-y^2-z^2)', 18 * Math.PI, 0.03],
  ['z = x ; y=0..1 ; x=0..2y', Math.SQRT2, 1e-4],
  ['z = 0 ; x=0..2 ; y=x^2/2..x', 2 / 3, 1e-3],
  ['z = 0 ; r=0..1+cos(θ)', 1.5 * Math.PI, 0.01],
  ['((3 + cos v) cos u, (3 + cos v) sin u, sin v)', 12 * Math.PI ** 2, 0.01],
  ['2z = 4', 121, 1e-6],
  ['rev(sqrt(x), 0, 4)', (Math.PI / 6) * (17 ** 1.5 - 1), 0.01],
  ['rev(x, 0, 1, y)', Math.PI * Math.SQRT2, 0.01],
  ['x^2 + y^2 + z^2 = 9', 36 * Math.PI, 0.01],
  ['1e-12(x^2 + y^2 + z^2) = 9e-12', 36 * Math.PI, 0.01],
  ['max(|x|, |y|, |z|) = 3', 216, 1e-9],
  ['|x| + |y| + |z| = 3', 36 * Math.sqrt(3), 1e-6],
  ['(x + y)^2 = 0', 10.4 ** 2 * Math.SQRT2, 0.01],
  ['x^2 - 2x z + z^2 = 0', 10.4 ** 2 * Math.SQRT2, 0.01],
  ['(x - 0,03)^2 (y^2 - 1) = 0', 3 * 10.4 ** 2, 0.03],
  ['|x - 0,1| = 0', 10.4 ** 2, 0.01],
  ['x^2 + 1e-3 = 0', 0, 0],
])('%s has the area %d', (line, area, tolerance) => {
  // The tolerance is a share of the area, so the equation without solutions must give exactly
  // nothing.
  expect(Math.abs(areaOf(meshOf(line)) - area)).toBeLessThanOrEqual(tolerance * area)
})

// The second entry is a function that changes sign at the pole, so a triangle with corners on both
// sides of it would be a wall.
test.each<[string, (...point: Vec3) => number]>([
  ['z = 1/x', (x) => x],
  ['z = tan(x)', (x) => Math.cos(x)],
  ['z = 1/(x - y)', (x, y) => x - y],
  ['z = 1/(x^2 + y^2 - 4)', (x, y) => x * x + y * y - 4],
  ['x = 1/y', (_, y) => y],
  ['z = 1/x ; x=-1..2', (x) => x],
  ['z - 1/x = 0', (x) => x],
  ['rev(tan x, 0, 3)', (x) => Math.cos(x)],
])('%s has no wall across its pole', (line, side) => {
  // In BOX the middle one of 65 even samples falls on x = 0, where 1/x has no value; in SKEW the
  // same pole lies between two samples.
  for (const box of [BOX, SKEW]) {
    const triangles = trianglesOf(meshOf(line, box))
    const crosses = (corners: Vec3[]) =>
      corners.some((p) => side(...p) > 1e-6) && corners.some((p) => side(...p) < -1e-6)
    // Without this an empty mesh would pass.
    expect(triangles.length).toBeGreaterThan(1000)
    expect(triangles.filter(crosses).length).toBe(0)
  }
})

// Steps and steep slopes must not be taken for poles. For z = 100x an even cell of SKEW is 9.8 /
// 64 ≈ 0.153 wide and rises about 15.3, more than half the box height, yet its centre lies midway
// between its corners.
test.each(['z = floor(x)', 'z = 4 sign(x - y)', 'z = 100x', 'z = x^3 y^2', 'z = 5 atan(40x)'])(
  '%s is whole',
  (line) => {
    expect(build(line, SKEW).grid!.dropped.includes(1)).toBe(false)
  },
)

test('a dome ends at its circle', () => {
  const radii = trianglesOf(meshOf('z = sqrt(1-x^2-y^2)')).flatMap((corners) =>
    corners.map(([x, y]) => Math.hypot(x, y)),
  )
  expect(radii.reduce((a, b) => Math.max(a, b))).toBeCloseTo(1, 5)
})

test('the level curves of tan x do not run along its poles', () => {
  const xs = levelCurve(build('z = tan(x)').grid!, 1).filter((_, at) => at % 2 === 0)
  // In units of π/4, tan x = 1 at −3, 1 and 5 within the box, and the poles would show up as ±2
  // and ±6.
  expect([...new Set(xs.map((x) => (x / (Math.PI / 4)).toFixed(1)))].sort()).toEqual(['-3.0', '1.0', '5.0'])
})

test.each([
  ['(sqrt(x^2 + y^2) - 3)^2 + z^2 = 1', 6 * Math.PI ** 2],
  ['x^2 + y^2 + z^2 = 9 + 9 sin(40x) sin(50y) sin(60z)', null],
])('%s is closed and faces outwards', (line, volume) => {
  const mesh = meshOf(line)
  // Sums the directions in which triangles run along each edge. In a closed surface with
  // consistent faces, neighbours run along their common edge in opposite directions, so each sum
  // is 0.
  const balance = new Map<number, number>()
  // Faces that meet at an edge have vertices of their own in the same places.
  const places = new Map<string, number>()
  const placeOf = (vertex: number) => {
    const place = mesh.positions.subarray(3 * vertex, 3 * vertex + 3).join()
    return places.get(place) ?? places.set(place, places.size).get(place)!
  }
  for (const at of mesh.indices.keys()) {
    // The third corner of a triangle is followed by its first, two places back.
    const [from, to] = [at, at % 3 === 2 ? at - 2 : at + 1].map((k) => placeOf(mesh.indices[k]!)) as [
      number,
      number,
    ]
    // One key for both directions; it is unique as long as there are fewer than a million places.
    const edge = 1e6 * Math.min(from, to) + Math.max(from, to)
    balance.set(edge, (balance.get(edge) ?? 0) + Math.sign(to - from))
  }
  expect(new Set(balance.values())).toEqual(new Set([0]))
  // Adds the signed volumes of the tetrahedra between the origin and the triangles. The sum is
  // positive only if the faces look outwards; inverted ones would give a ratio of −1.
  const enclosed = sum(trianglesOf(mesh).map((one) => sum(normalOf(one).map((n, k) => n * one[0]![k]!)) / 6))
  if (volume) expect(enclosed / volume).toBeCloseTo(1, 1)
})

test('a straight line crosses the whole box, and only that', () => {
  expect(build<'curve'>('(x, y, z) = (1, 2, 3) + t(1, 1, 2)').pieces).toEqual([
    [
      [-3, -2, -5],
      [2, 3, 5],
    ],
  ])
  expect(build<'curve'>('(x, y, z) = (1, 7, 3) + t(1, 0, 2)').pieces).toEqual([])
})

test.each([
  ['(t, 1/t, 0) ; t=-1..2', 2],
  ['(t, tan t, 0) ; t=-4..4', 3],
  ['(t, t, t) ; t=-5000..5000', 1],
  ['(t, sqrt(t^2 - 1)) ; t=-2..2', 2],
])('%s comes in %d pieces', (line, count) => {
  expect(build<'curve'>(line).pieces).toHaveLength(count)
})

test('a field skips only where it has no value', () => {
  // Seven samples a side fall on the whole numbers from −3 to 3, which makes 343 points. Only the
  // origin gives 0/0, and the longest arrow, at (±1, 0, 0), measures 1.
  const { samples, maxM } = build<'field'>('<x/(x^2+y^2+z^2), 0>', { x: [-3, 3], y: [-3, 3], z: [-3, 3] })
  expect([samples.length, maxM]).toEqual([342, 1])
})

test('a solid of revolution is swept by parts, and has a cap where its curve has an end', () => {
  const { mesh, caps } = build<'revolution'>('rev(2, 0, 3)', BOX, 0.5)
  // Half a turn of radius 2 and length 3 gives a side of 6π and two half discs of 2π each. The
  // curve 1/x has no value at 0, so that end gets no cap.
  expect([mesh, ...caps].map((part) => (areaOf(part) / Math.PI).toFixed(1))).toEqual(['6.0', '2.0', '2.0'])
  expect(build<'revolution'>('rev(1/x, 0, 1)').caps).toHaveLength(1)
})

test.each([
  ['(u, v, 0) ; u=0..sqrt(-1)', 'Rango de u o v no válido.'],
  ['(t, t) ; t=0..1/0', 'Rango de t no válido.'],
  ['(1, ln(0))', 'Las coordenadas del punto no son números.'],
  ['rev(x, 1, 1)', 'Los límites a y b no son válidos.'],
])('%s: %s', (line, message) => {
  expect(() => build(line)).toThrow(message)
})

test('in true proportions a flat box keeps some thickness', () => {
  const T = makeBoxTransform({ x: [0, 20], y: [-1, 1], z: [-0.1, 0.1] }, 'igual')
  // The longest side, 20, spans −1 to 1, so a unit measures 0.1. The height would come to 0.01 and
  // is raised to 0.08.
  expect(T.toWorld(20, -1, 0.1)).toEqual([1, -0.1, expect.closeTo(0.08)])
})

test('each of the 58 examples shows something inside its own box', () => {
  const examples = Object.values(GALLERY).flat()
  expect(examples).toHaveLength(58)
  for (const { lines, box } of examples) {
    for (const line of lines) {
      const geo = buildObjectGeometry(parseObjectLine(line), {}, box, { quality: 'baja' })
      const points =
        geo.type === 'point'
          ? [geo.p]
          : geo.type === 'curve'
            ? geo.pieces.flat()
            : geo.type === 'field'
              ? geo.samples.map(({ p }) => p)
              : trianglesOf(geo.type === 'implicit' ? extractSurface(geo) : geo.mesh).flat()
      const inside = points.filter((p) =>
        AXES.every((axis, k) => p[k]! >= box[axis][0] && p[k]! <= box[axis][1]),
      )
      // A geometry without points gives 0/0, and NaN fails the comparison too.
      expect(inside.length / points.length, line).toBeGreaterThan(0.25)
    }
  }
}, 60_000)
