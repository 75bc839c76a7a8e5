/*
 * Works out, from a stop and the marks of the last run, the list of pieces that its row shows.
 * `rowPieces` first turns the fields of the stop into pieces and then places them among words,
 * signs and buttons according to the type of the row. Optional parts are written as conditions
 * that may give false or undefined, and these are dropped at the end. Nothing is drawn here: the
 * result is data, which the tree compares with the previous look of the row before it draws.
 */
import { type AlgorithmBlock, allBlocks, armsOf, childLists } from '../../program/blocks.ts'
import { BLOCK_KINDS } from '../../program/kinds.ts'
import { type AlgorithmProgram, isCallable } from '../../program/program.ts'
import type { FieldDescriptor } from '../fields/descriptors.ts'
import type { ActionName } from '../part-actions.ts'
import { holderOf, type StopInfo } from '../stops.ts'
import type { Piece } from './pieces.ts'
import type { RunMarks } from './run-marks.ts'

export interface RowSetting {
  prog: AlgorithmProgram
  folded: ReadonlySet<string>
  marks: RunMarks
}

/** What a row shows, from left to right. */
export function rowPieces(stop: StopInfo, { prog, folded, marks }: RowSetting): Piece[] {
  const fields = stop.fields.map(fieldPiece)
  const [field] = fields
  // Only the rows that belong to a block have a node. The head, doc, test and add cases must not
  // read it.
  const node = stop.node!
  const pieces = (): Pieces => {
    switch (stop.type) {
      case 'head':
        // The result strip appears once: here when the program is not callable, and otherwise on
        // the test row, which exists only for callable programs.
        return [
          { is: 'title', text: 'programa' },
          ...signature(fields),
          ...(isCallable(prog) ? [] : marks.strip),
        ]
      case 'doc':
        return fields
      case 'test': {
        // Each value may bring its prefix, and a comma stands before all but the first: two values
        // give prefix, field, comma, prefix, field.
        const values = stop.fields.flatMap((value, at) => [
          at > 0 && sign(','),
          value.kind === 'text' && !!value.prefix && sign(value.prefix),
          fields[at],
        ])
        return [
          { is: 'title', text: ' probar:', icon: 'test' },
          sign(`${prog.nombre}(`),
          ...values,
          sign(')'),
          ...marks.strip,
        ]
      }
      case 'block': {
        const isFolded = folded.has(node.id)
        const inside = childLists(node).flatMap(allBlocks).length
        // The first branch of a «si» has no row of its own, since its key is that of the block.
        // Its mark and its lines are therefore shown here, together with those of the block.
        return [
          childLists(node).length > 0 && {
            is: 'button',
            action: 'plegar',
            icon: isFolded ? 'folded' : 'open',
            title: 'Plegar o desplegar (S⇔D)',
          },
          ...headPieces(node, fields),
          node.t === 'si' && marks.arm(node, 0),
          BLOCK_KINDS[node.t].ciclo && marks.laps(node),
          isFolded && { is: 'idle', text: `… ${inside} ${inside === 1 ? 'bloque' : 'bloques'} dentro` },
          ...marks.lines(node),
          ...(node.t === 'si' ? marks.lines(node.ramas[0]!) : []),
        ]
      }
      case 'rama':
        // `k` is the position among all the branches, so the marks of this row are looked up with
        // the first branch counted as 0.
        return [
          tag(node, 'si no, si'),
          field,
          phrase('se cumple, haz esto:'),
          marks.arm(node, stop.k!),
          quit('quitar-rama', 'Quitar esta rama'),
          ...marks.lines(stop.arm!),
        ]
      case 'caso':
        // The first case has no button to go up, because the swap would need a position before 0.
        // The last remaining case cannot be removed from here.
        return [
          tag(node, 'caso'),
          field,
          phrase('→ haz esto:'),
          marks.arm(node, stop.k!),
          stop.k! > 0 && {
            is: 'button',
            action: 'subir-caso',
            icon: 'up',
            title: 'Subir este caso (gana el primero que coincide)',
            label: 'Subir este caso',
          },
          armsOf(node).length > 1 && quit('quitar-caso', 'Quitar este caso'),
          ...marks.lines(stop.arm!),
        ]
      case 'sino':
        return [
          tag(node, 'si no'),
          phrase('si nada de lo anterior se cumplió:'),
          marks.arm(node, 'sino'),
          quit('quitar-sino', 'Quitar «si no»'),
        ]
      case 'otro':
        return [
          tag(node, 'en otro caso'),
          phrase('si ningún caso coincidió:'),
          marks.arm(node, 'otro'),
          quit('quitar-otro', 'Quitar «en otro caso»'),
        ]
      case 'hasta':
        // The kind is fixed because only a «repetir» block is given a row of this type.
        return [{ is: 'tag', kind: 'repetir', text: 'hasta que', icon: 'flag' }, field, phrase('se cumpla')]
      case 'add':
        return addPieces(stop)
    }
  }
  // Drops the parts whose condition did not hold, and also the fields that a block does not have.
  return pieces().filter((piece): piece is Piece => Boolean(piece))
}

