/*
 * Prices a bond from its yield, or finds the yield from its price, and shows the result with
 * durations, convexity, a table of flows and a price-yield curve. The form writes into the record,
 * whose solve field says which of the two is the unknown; typing in one makes the other the
 * unknown. compute reads the givens, searches for the yield if that is wanted, and then runs the
 * same analysis in both cases. The summary, bondSteps, the table and priceChart all draw on that
 * analysis. Yields are fractions in the calculation, but percent in the form and on the chart.
 */
import { runInSlices } from '../../../engines/slices.ts'
import { textButton } from '../../../kit/frames/controls.ts'
import { nxBox } from '../../../kit/frames/numeric/numeric-frame.ts'
import { onlyLatest } from '../../../kit/frames/only-latest.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { drawFunction, drawPoints } from '../../../kit/plot/auto-fit-canvas.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { analyzeBond, type BondAnalysis, type BondSpec, bondYield } from '../money/bonds.ts'
import { growthFactor } from '../money/factors.ts'
import { decimal, mapWithPauses } from '../numbers/decimal.ts'
import {
  equalTo,
  fieldText,
  formatAmount,
  formatPlain,
  formatRate,
  latexNumber,
  latexOperand,
} from '../numbers/format.ts'
import { type Chart, createChartView } from '../parts/chart.ts'
import { annuityFactorLatex, equation, type Step, summary, tex } from '../parts/results.ts'
import { type Api, type Computation, createWorksheet, type Examples } from '../parts/worksheet.ts'
import { PERIODICITY_OPTIONS } from './periodicities.ts'

/**
 * Coupons come monthly at most. The options carry their number as text, hence the conversion here
 * and again in compute.
 */
const COUPON_FREQUENCIES = PERIODICITY_OPTIONS.filter(([m]) => Number(m) <= 12)

export const schema = saved.record({
  face: '1000',
  coupon: '10',
  freq: saved.choice(
    COUPON_FREQUENCIES.map(([m]) => m),
    '2',
  ),
  years: '10',
  ytm: '12',
  price: '',
  solve: saved.choice(['price', 'ytm']),
})
type State = saved.StateOf<typeof schema>

export function createView(api: Api, record: State) {
  const chart = createChartView('Curva precio-rendimiento', ['y', 'P'], [0, 20, 0, 1])
  const sheet = createWorksheet(api, record, {
    schema,
    compute,
    draw: chart.show,
    // Enter solves for the blank one when just one of price and yield is blank: a yield of 12 with
    // no price gives the price, whatever was solved before. With both filled or both blank,
    // record.solve decides.
    onEnter() {
      const empty = (['price', 'ytm'] as const).filter((key) => !record[key].trim())
      return { solve: empty.length === 1 ? empty[0] : record.solve }
    },
    sought: ({ solve }) => solve,
  })
  const form = sheet.form([
    { key: 'face', label: 'Valor nominal', type: 'number', empty: '1000', said: 'Nominal' },
    { key: 'coupon', label: 'Tasa cupón anual (%)', type: 'number', said: 'Cupón' },
    {
      key: 'freq',
      label: 'Cupón',
      type: 'select',
      options: COUPON_FREQUENCIES,
      size: 'mid',
      said: 'Pago',
    },
    { key: 'years', label: 'Años al vencimiento', type: 'number', said: 'Años' },
    { key: 'ytm', label: 'Rendimiento YTM (%)', type: 'number', said: 'YTM' },
    { key: 'price', label: 'Precio', type: 'number' },
  ])
  onlyLatest(1, sheet.inputs.ytm, sheet.inputs.price)
  // What is being typed is a given, so the other field becomes the unknown. Input events bubble,
  // so one listener on the form serves both; the remaining fields leave solve as it was.
  form.addEventListener('input', ({ target }) => {
    if (target === sheet.inputs.ytm) record.solve = 'price'
    if (target === sheet.inputs.price) record.solve = 'ytm'
  })
  // Names the unknown outright, so the field sought may still hold text: compute does not read it.
  const button = (label: string, solve: State['solve']) =>
    textButton(label, () => sheet.solve({ solve }), { primary: true })
  return sheet.view({
    form: [
      form,
      h('p.row', {}, button('Calcular precio', 'price'), button('Calcular rendimiento', 'ytm')),
      nxBox(
        'help',
        'Enter calcula el campo vacío (o el último calculado). Valoración en fecha de cupón; el rendimiento es nominal anual capitalizable con la frecuencia de los cupones.',
      ),
    ],
    figure: chart.parts,
    menu: [sheet.examples('Bonos: ejemplos', EXAMPLES)],
  })
}

