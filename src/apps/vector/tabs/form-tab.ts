import type { Children, Option } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import {
  formAndFigure,
  type TgTab,
  tgButton,
  tgCheckbox,
  tgFill,
  tgRow,
  tgSelect,
} from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { OwnFields } from '../fields/request.ts'
import type { VectorTabContext } from '../state.ts'
import { createOutput } from './parts.ts'

interface FormTabSpec<Choice extends string> {
  /** The field of the record that holds the choice. */
  kept: 'integral' | 'theorem'
  labels: { selector: string; exact: string; button: string; menu: string }
  choices: readonly Option<Choice>[]
  /** Without `fields` the choice does not fit the field, and the nodes say why; `follow` takes over what has changed in the field or the form. */
  form(choice: Choice): { nodes: Children; fields?: OwnFields; follow?(): void }
  ask(choice: Choice, fields: OwnFields, output: ReturnType<typeof createOutput>): void
}

/** What the integrals and the theorems share: a selector, the form of its choice, and the answer. */
export function createFormTab<Choice extends string>(
  api: VectorTabContext,
  { kept, labels, choices, ...spec }: FormTabSpec<Choice>,
): TgTab {
  const { forms } = api.state
  let choice = forms[kept] as Choice
  let form: ReturnType<typeof spec.form>
  const output = createOutput(api)
  const box = h('.vc-stack')
  const selector = unsaid(tgSelect(labels.selector, choices, choice, choose))

  function choose(next: Choice) {
    choice = next
    Object.assign(forms, { [kept]: choice })
    api.persist()
    selector.set(choice)
    output.clear()
    form = spec.form(choice)
    tgFill(box, form.nodes, form.fields && h('div', {}, tgButton(labels.button, compute, { primary: true })))
    form.follow?.()
  }

  function compute() {
    const own = form.fields
    if (!own) return
    api.expectAnswer()
    spec.ask(choice, (read) => ({ ...own(read), exact: forms.exact }), output)
  }

  choose(choice)
  const tick = tgCheckbox(labels.exact, forms.exact, (ticked) => {
    forms.exact = ticked
    api.persist()
  })
  return {
    el: h(
      '.vc',
      {
        oninput() {
          form.follow?.()
          output.follow()
        },
      },
      formAndFigure({ form: [tgRow(selector, tick), box], figure: output.el, isResult: true }),
    ),
    answer: output.el,
    // The field is written in another tab, so nothing here would show that an answer is of an earlier one.
    render() {
      form.follow?.()
      if (output.follow()) output.clear()
    },
    compute,
    destroy: output.clear,
    menu: () => [
      ...choices.map(([id, label]) => ({ label, run: () => choose(id) })),
      { label: labels.menu, run: compute },
    ],
  }
}
