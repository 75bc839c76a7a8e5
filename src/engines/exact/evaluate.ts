/*
 * Turns formula text into an exact fraction in one pass: the text is cut into tokens, and a
 * recursive descent reader computes values while it parses, without building a tree. An
 * `ExactReading` decides what names mean, with one reading for formulas checked by hand and one
 * for calculator lines, both drawing on the same table of counting functions. Each entry pairs its
 * count with an estimate of digits, which `apply` checks first, so that oversized results are
 * refused before the work begins. Sums, products and quotients end in `reduced`, on whose lowest
 * terms the tests for whole numbers rely.
 */
import { closingBracket } from '../text/brackets.ts'
import { valueMissing } from '../text/values-told.ts'
import { undefinedCode } from '../text/wording.ts'
import { joinThousands } from '../tree/plain-numeral.ts'
import { plainSigns } from '../tree/signs.ts'
import {
  bellNumber,
  CombinatoricsError,
  catalanNumber,
  combinations,
  cycleArrangements,
  DivisionByZero,
  derangements,
  doubleFactorial,
  factorial,
  integerPartitions,
  multinomial,
  necklaces,
  setPartitions,
  variations,
} from './counts.ts'
import { greatestCommonDivisor } from './divisors.ts'

/** A value that is exact: num/den with a positive den, in lowest terms. */
export interface ExactValue {
  /**
   * Carries the sign of the value; zero is 0/1.
   */
  num: bigint
  /**
   * Exactly 1 for a whole number, which is how `wholeNumber` recognises one. Values that
   * `valueNamed` supplies have to keep to this too: 4/2 would be refused as an argument.
   */
  den: bigint
}

/** What the names in a formula mean; who writes the formula decides. */
export interface ExactReading {
  /** The counting functions, by the name as typed. */
  functionNamed(name: string): CountingFunction | undefined
  /** The value of a variable; undefined for a name that is none. */
  valueNamed?(name: string): ExactValue | undefined
}

interface CountingFunction {
  /** Fewest and most arguments. */
  takes: [number, number]
  /**
   * Called after `apply` has checked how many arguments there are, that they are whole and not
   * negative, and what `digits` says. An optional argument that was left out is undefined when
   * destructured.
   */
  count(args: bigint[], warn: (text: string) => void): bigint
  /** About how many digits the count will have, so that none is begun that could not be shown. */
  digits(args: number[]): number
}

/**
 * The exact value of a formula with whole numbers, + − · /, powers, factorials and counting functions such as C(52, 5).
 * It may be plain text or the LaTeX of a formula field. What cannot be computed exactly throws a `CombinatoricsError`
 * whose message is for the user; `warnings` tells about readings that the user may not have meant.
 */
export function evaluateExactly(text: string, reading: ExactReading = handwritten) {
  const reader = new FormulaReader(tokens(text), reading)
  const value = reader.whole()
  return { ...value, warnings: reader.warnings }
}

/** Formulas written by hand to check a count: names in any case, P and PR take the repetitions alone. */
const handwritten: ExactReading = {
  functionNamed(name) {
    // Case matters for this one letter, so it is looked at before the name is put in capitals:
    // P(5) is 5! = 120, while p(5) counts the 7 partitions of 5.
    const known = name === 'p' ? 'PART' : (SYNONYMS[name.toUpperCase()] ?? name.toUpperCase())
    return Object.hasOwn(FUNCTIONS, known) ? FUNCTIONS[known as keyof typeof FUNCTIONS] : undefined
  },
}

/** Calculator lines: names as the calculator writes them, and the first argument of PR is how many there are. */
export function calculatorReading(valueNamed: ExactReading['valueNamed'] = () => undefined): ExactReading {
  return {
    valueNamed,
    // `hasOwn` keeps names such as `constructor` from finding what each object inherits.
    functionNamed: (name) => (Object.hasOwn(CALCULATOR, name) ? CALCULATOR[name] : undefined),
  }
}

/** A counting call found in a text: C(5, 2) with its place. */
export interface CountingCall {
  name: string
  text: string
  start: number
  end: number
}

