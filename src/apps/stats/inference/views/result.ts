/*
 * Picks the view for a result by its kind. VIEWS is the only place where kinds and views meet.
 */
import type { Children } from '../../../../kit/frames/controls.ts'
import { nameLine, type Typesetter } from '../../parts/report.ts'
import type { InferenceResult } from '../procedures/procedure.ts'
import { bootstrapView, intervalsView, intervalView, sampleSizeView } from './intervals.ts'
import { anova2View, multipleRegressionView } from './linear-models.ts'
import { cltView, powerView } from './sampling.ts'
import { qqChart, testView } from './tests.ts'
import { uncertaintyView } from './uncertainty.ts'

/**
 * Gives each view the exact result type of its kind, and makes a missing kind a compile error.
 */
type Views = {
  [Kind in InferenceResult['kind']]: (
    result: Extract<InferenceResult, { kind: Kind }>,
    ctx: Typesetter,
  ) => Children
}

const VIEWS: Views = {
  test: testView,
  ci: intervalView,
  cis: intervalsView,
  size: sampleSizeView,
  qq: ({ name, qq }) => [nameLine(name), qqChart(qq)],
  boot: bootstrapView,
  power: powerView,
  anova2: anova2View,
  mreg: multipleRegressionView,
  unc: uncertaintyView,
  clt: cltView,
}

/**
 * TypeScript cannot see that the view found by kind matches this result, hence the cast.
 */
export const renderInferenceResult = (result: InferenceResult, ctx: Typesetter) =>
  VIEWS[result.kind](result as never, ctx)
