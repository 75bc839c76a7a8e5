import { parseConicEquation } from '../../../domain/geometry/conic-equation.ts'
import { type ConicAnalysis, classifyConic } from '../../../domain/geometry/conics.ts'
import { pointLatex } from '../../../domain/geometry/coordinate-latex.ts'
import type { LineABC } from '../../../domain/geometry/lines.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import {
  type TgTab,
  tgFill,
  tgLatexTable,
  tgNote,
  tgRow,
  tgSelect,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { boundsAround, conicLandmarks, drawConicAnalysis } from '../../../kit/plot/painters/conic.ts'
import { drawLineABC } from '../../../kit/plot/painters/line.ts'
import { nearestNamedPoint } from '../../../kit/plot/tool-plane.ts'
import { conicThrough5Points } from '../toolkit/constructors.ts'
import { type Crossings, intersectConics, intersectLineConic } from '../toolkit/intersections.ts'
import { conicResult, createOutput, failure, headline, type Result } from './output.ts'
import {
  type ConicsApi,
  computedTab,
  createConicPlane,
  drawNamedDot,
  pointText,
  readPoint,
  snap,
  tabScreen,
} from './parts.ts'

/** What was found, to say and to draw. */
interface Scene {
  result: Result
  first?: ConicAnalysis
  second?: ConicAnalysis
  line?: LineABC
  crossings?: Point[]
}

/** The conic through five points, and where a conic meets a line or another conic. */
export function createPointsTab(api: ConicsApi): TgTab {
  const section = api.state.pts
  let scene: Partial<Scene> = {}
  const isFive = () => section.mode === 'five'
  const marked = () => (isFive() ? section.pts : (scene.crossings ?? []))

  const output = createOutput(api.ctx)
  const plane = createConicPlane<string>(api, section.style, {
    label: 'Cónicas, puntos y cortes',
    bounds: () =>
      boundsAround(
        [...conicLandmarks(scene.first ?? null), ...conicLandmarks(scene.second ?? null), ...marked()],
        1.5,
      ),
    draw(ctx, vp, colors, style) {
      const { first = null, second = null, line } = scene
      const color = colors.series[3]!
      drawConicAnalysis(ctx, vp, first, colors, style, isFive() ? {} : { show: {} })
      drawConicAnalysis(ctx, vp, second, colors, style, { color, show: {} })
      if (line) drawLineABC(ctx, vp, line, color, style)
      for (const [i, point] of marked().entries()) {
        if (isFive()) drawNamedDot(ctx, vp, colors, [`P${i + 1}`, point])
        else drawNamedDot(ctx, vp, colors, [`I${i + 1}`, point], colors.bad, 6)
      }
    },
    hit: (px, py, vp) =>
      isFive() ? nearestNamedPoint(vp, Object.fromEntries(section.pts.entries()), px, py) : null,
    onDrag(index, x, y) {
      section.pts[Number(index)] = snap(x, y)
      compute(true)
    },
    onDragEnd() {
      api.persist()
      showControls()
      compute()
    },
  })
  const [fields, note] = [tgRow(), tgNote('')]
  const mode = tgSelect('Modo', MODES, section.mode, (mode) => {
    change({ mode })
    showControls()
  })
  const el = tabScreen('puntos e intersecciones', {
    form: [tgRow(mode), fields],
    answer: output.answer,
    figure: plane.el,
    details: [output.details, note],
  })
  const tab = computedTab(el, plane, compute)
  showControls()

  function showControls() {
    const wide = { wide: true }
    tgFill(
      fields,
      isFive()
        ? tgTextField('Puntos (x, y; x, y; …)', section.pts.map(pointText).join('; '), commitPoints, wide)
        : [
            tgTextField('Cónica 1', section.e1, (e1) => change({ e1 }), wide),
            tgTextField('Cónica o recta 2', section.e2, (e2) => change({ e2 }), wide),
          ],
    )
    note.textContent = isFive()
      ? 'Arrastra los 5 puntos: por 5 puntos (sin 4 alineados) pasa una única cónica.'
      : 'La segunda ecuación puede ser una recta (p. ej. y = x + 1) u otra cónica.'
  }
  function commitPoints(text: string) {
    const points = text.split(';').map(readPoint)
    if (points.length === 5 && !points.includes(null)) change({ pts: points as typeof section.pts })
    else api.ctx.toast('Escribe 5 puntos «x, y» separados por «;».', 'error')
  }
  function change(changes: Partial<typeof section>) {
    Object.assign(section, changes)
    api.persist()
    tab.render()
  }
  function compute(isMoving = false) {
    const found = isFive() ? throughFive(section.pts) : meet(section.e1, section.e2)
    scene = found
    output.show(found.result, isMoving)
    plane.redraw()
  }

  return tab
}

const MODES = optionsOf({ five: 'Cónica por 5 puntos', cut: 'Intersecciones' })

function throughFive(points: Point[]): Scene {
  try {
    const q = conicThrough5Points(points)
    const first = classifyConic(q)
    return { first, result: conicResult(first, q) }
  } catch (error) {
    return { result: failure((error as Error).message) }
  }
}

function meet(text1: string, text2: string): Scene {
  const [one, two] = [parseConicEquation(text1), parseConicEquation(text2, { allowLinear: true })]
  if (!one.ok) return { result: failure(`Cónica 1: ${one.error}`) }
  if (!two.ok) return { result: failure(`Ecuación 2: ${two.error}`) }
  const first = classifyConic(one.q)
  if (!first.ok) return { result: failure(`Cónica 1: ${first.error}`) }
  if (two.linear) {
    const line = { A: two.q.D, B: two.q.E, C: two.q.F }
    // A line that meets a degenerate conic once is no tangent.
    const heading = first.shape && ((count: number) => LINE_POSITIONS[count]!)
    return { first, line, ...describe(intersectLineConic(one.q, line), LINE_METHOD, heading) }
  }
  const second = classifyConic(two.q)
  if (!second.ok) return { result: failure(`Ecuación 2: ${second.error}`) }
  return { first, second, ...describe(intersectConics(one.q, two.q), CONIC_METHOD) }
}

function describe(
  crossings: Crossings,
  method: string,
  heading = (count: number) => `${count} punto(s) de corte`,
): Scene {
  if (crossings === 'infinite') {
    return {
      result: {
        answer: () => [
          headline('Tienen infinitos puntos en común'),
          tgNote('Comparten una recta o una curva entera.'),
        ],
      },
    }
  }
  const rows = crossings.map((point, i): [string, string] => [`I${i + 1}`, pointLatex(point)])
  return {
    crossings,
    result: {
      answer: (ctx) => [headline(heading(rows.length)), rows.length > 0 && tgLatexTable(ctx, rows)],
      details: () => [tgNote(method)],
    },
  }
}

const LINE_POSITIONS = [
  'La recta es exterior',
  'La recta es tangente (o paralela a una asíntota/eje)',
  'La recta es secante',
]
const LINE_METHOD =
  'Se sustituye la recta en la cónica: queda una ecuación de segundo grado (discriminante > 0: secante; = 0: tangente; < 0: exterior).'
const CONIC_METHOD =
  'Dos cónicas se cortan en a lo sumo 4 puntos (teorema de Bézout): una se escribe con un parámetro y se sustituye en la otra, y queda una ecuación de grado 4 como máximo.'
