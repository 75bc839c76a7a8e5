/*
 * Lets the user edit the library of matrices: a grid for the current one, a live preview, and
 * controls to resize, fill, paste, add and delete. Typing writes straight into the state and
 * refreshes the preview after a pause, so the grid is not redrawn under the caret. Other edits to
 * the cells or the library go through a small set of operations that save and then call `render`,
 * which brings letters, size, grid, chips and preview into line with the state.
 */
import { choiceList, optionsOf, showOptions } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { type NxView, nxBox } from '../../../kit/frames/numeric/numeric-frame.ts'
import { focusedField } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Position } from '../algebra/elimination.ts'
import { filled, inOwnMarks, readGridPaste, resized, TEMPLATES, withBlock } from '../library/editing.ts'
import { type Cells, editedLetter, freeLetter, lettersOf, sizeOf } from '../library/library.ts'
import { loadMatrixOperand, readCell } from '../library/operand.ts'
import { choiceMenu } from '../parts/compute-block.ts'
import { formula } from '../parts/formulas.ts'
import { actionButton } from '../parts/result-card.ts'
import type { MatricesApi } from '../state.ts'
import { createCellGrid } from './cell-grid.ts'

const HELP =
  'Celdas: 3/4, -2.5, sqrt(2), pi/3 o símbolos (a, x…). Flechas para moverse, enter para pasar a la siguiente, tab (teclado de la calculadora) para cambiar de matriz. Pega bloques copiados de Excel en cualquier celda.'

const KINDS = {
  exact: 'exacta (fracciones)',
  real: 'con decimales (entradas irracionales)',
  symbolic: 'simbólica (se calcula con el CAS)',
}

