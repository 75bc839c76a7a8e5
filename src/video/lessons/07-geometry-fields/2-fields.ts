/*
 * Plays a lesson of six beats on vector fields and functions of several variables, with a drawn
 * app screen beside an explanatory card in each beat. The default export passes the current entry
 * of SCENES to drawTabScene, and that entry names the two painters. Answers in forms and tables
 * are largely typed in by hand, while curves, wheels and moving points are computed, so a changed
 * function needs both edited. Painters write their beat number as a literal, and the screen and
 * card of a beat stay together through matching times. The one thing kept between frames is the
 * cache of traced level curves.
 */
import { SYSTEMS } from '../../../apps/vector/fields/systems.ts'
import { joinSegments, marchingSquares } from '../../../kit/plot/field/contours.ts'
import { type Ctx, layer, type Point, type Rect, vtRectCenter } from '../../kit/canvas.ts'
import { tinted, vtChip } from '../../kit/cards.ts'
import { circleTrace, drawVertexAngle, polarPoint, sampled } from '../../kit/figures/curves.ts'
import {
  drawSegment,
  drawSquarePlane,
  type GraphFrame,
  placed,
  vtGraphPoint,
  vtPlotPath,
} from '../../kit/figures/graph.ts'
import { colorAlong, HEIGHT_COLORS, projected, vtSurface } from '../../kit/figures/space.ts'
import { vtTable } from '../../kit/figures/tables.ts'
import { vtDrawTex, vtTypeTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V, withAlpha } from '../../kit/palette.ts'
import { etiqueta, vtPointerTour } from '../../kit/pointing.ts'
import { drawFormField, vtButton, vtCheckbox } from '../../kit/screen/controls.ts'
import { type LineOptions, type Trace, vtArrow, vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtNumber, vtText } from '../../kit/text.ts'
import { type SceneTime, vtLerp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawPressButton, drawResultPlate } from '../stage/forms.ts'
import { CARD, drawCardTex } from '../stage/wide-window.ts'
import { drawCaption, drawFormRow, drawNote, drawTabScene, FIGURE, FORM, type TabScene } from './stage.ts'

/** One for each beat. */
const SCENES: TabScene[] = [
  { app: 'vector', tab: 'field', screen: drawAnalysis, title: 'Un campo que gira', card: explainCurl },
  {
    app: 'vector',
    tab: 'plot',
    screen: drawFieldPlot,
    title: 'Una flecha en cada punto',
    card: explainArrows,
  },
  { app: 'vector', tab: 'theorems', screen: drawGreen, title: 'El borde y el interior', card: explainGreen },
  {
    app: 'multivar',
    tab: 'deriv',
    screen: drawGradient,
    title: 'La pendiente en cada dirección',
    card: explainSlopes,
  },
  { app: 'multivar', tab: 'ext', screen: drawExtrema, title: 'La superficie', card: explainExtrema },
  {
    app: 'multivar',
    tab: 'lag',
    screen: drawLagrange,
    title: 'Gradientes paralelos',
    card: explainLagrange,
  },
]

export default {
  ch: 'Campos y varias variables',
  icono: 'magnet',
  app: ['vector', 'multivar'],
  beats: [
    {
      t: 'En Cálculo vectorial, escribe las componentes de un campo y pulsa «Calcular»: obtienes su divergencia, su rotacional y de qué clase es.',
      v: 'En Cálculo vectorial, escribe las componentes de un campo y pulsa Calcular: obtienes su divergencia, su rotacional y de qué clase es.',
    },
    { t: 'La gráfica lo dibuja con flechas y líneas de corriente. El color indica el módulo.', atLeast: 8 },
    {
      t: 'En Teoremas compruebas los de Green, Stokes y Gauss: aquí, la circulación por el borde y la integral sobre el disco valen 2π.',
      v: 'En Teoremas compruebas los de Grin, Estouks y Gauss: aquí, la circulación por el borde y la integral sobre el disco valen dos pi.',
      atLeast: 11,
    },
    {
      t: 'En Varias variables obtienes el gradiente: es perpendicular a la curva de nivel y apunta hacia donde la función crece más deprisa.',
      atLeast: 11,
    },
    {
      t: 'La pestaña Extremos halla los puntos críticos y los clasifica: esta función tiene un punto de silla y un mínimo local.',
      atLeast: 9,
    },
    {
      t: 'Y con una restricción, Lagrange da los máximos y los mínimos: están donde una curva de nivel la toca sin cruzarla.',
      v: 'Y con una restricción, Lagránsh da los máximos y los mínimos: están donde una curva de nivel la toca sin cruzarla.',
      atLeast: 11,
    },
  ],

  // The index assumes one SCENES entry per beat, in the same order. Moving a beat therefore means
  // moving its entry and also changing the beat numbers inside its painters: drawGreen and
  // explainGreen, for example, time everything on beat 2.
  draw(ctx, t) {
    drawTabScene(ctx, t, SCENES[t.beat]!, t.beat)
  },
} satisfies Scene

