/*
 * Draws a scene in five beats: two about the vector w = 2u − v and its parallelogram, one about
 * the forms of 3 + 4i, and two about cube roots. For every frame the draw function computes the
 * vectors once and hands them to both the app screen and the side card, so the two pictures agree
 * while u is dragged. The roots are drawn from a radius and a starting angle that move with time,
 * while their written values come from the complex number engine. Shared constants tie the
 * pointer, the checkbox and the change of roots to the same moment.
 */
import { complexForms, decimalLatex, polarLatex } from '../../../apps/complex/writing/forms.ts'
import { ComplexNumber } from '../../../engines/complex/number.ts'
import { nthRoots } from '../../../kit/complex/functions.ts'
import { type Ctx, layer, type Point, type Rect, vtRectCenter } from '../../kit/canvas.ts'
import { circleTrace, drawVertexAngle, polarPoint } from '../../kit/figures/curves.ts'
import {
  drawPlotPolygon,
  drawSquarePlane,
  type GraphFrame,
  vtGraphPoint,
  vtPlotPath,
} from '../../kit/figures/graph.ts'
import { vtIcon } from '../../kit/icons.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V, withAlpha } from '../../kit/palette.ts'
import { highlight, vtPointer, vtPointerTour } from '../../kit/pointing.ts'
import { chips, drawFormField, vtButton, vtCheckbox } from '../../kit/screen/controls.ts'
import { type LineOptions, vtArrow, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtNumber, vtText } from '../../kit/text.ts'
import { type SceneTime, vtKeyframes, vtLerp, vtRamp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { NOTE } from '../stage/forms.ts'
import {
  CARD,
  drawAside,
  drawCardTex,
  drawPartWindow,
  drawScreenTex,
  drawSection,
  LEFT,
} from '../stage/wide-window.ts'
import { drawMeasuredNumber } from './compass.ts'

/**
 * The card for beat 2 is wider than the usual one; draw widens the space for it and passes the
 * same width to the card.
 */
const WIDE_CARD = 540

/**
 * Two apps are listed because the scene changes from vectors to complex numbers at beat 2. The v
 * texts spell the formulas out as they are spoken, and the timing calls refer to beats by their
 * index here.
 */
export default {
  ch: 'Vectores y números complejos',
  icono: 'move-up-right',
  app: ['vectors', 'complex'],
  beats: [
    {
      t: 'En Vectores, escribe w = 2u − v y pulsa enter: el nuevo vector aparece en el plano.',
      v: 'En Vectores, escribe: uve doble igual a dos u menos uve, y pulsa énter. El nuevo vector aparece en el plano.',
    },
    {
      t: 'El vector w es la diagonal del paralelogramo de 2u y −v. Arrastra la punta de u, y w se actualiza al instante.',
      v: 'Es la diagonal del paralelogramo de dos u y menos uve. Arrastra la punta de u, y el resultado se actualiza al instante.',
      atLeast: 11,
    },
    {
      t: 'Complejos da cada número en todas sus formas: 3 + 4i tiene módulo 5 y, en DEG, un argumento de unos 53.13°.',
      v: 'Complejos da cada número en todas sus formas: tres más cuatro i tiene módulo cinco y, en grados, un argumento de algo más de cincuenta y tres.',
      atLeast: 12,
    },
    {
      t: 'En Raíces ves todas las raíces de un número. Marca «Raíces de la unidad»: con n = 3, forman un triángulo equilátero.',
      v: 'En Raíces ves todas las raíces de un número. Marca Raíces de la unidad: las tres raíces cúbicas forman un triángulo equilátero.',
    },
    {
      t: 'Todas tienen el mismo módulo, y un giro de 120° lleva cada una a la siguiente.',
      v: 'Todas tienen el mismo módulo, y un giro de ciento veinte grados lleva cada una a la siguiente.',
      atLeast: 9,
    },
  ],

  draw(ctx, t) {
    const vectors = vectorsAt(t)
    // This runs from 0 to 1 as the angle unit changes. The label flips at one half, while the raw
    // value goes along as anguloP.
    const inDegrees = t.cue(2, 0.1, 0.03)
    // The difference of the two cues is 0 before beat 2, 1 during it and 0 again once beat 3 has
    // opened, so the card grows and then shrinks back.
    const aside = vtLerp(CARD.w, WIDE_CARD, t.cue(2, 0, 0.05) - t.cue(3, 0, 0.05))
    const stage =
      t.beat < 2
        ? { id: 'vectors', tab: 'list' }
        : ({
            id: 'complex',
            tab: t.beat < 3 ? 'calc' : 'roots',
            angulo: inDegrees < 0.5 ? 'RAD' : 'DEG',
            anguloP: inDegrees,
          } as const)

    const window = drawPartWindow(ctx, t, { ...stage, aside }, () => {
      layer(ctx, t.window(0, 2), () => drawVectorsScreen(ctx, t, vectors))
      layer(ctx, t.window(2, 3), () => drawFormsScreen(ctx, t))
      layer(ctx, t.window(3), () => drawRootsScreen(ctx, t))
    })
    drawAside(ctx, 'La regla del paralelogramo', t.window(0, 2), () => drawParallelogram(ctx, t, vectors))
    // Multiplying by the cue holds the card back until its space has begun to widen; the window
    // alone would show it from the start of the beat.
    drawAside(
      ctx,
      'Módulo y argumento',
      t.window(2, 3) * t.cue(2, 0.05, 0.05),
      () => drawMeasuredNumber(ctx, t),
      WIDE_CARD,
    )
    // This card has no closing window, so it stays through beat 4, where its triangle turns.
    drawAside(ctx, 'Un tercio de vuelta', t.cue(3, 0.05), () => drawTurningRoots(ctx, t))

    // The stops are in time order and match what happens on the screens: the angle indicator is
    // pressed as the unit changes, the equals button at 0.27, and the checkbox at TICKED. The
    // indicator may be absent, hence the guard.
    const stops = [
      [0, [700, 420]],
      [t.at(0, 0.66), [818, 246], 1],
      [t.at(2, 0.1), window.estado && vtRectCenter(window.estado.angulo), 1],
      [t.at(2, 0.27), [638, 252], 1],
      [t.at(3, TICKED), [PANEL + 9, 298], 1],
    ] as const
    vtPointerTour(ctx, t.p, stops, t.span(0, 0.55, 0.75) + t.span(2, 0.06, 0.33) + t.span(3, 0.34, 0.54))
  },
} satisfies Scene

/**
 * Both the vector plane and the root plane use this rectangle. Its right edge, 50 + 410 = 460, is
 * where the two screens draw their dividing line, from 212 to 586.
 */
const PLANE: Rect = [50, 212, 410, 374]
/** Where the panel beside the plane begins. */
const PANEL = 480
/** When «Raíces de la unidad» is ticked. */
const TICKED = 0.46
/**
 * This is a point in plot coordinates, used both as the tail of the arrows and as the centre of
 * the root planes.
 */
const ORIGIN: Point = [0, 0]

type Vectors = Record<'u' | 'v' | 'w', Point>

/**
 * Moves u from (3, 2) to (4, 1), lets it rest there, and then takes it to (2, 2), all within beat
 * 1. The order of the keys matters, since drawVectorsScreen takes row and colour from it.
 */
function vectorsAt(t: SceneTime): Vectors {
  const [x, y] = vtKeyframes<[number, number]>(t.p, [
    [t.at(1, 0.5), 3, 2],
    [t.at(1, 0.66), 4, 1],
    [t.at(1, 0.72), 4, 1],
    [t.at(1, 0.9), 2, 2],
  ]).map((value) => Math.round(10 * value) / 10) as [number, number]
  // w is 2u − v with v = (1, −4) worked in, so changing v means changing both constants. For u =
  // (3, 2) it gives (5, 8). Because u is rounded to tenths first, the printed coordinates add up
  // exactly.
  return { u: [x, y], v: [1, -4], w: [2 * x - 1, 2 * y + 4] }
}

const pair = ([x, y]: Point) => `(${vtNumber(x, 1)}, ${vtNumber(y, 1)})`

/** An arrow between two points of a plot; its name stands past its tip. */
function drawArrow(
  ctx: Ctx,
  g: GraphFrame,
  from: Point,
  to: Point,
  name: string,
  look: LineOptions & { p?: number },
) {
  // The direction is taken in pixels, after the conversion, so the name lies 20 pixels beyond the
  // tip even though the vertical axis points down. An arrow without length has angle 0, which puts
  // its name to the right.
  const [x, y] = [g.X(to[0]), g.Y(to[1])]
  const [dx, dy] = polarPoint(20, Math.atan2(y - g.Y(from[1]), x - g.X(from[0])))
  // The options are spread after the default width, so a caller can make the arrow thinner.
  vtArrow(ctx, g.X(from[0]), g.Y(from[1]), x, y, { w: 3.5, ...look })
  // The name fades in during the last fifth of the arrow's growth, so it does not hang ahead of
  // the moving tip.
  const a = (look.a ?? 1) * vtRamp(look.p ?? 1, 0.8, 1)
  // The name of a level arrow would lie on the axis.
  const baseline = y + dy + (Math.abs(dy) < 2 ? -12 : 5)
  if (name) vtDrawTex(ctx, name, x + dx, baseline, { size: 22, color: look.color, align: 'center', a })
}

/**
 * Beat 0 types the formula and adds w to the list and the plane; beat 1 drags u. Arrows and
 * coordinates come from the same vectors, so both follow the drag.
 */
function drawVectorsScreen(ctx: Ctx, t: SceneTime, vectors: Vectors) {
  const created = t.cue(0, 0.68, 0.14)
  const g = drawSquarePlane(ctx, PLANE, [3, 2.1], 7.6)
  vtLine(ctx, 460, 212, 460, 586, { color: D.linea })
  chips(ctx, 58, 234, ['2D', '3D'], 0)
  for (const [i, [name, tip]] of Object.entries(vectors).entries()) {
    // Only w grows in with the cue; u and v are complete from the start. The rows lie at 306, 362
    // and 418.
    const [color, y, p] = [D.curvas[i], 306 + 56 * i, name === 'w' ? created : 1]
    drawArrow(ctx, g, ORIGIN, tip, name, { color, p })
    layer(ctx, p, () => {
      vtDot(ctx, PANEL + 12, y, 8, { fill: color })
      const text = `${name === 'w' ? 'w = 2u − v' : name} = ${pair(tip)}`
      vtText(ctx, text, PANEL + 34, y, { size: 20, font: FUENTES.mono, color: D.tinta })
      vtLine(ctx, PANEL, y + 28, 834, y + 28, { color: D.linea })
    })
  }

  // The field empties at 0.66, when enter is pressed, and w starts to appear at 0.68. An empty
  // line also makes the field inactive and brings back the grey hint.
  const line = t.after(0, 0.66) ? '' : t.typed(0, 0.18, 0.52, 'w = 2u - v')
  drawFormField(ctx, PANEL, 216, '', line, 316, 1, { mono: true, act: Boolean(line) })
  if (!line) vtText(ctx, 'w = 2u − v · u·v · u×v · |u|', PANEL + 10, 245, { ...NOTE, size: 16, a: 0.7 })
  vtIcon(ctx, 'corner-down-left', 818, 244, 20, D.tinta)
  // The pointer is tied to the tip of u. It presses at 0.46, before the tip moves at 0.5, and
  // stays until 0.94, after the last position is reached at 0.9.
  vtPointer(ctx, g.X(vectors.u[0]), g.Y(vectors.u[1]), t.tap(1, 0.46), t.span(1, 0.44, 0.94))
}

function drawParallelogram(ctx: Ctx, t: SceneTime, { u, v, w }: Vectors) {
  // Both sides are recomputed from the current vectors. For u = (3, 2) they are (6, 4) and (−1,
  // 4), whose sum is w = (5, 8).
  const [doubled, opposite]: [Point, Point] = [
    [2 * u[0], 2 * u[1]],
    [-v[0], -v[1]],
  ]
  // Centre and scale equal those of the screen plane, so the vectors take the same relative places
  // in both.
  const g = drawSquarePlane(ctx, [898, 166, 322, 322], [3, 2.1], 7.6, { oscuro: true, sinNumeros: true })
  const closed = t.cue(1, 0.24, 0.12)
  // The corners go round the outline. Listing w last would make the sides cross.
  drawPlotPolygon(ctx, g, [ORIGIN, doubled, w, opposite], { fill: V.p3, a: 0.16 * closed })
  const dashed = { w: 2, dash: [7, 6], punta: 10 }
  drawArrow(ctx, g, ORIGIN, doubled, '2u', { ...dashed, color: V.p1, p: t.cue(1, 0.04, 0.1) })
  drawArrow(ctx, g, ORIGIN, opposite, '-v', { ...dashed, color: V.p2, p: t.cue(1, 0.14, 0.1) })
  // These two unnamed arrows are the opposite sides: 2u drawn again from the tip of −v, and −v
  // again from the tip of 2u, in the colours of the originals.
  drawArrow(ctx, g, opposite, w, '', { ...dashed, color: V.p1, p: closed })
  drawArrow(ctx, g, doubled, w, '', { ...dashed, color: V.p2, p: closed })
  // u lies on top of 2u, so its name is placed by hand to the left of the tip, where it does not
  // fall on the longer arrow.
  drawArrow(ctx, g, ORIGIN, u, '', { color: V.p1 })
  vtDrawTex(ctx, 'u', g.X(u[0]) - 16, g.Y(u[1]) - 10, { size: 22, color: V.p1 })
  drawArrow(ctx, g, ORIGIN, v, 'v', { color: V.p2 })
  drawArrow(ctx, g, ORIGIN, w, 'w', { color: V.p3, p: t.cue(0, 0.68, 0.14) })
  drawCardTex(ctx, 'w=\\col{p1}{2u}+(\\col{p2}{-v})', 528, 26, t.linear(0, 0.2, 0.52))
  const sum = `${pair(doubled)} + ${pair(opposite)} = ${pair(w)}`
  vtText(ctx, sum, CARD.x, 564, { size: 20, font: FUENTES.mat, w: 400, align: 'center', a: closed })
}

/**
 * The number does not change during the scene, so its forms are computed once, when the module
 * loads, and in degrees.
 */
const FORMS = complexForms(new ComplexNumber(3, 4), 'deg')
const SHOWN_FORMS = {
  Polar: FORMS.polar,
  Exponencial: FORMS.exponential,
  'Módulo |z|': FORMS.modulus,
  'Arg (principal)': FORMS.argPrincipal,
  'Conjugado z̄': FORMS.conj,
}

/**
 * The number is typed, the equals button is pressed at 0.27, and from 0.28 the forms appear one
 * after another, 0.015 apart.
 */
function drawFormsScreen(ctx: Ctx, t: SceneTime) {
  drawFormField(ctx, LEFT, 222, '', '', 542, 1, { mono: true, act: true })
  drawScreenTex(ctx, '3+4i', LEFT + 12, 257, 21, t.linear(2, 0.12, 0.22))
  vtButton(ctx, '=', 620, 234, { primario: true, press: t.during(2, 0.27, 0.3) })
  for (const [i, [label, tex]] of Object.entries(SHOWN_FORMS).entries())
    layer(ctx, t.cue(2, 0.28 + 0.015 * i, 0.04), () => {
      const y = 314 + 56 * i
      vtText(ctx, label, LEFT + 12, y, { ...NOTE, size: 17 })
      drawScreenTex(ctx, tex, 270, y + 8, 26)
      vtLine(ctx, LEFT, y + 28, 656, y + 28, { color: D.linea })
    })
  // The highlights are fixed to rows: with 314 + 56i the modulus lies at 426 and the argument at
  // 482, the middles of these two boxes. Reordering SHOWN_FORMS would put them on the wrong rows.
  highlight(ctx, t, [LEFT + 4, 406, 582, 40], t.span(2, 0.46, 0.62))
  highlight(ctx, t, [LEFT + 4, 462, 582, 40], t.span(2, 0.72, 1))
}

const THIRD = (2 * Math.PI) / 3
/**
 * Equal steps of 120° from the starting angle give the three roots in the order k = 0, 1, 2.
 */
const cubeRoots = (radius: number, angle: number) =>
  [0, 1, 2].map((k) => polarPoint(radius, angle + k * THIRD))

/**
 * Ticking the box replaces −8 by 1. The form and the formulas switch at once, while the triangle
 * glides from one set of roots to the other.
 */
function drawRootsScreen(ctx: Ctx, t: SceneTime) {
  const isUnity = t.after(3, TICKED)
  const change = t.cue(3, TICKED, 0.16)
  const radius = vtLerp(2, 1, change)
  // The view closes in a little after the change begins, since the radius drops from 2 to 1 and
  // the triangle would otherwise end up small.
  const g = drawSquarePlane(ctx, PLANE, ORIGIN, vtLerp(2.8, 1.45, t.cue(3, TICKED + 0.1, 0.16)))
  vtLine(ctx, 460, 212, 460, 586, { color: D.linea })
  // At the start, radius 2 and angle 60° give roots at 60°, 180° and 300°, whose cubes are −8. At
  // the end, radius 1 and angle 0° give the roots of unity.
  const roots = cubeRoots(radius, (Math.PI / 3) * (1 - change))
  drawRootTriangle(ctx, g, roots, D.acento, t.cue(3, 0.24))
  for (const [k, root] of roots.entries())
    drawArrow(ctx, g, ORIGIN, root, `w_${k}`, { color: D.curvas[k ? 0 : 1], p: t.cue(3, 0.06 + 0.06 * k) })

  drawFormField(ctx, PANEL, 228, 'z =', '-8', 264, 1, { mono: true, off: isUnity })
  drawFormField(ctx, 754, 228, 'n =', '3', 80, 1, { mono: true })
  vtCheckbox(ctx, PANEL, 298, 'Raíces de la unidad', isUnity, { size: 17 })
  const z = isUnity ? 1 : -8
  drawScreenTex(
    ctx,
    `\\sqrt[3]{${z}}:\\ \\rho=${isUnity ? 1 : 2},\\ \\Delta\\theta=120^{\\circ}`,
    PANEL,
    358,
    21,
  )
  // The written roots are those of the current z, not of the moving triangle, so during the glide
  // the list already shows the final values.
  for (const [k, root] of nthRoots(new ComplexNumber(z), 3).entries())
    drawScreenTex(ctx, `w_${k}=${decimalLatex(root, 7)}=${polarLatex(root, 'deg')}`, PANEL, 408 + 42 * k, 19)
  drawSection(ctx, 'Pasos (De Moivre)', PANEL, 544)
  highlight(ctx, t, [PANEL - 4, 332, 236, 38], t.window(4))
}

/** The triangle of three roots, in their circle. */
function drawRootTriangle(ctx: Ctx, g: GraphFrame, roots: Point[], color: string, a: number) {
  // One root is enough for the radius, because the three have the same modulus.
  const circle = circleTrace(Math.hypot(...roots[0]!))
  vtPlotPath(ctx, g, circle, 1, { color: g.o.oscuro ? V.mut : D.tinta2, w: 1.5, dash: [6, 6] })
  drawPlotPolygon(ctx, g, roots, { fill: withAlpha(color, 0.14), stroke: color, a })
}

/** In the last beat the triangle turns by a third, rests, and turns again: each root lands on the next. */
function drawTurningRoots(ctx: Ctx, t: SceneTime) {
  const g = drawSquarePlane(ctx, [898, 166, 322, 300], ORIGIN, 1.25, { oscuro: true, sinNumeros: true })
  // Three turns of 0.16 with pauses between them take the sum from 0 to 3. The last one ends at
  // 0.98 with 3 · 120° = 360°, so the triangle finishes where it began.
  const turns = t.cue(4, 0.3, 0.16) + t.cue(4, 0.56, 0.16) + t.cue(4, 0.82, 0.16)
  const roots = cubeRoots(1, THIRD * turns)
  drawRootTriangle(ctx, g, roots, V.p1, t.cue(3, 0.7, 0.15))
  for (const [k, root] of roots.entries()) {
    // Root 0 has its own colour. Without it, the triangle after a third of a turn would look the
    // same as before.
    const [color, p] = [k ? V.p1 : V.p2, t.cue(3, 0.5 + 0.07 * k)]
    drawArrow(ctx, g, ORIGIN, root, '', { color, p, w: 2.5 })
    vtGraphPoint(ctx, g, ...root, { color, a: p })
    // The remainder joins the last root back to the first. The arc radii 18, 23 and 28 keep the
    // arcs apart, and dr shrinks by the same 5, so the two always add up to 86.
    drawVertexAngle(ctx, g, ORIGIN, root, roots[(k + 1) % 3]!, 18 + 5 * k, {
      p: t.cue(4, 0.05 + 0.07 * k),
      texto: '120°',
      dr: 68 - 5 * k,
    })
  }
  drawCardTex(ctx, 'w_k=1\\angle(k\\cdot120^{\\circ})', 512, 26, t.linear(3, 0.5, 0.7))
  drawCardTex(
    ctx,
    '\\Delta\\theta=\\frac{360^{\\circ}}{3}=\\col{oro}{120^{\\circ}}',
    562,
    22,
    t.linear(4, 0.1, 0.3),
  )
}
