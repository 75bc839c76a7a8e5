/** Lines and writing in the scene. */
import {
  BufferAttribute,
  BufferGeometry,
  type Camera,
  CanvasTexture,
  LineBasicMaterial,
  LineSegments,
  type Object3D,
  type Plane,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  Vector3,
} from 'three'
import type { Rgb } from '../../../kit/plot/field/color-maps.ts'
import { LabelRoom } from '../../../kit/plot/labels/room.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { colorOf, type Palette } from './palette.ts'

export const geometryOf = (positions: Float32Array) =>
  new BufferGeometry().setAttribute('position', new BufferAttribute(positions, 3))

/** Segments between the points, two by two, or along a geometry's index. */
export function makeLines(
  points: Float32Array | BufferGeometry,
  color: string | Rgb,
  opacity = 1,
  clippingPlanes: Plane[] | null = null,
): LineSegments {
  return new LineSegments(
    points instanceof BufferGeometry ? points : geometryOf(points),
    new LineBasicMaterial({
      color: colorOf(color),
      opacity,
      transparent: true,
      depthWrite: false,
      clippingPlanes,
    }),
  )
}

/** A text that faces the camera and is never hidden, `height` units of the scene high. */
export function makeTextSprite(
  text: string,
  color: string,
  height: number,
  { palette, bold = false, bg = false }: { palette: Palette; bold?: boolean; bg?: boolean },
): Sprite {
  const canvas = h('canvas', { height: 80 })
  const ctx = canvas.getContext('2d', { willReadFrequently: true })!
  const style = {
    font: `${bold ? 700 : 500} 64px ${palette.mono}`,
    textAlign: 'center',
    textBaseline: 'middle',
  }
  canvas.width = Math.ceil(Object.assign(ctx, style).measureText(text).width) + 16
  if (bg) Object.assign(ctx, { fillStyle: palette.bg, globalAlpha: 0.78 }).fillRect(0, 0, canvas.width, 80)
  Object.assign(ctx, style, { fillStyle: color, globalAlpha: 1 })
  // A halo keeps it legible in front of a surface, and a thicker stroke when it is scaled down.
  for (const pen of [
    { strokeStyle: palette.bg, lineWidth: 14 },
    { strokeStyle: color, lineWidth: 3.5 },
  ])
    Object.assign(ctx, pen, { lineJoin: 'round' }).strokeText(text, canvas.width / 2, 42)
  ctx.fillText(text, canvas.width / 2, 42)

  const map = new CanvasTexture(canvas)
  map.colorSpace = SRGBColorSpace
  const sprite = new Sprite(
    new SpriteMaterial({ map, transparent: true, depthTest: false, depthWrite: false }),
  )
  sprite.scale.set((height * canvas.width) / 80, height, 1)
  // Numbers give way to the names of axes, and both to points.
  sprite.renderOrder = bg ? 12 : bold ? 11 : 10
  return sprite
}

/** Hides each text that would touch another one as the camera sees them. */
export function partLabels(scene: Object3D, camera: Camera, width: number, height: number): void {
  const room = new LabelRoom(width, height)
  const labels: Sprite[] = []
  scene.traverse((object) => object instanceof Sprite && labels.push(object))
  for (const label of labels.sort((a, b) => b.renderOrder - a.renderOrder)) {
    const place = label.getWorldPosition(new Vector3()).applyMatrix4(camera.matrixWorldInverse)
    const corner = new Vector3(label.scale.x / 2, label.scale.y / 2, 0).add(place)
    const [middle, end] = [place, corner].map((point) => point.applyMatrix4(camera.projectionMatrix))
    const at = [((middle!.x + 1) * width) / 2, ((1 - middle!.y) * height) / 2] as const
    const size = { width: (end!.x - middle!.x) * width, height: 0.7 * (end!.y - middle!.y) * height }
    label.visible = Boolean(room.take({ ...size, at: [at], gap: 0, side: [0, 0], reach: 0, patience: 1 }))
  }
}
