import type { CasRequest, CasSuccess } from '../../../engines/engine.ts'
import { createCasPanel, givingWay, runCas } from '../../../kit/frames/cas-panel.ts'
import {
  type Children,
  type Option,
  showOptions,
  type TextKey,
  textButton,
} from '../../../kit/frames/controls.ts'
import { type NxField, type NxView, nxBox, nxForm } from '../../../kit/frames/numeric/numeric-frame.ts'
import { tgFill } from '../../../kit/frames/tool-parts.ts'
import { type MenuItem, optionsMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { MatricesApi, MatricesTab } from '../state.ts'
import { LIBRARY_GROWN } from './result-card.ts'

/**
 * A field that is left out while `when` is false. The app's menu lists the first choices of one that has a `menu` name. `usual`
 * holds in a list while nothing was chosen there.
 */
export type Field<Slice> = NxField<TextKey<Slice>> & { when?: boolean; menu?: string; usual?: string }

/** Gives the place where an answer of the algebra engine will be shown, with its warnings. */
export type AskCas = (request: CasRequest, show: (answer: CasSuccess) => Children) => HTMLElement

/**
 * A tab that is a form and its answer, computed whenever the tab is shown or a field changes. `fields` always lists the
 * same keys, in the same order; `compute` throws the sentence to show when it cannot answer.
 */
export function computeBlock<Slice extends object>(
  api: MatricesApi,
  slice: Slice,
  fields: () => Field<Slice>[],
  compute: (askCas: AskCas) => Children,
): NxView & { run(): void } {
  const form = nxForm(fields(), slice, () => {
    api.persist()
    render()
  })
  const wraps = [...form.el.children]
  const button = textButton('Calcular', run, { primary: true, title: 'Calcular (enter)' })
  form.el.classList.add('mx-form')
  form.el.append(button)
  const output = h('.mx-out', { 'aria-live': 'polite' })
  const cas = createCasQuestions(api)
  let answered = ''
  const inputs = () => JSON.stringify([slice, api.state.mats, api.state.cur, api.state.display])

  /** In place: the field that is in use keeps its focus. */
  function refreshForm() {
    let next: Element = button
    for (const [place, field] of [...fields().entries()].reverse()) {
      const wrap = wraps[place]!
      if (field.when === false) {
        // What is being written there is told first: this form is shown anew meanwhile.
        if (wrap.matches(':focus-within')) form.inputs[field.key].blur()
        wrap.remove()
        continue
      }
      if (wrap.parentNode !== form.el) next.before(wrap)
      next = wrap
      wrap.firstElementChild!.textContent = field.label
      if (field.type !== 'select') continue
      showOptions(form.inputs[field.key] as HTMLSelectElement, field.options)
      const isOffered = field.options.some(([value]) => value === slice[field.key])
      const otherwise = field.usual === undefined ? field.options[0]?.[0] : ''
      if (!isOffered && otherwise !== undefined) Object.assign(slice, { [field.key]: otherwise })
    }
    form.sync()
    for (const { key, usual } of fields()) if (usual && !slice[key]) form.inputs[key].value = usual
  }

  function run() {
    cas.cancel()
    answered = inputs()
    try {
      tgFill(output, compute(cas.ask))
    } catch (error) {
      output.replaceChildren(nxBox('error', (error as Error).message))
    }
  }

  /** An answer that still holds stays, with what was unfolded in it. */
  function render() {
    refreshForm()
    if (inputs() !== answered) run()
  }

  const el = h('div', {}, form.el, output)
  el.addEventListener(LIBRARY_GROWN, refreshForm)
  const menu = () =>
    fields().flatMap(({ menu, key, ...field }) =>
      menu && field.type === 'select'
        ? choiceMenu(api, menu, field.options.slice(0, 9), (value) => Object.assign(slice, { [key]: value }))
        : [],
    )
  return { el, render, run, menu }
}

/** One question at a time: a newer one, or `cancel`, withdraws the one before. */
export function createCasQuestions({ ctx }: MatricesApi): { ask: AskCas; cancel(): void } {
  const panel = createCasPanel()
  return {
    ask(request, show) {
      panel.run(
        async () => givingWay(await ctx.engines.get('cas'), panel.el),
        async (cas) => {
          const answer = await runCas(cas, request)
          return answer.ok
            ? [show(answer), answer.warnings.map((text) => nxBox('warn', text))].flat()
            : answer
        },
      )
      return panel.el
    },
    cancel: () => panel.show(),
  }
}

/** A submenu that chooses among the options, and shows the tab with that choice. */
export function choiceMenu<Value extends string>(
  api: MatricesApi,
  label: string,
  options: readonly Option<Value>[],
  choose: (value: Value) => unknown,
): MenuItem {
  return optionsMenu(label, options, (value) => {
    choose(value)
    api.setTab(api.state.tab as MatricesTab)
    api.expectAnswer()
  })
}
