/*
 * Lets the user choose a vector operation, fill in its operands and see the worked result, which
 * can be animated, copied or saved as an object. The chosen operation and its operand texts are
 * held in the `op` object of the model's state. Controls write into it and ask the context to run
 * or refresh, and `render` brings form and result up to date from `opState`. The operand controls
 * are built anew only when the operation changes; otherwise they are updated in place.
 */
import { coordinateTexts } from '../../../domain/geometry/read-numbers.ts'
import { showOptions, textButton } from '../../../kit/frames/controls.ts'
import { cut, saidAs, unsaid } from '../../../kit/frames/given.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconCopy, iconPlay } from '../../../shell/ui/icons.ts'
import { createScrollRow } from '../../../shell/ui/scroll-row.ts'
import { sliderFields } from '../../../shell/writing/slider.ts'
import { inputTexts, vectorValueInput, vectorValueText } from '../algebra/components.ts'
import { numberIn } from '../language/command.ts'
import { nameLabel, nameLabels } from '../language/names.ts'
import { nextFreeName } from '../objects/edits.ts'
import {
  isScalarField,
  isVectorField,
  OPERATION_IDS,
  type OperationId,
  operationCommandText,
  POINT_LABELS,
  type PointField,
  SCALAR_LABELS,
  type ScalarField,
  VECTOR_OPERATIONS,
  type VectorField,
} from '../operations/table.ts'
import type { Panel, VectorsPanelContext } from '../workspace.ts'
import { createSaveAs, editField, setText, slot, textAction } from './parts.ts'
import { createResultView } from './result-view.ts'

export function createOperationsPanel(context: VectorsPanelContext): Panel {
  const { ctx, model } = context
  // Held for the life of the panel, so the operation and its operands must be changed inside this
  // object. A new object in the state would not be seen here.
  const { op } = model.state
  const chips = OPERATION_IDS.map((id) => {
    const { title, hint, label } = VECTOR_OPERATIONS[id]
    const onclick = () => context.choose(id)
    return textButton(label, onclick, {
      class: 'chip vx-chip',
      title: `${title} — ${hint}`,
      dataset: { op: id },
    })
  })
  const chipRow = createScrollRow(h('.vx-opchips', { role: 'toolbar', 'aria-label': 'Operaciones' }, chips), {
    prev: 'Operaciones anteriores',
    next: 'Más operaciones',
  })
  const [title, hint, form] = [h('b.vx-optitle'), h('span.note.vx-hint'), h('.vx-opform')]
  const showForm = slot(form)
  const play = textAction(iconPlay, 'Animar', 'Ver la construcción animada', context.animate)
  const copy = textAction(iconCopy, 'Copiar', 'Copiar el resultado', async () => {
    // There is a result whenever this runs by click, because `render` hides the button without
    // one. A value is copied in its input form, and a result without a value as its text.
    const { value, text } = context.opState().res!
    ctx.toast(
      (await copyToClipboard(value ? vectorValueInput(value) : text)) ? 'Copiado.' : 'No se pudo copiar.',
    )
  })
  const save = createSaveAs(
    context,
    {
      button: 'Crear un objeto con este resultado (se actualiza al mover los operandos)',
      field: 'Nombre para guardar el resultado',
    },
    () => {
      const res = context.opState().res!
      // Only this operation hands over a point of application along with the expression, so that
      // the saved vector starts at that point.
      const tail = op.id === 'ab' ? inputTexts(res.extra!.tail!) : undefined
      return { expression: operationCommandText(op, res, model.env())!, tail }
    },
    () => Object.assign(save.name, { value: save.name.defaultValue }),
  )
  const result = createResultView(ctx, h('.vx-opactions', {}, play, save.button, save.name, copy))

  function render() {
    const { res, error } = context.opState()
    const { only3d, anim, command, ...operation } = VECTOR_OPERATIONS[op.id]
    setText(title, operation.title)
    setText(hint, operation.hint + (only3d && model.state.dim === 2 ? ` ${only3d} Cambia a 3D.` : ''))
    // The operation id is the whole shape of the form. While it is the same, only the second
    // function of the pair runs, and a field in use or a dragged slider stays.
    showForm([op.id], () => {
      for (const chip of chips) chip.ariaPressed = String(chip.dataset.op === op.id)
      chipRow.reveal(chips[OPERATION_IDS.indexOf(op.id)]!)
      const controls = operandControls(context, op.id)
      return [controls.map(({ el }) => el), () => controls.map(({ update }) => update())]
    })
    play.hidden = !anim
    copy.hidden = !res
    save.button.hidden = save.name.hidden = !res || !command
    // From here on there is a result; without one the state is expected to carry an error to show.
    if (!res) return result.fail(error!)
    const free = nextFreeName(model.state.items, res.value?.t === 's' ? 'num' : 'vec')
    // Must come before the default changes, as equality with the old default is what tells an
    // untouched name. If both are a and b is now free, the field becomes b; a typed k stays and
    // only the default moves to b.
    if (save.name.value === save.name.defaultValue) save.name.value = free
    save.name.defaultValue = free
    result.show({
      ...res,
      title: res.title === operation.title ? '' : res.title,
      verdict: res.value ? '' : res.text,
    })
  }

  return {
    el: h(
      '.vx-zone.vx-opszone',
      {},
      chipRow.el,
      h('.vx-ophead', {}, title, ' ', hint),
      form,
      h('.vx-out.vx-opres', { 'aria-live': 'polite' }, result.el),
    ),
    render,
    key({ action }) {
      const by = { up: -1, left: -1, down: 1, right: 1 }[action as string]
      // `at` counts a negative index from the end: up from the first gives -1, which is the last
      // operation. Down from the last gives a remainder of 0, which is the first.
      if (by) context.choose(OPERATION_IDS.at((OPERATION_IDS.indexOf(op.id) + by) % OPERATION_IDS.length)!)
      else if (action === 'enter') context.animate()
      else return false
      return true
    },
  }
}

