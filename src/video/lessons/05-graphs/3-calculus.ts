/*
 * Draws a five-beat lesson on calculus as a function of the scene time, keeping nothing between
 * frames. `draw` picks one painter for the plane: the cubic with its derivative and tangent in
 * beats 0 and 1, the rectangles from beat 2, and the gallery once its first curve is due in beat
 * 4. The toolbar and then the menus go over that painter's picture. The Typing tuples feed both
 * the entry field and the list, so a line leaves the one as it appears in the other.
 */
import { menuItems } from '../../../apps/graph2d/menu.ts'
import { type Ctx, layer } from '../../kit/canvas.ts'
import { vtCard, vtChip, vtTitledCard } from '../../kit/cards.ts'
import { sampled } from '../../kit/figures/curves.ts'
import { area, type GraphFrame, vtGraphPoint, vtPlot, vtPlotPath } from '../../kit/figures/graph.ts'
import { vtTable } from '../../kit/figures/tables.ts'
import { conIcono } from '../../kit/icons.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V, withAlpha } from '../../kit/palette.ts'
import { vtPointerTour } from '../../kit/pointing.ts'
import { vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtNumber, vtText } from '../../kit/text.ts'
import { type SceneTime, vtEase, vtKeyframes, vtLerp, vtStepSchedule } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { CURVES, curveLine, midpointSum } from './examples.ts'
import { drawGraphMenu, type MenuWalk, menuStops } from './menu.ts'
import {
  DOMAIN,
  drawExpressionList,
  drawGraphToolbar,
  drawGraphWindow,
  drawPlane,
  drawTag,
  entered,
  sliderText,
  PLANE_TOOLS as TOOLS,
  type Typing,
  typedLine,
} from './window.ts'

/**
 * Typed in beat 0 from 0.03 to 0.2 and entered at 0.2, which is also where the ramp of its plot
 * starts in `drawDerivative`. DERIVATIVE (0.58) and TANGENT (0.2 of beat 1) are tied to that
 * function's literals in the same way, so move both together.
 */
const CUBIC: Typing = ['f(x) = x^3 - 3x', 0, 0.03, 0.2]
const DERIVATIVE: Typing = ["f'(x)", 0, 0.46, 0.58]
const TANGENT: Typing = ['tangente(f, a)', 1, 0.02, 0.2]
/**
 * Uses 8 because `drawRiemann` starts at COUNTS[1]; with another number, the text typed would
 * differ from the line that enters the list. Its end, 0.38, is when the first rectangle begins to
 * grow.
 */
const RIEMANN: Typing = [midpointSum(8).line, 2, 0.06, 0.38]

/** The app's menu before anything is drawn. */
const menu = menuItems(
  ...([
    { graph: { rts: [], settings: { table: false, mode: 'select' } } },
    { isPanelShown: () => true, exporter: {} },
  ] as unknown as Parameters<typeof menuItems>),
)
/**
 * Labels must match the app's menu entries exactly, since the walk finds each row by its label.
 * The last pick, at 0.25, closes the menu just before the first curve starts at 0.27.
 */
const TO_GALLERY: MenuWalk = {
  beat: 4,
  opens: 0.04,
  menu,
  picks: [
    ['Galería de ejemplos (reemplaza las gráficas)', 0.11],
    ['Curvas paramétricas famosas', 0.18],
    ['Corazón', 0.25],
  ],
}
/**
 * Starts again from the root of the same menu, after the third curve has begun at 0.55. Its last
 * pick, at 0.84, comes before the notice of the download at 0.87.
 */
const TO_EXPORT: MenuWalk = {
  beat: 4,
  opens: 0.68,
  menu,
  picks: [
    ['Exportar', 0.75],
    ['LaTeX (TikZ + pgfplots)', 0.84],
  ],
}
/** When each curve of the gallery takes the plane, in beat 4. */
const CURVE_STARTS = [0.27, 0.41, 0.55]

/**
 * Beats are counted from 0 by their place in this list, and the timings above and below use those
 * numbers, so inserting a beat means renumbering them. `v` repeats `t` with its symbols spelled
 * out in words.
 */
