import { asOneValue } from '../../../engines/text/one-value.ts'
import { PHYSICAL_ACTIONS } from '../../../kit/keys.ts'
import type { KeyAction, KeyEvent } from '../../../shell/keys/model.ts'
import { rewrite } from '../../../shell/ui/text-field.ts'
import { isPlainNumber, isWhole } from '../../../shell/writing/field.ts'
import { insertionOf } from '../../../shell/writing/insertion.ts'
import { putIn } from '../../../shell/writing/room.ts'
import { usedCorner } from '../book/workbook.ts'
import type { Commands, GridParts } from './commands.ts'
import type { Transfers } from './transfers.ts'

type Actions = Partial<Record<KeyAction, (key: KeyEvent) => unknown>>

/** The keys of the device, and those of a real keyboard while the cells have the focus. */
export function createGridKeys(
  { editor, selection, bar }: GridParts,
  commands: Commands,
  transfers: Transfers,
) {
  const whileWriting: Actions = {
    enter: () => bar.commit('enter'),
    down: () => bar.commit('down'),
    up: () => bar.commit('up'),
    esc: bar.cancel,
    // What is being written is taken back sign by sign, and then what was written before.
    undo() {
      if (bar.isChanged()) return false
      bar.cancel()
      return commands.undo()
    },
    paste: transfers.paste,
  }
  const onCells: Actions = {
    up: ({ shift }) => selection.moveBy(0, -1, shift),
    down: ({ shift }) => selection.moveBy(0, 1, shift),
    left: ({ shift }) => selection.moveBy(-1, 0, shift),
    right: ({ shift }) => selection.moveBy(1, 0, shift),
    enter: () => bar.edit({ quiet: true }),
    esc: () => selection.moveBy(0, 0),
    del: commands.clear,
    clear: commands.clear,
    undo: commands.undo,
    redo: commands.redo,
    copy: () => transfers.copy(),
    paste: transfers.paste,
  }
  const withControl: Partial<Record<string, () => unknown>> = {
    c: () => transfers.copy(),
    x: () => transfers.copy(true),
    d: commands.fillDown,
    a: () => selection.moveTo({ c: 0, r: 0 }, usedCorner(editor.sheet.cells)),
  }

  /** What is typed now takes the cell's place, and one step back leads to it. */
  function writeOver(options?: { quiet: boolean }) {
    bar.edit(options)
    bar.input.select()
  }

  /** A power by itself would be a mere text: it is that of the number or the formula in the cell. */
  function goOn(power: string) {
    if (!bar.isEditing()) bar.edit({ quiet: true })
    const { value } = bar.input
    const held = value.replace(/^=/, '')
    if (!held || (held === value && !isPlainNumber(value))) return bar.cancel()
    rewrite(bar.input, `=${isPlainNumber(held) && !/^[-−]/.test(held) ? held : asOneValue(held)}`)
    bar.type(power)
  }

  function handleKey(key: KeyEvent): boolean {
    const { value, selectionStart } = bar.input
    const follows = bar.isEditing() && /[\w)%!]\s*$/.test(value.slice(0, selectionStart ?? undefined))
    const text = textOf(key, follows)
    if (text) {
      const isChosen = !bar.isEditing() || (isWhole(bar.input) && value.startsWith('='))
      if (isChosen && FOLLOWS.test(text)) goOn(text)
      else if (key.means === 'fraction' && !(bar.isEditing() && value)) {
        if (!bar.isEditing()) writeOver({ quiet: true })
        bar.type('=')
        putIn(bar.input, insertionOf(key, text))
      } else if (bar.isEditing()) putIn(bar.input, insertionOf(key, text))
      else {
        writeOver({ quiet: true })
        // A function or π at the start of a cell begins a formula: without its sign it would be a mere text.
        bar.type(/^(?:\p{L}[\p{L}\d.]*\(|pi|π)$/iu.test(text) ? `=${text}` : text)
      }
      return true
    }
    const act = key.action && (bar.isEditing() ? whileWriting : onCells)[key.action]
    return Boolean(act) && act!(key) !== false
  }

  function handlePhysicalKey(event: KeyboardEvent) {
    const { key, shiftKey: shift } = event
    if ((event.ctrlKey || event.metaKey) && !event.getModifierState('AltGraph')) {
      const act = withControl[key.toLowerCase()]
      if (!act) return
      act()
    } else if (key === 'Enter' || key === 'F2') bar.edit()
    else if (key === 'Tab') selection.go(shift ? 'back' : 'tab')
    else if ([...key].length === 1) {
      writeOver()
      bar.type(key)
    } else {
      const action = PHYSICAL_ACTIONS[key]
      if (!action || !handleKey({ id: action, action, shift, alpha: false })) return
    }
    event.preventDefault()
    event.stopPropagation()
  }

  return { handleKey, handlePhysicalKey }
}

const FOLLOWS = /^[\^²³]/

/** The keypad has no colon for ranges: the key that stores, and elsewhere writes ":=", stands in for it. */
function textOf({ action, ascii }: KeyEvent, follows: boolean): string | undefined {
  if (action) return action === 'sto' ? ':' : undefined
  return ascii && ((follows ? AFTER_OPERAND : IN_FORMULAS)[ascii] ?? ascii)
}

/** What some keys are called in the language of the sheet, where a number begins. */
const IN_FORMULAS: Partial<Record<string, string>> = {
  '+-': '±',
  '!': 'FACT(',
  ' mod ': 'RESIDUO(',
  'cbrt(': 'RAIZ.CUBICA(',
  'nthRoot(': 'POTENCIA(',
  'nCr(': 'COMBINAT(',
}

/** After a number, n! and mod are signs as on any calculator, and the roots are powers of it. */
const AFTER_OPERAND: typeof IN_FORMULAS = { '+-': '±', 'cbrt(': '^(1/3)', 'nthRoot(': '^(1/' }
