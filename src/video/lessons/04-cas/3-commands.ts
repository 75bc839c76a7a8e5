/*
 * Plays a scene that takes a limit from its key and again from a form, then solves a cubic and
 * factors it. Each command is a run made of form fields and an answer; `linesOf` turns the runs
 * into typed lines, while the notebook stage takes the runs themselves. The cubic, its factors and
 * its roots are written once and reused in the fields, answers, steps and drawings. Plots and
 * tables are computed from the same functions, so they have to agree with those strings.
 */
import { type Ctx, layer } from '../../kit/canvas.ts'
import type { TypedLine, TypedSession } from '../../kit/device/presses.ts'
import { drawSideCard } from '../../kit/device/window.ts'
import { drawDarkPlot, vtGraphPoint, vtPlot } from '../../kit/figures/graph.ts'
import { vtTable } from '../../kit/figures/tables.ts'
import { vtDrawTex, vtMeasureTex, vtTexMorph } from '../../kit/math/draw.ts'
import { VIDEO_COLORS as V } from '../../kit/palette.ts'
import { vtDot, vtLine } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtEase, vtLerp, vtRamp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { commandRun, drawNotebookStage, drawSteps, drawWideCard, linesOf } from './notebook.ts'

/**
 * Left comes first, and `drawBothSides` counts on it: index 0 gets the negative x. Both limit
 * answers share these two steps.
 */
const SIDES = [
  ['Límite por la izquierda', '\\lim_{x\\to0^-}\\frac{\\sin x}{x}=1'],
  ['Límite por la derecha', '\\lim_{x\\to0^+}\\frac{\\sin x}{x}=1'],
] as const

const LIMIT = {
  keys: 'lim 0 right frac sin x right down x enter',
  when: [0, 0.1, 0.8],
  input: '\\lim_{x\\to0}\\frac{\\sin(x)}{x}',
  result: '1',
  steps: SIDES,
} satisfies TypedLine

/**
 * One polynomial in two spellings that must stay equal: the keys to press, where 11 is two
 * presses, and the text that appears. Multiplying out `FACTORS` gives it back.
 */
const CUBIC = { keys: 'x pow 3 - 6 x sq + 1 1 x - 6', value: 'x^3-6x^2+11x-6' }
/**
 * Sorted by root, because `drawRoots` sends factor `i` to the point `i + 1` on the axis.
 */
const FACTORS = ['(x-1)', '(x-2)', '(x-3)']
const ROOTS = 'x=1\\quad\\text{o}\\quad x=2\\quad\\text{o}\\quad x=3'

/**
 * The three intervals follow one another: choosing the command until 0.24, typing from 0.28 to
 * 0.46, and the answer from 0.5.
 */
const LIMIT_FORM = commandRun(
  'limite',
  [2, 0.02, 0.24],
  [{ keys: 'sin x rpar / x', value: 'sin(x)/x', when: [2, 0.28, 0.46] }],
  {
    when: [2, 0.5, 0.55],
    input: '\\lim_{x\\to0}\\frac{\\sin x}{x}',
    result: '1',
    steps: SIDES,
  },
)

/**
 * Extends both spellings of the cubic by the same "= 0". The last step swaps the wide `\quad`
 * spaces of `ROOTS` for narrower ones, which shortens the line for the side card.
 */
const SOLVE = commandRun(
  'resolver',
  [3, 0.02, 0.22],
  [{ keys: `${CUBIC.keys} eq 0`, value: `${CUBIC.value}=0`, when: [3, 0.24, 0.58] }],
  {
    when: [3, 0.6, 0.64],
    input: `${CUBIC.value}=0`,
    result: ROOTS,
    steps: [
      ['Buscar una raíz entera', '1^3-6\\cdot1^2+11\\cdot1-6=0'],
      ['Dividir entre x − 1', '(x^2-5x+6)(x-1)=0'],
      ['Factorizar', `${FACTORS.join('')}=0`],
      ['Anular cada factor', ROOTS.replaceAll('\\quad', '\\;')],
    ],
  },
)

