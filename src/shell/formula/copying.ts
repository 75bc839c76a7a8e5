import { copiedFormula, formulaLine } from '../../engines/text/copied-formula.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { isField } from '../writing/field.ts'

/**
 * Formulas that are selected in the page are copied as text that can be typed again: as signs in a row, a numerator and its
 * denominator would be factors. `latexOf` gives what a formula on the page was set from.
 */
export function watchCopying(latexOf: (formula: Element) => string): void {
  // A triple click means a line or all of a formula: the browser goes on to the next line, and takes a numerator for one.
  document.addEventListener('click', ({ detail, target }) => {
    const selection = getSelection()
    if (detail !== 3 || !selection?.rangeCount || isField(target)) return
    const formula = formulaAround(target as Node) ?? formulaAround(selection.anchorNode)
    if (formula) selection.selectAllChildren(formula)
    else if (selection.getRangeAt(0).endOffset === 0) selection.modify('extend', 'backward', 'character')
  })
  document.addEventListener('copy', (event) => {
    const selection = getSelection()
    if (event.defaultPrevented || !selection?.rangeCount || selection.isCollapsed) return
    const text = selectedText(selection.getRangeAt(0), latexOf)
    if (text === undefined) return
    event.preventDefault()
    event.clipboardData?.setData('text/plain', text)
  })
}

const formulaAround = (node?: Node | null) =>
  (node instanceof Element ? node : node?.parentElement)?.closest('.katex')

/** Nothing, when no formula is selected. */
function selectedText(range: Range, latexOf: (formula: Element) => string): string | undefined {
  const { commonAncestorContainer: around } = range
  const inside = formulaAround(around)
  if (inside) return flatText(range) ?? copiedFormula(latexOf(inside))
  const root = around as Element
  const formulas = [...(root.querySelectorAll?.('.katex') ?? [])].filter(
    (el) => range.intersectsNode(el) && isSelectable(el),
  )
  if (!formulas.length) return undefined
  // One that is cut by an end of the selection is taken whole.
  const whole = range.cloneRange()
  if (formulas[0]!.contains(range.startContainer)) whole.setStartBefore(formulas[0]!)
  if (formulas.at(-1)!.contains(range.endContainer)) whole.setEndAfter(formulas.at(-1)!)
  const copy = h('div', { style: { position: 'fixed', opacity: 0 }, 'aria-hidden': 'true' })
  copy.append(whole.cloneContents())
  const originals = [...root.querySelectorAll('*')].filter((el) => whole.intersectsNode(el))
  for (const [at, part] of [...copy.querySelectorAll('*')].entries()) {
    const original = originals[at]!
    if (!copy.contains(part)) continue
    if (!isSelectable(original)) part.remove()
    else if (part.matches('.katex')) part.replaceWith(copiedFormula(latexOf(original)))
  }
  document.body.append(copy)
  // biome-ignore lint/performance/useDomNodeTextContent: several lines stay several lines
  const text = copy.innerText.trim()
  copy.remove()
  return text
}

/** A selection also runs over what it leaves out: the apps that rest, and the keys. */
const isSelectable = (element: Element) =>
  element.checkVisibility() && getComputedStyle(element).userSelect !== 'none'

/** A part of a formula that stands in one row, and is a formula by itself. */
function flatText(range: Range): string | undefined {
  const part = range.cloneContents()
  if (part.querySelector('.vlist-t, .katex-html, .katex-mathml, svg')) return undefined
  for (const space of part.querySelectorAll('.mspace')) space.append(' ')
  for (const name of part.querySelectorAll('.mop')) name.append(' ')
  return formulaLine(part.textContent!.replace(/\u200b/g, ''))
}
