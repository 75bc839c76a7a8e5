import { type AlgorithmBlock, type Arm, type BlockPart, blockParts } from '../program/blocks.ts'
import { BLOCK_KINDS } from '../program/kinds.ts'
import type { ProgramEntry } from '../program/library.ts'
import { isCallable } from '../program/program.ts'
import {
  blockFields,
  caseField,
  conditionField,
  docField,
  type FieldDescriptor,
  headFields,
  testValueFields,
} from './fields/descriptors.ts'

/** A row that the selection can stand on. */
export interface StopInfo {
  key: string
  type: 'head' | 'doc' | 'test' | 'block' | 'rama' | 'caso' | 'sino' | 'otro' | 'hasta' | 'add'
  /** The block that the row is part of. An add button is part of none. */
  node?: AlgorithmBlock
  /** On the row of a branch or a case, which one it is. */
  arm?: Arm
  k?: number
  /** The bodies that it stands in, the outermost first. */
  path: { owner: AlgorithmBlock; part: BlockPart }[]
  /** Where a new block goes from here. */
  next: { list: AlgorithmBlock[]; index: number }
  fields: FieldDescriptor[]
}

/** The rows of a program by their keys, in the order of the screen. */
export function listStops(
  entry: Pick<ProgramEntry, 'prog' | 'prueba'>,
  folded: ReadonlySet<string>,
  nameProblem: (name: string) => string | null,
): Map<string, StopInfo> {
  const { prog } = entry
  const stops: StopInfo[] = []
  const addTop = (type: StopInfo['type'], fields: FieldDescriptor[]) =>
    stops.push({ key: type, type, path: [], next: { list: prog.cuerpo, index: 0 }, fields })
  addTop('head', headFields(entry, nameProblem))
  if (isCallable(prog) || prog.doc) addTop('doc', [docField(prog)])
  if (isCallable(prog)) addTop('test', testValueFields(entry))

  function addList(list: AlgorithmBlock[], path: StopInfo['path'], addKey: string) {
    for (const [index, node] of list.entries()) {
      const row = { node, path, next: { list, index: index + 1 } }
      stops.push({ ...row, key: `b:${node.id}`, type: 'block', fields: blockFields(node, prog) })
      for (const [at, part] of folded.has(node.id) ? [] : blockParts(node).entries()) {
        const key = partKey(node, part)
        if (part.part !== 'cuerpo' && !key.startsWith('b:')) {
          const { arm, k } = part
          const fields = arm
            ? [node.t === 'si' ? conditionField(arm, 'Condición del «si no, si»') : caseField(arm)]
            : []
          stops.push({
            node,
            path,
            next: { list: part.list, index: 0 },
            key,
            type: part.part,
            arm,
            k,
            fields,
          })
        }
        addList(part.list, [...path, { owner: node, part }], `add:${node.id}:${at}`)
      }
      if (node.t === 'repetir') {
        stops.push({
          ...row,
          key: `hasta:${node.id}`,
          type: 'hasta',
          fields: [conditionField(node, 'Condición para terminar')],
        })
      }
    }
    stops.push({ key: addKey, type: 'add', path, next: { list, index: list.length }, fields: [] })
  }
  addList(prog.cuerpo, [], 'add:root:0')
  return new Map(stops.map((stop) => [stop.key, stop]))
}

/** The key of the row that a body stands under. The first branch of a «si» has the block's own. */
export function partKey(owner: AlgorithmBlock, { part, arm, k }: BlockPart): string {
  if (part === 'cuerpo' || (part === 'rama' && k === 0)) return `b:${owner.id}`
  return arm ? `a:${arm.id}` : `${part}:${owner.id}`
}

/** The innermost block whose body holds the row. */
export const holderOf = ({ path }: StopInfo): AlgorithmBlock | undefined => path.at(-1)?.owner

export function stopHelp({ type, node }: StopInfo): string {
  if (type !== 'block') return HELP[type]
  const { nombre, ayuda } = BLOCK_KINDS[node!.t]
  return `${nombre}: ${ayuda}`
}

const HELP: Record<Exclude<StopInfo['type'], 'block'>, string> = {
  head: 'Nombre, parámetros (x, n = 2) y tipo del resultado. OK edita y tab pasa al campo siguiente.',
  doc: 'Qué hace el programa, en una frase. OK la edita.',
  test: 'Los valores con los que se ejecuta. OK los edita y shift + enter ejecuta.',
  rama: 'Otra condición: se mira solo si no se cumplió ninguna de arriba. del la quita.',
  caso: 'Un caso: valores (1, 2), un rango (1..5) o una condición (≥ 90). Gana el primero que coincide.',
  sino: 'Lo que se hace si no se cumplió ninguna condición. del lo quita.',
  otro: 'Lo que se hace si no coincidió ningún caso. del lo quita.',
  hasta: 'Se mira al final de cada vuelta: cuando se cumple, el ciclo termina.',
  add: 'OK elige un bloque; alpha + letra lo pone directamente (S: si, P: para, L: renglón).',
}