const FACTOR = commandRun('factorizar', [4, 0.01, 0.17], [{ ...CUBIC, when: [4, 0.18, 0.38] }], {
  when: [4, 0.39, 0.42],
  input: CUBIC.value,
  result: FACTORS.join(''),
  steps: [['Regla de Ruffini', FACTORS.join('')]],
})

const RUNS = [LIMIT_FORM, SOLVE, FACTOR]

/**
 * Follows the order of the beats. `flatMap` is needed because `linesOf` gives a list for each run.
 */
export const typed: TypedSession = { app: 'cas', lines: [LIMIT, ...RUNS.flatMap(linesOf)] }

export default {
  ch: 'Límites, ecuaciones y factores',
  icono: 'target',
  app: 'cas',
  beats: [
    {
      t: 'La tecla lim trae la plantilla del límite: sin x / x, cuando x tiende a 0, da 1.',
      v: 'La tecla de límite trae su plantilla: seno de equis entre equis, cuando equis tiende a cero, da uno.',
      atLeast: 9,
    },
    { t: 'Los pasos miran los dos lados: el límite existe solo si ambos laterales coinciden.', atLeast: 9 },
    {
      t: 'En Comandos › Cálculo › «Límite» lo pides con un formulario, y puedes elegir el lado.',
      v: 'En los comandos de cálculo pides el mismo límite con un formulario, y puedes elegir el lado.',
      atLeast: 14,
    },
    {
      t: 'Para hallar la incógnita usa Ecuaciones › «Resolver»: esta cúbica tiene las soluciones 1, 2 y 3.',
      v: 'Para hallar la incógnita usa Resolver, en Ecuaciones: esta cúbica tiene las soluciones uno, dos y tres.',
      atLeast: 15,
    },
    {
      t: 'Álgebra › «Factorizar» escribe el polinomio como producto: cada factor se anula en una raíz.',
      v: 'Factorizar, en Álgebra, escribe el polinomio como producto: cada factor se anula en una raíz.',
      atLeast: 17,
    },
  ],

  draw(ctx, t) {
    const steps = SOLVE.answer.steps!
    drawNotebookStage(ctx, t, [LIMIT], RUNS)
    drawWideCard(ctx, t.window(1, 2), `Ver pasos (${SIDES.length})`, () => drawBothSides(ctx, t))
    drawSideCard(ctx, 330, t.window(2, 3) * t.cue(2, 0.58, 0.04), 'Cada vez más cerca de 1', () =>
      drawValues(ctx, t),
    )
    drawSideCard(
      ctx,
      364,
      t.window(3, 4) * t.cue(3, 0.66, 0.04),
      `Ver pasos (${steps.length})`,
      (ctx, rect) => drawSteps(ctx, rect, steps, t.linear(3, 0.68, 0.9), { size: 18 }),
    )
    drawWideCard(ctx, t.cue(4, 0.54, 0.03), 'Álgebra › Factorizar', () => drawRoots(ctx, t))
  },
} satisfies Scene

/**
 * At 0 the quotient would be 0/0, which is `NaN`, so the limit value 1 is returned there.
 */
const sinc = (x: number) => (x ? Math.sin(x) / x : 1)

