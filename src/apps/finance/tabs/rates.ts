/*
 * Converts an interest rate from one way of quoting it to another, and lists the equivalents for
 * all the periodicities. Everything passes through the effective annual rate: the given rate is
 * turned into it, and the target, the continuous rate and the table are derived from it. The same
 * two quote descriptions, source and target, drive the form fields, the conversion and the
 * formulas in the steps, so a new kind of rate has to be handled in all three. The computation
 * returns data for the figure, which the view then builds into a table.
 */
import { heading } from '../../../kit/frames/controls.ts'
import { nxBox } from '../../../kit/frames/numeric/numeric-frame.ts'
import { optionsOf, valuesOf } from '../../../kit/frames/options.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { tableParts } from '../../../kit/frames/table.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  discountRate,
  equivalentRates,
  fromEffectiveAnnual,
  type RateSpec,
  toEffectiveAnnual,
} from '../money/rates.ts'
import type { DecimalNumber } from '../numbers/decimal.ts'
import { equalTo, formatRate, latexOperand } from '../numbers/format.ts'
import { equation, remark, summary, tex } from '../parts/results.ts'
import {
  type Api,
  type Computation,
  computeRow,
  createWorksheet,
  type Examples,
  type Field,
  saidRate,
} from '../parts/worksheet.ts'
import { PERIODICITIES, PERIODICITY_OPTIONS } from './periodicities.ts'

/**
 * These keys are the `kind` of a `RateSpec`, so they are passed to the conversions without
 * translation.
 */
const KINDS = {
  nominal: 'Nominal',
  periodica: 'Periódica',
  efectiva: 'Efectiva anual',
  continua: 'Continua',
}
const SETTLEMENTS = { no: 'Vencida', si: 'Anticipada' }

export const schema = saved.record({
  value: '12',
  kind: saved.choice(valuesOf(KINDS)),
  m: saved.choice(valuesOf(PERIODICITIES), '12'),
  ant: saved.choice(valuesOf(SETTLEMENTS)),
  toKind: saved.choice(valuesOf(KINDS), 'efectiva'),
  toM: saved.choice(valuesOf(PERIODICITIES), '12'),
  toAnt: saved.choice(valuesOf(SETTLEMENTS)),
})
type State = saved.StateOf<typeof schema>

/**
 * The sheet owns computing and calls `draw` with the result. `equivalents` is one lasting element
 * whose content is replaced, so it can be placed in the view before there is anything to show.
 */
export function createView(api: Api, record: State) {
  const equivalents = h('div')
  // Without rates the old table is replaced by an empty text, so no stale equivalents remain.
  const draw = (rates?: Equivalents) => equivalents.replaceChildren(rates ? equivalentsTable(rates) : '')
  const sheet = createWorksheet(api, record, { schema, compute, draw })
  const given = sheet.form([
    { key: 'value', label: 'Tasa (%)', type: 'number' },
    ...quoteFields('Tipo', 'kind', 'm', 'ant'),
  ])
  // The description is made inside the function, from the record as it is at that moment, and so
  // follows later changes of kind, periodicity or settlement.
  saidRate(sheet.inputs.value, () => describeRate(sourceOf(record)))
  return sheet.view({
    form: [
      heading('Tasa dada'),
      given,
      heading('Tasa equivalente'),
      sheet.form(quoteFields('Convertir a', 'toKind', 'toM', 'toAnt')),
      computeRow(sheet.compute, 'Convertir (enter)'),
    ],
    figure: [heading('Equivalentes (misma efectiva anual)'), equivalents],
    menu: [sheet.examples('Tasas: ejemplos', EXAMPLES)],
  })
}

/**
 * Builds the same three fields for the given rate and for the target; the key parameters decide
 * which half of the record they edit.
 */
const quoteFields = (
  label: string,
  kind: 'kind' | 'toKind',
  m: 'm' | 'toM',
  ant: 'ant' | 'toAnt',
): Field<State>[] => [
  { key: kind, label, type: 'select', options: optionsOf(KINDS), said: false },
  {
    key: m,
    label: 'Periodicidad m',
    type: 'select',
    options: PERIODICITY_OPTIONS,
    said: false,
    // A hidden periodicity keeps its value in the record, so code that uses m has to check the
    // kind first, as `equivalentsTable` does.
    when: (record) => hasPeriods(record[kind]),
  },
  {
    key: ant,
    label: 'Liquidación',
    type: 'select',
    options: optionsOf(SETTLEMENTS),
    said: false,
    // A continuous rate has no start or end of period at which interest could be settled.
    when: (record) => record[kind] !== 'continua',
  },
]

