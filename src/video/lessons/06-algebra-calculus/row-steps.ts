import type { RowStep } from '../../../apps/matrices/algebra/row-reduction.ts'
import { type Ctx, layer, type Point } from '../../kit/canvas.ts'
import { sampled } from '../../kit/figures/curves.ts'
import { type MatrixGrid, vtMatrix } from '../../kit/figures/tables.ts'
import { vtMeasureTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { trazo, vtArrow, vtBox, vtDot } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { vtClamp, vtLerp, vtRamp } from '../../kit/timing.ts'
import { drawScreenTex } from '../stage/wide-window.ts'

const ROW_COLORS = [D.curvas[0], D.curvas[3], D.curvas[2]]

const formulasOf = ({ matrix }: RowStep) => matrix.a.map((row) => row.map((cell) => cell.toLatex()))

/**
 * A row reduction that has come `position` steps, with its caption at `x`: each step's arrow is traced, and then its
 * row changes. `told` is the opacity of all but the matrix.
 */
export function drawMatrixStep(
  ctx: Ctx,
  steps: readonly RowStep[],
  position: number,
  x: number,
  told: number,
  barra?: number,
): MatrixGrid {
  const j = Math.ceil(position)
  const step = steps[j]!
  const [source] = step.pivot ?? [0]
  // An operation names the row that it changes first.
  const changed = Number(/\d+/.exec(step.opLatex)) - 1
  const progress = position - j + 1
  const isChanging = progress < 1
  vtText(ctx, `${j ? `Paso ${j}: ` : ''}${step.text}`, x, 266, { size: 17, color: D.tinta, a: told })
  const grid = vtMatrix(ctx, formulasOf(step), x + 250, 296, {
    size: 34,
    color: D.tinta,
    barra,
    ...(isChanging && {
      resalta: changed,
      cambio: { fila: changed, antes: formulasOf(steps[j - 1]!)[changed]!, p: vtRamp(progress, 0.3, 0.8) },
    }),
  })
  if (j)
    layer(ctx, told, () => {
      const [from, to] = [grid.celda(source, 0)[1], grid.celda(changed, 0)[1]]
      drawRowOpArrow(ctx, grid.x - 8, from, to, ROW_COLORS[source]!, step.opLatex, vtRamp(progress, 0, 0.3))
      drawCellMark(ctx, grid.celda(source, source), 1)
    })
  return grid
}

export function drawCellMark(ctx: Ctx, [x, y]: Point, a: number) {
  vtBox(ctx, x - 26, y - 24, 52, 48, { r: 7, stroke: V.oro, lw: 2.5, a })
}

/** From one row to another it is a bow; on one row alone, a stub. */
function drawRowOpArrow(ctx: Ctx, x: number, y1: number, y2: number, color: string, op: string, p: number) {
  const at = (u: number): Point => [x - (y1 === y2 ? 38 * (1 - u) : 152 * u * (1 - u)), vtLerp(y1, y2, u)]
  vtDot(ctx, ...at(0), 4.5, { fill: color })
  trazo(ctx, sampled(at, 0, 0.95, 24), p, { color })
  vtArrow(ctx, ...at(y1 === y2 ? 0.6 : 0.9), ...at(1), { color, a: vtRamp(p, 0.85, 1) })
  layer(ctx, vtClamp(3 * p), () => {
    const w = vtMeasureTex(ctx, op, 19).w + 26
    const [left, middle] = [x - 50 - w, (y1 + y2) / 2]
    vtBox(ctx, left, middle - 27, w, 54, { fill: D.lcd, stroke: color, lw: 1.6 })
    drawScreenTex(ctx, op, left + 13, middle + 6, 19)
  })
}
