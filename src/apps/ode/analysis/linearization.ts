/*
 * Tells what kind of equilibrium a plane system has from its linear part. jacobian2d measures the
 * partial derivatives of f and g at the point by finite differences; classifyEquilibrium passes
 * that matrix to eigenSystem2x2, and typeOf turns trace, determinant and discriminant into a type
 * with its explanation. Values within rounding error are replaced by an exact 0 on the way, which
 * is why typeOf may compare with === 0.
 */
import type { PlaneFunction, Point } from './tracers.ts'

export type Jacobian = [[a: number, b: number], [c: number, d: number]]

interface EigenInfo {
  tr: number
  det: number
  disc: number
  /** Real ones in decreasing order. */
  values: { re: number; im: number }[]
  /** Of length 1, in the order of the values; none when these are complex. */
  vectors: Point[]
}

export interface EquilibriumClass {
  type: keyof typeof TYPE_NAMES
  stability: 'inestable' | 'asintóticamente estable' | 'indeterminada'
  name: string
  detail: string
  eig: EigenInfo
}

/** The slope of f at a zero of it, and exactly 0 where it cannot be told from its own error, as for x³ at 0. */
export function slopeAtZero(f: (x: number) => number, x: number, span: number): number {
  // Near the origin h is 2e-4 and it grows with |x|, but never beyond 2e-4 of the span: at x = 3
  // in a span of 10 it is 6e-4.
  const h = 2e-4 * Math.min(span, Math.max(1, Math.abs(x)))
  const [left, right] = [f(x - h), f(x + h)]
  const coarse = (right - left) / (2 * h)
  const fine = (f(x + h / 2) - f(x - h / 2)) / h
  // Richardson extrapolation: halving h quarters the leading error of a central difference, so
  // this mix cancels it. For x³ at 0, coarse is h² and fine is h²/4, which gives slope 0 and a
  // doubt of 0.75h².
  const slope = (4 * fine - coarse) / 3
  // A double zero is only known roughly, and a little beside it the slope is no longer 0.
  const doubt = Math.abs(coarse - fine) + (1e-2 * Math.abs(left + right - 2 * f(x))) / h
  return Math.abs(slope) <= doubt ? 0 : slope
}

/** At an equilibrium, in a window of about that span. */
export function jacobian2d(f: PlaneFunction, g: PlaneFunction, [x, y]: Point, span: number): Jacobian {
  return [f, g].map((side) => {
    const row = [slopeAtZero((u) => side(u, y), x, span), slopeAtZero((v) => side(x, v), y, span)]
    // Each entry is weighed against its own row, so f and g may have very different scales.
    return row.map((entry) => unlessRounding(entry, Math.hypot(...row), 1e-11))
  }) as Jacobian
}

/** Trace, determinant and discriminant are 0 where only rounding is left of the terms that cancelled. */
function eigenSystem2x2([[a, b], [c, d]]: Jacobian): EigenInfo {
  const size = Math.abs(a) + Math.abs(d) + Math.sqrt(Math.abs(b * c))
  const tr = unlessRounding(a + d, size)
  const det = unlessRounding(a * d - b * c, Math.abs(a * d) + Math.abs(b * c))
  // Equal to tr² − 4det, but without subtracting two large numbers when a and d are close. The
  // last term sets a floor: with bc = 0, a and d count as equal when they differ by about 1e-7 of
  // size.
  const disc = unlessRounding((a - d) ** 2 + 4 * b * c, (a - d) ** 2 + 4 * Math.abs(b * c) + 1e-7 * size ** 2)
  const root = Math.sqrt(Math.abs(disc))
  if (disc < 0) {
    return { tr, det, disc, values: [root / 2, -root / 2].map((im) => ({ re: tr / 2, im })), vectors: [] }
  }
  // The root takes the sign of tr so that nothing cancels, and the other value follows from the
  // product det. With tr = −3 and det = 2, larger is −2 and the other is 2 / −2 = −1. When larger
  // is 0 both are 0, without dividing 0 by 0.
  const larger = (tr + (tr < 0 ? -root : root)) / 2
  const values = [larger, larger && det / larger].sort((one, other) => other - one)
  const vectors = values.map((value): Point => {
    // Either row of J − λI yields an eigenvector; the longer one is divided by its length, since
    // the other may be all zeros. Both vanish for a multiple of the identity, where every
    // direction serves.
    const [first, second] = [Math.hypot(b, value - a), Math.hypot(value - d, c)]
    if (!first && !second) return [1, 0]
    return first >= second ? [b / first, (value - a) / first] : [(value - d) / second, c / second]
  })
  return { tr, det, disc, values: values.map((re) => ({ re, im: 0 })), vectors }
}

