/*
 * Draws the frame of the graph as one group: box edges, floor grid, and three axes with arrows,
 * letters, marks and numbers. Points start in the coordinates of the box and pass through T before
 * they become lines. Along an axis the reach is given directly in world units instead. The point
 * where the axes cross also fixes the height of the floor grid.
 */
import { ConeGeometry, Group, Mesh, MeshBasicMaterial, type Object3D, Vector3 } from 'three'
import { clamp } from '../../../engines/numeric/clamp.ts'
import { fieldTicks } from '../../../kit/plot/field/contours.ts'
import { formatTick } from '../../../kit/plot/ticks.ts'
import { AXES, type BoxTransform, type Interval, type Vec3 } from '../geometry/box.ts'
import { makeLines, makeTextSprite } from './marks.ts'
import { colorOf, cssColorToRgba, type Palette } from './palette.ts'

interface AxesOptions {
  axes: boolean
  grid: boolean
  box: boolean
  ticks: boolean
  labelScale: number
  palette: Palette
}

/** For x, y and z: the series colour, and where the numbers stand beside their marks. */
const LOOKS: { series: number; offset: Vec3 }[] = [
  { series: 1, offset: [0, -0.09, -0.036] },
  { series: 2, offset: [-0.09, 0, -0.036] },
  { series: 0, offset: [-0.072, -0.072, 0] },
]

/** The edges of the box, the floor and the axes, which cross at the point of the box that is nearest to the origin. */
export function buildAxesGroup(T: BoxTransform, options: AxesOptions): Group {
  const group = new Group()
  const { major, minor } = options.palette
  // Zero where the interval contains it, else the nearer end: an x from 2 to 5 gives 2.
  const origin = AXES.map((axis) => clamp(0, ...T.box[axis])) as Vec3
  // The colour's own alpha counts only above the given least, so that faint palette colours stay
  // visible.
  const addLines = (points: Vec3[], color: string, least: number) =>
    group.add(makeLines(T.allToWorld(points.flat()), color, Math.max(least, cssColorToRgba(color)[3])))

  group.name = 'axes'
  if (options.box) addLines(boxEdges(T), major, 0.35)
  if (options.grid) {
    addLines(floorLines(T, origin[2], 0.5), minor, 0.12)
    addLines(floorLines(T, origin[2], 0), major, 0.25)
  }
  if (options.axes) for (const k of AXES.keys()) group.add(...axisParts(T, origin, k, options))
  return group
}

const withCoordinate = (point: Vec3, k: number, value: number) => point.with(k, value) as Vec3

function boxEdges({ box }: BoxTransform): Vec3[] {
  // Eight corners. For each axis four of them lie at its minimum and are joined to their partners
  // at the maximum: 3 × 4 = 12 edges, stored as 24 points, two per line.
  const corners = box.x.flatMap((x) => box.y.flatMap((y) => box.z.map((z): Vec3 => [x, y, z])))
  return AXES.flatMap((axis, k) =>
    corners
      .filter((corner) => corner[k] === box[axis][0])
      .flatMap((from) => [from, withCoordinate(from, k, box[axis][1])]),
  )
}

/** Lines across the box at the ticks of x and y, or that part of a step beside them. */
function floorLines({ box }: BoxTransform, z: number, shift: number): Vec3[] {
  const places = ([min, max]: Interval) => {
    const { step, values } = fieldTicks(min, max)
    // Ticks 0, 1, 2 with step 1 and shift 0.5 give −0.5, 0.5, 1.5, 2.5. The extra value in front
    // fills the gap before the first tick, and the filter drops what falls outside the box.
    const shifted = shift ? [values[0]! - step, ...values].map((value) => value + shift * step) : values
    return shifted.filter((value) => value >= min && value <= max)
  }
  return [
    ...places(box.x).flatMap((x) => box.y.map((y): Vec3 => [x, y, z])),
    ...places(box.y).flatMap((y) => box.x.map((x): Vec3 => [x, y, z])),
  ]
}

function axisParts(
  T: BoxTransform,
  origin: Vec3,
  k: number,
  { ticks, labelScale, palette }: AxesOptions,
): Object3D[] {
  const { series, offset } = LOOKS[k]!
  const [color, size] = [palette.series[series]!, 0.075 * labelScale]
  const along = (reach: number) => withCoordinate(T.toWorld(...origin), k, reach)
  const end = T.half[k]! + 0.12
  const segments = [along(-T.half[k]!), along(end)]

  const arrow = new Mesh(new ConeGeometry(0.03, 0.1, 16), new MeshBasicMaterial({ color: colorOf(color) }))
  arrow.position.set(...along(end))
  // A ConeGeometry points along +y, so it is turned from there to axis k.
  arrow.quaternion.setFromUnitVectors(new Vector3(0, 1, 0), new Vector3().setComponent(k, 1))
  const name = makeTextSprite(AXES[k]!, color, 1.25 * size, { palette, bold: true })
  name.position.set(...along(end + 0.06 + size / 2))
  const parts: Object3D[] = [arrow, name]

  const { step, values } = fieldTicks(...T.box[AXES[k]!])
  const passesThroughZero = origin.every((value, other) => other === k || value === 0)
  // Large writing on a small box has room for the outermost numbers only.
  const isWritten = (value: number) => labelScale < 3 || value === values[0] || value === values.at(-1)
  for (const value of ticks ? values : []) {
    // When both other axes cross here at zero, the mark at the crossing is left out with its
    // number. The tolerance of a millionth of a step absorbs rounding in the ticks.
    if (passesThroughZero && Math.abs(value - origin[k]!) < 1e-6 * step) continue
    const place = T.toWorld(...withCoordinate(origin, k, value))
    // The two passes push the two ends of one diagonal stroke; segments must stay in pairs.
    for (const side of [-0.025, 0.025])
      segments.push(place.map((at, other) => at + (other === k ? 0 : side)) as Vec3)
    if (!isWritten(value)) continue
    const number = makeTextSprite(formatTick(value, step), palette.label, size, { palette })
    // The distance grows more slowly than the writing: labelScale 4 only doubles it.
    number.position.set(...place).addScaledVector(new Vector3(...offset), Math.sqrt(labelScale))
    parts.push(number)
  }
  return [makeLines(new Float32Array(segments.flat()), color), ...parts]
}
