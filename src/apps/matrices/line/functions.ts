/*
 * Resolves the words a line may call and holds the table of matrix functions behind them.
 * `functionNamed` turns a written word into one name and says whether it belongs to the matrix
 * table or to the shared number functions; the matrix table is tried first. Matrix entries carry
 * their argument counts and a function over values already computed, while `numberFunction` takes
 * its arguments as texts and returns an exact fraction where it can justify one. `scalarFor` and
 * `matrixFor` narrow a value to its kind or throw the sentence to show.
 */
import { ExactFraction, type Scalar, sqrtFraction } from '../../../engines/exact/fraction.ts'
import { functionsWith, NUMBER_FUNCTIONS } from '../../../engines/functions.ts'
import { adjugateMatrix, cofactorMatrix, minorsMatrix } from '../algebra/determinants.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { matrixNorm } from '../algebra/norms.ts'
import { parseCell } from '../algebra/polynomial.ts'
import { rowReduce } from '../algebra/row-reduction.ts'
import { readCell } from '../library/operand.ts'

export type LineValue = FieldMatrix | Scalar

/**
 * Both counts are inclusive. The `!` on the arguments below relies on the caller checking the
 * count before `apply` runs.
 */
type LineFunction = [least: number, most: number, apply: (args: LineValue[], name: string) => LineValue]

const ofMatrix = (apply: (A: FieldMatrix) => LineValue): LineFunction => [
  1,
  1,
  ([A], name) => apply(matrixFor(name, A!)),
]
const rank = ofMatrix((A) => new ExactFraction(A.rank()))

/**
 * The parser takes its list of callable names from these keys, so a new entry here becomes
 * readable in a line as well.
 */
export const matrixLineFunctions: Record<string, LineFunction> = {
  det: ofMatrix((A) => A.det()),
  inv: ofMatrix((A) => A.inverse()),
  tr: ofMatrix((A) => A.trace()),
  rango: rank,
  rank,
  adj: ofMatrix(adjugateMatrix),
  cof: ofMatrix(cofactorMatrix),
  menores: ofMatrix(minorsMatrix),
  rref: ofMatrix((A) => rowReduce(A, { mode: 'gj' }).result),
  transpose: ofMatrix((A) => A.T()),
  norm: [1, 2, ([A, p], name) => matrixNorm(matrixFor(name, A!), p && scalarFor('El orden p', p).toNumber())],
  kron: [2, 2, ([A, B]) => matrixFor('Kronecker', A!).kron(matrixFor('Kronecker', B!))],
  identidad: [1, 1, ([n]) => identityOf(scalarFor('El tamaño de la identidad', n!))],
}

/**
 * Keys must be lower case, because the word is lowered before the lookup, and each value must be a
 * key of the table above.
 */
const SYNONYMS: Record<string, string> = {
  determinante: 'det',
  inversa: 'inv',
  traza: 'tr',
  trace: 'tr',
  adjunta: 'adj',
  cofactores: 'cof',
  traspuesta: 'transpose',
  transpuesta: 'transpose',
  norma: 'norm',
  rg: 'rango',
}

/** The function that a word names, with the name that it goes by here. */
export function functionNamed(word: string): { name: string; of: 'matrices' | 'numbers' } | undefined {
  // RG(A) is R·G·A.
  const lower = word === 'RG' ? word : word.toLowerCase()
  const name = SYNONYMS[lower] ?? lower
  if (Object.hasOwn(matrixLineFunctions, name)) return { name, of: 'matrices' }
  // Number functions are matched as typed, so DET works for det but capitals are not forgiven
  // here.
  return Object.hasOwn(NUMBER_FUNCTIONS, word) ? { name: word, of: 'numbers' } : undefined
}

/** These give whole numbers from whole numbers, and then exactly. */
const ALGEBRAIC = new Set([...functionsWith(({ isExact }) => isExact), 'sqrt', 'cbrt', 'nthRoot'])
/** Beyond it, the root of a number that is no square may round to a whole one. */
const LARGEST_EXACT = 1e15

/** The value of a function of numbers that are given as texts: 5/2, 30°. */
export function numberFunction(name: string, args: readonly string[]): Scalar {
  const call = `${name}(${args.join('; ')})`
  const value = readCell(call)?.value
  // This turns NaN and infinities into an error, as for the square root of −4.
  if (!value || !Number.isFinite(value.toNumber())) throw new Error(`${call} no es un número real.`)
  const exact = args.map(parseCell)
  // The root is coef·√rad, so it is exact only when rad is 1: √(9/4) gives 3/2, while √2 keeps the
  // approximate value.
  if (name === 'sqrt' && exact[0]) {
    const { coef, rad } = sqrtFraction(exact[0])
    return rad === 1n ? coef : value
  }
  // An argument that `parseCell` cannot give as a number makes this false, and the approximate
  // value is returned.
  const isWhole = exact.every((x) => x?.isInt() && x.abs().cmp(LARGEST_EXACT) < 0)
  return isWhole && ALGEBRAIC.has(name) && Number.isSafeInteger(value.toNumber())
    ? ExactFraction.from(value.toNumber())
    : value
}

function identityOf(n: Scalar): FieldMatrix {
  if (!n.isInt() || n.sign() < 1) throw new Error('El tamaño de la identidad debe ser un entero positivo.')
  return FieldMatrix.identity(Math.round(n.toNumber()))
}

export function scalarFor(role: string, value: LineValue): Scalar {
  if (value instanceof FieldMatrix) throw new Error(`${role} debe ser un número, no una matriz.`)
  return value
}

export function matrixFor(role: string, value: LineValue): FieldMatrix {
  if (!(value instanceof FieldMatrix)) throw new Error(`${role} necesita una matriz, no un número.`)
  return value
}
