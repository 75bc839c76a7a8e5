import type { KeyEvent } from '../keys/model.ts'
import { toast } from '../ui/toast.ts'
import { applyKeypadMode } from '../writing/phone-keyboard.ts'

/** The super keyboard as the device sees it: a panel over the keypad that is loaded when it is first opened. */
export function createSuperKeyboardHost(
  dock: HTMLElement,
  button: HTMLElement,
  onKey: (key: KeyEvent) => boolean,
) {
  let panel: { el: HTMLElement; isOpen(): boolean; toggle(): void; close(): void } | undefined
  let loading = false
  /** A second press while the panel loads takes the first one back. */
  let wanted = false

  // The field in use keeps the focus.
  button.addEventListener('mousedown', (event) => event.preventDefault())

  const showState = () => button.setAttribute('aria-pressed', String(panel?.isOpen() ?? wanted))

  async function load() {
    loading = true
    try {
      const { createSuperKeyboard } = await import('./panel.ts')
      panel = createSuperKeyboard(onKey)
      dock.append(panel.el)
      const follow = () => {
        showState()
        applyKeypadMode()
      }
      new MutationObserver(follow).observe(panel.el, { attributeFilter: ['hidden'] })
      if (wanted) panel.toggle()
    } catch (error) {
      console.error('[shell] súper teclado:', error)
      toast('No se pudo abrir el súper teclado.', 'error')
      wanted = false
    }
    loading = false
    showState()
  }

  function toggle() {
    if (panel) return panel.toggle()
    wanted = !wanted
    showState()
    if (!loading) load()
  }

  return {
    toggle,
    isOpen: () => panel?.isOpen() ?? wanted,
    close() {
      if (panel) panel.close()
      else if (wanted) toggle()
    },
  }
}

export type SuperKeyboardHost = ReturnType<typeof createSuperKeyboardHost>
