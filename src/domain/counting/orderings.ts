/*
 * Counts arrangements in a row or around a table, and double factorials, and writes the derivation
 * of each as LaTeX steps. Each count first reads its input through the bounded readers, so the
 * arithmetic after that works on checked bigints. The value comes from the exact engine, while the
 * formulas are built separately from the same numbers; a change to one has to be matched in the
 * other. `factorialSteps` serves plain factorials and permutations, `dividedFactorials` the counts
 * with repeated elements.
 */
import { doubleFactorial, factorial, multinomial, necklaces, variations } from '../../engines/exact/counts.ts'
import { gcdBig } from '../../engines/exact/divisors.ts'
import { COUNT_LIMITS, type ListInput, readCountInteger, readRepetitions, type WholeInput } from './inputs.ts'
import { fallingProduct, resultStep, shownNumber, step, type WholeCount } from './result.ts'

const max = COUNT_LIMITS.factorial

export function countFactorial(input: WholeInput): WholeCount {
  const n = readCountInteger(input, 'n', { max })
  return factorialSteps(
    n,
    `${n}!`,
    'El factorial multiplica todos los enteros desde n hasta 1: las formas de poner en fila n objetos distintos.',
  )
}

/** Orderings of different things in a row. */
export function countPermutations(input: WholeInput): WholeCount {
  const n = readCountInteger(input, 'n', { max })
  const label = `P_{${n}}`
  const count = factorialSteps(
    n,
    label,
    'Se ordenan TODOS los elementos (es V(n, n)): n opciones para el primer puesto, n − 1 para el segundo… hasta 1.',
  )
  const latexSubstituted = `${label} = ${n}! = ${fallingProduct(n, n)}`
  // Relies on `factorialSteps` placing the substitution second, and swaps it for one that also
  // shows n!. For n = 0 that place holds the convention 0! = 1, which must stay.
  if (n > 0n) count.steps[1] = step('Sustitución', latexSubstituted)
  return { ...count, latexFormula: 'P_n = n!', latexSubstituted }
}

/** Orderings of different things around a table, turned ones being the same. */
export function countCircular(input: WholeInput): WholeCount {
  // One element is the least that can sit around the table: n = 0 would ask for the factorial of
  // −1.
  const n = readCountInteger(input, 'n', { min: 1n, max })
  const value = factorial(n - 1n)
  const label = `PC_{${n}}`
  const latexSubstituted = `${label} = (${n}-1)! = ${n - 1n}!`
  const steps = [
    step(
      'Idea',
      'PC_n = \\frac{P_n}{n} = \\frac{n!}{n} = (n-1)!',
      'En una mesa redonda las n rotaciones de una misma disposición son la misma: se divide entre n. Equivale a fijar un elemento y ordenar los n − 1 restantes.',
    ),
    step('Sustitución', latexSubstituted),
  ]
  // For n = 1 and n = 2 the product would be a bare 1, so the step is left out. For n = 4 it reads
  // 3! = 3·2·1.
  if (n > 2n) steps.push(step('Producto', `${n - 1n}! = ${fallingProduct(n - 1n, n - 1n)}`))
  return {
    value,
    latexFormula: 'PC_n = (n-1)!',
    latexSubstituted,
    steps: [...steps, resultStep(label, value)],
  }
}

/**
 * Two ways of writing the same number. The choice affects the formula and the label on the left of
 * the equations, not the value or the steps' reasoning.
 */
const MULTISET_NOTATIONS = {
  P: {
    formula: 'P_n^{a,b,\\ldots} = \\frac{n!}{a!\\,b!\\cdots}',
    label: (n: bigint, counts: string) => `P_{${n}}^{${counts}}`,
  },
  multinomial: {
    formula: '\\binom{n}{k_1,k_2,\\ldots,k_m} = \\frac{n!}{k_1!\\,k_2!\\cdots k_m!}',
    label: (n: bigint, counts: string) => `\\binom{${n}}{${counts}}`,
  },
}

