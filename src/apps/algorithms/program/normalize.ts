/*
 * Rebuilds a program tree from data of unknown shape, replacing unusable values with defaults. The
 * body goes through a mutual recursion: `each` filters a list and settles ids, then hands each
 * record to `block` or to the arm builder, which call `each` again for nested lists. One set of
 * used ids and one set of open ancestors are shared by that whole recursion, which keeps saved ids
 * from repeating and ends cycles.
 */
import {
  type AlgorithmBlock,
  type Arm,
  createArm,
  type ExpressionField,
  expressionField,
  newId,
} from './blocks.ts'
import { type AlgorithmProgram, readParameters } from './program.ts'
import { readReturnType } from './return-types.ts'

export const MAX_DOC_LENGTH = 300
/** Above what pseudocode may nest, far below what the stack holds. */
const MAX_DEPTH = 200

/** A clean program from whatever was stored. Never fails, and shares no object with what it is given. */
export function normalizeProgram(value: unknown): AlgorithmProgram {
  // A bare array is taken as the body; null or a plain text ends up as an empty one.
  const saved = isRecord(value) ? value : { cuerpo: value }
  const doc = textOf(saved.doc).trim().slice(0, MAX_DOC_LENGTH)
  return {
    nombre: textOf(saved.nombre).trim(),
    params: readParameters(saved.params),
    ...(saved.funcion === true && { funcion: true }),
    ...(doc && { doc }),
    tipo: typeOf(saved.tipo),
    cuerpo: normalizeBlocks(saved.cuerpo),
  }
}

/** Clean blocks whose ids are neither repeated nor among `usedIds`. */
function normalizeBlocks(value: unknown, usedIds = new Set<string>()): AlgorithmBlock[] {
  // The ancestors of the node being rebuilt, not everything seen: an object inside itself is
  // dropped, while one listed twice is copied twice under different ids. Its size is the depth,
  // and arms count: a block within a branch of a top-level `si` has two ancestors.
  const visiting = new Set<Saved>()

  function each<Node>(list: unknown, rebuild: (saved: Saved, id: string) => Node): Node[] {
    if (!Array.isArray(list) || visiting.size >= MAX_DEPTH) return []
    return list.flatMap((saved) => {
      if (!isRecord(saved) || visiting.has(saved)) return []
      const id = isId(saved.id) && !usedIds.has(saved.id) ? saved.id : newId()
      // Claimed before the children are rebuilt, so a nested duplicate gets the new id and the
      // outer node keeps its own.
      usedIds.add(id)
      visiting.add(saved)
      const node = rebuild(saved, id)
      visiting.delete(saved)
      return [node]
    })
  }

  const body = (list: unknown) => each(list, block)
  // An empty list stays an empty «si no», whereas null means there is none; `blockParts` tells
  // them apart.
  const optionalBody = (list: unknown) => (Array.isArray(list) ? body(list) : null)
  function arms(list: unknown): Arm[] {
    const kept = each(list, (saved, id) => ({ id, ...fieldOf(saved), cuerpo: body(saved.cuerpo) }))
    return kept.length ? kept : [createArm()]
  }

  function block(saved: Saved, id: string): AlgorithmBlock {
    const { t } = saved
    switch (t) {
      case 'linea':
      case 'mostrar':
      case 'devolver':
        return { t, id, ...fieldOf(saved) }
      case 'mientras':
      case 'repetir':
      case 'veces':
        return { t, id, ...fieldOf(saved, t === 'veces' ? '3' : ''), cuerpo: body(saved.cuerpo) }
      case 'si':
        return { t, id, ramas: arms(saved.ramas), sino: optionalBody(saved.sino) }
      case 'segun':
        return { t, id, ...fieldOf(saved), casos: arms(saved.casos), otro: optionalBody(saved.otro) }
      case 'para': {
        // A missing or blank step becomes null, while the number -1 is kept as the text `-1`.
        const step = fieldOf(saved.paso)
        const range = {
          desde: fieldOf(saved.desde, '1'),
          hasta: fieldOf(saved.hasta, '10'),
          paso: step.txt ? step : null,
        }
        return { t, id, var: nameOf(saved.var, 'k'), ...range, cuerpo: body(saved.cuerpo) }
      }
      case 'paracada':
        return { t, id, var: nameOf(saved.var, 'x'), en: fieldOf(saved.en), cuerpo: body(saved.cuerpo) }
      case 'romper':
      case 'continuar':
        return { t, id }
      case 'funcion': {
        const head = { nombre: nameOf(saved.nombre, 'g'), params: readParameters(saved.params) }
        return {
          t,
          id,
          ...head,
          doc: textOf(saved.doc),
          tipo: typeOf(saved.tipo),
          cuerpo: body(saved.cuerpo),
        }
      }
      case 'nota':
        return { t, id, texto: textOf(saved.texto) || textOf(saved.txt) }
      default: {
        // An unknown kind becomes a note that keeps its text: `{ t: 'foo', txt: 'x' }` gives
        // `Bloque desconocido «foo» x`. Blocks nested in it are not carried over.
        const written = textOf(saved.txt) || textOf(saved.texto)
        return { t: 'nota', id, texto: `Bloque desconocido «${textOf(t)}» ${written}`.trim() }
      }
    }
  }
  return body(value)
}

type Saved = Record<string, unknown>

const isRecord = (value: unknown): value is Saved =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
/** `root` stands for the program in the editor's keys. */
const isId = (id: unknown): id is string => typeof id === 'string' && id !== 'root' && /^[a-z]\w*$/i.test(id)
const textOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''
const nameOf = (value: unknown, otherwise: string) => textOf(value).trim() || otherwise
const typeOf = (value: unknown) => readReturnType(textOf(value)) ?? ''

/**
 * Takes a saved pair or a bare text or number: `'n'` gives `n` for both `txt` and `tex`. When
 * `txt` is blank, a saved `tex` is dropped too, so the default never appears with another
 * formula's typesetting.
 */
function fieldOf(value: unknown, whenEmpty = ''): ExpressionField {
  const saved = isRecord(value) ? value : { txt: value }
  const txt = textOf(saved.txt)
  return txt.trim() ? { txt, tex: textOf(saved.tex) || txt } : expressionField(whenEmpty)
}
