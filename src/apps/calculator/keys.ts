import { walkRowButtons } from '../../kit/row-keys.ts'
import { moveUpright } from '../../shell/formula/caret.ts'
import type { MathField } from '../../shell/formula/math-field.ts'
import type { KeyAction, KeyEvent } from '../../shell/keys/model.ts'
import type { RowAction } from './history/row-actions.ts'
import type { createCalcHistoryView, Selection } from './history/view.ts'
import type { CalcMenuSet } from './menus/menu-set.ts'
import type { CalculatorState } from './state.ts'

interface LineKeyParts {
  state: CalculatorState
  field: MathField
  history: ReturnType<typeof createCalcHistoryView>
  chosen(): Selection | null
  choose(next: Selection | null): void
  announce(text: string): void
  enterLine(): void
  insert(template: string): void
  hideError(): void
  runAction(action: RowAction, index: number): void
  toggleExactDecimal(): void
  openMenu(name: keyof CalcMenuSet): void
}

/** What the keys do in the input line and the history, while no menu or form is open. */
export function createLineKeys(parts: LineKeyParts) {
  const { state, field, history, chosen, choose, announce } = parts
  const { enterLine, insert, hideError, runAction, toggleExactDecimal, openMenu } = parts

  const keys: Partial<Record<KeyAction, () => unknown>> = {
    enter() {
      const selection = chosen()
      if (selection) useSelection(selection)
      else enterLine()
    },
    up: () => (chosen() || !moveUpright(field, 'up')) && moveSelection(-1),
    down: () => (chosen() || !moveUpright(field, 'down')) && moveSelection(1),
    esc() {
      if (chosen()) {
        choose(null)
        field.focus()
      } else keys.clear!()
    },
    clear() {
      hideError()
      // An edit like any other: undo brings the line back.
      if (field.value) field.executeCommand('deleteAll')
    },
    'toggle-sd': toggleExactDecimal,
    ans: () => insert('\\mathrm{ans}'),
    sto() {
      if (field.value.trim()) {
        field.executeCommand('moveToMathfieldEnd')
        insert('\\to')
      } else insert('\\mathrm{ans}\\to')
    },
    var: () => openMenu('vars'),
    menu: () => openMenu('main'),
    copy: () => runAction('copy', chosen()?.index ?? state.history.length - 1),
  }

  function moveSelection(step: -1 | 1) {
    if (history.readOn(step)) return
    const selection = chosen()
    const last = state.history.length - 1
    if (last < 0 || (!selection && step > 0)) return
    const next: Selection = selection
      ? { ...selection, index: Math.max(0, selection.index + step) }
      : { index: last, part: 'res' }
    choose(next.index > last ? null : next)
    if (next.index > last) field.focus()
    else announce(state.history[next.index]!.result.text)
  }

  function useSelection({ index, part }: Selection) {
    choose(null)
    runAction(part === 'expr' ? 'reuse-expr' : 'reuse-res', index)
  }

  return (key: KeyEvent): boolean => {
    if (walkRowButtons(history.el, history.chosenRow(), key, () => field.focus())) return true
    const { action } = key
    const selection = chosen()
    if (selection && (action === 'left' || action === 'right')) {
      choose({ ...selection, part: action === 'left' ? 'expr' : 'res' })
      return true
    }
    const run = action && keys[action]
    if (run) {
      run()
      return true
    }
    if (selection && (key.latex || action === 'del')) choose(null)
    // The shell writes everything else into the field.
    return false
  }
}