/** The outermost calls of functions that `reading` knows, from left to right. */
export function findCountingCalls(text: string, reading: ExactReading): CountingCall[] {
  const calls: CountingCall[] = []
  const word = /(\d+)|"[^"]*"|([\p{L}_][\p{L}\p{N}_]*)(\s*\()?/gu
  for (let match = word.exec(text); match; match = word.exec(text)) {
    const [, , name, opening] = match
    // A name with a value is skipped because `named` also looks for a value first: there C(5)
    // would be a product. After `continue` the search resumes just behind the opening bracket, so
    // a counting call inside an unknown function is still found.
    if (!name || !opening || !reading.functionNamed(name) || reading.valueNamed?.(name)) continue
    const end = closingBracket(text, match.index + match[0].length - 1) + 1
    // An index of −1 for a missing bracket has become 0 here.
    if (!end) continue
    calls.push({ name, text: text.slice(match.index, end), start: match.index, end })
    // Jumps over the arguments, so that C(C(5,2),3) gives one call and not two.
    word.lastIndex = end
  }
  return calls
}

/** Results beyond this are refused: nobody reads them, and the page would stand still. */
const MOST_DIGITS = 40000
/** Reducing a fraction costs the square of its length. */
const MOST_DIGITS_OF_FRACTION = 10000
/**
 * `sum` and `factor` each count one level, so a pair of brackets costs two and 99 pairs inside one
 * another still pass. The limit turns deep input into a message before the call stack can
 * overflow.
 */
const MOST_NESTED = 200

/**
 * Stirling's formula, turned into base ten, plus 1 because a number has one digit more than the
 * whole part of its logarithm. For 10! it gives about 7.6, and 3628800 has 7 digits.
 */
const digitsOfFactorial = (n: number) =>
  n < 2 ? 1 : (n * Math.log(n / Math.E) + Math.log(2 * Math.PI * n) / 2) / Math.LN10 + 1
/**
 * Takes the smaller of r and n − r, as `combinations` does. Each estimate contains its own + 1 and
 * these cancel, so the + 2 leaves about one digit to spare: C(52, 5) comes to about 8.4, and
 * 2598960 has 7 digits.
 */
const digitsOfCombinations = ([n = 0, r = 0]: number[]) =>
  r > n ? 1 : digitsOfVariations([n, Math.min(r, n - r)]) - digitsOfFactorial(Math.min(r, n - r)) + 2
// For r far below n the difference of two factorials would lose every digit.
const digitsOfVariations = ([n = 0, r = 0]: number[]) =>
  r > n ? 1 : r < n / 1000 ? r * Math.log10(n) + 1 : digitsOfFactorial(n) - digitsOfFactorial(n - r) + 1
/**
 * Each factorial taken away removes a + 1 with it, and adding the number of repetitions puts these
 * back. For 1, 4, 4, 2 this gives about 5.6, and 34650 has 5 digits.
 */
const digitsOfArrangements = (repetitions: number[]) =>
  repetitions.reduce(
    (digits, times) => digits - digitsOfFactorial(times),
    digitsOfFactorial(sum(repetitions)),
  ) + repetitions.length
/** Counts built row by row: `most` keeps their tables small. */
const tabled = (most: number) => (args: number[]) => (args.some((n) => n > most) ? Infinity : 1)

/**
 * Keys are in capitals because the handwritten reading looks names up that way; a key with small
 * letters would not be found there.
 */
