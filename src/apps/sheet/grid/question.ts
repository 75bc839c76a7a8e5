import { type AppMenu, createAppMenu } from '../../../kit/menu.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

export type Question = ReturnType<typeof createQuestion>

/** Asks before something is done, as a menu of two entries: the keypad cannot answer the browser's own dialog. */
export function createQuestion() {
  const el = h('.sh-question')
  let menu: AppMenu | undefined
  return {
    el,
    ask(title: string, label: string, run: () => void) {
      menu = createAppMenu(() => [{ label, run }, { label: 'Cancelar' }], { title })
      el.replaceChildren(menu.el)
      menu.open()
    },
    /** Takes every key until it is answered. */
    handleKey: (key: KeyEvent) => menu?.handleKey(key) ?? false,
    close: () => menu?.close(),
  }
}
