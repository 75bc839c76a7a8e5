import { ExactFraction, fractionOne, fractionZero } from '../../../engines/exact/fraction.ts'
import { readLine } from '../../../engines/tree/grammar.ts'
import { grouped, type Tree } from '../../../engines/tree/tree.ts'
import { writeText } from '../../../engines/tree/write-text.ts'
import { digitsOf, MOST_DIGITS, refuseDigits, refuseOversize } from './size.ts'

/** The exact coefficient of each product of letters: that of 2xy under "x*y", a number under "". */
export type Polynomial = ReadonlyMap<string, ExactFraction>

/** The exact value of a text such as 3/4, -2,5 or 2^-3(1+1/2); undefined for anything else. */
export function parseCell(text: string): ExactFraction | undefined {
  try {
    return constantOf(polynomialOf(readLine(text)))
  } catch {
    return undefined
  }
}

/** A sum, a difference or a product of numbers and letters. Throws for any other tree. */
export function polynomialOf(tree: Tree): Polynomial {
  const found = termsOf(tree)
  if (!found) throw new Error(`No entiendo «${writeText(tree)}» entre sumas y productos de números y letras.`)
  refuseOversize([...found.values()])
  return found
}

export const difference = (a: Polynomial, b: Polynomial): Polynomial => sum(a, scaled(b, -1))

/** A whole power, refused before it is computed when it would be too long. */
export function exactPower(base: ExactFraction, exponent: number): ExactFraction {
  refuseDigits(digitsOf([base]) * Math.abs(exponent), MOST_DIGITS)
  return base.pow(exponent)
}

/** Enough to name the terms of too high a degree. */
const HIGHEST_POWER = 5

function termsOf(tree: Tree): Polynomial | undefined {
  if (tree.kind === 'number') return number(ExactFraction.from(tree.digits))
  if (tree.kind === 'name' && !NUMBERS.has(tree.name))
    return new Map([[withSubscript(tree.name), fractionOne]])
  const inside = tree.kind === 'bracket' && tree.open === '(' && grouped(tree)
  if (inside) return polynomialOf(inside)
  if (tree.kind !== 'operation') return undefined
  const [a, b] = tree.parts.map(polynomialOf) as [Polynomial, Polynomial?]
  if (!b)
    return tree.sign === '-'
      ? scaled(a, -1)
      : tree.sign === '%'
        ? scaled(a, new ExactFraction(1, 100))
        : undefined
  const [base, other] = [constantOf(a), constantOf(b)]
  switch (tree.sign) {
    case '+':
      return sum(a, b)
    case '-':
      return difference(a, b)
    case '/':
    case '÷':
    case ':':
      return other && scaled(a, fractionOne.div(other))
    case '^':
      if (!other?.isInt() || other.abs().cmp(4096) > 0) return undefined
      return base
        ? number(exactPower(base, other.toNumber()))
        : other.cmp(1) >= 0 && other.cmp(HIGHEST_POWER) <= 0
          ? Array<Polynomial>(other.toNumber()).fill(a).reduce(product)
          : undefined
    default:
      return /^[*·×]?$/.test(tree.sign) ? product(a, b) : undefined
  }
}

/** Unknowns may be numbered: x1, x_2. */
export const isNumbered = (word: string) => /^\p{L}_?\d+$/u.test(word)

/** x1 as the algebra engine writes it: x_1. */
export const withSubscript = (name: string) => name.replace(/(?<!_\p{L}+)_?(?=\d+$)/u, '_')

const NUMBERS = new Set(['pi', 'Infinity', 'true', 'false'])

const number = (value: ExactFraction): Polynomial => new Map([['', value]])

const constantOf = (terms: Polynomial) => (terms.size === 1 ? terms.get('') : undefined)

const scaled = (terms: Polynomial, factor: ExactFraction | number): Polynomial =>
  new Map([...terms].map(([letters, value]) => [letters, value.mul(factor)]))

/** Terms that cancel stay, with 0: x is an unknown of x − x = 1, too. */
function sum(a: Polynomial, b: Polynomial): Polynomial {
  const terms = new Map(a)
  for (const [letters, value] of b) terms.set(letters, value.add(terms.get(letters) ?? fractionZero))
  return terms
}

function product(a: Polynomial, b: Polynomial): Polynomial {
  const times = (letters: string, factor: ExactFraction): Polynomial =>
    new Map(
      [...b].map(([others, value]) => [
        [...letters.split('*'), ...others.split('*')].filter(Boolean).sort().join('*'),
        value.mul(factor),
      ]),
    )
  return [...a].map(([letters, value]) => times(letters, value)).reduce(sum)
}