/**
 * SCENES, further up, can name the painters because function declarations are hoisted; turned into
 * const arrow functions, they would throw when the module loads. Constants from here on are read
 * at draw time or by later constants, so GREEN must stay above CRITICAL.
 */
const { sin, cos, hypot, PI } = Math
const [BLUE, RUST, GREEN, PLUM, OCHRE, CYAN] = D.curvas
/**
 * Shared by the cards that show a flat plot. Its right edge, 898 + 322 = 1220, is also where
 * explainGreen aligns its figures and ends its bars.
 */
const CARD_PLOT: Rect = [898, 168, 322, 270]
const LIGHT_FORMULA = { size: 22, color: D.tinta, align: 'center' } as const

/** An arrow of the plot from a point, by a vector. */
function drawVector(
  ctx: Ctx,
  g: GraphFrame,
  [x, y]: Point,
  [dx, dy]: Point,
  look: Parameters<typeof vtArrow>[5],
) {
  // Both ends go through g.X and g.Y separately, so the vector is given in plot units and the
  // conversion to canvas coordinates, with its upward y axis, is left to the frame.
  vtArrow(ctx, g.X(x), g.Y(y), g.X(x + dx), g.Y(y + dy), look)
}

/** The field F = (−y, x) at a point, times a factor. */
const whirl = ([x, y]: Point, by: number): Point => [-y * by, x * by]

/** A field with its name, a formula, on its left. */
function drawNamedField(ctx: Ctx, y: number, name: string, value: string) {
  // The name is drawn as a formula beside the box, so the field's own label is left empty. The box
  // starts 96 to the right and gives up the same 96 of width, which keeps its right edge in line
  // with the full-width fields.
  vtDrawTex(ctx, name, FORM.x, y + 6, { size: 18, color: D.tinta })
  drawFormField(ctx, FORM.x + 96, y - 28, '', value, FORM.w - 96, 1, { mono: true })
}

/** One of the plates on which the app sets its answers. */
function drawAnswer(ctx: Ctx, top: number, height: number, a: number, title: string, paint: () => void) {
  // As a goes from 0 to 1 the plate fades in and rises its last 8 pixels. Since paint runs inside
  // the same layer, after the translate, the contents move with the plate and can use their final
  // coordinates.
  layer(ctx, a, () => {
    ctx.translate(0, 8 * (1 - a))
    drawResultPlate(ctx, [FIGURE[0], top, FIGURE[2], height], title)
    paint()
  })
}

function drawAnalysis(ctx: Ctx, t: SceneTime) {
  drawFormField(ctx, FORM.x, 238, 'Sistema de coordenadas', SYSTEMS.cartesian.label, FORM.w)
  drawFormField(ctx, FORM.x, 300, 'Tipo de campo', 'Vectorial F', FORM.w)
  // The components are typed one after another, at 0.10–0.17, 0.18–0.25 and 0.26–0.33 of the beat,
  // so the last is complete before «Calcular» is pressed at 0.44 and the first answer appears at
  // 0.5.
  for (const [i, [axis, value]] of Object.entries({ x: '-y', y: 'x', z: '0' }).entries())
    drawNamedField(
      ctx,
      378 + 44 * i,
      `F_${axis}\\,\\hat{e}_${axis}:`,
      t.typed(0, 0.1 + 0.08 * i, 0.17 + 0.08 * i, value),
    )
  vtButton(ctx, 'Graficar campo', FORM.x + 94, 504)
  drawPressButton(ctx, t, 'Calcular', FORM.x, 504, [0, 0.44])

  // Worked out by hand for F = (−y, x, 0): the divergence is ∂(−y)/∂x + ∂x/∂y = 0, and the z
  // component of the curl is ∂x/∂x − ∂(−y)/∂y = 1 + 1 = 2. The kinds listed below follow from
  // these, so another field needs new text in both places.
  const answers = { Divergencia: '\\nabla\\cdot F=0', Rotacional: '\\nabla\\times F=2\\,\\hat{e}_z' }
  for (const [i, [title, tex]] of Object.entries(answers).entries())
    drawAnswer(ctx, 226 + 108 * i, 98, t.cue(0, 0.5 + 0.12 * i), title, () =>
      vtDrawTex(ctx, tex, 609, 298 + 108 * i, { ...LIGHT_FORMULA, size: 28 }),
    )
  drawAnswer(ctx, 442, 128, t.cue(0, 0.76), 'Clasificación', () => {
    const kinds = [
      [D.malo, '✗ irrotacional (∇×F = 0)', '✗ conservativo'],
      [D.bueno, '✓ solenoidal (incompresible)', '✓ armónico'],
    ] as const
    for (const [row, [color, ...names]] of kinds.entries()) {
      // vtChip's result is used as the width of the chip just drawn, so x moves past it plus a gap
      // of 8 and names of different lengths do not overlap.
      let x = 392
      for (const name of names) x += 8 + vtChip(ctx, name, x, 502 + 40 * row, { ...tinted(color), size: 15 })
    }
  })
}

