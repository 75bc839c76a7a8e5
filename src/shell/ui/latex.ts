import type katex from 'katex'
import { keepFitted } from './fit-formula.ts'

let typesetter: typeof katex | undefined
let loading: Promise<void> | undefined

/** Loads the typesetter, which the home screen does without; formulas rendered before that appear when it is there. */
export function loadTypesetter(): Promise<void> {
  loading ??= Promise.all([
    import('katex'),
    import('../formula/copying.ts'),
    import('../../styles/typeset.css'),
  ]).then(
    ([module, { watchCopying }]) => {
      typesetter = module.default
      watchCopying(latexOf)
    },
    (error) => {
      loading = undefined
      throw error
    },
  )
  return loading
}

/** What an element shows last wins, also when the typesetter arrives after several requests. */
const latest = new WeakMap<Element, string>()

/** What a formula on the page was set from. */
function latexOf(formula: Element): string {
  let element: Element | null = formula
  while (element && !latest.has(element)) element = element.parentElement
  return element ? latest.get(element)! : (formula.querySelector('annotation')?.textContent ?? '')
}

/** Typesets a formula into the element; what cannot be typeset is shown as its LaTeX. */
export function renderLatex(element: HTMLElement, latex: string | null | undefined, display = false): void {
  const source = String(latex ?? '')
  latest.set(element, source)
  if (typesetter) {
    typeset(element, source, display)
    return
  }
  element.textContent = source
  loadTypesetter().then(
    () => latest.get(element) === source && typeset(element, source, display),
    () => {},
  )
}

/** The formula with limits and fractions at full size, also inside a line of text. */
export function displayStyleLatex(latex: string): string {
  return latex && `\\displaystyle ${latex}`
}

function typeset(element: HTMLElement, latex: string, displayMode: boolean) {
  try {
    typesetter!.render(inItsOwnWords(latex), element, {
      displayMode,
      throwOnError: false,
      strict: false,
      trust: false,
      macros: {
        '\\arraystretch': TALL_ROWS.test(latex) ? '2' : FRACTIONS_IN_ROWS.test(latex) ? '1.5' : '1',
        '\\euro': '\\text{€}', // as the formula editor writes it
      },
    })
    breakBeforeSigns(element)
    if (displayMode || element.matches('.math')) keepFitted(element)
  } catch {
    element.textContent = latex
  }
}

/** They would touch those of the next row. */
const FRACTIONS_IN_ROWS = /\{(?:[a-zA-Z]?matrix|array)\}.*\\[dt]?frac/s
/** Fractions with powers, roots, brackets or more fractions in them. */
const TALL_ROWS = /\{(?:[a-zA-Z]?matrix|array)\}.*\\[dt]?frac(?:\{[^{}]*\})?\{[^{}]*(?:[{^]|\\left)/s

/**
 * A formula that goes on in the next line does so with its sign, as in a book. At the end of a line that is just too
 * wide the sign would be out of sight, and what follows would read as a factor.
 */
function breakBeforeSigns(element: HTMLElement) {
  for (const piece of element.querySelectorAll('.katex-html > .katex-base')) {
    const next = piece.nextElementSibling
    let sign = piece.lastElementChild
    while (sign?.matches('.mspace')) sign = sign.previousElementSibling
    if (!next?.matches('.katex-base') || !sign?.matches('.mbin, .mrel')) continue
    const spaces = [...piece.children].slice([...piece.children].indexOf(sign) + 1)
    next.firstElementChild!.after(sign, ...spaces)
  }
}

/**
 * The formula editor writes a few commands that the typesetter does not know. No line ends inside 2.6×10⁻¹¹, but one may
 * between two factors, or before a remark in brackets. The gap that a row asks for is counted from its baseline, where a
 * fraction takes it up.
 */
function inItsOwnWords(latex: string): string {
  return latex
    .replace(/\\coloneq(?![a-zA-Z])/g, '\\coloneqq')
    .replace(/\\doubleprime(?![a-zA-Z])/g, '\\prime\\prime')
    .replace(/\\times(?=\s*10\^)/g, '\\times\\nobreak ')
    .replace(/\\in(?=\s*\\mathbb\{[A-Z]\})/g, '\\nobreak\\in\\nobreak ')
    .replace(/(\\(?:[dt]?frac|lim)(?:(?!\\\\).)*\\\\)\[4pt\]/gs, '$1[8pt]')
    .replace(/\\right\)(?:\^(?:\w|\{\w+\}))?(?=\s*\\left\()|(?=\\;\\text\{\()/g, '$&\\allowbreak ')
}
