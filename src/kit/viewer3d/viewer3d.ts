import { ARROWS } from '../keys.ts'
import '../../styles/viewers.css'
import { dot, type Point3 } from '../../domain/geometry/space.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { attachGestures } from '../plot/gestures.ts'
import { strokePath } from '../plot/painters/stroke.ts'
import { createSurface } from '../plot/surface.ts'
import { parseColor, type ThemeColors, withAlpha } from '../plot/theme-colors.ts'
import { arrangeFaces, createFace, type PaintOrder, paintBackToFront } from './paint-order.ts'

export { revolveMesh } from './revolve-mesh.ts'

/** A surface of one colour. */
export interface MeshLayer {
  v: readonly Point3[]
  /** Flat polygons, as indices into `v`. */
  f: readonly (readonly number[])[]
  /** The theme's accent when there is none. */
  color?: string
  alpha?: number
  /** Draws the outlines only. */
  wire?: boolean
  /** False leaves the outlines out. */
  edges?: boolean
}

/** A dashed guide behind the model, such as an axis or a height. */
export type GuideLine = readonly [from: Point3, to: Point3, color?: string]

/** A line in front of the model, such as a profile. */
export interface SolidLine {
  pts: readonly Point3[]
  color?: string
  width?: number
}

/** A small model that is turned and zoomed by pointer and keys. */
export interface MiniViewer3D {
  el: HTMLElement
  /** Shows other surfaces and lines. `refit` false keeps the frame, as while a model grows. */
  setLayers(
    layers: readonly MeshLayer[],
    guides?: readonly GuideLine[],
    refit?: boolean,
    lines?: readonly SolidLine[],
  ): void
  redraw(): void
  colors(): ThemeColors
  refreshColors(): void
  /** Takes the arrows, + and − while the canvas has the focus. */
  handleKey(key: KeyEvent): boolean
  destroy(): void
}

export function createMiniViewer3D({ label }: { label: string }): MiniViewer3D {
  const canvas = h('canvas', {
    tabindex: 0,
    role: 'img',
    'aria-label': `${label}. Arrastra para girar; flechas giran; + y − acercan.`,
  })
  const size = {
    width: 300,
    height: 220,
    setSize(width: number, height: number) {
      Object.assign(size, { width, height })
    },
  }
  const camera: Camera = { yaw: -0.6, pitch: 0.45, zoom: 1, center: [0, 0, 0], radius: 1 }
  let model = createModel([])
  let guides: readonly GuideLine[] = []
  let lines: readonly SolidLine[] = []

  const surface = createSurface(
    canvas,
    size,
    (ctx, colors) => {
      const { project, toViewer } = look(camera, size)
      for (const [from, to, color = colors.bad] of guides) {
        strokeLine(ctx, [from, to].map(project), color, 1.5, [6, 4])
      }
      paintModel(ctx, model, project, toViewer, colors)
      for (const { pts, color = colors.bad, width = 3 } of lines) {
        strokeLine(ctx, pts.map(project), color, width)
      }
    },
    { least: [50, 50] },
  )
  const { redraw, colors, refreshColors } = surface

  function turn(yaw: number, pitch: number) {
    camera.yaw += yaw
    camera.pitch = Math.max(-1.5, Math.min(1.5, camera.pitch + pitch))
    redraw()
  }
  const leaveGestures = attachGestures(canvas, {
    pan: (dx, dy, fingers) => fingers === 1 && turn(dx * 0.01, dy * 0.01),
    zoom(_x, _y, factor) {
      camera.zoom = Math.max(0.1, Math.min(20, camera.zoom * factor))
      redraw()
    },
  })

  return {
    el: h('.tg-3dview', {}, canvas),
    setLayers(layers, newGuides = [], refit = true, newLines = []) {
      model = createModel(layers)
      guides = newGuides
      lines = newLines
      if (refit) Object.assign(camera, frameOf(layers))
      redraw()
    },
    redraw,
    colors,
    refreshColors,
    handleKey({ action, ascii }) {
      if (document.activeElement !== canvas) return false
      const arrow = action && ARROWS[action]
      if (arrow) turn(0.15 * arrow.right, 0.15 * arrow.down)
      else if (!action && (ascii === '+' || ascii === '-')) {
        camera.zoom *= ascii === '+' ? 1.2 : 1 / 1.2
        redraw()
      } else return false
      return true
    },
    destroy() {
      leaveGestures()
      surface.dispose()
    },
  }
}

interface Camera {
  yaw: number
  pitch: number
  zoom: number
  /** The middle of the model, and how far it reaches. */
  center: Point3
  radius: number
}

interface Model {
  layers: readonly MeshLayer[]
  vertices: Point3[]
  /** The faces know the index of their layer, and those of their corners among the vertices. */
  order: PaintOrder<{ layer: number; outline: number[] }>
}

