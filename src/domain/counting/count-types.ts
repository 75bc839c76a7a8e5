/*
 * Holds the table of everything that can be counted and runs a count by its id. Each row pairs
 * what a form needs to show with a small adapter that picks its fields and hands them to the
 * counting function. A caller passes an id and one loose bag of fields; the row is found, its
 * adapter called, and the result with value, formula and steps comes back unchanged. The ids in
 * the table also define the type of valid ids, so a new kind of count starts with a new row.
 */
import { CombinatoricsError } from '../../engines/exact/counts.ts'
import { countBinomial } from './binomial.ts'
import { type BoxFields, countBoxes } from './boxes.ts'
import type { ListInput, WholeInput } from './inputs.ts'
import {
  countCircular,
  countDoubleFactorial,
  countFactorial,
  countMultiset,
  countNecklaces,
  countPermutations,
} from './orderings.ts'
import type { CountResult } from './result.ts'
import {
  countCombinations,
  countCombinationsRep,
  countStages,
  countSubsets,
  countVariations,
  countVariationsRep,
} from './selections.ts'
import {
  countBell,
  countBlocks,
  countCatalan,
  countCycles,
  countDerangements,
  countPartitions,
  countPartitionsInto,
} from './special.ts'

/** What a count may need; each type reads its own fields. */
export interface CountFields extends BoxFields {
  /**
   * Several rows share this field with different meanings: the size of a set, an integer to be
   * split, or the number of objects.
   */
  n?: WholeInput
  /**
   * The length of a selection; kept apart from `k`, which counts blocks, cycles, parts or boxes.
   */
  r?: WholeInput
  k?: WholeInput
  /** How often each element occurs. */
  reps?: ListInput
  /** The options of each stage. */
  factors?: ListInput
  /** The top of a generalised binomial: "1/2", "-3", "0.5". */
  alpha?: string
}

/**
 * The shape that each row is checked against. The adapter takes the whole bag of fields, so rows
 * with different parameters can be called in the same way.
 */
interface CountTypeRow {
  id: string
  name: string
  notation: string
  /**
   * Names of fields in `CountFields`, so a misspelt parameter does not compile. It should agree
   * with what `count` destructures, which the compiler does not check.
   */
  params: readonly (keyof CountFields)[]
  /** Whether the order matters, and whether elements repeat; absent where the question has no meaning. */
  order?: boolean
  /**
   * Left out together with `order` in rows such as subsets or factorials; `undefined` there is
   * different from `false`.
   */
  repeat?: boolean
  /** Whether a listing can use the user's own elements. */
  items: boolean
  hint: string
  count(fields: CountFields): CountResult
}

