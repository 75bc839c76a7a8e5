import './style.css'
import { paintWithLabels } from '../../../../kit/plot/labels/painting.ts'
import { createSurface } from '../../../../kit/plot/surface.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { attachGrips } from '../grips.ts'
import { type Box, Pen } from './pen.ts'

/** Something of a scene that is dragged, most often up and down. */
export interface Grip {
  id: string
  /** Where it can be taken. Of two that overlap, the one whose middle is nearer wins. */
  zone: Box
  cursor?: string
  /** By how many of the scene's pixels the pointer has risen, and gone to the right, since it took hold. */
  drag(rise: number, right: number): void
  release?(): void
}

/** What a scene knows of the pointer. */
export interface Hand {
  /** Offers a grip for this frame; true when the pointer is on it. */
  offer(grip: Grip): boolean
  /** Keeps a layout as it was for as long as a drag lasts, so that the scale is still under the pointer. */
  steady<Layout>(layout: Layout): Layout
}

/** A canvas for a drawn apparatus. Scenes get the least size, if need be shrunk. */
export function createStage(
  label: string,
  time: () => number,
  paint: (pen: Pen, hand: Hand) => void,
  [leastWidth, leastHeight] = [320, 290],
) {
  const canvas = h('canvas', { tabindex: 0, role: 'img', 'aria-label': label })
  const view = {
    width: 0,
    height: 0,
    setSize: (width: number, height: number) => Object.assign(view, { width, height }),
  }
  const zoom = () => Math.min(1, view.width / leastWidth, view.height / leastHeight)
  let offered: Grip[] = []
  let kept: unknown

  const hand: Hand = {
    offer(grip) {
      offered.push(grip)
      return grip.id === grips.pointed()
    },
    steady<Layout>(layout: Layout) {
      if (!grips.isHeld()) kept = layout
      return kept as Layout
    },
  }
  const surface = createSurface(canvas, view, (ctx, colors) => {
    ctx.scale(zoom(), zoom())
    offered = []
    const textScale = colors.textScale * Math.max(1, LEAST_LETTER_ZOOM / zoom())
    const [lettered, width, height] = [{ ...colors, textScale }, view.width / zoom(), view.height / zoom()]
    const pen = new Pen(ctx, lettered, width, height, time())
    paintWithLabels(ctx, lettered, { width, height }, () => paint(pen, hand))
  })

  const grips = attachGrips(
    canvas,
    (px, py) => {
      const [x, y] = [px / zoom(), py / zoom()]
      const distance = ({ zone: [left, top, w, h] }: Grip) => Math.hypot(x - left - w / 2, y - top - h / 2)
      const [grip] = offered
        .filter(({ zone: [left, top, w, h] }) => x >= left && x <= left + w && y >= top && y <= top + h)
        .sort((a, b) => distance(a) - distance(b))
      return grip && { cursor: 'ns-resize', ...grip, drag: (dx, dy) => grip.drag(-dy / zoom(), dx / zoom()) }
    },
    surface.redraw,
  )
  return { ...surface, el: h('.ph-stage.drawing', {}, canvas), canvas, isHeld: grips.isHeld }
}

/** Letters shrink no further than this, or they could not be read. */
const LEAST_LETTER_ZOOM = 0.8