/** A paddle wheel, which the field turns. */
function drawWheel(ctx: Ctx, [x, y]: Point, radius: number, turn: number, color: string) {
  // Four blades a quarter turn apart. Canvas y grows downwards, hence y − dy: a growing turn then
  // spins the wheel counterclockwise, the same way as the field. Blade width and hub scale with
  // the radius, so the wheel works at 34 in one card and at 12 in the other.
  for (let blade = 0; blade < 4; blade++) {
    const [dx, dy] = polarPoint(radius, turn + (blade * PI) / 2)
    vtLine(ctx, x, y, x + dx, y - dy, { color, w: radius / 6 })
  }
  vtDot(ctx, x, y, radius / 4, { fill: V.ink })
}

function explainCurl(ctx: Ctx, t: SceneTime) {
  const g = drawSquarePlane(ctx, CARD_PLOT, [0, 0], 2.3, { oscuro: true, sinNumeros: true })
  for (const [radius, count] of [
    [1, 8],
    [1.8, 12],
  ] as const)
    for (let i = 0; i < count; i++) {
      // Points are spread evenly on two rings. The factor 0.42 shortens the arrows but keeps their
      // proportions: 0.42 long on radius 1 and 0.756 on radius 1.8, so strength still grows with
      // distance.
      const point = polarPoint(radius, (2 * PI * i) / count)
      drawVector(ctx, g, point, whirl(point, 0.42), {
        color: V.p1,
        w: 2.5,
        punta: 10,
        p: t.cue(0, 0.04 + 0.015 * i, 0.12),
      })
    }
  // The wheel turns one radian per unit of t.lt. That is the angular speed of the field F = (−y,
  // x) itself, half of its curl of 2.
  drawWheel(ctx, placed(g, [0, 0]), 34, t.lt, V.oro)
  drawCardTex(ctx, 'F=(-y,\\,x,\\,0)', 484, 26)
  drawCaption(ctx, 'divergencia 0: nada brota ni se pierde', 528, t.cue(0, 0.52))
  drawCaption(ctx, 'rotacional 2: hace girar el molinete', 558, t.cue(0, 0.64), V.oro)
}

/**
 * Strengths from 0 to 5 span the color scale. The farthest arrow of drawFieldPlot is at (±4.59,
 * ±1.62), with strength 4.87, and the largest streamline has radius 4.9, so both stay within it.
 */
const strengthColor = (strength: number) => colorAlong([BLUE, CYAN, GREEN, OCHRE, RUST], strength / 5)

function drawFieldPlot(ctx: Ctx, t: SceneTime) {
  drawNote(ctx, 'F — corte z = 0', 230)
  const g = drawSquarePlane(ctx, [66, 246, 768, 296], [0, 0], 1.9)
  vtCheckbox(ctx, FORM.x, 564, 'Flechas', true)
  const box = vtCheckbox(ctx, FORM.x + 110, 564, 'Líneas de corriente', t.after(1, 0.42))
  for (let i = 0; i < 18 * 7; i++) {
    // A grid of 18 columns and 7 rows centred on the origin. Subtracting 8.5 puts the origin
    // between two columns, so no point has strength 0 and the division two lines below is defined.
    // The nearest points are at x = ±0.27, y = 0; i = 62, for instance, gives (−0.27, 0).
    const point: Point = [0.54 * ((i % 18) - 8.5), 0.54 * (Math.floor(i / 18) - 3)]
    const strength = hypot(...point)
    // Dividing by the strength makes the half-arrow 0.18 long everywhere. Length thus says nothing
    // about the modulus, which is left to the color.
    const [dx, dy] = whirl(point, 0.18 / strength)
    const look = { color: strengthColor(strength), w: 2, punta: 9, p: t.cue(1, 0.03 + 0.05 * strength, 0.1) }
    // The arrow starts half its length before the point and covers twice the half-vector, so it is
    // centred on the grid point. Its start time grows with the strength, and the field appears
    // from the centre outwards.
    drawVector(ctx, g, [point[0] - dx, point[1] - dy], [2 * dx, 2 * dy], look)
  }
  // Circles about the origin are the streamlines here because F is perpendicular to the position
  // vector at every point. Strength equals radius on them, so one value serves for both size and
  // color.
  for (const radius of sampled((r) => r, 0.55, 4.9, 8))
    vtPlotPath(ctx, g, circleTrace(radius), t.ramp(1, 0.44, 0.8), { color: strengthColor(radius), w: 1.5 })
  // The pointer reaches the checkbox at 0.42, the moment its tick changes, and the streamlines
  // start at 0.44. These three times have to move together.
  vtPointerTour(
    ctx,
    t.p,
    [
      [t.at(1, 0.2), [300, 500]],
      [t.at(1, 0.42), vtRectCenter(box), 1],
    ],
    t.span(1, 0.28, 0.5),
  )
}

