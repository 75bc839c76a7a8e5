/** From geometry to what stands in the scene, in an item's colours and style. */
import {
  BufferAttribute,
  Color,
  ConeGeometry,
  Curve,
  DoubleSide,
  Group,
  InstancedMesh,
  Mesh,
  MeshPhongMaterial,
  Object3D,
  type Plane,
  SphereGeometry,
  SRGBColorSpace,
  TubeGeometry,
  Vector3,
} from 'three'
import { colorMapColor, colorMapVertexColors, type Rgb } from '../../../kit/plot/field/color-maps.ts'
import { contourLevels } from '../../../kit/plot/field/contours.ts'
import type { BoxTransform, Interval, Vec3 } from '../geometry/box.ts'
import type { GridMesh } from '../geometry/grid-mesh.ts'
import { levelCurve } from '../geometry/level-curves.ts'
import type { ObjectGeometry } from '../geometry/objects.ts'
import type { HeightGrid } from '../geometry/patches.ts'
import type { ImplicitMesh } from '../implicit/marching-cubes.ts'
import type { Graph3dItem } from '../state.ts'
import { geometryOf, makeLines, makeTextSprite } from './marks.ts'
import { colorOf, type Palette } from './palette.ts'

/** Geometry that is ready to be drawn: an implicit surface has been extracted. */
export type Drawable =
  Exclude<ObjectGeometry, { type: 'implicit' }> | ({ type: 'implicitMesh' } & ImplicitMesh)

type Style = Pick<Graph3dItem, 'cmap' | 'opacity' | 'fill' | 'mesh' | 'contours'>

/**
 * What the scene supplies, as against the style that comes from the item. A clip of null means
 * that nothing is cut off.
 */
export interface DrawContext {
  T: BoxTransform
  clip: Plane[] | null
  palette: Palette
  /** The item's own. */
  color: string
  labelScale: number
}

/**
 * Style and context in one object. A part that must look different gets a copy with one field
 * replaced, so the brush itself is never changed.
 */
type Brush = Style & DrawContext
type Of<Type> = Extract<Drawable, { type: Type }>

export function buildSceneObject(geometry: Drawable, style: Style, context: DrawContext): Group {
  const group = new Group()
  for (const part of partsOf(geometry, { ...style, ...context })) group.add(part)
  return group
}

/**
 * The declared return type makes the compiler complain when a new kind of Drawable has no case
 * here.
 */
function partsOf(geometry: Drawable, brush: Brush): Object3D[] {
  switch (geometry.type) {
    case 'mesh': {
      const { mesh, range, grid } = geometry
      return [
        ...gridSurface(mesh, range, brush),
        ...(brush.contours && grid ? levelCurves(grid, range, brush) : []),
      ]
    }
    case 'implicitMesh':
      return implicitSurface(geometry, brush)
    case 'curve':
      return tubes(geometry.pieces, 0.014, brush)
    case 'point':
      return point(geometry, brush)
    case 'field':
      return geometry.samples.length ? [arrows(geometry, brush)] : []
    case 'revolution': {
      // The caps carry the surface's range, so their colours match it. They are drawn with mesh
      // off, which leaves out their grid lines while the surface is filled. The generating curve
      // and the axis line take the palette's axis colour, not the item's.
      const { mesh, caps, range, gen, axisLine } = geometry
      const { T, palette, clip } = brush
      return [
        ...gridSurface(mesh, range, brush),
        ...caps.flatMap((cap) => gridSurface(cap, range, { ...brush, mesh: false })),
        ...tubes(gen, 0.012, { ...brush, color: palette.axis }),
        ...(axisLine ? [makeLines(T.allToWorld(axisLine.flat()), palette.axis, 0.8, clip)] : []),
      ]
    }
  }
}

function gridSurface(mesh: GridMesh, range: Interval, brush: Brush): Object3D[] {
  const { T, fill, palette, color, clip } = brush
  const parts: Object3D[] = fill && mesh.triangles ? [filled(mesh, mesh.values, range, brush)] : []
  // Without a fill the lines are all there is to see, so they are drawn even if mesh is off, in
  // the item's colour and fully opaque. Over a fill they are only a faint overlay.
  if (mesh.lines.length && (brush.mesh || !fill))
    parts.push(makeLines(T.allToWorld(mesh.lines), fill ? palette.axis : color, fill ? 0.32 : 1, clip))
  return parts
}

