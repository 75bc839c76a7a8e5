import { pointLatex } from '../../../domain/geometry/coordinate-latex.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { type Children, optionsOf } from '../../../kit/frames/controls.ts'
import {
  type TgTab,
  tgFill,
  tgLatex,
  tgLatexTable,
  tgNote,
  tgRow,
  tgSection,
  tgSegmented,
  tgSteps,
  tgTable,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { boundsAround } from '../../../kit/plot/painters/conic.ts'
import { createToolPlane } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { compositeArea, FIGURES } from '../plane/figures.ts'
import { crossesItself, MOST_VERTICES, shoelaceArea } from '../plane/polygon.ts'
import { SHADED } from '../plane/shaded.ts'
import type { ShapeItem } from '../plane/shapes.ts'
import {
  extraSection,
  measureFields,
  readMeasures,
  sixDecimals,
  workedSection,
} from '../screen/measure-fields.ts'
import { drawNamedDot, paintShapes, snapped, vertexAt } from '../screen/painters.ts'
import { bigLine, createSheet, type Output, stack, verdict } from '../screen/sheet.ts'
import { parseVertices, verticesText } from '../screen/typed-lists.ts'
import type { GeometryApi } from '../state.ts'
import { compositeForm, readCompositeRow } from './area-composite.ts'

const MODES = optionsOf({
  figura: 'Figura',
  irregular: 'Polígono',
  sombreada: 'Sombreada',
  compuesta: 'Compuesta',
})

export function createAreaTab(api: GeometryApi): TgTab {
  const { ctx } = api
  const { area } = api.state
  let items: ShapeItem[] = []
  const sheet = createSheet(api, area, () => {
    items = []
    return modes[area.mode].solve()
  })
  const handles = () => (area.mode === 'irregular' ? area.poly : [])

  const plane = createToolPlane<number>({
    label: 'Figura a escala',
    style: area.style,
    onStyle: api.persist,
    bounds: () =>
      boundsAround(
        items.flatMap(({ shape }) => shape.flat()),
        0,
      ),
    draw(canvas, vp, colors, { width, labels }) {
      paintShapes(canvas, vp, colors, items, width)
      for (const [i, vertex] of handles().entries())
        drawNamedDot(canvas, vp, colors, vertex, labels && `P${i + 1}`, 6)
    },
    hit: (px, py, vp) => vertexAt(vp, handles(), px, py),
    onDrag(i, x, y) {
      const vertex = snapped(x, y, 0.25)
      if (vertex.join() === area.poly[i]!.join()) return
      sheet.change({ poly: area.poly.with(i, vertex) }, false)
      vertices.set(verticesText(area.poly))
    },
  })

  const vertices = tgTextField(
    'Vértices (x, y; …)',
    verticesText(area.poly),
    (text) => {
      const poly = parseVertices(text)
      if (!poly || poly.length < 3)
        ctx.toast('Escribe al menos tres vértices «x, y» separados por «;».', 'error')
      else if (poly.length > MOST_VERTICES) ctx.toast(`Como mucho ${MOST_VERTICES} vértices.`, 'error')
      else sheet.change({ poly })
    },
    { wide: true },
  )

  function catalogueForm(
    key: 'fig' | 'shaded',
    label: string,
    catalogue: typeof FIGURES | typeof SHADED,
    typed: typeof area.vals,
  ) {
    const fields = h('.geo-inline')
    const entries: Record<string, (typeof FIGURES | typeof SHADED)['corona']> = catalogue
    const showFields = () =>
      tgFill(fields, measureFields(typed, area[key], entries[area[key]]!.params, sheet.change))
    return tgRow(
      sheet.select(key, label, optionsOf(entries as typeof FIGURES & typeof SHADED), showFields),
      fields,
    )
  }

  const modes: Record<typeof area.mode, { form(): Children; solve(): Output }> = {
    figura: {
      form: () => catalogueForm('fig', 'Figura', FIGURES, area.vals),
      solve() {
        const { params, build } = FIGURES[area.fig]
        const figure = build(readMeasures(area.vals, area.fig, params))
        items = [{ shape: figure.shape, fill: '+' }]
        return {
          answer: bigLine(headline(figure.area[0], figure.perimeter[0]) + (figure.approx ? ' (aprox.)' : '')),
          details: [
            workedSection(ctx, 'Área', 'A', figure.area),
            workedSection(ctx, 'Perímetro', 'P', figure.perimeter),
            extraSection(ctx, figure.extra),
          ],
        }
      },
    },
    irregular: {
      form: () => [
        tgRow(vertices),
        tgNote(
          'Arrastra los vértices sobre el plano (se ajustan a cuartos de unidad). Orden: recorrido del contorno.',
        ),
      ],
      solve() {
        const polygon = shoelaceArea(area.poly)
        items = [{ shape: [area.poly], fill: '+' }]
        if (crossesItself(area.poly)) {
          return {
            answer: bigLine(headline(Number.NaN, polygon.perimeter)),
            details: verdict(
              'Los lados se cruzan o se tocan: la fórmula del zapato solo da el área de un polígono simple. Revisa el orden de los vértices.',
              false,
            ),
          }
        }
        return {
          answer: bigLine(headline(polygon.area, polygon.perimeter)),
          details: [
            tgSection(
              'Fórmula del zapato (Gauss)',
              tgLatex(ctx, polygon.latex, true),
              polygon.signed > 0 && tgNote('Recorrido antihorario (área con signo positiva).'),
              polygon.signed < 0 &&
                tgNote('Recorrido horario (área con signo negativa: se toma el valor absoluto).'),
            ),
            tgSection(
              'Productos cruzados',
              tgTable(
                ['i', 'xᵢ·yᵢ₊₁ − xᵢ₊₁·yᵢ'],
                polygon.terms.map((term, i) => [i + 1, writeNumber(term, { atMost: 4 }).text]),
              ),
            ),
            tgLatexTable(ctx, [['Centroide', pointLatex(polygon.centroid)]]),
          ],
        }
      },
    },
    sombreada: {
      form: () => catalogueForm('shaded', 'Plantilla', SHADED, area.svals),
      solve() {
        const { params, build } = SHADED[area.shaded]
        const shaded = build(readMeasures(area.svals, area.shaded, params))
        items = shaded.shapes
        return {
          answer: bigLine(`Área sombreada = ${sixDecimals(shaded.area)}`),
          details: tgSection('Pasos', tgSteps(ctx, shaded.steps)),
        }
      },
    },
    compuesta: {
      form: () => compositeForm(area.comp, sheet.change),
      solve() {
        const composite = compositeArea(area.comp.map(readCompositeRow))
        items = composite.shapes
        return {
          answer: bigLine(`Área total = ${sixDecimals(composite.area)}`),
          details: [
            tgLatex(ctx, composite.latex, true),
            tgNote(
              'Se supone que cada figura restada queda dentro de las sumadas y que no se solapan entre sí.',
            ),
          ],
        }
      },
    },
  }

  const form = stack(modes[area.mode].form())
  return sheet.tab({
    crumb: 'Geometría plana › áreas y perímetros',
    form: [
      tgSegmented('Modo', MODES, area.mode, (mode) => {
        tgFill(form, modes[mode].form())
        sheet.change({ mode })
      }),
      form,
    ],
    views: [plane],
    menu: () => [
      sheet.choices(
        'Modo',
        MODES.map(([mode, label]) => [label, { mode }]),
      ),
      sheet.choices(
        'Figuras',
        optionsOf(FIGURES).map(([fig, name]) => [name, { mode: 'figura', fig }]),
      ),
      sheet.choices(
        'Áreas sombreadas',
        optionsOf(SHADED).map(([shaded, name]) => [name, { mode: 'sombreada', shaded }]),
      ),
    ],
  })
}

const headline = (area: number, perimeter: number) =>
  `A = ${sixDecimals(area)}   ·   P = ${sixDecimals(perimeter)}`