function explainArrows(ctx: Ctx, t: SceneTime) {
  const g = drawSquarePlane(ctx, CARD_PLOT, [0, 0], 2.3, { oscuro: true, sinNumeros: true })
  for (const [i, color] of [V.p1, V.p6, V.oro].entries()) {
    const radius = 0.6 * (i + 1)
    // The three points share the angle 0.8·t.lt, so they turn together while the outer ones cover
    // more distance. Their arrows say the same: at radii 0.6, 1.2 and 1.8 they are 0.36, 0.72 and
    // 1.08 long.
    const point = polarPoint(radius, 0.8 * t.lt)
    vtPlotPath(ctx, g, circleTrace(radius), 1, { color, w: 1.5, a: 0.5 })
    drawVector(ctx, g, point, whirl(point, 0.6), { color })
    vtGraphPoint(ctx, g, ...point, { color })
  }
  drawCardTex(ctx, '\\|F\\|=\\sqrt{x^2+y^2}', 492, 26)
  drawCaption(ctx, 'más lejos del centro, más deprisa', 548, t.cue(1, 0.5))
}

const CIRCULATION = '\\oint_CP\\,dx+Q\\,dy'
const CURL_INTEGRAL = '\\iint_D(Q_x-P_y)\\,dA'

function drawGreen(ctx: Ctx, t: SceneTime) {
  drawFormField(ctx, FORM.x, 238, 'Teorema', 'Green (circulación)', FORM.w)
  drawNamedField(ctx, 312, 'P(x,y)=', '-y')
  drawNamedField(ctx, 352, 'Q(x,y)=', 'x')
  drawFormField(ctx, FORM.x, 392, 'Región', 'Disco / anillo (polares)', FORM.w)
  // These limits describe the unit disc in polar form. With Qx − Py = 1 + 1 = 2 and an area of π,
  // the double integral is 2π, the value typed below for both sides.
  drawFormRow(ctx, 458, [
    ['r₀', '0'],
    ['r₁', '1'],
    ['θ₀', '0'],
    ['θ₁', '2*pi'],
  ])
  drawPressButton(ctx, t, 'Verificar', FORM.x, 522, [2, 0.16])
  drawAnswer(ctx, 226, 344, t.cue(2, 0.19), '', () => {
    vtDrawTex(ctx, `${CIRCULATION}=${CURL_INTEGRAL}`, 609, 286, LIGHT_FORMULA)
    // The sides are typed at 0.42–0.54 and 0.68–0.80. Each ends just when explainGreen finishes
    // the matching half, the walk round the border at 0.54 and the filling of the disc at 0.80.
    for (const [i, side] of [CIRCULATION, CURL_INTEGRAL].entries())
      vtTypeTex(
        ctx,
        `${side}=2\\pi\\approx6.283185`,
        t.linear(2, 0.42 + 0.26 * i, 0.54 + 0.26 * i),
        609,
        376 + 86 * i,
        LIGHT_FORMULA,
      )
    vtChip(ctx, '✓ Ambos miembros coinciden', 392, 536, { ...tinted(D.bueno), size: 16, a: t.cue(2, 0.82) })
  })
}

function explainGreen(ctx: Ctx, t: SceneTime) {
  const g = drawSquarePlane(ctx, CARD_PLOT, [0, 0], 1.25, { oscuro: true, sinNumeros: true })
  // Both run from 0 to 1: walked is the fraction of the border covered, filled is the radius of
  // the growing disc in plot units. The second starts at 0.56, after the first has ended.
  const [walked, filled] = [t.ramp(2, 0.22, 0.54), t.ramp(2, 0.56, 0.8)]
  const walker = polarPoint(1, 2 * PI * walked)
  // Multiplying by g.sx turns the radius in plot units into pixels.
  vtDot(ctx, g.X(0), g.Y(0), g.sx * filled, { fill: withAlpha(V.p1, 0.25) })
  for (let i = 0; i < 25; i++) {
    const point: Point = [0.36 * ((i % 5) - 2), 0.36 * (Math.floor(i / 5) - 2)]
    // On this 5 × 5 grid the limit 0.9 drops the four corners, at distance 1.02, and keeps points
    // such as (0.72, 0.36), at 0.80. A wheel starts to show when the edge of the disc passes its
    // centre and reaches full opacity 0.125 further out, so the last are complete before filled
    // gets to 1.
    if (hypot(...point) < 0.9)
      layer(ctx, 8 * (filled - hypot(...point)), () => drawWheel(ctx, placed(g, point), 12, t.lt, V.p1))
  }
  vtPlotPath(ctx, g, circleTrace(1), 1, { color: V.mut, w: 1.5 })
  vtPlotPath(ctx, g, circleTrace(1), walked, { color: V.oro, w: 5 })
  drawVector(ctx, g, walker, whirl(walker, 0.55), { color: V.ink })
  vtGraphPoint(ctx, g, ...walker, { r: 7 })
  // On the unit circle F is tangent with length 1, so the circulation so far is the arc walked,
  // 2π·walked. The curl of 2 over a disc of radius filled gives 2·π·filled², hence the square.
  // With filled = 0.5 the part is 0.25, shown as 1.571 and a bar of 80.5.
  const sums = [
    ['por el borde', walked, V.oro],
    ['en el disco', filled ** 2, V.p1],
  ] as const
  for (const [i, [name, part, color]] of sums.entries()) {
    const y = 468 + 62 * i
    vtText(ctx, name, 898, y, { size: 17, color: V.mut })
    vtText(ctx, (2 * PI * part).toFixed(3), 1220, y, { size: 20, font: FUENTES.mono, color, align: 'right' })
    vtBox(ctx, 898, y + 16, 322, 12, { fill: V.panel2 })
    vtBox(ctx, 898, y + 16, 322 * part, 12, { fill: color })
  }
}

