/*
 * Turns typed whole numbers into worked counting answers: a value, a general LaTeX formula, the
 * same formula with the numbers put in, and a list of steps with Spanish explanations. Input goes
 * through `readCountInteger` first, then an exact counting engine gives the value, and the text is
 * built around it. The printed formulas are explanation: the value is not worked out from them, so
 * a change to one does not carry over to the other. Nothing is shared between calls, and the
 * result step closes every list of steps.
 */
import {
  bellNumber,
  combinations,
  cycleArrangements,
  derangements,
  factorial,
  integerPartitions,
  setPartitions,
} from '../../engines/exact/counts.ts'
import { COUNT_LIMITS, readCountInteger, type WholeInput } from './inputs.ts'
import { bigIntLatex } from './numbers.ts'
import { resultStep, step, type WholeCount } from './result.ts'

/** Orderings in which nothing keeps its place. */
export function countDerangements(input: WholeInput): WholeCount {
  const n = readCountInteger(input, 'n', { max: COUNT_LIMITS.factorial })
  // The engine gives the number on its own; the series below only shows it. For n = 4 both lead to
  // 9.
  const value = derangements(n)
  const label = `D_{${n}}`
  const latexFormula = 'D_n = n!\\sum_{k=0}^{n}\\frac{(-1)^k}{k!}'
  // For n = 3 this reads 3!(1 − 1/1! + 1/2! − 1/3!), which is 6 − 6 + 3 − 1 = 2.
  const latexSubstituted = `${label} = ${n}!\\left(${alternatingSeries(n)}\\right)`
  const steps = [
    step(
      'Fórmula (inclusión–exclusión)',
      latexFormula,
      'Se parte de las n! ordenaciones, se restan las que dejan algún elemento en su sitio, se suman las que dejan dos (restadas dos veces)…, alternando signos.',
    ),
    step('Sustitución', latexSubstituted),
  ]
  // Up to 7 there are at most eight terms, few enough to print in full. Above that the step is
  // left out and the others stay as they are.
  if (n <= 7n) {
    // For n = 4 the terms are 24 − 24 + 12 − 4 + 1 = 9. The bigint division leaves no remainder
    // because k never exceeds n.
    const terms = upTo(n).map((k) => `${sign(k)}${factorial(n) / factorial(k)}`)
    const why = 'Cada término n!/k! es entero, así que la suma es exacta.'
    steps.push(step('Términos n!/k!', `${label} = ${terms.join(' ')}`, why))
  }
  // Pushed after the optional step, so that the result stays last whether or not the terms were
  // listed.
  steps.push(
    step(
      'Recurrencia equivalente',
      'D_n = (n-1)\\,(D_{n-1} + D_{n-2}),\\quad D_0 = 1,\\ D_1 = 0',
      'Es la forma rápida de calcularlo. Además D_n es el entero más próximo a n!/e: la probabilidad de un desarreglo tiende a 1/e ≈ 0.3679.',
    ),
    resultStep(label, value),
  )
  return { value, latexFormula, latexSubstituted, steps }
}

/** Permutations with so many cycles. */
export function countCycles(nInput: WholeInput, kInput: WholeInput): WholeCount {
  const { n, k } = readTableEntry(nInput, kInput)
  const value = cycleArrangements(n, k)
  // Takes letters as well as numbers, so one helper writes both the general rule and the
  // substituted one. The inner braces keep `\atop` from splitting more than the two entries.
  const symbol = (above: unknown, below: unknown) => `\\left[{${above} \\atop ${below}}\\right]`
  const label = symbol(n, k)
  const latexFormula = `${symbol('n', 'k')} = ${symbol('n-1', 'k-1')} + (n-1)${symbol('n-1', 'k')}`
  // With n = 4 and k = 2 the substituted line stands for 2 + 3·3 = 11: two ways with the 4 alone
  // in its cycle, nine with it put into one of the two cycles of the other three.
  return {
    value,
    latexFormula,
    latexSubstituted: `${label} = ${symbol(n - 1n, k - 1n)} + ${n - 1n}${symbol(n - 1n, k)}`,
    steps: [
      step(
        'Significado',
        `${symbol('n', 'k')} = \\#\\{\\text{permutaciones de } n \\text{ con } k \\text{ ciclos}\\}`,
        'Equivale a sentar n personas en k mesas redondas no vacías (mesas indistinguibles).',
      ),
      step(
        'Recurrencia',
        latexFormula,
        'El elemento n o forma un ciclo él solo (primer término) o se intercala detrás de cualquiera de los n − 1 restantes en uno de los k ciclos (segundo término).',
      ),
      step('Valores iniciales', `${symbol(0, 0)} = 1,\\quad ${symbol('n', 0)} = 0 \\ (n>0)`),
      resultStep(label, value),
    ],
  }
}

