import { type ConicAnalysis, classifyConic, type GeneralConic } from '../../../domain/geometry/conics.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import {
  type TgTab,
  tgFill,
  tgNote,
  tgRow,
  tgSegmented,
  tgSelect,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { boundsAround, conicLandmarks, drawConicAnalysis } from '../../../kit/plot/painters/conic.ts'
import { drawLineABC } from '../../../kit/plot/painters/line.ts'
import { nearestNamedPoint } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  buildConicFromElements,
  CONSTRUCTIONS,
  type Construction,
  constructionOf,
} from '../models/constructions.ts'
import { lineThroughPoints } from '../toolkit/constructors.ts'
import { conicActions, showSwitches } from './conic-controls.ts'
import { conicResult, createOutput, failure } from './output.ts'
import {
  type ConicsApi,
  computedTab,
  createConicPlane,
  drawNamedDot,
  pointField,
  snap,
  tabScreen,
} from './parts.ts'

type PointName = Construction['points'][number]

/** A conic from its elements, whose points can be dragged. */
export function createBuildTab(api: ConicsApi): TgTab {
  const section = api.state.build
  const { P } = section
  let q: GeneralConic | null = null
  let analysis: ConicAnalysis | null = null
  const handles = () => constructionOf(section).points.map((name) => [name, P[name]] as const)

  const output = createOutput(api.ctx)
  const plane = createConicPlane<PointName>(api, section.style, {
    label: 'Construcción de la cónica',
    bounds: () => boundsAround([...conicLandmarks(analysis), ...handles().map(([, point]) => point)], 1.5),
    draw(ctx, vp, colors, style) {
      if (section.mode[section.type] === 'fd') {
        drawLineABC(ctx, vp, lineThroughPoints(P.D1, P.D2), colors.series[1]!, { dash: [6, 5], width: 1.4 })
      }
      drawConicAnalysis(ctx, vp, analysis, colors, style, section)
      for (const handle of handles()) drawNamedDot(ctx, vp, colors, handle, colors.accent, 6.5, [8, 14])
    },
    hit: (px, py, vp) => nearestNamedPoint(vp, Object.fromEntries(handles()), px, py) as PointName | null,
    onDrag(name, x, y) {
      P[name] = snap(x, y)
      compute(true)
    },
    onDragEnd() {
      api.persist()
      showFields()
      compute()
    },
  })
  const [ways, fields] = [h('.con-ways'), tgRow()]
  const type = tgSelect('Tipo de cónica', TYPES, section.type, (type) => {
    section.type = type
    showWays()
    changed()
  })
  const el = tabScreen('construir por elementos', {
    form: [tgRow(type, ways), fields],
    answer: output.answer,
    figure: plane.el,
    details: [
      output.details,
      conicActions(api.ctx, () => q),
      showSwitches(section.show, () => {
        api.persist()
        plane.redraw()
      }),
      tgNote(
        'Arrastra los puntos marcados (centro, focos, vértice, puntos de paso, directriz) y la cónica se recalcula.',
      ),
    ],
  })
  const tab = computedTab(el, plane, compute)
  showWays()

  function showWays() {
    const options = optionsOf<string>(CONSTRUCTIONS[section.type])
    const choice = tgSegmented('Construcción', options, section.mode[section.type], (id) => {
      section.mode[section.type] = id
      showFields()
      changed()
    })
    tgFill(ways, choice)
    showFields()
  }
  function showFields() {
    const { points, numbers = [] } = constructionOf(section)
    tgFill(
      fields,
      points.map((name) =>
        pointField(name, P[name], (point) => {
          P[name] = point
          changed()
        }),
      ),
      numbers.map(([key, label]) => {
        const commit = (text: string) => {
          section[key] = text
          changed()
        }
        return tgTextField(label, section[key], commit, { w: '70px' })
      }),
    )
  }

  function changed() {
    api.persist()
    tab.render()
  }
  function compute(isMoving = false) {
    try {
      q = buildConicFromElements(section)
      analysis = classifyConic(q)
      output.show(conicResult(analysis, q), isMoving)
    } catch (error) {
      q = analysis = null
      output.show(failure((error as Error).message), isMoving)
    }
    plane.redraw()
  }

  return tab
}

const TYPES = optionsOf({
  circle: 'Circunferencia',
  ellipse: 'Elipse',
  hyperbola: 'Hipérbola',
  parabola: 'Parábola',
})
