/*
 * Solves a system of three equations by Gauss-Jordan and plays the reduction as an animation. The
 * steps are worked out once, as the module loads, and each keeps the matrix before and after it.
 * While drawing, a clock that counts in operations picks the picture: the untouched system at 0, a
 * step with its progress in between, the solution at the end. No state is carried from frame to
 * frame.
 */
import { subscriptDigits } from '../../engines/tree/scripts.ts'
import { type Ctx, layer } from '../kit/canvas.ts'
import { tinted, vtCard, vtChip } from '../kit/cards.ts'
import { type MatrixGrid, type MatrixOptions, vtMatrix } from '../kit/figures/tables.ts'
import { vtDrawTex } from '../kit/math/draw.ts'
import { FUENTES, RAYOS, VIDEO_COLORS as V } from '../kit/palette.ts'
import { vtArrow } from '../kit/shapes.ts'
import { vtText } from '../kit/text.ts'
import { type SceneTime, vtLinearRamp, vtRamp } from '../kit/timing.ts'
import type { Scene } from '../scene.ts'
import { reelTitle } from './title.ts'

type Matrix = readonly (readonly number[])[]

/** [A | b], chosen so that no row is swapped and no fraction appears. */
const SYSTEM: Matrix = [
  [2, 4, -2, 4],
  [3, 8, 1, 22],
  [-1, 1, 4, 13],
]
/**
 * Their count, 3, is also the index of column b, which the bar and the gold colour rely on.
 */
const UNKNOWNS = ['x', 'y', 'z']
const OPERATIONS = reduce(SYSTEM)
const REDUCED = OPERATIONS.at(-1)!.after

export default {
  ch: 'Sistemas paso a paso',
  icono: 'grid-3x3',
  beats: [
    {
      t: '¿Un sistema de ecuaciones? Gauss-Jordan lo reduce ante tus ojos, una operación de fila a la vez.',
      v: '¿Un sistema de ecuaciones? Gauss Jordan lo reduce ante tus ojos, una operación de fila a la vez.',
      atLeast: 11,
    },
    { t: 'Al final, la última columna es la solución, exacta y sin redondeos.', atLeast: 7 },
  ],

  draw(ctx, t) {
    const total = OPERATIONS.length
    // With 9 operations, a clock of 3.4 shows the operation at index 3, 40 % done, under `Paso
    // 4/9`. It reaches 9 at 0.4 of the second beat, before the cues of the solution at 0.42 and
    // 0.45.
    const clock = total * vtLinearRamp(t.p, t.at(0, 0.12), t.at(1, 0.4))
    const heading = `Gauss-Jordan sobre [A | b]: ${total} operaciones`
    const counter = { size: 22, font: FUENTES.mono, color: V.mut, align: 'right' } as const

    reelTitle(ctx, t)
    layer(ctx, vtRamp(t.p, 0.01, 0.06), () => {
      vtCard(ctx, 120, 126, 1040, 462)
      vtText(ctx, heading, 150, 162, { w: 600, color: V.acento })
      vtText(ctx, `Paso ${Math.ceil(clock)}/${total}`, 1130, 162, counter)
      if (clock === 0) drawMatrix(ctx, SYSTEM)
      else if (clock < total) drawOperation(ctx, Math.floor(clock), clock % 1)
      else drawSolution(ctx, t)
    })
  },
} satisfies Scene

interface RowOperation {
  row: number
  pivot: number
  label: string
  caption: string
  before: Matrix
  after: Matrix
}

/** Column by column: the pivot becomes 1, and then clears the other rows. */
function reduce(system: Matrix): RowOperation[] {
  const name = (row: number) => `F${subscriptDigits(row + 1)}`
  const operations: RowOperation[] = []
  // The set keeps the order of insertion and drops the repeated pivot: pivot 1 gives rows 1, 0, 2.
  // The pivot's own row must come first, since the others subtract multiples of it that count on a
  // 1 there.
  for (const pivot of system.keys())
    for (const row of new Set([pivot, ...system.keys()])) {
      const before = operations.at(-1)?.after ?? system
      // Read from the latest matrix, not from the system. A pivot must not be 0 when its turn
      // comes, as its row is divided by it; here the three are 2, 2 and −3.
      const factor = before[row]![pivot]!
      const size = Math.abs(factor)
      const [cells, label, caption] =
        row === pivot
          ? [
              before[row]!.map((cell) => cell / factor),
              `${name(row)} ÷ ${factor < 0 ? `(−${size})` : size}`,
              `El pivote de la columna ${pivot + 1} se vuelve 1`,
            ]
          : [
              before[row]!.map((cell, j) => cell - factor * before[pivot]![j]!),
              `${name(row)} ${factor < 0 ? '+' : '−'} ${size === 1 ? '' : size}${name(pivot)}`,
              `Un cero ${row < pivot ? 'encima' : 'debajo'} del pivote: ${UNKNOWNS[pivot]} sale de la fila ${row + 1}`,
            ]
      // `with` copies the list of rows, so the snapshots of earlier steps stay as they were.
      operations.push({ row, pivot, label, caption, before, after: before.with(row, cells) })
    }
  return operations
}

function drawOperation(ctx: Ctx, i: number, done: number) {
  const { row, pivot, label, caption, before, after } = OPERATIONS[i]!
  const color = RAYOS[i % RAYOS.length]
  // `after` differs from `before` in this row only, so its old cells are all that the transition
  // needs.
  const grid = drawMatrix(ctx, after, {
    resalta: row,
    pivote: [pivot, pivot],
    cambio: { fila: row, antes: before[row]!.map(String), p: vtLinearRamp(done, 0.2, 0.6) },
  })
  const [, y] = grid.celda(row, 0)
  // In over the first tenth of the step and out over the last, so that one label gives way to the
  // next unseen.
  layer(ctx, vtRamp(done, 0, 0.1) - vtRamp(done, 0.9, 1), () => {
    vtChip(ctx, label, grid.x - 52, y, { size: 26, w: 700, stroke: color, lw: 2.5, fill: V.bg, right: true })
    vtArrow(ctx, grid.x - 46, y, grid.x - 10, y, { color, p: vtRamp(done, 0.05, 0.25) })
    vtText(ctx, caption, 640, 510, { color: V.mut, align: 'center' })
  })
}

function drawSolution(ctx: Ctx, t: SceneTime) {
  // The last column ends as 1, 2, 3, which gives x=1, y=2 and z=3.
  const solution = UNKNOWNS.map((unknown, i) => `${unknown}=${REDUCED[i]!.at(-1)}`).join(',\\quad ')
  const come = t.ramp(1, 0.45, 0.62)
  drawMatrix(ctx, REDUCED, { colorCelda: (_, j) => (j === UNKNOWNS.length ? V.oro : undefined) })
  vtChip(ctx, 'Solución única', 640, 474, { ...tinted(V.bueno), size: 22, center: true, a: t.cue(1, 0.42) })
  vtDrawTex(ctx, solution, 640, 532 + 20 * come, { size: 46, color: V.oro, align: 'center', a: come })
}

/** Its columns are as wide as the widest cell of the whole reduction, so that nothing shifts between steps. */
function drawMatrix(ctx: Ctx, matrix: Matrix, options?: MatrixOptions): MatrixGrid {
  const cells = matrix.map((row) => row.map(String))
  return vtMatrix(ctx, cells, 384, 208, { size: 46, ancho: 88, barra: UNKNOWNS.length, ...options })
}
