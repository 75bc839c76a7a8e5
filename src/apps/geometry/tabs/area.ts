/*
 * Runs the plane area tab: a catalogue figure, a free polygon, a shaded template or a composite.
 * The solver of the current mode turns the saved texts or vertices into written output and the
 * shapes to paint, and the plane frames and draws those shapes. The polygon can be edited from
 * both sides, by dragging its vertices or by typing them, and both paths store `poly` through the
 * sheet.
 */
import { placeLatex } from '../../../domain/geometry/coordinate-latex.ts'
import { pointsText, readPoints } from '../../../domain/geometry/read-numbers.ts'
import { namedText, valueText } from '../../../engines/text/write-number.ts'
import { type Children, optionsOf } from '../../../kit/frames/controls.ts'
import type { Output } from '../../../kit/frames/output.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tgFill,
  tgLatex,
  tgLatexTable,
  tgNote,
  tgRow,
  tgSection,
  tgSteps,
  tgTable,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { boundsAround } from '../../../kit/plot/painters/conic.ts'
import { createToolPlane, drawNamedDot } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { compositeArea, FIGURES } from '../plane/figures.ts'
import { crossesItself, MOST_VERTICES, shoelaceArea } from '../plane/polygon.ts'
import { SHADED } from '../plane/shaded.ts'
import type { ShapeItem } from '../plane/shapes.ts'
import {
  extraSection,
  measureFields,
  measureNotes,
  readMeasures,
  unitsOf,
  workedSection,
} from '../screen/measure-fields.ts'
import { paintShapes, snapped, vertexAt } from '../screen/painters.ts'
import { formUnder, verdict } from '../screen/sheet.ts'
import type { GeometryApi, GeometryState } from '../state.ts'
import { compositeForm, readComposite } from './area-composite.ts'

const MODES = optionsOf({
  figura: 'Figura',
  irregular: 'Polígono',
  sombreada: 'Sombreada',
  compuesta: 'Compuesta',
})

type Area = GeometryState['area']

export function createAreaTab(api: GeometryApi): TgTab {
  const { area } = api.state
  let items: ShapeItem[] = []
  // The shapes are emptied first, so when a solver throws on unreadable measures, the plane does
  // not go on showing the previous figure as if it were the answer.
  const sheet = createSheet(api, area, () => {
    items = []
    const output = SOLVERS[area.mode](area)
    items = output.items
    return output
  })
  // Outside the polygon mode the list is empty, so no vertex is drawn or can be grabbed, though
  // the polygon itself stays saved.
  const handles = () => (area.mode === 'irregular' ? area.poly : [])

  const plane = createToolPlane<number>({
    label: 'Figura a escala',
    style: area.style,
    onStyle: api.persist,
    // A shape is a list of outlines, and each outline a list of points; flattening gives the
    // points that the view must hold.
    bounds: () => boundsAround(items.flatMap(({ shape }) => shape.flat())),
    draw(canvas, vp, colors, { width, labels }) {
      paintShapes(canvas, vp, colors, items, width)
      for (const [i, vertex] of handles().entries())
        drawNamedDot(canvas, vp, colors, [labels ? `P${i + 1}` : '', vertex], {
          radius: 6,
          ink: colors.accent,
        })
    },
    hit: (px, py, vp) => vertexAt(vp, handles(), px, py),
    // Moves within the same quarter of a unit are dropped before they cost a calculation. `with`
    // makes a new list with one vertex replaced and leaves the old one untouched; the text field
    // is then rewritten from the stored list.
    onDrag(i, x, y) {
      const vertex = snapped(x, y, 0.25)
      if (vertex.join() === area.poly[i]!.join()) return
      sheet.change({ poly: area.poly.with(i, vertex) }, false, true)
      vertices.set(pointsText(area.poly))
    },
    // Letting go asks for one more calculation, with another flag than the changes made during the
    // drag.
    onDragEnd: () => sheet.compute(false),
  })

  const vertices = tgTextField('Vértices (x, y; …)', pointsText(area.poly), typeVertices, {
    wide: true,
    holds: 'points',
  })
  // A function declaration, so the field above can already refer to it.
  function typeVertices(text: string) {
    // An unreadable text becomes an empty list and so gets the message for too few vertices. Three
    // and MOST_VERTICES are both accepted; with any other number the stored polygon stays as it
    // was.
    const poly = readPoints(text) ?? []
    if (poly.length >= 3 && poly.length <= MOST_VERTICES) return sheet.change({ poly })
    const refusal =
      poly.length > MOST_VERTICES
        ? `Como mucho ${MOST_VERTICES} vértices.`
        : 'Escribe al menos tres vértices «x, y» separados por «;».'
    api.ctx.toast(refusal, 'error')
    return false
  }

  // Serves both catalogues. `key` names the field with the chosen id, and `typed` holds the texts
  // of that catalogue alone, so figures and templates do not share measures even under the same
  // id.
  function catalogueForm(
    key: 'fig' | 'shaded',
    label: string,
    catalogue: typeof FIGURES | typeof SHADED,
    typed: Area['vals'],
  ) {
    // This container stays in the row while its contents are replaced, so choosing another entry
    // leaves the select itself alone.
    const fields = h('.geo-inline')
    // Both catalogues have a `corona`, whose type serves here for every entry; with plain string
    // keys, `area[key]` can then index either catalogue.
    const entries: Record<string, (typeof FIGURES | typeof SHADED)['corona']> = catalogue
    // Reads the id when it is called, not when it is made, so it fills in the fields of the entry
    // chosen by then.
    const showFields = () =>
      tgFill(fields, measureFields(typed, area[key], entries[area[key]]!.params, sheet.change))
    return tgRow(
      sheet.select(key, label, optionsOf(entries as typeof FIGURES & typeof SHADED), showFields),
      fields,
    )
  }
  const forms: Record<Area['mode'], () => Children> = {
    figura: () => catalogueForm('fig', 'Figura', FIGURES, area.vals),
    irregular: () => [
      tgRow(vertices),
      tgNote(
        'Arrastra los vértices sobre el plano (se ajustan a cuartos de unidad). Orden: recorrido del contorno.',
      ),
    ],
    sombreada: () => catalogueForm('shaded', 'Plantilla', SHADED, area.svals),
    // The form has already changed the rows in place, so it calls `change` without arguments.
    compuesta: () => compositeForm(area.comp, sheet.change),
  }

  return sheet.tab({
    form: formUnder('Geometría plana › áreas y perímetros', sheet.modes('mode', 'Modo', MODES, forms)),
    views: [plane],
    // A menu entry sets the mode along with the figure; otherwise the choice could land in a mode
    // that is not on screen.
    menu: () => [
      sheet.options('Modo', MODES, (mode) => ({ mode })),
      sheet.options('Figuras', optionsOf(FIGURES), (fig) => ({ mode: 'figura', fig })),
      sheet.options('Áreas sombreadas', optionsOf(SHADED), (shaded) => ({ mode: 'sombreada', shaded })),
    ],
  })
}