function implicitSurface(mesh: ImplicitMesh, brush: Brush): Object3D[] {
  const { positions, indices } = mesh
  const { T, fill, palette, color, clip } = brush
  if (!indices.length) return []
  // Vertex i has its z at 3i + 2. These are heights in box coordinates, taken before the
  // transformation to world space, so that they fit the range T.box.z.
  const heights = new Float32Array(positions.length / 3).map((_, at) => positions[3 * at + 2]!)
  const parts: Object3D[] = fill ? [filled(mesh, heights, T.box.z, brush)] : []
  if (fill && !brush.mesh) return parts
  // Two triangles pass their common edge in opposite directions. Where faces meet, each has its own vertices.
  const comesFirst = (a: number, b: number) => {
    // Compares x, then y, then z, and stops at the first difference: (0, 1, 5) comes before (0, 2,
    // 3) because 1 < 2. Of an edge and its reverse only one passes, so a shared edge is not drawn
    // twice. Positions are compared, not indices, because vertices at the same place can have
    // different indices.
    let k = 0
    while (k < 2 && positions[3 * a + k] === positions[3 * b + k]) k++
    return positions[3 * a + k]! < positions[3 * b + k]!
  }
  const edges: number[] = []
  for (let at = 0; at < indices.length; at++) {
    // The third corner of a triangle leads back to its first: at 5 the next is 3.
    const next = indices[at % 3 === 2 ? at - 2 : at + 1]!
    if (comesFirst(indices[at]!, next)) edges.push(indices[at]!, next)
  }
  const wires = geometryOf(T.allToWorld(positions)).setIndex(edges)
  return [...parts, makeLines(wires, fill ? palette.axis : color, fill ? 0.18 : 0.8, clip)]
}

function filled(
  { positions, indices }: Pick<GridMesh, 'positions' | 'indices'>,
  values: Float32Array,
  [lo, hi]: Interval,
  { T, cmap, opacity, palette, color, clip }: Brush,
): Mesh {
  const geometry = geometryOf(T.allToWorld(positions)).setIndex(new BufferAttribute(indices, 1))
  // Has to follow the transformation, since the normals must fit the stretched shape in world
  // space.
  geometry.computeVertexNormals()
  const vertexColors = cmap !== 'uniforme'
  if (vertexColors) {
    const colors = colorMapVertexColors(values, lo, hi, cmap, palette.stops)
    const linear = new Color()
    // Three.js takes vertex colours as linear values, so the sRGB triples are converted in place
    // before they become an attribute.
    for (let at = 0; at < colors.length; at += 3)
      linear.setRGB(colors[at]!, colors[at + 1]!, colors[at + 2]!, SRGBColorSpace).toArray(colors, at)
    geometry.setAttribute('color', new BufferAttribute(colors, 3))
  }
  // The base colour is white under vertex colours because the material multiplies the two. A
  // translucent surface writes no depth, so it does not block what is drawn behind it later.
  const material = new MeshPhongMaterial({
    ...{
      vertexColors,
      color: vertexColors ? 0xffffff : colorOf(color),
      side: DoubleSide,
      clippingPlanes: clip,
    },
    ...{ opacity, transparent: opacity < 1, depthWrite: opacity === 1 },
    // A hair further away, so that the lines on it are seen whole.
    ...{ polygonOffset: true, polygonOffsetFactor: 1, polygonOffsetUnits: 1 },
  })
  return new Mesh(geometry, material)
}

/** Each twice: on the surface and on the floor of the box. */
function levelCurves(
  grid: HeightGrid,
  [lo, hi]: Interval,
  { T, cmap, palette, color, clip }: Brush,
): Object3D[] {
  return contourLevels(lo, hi, 12).flatMap((level) => {
    const flat = levelCurve(grid, level)
    // flat holds x and y in turn, and z is put in after each y: 1, 2, 3, 4 at height 7 becomes 1,
    // 2, 7, 3, 4, 7.
    const atHeight = (z: number) => T.allToWorld(flat.flatMap((value, at) => (at % 2 ? [value, z] : value)))
    // The level's share of the range picks the colour: level 0 between −1 and 3 gives 0.25. The
    // line on the surface is darkened, or it would vanish against a fill of the same colour.
    const tone = cmap === 'uniforme' ? null : colorMapColor(cmap, (level - lo) / (hi - lo), palette.stops)
    const darker: Rgb | null = tone && [0.55 * tone[0], 0.55 * tone[1], 0.55 * tone[2]]
    return [
      makeLines(atHeight(level), darker ?? palette.axis, 0.9, clip),
      makeLines(atHeight(T.box.z[0]), tone ?? color),
    ]
  })
}

