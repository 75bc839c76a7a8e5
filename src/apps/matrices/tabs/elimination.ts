/*
 * Shows Gaussian or Gauss-Jordan elimination of a matrix, either with all its steps at once or one
 * step at a time. The compute block reduces the matrix and creates a display, which then redraws
 * itself from the finished reduction without computing again. The step and the view live in the
 * shared elim state, so the display, the menu and the keys all act on the same values. Keys reach
 * the current display only through stepper(), which yields nothing in the view of all steps.
 */
import { counted } from '../../../engines/text/wording.ts'
import { type Children, optionsOf, textButton } from '../../../kit/frames/controls.ts'
import { type NxView, nxBox, nxSegmented } from '../../../kit/frames/numeric/numeric-frame.ts'
import { tgFill } from '../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type RowReduction, rowReduce } from '../algebra/row-reduction.ts'
import { editedLetter, letterOptions } from '../library/library.ts'
import { requireNumericMatrix } from '../library/operand.ts'
import { choiceMenu, computeBlock } from '../parts/compute-block.ts'
import { formula, lazyTypesetter, operationCount, rowStepLatex, shown } from '../parts/formulas.ts'
import { resultCard } from '../parts/result-card.ts'
import type { MatricesApi, MatricesState } from '../state.ts'

type Slice = MatricesState['elim']

const MODES = optionsOf({ gauss: 'Gauss (escalonada)', gj: 'Gauss-Jordan (reducida)' })
/**
 * The object keys 0 and 1 are strings at run time, which is why the chosen bar is compared with
 * '1'.
 */
const BARS = optionsOf({ 0: 'Sin barra', 1: 'Aumentada: última columna = b' })
const PIVOTS = optionsOf({
  natural: 'Primero no nulo',
  simple: 'Igual a ±1 (menos fracciones)',
  partial: 'Mayor |a| (parcial)',
})
const VIEWS = optionsOf({ all: 'Todas las matrices', step: 'Paso a paso' })

/**
 * Wraps the compute block: its members are spread into the view, and then run, keys, menu and
 * answer are replaced or added so that stepping works on the current display.
 */
export function createEliminationView(api: MatricesApi): NxView {
  const { elim, mats } = api.state
  let display: ReturnType<typeof createDisplay> | undefined
  /** What is reduced: another elimination begins with its first step. */
  let reduced = ''
  const block = computeBlock(
    api,
    elim,
    () => [
      {
        key: 'name',
        label: 'Matriz',
        type: 'select',
        options: letterOptions(mats),
        usual: editedLetter(api.state),
      },
      { key: 'mode', label: 'Método', type: 'select', options: MODES },
      { key: 'aug', label: 'Barra', said: false, type: 'select', options: BARS },
      { key: 'pivoting', label: 'Pivote', type: 'select', options: PIVOTS },
    ],
    () => {
      // Clearing first means that a matrix refused below leaves no old display for the keys to
      // move.
      display = undefined
      const { mode, aug: bar, pivoting } = elim
      const name = elim.name || editedLetter(api.state)
      const A = requireNumericMatrix(mats, name)
      // The key holds what changes the elimination: the matrix contents, method, bar and pivot
      // rule. The view is not part of it, so switching views keeps the current step.
      const asked = JSON.stringify([mats[name], mode, bar, pivoting])
      // On the first computation reduced is still empty, so the step kept in the state survives;
      // later a different key sends it back to 0.
      if (reduced && asked !== reduced) elim.step = 0
      reduced = asked
      // The bar stands before the last column: a matrix with 4 columns gives 3, which is both the
      // number of columns where pivots are sought and the position of the bar. A single column
      // cannot be split, so it gets no bar.
      const aug = elim.aug === '1' && A.c > 1 ? A.c - 1 : undefined
      display = createDisplay(
        api,
        rowReduce(A, { mode: elim.mode, pivoting: elim.pivoting, pivotCols: aug }),
        aug,
      )
      return display.el
    },
  )
  const stepper = () => (elim.view === 'step' ? display : undefined)
  function toggleView() {
    elim.view = elim.view === 'step' ? 'all' : 'step'
    api.persist()
    block.render()
    api.expectAnswer()
  }
  return {
    ...block,
    // A getter is needed because each computation replaces the display, and a plain property would
    // keep the first one.
    get answer() {
      return stepper()?.stage
    },
    // While stepping, enter moves one step forward instead of computing again.
    run: () => (stepper() ? stepper()!.go(1) : block.run()),
    // Focus inside the stepper is excluded from the test, so the arrows still work after one of
    // its buttons was pressed. The result tells whether the key was used: in the view of all steps
    // nothing moves and it is false.
    handleKey({ action }) {
      // Left and right belong to a list or a row of buttons that has the focus.
      const isTaken = block.el.querySelector(':focus:not(.mx-stepper *)')
      if (isTaken || (action !== 'left' && action !== 'right')) return false
      stepper()?.go(action === 'left' ? -1 : 1)
      return Boolean(stepper())
    },
    menu: () => [
      choiceMenu(api, 'Método', MODES, (mode) => Object.assign(elim, { mode })),
      { label: 'Ver paso a paso ⇄ todo', run: toggleView },
    ],
  }
}

