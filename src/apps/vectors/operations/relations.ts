/*
 * Answers two questions about vectors, whether a pair is parallel or perpendicular and whether a
 * list is linearly dependent, and returns the verdict with worked steps in LaTeX and sentences in
 * Spanish. The pair test goes from the dot and cross products to the verdict, and asks for the
 * angle when neither product vanishes. The list test first decides by the cheapest argument that
 * applies, then, for a dependent list, finds the coefficients of a relation by row reduction and
 * writes one vector through the others. Both tests check the dimensions before any algebra.
 */
import type { AngleUnit } from '../../../engines/engine.ts'
import { commonDenominator } from '../../../engines/exact/divisors.ts'
import {
  type Components,
  cross,
  determinantOfRows,
  dot,
  isNull,
  minus,
  over,
  times,
} from '../algebra/components.ts'
import { VectorError } from '../algebra/error.ts'
import {
  det2ExpansionTex,
  determinantTex,
  dotExpansionTex,
  equalTo,
  factorTex,
  resultTex,
  resultText,
} from '../algebra/latex.ts'
import { ONE, SurdNumber, ZERO } from '../algebra/surd.ts'
import { vectorAngle } from './measures.ts'
import { joined } from './products.ts'
import {
  type NamedVector,
  type OperationResult,
  requireSameDimension,
  type Step,
  vectorSymbolTex,
} from './result.ts'

export function relationTest(u: NamedVector, v: NamedVector, unit: AngleUnit): OperationResult {
  requireSameDimension(u, v)
  // The cross product has three entries for plane vectors too; there its third entry, x[2], is the
  // determinant u₁v₂ − u₂v₁ and decides parallelism.
  const [a, b, p, x] = [u.name, v.name, dot(u.c, v.c), cross(u.c, v.c)]
  const steps: Step[] = [{ tex: `${joined(u, '\\cdot', v)} = ${dotExpansionTex(u.c, v.c)} ${resultTex(p)}` }]
  // The steps array is shared with the code below, which pushes to it before calling this, so the
  // result carries what was pushed up to that moment.
  const verdict = (text: string, tex: string, note: string) => ({
    title: 'Paralelos o perpendiculares',
    steps,
    notes: [note],
    tex,
    text,
  })
  // This must come before the test of the cross product: a null vector makes that product null as
  // well, and the ratio below needs a non-zero entry in v.
  if (isNull(u.c) || isNull(v.c)) {
    return verdict(
      'Uno es el vector nulo: por convenio es paralelo y perpendicular a todos.',
      '\\vec{0}\\parallel\\vec{v},\\ \\vec{0}\\perp\\vec{v}',
      'El vector nulo no tiene dirección.',
    )
  }
  const inSpace = u.c.length === 3
  steps.push(inSpace ? crossStep(u, v) : { tex: `${det2ExpansionTex(u.c, v.c, 0, 1)} ${resultTex(x[2]!)}` })
  if (isNull(x)) {
    // A non-zero entry of v exists here, and dividing there avoids a division by zero. For u = (0,
    // −6) and v = (0, 3) it is entry 1, so the ratio is −2 and the senses are opposite. The ratio
    // is never 0, because u is not null.
    const at = v.c.findIndex((entry) => !entry.isZero())
    const ratio = u.c[at]!.div(v.c[at]!)
    steps.push({ tex: `${vectorSymbolTex(u)} = ${factorTex(ratio)}\\,${vectorSymbolTex(v)}` })
    return verdict(
      `${a} ∥ ${b}: ${a} ${resultText(ratio)}·${b} (${ratio.sign() > 0 ? 'mismo sentido' : 'sentidos opuestos'}).`,
      joined(u, '\\parallel', v),
      inSpace
        ? 'Son paralelos porque su producto vectorial es el vector nulo.'
        : 'Son paralelos porque u₁v₂ − u₂v₁ = 0 (sus componentes son proporcionales).',
    )
  }
  // Both vectors are known to be non-null here, so a zero dot product does mean a right angle.
  if (p.isZero()) {
    return verdict(
      `${a} ⟂ ${b}: son perpendiculares (ortogonales).`,
      joined(u, '\\perp', v),
      'Son perpendiculares porque su producto escalar es 0.',
    )
  }
  // The angle text loses its leading θ and a following equals sign to fit the sentence: "θ = 45°"
  // becomes "45°".
  const angle = vectorAngle(u, v, unit)
  return verdict(
    `Ni paralelos ni perpendiculares: forman un ángulo de ${angle.text.replace(/^θ (= )?/, '')}.`,
    angle.tex,
    'Paralelos: producto vectorial nulo. Perpendiculares: producto escalar nulo. Aquí no pasa ninguna de las dos cosas.',
  )
}