type Pieces = (Piece | false | undefined)[]

const tag = ({ t }: AlgorithmBlock, text?: string): Piece => ({ is: 'tag', kind: t, text })
const phrase = (text: string): Piece => ({ is: 'phrase', text })
const keyword = (text: string): Piece => ({ is: 'keyword', text })
const sign = (text: string): Piece => ({ is: 'sign', text })
const quit = (action: ActionName, title: string): Piece => ({
  is: 'button',
  action,
  title,
  icon: 'close',
})
const chip = (action: ActionName, text: string, title: string): Piece => ({
  is: 'button',
  action,
  text,
  title,
})
/**
 * Relies on the order of the fields: name, parameters, result type. The head of the program and
 * the «funcion» blocks share it.
 */
const signature = ([name, params, type]: Piece[]): Pieces => [
  name,
  sign('('),
  params,
  sign(')'),
  sign('→'),
  type,
]

/**
 * Fields are taken by position, so this has to agree with the order in which the descriptors list
 * them. A field that is absent comes out as undefined and is filtered away later.
 */
function headPieces(block: AlgorithmBlock, fields: Piece[]): Pieces {
  const [first, second, third, step] = fields
  const usual = phrase(BLOCK_KINDS[block.t].frase)
  switch (block.t) {
    case 'linea':
      return fields
    case 'nota':
      return [tag(block), first]
    case 'segun':
      return [tag(block), first, phrase('vale…')]
    case 'devolver':
      return [tag(block), first, phrase('y termina')]
    case 'veces':
      return [tag(block), first, keyword('veces')]
    case 'paracada':
      return [tag(block), first, keyword('en'), second, phrase('uno a uno')]
    case 'funcion':
      return [tag(block), ...signature(fields), usual]
    case 'para':
      // The fourth field is the step, at index 3, the one that 'add-paso' asks to open. While
      // there is none, two chips offer to create it: one starts it at 1, the other at −1.
      return [
        ...[tag(block), first, keyword('desde'), second, keyword('hasta'), third],
        ...(step
          ? [keyword('paso'), step, quit('quitar-paso', 'Quitar el paso (vuelve a contar de 1 en 1)')]
          : [
              chip('add-paso', '+ paso', 'Paso distinto de 1 (por ejemplo 2 o 0.5)'),
              chip('atras', '↓ hacia atrás', 'Contar hacia ATRÁS (pone el paso −1)'),
            ]),
      ]
    // The remaining kinds read as tag, first field and the usual phrase of the kind.
    default:
      return [tag(block), first, usual]
  }
}

/** The end of the last body of a «si» or a «según» also offers more parts. */
function addPieces(stop: StopInfo): Pieces {
  const { list } = stop.next
  const holder = holderOf(stop)
  // The lists are compared by identity, so only the add row that closes the last body of the
  // holder gets the extra chips. In a «si» with two branches and no «si no», that is the row under
  // the second branch, not the one under the first.
  const ended = holder && childLists(holder).at(-1) === list ? holder : undefined
  const title = 'Añadir un bloque aquí (OK) — o alpha + letra'
  // With blocks already in the list the text is empty and only the icon is left. An empty list
  // also spells out the word.
  return [
    {
      is: 'button',
      action: 'add',
      icon: 'add',
      text: list.length ? '' : ' añadir',
      title,
      label: 'Añadir un bloque al final',
    },
    ended?.t === 'si' &&
      chip('add-rama', '+ si no, si', 'Otra condición, que se mira si la de arriba no se cumplió'),
    ended?.t === 'si' &&
      !ended.sino &&
      chip('add-sino', '+ si no', 'Lo que se hace si NINGUNA condición se cumplió'),
    ended?.t === 'segun' && chip('add-caso', '+ caso', 'Otro caso (se mira después de los de arriba)'),
    ended?.t === 'segun' &&
      !ended.otro &&
      chip('add-otro', '+ en otro caso', 'Lo que se hace si ningún caso coincide'),
  ]
}

/**
 * The index given here ends up in `data-field`, and a click passes it back to `startEdit`. It must
 * stay the position of the field within `stop.fields`.
 */
function fieldPiece(field: FieldDescriptor, index: number): Piece {
  const piece = { is: 'field', index, label: field.label } as const
  if (field.kind === 'choice') {
    // One option has to be current, since its label is read below. The option at 0 gets the look
    // of an empty field, and the others look filled in.
    const chosen = field.options.findIndex(({ current }) => current)
    return { ...piece, look: chosen ? 'mono' : 'empty', text: field.options[chosen]!.label }
  }
  const text = field.kind === 'math' ? field.obj.txt : field.get()
  // Text made of blanks alone counts as empty and gives way to the placeholder.
  if (!text.trim()) return { ...piece, look: 'empty', text: field.ph }
  if (field.kind === 'text') return { ...piece, look: field.mono ? 'mono' : 'prose', text }
  // `tex` travels with the piece, so a change in it alone also changes the look of the row and has
  // it redrawn.
  return { ...piece, look: 'math', text, formula: { txt: text, tex: field.obj.tex, que: field.que } }
}
