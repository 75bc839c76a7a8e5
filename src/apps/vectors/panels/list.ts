/*
 * Keeps the list of vectors and numbers in step with the model, together with its command line and
 * its toolbar. Actions change the model, and `render` then matches the rows to the items, reusing
 * the row of each id. Key events take two paths: `navField` handles them while a field or the
 * command line has the focus, and `key` moves the selection or acts on it. Both report whether
 * they used the key.
 */
import { focusedField, isTextField } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconAdd, iconCopy, iconRanges, iconRedo, iconTrash, iconUndo } from '../../../shell/ui/icons.ts'
import { createScrollRow } from '../../../shell/ui/scroll-row.ts'
import { continueField, enterField, isOffered } from '../../../shell/writing/field.ts'
import { nameLabels } from '../language/names.ts'
import { COLORS, freezeObject, newObjectId, nextFreeName } from '../objects/edits.ts'
import type { Panel, VectorsPanelContext } from '../workspace.ts'
import { createVectorCommandLine } from './command-line.ts'
import { abandon, iconAction, textAction } from './parts.ts'
import { createRow, type Row } from './row.ts'

const FIELDS = '.vx-comp, .vx-def'

export function createVectorListPanel(context: VectorsPanelContext): Panel {
  const { model, ctx } = context
  const { state } = model
  const cmd = createVectorCommandLine(context)
  // Rows by object id, kept between renders so that their elements, focus and drags survive.
  const rows = new Map<string, Row>()
  const list = h('.vx-list', {
    role: 'listbox',
    'aria-label': 'Vectores y números',
    'aria-multiselectable': 'true',
  })
  const empty = h(
    'p.note.vx-empty',
    {},
    'No hay vectores. Pulsa «Vector», escribe u = (3, 2) o dibuja con el lápiz del plano.',
  )
  const tools = h(
    '.vx-tools',
    { role: 'toolbar', 'aria-label': 'Acciones de la lista' },
    textAction(iconAdd, 'Vector', 'Nuevo vector', () => reveal(model.create('vec'))),
    textAction(iconRanges, 'Número', 'Nuevo número con deslizador', () => reveal(model.create('num'))),
    textAction(iconCopy, 'Duplicar', 'Duplicar los seleccionados', duplicate),
    textAction(iconTrash, 'Borrar', 'Borrar los seleccionados (tecla del)', remove),
    iconAction(iconUndo, 'Deshacer', context.travel('undo')),
    iconAction(iconRedo, 'Rehacer', context.travel('redo')),
  )
  const toolRow = createScrollRow(tools, { prev: 'Acciones anteriores', next: 'Más acciones' })

  // Works only once the row has been rendered; for an id without a row it does nothing.
  const reveal = (id: string) => rows.get(id)?.el.scrollIntoView({ block: 'nearest' })

  function duplicate() {
    if (!state.sel.length) return ctx.toast('Selecciona primero un objeto.')
    // A working copy that grows with each duplicate, so the next id and name are chosen with the
    // earlier copies already counted. `state.items` keeps its old length until `setItems`.
    const items = [...state.items]
    for (const item of model.selected()) {
      const copy = {
        id: newObjectId(items),
        name: nextFreeName(items, item.kind),
        color: (item.color + 1) % COLORS,
      }
      // The new id, name and colour are spread last, because they must replace those of the frozen
      // original.
      items.push({ ...freezeObject(item, model.ev(item.id)), ...copy })
    }
    // The copies are what lies beyond the old length: with 3 items and 2 selected, `items` has 5
    // and `slice(3)` yields the two new ones.
    model.setItems(items, { select: items.slice(state.items.length).map(({ id }) => id) })
  }

  function remove() {
    // The names have to be read before the removal, since the selected items can no longer be
    // looked up after it.
    const names = nameLabels(model.selected().map(({ name }) => name))
    if (!names) return ctx.toast('Selecciona primero lo que quieras borrar.')
    const frozen = nameLabels(model.remove(state.sel))
    ctx.toast(
      `Borrado ${names}${frozen && `; ${frozen} quedan con su valor actual`}. Deshacer: botón ↶ o tecla undo.`,
    )
  }

  function render() {
    cmd.follow()
    empty.hidden = state.items.length > 0
    const ids = new Set(state.items.map(({ id }) => id))
    // `rows.delete` returns true for an entry that was there, so the element goes along with its
    // entry. A Map allows deletion while it is being iterated.
    for (const [id, { el }] of rows) if (!ids.has(id) && rows.delete(id)) el.remove()
    // Walks the existing elements alongside the items. A row that already stands at `place` is not
    // touched, because inserting it again would take the focus from a field inside it. Others are
    // put before `place`, which then stays where it is.
    let place = list.firstChild
    for (const item of state.items) {
      const row = rows.get(item.id) ?? createRow(context, item.id, remove)
      rows.set(item.id, row)
      row.update(item)
      if (row.el === place) place = place.nextSibling
      else list.insertBefore(row.el, place)
    }
  }

  function navField({ action, ascii, shift }: KeyEvent): boolean {
    if (document.activeElement === cmd.input && action === 'enter') {
      cmd.exec()
      return true
    }
    const field = focusedField(list)
    if (!(field instanceof HTMLInputElement && isTextField(field))) return false
    goToLine(field, ascii)
    if (action === 'esc') {
      abandon(field)
      return true
    }
    // Enter goes on to the next vector too, as in a matrix.
    const part = action === 'enter' ? list : field.closest('.vx-row')!
    const fields = [...part.querySelectorAll<HTMLInputElement>(FIELDS)]
    // Null while text is selected, so that left and right then stay in the field instead of
    // leaving it.
    const caret = field.selectionStart === field.selectionEnd ? field.selectionStart : null
    const goesBack = action === 'tab' ? shift : action === 'left' && caret === 0
    const goesOn =
      action === 'tab' ? !shift : action === 'enter' || (action === 'right' && caret === field.value.length)
    // Past either end the index finds nothing and `next` is undefined. In a row with two
    // components, right at the end of the second asks for index 2 and the key is left to the
    // field.
    const next = goesBack || goesOn ? fields[fields.indexOf(field) + (goesOn ? 1 : -1)] : undefined
    if (next) enterField(next)
    // Tab counts as used even without a next field, so it does not leave the row at its ends.
    return Boolean(next) || action === 'tab'
  }

  /** Who begins with a name has finished the components: w = u + v is no value for the next one, which Enter has entered. */
  function goToLine(field: EventTarget | null, typed = '') {
    const isNext = isTextField(field) && field.matches('.vx-comp') && isOffered(field)
    // Only a single letter or a bar counts. Key names such as Enter are longer and do not match,
    // nor does the empty default.
    if (isNext && /^[a-z|]$/i.test(typed)) continueField(cmd.input)
  }

  // Before the field itself, which a real keyboard's Enter leaves when no other follows.
  list.addEventListener(
    'keydown',
    ({ key, target, isComposing, ctrlKey, metaKey }) => {
      // With Ctrl or Meta a letter is a shortcut and not the beginning of a name.
      if (!ctrlKey && !metaKey) goToLine(target, key)
      // An Enter during composition confirms the composed text and must not move on.
      if (key === 'Enter' && !isComposing)
        navField({ id: 'enter', action: 'enter', shift: false, alpha: false })
    },
    true,
  )

  function step(by: number) {
    const { items, sel } = state
    const at = items.findIndex(({ id }) => id === sel.at(-1))
    // Starts from the object selected last and stops at the ends: with 3 items, down from index 2
    // stays at 2. Without a selection it takes the first item, and an empty list gives undefined.
    const next = items[at < 0 ? 0 : Math.min(items.length - 1, Math.max(0, at + by))]
    if (!next) return
    model.select([next.id])
    reveal(next.id)
  }

  return {
    el: h('.vx-zone.vx-listzone', {}, cmd.el, toolRow.el, list, empty),
    render,
    navField,
    line: () => cmd.input,
    // Enter goes to the first field of the first selected row, or to the command line if there is
    // none.
    key({ action }) {
      if (action === 'up' || action === 'down') step(action === 'up' ? -1 : 1)
      else if (action === 'enter')
        enterField(rows.get(state.sel[0] ?? '')?.el.querySelector<HTMLInputElement>(FIELDS) ?? cmd.input)
      else if (action === 'del') remove()
      else return false
      return true
    },
  }
}
