import { casCommandNames } from '../../../domain/cas-commands/catalog.ts'
import type { CasCommandSpec } from '../../../domain/cas-commands/spec.ts'
import type { CasDefinition, CasRequest } from '../../../engines/engine.ts'
import {
  closingAt,
  normalizeCasText,
  parseCasCommand,
  parseDefinition,
  splitTopLevel,
  takenByCommand,
  withCommandBrackets,
} from '../../../engines/text/command-bridge.ts'
import { drawLine } from '../../../engines/text/text-to-latex.ts'
import { messageOf } from '../../../engines/text/wording.ts'
import type { Takes } from '../../../engines/tree/token.ts'
import { canonicalText } from '../../../engines/typed/canonical.ts'
import { withoutHabits } from '../../../engines/typed/habits.ts'
import { parseCatalogCommand } from '../commands/requests.ts'
import { countRequest, withCountNames } from './counts.ts'
import { lettersIn } from './letters.ts'
import { casInputWords, casKnownWords, latexToCasText } from './read-latex.ts'

/**
 * What a line of the notebook asks of the engine: a definition, a command, a differential equation, the solutions of an
 * equation, or a value. `invalid` says which two readings a line has.
 */
export function requestFromText(
  text: string,
  definitions: readonly CasDefinition[] = [],
): CasRequest & { invalid?: string } {
  const defined = definitions.map(({ name }) => name)
  let clean: string
  try {
    // lim x->0 sin(x)/x is read as the formula that it makes where formulas are typed.
    const { latex } = drawLine(text)
    const isFormula = /\\(?:int|lim|sum|prod)(?![a-z])/.test(latex)
    clean = readTyped(isFormula ? latexToCasText(latex, defined) : text, definitions)
  } catch (error) {
    return { op: 'evaluate', expr: text, invalid: messageOf(error) }
  }
  const definition = parseDefinition(clean) ?? functionAsWritten(clean, defined)
  if (definition) return readTexts({ op: 'define', ...definition }, defined)
  const command = parseCatalogCommand(clean) ?? parseCasCommand(clean) ?? countRequest(clean, defined)
  if (command) return readTexts(command, defined)
  if (isOdeLine(clean)) return readTexts({ op: 'dsolve', expr: clean }, defined)
  if (isRecurrence(clean)) return { op: 'discrete', sub: 'recurrence', expr: clean }
  if (asksForSolutions(clean, defined)) return readTexts({ op: 'solve', expr: clean }, defined)
  return {
    ...readTexts({ op: 'evaluate', expr: withConstants(clean, defined) }, defined),
    ...doubt(clean, defined),
  }
}