export function createEditorView(api: MatricesApi): NxView {
  const { state } = api
  // `render` is hoisted, so it can be passed before the grid and chips exist; it must not be
  // called until they do.
  const edit = createEdits(api, render)
  let previewTimer: ReturnType<typeof setTimeout> | undefined
  const grid = createCellGrid({
    onFocus(at) {
      // A copy, because the grid's field holds on to `at` as its own position.
      state.sel = [...at]
      api.persist()
    },
    onInput([i, j], text) {
      // Changes the cell in place and keeps the same matrix object, so the rows and columns
      // remembered for it in `whole` are not lost.
      edit.cells()[i]![j] = text
      api.persist()
      clearTimeout(previewTimer)
      // The timer restarts with each keystroke, so the matrix is parsed once typing has paused for
      // 250 ms.
      previewTimer = setTimeout(showPreview, 250)
    },
    onWritten() {
      const fault = showPreview()
      if (fault) api.ctx.toast(fault, 'error')
    },
    onBlock(at, text) {
      try {
        edit.paste(at, text)
      } catch (error) {
        api.ctx.toast((error as Error).message, 'error')
      }
    },
  })
  const letters: HTMLSelectElement = unsaid(
    h('select.field', { 'aria-label': 'Matriz en edición', onchange: () => edit.select(letters.value) }),
  )
  const templates: HTMLSelectElement = choiceList(
    'Plantilla',
    [['', 'Plantilla…'], ...optionsOf(TEMPLATES)],
    undefined,
    {
      onchange() {
        if (templates.value) edit.fill(templates.value)
        // Goes back to the heading; otherwise choosing the same template twice running would fire
        // no change event.
        templates.value = ''
      },
    },
  )
  const size = h('span', { 'aria-live': 'polite' })
  const preview = h('.mx-out', { 'aria-live': 'polite' })
  const chips = createLibraryChips(api, edit.select)
  const el = h(
    '.mx-editor',
    {},
    h(
      '.mx-bar',
      {},
      h('label', {}, h('span.mx-word', {}, 'Matriz'), letters, size),
      actionButton(api, 'Filas −', 'Quitar una fila', () => edit.grow(-1, 0)),
      actionButton(api, 'Filas +', 'Añadir una fila', () => edit.grow(1, 0)),
      actionButton(api, 'Col −', 'Quitar una columna', () => edit.grow(0, -1)),
      actionButton(api, 'Col +', 'Añadir una columna', () => edit.grow(0, 1)),
    ),
    h(
      '.mx-bar',
      {},
      templates,
      actionButton(api, 'Nueva', 'Crear una matriz nueva', () => edit.add(resized([], 2, 2))),
      actionButton(api, 'Duplicar', 'Duplicar esta matriz', () => edit.add(structuredClone(edit.cells()))),
      actionButton(
        api,
        'Pegar',
        'Pegar desde el portapapeles (Excel, hoja de cálculo o texto)',
        edit.pasteClipboard,
      ),
      actionButton(api, 'Borrar', 'Eliminar esta matriz de la biblioteca', edit.remove),
    ),
    grid.el,
    nxBox('help', HELP),
    preview,
    h('h3', {}, 'Biblioteca'),
    chips.el,
  )

  /** Gives back what is wrong with the matrix, which may stand below the visible part. */
  function showPreview(): string | undefined {
    // A preview made now replaces one that is still waiting, whether it comes from a redraw or
    // from leaving a cell.
    clearTimeout(previewTimer)
    // A blank cell is read as 0, so it is not marked as a fault.
    grid.mark((text) => !readCell(text.trim() || '0'))
    const cells = edit.cells()
    try {
      const { latex, kind, notes } = loadMatrixOperand(state.mats, state.cur)
      const shape = cells.length === cells[0]!.length ? ' · cuadrada' : ''
      const about = nxBox('help', [`${sizeOf(cells)} · ${KINDS[kind]}${shape}`, ...notes].join('. '))
      preview.replaceChildren(formula(api.ctx, `${state.cur} ${latex}`), about)
    } catch (error) {
      const { message } = error as Error
      preview.replaceChildren(nxBox('error', message))
      return message
    }
  }

  function render() {
    // Settled first, because everything below, `edit.cells()` included, looks up the matrix under
    // `state.cur`.
    state.cur = editedLetter(state)
    showOptions(
      letters,
      lettersOf(state.mats).map((letter) => [letter, letter]),
      state.cur,
    )
    size.textContent = sizeOf(edit.cells())
    grid.show(state.cur, edit.cells())
    chips.show()
    showPreview()
  }

  function handleKey({ action, ascii, shift }: KeyEvent): boolean {
    // With no cell focused, a printable character puts the focus on the last cell used, unless
    // another field of the editor has it. The answer is still false, so that the key goes on to be
    // typed.
    if (!grid.focused()) {
      // The frame then types the character over the cell's text.
      if (ascii && !action && !focusedField(el)) grid.focus(state.sel)
      return false
    }
    // Enter counts as a step to the right, and the grid's wrap takes it from the end of a row to
    // the start of the next.
    if (action !== 'tab') return grid.move(action === 'enter' ? 'right' : action)
    const all = lettersOf(state.mats)
    // Wraps both ways. With A, B and C, going back from A gives -1, which `at` reads as C; going
    // on from C gives 3 % 3 = 0, which is A.
    edit.select(all.at((all.indexOf(state.cur) + (shift ? -1 : 1)) % all.length)!)
    // After `select`, which redraws the grid: the cells of the new matrix may be new fields.
    grid.focus([0, 0])
    return true
  }

  // Built anew on each call, so it follows the library. It lists the first nine letters; the
  // others can be reached through the select, the chips or tab.
  const menu = () => [
    choiceMenu(
      api,
      'Editor: matriz',
      lettersOf(state.mats)
        .slice(0, 9)
        .map((letter) => [letter, `Editar ${letter}`]),
      edit.select,
    ),
    choiceMenu(api, 'Editor: plantilla', optionsOf(TEMPLATES), edit.fill),
  ]
  return { el, answer: grid.el, render, handleKey, menu }
}

