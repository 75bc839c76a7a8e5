/*
 * Turns blocks into lines by recursion: a container gives its title, if any, then the lines of
 * what it holds, and inline pieces are joined within one line.
 */
import { type Block, type Inline, type Parts, present, type Row } from './blocks.ts'

/** An answer as its reader sees it, folds opened, line by line: what a test looks at. */
export const textOf = (blocks: Parts<Block>): string => present(blocks).flatMap(linesOf).join('\n')

const written = (parts: Row) => parts.map(pieceText).join('')

function pieceText(part: Inline): string {
  if (typeof part !== 'object') return String(part)
  return 'badge' in part ? part.badge : 'text' in part ? part.text : part.latex
}

function linesOf(block: Block): string[] {
  switch (block.type) {
    case 'card':
    case 'group':
    case 'fold': {
      // Contents given as a function are built here and get the same `present` pass as the top
      // level.
      const inside = typeof block.blocks === 'function' ? present(block.blocks()) : block.blocks
      return [...('title' in block && block.title ? [block.title] : []), ...inside.flatMap(linesOf)]
    }
    case 'heading':
      return [block.text]
    case 'paragraph':
      return [written(block.parts)]
    case 'list':
      // An item may be one piece or a row of them; `flat` makes a row of either.
      return block.items.map((item) => written([item].flat()))
    case 'pairs':
    case 'table':
      return block.rows.map((row) => row.map(pieceText).join(' | '))
    case 'own':
      // A function adds no line; anything else stands as its JSON.
      return typeof block.own === 'function' ? [] : [JSON.stringify(block.own)]
  }
}