const FUNCTIONS = {
  C: {
    takes: [2, 2],
    count([n, r], warn) {
      if (r! > n!) warn(`C(${n}, ${r}) = 0: no hay grupos de ${r} elementos distintos entre ${n}.`)
      return combinations(n!, r!)
    },
    digits: digitsOfCombinations,
  },
  V: { takes: [2, 2], count: countVariations, digits: digitsOfVariations },
  CR: {
    takes: [2, 2],
    // Choosing r of n kinds with repetition is C(n + r − 1, r), so CR(5, 3) = C(7, 3) = 35. With n
    // = 0 and r = 0 the formula would ask for C(−1, 0), hence the separate case: one empty choice,
    // and none for a larger r.
    count: ([n, r]) => (n === 0n ? (r === 0n ? 1n : 0n) : combinations(n! + r! - 1n, r!)),
    digits: ([n = 0, r = 0]) => digitsOfCombinations([Math.max(n + r - 1, 0), r]),
  },
  VR: {
    takes: [2, 2],
    count: ([n, r]) => n! ** r!,
    digits: ([n = 0, r = 0]) => (n > 1 ? r * Math.log10(n) + 1 : 1),
  },
  P: {
    takes: [1, Infinity],
    // The number of arguments decides the meaning: one is a factorial, two are variations with a
    // warning, and three or more are how often each element occurs. `digits` has to branch in the
    // same way, or it would estimate another count than the one computed.
    count(args, warn) {
      if (args.length === 1) return factorial(args[0]!)
      if (args.length > 2) return multinomial(args)
      warn('P(n, k) se interpretó como variaciones V(n, k) = n!/(n−k)! (nPr).')
      return countVariations(args, warn)
    },
    digits: (args) =>
      args.length === 1
        ? digitsOfFactorial(args[0]!)
        : args.length === 2
          ? digitsOfVariations(args)
          : digitsOfArrangements(args),
  },
  PC: {
    takes: [1, 1],
    count([n]) {
      if (n === 0n) throw new CombinatoricsError('PC(n) necesita n ≥ 1: sin nadie no hay mesa redonda.')
      return factorial(n! - 1n)
    },
    digits: ([n = 0]) => digitsOfFactorial(n),
  },
  PR: { takes: [1, Infinity], count: multinomial, digits: digitsOfArrangements },
  PCR: {
    takes: [1, Infinity],
    count: necklaces,
    // Both limits hold, since an Infinity from `tabled` wins the maximum: `necklaces` walks
    // through the numbers up to the common divisor, which can be long even where the result is
    // short.
    digits: (args) => Math.max(digitsOfArrangements(args), tabled(10000)(args)),
  },
  D: { takes: [1, 1], count: ([n]) => derangements(n!), digits: tabled(5000) },
  S1: { takes: [2, 2], count: ([n, k]) => cycleArrangements(n!, k!), digits: tabled(500) },
  S2: { takes: [2, 2], count: ([n, k]) => setPartitions(n!, k!), digits: tabled(500) },
  BELL: { takes: [1, 1], count: ([n]) => bellNumber(n!), digits: tabled(500) },
  CATALAN: {
    takes: [1, 1],
    count: ([n]) => catalanNumber(n!),
    // The central binomial coefficient is computed first and then divided by n + 1, so its size is
    // the one that counts.
    digits: ([n = 0]) => digitsOfCombinations([2 * n, n]),
  },
  PART: { takes: [1, 2], count: ([n, parts]) => integerPartitions(n!, parts), digits: tabled(2000) },
} satisfies Record<string, CountingFunction>

const SYNONYMS: Record<string, keyof typeof FUNCTIONS> = {
  NCR: 'C',
  NPR: 'V',
  BINOM: 'C',
  BINOMIAL: 'C',
  MULTINOMIAL: 'PR',
  CAT: 'CATALAN',
  B: 'BELL',
}

/**
 * Names are matched as they stand here, capitals included. P stops at two arguments, since
 * repetitions go through PR, which names the total first.
 */
const CALCULATOR: Record<string, CountingFunction> = {
  nCr: FUNCTIONS.C,
  C: FUNCTIONS.C,
  nPr: FUNCTIONS.V,
  V: FUNCTIONS.V,
  VR: FUNCTIONS.VR,
  CR: FUNCTIONS.CR,
  P: { ...FUNCTIONS.P, takes: [1, 2] },
  PC: FUNCTIONS.PC,
  PR: {
    takes: [2, Infinity],
    // The total is redundant and serves as a check: 11, 1, 4, 4, 2 passes because the rest adds up
    // to 11, while 5, 2, 2 is refused because 2 + 2 = 4.
    count([n, ...repetitions]) {
      const total = repetitions.reduce((all, times) => all + times, 0n)
      if (total === n) return multinomial(repetitions)
      throw new CombinatoricsError(
        `En las permutaciones con repetición P_n^{a,b,…} las repeticiones deben sumar n: ${repetitions.join(' + ')} = ${total} ≠ ${n}.`,
      )
    },
    digits: ([, ...repetitions]) => digitsOfArrangements(repetitions),
  },
  catalan: FUNCTIONS.CATALAN,
  multinomial: FUNCTIONS.PR,
}

