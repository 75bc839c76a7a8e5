import type { MathField } from './editing.ts'

/**
 * Lets a formula be typed as a line of plain text: x^2+1 goes on beside the power, 1/3+1/6 beside the fraction,
 * sqrt(4)+1 beside the root, and max(1/2,3) has two arguments. After letters (x^n+1, 1/x+1), and with the keypad,
 * arrows leave the exponent or the denominator.
 */
export function followTypedLine(field: MathField): void {
  let typed = ''
  const forget = () => {
    typed = ''
  }
  field.addEventListener(
    'keydown',
    (event) => {
      const { key, ctrlKey, metaKey } = event
      if (ctrlKey || metaKey || key === 'Shift') return
      if (key === '>' && typed.endsWith('-')) {
        // 60 km/h -> m/s: the arrow belongs to the whole line, not to the fraction in which its first sign was typed.
        event.preventDefault()
        event.stopImmediatePropagation()
        field.executeCommand('deleteBackward')
        leaveFractions(field)
        field.insert('\\to ')
        typed = ''
        return
      }
      if (/^[-+*/=<>,;)]$/.test(key) && closesArgument(typed)) field.executeCommand('moveAfterParent')
      if (/^[,;=<>]$/.test(key)) leaveFractions(field)
      else if (/^[)\]}|]$/.test(key)) goToBracket(field, key)
      typed = key.length === 1 ? typed + key : ''
    },
    { capture: true },
  )
  field.addEventListener('pointerdown', forget)
  field.addEventListener('focusout', forget)
}

/** Whether the text ends with a whole exponent or denominator, or with a root and its brackets. */
function closesArgument(typed: string): boolean {
  let text = typed
  for (let before = ''; before !== text; ) {
    before = text
    text = text.replace(/\([^()]*\)/g, '□')
  }
  return /(\^|\*\*|\/)(-?[\d.]+|□)$|(sqrt|raiz|raíz|cbrt|√)□$/.test(text)
}

function leaveFractions(field: MathField) {
  const around = endingAtCaret(field)
  const last = around.findIndex((latex) => !/^\\[dt]?frac/.test(latex))
  field.position += last < 0 ? around.length : last
}

/** A closing bracket belongs at the end of its pair; typed in a fraction inside, the editor would lose what follows. */
function goToBracket(field: MathField, closing: string) {
  const opening = closing === '|' ? '\\left|' : '\\left'
  field.position += Math.max(
    0,
    endingAtCaret(field).findIndex((latex) => latex.startsWith(opening)),
  )
}

/** What ends where the caret stands, innermost first. Each step of one position to the right leaves one of them. */
function endingAtCaret(field: MathField): string[] {
  const around: string[] = []
  const depth = (offset: number) => field.getElementInfo(offset)?.depth ?? 0
  for (let at = field.position; at < field.lastOffset && depth(at + 1) < depth(at); at++) {
    around.push(field.getElementInfo(at + 1)?.latex ?? '')
  }
  return around
}
