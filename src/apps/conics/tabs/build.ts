import type { ConicAnalysis } from '../../../domain/geometry/conics.ts'
import { polynomialLatex } from '../../../domain/geometry/coordinate-latex.ts'
import { normalizeLine } from '../../../domain/geometry/lines.ts'
import { coordinateText, pointText } from '../../../domain/geometry/read-numbers.ts'
import { readTypedLine } from '../../../domain/geometry/typed-line.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import type { FormField } from '../../../kit/frames/form-field.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tgFill,
  tgNote,
  tgRow,
  tgSegmented,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { boundsAround, conicLandmarks, drawConicAnalysis } from '../../../kit/plot/painters/conic.ts'
import { drawLineABC } from '../../../kit/plot/painters/line.ts'
import { drawNamedDot, nearestNamedPoint } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  buildConicFromElements,
  CONSTRUCTIONS,
  type Construction,
  constructionOf,
} from '../models/constructions.ts'
import type { ConicsState } from '../state.ts'
import { classifyBuilt, lineThroughPoints, pointsOnLine } from '../toolkit/constructors.ts'
import { conicActions, showSwitches } from './conic-controls.ts'
import { conicResult } from './conic-result.ts'
import { type ConicsApi, createConicPlane, crumb, isInReach, pointField, snap } from './parts.ts'

type PointName = Construction['points'][number]

/** A conic from its elements, whose points can be dragged. */
export function createBuildTab(api: ConicsApi): TgTab {
  const section = api.state.build
  let analysis: ConicAnalysis | null = null
  const sheet = createSheet(api, section, () => {
    analysis = classifyBuilt(() => buildConicFromElements(section))
    return conicResult(analysis)
  })
  const handles = () => constructionOf(section).points.map((name) => [name, section.P[name]] as const)
  const place = (name: PointName, point: [number, number], isMoving = false) =>
    sheet.change({ P: { ...section.P, [name]: point } }, !isMoving, isMoving)

  const plane = createConicPlane<PointName>(api, section.style, {
    label: 'Construcción de la cónica',
    bounds: () => boundsAround([...conicLandmarks(analysis), ...handles().map(([, point]) => point)]),
    draw(ctx, vp, colors, style) {
      const { P } = section
      if (section.mode[section.type] === 'fd') {
        drawLineABC(ctx, vp, lineThroughPoints(P.D1, P.D2), colors.series[1]!, { dash: [6, 5], width: 1.4 })
      }
      drawConicAnalysis(ctx, vp, analysis, colors, style, section)
      for (const handle of handles()) drawNamedDot(ctx, vp, colors, handle, { radius: 6.5, isHandle: true })
    },
    hit: (px, py, vp) => nearestNamedPoint(vp, Object.fromEntries(handles()), px, py) as PointName | null,
    onDrag: (name, x, y) => place(name, snap(x, y), true),
    onDragEnd() {
      showFields()
      sheet.compute(false)
    },
  })
  const [ways, fields] = [h('.con-ways'), tgRow()]
  const type = unsaid(sheet.select('type', 'Tipo de cónica', TYPES, showWays))

  function showWays() {
    const options = optionsOf<string>(CONSTRUCTIONS[section.type])
    const choice = unsaid(
      tgSegmented('Construcción', options, section.mode[section.type], (id) => {
        section.mode[section.type] = id
        showFields()
        sheet.change()
      }),
    )
    tgFill(ways, choice)
    showFields()
  }
  function showFields() {
    const { numbers = [] } = constructionOf(section)
    const points = handles().map(([name, point]) => {
      const field = pointField(name, point, (typed) => {
        place(name, typed)
        directrix.set(directrixText(section))
      })
      return { name, field }
    })
    const directrix = tgTextField('directriz', directrixText(section), writeDirectrix, {
      w: '110px',
      holds: 'number',
    })
    function writeDirectrix(text: string) {
      // It may be rounded: Enter on it changes nothing.
      if (text === directrixText(section)) return sheet.change()
      const line = readTypedLine(text)
      const [D1, D2] = line ? pointsOnLine(line, section.P.F).filter(isInReach) : []
      if (!D1 || !D2) return false
      sheet.change({ P: { ...section.P, D1, D2 } })
      for (const { name, field } of points) if (name !== 'F') field.set(pointText(section.P[name]))
      directrix.set(directrixText(section))
    }
    const elements: FormField[] = points.map(({ field }) => field)
    const turns: FormField[] = []
    for (const [key, label, empty] of numbers) {
      const field = sheet.field(key, empty ? label : `${label} =`, {
        w: '70px',
        holds: 'number',
        title: label,
      })
      if (key === 's' || key === 'd')
        field.addEventListener('input', () => {
          section[key === 's' ? 'd' : 's'] = (field.control as HTMLInputElement).value.trim()
        })
      if (empty) turns.push(field)
      else elements.push(field)
    }
    // The points of a directrix are another way to give it.
    const hasDirectrix = section.mode[section.type] === 'fd'
    if (hasDirectrix) for (const { name, field } of points) if (name !== 'F') unsaid(field)
    tgFill(fields, elements[0], hasDirectrix && directrix, elements.slice(1), turns)
  }

  return sheet.tab({
    form: [crumb('construir por elementos'), tgRow(type, ways), fields],
    views: [plane],
    more: [
      conicActions(api.ctx, () => analysis),
      showSwitches(api, section.show, plane),
      tgNote(
        'Arrastra los puntos marcados (centro, focos, vértice, puntos de paso, directriz) y la cónica se recalcula.',
      ),
    ],
  })
}

function directrixText({ P: { D1, D2 } }: ConicsState['build']): string {
  const { A, B, C } = lineThroughPoints(D1, D2)
  const line = normalizeLine(A, B, C)
  const terms = [
    [line.A, 'x'],
    [line.B, 'y'],
    [line.C, ''],
  ] as const
  if (A && B) return `${polynomialLatex(terms, ' ', coordinateText)} = 0`
  return A ? `x = ${coordinateText(D1[0])}` : B ? `y = ${coordinateText(D1[1])}` : ''
}

const TYPES = optionsOf({
  circle: 'Circunferencia',
  ellipse: 'Elipse',
  hyperbola: 'Hipérbola',
  parabola: 'Parábola',
})
