/*
 * Assembles the tab of constants, materials and further tables behind one selector. A section is
 * built when it is first shown and its element is kept, so going back to it finds the same element
 * again. The chosen mode lives in the settings, which `show` reads at the start and after a
 * change.
 */
import './style.css'
import { REFERENCE_TABLES } from '../../../../domain/physics/reference-tables.ts'
import { tgNote, tgRow, tgSection, tgTable } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { defineTab } from '../../kit/lab.ts'
import { createConstants } from './constants.ts'
import { createMaterials } from './materials.ts'
import { formatSci } from './numbers.ts'
import { FIELDS } from './settings.ts'

export default defineTab('constantes y tablas', FIELDS, (lab) => {
  const builders = { const: createConstants, mat: createMaterials, more: createReferenceTables }
  const built: Partial<Record<keyof typeof builders, HTMLElement>> = {}
  const section = h('div')
  function show() {
    const { mode } = lab.settings
    // `??=` calls the builder once per mode; rebuilding at each switch would create the section's
    // controls anew.
    built[mode] ??= builders[mode](lab)
    section.replaceChildren(built[mode])
  }
  show()
  return {
    content: [tgRow(lab.segmented('mode', 'Sección', show)), section],
  }
})

function createReferenceTables(): HTMLElement {
  // The first entry of a row is the substance's name and the rest are numbers, which is why one
  // heading is put before those of `cols`.
  const sections = REFERENCE_TABLES.map(({ title, note, cols, rows }) =>
    tgSection(
      title,
      tgNote(note),
      tgTable(
        ['Sustancia', ...cols.map(([label, unit]) => h('span', {}, label, h('small', {}, unit)))],
        rows.map(([name, ...values]) => [name, ...values.map(formatSci)]),
      ),
    ),
  )
  return h('.ph-tbl.ph-more', {}, sections)
}
