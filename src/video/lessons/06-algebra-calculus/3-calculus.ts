/*
 * Draws a scene in five beats: a tour of the eight tabs of the calculus app, the full analysis of
 * x³ − 3x, a draggable tangent, Newton's method, and a solid of revolution. The draw function
 * picks the tab from the beat and fades the matching screen into the window. The analysis, tangent
 * and Newton screens share one cubic function, so curve, marked points and tangents fit together.
 * Several formulas are written out by hand for particular values, and the timing shows them when
 * the animation has reached those values.
 */
import { subscriptDigits } from '../../../engines/tree/scripts.ts'
import { app } from '../../kit/apps.ts'
import { type Ctx, layer, type Rect } from '../../kit/canvas.ts'
import { drawSegment, type GraphFrame, vtGraph, vtGraphPoint, vtPlot } from '../../kit/figures/graph.ts'
import { drawRevolutionSolid } from '../../kit/figures/solid.ts'
import { vtTable } from '../../kit/figures/tables.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V, withAlpha } from '../../kit/palette.ts'
import { highlight, vtPointer } from '../../kit/pointing.ts'
import { drawFormField, vtButton, vtSlider } from '../../kit/screen/controls.ts'
import { vtBox, vtDot } from '../../kit/shapes.ts'
import { vtNumber, vtText, vtTextBlock } from '../../kit/text.ts'
import { type SceneTime, vtClamp, vtKeyframes, vtLerp, vtRamp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawResultPlate, drawTextFields, NOTE } from '../stage/forms.ts'
import { CARD, drawAside, drawPartWindow, drawScreenTex, LEFT } from '../stage/wide-window.ts'
import { NEWTON } from './examples.ts'

/** Each tab, with a formula of its subject. */
const SUBJECTS = {
  fn: 'f(x)=x^3-3x',
  lm: '\\lim_{x\\to a}f(x)',
  dv: "f'(x)=3x^2-3",
  in: '\\int f(x)\\,dx',
  av: '\\pi R^2\\,dx',
  sr: '\\sum a_n x^n',
  tr: '\\mathcal{L}\\{f(t)\\}',
  sq: 'a_{n+1}=a_n+d',
}

/**
 * Here t is the written sentence and v the spoken variant with formulas in words. The order of the
 * beats is fixed by the timing calls, which name them by index.
 */
export default {
  ch: 'Herramientas de cálculo',
  icono: 'spline',
  app: 'calculus',
  beats: [
    {
      t: 'El curso de cálculo cabe en ocho pestañas, de las funciones a las sucesiones. En cada una eliges la herramienta.',
      atLeast: 10,
    },
    {
      t: 'El análisis completo de x³ − 3x encuentra su simetría, los cortes, el máximo, el mínimo y la inflexión.',
      v: 'El análisis completo de equis al cubo menos tres equis encuentra su simetría, los cortes, el máximo, el mínimo y la inflexión.',
    },
    {
      t: 'En Derivadas, arrastra el punto y la tangente lo sigue. El método de Newton encadena tangentes hasta dar con un cero de la función: √3.',
      v: 'En Derivadas, arrastra el punto y la tangente lo sigue. El método de Niúton encadena tangentes hasta dar con un cero de la función: la raíz cuadrada de tres.',
      atLeast: 15,
    },
    {
      t: 'En Áreas y volúmenes, la región bajo √x gira alrededor del eje x: cada corte del sólido es un disco.',
      v: 'En Áreas y volúmenes, la región bajo la raíz de equis gira alrededor del eje horizontal: cada corte del sólido es un disco.',
    },
    {
      t: '«Formar el sólido» da la vuelta completa. La integral suma todos los discos: el volumen es exactamente 8π.',
      v: 'El botón Formar el sólido da la vuelta completa. La integral suma todos los discos: el volumen es exactamente ocho pi.',
    },
  ],

  draw(ctx, t) {
    // The tour is cut into eight equal parts: halfway gives 4, the fifth tab. At the end the
    // product is 8, so the minimum keeps the index at 7.
    const toured = Math.min(7, Math.floor(8 * t.linear(0, 0.06, 0.9)))
    const tab = t.beat < 2 ? 'fn' : t.beat < 3 ? 'dv' : 'av'
    // The side card belongs to beat 0 and gives up its width as beat 1 opens.
    const stage = { id: 'calculus', tab, aside: CARD.w * (1 - t.cue(1, 0)) }

    // The figure reaches to the right edge of the window's content, so it widens as the card
    // closes. The volume screen has a fixed layout instead and comes when the card is long gone.
    const window = drawPartWindow(ctx, t, stage, (ctx, [x, , w]) => {
      const figure: Rect = [FIGURE_LEFT, 224, x + w - FIGURE_LEFT, 350]
      layer(ctx, t.window(0, 2), () => drawAnalysis(ctx, t, figure))
      layer(ctx, t.window(2, 3), () => drawDerivatives(ctx, t, figure))
      layer(ctx, t.window(3), () => drawVolume(ctx, t))
    })
    // In beat 0 the highlight follows the tour, though the open tab remains fn; later it marks the
    // tab that is really open. The order of the keys in SUBJECTS is the order of the tour.
    const pointed = window.tabs[t.beat ? tab : Object.keys(SUBJECTS)[toured]!]
    highlight(ctx, t, pointed, t.window(0, 1) + t.span(2, 0.02, 0.08) + t.span(3, 0.03, 0.14))
    drawAside(ctx, 'Ocho pestañas', t.window(0, 1), () => drawSubjects(ctx, toured))
  },
} satisfies Scene

