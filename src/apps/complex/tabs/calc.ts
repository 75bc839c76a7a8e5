/*
 * Runs the calculator tab: one formula field, an answer panel and a history. `evaluate` passes the
 * line to the session, which keeps `ans` and what the line was worked out with. A number is shown
 * at once, a pole gets a card but no history entry, and an equation goes to the algebra engine and
 * is answered later. On every render the session says whether the plane or the angle unit has
 * changed since, and the line is then asked again.
 */
import { readLatex } from '../../../engines/text/read-latex.ts'
import { shownFormula } from '../../../engines/text/shown-formula.ts'
import { writeText } from '../../../engines/tree/write-text.ts'
import {
  createCasPanel,
  givingWay,
  runCas,
  type TgTab,
  tgButton,
  tgError,
  tgFill,
  tgLatex,
  tgNote,
} from '../../../kit/frames/tool-frame.ts'
import { createRecall } from '../../../kit/recall.ts'
import { moveUpright } from '../../../shell/formula/caret.ts'
import {
  applyKeyToMathField,
  createMathField,
  insertTemplate,
  typeText,
} from '../../../shell/formula/math-field.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  continueField,
  enterField,
  isSelectedForTyping,
  selectOldValue,
} from '../../../shell/writing/field.ts'
import type { Line } from '../mathematics/line.ts'
import { createSession } from '../mathematics/session.ts'
import type { ComplexTabContext } from '../state.ts'
import { complexForms } from '../writing/forms.ts'
import { poleCard, solutionCard, takenAs, valueCard } from './cards.ts'

const EXAMPLES = [
  '\\frac{3+2i}{1-i}',
  '\\left(1+i\\right)^{8}',
  '\\sqrt[3]{-8}',
  '2\\angle60^{\\circ}',
  'e^{i\\pi}+1',
  '\\left(2+3i\\right)\\overline{\\left(1-i\\right)}',
  '\\ln\\left(-1\\right)',
  'z^{2}+2z+5=0',
]

/** As one types it: 2i has no sign between its factors. */
const labelOf = (latex: string) =>
  writeText(readLatex(latex), (tree, write) =>
    tree.kind === 'operation' && !tree.sign ? tree.parts.map(write).join('') : undefined,
  )

