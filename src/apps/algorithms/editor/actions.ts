/*
 * Carries out the editor's commands on the selected row. `act` closes the open field and then
 * hands the action to one helper. Changes to the program run inside `editor.change` or
 * `editor.tryChange`, which record the step, save and redraw, so the helpers name the row to
 * select by its key and not by its position. `pickBlock` and `openConvert` only open a list: the
 * program stays as it is until an entry is picked.
 */
import { ConfirmDialog } from '../dialogs/dialogs.ts'
import {
  type AlgorithmBlock,
  type BlockKind,
  childLists,
  copyBlocks,
  createBlock,
  placeOfBlock,
} from '../program/blocks.ts'
import { BLOCK_KINDS, kindLabel } from '../program/kinds.ts'
import { conversionOptions, convertBlock } from '../text/conversions.ts'
import { BLOCK_SHORTCUTS } from './block-words.ts'
import type { BlockEditor } from './editor.ts'
import { isEmptyLine, type Move, moveBlock } from './moves.ts'
import { type ActionName, PART_ACTIONS, type PartAction } from './part-actions.ts'
import { holderOf } from './stops.ts'

/** What a button, a key or a menu entry does to the selected row. Each change is one step of the history. */
export function act(editor: BlockEditor, action: ActionName): void {
  // A field that cannot be read stays open, and the action is dropped. Accepting one can redraw
  // the rows, so `editor.stop` must be read after this call.
  if (!editor.finishEdit()) return
  const { stop } = editor
  // The end of a body belongs to no block; what it offers to add goes to the block that holds the body.
  const node = stop.node ?? (action in PART_ACTIONS ? holderOf(stop) : undefined)
  // Comes before the test for a missing block, since a block can also be added from a row that
  // belongs to none.
  if (action === 'add') pickBlock(editor)
  else if (!node) editor.status('Elige un bloque para moverlo.', 'warn')
  else if (action === 'duplicar') duplicate(editor, node)
  else if (action === 'quitar') remove(editor, node)
  else if (action === 'convertir') openConvert(editor, node)
  else if (action === 'plegar') editor.toggleFold(node.id)
  else if (action in PART_ACTIONS)
    changePart(editor, node, stop.k ?? 0, PART_ACTIONS[action as keyof typeof PART_ACTIONS])
  else move(editor, node, action as Move)
}

/** Puts a new block below the selected row, and opens its first field. */
export function insertBlock(editor: BlockEditor, kind: BlockKind, { replacing = false } = {}): void {
  const { type, next } = editor.stop
  // An empty line is only a place kept for what comes next.
  const isFilled = (kind !== 'linea' || type === 'add') && isEmptyLine(next.list[next.index - 1])
  // Counts the rows to overwrite, 0 or 1. With `next.index` 3, a 1 gives `splice(2, 1, block)`,
  // which takes the place of the row above, and a 0 gives `splice(3, 0, block)`, which only
  // inserts.
  const replaced = Number(replacing || isFilled)
  const block = createBlock(kind)
  editor.change(() => next.list.splice(next.index - replaced, replaced, block), {
    label: `Añadir «${kindLabel(kind)}»`,
    select: `b:${block.id}`,
  })
  // Has to follow the change, because the new row exists only once the rows are drawn again.
  editor.startEdit(`b:${block.id}`, 0, 'all')
}

function pickBlock(editor: BlockEditor) {
  const kinds = BLOCK_SHORTCUTS.map(([kind]) => kind)
  editor.openList({
    title: 'Insertar un bloque',
    items: BLOCK_SHORTCUTS.map(([kind, letter]) => ({
      kind,
      label: kindLabel(kind),
      hint: `alpha ${letter.toUpperCase()}`,
    })),
    onPick: (index) => insertBlock(editor, kinds[index]!),
    onFocus: (index) => editor.status(BLOCK_KINDS[kinds[index]!].ayuda, 'hint'),
  })
}

