/*
 * Solves and draws the tangents to a conic, or the rays it reflects from a focus. `solveTangents`
 * turns the state into a scene that holds both the written result and the geometry; the sheet
 * shows the first and the plane draws the second, so the two agree. Dragging or clicking in the
 * plane changes P through the sheet, as typing does, and the scene is solved anew when the sheet
 * computes.
 */
import { evalConic } from '../../../domain/geometry/conic-coefficients.ts'
import { classifyEquation } from '../../../domain/geometry/conic-equation.ts'
import type { ClassifiedConic, ConicAnalysis } from '../../../domain/geometry/conics.ts'
import { equalsLatex, exactLatex, placeLatex, signLatex } from '../../../domain/geometry/coordinate-latex.ts'
import type { LineABC } from '../../../domain/geometry/lines.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { coordinateTexts, pointText } from '../../../domain/geometry/read-numbers.ts'
import { counted } from '../../../engines/text/wording.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { guess, guessTexts, settleText, shownMark } from '../../../engines/tree/number-marks.ts'
import { settleParts } from '../../../engines/tree/one-writer.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { failure, type Output, type Typesetter } from '../../../kit/frames/output.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tgFill,
  tgLatex,
  tgNote,
  tgRow,
  tgSlider,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import {
  boundsAround,
  conicLandmarks,
  drawConicAnalysis,
  traceBend,
} from '../../../kit/plot/painters/conic.ts'
import { drawLineABC } from '../../../kit/plot/painters/line.ts'
import { type ThemeColors, withAlpha } from '../../../kit/plot/theme-colors.ts'
import { drawDot, drawNamedDot, drawPath, nearestNamedPoint } from '../../../kit/plot/tool-plane.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { TANGENT_EXAMPLES } from '../examples.ts'
import { type ConicsState, FARTHEST } from '../state.ts'
import { polarLine } from '../toolkit/intersections.ts'
import { reflectedRay, type Tangent, tangentsFromPoint, tangentsWithSlope } from '../toolkit/tangents.ts'
import { formatLineSlopeForm } from '../toolkit/writing.ts'
import { type ConicsApi, createConicPlane, crumb, pointField, snap } from './parts.ts'

/**
 * `conic` may be a refusal, so its `ok` has to be checked before its curve is used; `tangents` is
 * then empty, and loops over it need no check.
 */
interface Scene extends Output {
  conic: ConicAnalysis
  tangents: Tangent[]
}

/** Tangents from a point or of a slope, and the rays that a conic reflects. */
export function createTangentsTab(api: ConicsApi): TgTab {
  const section = api.state.tan
  // Solved once right away, so that the plane has a scene to read even before the sheet computes.
  let scene = solveTangents(section)
  const sheet = createSheet(api, section, () => {
    scene = solveTangents(section)
    // The other modes do not use P, so its commas say nothing about the equation there.
    const besidePoint = section.mode === 'point' ? equationNotes() : []
    return { ...scene, notes: [...settleParts(section.eq).notes, ...besidePoint] }
  })
  // A function rather than a constant, so that each call sees the present mode and the present P.
  const handles = (): Record<string, Point> => (section.mode === 'point' ? { P: section.P } : {})

  const plane = createConicPlane(api, section.style, {
    label: 'Tangentes a la cónica',
    // P counts as a landmark, which keeps a point far from the curve within the view.
    bounds: () => boundsAround([...conicLandmarks(scene.conic), ...Object.values(handles())]),
    draw(ctx, vp, colors, style) {
      const { conic, tangents } = scene
      const reflects = section.mode === 'reflect'
      const [, , third = '', fourth = ''] = colors.series
      drawConicAnalysis(ctx, vp, conic, colors, style, { show: { foci: true, asym: !reflects } })
      // In this mode the scene has no tangents, so the loop below adds nothing to the rays.
      if (reflects && conic.ok) drawRays(ctx, vp, colors, conic, section.rays)
      for (const { line, normal, touch } of tangents) {
        drawLineABC(ctx, vp, line, third)
        if (normal) drawLineABC(ctx, vp, normal, fourth, { dash: [6, 4], width: 1.4 })
        // When P is on the curve its tangent comes with a normal and touches at P itself. The T is
        // left out there, since the handle of P is drawn on the same spot.
        drawNamedDot(ctx, vp, colors, [normal ? '' : 'T', touch], { color: third, radius: 5 })
      }
      // Handles come last, to lie on top of the lines and contact points.
      for (const handle of Object.entries(handles()))
        drawNamedDot(ctx, vp, colors, handle, { radius: 6.5, isHandle: true })
    },
    hit: (px, py, vp) => nearestNamedPoint(vp, handles(), px, py),
    onDrag: (_, x, y) => movePoint(x, y, true),
    onDragEnd: () => sheet.compute(false),
    onClick: (x, y) => section.mode === 'point' && movePoint(x, y),
  })
  const point = pointField('P', section.P, (P) => sheet.change({ P }))
  /** The equation is read by itself. Where a comma in the point makes that doubtful, it is said. */
  function equationNotes() {
    // Read from the box and not from `section.P`, whose numbers no longer show which decimal mark
    // was typed.
    const { value } = point.control as HTMLInputElement
    const commas = coordinateTexts(value).filter((number) => shownMark(number) === ',')
    // The equation is settled twice, with the point's commas as extra evidence and without them. A
    // note appears just when the two readings differ; the equation that is solved stays the same.
    const { text, guesses } = settleText(section.eq, [section.eq, ...commas])
    const isSettledByPoint = text !== settleText(section.eq).text
    return guessTexts(isSettledByPoint ? guesses.map(({ written }) => guess(written, false)) : [])
  }
  const slope = tgSlider(
    'm',
    section.m,
    -5,
    5,
    0.1,
    (m) => sheet.change({ m }, false),
    undefined,
    undefined,
    [-FARTHEST, FARTHEST],
  )
  const rays = unsaid(sheet.slider('rays', 'rayos', [2, 36, 1]))
  const control = h('.con-control')
  // The keys of this lookup must match those of `MODES`: the chosen mode picks the one control
  // that fills the box.
  const mode = unsaid(
    sheet.select('mode', 'Modo', MODES, () => tgFill(control, { point, slope, reflect: rays }[section.mode])),
  )
  function movePoint(x: number, y: number, isMoving = false) {
    // The section takes the snapped point first, and the box is then written from it, so both show
    // the same P.
    sheet.change({ P: snap(x, y) }, false, isMoving)
    point.set(pointText(section.P))
  }

  return sheet.tab({
    form: [
      crumb('tangentes, normales y reflexión'),
      tgRow([sheet.field('eq', 'Cónica', { wide: true }), point][0]),
      tgRow(mode, control),
    ],
    views: [plane],
    more: [tgNote('En «Desde un punto», arrastra P o toca el plano para moverlo.')],
    // An example brings its own point along with the equation, but leaves the mode as it is.
    menu: () => [
      sheet.choices(
        'Cónicas de ejemplo',
        TANGENT_EXAMPLES.map(([name, eq, P]) => [name, { eq, P }]),
      ),
    ],
  })
}