interface Token {
  kind: 'num' | 'cmd' | 'id' | 'sign'
  text: string
}

function tokens(text: string): Token[] {
  // Digits in groups of three, as results are written and copied.
  const clean = joinThousands(
    plainSigns(text)
      .replace(/\\(?:left|right)(?![A-Za-z])|\\[,;! ]/g, ' ')
      .replace(/\\(?:cdot|times)(?![A-Za-z])/g, '*')
      .replace(/\\div(?![A-Za-z])/g, '/')
      .replace(/\\[dt]frac(?![A-Za-z])/g, '\\frac'),
  )
  const found: Token[] = []
  // A run of letters takes the digits behind it along, so 10C3 becomes 10 and C3, which `postfix`
  // relies on. The last group catches whatever no other alternative accepts, so that unknown
  // symbols are reported and not skipped.
  const token = /\s+|(\d+)|\\([A-Za-z]+)|(\p{L}[\p{L}\p{N}]*)|([-+*/^!(),{}_[\]])|(.)/gsu
  for (const [, num, cmd, id, sign, other] of clean.matchAll(token)) {
    if (other) throw new CombinatoricsError(`Símbolo no reconocido en la fórmula: «${other}».`)
    if (num) found.push({ kind: 'num', text: num })
    else if (cmd) found.push({ kind: 'cmd', text: cmd })
    else if (id) found.push({ kind: 'id', text: id })
    else if (sign) found.push({ kind: 'sign', text: sign })
  }
  if (!found.length) throw new CombinatoricsError('Escribe una fórmula para verificar.')
  return found
}

const CLOSERS: Record<string, string> = { '(': ')', '{': '}', '[': ']' }

/**
 * The tree of other lines is not used here: it refuses 7!! and P_{11}^{4,4,2} and takes 10C3 for a product, but these are how
 * counts are checked by hand. What the calculator hands over was written from that tree.
 */
class FormulaReader {
  readonly warnings: string[] = []
  /**
   * Index of the next token to read. The reader moves forward only, so an instance serves for one
   * formula.
   */
  private at = 0
  private depth = 0
  /**
   * The first two numbers found side by side, as "3 4"; empty while there are none.
   */
  private apart = ''

  constructor(
    private readonly tokens: Token[],
    private readonly reading: ExactReading,
  ) {}

  whole(): ExactValue {
    const value = this.sum()
    const left = this.tokens[this.at]
    // Leftover tokens are reported before the numbers that stand apart: for "3 4)" the stray
    // bracket is what the user reads about.
    if (left) throw new CombinatoricsError(`Sobra algo al final de la fórmula: «${left.text}».`)
    if (this.apart) {
      throw new CombinatoricsError(
        `«${this.apart}»: dos números separados por un espacio. Para multiplicar usa ×; para los miles agrupa de a tres cifras.`,
      )
    }
    return value
  }

  /**
   * Adds from left to right over the product of the denominators and reduces at each step: 1/3 +
   * 1/6 is 9/18, hence 1/2. `depth` goes back down on the normal way out alone, which is enough
   * because an error ends the reading.
   */
  private sum(): ExactValue {
    if (++this.depth > MOST_NESTED) throw new CombinatoricsError('La fórmula tiene demasiados paréntesis.')
    let value = this.term()
    for (let sign = this.take('+', '-'); sign; sign = this.take('+', '-')) {
      const next = this.term()
      const added = sign === '+' ? next.num : -next.num
      value = reduced(value.num * next.den + added * value.den, value.den * next.den)
    }
    this.depth--
    return value
  }

