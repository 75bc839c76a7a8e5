/*
 * Builds the operation forms for discrete mathematics: counting with repetition, whole numbers,
 * recurrences and generating functions. Primality, factorization, recurrences and generating
 * functions go to the algebra engine as requests. Divisors, MCD, MCM and modular powers are worked
 * out here on bigint values, so they stay exact at any size, and are submitted with their steps
 * already written. Counting is sent as a single LaTeX line in the notation of the chosen kind.
 */
import { modPow } from '../../../../domain/whole-numbers/modular.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { toCasText } from '../../../../engines/text/cas-text.ts'
import type { DefinedNames } from '../../../../engines/text/defined-names.ts'
import { capitalized } from '../../../../engines/text/wording.ts'
import { FormulaError } from '../../../../engines/tree/formula-error.ts'
import { choice, given, math, parseExpression, parseInteger, takesEquations, whole } from '../fields.ts'
import { form, type OperationSpec } from '../operation.ts'
import {
  casSubmission,
  lineSubmission,
  localSubmission,
  rows,
  step,
  takenBy,
  telling,
} from '../submissions.ts'
import { bigIntResult, euclid, factorsLatex, listDivisors, parseIntegerList } from './whole-numbers.ts'

/**
 * The keys are more than option ids: VR and CR are printed as the symbol in the line, so renaming
 * one changes what is submitted.
 */
const REPETITIONS = {
  VR: 'Variaciones VR: m, n',
  CR: 'Combinaciones CR: m, n',
  PR: 'Permutaciones P: cuántos hay de cada uno',
}

/** One whole number, examined by the algebra engine. */
const integerForm = (
  op: string,
  word: string,
  topic: string,
  title: string,
  example: string,
): OperationSpec =>
  form({
    id: op,
    item: `discreta/numeros/${topic}`,
    title,
    fields: { n: whole(given('Entero n', example, parseWhole, 'el entero')) },
    // `op` is both the id of the form and the operation asked of the engine, while `word` is just
    // the name shown. An expression such as 2^31-1 travels as text and is not worked out here.
    build: ({ n: expr }, { n }) => casSubmission({ op, expr }, `\\operatorname{${word}}\\left(${n}\\right)`),
  })

/** Also as 2^31-1. */
const parseWhole = (text: string, words: string, own: DefinedNames) =>
  /^-?[\d.]+$/.test(text) ? String(parseInteger(text, words)) : parseExpression(text, words, own)

/**
 * integerForm is called while this list is being built and reads parseWhole at once, so both
 * constants must stay above it.
 */
