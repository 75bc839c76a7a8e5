/*
 * Draws the calculator's definitions as chips, in a bar and in a side list, where one press
 * inserts a definition and another deletes it. The presses go to the calculator, and the chips
 * follow at the next `render`, which the owner has to call. Labels get Greek and degree signs,
 * while the stored key is what is deleted or turned into a formula.
 */
import { withDegreeSigns } from '../../../engines/text/degree-signs.ts'
import { textToLatex } from '../../../engines/text/text-to-latex.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconClose, iconElement } from '../../../shell/ui/icons.ts'
import type { Calculator } from '../calculator.ts'
import { nameOf, type Scope } from '../line/scope.ts'

/** The user's definitions: a row above the input, and where there is room a list beside the history. */
export function createVariablesPanel(calculator: Calculator) {
  const bar = h('.calc-vars', { role: 'group', 'aria-label': 'Variables' })
  const list = h('.calc-side-list')
  const side = h('aside.calc-side', { 'aria-label': 'Variables' }, h('h3', {}, 'Variables'), list)
  let shown: Scope | undefined

  function render() {
    const { vars } = calculator.state
    // Compared by identity: a change made inside the same object would not be drawn.
    if (vars === shown) return
    shown = vars
    // A function, because a DOM node has one parent and both places need chips of their own.
    const chips = () =>
      Object.entries(vars).map(([key, kept]) => {
        const value = withDegreeSigns(kept)
        const written = withGreekSigns(key)
        // A value of 60 characters is shown whole; of 61 the first 60 remain, with an ellipsis.
        const label = `${written} = ${value.length > LONG_VALUE ? `${value.slice(0, LONG_VALUE)}…` : value}`
        const title = `Insertar ${nameOf(written)}`
        const remove = `Borrar ${written}`
        return h(
          '.calc-var',
          {},
          h(
            'button',
            { type: 'button', title, onclick: () => calculator.insert(insertionOf(key), 'value') },
            label,
          ),
          h(
            'button.calc-var-delete',
            {
              type: 'button',
              title: remove,
              'aria-label': remove,
              onclick: () => calculator.deleteVars([key]),
            },
            iconElement(iconClose, { size: 14 }),
          ),
        )
      })
    bar.replaceChildren(...chips())
    bar.hidden = !bar.childElementCount
    if (bar.hidden) {
      list.replaceChildren(h('p.note', {}, 'Sin variables. Define una con a := 5 o f(x) := x²+1.'))
    } else list.replaceChildren(...chips())
  }

  return { bar, side, render }
}

/** What writes a definition's name into a formula, a function with a place for its argument. */
export function insertionOf(key: string): string {
  const name = nameOf(key)
  // A name that the Greek signs leave as it is gets set upright, as one word.
  const latex = withGreekSigns(name) === name ? `\\mathrm{${name}}` : textToLatex(name)
  return `${latex}${key.includes('(') ? '\\left(#0\\right)' : ''}`
}

const LONG_VALUE = 60
