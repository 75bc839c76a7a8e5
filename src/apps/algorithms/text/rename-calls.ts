import { NAME } from '../language/names.ts'
import { QUOTED } from '../language/scanning.ts'
import { type AlgorithmBlock, allBlocks, expressionField } from '../program/blocks.ts'
import { type AlgorithmProgram, programNames } from '../program/program.ts'
import { forEachExpressionField, typesetFields } from './pseudocode.ts'

/**
 * A program's calls of another one, or of itself, follow that to its new name. Where it gives the old or the new name to
 * something of its own, they stay.
 */
export function renameCalls(program: AlgorithmProgram, from: string, to: string): void {
  const { vars, functions } = programNames({ ...program, nombre: '' })
  if (!from || from === to || [...vars, ...functions].some((name) => name === from || name === to)) return
  rewriteCalls(program, from, to)
}

/** An auxiliary function takes its calls along, too: only those in itself, where another one still has its old name. */
export function renameFunction(program: AlgorithmProgram, card: AlgorithmBlock<'funcion'>, to: string): void {
  const from = card.nombre
  card.nombre = ''
  const { vars, functions } = programNames({ ...program, nombre: '' })
  card.nombre = to
  const isTaken = (name: string) => [...vars, ...functions].includes(name)
  const { params, cuerpo } = card
  if (isTaken(from)) renameCalls({ ...program, nombre: to, funcion: true, params, cuerpo }, from, to)
  else if (from && !isTaken(to)) rewriteCalls(program, from, to)
}

function rewriteCalls(program: AlgorithmProgram, from: string, to: string) {
  forEachExpressionField(program, (field) => {
    const txt = renamed(field.txt, from, to)
    if (txt !== field.txt) Object.assign(field, expressionField(txt))
  })
  const cards = allBlocks(program.cuerpo).filter((block) => block.t === 'funcion')
  // Their default values may call it.
  for (const owner of [program, ...cards])
    owner.params = owner.params.map((param) => renamed(param, from, to))
  typesetFields(program)
}

const PIECES = new RegExp(`${QUOTED.source}|${NAME}`, 'g')

/** In a text in quotes, only what stands in braces is computed. */
const renamed = (text: string, from: string, to: string): string =>
  text.replace(PIECES, (piece) =>
    /^["“]/.test(piece)
      ? piece.replace(/\{[^{}]*\}/g, (computed) => renamed(computed, from, to))
      : piece === from
        ? to
        : piece,
  )