const FORM_WIDTH = 480
const FIGURE_LEFT = 566
/**
 * Curves, marked points and Newton's segments use this function. Its derivative is written
 * separately in drawTangent, and the formulas on screen are plain text, so a new function has to
 * be changed in all those places.
 */
const f = (x: number) => x ** 3 - 3 * x

const drawTool = (ctx: Ctx, name: string, act = false) =>
  drawFormField(ctx, LEFT, 230, 'Herramienta', name, FORM_WIDTH, 1, { act })

/**
 * The row being toured gets a gold box, rows already toured stay bright and later ones are dimmed
 * to 0.3. The keys of SUBJECTS also look up the tab names in the app, so they have to match its
 * tab ids.
 */
function drawSubjects(ctx: Ctx, toured: number) {
  const { tabs } = app('calculus')
  for (const [i, [tab, tex]] of Object.entries(SUBJECTS).entries()) {
    const y = 196 + 52 * i
    if (i === toured)
      vtBox(ctx, 888, y - 25, 342, 50, { fill: withAlpha(V.oro, 0.16), stroke: V.oro, lw: 1.5 })
    layer(ctx, i <= toured ? 1 : 0.3, () => {
      vtText(ctx, tabs[tab]!, 902, y, { size: 18 })
      vtDrawTex(ctx, tex, 1216, y + 5, { size: 18, align: 'right', color: i === toured ? V.oro : V.mut })
    })
  }
}

/** What the analysis finds, in the order in which it is told; the points are marked on the curve. */
const FINDINGS: readonly { name: string; tex: string; xs: number[]; color: string }[] = [
  { name: 'Es impar', tex: 'f(-x)=-f(x)', xs: [], color: D.tinta2 },
  {
    name: 'Cortes con el eje X',
    tex: '(-\\sqrt{3},0),\\ (0,0),\\ (\\sqrt{3},0)',
    xs: [-Math.sqrt(3), 0, Math.sqrt(3)],
    color: D.curvas[2],
  },
  { name: 'Máximo relativo', tex: '(-1,2)', xs: [-1], color: D.curvas[1] },
  { name: 'Mínimo relativo', tex: '(1,-2)', xs: [1], color: D.curvas[3] },
  { name: 'Puntos de inflexión', tex: '(0,0)', xs: [0], color: D.curvas[4] },
]

/**
 * The curve is drawn during beat 0, mostly as the tour goes on, and beat 1 lists the findings
 * while marking their points on it.
 */