type Scalar = (x: number, y: number) => number

/** The level curves of a function near the origin, each traced when it is first asked for. */
function levelCurves(f: Scalar): (level: number) => Trace {
  // Drawing repeats for every frame, so finished traces are kept per level. Entries are not
  // removed, which suits the fixed lists of levels used here; a level that changes with time would
  // add one entry for each new value. Callers receive the cached array itself and must not alter
  // it.
  const traced = new Map<number, Trace>()
  let grid: { axis: number[]; values: number[] } | undefined
  return (level) => {
    // The function is sampled on the first request rather than when the module loads, and the
    // samples then serve all later levels. Values run along x within each y; swapping the two
    // loops would mirror the curves across the diagonal.
    if (!grid) {
      const axis = sampled((s) => s, -4.2, 4.2, 105)
      grid = { axis, values: axis.flatMap((y) => axis.map((x) => f(x, y))) }
    }
    if (!traced.has(level)) {
      const lines = joinSegments(marchingSquares(grid.axis, grid.axis, grid.values, level))
      // A joined line is a flat list of coordinates, so [0, 1, 2, 3] becomes the points (0, 1) and
      // (2, 3).
      const points = (line: number[]) =>
        Array.from({ length: line.length / 2 }, (_, i): Point => [line[2 * i]!, line[2 * i + 1]!])
      // The null after each line lifts the pen. Without it, separate pieces of the same level
      // would be connected by a straight stroke.
      traced.set(
        level,
        lines.flatMap((line) => [...points(line), null]),
      )
    }
    return traced.get(level)!
  }
}

function drawCalculate(ctx: Ctx, t: SceneTime, beat: number) {
  // Shared by the three screens of «Varias variables», which differ in the beat alone. The press
  // comes at 0.12, before any of their tables begins to show.
  vtButton(ctx, 'Ver en 3D', FORM.x + 94, 354, { icono: 'box' })
  drawPressButton(ctx, t, 'Calcular', FORM.x, 354, [beat, 0.12])
}

function drawAnswerTable(
  ctx: Ctx,
  title: string,
  [headers, ...rows]: string[][],
  anchos: number[],
  filasVisibles: number,
) {
  // filasVisibles is a row count that may be fractional, and it doubles as the opacity of the
  // layer: title and headers fade in along with the first row. At 0 the whole table is hidden. The
  // first entry of the list must be the headers.
  layer(ctx, filasVisibles, () => {
    vtText(ctx, title, FORM.x, 414, { size: 16, w: 700, color: D.tinta })
    vtTable(ctx, headers!, rows, FORM.x, 432, { size: 15, claro: true, anchos, filasVisibles })
  })
}

const hillLevels = levelCurves((x, y) => x * x * y + y * y)
/**
 * With f = x²y + y², the gradient is (2xy, x² + 2y), which at (1, 1) is (2, 3). Its length √13 =
 * 3.605551 and the plane z = 2 + 2(x − 1) + 3(y − 1) = 2x + 3y − 3 appear as text in drawGradient,
 * so a new point or function means recomputing them all.
 */
const P: Point = [1, 1]
const GRADIENT: Point = [2, 3]
const STEEPEST = Math.atan2(GRADIENT[1], GRADIENT[0])

