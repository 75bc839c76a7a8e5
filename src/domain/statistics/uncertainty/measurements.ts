import { normalTail } from '../functions/normal.ts'
import { tCritical } from '../inference/intervals.ts'
import { finiteNumbers, type Numbers, sampleSummary } from '../lists.ts'
import { isBlank, type Typed, typedNumber } from '../readers.ts'
import { StatsError } from '../stats-error.ts'
import { roundUncertainty, type UncertaintyRounding } from './round-uncertainty.ts'

/** The uncertainty of measurements in the manner of the GUM. */

/** Whether the value farthest from the mean is too far for a normal law. */
interface ChauvenetCheck {
  suspect: boolean
  x: number
  /** Its distance in standard deviations. */
  z: number
  /** How many of the measurements are expected that far out. */
  expected: number
}

export interface UncertaintySeries {
  kind: 'unc'
  name: string
  n: number
  mean: number
  s: number
  uA: number
  nu: number
  /** The coverage factor. */
  k: number
  /** k times the uncertainty. */
  U: number
  level: string
  round: UncertaintyRounding
  chauvenet: ChauvenetCheck
  data: number[]
}

export interface UncertaintyTypeAB {
  kind: 'unc'
  name: string
  n: number
  mean: number
  s: number
  uA: number
  uRes: number
  uAcc: number
  uc: number
  nuEff: number
  k: number
  U: number
  /** `share` is the part of uc². */
  parts: { label: string; u: number; share: number }[]
  round: UncertaintyRounding
  chauvenet: ChauvenetCheck
}

export interface UncertainVariable {
  name: string
  v: number
  u: number
}

export interface UncertaintyPropagation {
  kind: 'unc'
  name: string
  y: number
  uc: number
  k: number
  U: number
  /** `c` is the derivative by the variable; the largest share comes first. */
  rows: (UncertainVariable & { c: number; cu: number; share: number })[]
  round: UncertaintyRounding
  dominant: UncertaintyPropagation['rows'][number]
}

/** `level` is a coverage factor as text, or `t` for Student's at `conf`. */
export function uncertaintySeries(
  list: readonly unknown[],
  { level = 't', conf = 0.95 }: { level?: string; conf?: number } = {},
): UncertaintySeries {
  const data = finiteNumbers(list)
  if (data.length < 2) throw new StatsError('Hacen falta al menos dos medidas para hablar de dispersión.')
  const { n, mean, sd: s } = sampleSummary(data)
  const uA = s / Math.sqrt(n)
  const k = coverageFactor(level, conf, n - 1)
  return {
    kind: 'unc',
    name: 'Serie de medidas (tipo A)',
    n,
    mean,
    s,
    uA,
    nu: n - 1,
    k,
    U: k * uA,
    level,
    round: roundUncertainty(mean, k * uA),
    chauvenet: chauvenet(data),
    data,
  }
}

/** The scatter of a series together with what is known of the instrument. */
export function uncertaintyTypeAB({
  data,
  resolution,
  accuracy,
  dist = 'rect',
  k: level = '2',
}: {
  data: readonly unknown[]
  resolution?: Typed
  accuracy?: Typed
  dist?: 'rect' | 'tri' | 'norm'
  k?: string
}): UncertaintyTypeAB {
  const { n, mean, s, uA, nu, chauvenet: check } = uncertaintySeries(data, { level: '1' })
  const [d, a] = [readHalfWidth(resolution), readHalfWidth(accuracy)]
  const [divisor, divisorText] = ACCURACY_DIVISORS[dist]
  const uRes = d / (2 * Math.sqrt(3))
  const uAcc = a / divisor
  const uc = Math.hypot(uA, uRes, uAcc)
  // Welch and Satterthwaite's formula: only the scatter has finite degrees of freedom.
  const nuEff = uA ? nu * (uc / uA) ** 4 : Infinity
  const k = coverageFactor(level, 0.95, Math.max(1, nuEff))
  const part = (label: string, u: number) => ({ label, u, share: uc ? (u / uc) ** 2 : 0 })
  return {
    kind: 'unc',
    name: 'Tipo A + tipo B (GUM)',
    n,
    mean,
    s,
    uA,
    uRes,
    uAcc,
    uc,
    nuEff,
    k,
    U: k * uc,
    parts: [
      part('Tipo A: s/√n', uA),
      part('Tipo B: resolución d/(2√3)', uRes),
      part(`Tipo B: exactitud a/${divisorText}`, uAcc),
    ],
    round: roundUncertainty(mean, k * uc),
    chauvenet: check,
  }
}

/** What the uncertainties of the variables do to f. */
export function uncertaintyPropagation(
  f: (values: Record<string, number>) => number,
  variables: readonly UncertainVariable[],
  { k = 1 }: { k?: number } = {},
): UncertaintyPropagation {
  if (!variables.length) throw new StatsError('Escribe al menos una variable.')
  const values = Object.fromEntries(variables.map(({ name, v }) => [name, v]))
  const y = f(values)
  if (!Number.isFinite(y)) throw new StatsError('La fórmula no da un número real con esos valores.')

  const terms = variables.map((variable) => {
    const c = sensitivity((x) => f({ ...values, [variable.name]: x }), variable)
    return { ...variable, c, cu: Math.abs(c * variable.u) }
  })
  if (terms.some(({ c }) => Number.isNaN(c))) {
    throw new StatsError(
      'No se pudo derivar la fórmula en ese punto (¿división por cero o raíz de un negativo?).',
    )
  }
  const uc = Math.hypot(...terms.map(({ cu }) => cu))
  const rows = terms
    .map((term) => ({ ...term, share: uc ? (term.cu / uc) ** 2 : 0 }))
    .sort((one, other) => other.share - one.share)
  return {
    kind: 'unc',
    name: 'Propagación de incertidumbres (GUM)',
    y,
    uc,
    k,
    U: k * uc,
    rows,
    round: roundUncertainty(y, k * uc),
    dominant: rows[0]!,
  }
}

function chauvenet(data: Numbers): ChauvenetCheck {
  const { n, mean, sd } = sampleSummary(data)
  const x = data.reduce((far, value) => (Math.abs(value - mean) > Math.abs(far - mean) ? value : far))
  const z = sd ? Math.abs(x - mean) / sd : 0
  const expected = 2 * n * normalTail(z)
  return { suspect: expected < 0.5, x, z, expected }
}

/** What a half-width is divided by to become a standard uncertainty; `norm` is a certificate with k = 2. */
const ACCURACY_DIVISORS = {
  rect: [Math.sqrt(3), '√3'],
  tri: [Math.sqrt(6), '√6'],
  norm: [2, '2'],
} as const

function coverageFactor(level: string, conf: number, nu: number): number {
  return level === 't' ? tCritical(conf, nu) : Number(level)
}

function readHalfWidth(value: Typed): number {
  const width = isBlank(value) ? 0 : typedNumber(value)
  if (width >= 0) return width
  throw new StatsError('La resolución y la exactitud deben ser números positivos (o vacías).')
}

/** The derivative at v by central differences, extrapolated to a step of 0 where the function allows it. */
function sensitivity(f: (x: number) => number, { v, u }: UncertainVariable): number {
  const h = (Math.abs(v) || u) * 1e-6 || 1e-8
  const quotient = (step: number) => (f(v + step) - f(v - step)) / (2 * step)
  const [wide, narrow] = [quotient(h), quotient(h / 2)]
  if (!Number.isFinite(wide)) return Number.NaN
  return Number.isFinite(narrow) ? (4 * narrow - wide) / 3 : wide
}
