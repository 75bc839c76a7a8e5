/*
 * Spreads an asset's cost less its salvage over its periods by one of four methods, and shows the
 * schedule as a summary, formulas, a table and a chart of book values. compute has readAsset turn
 * the form's texts into an Asset, whose method field tells the variants apart, and
 * depreciationSchedule turns that into rows. The rows supply the table, the notes and the main
 * curve; bookValueChart runs further schedules to compare other methods. The visibility rules in
 * FIELDS and the branches of readAsset have to agree on which numbers a method needs.
 */
import { optionsOf, valuesOf } from '../../../kit/frames/options.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { drawFunction, drawPoints, drawPolyline } from '../../../kit/plot/auto-fit-canvas.ts'
import {
  type Asset,
  type DepreciationRow,
  decliningRate,
  depreciationSchedule,
  unitsOfLife,
} from '../money/depreciation.ts'
import { type DecimalNumber, decimal } from '../numbers/decimal.ts'
import { equalTo, formatAmount, formatRate, latexNumber } from '../numbers/format.ts'
import { type Chart, createChartView } from '../parts/chart.ts'
import type { Reader } from '../parts/reader.ts'
import { equation, remark, type Step, summary, tex } from '../parts/results.ts'
import { type Api, type Computation, computeRow, createWorksheet, type Field } from '../parts/worksheet.ts'

/**
 * The keys are stored in the record, tell the variants of Asset apart and pick the curve colours
 * in SERIES; the labels are only for show.
 */
const METHODS = {
  linea: 'Línea recta',
  sda: 'Suma de dígitos',
  saldo: 'Saldo decreciente',
  unidades: 'Unidades producidas',
}
/**
 * For a cost of 10000, a salvage of 1000 and 5 years, a factor of 2 gives 2/5 = 40 %, and Matheson
 * gives 1 − 0.1^(1/5), about 36.9 %.
 */
const RATE_MODES = {
  factor: 'Factor / n (2 = doble)',
  tasa: 'Tasa fija dada (%)',
  fija: 'Matheson 1 − (S/C)^(1/n)',
}
const SWITCHES = { no: 'No', si: 'Cuando convenga' }

export const schema = saved.record({
  cost: '10000',
  salvage: '1000',
  life: '5',
  method: saved.choice(valuesOf(METHODS)),
  ddbMode: saved.choice(valuesOf(RATE_MODES)),
  factor: '2',
  rate: '30',
  switchSL: saved.choice(valuesOf(SWITCHES)),
  units: '2000 3000 2500 1500 1000',
  totalUnits: '',
})
type State = saved.StateOf<typeof schema>

export function createView(api: Api, record: State) {
  const chart = createChartView('Valor en libros por periodo', ['k', 'VL'], [0, 5, 0, 1])
  const sheet = createWorksheet(api, record, { schema, compute, draw: chart.show })
  return sheet.view({
    form: [sheet.form(FIELDS), computeRow(sheet.compute)],
    figure: chart.parts,
    menu: [
      sheet.submenu(
        'Depreciación: método',
        optionsOf(METHODS).map(([method, label]) => [label, { method }]),
      ),
    ],
  })
}

/**
 * Builds a visibility rule that holds for the declining balance in the listed rate modes. The
 * switch to straight line is not offered with Matheson, whose rate brings the book value to the
 * salvage by itself.
 */
const declining =
  (...modes: State['ddbMode'][]) =>
  (record: State) =>
    record.method === 'saldo' && modes.includes(record.ddbMode)
const byUnits = (record: State) => record.method === 'unidades'

const FIELDS: Field<State>[] = [
  { key: 'cost', label: 'Costo inicial C', type: 'number', said: 'C' },
  { key: 'salvage', label: 'Salvamento S', type: 'number', empty: '0', said: 'S' },
  {
    key: 'life',
    label: 'Vida útil n',
    type: 'number',
    size: 'narrow',
    // With units produced, the typed list sets the number of periods, so no life is asked for.
    when: (record) => !byUnits(record),
    said: 'n',
  },
  { key: 'method', label: 'Método', type: 'select', options: optionsOf(METHODS), size: 'mid', said: false },
  {
    key: 'ddbMode',
    label: 'Tasa del saldo',
    type: 'select',
    options: optionsOf(RATE_MODES),
    size: 'mid',
    when: declining('factor', 'tasa', 'fija'),
    said: false,
  },
  {
    key: 'factor',
    label: 'Factor',
    type: 'number',
    size: 'narrow',
    when: declining('factor'),
    empty: '2',
  },
  { key: 'rate', label: 'Tasa (%)', type: 'number', size: 'narrow', when: declining('tasa') },
  {
    key: 'switchSL',
    label: 'Cambio a línea recta',
    type: 'select',
    options: optionsOf(SWITCHES),
    when: declining('factor', 'tasa'),
  },
  {
    key: 'units',
    label: 'Unidades por periodo (separadas por espacios)',
    size: 'wide',
    when: byUnits,
    said: 'Unidades',
  },
  {
    key: 'totalUnits',
    label: 'Total de unidades estimado',
    size: 'mid',
    when: byUnits,
    empty: 'la suma',
    said: 'Total',
  },
]

