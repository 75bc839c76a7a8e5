/*
 * Counts selections with and without order or repetition, subsets, and the ways through a task in
 * stages, each with its derivation in LaTeX. Inputs are read and bounded first, then impossible or
 * oversized requests are refused before any large number is formed. Combinations with and without
 * repetition share `binomialCore`, which computes the value and the middle steps; the callers add
 * the opening substitution and the closing result under their own labels.
 */
import { CombinatoricsError, factorial, variations } from '../../engines/exact/counts.ts'
import { type ListInput, readCountInteger, readStages, type WholeInput } from './inputs.ts'
import { bigIntLatex } from './numbers.ts'
import { fallingProduct, resultStep, step, type WholeCount } from './result.ts'

/** Ordered selections without repetition. */
export function countVariations(nInput: WholeInput, rInput: WholeInput): WholeCount {
  const n = readCountInteger(nInput, 'n')
  const r = readCountInteger(rInput, 'r')
  // Refused before anything is computed, since n − r would be negative in the formulas below.
  if (r > n) {
    throw new CombinatoricsError(
      `En V(n, r) r no puede ser mayor que n (r = ${r} > n = ${n}): sin repetir no se pueden tomar más elementos de los que hay. ¿Querías variaciones con repetición VR?`,
    )
  }
  const value = variations(n, r)
  const rest = n - r
  const label = `V_{${n},${r}}`
  const latexSubstituted = `${label} = \\frac{${n}!}{(${n}-${r})!} = \\frac{${n}!}{${rest}!}`
  // The r factors that survive once (n − r)! cancels: for n = 10, r = 3 they are 10·9·8 = 720. For
  // r = 0 this is a bare 1, and the step for that case replaces the cancellation.
  const product = fallingProduct(n, r)
  return {
    value,
    latexFormula: 'V_{n,r} = \\frac{n!}{(n-r)!}',
    latexSubstituted,
    steps: [
      step(
        'Sustitución',
        latexSubstituted,
        'Importa el orden y no se repite: n opciones para el primer puesto, n − 1 para el segundo… y así hasta llenar los r puestos.',
      ),
      r === 0n
        ? step(
            'Caso r = 0',
            `V_{${n},0} = \\frac{${n}!}{${n}!} = 1`,
            'Solo hay una forma de no elegir nada: la selección vacía.',
          )
        : step(
            'Cancelación',
            `\\frac{${n}!}{${rest}!} = \\frac{${product}\\cdot\\cancel{${rest}!}}{\\cancel{${rest}!}} = ${product}`,
            `${rest}! está contenido en ${n}!, así que se simplifica sin calcular factoriales: quedan exactamente r = ${r} factores.`,
          ),
      resultStep(label, value),
    ],
  }
}

/**
 * Bound on the estimated length of a power, checked before the power is computed.
 */
const MOST_DIGITS = 200_000n

/** Ordered selections in which elements may repeat. */
export function countVariationsRep(nInput: WholeInput, rInput: WholeInput): WholeCount {
  const n = readCountInteger(nInput, 'n')
  const r = readCountInteger(rInput, 'r', { max: 100_000n })
  const latexFormula = 'VR_{n,r} = n^{r}'
  const label = `VR_{${n},${r}}`
  // With no elements and at least one place to fill, the derivation is a single step. The case n =
  // 0, r = 0 goes on to the general path, where 0n ** 0n is 1n: the one empty selection.
  if (n === 0n && r > 0n) {
    const power = `0^{${r}} = 0`
    return {
      value: 0n,
      latexFormula: 'VR_{n,r} = n^r',
      latexSubstituted: `${label} = ${power}`,
      steps: [step('Sin elementos', power, 'Sin elementos no se puede llenar ningún puesto.')],
    }
  }
  // A number of d digits is below 10^d, so its r-th power has at most r·d digits. That makes this
  // an upper bound that costs nothing to compute: 9999^50000 is estimated at 4·50 000 = 200 000
  // and passes, while an exponent of 50 001 is refused.
  if (r * BigInt(`${n}`.length) > MOST_DIGITS)
    throw new CombinatoricsError(`${n}^${r} es demasiado grande para calcularlo con todas sus cifras.`)
  const value = n ** r
  const latexSubstituted = `${label} = ${n}^{${r}}`
  const steps = [
    step(
      'Sustitución',
      latexSubstituted,
      'Importa el orden y se puede repetir: cada uno de los r puestos se llena con cualquiera de los n elementos (principio del producto).',
    ),
  ]
  // A single factor would repeat the power, and more than eight would make the line too long. For
  // n = 3, r = 4 it shows 3·3·3·3.
  if (r >= 2n && r <= 8n) {
    const factors = new Array(Number(r)).fill(n).join(' \\cdot ')
    steps.push(step('Producto', `${n}^{${r}} = ${factors}`))
  }
  return { value, latexFormula, latexSubstituted, steps: [...steps, resultStep(label, value)] }
}

