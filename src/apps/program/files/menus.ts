/*
 * Builds the app's lists and prompts, and turns each choice into a change to the stored programs.
 * Entries that produce or pick a program end in `open`, which loads it into the editor or says
 * that there was no room; renaming keeps the text and only reports the change. Dialogs go through
 * `setOverlay`, so the host holds the one on view. Deleting also writes to `removals`, which
 * `undoRemoval` reads to decide whether an undo means a deleted program or the typed text.
 */
import { chooseTextFile, downloadBlob } from '../../../kit/download.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { ProgramTab } from '../panes.ts'
import { type Dialog, type ListItem, ProgramConfirm, ProgramListOverlay, ProgramPrompt } from './dialogs.ts'
import { PY_EXAMPLES } from './examples.ts'
import type { ProgramFile, ProgramFiles } from './files.ts'

export const NO_ROOM = 'No cabe: tus programas ocupan ya el máximo (1 MB). Exporta y borra alguno.'

interface MenuHost {
  files: ProgramFiles
  toast: AppContext['toast']
  /**
   * Null takes the dialog away, which is what `onClose` passes.
   */
  setOverlay(dialog: Dialog | null): void
  /** Puts the current file into the editor and shows it. */
  openFile(): void
  /** How many steps could be taken back in it. */
  steps(): number
  onFilesChanged(): void
  onRun(): void
  onStop(): void
  setTab(tab: ProgramTab): void
}

/** The app's three lists, and what their entries do to the files. */
export function ProgramMenus({
  files,
  toast,
  setOverlay,
  openFile,
  steps,
  onFilesChanged,
  onRun,
  onStop,
  setTab,
}: MenuHost) {
  const onClose = () => setOverlay(null)
  /** After each program that was deleted: which one was open then, and how many steps it had. */
  const removals: { id: string; steps: number }[] = []
  const list = (title: string, items: ListItem[], start?: number) =>
    setOverlay(ProgramListOverlay({ title, items, start, onClose }))
  const ask = (title: string, label: string, value: string, onAccept: (name: string) => void) =>
    setOverlay(ProgramPrompt({ title, label, value, onAccept, onClose }))

  /** Opens a file that was just made or chosen, or tells that it found no room. */
  function open(file: ProgramFile | null, verb?: string): boolean {
    // `openFile` gets no argument, so the call that produced `file` must already have made it the
    // current one.
    if (file) openFile()
    if (!file) toast(NO_ROOM, 'error')
    else if (verb) toast(`${verb} ${file.name}`, 'ok')
    return Boolean(file)
  }

  const newFile = () =>
    ask('Nuevo programa', 'Nombre del archivo', 'programa.py', (name) => open(files.create(name)))

  function rename() {
    const { id, name } = files.current()
    // The id is read before the prompt opens, so the new name goes to the file that was current
    // then.
    ask('Renombrar', 'Nuevo nombre', name, (name) => {
      files.rename(id, name)
      onFilesChanged()
    })
  }

  function remove() {
    const { id, name } = files.current()
    function onAccept() {
      // `remove` hands back the program that takes the deleted one's place. It must be opened
      // before `steps()` is read below, because the count has to belong to that program and not to
      // the deleted one.
      open(files.remove(id))
      removals.push({ id: files.current().id, steps: steps() })
      toast('Programa borrado')
    }
    const message = `¿Borrar «${name}»? Vuelve con «deshacer».`
    setOverlay(ProgramConfirm({ title: 'Borrar programa', message, accept: 'Borrar', onAccept, onClose }))
  }

  async function importPy() {
    try {
      const chosen = await chooseTextFile('.py,.txt,text/x-python,text/plain', 1)
      // Without a chosen file nothing happens and nothing is said.
      if (chosen) open(files.create(chosen.name, chosen.text), 'Importado')
    } catch (error) {
      toast((error as Error).message, 'error')
    }
  }

  function exportPy() {
    const { name, code } = files.current()
    downloadBlob(new Blob([code], { type: 'text/x-python' }), name)
  }

  function openFiles() {
    const current = files.current()
    const actions = [
      { label: 'Nuevo programa…', run: newFile },
      { label: 'Renombrar…', hint: current.name, run: rename },
      { label: 'Duplicar', run: () => open(files.duplicate(current.id), 'Creado') },
      { label: 'Borrar…', run: remove },
      { label: 'Importar .py…', run: importPy },
      { label: 'Exportar .py', hint: current.name, run: exportPy },
    ]
    // Only the first program carries the heading. The line count is the number of line breaks plus
    // one, so an empty program shows 1.
    const own = files.list().map(({ id, name, code }, at) => ({
      label: id === current.id ? `● ${name}` : name,
      hint: `${code.split('\n').length} líneas`,
      under: at ? undefined : 'Mis programas',
      run: () => open(files.select(id)),
    }))
    // The list opens on the current program: with six actions before them, the third program has
    // index 6 + 2 = 8.
    const start = actions.length + files.list().findIndex(({ id }) => id === current.id)
    list('Archivos', [...actions, ...own], start)
  }

  function openExamples() {
    const items = PY_EXAMPLES.map(({ id, title, topic, code }) => ({
      label: title,
      hint: topic,
      // `open` returns false when there is no room, so the hint to run the example never follows
      // the error.
      run: () =>
        open(files.create(`${id}.py`, code)) && toast(`Ejemplo «${title}»: pulsa ▶ para ejecutarlo`, 'info'),
    }))
    list('Ejemplos', items)
  }

  function openAppMenu() {
    list('Programación', [
      { label: 'Ejecutar', hint: 'shift+enter · Ctrl+Enter · F5', run: onRun },
      { label: 'Detener', run: onStop },
      { label: 'Nuevo programa…', run: newFile },
      { label: 'Ejemplos…', run: openExamples },
      { label: 'Diagrama de flujo', run: () => setTab('flow') },
      { label: 'Exportar .py', run: exportPy },
      { label: 'Archivos…', run: openFiles },
      { label: 'Importar .py…', run: importPy },
      { label: 'Consola', run: () => setTab('console') },
    ])
  }

  /** A program from another app: the file that already holds it, or a new one. */
  function receive({ code = '', name = 'algoritmo.py' }) {
    // The texts must be identical, and the name plays no part: a message without code finds an
    // existing empty program before a new one is made.
    const same = files.list().find((file) => file.code === code)
    onClose()
    open(same ? files.select(same.id) : files.create(name, code), 'Abierto')
  }

  /** What «deshacer» does first: it brings back the program that was deleted last; false, when something was typed since. */
  function undoRemoval(): boolean {
    const last = removals.at(-1)
    if (!last || steps() > (last.id === files.current().id ? last.steps : 0)) return false
    const file = files.bringBack()
    // The entry is dropped only once its program is back, so a failed attempt can be repeated.
    if (file) removals.pop()
    return Boolean(file) && open(file, 'Recuperado')
  }

  return { openFiles, openExamples, openAppMenu, receive, undoRemoval }
}