export const compute: Computation<State, Chart> = async (record, read) => {
  const asset = await readAsset(record, read)
  const { cost, salvage, method } = asset
  const rows = depreciationSchedule(asset)
  // Needs at least one row; the summary and the first step rest on both ends of the schedule.
  const [first, last] = [rows[0]!, rows.at(-1)!]
  const rule = asset.method === 'saldo' && asset.rate === 'fija' ? ' (Matheson)' : ''
  const advice =
    ': con esta tasa queda base sin depreciar. Activa el cambio a línea recta o usa la tasa de Matheson.'
  // The arrow around formatAmount matters: passed directly to map, it would take the index as its
  // second argument, the number of decimals.
  const cells = rows.map(({ k, rate, dep, accumulated, book }) => [
    k,
    formatRate(rate, 4),
    ...[dep, accumulated, book].map((amount) => formatAmount(amount)),
  ])
  // The warning waits for more than half a hundredth above the salvage, so rounding does not set
  // it off. A fixed 30 % on 10000 over 5 years, without the switch, leaves 1680.70; against a
  // salvage of 1000 that is reported.
  return {
    answer: [
      summary(`${METHODS[method]}${rule}: depreciación total`, formatAmount(last.accumulated), [
        ['Base depreciable C\u00a0−\u00a0S', formatAmount(cost.minus(salvage))],
        ['Primer periodo', formatAmount(first.dep)],
        ['Valor en libros final', formatAmount(last.book)],
        asset.method === 'saldo' && ['Tasa del saldo', formatRate(decliningRate(asset), 4)],
      ]),
      last.book.minus(salvage).gt(0.005) &&
        remark(
          'warn',
          `El valor en libros final (${formatAmount(last.book)}) no llega al salvamento${method === 'saldo' ? advice : '.'}`,
        ),
    ],
    steps: methodSteps(asset, record.ddbMode, first.dep),
    remarks: rows.map(({ k, note }) => note && remark('help', `Periodo ${k}: ${note}`)),
    table: [['k', 'Fracción', 'Depreciación', 'Acumulada', 'Valor en libros'], cells],
    figure: bookValueChart(asset, rows, record.switchSL === 'si'),
  }
}

/**
 * Reads only what the chosen method needs, leaving as soon as its variant is complete, so bad text
 * left in another method's numeric field does not stop the calculation.
 */
async function readAsset({ method, ddbMode, switchSL }: State, read: Reader<keyof State>): Promise<Asset> {
  const cost = await read.amount('cost', 'el costo', { sign: 'positive' })
  const salvage = await read.amount('salvage', 'el salvamento', { sign: 'not negative', empty: '0' })
  if (method === 'unidades') {
    const units = await read.amounts('units', 'las unidades', { sign: 'not negative' })
    // An empty total stays undefined, and the sum of the units then counts. For 10000 units and a
    // base of 9000 that is 0.90 a unit; a stated total of 12000 gives 0.75 and leaves 1500 of the
    // base.
    const totalUnits = read.isEmpty('totalUnits')
      ? undefined
      : await read.amount('totalUnits', 'el total de unidades', { sign: 'positive' })
    return { cost, salvage, method, units, totalUnits }
  }
  // The lower bound of 1 also protects the divisions by life, here and in the formulas.
  const life = await read.whole('life', 'La vida útil', 1, 1000)
  if (method !== 'saldo') return { cost, salvage, method, life }
  // The entries are functions so that only the chosen mode reads its field. Matheson passes on its
  // name in place of a number, and decliningRate supplies the figure; a factor is divided by the
  // life at once, so it arrives as an ordinary rate.
  const rate = await {
    fija: () => 'fija' as const,
    tasa: () => read.rate('rate', 'la tasa', { sign: 'positive' }),
    factor: async () =>
      (await read.number('factor', 'el factor', { sign: 'positive', empty: '2' })).div(life),
  }[ddbMode]()
  return { cost, salvage, method, life, rate, switchToSL: switchSL === 'si' }
}

/**
 * mode is passed beside the asset because a rate made from a factor looks the same there as one
 * typed in.
 */