/** Selections in which the order does not matter. */
export function countCombinations(nInput: WholeInput, rInput: WholeInput): WholeCount {
  const n = readCountInteger(nInput, 'n')
  const r = readCountInteger(rInput, 'r')
  if (r > n) {
    throw new CombinatoricsError(
      `En C(n, r) r no puede ser mayor que n (r = ${r} > n = ${n}): no hay grupos de ${r} elementos distintos entre ${n}. ¿Querías combinaciones con repetición CR?`,
    )
  }
  const binomial = `\\binom{${n}}{${r}}`
  const latexSubstituted = `${binomial} = \\frac{${n}!}{${r}!\\,(${n}-${r})!} = \\frac{${n}!}{${r}!\\,${n - r}!}`
  // `binomialCore` needs r ≤ n, which the check above has ensured.
  const { value, steps } = binomialCore(n, r, binomial)
  return {
    value,
    latexFormula: 'C_{n,r} = \\binom{n}{r} = \\frac{n!}{r!\\,(n-r)!}',
    latexSubstituted,
    steps: [
      step(
        'Sustitución',
        latexSubstituted,
        'No importa el orden: cada grupo de r elementos aparece r! veces entre las variaciones V(n, r), así que C(n, r) = V(n, r)/r!.',
      ),
      ...steps,
      resultStep(`C_{${n},${r}}`, value),
    ],
  }
}

/** Selections in which the order does not matter and elements may repeat. */
export function countCombinationsRep(nInput: WholeInput, rInput: WholeInput): WholeCount {
  // At least one kind is needed: with n = 0 the formula would contain the factorial of −1.
  const n = readCountInteger(nInput, 'n', { min: 1n })
  const r = readCountInteger(rInput, 'r')
  // Stars and bars turns the count into an ordinary binomial: n = 3, r = 4 gives top = 6 and C(6,
  // 4) = 15. Here top can reach 19 999, but the factorial `binomialCore` divides by is that of the
  // smaller part, at most 9 999.
  const top = n + r - 1n
  const binomial = `\\binom{${top}}{${r}}`
  const label = `CR_{${n},${r}}`
  const latexSubstituted = `${label} = \\binom{${n}+${r}-1}{${r}} = ${binomial} = \\frac{${top}!}{${r}!\\,${n - 1n}!}`
  const { value, steps } = binomialCore(top, r, binomial)
  return {
    value,
    latexFormula: 'CR_{n,r} = \\binom{n+r-1}{r} = \\frac{(n+r-1)!}{r!\\,(n-1)!}',
    latexSubstituted,
    steps: [
      step(
        'Sustitución',
        latexSubstituted,
        'Barras y estrellas: cada selección es una fila de r estrellas (lo elegido) y n − 1 barras (separan los tipos). Se elige qué r de las n + r − 1 posiciones son estrellas.',
      ),
      ...steps,
      resultStep(label, value),
    ],
  }
}

