/*
 * Turns keys into commands on the selected row while nothing is being written: moves with shift
 * come first, then navigation and editing, then block letters, and last any sign that can start a
 * field. The helpers read the editor's ordered stops and change the program through `act` or
 * `insertBlock`. `step` and `startTyping` report whether they succeeded, so that other key
 * handling can go on from them.
 */
import type { KeyEvent } from '../../../../shell/keys/model.ts'
import { armsOf, childLists } from '../../program/blocks.ts'
import { act, insertBlock } from '../actions.ts'
import { kindOfLetter } from '../block-words.ts'
import type { BlockEditor } from '../editor.ts'
import type { Move } from '../moves.ts'
import type { ActionName } from '../part-actions.ts'
import { holderOf, type StopInfo } from '../stops.ts'

/** The keys while no field is open. OK on a row that has nothing to write opens the menu. */
export function blockKey(editor: BlockEditor, key: KeyEvent, openMenu: () => void): void {
  const { action, shift, alpha, ascii, latex } = key
  // Only the four arrows have a move. With any other action this is undefined and the key goes on
  // as if without shift, so shift + del still removes.
  const move = shift && action && MOVES[action]
  if (move) act(editor, move)
  else if (action === 'up' || action === 'down') step(editor, action)
  else if (action === 'left') goOut(editor)
  else if (action === 'right') goIn(editor)
  else if (action === 'tab') jumpOver(editor)
  else if (action === 'toggle-sd') fold(editor)
  else if (action === 'undo' || action === 'redo') editor.undo(action === 'redo')
  else if (action === 'esc')
    editor.status('Modo bloque: ▲▼ recorre · OK edita · shift + flechas mueve · menu opciones')
  else if (action === 'del') {
    if (editor.stop.node) act(editor, removalOf(editor.stop))
    else editor.status('Aquí no hay nada que quitar.', 'warn')
  } else if (action === 'enter') {
    if (editor.stop.type === 'add') act(editor, 'add')
    else if (!editor.startEdit(editor.stop.key)) openMenu()
  } else if (alpha && ascii && !action) {
    // Stands before the typing branch, so a letter with alpha that has no block gives a warning
    // instead of opening a field.
    const kind = kindOfLetter(ascii)
    if (kind) insertBlock(editor, kind)
    else editor.status(`alpha + ${ascii.toUpperCase()} no inserta ningún bloque.`, 'warn')
  } else if ((latex || (ascii && !action) || action === 'paste') && startTyping(editor))
    editor.fe.applyKey(key)
}

/** Opens the selected row's first field for a new value, or a new line where it has none. */
export function startTyping(editor: BlockEditor): boolean {
  if (editor.stop.fields.length) editor.startEdit(editor.stop.key, 0, 'all')
  else insertBlock(editor, 'linea')
  // Read after the attempt, so a caller sends its text on only when a field is open.
  return Boolean(editor.editing)
}

/** To the row above or below; false at the ends. */
export function step(editor: BlockEditor, direction: 'up' | 'down'): boolean {
  const next = stopAfter(editor, direction === 'up' ? -1 : 1)
  if (next) editor.select(next.key)
  else editor.status(direction === 'up' ? 'Ya estás arriba del todo.' : 'Ya estás al final del programa.')
  return Boolean(next)
}

const MOVES: Partial<Record<string, Move>> = { up: 'subir', down: 'bajar', left: 'sacar', right: 'meter' }

function stopAfter({ stops, stop }: BlockEditor, distance: number): StopInfo | undefined {
  // A Map keeps insertion order, so neighbours here are the rows above and below. From the first
  // row, distance -1 reads index -1, which gives undefined and not the last row. `stop` must be
  // the very object in the map, since `indexOf` compares identity.
  const all = [...stops.values()]
  return all[all.indexOf(stop) + distance]
}

const hasBody = ({ node }: StopInfo) => node !== undefined && childLists(node).length > 0

function goOut(editor: BlockEditor) {
  const { stop } = editor
  // A block's own row leads to its holder; any other row of a block leads first to that block's
  // row. With nothing further out, an open block that has a body is folded instead.
  const outer = stop.type === 'block' ? holderOf(stop) : (stop.node ?? holderOf(stop))
  if (outer) editor.select(`b:${outer.id}`)
  else if (hasBody(stop) && !editor.isFolded(stop.node!.id)) act(editor, 'plegar')
  else editor.status('Ya está en el nivel de fuera del programa.')
}

function goIn(editor: BlockEditor) {
  const { stop } = editor
  // A folded block is opened first, and only another press goes in. `plegar` serves both
  // directions, so the `isFolded` test decides what it does.
  if (stop.node && editor.isFolded(stop.node.id) && hasBody(stop)) act(editor, 'plegar')
  else if (!hasBody(stop) || stop.type === 'hasta') editor.status('Este bloque no tiene nada dentro.')
  // Between the head of a «según» and its first body stands the row of a case.
  else editor.select(stopAfter(editor, stop.type === 'block' && stop.node!.t === 'segun' ? 2 : 1)!.key)
}

function jumpOver(editor: BlockEditor) {
  const { type, next } = editor.stop
  if (type !== 'block') return void step(editor, 'down')
  // Skips the rows inside the block. In a list of three, from the second block, `next.index` is 2
  // and selects the third; from the third it is 3, finds nothing, and the add row of the same list
  // is taken. That row must exist, or reading its key throws.
  const following = next.list[next.index]
  const isItsEnd = (stop: StopInfo) => stop.type === 'add' && stop.next.list === next.list
  editor.select(following ? `b:${following.id}` : [...editor.stops.values()].find(isItsEnd)!.key)
}

function fold(editor: BlockEditor) {
  const { stop } = editor
  // On a row without a body this falls back to the holder, so a plain line inside a loop folds the
  // loop.
  const block = hasBody(stop) ? stop.node : holderOf(stop)
  if (block) editor.toggleFold(block.id)
  else editor.status('Aquí no hay nada que plegar: elige un si, un ciclo, un según o una función.', 'warn')
}

function removalOf({ type, node }: StopInfo): ActionName {
  // The last case takes the whole block with it: with three arms one case goes, with one arm the
  // block does.
  if (type === 'caso') return armsOf(node!).length > 1 ? 'quitar-caso' : 'quitar'
  return type === 'rama' || type === 'sino' || type === 'otro' ? `quitar-${type}` : 'quitar'
}