function methodSteps(asset: Asset, mode: State['ddbMode'], firstCharge: DecimalNumber): Step[] {
  const [C, S, charge] = [latexNumber(asset.cost, 2), latexNumber(asset.salvage, 2), equalTo(firstCharge, 4)]
  if (asset.method === 'unidades') {
    const total = unitsOfLife(asset)
    const perUnit = equalTo(asset.cost.minus(asset.salvage).div(total))
    const formula = equation('d_u', tex`\frac{C-S}{U}`, tex`\frac{${C}-${S}}{${latexNumber(total)}}`, perUnit)
    return [['Depreciación por unidad:', formula, equation('D_k', tex`d_u\cdot u_k`)]]
  }
  const n = asset.life
  if (asset.method === 'saldo') {
    const rate = decliningRate(asset)
    // All three entries are built whatever the mode, so each must be computable for any declining
    // asset. The factor is recovered as rate times n: 0.4 × 5 = 2.
    const sides = {
      fija: [
        tex`1-\left(\frac{S}{C}\right)^{1/n}`,
        tex`1-\left(\frac{${S}}{${C}}\right)^{1/${n}}`,
        equalTo(rate, 8),
      ],
      tasa: [equalTo(rate)],
      factor: [tex`\frac{\text{factor}}{n}=\frac{${latexNumber(rate.times(n), 4)}}{${n}}${equalTo(rate)}`],
    }
    return [
      ['Tasa sobre el valor en libros:', equation('d', ...sides[mode])],
      [
        'Cada año (sin bajar del salvamento):',
        equation('D_k', tex`d\cdot VL_{k-1}`),
        equation('VL_k', 'VL_{k-1}-D_k'),
      ],
    ]
  }
  if (asset.method === 'linea') {
    return [
      [
        'Depreciación anual constante:',
        equation('D', tex`\frac{C-S}{n}`, tex`\frac{${C}-${S}}{${n}}`, charge),
      ],
    ]
  }
  // The sum of digits is what remains after the other returns. For 5 years it is 15, so a base of
  // 9000 loses 9000 · 5/15 = 3000 in the first year.
  const digits = (n * (n + 1)) / 2
  return [
    [
      'Suma de los dígitos y fracción de cada año:',
      equation(tex`\Sigma`, tex`\frac{n(n+1)}{2}=${digits}`),
      equation('D_k', tex`(C-S)\,\frac{n-k+1}{\Sigma}`),
    ],
    ['Primer año:', equation('D_1', tex`(${C}-${S})\cdot\frac{${n}}{${digits}}`, charge)],
  ]
}

/** Each method's place among the theme's colours for curves. */
const SERIES = { linea: 0, sda: 2, saldo: 3, unidades: 4 }

/**
 * The other time-based methods are drawn over as many years as there are rows, with the declining
 * one at 2/life; units produced gets no comparison. switchToSL comes separately because only a
 * declining asset carries it, while the comparison curve needs it under other methods too.
 */
function bookValueChart(asset: Asset, rows: DepreciationRow[], switchToSL: boolean): Chart {
  const { cost, salvage, method } = asset
  const life = rows.length
  // Period 0 is added to match the cost that bookValues puts first; both lists must stay equally
  // long.
  const periods = [0, ...rows.map(({ k }) => k)]
  const bookValues = (schedule: DepreciationRow[]) =>
    [cost, ...schedule.map(({ book }) => book)].map((value) => value.toNumber())
  const values = bookValues(rows)
  // A single year cannot lose twice its value.
  const others = (['linea', 'sda', 'saldo'] as const)
    .filter((other) => method !== 'unidades' && other !== method && (other !== 'saldo' || life > 1))
    .map((method) => ({
      method,
      values: bookValues(
        depreciationSchedule({ cost, salvage, method, life, rate: decimal(2).div(life), switchToSL }),
      ),
    }))
  // The legend's classes count from 1 and the colour array from 0, hence the + 1. The parameter
  // remark is a text suffix and hides the imported function here.
  const entry = (method: Asset['method'], remark = ''): [string, string] => [
    `plot-${SERIES[method] + 1}`,
    METHODS[method] + remark,
  ]
  const floor = salvage.toNumber()
  return {
    box: [0, life, 0, 1.05 * cost.toNumber()],
    legend: [
      entry(method, ' (valor en libros)'),
      ...others.map(({ method }) => entry(method)),
      ['muted', 'salvamento'],
    ],
    // The comparisons go first and faint, so the chosen method lies on top. The alpha belongs to
    // the context and must return to 1 before the main curve.
    paint(ctx, vp, colors) {
      const colour = colors.series[SERIES[method]]!
      ctx.globalAlpha = 0.45
      for (const other of others)
        drawPolyline(ctx, vp, periods, other.values, colors.series[SERIES[other.method]]!, 1.4)
      ctx.globalAlpha = 1
      drawPolyline(ctx, vp, periods, values, colour, 2.6)
      // Closer than this, the rims of the dots would wipe the line out.
      if (vp.sx > 8) drawPoints(ctx, vp, periods, values, colour, 3.5, colors.bg)
      drawFunction(ctx, vp, () => floor, colors.muted, 1.2, [0, life], [5, 4])
    },
  }
}
