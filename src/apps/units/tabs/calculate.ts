/*
 * Runs the tab where a line with units is typed and its answer is added to a log above it. A text
 * goes through evaluate, which has evaluateLine work it out, stores the entry and the new ans in
 * the state, adds the entry to the log and empties the line. The elements of the log and
 * state.history are kept in step by hand, so a change to one needs the same change to the other.
 * Two helpers change the line: setLine replaces it whole, and write puts text in at the caret for
 * the arrow, the suggestions and the other tabs.
 */
import { optionsOf, textButton, textInput } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { type TgTab, tgFill, tgLatex, tgNote } from '../../../kit/frames/tool-frame.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { createRecall } from '../../../kit/recall.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { goOnFromAnswer } from '../../../shell/keys/going-on.ts'
import { currentSettings } from '../../../shell/settings.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconEnter } from '../../../shell/ui/icons.ts'
import { createScrollRow } from '../../../shell/ui/scroll-row.ts'
import { DRAFT } from '../../../shell/writing/field.ts'
import { putIn } from '../../../shell/writing/room.ts'
import { asFactor, CALCULATION_EXAMPLES, evaluateLine, type Suggestion, suggest } from '../line.ts'
import { type InsertInCalc, MAX_HISTORY, MAX_LENGTH, type UnitsApi, type UnitsCalcEntry } from '../state.ts'
import { copyAndTell } from './copy.ts'
import { keysOfLine } from './one-line.ts'

const NOTATIONS = optionsOf({ auto: 'Automática', sci: 'Científica', eng: 'Ingeniería' })
const DIGITS = ([6, 10, 15] as const).map((count) => [count, `${count}`] as const)

export function createUnitsCalcTab({
  ctx,
  state: { calc: state },
  persist,
}: UnitsApi): TgTab & { insert: InsertInCalc } {
  const log = h('.un-log', { role: 'log', 'aria-label': 'Historial', 'aria-live': 'polite' })
  const line = textInput('Expresión con unidades', state.line, {
    ...DRAFT,
    class: 'tg-in',
    placeholder: 'p. ej. 72 km/h → m/s',
    maxlength: MAX_LENGTH,
  })
  // Each answer in the log stands under its own line.
  unsaid(line)
  // Both conditions are needed: clearing the history leaves ans in the state, so ans alone does
  // not mean that an answer is in sight.
  goOnFromAnswer(line, () => state.ans !== null && state.history.length > 0)
  const suggestions = createSuggestions(beforeCaret, (text, word) => {
    const end = beforeCaret().length
    // The caret may have moved since the chip was drawn, so the word is selected for replacement
    // only if it still ends the text there. With the caret after «5 kil», the word has 3 letters
    // and the selection runs from 2 to 5. Otherwise the text goes in at the caret and nothing is
    // replaced.
    if (beforeCaret().endsWith(word)) line.setSelectionRange(end - word.length, end)
    write(text)
  })
  const arrow = textButton('→', insertArrow, {
    class: 'icon',
    title: 'Insertar → (convertir a…)',
    'aria-label': 'Insertar flecha de conversión',
  })
  const run = iconButton(iconEnter, 'Calcular (enter)', { className: 'btn icon primary' })
  run.onclick = () => evaluate(line.value)
  const recall = createRecall(line, () => state.history.map(({ input }) => input))

  function scrollToEnd() {
    log.scrollTo({ top: log.scrollHeight })
    // Notes on a low screen leave the answer in sight.
    log.lastElementChild?.querySelector('.un-result')?.scrollIntoView({ block: 'nearest' })
  }

  function beforeCaret() {
    // A selectionStart of null turns into undefined, and slice then gives the whole line.
    return line.value.slice(0, line.selectionStart ?? undefined)
  }
  function keepLine() {
    state.line = line.value
    persist()
  }
  // Setting a value from code fires no input event, so what the input listener does has to be
  // repeated here: saving the line and renewing the suggestions.
  function setLine(text: string) {
    line.value = text
    keepLine()
    suggestions.show()
  }
  function write(text: string) {
    line.focus()
    putIn(line, { text })
  }
  function insertArrow() {
    write(' → ')
  }
  // Serves enter, the button, the example chips and the menu, which is why the text is a parameter
  // and not read from the line. A blank text is ignored.
  function evaluate(text: string) {
    if (!text.trim()) return
    const [entry, ans] = evaluateLine(text.trim().slice(0, MAX_LENGTH), state, currentSettings().angle)
    // With no history the log holds the note and the example chips. They have to go before the
    // first entry comes in, because the trimming below counts the children of the log as entries.
    if (!state.history.length) log.replaceChildren()
    // The state also served as the settings of the evaluation, so ans is replaced only now. After
    // an error or a check it is the same ans as before, and a failed line does not break the
    // chain.
    Object.assign(state, { ans, history: [...state.history, entry].slice(-MAX_HISTORY) })
    log.append(entryView(entry))
    // One entry came in, so one removal is enough: 41 children go back to 40, as slice did with
    // the history.
    if (log.children.length > MAX_HISTORY) log.firstElementChild!.remove()
    recall.end()
    // Also saves the state, through keepLine, so the new history and ans need no persist of their
    // own.
    setLine('')
    scrollToEnd()
  }
  // Uses keepLine and not setLine, because a recalled line is to be saved without having
  // suggestions worked out for it.
  function browse(by: 1 | -1) {
    recall.step(by)
    keepLine()
    suggestions.el.hidden = true
  }
  function copyResult() {
    // Errors and checks are passed over, so the last value is copied even if later lines failed.
    // With no value in the history nothing happens.
    const entry = state.history.findLast((one) => one.kind === 'value')
    if (entry) copyAndTell(ctx, entry.text)
  }
  function entryView(entry: UnitsCalcEntry) {
    const onclick = () => {
      setLine(entry.input)
      line.focus()
    }
    return h(
      '.un-entry',
      {},
      h('button', { type: 'button', title: 'Volver a usar', onclick }, entry.input),
      answerView(ctx, entry),
    )
  }
  // Draws the log anew from the state, at the start and after clearing. In between, evaluate adds
  // single entries.
  function showHistory() {
    const chip = (example: string) =>
      h('button.chip', { type: 'button', onclick: () => evaluate(example) }, example)
    tgFill(
      log,
      state.history.length
        ? state.history.map(entryView)
        : [
            tgNote(
              'Escribe una expresión con unidades y pulsa enter. Usa → para convertir; con = se comprueba una fórmula.',
            ),
            h('.un-chips', {}, CALCULATION_EXAMPLES.slice(0, 8).map(chip)),
          ],
    )
  }
  function change(fields: Partial<typeof state>) {
    Object.assign(state, fields)
    persist()
  }
  // Leaves ans as it is, so the next line can still use the last value.
  function clearHistory() {
    change({ history: [] })
    showHistory()
  }
  const handleKey = keysOfLine(line, {
    enter: () => evaluate(line.value),
    up: () => browse(1),
    down: () => browse(-1),
    esc: () => setLine(''),
    copy: copyResult,
    sto: insertArrow,
  })
  line.addEventListener('input', () => {
    keepLine()
    suggestions.show()
  })
  showHistory()

  return {
    el: h('.un-column', {}, log, suggestions.el, h('.un-line', {}, line, arrow, run)),
    render: () => state.history.length && scrollToEnd(),
    handleKey,
    insert(text) {
      // Read once, before write changes the line, and used twice: a function learns from it what
      // it follows, and asFactor decides whether a product sign is needed. After «5 kg», a «c»
      // goes in as «*c»; after «5 kg → » it goes in unchanged.
      const before = beforeCaret()
      write(asFactor(typeof text === 'string' ? text : text(before), before))
    },
    // Built at each call, so the ticks show the notation and the digits in force at that moment.
    menu: () => [
      {
        label: 'Ejemplos',
        children: CALCULATION_EXAMPLES.map((label) => ({ label, run: () => evaluate(label) })),
      },
      { label: 'Insertar → (convertir)', run: insertArrow },
      optionsMenu('Notación', ticked(NOTATIONS, state.notation), (notation) => change({ notation })),
      optionsMenu('Cifras significativas', ticked(DIGITS, state.sig), (sig) => change({ sig })),
      { label: 'Copiar último resultado', run: copyResult },
      { label: 'Borrar historial', run: clearHistory },
    ],
  }
}

