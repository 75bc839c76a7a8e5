/** How each of the five data of a progression follows from three others, in the order in which a teacher tries it. */
import { continuedFractionApprox } from '../../../../engines/numeric/closed-form.ts'
import { calcNumberLatex, formatCalcNumber, withoutResidue } from '../../tools/numbers.ts'

/** `step` is the difference or the ratio. */
export type Data<Value = number> = Record<'a1' | 'step' | 'n' | 'an' | 'Sn', Value>

export interface Rule {
  finds: keyof Data
  from: (keyof Data)[]
  /** Where it says more than the datum's own. */
  title?: string
  /** Every value that may fit, or why there is none. */
  gives(data: Data): number[] | string
  /** The formula with the numbers put in; the value follows it. */
  told(data: Data): string
}

export function geometricSum(a1: number, r: number, n: number): number {
  if (isOne(r)) return n * a1
  // Near 1, rⁿ − 1 would lose its digits.
  return (a1 * (Math.abs(r - 1) < 0.01 ? Math.expm1(n * Math.log1p(r - 1)) : r ** n - 1)) / (r - 1)
}

/** Every real r ≠ 0 with that sum, the greater first. With n odd the sum has one minimum, at a negative r. */
function solveRatioNumerically(a1: number, n: number, Sn: number): number[] {
  const gap = (r: number) => geometricSum(1, r, n) - Sn / a1
  const far = 2 + Math.abs(Sn / a1)
  if (n < 2 || !Number.isFinite(far)) return []
  const turn = n % 2 ? bisect((r) => (n - 1) * r ** n - n * r ** (n - 1) + 1, -1, 0) : -far
  const roots = Math.abs(gap(turn)) < 1e-14 ? [turn] : [bisect(gap, turn, far), bisect(gap, -far, turn)]
  return roots.filter((r) => Math.abs(r) > 1e-12).map((r) => Number(r.toPrecision(14)))
}

/** Of A·n² + B·n + C = 0, in rising order. */
function naturalRoots(A: number, B: number, C: number): number[] {
  const root = Math.sqrt(withoutResidue(B * B - 4 * A * C, B * B))
  const q = -(B + (B < 0 ? -root : root)) / 2
  return [...new Set([q / A, C / q].filter(isNatural).map(Math.round))].sort((p, q) => p - q)
}

export const isNatural = (n: number): boolean => n > 0.5 && Math.abs(n - Math.round(n)) < 1e-6

/** The real roots of that index, the positive one first. */
export function realRoots(value: number, index: number): number[] {
  const root = Number((Math.abs(value) ** (1 / index)).toPrecision(15))
  if (index % 2) return [Math.sign(value) * root]
  return value < 0 ? [] : [root, -root]
}

/** 1/3 stays a fraction. */
export function numberLatex(value: number): string {
  const size = Math.abs(value)
  const [p, q] = (size < 1e4 && continuedFractionApprox(size, 1000, 1e-13 * size)) || [size, 1]
  if (1e6 % q) return `${value < 0 ? '-' : ''}\\frac{${p}}{${q}}`
  return Number.isSafeInteger(value) ? String(value) : calcNumberLatex(value, 10)
}

/** The same inside a formula: in brackets unless it is a plain positive number. */
export function operand(value: number): string {
  const latex = numberLatex(value)
  return /^[\d.]+$/.test(latex) ? latex : `\\left(${latex}\\right)`
}

export const rootLatex = (inside: string, index: number): string =>
  `${index % 2 ? '' : '\\pm'}\\sqrt${index === 2 ? '' : `[${index}]`}{${inside}}`

/** A formula with numbers put in. */
const tex = (parts: TemplateStringsArray, ...values: number[]) => String.raw(parts, ...values.map(operand))
/** a − b, and 0 where they differ by rounding alone. */
const minus = (a: number, b: number) => withoutResidue(a - b, a)
const isOne = (r: number) => Math.abs(r - 1) < 1e-15
const NO_COUNT = 'No hay un número natural de términos con esos datos.'

