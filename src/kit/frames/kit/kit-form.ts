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
  type ReadField,
  type TextKey,
  textButton,
} from '../controls.ts'
import type { Block, Parts } from './blocks.ts'
import { drawBlocks } from './blocks-view.ts'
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
  { ctx, state, persist, symbolTarget }: KitTabContext<State>,
  sym: SymbolKind,
) {
  type Key = TextKey<State>
  const { bind, inputs, read, sync } = boundControls<State, Key>(state)
  const answers: (() => void)[] = []
  function written() {
    persist()
    for (const compare of answers) compare()
  }
  return {
    read,
    sync,
    field(
      key: Key,
      label: string,
      placeholder: string,
      options: { sym?: SymbolKind; rows?: number; words?: boolean } = {},
    ) {
      const { wrap, input } = kitField({ label, key, state, persist: written, placeholder, sym, ...options })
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
        written()
        onChange()
      })
    },
    symbols: (symbols: readonly string[]) => symbolBar(symbols, symbolTarget),
    fields: () => Object.values<Control>(inputs).filter(isTextField),
    /**
     * A place for results. `show` puts there what `answer` gives, or the message that it throws; before either, what
     * `notes` says of how the fields were read. It stands back while what it was made of is being changed.
     */
    output(answer: Answer<State>, notes?: () => Parts<Block>) {
      const el = h('.lgk-stack', { 'aria-live': 'polite' })
      const used = new Map<Key, unknown>()
      const asked = new Proxy(state, {
        get: (_, key) => used.set(key as Key, state[key as Key]) && state[key as Key],
      })
      answers.push(() => {
        el.toggleAttribute(
          'data-stale',
          [...used].some(([key, value]) => state[key] !== value),
        )
      })
      function show() {
        used.clear()
        el.removeAttribute('data-stale')
        clearFaults(el.closest('.lgk-split') ?? el)
        try {
          el.replaceChildren(
            ...drawBlocks(
              answer(asked, (key, reader) => read(key, () => reader(asked[key] as string))),
              ctx,
            ),
          )
        } catch (error) {
          showKitError(el, (error as Error).message)
        }
        if (notes) el.prepend(...drawBlocks(notes(), ctx))
      }
      return { el, show, showOnce: () => void (el.hasChildNodes() || show()) }
    },
  }
}
export type KitForm<State extends object> = ReturnType<typeof createKitForm<State>>
export type KitOutput = ReturnType<KitForm<object>['output']>

/**
 * What a tab computes from its fields. `read` hands a field's text to a reader, and marks the field when that refuses it.
 * It touches no screen.
 */
export type Answer<State> = (state: State, read: ReadField<State>) => Parts<Block>

/** What a tab does whose one output follows from its form. */
export const formBehaviour = (form: { fields(): TextField[]; sync(): void }, output: KitOutput) => ({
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

/** The usual tab: fields, the button that computes their one answer, as Enter does, and what else `controls` gives. */
export function formTab<State extends object>(
  context: KitTabContext<State>,
  sym: SymbolKind,
  answer: Answer<State>,
  controls: (form: KitForm<State>, button: (label: string) => HTMLElement) => Children[],
) {
  const form = createKitForm(context, sym)
  const output = form.output(answer)
  const button = (label: string) => kitButton(label, output.show, 'primary')
  return { el: kitSplit(controls(form, button), output.el), ...formBehaviour(form, output) }
}

export const kitButton = (label: string, onclick: () => void, look = '', title?: string) =>
  textButton(label, onclick, { class: look, title })