const ticked = <Value>(options: readonly (readonly [Value, string])[], current: Value) =>
  options.map(([value, name]) => [value, value === current ? `${name} ✓` : name] as const)

/** The row of what the word before the caret may begin. `take` puts one in its place. */
function createSuggestions(beforeCaret: () => string, take: (text: string, word: string) => void) {
  const chips = h('.un-suggestions', { role: 'group', 'aria-label': 'Sugerencias' })
  const { el } = createScrollRow(chips, { prev: 'Sugerencias anteriores', next: 'Más sugerencias' })
  // The line keeps the focus.
  chips.addEventListener('mousedown', (event) => event.preventDefault())
  el.hidden = true

  function show() {
    // The chips hold on to this word, and take compares it with the line when one is clicked.
    const { word, suggestions } = suggest(beforeCaret())
    const chip = ({ label, title, text, isConstant }: Suggestion) =>
      h(
        isConstant ? 'button.chip.is-constant' : 'button.chip',
        { type: 'button', title, onclick: () => take(text, word) },
        label,
      )
    tgFill(chips, suggestions.map(chip))
    el.hidden = !suggestions.length
    // The new chips may be fewer than the old ones, so the row goes back to its first.
    chips.scrollLeft = 0
  }
  return { el, show }
}

/**
 * Serves both a fresh entry and one drawn from the saved history, so it may rely on nothing but
 * the fields of the entry.
 */
function answerView(ctx: AppContext, entry: UnitsCalcEntry) {
  if (entry.kind === 'error') return h('p.error', {}, entry.error)
  if (entry.kind === 'check') {
    const assumed = entry.assumed.length > 0 && tgNote(`Supuesto: ${entry.assumed.join(' · ')}`)
    return [h('p.verdict', { 'data-ok': String(entry.homogeneous) }, entry.message), assumed]
  }
  const { latex, simplified, natural, formula, dimension, notes } = entry
  // A form that does not apply leaves undefined, false or an empty text here, and the filter below
  // drops it before the rest are joined into one note.
  const forms = [
    simplified && `= ${simplified}`,
    natural && `= ${natural}`,
    formula !== '1' && `[${formula}] ${dimension}`,
  ]
  return [
    h('p.un-result', {}, tgLatex(ctx, latex)),
    h('p.note.un-forms', {}, forms.filter(Boolean).join('   ')),
    ...notes.map(tgNote),
  ]
}
