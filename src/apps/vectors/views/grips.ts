import { dot } from '../../../domain/geometry/space.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { inputTexts } from '../algebra/components.ts'
import { unusedColor } from '../objects/edits.ts'
import type { VectorItem } from '../objects/evaluation.ts'
import type { VectorObjectModel } from '../objects/model.ts'
import { type Arrow, grabbableArrows, type VectorScene } from '../scene/primitives.ts'
import { add, length, type Point, padTo3, sub } from '../scene/space.ts'
import { onCanvas } from './paint-plane.ts'
import { moved, snapStep } from './snapping.ts'

/** What a press has taken hold of. */
export interface Grip {
  /** The object, once there is one. */
  id?: string
  pressed: Point
  hasMoved?: boolean
  move(to: Point, step: number): void
}

interface Parts {
  model: VectorObjectModel
  scene(): VectorScene
  /** Told of the definition that keeps a vector from being moved by its tip. */
  explain(item: VectorItem): void
}

/** The hands on the plane: what can be taken hold of, and what becomes of the objects when it is moved. */
export function createGrips({ model, scene, explain }: Parts) {
  const { state } = model

  function dragTip({ id, a }: Arrow & { id: string }): Grip['move'] {
    const write = model.gesture(id)
    const item = model.item(id)!
    return (to, step) =>
      item.def === undefined
        ? write({ comps: moved(item.comps!, sub(to, a).slice(0, 2), step) })
        : explain(item)
  }

  function dragBody({ id, a }: Arrow & { id: string }, pressed: Point): Grip['move'] {
    const write = model.gesture(id)
    const [{ tail }, point] = [model.item(id)!, model.ev(id).tail!]
    const texts = Array.isArray(tail) && tail.length === point.length ? tail : inputTexts(point)
    return (to, step) => write({ tail: moved(texts, add(a, sub(to, pressed)).slice(0, 2), step) })
  }

  function drawFrom(pressed: Point): Grip {
    const grip: Grip = {
      pressed,
      move([x, y], step) {
        const start = moved(['', ''], pressed, step)
        const comps = moved(['', ''], [x - Number(start[0]), y - Number(start[1])], step)
        const isZero = (texts: string[]) => texts.every((text) => text === '0')
        if (grip.id) model.patch(grip.id, { comps }, { record: false })
        else if (!isZero(comps)) {
          const color = unusedColor(state.items) ?? 0
          grip.id = model.create('vec', { comps, color, tail: isZero(start) ? null : start })
        }
      },
    }
    return grip
  }

  return {
    /** At a place of the canvas; with the pencil, a new vector wherever there is no tip. */
    hit(vp: Viewport, px: number, py: number, isDrawing: boolean): Grip | null {
      const pressed: Point = [vp.toWorldX(px), vp.toWorldY(py), 0]
      const arrows = grabbableArrows(scene()).sort((p, q) => Number(q.sel) - Number(p.sel))
      const fromPointer = (p: Point) => sub([...onCanvas(vp, p), 0], [px, py, 0])
      const byTip = arrows.find(({ b }) => length(fromPointer(b)) < 14)
      if (byTip) return { id: byTip.id, pressed, move: dragTip(byTip) }
      if (isDrawing) return drawFrom(pressed)
      const byBody = arrows.find(({ a, b }) => distanceToOrigin(fromPointer(a), fromPointer(b)) < 7)
      return byBody ? { id: byBody.id, pressed, move: dragBody(byBody, pressed) } : null
    },

    drag(grip: Grip, x: number, y: number, pixelsPerUnit: number) {
      // A finger never rests quite still: a tap must not round the vector.
      grip.hasMoved ||= length(sub([x, y, 0], grip.pressed)) * pixelsPerUnit > 3
      if (grip.hasMoved) grip.move([x, y, 0], snapStep(state.snap, pixelsPerUnit))
    },

    drop({ id, hasMoved }: Grip) {
      if (id && (!hasMoved || !state.sel.includes(id))) model.select([id])
    },

    /** Moves the tip of the one selected vector; false when there is none that is free. */
    nudge(axis: 0 | 1, direction: number): boolean {
      const [item, another] = model.selected()
      const val = item && model.ev(item.id).val
      if (another || !item?.comps || item.def !== undefined || val?.t !== 'v') return false
      const step = state.snap ? 1 : 0.1
      const to = padTo3(val.c)[axis] + direction * step
      model.patch(item.id, { comps: moved(item.comps, axis ? [undefined, to] : [to], step) })
      return true
    },
  }
}

/** Of the segment from a to b. */
function distanceToOrigin(a: Point, b: Point): number {
  const along = sub(b, a)
  return length(add(a, along, Math.min(1, Math.max(0, -dot(a, along) / (dot(along, along) || 1)))))
}
