import {
  isAccessorNode,
  isArrayNode,
  isAssignmentNode,
  isConditionalNode,
  isConstantNode,
  isFunctionNode,
  isOperatorNode,
  isParenthesisNode,
  isRangeNode,
  isRelationalNode,
  isSymbolNode,
  type MathNode,
} from 'mathjs'
import { mathNumber } from '../../../engines/numeric/library.ts'
import { preprocess } from '../../../engines/numeric/preprocess.ts'
import { calleeOf, isLibraryFunction } from '../../../engines/numeric/tree-checks.ts'
import { builtinConstantNames } from '../../../engines/tree/names.ts'
import { fail } from './errors.ts'
import { plainLogic } from './logic-words.ts'
import { type KnownNames, LETTER, NAME, OWN_FUNCTIONS, WORD_OPERATORS } from './names.ts'
import {
  equalsToComparison,
  outsideQuotes,
  QUOTED,
  SINGLE_EQUALS,
  splitOutside,
  withDecimalPoints,
  wordPattern,
} from './scanning.ts'
import { rewriteSetExpression, SET_FUNCTIONS } from './set-notation.ts'
import { setUnitsAside } from './unit-notation.ts'

/** A formula of an algorithm. The run, the typeset field and the Python script are all made from this one reading. */
export type Expression =
  | { kind: 'number'; value: number }
  | { kind: 'logical'; value: boolean }
  /** As written, holes included. */
  | { kind: 'text'; value: string }
  /** 10 m/s, or a unit alone. */
  | { kind: 'quantity'; amount: number | null; unit: string }
  | { kind: 'name'; name: string }
  | { kind: 'group'; inside: Expression }
  /** `name` is the expression library's: add, unaryMinus, smallerEq. */
  | { kind: 'operator'; name: string; args: Expression[] }
  /** a < b ≤ c */
  | { kind: 'chain'; relations: string[]; args: Expression[] }
  | { kind: 'call'; name: string; args: Expression[] }
  /** An argument given by name. */
  | { kind: 'named'; name: string; inside: Expression }
  | { kind: 'element'; inside: Expression; args: Expression[] }
  | { kind: 'list'; args: Expression[] }
  | { kind: 'range'; start: Expression; end: Expression; step: Expression | null }
  | { kind: 'choice'; condition: Expression; yes: Expression; no: Expression }
  | { kind: 'conversion'; inside: Expression; unit: string }

export type ExpressionOf<Kind> = Extract<Expression, { kind: Kind }>

/** The name that the degree sign multiplies by. */
export const DEGREE = 'tvDeg'

/**
 * Reads a formula; throws when it has no reading. With `anyName`, names that are not known stay whole instead of
 * being cut into a product of known ones.
 */
export function parseExpression(text: string, names: KnownNames, { anyName = false } = {}): Expression {
  const sides = splitOutside(text, ARROW)
  if (sides.length > 1) {
    const unit = sides.pop()!.trim()
    if (!sides.join('').trim()) fail('Falta la magnitud antes de «→»: por ejemplo, 72 km/h → m/s.')
    if (!unit) fail('Falta la unidad después de «→»: por ejemplo, 72 km/h → m/s.')
    return { kind: 'conversion', inside: parseExpression(sides.join('→'), names, { anyName }), unit }
  }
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

  // What the calculator's reader would alter or refuse waits here, behind a name that it leaves alone.
  const aside = new Map<string, Expression>()
  const setAside = (expression: Expression) => {
    const token = `TVPIECE${aside.size}_`
    aside.set(token, expression)
    return ` ${token} `
  }
  let plain = text.replace(QUOTED, (quoted) => setAside({ kind: 'text', value: quoted.slice(1, -1) }))
  plain = equalsToComparison(plainLogic(withDecimalPoints(plain), names)).replace(REMAINDER, ' mod ')
  // The library has no integer division: 7 div 2 waits in its tree as 7/div/2, which binds as tightly.
  if (!names.vars.includes('div'))
    plain = plain.replace(QUOTIENT, () => `/${setAside({ kind: 'name', name: '//' })}/`)
  plain = plain.replace(argumentName, (_, name) => setAside({ kind: 'name', name }))
  plain = setUnitsAside(rewriteSetExpression(plain), names, (unit, amount) =>
    setAside({ kind: 'quantity', amount, unit }),
  )

  const divided = anyName ? null : DIVIDED_PRODUCT.exec(plain)
  if (divided) {
    const [, factor, next] = divided
    const other = next === '(' ? '(…)' : next
    fail(
      `«/${factor}${other}» se puede leer de dos maneras: escribe /(${factor}${other}) para dividir entre todo, o /${factor}·${other} para dividir solo entre ${factor}.`,
    )
  }

  const vars = [...names.vars, 'verdadero', 'falso', 'end']
  const functions = [...names.functions, ...OWN_FUNCTIONS, ...SET_FUNCTIONS]
  if (anyName) addUnknownNames(plain, vars, functions)
  // Where there is no n2, it is a variable that lacks its value and not twice n.
  else vars.push(...(plain.match(NUMBERED_NAME) ?? []).filter((name) => !builtinConstantNames.has(name)))
  const unprimed = (name: string) => name.replaceAll('′', PRIME)
  const strict = preprocess(unprimed(plain), {
    vars: [...vars.map(unprimed), ...aside.keys()],
    functions: functions.map(unprimed),
    isProgram: true,
  })
  return fromLibraryTree(mathNumber.parse(strict), aside)
}

export const withoutGroups = (node: Expression): Expression =>
  node.kind === 'group' ? withoutGroups(node.inside) : node

