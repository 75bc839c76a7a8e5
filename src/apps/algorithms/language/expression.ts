import { isLibraryFunction } from '../../../engines/numeric/tree-checks.ts'
import { isGoldenRatio } from '../../../engines/text/constant-as-letter.ts'
import { isSameName } from '../../../engines/text/defined-names.ts'
import { valueMissing } from '../../../engines/text/values-told.ts'
import { settleCommas } from '../../../engines/tree/commas.ts'
import { type Dialect, readTokens } from '../../../engines/tree/grammar.ts'
import { PRODUCT } from '../../../engines/tree/levels.ts'
import {
  builtinConstantNames,
  functionAliases,
  inverseTrigFunctionNames,
  trigFunctionNames,
} from '../../../engines/tree/names.ts'
import { type Guess, guessesIn, isDoubtful, settleNumerals } from '../../../engines/tree/number-marks.ts'
import { plainNumeral } from '../../../engines/tree/plain-numeral.ts'
import { endsOperand, type Token } from '../../../engines/tree/token.ts'
import { asideSign, tokensOf } from '../../../engines/tree/tokens.ts'
import type { Tree } from '../../../engines/tree/tree.ts'
import { Words } from '../../../engines/tree/words.ts'
import { fail } from './errors.ts'
import { DEGREE, type Expression, expressionOf, PRIME, UNIT_MARK } from './from-tree.ts'
import { plainLogic } from './logic-words.ts'
import { type KnownNames, LETTER, NAME, OWN_FUNCTIONS, WORD_OPERATORS } from './names.ts'
import {
  equalsToComparison,
  outsideQuotes,
  QUOTED,
  SINGLE_EQUALS,
  splitOutside,
  wordPattern,
} from './scanning.ts'
import { SET_LEVELS } from './set-notation.ts'
import { setUnitsAside, withArrow } from './unit-notation.ts'

export type { Expression, ExpressionOf } from './from-tree.ts'

/**
 * Reads a formula; throws when it has no reading. With `anyName`, names that are not known stay whole instead of
 * being cut into a product of known ones. `guesses` takes what is to be told of its numbers.
 */
export function parseExpression(
  text: string,
  names: KnownNames,
  options: { anyName?: boolean; guesses?: Guess[] } = {},
): Expression {
  const { anyName = false, guesses } = options
  // The last arrow gives the unit and the rest is read again by this same function, so a → b → c
  // nests one conversion in another. `options` goes along, so the inner call fills the same
  // `guesses`.
  const sides = splitOutside(withArrow(text, names), ARROW)
  if (sides.length > 1) {
    const unit = sides.pop()!.trim()
    if (!sides.join('').trim()) fail('Falta la magnitud antes de «→»: por ejemplo, 72 km/h → m/s.')
    if (!unit) fail('Falta la unidad después de «→»: por ejemplo, 72 km/h → m/s.')
    return { kind: 'conversion', inside: parseExpression(sides.join('→'), names, options), unit }
  }
  // The split leaves an arrow inside brackets where it was, so one that is still outside quotes
  // here is in the wrong place.
  if (ARROW.test(outsideQuotes(text))) {
    fail('La conversión «→ unidad» va al final, fuera de paréntesis: w := v → km/h.')
  }
  if (/:=|←/.test(outsideQuotes(text)))
    fail('Con «:=» se guarda un solo valor, al principio de un renglón: x := 3.')
  if (!text.trim()) fail('Falta un valor.')
  if (/^\s*leer /i.test(text))
    fail('Los datos se dan arriba: escribe sus nombres en «parámetros», y sus valores en «probar».')
  if (!anyName && looksLikeSentence(text, names))
    fail(`«${text.trim()}» parece un texto: escríbelo entre comillas, "${text.trim()}".`)

  // What algorithms have of their own stands aside, as operands, marks and signs of the common grammar.
  const aside: Token[] = []
  // `push` returns the new length, so the index of the token just stored is one less. `tokensOf`
  // gets the same `aside` list to put the tokens back.
  const setAside = (token: Token) => asideSign(aside.push(token) - 1)
  const sign = (text: string) => setAside({ kind: 'sign', text })
  // The tree made here is the key under which `expressionOf` finds the operand, by identity: the
  // very same object has to come back from the grammar.
  const operand = (written: string, own: Expression) => {
    const tree: Tree = { kind: 'name', name: written }
    operands.set(tree, own)
    return setAside({ kind: 'operand', text: written, tree })
  }
  const operands = new Map<Tree, Expression>()
  let plain = text
    .replace(QUOTED, (quoted) => operand('""', { kind: 'text', value: quoted.slice(1, -1) }))
    .replaceAll('′', PRIME)
  // Logic goes before the remainder: in «50% ∧ b» the sign has become the word `and` by then, and
  // REMAINDER refuses a % that stands before such a word.
  plain = equalsToComparison(plainLogic(plain, names)).replace(REMAINDER, ' mod ')
  if (!names.vars.includes('div')) plain = plain.replace(QUOTIENT, () => sign('div'))
  // A unit after its amount becomes a mark on the operand before it, as in 20 m. A unit without an
  // amount becomes an operand of its own, with a null amount.
  plain = setUnitsAside(plain, names, (unit, isAmount) =>
    isAmount
      ? setAside({ kind: 'mark', text: UNIT_MARK + unit })
      : operand(unit, { kind: 'quantity', amount: null, unit }),
  )
    .replace(/\.{2,3}|…/g, () => sign('..'))
    .replace(/[\\∆∅]|!=/g, (found) => ({ '\\': '∖', '∆': '△', '∅': '{}' })[found] ?? ' != ')

  const vars = [
    ...names.vars,
    'verdadero',
    'falso',
    'end',
    ...[...plain.matchAll(argumentName)].map(([, name]) => name!),
  ]
  const functions = [...names.functions, ...OWN_FUNCTIONS]
  if (anyName) addUnknownNames(plain, vars, functions)
  // Where there is no n2, it is a variable that lacks its value and not twice n. But ln2 and sen30 have their argument.
  else {
    const isKnown = (name: string) => names.vars.some((known) => isSameName(known, name))
    vars.push(
      ...(plain.match(NUMBERED_NAME) ?? []).filter((name) => !isNumberedFunction(name) && !isKnown(name)),
    )
  }
  // The text already has PRIME in place of ′, so the names must be changed alike or x′ would not
  // be recognised.
  const dialect: Dialect = {
    names: vars.map(unprimed),
    functions: Object.fromEntries(functions.map((name) => [unprimed(name), 'list'])),
    ...{ keepsUnknown: true, isProgram: true, hasPlainPowers: true, hasOnlyValues: true, signs: SIGNS },
  }
  const tokens = tokensOf(plain, new Words(dialect), aside)
  const tree = readTokens(quotientsIn(tokens, dialect).map(inProgram), dialect)
  guesses?.push(...guessesIn(tree))
  const expression = expressionOf(tree, operands, { vars: vars.map(unprimed), anyName })
  if (!anyName && !isGoldenRatio(plain)) refuseGreekLetters(tokens, names.vars)
  return expression
}