/**
 * Each patch gives only the fields it changes; the empty one stands for the schema's own values.
 * An example that seeks the yield must set solve as well as the price.
 */
export const EXAMPLES: Examples<State> = [
  ['10 % semestral a 10 años con YTM 12 % (885.30)', {}],
  ['8 % anual a 5 años con YTM 10 % (D = 4.28)', { coupon: '8', freq: '1', years: '5', ytm: '10' }],
  ['YTM de un bono comprado a 950', { coupon: '6', years: '7', ytm: '', price: '950', solve: 'ytm' }],
  ['Bono cupón cero a 5 años', { coupon: '0', freq: '1', years: '5', ytm: '7' }],
]

export const compute: Computation<State, Chart> = async ({ freq, solve }, read, signal) => {
  // The face comes first because the price is later read with it as the near value.
  const face = await read.amount('face', 'el valor nominal', { sign: 'positive', empty: '1000' })
  const bond: BondSpec = {
    face,
    couponRate: await read.rate('coupon', 'la tasa cupón', { sign: 'not negative' }),
    years: await read.number('years', 'los años', { sign: 'positive', rate: 'coupon' }),
    freq: Number(freq),
  }
  // Undefined when the price is sought. The rest of compute asks search, not solve, which way the
  // calculation went.
  const search =
    solve === 'ytm'
      ? bondYield(bond, await read.quotation('price', 'el precio', { sign: 'positive', near: face }))
      : undefined
  // The yield field is read only if no search was made. A found yield of zero is still a decimal
  // object, so ?? keeps it.
  const ytm = search?.ytm ?? (await read.percent('ytm', 'el rendimiento'))
  const analysis = await runInSlices(analyzeBond(bond, ytm), signal)
  const price = formatAmount(analysis.price, 4)
  // With 50 every half-year at 6 % a period, row k = 3 has t = 1.5 years, a present value of 41.98
  // and k·VP = 125.94. The last column holds the terms of the sum in Macaulay's formula.
  const rows = mapWithPauses(analysis.flows, ({ k, cf, pv }) => [
    k,
    formatPlain(decimal(k).div(freq), 4),
    formatAmount(cf),
    formatAmount(pv, 4),
    formatAmount(pv.times(k)),
  ])
  // A zero-coupon bond gets an extra annual figure only when freq is above 1, since at 1 it would
  // repeat the main result. solved carries just the field that was sought, with the yield turned
  // back into percent.
  return {
    answer: [
      summary(
        search ? 'Rendimiento al vencimiento (YTM)' : 'Precio del bono',
        search ? formatRate(ytm, 6) : price,
        [
          search ? ['Precio', price] : ['YTM', formatRate(ytm, 4)],
          // No coupon sets a rhythm: its textbooks discount by the year.
          bond.couponRate.isZero() &&
            bond.freq > 1 &&
            (search
              ? ['Rendimiento efectivo anual', formatRate(search.effective, 6)]
              : ['Con capitalización anual', formatAmount(bond.face.div(growthFactor(ytm, bond.years)), 4)]),
          ['Se negocia', analysis.kind],
          ['Cupón por periodo', formatAmount(analysis.coupon, 4)],
          ['Rendimiento corriente', formatRate(analysis.currentYield, 4)],
          ['Duración Macaulay', `${formatPlain(analysis.macaulay, 4)} años`],
          ['Duración modificada', formatPlain(analysis.modified, 4)],
          ['Convexidad', formatPlain(analysis.convexity, 4)],
        ],
      ),
    ],
    steps: [
      ...bondSteps(bond, analysis),
      search &&
        `YTM por ${search.method === 'newton' ? 'Newton-Raphson' : 'bisección'} en ${search.iterations} iteraciones; rendimiento efectivo anual ${formatRate(search.effective, 4)}.`,
    ],
    table: [['k', 't (años)', 'Flujo', 'VP', 'k·VP'], await runInSlices(rows, signal)],
    figure: priceChart(bond, analysis),
    // From a price that was found comes 6.99999999999999 %.
    solved: search
      ? { ytm: fieldText(ytm.times(100).toDecimalPlaces(12)) }
      : { price: fieldText(analysis.price) },
  }
}