/**
 * Curly counterpart of the square symbol in `countCycles`. It stands outside the functions because
 * `countBlocks` and `countBell` both write with it.
 */
const group = (above: unknown, below: unknown) => `\\left\\{{${above} \\atop ${below}}\\right\\}`

/** Partitions of a set into so many blocks. */
export function countBlocks(nInput: WholeInput, kInput: WholeInput): WholeCount {
  const { n, k } = readTableEntry(nInput, kInput)
  const value = setPartitions(n, k)
  const label = group(n, k)
  const recurrence = `${group('n', 'k')} = ${group('n-1', 'k-1')} + k${group('n-1', 'k')}`
  const steps = [
    step(
      'Significado',
      `${group('n', 'k')} = \\#\\{\\text{particiones de } n \\text{ objetos en } k \\text{ bloques}\\}`,
      'Repartir n objetos distintos en k cajas IDÉNTICAS sin dejar ninguna vacía.',
    ),
    step(
      'Recurrencia',
      recurrence,
      'El objeto n o va solo en un bloque nuevo, o entra en uno de los k bloques ya formados.',
    ),
  ]
  // The recurrence is the fallback text, kept when the explicit sum below is not written. For n =
  // 4 and k = 2 it stands for 1 + 2·3 = 7.
  let latexSubstituted = `${label} = ${group(n - 1n, k - 1n)} + ${k}${group(n - 1n, k)}`
  if (k > 0n && k <= 6n) {
    // For n = 4 and k = 2 the terms are 2⁴ − 2·1⁴ + 1·0⁴ = 14, and 14 / 2! = 7. The sign is
    // trimmed because `join` already puts a space between terms.
    const terms = upTo(k).map((j) => `${sign(j).trim()}\\binom{${k}}{${j}}${k - j}^{${n}}`)
    latexSubstituted = `${label} = \\frac{1}{${k}!}\\left(${terms.join(' ')}\\right)`
    steps.push(
      step(
        'Fórmula explícita (inclusión–exclusión)',
        latexSubstituted,
        'kⁿ cuenta las funciones sobre k cajas distinguibles; se quitan las que dejan cajas vacías y se divide entre k! porque las cajas son idénticas.',
      ),
    )
  }
  return {
    value,
    latexFormula: `${group('n', 'k')} = \\frac{1}{k!}\\sum_{j=0}^{k}(-1)^j\\binom{k}{j}(k-j)^n`,
    latexSubstituted,
    steps: [...steps, resultStep(label, value)],
  }
}

/** All partitions of a set. */
export function countBell(input: WholeInput): WholeCount {
  const n = readCountInteger(input, 'n', { max: COUNT_LIMITS.table })
  const value = bellNumber(n)
  const label = `B_{${n}}`
  // The number n is filled in while k stays a letter, as it is the running index. For n = 3 the
  // sum is 0 + 1 + 3 + 1 = 5.
  const latexSubstituted = `${label} = \\sum_{k=0}^{${n}}${group(n, 'k')}`
  return {
    value,
    latexFormula: `B_n = \\sum_{k=0}^{n}${group('n', 'k')},\\qquad B_{n+1} = \\sum_{k=0}^{n}\\binom{n}{k}B_k`,
    latexSubstituted,
    steps: [
      step(
        'Significado',
        'B_n = \\#\\{\\text{particiones de un conjunto de } n\\}',
        'Formas de agrupar n objetos distintos en bloques, con cualquier número de bloques.',
      ),
      step('Suma de Stirling', latexSubstituted, 'Se suman las particiones con 0, 1, 2, …, n bloques.'),
      step(
        'Cálculo (triángulo de Bell)',
        'a_{i,0} = a_{i-1,i-1},\\quad a_{i,j} = a_{i,j-1} + a_{i-1,j-1}',
        'Cada fila empieza con el último número de la anterior; cada número es el de su izquierda más el de arriba a la izquierda. El primero de la fila n es B_n.',
      ),
      resultStep(label, value),
    ],
  }
}

/**
 * Gets the Catalan number from the central binomial instead of a dedicated engine function. No
 * `max` is passed, so the limit is whatever `readCountInteger` applies by itself.
 */
export function countCatalan(input: WholeInput): WholeCount {
  const n = readCountInteger(input, 'n')
  const central = combinations(2n * n, n)
  // Bigint division would drop a remainder, but n + 1 always divides this binomial. For n = 3 it
  // is 20 / 4 = 5.
  const value = central / (n + 1n)
  const label = `C_{${n}}`
  const latexSubstituted = `${label} = \\frac{1}{${n}+1}\\binom{${2n * n}}{${n}}`
  return {
    value,
    latexFormula: 'C_n = \\frac{1}{n+1}\\binom{2n}{n} = \\frac{(2n)!}{(n+1)!\\,n!}',
    latexSubstituted,
    steps: [
      step(
        'Significado',
        'C_n',
        'Cuenta, entre otras cosas, las formas de escribir n pares de paréntesis bien emparejados, los caminos de Dyck, los árboles binarios con n nodos y las triangulaciones de un polígono de n + 2 lados.',
      ),
      step('Sustitución', latexSubstituted),
      step(
        'Binomial central',
        `\\binom{${2n * n}}{${n}} = ${bigIntLatex(central)}`,
        'De todos los caminos con n subidas y n bajadas, solo 1 de cada n + 1 nunca baja del nivel inicial (lema del ciclo).',
      ),
      resultStep(label, value),
    ],
  }
}

