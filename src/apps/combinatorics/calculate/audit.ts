/*
 * Evaluates a formula that the user types and says whether it equals the current result. The owner
 * hands over the result and its letters with compareWith, and check then reads both, so the order
 * matters. Typing, or another result, empties the verdict, which therefore doesn't outlive what it
 * was about.
 */
import { auditSides, withWholeDenominators } from '../../../domain/counting/audit.ts'
import { textInput } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { kitButton } from '../../../kit/frames/kit/kit-form.ts'
import { kitFold, kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type Exact, exactText } from './result.ts'

/** Where the user's own formula is held against the result. */
export function createAudit() {
  let result: Exact | undefined
  let numbers: Record<string, string> = {}
  // The count doesn't depend on it.
  const input = unsaid(
    textInput('Tu fórmula para verificar', '', {
      class: 'lgk-in',
      placeholder: 'p. ej. 10!/(3!·7!)  ·  C(52,5)  ·  \\binom{8}{3}',
    }),
  )
  const out = h('.lgk-stack.cmb-verdict', { role: 'status' })
  const help = kitNote(
    'Escribe cómo lo calcularías a mano; se evalúa de forma exacta y se compara con el resultado.',
  )
  const el = kitFold(
    'Verificar mi fórmula',
    false,
    h('.lgk-stack', {}, help, input, kitButton('Verificar', check), out),
  )
  input.addEventListener('input', () => out.replaceChildren())

  function check() {
    try {
      // Thrown inside the try, so that a missing result is reported in the same place as a formula
      // that can't be read.
      if (!result) throw new Error('Primero calcula un resultado.')
      const expected = result
      // Cross multiplication compares fractions without reducing them: 2/4 equals 1/2, since 2·2 =
      // 1·4.
      const isResult = ({ num, den }: Exact) => num * expected.den === expected.num * den
      const sides = auditSides(input.value, numbers)
      // Of an equation, the side that is wrong.
      const { written, warnings, ...own } = sides.find((side) => !isResult(side)) ?? sides.at(-1)!
      // True only if no side was wrong, because a wrong side would have been picked above.
      const agrees = isResult(own)
      // The other reading is tried only for a formula that fails, and mentioned only if it gives
      // the result.
      const meant = agrees ? undefined : withWholeDenominators(written)
      if (meant && isResult(meant))
        warnings.push(`Con todo el denominador entre paréntesis sí coincide: ${meant.written}`)
      const value = exactText(own)
      out.replaceChildren(
        h(
          'p',
          {},
          h(agrees ? 'b.is-true' : 'b.is-false', {}, agrees ? '✓ Coincide.' : '✗ No coincide.'),
          ` ${sides.length > 1 && !agrees ? written : 'Tu fórmula'} vale ${value.length > 150 ? `${value.slice(0, 150)}…` : `${value}.`}`,
        ),
        ...warnings.map((warning) => h('p.warning', {}, warning)),
      )
    } catch (error) {
      out.replaceChildren(h('p.is-false', {}, (error as Error).message))
    }
    out.scrollIntoView({ block: 'nearest' })
  }
  return {
    el,
    input,
    check,
    hasFocus: () => document.activeElement === input,
    /** `letters` are the numbers of the form, by the names that they have in the formulas. */
    compareWith(value: Exact | undefined, letters: Record<string, string> = {}) {
      result = value
      numbers = letters
      out.replaceChildren()
    },
    open() {
      // Opened first, since a field in a closed fold can't take the focus.
      el.open = true
      input.focus()
    },
  }
}
