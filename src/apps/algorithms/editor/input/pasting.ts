import { type AlgorithmBlock, expressionField, newId } from '../../program/blocks.ts'
import { parsePseudocode, typesetFields } from '../../text/pseudocode.ts'
import { END_OF_BLOCK, inUsualWords } from '../../text/written-line.ts'
import type { BlockEditor } from '../editor.ts'
import { isEmptyLine } from '../moves.ts'
import { startTyping } from './block-keys.ts'

/**
 * A text of several lines is put below the selected row as blocks; a shorter one goes to the field that is open, or to a new
 * line. True when nothing is left to do.
 */
export function paste(editor: BlockEditor, text: string): boolean {
  const lines = text.split(/\r?\n/).filter((line) => line.trim())
  if (lines.length < 2) {
    if (editor.editing || !lines[0] || !startTyping(editor)) return false
    editor.fe.type(lines[0].trim())
    return true
  }
  const blocks = read(lines)
  if (!editor.finishEdit()) return true
  const { next } = editor.stop
  const replaced = Number(isEmptyLine(next.list[next.index - 1]))
  const insert = () => {
    next.list.splice(next.index - replaced, replaced, ...blocks)
    typesetFields(editor.entry.prog)
  }
  editor.change(insert, { label: 'Pegar un programa', select: `b:${blocks.at(-1)!.id}` })
  return true
}

/** What is no program keeps its lines, which say what is wrong with them when they run. */
function read(lines: string[]): AlgorithmBlock[] {
  const written = lines
    .map((line) => line.replace(/\S.*/, inUsualWords))
    .filter((line) => !END_OF_BLOCK.test(line.trim()))
  try {
    return parsePseudocode(written.join('\n')).cuerpo
  } catch {
    return lines.map((line) => ({ t: 'linea', id: newId(), ...expressionField(line.trim()) }))
  }
}