function move(editor: BlockEditor, { id }: AlgorithmBlock, how: Move) {
  // A refused move comes back as a reason and leaves no step in the history. After a move,
  // `reveal` unfolds whatever now hides the block.
  const problem = editor.tryChange(() => moveBlock(editor.entry.prog, id, how), { label: 'Mover un bloque' })
  if (problem) editor.status(problem, 'warn')
  else editor.reveal(id)
}

function duplicate(editor: BlockEditor, block: AlgorithmBlock) {
  const { list, index } = placeOfBlock(editor.entry.prog, block.id)!
  const [copy] = copyBlocks([block])
  editor.change(() => list.splice(index + 1, 0, copy!), {
    label: 'Duplicar un bloque',
    select: `b:${copy!.id}`,
  })
}

/** The selection goes to the block before it, or else to what takes its place. */
function remove(editor: BlockEditor, block: AlgorithmBlock) {
  const { list, index, parent } = placeOfBlock(editor.entry.prog, block.id)!
  // Looked up before the splice, while `index` still points at the block.
  const neighbour = list[index - 1] ?? list[index + 1]
  // Names the adding row of the same list, for when the removal empties it: the second child list
  // of a parent gives `add:<id>:1`, and the program's own body gives `add:root:0`.
  const addKey = `add:${parent?.id ?? 'root'}:${parent ? childLists(parent).indexOf(list) : 0}`
  const label = `Quitar «${kindLabel(block.t)}»`
  editor.change(() => list.splice(index, 1), { label, select: neighbour ? `b:${neighbour.id}` : addKey })
}

function changePart(editor: BlockEditor, block: AlgorithmBlock, k: number, { label, apply }: PartAction) {
  // `apply` runs inside the callback and its result is needed after it, hence the variable out
  // here.
  let target: ReturnType<PartAction['apply']> = [`b:${block.id}`]
  editor.change(
    () => {
      target = apply(block, k)
    },
    { label },
  )
  // The row to go to may lie inside the block, and a folded block would hide it.
  editor.toggleFold(block.id, false)
  const [key, field] = target
  // Compared with `undefined` because 0 is a valid field index.
  if (field === undefined) editor.select(key)
  else editor.startEdit(key, field, 'all')
}

function openConvert(editor: BlockEditor, { id, t }: AlgorithmBlock) {
  const options = conversionOptions(editor.entry.prog, id)
  if (!options.length) return editor.status(`«${kindLabel(t)}» no se puede convertir en otro bloque.`, 'warn')
  editor.openList({
    title: `Convertir «${kindLabel(t)}» en…`,
    items: options.map(({ t: kind, ok, why, confirm, note }) => ({
      kind,
      label: kindLabel(kind),
      disabled: !ok,
      sub: !ok ? why : confirm ? '⚠ pide confirmación' : note,
    })),
    onFocus(index) {
      const { t: kind, ok, why, confirm, note } = options[index]!
      if (ok) editor.status(`${kindLabel(kind)}: ${confirm ?? note ?? 'conserva la fórmula y el cuerpo.'}`)
      else editor.status(`⚠ ${why}`, 'warn')
    },
    onPick(index) {
      const { t: kind, confirm, note } = options[index]!
      const label = `Convertir en «${kindLabel(kind)}»`
      const onAccept = () => {
        editor.change(() => convertBlock(editor.entry.prog, id, kind, { confirmed: true }), {
          label,
          select: `b:${id}`,
        })
        // Comes after the change, whose redraw selects the row again and overwrites the status
        // line.
        editor.status(note ?? `Ahora es «${kindLabel(kind)}».`, 'ok')
      }
      // Without a question to ask, the conversion runs at once; otherwise the dialog runs the same
      // function when it is accepted.
      if (!confirm) return onAccept()
      editor.openDialog((host, onClose) =>
        ConfirmDialog(host, { title: label, message: confirm, accept: 'Convertir', onAccept, onClose }),
      )
    },
  })
}
