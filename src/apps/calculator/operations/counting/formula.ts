/*
 * Writes a count as a formula in the user's letters, in plain text and in LaTeX side by side.
 * `symbolicCount` turns each quantity into a `Written`, `formulaOf` combines them by kind, and the
 * result is wrapped as an answer with its steps. A quantity that is a linear sum of letters is
 * also kept as coefficients, so that m − n or m + n − 1 comes out simplified; anything else is
 * joined as it was written.
 */
import { CombinatoricsError } from '../../../../engines/exact/counts.ts'
import { builtinFunctionNames, greekNames } from '../../../../engines/tree/names.ts'
import { type Answer, step } from '../submissions.ts'
import { definitionStep } from './count.ts'
import { type CountKind, notation } from './definitions.ts'
import type { CountArgument } from './read-line.ts'

/** 2n + 1 as {n: 2} and 1. */
interface LinearForm {
  /**
   * Coefficients by name, never zero after `added` or `scaled`, so an empty map means that the
   * form is a plain number.
   */
  terms: Map<string, bigint>
  k: bigint
}

/**
 * Sets and unreadable arguments have no place in a formula; `answerCount` deals with them before
 * it comes here.
 */
type Quantity = Extract<CountArgument, { type: 'num' | 'sym' }>

/** The general formula in the user's letters. */
export function symbolicCount(
  kind: CountKind,
  args: readonly Quantity[],
  reps: readonly Quantity[],
  warn?: string,
): Answer {
  const written = args.map(writeQuantity)
  const times = reps.map(writeQuantity)
  const formula = formulaOf(kind, written, times)
  const warnings = warn ? [warn] : []
  // With letters this is a warning and not a refusal, because values given later may still make
  // the sum right.
  if (kind === 'PR' && !addsUp(written[0]!, times)) {
    warnings.push(
      `Las repeticiones tienen que sumar el subíndice: ${times.map(({ text }) => text).join(' + ')} = ${written[0]!.text}.`,
    )
  }
  const shown = notation(
    kind,
    written.map(({ latex }) => latex),
    times.map(({ latex }) => latex),
  )
  return {
    text: formula.text,
    latex: formula.latex,
    store: formula.text,
    warnings,
    steps: [
      definitionStep(kind),
      step(
        'Con tus letras',
        `${shown} = ${formula.latex}`,
        'Vale para enteros no negativos. Da valor a las letras (por ejemplo m := 5) para obtener el número, o escribe un conjunto {a, b, c} para ver la lista.',
      ),
    ],
  }
}

