import { absBig } from '../../../domain/whole-numbers/modular.ts'
import { say } from './writing.ts'

const MOST_TERMS = 60
const MOST_REDUCTIONS = 40

type Rule = [divisors: number[], rule: (d: number) => string, steps: (digits: string, d: number) => string[]]

const lastDigit = (digits: string) => [`Última cifra: ${digits.slice(-1)}`]

const RULES: Rule[] = [
  [[2, 5], (d) => `La última cifra es divisible entre ${d}.`, lastDigit],
  [[10], () => 'Termina en 0.', lastDigit],
  [
    [4, 25],
    (d) => `Las dos últimas cifras forman un múltiplo de ${d}.`,
    (digits) => [`Dos últimas cifras: ${digits.slice(-2)}`],
  ],
  [
    [8, 125],
    (d) => `Las tres últimas cifras forman un múltiplo de ${d}.`,
    (digits) => [`Tres últimas cifras: ${digits.slice(-3)}`],
  ],
  [[3, 9], (d) => `La suma de las cifras es múltiplo de ${d}.`, repeatedSums],
  [
    [6],
    () => 'Es divisible entre 2 y entre 3 a la vez.',
    (digits) => [
      `Entre 2: última cifra ${digits.slice(-1)}`,
      say`Entre 3: suma de cifras ${digitSum(digits)}`,
    ],
  ],
  [
    [12],
    () => 'Es divisible entre 3 y entre 4 a la vez.',
    (digits) => [
      say`Entre 3: suma de cifras ${digitSum(digits)}`,
      `Entre 4: dos últimas cifras ${digits.slice(-2)}`,
    ],
  ],
  [[11], () => 'La suma alternada de las cifras (desde la derecha) es múltiplo de 11.', alternatingSum],
  [[7], () => 'Quitar la última cifra y restar su doble; repetir.', reductions(2n)],
  [[13], () => 'Quitar la última cifra y restar 9 veces ella; repetir.', reductions(9n)],
]

/** Whether d divides N, by the rule that school has for it. */
export function divisibilityTest(
  N: bigint,
  d: number,
): { divisible: boolean; rule: string; steps: string[] } {
  if (!d) throw new Error('El divisor no puede ser 0.')
  const size = absBig(N)
  const remainder = size % BigInt(d)
  const [, rule, steps] = RULES.find(([divisors]) => divisors.includes(d)) ?? []
  return {
    divisible: !remainder,
    rule: rule?.(d) ?? `El resto de N entre ${d} es 0.`,
    steps: [...(steps?.(String(size), d) ?? []), say`Resto de ${size} ÷ ${d} = ${remainder}`],
  }
}

const digitSum = (digits: string) => [...digits].reduce((sum, digit) => sum + Number(digit), 0)

function repeatedSums(digits: string): string[] {
  if (digits.length === 1) return []
  const sum = digitSum(digits)
  return [sumLine([...digits], () => '+', sum), ...repeatedSums(String(sum))]
}

function alternatingSum(digits: string): string[] {
  const fromRight = [...digits].reverse()
  const sum = fromRight.reduce((soFar, digit, at) => soFar + (at % 2 ? -1 : 1) * Number(digit), 0)
  return [sumLine(fromRight, (at) => (at % 2 ? '−' : '+'), sum)]
}

function sumLine(digits: string[], signAt: (at: number) => string, sum: number): string {
  const terms = digits.slice(0, MOST_TERMS).map((digit, at) => (at ? `${signAt(at)} ${digit}` : digit))
  if (digits.length > MOST_TERMS) terms.push(say`+ … (${digits.length} cifras)`)
  return say`${terms.join(' ')} = ${sum}`
}

/** The last digit, times a factor, is taken from the number that the others form. */
function reductions(factor: bigint) {
  return (digits: string, d: number): string[] => {
    const lines: string[] = []
    let n = BigInt(digits)
    while (n > 99n && lines.length < MOST_REDUCTIONS) {
      const [rest, last] = [n / 10n, n % 10n]
      lines.push(say`${rest} − ${factor}·${last} = ${rest - factor * last}`)
      n = absBig(rest - factor * last)
    }
    if (n > 99n) lines.push(`… (se muestran solo las primeras ${MOST_REDUCTIONS} restas)`)
    return [...lines, say`¿${n} es múltiplo de ${d}? ${n % BigInt(d) ? 'no' : 'sí'}`]
  }
}
