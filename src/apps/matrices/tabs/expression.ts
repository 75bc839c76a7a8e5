/*
 * Evaluates a typed matrix expression and keeps the answers as a history of cards. planLine turns
 * the text into either a request for the CAS, answered later, or a value at hand that may also be
 * stored as a matrix. Both ways end in record, which updates the saved history and the visible
 * list together. Each entry remembers the contents of the matrices it used, so that its card can
 * tell when they have changed since.
 */
import type { CasSuccess } from '../../../engines/engine.ts'
import { listed } from '../../../engines/text/values-told.ts'
import { type Children, fold, textButton, textInput } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { type NxView, nxBox } from '../../../kit/frames/numeric/numeric-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { putIn } from '../../../shell/writing/room.ts'
import { lettersOf, sizeOf, storeMatrix } from '../library/library.ts'
import { type LineValue, matrixLineFunctions } from '../line/functions.ts'
import { planLine } from '../line/plan.ts'
import { createCasQuestions } from '../parts/compute-block.ts'
import { equalTo, formula, lazyTypesetter } from '../parts/formulas.ts'
import { LIBRARY_GROWN, resultActions, resultText } from '../parts/result-card.ts'
import { HISTORY_LENGTH, type MatricesApi, type MatricesState } from '../state.ts'

type Entry = MatricesState['expr']['history'][number]
type Chip = [label: string, inserts: string, title?: string]

/**
 * Each chip gives its label, the text it inserts and an optional title. The function names insert
 * an opening bracket as well, leaving the caret ready for the argument.
 */
const CHIPS: Chip[] = [
  ['ᵀ', '^T', 'Traspuesta'],
  ['⁻¹', '^-1', 'Inversa'],
  ...['det', 'inv', 'tr', 'rango', 'kron'].map((name): Chip => [name, `${name}(`]),
  ['∘', '∘', 'Producto de Hadamard'],
]

const HELP = [
  "Operadores: + − * / ^ (potencia entera; ^T traspuesta, ^-1 inversa), A' (traspuesta), ∘ (Hadamard), ⊗ (Kronecker), producto implícito 2A y AB. −A^2 = −(A²). Literales: [1,2;3,4].",
  `Funciones: ${Object.keys(matrixLineFunctions).join(', ')}. |A| es el determinante, e I la identidad. Los números admiten además √, sen, ln, n!, mod…`,
  'Guardar: «C := A*B» o «A*B → C». Las matrices simbólicas se envían al CAS (det, inv, rank, rref, transpose y + − * ^).',
]