export default {
  ch: 'Cálculo sobre la gráfica',
  icono: 'chart-line',
  app: 'graph2d',
  beats: [
    {
      t: 'Ponle nombre a una función y escribe f′(x): se dibuja su derivada, que vale cero en el máximo y en el mínimo.',
      v: 'Ponle nombre a una función y escribe efe prima de equis: se dibuja su derivada, que vale cero en el máximo y en el mínimo.',
    },
    {
      t: 'La orden tangente(f, a) traza la recta tangente. Mueve el deslizador y recorre la curva con ella.',
      v: 'La orden tangente traza la recta tangente. Mueve el deslizador y recorre la curva con ella.',
      atLeast: 10,
    },
    {
      t: 'La orden riemann aproxima el área bajo x², entre 0 y 2, con 8 rectángulos: cada uno toma la altura de su punto medio.',
      v: 'La orden Ríman aproxima el área bajo la parábola, entre cero y dos, con ocho rectángulos: cada uno toma la altura de su punto medio.',
    },
    {
      t: 'Aquí, cada vez que duplicas los rectángulos, el error se divide entre 4: la suma se acerca a la integral, 8/3.',
      v: 'Aquí, cada vez que duplicas los rectángulos, el error se divide entre cuatro: la suma se acerca a la integral, ocho tercios.',
    },
    {
      t: 'El menú trae una galería de curvas famosas, listas para dibujar. Y lo que veas se exporta como imagen PNG, como SVG o como código LaTeX.',
      v: 'El menú trae una galería de curvas famosas, listas para dibujar. Y lo que veas se exporta como imagen, como dibujo vectorial o como código látex.',
      atLeast: 15,
    },
  ],

  draw(ctx, t) {
    // Tested from the latest moment back: beat 4 also comes after the start of beat 2, so the
    // other order would never reach the gallery.
    const paint = t.after(4, CURVE_STARTS[0]) ? drawGallery : t.after(2) ? drawRiemann : drawDerivative
    drawGraphWindow(ctx, t, 'graph2d', () => {
      paint(ctx, t)
      drawGraphToolbar(ctx, TOOLS, [TOOLS.select, TOOLS.grid])
      // Menus come last to cover the toolbar, and the toolbar follows the painter because the
      // plane reaches x = 1210, underneath the buttons.
      layer(ctx, t.window(4), () => drawMenus(ctx, t))
    })
  },
} satisfies Scene

const cubic = (x: number) => x ** 3 - 3 * x
/**
 * Worked out by hand from `cubic`, so the two change together. It is 0 at −1 and 1, where `cubic`
 * gives 2 and −2; `drawDerivative` marks those two x as literals.
 */
const slope = (x: number) => 3 * x ** 2 - 3

