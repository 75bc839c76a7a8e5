import { copiedFormula, formulaLine } from '../../engines/text/copied-formula.ts'
import { ElementBuilder as h } from '../ui/dom.ts'

/**
 * Formulas that are selected in the page are copied as text that can be typed again: as signs in a row, a numerator and its
 * denominator would be factors. `latexOf` gives what a formula on the page was set from.
 */
export function watchCopying(latexOf: (formula: Element) => string): void {
  document.addEventListener('copy', (event) => {
    const selection = getSelection()
    if (event.defaultPrevented || !selection?.rangeCount || selection.isCollapsed) return
    const text = selectedText(selection.getRangeAt(0), latexOf)
    if (text === undefined) return
    event.preventDefault()
    event.clipboardData?.setData('text/plain', text)
  })
}

/** Nothing, when no formula is selected. */
function selectedText(range: Range, latexOf: (formula: Element) => string): string | undefined {
  const { commonAncestorContainer: around } = range
  const inside = (around instanceof Element ? around : around.parentElement)?.closest('.katex')
  if (inside) return flatText(range) ?? copiedFormula(latexOf(inside))
  const root = around as Element
  const formulas = [...(root.querySelectorAll?.('.katex') ?? [])].filter((el) => range.intersectsNode(el))
  if (!formulas.length) return undefined
  // One that is cut by an end of the selection is taken whole.
  const whole = range.cloneRange()
  if (formulas[0]!.contains(range.startContainer)) whole.setStartBefore(formulas[0]!)
  if (formulas.at(-1)!.contains(range.endContainer)) whole.setEndAfter(formulas.at(-1)!)
  const copy = h('div', { style: { position: 'fixed', opacity: 0 }, 'aria-hidden': 'true' })
  copy.append(whole.cloneContents())
  for (const [at, formula] of [...copy.querySelectorAll('.katex')].entries())
    formula.replaceWith(copiedFormula(latexOf(formulas[at]!)))
  document.body.append(copy)
  // biome-ignore lint/performance/useDomNodeTextContent: several lines stay several lines
  const text = copy.innerText.trim()
  copy.remove()
  return text
}

/** A part of a formula that stands in one row, and is a formula by itself. */
function flatText(range: Range): string | undefined {
  const part = range.cloneContents()
  if (part.querySelector('.vlist-t, .katex-html, .katex-mathml, svg')) return undefined
  for (const space of part.querySelectorAll('.mspace')) space.append(' ')
  for (const name of part.querySelectorAll('.mop')) name.append(' ')
  return formulaLine(part.textContent!.replace(/\u200b/g, ''))
}
