/*
 * Turns the blocks of an answer into page elements. `drawBlock` picks the drawing by block type
 * and calls itself for the contents of a card; text in paragraphs, tables, pairs and steps goes
 * through `drawInline`, which also splits very long text. What needs the surrounding page, filling
 * in fields or drawing a sieve, is left to the host.
 */
import { textButton } from '../../../kit/frames/controls.ts'
import { kitBadge, kitCard } from '../../../kit/frames/kit/kit-frame.ts'
import { resultTable } from '../../../kit/frames/table.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { SieveRecord } from '../arithmetic/sieves.ts'
import type { Block, Inline } from '../operations/blocks.ts'
import type { Values } from '../operations/operation.ts'

export interface BlockHost {
  setValues(op: string, values: Values): void
  drawSieve(sieve: SieveRecord): HTMLElement
}

const PARAGRAPH_CLASSES = { plain: null, large: 'nt-big', code: 'nt-code', note: 'note', warning: 'warning' }
/** Of a longer table, only the rows in sight exist. */
const MOST_ROWS = 40
/** A longer text gets a box that scrolls, and is laid out piece by piece as it comes into sight. */
const PIECE_LENGTH = 1200
/**
 * A piece runs up to the last whitespace or text end within reach; where there is none, as in a
 * long run of digits, the second alternative cuts at exactly 1200. So 3000 bare digits give 1200,
 * 1200 and 600, and no character is lost. The `s` flag lets a piece cross line breaks.
 */
const PIECE = new RegExp(`.{1,${PIECE_LENGTH}}(?:\\s|$)|.{${PIECE_LENGTH}}`, 'gs')
/** A grouped number that is short enough to stay on one line. */
const SHORT_NUMBER = /(?<![\d\u2009])\d+(?:\u2009\d{3}){1,7}(?![\d\u2009])/g

export function drawBlock(block: Block, host: BlockHost): HTMLElement {
  switch (block.type) {
    case 'card':
      return kitCard(
        unbroken(block.title),
        block.blocks.map((inner) => drawBlock(inner, host)),
      )
    case 'paragraph':
      return h('p', { class: PARAGRAPH_CLASSES[block.style] }, block.parts.map(drawInline))
    case 'number':
      return h(
        '.nt-big-wrap',
        {},
        block.label && h('p.note', {}, block.label),
        h('p.nt-big', {}, drawInline(block.digits)),
      )
    case 'pairs':
      return h(
        'dl.nt-pairs',
        {},
        block.rows.map(([label, value]) => h('div', {}, h('dt', {}, label), h('dd', {}, drawInline(value)))),
      )
    case 'table':
      return drawTable(block)
    case 'steps':
      return h(
        'section',
        {},
        h('h4.nt-steps-title', {}, block.title),
        h(
          'ol.nt-steps',
          {},
          block.lines.map((line) => h('li', {}, drawInline(line))),
        ),
      )
    case 'sieve':
      return host.drawSieve(block.sieve)
    case 'handOver':
      return textButton(block.label, () => host.setValues(block.op, block.values))
  }
}

function drawInline(part: Inline): HTMLElement | string {
  if (typeof part === 'object') {
    if ('badge' in part) return kitBadge(part.badge, part.kind)
    return h('span', { class: part.cls, title: part.title }, part.text)
  }
  // The limit is inclusive. Past it the text is not empty, so the match below finds at least one
  // piece.
  if (part.length <= PIECE_LENGTH) return unbroken(part)
  return h(
    'span.nt-long.is-tall',
    {},
    part.match(PIECE)!.map((piece) => h('span', {}, unbroken(piece))),
  )
}

/**
 * A line may break at a thin space but not at the narrow no-break space put in its place. Numbers
 * with more than eight groups keep their thin spaces, so they can wrap.
 */
const unbroken = (text: string) =>
  text.replace(SHORT_NUMBER, (number) => number.replaceAll('\u2009', '\u202f'))

function drawTable({ headers, rows, highlighted, cls = '' }: Block & { type: 'table' }): HTMLElement {
  // Rows are converted only when the table asks for one by index, so a long table costs no more
  // than what is drawn. An index outside the rows gives undefined.
  const drawn = { length: rows.length, at: (index: number) => rows[index]?.map(drawInline) }
  const rowClass = (index: number) => index === highlighted && 'is-hl'
  return resultTable(['table-scroll', cls], headers, drawn, { rowClass, most: MOST_ROWS })
}
