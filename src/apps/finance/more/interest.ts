/*
 * Solves capital, amount, rate or time from the other three, under simple, compound or continuous
 * interest. `compute` first decides which fields count as given, then lets the `solve` of the
 * chosen regime name the unknown and find it. The formulas of that regime are written twice, once
 * with letters and once with numbers. The result is returned in `solved` together with `last` and
 * `found`, which the next run compares with the field to tell a solved value from a typed one.
 */
import { optionsOf, valuesOf } from '../../../kit/frames/options.ts'
import * as saved from '../../../kit/frames/schema.ts'
import {
  compoundInterest,
  continuousInterest,
  INTEREST_KEYS,
  type Interest,
  type InterestKey,
  simpleInterest,
} from '../money/interest.ts'
import { equalTo, fieldText, formatAmount, formatPlain, formatRate, latexOperand } from '../numbers/format.ts'
import { equation, summary, tex } from '../parts/results.ts'
import type { Computation, Field } from '../parts/worksheet.ts'

const KINDS = { simple: 'Simple', compuesto: 'Compuesto', continuo: 'Continuo' }

/**
 * The initial record leaves F empty, so the first run solves it: 1000 at 5 % over 10 periods gives
 * 1628.89.
 */
export const schema = saved.record({
  kind: saved.choice(valuesOf(KINDS), 'compuesto'),
  P: '1000',
  F: '',
  i: '5',
  t: '10',
  last: saved.choice(INTEREST_KEYS, 'F'),
  /** What stood in the field of `last` when it was solved. */
  found: '',
})
type State = saved.StateOf<typeof schema>

export const fields: Field<State>[] = [
  { key: 'kind', label: 'Régimen', type: 'select', options: optionsOf(KINDS), size: 'mid', said: false },
  { key: 'P', label: 'Capital P', type: 'number', said: 'P' },
  { key: 'F', label: 'Monto F', type: 'number', said: 'F' },
  { key: 'i', label: 'Tasa por periodo (%)', type: 'number', said: 'Tasa' },
  { key: 't', label: 'Tiempo (periodos)', type: 'number' },
]

export const help = 'Escribe tres valores: se calcula el cuarto.'

/**
 * Puts the field solved last at the end and leaves the others in their order.
 */
export const oneOf = ({ last }: State) => [...INTEREST_KEYS.filter((key) => key !== last), last]

/**
 * One text for each quantity, either its letter or its number, so that the same templates serve
 * for both.
 */
type Terms = Record<InterestKey, string>

const REGIMES = {
  simple: {
    solve: simpleInterest,
    caption: 'El interés se calcula siempre sobre el capital inicial:',
    letters: { i: 'i', t: 't' },
    formulas: ({ P, F, i, t }: Terms): Terms => ({
      F: tex`${P}(1+${i}\cdot ${t})`,
      P: tex`\frac{${F}}{1+${i}\cdot ${t}}`,
      i: tex`\frac{${F}/${P}-1}{${t}}`,
      t: tex`\frac{${F}/${P}-1}{${i}}`,
    }),
  },
  compuesto: {
    solve: compoundInterest,
    caption: 'Los intereses se capitalizan cada periodo:',
    letters: { i: 'i', t: 'n' },
    // Each call builds the formulas for all four unknowns, and the caller picks one. The time is t
    // in the code but is written n in this regime.
    formulas: ({ P, F, i, t }: Terms): Terms => ({
      F: `${P}(1+${i})^{${t}}`,
      P: tex`\frac{${F}}{(1+${i})^{${t}}}`,
      i: tex`\left(\frac{${F}}{${P}}\right)^{1/${t}}-1`,
      t: tex`\frac{\ln(${F}/${P})}{\ln(1+${i})}`,
    }),
  },
  continuo: {
    solve: continuousInterest,
    caption: 'Los intereses se capitalizan a cada instante:',
    letters: { i: tex`\delta`, t: 't' },
    formulas: ({ P, F, i, t }: Terms): Terms => ({
      F: tex`${P}\,e^{${i}\cdot ${t}}`,
      P: tex`${F}\,e^{-${i}\cdot ${t}}`,
      i: tex`\frac{\ln(${F}/${P})}{${t}}`,
      t: tex`\frac{\ln(${F}/${P})}{${i}}`,
    }),
  },
}

const NAMES: Terms = { P: 'capital', F: 'monto', i: 'tasa', t: 'tiempo' }
/**
 * The rate has more decimals because it is written as a fraction: 0.05123456 is 5.123456 %.
 */
const DECIMALS = { P: 2, F: 2, i: 8, t: 6 }

export const compute: Computation<State> = async ({ kind, last, found, ...typed }, read) => {
  const filled = INTEREST_KEYS.filter((key) => !read.isEmpty(key))
  const given: Partial<Interest> = {}
  // If F was solved last and still holds the text in `found`, it is skipped, and a change of P, i
  // or t gives a new F. An empty `found` counts as unchanged too. Once F is retyped, all four
  // values go to `solve`.
  for (const key of filled) {
    // With no field empty, what was solved last is solved again, unless something else was written there since.
    if (filled.length === INTEREST_KEYS.length && key === last && [typed[key], ''].includes(found)) continue
    given[key] = await (key === 'i'
      ? read.rate(key, 'la tasa')
      : key === 't'
        ? read.number(key, key, { rate: 'i' })
        : read.amount(key, key))
  }
  const { solve, caption, formulas, ...regime } = REGIMES[kind]
  const result = solve(given)
  const { unknown } = result
  const value = result[unknown]
  // The field holds a percentage but the result is a fraction, so 0.05 goes back as 5.
  const solved = fieldText(unknown === 'i' ? value.times(100) : value)
  const headline =
    unknown === 'i'
      ? formatRate(value, 6)
      : unknown === 't'
        ? `${formatPlain(value, 6)} periodos`
        : formatAmount(value)
  const letters = { P: 'P', F: 'F', ...regime.letters }
  // Every quantity is written here, the solved one included, though the formula for an unknown
  // uses only the other three.
  const values = Object.fromEntries(
    INTEREST_KEYS.map((key) => [key, latexOperand(result[key], DECIMALS[key])]),
  ) as Terms
  // The same text goes into the field and into `found`; if they differed, the next run would take
  // the solved value for a typed one.
  return {
    answer: [
      summary(`Interés ${kind}: ${NAMES[unknown]}`, headline, [
        ['Interés ganado F − P', formatAmount(result.F.minus(result.P))],
      ]),
    ],
    steps: [
      [
        caption,
        equation(
          letters[unknown],
          formulas(letters)[unknown],
          formulas(values)[unknown],
          equalTo(value, DECIMALS[unknown]),
        ),
      ],
    ],
    solved: { last: unknown, found: solved, [unknown]: solved },
  }
}
