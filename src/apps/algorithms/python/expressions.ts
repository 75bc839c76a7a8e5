/*
 * Turns a formula of the calculator's language into Python source. `translateExprText` parses the
 * text, and `translateNode` goes down the tree, building each fragment from those of its children.
 * A child's level tells its parent whether to add brackets, and its kind whether a sign means
 * numbers, texts, sets or lists. Calls are handed to `translateCall` and operations on lists to
 * `listOperation`, while notes and needed modules gather in the shared context. Formulas inside a
 * text come back through `translateExprText`, so one that cannot be read spoils only its own
 * place.
 */
import { makeQuantity } from '../../../domain/quantities/quantity.ts'
import { parseUnit } from '../../../domain/quantities/units/unit.ts'
import { translateRunError } from '../language/errors.ts'
import {
  degreesOf,
  type Expression,
  type ExpressionOf,
  literalNumber,
  parseExpression,
  withoutGroups,
} from '../language/expression.ts'
import { parseTextTemplate } from '../language/scanning.ts'
import { fromDegrees, normalized, numericKind, translateCall } from './calls.ts'
import {
  atLevel,
  binary,
  called,
  type Fragment,
  fragment,
  Level,
  mergeKinds,
  numberFragment,
  pythonName,
  stringLiteral,
  supported,
  type Translation,
  whole,
} from './fragment.ts'
import { listOperation } from './lists.ts'

/** A formula in Python. What cannot be read becomes "..." and a note. */
export function translateExprText(text: string, context: Translation): Fragment {
  // Covers translating as well as parsing, so an error deep in the tree turns the whole formula
  // into "...".
  try {
    return translateNode(parseExpression(text, context.names), context)
  } catch (error) {
    context.note(`No se entiende «${text}» (${translateRunError(error)}): se dejó «...».`)
    return fragment('...')
  }
}

/** The values from `start` to `end`, both included, to walk with «for». */
export function countingRange(
  start: Fragment,
  end: Fragment,
  step: Fragment | null,
  context: Translation,
): Fragment {
  const by = step ? wholeLiteral(step) : 1
  // `range` needs a whole start, and the end can be adjusted only if the direction is known here.
  // A step of 0, a step that is not a written whole number, or a decimal start therefore goes to
  // the helper `rango`.
  if (!by || start.kind === 'num' || start.kind === 'complex') {
    return supported(context, 'rango', step ? [start, end, step] : [start, end], 'list')
  }
  if (end.kind === 'num') context.use('math')
  // The end is rounded towards the start: 1 to 4.5 stops at 4 going up, and 5 to 1.5 stops at 2
  // going down.
  const last = end.kind === 'num' ? called(by > 0 ? 'math.floor' : 'math.ceil', [end]) : end
  // Python leaves out the end, so it moves by one in the direction of the step, whatever the size
  // of the step: 1 to 10 by 2 is `range(1, 11, 2)`, and 10 to 1 by −1 is `range(10, 0, -1)`.
  return called('range', [start, shifted(last, Math.sign(by)), ...(by === 1 ? [] : [step!])])
}

/** A value as it is printed: a set in order. */
export function printable(value: Fragment, context: Translation): Fragment {
  return value.kind === 'set' ? supported(context, 'conjunto', [value], 'text') : value
}

