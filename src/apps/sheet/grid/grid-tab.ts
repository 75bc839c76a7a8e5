import { pastedText } from '../../../kit/copied-table.ts'
import { textButton } from '../../../kit/frames/controls.ts'
import type { TgApi, TgTab } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { BookEditor } from '../book/editor.ts'
import { usedCorner } from '../book/workbook.ts'
import { addressOf, lineReference } from '../language/address.ts'
import type { SheetAppState } from '../state.ts'
import { formatCellValue } from '../values/format.ts'
import { isSheetError } from '../values/value.ts'
import { createCommands, type GridParts } from './commands.ts'
import { createFormulaBar } from './formula-bar.ts'
import { createGridKeys } from './keys.ts'
import { gridMenu } from './menu.ts'
import { attachPointer } from './pointer.ts'
import { createQuestion } from './question.ts'
import { Selection } from './selection.ts'
import { createSheetStrip } from './sheet-strip.ts'
import { resultLine, selectionSummary } from './status.ts'
import { createCellTable } from './table.ts'
import { createTransfers } from './transfers.ts'

/** The tab where the book is written. */
export function SheetGrid(api: TgApi<SheetAppState>, editor: BookEditor): TgTab {
  const view = api.state.sheet
  const table = createCellTable()
  const result = h('p.sh-result')
  const summary = h('p.sh-summary')
  const selection = new Selection(view.sel, () => {
    showSelection()
    view.sel = selection.active
    api.persist()
    const shown =
      result.textContent || formatCellValue(editor.sheet.values.get(selection.address)?.value ?? null)
    api.ctx.announce(`${selection.name}. ${shown}`)
  })
  const bar = createFormulaBar({
    activeCell() {
      const { name, address } = selection
      return {
        name,
        text: editor.sheet.cells[address] ?? '',
        commit: (text) => commands.write(address, text),
      }
    },
    onDone(move) {
      focusCells()
      if (!move) return
      const left = selection.address
      selection.go(move)
      // What was written is told of until something else is looked at.
      if (!editor.sheet.cells[selection.address]) tellOf(left)
    },
  })

  const question = createQuestion()

  const parts: GridParts = { api, editor, selection, bar, question, redraw, tell }
  const commands = createCommands(parts)
  const transfers = createTransfers(parts, commands)
  const keys = createGridKeys(parts, commands, transfers)
  const strip = createSheetStrip({
    onChoose(index) {
      focusCells()
      commands.chooseSheet(index)
    },
    onRename: commands.renameSheet,
    onAdd() {
      focusCells()
      commands.addSheet()
    },
  })

  /** The bar loses the focus by it, which commits what was being written. */
  function focusCells() {
    table.el.focus({ preventScroll: true })
  }

  function redraw() {
    strip.show(editor.book)
    table.show(editor.sheet, view.decimalComma)
    showSelection()
  }

  function showSelection() {
    const { sheet } = editor
    const { block, active, address } = selection
    bar.refresh()
    tellOf(address)
    summary.textContent = selectionSummary(sheet, block, view.decimalComma)
    table.mark(block, active)
    table.reveal(active)
  }

  function tellOf(address: string) {
    const { text, objection } = resultLine(editor.sheet, address, view.decimalComma)
    const run = () => commands.change(objection!.label, objection!.changes)
    tell(text, objection && { label: objection.label, run })
    result.classList.toggle('is-err', isSheetError(editor.sheet.values.get(address)?.value))
  }

  function tell(text: string, objection?: { label: string; run(): void }) {
    result.title = text
    function object() {
      objection!.run()
      focusCells()
    }
    const button = objection && textButton(objection.label, object, { class: 'in-text' })
    result.replaceChildren(text, ...(button ? [' ', button] : []))
    // On a phone, a long remark takes some of the cells' room.
    table.reveal(selection.active)
  }

  // On the document: where nothing can be typed, browsers differ in the element that they tell of a paste.
  function onPaste(event: ClipboardEvent) {
    if (document.activeElement !== table.el) return
    event.preventDefault()
    transfers.pasteText(pastedText(event.clipboardData, transfers.held()))
  }
  document.addEventListener('paste', onPaste)
  table.el.addEventListener('keydown', keys.handlePhysicalKey)
  attachPointer(table, selection, {
    onPoint: ({ c, r }) => bar.point(addressOf(c, r)),
    onPointLine: (line) => bar.point(lineReference(line, selection.active, usedCorner(editor.sheet.cells))),
    onPress: focusCells,
    onDoubleClick: bar.edit,
    usedCorner: () => usedCorner(editor.sheet.cells),
  })

  return {
    el: h('.sh', {}, strip.el, bar.el, table.el, h('.sh-status', {}, result, summary), question.el),
    render() {
      redraw()
      if (!bar.isEditing() && !document.querySelector('.overlay')) focusCells()
    },
    compute: bar.commit,
    handleKey: (key) => question.handleKey(key) || keys.handleKey(key),
    onHide: question.close,
    menu() {
      question.close()
      return gridMenu(parts, commands, transfers)
    },
    destroy: () => document.removeEventListener('paste', onPaste),
  }
}
