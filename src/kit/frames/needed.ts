import { isDoubtful, isOfThisProblem } from '../../shell/writing/problem.ts'
import { sliderFields } from '../../shell/writing/slider.ts'
import { controlOf, type FormField } from './belonging.ts'
import { optional } from './optional.ts'

/**
 * An answer needs all of these fields. Whoever writes some of them anew may still mean what the others hold, as the height of a cone
 * beside another radius: it counts, and is said where the answer begins, as an optional value is. Those that are optional are always said.
 */
export function needed<Fields extends readonly FormField[]>(...fields: Fields): Fields {
  const controls = fields.map(controlOf)
  const silent = controls.filter((one) => silentFields.has(one) || !one.classList.contains('is-optional'))
  for (const one of silent) silentFields.add(one)
  /** A form that is built anew shows what was written for another one. */
  const written = new Set<Element>()
  function isNew(control: HTMLElement) {
    const field = sliderFields.get(control) ?? control
    return written.has(control) && isOfThisProblem(field) && !isDoubtful(field)
  }
  function judge() {
    const isBegun = controls.some(isNew)
    for (const one of silent) {
      if (isBegun && !isNew(one)) optional(one)
      else one.classList.remove('is-optional')
    }
  }
  for (const control of controls) {
    // A slider doesn't move where its number is written as it stands.
    for (const typed of [control, sliderFields.get(control)])
      typed?.addEventListener('input', () => written.add(control), true)
    // Some forms answer while one types.
    for (const type of ['input', 'change']) control.addEventListener(type, judge, true)
  }
  return fields
}

/** What they hold is said only beside something newer. */
const silentFields = new WeakSet<Element>()
