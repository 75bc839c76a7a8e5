import { dot } from '../../../domain/geometry/space.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { inputTexts } from '../algebra/components.ts'
import { unusedColor } from '../objects/edits.ts'
import type { VectorItem } from '../objects/evaluation.ts'
import { type Arrow, grabbableArrows } from '../scene/primitives.ts'
import { add, length, type Point, padTo3, sub } from '../scene/space.ts'
import type { VectorsPanelContext } from '../workspace.ts'
import { onCanvas } from './paint-plane.ts'

/** What a press has taken hold of. */
export interface Grip {
  /** The object, once there is one. */
  id?: string
  pressed: Point
  hasMoved?: boolean
  move(to: Point, step: number): void
}

/**
 * The hands on the plane: what can be taken hold of, and what becomes of the objects when it is moved. `explain` is told
 * of the object whose definition keeps its tip where it is.
 */
export function createGrips({
  model,
  scene,
  explain,
}: Pick<VectorsPanelContext, 'model' | 'scene'> & { explain(item: VectorItem): void }) {
  const { state } = model

  function dragTip({ id, a }: Arrow & { id: string }): Grip['move'] {
    const item = model.item(id)!
    return (to, step) =>
      item.def === undefined
        ? model.patch(id, { comps: moved(item.comps!, sub(to, a).slice(0, 2), step) })
        : explain(item)
  }

  function dragBody({ id, a }: Arrow & { id: string }, pressed: Point): Grip['move'] {
    const [{ tail }, point] = [model.item(id)!, model.ev(id).tail!]
    const texts = Array.isArray(tail) && tail.length === point.length ? tail : inputTexts(point)
    return (to, step) => model.patch(id, { tail: moved(texts, add(a, sub(to, pressed)).slice(0, 2), step) })
  }

  function drawFrom(pressed: Point): Grip {
    const grip: Grip = {
      pressed,
      move([x, y], step) {
        const start = moved(['', ''], pressed, step)
        const comps = moved(['', ''], [x - Number(start[0]), y - Number(start[1])], step)
        const isZero = (texts: string[]) => texts.every((text) => text === '0')
        if (grip.id) model.patch(grip.id, { comps })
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

/** Whole units with the magnet; without it, the power of ten at or below the length of 8 pixels. */
const snapStep = (snap: boolean, pixelsPerUnit: number) =>
  snap ? 1 : 10 ** Math.floor(Math.log10(Math.max(1e-9, 8 / pixelsPerUnit)))

/** The nearest multiple of a power of ten, as text. */
function snapToStep(value: number, step: number): string {
  const decimals = Math.max(0, -Math.round(Math.log10(step)))
  return String(Number((Math.round(value / step) * step).toFixed(decimals)) || 0)
}

/** The texts with new values where `values` has one. The others keep their wording: 1/3 stays 1/3. */
export const moved = (texts: readonly string[], values: readonly (number | undefined)[], step: number) =>
  texts.map((text, axis) => (values[axis] === undefined ? text : snapToStep(values[axis], step)))
