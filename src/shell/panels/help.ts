import '../../styles/panels.css'
import { appRegistry } from '../apps/registry.ts'
import type { OverlayHandle, OverlayStack } from '../overlays.ts'
import { translate } from '../texts.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import type { TutorialOptions } from './tutorial.ts'

/** A key or key combination, and what it does. */
type Shortcut = [keys: string, effect: string]

/** What an app's `help.ts` exports. */
export interface AppHelp {
  /** One paragraph: what the app is for. */
  summary: string
  tips?: string[]
  shortcuts?: Shortcut[]
}

export const GLOBAL_SHORTCUTS: Shortcut[] = [
  ['⌂', 'Vuelve a la biblioteca de apps. En un teclado físico, Alt + H.'],
  ['menu', 'Abre el menú de la app: elige con un número o con las flechas.'],
  ['esc', 'Cierra lo último que se abrió.'],
  ['tab', 'Pasa al campo o a la pestaña siguiente.'],
  ['shift, alpha', 'Una vez: para la tecla siguiente. Dos veces seguidas: hasta que lo quites.'],
  ['shift + menu', 'Catálogo de funciones, comandos y constantes.'],
  ['shift + alpha', 'Súper teclado, con todos los símbolos y plantillas.'],
  ['shift + ⌂', 'Ajustes, con el manual y esta ayuda.'],
  ['S⇔D', 'Cambia el resultado entre exacto y decimal.'],
  ['F1', 'Ayuda. Con el cursor dentro de una función, explica esa función.'],
]

/** Explains the open app, then what holds everywhere. */
export function openHelp(
  overlays: OverlayStack,
  app: string | null,
  help: AppHelp | undefined,
  openCatalog: () => void,
  openVideo: (options: TutorialOptions) => void,
): OverlayHandle {
  const name = app && (appRegistry.get(app)?.name.es ?? app)
  const title = help ? translate('help.title', { app: name }) : translate('help.general')
  const overlay = overlays.open({ title, className: 'ov-help', onKey: scrollWithArrows(() => overlay.body) })
  const leaveFor = (next: () => void) => ({
    type: 'button',
    onclick: () => {
      overlay.close()
      next()
    },
  })
  overlay.body.append(
    ...present(help && h('p', {}, help.summary)),
    ...present(
      help?.tips?.length &&
        h(
          'section',
          {},
          h('h3', {}, translate('help.tips')),
          h(
            'ul',
            {},
            help.tips.map((tip) => h('li', {}, tip)),
          ),
        ),
    ),
    ...present(help?.shortcuts?.length && shortcutTable(translate('help.shortcuts'), help.shortcuts)),
    shortcutTable('En toda la calculadora', GLOBAL_SHORTCUTS),
    h(
      '.row',
      {},
      h('button.btn.primary', leaveFor(openCatalog), translate('catalog.title')),
      h(
        'button.btn',
        leaveFor(() => openVideo(app ? { app } : {})),
        app ? 'Ver el capítulo de esta app en el video tutorial' : 'Video tutorial',
      ),
    ),
  )
  overlay.body.querySelector('button')?.focus({ preventScroll: true })
  overlay.body.scrollTop = 0
  return overlay
}

/** Reading panels scroll with up and down, where other panels move between controls. */
export function scrollWithArrows(content: () => HTMLElement) {
  return ({ action }: { action?: string }): boolean => {
    if (action !== 'up' && action !== 'down') return false
    const text = content()
    text.scrollBy({ top: text.clientHeight * (action === 'up' ? -0.6 : 0.6), behavior: 'smooth' })
    return true
  }
}

function shortcutTable(title: string, shortcuts: Shortcut[]) {
  const rows = shortcuts.map(([keys, effect]) =>
    h('tr', {}, h('th', { scope: 'row' }, h('kbd', {}, keys)), h('td', {}, effect)),
  )
  return h('section', {}, h('h3', {}, title), h('table.help-keys', {}, h('tbody', {}, rows)))
}

function present(element: HTMLElement | undefined | false | 0) {
  return element ? [element] : []
}
