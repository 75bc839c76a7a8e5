import {
  acceptCompletion,
  autocompletion,
  type Completion,
  type CompletionContext,
  type CompletionResult,
  completionStatus,
  insertBracket,
  insertCompletionText,
  pickedCompletion,
  selectedCompletion,
  setSelectedCompletion,
} from '@codemirror/autocomplete'
import { syntaxTree } from '@codemirror/language'
import { type EditorState, type Extension, StateEffect, StateField } from '@codemirror/state'
import {
  type EditorView,
  hoverTooltip,
  type Rect,
  showTooltip,
  type Tooltip,
  ViewPlugin,
} from '@codemirror/view'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { JediClient, Place, Signature } from '../intel/client.ts'

/** Jedi's types: what the user reads, and the editor's kind of completion. */
const PY_TYPE_NAMES: Record<string, [name: string, kind: string]> = {
  module: ['módulo', 'namespace'],
  class: ['clase', 'class'],
  instance: ['instancia', 'variable'],
  function: ['función', 'function'],
  param: ['parámetro', 'variable'],
  path: ['ruta', 'text'],
  keyword: ['palabra clave', 'keyword'],
  property: ['propiedad', 'property'],
  statement: ['variable', 'variable'],
}

/** Completion, the signature of the call being written, and help over a name. */
export function suggestions(intel: JediClient): Extension {
  return [
    autocompletion({
      override: [completionSource(intel)],
      activateOnTypingDelay: 40,
      // Enter ends the line that was written. A suggestion is taken by whoever has chosen it.
      selectOnOpen: false,
      interactionDelay: 0,
      icons: false,
      positionInfo,
    }),
    signatureHelp(intel),
    hoverTooltip(
      async ({ state }, at) => {
        const word = state.wordAt(at)
        const help = word && (await intel.request('hover', placeOf(state, word.from + 1)))
        if (!word || !help) return null
        const dom = note(help.header, help.doc, describe(help))
        return { pos: word.from, end: word.to, create: () => ({ dom }) }
      },
      { hoverTime: 450, hideOnChange: true },
    ),
  ]
}

/** What Tab does: it takes the chosen suggestion, or the first. False when none is shown. */
export function takeSuggestion(view: EditorView): boolean {
  if (completionStatus(view.state) !== 'active') return false
  if (selectedCompletion(view.state) === null) view.dispatch({ effects: setSelectedCompletion(0) })
  return acceptCompletion(view)
}

/** False when none was shown. */
export function closeSignature(view: EditorView): boolean {
  if (!view.state.field(signature)) return false
  view.dispatch({ effects: setSignature.of(null) })
  return true
}

/** Lines that name a function or a class without calling it. */
const NAMES_ONLY = /^\s*(?:(?:import|from|except|class)\b|@|def\s+\S*$)/

