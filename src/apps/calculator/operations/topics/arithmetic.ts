/*
 * Turns the catalog's arithmetic topics into forms. The percentage becomes a line computed as if
 * typed, and the conversion between fraction and decimal goes to the algebra engine. The other
 * four are worked out right here while `build` runs, in BigInt or exact fractions, so their
 * answers carry every digit and their steps are ready at once. The helpers below the catalog do
 * that work: they take the text or integers of the fields, throw a `FormulaError` for input they
 * cannot use, and hand back results with the LaTeX that explains them.
 */
import { ExactFraction } from '../../../../engines/exact/fraction.ts'
import { FormulaError } from '../../../../engines/tree/formula-error.ts'
import type { Option } from '../../../../kit/frames/controls.ts'
import {
  choice,
  given,
  math,
  parseInteger,
  parseRational,
  parseSingleNumber,
  percentage,
  whole,
  withoutBrackets,
} from '../fields.ts'
import { form, type OperationSpec } from '../operation.ts'
import {
  type Answer,
  casSubmission,
  lineSubmission,
  localSubmission,
  numberText,
  rows,
  step,
} from '../submissions.ts'

/**
 * Keys are text because they are the values of a list; `build` turns them into numbers. This table
 * has to stand above `arithmetic`, which reads it while the module loads, whereas the tables
 * further down are touched only when a form is built.
 */
const BASES: Option[] = [
  ['10', 'decimal (10)'],
  ['2', 'binario (2)'],
  ['8', 'octal (8)'],
  ['16', 'hexadecimal (16)'],
]