function translateNode(node: Expression, context: Translation): Fragment {
  const sub = (child: Expression) => translateNode(child, context)
  switch (node.kind) {
    case 'number':
      return numberFragment(node.value)
    case 'logical':
      return fragment(node.value ? 'True' : 'False', 'bool')
    case 'text':
      return translateText(node.value, context)
    case 'quantity': {
      const { factor, offset } = parseUnit(node.unit)
      // A factor stays visible, as in `5 * 1000` for 5 km. That cannot be done for a unit with an
      // offset, such as °C, and is pointless with factor 1 or no amount, so these become one
      // number.
      if (node.amount === null || factor === 1 || offset) return inSI(node, context)
      return binary(
        numberFragment(node.amount),
        '*',
        inSI({ ...node, amount: 1 }, context),
        Level.product,
        'num',
      )
    }
    case 'name':
      return translateName(node.name, context)
    case 'group':
      // A quantity alone in brackets is folded into one number: (5 km) is 5000.
      return node.inside.kind === 'quantity' ? inSI(node.inside, context) : sub(node.inside)
    case 'operator':
      return translateOperator(node, context)
    case 'chain': {
      // Python chains comparisons too, so `a < b <= c` keeps its form. The last operand has no
      // relation after it, which leaves a space for `trim` to remove.
      const pieces = node.args.map(
        (arg, k) => `${atLevel(sub(arg), Level.sets)} ${RELATIONS[node.relations[k]!] ?? ''}`,
      )
      return fragment(pieces.join(' ').trim(), 'bool', Level.comparison)
    }
    case 'call':
      return translateCall(node.name, node.args.map(sub), context)
    case 'named':
      return fragment(`${pythonName(node.name)}=${sub(node.inside).text}`)
    case 'element':
      return translateElement(node, context)
    case 'list': {
      const items = node.args.map(sub)
      // The length is checked because `every` is true of an empty list, which would then count as
      // a matrix.
      const isMatrix = items.length && items.every(({ kind }) => kind === 'list')
      return fragment(`[${items.map(({ text }) => text).join(', ')}]`, isMatrix ? 'matrix' : 'list')
    }
    case 'range': {
      // `range` gives a lazy object, so as a value it is wrapped in `list`; the helper's result is
      // a list already.
      const range = countingRange(sub(node.start), sub(node.end), node.step && sub(node.step), context)
      return range.kind === 'list' ? range : called('list', [range], 'list')
    }
    case 'choice': {
      const [condition, yes, no] = [sub(node.condition), sub(node.yes), sub(node.no)]
      // The last branch needs no brackets, since in Python a further `if … else` after `else`
      // belongs to it.
      return fragment(
        `${atLevel(yes, Level.or)} if ${atLevel(condition, Level.or)} else ${no.text}`,
        mergeKinds(yes.kind, no.kind),
        Level.choice,
      )
    }
    case 'conversion':
      context.use('unidades')
      context.note(`Python no convierte unidades: «→ ${node.unit}» se quitó y el valor queda en unidades SI.`)
      return sub(node.inside)
  }
}

const RELATIONS: Record<string, string> = {
  equal: '==',
  unequal: '!=',
  smaller: '<',
  larger: '>',
  smallerEq: '<=',
  largerEq: '>=',
}
/**
 * The dotted signs become the plain ones, because `translateOperator` has offered the operands to
 * `listOperation` before it looks here.
 */
const ARITHMETIC: Record<string, string> = {
  add: '+',
  subtract: '-',
  multiply: '*',
  divide: '/',
  dotMultiply: '*',
  dotDivide: '/',
}

const CONSTANTS = new Map<string, Fragment>([
  ...['pi', 'e', 'tau'].map((name) => [name, fragment(`math.${name}`, 'num')] as const),
  ['phi', fragment('(1 + math.sqrt(5)) / 2', 'num', Level.product)],
  ['i', fragment('1j', 'complex')],
])

/**
 * Null means not a written whole number. Zero is a valid answer, so a caller that accepts it must
 * compare with null.
 */
const wholeLiteral = ({ text }: Fragment) => (/^-?\d+$/.test(text) ? Number(text) : null)

/** x + by, folded into a number that ends x: i + 1 − 1 is i. */
function shifted(x: Fragment, by: number): Fragment {
  const literal = wholeLiteral(x)
  if (literal !== null) return numberFragment(literal + by)
  // Only a fragment that is a sum as a whole is taken apart; in a choice that ends in `y + 1`, the
  // 1 belongs to one branch. Without a match the defaults stand for x + 0. For `n - 2` and −1 the
  // offset is −3, giving `n - 3`.
  const [, base = atLevel(x, Level.sum), sign = '+', digits = '0'] =
    (x.level === Level.sum && /^(.+) ([-+]) (\d+)$/.exec(x.text)) || []
  const offset = Number(sign + digits) + by
  return fragment(offset ? `${base} ${offset > 0 ? '+' : '-'} ${Math.abs(offset)}` : base, x.kind, Level.sum)
}

function inSI({ amount, unit }: ExpressionOf<'quantity'>, context: Translation): Fragment {
  context.use('unidades')
  // Fifteen digits drop the noise of binary arithmetic, such as 0.30000000000000004 for 0.3. A
  // missing amount counts as one unit.
  return { ...numberFragment(Number(makeQuantity(amount ?? 1, unit).si.toPrecision(15))), kind: 'num' }
}

