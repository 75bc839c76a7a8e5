/*
 * Builds the form beside its output and runs the count. Edits end in changed, which stops running
 * work, saves the state and empties the output; another type first passes through showType, which
 * relabels and hides fields. Calculating returns the number and formulas at once, while the steps
 * and cases are filled in afterwards, in slices. The state is shared with counting and the picker,
 * so the views are brought up to date only after counting has adjusted it.
 */
import { COUNT_TYPES, type CountTypeId } from '../../../domain/counting/count-types.ts'
import { runInSlices } from '../../../engines/slices.ts'
import { optionsOf, textButton } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { drawing, note } from '../../../kit/frames/kit/blocks.ts'
import { drawBlocks } from '../../../kit/frames/kit/blocks-view.ts'
import { createKitForm, kitButton, kitSplit } from '../../../kit/frames/kit/kit-form.ts'
import { kitBadge, kitNote, showKitError } from '../../../kit/frames/kit/kit-frame.ts'
import { createLatest } from '../../../kit/latest.ts'
import { createStepList } from '../../../kit/steps.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconNext, iconPrevious } from '../../../shell/ui/icons.ts'
import type { Category } from '../elements.ts'
import type { CombinatoricsContext } from '../state.ts'
import { createAudit } from './audit.ts'
import { countAndList } from './count.ts'
import { createCounting, type FieldKey } from './counting.ts'
import { createElementPicker } from './picker.ts'
import { caseBlocks, resultBlocks } from './result.ts'

/** In the order of the form, with their placeholders. */
const FIELDS: [key: FieldKey, placeholder: string][] = [
  ['n', '5'],
  ['r', '3'],
  ['alpha', '1/2'],
  ['k', '2'],
  ['reps', '1, 4, 4, 2'],
  ['word', 'MISSISSIPPI'],
  ['factors', '26^3, 10^3'],
]

/**
 * The second word of these labels is read on its own further down, so each needs at least two
 * words.
 */
const OBJECTS = optionsOf({ distinct: 'objetos distintos', identical: 'objetos iguales' })
const BOXES = optionsOf({ distinct: 'cajas distintas', identical: 'cajas iguales' })
const RULES = optionsOf({
  any: 'sin restricción',
  atLeastOne: 'ninguna caja vacía',
  atMostOne: 'como mucho 1 por caja',
})

