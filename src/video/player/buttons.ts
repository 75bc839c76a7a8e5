import { type IconNode, iconButton, showOn } from '../../shell/ui/icons.ts'

/** One of the player's icon buttons. `show` may be called at every frame: it touches the page only for a change. */
export function playerButton(className: string, icon: IconNode, title: string, onClick: () => void) {
  const el = iconButton(icon, title, { className: `vt-btn ${className}` })
  el.addEventListener('click', onClick)
  let shown = icon
  return {
    el,
    show(next: IconNode, nextTitle = title, label = nextTitle) {
      if (next !== shown) showOn(el, next, nextTitle)
      shown = next
      if (el.ariaLabel !== label) el.ariaLabel = label
    },
    press: (isPressed: boolean) => el.setAttribute('aria-pressed', String(isPressed)),
  }
}