/** φ and τ are 1.618… and 2π among numbers. In V·cos φ somebody has forgotten to give φ its value. */
function refuseGreekLetters(tokens: readonly Token[], vars: readonly string[]): void {
  // A formula with φ and no variable of the program keeps φ as a number. With V known, V·cos φ has
  // both a Greek letter without a value and a variable, and fails.
  const letters = tokens.flatMap(({ kind, text }) => (kind === 'name' ? text : []))
  const missing = letters.find((name) => /^(?:phi|tau)$/.test(name) && !vars.includes(name))
  if (missing && letters.some((name) => vars.includes(name))) fail(valueMissing(missing))
}

export const withoutGroups = (node: Expression): Expression =>
  node.kind === 'group' ? withoutGroups(node.inside) : node

/** The value of a number written with or without a sign, else null. */
export function literalNumber(expression: Expression): number | null {
  const node = withoutGroups(expression)
  if (node.kind === 'number') return node.value
  // Signs and brackets may nest: −(−3) goes down to 3, comes back as −3 and ends as 3.
  const inner = node.kind === 'operator' && node.name === 'unaryMinus' ? literalNumber(node.args[0]!) : null
  return inner === null ? null : -inner
}

/** The angle of 30°, else null. */
export function degreesOf(expression: Expression): Expression | null {
  // `from-tree.ts` writes 30° as a bracket around 30 · DEGREE, so the bracket comes off first. In
  // an exponent the factor is π/180 instead, and the answer is null.
  const node = withoutGroups(expression)
  const [angle, sign] = node.kind === 'operator' && node.name === 'multiply' ? node.args : []
  return sign?.kind === 'name' && sign.name === DEGREE ? angle! : null
}

/**
 * Without the g flag, `test` keeps no position between calls.
 */
const ARROW = /→|->/
const unprimed = (name: string) => name.replaceAll('′', PRIME)
/** ⊻ is tighter than ∨. */
const SIGNS = new Map([...SET_LEVELS, ['div', PRODUCT] as const, ['⊻', 2.5] as const])