  /**
   * Division, written products and implied ones rank alike and run from left to right: 6/2(3) is
   * first 3 and then 9.
   */
  private term(): ExactValue {
    let value = this.factor()
    while (true) {
      if (this.take('/')) value = divided(value, this.factor())
      else if (this.take('*') || this.startsFactor()) value = multiplied(value, this.factor())
      else return value
    }
  }

  private startsFactor() {
    // `at` is at least 1 here, because `term` has already read a factor. Two neighbouring numbers
    // are noted and still multiplied, so that reading goes on and `whole` can choose which error
    // to tell.
    const [before, next] = this.tokens.slice(this.at - 1, this.at + 1)
    if (before?.kind === 'num' && next?.kind === 'num') this.apart ||= `${before.text} ${next.text}`
    return !!next && (next.kind !== 'sign' || next.text === '(' || next.text === '{')
  }

  /**
   * A sign binds less tightly than a power: in -2^2 the inner call reads 2^2 = 4, and then the
   * sign is applied, giving −4.
   */
  private factor(): ExactValue {
    if (++this.depth > MOST_NESTED) throw new CombinatoricsError('La fórmula es demasiado complicada.')
    let value: ExactValue
    const sign = this.take('+', '-')
    if (sign) {
      value = this.factor()
      if (sign === '-') value = { ...value, num: -value.num }
    } else {
      value = this.postfix()
      // Without braces the exponent is itself a factor, which makes powers group from the right,
      // 2^3^2 = 2^9 = 512, and admits a sign, as in 2^-1. A braced exponent ends at its closing
      // brace.
      if (this.take('^')) value = raised(value, this.next() === '{' ? this.group() : this.factor())
    }
    this.depth--
    return value
  }

  private postfix(): ExactValue {
    let value = this.primary()
    while (true) {
      // The infix form 10C3 arrives as the number 10 and the name C3. If the reading gives C3 a
      // value, it is left for `term` to multiply.
      const calculatorForm = /^(C|P|nCr|nPr)(\d+)$/.exec(this.next() ?? '')
      if (this.take('!')) {
        // Two marks in a row are one double factorial and not a factorial taken twice: 7!! is
        // 7·5·3·1 = 105. Its length is about half that of n!, hence the division below.
        const double = this.take('!')
        const n = wholeNumber(value, double ? 'El doble factorial' : 'El factorial')
        checkSize(digitsOfFactorial(Number(n)) / (double ? 2 : 1))
        value = whole(double ? doubleFactorial(n) : factorial(n))
      } else if (calculatorForm && !this.reading.valueNamed?.(calculatorForm[0])) {
        this.at++
        const name = calculatorForm[1]!.endsWith('C') || calculatorForm[1] === 'nCr' ? 'C' : 'V'
        value = this.apply(name, FUNCTIONS[name], [value, whole(BigInt(calculatorForm[2]!))])
      } else return value
    }
  }

  private primary(): ExactValue {
    const token = this.tokens[this.at++]
    if (!token) throw new CombinatoricsError('La fórmula está incompleta.')
    if (token.kind === 'num') {
      // Looks at the length of the text before the conversion to a bigint is paid for.
      checkSize(token.text.length)
      return whole(BigInt(token.text))
    }
    if (token.kind === 'cmd') return this.command(token.text)
    if (token.kind === 'id') return this.named(token.text)
    const closer = CLOSERS[token.text]
    if (!closer) throw new CombinatoricsError(`No se esperaba «${token.text}» en ese lugar.`)
    const value = this.sum()
    this.expect(closer)
    return value
  }

  private command(name: string): ExactValue {
    if (name !== 'frac' && name !== 'binom') {
      throw new CombinatoricsError(`Comando LaTeX no admitido: \\${name}.`)
    }
    // The order matters, since each call consumes tokens: the upper argument has to be read first.
    const [top, bottom] = [this.commandArgument(), this.commandArgument()]
    return name === 'frac' ? divided(top, bottom) : this.apply('C', FUNCTIONS.C, [top, bottom])
  }

