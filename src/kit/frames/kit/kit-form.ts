/** The usual tab of a kit frame: controls bound to the app's state, and places for what follows from them. */

import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { isTextField, type TextField } from '../../keys.ts'
import { clearFaults } from '../answer.ts'
import {
  boundControls,
  type Children,
  type Control,
  choiceList,
  type Option,
  type TextKey,
  textButton,
} from '../controls.ts'
import type { SymbolKind } from './key-symbols.ts'
import { kitField, showKitError, symbolBar } from './kit-parts.ts'

/** What an app gives to each of its tabs. */
export interface KitTabContext<State> {
  ctx: AppContext
  state: State
  persist(): void
  /** The frame's `target`. */
  symbolTarget(): TextField | null
}

/** Makes a tab's controls. Its fields are of the kind `sym`, unless one says otherwise. */
export function createKitForm<State extends object>(
  { state, persist, symbolTarget }: KitTabContext<State>,
  sym: SymbolKind,
) {
  type Key = TextKey<State>
  const { bind, inputs, read, sync } = boundControls<State, Key>(state)
  return {
    read,
    sync,
    field(
      key: Key,
      label: string,
      placeholder: string,
      options: { sym?: SymbolKind; rows?: number; words?: boolean } = {},
    ) {
      const { wrap, input } = kitField({ label, key, state, persist, placeholder, sym, ...options })
      inputs[key] = input
      return wrap
    },
    choice<Chosen extends Key>(
      key: Chosen,
      label: string,
      options: Option<State[Chosen] & string>[],
      onChange: () => void,
    ) {
      const list = choiceList(label, options, undefined, { class: 'lgk-sel' })
      return bind(key, list, () => {
        persist()
        onChange()
      })
    },
    symbols: (symbols: readonly string[]) => symbolBar(symbols, symbolTarget),
    fields: () => Object.values<Control>(inputs).filter(isTextField),
  }
}

/**
 * A place for results. `show` puts there what `build` gives, or the message that it throws; before either, what `notes` says
 * of how the fields were read.
 */
export function createKitOutput(build: () => Children[], notes?: () => Children[]) {
  const el = h('.lgk-stack', { 'aria-live': 'polite' })
  function show() {
    clearFaults(el.closest('.lgk-split') ?? el)
    try {
      el.replaceChildren(...h('div', {}, ...build()).childNodes)
    } catch (error) {
      showKitError(el, (error as Error).message)
    }
    if (notes) el.prepend(...h('div', {}, ...notes()).childNodes)
  }
  return { el, show, showOnce: () => void (el.hasChildNodes() || show()) }
}

/** What a tab does whose one output follows from its form. */
export const formBehaviour = (
  form: { fields(): TextField[]; sync(): void },
  output: ReturnType<typeof createKitOutput>,
) => ({
  fields: form.fields,
  run: output.show,
  onShow: output.showOnce,
  /** After values were set in the state. */
  load() {
    form.sync()
    output.show()
  },
})

/** The results stand beside the form where there is room, else under it. */
export const kitSplit = (form: Children[], ...results: HTMLElement[]) =>
  h('.lgk-split', {}, h('.lgk-stack', {}, ...form), h('.lgk-stack', {}, results))

export const kitButton = (label: string, onclick: () => void, look = '', title?: string) =>
  textButton(label, onclick, { class: look, title })

/** A line of symbols. */
export const kitCode = (text: string) => h('p.lgk-code', {}, text)