export function dependenceTest(vectors: readonly NamedVector[]): OperationResult {
  if (!vectors.length) throw new VectorError('Elige al menos un vector.')
  // The first vector is compared with itself as well, which changes nothing; a list of one passes.
  requireSameDimension(vectors[0]!, ...vectors)
  const names = vectors.map(({ name }) => name).join(', ')
  // The arrays come fresh from each call, so the relation and its note can be pushed onto them
  // below.
  const { independent, steps, notes = [] } = decideDependence(vectors, names)
  const relation = independent ? undefined : dependenceCoefficients(vectors.map(({ c }) => c))
  if (relation) {
    // Each factor is paired with its vector before the zeros are dropped, since the indexes no
    // longer match afterwards.
    const terms = relation.map((k, i) => ({ k, of: vectors[i]! })).filter(({ k }) => !k.isZero())
    steps.push(
      { t: 'Una relación de dependencia (combinación no trivial que da el vector nulo):' },
      { tex: `${combinationTex(terms)} = \\vec{0}` },
    )
    // At least one factor is not zero, so there is a last term. If it was the only one, the
    // relation is just a multiple of a null vector and nothing can be solved for.
    const last = terms.pop()!
    if (terms.length) {
      // Solves the relation for its last vector. From 2u − v = 0 the last factor is −1, so u gets
      // −(2 / −1) = 2 and the step reads v = 2u.
      const others = terms.map(({ k, of }) => ({ k: k.div(last.k).neg(), of }))
      steps.push({ tex: `${vectorSymbolTex(last.of)} = ${combinationTex(others)}` })
      notes.push(`${last.of.name} se escribe como combinación lineal de los demás.`)
    }
  }
  return {
    title: 'Dependencia lineal',
    steps,
    notes,
    tex: independent ? '\\text{independientes}' : '\\text{dependientes}',
    text: `${names}: linealmente ${independent ? 'INDEPENDIENTES' : 'DEPENDIENTES'}.`,
    extra: { independent },
  }
}

/** Factors, not all 0, with which the vectors add up to the null vector; nothing when there are none. */
function dependenceCoefficients(vectors: readonly Components[]): SurdNumber[] | undefined {
  // The vectors become the columns of the matrix, one row per axis, so a column without a pivot is
  // a vector that depends on the ones before it.
  const { R, pivots } = reducedRowEchelon(vectors[0]!.map((_, axis) => vectors.map((c) => c[axis]!)))
  const free = vectors.findIndex((_, column) => !pivots.includes(column))
  if (free < 0) return undefined
  // The free vector takes 1, and a pivot vector takes minus the entry of its row in the free
  // column. For u = (1, 2) and v = (2, 4) the reduced rows are (1, 2) and (0, 0), which gives (−2,
  // 1), normalized to (2, −1). Further free columns have no pivot row and fall to 0.
  return normalizeRelation(
    vectors.map((_, column) => (column === free ? ONE : (R[pivots.indexOf(column)]?.[free]?.neg() ?? ZERO))),
  )
}

/**
 * The order of the cases matters: each one relies on the earlier ones having returned. Null
 * vectors go first, then too many vectors, a single one, a pair in space, and last as many vectors
 * as dimensions.
 */
