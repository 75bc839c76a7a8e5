/*
 * Builds the items of the main menu, with a submenu for the selected block, and the dialogs for
 * the description and the keys. The items are worked out from the editor's state at the time of
 * the call, so a list has to be built anew once the selection or the program changes. Block
 * commands mostly go to `act` by name, while undo, return type and description use the editor
 * directly.
 */
import type { MenuItem } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { act } from '../editor/actions.ts'
import { BLOCK_SHORTCUTS } from '../editor/block-words.ts'
import type { BlockEditor } from '../editor/editor.ts'
import { docField, returnTypeField } from '../editor/fields/descriptors.ts'
import type { ActionName } from '../editor/part-actions.ts'
import { runEdited } from '../editor/running.ts'
import help from '../help.ts'
import { type AlgorithmBlock, childLists } from '../program/blocks.ts'
import { BLOCK_KINDS, kindLabel } from '../program/kinds.ts'
import { DialogFrame, PromptDialog } from './dialogs.ts'
import { programsMenuItems } from './programs.ts'

export interface MenuSetting {
  isOnProgram: boolean
  tabs: MenuItem[]
  openAssistant(): void
  openGallery(): void
}

export function mainMenuItems(
  editor: BlockEditor,
  { isOnProgram, tabs, openAssistant, openGallery }: MenuSetting,
): MenuItem[] {
  const { node } = editor.stop
  return present([
    { label: 'Ejecutar (shift + enter)', run: () => runEdited(editor) },
    { label: 'Ver pestaña… (var: Traza · tab)', children: tabs },
    isOnProgram && { label: 'Insertar bloque…', run: () => act(editor, 'add') },
    { label: 'Asistente: ¿qué quieres que haga tu programa?…', run: openAssistant },
    { label: 'Galería de ejemplos…', run: openGallery },
    ...(isOnProgram
      ? [
          node && { label: `Bloque «${BLOCK_KINDS[node.t].nombre}»`, children: blockMenuItems(editor, node) },
          { label: 'Deshacer (shift + esc)', run: () => editor.undo() },
          { label: 'Rehacer (shift + tab)', run: () => editor.undo(true) },
          { label: 'Tipo de retorno…', run: () => editor.openChoice(returnTypeField(editor.entry.prog)) },
          { label: 'Descripción…', run: () => openDescriptionDialog(editor) },
        ]
      : []),
    { label: 'Programas', children: programsMenuItems(editor) },
    { label: 'Teclas de Algoritmos', run: () => openKeysDialog(editor) },
  ])
}

/**
 * Lets items be written as `condition && item`: the false or undefined that a failed condition
 * leaves is dropped, and the type guard narrows the rest.
 */
const present = (items: (MenuItem | false | undefined)[]) =>
  items.filter((item): item is MenuItem => Boolean(item))

/**
 * `block` must be the one at `editor.stop`: it decides which items appear, but `act` gets just the
 * editor and the action name, and `k` is read from that same stop.
 */
function blockMenuItems(editor: BlockEditor, block: AlgorithmBlock): MenuItem[] {
  const item = (label: string, action: ActionName) => ({ label, run: () => act(editor, action) })
  // For a «según», the index of the selected case, or undefined when there is none. With three
  // cases, 0 offers only moving down, 1 both ways and 2 only moving up.
  const { k } = editor.stop
  return present([
    item('Añadir debajo…', 'add'),
    item('Convertir en…', 'convertir'),
    childLists(block).length > 0 &&
      item(editor.isFolded(block.id) ? 'Desplegar (▶ · S⇔D)' : 'Plegar (S⇔D)', 'plegar'),
    item('Subir (shift ▲)', 'subir'),
    item('Bajar (shift ▼)', 'bajar'),
    item('Meter en el de arriba (shift ▶)', 'meter'),
    item('Sacar un nivel (shift ◀)', 'sacar'),
    item('Duplicar', 'duplicar'),
    item('Quitar (del)', 'quitar'),
    block.t === 'si' && item('+ si no, si', 'add-rama'),
    block.t === 'si' && !block.sino && item('+ si no', 'add-sino'),
    block.t === 'segun' && item('+ caso', 'add-caso'),
    block.t === 'segun' && !block.otro && item('+ en otro caso', 'add-otro'),
    block.t === 'segun' && k !== undefined && k > 0 && item('Subir este caso', 'subir-caso'),
    block.t === 'segun' &&
      k !== undefined &&
      k < block.casos.length - 1 &&
      item('Bajar este caso', 'bajar-caso'),
    block.t === 'para' && (block.paso ? item('Quitar el paso', 'quitar-paso') : item('+ paso', 'add-paso')),
    block.t === 'para' && !block.paso && item('↓ hacia atrás (paso −1)', 'atras'),
    // No key leads to a choice from the fields before it.
    block.t === 'funcion' && {
      label: 'Tipo de retorno…',
      run: () => editor.openChoice(returnTypeField(block)),
    },
  ])
}

function openDescriptionDialog(editor: BlockEditor) {
  // Taken once, so that reading and writing concern the program that was open when the dialog was.
  const field = docField(editor.entry.prog)
  editor.openDialog((host, onClose) =>
    PromptDialog(host, {
      title: 'Descripción del programa',
      label: '¿Qué hace este programa? (sale bajo la firma, como ayuda y en Python)',
      value: field.get(),
      // What `tryChange` returns goes to PromptDialog: a string is shown as the reason and the
      // dialog stays open, null closes it.
      onAccept: (text) => editor.tryChange(() => field.set(text), { label: 'Descripción' }),
      onClose,
    }),
  )
}

function openKeysDialog(editor: BlockEditor) {
  // Put in the same pairs of keys and effect as `help.shortcuts`, so that one pass below turns
  // both into rows.
  const letters = BLOCK_SHORTCUTS.map(([kind, letter]) => [
    `alpha + ${letter.toUpperCase()}`,
    `Inserta «${kindLabel(kind)}».`,
  ])
  const rows = [...help.shortcuts, ...letters].flatMap(([keys, effect]) => [
    h('dt', {}, h('kbd', {}, keys)),
    h('dd', {}, effect),
  ])
  const list = h('dl.alg-keys', {}, rows)
  editor.openDialog((host, close) => ({
    el: DialogFrame(host, 'Teclas de Algoritmos', list, close),
    onKey({ action }) {
      // The parent is the card body that DialogFrame wraps round the list, so it exists by the
      // time a key arrives.
      if (action === 'up' || action === 'down') list.parentElement!.scrollBy(0, action === 'up' ? -60 : 60)
      else if (action) close()
    },
  }))
}
