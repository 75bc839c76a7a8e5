/*
 * Builds the toolbar on the device's body. Its layout, keypad and phone keyboard buttons read the
 * current settings at the click and ask the caller for the next state through the options; they
 * don't change their own look. That is done by the returned `show` methods, which the caller has
 * to call when a setting changes. The theme menu and the fullscreen button look after themselves.
 */
import { applyTheme, currentSettings, type Settings, THEMES } from '../settings.ts'
import { translate } from '../texts.ts'
import { ElementBuilder as h, hideElement } from '../ui/dom.ts'
import { isFullscreen, toggleFullscreen } from '../ui/fullscreen.ts'
import {
  type IconNode,
  iconButton,
  iconFullscreen,
  iconFullscreenExit,
  iconKeyboard,
  iconKeyboardHidden,
  iconKeypadCompact,
  iconKeypadFull,
  iconKeypadOff,
  iconLogo,
  iconManual,
  iconMonitor,
  iconPalette,
  iconPhone,
  iconSettings,
  showOn,
} from '../ui/icons.ts'
import { toast } from '../ui/toast.ts'

/**
 * The stored setting may be absent; this type leaves that case out, and the keypad button reads an
 * absent one as `full`.
 */
export type KeypadMode = NonNullable<Settings['kp']>

/** The keypad modes in the order of their button; the notice appears when one is chosen. */
export const KEYPAD_MODES: readonly { id: KeypadMode; name: string; notice: string; icon: IconNode }[] = [
  { id: 'full', name: 'Completo', notice: 'Teclado completo', icon: iconKeypadFull },
  { id: 'compact', name: 'Compacto', notice: 'Teclado compacto', icon: iconKeypadCompact },
  {
    id: 'off',
    name: 'Oculto',
    notice: 'Teclado oculto: usa el teclado táctil para escribir',
    icon: iconKeypadOff,
  },
]

/**
 * What the buttons ask for. `setOsKeyboard`, `setLayout` and `setKeypadMode` get the state wanted,
 * not the present one.
 */
export interface DeviceToolsOptions {
  setLayout(layout: Settings['layout']): void
  setKeypadMode(mode: KeypadMode): void
  setOsKeyboard(flag: boolean): void
  openSettings(): void
  openManual(): void
  openVideo(): void
}

/** The buttons on the device's body: how it looks, what explains it, and how one types on it. */
export function createDeviceTools(options: DeviceToolsOptions) {
  const tool = (icon: IconNode, title: string, onclick: () => void, className = '') => {
    const button = iconButton(icon, title, { className })
    button.addEventListener('click', onclick)
    return button
  }
  // Works from the setting at the time of the click. With none stored, `full` is assumed, so the
  // first click asks for `compact`.
  const keypad = tool(iconKeypadFull, 'Teclado', () =>
    options.setKeypadMode(modeAfter(currentSettings().kp ?? 'full').id),
  )
  const osKeyboard = tool(
    iconKeyboard,
    'Teclado del celular',
    () => options.setOsKeyboard(!currentSettings().osKeyboard),
    'dev-os-keyboard',
  )
  // Any layout but `desktop` leads to `desktop`, so an unset one does too.
  const layout = tool(
    iconMonitor,
    translate('shell.toDesktop'),
    () => options.setLayout(currentSettings().layout === 'desktop' ? 'handheld' : 'desktop'),
    'dev-layout',
  )

  const el = h(
    '.dev-tools',
    { role: 'toolbar', 'aria-label': translate('shell.tools') },
    ...createThemeMenu(),
    tool(iconManual, 'Manual de usuario y derechos de autor', options.openManual),
    tool(iconLogo, 'Video tutorial: cómo usar Tavelo CAS', options.openVideo),
    tool(iconSettings, translate('shell.settings'), options.openSettings),
    keypad,
    osKeyboard,
    layout,
    createFullscreenButton(),
  )
  // A click leaves the focus to the formula, or to the tiles, so that typing goes on there.
  el.addEventListener('mousedown', (event) => event.preventDefault())

  return {
    el,
    // The title names the present mode and what a tap brings: for `compact` it reads "Teclado
    // compacto · tocar: oculto". The mode must be one of `KEYPAD_MODES`, since the search result
    // is used unchecked.
    showKeypad(mode: KeypadMode) {
      const { name, icon } = KEYPAD_MODES.find(({ id }) => id === mode)!
      const next = modeAfter(mode).name.toLowerCase()
      showOn(keypad, icon, `Teclado ${name.toLowerCase()} · tocar: ${next}`)
    },
    showOsKeyboard(flag: boolean) {
      const title = flag
        ? 'El teclado del celular se abre en las fórmulas · tocar: no abrirlo'
        : 'El teclado del celular no se abre en las fórmulas · tocar: abrirlo'
      showOn(osKeyboard, flag ? iconKeyboard : iconKeyboardHidden, title)
      osKeyboard.setAttribute('aria-pressed', String(flag))
    },
    // Icon and title stand for the layout a click leads to, not for the current one.
    showLayout(current: Settings['layout']) {
      if (current === 'desktop') showOn(layout, iconPhone, translate('shell.toHandheld'))
      else showOn(layout, iconMonitor, translate('shell.toDesktop'))
    },
  }
}