export const arithmetic: OperationSpec[] = [
  form({
    id: 'percent',
    item: 'aritmetica/basica/porcentajes',
    title: 'Porcentaje de una cantidad',
    fields: {
      p: percentage(given('Porcentaje (%)', '15', parseSingleNumber, 'el porcentaje')),
      c: given('Cantidad', '240', parseSingleNumber, 'la cantidad'),
    },
    // Works from the LaTeX and not from the parsed values, so the line keeps what was written. The
    // brackets hold a quantity such as 200+40 together: 15 % of it is 15/100·(200+40) = 36.
    build: (_, { p, c }) => lineSubmission(`\\frac{${p}}{100}\\cdot\\left(${c}\\right)`),
  }),
  form({
    id: 'frac2dec',
    item: 'aritmetica/fracciones/fracción ↔ decimal',
    fields: { x: given('Fracción o decimal', '0.375') },
    build({ x }, tex) {
      // The result is dropped: the call is there for what it throws when `x` is no rational
      // number. The engine gets the text itself.
      parseRational(x)
      const request = { op: 'nsimplify', expr: x }
      return casSubmission(request, `${tex.x}\\ \\leftrightarrow`, { command: `nsimplify(${x})` })
    },
  }),
  form({
    id: 'periodic',
    item: 'aritmetica/fracciones/decimal periódico',
    title: 'Decimal periódico → fracción',
    fields: {
      x: { ...math('Decimal con el periodo entre paréntesis', '0.1\\left(6\\right)'), isNumeral: true },
    },
    build({ x }) {
      const { fraction, latex, method } = periodicToFraction(x)
      return localSubmission(latex, String(fraction), {
        text: String(fraction),
        latex: fraction.toLatex(),
        numeric: numberText(fraction.toNumber()),
        steps: [
          step('Alinear y restar', method),
          step(
            'Método',
            `x=${fraction.toLatex()}`,
            'Se multiplica por potencias de 10 para alinear el periodo y se resta: el periodo desaparece.',
          ),
        ],
      })
    },
  }),
  form({
    id: 'contfrac',
    item: 'aritmetica/fracciones/fracción continua',
    fields: { x: given('Fracción o decimal', '\\frac{415}{93}', parseRational, 'el número') },
    // `parseRational` has already made an exact numerator and denominator of the field, so 0.375
    // and 3/8 lead to the same expansion.
    build({ x: { n, d } }, tex) {
      return localSubmission(
        `\\operatorname{FC}\\left(${tex.x}\\right)`,
        `cf(${n}/${d})`,
        continuedFraction(n, d),
      )
    },
  }),
  form({
    id: 'bases',
    item: 'aritmetica/bases/conversión de bases',
    fields: {
      n: { ...whole(math('Número', '255')), isNumeral: true },
      from: choice('Desde la base', BASES),
      to: choice('A la base', BASES, '2'),
    },
    build({ n, from, to }) {
      const digits = n.replace(/\s/g, '').toUpperCase()
      // Comes before the rest because it throws on a digit that the source base does not have, and
      // the steps below rely on valid digits.
      const converted = convertBase(n, Number(from), Number(to))
      const show = `\\left(\\mathtt{${digits}}\\right)_{${from}}\\to\\text{base }${to}`
      return localSubmission(show, converted, {
        text: converted,
        latex: `\\left(\\mathtt{${converted}}\\right)_{${to}}`,
        // Digits of another base would be read as a decimal number.
        store: convertBase(n, Number(from), 10),
        steps: conversionSteps(digits, converted, Number(from), Number(to)),
      })
    },
  }),
  form({
    id: 'bits',
    item: 'aritmetica/bases/operaciones bit a bit',
    fields: {
      a: whole(given('Entero a', '12', parseInteger, 'a')),
      op: choice('Operación', {
        and: 'a AND b (y)',
        or: 'a OR b (o)',
        xor: 'a XOR b (o exclusivo)',
        left: 'a ≪ b (desplazar a la izquierda)',
        right: 'a ≫ b (desplazar a la derecha)',
      }),
      b: whole(given('Entero b', '10', parseInteger, 'b')),
    },
    build({ a: first, op, b: second }) {
      // Has to precede `apply`: BigInt treats negative operands as two's complement, while
      // `toString(2)` writes them with a minus sign, so the columns shown would not explain the
      // result. A negative shift would also turn its direction round.
      if (first < 0n || second < 0n) throw new FormulaError('Escribe enteros que no sean negativos.')
      const { name, apply } = BIT_OPERATIONS[op]
      const isShift = op === 'left' || op === 'right'
      // A left shift adds b binary digits to a nonzero a, so the limit bounds how much the number
      // and its binary line can grow.
      if (isShift && second > 1000n) throw new FormulaError('El desplazamiento b puede ser como mucho 1000.')
      const value = apply(first, second)
      // In a shift b is a count of places, not a row of bits, so only a and the result are written
      // out.
      const binary = [first, ...(isShift ? [] : [second]), value].map((n) => n.toString(2))
      const width = Math.max(...binary.map((digits) => digits.length))
      // Padding to the widest row lines up the columns: 12 AND 10 shows 1100, 1010 and 1000, which
      // is 8; with XOR the last row is 0110, which is 6. Shifts go without leading zeros.
      const lines = binary.map((digits) => `\\mathtt{${isShift ? digits : digits.padStart(width, '0')}}`)
      const why = isShift
        ? `Cada lugar a la ${op === 'left' ? 'izquierda multiplica por 2' : 'derecha divide entre 2, sin el resto'}.`
        : BIT_REASONS[op]
      return localSubmission(`${first}\\ ${name}\\ ${second}`, `${op}(${first}, ${second})`, {
        text: String(value),
        latex: String(value),
        steps: [
          step(
            'En binario',
            `\\begin{array}{r}${lines.slice(0, -1).join('\\\\')}\\\\ \\hline ${lines.at(-1)}\\end{array}`,
            why,
          ),
          step('En decimal', `\\left(${lines.at(-1)}\\right)_{2}=${value}`),
        ],
      })
    },
  }),
]

