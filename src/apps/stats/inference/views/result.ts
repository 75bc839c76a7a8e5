import type { Children } from '../../../../kit/frames/controls.ts'
import { nameLine, type Typesetter } from '../../parts/report.ts'
import type { InferenceResult } from '../procedures/procedure.ts'
import { bootstrapView, intervalsView, intervalView, sampleSizeView } from './intervals.ts'
import { anova2View, multipleRegressionView } from './linear-models.ts'
import { cltView, powerView } from './sampling.ts'
import { qqChart, testView } from './tests.ts'
import { uncertaintyView } from './uncertainty.ts'

export function renderInferenceResult(result: InferenceResult, ctx: Typesetter): Children {
  switch (result.kind) {
    case 'test':
      return testView(result, ctx)
    case 'ci':
      return intervalView(result, ctx)
    case 'cis':
      return intervalsView(result)
    case 'size':
      return sampleSizeView(result, ctx)
    case 'qq':
      return [nameLine(result.name), qqChart(result.qq)]
    case 'boot':
      return bootstrapView(result, ctx)
    case 'power':
      return powerView(result, ctx)
    case 'anova2':
      return anova2View(result)
    case 'mreg':
      return multipleRegressionView(result, ctx)
    case 'unc':
      return uncertaintyView(result, ctx)
    case 'clt':
      return cltView(result, ctx)
  }
}