/** What the editor does to the library. Each edit is saved and shown; one that cannot be made throws its sentence. */
function createEdits({ state, persist, ctx }: MatricesApi, render: () => void) {
  const cells = () => state.mats[state.cur]!.cells
  /** With the rows and columns that were taken away from a matrix: they come back as they were. */
  const whole = new WeakMap<object, Cells>()
  // Puts a new object in the library and remembers under it the widest known cells. When `all` is
  // not given, as for a template or a paste, anything hidden before is forgotten. The weak map
  // lets the entry of a replaced object go with it.
  function replace(next: Cells, all = next) {
    state.mats[state.cur] = { cells: next }
    whole.set(state.mats[state.cur]!, all)
    persist()
    render()
  }
  function select(letter: string) {
    state.cur = letter
    state.sel = [0, 0]
    persist()
    render()
  }
  function paste(at: Position, text: string) {
    // Checked before anything is replaced, so a refused text leaves the matrix as it was.
    const pasted = readGridPaste(text)
    if (!pasted) throw new Error('Solo se pegan tablas de números, de 10×10 como mucho.')
    replace(withBlock(cells(), inOwnMarks(pasted.cells, text, cells()), at))
    const doubt = pasted.doubt ? ` ${pasted.doubt}.` : ''
    ctx.toast(`Pegado un bloque de ${sizeOf(pasted.cells)}.${doubt}`, 'ok')
  }
  return {
    cells,
    select,
    paste,
    fill: (template: string) => replace(filled(cells(), TEMPLATES[template]!)),
    grow(rows: number, columns: number) {
      // Lays the current cells over the remembered ones, so what was typed since wins and only the
      // hidden part comes from memory. A 3×3 matrix cut to 2×3 and grown again gets its third row
      // back.
      const all = withBlock(whole.get(state.mats[state.cur]!) ?? [], cells(), [0, 0])
      replace(resized(all, cells().length + rows, cells()[0]!.length + columns), all)
    },
    add(fresh: Cells) {
      const letter = freeLetter(state.mats)
      state.mats[letter] = { cells: fresh }
      select(letter)
    },
    remove() {
      // The rest of the editor relies on there being a current matrix, and `select` below needs a
      // letter to go to.
      if (lettersOf(state.mats).length === 1) throw new Error('Debe quedar al menos una matriz.')
      delete state.mats[state.cur]
      // Said before `select`, which changes `state.cur` to another letter.
      ctx.toast(`Matriz ${state.cur} eliminada.`)
      select(lettersOf(state.mats)[0]!)
    },
    async pasteClipboard() {
      // Gives undefined both when the browser offers no clipboard object and when reading is
      // refused. An empty clipboard is a string and goes on to `paste`.
      const text = await navigator.clipboard?.readText().catch(() => undefined)
      if (text === undefined) {
        throw new Error('El navegador no dejó leer el portapapeles: pega con Ctrl+V dentro de una celda.')
      }
      paste([0, 0], text)
    },
  }
}

function createLibraryChips({ state }: MatricesApi, select: (letter: string) => void) {
  const el = h('.mx-chips', { role: 'list', 'aria-label': 'Biblioteca de matrices' })
  let listed = ''
  function show() {
    const sizes = lettersOf(state.mats).map((letter) => [letter, sizeOf(state.mats[letter]!.cells)] as const)
    // The chips are rebuilt only when a letter or a size has changed, so a plain change of matrix
    // keeps the buttons and the focus on them.
    if (String(sizes) !== listed) {
      listed = String(sizes)
      const chip = ([letter, size]: (typeof sizes)[number]) =>
        h(
          'button.chip',
          { type: 'button', value: letter, title: `Editar ${letter}`, onclick: () => select(letter) },
          h('b', {}, letter),
          ` ${size}`,
        )
      el.replaceChildren(...sizes.map((entry) => h('span', { role: 'listitem' }, chip(entry))))
    }
    // Runs on every call, since the current letter can change while the list stays the same.
    for (const chip of el.querySelectorAll('button')) chip.ariaPressed = String(chip.value === state.cur)
  }
  return { el, show }
}
