/*
 * Runs the analytic geometry tab: two points, a point and a line, two lines, or a conic. A change
 * in the sheet runs the solver of the current mode, which reads the typed texts, calls the domain
 * functions and returns both the written output and a scene. The plane draws whatever scene is
 * current, and dragging P or Q on it feeds back into the sheet. The scene is cleared before each
 * solver runs, so a refused input does not leave the previous drawing behind.
 */
import { conicOf } from '../../../domain/geometry/conic-coefficients.ts'
import { parseConicEquation } from '../../../domain/geometry/conic-equation.ts'
import { type ConicAnalysis, classifyConic } from '../../../domain/geometry/conics.ts'
import { placeLatex } from '../../../domain/geometry/coordinate-latex.ts'
import {
  analyzeTwoPoints,
  formatLineEquation,
  intersectLines,
  type LineABC,
  lineForms,
  pointToLine,
  type Refusal,
} from '../../../domain/geometry/lines.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import {
  coordinateTexts,
  numberTexts,
  pointText,
  readNumbers,
  readPoint,
} from '../../../domain/geometry/read-numbers.ts'
import { lineTexts, readTypedLine } from '../../../domain/geometry/typed-line.ts'
import { namedText, writeNumber } from '../../../engines/text/write-number.ts'
import { numeralNotes } from '../../../engines/tree/number-marks.ts'
import { readTogether, settleParts } from '../../../engines/tree/one-writer.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import type { Output } from '../../../kit/frames/output.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tgLatex,
  tgLatexTable,
  tgNote,
  tgRow,
  tgSection,
  tgSteps,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { boundsAround, conicLandmarks, drawConicAnalysis } from '../../../kit/plot/painters/conic.ts'
import { drawLineABC } from '../../../kit/plot/painters/line.ts'
import { createToolPlane, drawNamedDot, drawPath, nearestNamedPoint } from '../../../kit/plot/tool-plane.ts'
import { demand } from '../measures.ts'
import { snapped } from '../screen/painters.ts'
import { formUnder, verdict } from '../screen/sheet.ts'
import type { GeometryApi, GeometryState } from '../state.ts'

type Form = GeometryState['ana']

/**
 * All that the plane knows of a result: the solvers fill it, and `bounds` and `draw` read it.
 */
interface Scene {
  lines: (LineABC & { dash?: number[] })[]
  points: { p: Point; label: string; big?: boolean }[]
  segment?: Point[]
  conic?: ConicAnalysis
  /** What the view must hold beside the points. */
  landmarks?: Point[]
}

const TOOLS = optionsOf({ puntos: 'Puntos', puntoRecta: 'Punto y recta', rectas: 'Rectas', conica: 'Cónica' })

/**
 * The second text of each pair goes into the `conic` field as if typed, so it must hold the six
 * coefficients A to F in order. The first is also the field's placeholder.
 */
const CONICS = [
  ['Elipse x² + 4y² − 2x + 16y + 13 = 0', '1, 0, 4, -2, 16, 13'],
  ['Circunferencia x² + y² − 4x + 6y − 12 = 0', '1, 0, 1, -4, 6, -12'],
  ['Hipérbola xy = 1', '0, 1, 0, 0, 0, -1'],
  ['Parábola y² − 8x = 0', '0, 0, 1, -8, 0, 0'],
  ['Elipse girada 5x² − 6xy + 5y² − 8 = 0', '5, -6, 5, 0, 0, -8'],
  ['Rectas que se cortan x² − y² = 0', '1, 0, -1, 0, 0, 0'],
] as const

