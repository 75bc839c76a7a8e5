import { ComplexNumber, complex, ONE } from '../../../../../engines/complex/number.ts'

/** Real coefficients, that of sᵏ at k. */
export type Polynomial = readonly number[]

/** The roots of a real polynomial: each complex one has its exact conjugate, and a real one has `im` exactly 0. */
export type Roots = readonly ComplexNumber[]

export const trim = (p: Polynomial): Polynomial => p.slice(0, p.findLastIndex(Boolean) + 1)

export const add = (p: Polynomial, q: Polynomial, times = 1): Polynomial =>
  Array.from({ length: Math.max(p.length, q.length) }, (_, k) => (p[k] ?? 0) + times * (q[k] ?? 0))

export const multiply = (p: Polynomial, q: Polynomial): Polynomial =>
  Array.from({ length: p.length + q.length - 1 }, (_, k) =>
    p.reduce((sum, factor, at) => sum + factor * (q[k - at] ?? 0), 0),
  )

export const evaluate = (p: Polynomial, s: ComplexNumber): ComplexNumber =>
  p.reduceRight((sum, coefficient) => sum.mul(s).add(complex(coefficient)), complex(0))

export function splitConjugatePairs(roots: Roots): { pares: ComplexNumber[]; reales: ComplexNumber[] } {
  return { pares: roots.filter(({ im }) => im > 0), reales: roots.filter(({ im }) => im === 0) }
}

/** From one root of each pair, and the real ones. */
export const withConjugates = (roots: Roots): Roots =>
  roots.flatMap(({ re, im }) =>
    im ? [complex(re, Math.abs(im)), complex(re, -Math.abs(im))] : [complex(re)],
  )

/** The monic one. */
export function fromRoots(roots: Roots): Polynomial {
  const { pares, reales } = splitConjugatePairs(roots)
  return [
    ...pares.map(({ re, im }) => [re * re + im * im, 0 - 2 * re, 1]),
    ...reales.map(({ re }) => [0 - re, 1]),
  ].reduce<Polynomial>(multiply, [1])
}

/** Roots at the origin and on the axes come out exactly there. */
export function findPolynomialRoots(coefficients: Polynomial): Roots {
  const p = trim(coefficients)
  if (p.length < 2) return []
  if (p[0] === 0) return [complex(0), ...findPolynomialRoots(p.slice(1))]
  // In a variable that makes the product of the roots 1, no size is special.
  const n = p.length - 1
  const scale = Math.abs(p[0]! / p[n]!) ** (1 / n)
  const monic = p.map((coefficient, k) => coefficient / p[n]! / scale ** (n - k))
  const roots = n === 1 ? [complex(-monic[0]!)] : n === 2 ? quadraticRoots(monic) : pairUp(aberthRoots(monic))
  return roots.map((z) => complex(Math.abs(z.re) < 1e-13 * z.abs() ? 0 : z.re, z.im).scale(scale))
}

function quadraticRoots([c, b]: Polynomial): Roots {
  const middle = -b! / 2
  const discriminant = middle * middle - c!
  if (Math.abs(discriminant) < 1e-14) return [complex(middle), complex(middle)]
  if (discriminant < 0) return withConjugates([complex(middle, Math.sqrt(-discriminant))])
  const far = middle + (middle < 0 ? -1 : 1) * Math.sqrt(discriminant)
  return [complex(c! / far), complex(far)]
}

function aberthRoots(monic: Polynomial): Roots {
  const n = monic.length - 1
  const slope = monic.slice(1).map((coefficient, k) => (k + 1) * coefficient)
  const radius = Math.max(
    ...monic.slice(0, n).map((coefficient, k) => Math.abs(coefficient) ** (1 / (n - k))),
  )
  const roots = Array.from({ length: n }, (_, t) =>
    ComplexNumber.polar(0.9 * radius, (2 * Math.PI * t) / n + 0.4),
  )
  for (let sweep = 0, change = 1; sweep < 500 && change > 1e-12; sweep++) {
    change = 0
    for (const [t, z] of roots.entries()) {
      const newton = evaluate(monic, z).div(evaluate(slope, z))
      const repulsion = roots.reduce(
        (sum, other, e) => (e === t ? sum : sum.add(z.sub(other).inv())),
        complex(0),
      )
      const step = newton.div(ONE.sub(newton.mul(repulsion)))
      if (!step.isFinite()) continue
      roots[t] = z.sub(step)
      change = Math.max(change, step.abs() / z.abs())
    }
  }
  return roots
}

/** A double real root is found to half the digits, in any direction: what has no partner across the axis is real. */
function pairUp(roots: Roots): Roots {
  const lean = (z: ComplexNumber) => z.im / z.abs()
  const sorted = roots.toSorted((one, other) => lean(other) - lean(one))
  const pairs = sorted.filter((z, at) => lean(z) > 1e-7 && lean(sorted.at(-1 - at)!) < -1e-7)
  const reals = sorted.slice(pairs.length, sorted.length - pairs.length).map(({ re }) => complex(re))
  return withConjugates([...pairs, ...reals])
}