/** One elimination, whole or step by step. Its buttons stay while the steps change. */
function createDisplay(api: MatricesApi, reduction: RowReduction, aug: number | undefined) {
  const { elim } = api.state
  // Entry 0 of the steps is the initial matrix, so the last index equals the number of operations.
  const last = reduction.steps.length - 1
  const back = textButton('◀ Anterior', () => go(-1), { 'aria-label': 'Paso anterior' })
  const forward = textButton('Siguiente ▶ (enter)', () => go(1), {
    primary: true,
    'aria-label': 'Paso siguiente',
  })
  const label = h('span')
  const controls = h('.mx-stepper', {}, back, forward, label)
  const cards = h('.mx-out')
  const views = nxSegmented(VIEWS, elim.view, (view) => change({ view }), 'Modo de visualización')

  function draw() {
    // Clamping here lets callers add or subtract freely: with last = 4, a step of 5 becomes 4 and
    // −1 becomes 0.
    elim.step = Math.max(0, Math.min(elim.step, last))
    const isStepping = elim.view === 'step'
    controls.hidden = !isStepping
    label.textContent = `Paso ${elim.step} de ${last}`
    back.disabled = elim.step === 0
    forward.disabled = elim.step === last
    const typesetter = isStepping ? api.ctx : lazyTypesetter(api.ctx)
    const card = (k: number) =>
      h(
        'section.card.mx-card.mx-step',
        { 'aria-label': `Paso ${k}` },
        h('h3', {}, k ? `Paso ${k}: ${reduction.steps[k]!.text}` : 'Matriz inicial'),
        formula(typesetter, rowStepLatex(api, reduction.steps[k]!, aug)),
      )
    // The summary goes with the last step, so it is present in the full view and appears in the
    // stepper only at the end.
    const shownSteps = isStepping ? [elim.step] : [...reduction.steps.keys()]
    tgFill(cards, shownSteps.map(card), shownSteps.includes(last) && summary(api, reduction, aug))
  }

  // Drawing comes before persisting because draw clamps the step, and the clamped value is the one
  // to save.
  function change(fields: Partial<Slice>) {
    Object.assign(elim, fields)
    draw()
    api.persist()
  }

  function go(by: number) {
    change({ step: elim.step + by })
    api.expectAnswer()
  }

  draw()
  const stage = h('.mx-out', {}, controls, cards)
  return { el: h('.mx-out', {}, views, stage), stage, go }
}

function summary(
  api: MatricesApi,
  { steps, result, pivots, rank, swaps }: RowReduction,
  aug?: number,
): Children {
  const { mode, pivoting } = api.state.elim
  const columns = pivots.map(([, column]) => column + 1).join(', ') || 'ninguna'
  const exchanges = swaps ? ` · ${counted(swaps, 'intercambio')}` : ''
  const title = mode === 'gj' ? 'Forma escalonada reducida (RREF)' : 'Forma escalonada (REF)'
  // Rows from index rank on have no pivot, so their coefficients are zero. With rank 2 and a third
  // row 0 0 0 | 5, the last entry makes the system inconsistent. The value is used only when there
  // is a bar.
  const isAbsurd = result.a.slice(rank).some((row) => !row.at(-1)!.isZero())
  return [
    resultCard(api, title, shown(api, result, { aug }), { result }),
    nxBox('ok', `${operationCount(steps)} · rango = ${rank} · columnas pivote: ${columns}${exchanges}.`),
    aug !== undefined &&
      (isAbsurd
        ? nxBox('warn', 'Aparece una fila 0 … 0 | c con c ≠ 0: el sistema es incompatible.')
        : nxBox('help', 'Para la clasificación y la solución paramétrica usa la pestaña Sistemas.')),
    !steps[0]!.matrix.exact &&
      nxBox(
        'warn',
        `Hay entradas decimales: ${pivoting === 'partial' ? 'se usa pivoteo parcial y ' : ''}los ceros se detectan con tolerancia 10⁻¹⁰.`,
      ),
  ]
}