/** A number in all its forms, or an equation solved in ℂ. */
export function createComplexCalcTab(api: ComplexTabContext): TgTab {
  const { ctx } = api
  const saved = api.state.calc
  // A callback, since `api.plane.env` is replaced when the Argand tab is created and the angle
  // unit can change between two lines.
  const session = createSession(saved, () => ({ env: api.plane.env(), angle: api.getAngle() }))

  const field = createMathField({ placeholder: EXAMPLES[0] })
  field.ariaLabel = 'Expresión compleja'
  field.dataset.answered = ''
  field.value = saved.line
  field.addEventListener('input', () => keepLine(field.value))
  const recall = createRecall(field, () => saved.history.map(({ latex }) => latex))
  const out = createCasPanel()
  const list = h('ul.cx-history', { 'aria-label': 'Historial' })
  const sheet = h('.cx-sheet.is-tall', {}, out.el, list)
  const el = h('.cx-calc', {}, h('.cx-line', {}, field, tgButton('=', send, { primary: true })), sheet)

  function keepLine(latex: string) {
    saved.line = latex
    api.persist()
  }

  // Without an argument it takes the line in the field. `render` passes an older line instead,
  // which may differ from what is being typed.
  function evaluate(latex = field.getValue('latex').trim()) {
    sheet.scrollTop = 0
    if (!latex) return showExamples()
    try {
      const line = session.ask(latex)
      // Reached only if the line was accepted: a refused one throws in `ask` and leaves the walk
      // through the history where it was.
      recall.end()
      if (line.kind === 'pole') return out.show(takenAs(line), poleCard(ctx))
      if (line.kind === 'equation') return solve(latex, line)
      const forms = complexForms(line.value, api.getAngle())
      out.show(takenAs(line), valueCard(ctx, shownFormula(latex), forms, line.plan))
      // A rounded number is stored with its `\approx`, which `showHistory` looks for to leave out
      // the `=`.
      const { binomial, signs } = forms
      remember(latex, signs.binomial === '=' ? binomial : `\\approx ${binomial}`)
    } catch (error) {
      out.show(tgError((error as Error).message))
    }
  }

  function solve(latex: string, line: Line & { kind: 'equation' }) {
    const { request, isPolynomial } = line
    // The entry goes in without a result, so the equation has its place in the history before
    // later lines. `session.answer` needs this same object to find it again.
    const entry = remember(latex, '')
    out.run(
      api.cas,
      async () => {
        // The next line doesn't cancel it: its answer goes into the history, and gives way to those that are waited for.
        const note = out.el.firstElementChild!
        const result = await runCas(async () => givingWay(await api.cas(), note), request, 20_000)
        // Comes before the check for failure on purpose: an equation that failed must also stop
        // counting as being solved, or `ans` would go on telling the user to wait.
        session.solved(line, result.ok ? result : undefined)
        if (!result.ok) return tgError(result.error)
        // This puts a new object in the place of the entry, so `showHistory` finds no row for it
        // and builds one with the result.
        session.answer(entry, result.latex)
        showHistory()
        return [takenAs(line), solutionCard(ctx, shownFormula(latex), result, isPolynomial)].flat()
      },
      'Resolviendo en ℂ con el CAS…',
    )
  }

  /** What is typed next begins another line, also where the field has no focus: it was left for a button, or is still to come. */
  function send() {
    evaluate()
    // The line stays unselected after an error, so that typing mends it instead of replacing it.
    if (!out.el.querySelector('[role=alert]')) selectOldValue(field)
  }

  // Shared by examples, history and Esc. An empty line ends in `showExamples`, which also clears
  // the answer.
  function use(latex: string) {
    field.value = latex
    keepLine(latex)
    field.focus()
    evaluate()
  }

  const reuseButton = (title: string, latex: string, shown = latex) =>
    h('button.chip', { type: 'button', title, onclick: () => use(latex) }, tgLatex(ctx, shown))

  function showExamples() {
    // With no answer on the screen, a change of the plane or the unit must not bring the last line
    // back.
    session.forget()
    out.show(
      tgNote('Escribe un número o expresión compleja y pulsa Enter.'),
      h(
        '.row',
        {},
        EXAMPLES.map((latex) => reuseButton('Usar este ejemplo', latex)),
      ),
    )
  }

  function remember(latex: string, result: string) {
    const entry = session.remember(latex, result)
    // The line is in the history now and need not be kept as a draft. The comparison spares
    // another line being typed while an outdated one is asked again.
    if (saved.line === latex) keepLine('')
    showHistory()
    return entry
  }

  // Rows by entry object. Entries are replaced and not changed, so a row stays valid as long as
  // its entry, and goes when the entry does.
  const rows = new WeakMap<object, HTMLElement>()
  function showHistory() {
    const { history } = saved
    for (const entry of history.filter((entry) => !rows.has(entry))) {
      // An equation still without a result gets no sign; once solved it gets an arrow. A number
      // gets `=`, or nothing if its result already begins with `\approx`.
      const sign = entry.latex.includes('=')
        ? entry.result && '\\;\\Rightarrow\\;'
        : entry.result.startsWith('\\approx')
          ? ''
          : '='
      const shown = `${shownFormula(entry.latex)} ${sign} ${entry.result}`
      rows.set(entry, h('li', {}, reuseButton('Volver a usar', entry.latex, shown)))
    }
    // Newest first. `map` makes a new array, so `reverse` leaves the saved order alone.
    tgFill(list, history.map((entry) => rows.get(entry)).reverse())
    api.persist()
  }

  /** Below the line and its history the same keys walk through the answer: that is left to the frame. */
  function browse(step: 1 | -1): boolean {
    // Inside a formula, as from denominator to numerator, the caret moves first; the history is
    // for when it can go no further.
    if (field.hasFocus() && moveUpright(field, step > 0 ? 'up' : 'down')) return true
    const isReading = sheet.scrollTop >= 1 || sheet.contains(document.activeElement)
    // Down can continue a walk through the history but not begin one. Up begins one unless the
    // answer is scrolled or has the focus. False leaves the key to the caller.
    if (!recall.isUnderWay() && (step < 0 || isReading)) return false
    recall.step(step)
    return true
  }

  function handleKey(key: KeyEvent): boolean {
    const { action } = key
    const isWalking = sheet.contains(document.activeElement)
    // At the top of the answer, Up leads back to the line. This must be tested before the general
    // case, which would report the key as not handled.
    if (action === 'up' && isWalking && sheet.scrollTop < 1) field.focus()
    else if (action === 'up' || action === 'down') return browse(action === 'up' ? 1 : -1)
    else if (action === 'esc') use('')
    else if (isWalking && (action === 'left' || action === 'right')) return false
    else if (!action && !key.latex && key.ascii) {
      typeText(field, key.ascii)
    } else {
      // Whoever has left the line for «=» mends its end.
      const isMended = /^(?:del|left|right)$/.test(action ?? '') && field !== document.activeElement
      // A line selected after `=` would be replaced or left by these keys; `continueField` comes
      // first so that they act on its text.
      if (isMended && isSelectedForTyping(field)) continueField(field)
      return applyKeyToMathField(field, key)
    }
    return true
  }

  // Listens in the capture phase, so Enter and the arrows are seen before the field acts on them.
  // Arrows that `browse` declines pass on untouched.
  el.addEventListener(
    'keydown',
    (event) => {
      // During composition, Enter confirms the characters being composed and must not evaluate.
      if (event.target !== field || event.isComposing) return
      if (event.key === 'Enter') evaluate()
      else if (!/^Arrow(Up|Down)$/.test(event.key) || !browse(event.key === 'ArrowUp' ? 1 : -1)) return
      event.preventDefault()
      event.stopPropagation()
    },
    true,
  )
  showExamples()
  showHistory()

  return {
    el,
    answer: el,
    render() {
      // A line that has its answer was left selected, and is so again: what is typed next takes its place.
      const isSelected = field.getValue(field.selection) === field.value
      if (!field.hasFocus()) isSelected ? enterField(field) : field.focus()
      // `outdated` also sets `ans` back to its value before that line, so the evaluation has to
      // follow at once. With `ans+1` asked twice, the answer would otherwise grow by 1.
      const latex = session.outdated()
      if (latex) evaluate(latex)
    },
    compute: send,
    handleKey,
    menu: () => [
      {
        label: 'Ejemplos',
        children: EXAMPLES.map((latex) => ({ label: labelOf(latex), run: () => use(latex) })),
      },
      { label: 'Insertar conjugado z̄', run: () => insertTemplate(field, '\\overline{#0}') },
      { label: 'Insertar r∠θ (fasor)', run: () => insertTemplate(field, '#?\\angle#?') },
      {
        label: 'Borrar historial',
        run() {
          // The session keeps `ans`. An equation still being solved finds its entry gone, and its
          // answer does not return to the list.
          saved.history = []
          showHistory()
        },
      },
    ],
  }
}
