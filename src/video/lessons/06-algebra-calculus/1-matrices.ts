/*
 * Draws a narrated scene in five beats: a linear system solved by Gauss-Jordan, a determinant
 * found by reduction to triangular form, and the eigenvalues of a 2×2 matrix. The default export
 * holds the narration and a draw function, which chooses the tab from the current beat and fades
 * one screen function into the shared window at a time. The screens take their positions in the
 * animation from the scene time, and their worked data from the examples module. Matrix steps
 * return a grid whose cell positions the later marks and flying values need, so the grid is drawn
 * before them.
 */
import { type Ctx, layer, vtRectCenter } from '../../kit/canvas.ts'
import { vtStamp } from '../../kit/cards.ts'
import { vtGraph, vtGraphPoint, vtPlot } from '../../kit/figures/graph.ts'
import { type MatrixGrid, vtMatrix } from '../../kit/figures/tables.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V, withAlpha } from '../../kit/palette.ts'
import { vtPointerTour } from '../../kit/pointing.ts'
import { drawFormField, vtButton } from '../../kit/screen/controls.ts'
import { vtBox, vtLine } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtLerp, vtSpan } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawResultPlate, drawVerdict, NOTE } from '../stage/forms.ts'
import {
  CARD,
  drawAside,
  drawCardTex,
  drawPartWindow,
  drawScreenTex,
  drawSection,
  LEFT,
} from '../stage/wide-window.ts'
import { EIGENPAIRS, EQUATIONS, SYSTEM, TRIANGULATION } from './examples.ts'
import { drawCellMark, drawMatrixStep } from './row-steps.ts'

/**
 * In a beat, t is the written sentence and v a variant with symbols and numerals spelled out as
 * words, present where t contains them. The drawing code addresses beats by index, so inserting or
 * reordering one shifts the numbers in the timing calls below.
 */
export default {
  ch: 'Matrices y sistemas',
  icono: 'grid-3x3',
  app: 'matrices',
  beats: [
    {
      t: 'En Matrices, abre la pestaña Sistemas, escribe una ecuación por línea y pulsa Calcular.',
      atLeast: 8,
    },
    {
      t: 'Gauss-Jordan va paso a paso, con fracciones exactas: cada pivote pasa a valer 1 y se anula el resto de su columna.',
      v: 'El método de Gauss Jordan va paso a paso, con fracciones exactas: cada pivote pasa a valer uno, y se anula el resto de su columna.',
      atLeast: 18,
    },
    {
      t: 'La última columna es la solución: x = 2, y = 3, z = −1. La app clasifica el sistema y comprueba el resultado.',
      v: 'La última columna es la solución: equis vale dos; ye, tres; y zeta, menos uno. La app clasifica el sistema y comprueba el resultado.',
    },
    {
      t: 'En Operaciones está el determinante: se hacen ceros bajo la diagonal y se multiplican los números que quedan en ella. Aquí vale −1.',
      v: 'En Operaciones está el determinante: se hacen ceros bajo la diagonal y se multiplican los números que quedan en ella. Aquí vale menos uno.',
      atLeast: 12,
    },
    {
      t: 'Los autovalores son las raíces del polinomio característico: 2 y 5, cada uno con su autovector.',
      v: 'Los autovalores son las raíces del polinomio característico: dos y cinco, cada uno con su autovector.',
      atLeast: 10,
    },
  ],

  draw(ctx, t) {
    // Beat 3 gives index 0 and beat 4 index 1. Beats 0 to 2 give a negative index, which reads as
    // undefined and falls back to the systems tab.
    const tab = ['ops', 'eigen'][t.beat - 3] ?? 'sys'
    // The side card has no width until beat 4 opens, so the earlier screens get the full window.
    const stage = { id: 'matrices', tab, aside: CARD.w * t.cue(4, 0) }

    const window = drawPartWindow(ctx, t, stage, () => {
      // The three windows follow one another: beats 0 to 2 share the system screen, beat 3 has the
      // determinant, and beat 4 keeps the eigenvalues to the end.
      layer(ctx, t.window(0, 3), () => drawSystem(ctx, t))
      layer(ctx, t.window(3, 4), () => drawDeterminant(ctx, t))
      layer(ctx, t.window(4), () => drawEigenvalues(ctx, t))
    })
    drawAside(ctx, 'Las raíces de p(λ)', t.cue(4, 0.08), () => drawCharacteristic(ctx, t))

    const { ops, eigen } = window.tabs
    // These limits are offsets in the time of the whole scene, not fractions of a beat, so the
    // pointer shows up slightly before the tab changes and leaves just after.
    const nearStart = (beat: number) => vtSpan(t.p, t.at(beat) - 0.02, t.at(beat) + 0.012)
    // The stops run in time order. The one at 0.8 of beat 0 coincides with the press of Calcular
    // in drawSystem, so the two times have to move together. The tab rectangles may be absent,
    // hence the guards.
    const stops = [
      [0, [520, 440]],
      [t.at(0, 0.8), [130, 548], 1],
      [t.at(3), ops && vtRectCenter(ops), 1],
      [t.at(4), eigen && vtRectCenter(eigen), 1],
    ] as const
    // Adding the visibilities works because the three spans do not overlap, so the sum stays
    // within 0 and 1.
    vtPointerTour(ctx, t.p, stops, t.span(0, 0.6, 0.95) + nearStart(3) + nearStart(4))
  },
} satisfies Scene

