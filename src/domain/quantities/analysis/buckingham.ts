/*
 * Finds the products of powers of given variables that have no dimension, by solving a linear
 * system in exact fractions. The units become the columns of a matrix of exponents, which is
 * reduced with the dependent variable in the last column. Each column without a pivot then yields
 * one group, scaled to whole exponents and written as text and LaTeX. With a single group that
 * holds the dependent variable, the law for it is solved as well.
 */
import { gcd } from '../../../engines/exact/divisors.ts'
import { ExactFraction } from '../../../engines/exact/fraction.ts'
import { ANGLE, BASE_DIMENSIONS, rationalApprox, superscriptNumber } from '../dimensions.ts'
import { parseUnit } from '../units/unit.ts'
import { prettyVariableName, variableNameLatex } from './variable-names.ts'

export interface DimensionalVariable {
  name: string
  unit: string
}

/** A product of powers of the variables that has no dimension. */
interface PiGroup {
  /**
   * Holds every variable, with 0 for those that take no part, in the order they were given.
   */
  exponents: Record<string, number>
  text: string
  latex: string
}

export interface BuckinghamResult {
  ok: true
  n: number
  rank: number
  /**
   * The number of groups, which is n − rank.
   */
  k: number
  /** The base dimensions of the matrix rows; the plane angle is never one. */
  dims: string[]
  /** A row for each of `dims`, a column for each variable. */
  matrix: number[][]
  /** The variables that every group may hold. */
  repeating: string[]
  groups: PiGroup[]
  /** The law that the groups imply: "T = C · L^(1/2) · g^(-1/2)". */
  relation: string
  message: string
}

/** The Π groups of some variables, exactly. Throws a Spanish sentence when they allow none to be looked for. */
export function buckinghamPi(
  variables: readonly (DimensionalVariable | readonly [name: string, unit: string])[],
  { dependent }: { dependent?: string } = {},
): BuckinghamResult {
  const known = variables.map((entry) => ('name' in entry ? entry : { name: entry[0], unit: entry[1] }))
  const names = known.map(({ name }) => name)
  if (names.length < 2) throw new Error('Hacen falta al menos dos variables.')
  // Exponents are stored by name, so two variables of the same name would collapse into one.
  if (new Set(names).size < names.length) throw new Error('Hay variables con el mismo nombre.')
  const dims = known.map(dimensionOf)
  const solved = dependent !== undefined && names.includes(dependent) ? dependent : names[0]!

  // A dimension that no variable has would give a row of zeros. When all variables are
  // dimensionless no row is left, there are no pivots, and each variable is a group by itself.
  const rows = BASE_DIMENSIONS.map((_, i) => i).filter(
    (i) => i !== ANGLE && dims.some((dim) => Math.abs(dim[i] ?? 0) > 1e-9),
  )
  const matrix = rows.map((i) => dims.map((dim) => dim[i] ?? 0))
  // The dependent variable goes last, so that it is solved for and not repeated.
  const columns = names
    .map((_, j) => j)
    .sort((a, b) => Number(names[a] === solved) - Number(names[b] === solved))
  const { reduced, pivots } = rationalRref(matrix.map((row) => columns.map((j) => exactly(row[j]!))))

  const groups = columns
    .map((_, free) => free)
    .filter((free) => !pivots.includes(free))
    .map((free) => {
      // Each group sets its own free variable to 1 and the other free ones to 0; the reduced rows
      // then give the pivots' exponents with the sign changed. For a pendulum with T free, L gets
      // −1/2 and g gets 1/2.
      const vector = columns.map((_, j) => new ExactFraction(j === free ? 1 : 0))
      pivots.forEach((pivot, row) => {
        vector[pivot] = reduced[row]![free]!.neg()
      })
      // These follow the order of `columns`, and have to be put back in the order of `names`
      // before they are written.
      const whole = smallestIntegers(vector)
      return piGroup(
        names,
        names.map((_, j) => whole[columns.indexOf(j)]!),
      )
    })
    .sort((a, b) => Number(!a.exponents[solved]) - Number(!b.exponents[solved]))

  return {
    ok: true,
    n: names.length,
    rank: pivots.length,
    k: groups.length,
    dims: rows.map((i) => BASE_DIMENSIONS[i]!.symbol),
    matrix,
    repeating: pivots.map((pivot) => names[columns[pivot]!]!),
    groups,
    relation: relationOf(groups, solved),
    message: groups.length
      ? `${names.length} variables, rango ${pivots.length} → ${groups.length} ${groups.length === 1 ? 'grupo adimensional' : 'grupos adimensionales'}.`
      : 'Las variables son dimensionalmente independientes: no se forma ningún grupo adimensional.',
  }
}

