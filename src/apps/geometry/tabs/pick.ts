/*
 * Lets the user lay a polygon on the integer lattice and compares Pick's count of inner and
 * boundary points with the shoelace area. Clicks, drags, the text field and the two buttons go
 * through `setVertices`, which refuses a list or writes it and starts a computation. The outcome
 * stays in `analysis`, from which the plane paints the counted points column by column.
 */
import { pointsText, readPoints } from '../../../domain/geometry/read-numbers.ts'
import type { Output } from '../../../kit/frames/output.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tgButton,
  tgNote,
  tgRow,
  tgSection,
  tgSteps,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { boundsAround } from '../../../kit/plot/painters/conic.ts'
import { type ThemeColors, withAlpha } from '../../../kit/plot/theme-colors.ts'
import { createToolPlane, drawDot, drawPath } from '../../../kit/plot/tool-plane.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { isLatticePoint, LATTICE_REACH, type PickResult, pickAnalysis, type Run } from '../plane/pick.ts'
import { MOST_VERTICES } from '../plane/polygon.ts'
import { snapped, vertexAt } from '../screen/painters.ts'
import { formUnder, verdict } from '../screen/sheet.ts'
import type { GeometryApi } from '../state.ts'

const EXAMPLES = [
  ['Rectángulo 4 × 3', '0, 0; 4, 0; 4, 3; 0, 3'],
  ['Cuadrilátero oblicuo', '0, 0; 5, 1; 3, 4; 1, 3'],
  ['Triángulo grande', '0, 0; 7, 2; 2, 6'],
  ['Polígono en «L»', '0, 0; 6, 0; 6, 2; 2, 2; 2, 5; 0, 5'],
] as const

export function createPickTab(api: GeometryApi): TgTab {
  const { ctx } = api
  const { pick } = api.state
  let analysis: PickResult | undefined
  // Tells a drag from a tap on a vertex: set once the vertex has reached another lattice point,
  // cleared when the gesture ends.
  let hasMoved = false

  const sheet = createSheet(api, pick, () => {
    // Cleared before the early return, or the counted dots of the former polygon would stay when
    // fewer than three vertices are left.
    analysis = undefined
    if (pick.pts.length < 3) return { answer: () => tgNote('Marca al menos 3 vértices.') }
    analysis = pickAnalysis(pick.pts)
    return describePick(analysis)
  })

  // Callers pass a new array and leave `pick.pts` untouched, so a refused list changes nothing.
  // The false returned on refusal is handed on by the callback of the text field.
  function setVertices(pts: typeof pick.pts, refit = false, isMoving = false) {
    if (!pts.every(isLatticePoint) || pts.length > MOST_VERTICES) {
      ctx.toast(
        `Como mucho ${MOST_VERTICES} vértices, con coordenadas entre −${LATTICE_REACH} y ${LATTICE_REACH}.`,
        'error',
      )
      return false
    }
    // The text is rewritten from the points, so that clicks and drags show in the field too.
    // `field` is declared further down, so this function must not run before that line has.
    field.set(pointsText(pts))
    sheet.change({ pts }, refit, isMoving)
  }

  const field = tgTextField(
    'Vértices',
    pointsText(pick.pts),
    (text) => {
      const pts = readPoints(text)
      // Unreadable text and fractions such as 1.5 end in the same message: typed numbers are
      // refused, not rounded to the lattice as clicks are.
      if (pts?.flat().every(Number.isInteger)) return setVertices(pts, true)
      ctx.toast('Los vértices deben ser enteros «x, y» separados por «;».', 'error')
      return false
    },
    { wide: true },
  )

  const plane = createToolPlane<number>({
    label: 'Cuadrícula de puntos para la fórmula de Pick',
    style: pick.style,
    onStyle: api.persist,
    // The two fixed corners keep a usable stretch of lattice in view when there are few vertices
    // or none.
    bounds: () => boundsAround([[-1, -1], [7, 6], ...pick.pts]),
    draw(canvas, vp, colors, { width }) {
      const isClosed = pick.pts.length > 2
      if (Math.min(vp.sx, vp.sy) > 9)
        drawLattice(canvas, vp, () => [[-Infinity, Infinity]], withAlpha(colors.ink, 0.35), 1.8)
      drawPath(canvas, vp, pick.pts, {
        close: isClosed,
        fill: isClosed ? withAlpha(colors.accent, 0.18) : undefined,
        stroke: colors.series[0],
        width,
      })
      if (analysis) drawCounted(canvas, vp, colors, analysis)
      for (const vertex of pick.pts) drawDot(canvas, vp, vertex, colors.accent, 6.5)
    },
    onClick: (x, y) => setVertices([...pick.pts, snapped(x, y, 1)]),
    hit: (px, py, vp) => vertexAt(vp, pick.pts, px, py),
    onDrag(i, x, y) {
      const vertex = snapped(x, y, 1)
      // Movements around the same lattice point are skipped and leave `hasMoved` false, so an
      // unsteady tap still counts as a tap. A point out of reach is passed over here without the
      // message that `setVertices` would repeat throughout the drag.
      if (vertex.join() === pick.pts[i]!.join() || !isLatticePoint(vertex)) return
      hasMoved = true
      setVertices(pick.pts.with(i, vertex), false, true)
    },
    onDragEnd(i) {
      // The steps of a drag were sent as moving changes, so its end asks for one more computation.
      if (hasMoved) sheet.compute(false)
      else setVertices(pick.pts.toSpliced(i, 1))
      hasMoved = false
    },
  })
  plane.el.classList.add('tg-tall')

  const tab = sheet.tab({
    form: formUnder(
      'Geometría plana › teorema de Pick',
      tgRow(field),
      tgRow(
        tgButton('Deshacer último vértice', () => setVertices(pick.pts.slice(0, -1))),
        tgButton('Limpiar', () => setVertices([])),
      ),
      tgNote(
        'Toca un punto de la red para añadir un vértice; arrastra un vértice para moverlo; tócalo sin moverlo para quitarlo.',
      ),
    ),
    views: [plane],
    menu: () => [
      sheet.choices(
        'Ejemplos',
        EXAMPLES.map(([label, text]) => [label, { pts: readPoints(text)! }]),
      ),
    ],
  })
  return { ...tab, compute: () => sheet.compute(false) }
}