function drawGradient(ctx: Ctx, t: SceneTime) {
  drawFormRow(ctx, 238, [['f =', 'x^2 y + y^2']])
  drawFormRow(ctx, 298, [
    ['P =', '1, 1'],
    ['u =', '3, 4'],
  ])
  const rows = [
    ['', 'valor'],
    ['f(P)', '2'],
    ['∇f(P)', '(2, 3)'],
    ['‖∇f(P)‖', '3.605551'],
    ['Plano tangente', 'z = 2x + 3y − 3'],
  ]
  // The 4 is the number of rows below the headers, so the table is complete at 0.35.
  drawAnswerTable(ctx, 'Numérico en P', rows, [142, 156], 4 * t.linear(3, 0.15, 0.35))
  drawCalculate(ctx, t, 3)

  const g = drawSquarePlane(ctx, FIGURE, [0.9, 1.25], 1.5)
  // Level 2 is left out because it is the curve through P, since f(1, 1) = 2; it is drawn apart
  // below, thicker and in another color.
  for (const [i, level] of [0.25, 1, 3.5, 5, 7, 10, 14, 19].entries())
    vtPlotPath(ctx, g, hillLevels(level), 1, {
      color: colorAlong([PLUM, BLUE, GREEN], i / 7),
      w: 1.5,
      a: t.cue(3, 0.02 * i),
    })
  vtPlotPath(ctx, g, hillLevels(2), 1, { color: RUST, w: 3.5, a: t.cue(3, 0.16) })
  // Gives a point at a distance from P, with the angle measured from the gradient: 0 goes straight
  // up the slope, while ±π/2 runs along the tangent of the level curve. The dashed tangent and the
  // right angle both rely on that.
  const towards = (length: number, turn: number): Point => {
    const [dx, dy] = polarPoint(length, STEEPEST + turn)
    return [P[0] + dx, P[1] + dy]
  }
  layer(ctx, t.cue(3, 0.4), () => {
    drawSegment(ctx, g, towards(0.8, PI / 2), towards(0.8, -PI / 2), 1, {
      color: D.tinta,
      w: 1.6,
      dash: [5, 6],
    })
    const arc = { color: D.tinta, texto: '90°', dr: 20, p: t.ramp(3, 0.42, 0.52) }
    drawVertexAngle(ctx, g, P, towards(1, 0), towards(1, -PI / 2), 26, arc)
  })
  // Drawn 1.1 long in place of its true 3.61; only the direction matters here. The label sits at
  // 1.2, just past the tip.
  drawVector(ctx, g, P, polarPoint(1.1, STEEPEST), { color: BLUE, w: 4, punta: 16, p: t.ramp(3, 0.22, 0.36) })
  vtDrawTex(ctx, '\\nabla f', ...placed(g, towards(1.2, 0)), { size: 24, color: BLUE, a: t.cue(3, 0.32) })
  vtGraphPoint(ctx, g, ...P, { color: RUST, r: 7, texto: 'P', dx: -20, dy: 16 })
}

function explainSlopes(ctx: Ctx, t: SceneTime) {
  const g = drawSquarePlane(ctx, CARD_PLOT, [0.5, 1.1], 2.7, { oscuro: true, sinNumeros: true })
  // Makes one full counterclockwise turn between 0.3 and 0.86, starting and ending on the
  // gradient's direction, so the slope on display finishes at its maximum, 3.61.
  const turn = STEEPEST + 2 * PI * (t.ramp(3, 0.3, 0.86) - 1)
  // The dot product ∇f·u with a unit vector u. For u = (1, 0) it is 2, and at right angles to the
  // gradient it is 0. When it is negative, polarPoint gets a negative length and the foot falls on
  // the side opposite to u, as the projection should.
  const slope = GRADIENT[0] * cos(turn) + GRADIENT[1] * sin(turn)
  const foot = polarPoint(slope, turn)
  // The path of the foot is a circle with ∇f as its diameter. Half a turn is enough to close it,
  // because past π/2 the cosine is negative and those points land on the other half.
  const feet = sampled((s) => polarPoint(hypot(...GRADIENT) * cos(s), STEEPEST + s), 0, PI, 60)
  vtPlotPath(ctx, g, feet, 1, { color: V.mut, w: 1.2, a: 0.6 })
  drawSegment(ctx, g, GRADIENT, foot, 1, { color: V.mut, w: 1.5, dash: [4, 5] })
  drawSegment(ctx, g, [0, 0], foot, 1, { color: V.oro, w: 8, a: 0.7 })
  drawVector(ctx, g, [0, 0], GRADIENT, { color: V.p1 })
  drawVector(ctx, g, [0, 0], polarPoint(1, turn), { color: V.ink })
  vtDrawTex(ctx, '\\nabla f', g.X(2.2), g.Y(3), { size: 22, color: V.p1 })
  vtDrawTex(ctx, 'u', g.X(1.1 * cos(turn + 0.45)), g.Y(1.1 * sin(turn + 0.45)) + 6, {
    size: 22,
    align: 'center',
  })
  vtDrawTex(ctx, `D_uf=\\nabla f\\cdot u=\\col{oro}{${slope.toFixed(2)}}`, 920, 490, { size: 26 })
  drawCaption(ctx, 'es máxima en la dirección del gradiente', 548, t.cue(3, 0.82), V.oro)
}

