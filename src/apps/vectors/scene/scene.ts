/*
 * Turns the model's items into primitives and the points that a view must fit. Each vector is
 * evaluated, remembered by name, and drawn as an arrow if it is visible. With a result, the
 * operands are then looked up by name and the operation's construction draws into the same scene
 * through a sketch.
 */
import { nameLabel } from '../language/names.ts'
import { unusedColor } from '../objects/edits.ts'
import type { VectorObjectModel } from '../objects/model.ts'
import type { OperationResult } from '../operations/result.ts'
import { operandNames } from '../operations/table.ts'
import { CONSTRUCTIONS, type DrawnVector } from './constructions.ts'
import type { VectorScene } from './primitives.ts'
import { createSketch } from './sketch.ts'
import { add, ORIGIN, type Point, padTo3 } from './space.ts'

/** The visible vectors and, with the result of the form's operation, its construction at the moment `t`, from 0 to 1. */
export function buildVectorScene(model: VectorObjectModel, result?: OperationResult, t = 1): VectorScene {
  const { items, sel, dim, op, comps } = model.state
  const scene: VectorScene = { prims: [], pts: [ORIGIN], isGrowing: !!result && t < 1 }
  const operands = operandNames(op)
  // Filled before visibility is checked, so a hidden vector can still be an operand. Its
  // coordinates keep their z even in the plane.
  const drawn = new Map<string, DrawnVector>()
  const flatten = (p: Point): Point => (dim === 2 ? [p[0], p[1], 0] : p)

  for (const { id, name, color: col, visible, def } of items) {
    const { val, tail: point } = model.ev(id)
    if (val?.t !== 'v') continue
    const [tail, v, label] = [padTo3(point!), padTo3(val.c), nameLabel(name)]
    drawn.set(name, { tail, v, col, label })
    if (!visible) continue
    const [a, b] = [flatten(tail), flatten(add(tail, v))]
    const isFaded = result && !operands.includes(name)
    const isProjected = dim === 2 && (v[2] !== 0 || tail[2] !== 0)
    scene.pts.push(a, b)
    if (comps && !isFaded) {
      const pts: Point[] = [a, [b[0], a[1], a[2]], [b[0], b[1], a[2]], b]
      scene.prims.push({ k: 'line', pts, col, w: 1, dash: [3, 3], alpha: 0.7 })
    }
    const look = isProjected ? { label: `${label} (xy)`, dash: [7, 4] } : { label }
    // Below the 0.5 that `grabbableArrows` asks for, so a faded arrow cannot be dragged.
    const alpha = isFaded ? 0.22 : 1
    scene.prims.push({
      k: 'arrow',
      a,
      b,
      col,
      id,
      sel: sel.includes(id),
      dep: def !== undefined,
      alpha,
      ...look,
    })
  }

  if (result) {
    const vectors = operands.flatMap((name) => drawn.get(name) ?? [])
    // A colour that no item has comes first, then one that differs from the operands, then grey.
    const ink = unusedColor(items) ?? unusedColor(vectors.map(({ col }) => ({ color: col }))) ?? 'muted'
    CONSTRUCTIONS[op.id](createSketch(scene, t), { vectors, result, ink, dim })
  }
  return scene
}