function drawAnalysis(ctx: Ctx, t: SceneTime, figure: Rect) {
  drawTool(ctx, 'Análisis completo de f(x)')
  drawTextFields(ctx, LEFT, 294, [
    ['f(x) =', 'x^3-3x', 236],
    ['a', '-2', 62],
    ['b', '3', 62],
  ])
  vtButton(ctx, 'Calcular', 460, 306, { primario: true })
  const help =
    'Dominio, rango, cortes, simetría, asíntotas, monotonía (tabla de signos), extremos, concavidad, inflexiones y bosquejo. [a, b] (opcional) da los extremos absolutos.'
  // The help text begins at the same height as the first finding, 378, so it starts to fade at
  // 0.32, before that finding arrives at 0.4.
  vtTextBlock(ctx, help, LEFT, 378, FORM_WIDTH, { ...NOTE, size: 17, lh: 26, a: 1 - t.cue(1, 0.32) })
  const g = vtGraph(ctx, figure, { xmin: -3.2, xmax: 3.4, ymin: -3.2, ymax: 3.2, letra: 15 })
  // The plot stops at ±2.15, where the function is about ±3.49, just past the vertical limits of
  // 3.2, so the curve leaves the frame at both ends.
  vtPlot(ctx, g, f, t.ramp(0, 0.1, 0.8), { w: 3.5, desde: -2.15, hasta: 2.15 })
  for (const [i, { name, tex, xs, color }] of FINDINGS.entries()) {
    const [y, come] = [378 + 44 * i, t.cue(1, 0.4 + 0.1 * i, 0.06)]
    // Markers shrink from radius 22 to 8 as they arrive, which draws the eye to them. A finding
    // without points, such as the symmetry, marks nothing. The origin is marked twice, first as a
    // crossing and finally as the inflection.
    layer(ctx, come, () => {
      vtDot(ctx, LEFT + 8, y, 6, { fill: color })
      vtText(ctx, name, LEFT + 24, y, { size: 17, w: 600, color: D.tinta })
      drawScreenTex(ctx, tex, 280, y + 6, 21)
      for (const x of xs) vtGraphPoint(ctx, g, x, f(x), { color, r: 8 + 14 * (1 - come) })
    })
  }
  const label = { size: 17, w: 600, align: 'center' } as const
  // The cues 0.6 and 0.7 are those of the third and fourth findings, 0.4 + 0.1i for i = 2 and 3,
  // so label and point arrive together.
  vtText(ctx, 'máx. (−1, 2)', g.X(-1), g.Y(2) - 24, { ...label, color: D.curvas[1], a: t.cue(1, 0.6) })
  vtText(ctx, 'mín. (1, −2)', g.X(1), g.Y(-2) + 26, { ...label, color: D.curvas[3], a: t.cue(1, 0.7) })
}

/**
 * The first half of beat 2 drags a tangent and the second runs Newton's method on the same graph,
 * which zooms in between the two.
 */
function drawDerivatives(ctx: Ctx, t: SceneTime, figure: Rect) {
  // The view narrows to x from 1.35 to 2 and y from −1.4 to 0.75. That holds the start 1.5, where
  // the function is −1.125, the next value 1.8, where it is 0.432, and the root near 1.732.
  const zoom = t.ramp(2, 0.52, 0.62)
  const [xmin, xmax] = [vtLerp(-3.2, 1.35, zoom), vtLerp(3.4, 2, zoom)]
  const [ymin, ymax] = [vtLerp(-3.2, -1.4, zoom), vtLerp(3.2, 0.75, zoom)]
  const g = vtGraph(ctx, figure, { xmin, xmax, ymin, ymax, letra: 15, targetPx: 90 })
  vtPlot(ctx, g, f, 1, { w: 3.5 })
  const tool = t.after(2, 0.5)
    ? 'Método de Newton-Raphson (iteraciones y tangentes)'
    : 'Recta tangente y normal (punto arrastrable)'
  drawTool(ctx, tool, t.during(2, 0.46, 0.56))
  // The tangent has faded out by 0.5, when Newton's screen and tool name come in, so their texts
  // do not overlap in the shared form area.
  layer(ctx, 1 - t.cue(2, 0.47, 0.03), () => drawTangent(ctx, t, g))
  layer(ctx, t.cue(2, 0.5, 0.03), () => drawNewton(ctx, t, g))
}