const FORM_WIDTH = 340
/** Where the answer begins. */
const ANSWER = 440

/**
 * Beat 0 fills the form and presses the button, beat 1 runs the elimination, and beat 2 shows the
 * solution and the verdicts. The form stays in view throughout.
 */
function drawSystem(ctx: Ctx, t: SceneTime) {
  drawFormField(ctx, LEFT, 234, 'Datos', 'Ecuaciones escritas', FORM_WIDTH)
  vtText(ctx, 'Ecuaciones (una por línea o separadas por «;»)', LEFT, 304, NOTE)
  // The accent border marks the box as being edited; it turns plain at 0.8, the moment the button
  // is pressed.
  vtBox(ctx, LEFT, 316, FORM_WIDTH, 118, { r: 7, stroke: t.after(0, 0.8) ? D.rejMayor : D.acento, lw: 1.6 })
  // The partly typed text is split again in every frame, so a new row 32 pixels lower starts as
  // soon as its line break has been typed.
  for (const [i, line] of t.typed(0, 0.1, 0.65, EQUATIONS).split('\n').entries())
    vtText(ctx, line, LEFT + 14, 343 + 32 * i, { size: 20, w: 400, font: FUENTES.mono, color: D.tinta })
  drawFormField(ctx, LEFT, 460, 'Método', 'Gauss-Jordan y solución general', FORM_WIDTH)
  vtButton(ctx, 'Calcular', LEFT, 528, { size: 16, primario: true, press: t.during(0, 0.8, 0.84) })

  layer(ctx, t.cue(0, 0.84), () => {
    // The first entry of the steps is the matrix before any operation, so the number of operations
    // is one less than the length.
    const count = SYSTEM.steps.length - 1
    drawSection(ctx, `Gauss-Jordan sobre [A | b]: ${count} operaciones`, ANSWER, 234)
    // The third argument is a fractional position in the steps: with 4 operations, halfway through
    // the span gives 2, and 2.5 lies between two states. It follows beat 1 linearly, so the
    // operations take equal time.
    const grid = drawMatrixStep(
      ctx,
      SYSTEM.steps,
      count * t.linear(1, 0.06, 0.98),
      ANSWER,
      1 - t.cue(2, 0),
      3,
    )
    // The solution needs the grid from the call above to know where its values take off.
    layer(ctx, t.cue(2, 0.04), () => drawSolution(ctx, t, grid))
    drawVerdict(ctx, `Compatible determinado. ${SYSTEM.rouche}`, ANSWER, 474, 774, t.cue(2, 0.58))
    drawVerdict(ctx, 'Verificación A·x = b: se cumple ✓', ANSWER, 538, 774, t.cue(2, 0.76))
    vtStamp(ctx, 'se cumple', 550, 374, t.cue(2, 0.8), D.bueno)
  })
}

/** Each value flies from the last column to its unknown. */
function drawSolution(ctx: Ctx, t: SceneTime, grid: MatrixGrid) {
  drawResultPlate(ctx, [1040, 258, 174, 198], 'Solución única')
  // The assertion relies on SYSTEM having a particular solution, and the labels taken from 'xyz'
  // allow for three unknowns at most.
  for (const [i, value] of SYSTEM.particular!.entries()) {
    const [x, y] = grid.celda(i, 3)
    // Flights start 0.11 apart and last 0.12, so the next value leaves just before the previous
    // one lands.
    const way = t.cue(2, 0.2 + 0.11 * i, 0.12)
    drawScreenTex(ctx, `${'xyz'[i]}=`, 1070, y + 9.5, 30)
    // The sine lifts the value along an arc: 0 at both ends and 36 pixels halfway. Math.sign keeps
    // it invisible at 0 and fully opaque once it moves, so no copy covers the cell beforehand.
    vtDrawTex(ctx, value.toLatex(), vtLerp(x, 1162, way), y + 9.5 - 36 * Math.sin(Math.PI * way), {
      size: 34,
      color: D.bueno,
      align: 'center',
      a: Math.sign(way),
    })
  }
}

/**
 * The form appears already filled in and calculated; the time of the beat goes to the reduction,
 * then the diagonal, then the product.
 */
