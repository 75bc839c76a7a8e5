import {
  meanInterval,
  pairedInterval,
  proportionInterval,
  twoMeansInterval,
  twoProportionsInterval,
  varianceInterval,
} from '../../../../domain/statistics/inference/intervals.ts'
import { sampleSizeMean, sampleSizeProportion } from '../../../../domain/statistics/inference/sample-sizes.ts'
import { readConf, readNumber, typedWhole } from '../../../../domain/statistics/readers.ts'
import { BOOTSTRAP_STATISTICS, bootstrapSteps } from '../../../../domain/statistics/sampling/bootstrap.ts'
import { runInSlices } from '../../../../engines/slices.ts'
import { filledList, listValues } from '../../data/lists.ts'
import {
  choice,
  conf,
  count,
  ifGiven,
  number,
  pairedList,
  pairedLists,
  said,
  sampleFields,
  sampleList,
  sampleOf,
  samplesOf,
  shownInAnswer,
  twoProportions,
  twoSamples,
  type Values,
  varianceMode,
  when,
} from './fields.ts'
import { procedure } from './procedure.ts'

const population = said('N', ifGiven(count('N población'), 'infinita'))
const needsPair = ({ stat }: Values) => BOOTSTRAP_STATISTICS[stat as string]?.pair === true

export const INTERVALS = [
  procedure('ci-mean-t', 'Media (σ desconocida, t)', { ...sampleFields('', 'L3'), conf }, (v, data) =>
    meanInterval({ ...v, ...sampleOf(v, data) }),
  ),
  procedure(
    'ci-mean-z',
    'Media (σ conocida, z)',
    { ...sampleFields('', 'L3', 'sd'), sigma: number('σ (conocida)', '6'), conf },
    (v, data) => meanInterval({ ...v, ...sampleOf(v, data), sigma: readNumber(v.sigma, 'σ') }),
  ),
  procedure(
    'ci-prop',
    'Proporción (Wald, Wilson, exacto)',
    {
      x: count('x (éxitos)', '15'),
      n: count('n (ensayos)', '50'),
      method: choice('Método', {
        all: 'los tres',
        wilson: 'de Wilson',
        wald: 'de Wald',
        exact: 'exacto (Clopper–Pearson)',
      }),
      conf,
    },
    ({ method, ...v }) => {
      if (method !== 'all') return proportionInterval({ ...v, method })
      const items = (['wald', 'wilson', 'exact'] as const).map((method) =>
        proportionInterval({ ...v, method }),
      )
      return { kind: 'cis', name: 'Intervalos para la proporción', items }
    },
  ),
  procedure('ci-var', 'Varianza y desviación (χ²)', { ...sampleFields('', 'L3', 'mean'), conf }, (v, data) =>
    varianceInterval({ ...v, ...sampleOf(v, data) }),
  ),
  procedure(
    'ci-diff',
    'Diferencia de medias (independientes)',
    { ...twoSamples(), mode: varianceMode, conf },
    (v, data) => twoMeansInterval({ ...v, ...samplesOf(v, data), pooled: v.mode === 'pooled' }),
  ),
  procedure('ci-paired', 'Diferencia de medias (pareadas)', { ...pairedLists, conf }, (v, data) =>
    pairedInterval(filledList(data, v.x), filledList(data, v.y), v),
  ),
  procedure('ci-diffprop', 'Diferencia de proporciones', { ...twoProportions, conf }, twoProportionsInterval),
  procedure(
    'size-mean',
    'Tamaño de muestra (media)',
    {
      sigma: number('σ (estimada)', '15'),
      E: number('E (error máximo)', '5'),
      conf,
      N: population,
    },
    sampleSizeMean,
  ),
  procedure(
    'size-prop',
    'Tamaño de muestra (proporción)',
    {
      E: number('E (error máximo)', '0.03'),
      p: said('p', ifGiven(number('p estimada'), '0.5')),
      conf,
      N: population,
    },
    sampleSizeProportion,
  ),
  procedure(
    'boot',
    'Bootstrap (cualquier estadístico)',
    {
      stat: choice('Estadístico', BOOTSTRAP_STATISTICS, 'median'),
      x: sampleList('Lista X', 'L3'),
      y: when(needsPair, pairedList('Lista Y (emparejada)', 'L2')),
      B: shownInAnswer(count('Remuestras B', '2000')),
      conf,
      seed: count('Semilla', '1'),
    },
    (v, data, signal) => {
      const isPair = needsPair(v)
      const steps = bootstrapSteps(isPair ? filledList(data, v.x) : listValues(data, v.x), v.stat, {
        y: isPair ? filledList(data, v.y) : undefined,
        B: typedWhole(v.B),
        conf: readConf(v.conf),
        seed: typedWhole(v.seed) || 1,
      })
      return runInSlices(steps, signal)
    },
  ),
]
