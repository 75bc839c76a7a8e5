/*
 * Builds one row of the object list and updates it in place. `createRow` makes the elements once;
 * `update` then compares the item and the selection with those of the last call and changes what
 * differs. The two slots hold the value editor and the extra editor, which are rebuilt only when
 * their shape changes. Clicks and edits go to the model by id, and the row shows them when
 * `update` is called with the new item.
 */
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  type IconNode,
  iconCircleEmpty,
  iconCircleTicked,
  iconElement,
  iconEyeCrossed,
  iconEyeOpen,
} from '../../../shell/ui/icons.ts'
import { enterField } from '../../../shell/writing/field.ts'
import { vectorValueText } from '../algebra/components.ts'
import { messageOf } from '../algebra/error.ts'
import { nameLabel } from '../language/names.ts'
import { COLORS } from '../objects/edits.ts'
import type { ObjectEvaluation, VectorItem } from '../objects/evaluation.ts'
import type { VectorsPanelContext } from '../workspace.ts'
import { editField, iconAction, setText, slot } from './parts.ts'
import { extraEditor, NOTHING, valueEditor } from './row-editors.ts'

export type Row = ReturnType<typeof createRow>

/** One object of the list. It is built once and changed in place, so that a field or a slider in use stays in use. */
export function createRow(context: VectorsPanelContext, id: string, removeSelection: () => void) {
  const { model, ctx } = context
  const { state } = model
  const item = () => model.item(id)!
  // The item drawn last, compared by identity. A change shows in full only if the model replaces
  // the item instead of altering it.
  let shown: VectorItem | undefined
  // Undefined at first, so it equals neither true nor false and the first update sets icon and
  // title.
  let wasSelected: boolean | undefined

  const check = iconAction(iconCircleEmpty, '', () => model.toggleSelected(id), 'vx-check')
  const recolor = () => model.patch(id, { color: (item().color + 1) % COLORS })
  const swatch = h('button.vx-swatch', { type: 'button', title: 'Cambiar el color', onclick: recolor })
  const eye = iconAction(iconEyeOpen, '', () => model.patch(id, { visible: !item().visible }), 'vx-eye')
  const name = h('button.vx-name', {
    type: 'button',
    title: 'Renombrar',
    // The first click on a name selects its row; a click while it is selected opens the rename
    // field.
    onclick: () => (state.sel.includes(id) ? rename() : model.select([id])),
  })
  const [value, extra] = [h('span.vx-value'), h('.vx-row-extra')]
  const [showValue, showExtra] = [slot(value), slot(extra)]
  const [reading, note, error] = [h('span.vx-val'), h('span.note.vx-note'), h('p.vx-row-err')]
  const el = h(
    '.vx-row',
    { role: 'option', dataset: { id }, onclick: selectByClick },
    h('.vx-row-main', {}, check, swatch, eye, name, h('span.vx-eq', {}, '='), value, reading, note),
    error,
    extra,
  )

  // Clicks on a row's controls leave the selection to those controls. Elsewhere a plain click
  // selects only this row, and one with Ctrl, Meta or Shift adds or removes it.
  function selectByClick(event: MouseEvent) {
    // The path, not the target: a button may have changed its icon by now.
    if (
      event
        .composedPath()
        .some((part) => part instanceof Element && part.matches('input, select, button, label'))
    )
      return
    if (event.ctrlKey || event.metaKey || event.shiftKey) model.toggleSelected(id)
    else model.select([id])
  }

  function rename() {
    const label = nameLabel(item().name)
    const field = editField('vx-name-in', `Nuevo nombre de ${label}`, (typed) => {
      field.set(label)
      try {
        if (typed) model.rename(id, typed)
      } catch (refusal) {
        ctx.toast(messageOf(refusal), 'error')
      }
    })
    // Also makes the label the stored text, so leaving the field without an edit renames nothing.
    field.set(label)
    // Runs however the field is left. The browser fires `change` before `focusout`, so an edit is
    // committed before the field is removed.
    field.addEventListener('focusout', () => {
      name.hidden = false
      field.remove()
    })
    name.after(field)
    name.hidden = true
    // Comes after the insertion, because an element outside the document cannot take the focus.
    enterField(field)
  }

  function update(now: VectorItem) {
    const evaluation = model.ev(id)
    const isSelected = state.sel.includes(id)
    if (isSelected !== wasSelected) {
      el.ariaSelected = String(isSelected)
      if (isSelected) dress(check, iconCircleTicked, 'Quitar de la selección')
      else dress(check, iconCircleEmpty, 'Añadir a la selección (varios)')
    }
    if (now.visible !== shown?.visible) {
      dress(eye, now.visible ? iconEyeOpen : iconEyeCrossed, now.visible ? 'Ocultar' : 'Mostrar')
    }
    const isFree = now.def === undefined
    if (now !== shown) {
      // Colours are stored from 0 and the style variables count from 1, so colour 0 uses
      // `--plot-1`.
      el.style.setProperty('--color', `var(--plot-${now.color + 1})`)
      eye.hidden = now.kind !== 'vec'
      setText(name, nameLabel(now.name))
      swatch.ariaLabel = `Color de ${nameLabel(now.name)}`
    }
    // Numbers are brought up to date even when the item is the same, since their slider takes its
    // position from the evaluation.
    if (now !== shown || now.kind === 'num') {
      // The name is part of the shape because the editor's labels contain it. A new name, a switch
      // between free and defined, or another number of components builds the editor anew.
      showValue([now.name, now.kind, isFree, now.comps?.length], () => valueEditor(context, now))
    }
    const isProjected = state.dim === 2 && evaluation.tail?.length === 3
    setText(reading, readingOf(now.def === undefined ? now.comps : undefined, isFree, evaluation))
    setText(note, isProjected ? 'z se conserva (3D); en el plano se ve su proyección en xy' : '')
    setText(error, evaluation.error ?? '')
    const isAlone = isSelected && state.sel.length === 1
    // With several rows selected none is alone, so the extra part is empty in all of them.
    showExtra([isAlone, now.kind, isFree], () =>
      isAlone ? extraEditor(context, now, removeSelection) : NOTHING,
    )
    // Set at the end, as the comparisons above need the previous item.
    shown = now
    wasSelected = isSelected
  }

  return { el, update }
}

function dress(button: HTMLElement, icon: IconNode, title: string) {
  button.replaceChildren(iconElement(icon))
  button.title = button.ariaLabel = title
}

/** The value of a definition; the decimals of components that were typed as something else. */
function readingOf(typed: readonly string[] = [], isFree: boolean, { val }: ObjectEvaluation): string {
  if (!val) return ''
  if (!isFree) return `= ${vectorValueText(val)}`
  // A free number and a vector of whole components need no reading beside their fields.
  if (val.t === 's' || val.c.every((x) => x.isInt())) return ''
  const decimals = val.c.map((x) => x.toApprox(4))
  const numbers = decimals.map((text) => Number(text.replace('−', '-')))
  // Nothing is added when the fields already say the same: 0,5 is read as 0.5 and matches. A text
  // such as 1/2 is not a number to `Number`, gives NaN and so matches nothing, which makes the
  // reading appear.
  if (numbers.every((x, i) => x === Number(typed[i]?.replace(',', '.')))) return ''
  // Tells whether the rounding lost anything: 1/2 is exactly 0.5 and gets an equals sign, while
  // 1/3 differs from its rounded decimals and gets ≈.
  const isWhole = numbers.every((x, i) => x === val.c[i]!.toNumber())
  return `${isWhole ? '=' : '≈'} (${decimals.join(', ')})`
}
