import { belongsTo, controlOf, whileItFits } from '../../../kit/frames/belonging.ts'
import { needed } from '../../../kit/frames/needed.ts'
import { drawnInQuestion } from '../../../kit/frames/optional.ts'
import { canHold, elementsOfArrows } from '../algebra/elements.ts'

/** The set that a relation or a function is on goes with its pairs, unless it holds the next ones, too: then it is said. */
export function belongsToPairs(
  set: HTMLLabelElement,
  pairs: HTMLLabelElement,
  ends: Parameters<typeof elementsOfArrows>[1],
): void {
  whileItFits(set, (own, isExample) =>
    canHold(own, isExample, () => elementsOfArrows(controlOf(pairs).value, ends)),
  )
  belongsTo(set, pairs)
  needed(set, pairs)
  // The pairs begin the answer.
  drawnInQuestion.add(controlOf(pairs))
}