const hasPeriods = (kind: RateSpec['kind']) => kind === 'nominal' || kind === 'periodica'

/**
 * Results to check against: 12 % nominal monthly is 1.01^12 − 1 ≈ 12.6825 % effective, and 2 % a
 * month is 1.02^6 − 1 ≈ 12.6162 % a half-year. The effective and continuous sources set m to '1',
 * though their formulas do not use it.
 */
export const EXAMPLES: Examples<State> = [
  ['12 % nominal mensual → efectiva anual', {}],
  ['24 % NMV anticipada → efectiva anual', { value: '24', ant: 'si' }],
  [
    '30 % EA → nominal trimestral vencida',
    {
      value: '30',
      kind: 'efectiva',
      m: '1',
      toKind: 'nominal',
      toM: '4',
    },
  ],
  ['2 % mensual → semestral', { value: '2', kind: 'periodica', toKind: 'periodica', toM: '2' }],
  ['10 % continua → efectiva anual', { value: '10', kind: 'continua', m: '1' }],
]

/** What the table of equivalents is made from. */
interface Equivalents {
  effective: DecimalNumber
  force: DecimalNumber
  /**
   * Needed just to mark the matching row; the rates in the table depend on `effective` and
   * `force`.
   */
  target: RateSpec
}

/**
 * The record stores the periodicity as text and the settlement as 'si' or 'no'; the conversions
 * take a number and a boolean.
 */
const sourceOf = ({ kind, m, ant }: State): RateSpec => ({ kind, m: Number(m), anticipada: ant === 'si' })

export const compute: Computation<State, Equivalents> = async (record, read) => {
  const { toKind, toM, toAnt } = record
  const rate = await read.percent('value', 'la tasa')
  const source = sourceOf(record)
  const target = { kind: toKind, m: Number(toM), anticipada: toAnt === 'si' }
  // The two-step route, traced for 24 % nominal monthly in advance: 0.24/12 = 0.02 per period,
  // 0.02/0.98 ≈ 0.020408 when due, and 1.020408^12 − 1 ≈ 27.43 % effective.
  const effective = toEffectiveAnnual(rate, source)
  const value = fromEffectiveAnnual(effective, target)
  const force = fromEffectiveAnnual(effective, { kind: 'continua', m: 1 })
  // The second step is falsy when the target is the effective rate in arrears, because the first
  // step has already arrived at it.
  return {
    answer: [
      summary(`Tasa ${describeRate(target)}`, formatRate(value, 6), [
        ['Efectiva anual', formatRate(effective, 6)],
        ['Continua δ', formatRate(force, 6)],
        ['Descuento anual d', formatRate(discountRate(effective), 6)],
      ]),
    ],
    steps: [
      ['Se pasa a efectiva anual (EA), el pivote común:', ...effectiveAnnualSteps(source, rate, effective)],
      (toKind !== 'efectiva' || target.anticipada) && [
        'De la EA a la tasa pedida:',
        ...targetRateSteps(target, effective, value),
      ],
      'Dos tasas son equivalentes si producen el mismo monto en el mismo plazo: (1 + i₁)^m₁ = (1 + i₂)^m₂.',
    ],
    remarks: [
      remark(
        'help',
        'Una tasa anticipada cobra los intereses al inicio del periodo: i = iₐ/(1 − iₐ). La nominal j se divide entre m para obtener la periódica.',
      ),
    ],
    figure: { effective, force, target },
  }
}

/**
 * Continuous comes first since it has neither period nor settlement, and effective names no
 * period. With m = 12 a nominal rate reads 'nominal mensual vencida'. The lookup needs m to be a
 * key of `PERIODICITIES`.
 */
function describeRate({ kind, m, anticipada }: RateSpec): string {
  if (kind === 'continua') return 'continua'
  if (kind === 'efectiva') return anticipada ? 'efectiva anual anticipada' : 'efectiva anual'
  const period = PERIODICITIES[String(m) as State['m']].toLowerCase()
  return `${kind === 'nominal' ? 'nominal' : 'periódica'} ${period} ${anticipada ? 'anticipada' : 'vencida'}`
}

/**
 * Writes the formula first in letters and then with the numbers, using `effective` as the result;
 * nothing is recalculated here. The branches must therefore match what `toEffectiveAnnual` does.
 */