function translateName(name: string, context: Translation): Fragment {
  // What the context knows comes before the constants, so a program can have its own `e`. Other
  // names are read from the dictionary if there is one, and else stand as they are.
  const known = context.variable(name) ?? CONSTANTS.get(name)
  if (known?.text.includes('math.')) context.use('math')
  return (
    known ??
    fragment(
      context.dictionary ? `${pythonName(context.dictionary)}["${pythonName(name)}"]` : pythonName(name),
    )
  )
}

function translateText(text: string, context: Translation): Fragment {
  // If the template cannot be read, the whole text stays as one literal piece.
  let parts: ReturnType<typeof parseTextTemplate> = [{ lit: text }]
  try {
    parts = parseTextTemplate(text)
  } catch (error) {
    context.note(translateRunError(error))
  }
  const [only] = parts
  // Without a formula it is an ordinary string, in which braces need no doubling.
  if (parts.length === 1 && 'lit' in only!) return fragment(stringLiteral(only.lit), 'text')
  const pieces = parts.map((part) => {
    // The piece loses its own quotes, as the f-string around it brings them, and its braces are
    // doubled so that Python prints them.
    if ('lit' in part) return stringLiteral(part.lit).slice(1, -1).replace(/[{}]/g, '$&$&')
    // The f-string is enclosed in double quotes, so those inside a hole become single ones.
    const hole = printable(translateExprText(part.expr, context), context).text.replaceAll('"', "'")
    // A set starts with a brace, and `{{` would print a brace instead of opening a hole; the
    // spaces keep the two apart.
    return hole.startsWith('{') ? `{ ${hole} }` : `{${hole}}`
  })
  return fragment(`f"${pieces.join('')}"`, 'text')
}

function translateOperator(node: ExpressionOf<'operator'>, context: Translation): Fragment {
  const { name, args } = node
  // Checked before the operands are translated, because an angle in degrees is converted as a
  // whole.
  const angle = degreesOf(node)
  if (angle) return fromDegrees(translateNode(angle, context), context)
  // −20 °C is twenty below zero, not minus 293.15 K.
  const [first] = args
  if (name === 'unaryMinus' && first?.kind === 'quantity' && parseUnit(first.unit).offset) {
    // The sign goes in before the conversion: −20 °C is −20 + 273.15 = 253.15.
    return inSI({ ...first, amount: -(first.amount ?? 1) }, context)
  }
  const operands = args.map((arg) => translateNode(arg, context))
  // Lists come first; a null leaves the cases below with operands taken as single values.
  const onLists = listOperation(name, operands, context)
  if (onLists) return onLists
  const [a, b] = operands as [Fragment, Fragment]
  switch (name) {
    case 'unaryPlus':
      return a
    case 'unaryMinus':
      return fragment(
        a.text.startsWith('-') ? `-(${a.text})` : `-${atLevel(a, Level.sign)}`,
        a.kind,
        Level.sign,
      )
    case 'not':
      return fragment(`not ${atLevel(a, Level.sets)}`, 'bool', Level.not)
    case 'factorial':
    case 'mod':
      return translateCall(name, operands, context)
    case 'div':
      return binary(a, '//', b, Level.product, numericKind(a, b))
    case 'and':
    case 'or':
      return binary(a, name, b, Level[name], 'bool')
    case 'xor': {
      // `!=` is an exclusive or only between truth values: 2 and 3 both count as true, yet `2 !=
      // 3` holds. Operands of another kind go through `bool`.
      const [p, q] = [a, b].map((x) => (x.kind === 'bool' ? x : called('bool', [x])))
      return binary(p!, '!=', q!, Level.comparison, 'bool')
    }
    case 'pow':
    case 'dotPow': {
      // A negative exponent gives a fraction, so the result is whole only for a written exponent
      // of 0 or more.
      const isWhole = a.kind === 'int' && (wholeLiteral(b) ?? -1) >= 0
      const kind = isWhole ? 'int' : numericKind(a, b) === 'complex' ? 'complex' : 'num'
      // `**` binds tighter than a minus before it, so −2 squared needs `(-2) ** 2`; an exponent
      // may carry its sign, as in `2 ** -1`.
      return fragment(`${atLevel(a, Level.atom)} ** ${atLevel(b, Level.sign)}`, kind, Level.power)
    }
  }
  if (RELATIONS[name]) return translateComparison(a, RELATIONS[name], b, context)
  const sign = ARITHMETIC[name]!
  // A written number times i becomes a Python literal: 3·i is `3j`.
  if (sign === '*' && b.text === '1j' && (literalNumber(first!) ?? -1) >= 0)
    return fragment(`${a.text}j`, 'complex')
  if (sign === '+' && (a.kind === 'text' || b.kind === 'text')) {
    // Python does not add a number to a text, so the other side goes through `str`.
    const [left, right] = [a, b].map((x) => (x.kind === 'text' ? x : called('str', [x])))
    return binary(left!, '+', right!, Level.sum, 'text')
  }
  // Sets keep their kind, as for a difference. Division in Python gives a decimal even for 4 / 2,
  // so its result is `num` unless complex.
  const kind = a.kind === 'set' ? 'set' : numericKind(a, b)
  return binary(
    a,
    sign,
    b,
    '+-'.includes(sign) ? Level.sum : Level.product,
    sign === '/' && kind !== 'complex' ? 'num' : kind,
  )
}

