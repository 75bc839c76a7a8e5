import { COUNT_TYPES, type CountTypeId, countTypeById } from '../../../domain/counting/count-types.ts'
import { parseRepetitions } from '../../../domain/counting/numbers.ts'
import { optionsOf, textButton } from '../../../kit/frames/controls.ts'
import { createKitForm, createKitOutput, kitButton, kitSplit } from '../../../kit/frames/kit/kit-form.ts'
import { kitBadge, kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconNext, iconPrevious } from '../../../shell/ui/icons.ts'
import type { CombinatoricsContext } from '../state.ts'
import { createAudit } from './audit.ts'
import { countAndList } from './count.ts'
import { createElementPicker } from './picker.ts'
import { resultView } from './result.ts'

/** Each field's placeholder, its label, and the types that call it otherwise. */
const FIELDS = {
  n: ['5', 'n', { boxes: 'n (objetos)', SUB: 'n (elementos)' }],
  r: ['3', 'r (se toman)', {}],
  k: ['2', 'k', { boxes: 'k (cajas)', S1: 'k (ciclos)', S2: 'k (bloques)', partk: 'k (partes)' }],
  alpha: ['1/2', 'α (arriba)', {}],
  reps: ['1, 4, 4, 2', 'repeticiones a, b, …', { multi: 'k₁, k₂, … (grupos)' }],
  word: ['MISSISSIPPI', 'o una palabra', {}],
  factors: ['26^3, 10^3', 'opciones por etapa', {}],
} satisfies Record<string, [string, string, Partial<Record<CountTypeId, string>>]>
type FieldKey = keyof typeof FIELDS

export function createCountingForm(context: CombinatoricsContext, chooseType: () => void) {
  const { ctx, state, persist } = context
  const form = createKitForm(context, 'plain')
  const keys = ['n', 'r', 'alpha', 'k', 'reps', 'word', 'factors'] as const
  const fields = Object.fromEntries(
    keys.map((key) => [key, form.field(key, FIELDS[key][1], FIELDS[key][0], { words: key === 'word' })]),
  ) as Record<FieldKey, HTMLLabelElement>
  const number = fields.n.control as HTMLInputElement
  for (const event of ['focus', 'blur']) number.addEventListener(event, lock)
  const picker = createElementPicker(context, changed)
  const audit = createAudit()
  const [notation, name, about] = [h('span'), h('b'), h('.lgk-stack')]
  const lockNote = kitNote('n = número de elementos seleccionados. Toca n para escribir otro.')
  const boxes = h(
    '.lgk-stack',
    {},
    form.choice(
      'objects',
      'Objetos',
      optionsOf({ distinct: 'objetos distintos', identical: 'objetos iguales' }),
      changed,
    ),
    form.choice(
      'boxes',
      'Cajas',
      optionsOf({ distinct: 'cajas distintas', identical: 'cajas iguales' }),
      changed,
    ),
    form.choice(
      'rule',
      'Condición',
      optionsOf({
        any: 'sin restricción',
        atLeastOne: 'ninguna caja vacía',
        atMostOne: 'como mucho 1 por caja',
      }),
      changed,
    ),
  )
  const output = createKitOutput(() => {
    audit.compareWith(undefined)
    const { count, listing } = countAndList(state)
    const value = count.fraction ?? { num: count.value!, den: 1n }
    audit.compareWith(value)
    return resultView(ctx, value, count, listing)
  })

  /** A result does not stay under other data. */
  function changed() {
    const { params, items } = countTypeById(state.type)!
    const isLocked = items && params.includes('n') && state.selected.length > 0
    if (isLocked) state.n = String(state.selected.length)
    lockNote.hidden = !isLocked
    lock()
    form.sync()
    audit.compareWith(undefined)
    output.el.replaceChildren(kitNote('Elige el tipo, escribe los datos y pulsa enter (o «Calcular»).'))
  }
  /** While n follows the selection, keys go to the next field; whoever taps n wants another one. */
  function lock() {
    number.readOnly = !lockNote.hidden && document.activeElement !== number
  }
  function showType() {
    const type = countTypeById(state.type)!
    ctx.renderLatex(notation, type.notation)
    name.textContent = type.name
    const flag = (question: string, isSo?: boolean) =>
      kitBadge(`${question} ${isSo ? 'Sí' : 'No'}`, isSo ? 'ok' : 'info')
    const flags =
      type.order === undefined
        ? []
        : [h('p', {}, flag('¿Importa el orden?', type.order), ' ', flag('¿Se repite?', type.repeat))]
    about.replaceChildren(kitNote(`Ejemplo: ${type.hint}`), ...flags)
    for (const key of keys) {
      const [, usual, others] = FIELDS[key]
      const label = (others as Record<string, string>)[type.id] ?? usual
      fields[key].firstChild!.textContent = fields[key].control!.ariaLabel = label
      fields[key].hidden = key === 'word' ? !takesWord() : !type.params.includes(key)
    }
    boxes.hidden = !type.params.includes('boxes')
    picker.el.hidden = !type.items
    changed()
  }
  const takesWord = () => state.type === 'PR' || state.type === 'PCR'

  function setType(id: CountTypeId) {
    state.type = id
    persist()
    if (takesWord() && !state.word.trim()) picker.fitTo(state.reps.split(/[\s,;]+/).filter(Boolean).length)
    showType()
  }
  function cycle(step: number) {
    const at = COUNT_TYPES.findIndex(({ id }) => id === state.type)
    setType(COUNT_TYPES.at((at + step) % COUNT_TYPES.length)!.id)
  }
  for (const key of keys) {
    if (key.length === 1) fields[key].control!.inputMode = 'numeric'
    fields[key].addEventListener('input', () => {
      if (key === 'n' && !lockNote.hidden) picker.fitTo(Number(state.n))
      // The word and the repetitions say the same: the one that was typed last counts.
      if (key === 'reps') state.word = ''
      if (key === 'word' && state.word.trim())
        state.reps = parseRepetitions(state.word)
          .map(({ count }) => count)
          .join(', ')
      changed()
    })
  }
  const arrow = (icon: typeof iconNext, title: string, step: number) =>
    Object.assign(iconButton(icon, title), { onclick: () => cycle(step) })
  const el = kitSplit(
    [
      h(
        '.cmb-type',
        {},
        arrow(iconPrevious, 'Tipo anterior', -1),
        textButton([notation, name], chooseType, { title: 'Elegir el tipo de conteo (▲▼)' }),
        arrow(iconNext, 'Tipo siguiente', 1),
      ),
      about,
      h(
        '.cmb-fields',
        {},
        keys.map((key) => fields[key]),
      ),
      lockNote,
      boxes,
      picker.el,
      kitButton('Calcular', output.show, 'primary'),
      audit.el,
    ],
    output.el,
  )
  showType()

  return {
    el,
    get answer() {
      return audit.hasFocus() ? audit.el : (output.el.querySelector<HTMLElement>('.cmb-total') ?? output.el)
    },
    fields: () => [...form.fields(), ...picker.fields(), audit.input],
    run: () => (audit.hasFocus() ? audit.check() : output.show()),
    onKey({ action }: KeyEvent) {
      const isChoosing = (action === 'up' || action === 'down') && !el.contains(document.activeElement)
      if (isChoosing) {
        cycle(action === 'up' ? -1 : 1)
        name.scrollIntoView({ block: 'nearest' })
      }
      return isChoosing
    },
    setType,
    setCategory: picker.setCategory,
    openAudit: audit.open,
  }
}
