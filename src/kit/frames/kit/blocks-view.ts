/*
 * Turns plain block records into DOM elements. The list is flattened first, then each record is
 * drawn according to its type, and cards, groups and folds come back to the same function with the
 * same tools. Paragraphs, lists, pairs and tables pass their cells through one inline step, which
 * yields a string, a number or an element.
 */
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { heading } from '../controls.ts'
import { type Block, type Inline, type Parts, present, type Row } from './blocks.ts'
import { kitBadge, kitCard, kitFold, kitTable } from './kit-parts.ts'

/** A longer text gets a box that scrolls, and is laid out piece by piece as it comes into sight. */
const PIECE_LENGTH = 1200
/**
 * Cuts after the last whitespace that fits, or at exactly 1200 characters where there is none:
 * 3000 letters without a space give pieces of 1200, 1200 and 600. The pieces joined are the whole
 * text.
 */
const PIECE = new RegExp(`.{1,${PIECE_LENGTH}}(?:\\s|$)|.{${PIECE_LENGTH}}`, 'gs')
/** A grouped number that is short enough to stay on one line. */
const SHORT_NUMBER = /(?<![\d\u2009])\d+(?:\u2009\d{3}){1,7}(?![\d\u2009])/g

export interface BlockTools extends Pick<AppContext, 'renderLatex'> {
  /** When absent, each `own` is a function that draws. */
  drawOwn?(own: unknown): Element
}

export function drawBlocks(blocks: Parts<Block>, tools: BlockTools): Element[] {
  const { renderLatex, drawOwn = (own) => (own as () => Element)() } = tools
  const inside = (parts: Parts<Block>) => drawBlocks(parts, tools)
  const line = (parts: Inline | Row) => [parts].flat().map(piece)

  function piece(part: Inline): Element | string | number {
    if (typeof part === 'number') return part
    if (typeof part === 'object') {
      if ('badge' in part) return kitBadge(part.badge, part.tone)
      if ('text' in part) return h('span', { class: part.cls, title: part.title }, part.text)
      const formula = h('span.lgk-formula.scrolls')
      renderLatex(formula, part.latex)
      return formula
    }
    if (part.length <= PIECE_LENGTH) return unbroken(part)
    return h(
      'span.lgk-long.is-tall',
      {},
      part.match(PIECE)!.map((piece) => h('span', {}, unbroken(piece))),
    )
  }

  function draw(block: Block): Element {
    switch (block.type) {
      case 'card':
        return kitCard(block.title && unbroken(block.title), inside(block.blocks))
      case 'group':
        return h('div', { class: block.cls }, inside(block.blocks))
      case 'heading':
        return heading(block.text)
      case 'paragraph':
        return h('p', { class: block.cls }, line(block.parts))
      case 'list':
        return h(
          block.isNumbered ? 'ol' : 'ul',
          { class: block.cls },
          block.items.map((item) => h('li', {}, line(item))),
        )
      case 'pairs':
        // The first cell is the term, and the rest share one `dd`. A row needs that first cell:
        // `piece` would throw on undefined.
        return h(
          'dl',
          { class: block.cls },
          block.rows.map(([term, ...value]) =>
            h('div', {}, h('dt', {}, piece(term!)), h('dd', {}, line(value))),
          ),
        )
      case 'table': {
        const { headers, rows, cls, caption, rowClasses } = block
        const drawn = { length: rows.length, at: (row: number) => rows[row]?.map(piece) }
        const rowClass = (row: number) => rowClasses?.[row]
        return kitTable(line(headers), drawn, { cls, caption, rowClass, most: MOST_ROWS })
      }
      case 'fold': {
        const el = kitFold(block.title, block.isOpen)
        // `block.blocks()` runs once per drawing: now if the fold starts open, else at the first
        // toggle. Doing both would append the contents twice.
        const fill = () => el.append(h('.lgk-stack', {}, inside(block.blocks())))
        if (block.isOpen) fill()
        else el.addEventListener('toggle', fill, { once: true })
        return el
      }
      case 'own':
        return drawOwn(block.own)
    }
  }
  return present(blocks).map(draw)
}

/** Of a longer table, only the rows in sight exist. */
const MOST_ROWS = 40

/**
 * Thin spaces between digit groups become narrow no-break ones, so 12 345 678 isn't split. With
 * more than seven groups after the first, the lookarounds refuse a partial match, and the number
 * may still wrap.
 */
const unbroken = (text: string) =>
  text.replace(SHORT_NUMBER, (number) => number.replaceAll('\u2009', '\u202f'))
