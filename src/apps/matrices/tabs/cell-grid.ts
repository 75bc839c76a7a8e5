/*
 * Draws a matrix as a table of text fields and reports what happens in them through callbacks,
 * without storing the matrix itself. The owner calls `show` with the cells whenever they change;
 * the fields are rebuilt only for a new size and otherwise just get new values. Arrow keys,
 * whether physical or sent in by the owner, go through the same `move`.
 */
import { textInput } from '../../../kit/frames/controls.ts'
import { ARROWS, PHYSICAL_ACTIONS } from '../../../kit/keys.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { enterField } from '../../../shell/writing/field.ts'
import type { Position } from '../algebra/elimination.ts'
import { isBlockText } from '../library/editing.ts'
import { type Cells, LONGEST_CELL, sizeOf } from '../library/library.ts'

interface GridEvents {
  onFocus(at: Position): void
  onInput(at: Position, text: string): void
  /** A cell that was written is left. */
  onWritten(): void
  onBlock(at: Position, text: string): void
}

/** A text field for each cell of a matrix. */
export function createCellGrid({ onFocus, onInput, onWritten, onBlock }: GridEvents) {
  const name = h('span.mx-name', { 'aria-hidden': 'true' })
  const table = h('table', { role: 'grid' })
  let inputs: HTMLInputElement[][] = []
  // The size the fields were last built for; empty until the first `show`.
  let size = ''

  function focused(): Position | undefined {
    const i = inputs.findIndex((row) => row.some((input) => input === document.activeElement))
    return i < 0 ? undefined : [i, inputs[i]!.indexOf(document.activeElement as HTMLInputElement)]
  }

  /** The nearest cell, when the matrix has become smaller. */
  function focus([i, j]: Position) {
    const row = inputs[i] ?? inputs.at(-1)!
    enterField(row[j] ?? row.at(-1)!)
  }

  /** From the cell that has the focus; past an edge it goes on as text does. False when no cell has it. */
  function move(direction: string | undefined): boolean {
    const [from, by] = [focused(), ARROWS[direction ?? '']]
    if (!from || !by) return false
    const width = inputs[0]!.length
    const count = inputs.length * width
    // Treats the cells as one line of text and wraps at both ends. In a 3×3 matrix, right from [0,
    // 2] is place 3, which is [1, 0]; left from [0, 0] is -1 + 9 = 8, which is [2, 2]. Adding
    // `count` keeps the remainder from going negative.
    const place = ((from[0] + by.down) * width + from[1] + by.right + count) % count
    focus([Math.floor(place / width), place % width])
    return true
  }

  function createInput(at: Position) {
    const input: HTMLInputElement = textInput(null, '', {
      inputmode: 'decimal',
      maxlength: LONGEST_CELL,
      onfocus: () => onFocus(at),
      oninput: () => onInput(at, input.value),
      onchange: onWritten,
      onpaste(event: ClipboardEvent) {
        const text = event.clipboardData?.getData('text') ?? ''
        // Plain text is left to the browser's own paste; only a block is taken over.
        if (!isBlockText(text)) return
        event.preventDefault()
        onBlock(at, text)
      },
      onkeydown(event: KeyboardEvent) {
        // Shift is left alone so that text can be selected. The order matters: `move` acts at
        // once, so it must come after the check on the caret, and the key is swallowed only if the
        // focus really moved.
        if (event.shiftKey || !leavesCell(input, event.key) || !move(PHYSICAL_ACTIONS[event.key])) return
        event.preventDefault()
        event.stopPropagation()
      },
    })
    return input
  }

  function show(letter: string, cells: Cells) {
    // Read before the rebuild, since replacing the table's children takes the focused field out of
    // the page.
    const at = focused()
    if (sizeOf(cells) !== size) {
      size = sizeOf(cells)
      // Each field keeps its position for life, which holds because a change of size makes new
      // fields.
      inputs = cells.map((row, i) => row.map((_, j) => createInput([i, j])))
      const rows = inputs.map((row, i) =>
        h(
          'tr',
          {},
          h('th', { scope: 'row' }, i + 1),
          row.map((input) => h('td', {}, input)),
        ),
      )
      table.replaceChildren(h('tbody', {}, rows))
    }
    name.textContent = `${letter} =`
    table.ariaLabel = `Matriz ${letter}`
    for (const [i, row] of inputs.entries()) {
      for (const [j, input] of row.entries()) {
        // Setting the value from code fires no input event, so this doesn't come back through
        // `onInput`.
        input.value = cells[i]![j]!
        input.ariaLabel = `${letter} fila ${i + 1} columna ${j + 1}`
      }
    }
    if (at && !focused()) focus(at)
  }

  function mark(isFault: (text: string) => boolean) {
    for (const input of inputs.flat()) input.ariaInvalid = String(isFault(input.value))
  }

  return { el: h('.mx-grid', {}, name, h('.mx-cells', {}, table)), show, mark, focus, focused, move }
}

/** On a real keyboard, left and right belong to the caret until it is at the edge. */
function leavesCell(
  { selectionStart: start, selectionEnd: end, value }: HTMLInputElement,
  key: string,
): boolean {
  // True for an empty cell and for one whose whole text is selected: there is no caret position to
  // protect.
  if (start === 0 && end === value.length) return true
  // Left needs the caret at the start and right needs it at the end. Other keys pass, and `move`
  // turns down those that are not arrows.
  return key === 'ArrowLeft' ? end === 0 : key !== 'ArrowRight' || start === value.length
}
