import { choiceList, labelled, textButton, textInput } from '../../../kit/frames/controls.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import type { OverlayStack } from '../../../shell/overlays.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  buildMatrixLatex,
  MATRIX_BRACKETS,
  MATRIX_CONTENTS,
  MOST_ROWS,
  matrixNameLatex,
  matrixSize,
  nextMatrixName,
} from './matrix-latex.ts'

const GRID = 12

/** Asks for the size, the content and the name of a matrix, and gives its LaTeX. */
export function MatrixSizePicker(
  overlays: OverlayStack,
  { names, onInsert }: { names: readonly string[]; onInsert(latex: string): void },
) {
  const overlay = overlays.open({ title: 'Matriz de cualquier tamaño', className: 'nb-dialog', onKey })
  const rows = sizeField()
  const cols = sizeField()
  const size = h('output.nb-size')
  const content = choiceList(
    null,
    MATRIX_CONTENTS.map((label) => [label, label]),
  )
  const bracket = choiceList(
    null,
    Object.entries(MATRIX_BRACKETS).map(([label, env]) => [env, label]),
  )
  const name = textInput(null, nextMatrixName(names), { class: 'mono', dataset: { osk: 'off' } })
  const cells = Array.from({ length: GRID * GRID }, (_, at) => {
    const [row, col] = [Math.floor(at / GRID) + 1, (at % GRID) + 1]
    const show = () => light(row, col)
    return h('button.nb-cell', {
      type: 'button',
      'aria-label': `${row} × ${col}`,
      tabindex: -1,
      onpointermove: show,
      onfocus: show,
      onclick: () => {
        rows.value = String(row)
        cols.value = String(col)
        showTyped()
        // Enter goes on from here.
        rows.focus()
      },
    })
  })

  overlay.body.append(
    h(
      '.nb-matrix',
      {},
      h('.nb-sizes', {}, labelled('Filas', rows), labelled('Columnas', cols), size),
      h('.nb-grid', { onpointerleave: showTyped }, cells),
      h(
        '.nb-matrix-form',
        {},
        labelled('Contenido', content),
        labelled('Se encierra con', bracket),
        labelled('Nombre', name),
      ),
    ),
    h(
      '.row.nb-buttons',
      {},
      textButton('Cancelar', overlay.close),
      textButton('Escribir en la fórmula', () => insert()),
      textButton('Definir con nombre', insertNamed, { primary: true }),
    ),
    h(
      'p.note',
      {},
      'Con el ratón hasta 12 × 12; escribiendo, hasta 20 × 20. Tab pasa de una casilla a la siguiente. ',
      h('b', {}, 'Definir con nombre'),
      ' escribe A := […]: al pulsar Enter queda guardada (menú Var) y se opera con ella: ',
      h('span.mono', {}, 'A·B, 2A − B, A^T, A^-1, det(A), adj(A), rref(A), resolver(A, b)'),
      '. ',
      h('b', {}, 'Escribir en la fórmula'),
      ' la pone suelta, sin nombre.',
    ),
  )
  overlay.el.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' || event.target instanceof HTMLButtonElement) return
    event.preventDefault()
    insertNamed()
  })
  name.addEventListener('input', () => name.removeAttribute('aria-invalid'))
  showTyped()
  rows.focus()
  rows.select()

  function sizeField() {
    const range = { min: 1, max: MOST_ROWS, inputmode: 'numeric' }
    return textInput(null, 3, { type: 'number', ...range, oninput: showTyped })
  }

  function showTyped() {
    light(matrixSize(rows.value), matrixSize(cols.value))
  }

  function light(height: number, width: number) {
    size.textContent = `${height} × ${width}`
    cells.forEach((cell, at) => {
      cell.classList.toggle('on', Math.floor(at / GRID) < height && at % GRID < width)
    })
  }

  function insertNamed() {
    const latex = matrixNameLatex(name.value.trim())
    if (latex !== null) return insert(`${latex}:=`)
    name.setAttribute('aria-invalid', 'true')
    name.focus()
  }

  function insert(before = '') {
    const matrix = buildMatrixLatex(
      matrixSize(rows.value),
      matrixSize(cols.value),
      content.value,
      bracket.value,
    )
    overlay.close()
    onInsert(before + matrix)
  }

  /** In a field for a size the arrows count, and a digit begins anew. */
  function onKey({ action, ascii = '' }: KeyEvent): boolean {
    const field = [rows, cols].find((field) => field === document.activeElement)
    if (!field) return false
    if (action === 'up' || action === 'down') {
      field.value = String(matrixSize(String(matrixSize(field.value) + (action === 'up' ? 1 : -1))))
    } else if (/^\d$/.test(ascii) && !action) field.value = ascii
    else return false
    showTyped()
    return true
  }
}
