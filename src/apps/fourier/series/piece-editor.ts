/*
 * Edits the pieces of a function as plain text, with the input fields as the only store of what is
 * being written. `read` collects the texts, `draw` writes them back, and `applied` remembers the
 * list last given to `render`, so that `markEdit` can tell whether anything differs. Adding or
 * removing a row changes only the fields; `submit` hands them to the caller, who is expected to
 * answer with `render`. `render` has to run before the buttons are used, because there are no rows
 * until then.
 */
import { textInput } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { tgButton, tgNote, tgRow, tgSection } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconAdd, iconApply, iconButton, iconElement, iconTrash } from '../../../shell/ui/icons.ts'
import { showValue } from '../../../shell/ui/text-field.ts'
import { enterField } from '../../../shell/writing/field.ts'
import type { FourierPiece } from '../harmonics/pieces.ts'
import { MOST_PIECES } from '../state.ts'

/** One row for each piece. What is written counts when it is applied. */
export function createPieceEditor({ apply }: { apply(pieces: FourierPiece[]): void }) {
  // Input events bubble up to the container, so rows made later need no listener of their own.
  const rows = h('.fou-pieces', { oninput: markEdit })
  let applied = ''
  const addButton = iconButton(iconAdd, 'Añadir tramo')
  const applyButton = tgButton('Aplicar', submit)
  applyButton.prepend(iconElement(iconApply, { size: 15 }))
  const el = tgSection(
    'Función a trozos en un periodo',
    rows,
    tgRow(addButton, applyButton),
    tgNote('x en [a, b); extremos numéricos: -pi, pi/2, 1…'),
  )
  el.open = false

  // The new piece starts where the last one ends and has no length yet: after [0, 1) comes [1, 1).
  // At the limit a click changes nothing.
  addButton.addEventListener('click', () => {
    const pieces = read()
    const end = pieces.at(-1)!.b
    if (pieces.length < MOST_PIECES) draw([...pieces, { expr: '0', a: end, b: end }])
  })

  function read(): FourierPiece[] {
    // Relies on the fields standing in the order f(x), left end, right end. An empty f(x) is read
    // as 0, while an empty end stays empty.
    return [...rows.children].map((row) => {
      const [expr, a = '', b = ''] = [...row.querySelectorAll('input')].map(({ value }) => value.trim())
      return { expr: expr || '0', a, b }
    })
  }

  function submit() {
    apply(read())
  }

  function render(pieces: readonly FourierPiece[]) {
    // Set before drawing, because `draw` ends by comparing the fields with it. The comparison is
    // of JSON text, so pieces need their keys in the order expr, a, b.
    applied = JSON.stringify(pieces)
    draw(pieces)
  }

  function draw(pieces: readonly FourierPiece[]) {
    // Rows that already say this stay. As many others take the new texts: the one that was just clicked keeps the caret.
    if (JSON.stringify(pieces) === JSON.stringify(read())) return markEdit()
    // The row numbers and the disabled state of the remove button depend on the count, so another
    // count needs new rows.
    if (pieces.length !== rows.children.length) rows.replaceChildren(...pieces.map(row))
    for (const [at, { expr, a, b }] of pieces.entries()) {
      const line = rows.children[at] as HTMLElement
      for (const [i, input] of line.querySelectorAll('input').entries()) showValue(input, [expr, a, b][i]!)
    }
    markEdit()
  }

  function markEdit() {
    rows.toggleAttribute('data-edited', JSON.stringify(read()) !== applied)
  }

  // The third parameter is the whole list, which `map` passes along; only its length is used, to
  // keep the last row from being removed.
  function row({ expr, a, b }: FourierPiece, index: number, { length }: readonly FourierPiece[]) {
    const field = (label: string, value: string) => unsaid(textInput(label, value, { class: 'tg-in' }))
    const remove = iconButton(iconTrash, `Quitar el tramo ${index + 1}`)
    remove.dataset.once = ''
    remove.disabled = length === 1
    // Filters what the fields say now, so unapplied text in the other rows survives.
    remove.addEventListener('click', () => draw(read().filter((_, at) => at !== index)))
    return h(
      '.fou-piece',
      {},
      `${index + 1}.`,
      field('f(x) del tramo', expr),
      'en [',
      field('Extremo izquierdo', a),
      ',',
      field('Extremo derecho', b),
      ')',
      remove,
    )
  }

  return {
    el,
    rows,
    render,
    submit,
    /** What was written and not yet applied, for whatever else changes the series. */
    written: (): { custom?: FourierPiece[]; preset?: 'custom' } =>
      rows.matches('[data-edited]') ? { custom: read(), preset: 'custom' } : {},
    // The buttons inside a row do not count, only its text fields.
    isInUse: () =>
      rows.contains(document.activeElement) && document.activeElement instanceof HTMLInputElement,
    // The section opens first, since a hidden field cannot take the focus.
    open() {
      el.open = true
      const first = rows.querySelector('input')
      if (first) enterField(first)
    },
  }
}
