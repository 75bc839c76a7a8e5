/*
 * Sums up a result in one line of text, picked by its kind. The tab shows it beside the full view.
 */
import { digitsToShow } from '../../../../domain/statistics/number-text.ts'
import { intervalText, num, percentText, pValueText } from '../../parts/texts.ts'
import type { InferenceResult } from '../procedures/procedure.ts'

/**
 * Every kind must have an entry, even one with nothing to say.
 */
type Texts = {
  [Kind in InferenceResult['kind']]: (result: Extract<InferenceResult, { kind: Kind }>) => string
}

const confidence = (conf: number, ends: readonly [number, number]) =>
  `IC ${percentText(conf)}: ${intervalText(ends)}`

const TEXTS: Texts = {
  test: ({ decision, p }) => `${decision}: p = ${pValueText(p)}`,
  ci: ({ conf, lo, hi }) => confidence(conf, [lo, hi]),
  // Wilson's is the recommended one.
  cis: ({ items }) => confidence(items[0]!.conf, [items[1]!.lo, items[1]!.hi]),
  size: ({ n }) => `n = ${num(n, 15)}`,
  // A chart has no short form; the empty text leaves the line blank.
  qq: () => '',
  boot: ({ conf, ci }) => confidence(conf, ci),
  power: ({ power }) => `Potencia = ${num(power, 5)}`,
  anova2: ({ tests }) => `p = ${tests.map(({ p }) => pValueText(p)).join('; ')}`,
  mreg: ({ r2, pF }) => `R² = ${num(r2)}, p = ${pValueText(pF)}`,
  // trim removes the space left over when there is no unit.
  unc: ({ round, unit, warnings = [] }) =>
    [`${round.vTxt} ± ${round.uTxt} ${unit}`.trim(), ...warnings].join(' · '),
  // Without a probability the approximate normal is given, its mean with digits that suit the
  // standard error.
  clt: ({ prob, mu, se }) =>
    prob ? `P = ${num(prob.p)}` : `X̄ ≈ N(${num(mu, digitsToShow(mu, se))}; ${num(se)})`,
}

/** The result in a line: on a phone it stays in sight while the values change. */
export const shortAnswer = (result: InferenceResult): string => TEXTS[result.kind](result as never)