export function createCountingForm(context: CombinatoricsContext, chooseType: () => void) {
  const { ctx, state, persist } = context
  const form = createKitForm(context, 'plain')
  const counting = createCounting(state)
  // Fields are made once for all types; showType hides those that the current type does without.
  const fields = FIELDS.map(([key, placeholder]) => {
    // The answer's formula has them all.
    const el = unsaid(form.field(key, key, placeholder, { words: key === 'word' }))
    // The one-letter keys n, r and k hold plain numbers. The others need signs such as / or ^, or
    // letters.
    if (key.length === 1) el.control!.inputMode = 'numeric'
    el.addEventListener('input', () => {
      // Comes before changed, so that the elements and repetitions it adjusts are saved and shown
      // too.
      counting.written(key)
      changed()
    })
    return { key, el }
  })
  // Relies on n being the first entry of FIELDS.
  const number = fields[0]!.el.control as HTMLInputElement
  for (const event of ['focus', 'blur']) number.addEventListener(event, lock)
  const picker = createElementPicker(context, counting, changed)
  const audit = createAudit()
  const [notation, name, about] = [h('span'), h('b'), h('.lgk-stack')]
  const lockNote = kitNote('n = número de elementos seleccionados. Toca n para escribir otro.')
  const boxes = h(
    '.lgk-stack',
    {},
    ...[
      form.choice('objects', 'Objetos', OBJECTS, changed),
      form.choice('boxes', 'Cajas', BOXES, changed),
    ].map((list) => saidAs(list, { value: () => list.selectedOptions[0]!.text.split(' ')[1] })),
    form.choice('rule', 'Condición', RULES, changed),
  )
  const latest = createLatest()
  const prompt = kitNote('Elige el tipo, escribe los datos y pulsa enter (o «Calcular»).')
  // Steps and cases are empty elements when this returns; the job started here fills them while
  // they are already on the page.
  const output = form.output(() => {
    latest.cancel()
    prompt.remove()
    // Cleared before the count, which can throw: otherwise the audit would go on comparing with
    // the previous result.
    audit.compareWith(undefined)
    const { count, listing, remark } = countAndList(state)
    // A whole count becomes a fraction over 1, so 34650 is 34650/1 and everything after this
    // handles one form.
    const value = count.fraction ?? { num: count.value!, den: 1n }
    // Only letters that the type asks for can stand in the user's formula. With n = 5 and r = 3
    // the audit gets { n: '5', r: '3' }.
    const letters = (['n', 'r', 'k'] as const).filter((key) => counting.labelOf(key))
    audit.compareWith(value, Object.fromEntries(letters.map((key) => [key, state[key].trim()])))
    const steps = createStepList([], ctx)
    const cases = h('.lgk-stack', {}, h('p.busy', {}, 'Calculando…'))
    /** Formulas of thousands of digits and lists of thousands of cases would hold the page. */
    function* fill() {
      for (const step of count.steps) {
        // A list of one step is built and its children are moved into the visible one. The yield
        // after it lets the slice end between two steps.
        steps.append(...createStepList([step], ctx).children)
        yield
      }
      // What the listing returns becomes the found value below, so the cases appear after the last
      // step.
      return yield* listing
    }
    void latest.run(
      (signal) => runInSlices(fill(), signal),
      (found) => cases.replaceChildren(...drawBlocks(caseBlocks(value, found), ctx)),
      ({ message }) => showKitError(cases, message),
    )
    return [remark && note(remark), ...resultBlocks(ctx, value, count, () => steps), drawing(() => cases)]
  })

  /** A result does not stay under other data. */
  function changed() {
    // The order matters: refresh can change the selection and n, so it comes before persist and
    // the views, and lock reads the note's visibility, which must be set by then.
    latest.cancel()
    counting.refresh()
    persist()
    lockNote.hidden = !counting.followsElements()
    lock()
    form.sync()
    picker.show()
    audit.compareWith(undefined)
    output.el.replaceChildren()
    output.el.before(prompt)
  }
  /** While n follows the selection, keys go to the next field; whoever taps n wants another one. */
  function lock() {
    // The note's visibility serves as the flag for n following the selection. Focus and blur call
    // this again, so n opens on a tap and closes on leaving.
    number.readOnly = !lockNote.hidden && document.activeElement !== number
  }
  function showType() {
    const type = counting.type()
    ctx.renderLatex(notation, type.notation)
    name.textContent = type.name
    const flag = (question: string, isSo?: boolean) =>
      kitBadge(`${question} ${isSo ? 'Sí' : 'No'}`, isSo ? 'ok' : 'info')
    const flags = h('p', {}, flag('¿Importa el orden?', type.order), ' ', flag('¿Se repite?', type.repeat))
    // A type without an answer about order gets no badges at all, as a missing value would read as
    // "No".
    about.replaceChildren(kitNote(`Ejemplo: ${type.hint}`), ...(type.order === undefined ? [] : [flags]))
    for (const { key, el } of fields) {
      const label = counting.labelOf(key)
      el.hidden = !label
      // The visible label and the accessible name change together, since one field has different
      // names by type: k is "k (cajas)" for boxes and "k (ciclos)" for S1.
      if (label) el.firstChild!.textContent = el.control!.ariaLabel = label
    }
    boxes.hidden = !type.params.includes('boxes')
    picker.el.hidden = !type.items
    changed()
  }
  function setType(id: CountTypeId) {
    counting.setType(id)
    showType()
  }
  function cycle(step: number) {
    const at = COUNT_TYPES.findIndex(({ id }) => id === state.type)
    // Wraps at both ends: from index 0, a step of -1 stays -1 after the remainder, and at(-1) is
    // the last type; one past the last gives 0.
    setType(COUNT_TYPES.at((at + step) % COUNT_TYPES.length)!.id)
  }
  const arrow = (icon: typeof iconNext, title: string, step: number) =>
    Object.assign(iconButton(icon, title), { onclick: () => cycle(step) })
  const fieldRow = h(
    '.cmb-fields',
    {},
    fields.map(({ el }) => el),
  )
  const el = kitSplit(
    [
      h(
        '.cmb-type',
        {},
        arrow(iconPrevious, 'Tipo anterior', -1),
        textButton([notation, name], chooseType, { title: 'Elegir el tipo de conteo (▲▼)' }),
        arrow(iconNext, 'Tipo siguiente', 1),
      ),
      fieldRow,
      lockNote,
      about,
      boxes,
      picker.el,
      kitButton('Calcular', output.show, 'primary'),
      audit.el,
    ],
    output.el,
  )
  // Runs once everything it touches exists; through changed it also saves the state and puts the
  // prompt in place.
  showType()

  return {
    el,
    // Falls back to the whole output while there is no total in it.
    get answer() {
      return audit.hasFocus() ? audit.el : (output.el.querySelector<HTMLElement>('.cmb-total') ?? output.el)
    },
    fields: () => [...form.fields(), ...picker.fields(), audit.input],
    run: () => (audit.hasFocus() ? audit.check() : output.show()),
    onKey({ action }: KeyEvent) {
      // Up and down change the type only while the focus is outside the form, so that fields and
      // lists keep their arrow keys. The returned value says whether the key was used.
      const isChoosing = (action === 'up' || action === 'down') && !el.contains(document.activeElement)
      if (isChoosing) {
        cycle(action === 'up' ? -1 : 1)
        name.scrollIntoView({ block: 'nearest' })
      }
      return isChoosing
    },
    /** Takes up a type that was chosen elsewhere: its fields come into view, wherever the form was left. */
    use(id: CountTypeId) {
      setType(id)
      fieldRow.scrollIntoView({ block: 'nearest' })
    },
    setCategory(category: Category) {
      // The new category's elements must be chosen before changed saves and draws them.
      counting.setCategory(category)
      changed()
    },
    openAudit: audit.open,
  }
}