function drawDeterminant(ctx: Ctx, t: SceneTime) {
  drawFormField(ctx, LEFT, 234, 'Matriz', 'A (3×3)', FORM_WIDTH)
  drawFormField(ctx, LEFT, 304, 'Operación', 'Determinante', FORM_WIDTH)
  drawFormField(ctx, LEFT, 374, 'Método', 'Reducción a triangular (O(n³))', FORM_WIDTH)
  vtButton(ctx, 'Calcular', LEFT, 442, { size: 16, primario: true })

  const count = TRIANGULATION.length - 1
  drawSection(ctx, `Reducción a forma triangular: ${count} operaciones elementales`, ANSWER, 234)
  const grid = drawMatrixStep(
    ctx,
    TRIANGULATION,
    count * t.linear(3, 0.12, 0.56),
    ANSWER,
    1 - t.cue(3, 0.56, 0.04),
  )
  // The diagonal cells are marked one after another at 0.60, 0.63 and 0.66, once the reduction has
  // reached its last step at 0.56.
  for (const i of [0, 1, 2]) drawCellMark(ctx, grid.celda(i, i), t.cue(3, 0.6 + 0.03 * i, 0.04))
  // The product is written out by hand, 2 · ½ · (−1) = −1, so it has to agree with the diagonal of
  // the last step and with the narration.
  layer(ctx, t.cue(3, 0.6), () => {
    drawResultPlate(ctx, [ANSWER, 474, 774, 98], 'Determinante de A')
    drawScreenTex(ctx, '\\det A=2\\cdot\\frac{1}{2}\\cdot(-1)=-1', 650, 534, 32, t.linear(3, 0.64, 0.78))
  })
}

function drawEigenvalues(ctx: Ctx, t: SceneTime) {
  drawFormField(ctx, LEFT, 234, 'Cálculo', 'Polinomio característico y autovalores', FORM_WIDTH)
  drawFormField(ctx, 418, 234, 'Matriz', 'C (2×2)', 120)
  vtButton(ctx, 'Calcular', 550, 245, { size: 16, primario: true })

  vtBox(ctx, LEFT, 294, 768, 32, { r: 7, fill: D.lcd2 })
  // Columns start 190 pixels apart, at offsets 16, 206, 396 and 586 from the left edge.
  const column = (i: number) => LEFT + 16 + 190 * i
  for (const [i, header] of ['Autovalor λ', 'm. alg.', 'm. geom.', 'Autovectores'].entries())
    vtText(ctx, header, column(i), 311, { ...NOTE, w: 600 })
  for (const [i, { value, vector }] of EIGENPAIRS.entries()) {
    const top = 326 + 78 * i
    // The gold band lights the rows in turn, from 0.50 to 0.66 and from 0.70 to 0.86 of the beat.
    vtBox(ctx, LEFT, top + 3, 768, 72, {
      r: 7,
      fill: withAlpha(V.oro, 0.2),
      a: t.span(4, 0.5 + 0.2 * i, 0.66 + 0.2 * i),
    })
    // Both multiplicities are written as a literal 1, which holds because the two eigenvalues are
    // distinct roots of a quadratic.
    for (const [j, cell] of [value, 1, 1].entries())
      drawScreenTex(ctx, String(cell), column(j), top + 47, j ? 20 : 28)
    vtMatrix(ctx, vector, column(3), top + 8, { size: 19, color: D.tinta })
    vtLine(ctx, LEFT, top + 78, LEFT + 768, top + 78, { color: D.linea })
  }
  drawResultPlate(ctx, [LEFT, 492, 768, 80], 'Polinomio característico de C')
  drawScreenTex(ctx, 'p(\\lambda)=\\lambda^2-7\\lambda+10', LEFT + 16, 556, 24)
}

/**
 * The card goes from the matrix to the determinant and then to the curve: (4 − λ)(3 − λ) − 2
 * expands to λ² − 7λ + 10, the function plotted here and the formula on the main screen.
 */
function drawCharacteristic(ctx: Ctx, t: SceneTime) {
  drawCardTex(ctx, 'C=\\begin{bmatrix}4&1\\\\2&3\\end{bmatrix}', 212, 22)
  drawCardTex(ctx, '\\det(C-\\lambda I)=(4-\\lambda)(3-\\lambda)-2', 278, 19, t.linear(4, 0.14, 0.3))
  // The range takes in both roots, 2 and 5, the value 10 at λ = 0 and the lowest point, −2.25 at λ
  // = 3.5.
  const view = { xmin: -0.8, xmax: 7.2, ymin: -3.5, ymax: 11 }
  const g = vtGraph(ctx, [898, 302, 322, 274], { ...view, oscuro: true, letra: 15, ejeX: 'λ', ejeY: 'p' })
  vtPlot(ctx, g, (x) => x * x - 7 * x + 10, t.ramp(4, 0.26, 0.5))
  for (const [i, { value }] of EIGENPAIRS.entries()) {
    // The labels sit above the axis and between the roots, where the parabola runs below it, so
    // the curve does not cross them.
    const label = { texto: `λ = ${value}`, dx: i ? -46 : 6, dy: -20, size: 18, colorTxt: V.oro }
    vtGraphPoint(ctx, g, value, 0, { ...label, r: 7, a: t.cue(4, 0.48 + 0.2 * i) })
  }
}
