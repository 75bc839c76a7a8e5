/*
 * Offers a row, hidden at first, in which the weight of one edge is typed. The caller hands an
 * edge to open, which stores it, fills in its title and present weight and moves to the field;
 * Enter and the button then both run apply, which reads the text and passes the result to
 * setWeight. The stored edge links the two steps, so open has to come before apply.
 */
import { withoutDoubt } from '../../../engines/text/own-numbers.ts'
import { textButton } from '../../../kit/frames/controls.ts'
import { kitField, showKitError } from '../../../kit/frames/kit/kit-parts.ts'
import { ElementBuilder as h, hideElement } from '../../../shell/ui/dom.ts'
import { iconButton, iconClose } from '../../../shell/ui/icons.ts'
import { enterField } from '../../../shell/writing/field.ts'
import type { GraphModel } from '../graph/model.ts'
import { namesOf } from '../graph/naming.ts'
import { readWeight, settleWeights } from '../graph/text.ts'

/** The line in which the weight of one edge is typed. It is hidden until an edge is given. */
export function createWeightRow(setWeight: (edge: number, weight: number, message: string) => void) {
  let edge = 0
  const title = h('span.gr-wlab')
  const fault = h('.gr-wfault')
  const { input } = kitField({
    label: 'Peso',
    key: 'text',
    state: { text: '' },
    persist() {},
    onEnter: apply,
  })
  input.classList.add('gr-wfield')
  const cancel = iconButton(iconClose, 'Dejar el peso como está (esc)')
  cancel.addEventListener('click', close)
  const el = h('.gr-wrow.row', { hidden: true }, title, input, textButton('Aplicar', apply), cancel, fault)

  function open(graph: GraphModel, chosen: number) {
    edge = chosen
    title.textContent = `Peso de ${namesOf(graph).edge(edge, graph.directed ? '→' : '–')}`
    fault.replaceChildren()
    el.hidden = false
    input.value = withoutDoubt(String(graph.edges[edge]!.w))
    enterField(input)
  }

  function apply() {
    try {
      const { notes } = settleWeights([input.value])
      // The arguments are worked out before the call, so a text on which readWeight throws never
      // reaches setWeight and its message appears in the row. After a success the row stays
      // visible until close is called.
      setWeight(edge, readWeight(input.value, 'El peso debe ser un número.'), notes.join(' '))
    } catch (error) {
      showKitError(fault, (error as Error).message, input)
    }
  }

  function close() {
    hideElement(el)
  }

  return { el, input, open, apply, close }
}