/** The value of a number written with or without a sign, else null. */
export function literalNumber(expression: Expression): number | null {
  const node = withoutGroups(expression)
  if (node.kind === 'number') return node.value
  const inner = node.kind === 'operator' && node.name === 'unaryMinus' ? literalNumber(node.args[0]!) : null
  return inner === null ? null : -inner
}

/** The angle of 30°, else null. */
export function degreesOf(expression: Expression): Expression | null {
  const node = withoutGroups(expression)
  const [angle, sign] = node.kind === 'operator' && node.name === 'multiply' ? node.args : []
  return sign?.kind === 'name' && sign.name === DEGREE ? angle! : null
}

const ARROW = /→|->/
const PRIME = 'TVPRIME'
/** In b/2a, the letter may stand above the bar or below it. */
const DIVIDED_PRODUCT = new RegExp(
  `/\\s*(\\d[\\d.]*)\\s*(?!TVPIECE|[eE][-+]?\\d|${wordPattern([...WORD_OPERATORS].join('|'))})(${NAME}|\\()`,
  'u',
)

/** A percent sign between two operands. After one alone it means hundredths, and «15% x» could be either. */
const REMAINDER = new RegExp(
  `(?<=[\\p{L}\\d_′)\\]]\\s*)%(?!(?<=\\d%)\\s)(?=\\s*(?!${wordPattern('and|or|xor|mod')})[\\p{L}\\d(.[])`,
  'gu',
)
const QUOTIENT = /(?<=[\p{L}\d_′)\]]\s*)(?:\/\/|(?<![\p{L}_])div(?![\p{L}\d_]))(?=\s*[-\p{L}\d(.[])/giu
const NUMBERED_NAME = new RegExp(
  `(?<![\\d.${LETTER}])(?!log_?\\d)[${LETTER}]+\\d+(?![${LETTER}\\d′]|\\s*\\()`,
  'g',
)
const argumentName = new RegExp(`(?<=[(,]\\s*)(${NAME})\\s*(?=${SINGLE_EQUALS.source})`, 'g')

function looksLikeSentence(text: string, { vars, functions }: KnownNames): boolean {
  if (!/^\s*[¡¿]?\p{L}+(?:[\s,.:!¡¿?]+\p{L}+)+[\s!?.]*$/u.test(text)) return false
  const words = text.match(/\p{L}+/gu)!
  const isKnown = (word: string) =>
    vars.includes(word) || functions.includes(word) || WORD_OPERATORS.has(word) || isLibraryFunction(word)
  return words.some((word) => word.length > 2) && !words.some(isKnown)
}

function addUnknownNames(text: string, vars: string[], functions: string[]): void {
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
    if (opening) functions.push(name)
    else if (name.length < 3 ? !/^(?:ln|tg)$/.test(name) : !isLibraryFunction(name)) vars.push(name)
  }
}

/** The library reads ¬x > 3 as (¬x) > 3. Here a negation holds for the whole comparison. */
function negationFirst(node: ExpressionOf<'operator' | 'chain'>): Expression {
  const [first, ...others] = node.args
  const isJoined = node.kind === 'operator' && /^(?:and|or|xor|not)$/.test(node.name)
  if (isJoined || !others.length || first?.kind !== 'operator' || first.name !== 'not') return node
  return { ...first, args: [{ ...node, args: [first.args[0]!, ...others] }] }
}

function fromLibraryTree(tree: MathNode, aside: Map<string, Expression>): Expression {
  const primed = (name: string) => name.replaceAll(PRIME, '′')
  function read(node: MathNode): Expression {
    if (isConstantNode(node)) {
      const value: unknown = node.value
      if (typeof value === 'boolean') return { kind: 'logical', value }
      if (typeof value === 'number') return { kind: 'number', value }
      fail('La fórmula no dio ningún valor.')
    }
    if (isSymbolNode(node)) {
      if (node.name === 'verdadero' || node.name === 'falso')
        return { kind: 'logical', value: node.name === 'verdadero' }
      return aside.get(node.name) ?? { kind: 'name', name: primed(node.name) }
    }
    if (isParenthesisNode(node)) return { kind: 'group', inside: read(node.content) }
    if (isOperatorNode(node)) {
      const args = node.args.map(read)
      const [dividend, word] = args[0]?.kind === 'operator' ? args[0].args : []
      const isQuotient = word?.kind === 'name' && word.name === '//'
      return isQuotient
        ? { kind: 'operator', name: 'div', args: [dividend!, args[1]!] }
        : negationFirst({ kind: 'operator', name: node.fn, args })
    }
    if (isRelationalNode(node))
      return negationFirst({ kind: 'chain', relations: node.conditionals, args: node.params.map(read) })
    if (isFunctionNode(node)) return { kind: 'call', name: primed(calleeOf(node)), args: node.args.map(read) }
    if (isAccessorNode(node))
      return { kind: 'element', inside: read(node.object), args: node.index.dimensions.map(read) }
    if (isArrayNode(node)) {
      const args = node.items.map(read)
      return args.length === 1 && args[0]!.kind === 'range' ? args[0]! : { kind: 'list', args }
    }
    if (isRangeNode(node))
      return {
        kind: 'range',
        start: read(node.start),
        end: read(node.end),
        step: node.step && read(node.step),
      }
    if (isConditionalNode(node)) {
      return {
        kind: 'choice',
        condition: read(node.condition),
        yes: read(node.trueExpr),
        no: read(node.falseExpr),
      }
    }
    const target = isAssignmentNode(node) ? read(node.object) : null
    if (!isAssignmentNode(node) || target?.kind !== 'name') fail('Escribe una sola fórmula en cada renglón.')
    return { kind: 'named', name: target.name, inside: read(node.value) }
  }
  return read(tree)
}