function createModel(layers: readonly MeshLayer[]): Model {
  const vertices: Point3[] = []
  const faces = []
  for (const [layer, { v, f }] of layers.entries()) {
    const first = vertices.length
    for (const vertex of v) vertices.push(vertex)
    for (const indices of f) {
      if (indices.length < 3) continue
      const outline = indices.map((i) => first + i)
      faces.push(
        createFace(
          outline.map((i) => vertices[i]!),
          { layer, outline },
        ),
      )
    }
  }
  return { layers, vertices, order: arrangeFaces(faces) }
}

function frameOf(layers: readonly MeshLayer[]): Partial<Camera> {
  const low = [Infinity, Infinity, Infinity]
  const high = [-Infinity, -Infinity, -Infinity]
  for (const vertex of layers.flatMap(({ v }) => v)) {
    for (const [axis, place] of vertex.entries()) {
      low[axis] = Math.min(low[axis]!, place)
      high[axis] = Math.max(high[axis]!, place)
    }
  }
  if (!(low[0]! <= high[0]!)) return {}
  const [x, y, z] = low.map((place, axis) => (place + high[axis]!) / 2) as [number, number, number]
  return { center: [x, y, z], radius: Math.max(1e-9, Math.hypot(high[0]! - x, high[1]! - y, high[2]! - z)) }
}

/** The view without perspective: from the side at yaw and pitch 0, from above with a larger pitch. */
function look(
  { yaw, pitch, zoom, center, radius }: Camera,
  { width, height }: { width: number; height: number },
) {
  const [cosYaw, sinYaw, cosPitch, sinPitch] = [
    Math.cos(yaw),
    Math.sin(yaw),
    Math.cos(pitch),
    Math.sin(pitch),
  ]
  const scale = (Math.min(width, height) * 0.42 * zoom) / radius
  return {
    toViewer: [-sinYaw * cosPitch, sinPitch, cosYaw * cosPitch] as Point3,
    project([x, y, z]: Point3): [px: number, py: number] {
      const [dx, dy, dz] = [x - center[0], y - center[1], z - center[2]]
      const right = cosYaw * dx + sinYaw * dz
      const up = cosPitch * dy - sinPitch * (cosYaw * dz - sinYaw * dx)
      return [width / 2 + right * scale, height / 2 - up * scale]
    },
  }
}

function paintModel(
  ctx: CanvasRenderingContext2D,
  { layers, vertices, order }: Model,
  project: (point: Point3) => [number, number],
  toViewer: Point3,
  colors: ThemeColors,
) {
  const places = vertices.map(project)
  const styles = layers.map((layer) => styleOf(layer, colors, ctx.getTransform().a))
  ctx.lineJoin = 'round'
  paintBackToFront(order, toViewer, ({ normal, look: { layer, outline } }) => {
    const { fill, stroke, lineWidth } = styles[layer]!
    const color = fill?.(0.45 + 0.55 * Math.abs(dot(normal, LIGHT)))
    ctx.beginPath()
    for (const index of outline) ctx.lineTo(...places[index]!)
    ctx.closePath()
    if (color) {
      ctx.fillStyle = color
      ctx.fill()
    }
    ctx.strokeStyle = stroke ?? color!
    ctx.lineWidth = lineWidth
    ctx.stroke()
  })
}

/** Of length 1. It stands still over the model, and shines on both sides of a face. */
const LIGHT: Point3 = [0.348, 0.795, 0.497]

/** How the faces of a layer are painted. Without a colour of its own, the outline has that of the face. */
function styleOf(
  { color, alpha, wire, edges = true }: MeshLayer,
  colors: ThemeColors,
  pixelRatio: number,
): { fill?: (shade: number) => string; stroke?: string; lineWidth: number } {
  if (wire) return { stroke: color ?? colors.ink, lineWidth: 1 }
  const opacity = alpha ?? 0.85
  const channels = parseColor(color ?? colors.accent).slice(0, 3)
  const fill = (shade: number) =>
    `rgba(${channels.map((channel) => Math.round(channel * shade)).join()}, ${opacity})`
  if (edges) return { fill, stroke: withAlpha(colors.ink, alpha === undefined ? 0.28 : 0.12), lineWidth: 0.6 }
  // Two half-covered pixels make less than a whole one: this closes the bright seam between neighbours.
  const seam = (1 - Math.sqrt(1 - opacity) / (1 - opacity / 2)) / (opacity || 1)
  return { fill, lineWidth: seam / pixelRatio }
}

function strokeLine(
  ctx: CanvasRenderingContext2D,
  places: readonly [number, number][],
  color: string,
  width: number,
  dash?: number[],
) {
  ctx.beginPath()
  for (const place of places) ctx.lineTo(...place)
  strokePath(ctx, color, width, dash)
}
