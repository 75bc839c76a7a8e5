/*
 * Builds a tab in which one operation is chosen, its fields are filled in and its answer is shown.
 * Every operation's form is created at once and only the chosen one is visible. The shared state
 * record is the source of truth: a request is read from it, and controls write to it. Edits are
 * saved and compared with the shown answer, while a calculation starts from the button, a choice,
 * the menu or the tab being shown.
 */
import { boundControls, choiceList, labelled, type Option, textButton } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { type KitTab, kitField, saidInRefusal } from '../../../kit/frames/kit/kit-frame.ts'
import { isTextField } from '../../../kit/keys.ts'
import type { MenuItem } from '../../../kit/menu.ts'
import type { Solver } from '../../../kit/solver.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { noteValueField } from '../../../shell/writing/field.ts'
import type { PanelOperation, Values } from '../operations/operation.ts'
import type { Answer, Request } from '../operations/tabs.ts'
import { fieldKey, type NumberTheoryState, operationKey } from '../state.ts'
import { createOutput } from './output.ts'

export interface PanelContext {
  ctx: AppContext
  state: NumberTheoryState
  persist(): void
  solver: Solver<Request, Answer>
  expectAnswer(): void
}

/** A tab: the list of its operations, the fields of the chosen one, and its answer. */
export function createOperationPanel(
  tab: string,
  ops: readonly PanelOperation[],
  panelContext: PanelContext,
): KitTab {
  const { state } = panelContext
  // Forms and output get this panel's own `persist`, which saves and then checks whether the
  // answer has become stale.
  const context = { ...panelContext, persist }
  // `run` and `persist` can be passed before `output` exists, but calling either while the forms
  // are being built would throw.
  const forms = new Map(ops.map((op) => [op.id, createForm(op, context, run)]))
  const current = () => forms.get(state[operationKey(tab)]!)!
  const output = createOutput(context, setValues)
  const request = () => ({ op: state[operationKey(tab)]!, values: current().values() })
  function run() {
    output.compute(request())
  }
  function persist() {
    panelContext.persist()
    output.compare(request())
  }

  const options = ops.map(({ id, label }) => [id, label] as const)
  const chooser = choiceField('Operación', options, operationKey(tab), context, () => {
    showForm()
    run()
  })
  unsaid(chooser.input).classList.add('nt-op')

  // Forms are hidden, not removed, so each keeps its controls and texts.
  function showForm() {
    for (const form of forms.values()) form.el.hidden = form !== current()
  }

  function setValues(op: string, values: Values) {
    // The target form is filled and the state switched before anything is saved, because `persist`
    // and `run` both build their request from the state. The operation must belong to this tab.
    forms.get(op)!.fill(values)
    chooser.input.value = state[operationKey(tab)] = op
    persist()
    showForm()
    context.expectAnswer()
    run()
  }

  function menu(): MenuItem[] {
    // Empty values switch the operation and keep the texts its fields already have.
    const choices = ops.map(({ id, label }) => ({ label, run: () => setValues(id, {}) }))
    const examples = ops.flatMap(({ id, label, examples = [] }) =>
      examples.map(([name, values]) => ({ label: `${label}: ${name}`, run: () => setValues(id, values) })),
    )
    return [
      { label: 'Operación', children: choices },
      { label: 'Ejemplos', children: examples },
    ]
  }

  showForm()
  const calculate = textButton('Calcular', run, { primary: true })
  const controls = h(
    '.nt-controls',
    {},
    h('.nt-head', {}, chooser.wrap, calculate),
    [...forms.values()].map(({ el }) => el),
  )
  return {
    el: h('div', {}, h('.lgk-split', {}, controls, output.el)),
    answer: output.el,
    run,
    menu,
    fields: () => current().textFields,
    onKey: output.onKey,
    // Calculates on first showing, and again after a hidden tab had its work cut short; a finished
    // answer is kept.
    onShow: () => void (output.el.hasChildNodes() || run()),
    onHide: output.suspend,
  }
}

/**
 * Makes the controls of one operation, each bound to its own key in the state. A field with
 * options becomes a list that recalculates on choice; the others are text fields, whose edits only
 * mark the answer as stale.
 */
function createForm({ id, fields, hint }: PanelOperation, context: PanelContext, run: () => void) {
  const { state, persist } = context
  const controls = Object.entries(fields).map(
    ([name, { label, options, empty, wide, words, said, isValue }]) => {
      const key = fieldKey(id, name)
      const { wrap, input } = options
        ? choiceField(label, options, key, context, run)
        : kitField({ label, key, state, persist, words })
      wrap.classList.toggle('nt-wide', Boolean(wide))
      if (empty && isTextField(input)) saidAs(input, { empty }).placeholder = empty
      if (isValue && isTextField(input)) noteValueField(input)
      // Only the first word of the label names the field: `x para π(x) (opcional)` gives `x`.
      if (said === false) options ? unsaid(input) : saidInRefusal(input, label.split(' ')[0]!)
      else if (said) saidAs(input, { name: said })
      return { name, key, wrap, input }
    },
  )
  const texts = () => Object.fromEntries(controls.map(({ name, input }) => [name, input.value]))
  function showFields() {
    // Hidden only if `when` returns exactly false; a field without that test always shows. The
    // test sees the texts now in the controls, and is repeated on any change inside the form.
    for (const { name, wrap } of controls) wrap.hidden = fields[name]!.when?.(texts()) === false
  }
  showFields()
  return {
    el: h(
      '.lgk-stack',
      { onchange: showFields },
      h(
        '.nt-fields',
        {},
        controls.map(({ wrap }) => wrap),
      ),
      hint && h('p.note', {}, hint),
    ),
    textFields: controls.map(({ input }) => input).filter(isTextField),
    // Trimmed here, so a field holding only spaces reaches an operation as the empty string it
    // tests for.
    values: (): Values => Object.fromEntries(controls.map(({ name, key }) => [name, state[key]!.trim()])),
    fill(values: Values) {
      // State and control are written together. A value that is not given keeps its present text,
      // so an example may name just some fields.
      for (const { name, key, input } of controls) input.value = state[key] = values[name] ?? state[key]!
      showFields()
    },
  }
}

/**
 * Saving comes before the reaction to the choice, so the old answer is compared first and the new
 * calculation then clears the stale mark.
 */
function choiceField(
  label: string,
  options: readonly Option[],
  key: string,
  { state, persist }: PanelContext,
  chosen: () => void,
) {
  const input = boundControls<typeof state, string>(state).bind(key, choiceList(label, options), () => {
    persist()
    chosen()
  })
  return { wrap: labelled(label, input, 'lgk'), input }
}