function drawTangent(ctx: Ctx, t: SceneTime, g: GraphFrame) {
  // The point goes from −2 past the minimum to 2.05 and comes back to rest at 1.5, the value that
  // the Newton part starts from.
  const [dragged] = vtKeyframes<[number]>(t.p, [
    [t.at(2, 0.05), -2],
    [t.at(2, 0.29), 2.05],
    [t.at(2, 0.35), 1.5],
  ])
  // Rounding comes before everything else, so the field, the coordinates, the slope and the drawn
  // tangent all use the same two-decimal value.
  const x0 = Number(dragged.toFixed(2))
  const slope = 3 * x0 * x0 - 3
  drawTextFields(ctx, LEFT, 294, [
    ['f(x) =', 'x^3-3x', 350],
    ['x₀ =', String(x0), 120],
  ])
  const look = { size: 24, w: 400, font: FUENTES.mat, color: D.tinta }
  // The call returns the width of the formula, which places the changing number right after it.
  const w = drawScreenTex(ctx, "m=f'(x_0)\\approx", LEFT, 432, 24)
  vtText(ctx, vtNumber(slope, 4), LEFT + w + 4, 432, { ...look, base: 'alphabetic' })
  drawScreenTex(ctx, 'P', LEFT, 388, 24)
  vtText(ctx, `(${vtNumber(x0)}, ${vtNumber(f(x0), 6)})`, LEFT + 19, 388, { ...look, base: 'alphabetic' })
  // This equation is fixed text for x₀ = 1.5, so it waits until the point rests there at 0.35. The
  // slope is 3 · 2.25 − 3 = 15/4, and 15/4 · 1.5 − 27/4 = −1.125 is the value of the function.
  layer(ctx, t.cue(2, 0.35, 0.03), () => {
    drawResultPlate(ctx, [LEFT, 462, FORM_WIDTH, 110], 'Recta tangente')
    drawScreenTex(ctx, 'y=\\frac{15}{4}x-\\frac{27}{4}', 240, 530, 28)
  })
  vtPlot(ctx, g, (x) => f(x0) + slope * (x - x0), 1, { color: D.curvas[1], w: 2.5 })
  vtGraphPoint(ctx, g, x0, f(x0), { color: D.curvas[1], r: 8 })
  vtPointer(ctx, g.X(x0), g.Y(f(x0)), t.tap(2, 0.03), t.span(2, 0.03, 0.37))
}

function drawNewton(ctx: Ctx, t: SceneTime, g: GraphFrame) {
  // The progress counts iterations, three in all, and drives both the table rows and the segments.
  // At 1.5 the first iteration is complete and the second is half drawn.
  const done = 3 * t.linear(2, 0.62, 0.88)
  const color = D.curvas[1]
  drawTextFields(ctx, LEFT, 294, [
    ['f(x) =', 'x^3-3x', 280],
    ['x₀ =', '1.5', 110],
  ])
  vtButton(ctx, 'Iterar', 480, 306, { primario: true, press: t.during(2, 0.59, 0.62) })
  // Dropping the first value pairs each iterate with its predecessor: at index n, next is the
  // value after NEWTON[n]. The first row is therefore 0, x₀, x₁.
  const rows = NEWTON.slice(1).map((next, n) => [n, NEWTON[n], next].map(String))
  vtTable(ctx, ['n', 'xₙ', 'xₙ₊₁'], rows, LEFT, 360, {
    size: 19,
    claro: true,
    anchos: [60, 210, 210],
    filasVisibles: done,
  })
  drawScreenTex(ctx, 'x^{*}\\approx1.73205080757', LEFT + 120, 546, 26, t.linear(2, 0.86, 0.9))
  vtText(ctx, 'Convergió.', LEFT, 538, { size: 19, w: 700, color: D.tinta, a: t.cue(2, 0.85, 0.03) })
  // The last value is left out because no iteration starts from it; it serves as the landing point
  // of the final tangent.
  for (const [n, x] of NEWTON.slice(0, -1).entries()) {
    const step = vtClamp(done - n)
    // The first 40% of a step rises or falls from the axis to the curve, and the rest follows the
    // tangent back to the axis, where it meets the next iterate.
    drawSegment(ctx, g, [x, 0], [x, f(x)], vtRamp(step, 0, 0.4), { color: D.tinta2, w: 1.8, dash: [5, 4] })
    drawSegment(ctx, g, [x, f(x)], [NEWTON[n + 1]!, 0], vtRamp(step, 0.4, 1), { color, w: 2.2 })
    // x₁, about 1.8, lies to the right of the root, so its name goes to the right; the others are
    // moved left.
    const name = { texto: `x${subscriptDigits(n)}`, dx: n === 1 ? 8 : -20, size: 19, colorTxt: color }
    vtGraphPoint(ctx, g, x, 0, { ...name, color, r: 5, a: 5 * step })
  }
  // The exact root appears at 0.88, when the last iteration has been drawn.
  vtGraphPoint(ctx, g, Math.sqrt(3), 0, {
    r: 7,
    texto: '√3',
    dx: -14,
    dy: -46,
    size: 20,
    a: t.cue(2, 0.88, 0.04),
  })
  // The tap at 0.59 matches the press of Iterar, and the iterations begin at 0.62 when the button
  // is released.
  vtPointer(ctx, 516, 326, t.tap(2, 0.59), t.span(2, 0.57, 0.63))
}