/** Orderings of things of which some are alike, given how often each occurs. */
export function countMultiset(
  input: ListInput,
  { notation = 'P' }: { notation?: keyof typeof MULTISET_NOTATIONS } = {},
): WholeCount {
  const counts = readRepetitions(input)
  const n = counts.reduce((sum, count) => sum + count, 0n)
  // Sorting works on a copy because the label and the formula keep the order the user typed. The
  // comparator must return a number, and differences of at most 10 000 convert exactly.
  const largest = counts.toSorted((a, b) => Number(b - a))[0]!
  // Takes out one occurrence only: for 4, 4, 2, 1 the other groups are 4, 2, 1.
  const others = counts.toSpliced(counts.indexOf(largest), 1)
  const value = multinomial(counts)
  const label = MULTISET_NOTATIONS[notation].label(n, counts.join(','))
  const latexSubstituted = `${label} = ${dividedFactorials(n, counts)}`
  const steps = [
    step(
      'Total de elementos',
      `n = ${counts.join(' + ')} = ${n}`,
      'n es la suma de las repeticiones: todos los elementos se colocan.',
    ),
    step(
      'Sustitución',
      latexSubstituted,
      'Al intercambiar entre sí elementos iguales se obtiene la misma ordenación; por eso se divide n! entre las a! permutaciones internas de cada grupo repetido.',
    ),
  ]
  // Cancelling 1! would change nothing, so this needs a real repetition. For 4, 4, 2, 1, n is 11
  // and 4! cancels, leaving the 7 factors from 11 down to 5 over 4!·2!·1!. With a single group
  // nothing remains below and a 1 is written.
  if (largest > 1n) {
    const below = others.map((count) => `${count}!`).join('\\cdot ') || '1'
    steps.push(
      step(
        'Cancelación',
        `\\frac{${n}!}{${largest}!\\cdot ${below}} = \\frac{${fallingProduct(n, n - largest)}}{${below}}`,
        `Se cancela el factorial mayor (${largest}!), contenido en ${n}!: arriba quedan ${n - largest} factores.`,
      ),
    )
  }
  if (others.length) {
    // Continuing 4, 4, 2, 1: below is 24·2·1 = 48, above is 11!/4! = 1 663 200, and their quotient
    // is 34 650, the value in the result step.
    const below = others.reduce((product, count) => product * factorial(count), 1n)
    const above = variations(n, n - largest)
    steps.push(step('Numerador y denominador', `= \\frac{${shownNumber(above)}}{${shownNumber(below)}}`))
  }
  return {
    value,
    latexFormula: MULTISET_NOTATIONS[notation].formula,
    latexSubstituted,
    steps: [...steps, resultStep(label, value)],
  }
}