export const ARITHMETIC_RULES: Rule[] = [
  {
    finds: 'an',
    from: ['a1', 'step', 'n'],
    gives: ({ a1, step, n }) => [minus(a1, (1 - n) * step)],
    told: ({ a1, step, n }) => tex`a_n = a_1 + (n-1)d = ${a1} + (${n}-1)\cdot ${step}`,
  },
  {
    finds: 'a1',
    from: ['an', 'step', 'n'],
    gives: ({ an, step, n }) => [minus(an, (n - 1) * step)],
    told: ({ an, step, n }) => tex`a_1 = a_n - (n-1)d = ${an} - (${n}-1)\cdot ${step}`,
  },
  {
    finds: 'step',
    from: ['a1', 'an', 'n'],
    gives: ({ a1, an, n }) => (n === 1 ? 'Con n = 1 no se puede hallar d.' : [minus(an, a1) / (n - 1)]),
    told: ({ a1, an, n }) => tex`d = \frac{a_n - a_1}{n - 1} = \frac{${an} - ${a1}}{${n} - 1}`,
  },
  {
    finds: 'n',
    from: ['a1', 'an', 'step'],
    gives: ({ a1, an, step }) => (step === 0 ? 'Con d = 0 no se puede hallar n.' : [(an - a1) / step + 1]),
    told: ({ a1, an, step }) => tex`n = \frac{a_n - a_1}{d} + 1 = \frac{${an} - ${a1}}{${step}} + 1`,
  },
  {
    finds: 'Sn',
    from: ['a1', 'an', 'n'],
    gives: ({ a1, an, n }) => [(n * minus(a1, -an)) / 2],
    told: ({ a1, an, n }) => tex`S_n = \frac{n(a_1 + a_n)}{2} = \frac{${n}\,(${a1} + ${an})}{2}`,
  },
  {
    finds: 'an',
    from: ['Sn', 'n', 'a1'],
    title: 'Último término',
    gives: ({ Sn, n, a1 }) => [minus((2 * Sn) / n, a1)],
    told: ({ Sn, n, a1 }) => tex`a_n = \frac{2S_n}{n} - a_1 = \frac{2\cdot ${Sn}}{${n}} - ${a1}`,
  },
  {
    finds: 'a1',
    from: ['Sn', 'n', 'an'],
    gives: ({ Sn, n, an }) => [minus((2 * Sn) / n, an)],
    told: ({ Sn, n, an }) => tex`a_1 = \frac{2S_n}{n} - a_n = \frac{2\cdot ${Sn}}{${n}} - ${an}`,
  },
  {
    finds: 'n',
    from: ['Sn', 'a1', 'an'],
    gives: ({ Sn, a1, an }) =>
      minus(a1, -an) ? [(2 * Sn) / (a1 + an)] : 'a₁ + aₙ = 0: n no queda determinado.',
    told: ({ Sn, a1, an }) => tex`n = \frac{2S_n}{a_1 + a_n} = \frac{2\cdot ${Sn}}{${a1} + ${an}}`,
  },
  {
    finds: 'a1',
    from: ['step', 'n', 'Sn'],
    gives: ({ step, n, Sn }) => [minus(Sn / n, ((n - 1) * step) / 2)],
    told: ({ step, n, Sn }) =>
      tex`a_1 = \frac{S_n}{n} - \frac{(n-1)d}{2} = \frac{${Sn}}{${n}} - \frac{(${n}-1)\cdot ${step}}{2}`,
  },
  countByQuadratic('a1', 1),
  countByQuadratic('an', -1),
]

/** Counted from the last term, the difference changes its sign. */
function countByQuadratic(end: 'a1' | 'an', sign: number): Rule {
  const coefficients = (data: Data) =>
    [(sign * data.step) / 2, data[end] - (sign * data.step) / 2, -data.Sn] as const
  return {
    finds: 'n',
    from: ['step', 'Sn', end],
    title: 'Número de términos (ecuación cuadrática)',
    gives: (data) => orElse(naturalRoots(...coefficients(data)), NO_COUNT),
    told(data) {
      const [A, B, C] = coefficients(data)
      return tex`${A}\,n^2 + ${B}\,n + ${C} = 0 \;\Rightarrow\; n`
    },
  }
}

