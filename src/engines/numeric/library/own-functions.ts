/*
 * Builds a table of statistics, vector, matrix and counting functions around one `math` instance.
 * Sums, products and quotients look up the library's operation by name, so fractions and long
 * decimals keep their kind on the way. Arguments first pass through small helpers: `data` flattens
 * numbers and matrices into one list and refuses an empty one, while `rowsOf` sees a vector as a
 * column. Counting goes through big integers, and the table's functions through doubles. The
 * object is put together at the end, where a later entry replaces an earlier one of the same name.
 */
import type { BigNumber, MathJsInstance } from 'mathjs'
import { complex } from '../../complex/number.ts'
import { calculatorReading } from '../../exact/evaluate.ts'
import { functionNamed, functionsWith } from '../../functions.ts'
import { countingLetterNames } from '../../tree/names.ts'

/** Functions by name, for code that chooses one at run time. */
export type Functions = Record<string, (...values: unknown[]) => unknown>

/**
 * Functions that the expression library lacks, or that are much smaller here than there. They work on every kind of
 * number that `math` knows, so exact arguments give exact results.
 */
export function createOwnFunctions(math: MathJsInstance): Functions {
  const library = math as unknown as Functions
  const entries = (list: unknown): unknown[] =>
    math.isMatrix(list) ? (list.toArray() as unknown[]).flat() : Array.isArray(list) ? list.flat() : [list]
  // There is no starting value, so a single value comes back as it is and an empty list throws;
  // `data` rules that out for the statistics.
  const reduce = (name: string, values: unknown[]) =>
    values.reduce((all, value) => library[name]!(all, value))
  const sum = (values: unknown[]) => reduce('add', values)
  const half = (value: unknown) => library.divide!(value, 2)
  // The absolute value comes first so that a complex number gives its squared modulus: 3+4i gives
  // 25.
  const squared = (value: unknown) => library.pow!(library.abs!(value), 2)

  // A vector becomes rows of one entry, as if it were a column, and what is not a matrix gives no
  // rows at all.
  function rowsOf(matrix: unknown): unknown[][] {
    const rows = math.isMatrix(matrix) ? (matrix.toArray() as unknown[]) : []
    return rows.map((row) => (Array.isArray(row) ? row : [row]))
  }

  /** A list of data: every argument, or the entries of the only one. */
  function data(values: unknown[]): unknown[] {
    const all = values.flatMap(entries)
    if (!all.length) throw new Error('Faltan datos: escribe al menos un número.')
    return all
  }

  const mean = (...values: unknown[]) => library.divide!(sum(data(values)), data(values).length)

  // Divides by n − 1. For 2, 4 and 9 the mean is 5, the squares add up to 9 + 1 + 16 = 26, and the
  // result is 13.
  function variance(...values: unknown[]): unknown {
    const all = data(values)
    if (all.length < 2) throw new Error('La varianza de una muestra necesita al menos dos números.')
    const center = mean(...all)
    return library.divide!(sum(all.map((value) => squared(library.subtract!(value, center)))), all.length - 1)
  }

  function median(...values: unknown[]): unknown {
    // Doubles only decide the order; the entries keep their kind. `data` makes a new list, so
    // sorting it leaves the arguments alone.
    const sorted = data(values).sort((a, b) => Number(a) - Number(b))
    const middle = Math.floor(sorted.length / 2)
    return sorted.length % 2 ? sorted[middle] : half(library.add!(sorted[middle - 1], sorted[middle]))
  }

  // Gives every value that ties for the highest count, in order of first appearance: 1, 2, 2, 3, 3
  // gives [2, 3]. Values are counted as doubles, so 1/2 and 0.5 are the same one.
  function mode(...values: unknown[]): unknown {
    const counts = new Map<number, number>()
    for (const value of data(values)) counts.set(Number(value), (counts.get(Number(value)) ?? 0) + 1)
    const most = Math.max(...counts.values())
    return math.matrix([...counts].filter(([, count]) => count === most).map(([value]) => value))
  }

  function norm(vector: unknown): unknown {
    const rows = rowsOf(vector)
    // One row or one column still passes as a vector, and so does a plain number, which has no
    // rows.
    if (rows.length > 1 && (rows[0]?.length ?? 1) > 1) {
      throw new Error('La norma se calcula aquí de un vector; la de una matriz está en la app Matrices.')
    }
    return library.sqrt!(sum(entries(vector).map(squared)))
  }

  function cross(a: unknown, b: unknown): unknown {
    const [u, v] = [entries(a), entries(b)]
    if (u.length !== 3 || v.length !== 3)
      throw new Error(
        'El producto vectorial necesita dos vectores de 3 componentes: cross([1, 2, 3], [4, 5, 6]).',
      )
    // The index pairs go round in a cycle, which settles the signs: [1, 2, 3] by [4, 5, 6] gives
    // 2·6 − 3·5 = −3, then 6, then −3.
    const minor = (i: number, j: number) =>
      library.subtract!(library.multiply!(u[i], v[j]), library.multiply!(u[j], v[i]))
    return math.matrix([minor(1, 2), minor(2, 0), minor(0, 1)] as number[])
  }

  /** The scalar product of two vectors, written as rows or columns; a column by a row is their product as matrices. */
  function dot(a: unknown, b: unknown): unknown {
    const [left, right] = [rowsOf(a), rowsOf(b)]
    const isVector = (rows: unknown[][]) => rows.length === 1 || rows.every((row) => row.length === 1)
    if (!isVector(left) || !isVector(right)) return library.dot!(a, b)
    // `rowsOf` makes a plain vector look like a column, so the real size is asked: only a matrix
    // of two dimensions counts as a column here.
    const isColumnByRow = left.length > 1 && math.isMatrix(a) && a.size().length === 2 && right.length === 1
    return isColumnByRow ? library.multiply!(a, b) : library.dot!(entries(a), entries(b))
  }

  /** Halves go away from zero, for fractions too: −5/2 is −3. */
  function round(value: unknown, ...digits: unknown[]): unknown {
    if (math.isMatrix(value)) return value.map((entry: unknown) => round(entry, ...digits))
    // A negative fraction is rounded without its sign, which is put back afterwards: −5/2 becomes
    // 5/2, then 3, then −3.
    const isNegative = math.isFraction(value) && Number(value) < 0
    const minus = library.unaryMinus!
    return isNegative ? minus(library.round!(minus(value), ...digits)) : library.round!(value, ...digits)
  }

  function trace(matrix: unknown): unknown {
    const rows = rowsOf(matrix)
    if (!rows.length || rows.some((row) => row.length !== rows.length))
      throw new Error('La matriz debe ser cuadrada.')
    return sum(rows.map((row, i) => row[i]))
  }

  /** The rank by elimination, the largest pivot first; what is left of a dependent row is only rounding. */
  function rank(matrix: unknown): number {
    const rows = rowsOf(matrix)
    const size = (value: unknown) => Number(library.abs!(value))
    // The threshold grows with the largest entry and the longer side: a 3×3 matrix whose largest
    // entry is 9 ignores what is below 2.7e-11.
    const noise = Math.max(...rows.flat().map(size)) * 1e-12 * Math.max(rows.length, rows[0]?.length ?? 0)
    let found = 0
    for (let column = 0; column < (rows[0]?.length ?? 0) && found < rows.length; column++) {
      const below = rows.slice(found).sort((a, b) => size(b[column]) - size(a[column]))
      rows.splice(found, below.length, ...below)
      const pivot = rows[found]!
      // A column without a usable pivot is passed over, and the same row is tried on the next
      // column.
      if (size(pivot[column]) <= noise) continue
      for (const row of rows.slice(found + 1)) {
        // Taken before the loop below, which overwrites `row[column]`, the entry it depends on.
        const factor = library.divide!(row[column], pivot[column])
        pivot.forEach((value, j) => {
          row[j] = library.subtract!(row[j], library.multiply!(factor, value))
        })
      }
      found++
    }
    return found
  }

  const countingNames = ['nCr', 'nPr', 'catalan', 'multinomial', ...countingLetterNames]
  const counting = calculatorReading()
  const mostCountedDigits = 1000

  /** A counting function on whole numbers, its result of the same kind as its arguments. */
  function count(name: string, values: unknown[]): unknown {
    const { takes, digits, count } = counting.functionNamed(name)!
    if (values.length < takes[0]) throw new Error(`Too few arguments in function ${name}`)
    if (values.length > takes[1]) throw new Error(`Too many arguments in function ${name}`)
    const whole = values.map(Number)
    if (whole.some((n) => !Number.isSafeInteger(n) || n < 0)) {
      throw new Error(`«${name}» necesita números enteros, ninguno negativo.`)
    }
    // The estimate of the digits comes before the count, so a huge result is refused without being
    // computed. Written as a negation, the test also refuses NaN.
    if (!(digits(whole) <= mostCountedDigits))
      throw new Error(`El resultado de «${name}» es demasiado grande.`)
    const result = count(whole.map(BigInt), () => {})
    // The first argument alone decides the kind of the result.
    const like = values[0]
    if (math.isFraction(like)) return math.fraction(String(result))
    return math.isBigNumber(like)
      ? new (like.constructor as new (text: string) => BigNumber)(String(result))
      : Number(result)
  }

  /** A function of the table that the library lacks, in doubles. */
  function ofTable(name: string, ...values: unknown[]): unknown {
    const [x] = values
    if (math.isMatrix(x)) return x.map((entry: unknown) => ofTable(name, entry))
    const { real, complex: ofComplex } = functionNamed(name)!
    // NaN stands for "no real value": a complex argument, or a real one outside the function's
    // domain, goes on to the complex version if there is one.
    const value = values.some(math.isComplex) ? Number.NaN : real!(...values.map(Number))
    if (!Number.isNaN(value) || !ofComplex) return value
    const { re, im } = ofComplex(
      ...values.map((z) => (math.isComplex(z) ? complex(z.re, z.im) : complex(Number(z)))),
    )
    return math.complex(re, im)
  }
  // Only names that the library does not have are filled in from the table.
  const lacking = functionsWith(({ real }) => real).filter((name) => !library[name])

  return {
    ...Object.fromEntries(lacking.map((name) => [name, (...values: unknown[]) => ofTable(name, ...values)])),
    ln: (x) => library.log!(x),
    cis: (x) => library.exp!(library.multiply!(x, math.complex(0, 1))),
    sum: (...values) => sum(data(values)),
    prod: (...values) => reduce('multiply', data(values)),
    hypot: (...values) => library.sqrt!(sum(data(values).map(squared))),
    std: (...values) => library.sqrt!(variance(...values)),
    random: (low = 0, high = 1) => Number(low) + Math.random() * (Number(high) - Number(low)),
    // `high` itself is left out: randomInt(1, 7) gives 1 to 6.
    randomInt: (low, high) => Math.floor(Number(low) + Math.random() * (Number(high) - Number(low))),
    mean,
    variance,
    median,
    mode,
    norm,
    cross,
    dot,
    round,
    trace,
    rank,
    ...Object.fromEntries(countingNames.map((name) => [name, (...values: unknown[]) => count(name, values)])),
  }
}