/** A curve through points that is walked point by point, not by length: a tube then has a ring at each. */
class Polyline extends Curve<Vector3> {
  constructor(private readonly points: Vector3[]) {
    super()
  }
  /**
   * Curve normally maps u by arc length here. The identity keeps equal steps of u on the given
   * points.
   */
  override getUtoTmapping = (u: number) => u
  override getPoint(t: number, target = new Vector3()) {
    const at = t * (this.points.length - 1)
    // With five points t = 0.5 gives at = 2, the third point. At t = 1 the cap turns 4 into 3, and
    // the remainder of 1 reaches the last point without reading past the end. It takes at least
    // two points.
    const before = Math.min(Math.floor(at), this.points.length - 2)
    return target.lerpVectors(this.points[before]!, this.points[before + 1]!, at - before)
  }
}

function tubes(pieces: Vec3[][], radius: number, { T, color, clip }: Brush): Mesh[] {
  const material = new MeshPhongMaterial({ color: colorOf(color), side: DoubleSide, clippingPlanes: clip })
  return pieces.map((piece) => {
    // One segment fewer than there are points puts a ring at each point. All pieces share one
    // material.
    const path = new Polyline(piece.map((point) => new Vector3(...T.toWorld(...point))))
    return new Mesh(new TubeGeometry(path, piece.length - 1, radius, 8), material)
  })
}

function point({ p, name }: Of<'point'>, { T, color, palette, labelScale }: Brush): Object3D[] {
  const ball = new Mesh(
    new SphereGeometry(0.035, 20, 14),
    new MeshPhongMaterial({ color: colorOf(color), shininess: 60 }),
  )
  ball.position.set(...T.toWorld(...p))
  const size = Math.hypot(...p)
  // A coordinate that is tiny beside the point's distance from the origin is rounding residue and
  // is written as 0, as in (1, 6e-17, 0). Others keep five digits: 3.14159265 becomes 3.1416.
  const coordinates = p.map((value) => (Math.abs(value) < 1e-12 * size ? 0 : Number(value.toPrecision(5))))
  const text = `${name}(${coordinates.join(', ').replaceAll('-', '−')})`
  const label = makeTextSprite(text, palette.label, 0.075 * labelScale, {
    palette,
    bg: true,
  })
  // The lift grows with the writing, so that a larger label still clears the ball.
  label.position.copy(ball.position).z += 0.055 + 0.035 * labelScale
  return [ball, label]
}

/** All of one length: their colour tells the size. Not clipped, for most of them stand on the walls of the box. */
function arrows({ samples, maxM }: Of<'field'>, { T, cmap, color, palette }: Brush): InstancedMesh {
  const material = new MeshPhongMaterial({ shininess: 30 })
  const cones = new InstancedMesh(new ConeGeometry(0.045, 0.17, 10), material, samples.length)
  const [cone, conesAxis, ownColor] = [new Object3D(), new Vector3(0, 1, 0), colorOf(color)]
  for (const [at, { p, v, m }] of samples.entries()) {
    // A zero vector has no direction and points up. Dividing by m first keeps very large or small
    // components from overflowing or vanishing when normalize squares them.
    const direction = m ? new Vector3(...T.dirToWorld(v)).divideScalar(m).normalize() : new Vector3(0, 0, 1)
    cone.position.set(...T.toWorld(...p))
    cone.quaternion.setFromUnitVectors(conesAxis, direction)
    cone.scale.setScalar(m <= 1e-12 * maxM ? 0.3 : 1)
    // The cone is a scratch object outside the scene, so its matrix must be updated by hand.
    // setMatrixAt copies the numbers, which lets one cone serve all samples.
    cone.updateMatrix()
    cones.setMatrixAt(at, cone.matrix)
    cones.setColorAt(
      at,
      cmap === 'uniforme' ? ownColor : colorOf(colorMapColor(cmap, m / maxM, palette.stops)),
    )
  }
  return cones
}
