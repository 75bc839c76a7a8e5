/** The time value of money: PV(1 + i)ᴺ + PMT(1 + iS)((1 + i)ᴺ − 1)/i + FV = 0. Received is positive, paid negative. */
import { runAtOnce } from '../../../engines/slices.ts'
import { DecimalNumber, decimal, netSum, ONE } from '../numbers/decimal.ts'
import { findRoot, type RootResult } from '../numbers/root-finder.ts'
import { accumulationFactor, annuityFactor, checkRate, growthFactor } from './factors.ts'

export const TVM_KEYS = ['N', 'IY', 'PV', 'PMT', 'FV'] as const
export type TvmKey = (typeof TVM_KEYS)[number]

/** `IY` is nominal, annual and in percent; `PY` and `CY` are the payments and the compoundings in a year. */
export type Tvm = Record<TvmKey | 'PY' | 'CY', DecimalNumber> & { mode: 'END' | 'BEGIN' }

/** `i` is the rate per payment; `root` tells how it was found, when it was the unknown. */
export type TvmResult = Tvm & { i: DecimalNumber; root?: RootResult }

/** The values with `target` worked out from the others. What it held before is ignored. */
export function solveTvm(target: TvmKey, values: Tvm): TvmResult {
  const { IY, PY, CY } = values
  if (target === 'IY') {
    const root = solveRate(values)
    return { ...values, IY: compounded(root.x, PY.div(CY)).times(CY).times(100), i: root.x, root }
  }
  const i = compounded(checkRate(IY.div(CY).div(100), 'La tasa por periodo'), CY.div(PY))
  return { ...values, [target]: FORMULAS[target]({ ...values, i }), i }
}

/** Whether the flows change their sign twice, so that a second rate may solve the equation too. */
export function allowsTwoRates({ N, PV, PMT, FV, mode }: Tvm): boolean {
  const ends = mode === 'BEGIN' ? [PV.plus(PMT), FV] : [PV, FV.plus(PMT)]
  return N.gt(1) && ends.every((flow) => flow.times(PMT).lt(0))
}

const compounded = (i: DecimalNumber, n: DecimalNumber) => accumulationFactor(i, n).times(i)

/** 1 + iS. */
const advance = ({ i, mode }: TvmResult) => (mode === 'BEGIN' ? i.plus(1) : ONE)

/** What PV and the payments come to at the end. */
function futureTerms(values: TvmResult) {
  const { N, i, PV, PMT } = values
  return [PV.times(growthFactor(i, N)), PMT.times(advance(values)).times(accumulationFactor(i, N))]
}

const FORMULAS: Record<Exclude<TvmKey, 'IY'>, (values: TvmResult) => DecimalNumber> = {
  FV: (values) => netSum(...futureTerms(values)).neg(),
  PV(values) {
    const { N, i, PMT, FV } = values
    return netSum(FV.div(growthFactor(i, N)), PMT.times(advance(values)).times(annuityFactor(i, N))).neg()
  },
  PMT(values) {
    const { N, i, PV, FV } = values
    if (N.isZero()) throw new Error('N no puede ser 0 para calcular PMT.')
    const owed = netSum(PV, FV.div(growthFactor(i, N)))
    return owed.div(annuityFactor(i, N)).div(advance(values)).neg()
  },
  N(values) {
    const N = values.i.isZero() ? periodsWithoutInterest(values) : periodsWithInterest(values)
    if (N.lt(0)) throw new Error('No hay solución: N saldría negativo (revisa los signos de PV, PMT y FV).')
    return N
  },
}

function periodsWithoutInterest({ PV, PMT, FV }: Tvm) {
  if (PMT.isZero()) throw new Error('Con I/Y = 0 y PMT = 0 no se puede despejar N.')
  return PV.plus(FV).div(PMT).neg()
}

function periodsWithInterest(values: TvmResult) {
  const { i, PV, PMT, FV } = values
  const A = PMT.times(advance(values)).div(i)
  const [end, start] = [netSum(A, FV.neg()), netSum(PV, A)]
  if (end.isZero() && start.isZero())
    throw new Error('Cualquier N cumple la ecuación: los pagos son justo los intereses.')
  const growth = end.div(start)
  if (growth.isFinite() && growth.gt(0)) return growth.ln().div(i.plus(1).ln())
  throw new Error(
    'No hay solución para N: revisa los signos (PV y FV suelen tener signos opuestos, o PMT debe cubrir los intereses).',
  )
}

function solveRate(values: Tvm): RootResult {
  const flows = [values.PV, values.PMT, values.FV]
  if (!flows.some((flow) => flow.gt(0)) || !flows.some((flow) => flow.lt(0))) {
    throw new Error(
      'No hay solución para I/Y: debe haber flujos de ambos signos (lo que se recibe positivo y lo que se paga negativo).',
    )
  }
  if (values.N.lte(0)) throw new Error('N debe ser positivo para calcular I/Y.')
  const equation = (i: DecimalNumber) => DecimalNumber.sum(...futureTerms({ ...values, i }), values.FV)
  const root = runAtOnce(
    findRoot(equation, { guess: rateGuess(values), lo: decimal('-0.999999'), hi: decimal(50) }),
  )
  if (root) return root
  throw new Error(
    'No se encontró una tasa que cumpla la ecuación: revisa los signos y las magnitudes de PV, PMT y FV.',
  )
}

/** For a loan, the rate at which the payment would be all interest; for savings, as if all were paid in at the start. */
function rateGuess({ N, PV, PMT, FV }: Tvm) {
  if (PV.times(PMT).lt(0)) return PMT.div(PV).neg()
  return FV.div(PV.plus(N.times(PMT)))
    .abs()
    .pow(ONE.div(N))
    .minus(1)
}