export function countSubsets(nInput: WholeInput): WholeCount {
  // The wider bound is affordable because 2^100 000 has only 30 103 digits, and the result step
  // shortens it for display.
  const n = readCountInteger(nInput, 'n', { max: 100_000n })
  const value = 2n ** n
  const label = `2^{${n}}`
  return {
    value,
    latexFormula: '|\\mathcal{P}(A)| = 2^{n} = \\sum_{k=0}^{n}\\binom{n}{k}',
    latexSubstituted: label,
    steps: [
      step(
        'Idea',
        '2\\cdot 2\\cdots 2 = 2^{n}',
        'Cada elemento decide por su cuenta si entra o no en el subconjunto: 2 opciones por elemento (principio del producto). Incluye el vacío y el conjunto completo.',
      ),
      step(
        'Por tamaños',
        '2^{n} = \\binom{n}{0} + \\binom{n}{1} + \\cdots + \\binom{n}{n}',
        'Es la suma de una fila del triángulo de Pascal.',
      ),
      resultStep(label, value),
    ],
  }
}

/** The ways through a task of several stages. */
export function countStages(input: ListInput): WholeCount {
  const { stages, written } = readStages(input)
  // Multiplies over single stages while the formula shows the pieces as typed: "26^3, 10^3"
  // multiplies six numbers to 17 576 000 but is written as two powers. A stage with 0 options is
  // accepted and makes the total 0.
  const value = stages.reduce((product, options) => product * options, 1n)
  const latexFormula = 'N = n_1\\cdot n_2\\cdots n_k'
  const latexSubstituted = `N = ${written.join(' \\cdot ')}`
  return {
    value,
    stages,
    latexFormula,
    latexSubstituted,
    steps: [
      step(
        'Principio del producto',
        latexFormula,
        'Si una tarea se hace en k etapas sucesivas e independientes, con n₁ formas la primera, n₂ la segunda…, el total es el producto.',
      ),
      step('Sustitución', latexSubstituted, `Hay ${stages.length} etapa(s).`),
      resultStep('N', value),
    ],
  }
}

/** C(top, bottom) by cancelling the larger factorial. */
function binomialCore(top: bigint, bottom: bigint, label: string) {
  // Requires bottom ≤ top, so that neither part is negative.
  const rest = top - bottom
  // By symmetry the smaller part decides how many factors are multiplied. C(10, 7) is worked out
  // as C(10, 3): 7! cancels and 10·9·8 = 720 is divided by 3! = 6, giving 120.
  const [small, large] = bottom < rest ? [bottom, rest] : [rest, bottom]
  const above = variations(top, small)
  const below = factorial(small)
  // Bigint division drops remainders, but there is none here: a product of `small` consecutive
  // integers is divisible by `small`!.
  const value = above / below
  // Reached for bottom = 0 and for bottom = top alike, where there are no factors to show.
  if (small === 0n) {
    const one = `${label} = \\frac{${top}!}{${top}!\\cdot 0!} = 1`
    const why = 'Hay una sola forma de no elegir nada (o de elegirlo todo).'
    return { value, steps: [step('Caso extremo', one, why)] }
  }
  const product = fallingProduct(top, small)
  const cancelled = `\\cancel{${large}!}`
  const steps = [
    step(
      'Cancelación',
      `\\frac{${top}!}{${small}!\\cdot${cancelled}} = \\frac{${product}\\cdot${cancelled}}{${small}!\\cdot${cancelled}} = \\frac{${product}}{${small}!}`,
      `Se cancela el factorial mayor, ${large}!, que está contenido en ${top}!: arriba quedan ${small} factores y abajo ${small}! (simetría: C(n, r) = C(n, n − r)).`,
    ),
  ]
  // With one factor the denominator is 1!, and the cancellation step already shows the number.
  if (small > 1n) {
    steps.push(step('Numerador y denominador', `= \\frac{${bigIntLatex(above)}}{${bigIntLatex(below)}}`))
  }
  return { value, steps }
}