/**
 * Beat 3 tilts the flat region into space, turns it part of the way and shows the discs; beat 4
 * presses the button, completes the turn and works out the volume.
 */
function drawVolume(ctx: Ctx, t: SceneTime) {
  drawTool(ctx, 'Volúmenes: sólidos de revolución y secciones transversales')
  drawTextFields(ctx, LEFT, 294, [
    ['f =', 'sqrt(x)', 180],
    ['g =', '', 146],
    ['a', '0', 62],
    ['b', '4', 62],
  ])
  drawFormField(ctx, LEFT, 358, 'método', 'Discos y arandelas', 336)
  drawTextFields(ctx, 412, 358, [['eje', 'y=0', 134]])
  // Both plates use the RESULT rectangle. The radius is gone by 0.40 of beat 4, exactly when the
  // volume starts to appear.
  layer(ctx, t.cue(3, 0.7) * (1 - t.cue(4, 0.36, 0.04)), () => {
    drawResultPlate(ctx, RESULT, 'Radio')
    drawScreenTex(ctx, 'R=\\sqrt{x}', LEFT + 16, 500, 30)
    vtText(ctx, 'Cada corte perpendicular al eje es un disco, de área πR².', LEFT + 16, 544, {
      ...NOTE,
      size: 16,
    })
  })
  layer(ctx, t.cue(4, 0.4, 0.04), () => {
    drawResultPlate(ctx, RESULT, 'Volumen')
    // The square cancels the root, leaving π times the integral of x from 0 to 4, that is π · 16/2
    // = 8π.
    drawScreenTex(
      ctx,
      'V=\\pi\\int_0^4(\\sqrt{x})^2\\,dx=\\pi\\int_0^4x\\,dx',
      LEFT + 76,
      484,
      22,
      t.linear(4, 0.44, 0.68),
    )
    drawScreenTex(
      ctx,
      `=\\col{${D.acento}}{8\\pi}\\approx25.1327`,
      LEFT + 94,
      552,
      30,
      t.linear(4, 0.72, 0.82),
    )
  })

  // In beat 3 the slider takes the angle from 10° to 300°. Pressing the button at 0.1 of beat 4
  // starts again from 10° and goes round to 360°, so the jump back falls on the press.
  const degrees = t.after(4, 0.1)
    ? vtLerp(10, 360, t.linear(4, 0.1, 0.36))
    : vtLerp(10, 300, t.ramp(3, 0.3, 0.66))
  // At tilt 0 the view is not rotated and the region looks like an ordinary flat graph. The slow
  // sway is multiplied by the tilt, so it too is absent until the view has turned.
  const tilt = t.ramp(3, 0.14, 0.32)
  const view = {
    cx: 880,
    cy: 358,
    escala: 58,
    giro: -tilt * (0.5 + 0.06 * Math.sin(0.6 * t.lt)),
    elev: 0.32 * tilt,
  }
  vtBox(ctx, FIGURE_LEFT, 224, 648, 296, { r: 10, fill: D.lcd2 })
  // The last argument drops from 1 to 0 as beat 4 opens and returns from 0.44, when the integral
  // begins to be written.
  drawRevolutionSolid(
    ctx,
    view,
    (degrees * Math.PI) / 180,
    8 * t.linear(3, 0.7, 0.92),
    1 - t.cue(4, 0.02) + t.cue(4, 0.44),
  )
  // The slider runs from 10° to 360°, so subtracting 10 and dividing by 350 gives its position:
  // 10° is 0, 300° about 0.83 and 360° is 1. The returned position lets the pointer follow the
  // knob.
  const knob = vtSlider(
    ctx,
    FIGURE_LEFT + 8,
    540,
    460,
    'giro θ',
    (degrees - 10) / 350,
    `${Math.round(degrees)}°`,
  )
  const button = vtButton(ctx, 'Formar el sólido', 1070, 536, {
    press: t.during(4, 0.1, 0.14),
    resalta: t.during(4, 0, 0.36),
  })
  vtPointer(ctx, ...knob, -1, t.span(3, 0.28, 0.68))
  // The pointer is placed from the rectangle the button returns, so it moves along with the
  // button, and its tap at 0.1 sets off the full turn.
  vtPointer(ctx, button[0] + 120, button[1] + 18, t.tap(4, 0.1), t.span(4, 0.04, 0.2))
}

/**
 * This constant stands below the function that reads it, which works because drawing starts only
 * after the module has been evaluated.
 */
const RESULT: Rect = [LEFT, 420, FORM_WIDTH, 152]
