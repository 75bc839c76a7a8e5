import { walkRowButtons } from '../../kit/row-keys.ts'
import { moveUpright } from '../../shell/formula/caret.ts'
import type { MathField } from '../../shell/formula/math-field.ts'
import { ANS } from '../../shell/keys/going-on.ts'
import type { KeyAction, KeyEvent } from '../../shell/keys/model.ts'
import type { Calculator } from './calculator.ts'
import { spokenResult } from './history/row.ts'
import type { RunRowAction } from './history/row-actions.ts'
import type { createCalcHistoryView } from './history/view.ts'
import type { CalcMenuSet } from './menus/menu-set.ts'

interface LineKeyParts {
  calculator: Calculator
  field: MathField
  history: ReturnType<typeof createCalcHistoryView>
  announce(text: string): void
  runAction: RunRowAction
  openMenu(name: keyof CalcMenuSet): void
  /** Empties the line. */
  clear(): void
}

/** What the keys do in the input line and the history, while no menu or form is open. */
export function createLineKeys(parts: LineKeyParts) {
  const { calculator, field, history, announce, runAction, openMenu, clear } = parts

  const keys: Partial<Record<KeyAction, () => unknown>> = {
    enter() {
      const { selection, current } = calculator
      if (!selection) return calculator.enter()
      calculator.choose(null)
      runAction(selection.part === 'expr' ? 'reuse-expr' : 'reuse-res', current)
    },
    up: () => (calculator.selection || !moveUpright(field, 'up')) && moveSelection(-1),
    down: () => (calculator.selection || !moveUpright(field, 'down')) && moveSelection(1),
    esc() {
      if (!calculator.selection) return clear()
      calculator.choose(null)
      field.focus()
    },
    clear,
    'toggle-sd': () => calculator.toggleExactDecimal(),
    ans: () => calculator.insert(ANS, 'value'),
    sto() {
      if (field.value.trim()) {
        field.executeCommand('moveToMathfieldEnd')
        calculator.insert('\\to')
      } else calculator.insert(`${ANS}\\to`)
    },
    var: () => openMenu('vars'),
    menu: () => openMenu('main'),
    copy: () => runAction('copy', calculator.current),
  }

  function moveSelection(step: -1 | 1) {
    if (history.readOn(step)) return
    calculator.move(step)
    if (calculator.selection) announce(spokenResult(calculator.current!))
    else field.focus()
  }

  return (key: KeyEvent): boolean => {
    if (walkRowButtons(history.el, history.chosenRow(), key, () => field.focus())) return true
    const { action } = key
    const { selection } = calculator
    if (selection && (action === 'left' || action === 'right')) {
      calculator.choose({ ...selection, part: action === 'left' ? 'expr' : 'res' })
      return true
    }
    const run = action && keys[action]
    if (run) {
      run()
      return true
    }
    if (selection && (!action || action === 'del')) calculator.choose(null)
    // The shell writes everything else into the field.
    return false
  }
}

/** These are about the answer of the line before them. */
const ABOUT_ANSWER: readonly (KeyAction | undefined)[] = ['up', 'toggle-sd', 'copy']

/**
 * From the first key on that is about an answer on its way, all wait for it. Without that answer they would take another one:
 * they go with a line that is refused or given up.
 */
export function createAnswerQueue(calculator: Pick<Calculator, 'afterLines' | 'refusal'>) {
  let waiting: (() => void)[] | undefined

  return ({ action }: KeyEvent, act: () => void): boolean => {
    if (action === 'esc' || action === 'clear') waiting = undefined
    else if (!waiting && ABOUT_ANSWER.includes(action)) {
      const keys: (() => void)[] = []
      const release = () => {
        if (waiting !== keys) return
        waiting = undefined
        if (!calculator.refusal) for (const act of keys) act()
      }
      if (calculator.afterLines(release)) waiting = keys
    }
    return Boolean(waiting?.push(act))
  }
}