function drawDerivative(ctx: Ctx, t: SceneTime) {
  // The letter a leaves 1 and comes back to it, where the slope is 3·1 − 3 = 0 and the tangent
  // lies flat. The first move, at 0.36, waits for the pointer to reach the knob at 0.34.
  const [slid] = vtKeyframes<[number]>(t.p, [
    [t.at(1, 0.36), 1],
    [t.at(1, 0.56), -1.8],
    [t.at(1, 0.82), 1.8],
    [t.at(1, 0.95), 1],
  ])
  // One rounded value serves the slider, the point and the slope, so the numbers on the card
  // agree. At 1.234 it gives 1.2 and a slope of 1.32; unrounded, the card would say 1.2 beside a
  // slope of about 1.57.
  const value = Math.round(10 * slid) / 10
  const g = drawPlane(ctx, 0, 0, 3.2, 4)
  const lines = [
    { label: 'f:', ...entered(t, CUBIC), color: D.curvas[0], range: DOMAIN },
    { label: 'y2:', ...entered(t, DERIVATIVE), color: D.curvas[1], range: DOMAIN },
    { label: 'y3:', ...entered(t, TANGENT), color: D.curvas[2] },
  ]
  const { knob } = drawExpressionList(ctx, t.lt, lines, {
    typed: typedLine(t, [CUBIC, DERIVATIVE, TANGENT]),
    slider: { value, a: t.cue(1, 0.24, 0.04) },
  })
  // Both curves are cut just past the plane's half height of 4: `cubic` is about 4.64 at 2.25, and
  // `slope` is 4.68 at 1.6.
  vtPlot(ctx, g, cubic, t.ramp(0, 0.2, 0.46), { desde: -2.25, hasta: 2.25 })
  vtPlot(ctx, g, slope, t.ramp(0, 0.58, 0.76), { color: D.curvas[1], desde: -1.6, hasta: 1.6 })
  drawTag(ctx, 'f′(x) = 3x² − 3', g.X(-0.5), g.Y(-3.5), D.curvas[1], t.cue(0, 0.72), true)
  // Joins each zero of the derivative to the peak or valley above or below it: (−1, 0) to (−1, 2),
  // and (1, 0) to (1, −2).
  layer(ctx, t.cue(0, 0.8) * t.window(0, 1), () => {
    for (const x of [-1, 1]) {
      vtLine(ctx, g.X(x), g.Y(0), g.X(x), g.Y(cubic(x)), { color: D.tinta2, w: 2, dash: [4, 6] })
      vtGraphPoint(ctx, g, x, 0, { color: D.curvas[1], r: 7 })
      vtGraphPoint(ctx, g, x, cubic(x), { color: D.curvas[0], r: 7 })
    }
  })
  layer(ctx, t.cue(1, 0.2), () => drawTangent(ctx, g, value))
  // `knob` is this frame's position as the list returned it, so the pointer travels with the
  // slider while a changes.
  vtPointerTour(
    ctx,
    t.p,
    [
      [t.at(1, 0.22), [480, 500]],
      [t.at(1, 0.34), knob, 1],
    ],
    t.cue(1, 0.22) * t.window(1, 2),
  )
}

/**
 * Point-slope form of the line. At a = −1.8 it passes through (−1.8, −0.432) with slope 3·3.24 − 3
 * = 6.72.
 */
function drawTangent(ctx: Ctx, g: GraphFrame, a: number) {
  vtPlot(ctx, g, (x) => cubic(a) + slope(a) * (x - a), 1, { color: D.curvas[2] })
  vtGraphPoint(ctx, g, a, cubic(a), { color: D.curvas[2], r: 8 })
  vtCard(ctx, 940, 502, 212, 74)
  vtText(ctx, `a = ${sliderText(a)}`, 958, 526, { size: 18, font: FUENTES.mono, color: V.oro })
  vtText(ctx, `pendiente f′(a) = ${vtNumber(slope(a))}`, 958, 554, { size: 16 })
}

const square = (x: number) => x ** 2
/**
 * Each count must be twice the one before it, since `drawRectangles` splits every rectangle in
 * two. The same indexes choose the table's highlighted row.
 */
const COUNTS = [4, 8, 16, 32]

function drawRiemann(ctx: Ctx, t: SceneTime) {
  // `level.v` is an index into COUNTS, going from 8 to 16 and then 32 rectangles, and `level.p` is
  // how far the latest change has got.
  const level = vtStepSchedule(
    t.p,
    [
      [0, 1],
      [t.at(3, 0.1), 2],
      [t.at(3, 0.42), 3],
    ],
    0.025,
  )
  const n = COUNTS[level.v]!
  const { line, note } = midpointSum(n)
  const g = drawPlane(ctx, 0.3, 2, 2.25, 2.5)
  // In the second line `text` has to follow the spread of `entered`, which brings the text with 8;
  // the later key wins and shows the current n.
  const lines = [
    { label: 'y1:', text: 'x^2', a: 1, color: D.curvas[0], range: DOMAIN },
    {
      label: 'A1:',
      ...entered(t, RIEMANN),
      text: line,
      note,
      color: D.curvas[1],
      selected: t.after(3, 0.06),
    },
  ]
  drawExpressionList(ctx, t.lt, lines, { typed: typedLine(t, [RIEMANN]) })
  drawRectangles(ctx, t, g, n, vtEase(level.p))
  vtPlot(ctx, g, square, t.ramp(2, 0, 0.2))
  layer(ctx, t.ramp(3, 0.7, 0.8), () => {
    area(ctx, g, square, 0, 2, { color: V.oro, a: 0.4 })
    vtPlot(ctx, g, square, 1, { color: D.igual, w: 5, desde: 0, hasta: 2 })
  })
  vtTitledCard(ctx, [388, 180, 324, 262], `${n} rectángulos`, t.cue(2, 0.62), () => {
    vtDrawTex(ctx, '\\int_0^2x^2\\,dx=\\col{oro}{\\frac{8}{3}}\\approx2.666667', 550, 260, {
      size: 21,
      align: 'center',
    })
    const rows = COUNTS.map((count) => midpointSum(count).cells)
    // Two rows stand from the start, for 4 and 8. The others open at 0.1 and 0.42 of beat 3, the
    // same moments at which `level` moves on.
    const filasVisibles = 2 + t.cue(3, 0.1) + t.cue(3, 0.42)
    vtTable(ctx, ['n', 'S', 'error'], rows, 402, 294, {
      size: 15,
      anchos: [50, 132, 114],
      filasVisibles,
      resalta: level.v,
    })
  })
}