/** 10:2 is a quotient, as no list goes from 10 up to 2. With a letter in it, it may be one. */
function quotientsIn(tokens: readonly Token[], dialect: Dialect): readonly Token[] {
  // With ? the colon may part the two branches of a choice, and with [ it may be a range of a
  // list.
  if (
    !tokens.some(({ text }) => text === ':') ||
    tokens.some(({ kind, text }) => kind === 'name' || kind === 'function' || /^[?[]$/.test(text))
  )
    return tokens
  const settled = settleCommas(tokens, dialect)
  const settle = settleNumerals(settled.flatMap(({ kind, text }) => (kind === 'number' ? text : [])))
  // What is no number gives NaN, and any comparison with NaN is false, so (10):(2) keeps its
  // colon.
  const value = (token?: Token) =>
    token?.kind === 'number'
      ? Number(plainNumeral(isDoubtful(token.text) ? settle(token.text).read : token.text))
      : Number.NaN
  return settled.map((token, at) => {
    // 10:-3:1 has a step.
    const isAlone = settled.slice(Math.max(0, at - 3), at + 4).filter(({ text }) => text === ':').length === 1
    // In 5-10:2 the minus follows an operand and subtracts, so 10:2 is still a quotient. In -10:2
    // it belongs to the 10, and the range stays.
    const isNegative = settled[at - 2]?.text === '-' && !endsOperand(settled[at - 3])
    const isQuotient =
      token.text === ':' && isAlone && !isNegative && value(settled[at - 1]) > value(settled[at + 1])
    return isQuotient ? { ...token, text: '÷' } : token
  })
}

/** In max(a,1,2) a program has three numbers. */
const inProgram = (token: Token): Token => {
  // `plainLogic` wrote ⊻ as a word; here it becomes the sign again, the spelling for which SIGNS
  // and the operator table have an entry.
  if (token.kind === 'function' && token.text.length > 1) return { ...token, isOwn: true }
  return token.text === 'xor' ? { ...token, text: '⊻' } : token
}

/**
 * The final digits come off and an alias is resolved before the lookup, so sen30 is judged by
 * «sen».
 */
const isNumberedFunction = (name: string) => {
  const letters = name.replace(/\d+$/, '')
  const known = functionAliases.get(letters) ?? letters
  return (
    trigFunctionNames.has(known) || inverseTrigFunctionNames.has(known) || /^(?:ln|log|sqrt)$/.test(known)
  )
}

/** A percent sign between two operands. After one alone it means hundredths, and «15% x» could be either. */
const REMAINDER = new RegExp(
  `(?<=[\\p{L}\\d_′)\\]]\\s*)%(?!(?<=\\d%)\\s)(?=\\s*(?!${wordPattern('and|or|xor|mod')})[\\p{L}\\d(.[])`,
  'gu',
)
const QUOTIENT = /(?<=[\p{L}\d_′)\]]\s*)(?:\/\/|(?<![\p{L}_])div(?![\p{L}\d_]))(?=\s*[-\p{L}\d(.[])/giu
/**
 * n2 matches, but not the n2 of 3n2, nor n2 before a bracket, nor log_2, whose digit is a base.
 */
const NUMBERED_NAME = new RegExp(
  `(?<![\\d.${LETTER}])(?!log_\\d)[${LETTER}]+\\d+(?![${LETTER}\\d′]|\\s*\\()`,
  'g',
)
const argumentName = new RegExp(`(?<=[(,]\\s*)(${NAME})\\s*(?=${SINGLE_EQUALS.source})`, 'g')

function looksLikeSentence(text: string, { vars, functions }: KnownNames): boolean {
  // A digit or an operator anywhere rules a sentence out. «Hola mundo» passes, while «a b» fails
  // the later test of length and is left as a product.
  if (!/^\s*[¡¿]?\p{L}+(?:[\s,.:!¡¿?]+\p{L}+)+[\s!?.]*$/u.test(text)) return false
  const words = text.match(/\p{L}+/gu)!
  const isKnown = (word: string) =>
    vars.includes(word) || functions.includes(word) || WORD_OPERATORS.has(word) || isLibraryFunction(word)
  return words.some((word) => word.length > 2) && !words.some(isKnown)
}

function addUnknownNames(text: string, vars: string[], functions: string[]): void {
  // The first alternative consumes the e of 2e5 without capturing a name, so the exponent does not
  // become a variable.
  for (const [, name, opening] of text.matchAll(
    new RegExp(`(?:\\d[eE](?=[-+]?\\d))|(${NAME})(\\s*\\()?`, 'g'),
  )) {
    if (
      !name ||
      WORD_OPERATORS.has(name) ||
      builtinConstantNames.has(name) ||
      /^(?:π|deg|oo|log_\w+)$/.test(name)
    )
      continue
    // Both arrays belong to the caller and grow here, so this has to run before the dialect is
    // built from them. A name before a bracket is a function; the name of a library function
    // without one is not taken as a variable.
    if (opening) functions.push(name)
    else if (name.length < 3 ? !/^(?:ln|tg)$/.test(name) : !isLibraryFunction(name)) vars.push(name)
  }
}