export function createExpressionView(api: MatricesApi): NxView {
  const { expr, mats } = api.state
  const line: HTMLInputElement = unsaid(
    textInput('Expresión matricial', '', {
      'data-answered': '',
      placeholder: 'A*B + 2C,  inv(A),  A^T,  det(A),  X := A^2',
      // Each keystroke is saved, so render can restore an unfinished line from the state.
      oninput() {
        expr.line = line.value
        api.persist()
      },
    }),
  )
  // Cancelling mousedown keeps the focus in the line while a chip is clicked.
  const chips = h('.mx-chips', { onmousedown: (event: Event) => event.preventDefault() })
  const list = h('.mx-out', { 'aria-live': 'polite' })
  // A result stored from a card can add a letter to the library, and the chips must then offer it.
  list.addEventListener(LIBRARY_GROWN, showChips)
  const cas = createCasQuestions(api)
  /** The line that has failed or is still being computed, above the history. */
  let passing: HTMLElement | undefined

  const insert = (text: string) => putIn(line, { text })

  function showChips() {
    const all = [...lettersOf(mats).map((letter): Chip => [letter, letter]), ...CHIPS]
    const chip = ([label, text, title = `Insertar ${text}`]: Chip) =>
      textButton(label, () => insert(text), { title, 'aria-label': title })
    chips.replaceChildren(...all.map(chip))
  }

  const card = (typed: string, ...content: Children[]) =>
    h('section.card.mx-card', {}, h('code', {}, typed), ...content)

  // Cells are compared as JSON text. For a letter that no longer exists stringify yields
  // undefined, and the empty string takes its place.
  const textOf = (letter: string) => JSON.stringify(mats[letter]?.cells) ?? ''
  // Sizes are read from the present matrices, so letters whose contents have changed since the
  // answer are left out; aboutOldMatrices names those.
  const sizes = ({ given }: Entry) =>
    lettersOf(mats)
      .filter((letter) => given[letter] === textOf(letter))
      .map((letter) => `${letter} ${sizeOf(mats[letter]!.cells)}`)
      .join(' · ')
  /** The answers outlive the matrices that they are about. */
  function aboutOldMatrices({ given }: Entry) {
    const old = Object.keys(given).filter((letter) => given[letter] !== textOf(letter))
    const are = old.length > 1 ? 'las matrices' : 'la matriz'
    return old.length > 0 && nxBox('warn', `Con ${are} ${listed(old)} de antes.`)
  }
  // A fresh answer passes its value to the actions; one redrawn from the history has only its
  // text.
  function entryCard(entry: Entry, typesetter: Parameters<typeof formula>[0], value?: LineValue) {
    return card(
      entry.in,
      h('p.note', {}, sizes(entry)),
      aboutOldMatrices(entry),
      formula(typesetter, entry.latex),
      entry.warnings.map((text) => nxBox('warn', text)),
      entry.saved && nxBox('help', `Guardado en la matriz ${entry.saved}.`),
      resultActions(api, value ?? entry.text, entry.latex),
    )
  }

  // The passing card is removed before the new one is prepended, so that the children of the list
  // match the history and index HISTORY_LENGTH is the one that has dropped out.
  function record(entry: Entry, value?: LineValue) {
    expr.history = [entry, ...expr.history].slice(0, HISTORY_LENGTH)
    api.persist()
    passing?.remove()
    list.prepend(entryCard(entry, api.ctx, value))
    list.children[HISTORY_LENGTH]?.remove()
  }

  function run() {
    const typed = line.value.trim()
    if (!typed) return
    // The pending question is cancelled before its card goes, so a new line replaces the one still
    // being computed.
    cas.cancel()
    passing?.remove()
    const pass = (content: HTMLElement) => {
      passing = card(typed, content)
      list.prepend(passing)
    }
    try {
      const plan = planLine(typed, mats)
      // The contents are captured before anything is stored. After A := 2A the entry holds the
      // former A, and its card says that it is about an earlier matrix.
      const given = Object.fromEntries(plan.names.map((letter) => [letter, textOf(letter)]))
      // Returning null leaves the passing card without content, since record draws the answer as a
      // card of its own.
      const answered = ({ latex, text, warnings }: CasSuccess) => {
        record({ in: typed, latex, text, saved: null, warnings: [...plan.notes, ...warnings], given })
        return null
      }
      if ('request' in plan) return pass(cas.ask(plan.request, answered))
      const { value, store } = plan
      if (store) {
        storeMatrix(mats, store.letter, store.matrix)
        // Older answers are about the matrix that it was.
        render()
      }
      // The leading equals sign is dropped because the card shows the typed line above the result;
      // an approximation sign stays.
      const entry = {
        in: typed,
        latex: equalTo(api, value).replace(/^= /, ''),
        text: resultText(value),
        saved: store?.letter ?? null,
      }
      record({ ...entry, warnings: plan.notes, given }, value)
    } catch (error) {
      // Errors of reading, computing and storing all end here as a passing card and never enter
      // the history.
      pass(nxBox('error', (error as Error).message))
    }
  }

  // Replacing the children also drops the passing card. It is put back only while it is still
  // busy, so a past error disappears on redrawing.
  function render() {
    line.value = expr.line
    showChips()
    const typesetter = lazyTypesetter(api.ctx)
    list.replaceChildren(...expr.history.map((entry) => entryCard(entry, typesetter)))
    if (passing?.querySelector('.busy')) list.prepend(passing)
  }

  // Only the answers are erased; the typed line and the stored matrices stay.
  function clear() {
    expr.history = []
    api.persist()
    render()
  }

  const button = textButton('= Calcular', run, { primary: true, title: 'Calcular (enter)' })
  const help = fold(
    'Funciones y sintaxis',
    false,
    h(
      'div',
      {},
      HELP.map((text) => h('p.note', {}, text)),
    ),
  )
  return {
    el: h('div', {}, h('.mx-line', {}, line, button), chips, help, list),
    render,
    run,
    // Each answer is a row of its own, which is still there.
    runAgain: () => expr.history.some((entry) => entry.in === line.value.trim()) || run(),
    // The store key writes the assignment sign at the caret, and the result reports whether the
    // key was used.
    handleKey({ action }) {
      if (action === 'sto') insert(':=')
      return action === 'sto'
    },
    menu: () => [{ label: 'Borrar el historial', run: clear }],
  }
}
