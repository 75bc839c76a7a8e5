import { classifyEquation, parseConicEquation } from '../../../domain/geometry/conic-equation.ts'
import { type ConicAnalysis, classifyConic } from '../../../domain/geometry/conics.ts'
import { placeLatex } from '../../../domain/geometry/coordinate-latex.ts'
import type { LineABC } from '../../../domain/geometry/lines.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { pointsText, readPoints } from '../../../domain/geometry/read-numbers.ts'
import { counted } from '../../../engines/text/wording.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { failure, type Output } from '../../../kit/frames/output.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tgFill,
  tgLatexTable,
  tgNote,
  tgRow,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { boundsAround, conicLandmarks, drawConicAnalysis } from '../../../kit/plot/painters/conic.ts'
import { drawLineABC } from '../../../kit/plot/painters/line.ts'
import { drawNamedDot, nearestNamedPoint } from '../../../kit/plot/tool-plane.ts'
import type { ConicsState } from '../state.ts'
import { classifyBuilt, conicThrough5Points } from '../toolkit/constructors.ts'
import { type Crossings, intersectConics, intersectLineConic } from '../toolkit/intersections.ts'
import { conicResult } from './conic-result.ts'
import { type ConicsApi, createConicPlane, crumb, isInReach, snap } from './parts.ts'

/** What was found, to say and to draw. */
interface Scene extends Output {
  first?: ConicAnalysis
  second?: ConicAnalysis
  line?: LineABC
  crossings?: Point[]
}

/** The conic through five points, and where a conic meets a line or another conic. */
export function createPointsTab(api: ConicsApi): TgTab {
  const section = api.state.pts
  let scene: Scene = {}
  const sheet = createSheet(api, section, () => {
    scene = solvePoints(section)
    return scene
  })
  const isFive = () => section.mode === 'five'
  const marked = () => (isFive() ? section.pts : (scene.crossings ?? []))

  const plane = createConicPlane<string>(api, section.style, {
    label: 'Cónicas, puntos y cortes',
    bounds: () =>
      boundsAround([
        ...conicLandmarks(scene.first ?? null),
        ...conicLandmarks(scene.second ?? null),
        ...marked(),
      ]),
    draw(ctx, vp, colors, plain) {
      const style = { ...plain }
      const { first = null, second = null, line } = scene
      const color = colors.series[3]!
      drawConicAnalysis(ctx, vp, first, colors, style, isFive() ? {} : { show: {} })
      drawConicAnalysis(ctx, vp, second, colors, style, { color, show: {} })
      if (line) drawLineABC(ctx, vp, line, color, style)
      for (const [i, point] of marked().entries()) {
        if (isFive()) drawNamedDot(ctx, vp, colors, [`P${i + 1}`, point], { radius: 6.5, isHandle: true })
        else drawNamedDot(ctx, vp, colors, [`I${i + 1}`, point], { color: colors.bad, radius: 6 })
      }
    },
    hit: (px, py, vp) =>
      isFive() ? nearestNamedPoint(vp, Object.fromEntries(section.pts.entries()), px, py) : null,
    onDrag: (index, x, y) =>
      sheet.change({ pts: section.pts.with(Number(index), snap(x, y)) as typeof section.pts }, false, true),
    onDragEnd() {
      showControls()
      sheet.compute(false)
    },
  })
  const [fields, note] = [tgRow(), tgNote('')]
  const mode = unsaid(sheet.select('mode', 'Modo', MODES, showControls))

  function showControls() {
    const wide = { wide: true }
    tgFill(
      fields,
      isFive()
        ? tgTextField('Puntos (x, y; x, y; …)', pointsText(section.pts), commitPoints, {
            ...wide,
            holds: 'points',
          })
        : [
            sheet.field('e1', 'Cónica 1:', { ...wide, title: 'Cónica 1' }),
            sheet.field('e2', 'Cónica o recta 2:', { ...wide, title: 'Cónica o recta 2' }),
          ],
    )
    note.textContent = isFive()
      ? 'Arrastra los 5 puntos: por 5 puntos (sin 4 alineados) pasa una única cónica.'
      : 'La segunda ecuación puede ser una recta (p. ej. y = x + 1) u otra cónica.'
  }
  function commitPoints(text: string) {
    const pts = readPoints(text)
    if (pts?.length === 5 && pts.every(isInReach)) return sheet.change({ pts: pts as typeof section.pts })
    api.ctx.toast('Escribe 5 puntos «x, y» separados por «;».', 'error')
    return false
  }

  return sheet.tab({
    form: [crumb('puntos e intersecciones'), tgRow(mode), fields],
    views: [plane],
    more: [note],
  })
}

const MODES = optionsOf({ five: 'Cónica por 5 puntos', cut: 'Intersecciones' })

export function solvePoints({ mode, pts, e1, e2 }: ConicsState['pts']): Scene {
  if (mode === 'five') {
    const first = classifyBuilt(() => conicThrough5Points(pts))
    return { first, ...conicResult(first) }
  }
  const { settled, notes } = readTogether({ e1, e2 }, [])
  const [first, read] = [classifyEquation(settled.e1), parseConicEquation(settled.e2, { allowLinear: true })]
  if (!first.ok) return failure(`Cónica 1: ${first.error}`)
  if (read.ok && read.linear) {
    const line = { A: read.q.D, B: read.q.E, C: read.q.F }
    // A line that meets a degenerate conic once is no tangent.
    const title = first.shape && ((count: number) => LINE_POSITIONS[count]!)
    return { first, line, notes, ...describe(intersectLineConic(first.q, line), LINE_METHOD, title) }
  }
  const second = read.ok ? classifyConic(read.q) : read
  if (!second.ok) return failure(`Ecuación 2: ${second.error}`)
  return { first, second, notes, ...describe(intersectConics(first.q, second.q), CONIC_METHOD) }
}

function describe(
  crossings: Crossings,
  method: string,
  title = (count: number) => counted(count, 'punto de corte', 'puntos de corte'),
): Scene {
  if (crossings === 'infinite') {
    return {
      title: 'Tienen infinitos puntos en común',
      answer: () => tgNote('Comparten una recta o una curva entera.'),
    }
  }
  const rows = crossings.map((point, i): [string, string] => [`I${i + 1}`, placeLatex(point)])
  return {
    crossings,
    title: title(rows.length),
    answer: (ctx) => rows.length > 0 && tgLatexTable(ctx, rows),
    details: () => tgNote(method),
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