/** A typed text in the one spelling that the engine reads. Throws the sentence to show for what has two readings. */
function readTyped(text: string, definitions: readonly CasDefinition[], takes?: Takes): string {
  const written = HABITS.reduce(
    (line, [habit, plain]) => line.replace(habit, plain),
    withoutHabits(text.trim()),
  )
  const line = withCommandBrackets(written, COMMANDS)
  const canonical = canonicalText(line, {
    points: true,
    functions: calledBy(definitions),
    ...(takes && { line: takes }),
  })
  // (1, 2) + (3, 4) are vectors.
  const vectors = canonical.replace(/(?<![\w'][ ]?|[(,[] ?)\(([^()<>=]*,[^()<>=]*)\)/g, '[$1]')
  return normalizeCasText(vectors)
}

/** What stands between the commas of a call, where the user has defined functions. */
export function takenByOwn(definitions: readonly CasDefinition[]) {
  const functions = calledBy(definitions)
  return (name: string): Takes | undefined =>
    Object.hasOwn(functions, name) ? functions[name] : takenByCommand(name)
}

function calledBy(definitions: readonly CasDefinition[]): Record<string, Takes> {
  const own = definitions.map(({ name, params }) => [name, params.length ? [params.length] : 'one'])
  return { ...CALLED, ...Object.fromEntries(own) }
}

/** What people write by habit, with the line that it means. */
const HABITS: [RegExp, string][] = [
  [/(?<=[a-z])"(?=\s*[-+*=(])/g, "''"], // y" + y = 0
  [/^([^=<>:]+)=$/, '$1'], // 2+3=
  [/^([^→>]+?)\s*(?:->|→)\s*([A-Za-z]\w*(?:\([^()]*\))?)$/, '$2:=$1'], // 5 → a
]

/** The same for what a form has in its fields. */
export function readForm(
  { fields, allInExpr }: CasCommandSpec,
  values: Readonly<Record<string, string>>,
  definitions: readonly CasDefinition[],
): Record<string, string> {
  const read = fields.map(({ key, options }) => {
    const value = values[key] ?? ''
    const takes = allInExpr || key === 'r' || key === 'var' ? 'list' : undefined
    return [key, options ? value : readTyped(value, definitions, takes)]
  })
  return Object.fromEntries(read)
}

const COMMANDS = casInputWords.filter((word) => !/^defin/i.test(word))
/** Commands and functions of the notebook alone, which take lists. */
const CALLED = Object.fromEntries(
  [...casCommandNames, 'Piecewise', 'Matrix', 'resolver'].flatMap((name) =>
    takenByCommand(name) ? [] : [[name, 'list' as const]],
  ),
)

/** φ and τ are numbers where they stand among numbers, and letters beside others: e^(−t/τ). */
function withConstants(text: string, defined: readonly string[]): string {
  if (!lettersIn(text, defined).every((letter) => Object.hasOwn(CONSTANTS, letter))) return text
  return text.replace(/(?<![A-Za-z_]\w*)(?:phi|tau)(?!\w)/g, (name) =>
    defined.includes(name) ? name : CONSTANTS[name]!,
  )
}

const CONSTANTS: Record<string, string> = { phi: '((1+sqrt(5))/2)', tau: '(2pi)' }

/**
 * f(x) = x² + 1 says what f is, as in a textbook. f(x) = 0 and, where f is known, f(x) = g(x) are equations; so is
 * whatever uses the name itself, as a recurrence does.
 */
function functionAsWritten(text: string, defined: readonly string[]): CasDefinition | null {
  const [, name = '', inside = '', body = ''] = /^([A-Za-z]\w*)\s*\(([^()]+)\)\s*=([^=<>]+)$/.exec(text) ?? []
  const params = inside.split(',').map((param) => param.trim())
  const calls = (names: readonly string[]) =>
    names.some((other) => new RegExp(`(?<![A-Za-z_])${other}\\s*\\(`).test(body))
  const isFunction =
    !/^[xyzt]?$/.test(name) &&
    !KNOWN.has(name) &&
    params.every((param) => /^[a-z]\w?$/.test(param) && param !== name)
  if (!isFunction || calls([name]) || !lettersIn(body).some((letter) => params.includes(letter))) return null
  return defined.includes(name) && calls(defined) ? null : { name, params, body: body.trim() }
}

const KNOWN = new Set([...casKnownWords, ...casInputWords])

/** a(n) = 2a(n − 1) + 1 speaks of the terms of a sequence. */
function isRecurrence(text: string): boolean {
  return /(?<!\w)([a-z])\s*\(([a-z])\)\s*=.*(?<![A-Za-z])\1\s*\(\2\s*-\s*\d+\)/.test(text)
}

/** Whether one of the pieces between commas is a differential equation; conditions such as y'(0) = 1 do not count. */
function isOdeLine(text: string): boolean {
  return splitTopLevel(text).some((piece) => !CONDITION.test(piece) && looksLikeOde(piece))
}

/** Equations and inequalities can only mean that they shall hold; without an unknown, one is true or false. */
function asksForSolutions(text: string, defined: readonly string[]): boolean {
  const pieces = splitTopLevel(text)
  return (
    pieces.every((piece) => /^[^=<>]+(?:(?:[<>]=?|=)[^=<>]+)+$/.test(withoutBrackets(piece))) &&
    (pieces.length > 1 || lettersIn(text, defined).length > 0)
  )
}

/** A text with a sign in the place of each bracket and what it holds. */
function withoutBrackets(text: string): string {
  const outside = text.replace(/[([{][^()[\]{}]*[)\]}]/g, '·')
  return outside === text ? text : withoutBrackets(outside)
}

/** derivar(x+1)^2 may be the derivative of the square, or the square of the derivative. */
function doubt(text: string, defined: readonly string[]): { invalid?: string } {
  if (UNIT.test(text)) {
    return {
      invalid: 'Las unidades se calculan en la app Unidades. Si son letras, escribe los signos: 5·k·m.',
    }
  }
  if (text.length > 2 && casInputWords.includes(text) && !defined.includes(text)) {
    return { invalid: `Escribe detrás de «${text}» con qué se calcula.` }
  }
  const [, name = ''] = /^([a-z]+)\(/.exec(text) ?? []
  const close = closingAt(text, name.length)
  const [inside, after] = [text.slice(name.length + 1, close), text.slice(close + 1)]
  if (!WHOLE_LINE.has(name) || !/^\s*[*^/(]/.test(after) || splitTopLevel(inside).length > 1) return {}
  return {
    invalid: `¿Qué abarca «${name}»? Escribe ${name}((${inside})${after}) o (${name}(${inside}))${after}.`,
  }
}

/** 5 km and 30 km/h, also as the formula field gives them. */
const UNIT = /\d (?:\()?(?:[kcmdh]\*?m|[km]\*?g|[mcd]\*?l)(?![\w*^])/

const WHOLE_LINE = new Set(
  'derivar derivada diff integrar integral integrate simplificar simplify expandir expand factorizar factor'.split(
    ' ',
  ),
)

const CONDITION = /^[A-Za-z]'*\s*\([^()=]*\)\s*=/
const PRIMED = /(?<![A-Za-z_])[A-Za-z]'/
const LEIBNIZ = /(?<![A-Za-z])d(?:\^?\d+)?[A-Za-z]\/d[A-Za-z]/

function looksLikeOde(piece: string): boolean {
  if (PRIMED.test(piece)) return true
  const isDifferential = (name: string) => new RegExp(`(?<![A-Za-z_])${name}(?!\\w)`).test(piece)
  return piece.includes('=') && (LEIBNIZ.test(piece) || (isDifferential('dx') && isDifferential('dy')))
}

/** The texts of a request with the engine's names for counts, and a function without its name. */
export function readTexts(request: CasRequest, defined: readonly string[]): CasRequest {
  const counts = !/^(?:comb|dsolve|laplace_steps|discrete|prog)$/.test(request.op)
  const ofFunction = counts && !/^(?:solve|evaluate|define)$/.test(request.op)
  const read = (typed: string) => {
    // derivar f(x) = x² is about x².
    const text = ofFunction
      ? typed.replace(/^\s*(?:y|[a-z]\s*(?:\([a-z]\)|_n))\s*=\s*(?=[^=<>]+$)/, '')
      : typed
    return counts ? withCountNames(text, defined) : text
  }
  const texts = ['expr', 'lower', 'upper', 'point', 'body', 'ics'].flatMap((field) =>
    typeof request[field] === 'string' ? [[field, read(request[field])]] : [],
  )
  return { ...request, ...Object.fromEntries(texts) }
}
