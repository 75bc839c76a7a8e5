import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import { tgButton, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { bindControls } from '../../kit/controls.ts'
import { setText } from '../../kit/readouts.ts'
import type { ChargesLab, Editor } from './editor.ts'
import { chargeName, SHOW_FIELDS } from './settings.ts'

/** What a tap on the plane does, and what the plane shows. */
export function createControls(lab: ChargesLab, editor: Editor, redraw: () => void) {
  const { settings } = lab
  const show = bindControls(SHOW_FIELDS, settings.show, lab.persist)
  const remove = tgButton('', () => editor.remove(editor.selected()))
  lab.watch(() => {
    const at = settings.list.findIndex(({ id }) => id === settings.sel)
    // It keeps its place: were it to come and go, the plane would move under the finger that selects a charge.
    remove.disabled = at < 0
    remove.title = `Borrar${at < 0 ? '' : ` ${chargeName(at)}`} (Supr)`
    setText(remove, remove.title)
  })
  const size = unsaid(lab.slider('addQ', '|q| nueva', redraw, (q) => `${formatDecimal(q)} ${settings.unit}`))
  return {
    tools: [
      tgRow(unsaid(lab.segmented('tool', 'Herramienta', redraw))),
      lab.showWhen(() => settings.tool !== 'move', tgRow(size)),
    ],
    options: [
      tgRow(lab.checkbox('snap', 'Imán a la cuadrícula', redraw), remove),
      tgRow(
        show.checkbox('lines', 'Líneas de campo', redraw),
        show.checkbox('equi', 'Equipotenciales', redraw),
        unsaid(show.select('map', 'Mapa', redraw)),
        unsaid(lab.slider('density', 'líneas por carga', redraw)),
      ),
      tgRow(
        show.checkbox('parts', 'Campo de cada carga', redraw),
        show.checkbox('chain', 'Suma punta con cola', redraw),
        show.checkbox('comps', 'Componentes de E', redraw),
        show.checkbox('force', 'Fuerza F = q₀E', redraw),
      ),
    ],
    toggleLines() {
      show.assign({ lines: !settings.show.lines })
      redraw()
    },
  }
}