/** The same around a table: necklaces that may be turned but not flipped. */
export function countNecklaces(input: ListInput): WholeCount {
  const counts = readRepetitions(input)
  const n = counts.reduce((sum, count) => sum + count, 0n)
  const value = necklaces(counts)
  // Folding without a start value is possible because `readRepetitions` refuses an empty list. A
  // single group is its own common divisor.
  const common = counts.reduce(gcdBig)
  const divisors = Array.from({ length: Number(common) }, (_, i) => BigInt(i + 1)).filter(
    (d) => common % d === 0n,
  )
  const written = counts.join(',')
  const label = `PCR_{${n}}^{${written}}`
  // One term per common divisor. For 4, 2 the divisors are 1 and 2, giving φ(1)·6!/(4! 2!) = 15
  // and φ(2)·3!/(2! 1!) = 3, so the count is (15 + 3)/6 = 3. The divisions leave no remainder,
  // since d divides every repetition and hence n.
  const terms = divisors.map((d) => {
    const parts = counts.map((count) => count / d)
    return `\\varphi(${d})\\cdot${dividedFactorials(n / d, parts)}`
  })
  const latexFormula =
    'PCR_n^{a,b,\\ldots} = \\frac{1}{n}\\sum_{d\\mid \\mathrm{mcd}(a,b,\\ldots)}\\varphi(d)\\,\\frac{(n/d)!}{(a/d)!\\,(b/d)!\\cdots}'
  const latexSubstituted = `${label} = \\frac{1}{${n}}\\left(${terms.join(' + ')}\\right)`
  return {
    value,
    latexFormula,
    latexSubstituted,
    steps: [
      step(
        'Idea (lema de Burnside)',
        latexFormula,
        'Se promedian, sobre las n rotaciones, las ordenaciones que cada rotación deja iguales. Solo aportan las rotaciones cuyo orden d divide a todas las repeticiones.',
      ),
      step(
        'Divisores comunes',
        `\\mathrm{mcd}(${written}) = ${common}`,
        common === 1n
          ? 'Con mcd 1 solo cuenta la rotación nula: el resultado es P_n^{a,b,…}/n.'
          : 'Cada divisor d aporta φ(d) rotaciones que dejan fijas las ordenaciones formadas por bloques repetidos.',
      ),
      step('Sustitución', latexSubstituted),
      resultStep(label, value),
    ],
  }
}

/** n·(n − 2)·(n − 4)… */
export function countDoubleFactorial(input: WholeInput): WholeCount {
  const n = readCountInteger(input, 'n', { min: -1n, max })
  // −1 is admitted for the convention (−1)!! = 1 and computed as 0!!, which has the same value.
  const value = doubleFactorial(n > 0n ? n : 0n)
  // Half of n, rounded up, is the number of factors: 7 gives 7, 5, 3, 1 and 6 gives 6, 4, 2. From
  // n = 17 on there are more than eight, and the display keeps the first three and the last.
  const factors = Array.from({ length: Number(n > 0n ? (n + 1n) / 2n : 0n) }, (_, i) => n - 2n * BigInt(i))
  const shown = factors.length > 8 ? [...factors.slice(0, 3), '\\ldots', factors.at(-1)] : factors
  const latexFormula = 'n!! = n\\cdot(n-2)\\cdot(n-4)\\cdots'
  const label = n < 0n ? `(${n})!!` : `${n}!!`
  // For 0 and −1 the list of factors is empty, so the 1 has to be written explicitly.
  const latexSubstituted = `${label} = ${n <= 1n ? '1' : shown.join(' \\cdot ')}`
  return {
    value,
    latexFormula,
    latexSubstituted,
    steps: [
      step(
        'Definición',
        latexFormula,
        'Se multiplican los enteros de la misma paridad que n, bajando de 2 en 2 (termina en 1 si n es impar, en 2 si es par). Por convenio 0!! = (−1)!! = 1.',
      ),
      step('Sustitución', latexSubstituted),
      resultStep(label, value),
    ],
  }
}

/**
 * Always returns three steps: definition, then substitution or the convention for 0, then result.
 * `countPermutations` depends on that order.
 */
function factorialSteps(n: bigint, label: string, why: string): WholeCount {
  const value = factorial(n)
  const latexSubstituted = `${label} = ${fallingProduct(n, n)}`
  return {
    value,
    latexFormula: 'n! = n\\cdot(n-1)\\cdot(n-2)\\cdots 2\\cdot 1',
    latexSubstituted,
    steps: [
      step('Definición', 'n! = n\\cdot(n-1)\\cdots 2\\cdot 1', why),
      n === 0n
        ? step(
            'Convenio',
            '0! = 1',
            'Hay una sola forma de ordenar cero objetos: no hacer nada. Además así funcionan las fórmulas (n!/n! = 1).',
          )
        : step('Sustitución', latexSubstituted),
      resultStep(label, value),
    ],
  }
}

function dividedFactorials(n: bigint, counts: bigint[]) {
  return `\\frac{${n}!}{${counts.map((count) => `${count}!`).join('\\,')}}`
}