export function createAnalyticPlaneTab(api: GeometryApi): TgTab {
  const { ana } = api.state
  let scene: Scene
  /** P and Q stay when they coincide, so that they can be dragged apart. */
  function clearScene() {
    // Only the two-point mode has something to show without a result.
    scene = { lines: [], points: ana.mode === 'puntos' ? endsOf(ana) : [] }
  }
  // The plane's callbacks read `scene`, so it gets a value before the plane is created.
  clearScene()
  // The new scene is taken over only once the solver has returned. If it throws, the cleared one
  // stays.
  const sheet = createSheet(api, ana, () => {
    clearScene()
    const output = SOLVERS[ana.mode](ana)
    scene = output.scene
    return output
  })

  const plane = createToolPlane<'P' | 'Q'>({
    label: 'Plano de geometría analítica',
    style: ana.style,
    onStyle: api.persist,
    // Parallel lines and conics have no points in their scene, so their landmarks alone tell the
    // view where to look.
    bounds: () => boundsAround([...scene.points.map(({ p }) => p), ...(scene.landmarks ?? [])]),
    draw(canvas, vp, colors, { width, labels }) {
      // The first series colour is kept for the segment and the conic's neighbours; the lines
      // start from the second.
      const stroke = colors.series[0]!
      for (const [i, line] of scene.lines.entries())
        drawLineABC(canvas, vp, line, colors.series[(i + 1) % 6]!, { width: 1.6, dash: line.dash })
      if (scene.segment) drawPath(canvas, vp, scene.segment, { stroke, width })
      if (scene.conic) drawConicAnalysis(canvas, vp, scene.conic, colors, { width, labels })
      // The dots come last so that lines and curves do not cover them.
      for (const { p, label, big } of scene.points)
        drawNamedDot(canvas, vp, colors, [labels ? label : '', p], {
          radius: big ? 6.5 : 4.5,
          ink: colors.accent,
        })
    },
    // P and Q can be grabbed only in the mode that shows them.
    hit: (px, py, vp) =>
      ana.mode === 'puntos' ? nearestNamedPoint(vp, { P: ana.P, Q: ana.Q }, px, py) : null,
    // The pointer moves far more often than the snapped point does, so a move that ends on the
    // same half unit stops here without a new calculation. Otherwise the state changes first, and
    // then the text field is brought into line with it.
    onDrag(name, x, y) {
      const point = snapped(x, y, 0.5)
      // Each point is an array of its own, so the coordinates are compared as text: `===` on the
      // arrays would not find them equal.
      if (point.join() === ana[name].join()) return
      sheet.change({ [name]: point }, false, true)
      pointFields[name].set(pointText(point))
    },
    onDragEnd: () => sheet.compute(false),
  })
  plane.el.classList.add('tg-tall')

  const pointField = (name: 'P' | 'Q') =>
    tgTextField(
      `${name} =`,
      pointText(ana[name]),
      (text) => {
        // A text that is not a point leaves the stored one as it was; the user gets a message and
        // the field gets `false`.
        const point = readPoint(text)
        if (point) return sheet.change({ [name]: point })
        api.ctx.toast('Escribe «x, y».', 'error')
        return false
      },
      { w: '80px', holds: 'points', title: name },
    )
  // Made once and kept, because dragging has to write the new coordinates into these same fields.
  const pointFields = { P: pointField('P'), Q: pointField('Q') }
  const ratio = sheet.field('r', 'razón r (PR : RQ)', { w: '50px', holds: 'number', placeholder: '1' })
  const forms = {
    puntos: () => [
      tgRow(pointFields.P, pointFields.Q, ratio),
      tgNote('Arrastra P y Q (se ajustan a medias unidades).'),
    ],
    // `L1` is also the first line of the two-line mode, so a line typed in one mode is there in
    // the other.
    puntoRecta: () =>
      tgRow(
        sheet.field('PL', 'Punto (x, y)', { w: '80px' }),
        saidAs(sheet.field('L1', 'Recta A, B, C (Ax + By + C = 0)', { w: '110px' }), { name: 'Recta' }),
      ),
    rectas: () =>
      tgRow(
        saidAs(sheet.field('L1', 'Recta 1: A, B, C', { w: '110px' }), { name: 'Recta 1' }),
        saidAs(sheet.field('L2', 'Recta 2: A, B, C', { w: '110px' }), { name: 'Recta 2' }),
      ),
    conica: () => [
      tgRow(
        saidAs(sheet.field('conic', 'A, B, C, D, E, F', { w: '200px', placeholder: CONICS[0][1] }), {
          name: 'Cónica',
        }),
      ),
      tgNote('Ax² + Bxy + Cy² + Dx + Ey + F = 0'),
    ],
  }

  return sheet.tab({
    form: formUnder('Geometría analítica en el plano', sheet.modes('mode', 'Herramienta', TOOLS, forms)),
    views: [plane],
    // An example sets the mode together with the coefficients, so it can be picked from any tool.
    menu: () => [
      sheet.options('Herramienta', TOOLS, (mode) => ({ mode })),
      sheet.choices(
        'Cónicas de ejemplo',
        CONICS.map(([label, conic]) => [label, { mode: 'conica', conic }]),
      ),
    ],
  })
}

/**
 * A solver either returns a complete output with its scene or throws, through `demand` or
 * `accepted`, with the message as the error.
 */
