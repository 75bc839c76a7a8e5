/*
 * Builds the submenu that manages the stored programs and carries out its commands. To create,
 * duplicate, open or remove, it asks the library in `editor.programs` first and then loads the
 * entry that comes back; renaming goes through `tryChange` instead, so that a refusal shows in the
 * prompt.
 */
import type { MenuItem } from '../../../kit/menu.ts'
import type { BlockEditor } from '../editor/editor.ts'
import { MAX_PROGRAMS, type ProgramEntry } from '../program/library.ts'
import { ConfirmDialog, PromptDialog } from './dialogs.ts'

export function programsMenuItems(editor: BlockEditor): MenuItem[] {
  const { programs, entry } = editor
  const openNew = (made: ProgramEntry | null, toDo: string) =>
    made
      ? open(editor, made)
      : editor.status(`Ya hay ${MAX_PROGRAMS} programas: borra alguno para ${toDo}.`, 'warn')
  return [
    { label: 'Nuevo programa', run: () => openNew(programs.create(), 'crear otro') },
    { label: 'Abrir…', run: () => choose(editor) },
    { label: 'Renombrar…', run: () => rename(editor) },
    { label: 'Duplicar', run: () => openNew(programs.duplicate(entry.id), 'duplicar') },
    { label: 'Borrar…', run: () => remove(editor) },
  ]
}

const nameOf = ({ prog }: ProgramEntry) => prog.nombre || 'sin nombre'

function open(editor: BlockEditor, entry: ProgramEntry) {
  editor.load(entry)
  editor.status(`Abierto «${nameOf(entry)}».`)
}

function choose(editor: BlockEditor) {
  const entries = editor.programs.list()
  editor.openList({
    title: `Programas (${entries.length})`,
    items: entries.map((entry) => ({
      label: `${nameOf(entry)}(${entry.prog.params.join(', ')})`,
      sub: timeSince(entry.updated),
      current: entry === editor.entry,
    })),
    // The index counts in the `entries` read when the list was opened, not in a fresh list, whose
    // order could differ.
    onPick: (index) => open(editor, editor.programs.select(entries[index]!.id)!),
  })
}

function rename(editor: BlockEditor) {
  const { id, prog } = editor.entry
  const title = 'Renombrar el programa'
  editor.openDialog((host, onClose) =>
    PromptDialog(host, {
      title,
      label: 'Nombre (letras, cifras y _; así se llama desde otros programas)',
      value: prog.nombre,
      onAccept: (name) => editor.tryChange(() => editor.programs.rename(id, name), { label: title }),
      onClose,
    }),
  )
}

function remove(editor: BlockEditor) {
  const { entry } = editor
  editor.openDialog((host, onClose) =>
    ConfirmDialog(host, {
      title: 'Borrar el programa',
      message: `¿Borrar «${nameOf(entry)}»? Vuelve con «deshacer».`,
      accept: 'Borrar',
      danger: true,
      onAccept() {
        // `remove` gives the entry to show next. The deleted one was captured before the dialog
        // opened, so its name can still be told below.
        editor.load(editor.programs.remove(entry.id))
        editor.status(`Borrado «${nameOf(entry)}».`)
      },
      onClose,
    }),
  )
}

/**
 * Units are rounded down: 90 minutes give 1 hour and 1800 give 1 day. A time in the future counts
 * as now.
 */
function timeSince(then: number): string {
  const minutes = (Date.now() - then) / 60_000
  if (minutes < 1) return 'ahora mismo'
  const ago = (count: number, unit: Intl.RelativeTimeFormatUnit) =>
    new Intl.RelativeTimeFormat('es').format(-Math.floor(count), unit)
  return minutes < 60
    ? ago(minutes, 'minute')
    : minutes < 1440
      ? ago(minutes / 60, 'hour')
      : ago(minutes / 1440, 'day')
}
