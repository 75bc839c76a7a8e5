/*
 * Builds the editable parts of a row: what follows the equals sign and what opens below a selected
 * row. Each editor is a pair of elements and an update function, made for `slot`, which keeps the
 * elements while their shape is the same. Edits go to the model as patches by object id, and the
 * update function reads the item back from there. The tuple editor serves both the components and
 * the point of application.
 */
import { showOptions } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconAnchor, iconElement, iconPin, iconTrash } from '../../../shell/ui/icons.ts'
import { sliderFields } from '../../../shell/writing/slider.ts'
import { inputTexts } from '../algebra/components.ts'
import { numberIn } from '../language/command.ts'
import { nameLabel } from '../language/names.ts'
import { freezeObject, SLIDER, wouldChainCycle } from '../objects/edits.ts'
import { AXES, type VectorItem } from '../objects/evaluation.ts'
import type { VectorsPanelContext } from '../workspace.ts'
import { editField, slot, textAction } from './parts.ts'

/** Elements, and what brings them up to date. */
type Editor = [children: (Node | string)[], update: () => void]

/** What stands after the equals sign of a row: a definition, components, or a value with its slider. */
export function valueEditor(
  context: VectorsPanelContext,
  { id, name, kind, def, comps = [] }: VectorItem,
): Editor {
  const { model, typed } = context
  // Looked up again at each use, because the item passed in is the one from the time of building
  // and the editor outlives it.
  const item = () => model.item(id)!
  const label = nameLabel(name)
  // A definition comes before the kind: a defined vector gets one field for its expression, not
  // one per component.
  if (def !== undefined) {
    const field = editField('vx-def', 'Definición', (text) => model.patch(id, { def: text }))
    return [[field], () => field.set(item().def!)]
  }
  if (kind === 'vec') {
    const labels = comps.map((_, axis) => `Componente ${AXES[axis]} de ${label}`)
    return tupleEditor(
      context,
      labels,
      () => item().comps!,
      (texts) => model.patch(id, { comps: texts }),
    )
  }
  const field = editField('vx-comp vx-numval', `Valor de ${label}`, (text) =>
    model.patch(id, { value: typed(label, text) }),
  )
  const slider = unsaid(h('input.vx-range', { type: 'range', 'aria-label': `Deslizador de ${label}` }))
  sliderFields.set(slider, field)
  slider.addEventListener('input', () => model.patch(id, { value: slider.value }))
  function update() {
    const { value = '0', min = SLIDER.min, max = SLIDER.max, step = SLIDER.step } = item()
    const { val } = model.ev(id)
    field.set(value)
    // The limits must be assigned before the value, which a range input clamps at once. With an
    // old maximum of 10 and a new one of 30, a value of 20 set first would end up as 10.
    Object.assign(slider, { min, max, step, value: val?.t === 's' ? val.v.toNumber() : 0 })
  }
  return [[field, slider], update]
}

/** What opens under the only selected row. */
export function extraEditor(
  context: VectorsPanelContext,
  { id, kind, def }: VectorItem,
  remove: () => void,
): Editor {
  const { model } = context
  // Vectors can choose a point of application whether defined or not. A number gets its slider
  // limits only while it is free, and a defined one adds nothing.
  const [children, update] =
    kind === 'vec' ? tailEditor(context, id) : def === undefined ? rangeEditor(context, id) : NOTHING
  // The evaluation belongs to this id but is applied to the whole selection. That fits because the
  // row opens this editor only when it alone is selected.
  const freeze = () => model.changeSelected((item) => freezeObject(item, model.ev(id)))
  const pin =
    def === undefined
      ? []
      : [textAction(iconPin, 'Fijar', 'Convertirlo en libre con su valor actual', freeze)]
  const trash = textAction(iconTrash, 'Borrar', undefined, remove)
  trash.classList.add('danger')
  return [[...children, ...pin, trash], update]
}

export const NOTHING: Editor = [[], () => {}]