/** 0.1(6) as a fraction, with the period under a bar and the subtraction that makes it vanish. */
function periodicToFraction(text: string) {
  // A bar over the period is read as a conjugate.
  const written = text.replace(/\s/g, '').replace(/conj\((\d+)\)$/, '($1)')
  // Without a match the empty array leaves `found` undefined, which the next line turns into a
  // message. The whole part and the fixed decimals may be empty, as in `.(3)`, but the period
  // needs at least one digit.
  const [found, sign = '', whole = '', fixed = '', period = ''] =
    /^(-?)(\d*)\.(\d*)\((\d+)\)$/.exec(written) ?? []
  if (!found) throw new FormulaError('Escribe el periodo entre paréntesis: 0.1(6) = 0.1666…')
  // `before` holds the digits up to the period and `after` those with one period added. For 0.1(6)
  // they are 1 and 16, with `small` 10 and `large` 100, so the fraction is (16 − 1)/(100 − 10) =
  // 15/90 = 1/6.
  const before = BigInt((whole || '0') + fixed)
  const after = BigInt((whole || '0') + fixed + period)
  const small = 10n ** BigInt(fixed.length)
  const large = small * 10n ** BigInt(period.length)
  // The sign is applied here because BigInt has no negative zero: read along with the digits, the
  // minus of −0.(3) would be lost. The denominator cannot be zero, since a period of one digit or
  // more makes `large` at least ten times `small`.
  const fraction = new ExactFraction((sign ? -1n : 1n) * (after - before), large - small)
  // Without fixed decimals `small` is 1, and the line then reads x instead of 1x.
  const times = (factor: bigint) => (factor === 1n ? 'x' : `${factor}x`)
  const tail = `.\\overline{${period}}`
  return {
    fraction,
    latex: `${sign}${whole || '0'}.${fixed}\\overline{${period}}`,
    method: rows(
      `${times(large)}=${sign}${after}${tail}`,
      `${times(small)}=${sign}${before}${tail}`,
      `${large - small}x=${sign}${after - before}`,
    ),
  }
}

/** A whole number written in another base; the digits beyond 9 are letters. */
function convertBase(text: string, from: number, to: number): string {
  // Lower case matches the letters of `DIGITS`, so FF and ff are the same number. One leading
  // minus is set aside below; a second one is refused as a digit.
  const written = withoutBrackets(text).replace(/\s/g, '').toLowerCase()
  const digits = written.replace(/^-/, '')
  if (!digits) throw new FormulaError('Escribe el número que quieres convertir.')
  let value = 0n
  for (const digit of digits) {
    const worth = DIGITS.indexOf(digit)
    // −1 means a sign that is no digit at all, such as a point; a worth of `from` or more is a
    // digit of some larger base, like 8 in octal.
    if (worth < 0 || worth >= from) {
      throw new FormulaError(`«${digit}» no es una cifra válida en base ${from}.`)
    }
    // Each digit moves the earlier ones up a place: ff in base 16 gives 15, then 15·16 + 15 = 255.
    // BigInt keeps this exact at any length.
    value = value * BigInt(from) + BigInt(worth)
  }
  // The minus returns only if the value is not zero, so −0 becomes 0.
  return `${written.startsWith('-') && value ? '-' : ''}${value.toString(to).toUpperCase()}`
}

/**
 * The position of a character is its worth, so the order must not change; it is read both ways,
 * from digit to worth and from remainder to letter.
 */
const DIGITS = '0123456789abcdefghijklmnopqrstuvwxyz'
/**
 * The most divisions, or digits of the number typed, for which the working is still written out.
 */
const LONGEST_TOLD = 12

/**
 * The keys are those of the form's operation list and must change along with it. A right shift of
 * a BigInt drops the remainder: 13 ≫ 2 is 3.
 */
const BIT_OPERATIONS = {
  and: { name: '\\text{AND}', apply: (a: bigint, b: bigint) => a & b },
  or: { name: '\\text{OR}', apply: (a: bigint, b: bigint) => a | b },
  xor: { name: '\\text{XOR}', apply: (a: bigint, b: bigint) => a ^ b },
  left: { name: '\\ll', apply: (a: bigint, b: bigint) => a << b },
  right: { name: '\\gg', apply: (a: bigint, b: bigint) => a >> b },
}
/**
 * Has no entry for the shifts; `build` makes their sentence itself and looks here only for the
 * other three.
 */
const BIT_REASONS = {
  and: 'Columna a columna: 1 solo si los dos bits son 1.',
  or: 'Columna a columna: 1 si alguno de los dos bits es 1.',
  xor: 'Columna a columna: 1 si los dos bits son distintos.',
}

/**
 * Euclid's algorithm, with the quotients as terms. 415/93 gives 4, 2, 6 and 7, with remainders 43,
 * 7, 1 and 0, hence [4; 2, 6, 7].
 */
