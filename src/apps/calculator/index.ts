/*
 * Builds the calculator's screen and ties it to its state. Mounting makes one formula field and
 * one Calculator that works on it; the history, variables, status bar, menus and error box are
 * built around that object. Its changes come back through a single redraw function. Keys are
 * offered to the menus first and then to the line, and bus events bring in values and the angle
 * unit from elsewhere. Unmounting ends those subscriptions before the elements go.
 */
import './style.css'
import { namesShownIn } from '../../domain/cas-commands/names-shown.ts'
import { withWholeDivisors } from '../../domain/quantities/calculator/divisors.ts'
import { unitsBesideVariables } from '../../domain/quantities/calculator/units-latex.ts'
import { toCasText } from '../../engines/text/cas-text.ts'
import { latexToEngineText } from '../../engines/text/engine-text.ts'
import { withOwnPoints } from '../../engines/text/own-numbers.ts'
import { withQuantities } from '../../engines/text/quantity-notation.ts'
import { copyChosenRow } from '../../kit/row-keys.ts'
import type { AppContext, AppHandle, AppModule } from '../../shell/apps/contract.ts'
import { definedNames } from '../../shell/formula/caret.ts'
import { ownNotation } from '../../shell/formula/insert-text.ts'
import {
  applyMathFieldBehavior,
  createMathField,
  insertTemplate,
  insertText,
} from '../../shell/formula/math-field.ts'
import { goOnFromAnswer } from '../../shell/keys/going-on.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { loadTypesetter } from '../../shell/ui/latex.ts'
import { Calculator } from './calculator.ts'
import { createErrorBox } from './error-box.ts'
import { createRowActions } from './history/row-actions.ts'
import { createCalcHistoryView } from './history/view.ts'
import { createAnswerQueue, createLineKeys } from './keys.ts'
import { acceptCommandWords } from './line/command-words.ts'
import { withNames } from './line/equations.ts'
import { casLine, namesOf, scopeOf } from './line/scope.ts'
import { createCalcMenus, loadOperations } from './menus/menus.ts'
import { createCalcStatusBar } from './menus/status-bar.ts'
import { createVariablesPanel } from './menus/variables.ts'

// Part of loading, so that the device says so meanwhile. Without it the formulas still appear, a moment later.
await loadTypesetter().catch(() => {})

export default { mount } satisfies AppModule