/**
 * Puts the finished analysis into formulas without working out the price again. The estimate for a
 * fall in yield gets a written plus, because both of its terms are then gains; the one for a rise
 * brings its own sign.
 */
function bondSteps(
  { face }: BondSpec,
  { periodicYield, periods, coupon, price, macaulay, modified, estimate }: BondAnalysis,
): Step[] {
  const factor = annuityFactorLatex(periodicYield, periods, 'N', 'y/m')
  const redemption = tex`\frac{${latexNumber(face, 2)}}{(1+${latexOperand(periodicYield, 8)})^{${periods}}}`
  return [
    [
      'Precio = VP de los cupones + VP del nominal:',
      equation(
        'P',
        tex`C\,${factor.letters}\\[4pt]&\quad+\frac{F}{(1+y/m)^{N}}`,
        tex`${latexNumber(coupon, 4)}\cdot ${factor.values}\\[4pt]&\quad+${redemption}`,
        equalTo(price, 4),
      ),
    ],
    [
      'Duración de Macaulay (años) y modificada:',
      equation('D', tex`\frac{1}{m}\cdot\frac{\sum k\,VP(CF_k)}{P}`, equalTo(macaulay, 4)),
      equation('D^{*}', tex`\frac{D}{1+y/m}${equalTo(modified, 4)}`),
    ],
    [
      'Convexidad y cambio estimado del precio:',
      tex`\frac{\Delta P}{P}\approx -D^{*}\Delta y+\tfrac12\,\text{Conv}\,(\Delta y)^2`,
    ],
    `Si el rendimiento sube 1 punto: ${formatAmount(estimate(0.01))} (estimado); si baja 1 punto: +${formatAmount(estimate(-0.01))}.`,
  ]
}

/** The price against the yield in percent. */
export function priceChart({ face, freq }: BondSpec, analysis: BondAnalysis): Chart {
  const { periods } = analysis
  const [redemption, coupon, price] = [face.toNumber(), analysis.coupon.toNumber(), analysis.price.toNumber()]
  function curve(percent: number) {
    const rate = percent / 100 / freq
    const logDiscount = -periods * Math.log1p(rate)
    // The annuity factor is (1 − (1+r)^−N)/r, taken through log1p and expm1 to keep its digits
    // when r is tiny; at r = 0 its limit N replaces the division by zero. A coupon of 50 at 6 %
    // over 20 periods gives 573.50, and a face of 1000 adds 311.80.
    return coupon * (rate ? -Math.expm1(logDiscount) / rate : periods) + redemption * Math.exp(logDiscount)
  }
  const current = analysis.periodicYield.toNumber() * 100 * freq
  // At −100·freq percent the growth per period is zero and the price has no value. For yields not
  // above zero the left edge therefore goes no further than halfway there: at −190 % with two
  // coupons a year it is −195, not −198.
  const lo = Math.max(current - 8, current > 0 ? 0 : (current - 100 * freq) / 2)
  const hi = current + 8
  // Modified duration is a relative change per unit of yield, while the axis counts in points: a
  // duration of 6 at a price of 900 gives −54 per point.
  const slope = (-analysis.modified.toNumber() * price) / 100
  // The price falls as the yield rises, so the right edge gives the lowest value and the left edge
  // the highest. The cap of 20 prices keeps a steep left end from flattening the rest.
  return {
    box: [lo, hi, 0.95 * curve(hi), 1.03 * Math.min(curve(lo), 20 * price)],
    legend: [
      ['plot-1', 'precio P(y), y en %'],
      ['plot-2', 'tangente (duración modificada)'],
      ['ink', 'bono actual'],
    ],
    paint(ctx, vp, colors) {
      drawFunction(ctx, vp, curve, colors.series[0]!, 2.2, [lo, hi])
      drawFunction(ctx, vp, (y) => price + slope * (y - current), colors.series[1]!, 1.4, undefined, [6, 4])
      drawPoints(ctx, vp, [current], [price], colors.ink, 5.5, colors.bg)
    },
  }
}
