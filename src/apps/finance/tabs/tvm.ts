import { heading, optionElements, optionsOf, textButton } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { nxBox, nxSegmented } from '../../../kit/frames/numeric/numeric-frame.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { choicesMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { growthFactor } from '../money/factors.ts'
import { allowsTwoRates, solveTvm, TVM_KEYS, type Tvm, type TvmKey, type TvmResult } from '../money/tvm.ts'
import { DecimalNumber, netSum, ONE, ZERO } from '../numbers/decimal.ts'
import { fieldText, formatAmount, formatPlain, formatRate } from '../numbers/format.ts'
import { parseAmount, parseNumeral } from '../numbers/numerals.ts'
import { themeLegend } from '../parts/chart.ts'
import { createCashFlowDiagram, paymentFlows, type Timeline } from '../parts/diagram.ts'
import { remark, summary } from '../parts/results.ts'
import { type Api, type Computation, createWorksheet } from '../parts/worksheet.ts'
import { PERIODICITIES } from './periodicities.ts'
import { tvmSteps } from './tvm-steps.ts'

/** What N may count instead of payments, by how many there are in a year. */
const UNITS = [
  ['', 'pagos'],
  ['12', 'meses'],
  ['4', 'trimestres'],
  ['2', 'semestres'],
  ['1', 'años'],
] as const

export const schema = saved
  .record({
    N: '360',
    unit: saved.choice(UNITS.map(([perYear]) => perYear)),
    IY: '6',
    PV: '200000',
    PMT: '',
    FV: '0',
    PY: '12',
    CY: '12',
    mode: saved.choice(['END', 'BEGIN']),
    target: saved.choice(TVM_KEYS, 'PMT'),
    /** What was found for it: another text in its place is somebody's. */
    found: '',
  })
  // Once, each value had its own, or none had: then the one that was sought last was found.
  .after(({ found, ...rest }) => {
    const target = String(rest.target ?? 'PMT')
    return { ...rest, found: typeof found === 'string' ? found : (Object(found)[target] ?? rest[target]) }
  })
type State = saved.StateOf<typeof schema>