function mount(host: HTMLElement, context: AppContext): AppHandle {
  const { store, bus, engines } = context
  engines.preload('numeric')
  // Started early and not awaited, so mounting goes on meanwhile. A failed load is swallowed here
  // and does not become an unhandled rejection.
  Promise.all([import('./operations/counting/detect.ts'), loadOperations()]).catch(() => {})

  const field = createMathField({ placeholder: '\\text{Escribe una expresión}' })
  field.setAttribute('aria-label', 'Línea de entrada de la calculadora')
  applyMathFieldBehavior(field)
  field.dataset.draft = ''
  acceptCommandWords(field)

  // The redraw function is hoisted, but the panels it draws are constants made further down: a
  // change reported before they exist would throw.
  const calculator = new Calculator({
    store,
    engines,
    line: field,
    insert: (template, kind) => insertTemplate(field, template, kind),
    onChange: show,
  })
  // A function and not a list, so that the field and its notation see the variables as they are at
  // each use.
  const names = () => namesOf(calculator.state.vars)
  definedNames.set(field, names)
  ownNotation.set(field, (text) => withWholeDivisors(text, calculator.state.unitAns !== null, names()))
  goOnFromAnswer(field, () => calculator.hasAnswer)
  field.addEventListener('input', () => calculator.edited())

  /** An edit like any other: undo brings the line back. */
  function clear() {
    calculator.settle()
    if (field.value) field.executeCommand('deleteAll')
  }
  const runAction = createRowActions(context, calculator)
  // The menus are made further down, so the lookup has to wait for the call; passing menus.open
  // itself would fail here.
  const openMenu: typeof menus.open = (name) => menus.open(name)
  const status = createCalcStatusBar(bus, calculator, openMenu)
  const history = createCalcHistoryView({
    renderLatex: context.renderLatex,
    onAction: runAction,
    onSelect: (selection) => calculator.choose(selection),
  })
  const variables = createVariablesPanel(calculator)
  const error = createErrorBox(({ app, tab }) => {
    bus.emit('app:open', { id: app, ...(tab && { tab }) })
    if (app !== 'cas') return
    // Where d has a value, dx is a product.
    const differentials = Object.hasOwn(calculator.state.vars, 'd') ? [] : ['dx', 'dy']
    // With dx and dy among the names, dx is read as one name and not as d times x.
    const own = [...names(), ...differentials.map((name) => ({ name, params: [] }))]
    const source = withQuantities(
      field.value,
      names().map(({ name }) => name),
    )
    // The names found in the formula go into both the reading and the writing below, so that the
    // two split the letters alike.
    const shown = namesShownIn(source, own)
    const text = latexToEngineText(source, { own, shown })
    const expr = toCasText(text, { own: withNames(own, shown), isPast: true })
    bus.emit('cas:input', casLine(expr, field.value, scopeOf(calculator.state)))
    // Comes last, because the message above still takes the formula from the field.
    clear()
  })
  const enter = h(
    'button.btn.primary.calc-enter',
    {
      type: 'button',
      title: 'Evaluar (enter)',
      'aria-label': 'Evaluar',
      onclick: () => {
        if (field.value.trim()) calculator.enter()
        else context.toast('Escribe primero una expresión.', 'info')
      },
    },
    '=',
  )
  const line = h('.calc-input', {}, field, enter)
  const root = h('.calc', {}, status.el, history.el, variables.side, variables.bar, error.el, line)
  // The formula keeps the focus while buttons and rows are pressed: typing goes on there.
  root.addEventListener('mousedown', (event) => {
    const target = event.target as Element
    // A press inside the steps keeps its default, so their text can be selected with the mouse.
    if (target.closest('button, .calc-entry') && !target.closest('.steps')) event.preventDefault()
  })
  host.append(root)

  const menus = createCalcMenus(root, context, { calculator, runAction, onClose: () => field.focus() })
  const awaitAnswer = createAnswerQueue(calculator)
  const onLineKey = createLineKeys({
    calculator,
    field,
    history,
    announce: (text) => context.announce(text),
    runAction,
    openMenu,
    clear,
  })
  // The shell leaves a real keyboard's left and right to the formula; with a line chosen they are the history's.
  field.addEventListener(
    'keydown',
    (event) => {
      // False for every other key, which then goes on to the field, as do shifted arrows.
      // Listening in the capture phase and stopping the event keeps the same press from moving the
      // caret as well.
      const action = event.key === 'ArrowLeft' ? 'left' : event.key === 'ArrowRight' && 'right'
      if (!calculator.selection || !action || event.shiftKey) return
      onLineKey({ id: action, action, shift: false, alpha: false })
      event.preventDefault()
      event.stopPropagation()
    },
    { capture: true },
  )
  // Applies just while a row is chosen and no menu is open. If there is no current entry, the
  // action does nothing.
  copyChosenRow(
    root,
    () => calculator.selection !== null && !menus.isOpen(),
    () => runAction('copy', calculator.current),
  )
  // Whoever points into the formula goes on in it.
  field.addEventListener('click', () => calculator.selection && calculator.choose(null))

  // Scrolling comes after all the panels are drawn, when the new row is in the list and the error
  // box has taken its room.
  function show(toEnd: boolean) {
    const { state, selection, refusal } = calculator
    history.render(state.history, selection)
    variables.render()
    status.render()
    error.render(refusal)
    if (toEnd) history.scrollToEnd()
  }

  // What has to be ended at unmount, as functions to call. A further subscription to the bus or
  // the store belongs here too, or it would outlive the screen.
  const leave = [
    status.off,
    store.beforeFlush(() => calculator.keepDraft()),
    bus.on('settings:angle', ({ angle }) => {
      // A unit that is already set changes nothing, so a repeated event does not set the modes
      // again.
      if (angle !== calculator.state.modes.angle) calculator.setModes({ angle })
    }),
    bus.on(
      'calc:insert',
      (payload) => {
        const { latex: written, text } = payload ?? {}
        // Tells whether the LaTeX starts with a number, perhaps negative or in brackets: 5, -5 and
        // \left(2 do, x+1 and \frac{1}{2} do not. The names of the variables are taken into
        // account just for the former.
        const isMeasure = /^(?:\\left\()?-?\d/.test(written ?? '')
        const latex =
          written && isMeasure ? unitsBesideVariables(written, Object.keys(calculator.state.vars)) : written
        // An equation that was to be solved is no beginning for a number.
        if (error.showsEquation()) clear()
        calculator.choose(null)
        // LaTeX goes before plain text when a message carries both; with neither, nothing is
        // inserted.
        if (latex) calculator.insert(withOwnPoints(latex), 'value')
        else if (text) insertText(field, text, { isOwn: true, kind: 'value' })
      },
      { replay: true },
    ),
  ]
  // Everything the redraw reads exists by now. The view takes the entries of its first render as
  // old ones and does not announce them.
  show(true)

  return {
    onKey: (key) => menus.onKey(key) || onLineKey(key),
    // The menus may claim the action first; the line's own queue gets it just while none is open.
    awaitAnswer: (key, act) => menus.defer(act) || (!menus.isOpen() && awaitAnswer(key, act)),
    onShow() {
      requestAnimationFrame(() => {
        // A chosen row keeps its place in the list; without one the newest is brought into sight.
        if (!calculator.selection) history.scrollToEnd()
        if (!menus.isOpen()) field.focus()
      })
    },
    takeOver() {
      const changed = calculator.takeOver()
      if (changed) context.toast(changed, 'info')
    },
    unmount() {
      // The subscriptions end first, so no later event redraws elements that have been removed.
      for (const stop of leave) stop()
      menus.close()
      root.remove()
    },
  }
}