/** The plot closes in on (0, 1) while a point comes from each side. */
function drawBothSides(ctx: Ctx, t: SceneTime) {
  const zoom = t.ramp(1, 0.1, 0.7)
  // Shrinks by a constant ratio, not a constant amount, so the zoom looks even: 9 at the start,
  // about 2.3 halfway and 0.6 at the end. A straight blend would still be at 4.8 halfway.
  const reach = 9 * (0.6 / 9) ** zoom
  // The visible heights go from -0.53…1.37 to 0.895…1.045, so the height 1 stays in view
  // throughout.
  const [middle, half] = [vtLerp(0.42, 0.97, zoom), vtLerp(0.95, 0.075, zoom)]
  const plot = drawDarkPlot(ctx, [318, 178, 560, 392], [-reach, reach, middle - half, middle + half])
  // Measured in parts of the visible half-width, from 0.82 of it down to 0.07. The points end at
  // about ±0.042 and never touch 0, where the quotient has no value of its own; the ring marks
  // that place.
  const distance = reach * (0.75 * (1 - t.ramp(1, 0.25, 0.9)) + 0.07)
  vtPlot(ctx, plot, sinc)
  vtDot(ctx, plot.X(0), plot.Y(1), 7, { fill: V.bg, stroke: V.oro })
  vtText(ctx, '(0, 1)', plot.X(0) + 14, plot.Y(1) - 22, { size: 17, w: 600, color: V.oro })
  for (const [i, [title, tex]] of SIDES.entries()) {
    const [x, color] = i ? [distance, V.p3] : [-distance, V.p2]
    vtGraphPoint(ctx, plot, x, sinc(x), { color, r: 7 })
    layer(ctx, t.cue(1, 0.25 + 0.2 * i), () => {
      vtText(ctx, title, 914, 196 + 140 * i, { size: 18, w: 600, color })
      vtDrawTex(ctx, tex, 914, 266 + 140 * i, { size: 32 })
    })
  }
  vtDrawTex(ctx, '\\lim_{x\\to0}\\frac{\\sin x}{x}=1', 914, 526, {
    size: 32,
    color: V.oro,
    a: t.cue(1, 0.72),
  })
}

function drawValues(ctx: Ctx, t: SceneTime) {
  // One row serves both signs because `sin(x)/x` is even. The values climb from 0.841471 at ±1 to
  // 0.999983 at ±0.01.
  const rows = [1, 0.5, 0.2, 0.1, 0.05, 0.01].map((x) => [`±${x}`, sinc(x).toFixed(6)])
  vtTable(ctx, ['x', 'sin(x)/x'], rows, 950, 184, {
    size: 19,
    anchos: [110, 154],
    filasVisibles: rows.length * t.linear(2, 0.62, 0.88),
  })
}

function drawRoots(ctx: Ctx, t: SceneTime) {
  const size = 40
  // Measures the first `count` factors as one string, at the size the morph uses; with another
  // size the underlines and dots would miss their factors.
  const widthOf = (count: number) => vtMeasureTex(ctx, FACTORS.slice(0, count).join(''), size).w
  vtTexMorph(ctx, CUBIC.value, FACTORS.join(''), t.linear(4, 0.6, 0.68), 766, 218, { size, align: 'center' })
  const plot = drawDarkPlot(ctx, [318, 256, 896, 314], [-0.3, 3.9, -1.1, 1.1], { targetPx: 110 })
  vtPlot(ctx, plot, (x) => (x - 1) * (x - 2) * (x - 3), t.ramp(4, 0.58, 0.7), {
    color: V.p4,
    desde: 0.6,
    hasta: 3.4,
  })
  for (const [i, color] of [V.p2, V.p3, V.p1].entries()) {
    // Each flight lasts 0.09 and the next starts 0.06 later, so neighbours overlap. The last one
    // lands at 0.91.
    const flight = t.linear(4, 0.7 + 0.06 * i, 0.79 + 0.06 * i)
    // The product is centred on 766, so this is the middle between the widths before and after
    // factor `i`. If each factor were 100 wide, the second would lie at 766 and the third at 866.
    const factor = 766 + (widthOf(i) + widthOf(i + 1) - widthOf(FACTORS.length)) / 2
    const [x, y] = [plot.X(i + 1), plot.Y(0)]
    vtLine(ctx, factor - 48, 238, factor + 48, 238, { color, w: 3, a: 5 * flight })
    // Sideways movement is eased while the drop follows the square of the progress, which bends
    // the path into a falling arc instead of a straight line.
    vtDot(ctx, vtLerp(factor, x, vtEase(flight)), vtLerp(238, y, flight ** 2), 8, {
      fill: color,
      stroke: V.bg,
      a: 5 * flight,
    })
    // On the side where the curve runs under the axis.
    vtText(ctx, `x = ${i + 1}`, x + (i % 2 ? 30 : -30), y - 24, {
      size: 19,
      w: 700,
      color,
      align: 'center',
      a: vtRamp(flight, 0.8, 1),
    })
  }
}