const valley: Scalar = (x, y) => x ** 3 - 3 * x + y * y
const valleyLevels = levelCurves(valley)
/**
 * The partial derivatives 3x² − 3 and 2y vanish at (±1, 0). There D = 6x·2 = 12x, so −12 marks the
 * saddle and 12, with f_xx = 6 > 0, the minimum. The cells are typed in and must agree with
 * valley; found is when the screen and the card reveal the point.
 */
const CRITICAL = [
  { x: -1, name: 'silla', cells: ['(−1, 0)', '2', '−12'], color: D.aviso, onCard: V.oro, found: 0.5 },
  { x: 1, name: 'mínimo', cells: ['(1, 0)', '−2', '12'], color: GREEN, onCard: V.p3, found: 0.72 },
] as const

function drawExtrema(ctx: Ctx, t: SceneTime) {
  drawFormRow(ctx, 238, [['f =', 'x^3 - 3x + y^2']])
  drawFormRow(ctx, 298, [['caja', '-3, 3, -3, 3']])
  const rows = [['punto', 'f', 'D', 'tipo'], ...CRITICAL.map(({ cells, name }) => [...cells, name])]
  // Adding the progress of both points gives the visible rows, from 0 to 2. The entries must stay
  // in order of found, or the table would uncover a row before its own point.
  const shown = CRITICAL.reduce((sum, { found }) => sum + t.cue(4, found), 0)
  drawAnswerTable(ctx, 'Puntos críticos (numérico, 2)', rows, [92, 52, 60, 86], shown)
  drawCalculate(ctx, t, 4)

  const g = drawSquarePlane(ctx, FIGURE, [0, 0], 2.2)
  // Level 2 is the height of the saddle, f(−1, 0) = 2, whose curve crosses itself there; it gets
  // the thicker stroke. The minimum at height −2 has no entry, as its level curve near there is a
  // single point.
  for (const [i, level] of [-9, -5, -1.6, -0.6, 0.7, 2, 3.5, 5.5, 9].entries())
    vtPlotPath(ctx, g, valleyLevels(level), t.cue(4, 0.14 + 0.025 * i, 0.16), {
      color: colorAlong(HEIGHT_COLORS, i / 8),
      w: level === 2 ? 3.5 : 2.2,
    })
  for (const { x, name, color, found } of CRITICAL) {
    vtGraphPoint(ctx, g, x, 0, { color, r: 8, a: t.cue(4, found) })
    vtChip(ctx, name, g.X(x), g.Y(0) - 32, {
      size: 16,
      center: true,
      color,
      stroke: color,
      fill: D.lcd,
      a: t.cue(4, found),
    })
  }
}

function explainExtrema(ctx: Ctx, t: SceneTime) {
  // The height scale grows from 0, so the surface rises out of a flat sheet while the view turns
  // slowly through the beat.
  const view = {
    cx: CARD.x,
    cy: 326,
    escala: 54,
    zEsc: 0.34 * t.ramp(4, 0.04, 0.3),
    elev: 0.62,
    giro: -0.5 + 0.8 * t.linear(4, 0, 1),
  }
  const { proy } = vtSurface(ctx, valley, {
    ...view,
    n: 18,
    xr: [-2.1, 2.1],
    yr: [-1.4, 1.4],
    colores: HEIGHT_COLORS,
  })
  for (const [i, { x, name, onCard, found }] of CRITICAL.entries()) {
    // The point goes through the projection returned by vtSurface, so the label's target follows
    // the surface as it rises and turns. The labels themselves stay put, the saddle's above and
    // the minimum's below.
    const point = projected(proy, [x, 0, valley(x, 0)])
    etiqueta(ctx, name, CARD.x + 90 * x, i ? 440 : 194, ...point, t.cue(4, found), onCard, {
      center: true,
      size: 16,
    })
  }
  drawCardTex(ctx, 'D=f_{xx}\\,f_{yy}-f_{xy}^2', 508, 26, t.linear(4, 0.3, 0.46))
  drawCaption(ctx, 'D < 0: silla · D > 0: máximo o mínimo', 556, t.cue(4, 0.5))
}

/**
 * On the circle x² + y² = 8, x·y = 4·sin 2θ, hence the 4 and the halved angle in meetingAt. Level
 * 0.5 gives about (2.82, 0.18) and level 4 gives (2, 2). A level above 4 has no point on the
 * circle and would make asin return NaN.
 */
const RADIUS = Math.sqrt(8)
/** The level of x·y rises until its curve only touches the circle. */
const levelAt = (t: SceneTime) => vtLerp(0.5, 4, t.ramp(5, 0.2, 0.62))
/** A point of the circle where x·y has that level. */
const meetingAt = (t: SceneTime) => polarPoint(RADIUS, Math.asin(levelAt(t) / 4) / 2)