const SOLVERS: Record<Form['mode'], (form: Form) => Output & { scene: Scene }> = {
  puntos(form) {
    // A ratio typed as 1:2 is read as 1/2, and an empty one as 1. An unreadable one gives null:
    // the calculation goes on with 1, and the answer says so.
    const r = readNumber(form.r.replace(':', '/') || '1')
    const { d, M, R, mediatrix, steps, forms } = accepted(analyzeTwoPoints(form.P, form.Q, r ?? 1))
    // When R and M fall on the same coordinates, one dot stands for both, so that two labels are
    // not drawn over each other. It is named 'M = R' only if a ratio was typed. R may also be
    // absent, and then only M is shown.
    const inner =
      R?.join() === M.join()
        ? [{ p: M, label: form.r ? 'M = R' : 'M' }]
        : [{ p: M, label: 'M' }, ...(R ? [{ p: R, label: 'R' }] : [])]
    return {
      scene: {
        lines: [{ ...mediatrix, dash: [6, 4] }],
        points: [...endsOf(form), ...inner],
        segment: [form.P, form.Q],
      },
      title: namedText('d', d, 6),
      answer: () =>
        r === null && verdict(`No se entiende la razón «${form.r}»: R divide PQ en 1 : 1.`, false),
      details: (ctx) => [
        tgSection('Cálculos', tgSteps(ctx, steps)),
        tgSection('Recta PQ en todas sus formas', tgLatexTable(ctx, forms)),
      ],
    }
  },
  puntoRecta({ PL, L1 }) {
    // Both texts are settled together, and the point and line are then read from the settled
    // texts, not from the raw ones.
    const { settled, notes } = readTogether({ PL, L1 }, [], { PL: coordinateTexts, L1: lineTexts })
    const [point, line] = [readPoint(settled.PL), readTypedLine(settled.L1)]
    demand(point && line, 'Punto «x, y» y recta «A, B, C».')
    const { d, foot, perp, parallel, steps } = accepted(pointToLine(point, line))
    // With P = (4, 3) and 3x + 4y − 4 = 0, H is (1.6, −0.2). Turning the step from H to P by a
    // quarter turn either way gives the landmarks (−1.6, 2.2) and (4.8, −2.6), both on the line.
    return {
      scene: {
        lines: [line, { ...perp, dash: [6, 4] }, { ...parallel, dash: [2, 4] }],
        points: [
          { p: point, label: 'P', big: true },
          { p: foot, label: 'H' },
        ],
        // Of the line, as much on either side of H as P is away from it.
        landmarks: [1, -1].map((side) => [
          foot[0] - side * (point[1] - foot[1]),
          foot[1] + side * (point[0] - foot[0]),
        ]),
      },
      title: namedText('d', d, 6),
      notes,
      answer: (ctx) => tgLatex(ctx, `P${placeLatex(point)},\\quad ${formatLineEquation(line)}`),
      details: (ctx) => [
        tgSteps(ctx, steps),
        tgLatexTable(ctx, [
          ['Perpendicular por P', formatLineEquation(perp)],
          ['Paralela por P', formatLineEquation(parallel)],
          ...lineForms(line),
        ]),
      ],
    }
  },
  rectas({ L1, L2 }) {
    const { settled, notes } = readTogether({ L1, L2 }, [], { L1: lineTexts, L2: lineTexts })
    const [one, other] = [readTypedLine(settled.L1), readTypedLine(settled.L2)]
    demand(one && other, 'Cada recta: «A, B, C».')
    const { kind, point, distance, steps } = accepted(intersectLines(one, other))
    // Without a crossing point the view would have nothing to hold, so it takes the point of each
    // line nearest the origin: (2, 0) and (5, 0) for x = 2 and x = 5.
    const feet = point ? [] : [one, other].map((line) => accepted(pointToLine([0, 0], line)).foot)
    return {
      scene: {
        lines: [one, other],
        points: point ? [{ p: point, label: 'I', big: true }] : [],
        landmarks: feet,
      },
      notes,
      // A distance of 0 counts as false here, which is how coincident lines are told from parallel
      // ones.
      answer: (ctx) => [
        verdict(`Rectas ${kind}`),
        tgLatex(ctx, [one, other].map(formatLineEquation).join(',\\quad ')),
        !point &&
          tgNote(
            distance
              ? `Distancia entre ellas: ${writeNumber(distance, { atMost: 6 }).text}`
              : 'Son la misma recta.',
          ),
      ],
      details: (ctx) => tgSteps(ctx, steps),
    }
  },
  conica({ conic }) {
    // The text may be six coefficients or a whole equation. Both readings are tried, and the
    // coefficients win if they succeed.
    const numbers = readNumbers(conic, 6)
    const equation = parseConicEquation(conic)
    demand(numbers || equation.ok, 'Escribe los seis coeficientes A, B, C, D, E, F.')
    // After the demand, a missing list of numbers means that the equation was read, so the inner
    // `accepted` only narrows its type. The outer one can still throw, for a conic that is
    // refused.
    const analysis = accepted(classifyConic(numbers ? conicOf(numbers) : accepted(equation).q))
    const { type, canonical, elements, steps } = analysis
    return {
      scene: { lines: [], points: [], conic: analysis, landmarks: conicLandmarks(analysis) },
      title: type,
      notes: numbers ? numeralNotes(numberTexts(conic, 6)) : settleParts(conic).notes,
      answer: (ctx) => tgLatex(ctx, canonical, true),
      details: (ctx) => [
        elements.length > 0 && tgSection('Elementos', tgLatexTable(ctx, elements)),
        tgSection('Pasos', tgSteps(ctx, steps)),
      ],
    }
  },
}

const endsOf = (form: Form) => (['P', 'Q'] as const).map((label) => ({ p: form[label], label, big: true }))

/**
 * Turns a refusal of the domain functions into an exception, so that the solvers can use the
 * result directly.
 */
function accepted<Result extends { ok: true }>(result: Result | Refusal): Result {
  if (!result.ok) throw new Error(result.error)
  return result
}
