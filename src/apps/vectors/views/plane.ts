import { dot } from '../../../domain/geometry/space.ts'
import { ARROWS } from '../../../kit/keys.ts'
import { createToolPlane } from '../../../kit/plot/tool-plane.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { iconComponents, iconMagnet, iconPencil } from '../../../shell/ui/icons.ts'
import { inputTexts } from '../algebra/components.ts'
import { unusedColor } from '../objects/edits.ts'
import { iconAction } from '../panels/parts.ts'
import { type Arrow, grabbableArrows } from '../scene/primitives.ts'
import { add, length, type Point, padTo3, sub } from '../scene/space.ts'
import type { VectorsPanelContext } from '../workspace.ts'
import { span } from './camera.ts'
import { onCanvas, paintPlane } from './paint-plane.ts'
import { moved, snapStep } from './snapping.ts'

/** What a press has taken hold of. */
interface Handle {
  /** The object, once there is one. */
  id?: string
  pressed: Point
  hasMoved?: boolean
  move(to: Point, step: number): void
}

export function createVectorPlane2D(context: VectorsPanelContext) {
  const { model, ctx } = context
  const { state } = model
  let isDrawing = false
  let hasExplained = false

  const plane = createToolPlane<Handle>({
    label: 'Plano de vectores',
    style: state.style,
    onStyle: model.persist,
    bounds: () => [...range(0), ...range(1)],
    draw: (canvas, vp, colors, style) => paintPlane(canvas, vp, colors, style, context.scene()),
    hit,
    onDrag(handle, x, y) {
      // A finger never rests quite still: a tap must not round the vector.
      handle.hasMoved ||= length(sub([x, y, 0], handle.pressed)) * vp.sx > 3
      if (handle.hasMoved) handle.move([x, y, 0], snapStep(state.snap, vp.sx))
    },
    onDragEnd({ id, hasMoved }) {
      if (id && (!hasMoved || !state.sel.includes(id))) model.select([id])
    },
    onClick: () => !isDrawing && state.sel.length && model.select([]),
  })
  const { vp } = plane

  function range(axis: 0 | 1): [number, number] {
    const [lo, hi] = span(context.scene().pts, axis)
    return hi - lo < 4 ? [Math.min(lo, -2), Math.max(hi, 2)] : [lo, hi]
  }

  function hit(px: number, py: number): Handle | null {
    const pressed: Point = [vp.toWorldX(px), vp.toWorldY(py), 0]
    const arrows = grabbableArrows(context.scene()).sort((p, q) => Number(q.sel) - Number(p.sel))
    const fromPointer = (p: Point) => sub([...onCanvas(vp, p), 0], [px, py, 0])
    const byTip = arrows.find(({ b }) => length(fromPointer(b)) < 14)
    if (byTip) return { id: byTip.id, pressed, move: dragTip(byTip) }
    if (isDrawing) return drawFrom(pressed)
    const byBody = arrows.find(({ a, b }) => distanceToOrigin(fromPointer(a), fromPointer(b)) < 7)
    return byBody ? { id: byBody.id, pressed, move: dragBody(byBody, pressed) } : null
  }

  function dragTip({ id, a }: Arrow & { id: string }): Handle['move'] {
    const write = model.gesture(id)
    const { name, def, comps } = model.item(id)!
    return (to, step) => {
      if (def === undefined) return write({ comps: moved(comps!, sub(to, a).slice(0, 2), step) })
      if (hasExplained) return
      hasExplained = true
      ctx.toast(
        `${name} está definido por «${def}»: arrastra los vectores de los que depende (o «Fijar» en la lista).`,
      )
    }
  }

  function dragBody({ id, a }: Arrow & { id: string }, pressed: Point): Handle['move'] {
    const write = model.gesture(id)
    const [{ tail }, point] = [model.item(id)!, model.ev(id).tail!]
    const texts = Array.isArray(tail) && tail.length === point.length ? tail : inputTexts(point)
    return (to, step) => write({ tail: moved(texts, add(a, sub(to, pressed)).slice(0, 2), step) })
  }

  function drawFrom(pressed: Point): Handle {
    const handle: Handle = {
      pressed,
      move([x, y], step) {
        const start = moved(['', ''], pressed, step)
        const comps = moved(['', ''], [x - Number(start[0]), y - Number(start[1])], step)
        const isZero = (texts: string[]) => texts.every((text) => text === '0')
        if (handle.id) model.patch(handle.id, { comps }, { record: false })
        else if (!isZero(comps)) {
          const color = unusedColor(state.items) ?? 0
          handle.id = model.create('vec', { comps, color, tail: isZero(start) ? null : start })
        }
      },
    }
    return handle
  }

  function setDraw(on: boolean) {
    isDrawing = on
    plane.el.classList.toggle('vx-drawing', on)
    redraw()
    if (on) {
      ctx.toast(
        'Dibujar: arrastra desde el origen o desde cualquier punto (vuelve a pulsar el lápiz para salir).',
      )
    }
  }

  const toggles = (
    [
      [
        iconPencil,
        'Dibujar un vector: arrastra desde el origen o desde un punto',
        () => isDrawing,
        () => setDraw(!isDrawing),
      ],
      [iconMagnet, 'Imán a enteros', () => state.snap, () => context.toggle(state, 'snap')],
      [
        iconComponents,
        'Mostrar las componentes (proyecciones en los ejes)',
        () => state.comps,
        () => context.toggle(state, 'comps'),
      ],
    ] as const
  ).map(([icon, title, isOn, flip]) => ({ isOn, button: iconAction(icon, title, flip, 'tg-tool') }))
  plane.el.querySelector('.tg-toolbar')!.prepend(...toggles.map(({ button }) => button))
  plane.el.classList.add('vx-plane2d')

  function redraw() {
    for (const { button, isOn } of toggles) button.ariaPressed = String(isOn())
    plane.redraw()
  }

  /** Moves the tip of the one selected vector; false when there is none that is free. */
  function nudge(axis: 0 | 1, direction: number): boolean {
    const [item, another] = model.selected()
    const val = item && model.ev(item.id).val
    if (another || !item?.comps || item.def !== undefined || val?.t !== 'v') return false
    const step = state.snap ? 1 : 0.1
    const to = padTo3(val.c)[axis] + direction * step
    model.patch(item.id, { comps: moved(item.comps, axis ? [undefined, to] : [to], step) })
    return true
  }

  return {
    el: plane.el,
    redraw,
    fit: () => plane.fit(),
    destroy: plane.destroy,
    setDraw,
    isDrawing: () => isDrawing,
    showsAll: () =>
      context.scene().pts.every(([x, y]) => x >= vp.xmin && x <= vp.xmax && y >= vp.ymin && y <= vp.ymax),
    key({ action, ascii }: KeyEvent): boolean {
      const arrow = action && ARROWS[action]
      if (arrow) {
        const { right, down } = arrow
        if (!(right ? nudge(0, right) : nudge(1, -down))) vp.pan(-40 * right, -40 * down)
      } else if (ascii === '+' || ascii === '-')
        vp.zoomAt(vp.width / 2, vp.height / 2, ascii === '+' ? 1.25 : 0.8)
      else return false
      redraw()
      return true
    },
  }
}

/** Of the segment from a to b. */
function distanceToOrigin(a: Point, b: Point): number {
  const along = sub(b, a)
  return length(add(a, along, Math.min(1, Math.max(0, -dot(a, along) / (dot(along, along) || 1)))))
}