function completionSource(intel: JediClient) {
  let generation = 0
  return async (context: CompletionContext): Promise<CompletionResult | null> => {
    const { state, pos, explicit } = context
    const word = context.matchBefore(/[\p{L}\d_]*/u)!
    const before = state.sliceDoc(state.doc.lineAt(pos).from, word.from)
    const isProse = /String$|Comment/.test(syntaxTree(state).resolveInner(pos, -1).name)
    const isNumber = /^\d/.test(word.text) || /(?<![\p{L}\d_])\d+\.$/u.test(before)
    if (!explicit && (isProse || isNumber || (!word.text && !/[.(]$/.test(before)))) return null

    const mine = ++generation
    const items = (await intel.request('complete', placeOf(state, pos))) ?? []
    // Just after "(" any name could come: only the call's own parameters are worth offering unasked.
    const onlyParameters = !explicit && !word.text && before.endsWith('(')
    const options = items
      .filter(({ name }) => !onlyParameters || name.endsWith('='))
      .map(
        (item): Completion => ({
          label: item.name,
          detail: describe(item),
          type: PY_TYPE_NAMES[item.type]?.[1] ?? 'text',
          apply: /^(function|class)$/.test(item.type) && !NAMES_ONLY.test(before) ? applyCall : undefined,
          async info() {
            const found = mine === generation && (await intel.request('resolve', { i: item.i }))
            return found && mine === generation && item.type !== 'keyword'
              ? note(found.detail, found.doc)
              : null
          },
        }),
      )
    // A name that is already whole leaves Enter to the line break. Not null: after that, what was typed meanwhile isn't asked about.
    const isWhole = !explicit && options.some(({ label, apply }) => label === word.text && !apply)
    return {
      from: word.from,
      options: isWhole ? [] : options,
      filter: false,
      getMatch: () => [0, word.text.length],
    }
  }
}

/**
 * The details of a suggestion go beyond the list, and beyond the signature if that stands there, in the room that is
 * left: they cover neither, nor the keypad.
 */
function positionInfo(view: EditorView, list: Rect, _option: Rect, _info: Rect, space: Rect) {
  const cursor = view.coordsAtPos(view.state.selection.main.head)
  const isAbove = cursor !== null && list.top < cursor.top
  const signature = view.dom.querySelector('.py-signature')?.getBoundingClientRect() ?? list
  const gap = Math.max(0, isAbove ? list.top - signature.top : signature.bottom - list.bottom)
  const room = (isAbove ? list.top - space.top : space.bottom - list.bottom) - gap
  const size = `max-height: ${room - 4}px; max-width: ${Math.min(440, space.right - list.left - 4)}px`
  return {
    style: `${isAbove ? 'bottom' : 'top'}: calc(100% + ${gap}px); left: -1px; ${size}; visibility: ${room < 30 ? 'hidden' : 'visible'}`,
  }
}

function applyCall(view: EditorView, completion: Completion, from: number, to: number) {
  const hasBracket = view.state.sliceDoc(to, to + 1) === '('
  view.dispatch({
    ...insertCompletionText(view.state, completion.label, from, to),
    annotations: pickedCompletion.of(completion),
  })
  if (hasBracket) return
  const { head } = view.state.selection.main
  const brackets = insertBracket(view.state, '(') // its closing one can be typed over
  if (brackets) view.dispatch(brackets)
  else
    view.dispatch({
      changes: { from: head, insert: '()' },
      selection: { anchor: head + 1 },
      userEvent: 'input',
    })
}

const setSignature = StateEffect.define<Tooltip | null>()

const signature = StateField.define<Tooltip | null>({
  create: () => null,
  update: (shown, { effects, changes }) =>
    effects.reduce(
      (now, effect) => (effect.is(setSignature) ? effect.value : now),
      shown && { ...shown, pos: changes.mapPos(shown.pos) },
    ),
  provide: (field) => showTooltip.from(field),
})

/** Opens after "(" and ",", and follows the cursor for as long as that stays in a call. */
function signatureHelp(intel: JediClient): Extension {
  const asker = ViewPlugin.define((view) => {
    let timer: ReturnType<typeof setTimeout> | undefined
    let isWanted = false
    let generation = 0

    async function ask() {
      const [mine, { head }] = [generation, view.state.selection.main]
      const found = view.hasFocus ? await intel.request('signatures', placeOf(view.state, head)) : null
      if (mine !== generation) return
      isWanted = false
      const tooltip = found?.length
        ? { pos: head, above: true, create: () => ({ dom: signatureNote(found) }) }
        : null
      view.dispatch({ effects: setSignature.of(tooltip) })
    }

    return {
      update({ state, docChanged, selectionSet, focusChanged }) {
        const { head } = state.selection.main
        isWanted ||= docChanged && /^[(,]$/.test(state.sliceDoc(Math.max(0, head - 1), head))
        if (!(docChanged || selectionSet || focusChanged) || !(isWanted || state.field(signature))) return
        generation++
        clearTimeout(timer)
        timer = setTimeout(ask, 60)
      },
      destroy() {
        generation++
        clearTimeout(timer)
      },
    }
  })
  return [signature, asker]
}

function signatureNote(found: Signature[]): HTMLElement {
  const lines = found.map(({ label, params, index }, at) => {
    const [start, end] = (at === 0 && params[Math.max(0, index ?? 0)]) || [0, 0]
    return h('code', {}, label.slice(0, start), h('b', {}, label.slice(start, end)), label.slice(end))
  })
  return h('.py-note.py-signature', {}, lines, h('small', {}, found[0]!.doc))
}

function note(header: string, doc: string, kind?: string): HTMLElement {
  return h('.py-note', {}, h('code', {}, header), kind && h('i', {}, kind), doc && h('small', {}, doc))
}

function describe({ type, module }: { type: string; module: string }): string {
  return (PY_TYPE_NAMES[type]?.[0] ?? type) + (module ? ` · ${module}` : '')
}

function placeOf({ doc }: EditorState, at: number): Place {
  const { number, from, text } = doc.lineAt(at)
  return { code: doc.toString(), line: number, col: [...text.slice(0, at - from)].length }
}
