import { SurdNumber, ZERO } from './surd.ts'

/** Two for the plane, three for space. */
export type Components = readonly SurdNumber[]

export type VectorValue = { t: 's'; v: SurdNumber } | { t: 'v'; c: Components }

export const scalar = (v: SurdNumber): VectorValue => ({ t: 's', v })
export const vector = (c: Components): VectorValue => ({ t: 'v', c })

export const plus = (u: Components, v: Components) => u.map((x, i) => x.add(v[i]!))
export const minus = (u: Components, v: Components) => u.map((x, i) => x.sub(v[i]!))
export const opposite = (u: Components) => u.map((x) => x.neg())
export const times = (k: SurdNumber, u: Components) => u.map((x) => k.mul(x))
export const over = (u: Components, k: SurdNumber) => u.map((x) => x.div(k))
export const dot = (u: Components, v: Components) => SurdNumber.sum(u.map((x, i) => x.mul(v[i]!)))
export const norm = (u: Components) => dot(u, u).sqrt()
export const isNull = (u: Components) => u.every((x) => x.isZero())

/** The determinant of columns i and j of the rows u and v. */
export const minor = (u: Components, v: Components, i: number, j: number) =>
  u[i]!.mul(v[j]!).sub(u[j]!.mul(v[i]!))

/** Vectors of the plane are taken to lie in z = 0. */
export const cross = (u: Components, v: Components): Components =>
  u.length === 2 ? [ZERO, ZERO, minor(u, v, 0, 1)] : [minor(u, v, 1, 2), minor(u, v, 2, 0), minor(u, v, 0, 1)]

/** Of two or three rows. One sum of all the products, so that zero is judged against them all. */
export function determinantOfRows([u, v, w]: readonly Components[]): SurdNumber {
  if (!w) return minor(u!, v!, 0, 1)
  return SurdNumber.sum(
    u!.flatMap((x, i) => {
      const [j, k] = [(i + 1) % 3, (i + 2) % 3]
      return [x.mul(v![j]!).mul(w[k]!), x.mul(v![k]!).mul(w[j]!).neg()]
    }),
  )
}

export const vectorText = (u: Components) => `(${u.map((x) => x.toText()).join(', ')})`
export const vectorValueText = (value: VectorValue) =>
  value.t === 's' ? value.v.toText() : vectorText(value.c)
export const inputTexts = (u: Components) => u.map((x) => x.toInput())
/** What any field reads back as the same value. */
export const vectorValueInput = (value: VectorValue) =>
  value.t === 's' ? value.v.toInput() : `(${inputTexts(value.c).join(', ')})`