/**
 * The solvers read the area state and change nothing in it. What they return as `items` is all
 * that the plane paints besides the polygon's handles.
 */
const SOLVERS: Record<Area['mode'], (area: Area) => Output & { items: ShapeItem[] }> = {
  // The texts are stored by figure id, so each figure finds its own measures again. The same texts
  // also give the units and the notes.
  figura({ fig, vals }) {
    const { params, build } = FIGURES[fig]
    const figure = build(readMeasures(vals, fig, params))
    return {
      items: [{ shape: figure.shape, fill: '+' }],
      title:
        headline(figure.area[0], figure.perimeter[0], unitsOf(vals, fig, params)) +
        (figure.approx ? ' (aprox.)' : ''),
      notes: measureNotes(vals, fig, params),
      details: (ctx) => [
        workedSection(ctx, 'Área', 'A', figure.area),
        workedSection(ctx, 'Perímetro', 'P', figure.perimeter),
        extraSection(ctx, figure.extra),
      ],
    }
  },
  irregular({ poly }) {
    const polygon = shoelaceArea(poly)
    const items: ShapeItem[] = [{ shape: [poly], fill: '+' }]
    // Crossing is tested first because a crossed outline can also have area 0: (0, 0), (2, 2), (2,
    // 0), (0, 2) gives −4 + 4, yet its vertices are not aligned.
    const fault = crossesItself(poly) ? CROSSING : !polygon.area && ALIGNED
    // The outline is still drawn, so that the wrong vertex can be found and dragged. The area is
    // passed as NaN, while the perimeter holds for these outlines too.
    if (fault) {
      return {
        items,
        title: headline(Number.NaN, polygon.perimeter),
        details: () => verdict(fault, false),
      }
    }
    return {
      items,
      title: headline(polygon.area, polygon.perimeter),
      // For the initial polygon the cross products are 0, 15, 21, 14 and 0: they add up to 50,
      // half of which is the area, 25. The positive sign means a counterclockwise path.
      details: (ctx) => [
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
            polygon.terms.map((term, i) => [i + 1, valueText(term)]),
          ),
        ),
        tgLatexTable(ctx, [['Centroide', placeLatex(polygon.centroid)]]),
      ],
    }
  },
  sombreada({ shaded, svals }) {
    const { params, build } = SHADED[shaded]
    const { area, steps, shapes } = build(readMeasures(svals, shaded, params))
    // Unlike the single figure, a template brings shapes with their own fill, so they are passed
    // on as they are.
    return {
      items: shapes,
      title: namedText('Área sombreada', area, 6) + unitsOf(svals, shaded, params).area,
      notes: measureNotes(svals, shaded, params),
      details: (ctx) => tgSection('Pasos', tgSteps(ctx, steps)),
    }
  },
  // The signed figures are summed: the initial rows give 24 − π ≈ 20.858. The notes come from
  // reading all rows together, and the title has no unit.
  compuesta({ comp }) {
    const { figures, notes } = readComposite(comp)
    const { area, latex, shapes } = compositeArea(figures)
    return {
      items: shapes,
      title: namedText('Área total', area, 6),
      notes,
      answer: (ctx) => tgLatex(ctx, latex, true),
      details: () =>
        tgNote('Se supone que cada figura restada queda dentro de las sumadas y que no se solapan entre sí.'),
    }
  },
}

const CROSSING =
  'Los lados se cruzan o se tocan: la fórmula del zapato solo da el área de un polígono simple. Revisa el orden de los vértices.'

const ALIGNED = 'Los vértices están alineados: no forman un polígono.'

/**
 * The units default to empty texts, for the polygon, whose coordinates carry none.
 */
const headline = (area: number, perimeter: number, units = { length: '', area: '' }) =>
  `${namedText('A', area, 6)}${units.area}   ·   ${namedText('P', perimeter, 6)}${units.length}`