/**
 * Refusals come first: an unreadable equation, then reflection or a conic without a shape, which
 * have no tangents to compute. Past those, `shape` exists and the mode is 'point' or 'slope'.
 */
export function solveTangents({ eq, mode, P, m }: ConicsState['tan']): Scene {
  const conic = classifyEquation(eq)
  if (!conic.ok) return { conic, tangents: [], ...failure(conic.error) }
  const { type, shape, q } = conic
  if (mode === 'reflect' || !shape) {
    const without = mode === 'reflect' ? 'Elige una cónica no degenerada con focos.' : NO_TANGENTS
    // A shape at this point means reflection mode. The circle is told by its type, because `kind`
    // has no value of its own for it: x² + y² = 25 gets the circle's note, not the ellipse's.
    const note = shape ? REFLECTIONS[type === 'Circunferencia' ? 'circle' : shape.kind] : without
    return { conic, tangents: [], title: type, answer: () => tgNote(note) }
  }
  const tangents = mode === 'point' ? tangentsFromPoint(q, P) : tangentsWithSlope(q, m)
  const output = mode === 'point' ? pointResult(conic, P, tangents) : slopeResult(m, tangents)
  return { conic, tangents, ...output }
}

const MODES = optionsOf({ point: 'Desde un punto', slope: 'Con pendiente m', reflect: 'Reflexión' })

/**
 * Keyed by the `kind` of a shape, plus `circle`, which is chosen by type.
 */
const REFLECTIONS = {
  circle: 'En la circunferencia los dos focos son el centro: todo rayo que sale de él vuelve por donde vino.',
  ellipse:
    'En la elipse, todo rayo que sale de un foco se refleja hacia el OTRO foco (galerías de susurros, litotricia).',
  parabola:
    'En la parábola, los rayos que salen del foco se reflejan PARALELOS al eje (faros, antenas, hornos solares).',
  hyperbola: 'En la hipérbola, el rayo reflejado parece venir del OTRO foco (telescopio Cassegrain).',
}

const NO_TANGENTS =
  'Esta cónica es degenerada o no tiene puntos reales: elige otra para hallar sus tangentes.'

const equationCell = (ctx: Typesetter, line: LineABC) => tgLatex(ctx, formatLineSlopeForm(line, 'latex'))
/** Beside an equation there is no room for the decimals of a root. */
const contactCell = (ctx: Typesetter, touch: Point) =>
  tgLatex(ctx, signLatex(...touch) === '=' ? `(${touch.map(exactLatex).join(',\\ ')})` : placeLatex(touch))

/**
 * The number of tangents places P: two outside, one with a normal on the curve, one without a
 * normal on an asymptote. With none, P is inside or at a hyperbola's centre.
 */