/**
 * The remainder closes the circle: `off` has index 2, and (2 + 1) % 3 = 0 gives `full` again.
 */
function modeAfter(mode: KeypadMode) {
  const index = KEYPAD_MODES.findIndex(({ id }) => id === mode)
  return KEYPAD_MODES[(index + 1) % KEYPAD_MODES.length]!
}

/**
 * Returns the button and its menu as a pair, which the toolbar spreads into its children as
 * neighbours. Whether the menu is open is read from `menu.hidden`; no second flag is kept.
 */
function createThemeMenu(): [HTMLElement, HTMLElement] {
  const items = THEMES.map(({ id, name }) => {
    const choose = () => {
      applyTheme(id)
      close()
    }
    return h(
      'button',
      { type: 'button', role: 'menuitemradio', dataset: { theme: id }, onclick: choose },
      name,
    )
  })
  const menu = h('.dev-menu', { role: 'menu', 'aria-label': translate('shell.theme'), hidden: true }, items)
  const button = iconButton(iconPalette, translate('shell.theme'), { className: '' })
  button.id = 'theme-button'
  button.ariaHasPopup = 'menu'
  button.ariaExpanded = 'false'
  let focusedBefore: Element | null = null
  button.addEventListener('click', () => (menu.hidden ? open() : close()))

  // The mark on the current theme is worked out at each opening, so a theme changed elsewhere in
  // the meantime is shown rightly.
  function open() {
    // Must be read before an item takes the focus. As the toolbar cancels `mousedown`, a mouse
    // click on the button leaves the formula focused, and that is what gets remembered.
    focusedBefore = document.activeElement
    menu.hidden = false
    button.ariaExpanded = 'true'
    const { theme } = currentSettings()
    for (const item of items) item.ariaChecked = String(item.dataset.theme === theme)
    // If no item matches the stored theme, the first takes the focus, so the arrow keys have a
    // place to start from.
    const current = items.find((item) => item.dataset.theme === theme) ?? items[0]
    current?.focus()
  }

  function close() {
    hideElement(menu)
    button.ariaExpanded = 'false'
    // Gives the focus back to where it was before opening, also after a theme has been chosen.
    if (focusedBefore instanceof HTMLElement) focusedBefore.focus()
  }

  menu.addEventListener('keydown', (event) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (event.key === 'Escape') close()
    else if (step) {
      const at = items.indexOf(document.activeElement as HTMLButtonElement)
      // Adding the length keeps the index from going negative. With four items, up from the first
      // gives (0 - 1 + 4) % 4 = 3, the last, and down from the last gives 0.
      items[(at + step + items.length) % items.length]!.focus()
    } else return
    // Keys used by the menu stop here, so listeners further up don't act on them as well; others
    // have already returned and pass on untouched.
    event.preventDefault()
    event.stopPropagation()
  })
  // A press elsewhere closes the menu. The button is left out because its own click toggles:
  // closed here first, the menu could be opened again by that click.
  document.addEventListener('pointerdown', ({ target }) => {
    if (!menu.hidden && !menu.contains(target as Node) && !button.contains(target as Node)) close()
  })
  return [button, menu]
}

function createFullscreenButton(): HTMLElement {
  const button = iconButton(iconFullscreen, translate('shell.fullscreen'), { className: '' })
  button.addEventListener('click', async () => {
    if (!(await toggleFullscreen(document.documentElement))) toast(translate('shell.fullscreenNA'))
  })
  // The look follows the document's event, not the click, so it is also right when fullscreen is
  // left with Escape. The prefixed name is for WebKit browsers that lack the standard one.
  for (const type of ['fullscreenchange', 'webkitfullscreenchange']) {
    document.addEventListener(type, () =>
      isFullscreen()
        ? showOn(button, iconFullscreenExit, translate('shell.fullscreenExit'))
        : showOn(button, iconFullscreen, translate('shell.fullscreen')),
    )
  }
  return button
}
