import { FormulaError } from '../../../engines/tree/formula-error.ts'
import { type Dialect, readTokens } from '../../../engines/tree/grammar.ts'
import { hasCurrency } from '../../../engines/tree/money.ts'
import { builtinFunctionNames, countingLetterNames, greekNames } from '../../../engines/tree/names.ts'
import { guessesIn, guessTexts } from '../../../engines/tree/number-marks.ts'
import type { Token } from '../../../engines/tree/token.ts'
import { asideSign, tokensOf } from '../../../engines/tree/tokens.ts'
import { grouped, type Tree } from '../../../engines/tree/tree.ts'
import { Words } from '../../../engines/tree/words.ts'
import { type Spelling, writeText } from '../../../engines/tree/write-text.ts'
import { isSymbol } from '../analysis/default-symbols.ts'
import { withWholeDivisors } from '../calculator/divisors.ts'
import { MISREAD_FORMS } from '../units/table.ts'
import { findUnit, normalizeUnitText, PAID_HOUR, withUsualSigns } from '../units/unit.ts'
import { checkYears, splitConversion } from '../units-engine.ts'
import { isConstantName } from './evaluate.ts'
import { partedMeasures } from './mixed-measures.ts'

/**
 * A typed text in the one spelling that the language of quantities reads: `sen 30°`, `max(1,5; 2,5)`, `10 000 m`. Units and
 * constants win over functions of the same name, until they are called. A formula has letters of its own, such as Ec, and
 * those that were `declared`.
 */
export function unitsText(text: string, declared: Readonly<Record<string, string>> = {}): string {
  const [expression, target] = splitConversion(text)
  if (!expression) return text
  if (target) checkDivisors(target)
  const isPaid = hasCurrency(text)
  const spelling: Spelling = (tree, write) =>
    tree.kind === 'name' && tree.name === 'h' && isPaid ? PAID_HOUR : unitsBesideNumbers(tree, write)
  const written = writeText(treeOf(isPaid ? withWholeDivisors(expression) : expression, declared), spelling)
    .replaceAll("''", '″')
    .replaceAll("'", '′')
  if (target === null) return written
  checkYears(text.replace(expression, () => written))
  return `${written} → ${target}`
}

/** How the numerals of a line such as 1.500 were read. */
export function unitsNumerals(text: string): string[] {
  const [expression] = splitConversion(text)
  return expression ? guessTexts(guessesIn(treeOf(expression, {}))) : []
}

function treeOf(expression: string, declared: Readonly<Record<string, string>>): Tree {
  if (!expression.includes('=')) checkDivisors(expression)
  const isName = (word: string) =>
    Object.hasOwn(declared, word) ||
    isQuantityName(word) ||
    isSymbol(word) ||
    !(builtinFunctionNames.has(word) || GREEK_WORDS.has(word) || WITH_OTHERS.test(word))
  const isEquation = expression.includes('=')
  const names = isEquation ? isName : isQuantityName
  const dialect: Dialect = {
    names,
    functions: OF_QUANTITIES,
    keepsUnknown: true,
    hasUnits: true,
    hasOnlyValues: isEquation,
  }
  const aside: Token[] = []
  const parted = partedMeasures(expression.replace(LETTER_TIMES, '*'))
  const line = normalizeUnitText(parted.replaceAll('÷', ':')).replace(UNIT_SIGNS, (sign) =>
    asideSign(aside.push({ kind: 'name', text: sign, isOwn: true }) - 1),
  )
  return readTokens(tokensOf(line, new Words(dialect), aside), dialect)
}

/**
 * Books write R = 0,082 atm·L/mol·K and mean that both units divide; read from the left, the K would not. Throws the question. A letter
 * with a value is no unit.
 */
export function checkDivisors(text: string, vars: readonly string[] = []): void {
  for (const [, above, below, next] of withUsualSigns(text).matchAll(HALF_DIVIDED)) {
    const isUnits = [above, below, next].every((word) => {
      const name = word!.replace(/[\^⁻\d²³⁴]+$/, '')
      return !vars.includes(name) && findUnit(name)
    })
    if (isUnits)
      throw new FormulaError(
        `¿${above}/(${below}·${next}) o (${above}/${below})·${next}? Escribe uno de los dos.`,
      )
  }
}

const UNIT = String.raw`([\p{L}°]+(?:\^?-?\d|[²³⁴])?)`
const HALF_DIVIDED = new RegExp(
  String.raw`${UNIT} ?/ ?${UNIT}(?: ?\* ?| |(?<=[\d²³⁴]))${UNIT}(?![\p{L}(])`,
  'gu',
)

/** The x of 3 m x 4 m. */
const LETTER_TIMES = /(?<=[\p{L}\p{N}°%)]\s+)x(?=\s+[\d.,(√])/giu

/**
 * What is an operand among units alone: the °C of J/°C, and the 1 of "5 1/h", which is how results are shown. And [H+], a
 * concentration.
 */
const UNIT_SIGNS =
  /[Δd]?\[[A-Z][^\][]*\]|Δ?°[CFR](?!\p{L})|(?<=[*/(]\s*)°(?!\p{L})|‰|(?<=[\d)]\s+)1(?=\s*\/\s*\(?[\p{L}°])/gu

/** 5 km/h stays as it was written: there a unit belongs to its number. */
const unitsBesideNumbers: Spelling = (tree, write) => {
  const isRoot =
    (tree.kind === 'call' && tree.name === 'nthRoot') || (tree.kind === 'operation' && tree.sign === '√')
  if (isRoot && tree.parts.length > 1) return `root(${tree.parts.map(write).join(', ')})`
  const inside = grouped(tree)
  if (inside && tree.kind === 'bracket') {
    if (tree.open === '|') return `abs(${write(inside)})`
    // 1½ is a number, as 1.5 is.
    const [, whole = 0, top, bottom] = /^(?:(\d+)\+)?(\d+)\/(\d+)$/.exec(write(inside)) ?? []
    if (top) return String(Number(whole) + Number(top) / Number(bottom))
  }
  if (tree.kind !== 'operation' || tree.sign) return undefined
  const [left, right] = tree.parts.map(write) as [string, string]
  // °C is one unit.
  return left + (left.endsWith('°') && !tree.isApart ? '' : ' ') + right
}

/** They become their letters. */
const GREEK_WORDS = new Set(['π', ...greekNames.values()])

/** Functions and Greek letters that are written together with others: mgsenα, 2piR. */
const WITH_OTHERS =
  /s[ei]n|cos|tan|tg|ln|log|exp|sqrt|raiz|^(?:pi|mu|rho|alpha|beta|theta|lambda|omega|tau)(?=\p{L})/u

const OF_QUANTITIES: Dialect['functions'] = { min: 'list', max: 'list', hypot: 'list', root: [2] }

/**
 * A letter that is not of this alphabet is one of the user's, like x0; m3 is a cubic metre, and dBm no day·byte·metre. Before a bracket, C
 * counts.
 */
const isQuantityName = (word: string) =>
  !word.startsWith('π') &&
  !countingLetterNames.includes(word) &&
  (MISREAD_FORMS.has(word) ||
    /^[^\x20-\x7e]|^dB\p{L}?$|^\p{L}\d+$/u.test(word) ||
    findUnit(word.replace(/[23]$/, '')) !== null ||
    isConstantName(word))