function effectiveAnnualSteps(
  { kind, m, anticipada }: RateSpec,
  rate: DecimalNumber,
  effective: DecimalNumber,
) {
  const [r, result] = [latexOperand(rate, 8), equalTo(effective, 10)]
  // Interest taken in advance is paid out of the sum lent: 0.02 on 1 leaves 0.98 in hand, so the
  // rate when due is 0.02/0.98. It serves letters and numbers alike.
  const due = (advanced: string) => tex`\frac{${advanced}}{1-${advanced}}`
  const compounded = (periodic: string, times: string | number) =>
    tex`\left(1+${periodic}\right)^{${times}}-1`
  if (kind === 'continua') return [equation('EA', tex`e^{\delta}-1`, `e^{${r}}-1`, result)]
  if (kind === 'efectiva')
    return [anticipada ? equation('EA', due('d'), due(r), result) : equation('EA', result)]
  const index = anticipada ? '_a' : ''
  // A nominal rate is first divided by m, while a periodic one is used directly. After this both
  // kinds share the same compounding.
  const [letters, values] =
    kind === 'nominal' ? [tex`\frac{j${index}}{m}`, tex`\frac{${r}}{${m}}`] : [`i${index}`, r]
  if (!anticipada) return [equation('EA', compounded(letters, 'm'), compounded(values, m), result)]
  // In advance there are two equations: the rate due per period in letters, then the compounding
  // with that fraction written out in numbers.
  return [
    equation('i_p', due(letters)),
    equation('EA', compounded('i_p', 'm'), compounded(due(values), m), result),
  ]
}

/**
 * The mirror image of `effectiveAnnualSteps`: the effective rate goes in and the target comes out.
 */
function targetRateSteps({ kind, m, anticipada }: RateSpec, effective: DecimalNumber, value: DecimalNumber) {
  const [EA, result] = [latexOperand(effective, 10), equalTo(value, 10)]
  if (kind === 'continua') return [equation(tex`\delta`, tex`\ln(1+EA)`, tex`\ln(1+${EA})`, result)]
  if (kind === 'efectiva')
    return [anticipada ? equation('d', tex`\frac{EA}{1+EA}`, result) : equation('EA', result)]
  const [letters, values] = ['(1+EA)^{1/m}-1', `(1+${EA})^{1/${m}}-1`]
  // Takes the rate due per period and discounts it by i/(1 + i), the inverse of the step in the
  // other direction: 0.020408/1.020408 gives 0.02 again. A nominal target is then multiplied by m.
  if (anticipada) {
    const [name, factor] = kind === 'nominal' ? ['j_a', tex`m\cdot`] : ['i_a', '']
    return [equation('i_p', values), equation(name, tex`${factor}\frac{i_p}{1+i_p}`, result)]
  }
  if (kind === 'periodica') return [equation('i_p', letters, values, result)]
  return [equation('j', tex`m\left[${letters}\right]`, tex`${m}\left[${values}\right]`, result)]
}

function equivalentsTable({ effective, force, target }: Equivalents) {
  const headers = ['Periodicidad', 'm', 'Periódica', 'Nominal', 'Per. antic.', 'Nom. antic.']
  const row = (name: string, m: string, cells: HTMLElement[], isTarget = false) =>
    h('tr', { class: isTarget && 'is-hl' }, h('th.is-text', { scope: 'row' }, name), h('td', {}, m), cells)
  // Integer-like keys are enumerated in ascending order, so the rows run from yearly to daily
  // wherever an entry is written in the object.
  const rows = Object.entries(PERIODICITIES).map(([m, name]) => {
    const { periodic, nominal, periodicAnt, nominalAnt } = equivalentRates(effective, Number(m))
    const cells = [periodic, nominal, periodicAnt, nominalAnt].map((rate) => h('td', {}, formatRate(rate, 6)))
    // Marks the whole row, whether the target is nominal or periodic, due or in advance. The check
    // of the kind keeps a leftover m from marking a row for an effective or continuous target.
    return row(name, m, cells, hasPeriods(target.kind) && target.m === Number(m))
  })
  // Fills the four rate columns with one cell, so these rows still match the six headers. A fifth
  // rate column would need a wider span.
  const across = (text: string) => [h('td.is-text', { colspan: 4 }, text)]
  const table = h(
    'table.nx-table',
    {},
    tableParts(['Anual']).head(headers),
    h(
      'tbody',
      {},
      rows,
      row('Continua', '∞', across(`δ = ${formatRate(force, 6)}`)),
      row('Efectiva anual', '1', across(formatRate(effective, 6))),
    ),
  )
  return h(
    '.fi-out',
    {},
    h('.table-scroll', {}, table),
    nxBox('help', `Todas producen ${formatRate(effective, 4)} efectivo anual.`),
  )
}