/** It is written elsewhere. */
function componentsOf({ model }: VectorsPanelContext, name: string): string {
  // Scalars and unknown names give an empty text, which `pointField` uses to tell a named point
  // from typed coordinates.
  const value = model.env().get(name)
  return value?.t === 'v' ? vectorValueText(value) : ''
}

/**
 * A control is built once per operation; `update` then takes over the stored operand at each
 * render.
 */
interface Control {
  el: HTMLElement
  update(): void
}

function operandControls(context: VectorsPanelContext, id: OperationId): Control[] {
  // The names shown for the operand fields. The two operations below replace some of them by the
  // part the operand plays.
  const labels = { a: 'u', b: 'v', c: 'w' }
  if (id === 'scale') labels.a = 'vector'
  if (id === 'proj') Object.assign(labels, { a: 'proyectar', b: 'sobre' })
  return VECTOR_OPERATIONS[id].args.map((field) => {
    if (field === 'list') return chosenList(context)
    if (isVectorField(field)) return vectorChooser(context, field, labels[field])
    return isScalarField(field) ? scalarControl(context, field) : pointField(context, field)
  })
}

function vectorChooser(context: VectorsPanelContext, field: VectorField, label: string): Control {
  const { op } = context.model.state
  const select: HTMLSelectElement = saidAs(
    h('select.field.vx-sel', {
      'aria-label': label,
      onchange: () => write(context, field, select.value),
    }),
    { name: () => nameLabel(select.value), value: () => componentsOf(context, select.value) },
  )
  // The options are offered anew each time, since vectors can be added, renamed or removed while
  // the form stays.
  const update = () =>
    showOptions(
      select,
      context.model.vectorNames().map((name) => [name, nameLabel(name)]),
      op[field],
    )
  return { el: h('label.vx-lab', {}, label, ' ', select), update }
}

function scalarControl(context: VectorsPanelContext, field: ScalarField): Control {
  const { op } = context.model.state
  const label = SCALAR_LABELS[field]
  const input = editField('vx-comp', label, (text) => write(context, field, context.typed(label, text)))
  const slider = unsaid(
    h('input.vx-range', {
      type: 'range',
      min: -3,
      max: 3,
      step: 0.1,
      'aria-label': `Deslizador de ${label}`,
    }),
  )
  sliderFields.set(slider, input)
  slider.addEventListener('input', () => {
    // A drag stores the text directly and only refreshes, without going through `write` and
    // `runOp`. The view is fitted on `change`, when the slider is let go, so it does not shift
    // under the drag.
    op[field] = slider.value
    context.refresh()
  })
  slider.addEventListener('change', context.fitIfNeeded)
  function update() {
    input.set(op[field])
    // The text may be an expression, so it is evaluated, and 1 stands in when it yields no number.
    // A range input clamps what it is given: for 10 the handle stands at 3 while the field still
    // says 10. Setting it from code fires no `input` event, so the stored text is not overwritten.
    slider.valueAsNumber = numberIn(op[field], context.model.env()) ?? 1
  }
  return { el: h('label.vx-lab.vx-scalar', {}, `${label} = `, input, slider), update }
}

function pointField(context: VectorsPanelContext, field: PointField): Control {
  const label = POINT_LABELS[field]
  const input = editField('vx-comp vx-point', `Punto ${label}`, (text) =>
    write(context, field, context.typed(label, text, coordinateTexts(text))),
  )
  input.placeholder = '(1, 2)'
  input.dataset.holds = 'points'
  // It may be the name of a point.
  const written = () => componentsOf(context, input.value)
  // A named point is told by its name and components, typed coordinates by the field's label and
  // the text itself. Both are worked out when called, so they follow the input.
  saidAs(input, {
    name: () => (written() ? nameLabel(input.value) : label),
    value: () => written() || input.value,
  })
  return {
    el: h('label.vx-lab', {}, `${label} = `, input),
    update: () => input.set(context.model.state.op[field]),
  }
}

function chosenList(context: VectorsPanelContext): Control {
  const { op } = context.model.state
  const written = (name: string) => `${nameLabel(name)} ${componentsOf(context, name)}`
  const el = saidAs(h('p.note.vx-hint'), {
    name: 'Vectores',
    value: () => cut(op.list.map(written).join(', ')),
  })
  const names = () => nameLabels(op.list) || '—'
  const update = () =>
    setText(el, `Vectores: ${names()}. Elígelos en la lista con el círculo de cada fila (varios a la vez).`)
  return { el, update }
}

function write(context: VectorsPanelContext, field: VectorField | ScalarField | PointField, text: string) {
  const { model, runOp } = context
  // The text has to be stored first, because `chooseOperand` receives only the field and `runOp`
  // receives nothing. Scalars and points skip `chooseOperand`.
  model.state.op[field] = text
  if (isVectorField(field)) model.chooseOperand(field)
  runOp()
}