/** They grow from the axis; later, each comes from the height of the one that it is half of. */
function drawRectangles(ctx: Ctx, t: SceneTime, g: GraphFrame, n: number, split: number) {
  // Midpoint of rectangle i over [0, 2]: with 8 of them, number 3 has its middle at 3.5 · 2 / 8 =
  // 0.875.
  const middle = (i: number, count: number) => ((i + 0.5) * 2) / count
  for (let i = 0; i < n; i++) {
    const grown = t.cue(2, 0.38 + (0.14 * i) / n, 0.1)
    // While splitting, rectangles 2k and 2k + 1 both start from the height of the old number k.
    // With n = 16, numbers 6 and 7 leave 0.766 for about 0.660 and 0.879.
    const height = grown * vtLerp(square(middle(Math.floor(i / 2), n / 2)), square(middle(i, n)), split)
    const look = { r: 0, fill: withAlpha(D.curvas[1], 0.2), stroke: D.curvas[1], lw: 1.2, a: grown }
    vtBox(ctx, g.X((2 * i) / n), g.Y(height), (2 / n) * g.sx, height * g.sy, look)
    vtDot(ctx, g.X(middle(i, n)), g.Y(height), 5, { fill: D.curvas[1], a: t.cue(2, 0.76) * t.window(2, 3) })
  }
}

function drawGallery(ctx: Ctx, t: SceneTime) {
  // Takes the latest curve already due. Before the first start this would be −1 and the next line
  // would throw, which is why `draw` waits for CURVE_STARTS[0].
  const shown = CURVE_STARTS.findLastIndex((start) => t.after(4, start))
  const { name, reach, at } = CURVES[shown]!
  const color = D.curvas[3]
  // The half height is half of this, 1.15 times the reach, so a curve keeps a margin of at least
  // 15% of its reach above and below.
  const g = drawPlane(ctx, 0, 0, 2.3 * reach)
  const range = { variable: 't', placeholders: ['0', '2π'] } as const
  drawExpressionList(ctx, t.lt, [{ label: 'c1:', text: curveLine(name), a: 1, color, range }], { typed: '' })
  vtPlotPath(ctx, g, sampled(at, 0, 2 * Math.PI, 400), t.cue(4, CURVE_STARTS[shown]!, 0.11), {
    color,
    w: 3.5,
  })
  drawTag(ctx, name, 394, 200, color, 1)
}

function drawMenus(ctx: Ctx, t: SceneTime) {
  const walks = [TO_GALLERY, TO_EXPORT]
  // Both walks can be drawn on every frame because each menu's layer limits itself to its own
  // stretch of the beat. Their order matters below, where the pointer's stops are chained by time.
  for (const walk of walks) drawGraphMenu(ctx, t, walk)
  const toast = {
    center: true,
    size: 17,
    fill: V.bg,
    stroke: V.bueno,
    dibujaIcono: conIcono('check', V.bueno),
  }
  vtChip(ctx, 'Código LaTeX (pgfplots) descargado y copiado.', 794, 204, {
    ...toast,
    a: t.cue(4, 0.87, 0.03),
  })
  vtPointerTour(ctx, t.p, [
    [t.at(4), [1100, 300]],
    ...walks.flatMap((walk) => menuStops(t, walk, TOOLS.menu.at)),
  ])
}