export function createView(api: Api, record: State) {
  const diagram = createCashFlowDiagram('Diagrama de flujo de caja')
  /** Whether C/Y follows P/Y while that is typed. */
  let areEqual = false
  const compare = () => {
    areEqual = record.CY === record.PY
  }
  const modes = optionsOf({ END: 'END (vencido)', BEGIN: 'BEGIN (anticipado)' })
  const mode = nxSegmented(
    modes,
    record.mode,
    (mode) => sheet.solve({ mode, target: wanted(record) }),
    'Modo de pago',
  )
  /** What stood in the place of the one that is sought. It stays there until there is a solution. */
  let overwritable: string | undefined
  const sought = (record: State) =>
    isAllTyped(record) && record[record.target] !== overwritable ? undefined : record.target
  const sheet = createWorksheet(api, record, {
    schema,
    async compute(record, read, signal) {
      if (!sought(record)) {
        const choices = TVM_KEYS.map((key) => [TVM_FIELDS[key].label, () => solveFor(key)] as const)
        return {
          answer: [remark('error', 'Los cinco valores están escritos. ¿Cuál buscas?', choices)],
          steps: [],
        }
      }
      const outcome = await compute(record, read, signal)
      overwritable = undefined
      return outcome
    },
    draw: (timeline) => diagram.draw(timeline ?? typedTimeline(record)),
    sync() {
      compare()
      mode.set(record.mode)
      unit.value = record.unit
      for (const [at, row] of rows.entries())
        row.classList.toggle('is-solved', TVM_KEYS[at] === record.target)
    },
    onEnter: () => ({ target: wanted(record) }),
    sought,
  })
  function solveFor(target: TvmKey) {
    overwritable = record[target]
    sheet.solve({ target })
  }
  /** What N counts, where one looks while writing it: "3 years" is no three months. An N that was found is found anew. */
  const unit = h(
    'select.field',
    {
      'aria-label': 'Unidad de N',
      onchange() {
        const values = { unit: unit.value as State['unit'] }
        if (record.target === 'N') sheet.solve(values)
        else sheet.assign(values)
      },
    },
    optionElements(UNITS),
  )
  const rows: HTMLElement[] = TVM_KEYS.map((key) => {
    const { label, title, word } = TVM_FIELDS[key]
    // The keys go from field to field; Enter and the menu solve.
    const look = { title: `Calcular ${label} con las otras cuatro`, tabindex: -1 }
    const form = sheet.form([{ key, label, title, placeholder: title, type: 'number' }])
    form.querySelector('.nx-lab')!.after(h('small', {}, word))
    return h(
      '.fi-tvm-row',
      { title },
      form,
      key === 'N' && unit,
      textButton('Calcular', () => solveFor(key), look),
    )
  })
  const frequencies = sheet.form([
    { key: 'PY', label: 'P/Y', title: 'Pagos por año', type: 'number' },
    { key: 'CY', label: 'C/Y', title: 'Capitalizaciones por año', type: 'number' },
  ])
  const { N, IY, PY, CY } = sheet.inputs as Record<'N' | 'IY' | 'PY' | 'CY', HTMLInputElement>
  saidAs(N, { unit: () => unitName(record.unit) })
  saidAs(IY, { unit: () => '%' })
  saidAs(mode, { name: 'Modo', value: () => record.mode })
  unsaid(unit)
  PY.ariaLabel = 'P/Y: pagos por año'
  CY.ariaLabel = 'C/Y: capitalizaciones por año'
  // The 2 of a 26 that is being typed is no sign that both are the same.
  PY.addEventListener('focus', compare)
  PY.addEventListener('input', () => {
    if (areEqual) record.CY = CY.value = PY.value
  })

  return sheet.view({
    form: [
      h('.fi-tvm', { role: 'group', 'aria-label': 'Variables TVM' }, rows),
      frequencies,
      mode,
      nxBox(
        'help',
        'Escribe 4 valores y calcula el quinto con el botón de su línea (o enter). Lo que recibes es positivo y lo que pagas, negativo.',
      ),
    ],
    figure: [
      heading('Diagrama de flujo de caja'),
      diagram.el,
      themeLegend([
        ['good', 'entra (+)'],
        ['bad', 'sale (−)'],
      ]),
    ],
    menu: [
      choicesMenu('TVM: ejemplos', EXAMPLES, sheet.solve),
      {
        label: 'TVM: calcular…',
        children: TVM_KEYS.map((key) => ({
          label: `${TVM_FIELDS[key].label} — ${TVM_FIELDS[key].title}`,
          run: () => solveFor(key),
        })),
      },
      { label: 'TVM: borrar las 5 variables', run: () => sheet.clear(NO_VALUES) },
    ],
  })
}

/** The only empty value, or else the one that was found last. */
function wanted(record: State): TvmKey {
  const empty = TVM_KEYS.filter((key) => !record[key].trim())
  return empty.length === 1 ? empty[0]! : record.target
}

/** Whether somebody has written over the one that was found, too. */
const isAllTyped = (record: State) =>
  record[record.target] !== record.found && TVM_KEYS.every((key) => record[key].trim())

/** `word` stands under the label, where there is little room. */
const TVM_FIELDS: Record<TvmKey, { label: string; title: string; word: string }> = {
  N: { label: 'N', title: 'Número de periodos', word: 'duración' },
  IY: { label: 'I/Y', title: 'Tasa nominal anual', word: '% anual' },
  PV: { label: 'PV', title: 'Valor presente', word: 'valor presente' },
  PMT: { label: 'PMT', title: 'Pago periódico', word: 'cada pago' },
  FV: { label: 'FV', title: 'Valor futuro', word: 'valor futuro' },
}

