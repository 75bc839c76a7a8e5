import { finiteNumbers } from '../../../domain/statistics/lists.ts'
import {
  type Children,
  choiceList,
  labelled,
  type Option,
  optionElements,
  textButton,
  textInput,
} from '../../../kit/frames/controls.ts'
import { goTo } from '../../../kit/frames/focus.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  type DataLists,
  frequenciesOf,
  type ListName,
  listLabel,
  namedLists,
  STATS_LISTS,
  sizedList,
} from '../data/lists.ts'
import { type StatsState, shownPair } from '../state.ts'

/** Controls that write into a record of settings. */

export type OptionGroup = readonly [label: string, options: readonly Option[]]

export function listOptions(data: DataLists, withNone = false): Option[] {
  const options = STATS_LISTS.map((name): Option => [name, listLabel(data, name)])
  return withNone ? [['', '— ninguna —'], ...options] : options
}

/** For a sample, which counts its values by their frequencies. */
export const sampleOptions = (data: DataLists) =>
  STATS_LISTS.map((name): Option => {
    const weights = frequenciesOf(data, name)
    return [name, listLabel(data, name) + (weights ? ` (frec. ${weights})` : '')]
  })

/** `name` is the accessible one, where the label is too short to be that. */
export function boundSelect<Key extends string>(
  label: string,
  settings: Record<NoInfer<Key>, unknown>,
  key: Key,
  options: readonly Option[],
  onChange: () => void,
  name = label,
): HTMLLabelElement {
  const select = choiceList(name, options, String(settings[key] ?? ''), { class: 'sta-in' })
  select.addEventListener('change', () => {
    settings[key] = typeof settings[key] === 'number' ? Number(select.value) : select.value
    onChange()
  })
  const el = labelled(label, select)
  el.dataset.setting = key
  el.classList.toggle(
    'sta-long',
    options.some(([, text]) => text.length > 20),
  )
  return el
}

/** The lists that are x and y. */
export function pairSelects(
  state: StatsState,
  pair: StatsState['reg'] | StatsState['charts'],
  onChange: () => void,
) {
  const shown = shownPair(state, pair)
  return (['x', 'y'] as const).map((key) => {
    const choose = () => {
      Object.assign(pair, shown)
      onChange()
    }
    const label = key.toUpperCase()
    const select = boundSelect(label, shown, key, listOptions(state), choose, `Lista ${label}`)
    return saidAs(select, { value: () => sizedList({ ...state, frequencies: {} }, shown[key]) })
  })
}

/** A selector as wide as its form; a group without a label stands loose. */
export function groupedSelect(
  label: string,
  groups: readonly OptionGroup[],
  current: string,
  onChange: (value: string) => void,
): HTMLElement {
  const select = h(
    'select.field.sta-in',
    { 'aria-label': label },
    groups.flatMap<Node>(([name, options]) => {
      const elements = optionElements(options, current)
      return name ? [h('optgroup', { label: name }, elements)] : elements
    }),
  )
  select.addEventListener('change', () => onChange(select.value))
  return wideLabelled(label, select)
}

export interface InputOptions {
  name?: string
  placeholder?: string
  title?: string
  /** It takes words or formulas, and is as wide as its form. */
  text?: boolean
  /** The value is taken when the edit ends, not at each key. */
  whenDone?: boolean
  /** Makes it a text area. */
  rows?: number
}

export function boundInput<Key extends string | number>(
  label: string,
  settings: Record<NoInfer<Key>, unknown>,
  key: Key,
  onChange: () => void,
  { name = label, placeholder, title, text = false, whenDone = false, rows }: InputOptions = {},
): HTMLElement {
  const input = textInput(name, settings[key], {
    class: 'sta-in',
    placeholder,
    title,
    maxlength: 2000,
    inputmode: !(text || rows) && 'decimal',
    rows,
  })
  input.addEventListener(whenDone ? 'change' : 'input', () => {
    settings[key] = input.value
    onChange()
  })
  return label ? wideLabelled(label, input, text) : input
}

/** One toggle for each list; the setting holds the chosen names, as "L1,L3". */
export function listChips<Key extends string>(
  label: string,
  data: DataLists,
  settings: Record<NoInfer<Key>, unknown>,
  key: Key,
  onChange: () => void,
  offered: readonly ListName[] = STATS_LISTS,
): HTMLElement {
  const isChosen = (name: ListName) => namedLists(String(settings[key])).includes(name)
  const chips = offered.map((name) => {
    const count = finiteNumbers(data.lists[name]).length
    const chip = h(
      'button.chip',
      { type: 'button', title: `${name}: ${count} datos`, 'aria-pressed': String(isChosen(name)) },
      listLabel(data, name),
    )
    chip.classList.toggle('is-empty', !count)
    chip.addEventListener('click', () => {
      settings[key] = STATS_LISTS.filter((other) => isChosen(other) !== (other === name)).join(',')
      chip.ariaPressed = String(isChosen(name))
      onChange()
    })
    return chip
  })
  return controlGroup(label, h('.row', {}, chips))
}

/** Several controls under one label, as wide as the form. */
export const controlGroup = (label: string, ...children: Children[]) =>
  h('.labelled.wide', { role: 'group', 'aria-label': label }, h('span', {}, label), ...children)

export function toolButton(label: string, onclick: () => void, title?: string, pressed?: boolean) {
  return textButton(label, onclick, { title, 'aria-pressed': pressed?.toString() })
}

/** Gives an element new children. The control that had the focus hands it to its successor. */
export function refill(element: HTMLElement, ...children: Children[]): void {
  const nameOf = (control: Element) =>
    control.ariaLabel || control.getAttribute('title') || control.textContent
  const focused = element.contains(document.activeElement) ? document.activeElement : null
  const wasWalked = focused?.hasAttribute('data-walked')
  // Leaving a field may tell of an edit, whose listener must not find the element half rebuilt.
  if (focused instanceof HTMLElement) focused.blur()
  element.replaceChildren(...h('div', {}, ...children).childNodes)
  if (!focused) return
  const successors = [...element.querySelectorAll<HTMLElement>(focused.localName)]
  const successor = successors.find((control) => nameOf(control) === nameOf(focused))
  if (successor && wasWalked) goTo(successor)
  else successor?.focus({ preventScroll: true })
}

function wideLabelled(label: string, control: HTMLElement, isWide = true): HTMLElement {
  const el = labelled(label, control)
  el.classList.toggle('wide', isWide)
  return el
}