function pointResult({ q, shape }: ClassifiedConic, P: Point, tangents: Tangent[]): Output {
  // A and B are the gradient at P, and both vanish at the centre. For x² − y² = 1, (0, 0) gives 0
  // and 0, while (2, 2) gives 4 and −4 up to a common factor.
  const { A, B } = polarLine(q, P)
  let place = 'P es interior: no hay tangentes desde P.'
  if (tangents.length === 2) place = 'P es exterior: dos tangentes desde P.'
  else if (tangents[0]?.normal) place = 'P está sobre la cónica: una tangente (y la normal).'
  else if (tangents[0]) place = 'P está sobre una asíntota: una sola tangente desde P.'
  else if (shape?.kind === 'hyperbola' && !A && !B)
    place = 'P es el centro de la hipérbola: por él pasan las asíntotas, pero ninguna tangente.'
  // A normal follows its tangent as a row of its own, with a dash because it has no contact point
  // to list.
  const rows = (ctx: Typesetter) =>
    tangents.flatMap(({ line, touch, normal }, i) => [
      [`Tangente ${i + 1}`, equationCell(ctx, line), contactCell(ctx, touch)],
      ...(normal ? [['Normal', equationCell(ctx, normal), '—']] : []),
    ])
  return {
    title: place,
    // Without tangents this is false instead of an empty table, and the title alone gives the
    // answer.
    answer: (ctx) => tangents.length > 0 && tgTable(['Recta', 'Ecuación', 'Contacto T'], rows(ctx)),
    // Q(P) is the left side of the equation at P, which is zero when P is on the curve.
    details: (ctx) => [
      tgLatex(ctx, `Q(P) ${equalsLatex(evalConic(q, ...P))}`, true),
      tgNote(
        'Regla del desdoblamiento: x² → x₀x, y² → y₀y, xy → (x₀y + y₀x)/2, x → (x + x₀)/2, y → (y + y₀)/2. Desde un punto exterior, esa misma recta (la polar) corta la cónica en los dos puntos de contacto.',
      ),
    ],
  }
}

/**
 * None is a real outcome: y = n meets x² − y² = 1 where x² = 1 + n², always at two points, so
 * slope 0 has no tangent. The circle of radius 5 has two, y = 5 and y = −5.
 */
function slopeResult(m: number, tangents: Tangent[]): Output {
  const count = tangents.length ? counted(tangents.length, 'tangente') : 'No hay tangentes'
  return {
    title: `${count} de pendiente ${writeNumber(m, { atMost: 4 }).text}`,
    answer: (ctx) =>
      tangents.length > 0 &&
      tgTable(
        ['Tangente', 'Contacto'],
        tangents.map(({ line, touch }) => [equationCell(ctx, line), contactCell(ctx, touch)]),
      ),
    details: () =>
      tgNote(
        'Se sustituye y = mx + n en la cónica y se exige discriminante cero (un único punto de contacto).',
      ),
  }
}

/**
 * Draws `count` rays from one focus to the curve and onwards after reflection.
 */
function drawRays(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  { q, points, shape }: ClassifiedConic,
  count: number,
) {
  if (!shape) return
  const foci = points.filter(({ label }) => label.startsWith('F')).map(({ p }) => p)
  // With no labelled focus both fall back to the origin of the shape. With one, `other` alone
  // does, and a parabola never uses it.
  const [source = shape.origin, other = shape.origin] = foci
  const [, second = '', third = ''] = colors.series
  // The pieces of the curve are joined into one list, so the rays are shared out among all of
  // them.
  const mirror = traceBend(shape).flat()
  // Twice the longer side of the view, to carry a reflected ray past its edge: a view of 20 by 10
  // gives 40.
  const reach = 2 * Math.max(vp.xmax - vp.xmin, vp.ymax - vp.ymin)
  for (let i = 0; i < count; i++) {
    // Half a step in from the ends, which also keeps the index below the length: 4 rays over 100
    // points hit 12, 37, 62 and 87.
    const at = mirror[Math.floor(((i + 0.5) / count) * mirror.length)]!
    const [dx, dy] = reflectedRay(q, source, at)
    drawPath(ctx, vp, [source, at], { stroke: withAlpha(second, 0.8), width: 1.4 })
    // Inside an ellipse the ray ends where it was going.
    const end: Point = shape.kind === 'ellipse' ? other : [at[0] + reach * dx, at[1] + reach * dy]
    drawPath(ctx, vp, [at, end], { stroke: withAlpha(third, 0.85), width: 1.4 })
    // The dashed line joins the other focus to the point hit, to show where the reflected ray
    // seems to come from.
    if (shape.kind === 'hyperbola')
      drawPath(ctx, vp, [other, at], { stroke: withAlpha(colors.muted, 0.5), width: 1, dash: [3, 4] })
  }
  // Drawn after the rays, which would otherwise cover the dots. The fallback origin is not in this
  // list and gets none.
  for (const focus of foci) drawDot(ctx, vp, focus, second, 6)
}
