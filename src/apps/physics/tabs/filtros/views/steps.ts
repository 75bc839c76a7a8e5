/*
 * Typesets the worked steps of a filter, from the network or the design steps according to whether
 * `basico` is in it.
 */
import { runInSlices } from '../../../../../engines/slices.ts'
import { tgFill } from '../../../../../kit/frames/tool-parts.ts'
import { typesetSteps } from '../../../kit/worked-steps.ts'
import { designSteps } from '../steps/design.ts'
import { basicNetworkSteps } from '../steps/network.ts'
import { type FilterLab, type FilterView, stack } from './view.ts'

export function createStepsView({ ctx }: FilterLab): FilterView {
  const el = stack()
  return {
    el,
    async pon(filter, signal) {
      const steps = filter && ('basico' in filter ? basicNetworkSteps(filter) : designSteps(filter))
      // The former steps stay until the new ones are all typeset.
      tgFill(el, steps && (await runInSlices(typesetSteps(ctx, steps), signal)))
    },
  }
}
