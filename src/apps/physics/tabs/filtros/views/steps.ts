import { runInSlices } from '../../../../../engines/slices.ts'
import { tgFill, tgSteps } from '../../../../../kit/frames/tool-parts.ts'
import { designSteps } from '../steps/design.ts'
import { basicNetworkSteps } from '../steps/network.ts'
import { type Filter, type FilterLab, type FilterView, stack } from './view.ts'

export function createStepsView({ ctx }: FilterLab): FilterView {
  const el = stack()
  /** A step at a time: all together they take too long for one task. */
  function* typeset(filter: Filter) {
    const [first, ...others] = 'basico' in filter ? basicNetworkSteps(filter) : designSteps(filter)
    const list = tgSteps(ctx, [first!])!
    for (const step of others) {
      yield
      list.append(...tgSteps(ctx, [step])!.children)
    }
    return list
  }
  return {
    el,
    pon: async (filter, signal) => tgFill(el, filter && (await runInSlices(typeset(filter), signal))),
  }
}