export function classifyEquilibrium(jacobian: Jacobian): EquilibriumClass {
  const eig = eigenSystem2x2(jacobian)
  const [type, detail] = typeOf(jacobian, eig)
  // A saddle can have a negative trace, so the sign of tr alone does not decide.
  const isStable = eig.tr < 0 && type !== 'silla'
  const base = TYPE_NAMES[type]
  if (type === 'centro' || type === 'degenerado')
    return { type, stability: 'indeterminada', name: base, detail, eig }
  const name = type === 'silla' ? base : `${base} ${isStable ? 'estable' : 'inestable'}`
  return { type, stability: isStable ? 'asintóticamente estable' : 'inestable', name, detail, eig }
}

/**
 * The order of the tests matters: after the first three det is positive, so tr = 0 means imaginary
 * values and the sign of tr gives that of the real parts. A NaN from the derivatives must be
 * caught first, as it would fail every later comparison.
 */
function typeOf([[, b], [c]]: Jacobian, { tr, det, disc }: EigenInfo): [EquilibriumClass['type'], string] {
  if (!Number.isFinite(tr + det))
    return ['degenerado', 'El sistema no es derivable en este punto: no se puede linealizar.']
  if (det === 0) {
    return [
      'degenerado',
      'Δ = det J = 0: hay un autovalor nulo (equilibrio no aislado o no hiperbólico); la linealización no decide.',
    ]
  }
  if (det < 0) {
    return [
      'silla',
      'Δ < 0: autovalores reales de signo opuesto. Las trayectorias entran por la variedad estable y salen por la inestable.',
    ]
  }
  if (tr === 0) {
    return [
      'centro',
      'τ = 0 y Δ > 0: autovalores imaginarios puros. En el sistema lineal es un centro (órbitas cerradas, estable no asintótico); en un sistema no lineal los términos de orden superior deciden (centro, foco estable o inestable).',
    ]
  }
  if (disc === 0) {
    const type = unlessRounding(Math.hypot(b, c), Math.abs(tr)) ? 'nodo impropio' : 'estrella'
    return [type, 'τ² = 4Δ: autovalor doble. Nodo impropio (o estrella si J es múltiplo de la identidad).']
  }
  if (disc > 0) {
    const signs = tr < 0 ? 'negativos: las trayectorias llegan' : 'positivos: las trayectorias se alejan'
    return ['nodo', `τ² > 4Δ > 0: autovalores reales del mismo signo (${signs}).`]
  }
  const sign = tr < 0 ? 'negativa (espiral que entra)' : 'positiva (espiral que sale)'
  return ['foco', `τ² < 4Δ: autovalores complejos con parte real ${sign}.`]
}

/**
 * With <=, a value of 0 against a size of 0 still gives 0. NaN fails the test and passes through.
 */
const unlessRounding = (value: number, size: number, part = 1e-7) =>
  Math.abs(value) <= part * size ? 0 : value

const TYPE_NAMES = {
  silla: 'Punto de silla',
  centro: 'Centro',
  nodo: 'Nodo',
  foco: 'Foco (espiral)',
  estrella: 'Nodo estrella',
  'nodo impropio': 'Nodo impropio',
  degenerado: 'Equilibrio degenerado',
}