  /** As in \frac78, a bare argument is a single digit. */
  private commandArgument(): ExactValue {
    const token = this.tokens[this.at]
    if (token?.kind !== 'num' || token.text.length === 1) return this.group()
    // Cuts the digit off the token and leaves the rest in place without advancing. For \frac78 the
    // first call returns 7 and leaves 8, which the second call reads.
    this.tokens[this.at] = { kind: 'num', text: token.text.slice(1) }
    return whole(BigInt(token.text[0]!))
  }

  private group(): ExactValue {
    const token = this.tokens[this.at]
    if (token?.kind !== 'num' && token?.text !== '{' && token?.text !== '(') {
      throw new CombinatoricsError('Falta un grupo { … } en la fórmula.')
    }
    return this.primary()
  }

  private named(name: string): ExactValue {
    const value = this.reading.valueNamed?.(name)
    if (value) return value
    // Where variables exist, a bare name without arguments is taken for an undefined variable, and
    // the message says so; otherwise the complaint would be about a missing bracket.
    if (this.reading.valueNamed && !['(', '_', '{'].includes(this.next() ?? '')) {
      throw new CombinatoricsError(valueMissing(name), undefinedCode(name))
    }
    if (!this.take('_')) return this.applyNamed(name, this.args())
    const below = this.script()
    if (!this.take('^')) return this.applyNamed(name, below)
    // P with repetitions writes them above: P_{11}^{1,4,4,2}. Other counts write r there: C_{10}^{3}.
    const above = this.script()
    // The handwritten reading is used whatever the current one is, because its PR takes the
    // repetitions alone; the calculator's PR would take the first of them for the total.
    return name === 'P' || name === 'PR'
      ? this.applyNamed('PR', withSingles(below[0]!, above), handwritten)
      : this.applyNamed(name, [...below, ...above])
  }

  private script(): ExactValue[] {
    return this.tokens[this.at]?.kind === 'num' ? [this.commandArgument()] : this.args()
  }

  private args(): ExactValue[] {
    const opening = this.take('(', '{')
    if (!opening) throw new CombinatoricsError('Falta el paréntesis con los argumentos.')
    const values = [this.sum()]
    while (this.take(',')) values.push(this.sum())
    this.expect(CLOSERS[opening]!)
    return values
  }

  private applyNamed(name: string, args: ExactValue[], reading = this.reading): ExactValue {
    const known = reading.functionNamed(name)
    if (!known) throw new CombinatoricsError(`Función desconocida en la fórmula: ${name}.`)
    return this.apply(name, known, args)
  }

  private apply(name: string, { takes, count, digits }: CountingFunction, args: ExactValue[]): ExactValue {
    const [fewest, most] = takes
    if (args.length < fewest || args.length > most) {
      const wanted = fewest === most ? fewest : most === Infinity ? `${fewest} o más` : `${fewest} o ${most}`
      throw new CombinatoricsError(`${name} necesita ${wanted} argumento(s); recibió ${args.length}.`)
    }
    const numbers = args.map((arg) => wholeNumber(arg, name))
    // Has to come before `count`, which for large arguments could run for very long or exhaust
    // memory.
    checkSize(digits(numbers.map(Number)))
    return whole(count(numbers, (text) => this.warnings.push(text)))
  }

  private next() {
    return this.tokens[this.at]?.text
  }

  private take(...signs: string[]) {
    const token = this.tokens[this.at]
    if (token?.kind !== 'sign' || !signs.includes(token.text)) return undefined
    this.at++
    return token.text
  }

  private expect(closer: string) {
    if (!this.take(closer)) throw new CombinatoricsError(`Se esperaba «${closer}» en la fórmula.`)
  }
}

/** Books leave out the elements that occur once: P_{11}^{4,4,2} is 11!/(4!·4!·2!). */
function withSingles(elements: ExactValue, repetitions: ExactValue[]): ExactValue[] {
  // For n = 11 with 4, 4, 2 the repetitions add up to 10, so one 1 is appended and the count is
  // that of 4, 4, 2, 1: 34650.
  const n = wholeNumber(elements, 'P')
  const repeated = repetitions.reduce((total, times) => total + wholeNumber(times, 'P'), 0n)
  const singles = n - repeated
  if (singles < 0n)
    throw new CombinatoricsError(`Las repeticiones suman ${repeated}: son más que los ${n} elementos.`)
  // Bounds n before an array with one entry for each single element is built.
  checkSize(digitsOfFactorial(Number(n)))
  return [...repetitions, ...Array.from({ length: Number(singles) }, () => whole(1n))]
}