function drawHyperbola(ctx: Ctx, g: GraphFrame, level: number, look: LineOptions) {
  // With x = e^s and y = level·e^(−s) the product is the level for any s, and equal steps of s
  // spread points along both arms. The side −1 gives the opposite branch, and the null between
  // them keeps the two from being joined through the origin.
  const branch = (side: number) =>
    sampled((s): Point => [side * Math.exp(s), side * level * Math.exp(-s)], -2.6, 1.9, 50)
  vtPlotPath(ctx, g, [...branch(1), null, ...branch(-1)], 1, look)
}

function drawLagrange(ctx: Ctx, t: SceneTime) {
  drawFormRow(ctx, 238, [['f =', 'x y']])
  drawFormRow(ctx, 298, [['restricción', 'x^2 + y^2 = 8']])
  // biome-ignore format: a list of points
  const solutions: Point[] = [[-2, 2], [2, -2], [-2, -2], [2, 2]]
  const kind = ([x, y]: Point) => (x * y > 0 ? 'máximo' : 'mínimo')
  // From ∇f = λ∇g, that is (y, x) = λ(2x, 2y), λ is y / (2x). For (−2, 2) this gives −0.5 with f =
  // −4, a minimum; for (2, 2) it gives 0.5 with f = 4, a maximum.
  const rows = solutions.map(([x, y]) => [
    `(${vtNumber(x)}, ${vtNumber(y)})`,
    vtNumber(y / (2 * x)),
    vtNumber(x * y),
    kind([x, y]),
  ])
  drawAnswerTable(
    ctx,
    'Soluciones (numérico, 4)',
    [['punto', 'λ', 'f', 'tipo'], ...rows],
    [100, 60, 46, 84],
    4 * t.linear(5, 0.64, 0.8),
  )
  drawCalculate(ctx, t, 5)

  const g = drawSquarePlane(ctx, FIGURE, [0, 0], 4.2)
  // On the circle |x·y| is at most 4, so these faint curves stay clear of it and show levels the
  // restriction cannot reach.
  for (const level of [-10, -7, 7, 10])
    drawHyperbola(ctx, g, level, { color: level > 0 ? GREEN : PLUM, w: 1.3, a: 0.6 })
  vtPlotPath(ctx, g, circleTrace(RADIUS), t.ramp(5, 0.02, 0.18), { color: RUST, w: 3.5 })
  // The positive curve closes in on the two maxima and the negative one on the two minima. Both
  // touch the circle at 0.62, when the solutions appear; the table follows from 0.64.
  for (const sign of [1, -1])
    drawHyperbola(ctx, g, sign * levelAt(t), { color: OCHRE, dash: [7, 7], a: t.cue(5, 0.15) })
  for (const [x, y] of solutions)
    layer(ctx, t.cue(5, 0.62), () => {
      vtGraphPoint(ctx, g, x, y, { color: BLUE, r: 7 })
      const look = { size: 15, center: true, color: BLUE, stroke: BLUE, fill: D.lcd }
      // Scaling the coordinates puts the chip outside the circle in the same quadrant as its
      // point: for (2, 2) it is centred on (3.6, 2.72).
      vtChip(ctx, `${kind([x, y])} f = ${vtNumber(x * y)}`, g.X(1.8 * x), g.Y(1.36 * y), look)
    })
}

function explainLagrange(ctx: Ctx, t: SceneTime) {
  const g = drawSquarePlane(ctx, CARD_PLOT, [2.3, 1.8], 2.1, { oscuro: true, sinNumeros: true })
  const [x, y] = meetingAt(t)
  vtPlotPath(ctx, g, circleTrace(RADIUS), 1, { color: V.p1 })
  drawHyperbola(ctx, g, levelAt(t), { color: V.oro })
  // Both gradients are reduced by the same 0.3: ∇g = (2x, 2y) becomes (0.6x, 0.6y) and ∇f = (y, x)
  // becomes (0.3y, 0.3x). Their lengths can thus be compared, and at (2, 2) the second is half the
  // first, which is λ = 1/2. Drawn last, the shorter one remains visible on top.
  drawVector(ctx, g, [x, y], [0.6 * x, 0.6 * y], { color: V.p1 })
  drawVector(ctx, g, [x, y], [0.3 * y, 0.3 * x], { color: V.oro })
  vtGraphPoint(ctx, g, x, y, { color: V.ink })
  vtDrawTex(ctx, `xy=${levelAt(t).toFixed(1)}`, 1208, 198, { size: 21, color: V.oro, align: 'right' })
  drawCardTex(ctx, '\\col{oro}{\\nabla f}=\\lambda\\,\\col{p1}{\\nabla g}', 492, 32)
  drawCardTex(ctx, '(2,\\,2)=\\frac{1}{2}\\,(4,\\,4)', 556, 23, t.linear(5, 0.66, 0.82))
}