function decideDependence(
  vectors: readonly NamedVector[],
  names: string,
): { independent: boolean; steps: Step[]; notes?: string[] } {
  const [n, d] = [vectors.length, vectors[0]!.c.length]
  const space = d === 2 ? 'ℝ²' : 'ℝ³'
  const because = (independent: boolean, t: string, ...before: Step[]) => ({
    independent,
    steps: [...before, { t }],
  })
  const zero = vectors.find(({ c }) => isNull(c))?.name
  if (zero)
    return because(false, `${zero} es el vector nulo: 1·${zero} = 0 ya es una combinación no trivial.`)
  if (n > d)
    return because(false, `Son ${n} vectores en ${space}: como mucho puede haber ${d} independientes.`)
  if (n === 1) return because(true, 'Un solo vector no nulo es linealmente independiente.')
  if (n < d) {
    // With one vector already handled and dimensions of 2 or 3, fewer vectors than dimensions can
    // only mean two vectors in space.
    const [u, v] = vectors as [NamedVector, NamedVector]
    return isNull(cross(u.c, v.c))
      ? because(false, 'El producto vectorial es nulo: son paralelos, luego dependientes.', crossStep(u, v))
      : because(
          true,
          'El producto vectorial no es nulo: no son paralelos, son independientes (generan un plano).',
          crossStep(u, v),
        )
  }
  // The count equals the dimension from here on, so the rows form a square matrix and have a
  // determinant.
  const rows = vectors.map(({ c }) => c)
  const determinant = determinantOfRows(rows)
  const step = { tex: `\\det = ${determinantTex(rows)} ${equalTo(determinant)}` }
  if (!determinant.isZero())
    return because(true, `El determinante no es 0: ${names} forman una BASE de ${space}.`, step)
  const note =
    d === 3
      ? 'Tres vectores dependientes de ℝ³ son coplanares: caben en un mismo plano.'
      : 'Dos vectores dependientes del plano son paralelos.'
  return { ...because(false, 'El determinante es 0: son dependientes.', step), notes: [note] }
}

const crossStep = (u: NamedVector, v: NamedVector) => ({
  tex: `${joined(u, '\\times', v)} ${resultTex(cross(u.c, v.c))}`,
})

const combinationTex = (terms: readonly { k: SurdNumber; of: NamedVector }[]) =>
  terms
    .map(({ k, of }, i) => {
      // The first term shows a sign only when it is negative. Factors 2 and −1 on u and v give 2u
      // - v, with the factor 1 left out.
      const sign = k.sign() < 0 ? '- ' : i ? '+ ' : ''
      return sign + (k.abs().eq(1) ? '' : factorTex(k.abs())) + vectorSymbolTex(of)
    })
    .join(' ')

function reducedRowEchelon(rows: readonly Components[]) {
  // Copies the outer array, because the swap below writes into it; the rows themselves are
  // replaced, not changed.
  let R = [...rows]
  const pivots: number[] = []
  for (const column of rows[0]!.keys()) {
    const top = pivots.length
    // Rows above top already hold a pivot. When none from top down has an entry in this column,
    // the column stays free and the next one is tried for the same row.
    const found = R.findIndex((row, i) => i >= top && !row[column]!.isZero())
    if (found < 0) continue
    const pivotRow = over(R[found]!, R[found]![column]!)
    // Swaps the two rows in halves: the old top row moves here, and the map below puts the scaled
    // pivot row in its place.
    R[found] = R[top]!
    // Clears the column above the pivot as well as below it, which lets the coefficients be read
    // straight from the rows.
    R = R.map((row, i) => (i === top ? pivotRow : minus(row, times(row[column]!, pivotRow))))
    pivots.push(column)
  }
  return { R, pivots }
}

/** Rationals become whole numbers, the first of them positive. One entry is 1, so they share no factor. */
function normalizeRelation(factors: SurdNumber[]): SurdNumber[] {
  // A relation with an irrational factor is returned as it came, with the 1 of its free vector.
  if (!factors.every((k) => k.rational)) return factors
  const multiple = commonDenominator(factors.map(({ q }) => q!))
  // Factors −1/2, −2/3 and 1 have the common denominator 6 and a negative first entry, so
  // multiplying by −6 gives 3, 4 and −6.
  return times(SurdNumber.from(multiple).mul(factors.find((k) => !k.isZero())!.sign()), factors)
}