function countVariations([n, r]: bigint[], warn: (text: string) => void): bigint {
  if (r! > n!) warn(`V(${n}, ${r}) = 0: sin repetir no se pueden tomar ${r} elementos de ${n}.`)
  return variations(n!, r!)
}

function sum(numbers: number[]) {
  return numbers.reduce((total, n) => total + n, 0)
}

function whole(num: bigint): ExactValue {
  return { num, den: 1n }
}

function wholeNumber({ num, den }: ExactValue, who: string): bigint {
  // Relies on lowest terms: 6/3 has already become 2/1 when it gets here.
  if (den === 1n && num >= 0n) return num
  const got = den === 1n ? `${num}` : `${num}/${den}`
  throw new CombinatoricsError(`${who} necesita un entero no negativo (recibió ${got}).`)
}

function checkSize(digits: number) {
  // Written so that NaN is refused as well: arguments too large for a double become Infinity, and
  // the difference of two such estimates is NaN, which fails this comparison.
  if (digits <= MOST_DIGITS) return
  throw new CombinatoricsError('El resultado es demasiado grande para calcularlo con todas sus cifras.')
}

/** About how many digits; exact enough to compare with a limit, and cheap. */
function length(n: bigint): number {
  return n.toString(16).length * 1.2041
}

function multiplied(a: ExactValue, b: ExactValue): ExactValue {
  // Each length can exceed the base-ten logarithm by about 1.2, so 2 is taken off to keep products
  // just within the limit from being refused.
  checkSize(length(a.num) + length(b.num) - 2)
  return reduced(a.num * b.num, a.den * b.den)
}

function divided(a: ExactValue, b: ExactValue): ExactValue {
  if (b.num === 0n) throw new DivisionByZero('No se puede dividir entre cero.')
  // A negative divisor makes the denominator negative for a moment; `reduced` moves the sign up.
  return reduced(a.num * b.den, a.den * b.num)
}

function raised(base: ExactValue, exponent: ExactValue): ExactValue {
  if (exponent.den !== 1n) {
    throw new CombinatoricsError(
      `El exponente tiene que ser un número entero (recibió ${exponent.num}/${exponent.den}).`,
    )
  }
  // Raises to the positive exponent and takes the reciprocal: 2^-1 is 1/2. A base of zero ends in
  // `DivisionByZero`, while 0^0 does not come this way and gives 1.
  if (exponent.num < 0n) return divided(whole(1n), raised(base, { num: -exponent.num, den: 1n }))
  const { num, den } = base
  // Powers of 0, 1 and −1 do not grow, so they pass with any exponent. For others the logarithm
  // times the exponent estimates the digits: 9^9^9 would have some 370 million and is refused
  // unbegun.
  if (den !== 1n || (num !== 0n && num !== 1n && num !== -1n)) {
    checkSize(Math.log10(Math.max(Number(num < 0n ? -num : num), Number(den))) * Number(exponent.num))
  }
  // Needs no reducing: powers of numbers without a common divisor have none either, and the
  // denominator stays positive.
  return { num: num ** exponent.num, den: den ** exponent.num }
}

function reduced(num: bigint, den: bigint): ExactValue {
  if (den < 0n) return reduced(-num, -den)
  if (den === 1n) return whole(num)
  // Settles whole quotients without a common divisor, so the stricter limit for fractions below
  // does not touch them: 3628800/30240 is simply 120.
  if (num % den === 0n) return whole(num / den)
  if (length(den) + length(num) > 2 * MOST_DIGITS_OF_FRACTION) {
    throw new CombinatoricsError('La fracción es demasiado larga para calcularla con todas sus cifras.')
  }
  const common = greatestCommonDivisor(num, den)
  return { num: num / common, den: den / common }
}
