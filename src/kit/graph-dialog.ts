import type { KeyEvent } from '../shell/keys/model.ts'
import { ElementBuilder as h, hideElement } from '../shell/ui/dom.ts'
import { type Children, dressed, optionsOf, segmentedControl } from './frames/controls.ts'
import { applyDpad } from './frames/d-pad.ts'
import { tgSlider } from './frames/tool-parts.ts'
import { dialogHead } from './graph-parts.ts'

/** The dialog for the looks of a graph, over its picture. What it shows is built at each opening. */
export function createStyleDialog(
  label: string,
  content: () => { subtitle: string; rows: Children[] },
  onToggle: (isOpen: boolean) => void,
) {
  const el = h('.graph-dialog', { role: 'dialog', 'aria-label': label, hidden: true })
  function show() {
    const { subtitle, rows } = content()
    el.replaceChildren(
      ...h('div', {}, dialogHead('Estilos', subtitle, 'Cerrar estilos', close), ...rows).childNodes,
    )
  }
  function open() {
    show()
    el.hidden = false
    onToggle(true)
  }
  function close() {
    if (el.hidden) return
    hideElement(el)
    onToggle(false)
  }

  // A change that was made here needs no new controls, and the one in use must keep its drag and its focus.
  let isOwnChange = false
  for (const type of ['click', 'input', 'change']) {
    el.addEventListener(type, () => (isOwnChange = true), true)
    el.addEventListener(type, () => (isOwnChange = false))
  }

  return {
    el,
    open,
    close,
    isOpen: () => !el.hidden,
    toggle: () => (el.hidden ? open() : close()),
    /** Something else has been selected or changed. */
    refresh: () => el.hidden || isOwnChange || show(),
    onKey(key: KeyEvent): boolean {
      if (el.hidden) return false
      if (key.action === 'esc') close()
      return key.action === 'esc' || applyDpad(el, key)
    },
  }
}

export const settingRow = (label: string, ...controls: (HTMLElement | string)[]) =>
  h('.graph-setting', {}, h('span', {}, label), controls)

export const choiceRow = <Key extends string>(
  label: string,
  titles: Record<Key, string>,
  current: Key,
  onPick: (key: Key) => void,
) => settingRow(label, segmentedControl(label, optionsOf(titles), current, onPick))

/** A range that ends at 1 is shown in per cent, any other in pixels. */
export function sliderRow(
  label: string,
  [min, max, step]: readonly [min: number, max: number, step: number],
  value: number,
  onChange: (value: number) => void,
) {
  const format = (number: number) => (max === 1 ? `${Math.round(100 * number)} %` : `${number} px`)
  const meant = (shown: number) => (max === 1 ? shown / 100 : shown)
  return dressed(tgSlider(label, value, min, max, step, onChange, format, meant), 'graph-setting')
}

/** A round button for each colour; `choose` gets the place of the one that is pressed. */
export function colorSwatches(colors: readonly string[], current: number, choose: (at: number) => void) {
  const options = colors.map((_, at) => [String(at), ''] as const)
  const look = ['graph-swatches', 'graph-swatch'] as const
  const el = segmentedControl('Color', options, String(current), (at) => choose(Number(at)), look)
  for (const [at, swatch] of el.querySelectorAll('button').entries()) {
    swatch.title = swatch.ariaLabel = `Color ${at + 1}`
    swatch.style.setProperty('--color', colors[at]!)
  }
  return el
}