function tupleEditor(
  { typed }: VectorsPanelContext,
  labels: string[],
  read: () => string[],
  write: (texts: string[]) => void,
): Editor {
  const fields = labels.map((label, axis) =>
    editField('vx-comp', label, (text) => {
      const settled = typed(label, text)
      // `with` returns a copy, so the stored array is not changed: ['3', '2'] with '5' at axis 1
      // gives ['3', '5']. The other axes are read at the time of the edit, not of building.
      write(read().with(axis, settled))
    }),
  )
  const update = () => {
    // Relies on as many texts as there were labels. Callers put the length into the shape of their
    // slot, so another dimension builds new fields.
    for (const [axis, text] of read().entries()) fields[axis]!.set(text)
  }
  return [['(', ...fields.flatMap((field, axis) => (axis ? [',', field] : [field])), ')'], update]
}

/**
 * Shares the select's option values with the object ids, so no id may be equal to it.
 */
const A_POINT = '(point)'

function tailEditor(context: VectorsPanelContext, id: string): Editor {
  const { model, ctx, fitIfNeeded } = context
  const select = unsaid(h('select.field.vx-sel', { 'aria-label': 'Punto de aplicación', onchange: choose }))
  const point = h('span.vx-value')
  const showPoint = slot(point)

  function choose() {
    const { value } = select
    // Begins with the point where the vector is applied now, so the choice itself does not move
    // it. The zeros fill in only when there is none: no tail gives ['0', '0'], while a tail of
    // three is extended to five and cut back to three.
    if (value === A_POINT)
      return model.patch(id, {
        tail: inputTexts(model.ev(id).tail ?? [])
          .concat(['0', '0'])
          .slice(0, size()),
      })
    if (value && wouldChainCycle(model.state.items, id, value)) {
      ctx.toast('Eso formaría una cadena circular.', 'error')
      // The select already shows the refused choice, so it is set back to the stored one.
      return update()
    }
    model.patch(id, { tail: value ? { after: value } : null })
    fitIfNeeded()
  }
  const size = () => model.ev(id).tail?.length ?? 2

  function update() {
    const { tail } = model.item(id)!
    const leaders = model.state.items
      .filter((other) => other.kind === 'vec' && other.id !== id)
      .map((other) => [other.id, `la punta de ${nameLabel(other.name)} (a continuación)`] as const)
    const isPoint = Array.isArray(tail)
    showOptions(
      select,
      [['', 'el origen'], [A_POINT, 'un punto…'], ...leaders],
      isPoint ? A_POINT : (tail?.after ?? ''),
    )
    // The shape is false for the origin or another vector, and the number of coordinates for a
    // point. Going from two to three coordinates therefore rebuilds the fields, while a mere
    // change of text does not.
    showPoint([isPoint && tail.length], () => {
      if (!isPoint) return NOTHING
      const labels = tail.map((_, axis) => `Coordenada ${AXES[axis]} del punto de aplicación`)
      return tupleEditor(
        context,
        labels,
        () => model.item(id)!.tail as string[],
        (texts) => model.patch(id, { tail: texts }),
      )
    })
  }
  return [
    [h('label.vx-lab', {}, iconElement(iconAnchor, { size: 14 }), ' Aplicado en ', select), point],
    update,
  ]
}

function rangeEditor({ model }: VectorsPanelContext, id: string): Editor {
  const limits = (['min', 'max', 'step'] as const).map((limit, at) => {
    const label = ['mín', 'máx', 'paso'][at]!
    // A limit that was not set shows as blank, although the slider then uses the one from
    // `SLIDER`.
    const show = () => field.set(String(model.item(id)![limit] ?? ''))
    const field = editField('vx-comp', `${label} del deslizador`, (text) => {
      const number = numberIn(text, model.env())
      // Limits are stored as evaluated numbers, not as text. Text without a number, or a step of 0
      // or less, is refused and the field returns to the stored value.
      if (number !== undefined && (limit !== 'step' || number > 0)) model.patch(id, { [limit]: number })
      else field.value = field.defaultValue
    })
    return { el: h('label.vx-lab', {}, label, field), show }
  })
  const update = () => {
    for (const { show } of limits) show()
  }
  return [limits.map(({ el }) => el), update]
}
