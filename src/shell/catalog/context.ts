import type { MathField } from '../formula/caret.ts'

/** The function whose brackets hold the end of the text, or the name that ends it. */
export function contextName(text: string): string | null {
  let closed = 0
  for (let at = text.length - 1; at >= 0; at--) {
    const sign = text[at]!
    if (sign === ')' || sign === ']') closed++
    else if (sign === '(' || sign === '[') {
      if (closed) closed--
      else {
        const name = sign === '(' && NAME_AT_END.exec(text.slice(0, at))
        if (name) return name[1]!
      }
    }
  }
  return NAME_AT_END.exec(text)?.[1] ?? null
}

/**
 * Enough of a formula's LaTeX in plain text for `contextName` to find the names and brackets in it. A brace that is
 * still open counts as a bracket: the caret stands in that root or fraction.
 */
export function latexToPlain(latex: string): string {
  let text = latex
  for (let depth = 0; depth < 3; depth++) {
    text = text.replace(/\\(?:operatorname|mathrm|text|mathit)\{([^{}]*)\}/g, ' $1')
  }
  text = text
    .replace(/\\(?:left|right)\s*\\?([()[\]])/g, '$1')
    .replace(/\\(?:left|right)\s*\\([lr])brack/g, (_, side) => (side === 'l' ? '[' : ']'))
    .replace(/\\([a-zA-Z]+)/g, ' $1')
  for (let before = ''; before !== text; ) {
    before = text
    text = text.replace(/\{([^{}]*)\}/g, '$1')
  }
  return text.replace(/\{/g, '(').replace(/[\\}]/g, '').replace(/\s+/g, ' ').trim()
}

/**
 * The formula's LaTeX up to the caret, with the brackets around the caret left open: the field itself would close
 * them. A copy of the formula gets a mark at the caret and is read up to it.
 */
export function latexBeforeCaret(field: MathField): string {
  const copy = document.createElement('math-field') as MathField
  copy.style.cssText = 'position: fixed; visibility: hidden'
  copy.inert = true
  copy.value = field.value
  document.body.append(copy)
  try {
    copy.position = field.position
    copy.insert(MARK, { format: 'latex', selectionMode: 'after' })
    const [before = ''] = copy.value.split(MARK)
    return before
  } finally {
    copy.remove()
  }
}

const MARK = '\\bigstar'
const NAME_AT_END = /([\p{L}_][\p{L}\d_.]*)\s*$/u