function dimensionOf({ name, unit }: DimensionalVariable) {
  try {
    return parseUnit(unit).dim
  } catch (error) {
    throw new Error(`Unidad de «${name}»: ${(error as Error).message}`)
  }
}

function exactly(x: number): ExactFraction {
  const fraction = rationalApprox(x)
  // Floating-point remainders would make the test for zero in the elimination unreliable, so an
  // exponent without a fraction is refused.
  if (!fraction) throw new Error(`Exponente dimensional no racional: ${x}`)
  return new ExactFraction(...fraction)
}

/** Gauss-Jordan elimination: the reduced rows and the pivot's column of each. */
function rationalRref(matrix: ExactFraction[][]): { reduced: ExactFraction[][]; pivots: number[] } {
  const reduced = matrix.map((row) => [...row])
  const pivots: number[] = []
  for (let column = 0; column < (reduced[0]?.length ?? 0) && pivots.length < reduced.length; column++) {
    const top = pivots.length
    const found = reduced.findIndex((row, i) => i >= top && row[column]!.n !== 0n)
    if (found === -1) continue
    // The inner splice runs first: it takes the found row out, and the outer one puts it back at
    // the top of those not yet used.
    reduced.splice(top, 0, ...reduced.splice(found, 1))
    const pivot = reduced[top]!.map((x) => x.div(reduced[top]![column]!))
    reduced.forEach((row, i) => {
      // Rows above the pivot are cleared as well as those below, so that each pivot can be read
      // off without substituting back.
      reduced[i] = i === top ? pivot : row.map((x, j) => x.sub(row[column]!.mul(pivot[j]!)))
    })
    pivots.push(column)
  }
  return { reduced, pivots }
}

/** The same proportions in whole numbers without a common factor. */
function smallestIntegers(vector: ExactFraction[]): number[] {
  const denominator = vector.map(({ d }) => Number(d)).reduce((a, b) => (a * b) / gcd(a, b), 1)
  const whole = vector.map(({ n, d }) => (Number(n) * denominator) / Number(d))
  const common = whole.reduce(gcd, 0) || 1
  // The pendulum's −1/2, 1/2, 0, 1 become −1, 1, 0, 2. The final `|| 0` turns a −0 into 0.
  return whole.map((x) => x / common || 0)
}

function piGroup(names: string[], exponents: number[]): PiGroup {
  const write = (sign: number, power: (name: string, exponent: number) => string) =>
    names.flatMap((name, j) => (exponents[j]! * sign > 0 ? [power(name, Math.abs(exponents[j]!))] : []))
  const plain = (name: string, n: number) => prettyVariableName(name) + (n === 1 ? '' : superscriptNumber(n))
  const typeset = (name: string, n: number) => variableNameLatex(name) + (n === 1 ? '' : `^{${n}}`)

  const above = write(1, plain).join('·') || '1'
  const below = write(-1, plain)
  const aboveLatex = write(1, typeset).join('\\,') || '1'
  const belowLatex = write(-1, typeset).join('\\,')
  return {
    exponents: Object.fromEntries(names.map((name, j) => [name, exponents[j]!])),
    text: above + (below.length > 1 ? `/(${below.join('·')})` : below.map((piece) => `/${piece}`).join('')),
    latex: belowLatex ? `\\frac{${aboveLatex}}{${belowLatex}}` : aboveLatex,
  }
}

function relationOf(groups: PiGroup[], solved: string): string {
  if (groups.length > 1) {
    const others = groups.slice(1).map((_, i) => `Π${i < 8 ? '₂₃₄₅₆₇₈₉'[i] : i + 2}`)
    return `Π₁ = f(${others.join(', ')})`
  }
  const exponents = groups[0]?.exponents ?? {}
  const own = exponents[solved]
  // Without the dependent variable in the only group, or without groups, there is nothing to solve
  // for.
  if (!own) return ''
  // Taking the root of the group moves the others across: in T²·g/L, g gets −1/2 and L gets 1/2.
  const terms = Object.entries(exponents)
    .filter(([name, exponent]) => exponent && name !== solved)
    .map(([name, exponent]) => prettyVariableName(name) + powerText(-exponent / own))
  return `${prettyVariableName(solved)} = C · ${terms.join(' · ') || '1'}`
}

function powerText(x: number): string {
  if (x === 1) return ''
  const [p, q] = rationalApprox(x) ?? [x, 1]
  return q === 1 ? `^${x}` : `^(${p}/${q})`
}
