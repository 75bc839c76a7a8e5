/*
 * Builds the Jordan form of a matrix from its exact eigenvalues and block sizes. How much is
 * returned depends on the eigenvalues: the known blocks alone while a factor is unresolved, J in
 * LaTeX when all are known, and J with a verified P when they are all fractions. The blocks, the
 * diagonal of J and the columns of P follow the same order, that of `eigen` and its `sizes`, and A
 * = PJP⁻¹ depends on it.
 */
import { type ExactFraction, fractionOne, fractionZero } from '../../../engines/exact/fraction.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { nullSpaceBasis } from '../algebra/spaces.ts'
import { integerMultiple, type Vector } from '../algebra/vectors.ts'
import { exactEigen } from './spectrum.ts'

interface JordanBlock {
  latex: string
  size: number
  value?: ExactFraction
}

export interface JordanForm {
  blocks: JordanBlock[]
  /** The cells of J in LaTeX, when all blocks are known. */
  Jlatex?: string[][]
  /** A = PJP⁻¹, when the eigenvalues are fractions. */
  factors?: { J: FieldMatrix; P: FieldMatrix; check: boolean }
  message: string
}

export function jordanForm(A: FieldMatrix, { eigen, pending } = exactEigen(A)): JordanForm {
  const blocks = eigen.flatMap(({ latex, value, sizes }) => sizes.map((size) => ({ latex, value, size })))
  if (pending[0]) {
    const { f, sizes } = pending[0]
    const known = sizes ? ` (cada raíz aporta bloques de tamaño ${sizes.join(', ')})` : ''
    const message = `Hay un factor de grado ${f.length - 1} sin raíces racionales${known}: sus autovalores los calcula el CAS.`
    return { blocks, message }
  }
  const Jlatex = layOut(blocks, ({ latex }) => latex, '1', '0')
  if (blocks.some(({ value }) => !value)) {
    const message =
      'Estructura exacta; la matriz de paso tiene entradas irracionales o complejas (pídela al CAS).'
    return { blocks, Jlatex, message }
  }
  const J = new FieldMatrix(layOut(blocks, ({ value }) => value!, fractionOne, fractionZero))
  const P = FieldMatrix.fromCols(
    eigen.flatMap(({ value, sizes }) => jordanChains(A.shift(value!.neg()), sizes).flat()),
  )
  const message = blocks.every(({ size }) => size === 1)
    ? 'Todos los bloques son 1×1: la matriz es diagonalizable.'
    : 'Hay bloques de tamaño mayor que 1: la matriz NO es diagonalizable.'
  return { blocks, Jlatex, factors: { J, P, check: P.mul(J).mul(P.inverse()).eq(A) }, message }
}

/** For N = A − λI and each block size, largest first: N^(size − 1)·v, …, Nv, v, with the eigenvector first. */
function jordanChains(N: FieldMatrix, sizes: number[]): Vector[][] {
  const chains: Vector[][] = []
  for (const size of sizes) {
    const taken = [...nullSpaceBasis(N.pow(size - 1)), ...chains.map((chain) => chain[size - 1]!)]
    const top = nullSpaceBasis(N.pow(size)).find((v) => new FieldMatrix([...taken, v]).rank() > taken.length)!
    // Only the top is scaled, before the rest is derived from it. Scaling the vectors one by one
    // would break N·v = previous vector, and with it the ones of J.
    const chain = [integerMultiple(top)]
    while (chain.length < size) chain.unshift(N.mul(FieldMatrix.col(chain[0]!)).colAt(0))
    chains.push(chain)
  }
  return chains
}

function layOut<Cell>(
  blocks: JordanBlock[],
  eigenvalue: (block: JordanBlock) => Cell,
  one: Cell,
  zero: Cell,
) {
  // Rows of a block share one object, so `other === block` keeps a 1 from joining neighbouring
  // blocks that look alike.
  const owners = blocks.flatMap((block) => Array<JordanBlock>(block.size).fill(block))
  return owners.map((block, i) =>
    owners.map((other, j) => (i === j ? eigenvalue(block) : j === i + 1 && other === block ? one : zero)),
  )
}
