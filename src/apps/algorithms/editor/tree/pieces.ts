/*
 * Turns the plain description of one part of a row into its element. The tree compares rows by the
 * JSON of their pieces, so a piece names its icon by a key, which is looked up in `ICONS` only
 * when it is drawn. Fields and buttons carry their index or action in data attributes, and a click
 * on the tree is understood from those.
 */
import { ArrowUp, ChevronDown, ChevronRight, Flag, FlaskConical } from 'lucide'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { iconAdd, iconClose, iconElement, iconPlay, iconWarning } from '../../../../shell/ui/icons.ts'
import { renderLatex } from '../../../../shell/ui/latex.ts'
import type { BlockKind, ExpressionField, FieldRole } from '../../program/blocks.ts'
import { kindTag, typesetField } from '../display.ts'
import type { ActionName } from '../part-actions.ts'

/** What a row is made of. Plain data, so that a row whose pieces are the same as before is not drawn again. */
export type Piece =
  | { is: 'tag'; kind: BlockKind; text?: string; icon?: Icon }
  | {
      /**
       * For these pieces the name is also the end of the CSS class: 'shown' is drawn as
       * `span.alg-shown`.
       */
      is:
        | 'title'
        | 'phrase'
        | 'sign'
        | 'keyword'
        | 'mark'
        | 'idle'
        | 'shown'
        | 'error'
        | 'warning'
        | 'failure'
      text: string
      icon?: Icon
      title?: string
    }
  | { is: 'value'; text: string; latex: string }
  | { is: 'button'; action: ActionName; title: string; label?: string; text?: string; icon?: Icon }
  | {
      is: 'field'
      index: number
      label: string
      look: string
      text: string
      /**
       * When present it is typeset in place of `text`, which still goes into the accessible label.
       */
      formula?: ExpressionField & { que: FieldRole }
    }

type Icon = keyof typeof ICONS

const ICONS = {
  add: iconAdd,
  close: iconClose,
  up: ArrowUp,
  open: ChevronDown,
  folded: ChevronRight,
  flag: Flag,
  test: FlaskConical,
  play: iconPlay,
  alert: iconWarning,
}

export function drawPiece(piece: Piece, names: string[]): HTMLElement {
  if (piece.is === 'field') {
    const { index, label, look, text, formula } = piece
    const attributes = {
      role: 'button',
      title: label,
      'aria-label': `${label}: ${text}`,
      dataset: { field: index, look },
    }
    return h('span.alg-field', attributes, formula ? typesetField(formula, formula.que, names) : text)
  }
  // The typeset result has the role of an image, so its plain text is given as title and label.
  if (piece.is === 'value') {
    const value = h('span.exact')
    renderLatex(value, piece.latex)
    return h(
      'span.alg-value',
      { title: piece.text, role: 'img', 'aria-label': `Resultado: ${piece.text}` },
      '=',
      value,
    )
  }
  if (piece.is === 'tag') return kindTag(piece.kind, piece.text, piece.icon && ICONS[piece.icon])
  const { title, text } = piece
  const icon = piece.icon && iconElement(ICONS[piece.icon], { size: 14 })
  if (piece.is !== 'button') return h(`span.alg-${piece.is}`, { title }, icon, text)
  // A tabindex of -1 keeps the buttons out of the tab order. Without a label of its own, a button
  // with an icon is named by its title.
  const attributes = {
    type: 'button',
    tabindex: -1,
    title,
    'aria-label': piece.label ?? (icon && title),
    dataset: { action: piece.action },
  }
  // An empty text counts as none, so such a button gets the plain look and not that of a chip.
  return h(text ? 'button.alg-button.alg-chip' : 'button.alg-button', attributes, icon, text)
}
