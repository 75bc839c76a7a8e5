import type { MenuItem } from '../../../kit/menu.ts'
import { emptyBook } from '../book/workbook.ts'
import { type OfferedBook, SHEET_EXAMPLES } from '../ready-made/examples.ts'
import { LAB_TEMPLATES } from '../ready-made/templates.ts'
import type { Commands, GridParts } from './commands.ts'
import type { Transfers } from './transfers.ts'

export function gridMenu({ api, bar }: GridParts, commands: Commands, transfers: Transfers): MenuItem[] {
  /** What was being written counts as written. */
  const item = (label: string, run: () => unknown): MenuItem => ({
    label,
    run() {
      bar.commit()
      run()
    },
  })
  const offer = ({ name, prepare }: OfferedBook) => item(name, () => commands.load(name, prepare()))

  return [
    item('Deshacer', () => commands.undo() || api.ctx.toast('No hay nada que deshacer.')),
    item('Rehacer', () => commands.redo() || api.ctx.toast('No hay nada que rehacer.')),
    item('Copiar bloque', transfers.copy),
    item('Cortar bloque', () => transfers.copy(true)),
    item('Pegar', transfers.paste),
    item('Rellenar hacia abajo', commands.fillDown),
    item('Serie (progresión)', commands.fillSeries),
    item('Borrar bloque', commands.clear),
    item(
      api.state.sheet.decimalComma ? 'Mostrar decimales con punto' : 'Mostrar decimales con coma',
      commands.toggleDecimalComma,
    ),
    {
      label: 'Filas y columnas',
      children: [
        item('Insertar filas arriba', () => commands.shift('r', 1)),
        item('Eliminar las filas elegidas', () => commands.shift('r', -1)),
        item('Insertar columnas a la izquierda', () => commands.shift('c', 1)),
        item('Eliminar las columnas elegidas', () => commands.shift('c', -1)),
      ],
    },
    {
      label: 'Hojas',
      children: [
        item('Nueva hoja', commands.addSheet),
        item('Renombrar esta hoja', commands.renameSheet),
        item('Duplicar esta hoja', commands.duplicateSheet),
        item('Eliminar esta hoja', commands.deleteSheet),
        item('Vaciar esta hoja', commands.emptySheet),
      ],
    },
    { label: 'Plantillas de laboratorio', children: LAB_TEMPLATES.map(offer) },
    { label: 'Ejemplos', children: SHEET_EXAMPLES.map(offer) },
    item('Libro nuevo (vacío)', () => commands.load('libro nuevo', { book: emptyBook() })),
    item('Importar CSV…', transfers.importCsv),
    item('Exportar CSV para Excel', transfers.exportCsv),
    item('Copiar toda la hoja (valores)', transfers.copyValues),
    item('Copiar toda la hoja (fórmulas)', transfers.copyFormulas),
  ]
}