/** A time, counted in units of which there are so many in a year, in others. An empty text stands for the same ones. */
const recount = (count: DecimalNumber, from: DecimalNumber | string, to: DecimalNumber | string) =>
  from && to ? count.times(to).div(from) : count

/** By P/Y. */
const PAYMENTS: Record<string, string> = {
  12: 'al mes',
  4: 'al trimestre',
  2: 'al semestre',
  1: 'al año',
}

const NO_VALUES = { N: '', IY: '', PV: '', PMT: '', FV: '' }

const example = (label: string, target: TvmKey, values: Partial<State>) =>
  [label, { ...schema.defaults(), ...NO_VALUES, ...values, target }] as const

export const EXAMPLES = [
  example('Cuota de una hipoteca de 200 000 a 30 años', 'PMT', { N: '360', IY: '6', PV: '200000', FV: '0' }),
  example('Ahorrar 200 al mes durante 10 años', 'FV', { N: '120', IY: '5', PV: '0', PMT: '-200' }),
  example('Tasa de un crédito de 15 000 en 48 cuotas', 'IY', { N: '48', PV: '15000', PMT: '-380', FV: '0' }),
  example('Años para duplicar un capital al 8 %', 'N', {
    IY: '8',
    PV: '-1000',
    PMT: '0',
    FV: '2000',
    PY: '1',
    CY: '1',
  }),
  example('Valor de 36 alquileres anticipados', 'PV', {
    N: '36',
    IY: '9',
    PMT: '-500',
    FV: '0',
    mode: 'BEGIN',
  }),
  example('Cuota mensual con capitalización semestral', 'PMT', {
    N: '300',
    IY: '5',
    PV: '100000',
    FV: '0',
    CY: '2',
  }),
]

export const compute: Computation<State, Timeline> = async (record, read) => {
  const { target, mode, unit } = record
  const given = (key: TvmKey) => {
    if (key === target) return ZERO
    if (key === 'IY') return read.percent(key, 'I/Y').then((rate) => rate.times(100))
    return key === 'N' ? read.number(key, key, { rate: 'IY' }) : read.amount(key, key)
  }
  const PY = await read.number('PY', 'P/Y', { sign: 'positive' })
  const result = solveTvm(target, {
    N: recount(await given('N'), unit, PY),
    IY: await given('IY'),
    PV: await given('PV'),
    PMT: await given('PMT'),
    FV: await given('FV'),
    PY,
    CY: await read.number(read.isEmpty('CY') ? 'PY' : 'CY', 'C/Y', { sign: 'positive' }),
    mode,
  })
  const found = fieldText(withoutRest(target, result, unit))
  return {
    answer: [
      card(record, result),
      target === 'IY' &&
        allowsTwoRates(result) &&
        remark(
          'warn',
          'Los flujos cambian de signo dos veces: puede haber otra tasa que también cumpla la ecuación.',
        ),
    ],
    steps: tvmSteps(target, result),
    figure: tvmTimeline(result),
    solved: { found, [target]: found },
  }
}

/**
 * What was solved, for its field. From a payment that was found with fifteen digits come 360.000000000001 periods,
 * 5.00000000000001 % or a debt of 4e-10.
 */
function withoutRest(target: TvmKey, { N, IY, PV, PMT, FV, PY }: TvmResult, unit: State['unit']) {
  if (target === 'N') return recount(N, PY, unit).toDecimalPlaces(9)
  if (target === 'IY') return IY.toDecimalPlaces(12)
  if (target === 'PMT') return PMT
  const amount = target === 'PV' ? PV : FV
  const cents = amount.toDecimalPlaces(2)
  const paid = DecimalNumber.sum(PV.abs(), N.times(PMT).abs(), FV.abs())
  return cents.minus(amount).abs().lt(paid.times(1e-12)) ? cents : amount
}

