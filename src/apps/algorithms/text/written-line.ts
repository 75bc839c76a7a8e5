import { type AlgorithmBlock, createArm, expressionField, placeOfBlock } from '../program/blocks.ts'
import type { AlgorithmProgram } from '../program/program.ts'
import { parsePseudocode, typesetFields } from './pseudocode.ts'

/** A line that says a whole block, as on paper ("Para i <- 1 Hasta n Hacer", "escribir x"), becomes that block. */
export function readAsBlock(program: AlgorithmProgram, line: AlgorithmBlock<'linea'>): void {
  const text = inUsualWords(line.txt).replace(/^repetir$/i, 'repetir\nhasta que')
  if (!/^(?:si|para|mientras|repetir|mostrar|devolver)\s/i.test(text)) return
  try {
    const [block] = parsePseudocode(text).cuerpo
    if (!block || block.t === 'linea') return
    const { list, index } = placeOfBlock(program, line.id)!
    list[index] = { ...block, id: line.id }
    typesetFields(program)
  } catch {
    // It stays a line, which says what is wrong with it when it runs.
  }
}

/**
 * A line that only ends the block around it, or goes on with its next part, as «fin si», «sino» and «hasta que x = 0» do on
 * paper: it gives way to that. Gives the key of the row to go on from.
 */
export function continueBlock(
  program: AlgorithmProgram,
  holder: AlgorithmBlock,
  line: AlgorithmBlock<'linea'>,
): string | undefined {
  const key = partAfter(holder, inUsualWords(line.txt))
  if (!key) return undefined
  const { list, index } = placeOfBlock(program, line.id)!
  list.splice(index, 1)
  typesetFields(program)
  return key
}

function partAfter(holder: AlgorithmBlock, text: string): string | undefined {
  if (END_OF_BLOCK.test(text)) return `b:${holder.id}`
  const until = holder.t === 'repetir' && /^hasta(?: que)? (.+)/i.exec(text)
  if (until) return `b:${Object.assign(holder, expressionField(until[1])).id}`
  const otherwise = holder.t === 'si' && /^si ?no(?:,? si (.+))?$/i.exec(text)
  if (!otherwise) return undefined
  if (otherwise[1]) {
    const arm = createArm(otherwise[1])
    holder.ramas.push(arm)
    return `a:${arm.id}`
  }
  holder.sino ??= []
  return `sino:${holder.id}`
}

export const END_OF_BLOCK = /^fin ?(?:si|para|mientras|repetir)$/i

export const inUsualWords = (text: string) =>
  HABITS.reduce((all, [habit, usual]) => all.replace(habit, usual), text.trim())

/** What schools write in other words than the blocks do. */
const HABITS: [RegExp, string][] = [
  [/^(?:escribir|imprimir)(?= )/i, 'mostrar'],
  [/^(para \S+?) ?(?:<-|←|:=|=) ?/i, '$1 desde '],
  [/^(\S+?) ?(?:<-|←) ?/, '$1 := '],
  [/ con paso(?![\p{L}\d])/iu, ' paso'],
  [/ paso ?-/i, ' paso -'],
  [/ (?:hacer|entonces)$/i, ''],
]