function continuedFraction(num: bigint, den: bigint): Answer {
  const quotients: bigint[] = []
  const divisions: string[] = []
  const convergents: ExactFraction[] = []
  // The start values 1/0 and 0/1 let the first term go through the same recurrence as the others.
  // For 415/93 the convergents come out as 4, 9/2, 58/13 and 415/93.
  let [h, k, hBefore, kBefore] = [1n, 0n, 0n, 1n]
  // Ends when a remainder reaches zero, or after 30 terms at the latest.
  for (let [n, d] = [num, den]; d && quotients.length < 30; ) {
    // The `%` of BigInt takes the sign of the dividend; adding d and reducing again gives a
    // remainder from 0 to d − 1 for a positive d. So −7/3 starts with −3 and remainder 2, not −2
    // and −1, and the terms after the first are positive.
    const rest = ((n % d) + d) % d
    const quotient = (n - rest) / d
    quotients.push(quotient)
    divisions.push(`${n}=${quotient < 0n ? `(${quotient})` : quotient}\\cdot ${d}+${rest}`)
    ;[h, hBefore, k, kBefore] = [quotient * h + hBefore, h, quotient * k + kBefore, k]
    convergents.push(new ExactFraction(h, k))
    ;[n, d] = [d, rest]
  }
  // The first term is set apart by a semicolon and the rest by commas; an integer has no others
  // and shows as [5].
  const [first, ...others] = quotients
  const list = (separator: string) => (others.length ? `;${separator}${others.join(`,${separator}`)}` : '')
  const steps = [
    step(
      'Convergentes',
      convergents.map((fraction) => fraction.toLatex()).join(',\\ '),
      'Cada convergente es la mejor aproximación racional con su denominador.',
    ),
  ]
  // The divisions go in front of the convergents that come from them, unless there are too many to
  // follow.
  if (divisions.length <= LONGEST_TOLD) {
    const why = 'Se divide, y luego el divisor entre el resto: los cocientes son los términos.'
    steps.unshift(step('Divisiones sucesivas', rows(...divisions), why))
  }
  return { text: `[${first}${list(' ')}]`, latex: `\\left[${first}${list('\\ ')}\\right]`, steps }
}

function conversionSteps(digits: string, converted: string, from: number, to: number) {
  // Negative or long numbers get no working, only the result. Past this line the digits carry no
  // sign, which the expansion by places needs.
  if (digits.startsWith('-') || digits.length > LONGEST_TOLD || converted.length > 16) return []
  const value = BigInt(convertBase(digits, from, 10))
  const steps = []
  if (from !== 10) {
    // One term per nonzero digit, dropping a power of 0 and an exponent of 1: 101 in base 2
    // becomes 1·2² + 1. If every digit is zero the list is empty, and a plain 0 is written
    // instead.
    const terms = [...digits].flatMap((digit, i) => {
      const worth = DIGITS.indexOf(digit.toLowerCase())
      const power = digits.length - 1 - i
      return worth ? `${worth}${power ? `\\cdot ${from}${power > 1 ? `^{${power}}` : ''}` : ''}` : []
    })
    const why = 'Cada cifra vale según su lugar, como unidades, decenas y centenas.'
    steps.push(step('Pasar a decimal', rows(`${terms.join('+') || 0}`, `=${value}`), why))
  }
  // Zero would give a table without rows, so it is left out. A conversion from 10 to 10 passes
  // over both blocks and returns no steps.
  if (to !== 10 && value) {
    const lines: string[] = []
    // Divides until nothing is left, which yields the last digit first. 26 in base 16 gives the
    // rows 26 with remainder 10 (A) and 1 with remainder 1, read upwards as 1A.
    for (let rest = value; rest; rest /= BigInt(to)) {
      const digit = Number(rest % BigInt(to))
      const letter = digit > 9 ? `\\ (${DIGITS[digit]!.toUpperCase()})` : ''
      lines.push(`${rest} & ${digit}${letter}`)
    }
    const table = `\\begin{array}{r|l}\\text{n} & \\text{resto}\\\\ \\hline ${lines.join('\\\\')}\\end{array}`
    const why = `Los restos, leídos de abajo arriba, son las cifras en base ${to}.`
    steps.push(step(`Dividir entre ${to}`, table, why))
  }
  return steps
}
