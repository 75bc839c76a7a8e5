/*
 * Decides for each key whether it closes the open field, moves to another field or row, or is
 * written. Enter and the vertical arrows go further only when `finishEdit` succeeds, so a refused
 * value keeps the selection where it is. The two pick lists write their choice through the same
 * field editor as the keys.
 */
import type { KeyEvent } from '../../../../shell/keys/model.ts'
import { blockParts, expressionField } from '../../program/blocks.ts'
import { programNames } from '../../program/program.ts'
import { continueBlock } from '../../text/written-line.ts'
import { act, insertBlock } from '../actions.ts'
import { kindOfWord } from '../block-words.ts'
import { displayLatex } from '../display.ts'
import type { BlockEditor } from '../editor.ts'
import type { Caret } from '../fields/field-editor.ts'
import { paletteOf } from '../fields/palettes.ts'
import { holderOf } from '../stops.ts'
import { step } from './block-keys.ts'

/** The keys while a field is open. False for those that are left to the shell. */
export function editKey(editor: BlockEditor, key: KeyEvent): boolean {
  const { action } = key
  const { fe, stop } = editor
  const isLine = stop.node?.t === 'linea'
  if (action === 'esc') editor.finishEdit()
  else if (action === 'enter') {
    if (editor.finishEdit() && isLine) writeOn(editor)
  } else if (action === 'tab') {
    // On a line, a word that names a block turns the line into that block. Otherwise tab goes to
    // the next field, and past the last one it ends the edit.
    const kind = isLine && kindOfWord(fe.mathField!.value)
    if (kind) insertBlock(editor, kind, { replacing: true })
    else if (!switchField(editor, 1, 'all')) editor.finishEdit()
  } else if (action === 'up' || action === 'down') {
    // The order counts, as each call acts: the caret first tries to move inside the formula, then
    // the field is closed, then the row changes. The head row is selected but not opened.
    if (!fe.moveCaret(action) && editor.finishEdit() && step(editor, action) && editor.stop.type !== 'head') {
      editor.startEdit(editor.stop.key, 0, 'all')
    }
  } else if (action === 'left' && fe.atEdge(-1)) switchField(editor, -1, 'end')
  else if (action === 'right' && fe.atEdge(1)) switchField(editor, 1, 'start')
  else if (action === 'del' && isLine && fe.isEmpty()) removeEmptyLine(editor)
  else if (action === 'var') pickName(editor)
  else if (action === 'menu') pickButton(editor)
  else if (action === 'toggle-sd') fe.type('"')
  // A formula that was taken back can still be written again.
  else if ((action === 'undo' || action === 'redo') && !fe.isTouched() && !fe.mathField?.canRedo())
    editor.undo(action === 'redo')
  else return fe.applyKey(key)
  // Also reached when a branch found nothing to do, such as right at the end of the last field, so
  // the shell does not get that key.
  return true
}

/** Opens the line that follows when a program is written from top to bottom. */
function writeOn(editor: BlockEditor) {
  const { node } = editor.stop
  const holder = holderOf(editor.stop)
  // The stop is read anew after `finishEdit`, and its node need not be a line any more. One that
  // has parts gives the add row of its first part, number 0.
  let key = node && blockParts(node).length ? `add:${node.id}:0` : undefined
  if (holder && node?.t === 'linea') {
    const goOn = () => {
      key = continueBlock(editor.entry.prog, holder, node)
    }
    // `goOn` sets `key` while the change is made, so the selection below has to come after it.
    // Without a key the selection stays, and the new line is inserted from there.
    editor.change(goOn, { label: 'Editar programa' })
  }
  if (key) editor.select(key)
  insertBlock(editor, 'linea')
}

/** False when the row has no further field to write in. */
function switchField(editor: BlockEditor, direction: -1 | 1, caret: Caret): boolean {
  // Before the first field the index is -1 and after the last one it equals the length; both give
  // undefined. A choice also stops the way, and fields beyond it are not tried.
  const index = editor.editing!.index + direction
  const field = editor.stop.fields[index]
  if (!field || field.kind === 'choice') return false
  editor.startEdit(editor.stop.key, index, caret)
  return true
}

function removeEmptyLine(editor: BlockEditor) {
  // The only entry of a list stays, even when it is empty.
  if (editor.stop.next.list.length < 2) return
  // The edit is dropped before the row is removed, and the row selected afterwards is opened only
  // if it is a line too.
  editor.cancelEdit()
  act(editor, 'quitar')
  if (editor.stop.node?.t === 'linea') editor.startEdit(editor.stop.key)
}

function pickName(editor: BlockEditor) {
  const { fe } = editor
  const { vars, functions } = programNames(editor.entry.prog)
  // Variables come first, in the same order as the items below, so one index serves both. With a,
  // b and a function f, index 2 is f; being no less than `vars.length`, it gets parentheses with a
  // place for its argument.
  const names = [...vars, ...functions]
  if (!names.length) return editor.status('Este programa aún no tiene variables.')
  editor.openList({
    title: 'Variables del programa',
    items: [
      ...vars.map((label) => ({ label, sub: 'variable' })),
      ...functions.map((name) => ({ label: `${name}( )`, sub: 'función' })),
    ],
    onPick(index) {
      const name = names[index]!
      // A plain field gets the bare name, without parentheses even for a function.
      if (!fe.mathField) return fe.type(name)
      // Inside a text, a name between braces stands for its value.
      if (fe.mathField.mode === 'text') return fe.type(`{${name}}`)
      const latex = displayLatex(expressionField(name), 'valor', [name])
      fe.insertLatex(index < vars.length ? latex : `${latex}\\left(#?\\right)`)
    },
  })
}

function pickButton(editor: BlockEditor) {
  const field = editor.stop.fields[editor.editing!.index]!
  const buttons = field.kind === 'choice' ? [] : paletteOf(field)
  if (!buttons.length) return editor.status('Este campo no tiene botones.')
  editor.openList({
    title: 'Botones del campo',
    items: buttons.map(([label, , sub]) => ({ label, sub })),
    // A null here passes through as well, and switches between formula and text just as the button
    // does.
    onPick: (index) => editor.fe.insertLatex(buttons[index]![1]),
  })
}