function card({ target, unit }: State, result: TvmResult) {
  const { N, IY, PV, PMT, FV, PY, CY, i } = result
  const { label, title } = TVM_FIELDS[target]
  // An N that is shown as whole is whole: the rest comes from the last digits of the other fields.
  const hasFraction = target === 'N' && !N.toDecimalPlaces(6).isInteger()
  const often = target === 'PMT' && PAYMENTS[PY.toString()]
  // Payments set the rhythm. One sum alone grows by the year in every textbook.
  const isLumpSum = target !== 'PMT' && PMT.isZero()
  const rhythm = isLumpSum && `capitalización ${compoundings(CY)}`
  const value = valueText(target, unit, result)
  return summary([`${title} ${label}`, often, rhythm].filter(Boolean).join(', '), value, [
    isLumpSum &&
      !CY.eq(1) &&
      IY.gt(-100) && ['Con capitalización anual', valueText(target, '1', yearly(target, result))],
    [`Periodos (P/Y = ${formatPlain(PY, 6)})`, `${formatPlain(N, 6)} ${periodLength(PY.toNumber())}`],
    ['Tasa por periodo i', formatRate(i, 6)],
    ['Pagos totales N·PMT', formatAmount(N.times(PMT))],
    ['Intereses netos', formatAmount(netSum(PV, N.times(PMT), FV).abs())],
    hasFraction && ['Periodos completos', formatPlain(N.floor(), 0)],
  ])
}

function valueText(target: TvmKey, unit: State['unit'], result: Tvm) {
  if (target === 'IY') return formatRate(result.IY.div(100), 6)
  if (target !== 'N') return formatAmount(result[target])
  const count = formatPlain(recount(result.N, result.PY, unit), 6)
  return unit ? `${count} ${unitName(unit)}` : count
}

const unitName = (unit: State['unit']) => UNITS.find(([id]) => id === unit)![1]

const compoundings = (perYear: DecimalNumber) =>
  PERIODICITIES[perYear.toString() as keyof typeof PERIODICITIES]?.toLowerCase() ??
  `${formatPlain(perYear, 6)} veces al año`

/** The same question where interest is added once a year. */
function yearly(target: TvmKey, result: TvmResult): Tvm {
  const { N, PY, i } = result
  if (target === 'IY') return { ...result, IY: growthFactor(i, PY).minus(1).times(100) }
  return solveTvm(target, { ...result, N: recount(N, PY, '1'), PY: ONE, CY: ONE })
}

/** What N counts: a year's twelfth, unless P/Y says otherwise. */
function periodLength(perYear: number): string {
  const months = 12 / perYear
  if (months === 12) return 'de 1 año'
  if (months === 1) return 'de 1 mes'
  return Number.isInteger(months) ? `de ${months} meses` : `(${perYear} al año)`
}

function tvmTimeline({ N, PV, PMT, FV, mode }: Pick<Tvm, 'N' | 'PV' | 'PMT' | 'FV' | 'mode'>): Timeline {
  const last = N.round().clamp(0, 1e15).toNumber()
  const payments = paymentFlows(mode === 'END' ? 1 : 0, last, () => PMT, 'PMT')
  return {
    last,
    flows: [{ t: 0, amount: PV, label: 'PV' }, ...payments, { t: last, amount: FV, label: 'FV' }],
  }
}

/** What can be drawn of fields that have no solution. */
function typedTimeline(record: State): Timeline | undefined {
  const typed = (text: string): DecimalNumber | undefined => parseAmount(text.trim() || '0')
  const [N, PV, PMT, FV] = [record.N, record.PV, record.PMT, record.FV].map(typed)
  const PY = parseNumeral(record.PY)
  if (!N || !PV || !PMT || !FV || !PY?.gt(0)) return undefined
  return tvmTimeline({ N: recount(N, record.unit, PY), PV, PMT, FV, mode: record.mode })
}
