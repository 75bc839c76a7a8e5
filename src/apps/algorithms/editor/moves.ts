/*
 * Moves a block of the program up, down, into the block above it or out of the block that holds
 * it, by splicing the lists in place. Each refusal returns its message before any list is touched,
 * so a failed move leaves the program as it was. On success the same node object sits in its new
 * list.
 */
import { type AlgorithmBlock, childLists, placeOfBlock } from '../program/blocks.ts'
import { kindLabel } from '../program/kinds.ts'
import type { AlgorithmProgram } from '../program/program.ts'

export type Move = 'subir' | 'bajar' | 'meter' | 'sacar'

export const isEmptyLine = (block?: AlgorithmBlock): boolean => block?.t === 'linea' && !block.txt.trim()

/** Gives the reason why the block cannot move that way, or null when it has. */
export function moveBlock(program: AlgorithmProgram, id: string, how: Move): string | null {
  const place = placeOfBlock(program, id)
  if (!place) return 'No encuentro ese bloque.'
  const { node, parent, list, index } = place
  const above = list[index - 1]
  // The index counts with the block already taken out: moving B down in [A, B, C] removes it at 1
  // and inserts it at 2, giving [A, C, B].
  let target = { list, index: index + (how === 'subir' ? -1 : 1) }
  if (how === 'subir' && !above) return 'Ya es el primero de su lista (para sacarlo del bloque, usa ←).'
  if (how === 'bajar' && !list[index + 1])
    return 'Ya es el último de su lista (para sacarlo del bloque, usa ←).'
  if (how === 'sacar') {
    if (!parent) return 'Ya está en el nivel de fuera del programa: no hay de dónde sacarlo.'
    const outer = placeOfBlock(program, parent.id)!
    // The outer list is not the block's own, so the removal below does not shift this index.
    target = { list: outer.list, index: outer.index + 1 }
  } else if (how === 'meter') {
    if (!above) {
      return `Para meter «${kindLabel(node.t)}» hace falta un bloque justo ENCIMA que lo reciba (un si, un ciclo, un según…).`
    }
    const body = childLists(above).at(-1)
    if (!body) {
      return `El de arriba es «${kindLabel(above.t)}»: no tiene cuerpo donde meter nada. Debe ser un si, un ciclo, un según o una función.`
    }
    // A lone blank line gives way to the block that comes in.
    if (body.length === 1 && isEmptyLine(body[0])) body.pop()
    target = { list: body, index: body.length }
  }
  list.splice(index, 1)
  target.list.splice(target.index, 0, node)
  return null
}
