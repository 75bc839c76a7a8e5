import { type AlgorithmBlock, placeOfBlock } from '../program/blocks.ts'
import type { AlgorithmProgram } from '../program/program.ts'
import { parsePseudocode, typesetFields } from './pseudocode.ts'

/** A line that says a whole block, as on paper ("Para i <- 1 Hasta n Hacer", "escribir x"), becomes that block. */
export function readAsBlock(program: AlgorithmProgram, line: AlgorithmBlock<'linea'>): void {
  const text = HABITS.reduce((all, [habit, usual]) => all.replace(habit, usual), line.txt.trim())
  if (!/^(?:si|para|mientras|repetir|mostrar|devolver) /i.test(text)) return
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

/** What schools write in other words than the blocks do. */
const HABITS: [RegExp, string][] = [
  [/^(?:escribir|imprimir)(?= )/i, 'mostrar'],
  [/^(para \S+?) ?(?:<-|←|:=|=) ?/i, '$1 desde '],
  [/ con paso(?![\p{L}\d])/iu, ' paso'],
  [/ paso ?-/i, ' paso -'],
  [/ (?:hacer|entonces)$/i, ''],
]
