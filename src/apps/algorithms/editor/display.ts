/*
 * Builds the visible pieces of a row: the coloured keyword and the typeset formula. `typesetField`
 * gets its LaTeX from `displayLatex` and draws empty placeholders as squares.
 */
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconElement } from '../../../shell/ui/icons.ts'
import { renderLatex } from '../../../shell/ui/latex.ts'
import type { BlockKind, ExpressionField, FieldRole } from '../program/blocks.ts'
import { BLOCK_KINDS } from '../program/kinds.ts'
import { algorithmTextToLatex } from '../text/to-latex.ts'

/** A block's keyword, in its colour. */
export function kindTag(
  kind: BlockKind,
  label = BLOCK_KINDS[kind].nombre,
  icon = BLOCK_KINDS[kind].icono,
): HTMLElement {
  return h(
    'span.alg-tag',
    { style: { '--tone': `var(${BLOCK_KINDS[kind].color})` } },
    iconElement(icon, { size: 13 }),
    label,
  )
}

export function typesetField(field: ExpressionField, role: FieldRole, names: string[]): HTMLElement {
  const element = h('span.alg-math')
  renderLatex(element, displayLatex(field, role, names).replaceAll('\\placeholder{}', '\\square'))
  return element
}

/** A text that is no formula is shown sign by sign. */
export function displayLatex({ txt, tex }: ExpressionField, que: FieldRole, names: string[]): string {
  // The stored LaTeX wins when the text is blank or differs from it. Otherwise the LaTeX is made
  // from the text.
  if (!txt.trim() || (tex && tex !== txt)) return tex
  try {
    return algorithmTextToLatex(txt, { que, names })
  } catch {
    // Signs are escaped before spaces are replaced: `50% a` becomes `50\%\,a`.
    return txt.replace(/[{}$&#%]/g, '\\$&').replaceAll(' ', '\\,')
  }
}
