/*
 * Builds the tab in which a solid is chosen, its measures are entered and its volume, areas and 3D
 * drawing are shown. The chosen solid and its values live in `api.state.sol`. On a calculation,
 * the sheet's callback reads the measures, lets the catalogue's `build` work out results and mesh,
 * hands the mesh to the viewer and returns notes, answer and details. The form and the menu change
 * the same state, and the fields are filled again when another solid is picked.
 */
import { valueText } from '../../../engines/text/write-number.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tg3dButton,
  tgFill,
  tgLatex,
  tgNote,
  tgRow,
  tgSection,
  tgSelect,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import { createMiniViewer3D } from '../../../kit/viewer3d/viewer3d.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { showIn3d } from '../screen/hand-over.ts'
import {
  extraSection,
  measureFields,
  measureNotes,
  readMeasures,
  unitsOf,
  workedSection,
} from '../screen/measure-fields.ts'
import { formUnder, stack } from '../screen/sheet.ts'
import { SOLIDS } from '../solids/catalogue.ts'
import { countParts } from '../solids/meshes.ts'
import { PLATONIC } from '../solids/polyhedra.ts'
import type { GeometryApi } from '../state.ts'

export function createSolidsTab(api: GeometryApi): TgTab {
  const { sol } = api.state
  const viewer = createMiniViewer3D({ label: 'Sólido en 3D' })

  const sheet = createSheet(api, sol, () => {
    // Clears the drawing first: if reading or building throws, no earlier solid stays beside the
    // new input.
    viewer.setLayers([])
    const { params, build } = SOLIDS[sol.id]
    const measures = readMeasures(sol.vals, sol.id, params)
    const { volume, lateral, total, extra, mesh, look, plot3d } = build(measures)
    // The viewer's vertical is y.
    viewer.setLayers([
      { v: mesh.v.map(([x, y, z]) => [x, z, -y]), f: mesh.f, alpha: 0.55, edges: look !== 'smooth' },
    ])
    const { faces, vertices, edges } = countParts(mesh)
    // A mesh counted as 6 faces, 8 vertices and 12 edges, as in a cube, gives 6 + 8 - 12 = 2.
    const euler = `C + V - A = ${faces} + ${vertices} - ${edges} = ${faces + vertices - edges}`
    const units = unitsOf(sol.vals, sol.id, params)
    const rows = [
      ['Volumen', volume, units.volume],
      ['Área lateral', lateral, units.area],
      [lateral ? 'Área total' : 'Área de la superficie', total, units.area],
    ] as const
    return {
      notes: measureNotes(sol.vals, sol.id, params),
      // A solid without a lateral area has nothing in that row, so the row is dropped and the
      // total is labelled as the surface.
      answer: () =>
        tgTable(
          ['Magnitud', 'Valor'],
          rows.flatMap(([label, worked, unit]) => (worked ? [[label, valueText(worked[0], 6) + unit]] : [])),
        ),
      details: (ctx) => [
        workedSection(ctx, 'Volumen', 'V', volume),
        lateral && workedSection(ctx, 'Área lateral', 'A_L', lateral),
        lateral ? workedSection(ctx, 'Área total', 'A_T', total) : workedSection(ctx, 'Área', 'A', total),
        extraSection(ctx, extra),
        look === 'faceted' &&
          tgSection('Relación de Euler (contada en el dibujo)', tgLatex(ctx, euler, true)),
        tgRow(
          tg3dButton(() =>
            showIn3d(
              api.ctx,
              plot3d.map((expr) => ({ expr })),
              mesh.v,
            ),
          ),
        ),
      ],
    }
  })

  // Copies the values, so the other solids' measures are kept; spreading a `poliedro` that is
  // still undefined adds nothing.
  const withKind = (tipo: string) => ({ ...sol.vals, poliedro: { ...sol.vals.poliedro, tipo } })
  const fields = h('.geo-inline')
  function showFields() {
    // `tipo` is picked from a list, not typed, so it leaves the measures and returns as a select
    // in front.
    const params = SOLIDS[sol.id].params.filter(([key]) => key !== 'tipo')
    const kind = sol.id === 'poliedro' && (sol.vals.poliedro?.tipo ?? FIRST_KIND)
    const measures = measureFields(sol.vals, sol.id, params, sheet.change)
    if (kind) measures.unshift(tgSelect('Tipo', KINDS, kind, (tipo) => setKind(tipo)))
    tgFill(fields, measures)
  }
  function setKind(tipo: string) {
    Object.assign(sol.vals, withKind(tipo))
    sheet.change()
  }

  return sheet.tab({
    form: formUnder(
      'Geometría del espacio › volúmenes y áreas',
      tgRow(sheet.select('id', 'Sólido', optionsOf(SOLIDS), showFields), fields),
    ),
    views: [viewer],
    figure: stack(viewer.el, tgNote('Arrastra para girar; rueda o pellizco para acercar.')),
    menu: () => [
      sheet.options('Sólidos', optionsOf(SOLIDS), (id) => ({ id })),
      sheet.options('Poliedros regulares', KINDS, (tipo) => ({ id: 'poliedro', vals: withKind(tipo) })),
    ],
  })
}

const FIRST_KIND = String(SOLIDS.poliedro.params.find(([key]) => key === 'tipo')![2])
/**
 * Keys are positions counted from 1, so a new order in `PLATONIC` changes the name that a stored
 * `tipo` shows.
 */
const KINDS = PLATONIC.map(({ name }, i) => [String(i + 1), name] as const)
