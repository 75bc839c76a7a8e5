/*
 * Edits a square matrix A and a column b as text, and answers operations on them in one shared
 * panel. An operation notes itself in `asked` and `answered`, settles and reads the cells, and
 * then shows its result or marks the cell at fault. The exact eigenvalues go to the algebra engine
 * as text instead, and arrive later. Any edit empties the panel, so an answer is not left beside
 * cells that it does not belong to.
 */
import { parseComplexExpr } from '../../../kit/complex/parser.ts'
import { textInput } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import {
  createCasPanel,
  markFault,
  runCas,
  type TgTab,
  tgButton,
  tgError,
  tgFill,
  tgLatex,
  tgNote,
  tgRow,
  tgSelect,
} from '../../../kit/frames/tool-frame.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { remarksOnAngles } from '../mathematics/line.ts'
import { CellFault, readSystem, type System, settleCells } from '../mathematics/system.ts'
import { type ComplexTabContext, MAX_SIZE, MAX_TEXT } from '../state.ts'
import { toCasText } from '../writing/cas-text.ts'
import { MATRIX_OPERATIONS } from '../writing/matrix-operations.ts'
import { casAnswer } from './cards.ts'

const SIZES = Array.from({ length: MAX_SIZE }, (_, k) => [String(k + 1), `${k + 1}×${k + 1}`] as const)

/** Determinant, inverse, system and eigenvalues of a complex matrix. */
export function createComplexMatrixTab(api: ComplexTabContext): TgTab {
  const { ctx } = api
  const saved = api.state.matrix
  const out = createCasPanel()
  // The b column counts as given only while the system is what is asked for; otherwise its value
  // is empty. `asked` and `system` are declared below, so `value` must not be called before this
  // function has reached them.
  const grid = saidAs(h('.cx-grid'), {
    name: 'b',
    value: () => (asked === system.run ? `${saved.n}×1` : ''),
  })
  const size = saidAs(tgSelect('Tamaño', SIZES, String(saved.n), resize), { name: 'A' })
  size.control!.ariaLabel = 'Tamaño n'
  /** What the answer in sight is to, and the angle unit in which the cells were read for it. */
  let answered: { run(): void; angle: string } | undefined

  // The title falls back on the label where an operation has none. Whatever `answer` throws is
  // caught in `run`, which shows its message.
  const numeric = MATRIX_OPERATIONS.map(({ button, label, title = label, answer }) =>
    operation(button, title, label, (system) => {
      const { latex, warning, note } = answer(system)
      out.show(
        tgLatex(ctx, latex, true),
        warning && h('p.warning', {}, warning),
        [note, ...notesOn(settleCells(saved))].map(tgNote),
      )
    }),
  )
  const exact = operation('λ exactos', 'Autovalores exactos con el CAS', 'Autovalores exactos (CAS)', () => {
    // An empty cell is written as 0. The engine gets the texts of the cells and not the numbers of
    // `system`, which keeps the entries exact.
    const write = (text: string) => toCasText(parseComplexExpr(text.trim() || '0'), new Map(), api.getAngle())
    const cells = settleCells(saved)
    // Rows in brackets within brackets: cells 1, 2 over 3, 4 give `[[1,2],[3,4]]`.
    const expr = `[${cells.A.map((row) => `[${row.map(write).join(',')}]`).join(',')}]`
    // Taken before the engine is called, so the notes are about the cells and the angle unit of
    // this request even if either changes meanwhile.
    const notes = notesOn(cells)
    out.run(
      api.cas,
      async (cas) => {
        const result = await runCas(cas, { op: 'matrix', sub: 'eigenvals', expr })
        return result.ok ? [...casAnswer(ctx, result), ...notes.map(tgNote)] : tgError(result.error)
      },
      'Calculando con el CAS…',
    )
  })
  const operations = [...numeric, exact]
  // The linear system must stay third in `MATRIX_OPERATIONS`: it is what is asked at first, and
  // what writing in b asks for. Another order in that table would make both ask for something
  // else.
  const system = operations[2]!
  /** What the last matrix was asked for, the next one is. */
  let asked = system.run

  function operation(button: string, title: string, label: string, show: (system: System) => void) {
    function run() {
      // Noted before the cells are read, so an operation that fails is also the one repeated by
      // `compute`, or by `render` in another angle unit.
      asked = run
      answered = { run, angle: api.getAngle() }
      api.expectAnswer()
      try {
        show(readSystem(settleCells(saved), api.getAngle()))
      } catch (error) {
        // The inputs come row by row, the cells of A and then that of b. For n = 2, index 2 is the
        // first b and index 3 begins the second row, so `place` has to count in this order.
        if (error instanceof CellFault) markFault(grid.querySelectorAll('input')[error.place]!)
        out.show(tgError((error as Error).message))
      }
    }
    return { label, run, button: tgButton(button, run, { title }) }
  }

  const notesOn = ({ A, b, notes }: ReturnType<typeof settleCells>) => {
    const remarks = [...A.flat(), ...b].flatMap((text) => remarksOnAngles(text.trim() || '0', api.getAngle()))
    // The set tells a remark once, however many cells give rise to it.
    return [...notes, ...new Set(remarks)]
  }

  // Forgetting `answered` keeps `render` from bringing back an answer that the user has just made
  // void by an edit.
  function changed() {
    answered = undefined
    out.show()
    api.persist()
  }

  // `texts` is the saved row itself, written in place. The inputs must therefore be made again
  // whenever `resize` replaces the arrays.
  function cell(texts: string[], at: number, label: string) {
    const input = unsaid(textInput(label, texts[at]!, { class: 'tg-in', maxlength: MAX_TEXT }))
    input.addEventListener('input', () => {
      texts[at] = input.value
      changed()
    })
    return input
  }

  /** Whoever writes one asks for the solution. */
  function constant(row: number) {
    const input = cell(saved.b, row, `b fila ${row + 1}`)
    input.addEventListener('input', () => {
      asked = system.run
    })
    return input
  }

  function resize(chosen: string) {
    const n = Number(chosen)
    // The arrays never shrink: going from 3 to 2 keeps all nine texts and shows four, so going
    // back to 3 restores them. New places are filled as in the identity matrix, with zeros in b.
    const all = [...Array(Math.max(n, saved.b.length)).keys()]
    saved.n = n
    saved.A = all.map((r) => all.map((c) => saved.A[r]?.[c] ?? (r === c ? '1' : '0')))
    saved.b = all.map((r) => saved.b[r] ?? '0')
    size.set(chosen)
    grid.style.setProperty('--size', chosen)
    tgFill(
      grid,
      saved.A.slice(0, n).flatMap((row, r) => [
        ...row.slice(0, n).map((_, c) => cell(row, c, `A fila ${r + 1} columna ${c + 1}`)),
        h('span', { 'aria-hidden': 'true' }, '│'),
        constant(r),
      ]),
    )
    changed()
  }
  // Fills the grid for the first time, by the same path as a later change of size.
  resize(String(saved.n))

  return {
    el: h(
      '.cx-matrix',
      {},
      h('.cx-pair', {}, size, tgNote('Entradas como 2+3i, 1∠45°, e^(iπ/3)')),
      grid,
      tgRow(operations.map(({ button }) => button)),
      out.el,
    ),
    // An answer in sight is worked out again only if the angle unit has changed since, because the
    // cells may hold angles.
    render: () => answered && answered.angle !== api.getAngle() && answered.run(),
    // Reads `asked` at the moment of the call; passing the function itself would fix the first one
    // for good.
    compute: () => asked(),
    menu: () => [...operations, optionsMenu('Tamaño', SIZES, resize)],
  }
}