/** Everything that can be counted, in menu order. */
export const COUNT_TYPES = [
  {
    id: 'V',
    name: 'Variaciones',
    notation: 'V_{n,r}',
    params: ['n', 'r'],
    order: true,
    repeat: false,
    items: true,
    hint: 'Presidente, secretario y tesorero entre 10 personas.',
    // For n = 10 and r = 3 this is 10 · 9 · 8 = 720.
    count: ({ n, r }) => countVariations(n, r),
  },
  {
    id: 'VR',
    name: 'Variaciones con repetición',
    notation: 'VR_{n,r}',
    params: ['n', 'r'],
    order: true,
    repeat: true,
    items: true,
    hint: 'Claves de 4 cifras con los dígitos 0–9.',
    // Here r may exceed n, as elements can be used again: 4 digits out of 10 give 10⁴ = 10000.
    count: ({ n, r }) => countVariationsRep(n, r),
  },
  {
    id: 'P',
    name: 'Permutaciones',
    notation: 'P_n',
    params: ['n'],
    order: true,
    repeat: false,
    items: true,
    hint: 'Formas de ordenar 5 libros en un estante.',
    count: ({ n }) => countPermutations(n),
  },
  {
    id: 'PC',
    name: 'Permutaciones circulares',
    notation: 'PC_n',
    params: ['n'],
    order: true,
    repeat: false,
    items: true,
    hint: 'Sentar 6 personas en una mesa redonda.',
    // Turning the table does not make a new seating, so 6 people give 5! = 120 and not 720.
    count: ({ n }) => countCircular(n),
  },
  {
    id: 'PR',
    name: 'Permutaciones con repetición',
    notation: 'P_n^{a,b,\\ldots}',
    params: ['reps'],
    order: true,
    repeat: true,
    items: true,
    hint: 'Anagramas de MISSISSIPPI (repeticiones 1, 4, 4, 2).',
    // The total length is the sum of the repetitions: 1, 4, 4, 2 give 11!/(1!·4!·4!·2!) = 34650.
    count: ({ reps }) => countMultiset(reps),
  },
  {
    id: 'PCR',
    name: 'Circulares con repetición',
    notation: 'PCR_n^{a,b,\\ldots}',
    params: ['reps'],
    order: true,
    repeat: true,
    items: true,
    hint: 'Collares con 3 cuentas rojas y 3 azules (girar no cambia).',
    // Orderings that differ by a turn count once: 3 and 3 beads have 20 orderings in a row but
    // only 4 around a circle.
    count: ({ reps }) => countNecklaces(reps),
  },
  {
    id: 'C',
    name: 'Combinaciones',
    notation: 'C_{n,r}',
    params: ['n', 'r'],
    order: false,
    repeat: false,
    items: true,
    hint: 'Manos de 5 cartas de una baraja de 52.',
    count: ({ n, r }) => countCombinations(n, r),
  },
  {
    id: 'CR',
    name: 'Combinaciones con repetición',
    notation: 'CR_{n,r}',
    params: ['n', 'r'],
    order: false,
    repeat: true,
    items: true,
    hint: '3 bolas de helado entre 5 sabores (se pueden repetir).',
    // For 5 flavours and 3 scoops this is C(7, 3) = 35.
    count: ({ n, r }) => countCombinationsRep(n, r),
  },
  {
    id: 'SUB',
    name: 'Subconjuntos',
    notation: '2^{n}',
    params: ['n'],
    items: true,
    hint: 'Ingredientes posibles de una pizza con 8 opciones.',
    count: ({ n }) => countSubsets(n),
  },
  {
    id: 'PROD',
    name: 'Principio del producto',
    notation: 'n_1\\cdot n_2\\cdots',
    params: ['factors'],
    items: false,
    hint: 'Placas con 3 letras y 3 cifras: 26^3, 10^3.',
    count: ({ factors }) => countStages(factors),
  },
  {
    id: 'binom',
    name: 'Binomial generalizado',
    notation: '\\binom{\\alpha}{k}',
    params: ['alpha', 'k'],
    items: false,
    hint: 'Coeficiente de x³ en (1 + x)^{1/2}: α = 1/2, k = 3.',
    // The one row here whose top may be a fraction; the result then can have a `null` value and
    // carry the exact number in `fraction`.
    count: ({ alpha, k }) => countBinomial(alpha, k),
  },
  {
    id: 'multi',
    name: 'Coeficiente multinomial',
    notation: '\\binom{n}{k_1,\\ldots,k_m}',
    params: ['reps'],
    items: false,
    hint: 'Repartir 10 tareas: 5 a Ana, 3 a Luis, 2 a Eva.',
    // The same count as `PR`, only written as a multinomial coefficient: 5, 3, 2 give
    // 10!/(5!·3!·2!) = 2520.
    count: ({ reps }) => countMultiset(reps, { notation: 'multinomial' }),
  },
  {
    id: 'fact',
    name: 'Factorial',
    notation: 'n!',
    params: ['n'],
    items: false,
    hint: '1000! tiene 2568 cifras.',
    count: ({ n }) => countFactorial(n),
  },
  {
    id: 'dfact',
    name: 'Doble factorial',
    notation: 'n!!',
    params: ['n'],
    items: false,
    hint: '7!! = 7·5·3·1.',
    count: ({ n }) => countDoubleFactorial(n),
  },
  {
    id: 'D',
    name: 'Desarreglos',
    notation: 'D_n = {!n}',
    params: ['n'],
    items: true,
    hint: 'Amigo secreto: nadie se regala a sí mismo.',
    count: ({ n }) => countDerangements(n),
  },
  {
    id: 'S1',
    name: 'Stirling de 1.ª especie',
    notation: '\\left[{n \\atop k}\\right]',
    params: ['n', 'k'],
    items: true,
    hint: 'Permutaciones de 5 con 2 ciclos.',
    count: ({ n, k }) => countCycles(n, k),
  },
  {
    id: 'S2',
    name: 'Stirling de 2.ª especie',
    notation: '\\left\\{{n \\atop k}\\right\\}',
    params: ['n', 'k'],
    items: true,
    hint: 'Repartir 10 alumnos en 3 grupos no vacíos.',
    count: ({ n, k }) => countBlocks(n, k),
  },
  {
    id: 'bell',
    name: 'Números de Bell',
    notation: 'B_n',
    params: ['n'],
    items: true,
    hint: 'Todas las formas de agrupar 5 objetos.',
    count: ({ n }) => countBell(n),
  },
  {
    id: 'cat',
    name: 'Números de Catalan',
    notation: 'C_n',
    params: ['n'],
    items: false,
    hint: 'Paréntesis bien emparejados con 4 pares.',
    count: ({ n }) => countCatalan(n),
  },
  {
    id: 'part',
    name: 'Particiones de un entero',
    notation: 'p(n)',
    params: ['n'],
    items: false,
    hint: 'p(100) = 190 569 292.',
    count: ({ n }) => countPartitions(n),
  },
  {
    id: 'partk',
    name: 'Particiones en k partes',
    notation: 'p(n,k)',
    params: ['n', 'k'],
    items: false,
    hint: 'Escribir 7 como suma de 3 enteros positivos.',
    count: ({ n, k }) => countPartitionsInto(n, k),
  },
  {
    id: 'boxes',
    name: 'Objetos en cajas',
    notation: 'n \\to k',
    params: ['n', 'k', 'boxes'],
    items: false,
    hint: '5 bolas distintas en 3 cajas distintas sin cajas vacías.',
    // Takes n and k out and passes the rest on, which is how `objects` and `rule` arrive although
    // `params` lists only `boxes`.
    count: ({ n, k, ...fields }) => countBoxes(n, k, fields),
  },
] as const satisfies readonly CountTypeRow[]

/**
 * The union of the literal ids. It needs both `as const`, which keeps the literals, and
 * `satisfies`, which checks the rows without widening them to `CountTypeRow`.
 */
export type CountTypeId = (typeof COUNT_TYPES)[number]['id']
/**
 * Gives every row the same view, with `order` and `repeat` optional, while the id stays one of the
 * known ones.
 */
export type CountType = CountTypeRow & { id: CountTypeId }

/**
 * Searches the rows instead of indexing an object, so an id such as `constructor` finds nothing
 * and gives `undefined`.
 */
export function countTypeById(id: string): CountType | undefined {
  return COUNT_TYPES.find((type) => type.id === id)
}

/** Counts, with the formula and the steps. What cannot be counted throws a `CombinatoricsError` that says why. */
export function countByType(id: string, fields: CountFields): CountResult {
  const type = countTypeById(id)
  if (!type) throw new CombinatoricsError(`Tipo de conteo desconocido: ${id}`)
  // The fields go on as they came; reading and checking them is left to the counting function.
  return type.count(fields)
}
