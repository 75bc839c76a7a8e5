import './style.css'
import { createSurface } from '../../../../kit/plot/surface.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { guardCanvasTouch } from '../scrolling.ts'
import { type Box, Pen } from './pen.ts'

/** Something of a scene that is dragged up and down. */
export interface Grip {
  id: string
  /** Where it can be taken. Of two that overlap, the one whose middle is nearer wins. */
  zone: Box
  /** By how many pixels the pointer has risen since it took hold. The grip of that moment hears the whole drag. */
  drag(rise: number): void
  release?(): void
}

/** What a scene knows of the pointer. */
export interface Hand {
  /** Offers a grip for this frame; true when the pointer is on it. */
  offer(grip: Grip): boolean
  /** Keeps a layout as it was for as long as a drag lasts, so that the scale is still under the pointer. */
  steady<Layout>(layout: Layout): Layout
}

/** A canvas for a drawn apparatus. Scenes get at least 320 × 290 pixels: on a smaller stage they are shrunk. */
export function createStage(label: string, time: () => number, paint: (pen: Pen, hand: Hand) => void) {
  const canvas = h('canvas', { tabindex: 0, role: 'img', 'aria-label': label })
  const view = {
    width: 0,
    height: 0,
    setSize: (width: number, height: number) => Object.assign(view, { width, height }),
  }
  const zoom = () => Math.min(1, view.width / LEAST_WIDTH, view.height / LEAST_HEIGHT)
  let grips: Grip[] = []
  let hovered: string | undefined
  let held: { grip: Grip; from: number } | null = null
  let kept: unknown

  const hand: Hand = {
    offer(grip) {
      grips.push(grip)
      return grip.id === hovered
    },
    steady<Layout>(layout: Layout) {
      if (!held) kept = layout
      return kept as Layout
    },
  }
  const surface = createSurface(canvas, view, (ctx, colors) => {
    ctx.scale(zoom(), zoom())
    grips = []
    const textScale = colors.textScale * Math.max(1, LEAST_LETTER_ZOOM / zoom())
    const pen = new Pen(ctx, { ...colors, textScale }, view.width / zoom(), view.height / zoom(), time())
    paint(pen, hand)
    pen.drawTags()
  })

  function gripAt(px: number, py: number): Grip | undefined {
    const [x, y] = [px / zoom(), py / zoom()]
    const distance = ({ zone: [left, top, w, h] }: Grip) => Math.hypot(x - left - w / 2, y - top - h / 2)
    return grips
      .filter(({ zone: [left, top, w, h] }) => x >= left && x <= left + w && y >= top && y <= top + h)
      .sort((a, b) => distance(a) - distance(b))[0]
  }
  function hover(grip?: Grip) {
    if (grip?.id === hovered) return
    hovered = grip?.id
    canvas.style.cursor = grip ? 'ns-resize' : ''
    surface.redraw()
  }
  guardCanvasTouch(canvas, (x, y) => gripAt(x, y) !== undefined)
  canvas.addEventListener('pointerdown', ({ offsetX, offsetY, pointerId, button }) => {
    const grip = gripAt(offsetX, offsetY)
    if (!grip || held || button) return
    canvas.setPointerCapture(pointerId)
    canvas.focus({ preventScroll: true })
    held = { grip, from: offsetY }
    hover(grip)
  })
  canvas.addEventListener('pointermove', ({ offsetX, offsetY, pointerId }) => {
    if (!held) hover(gripAt(offsetX, offsetY))
    else if (canvas.hasPointerCapture(pointerId)) held.grip.drag((held.from - offsetY) / zoom())
  })
  canvas.addEventListener('pointerleave', () => held || hover())
  canvas.addEventListener('lostpointercapture', () => {
    const grip = held?.grip
    held = null
    grip?.release?.()
    surface.redraw()
  })
  return { ...surface, el: h('.ph-stage.drawing', {}, canvas), canvas, isHeld: () => held !== null }
}

const LEAST_WIDTH = 320
const LEAST_HEIGHT = 290
/** Letters shrink no further than this, or they could not be read. */
const LEAST_LETTER_ZOOM = 0.8