function translateComparison(a: Fragment, sign: string, b: Fragment, context: Translation): Fragment {
  const kinds = [a.kind, b.kind]
  // One text is enough for both sides to be normalized.
  if (kinds.includes('text'))
    return binary(normalized(a, context), sign, normalized(b, context), Level.comparison, 'bool')
  if (kinds.includes('num') && (sign === '==' || sign === '!=')) {
    context.note(
      'La calculadora compara con «=» dejando una tolerancia mínima (0.1 + 0.2 = 0.3 es verdadero); en Python «==» es exacto: con decimales conviene math.isclose(a, b).',
    )
  }
  return binary(a, sign, b, Level.comparison, 'bool')
}

function translateElement({ inside, args }: ExpressionOf<'element'>, context: Translation): Fragment {
  const from = translateNode(inside, context)
  const list = atLevel(from, Level.atom)
  // Within an index, `end` is the length of the list, or of its first row for the second index.
  // The context is copied for this, so `end` keeps its outer meaning elsewhere.
  const [first, second] = args.map((arg, k) => {
    const end = fragment(`len(${list}${k ? '[0]' : ''})`, 'int')
    return pythonIndexText(arg, {
      ...context,
      variable: (name) => (name === 'end' ? end : context.variable(name)),
    })
  })
  const [isRows, isColumns] = args.map((arg) => withoutGroups(arg).kind === 'range')
  if (second === undefined) {
    if (from.kind === 'matrix')
      context.note(`«${from.text}» es una matriz: en Python, con un solo índice da una fila entera.`)
    return fragment(`${list}[${first}]`, from.kind === 'text' ? 'text' : isRows ? 'list' : '?')
  }
  // With a single row, Python's two indexes in a row do the job, also for a range of columns.
  if (!isRows) return fragment(`${list}[${first}][${second}]`, isColumns ? 'list' : '?')
  // For several rows the second index must apply inside each of them, since `m[0:2][0]` would pick
  // a row. The loop variable changes its name if that index uses `f`, which it would otherwise
  // hide.
  const row = /\bf\b/.test(second) ? 'fila_' : 'f'
  return fragment(`[${row}[${second}] for ${row} in ${list}[${first}]]`, isColumns ? 'matrix' : 'list')
}

/** A position counted from 1, or a range of them, as Python counts. */
function pythonIndexText(place: Expression, context: Translation): string {
  const node = withoutGroups(place)
  const position = (child: Expression) => whole(translateNode(child, context))
  // Position 3 becomes index 2, and `n + 1` becomes `n`.
  if (node.kind !== 'range') return shifted(position(node), -1).text
  // Only the start moves: positions 2 to 4 are `1:4`, because Python leaves out the end.
  const [start, end] = [shifted(position(node.start), -1).text, position(node.end)]
  if (!node.step) return `${start}:${end.text}`
  const step = position(node.step).text
  if (!step.startsWith('-')) return `${start}:${end.text}:${step}`
  // Going down, Python's stop before the first element is not −1, which would be the last.
  const stop =
    end.text === '1'
      ? ''
      : wholeLiteral(end)
        ? shifted(end, -2).text
        : `(${shifted(end, -2).text} if ${end.text} > 1 else None)`
  // Positions 5 to 2 by −1 become `4:0:-1`, the indexes 4, 3, 2, 1. Down to position 1 the stop is
  // left empty, as in `4::-1`; an end not known here gets the choice with `None`.
  return `${start}:${stop}:${step}`
}
