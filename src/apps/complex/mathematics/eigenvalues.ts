import { ComplexNumber, complex, ONE } from '../../../engines/complex/number.ts'
import { cleanComplex } from '../../../kit/complex/functions.ts'
import { type ComplexMatrix, complexLU, dropBelow } from './lu.ts'

/**
 * The eigenvalues, largest modulus first. They are `inexact` when rounding reaches the digits that are shown, as it does
 * where several lie close together.
 */
export function complexEigenvalues(A: ComplexMatrix): { values: ComplexNumber[]; inexact: boolean } {
  const isEmpty = (side: number) =>
    A.every((row, r) => row.every((z, c) => Math.sign(r - c) !== side || !z.abs()))
  if (isEmpty(1) || isEmpty(-1))
    return { values: A.map((row, k) => row[k]!).sort(largestFirst), inexact: false }

  const scale = 2 ** Math.floor(Math.log2(Math.max(...A.flat().map((z) => z.abs()))))
  const scaled = A.map((row) => row.map((z) => z.scale(1 / scale)))
  const { singular } = complexLU(A)
  const found = shiftedQR(scaled).map((z) => {
    const cleaned = cleanComplex(dropBelow(z, 1e-13), 1e-10)
    return cleaned.abs() || singular ? cleaned : z
  })
  // What a nudge of some thousand roundings moves a long way, rounding itself has moved too.
  const nudged = shiftedQR(
    scaled.map((row, r) => row.map((z, c) => z.add(ComplexNumber.polar(1e-12, (7 * r + 3 * c + 1) ** 2)))),
  )
  const inexact = found.some((z) => nudged.every((w) => w.sub(z).abs() > (1e-7 * z.abs() || 1e-9)))
  return { values: found.map((z) => z.scale(scale)).sort(largestFirst), inexact }
}

/** A matrix that is unitarily similar to A and has zeros below its subdiagonal, by Householder's reflections. */
function complexHessenberg(A: ComplexMatrix): ComplexMatrix {
  const H = A.map((row) => [...row])
  const norm = (x: ComplexNumber[]) => Math.hypot(...x.map((z) => z.abs()))
  for (let k = 0; k < H.length - 2; k++) {
    const below = H.slice(k + 1)
    const x = below.map((row) => row[k]!)
    const length = norm(x)
    if (length < 1e-300) continue
    const first = x[0]!
    x[0] = first.add(first.abs() ? first.scale(length / first.abs()) : complex(length))
    const v = x.map((z) => z.scale(1 / norm(x)))
    const twice = (term: (vi: ComplexNumber, i: number) => ComplexNumber) =>
      v.reduce((sum, vi, i) => sum.add(term(vi, i)), complex(0)).scale(2)
    for (let j = 0; j < H.length; j++) {
      const t = twice((vi, i) => vi.conj().mul(below[i]![j]!))
      for (const [i, row] of below.entries()) row[j] = row[j]!.sub(v[i]!.mul(t))
    }
    for (const row of H) {
      const t = twice((vi, i) => row[k + 1 + i]!.mul(vi))
      for (const [i, vi] of v.entries()) row[k + 1 + i] = row[k + 1 + i]!.sub(t.mul(vi.conj()))
    }
  }
  return H
}

/** For a matrix whose largest entries are near 1. */
function shiftedQR(A: ComplexMatrix): ComplexNumber[] {
  const H = complexHessenberg(A)
  for (let last = H.length - 1, count = 0; last > 0; ) {
    const [a, b] = H[last - 1]!.slice(last - 1) as [ComplexNumber, ComplexNumber]
    const [c, d] = H[last]!.slice(last - 1) as [ComplexNumber, ComplexNumber]
    if (c.abs() <= 1e-15 * Math.max(a.abs() + d.abs(), 0.1)) {
      last--
      count = 0
    } else if (++count > 60 * H.length) {
      throw new Error('El método QR no converge con esta matriz: prueba «λ exactos».')
    } else {
      stepQR(H, last + 1, count % 11 === 10 ? d.add(complex(c.abs())) : wilkinsonShift(a, b, c, d))
    }
  }
  return H.map((row, k) => row[k]!)
}

/** The eigenvalue of [[a, b], [c, d]] that is nearer to d. */
function wilkinsonShift(
  a: ComplexNumber,
  b: ComplexNumber,
  c: ComplexNumber,
  d: ComplexNumber,
): ComplexNumber {
  const half = a.sub(d).scale(0.5)
  const root = half.mul(half).add(b.mul(c)).sqrt()
  const [plus, minus] = [half.add(root), half.sub(root)]
  const larger = plus.abs() >= minus.abs() ? plus : minus
  return larger.abs() ? d.sub(b.mul(c).div(larger)) : d
}

/** On the leading m × m block: H − σI = QR by Givens rotations, then H = RQ + σI. */
function stepQR(H: ComplexMatrix, m: number, shift: ComplexNumber) {
  for (let k = 0; k < m; k++) H[k]![k] = H[k]![k]!.sub(shift)
  const rotations: [ComplexNumber, ComplexNumber][] = []
  for (let k = 0; k < m - 1; k++) {
    const [upper, lower] = [H[k]!, H[k + 1]!]
    const rho = complex(Math.hypot(upper[k]!.abs(), lower[k]!.abs()))
    const [c, s] = rho.re ? [upper[k]!.div(rho), lower[k]!.div(rho)] : [ONE, complex(0)]
    rotations.push([c, s])
    for (let j = k; j < m; j++) {
      const [x, y] = [upper[j]!, lower[j]!]
      upper[j] = c.conj().mul(x).add(s.conj().mul(y))
      lower[j] = c.mul(y).sub(s.mul(x))
    }
  }
  for (const [k, [c, s]] of rotations.entries()) {
    for (const row of H.slice(0, k + 2)) {
      const [x, y] = [row[k]!, row[k + 1]!]
      row[k] = x.mul(c).add(y.mul(s))
      row[k + 1] = y.mul(c.conj()).sub(x.mul(s.conj()))
    }
  }
  for (let k = 0; k < m; k++) H[k]![k] = H[k]![k]!.add(shift)
}

function largestFirst(z: ComplexNumber, w: ComplexNumber): number {
  const gaps = [w.abs() - z.abs(), w.re - z.re, w.im - z.im]
  return gaps.find((gap) => Math.abs(gap) > 1e-10 * z.abs()) ?? 0
}