function describePick({ I, B, area, agrees, steps }: PickResult): Output {
  return {
    title: `I = ${I}   ·   B = ${B}   ·   A = ${area}`,
    details: (ctx) => [
      verdict(
        agrees ? 'Pick y la fórmula del zapato coinciden.' : 'No coinciden: revisa el polígono.',
        agrees,
      ),
      tgSection('Pasos', tgSteps(ctx, steps)),
      tgNote('Verde: puntos interiores. Color del borde: puntos de red sobre los lados.'),
    ],
  }
}

/** The dots shrink with the view, and go when they could no longer be told apart. */
function drawCounted(
  canvas: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  { column }: PickResult,
) {
  // Bounded by a third of the scale so that neighbours do not touch: a scale of 9 gives radius 3,
  // from 12 on it stays 4, and below 6 nothing is painted.
  const radius = Math.min(4, vp.sx / 3, vp.sy / 3)
  if (radius < 2) return
  drawLattice(canvas, vp, (x) => column(x).interior, colors.good, radius)
  drawLattice(canvas, vp, (x) => column(x).boundary, colors.series[1]!, radius)
}

/** Names and numbers may lie on these: there are dots everywhere. */
function drawLattice(
  canvas: CanvasRenderingContext2D,
  vp: Viewport,
  runsAt: (x: number) => readonly Run[],
  color: string,
  radius: number,
) {
  // The lower end is rounded up because the loops start there, while the upper end needs no
  // rounding: −2.4 to 3.7 gives the columns −2 to 3. Clamping to the reach also bounds the work
  // when the view is zoomed far out.
  const inView = (from: number, to: number) =>
    [Math.ceil(Math.max(from, -LATTICE_REACH)), Math.min(to, LATTICE_REACH)] as const
  const [[left, right], [low, high]] = [inView(vp.xmin, vp.xmax), inView(vp.ymin, vp.ymax)]
  canvas.beginPath()
  for (let x = left; x <= right; x++) {
    for (const [bottom, top] of runsAt(x)) {
      // Runs are cut to the view, without which the endless run of the background lattice would
      // never finish. Steps of one from `bottom` meet the lattice only if a finite run starts on
      // an integer.
      for (let y = Math.max(bottom, low); y <= Math.min(top, high); y++) {
        const [px, py] = [vp.toScreenX(x), vp.toScreenY(y)]
        // Starts a new subpath where the arc begins; otherwise a line would join the dot to the
        // one before and spoil the common fill.
        canvas.moveTo(px + radius, py)
        canvas.arc(px, py, radius, 0, 2 * Math.PI)
      }
    }
  }
  canvas.fillStyle = color
  canvas.fill()
}