/** Reads sums of letters with whole coefficients, such as 2(n + 1) − m; null for anything else. */
function parseLinearForm(text: string): LinearForm | null {
  // Splits into numbers, names and single signs, without spaces. 2n gives 2 and n, but mn stays
  // one name.
  const tokens = text.match(/\d+|[A-Za-z_]\w*|\S/g) ?? []
  let at = 0
  // Moves on only if the next token is one of the signs. The position `at` is shared by the three
  // nested functions, so each goes on where the last one stopped.
  const take = (...signs: string[]) => (signs.includes(tokens[at] ?? '') ? tokens[at++] : undefined)

  function sum(): LinearForm | null {
    let total = term()
    // A part that cannot be read makes `total` null, which ends the loop and passes the failure
    // up.
    for (let sign = take('+', '-'); sign && total; sign = take('+', '-')) {
      const next = term()
      total = next && added(total, next, sign === '-' ? -1n : 1n)
    }
    return total
  }
  function term(): LinearForm | null {
    let product = factor()
    // A product also goes on without a sign when a number, a name or a parenthesis follows, as in
    // 2(n + 1).
    while (product && (take('*') || /^[\w(]/.test(tokens[at] ?? ''))) {
      const next = factor()
      if (!next) return null
      // One of the two factors has to be a plain number: 2(n + 1) becomes 2n + 2, while n*n is not
      // linear and gives null.
      if (!next.terms.size) product = scaled(product, next.k)
      else if (!product.terms.size) product = scaled(next, product.k)
      else return null
    }
    return product
  }
  function factor(): LinearForm | null {
    const sign = take('-', '+')
    if (sign) {
      const inside = factor()
      return inside && scaled(inside, sign === '-' ? -1n : 1n)
    }
    if (take('(')) {
      const inside = sum()
      return take(')') ? inside : null
    }
    // Past the last token this reads an empty string, which is neither number nor letter and so
    // gives null.
    const token = tokens[at++] ?? ''
    if (/^\d+$/.test(token)) return { terms: new Map(), k: BigInt(token) }
    // A function name such as `sin` is refused; as a letter, its parenthesis would be read as a
    // multiplication.
    const isLetter = /^[A-Za-z_]/.test(token) && !builtinFunctionNames.has(token)
    return isLetter ? { terms: new Map([[token, 1n]]), k: 0n } : null
  }

  const form = sum()
  // Leftover tokens mean that only the beginning was linear: n^2 stops at the `^` and gives null.
  return at === tokens.length ? form : null
}

/** A quantity in both notations; `isPlain` holds for a single number or name, which needs no parentheses. */
interface Written {
  text: string
  latex: string
  isPlain: boolean
  /**
   * Null where the quantity isn't linear; it can then still be written, but not simplified.
   */
  form: LinearForm | null
}

/** A number or one letter: 2n and mn need parentheses before the sign of a factorial. */
const PLAIN = new RegExp(`^(?:\\d+|(?:[A-Za-z]|${[...greekNames.values()].join('|')})(?:_\\w+)?)$`)

function writeQuantity(quantity: Quantity): Written {
  if (quantity.type === 'num') return writeForm({ terms: new Map(), k: quantity.value })
  const { tex, linear } = quantity
  const isPlain = PLAIN.test(linear)
  // The user's own LaTeX is kept as long as the quantity stands alone; it is rewritten only when
  // it is combined with another one.
  return { text: linear, latex: tex, isPlain, form: parseLinearForm(linear) }
}

function formulaOf(kind: CountKind, [m, n]: Written[], reps: Written[]): { text: string; latex: string } {
  const one = writeForm({ terms: new Map(), k: 1n })
  // The 1 merely fills the gap where a kind has a single argument; P, PC and PR don't read
  // `second`.
  const [first, second] = [m!, n ?? one]
  switch (kind) {
    case 'P':
      return factorialOf(first)
    case 'PC':
      return factorialOf(combined(first, one, -1n))
    case 'VR':
      // The text needs parentheses around a compound exponent, but in LaTeX the braces already
      // hold it together.
      return {
        text: `${grouped(first).text}^${grouped(second).text}`,
        latex: `${grouped(first).latex}^{${second.latex}}`,
      }
    case 'V':
      return quotient(factorialOf(first), [factorialOf(difference(kind, first, second))])
    case 'C':
    case 'binom':
      return quotient(factorialOf(first), [factorialOf(difference(kind, first, second)), factorialOf(second)])
    case 'CR': {
      // For CR_{n+1,3} this is n + 4 − 1 = n + 3, and the first factorial below becomes that of n.
      const above = combined(combined(first, second, 1n), one, -1n)
      return quotient(factorialOf(above), [factorialOf(combined(first, one, -1n)), factorialOf(second)])
    }
    case 'PR':
      return quotient(factorialOf(first), reps.map(factorialOf))
  }
}

/** m − n, which must not be negative whatever the letters stand for. */
function difference(kind: CountKind, m: Written, n: Written): Written {
  const rest = combined(m, n, -1n)
  // A difference that still has letters, or that could not be read, is let through because its
  // sign is unknown. For C_{n,n+2} the letters cancel and −2 is left, which is refused for every
  // n.
  if (!rest.form || rest.form.terms.size || rest.form.k >= 0n) return rest
  const name = kind === 'V' ? 'V(m, n)' : 'C(m, n)'
  throw new CombinatoricsError(`En ${name} n no puede ser mayor que m: aquí n − m = ${-rest.form.k}.`)
}

function combined(a: Written, b: Written, sign: bigint): Written {
  if (a.form && b.form) return writeForm(added(a.form, b.form, sign))
  // When subtracting, the second quantity is put in parentheses unless it is plain, so that the
  // minus applies to all of it.
  const join = (field: 'text' | 'latex') =>
    `${a[field]}${sign > 0n ? '+' : '-'}${sign > 0n ? b[field] : grouped(b)[field]}`
  return { text: join('text'), latex: join('latex'), isPlain: false, form: null }
}

function factorialOf(quantity: Written) {
  const { text, latex } = grouped(quantity)
  return { text: `${text}!`, latex: `${latex}!` }
}

/**
 * A factorial or a power binds tighter than a sum or product, so without the parentheses 2n! would
 * mean 2·(n!).
 */
function grouped({ text, latex, isPlain }: Written) {
  return isPlain ? { text, latex } : { text: `(${text})`, latex: `\\left(${latex}\\right)` }
}

/**
 * Two or more factors below are wrapped in the text, as in m!/((m-2)!*2!); otherwise the division
 * would apply to the first one alone. In LaTeX the fraction bar does that.
 */
function quotient(above: { text: string; latex: string }, below: { text: string; latex: string }[]) {
  const product = below.map(({ text }) => text).join('*')
  return {
    text: `${above.text}/${below.length > 1 ? `(${product})` : product}`,
    latex: `\\frac{${above.latex}}{${below.map(({ latex }) => latex).join('\\cdot ')}}`,
  }
}

function writeForm(form: LinearForm): Written {
  const pieces = [...form.terms].map(([name, c]) => {
    const size = c < 0n ? -c : c
    // Turns a name into LaTeX: x_12 gets its subscript in braces, and a name of several letters
    // gets a backslash, so alpha_1 becomes \alpha_{1}.
    const latex = name.replace(/_(\w+)$/, '_{$1}').replace(/^(?=[A-Za-z]{2,}(?:_|$))/, '\\')
    return {
      sign: c < 0n ? '-' : '+',
      text: size === 1n ? name : `${size}*${name}`,
      latex: `${size === 1n ? '' : size}${latex}`,
    }
  })
  // A zero constant is left out next to letters, but written when it is all there is, so the
  // result is never empty.
  if (form.k !== 0n || !pieces.length) {
    const size = String(form.k < 0n ? -form.k : form.k)
    pieces.push({ sign: form.k < 0n ? '-' : '+', text: size, latex: size })
  }
  // The sign of the first piece is shown only when it is a minus.
  const join = (field: 'text' | 'latex') =>
    pieces.map((piece, i) => (i || piece.sign === '-' ? piece.sign : '') + piece[field]).join('')
  return { text: join('text'), latex: join('latex'), isPlain: PLAIN.test(join('text')), form }
}

/**
 * Subtracts the repetitions from the total and expects nothing to be left: n+1 with n and 1 leaves
 * 0. A quantity that isn't linear makes the result false, so the warning appears then too.
 */
function addsUp(total: Written, reps: Written[]): boolean {
  let rest = total.form
  for (const { form } of reps) rest = rest && form && added(rest, form, -1n)
  return rest !== null && rest.k === 0n && !rest.terms.size
}

function added(a: LinearForm, b: LinearForm, sign: bigint): LinearForm {
  // Works on a copy, because the same form is used again for other parts of the formula.
  const terms = new Map(a.terms)
  for (const [name, c] of b.terms) terms.set(name, (terms.get(name) ?? 0n) + sign * c)
  return withoutZeros({ terms, k: a.k + sign * b.k })
}

function scaled({ terms, k }: LinearForm, factor: bigint): LinearForm {
  // A factor of 0 empties the terms, which turns the form into the number 0.
  return withoutZeros({ terms: new Map([...terms].map(([name, c]) => [name, c * factor])), k: k * factor })
}

const withoutZeros = ({ terms, k }: LinearForm): LinearForm => ({
  terms: new Map([...terms].filter(([, c]) => c !== 0n)),
  k,
})
