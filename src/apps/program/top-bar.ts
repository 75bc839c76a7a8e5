/*
 * Builds the elements of the app's top bar and returns them with functions that show the state of
 * Python, of Jedi and of the open file. The buttons just call the handlers given at creation, and
 * the bar changes when its owner reports a new state.
 */
import { FolderOpen } from 'lucide'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import {
  type IconNode,
  iconButton,
  iconExamples,
  iconMenu,
  iconPlay,
  iconStop,
} from '../../shell/ui/icons.ts'
import type { IntelInfo } from './intel/client.ts'
import type { RunnerStatus } from './runner/client.ts'

const PYTHON_STATUS_TEXTS: Record<RunnerStatus, string> = {
  idle: 'Python en espera',
  loading: 'Cargando Python…',
  ready: 'Python listo',
  running: 'Ejecutando…',
  error: 'Python no disponible',
}

const JEDI_TITLE = 'Autocompletado (Jedi)'

/** How the two Pythons are, which file is open, and the app's buttons. */
export function createTopBar(on: Record<'run' | 'stop' | 'files' | 'examples' | 'menu', () => void>) {
  const button = (icon: IconNode, title: string, onclick: () => void, className?: string) =>
    Object.assign(iconButton(icon, title, { className }), { onclick })
  const pythonText = h('span')
  const python = h('span.py-chip.py-status', { role: 'status' }, pythonText)
  const jedi = h('span.py-chip', { title: JEDI_TITLE }, 'Jedi')
  const file = h('button.py-file', { type: 'button', onclick: on.files })
  const run = button(iconPlay, 'Ejecutar (Ctrl+Enter, F5, shift+enter)', on.run, 'btn icon primary')
  const stop = button(iconStop, 'Detener', on.stop)
  stop.classList.add('py-stop')
  const lists = [
    button(FolderOpen, 'Archivos', on.files),
    button(iconExamples, 'Ejemplos', on.examples),
    button(iconMenu, 'Menú (tecla menu)', on.menu),
  ]

  function showPython(status: RunnerStatus, message?: string) {
    python.dataset.status = status
    // A message takes the place of the fixed text only while loading. With 'error' the chip keeps
    // `Python no disponible`, whatever the message says.
    python.title = pythonText.textContent = (status === 'loading' && message) || PYTHON_STATUS_TEXTS[status]
    // Run stays enabled while Python loads, since a run started then waits for it.
    run.disabled = status === 'running'
    stop.disabled = status !== 'running'
  }
  // Sets the chip and disables stop before any status has been reported.
  showPython('idle')

  return {
    els: [python, h('.py-bar', {}, jedi, file, run, stop, lists)],
    showPython,
    showJedi(status: string, message?: string, info?: IntelInfo) {
      jedi.dataset.status = status
      // Without pyflakes the title speaks of syntax alone. With no info this text goes unused, and
      // the message or the fixed title is shown.
      const checks = info?.pyflakes ? ' con pyflakes' : ': sintaxis'
      jedi.title = info ? `Autocompletado: Jedi ${info.jedi} · diagnóstico${checks}` : (message ?? JEDI_TITLE)
    },
    showFile(name: string) {
      file.textContent = name
      file.title = `Archivos · ${name}`
    },
  }
}