export const GEOMETRIC_RULES: Rule[] = [
  {
    finds: 'an',
    from: ['a1', 'step', 'n'],
    gives: ({ a1, step, n }) => [a1 * step ** (n - 1)],
    told: ({ a1, step, n }) => tex`a_n = a_1 r^{n-1} = ${a1}\cdot ${step}^{${n - 1}}`,
  },
  {
    finds: 'a1',
    from: ['an', 'step', 'n'],
    gives: ({ an, step, n }) => [an / step ** (n - 1)],
    told: ({ an, step, n }) => tex`a_1 = \frac{a_n}{r^{n-1}} = \frac{${an}}{${step}^{${n - 1}}}`,
  },
  {
    finds: 'step',
    from: ['a1', 'an', 'n'],
    title: 'Razón',
    gives: ({ a1, an, n }) =>
      n === 1 || a1 === 0
        ? 'Con n = 1 o a₁ = 0 no se puede hallar r.'
        : orElse(
            realRoots(an / a1, n - 1),
            `r^${n - 1} = ${formatCalcNumber(an / a1)} < 0 no tiene solución real.`,
          ),
    told: ({ a1, an, n }) => `r = ${rootLatex(tex`\frac{${an}}{${a1}}`, n - 1)} \\;\\Rightarrow\\; r`,
  },
  {
    finds: 'n',
    from: ['a1', 'an', 'step'],
    gives: ({ a1, an, step }) =>
      an / a1 <= 0 && step > 0 ? 'aₙ/a₁ debe ser positivo si r > 0.' : exponentOf(an / a1, step, 1),
    told: ({ a1, an, step }) =>
      tex`n = 1 + \frac{\ln|a_n/a_1|}{\ln|r|} = 1 + \frac{\ln ${Math.abs(an / a1)}}{\ln ${Math.abs(step)}}`,
  },
  {
    finds: 'Sn',
    from: ['a1', 'step', 'n'],
    gives: ({ a1, step, n }) => [geometricSum(a1, step, n)],
    told: ({ a1, step, n }) =>
      isOne(step)
        ? String.raw`S_n = n\,a_1`
        : tex`S_n = a_1\frac{r^n - 1}{r - 1} = ${a1}\cdot\frac{${step}^{${n}} - 1}{${step} - 1}`,
  },
  {
    finds: 'a1',
    from: ['Sn', 'step', 'n'],
    gives: ({ Sn, step, n }) =>
      step === -1 && n % 2 === 0
        ? 'Con r = −1 y n par, a₁ no queda determinado.'
        : [Sn / geometricSum(1, step, n)],
    told: ({ Sn, step, n }) =>
      isOne(step)
        ? tex`a_1 = \frac{S_n}{n} = \frac{${Sn}}{${n}}`
        : tex`a_1 = S_n\frac{r - 1}{r^n - 1} = ${Sn}\cdot\frac{${step} - 1}{${step}^{${n}} - 1}`,
  },
  {
    finds: 'step',
    from: ['Sn', 'a1', 'an'],
    title: 'Razón',
    gives: ({ Sn, a1, an }) => (minus(Sn, an) ? [(Sn - a1) / (Sn - an)] : 'Sₙ = aₙ: r no queda determinado.'),
    told: ({ Sn, a1, an }) => tex`r = \frac{S_n - a_1}{S_n - a_n} = \frac{${Sn} - ${a1}}{${Sn} - ${an}}`,
  },
  {
    finds: 'n',
    from: ['Sn', 'a1', 'step'],
    gives({ Sn, a1, step }) {
      const power = 1 + (Sn * (step - 1)) / a1
      if (isOne(step)) return [Sn / a1]
      return power <= 0 && step > 0 ? NO_COUNT : exponentOf(power, step, 0)
    },
    told: ({ Sn, a1, step }) =>
      isOne(step)
        ? tex`n = \frac{S_n}{a_1} = \frac{${Sn}}{${a1}}`
        : tex`n = \frac{\ln|1 + S_n(r-1)/a_1|}{\ln|r|} = \frac{\ln ${Math.abs(1 + (Sn * (step - 1)) / a1)}}{\ln ${Math.abs(step)}}`,
  },
  {
    finds: 'step',
    from: ['Sn', 'a1', 'n'],
    title: 'Razón (numérica)',
    gives: ({ Sn, a1, n }) =>
      orElse(solveRatioNumerically(a1, n, Sn), 'No se encontró una razón real con esos datos.'),
    told: ({ Sn, a1, n }) => tex`${a1}\cdot\frac{r^{${n}} - 1}{r - 1} = ${Sn} \;\Rightarrow\; r`,
  },
  {
    finds: 'a1',
    from: ['Sn', 'an', 'step'],
    gives: ({ Sn, an, step }) =>
      orElse([minus(an * step, Sn * (step - 1))].filter(Boolean), 'Con esos datos sería a₁ = 0.'),
    told: ({ Sn, an, step }) => tex`a_1 = r\,a_n - (r-1)S_n = ${step}\cdot ${an} - (${step}-1)\cdot ${Sn}`,
  },
  {
    finds: 'step',
    from: ['Sn', 'an', 'n'],
    title: 'Razón (numérica)',
    // Read backwards, the progression begins with the last term and has the ratio 1/r.
    gives: ({ Sn, an, n }) =>
      orElse(
        solveRatioNumerically(an, n, Sn).map((r) => Number((1 / r).toPrecision(14))),
        'No se encontró una razón real con esos datos.',
      ),
    told: ({ Sn, an, n }) => tex`${an}\cdot\frac{1 - r^{-${n}}}{1 - r^{-1}} = ${Sn} \;\Rightarrow\; r`,
  },
]

function orElse(values: number[], refusal: string) {
  return values.length > 0 ? values : refusal
}

/** The n with |r|^(n − shift) = |power|. */
function exponentOf(power: number, r: number, shift: number) {
  if (isOne(Math.abs(r))) return 'Con |r| = 1, n no queda determinado.'
  return [shift + Math.log(Math.abs(power)) / Math.log(Math.abs(r))]
}

/** NaN without a change of sign. */
function bisect(f: (x: number) => number, lo: number, hi: number): number {
  const sign = Math.sign(f(lo))
  if (!(sign * Math.sign(f(hi)) < 0)) return Number.NaN
  for (let middle = (lo + hi) / 2; lo < middle && middle < hi; middle = (lo + hi) / 2) {
    if (Math.sign(f(middle)) === sign) lo = middle
    else hi = middle
  }
  return hi
}