/** The ways to write a whole number as a sum. */
export function countPartitions(input: WholeInput): WholeCount {
  const n = readCountInteger(input, 'n', { max: COUNT_LIMITS.partitions })
  // Without a second argument the parts may be of any number; `countPartitionsInto` passes k to
  // the same engine function.
  const value = integerPartitions(n)
  const label = `p(${n})`
  // For n = 10 the four written terms are 30 + 22 − 7 − 3 = 42, and the next jump, 12, already
  // goes past n.
  return {
    value,
    latexFormula:
      'p(n) = \\sum_{k\\ge1}(-1)^{k+1}\\left[p\\!\\left(n-\\tfrac{k(3k-1)}{2}\\right) + p\\!\\left(n-\\tfrac{k(3k+1)}{2}\\right)\\right]',
    latexSubstituted: `${label} = p(${n - 1n}) + p(${n - 2n}) - p(${n - 5n}) - p(${n - 7n}) + \\cdots`,
    steps: [
      step(
        'Significado',
        'p(4) = 5:\\ 4,\\ 3{+}1,\\ 2{+}2,\\ 2{+}1{+}1,\\ 1{+}1{+}1{+}1',
        'Es repartir n objetos IDÉNTICOS en cajas idénticas: solo importan los tamaños de los grupos.',
      ),
      step(
        'Recurrencia pentagonal de Euler',
        'p(n) = p(n-1) + p(n-2) - p(n-5) - p(n-7) + p(n-12) + \\cdots',
        'Los saltos 1, 2, 5, 7, 12, 15… son los números pentagonales generalizados k(3k∓1)/2, con signos + + − − + + …',
      ),
      resultStep(label, value),
    ],
  }
}

/** The same with so many parts. */
export function countPartitionsInto(nInput: WholeInput, kInput: WholeInput): WholeCount {
  // Both numbers have their own cap of 2000 here, not one taken from `COUNT_LIMITS`.
  const n = readCountInteger(nInput, 'n', { max: 2000n })
  const k = readCountInteger(kInput, 'k', { max: 2000n })
  const value = integerPartitions(n, k)
  const label = `p(${n},${k})`
  const latexFormula = 'p(n,k) = p(n-1,\\,k-1) + p(n-k,\\,k)'
  // For n = 5 and k = 2 this is p(4,1) + p(3,2) = 1 + 1 = 2, namely 4 + 1 and 3 + 2.
  return {
    value,
    latexFormula,
    latexSubstituted: `${label} = p(${n - 1n},${k - 1n}) + p(${n - k},${k})`,
    steps: [
      step(
        'Recurrencia',
        latexFormula,
        'O alguna parte vale 1 (se quita y quedan k − 1 partes de n − 1), o todas valen ≥ 2 (se resta 1 a cada una: k partes de n − k).',
      ),
      resultStep(label, value),
    ],
  }
}

/**
 * Reads the pair for `countCycles` and `countBlocks` under one cap. It does not compare the two,
 * so k may be greater than n when the engine gets them.
 */
function readTableEntry(n: WholeInput, k: WholeInput) {
  const max = COUNT_LIMITS.table
  return { n: readCountInteger(n, 'n', { max }), k: readCountInteger(k, 'k', { max }) }
}

/**
 * Both ends are included, hence the + 1: `upTo(3n)` gives 0, 1, 2 and 3. The callers keep `last`
 * at 7 or less, so `Number` loses nothing.
 */
const upTo = (last: bigint) => Array.from({ length: Number(last) + 1 }, (_, i) => BigInt(i))

/**
 * The first term gets no sign, odd ones a minus and even ones a plus, with a space after it so
 * that the term can follow directly.
 */
const sign = (term: bigint) => (term === 0n ? '' : term % 2n ? '- ' : '+ ')

/** 1 − 1/1! + 1/2! − …: every term when there are few. */
function alternatingSeries(n: bigint) {
  const term = (k: bigint) => (k === 0n ? '1' : `${sign(k)}\\frac{1}{${k}!}`)
  if (n <= 3n) return upTo(n).map(term).join(' ')
  // The last term brings its own sign: n = 4 ends in "+ 1/4!" and n = 5 in "− 1/5!".
  return `1 - \\frac{1}{1!} + \\frac{1}{2!} - \\cdots ${term(n)}`
}
