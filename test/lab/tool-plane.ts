/*
 * Shows a triangle and one loose point on a drawing plane, above two text outputs for the points
 * and for the view. One mutable record holds the points: draw paints them, the hit test searches
 * them, and drag and click replace entries in it. After such a change the point list is written
 * again, while the view's numbers are renewed by drawing.
 */
import { withAlpha } from '../../src/kit/plot/theme-colors.ts'
import {
  createToolPlane,
  drawDot,
  drawOutlinedText,
  drawPath,
  nearestNamedPoint,
} from '../../src/kit/plot/tool-plane.ts'
import type { AppModule } from '../../src/shell/apps/contract.ts'
import { ElementBuilder as h } from '../../src/shell/ui/dom.ts'

/** A triangle with corners to drag; a click moves D. */
export default {
  mount(host) {
    const said = h('output', { 'aria-label': 'Puntos' })
    const view = h('output', { 'aria-label': 'Origen y escala' })
    const points = { A: [-3, -2], B: [3, -1], C: [0, 2.5], D: [4, 3] } as Record<string, [number, number]>
    const say = () =>
      said.replaceChildren(
        Object.entries(points)
          .map(([name, [x, y]]) => `${name}(${x.toFixed(1)}, ${y.toFixed(1)})`)
          .join(' '),
      )
    // The click handler uses this constant before its initializer ends, which works because a
    // click can only come later.
    const plane = createToolPlane({
      label: 'Triángulo',
      coma: true,
      draw(ctx, vp, colors, { width, labels }) {
        // Gives the origin's screen x and y and the horizontal scale, in that order.
        view.textContent = [vp.toScreenX(0), vp.toScreenY(0), vp.sx].map((px) => px.toFixed(1)).join(' ')
        const [fill, stroke] = [withAlpha(colors.series[0]!, 0.15), colors.series[0]!]
        drawPath(ctx, vp, [points.A!, points.B!, points.C!], { close: true, fill, stroke, width })
        for (const [name, point] of Object.entries(points)) {
          drawDot(ctx, vp, point, colors.series[1]!, 5)
          if (labels)
            drawOutlinedText(ctx, name, vp.toScreenX(point[0]) + 8, vp.toScreenY(point[1]) - 8, colors)
        }
      },
      hit: (px, py, vp) => nearestNamedPoint(vp, points, px, py),
      onDrag(name, x, y) {
        points[name] = [x, y]
        say()
      },
      onClick(x, y) {
        points.D = [x, y]
        // The click has only changed the record, so a new drawing is asked for here.
        plane.redraw()
        say()
      },
    })
    say()
    host.append(h('.tg-pane', {}, h('.tg-view', {}, plane.el, h('p', {}, said), view)))
    return { onKey: plane.handleKey }
  },
} satisfies AppModule