export const discrete: OperationSpec[] = [
  form({
    id: 'repetition',
    item: 'discreta/combinatoria/con repetición',
    title: 'Contar con repetición',
    fields: {
      kind: choice('Qué se cuenta', REPETITIONS),
      n: whole(given('Números (en el orden de la opción)', '10,4', parseIntegerList, 'los números')),
    },
    build({ kind, n: numbers }) {
      // VR and CR take exactly m and n, in that order; PR accepts a list, with one count for each
      // kind of object.
      if (kind !== 'PR' && numbers.length !== 2)
        throw new FormulaError('Escribe dos números: m (tipos) y n (cuántos se toman).')
      // Used by PR, where the repeated counts add up to the number of objects: 3,2,1 is written
      // P_{6}^{3,2,1}, which is 720/(6·2·1) = 60.
      const total = numbers.reduce((sum, times) => sum + times, 0n)
      const written = numbers.join(',')
      const line = lineSubmission(kind === 'PR' ? `P_{${total}}^{${written}}` : `${kind}_{${written}}`)
      return telling(line, [takenBy(REPETITIONS[kind], numbers)])
    },
  }),
  integerForm('isprime', 'esprimo', '¿es primo?', '¿Es primo?', '97'),
  integerForm('factorint', 'factorint', 'factorizar entero', 'Factorizar entero', '360'),
  form({
    id: 'divisors',
    item: 'discreta/numeros/divisores',
    title: 'Divisores de un entero',
    fields: { n: whole(given('Entero n', '36', parseInteger, 'el número')) },
    build({ n: value }) {
      const { divisors, factors } = listDivisors(value)
      // A divisor picks for each prime an exponent from 0 to its own, hence the factor of exponent
      // + 1: 36 = 2^2·3^2 gives (2+1)(2+1) = 9. With no prime factors, as for 1, the product is
      // empty and the step shows 1 instead. The sign of a negative number is written apart from
      // its factors.
      const counts = factors.map(([, exponent]) => `(${exponent}+1)`).join('')
      const latex = `\\left\\{${divisors.join(',\\ ')}\\right\\}`
      return localSubmission(`\\operatorname{divisores}\\left(${value}\\right)`, `divisores(${value})`, {
        text: `{${divisors.join(', ')}}`,
        latex,
        steps: [
          step('Descomponer en primos', `${value}=${value < 0n ? '-' : ''}${factorsLatex(factors)}`),
          step(
            'Contar los divisores',
            `${counts || '1'}=${divisors.length}`,
            'Cada primo entra en un divisor con un exponente de 0 al suyo.',
          ),
          step('Combinar los primos', latex),
        ],
      })
    },
  }),
  form({
    id: 'intgcd',
    item: 'discreta/numeros/MCD y MCM de enteros',
    fields: {
      n: whole(given('Enteros, separados por comas', '180,48', parseIntegerList, 'la lista')),
      op: choice('Calcular', { mcd: 'MCD (máximo común divisor)', mcm: 'MCM (mínimo común múltiplo)' }),
    },
    // The value of the option names the operator on screen and in the command, and also picks the
    // function that does the work.
    build({ n: numbers, op }) {
      const call = `\\operatorname{${op}}\\left(${numbers.join(',')}\\right)`
      return localSubmission(
        call,
        `${op}(${numbers.join(', ')})`,
        (op === 'mcd' ? commonDivisor : commonMultiple)(numbers, call),
      )
    },
  }),
  form({
    id: 'modular',
    item: 'discreta/numeros/aritmética modular',
    title: 'Potencia modular: bᵉ mod m',
    fields: {
      b: whole(given('Base b', '3', parseInteger, 'la base')),
      e: whole(given('Exponente e', '200', parseInteger, 'el exponente')),
      m: whole(given('Módulo m', '7', parseInteger, 'el módulo')),
    },
    build({ b, e, m }) {
      // Checked before modPow and squaringSteps, which then can count on a positive modulus and an
      // exponent of 0 or more; a remainder by 0n would throw a RangeError.
      if (m <= 0n) throw new FormulaError('El módulo debe ser un entero positivo.')
      if (e < 0n) throw new FormulaError('El exponente debe ser ≥ 0.')
      const value = modPow(b, e, m)
      // A negative base needs its parentheses: (-3)^{2} is 9, while -3^{2} reads as -9.
      const power = `${b < 0n ? `\\left(${b}\\right)` : b}^{${e}}`
      return localSubmission(
        `${power}\\bmod ${m}`,
        `mod(${b}^${e}, ${m})`,
        bigIntResult({ value, steps: squaringSteps(b, e, m, `${power}\\equiv ${value}\\pmod{${m}}`) }),
      )
    },
  }),
  form({
    id: 'recurrence',
    item: 'discreta/recurrencias/resolver recurrencia',
    fields: {
      eq: math('Recurrencia', 'a_n=5a_{n-1}-6a_{n-2}'),
      ics: {
        ...math('Primeros términos, separados por comas', 'a_0=0,a_1=1'),
        takes: takesEquations,
        unless: { is: 'solución general', found: () => '' },
      },
    },
    build({ eq, ics }, tex, own) {
      // The name of the sequence is the letter just before the first n, with or without _ and a
      // parenthesis: a_n and a(n) both give a.
      const name = /([A-Za-z])_?\(?n/.exec(eq)?.[1]
      if (!eq.includes('=') || !name) {
        throw new FormulaError('Escribe una recurrencia como a_n = a_{n−1} + a_{n−2}.')
      }
      // The equation and the first terms are rewritten with the same name, so that both speak of
      // the same function. Blank terms leave `ics` out, which asks for the general solution.
      const request = {
        op: 'discrete',
        sub: 'recurrence',
        expr: termCalls(eq, name, own),
        ...(ics && { ics: termCalls(ics, name, own) }),
        letters: name,
      }
      return casSubmission(request, tex.ics ? `${tex.eq},\\quad ${tex.ics}` : tex.eq, {
        command: `recurrencia(${[request.expr, request.ics].filter(Boolean).join(', ')})`,
      })
    },
  }),
  form({
    id: 'genfunc',
    item: 'discreta/recurrencias/función generatriz',
    title: 'Función generatriz de una sucesión',
    fields: { f: math('Término general aₙ', '2^n', parseExpression, 'el término general') },
    build({ f: expr }, tex) {
      const request = { op: 'discrete', sub: 'genfunc', expr }
      // Looks for single lowercase letters that touch no other letter, so the ones in sin don't
      // count, and leaves out x because it is the variable of the series. If just one is found, it
      // is the index: 2^k is summed over k. With none or several, as in a*2^k, the index shown is
      // n.
      const [index = 'n', ...others] = new Set(expr.match(/(?<![A-Za-z])[a-wyz](?![A-Za-z])/g))
      const n = others.length ? 'n' : index
      return casSubmission(request, `\\sum_{${n}=0}^{\\infty}\\left(${tex.f}\\right)x^{${n}}`, {
        command: `generatriz(${expr})`,
      })
    },
  }),
]

/** a_(n-1) and a_0 as calls, which leave no doubt where the index ends: 5a_(n-1) is 5*a(n-1). */
function termCalls(text: string, name: string, own: DefinedNames): string {
  // A digit right before the name gets an explicit *, which works for longer numbers too: in
  // 25a_(n-1) the 5 is captured and the 2 stays in front, giving 25*a(n-1). The lookbehind keeps
  // the end of a longer word from being taken for the sequence. The name is one letter, so it
  // needs no escaping in the pattern.
  const calls = text.replace(
    new RegExp(`(\\d)?(?<![A-Za-z])${name}_(?:\\(([^()]*)\\)|(\\w+))`, 'g'),
    (_, factor, inside, index) => `${factor ? `${factor}*` : ''}${name}(${inside ?? index})`,
  )
  // Converted after the rewriting, so that toCasText already finds calls and written products.
  return toCasText(calls, { own })
}

/**
 * Folds the list from the left, taking the MCD of the result so far and the next number. For 180
 * and 48 the remainders are 36, 12 and 0, so the answer is 12. The list can't be empty; a single
 * number gives its absolute value without divisions.
 */
function commonDivisor(numbers: bigint[], call: string) {
  const steps: StepRecord[] = []
  let value = numbers[0]! < 0n ? -numbers[0]! : numbers[0]!
  for (const next of numbers.slice(1)) {
    const { value: common, divisions } = euclid(value, next)
    const title = numbers.length > 2 ? `MCD de ${value} y ${next}` : 'Algoritmo de Euclides'
    // The method is explained once, in the first step that is recorded.
    const why = steps.length
      ? undefined
      : 'Se divide el mayor entre el menor, y luego el divisor entre el resto, hasta llegar a resto 0.'
    // A pair that needed no division adds no step. The title is cut to 32 characters, which long
    // numbers would exceed.
    if (divisions.length) steps.push(step(title.slice(0, 32), rows(...divisions), why))
    value = common
  }
  steps.push(step('Último divisor', `${call}=${value}`))
  return bigIntResult({ value, steps })
}

/**
 * Folds the list like commonDivisor, but over absolute values, so the result is never negative.
 * For 180 and 48 it is 8640/12 = 720.
 */
function commonMultiple(numbers: bigint[], call: string) {
  const steps: StepRecord[] = []
  let value = numbers[0]! < 0n ? -numbers[0]! : numbers[0]!
  for (const typed of numbers.slice(1)) {
    const next = typed < 0n ? -typed : typed
    const common = euclid(value, next).value
    // The MCD divides the product, so the bigint division loses nothing. It is 0 only when both
    // numbers are 0; the multiple is then 0 and no step is written, which avoids dividing by zero.
    const multiple = common ? (value * next) / common : 0n
    const why = steps.length ? undefined : 'El producto de dos números es el de su MCD por su MCM.'
    const formula = `\\frac{${value}\\cdot ${next}}{\\operatorname{mcd}(${value},${next})}=\\frac{${value * next}}{${common}}`
    if (common) steps.push(step(capitalized('producto entre el MCD'), rows(formula, `=${multiple}`), why))
    value = multiple
  }
  steps.push(step('Resultado', `${call}=${value}`))
  return bigIntResult({ value, steps })
}

/** The squares b, b², b⁴… and the ones that make up the exponent. */
function squaringSteps(b: bigint, e: bigint, m: bigint, answer: string) {
  const bits = e.toString(2)
  // Exponents from 1024 on have more than ten bits and would fill the screen with squares, and 0
  // and 1 need none; these show just the result.
  if (bits.length > 10 || e < 2n) return [step('Reducir módulo m', answer)]
  // Line i holds b to the power 2^i, and its bit is read from the right end of the binary text.
  // For 3^200 mod 7, 200 is 11001000, so the powers 8, 64 and 128 are used, with remainders 2, 4
  // and 2: their product is 16, which leaves 2.
  const squares = Array.from({ length: bits.length }, (_, i) => {
    const power = 2n ** BigInt(i)
    return { power, value: modPow(b, power, m), isUsed: bits.at(-1 - i) === '1' }
  })
  // Ordered from the smallest power up; the steps below reverse mapped copies to write 128+64+8
  // and to keep the factors in that same order.
  const used = squares.filter(({ isUsed }) => isUsed)
  const base = b < 0n ? `\\left(${b}\\right)` : String(b)
  return [
    step(
      'Elevar al cuadrado',
      rows(...squares.map(({ power, value }) => `${base}^{${power}}\\equiv ${value}`)),
      `Cada línea es el cuadrado de la anterior, reducido módulo ${m}: los números no crecen.`,
    ),
    step(
      'Escribir el exponente',
      `${e}=${used
        .map(({ power }) => power)
        .reverse()
        .join('+')}`,
    ),
    step(
      'Multiplicar',
      rows(
        `${used
          .map(({ value }) => value)
          .reverse()
          .join('\\cdot ')}`,
        answer,
      ),
    ),
  ]
}
