import { takesWholeNumbers } from '../../../domain/cas-commands/request-of.ts'
import { definitionOf } from '../../../domain/cas-line/definitions.ts'
import type { AngleUnit, CasDefinition, CasRequest, CasResult } from '../../../engines/engine.ts'
import { splitTopLevel } from '../../../engines/text/brackets.ts'
import { casTextToPlain } from '../../../engines/text/command-bridge.ts'
import { doubtfulAngle } from '../../../engines/text/degree-signs.ts'
import { inAngleUnit, withDefinitions } from '../../../engines/text/hand-over.ts'
import { sequenceIn } from '../../../engines/text/sequences.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { numeralsRead, percentagesTaken } from '../../../engines/typed/readings.ts'

/** One line of the notebook. */
export interface CasEntry {
  id: string
  /** The text that was submitted, shown when there is no LaTeX. */
  input: string
  /** The input as the user wrote it in the formula field. */
  srcLatex?: string
  req: CasRequest
  /** The angle unit that it was computed in; absent for radians. */
  angle?: AngleUnit | undefined
  status: 'queued' | 'running' | 'done'
  /** Present once `status` is `done`. */
  result?: CasResult
  /** The engine's number for the job, once it has it. */
  jobId?: number
  cancelled?: boolean
  /** The worked steps are shown. */
  open?: boolean
}

/** The part of an entry that the next Enter copies into the input line. */
export interface Selection {
  entry: CasEntry
  part: 'input' | 'result'
}

/** Operations whose answer is no function to draw. */
const CAS_NON_PLOTTABLE_OPS: ReadonlySet<string> = new Set([
  'solve',
  'matrix',
  'isprime',
  'factorint',
  'gcd',
  'lcm',
  'dsolve',
  'limits',
  'complex_an',
  'discrete',
  'comb',
  'prog',
])

/**
 * The definitions that hold for the next line: those committed, and those that are still being computed, so that it may use
 * what was typed just before it.
 */
export function collectRequestDefinitions(
  entries: readonly CasEntry[],
  committed: readonly CasDefinition[],
): CasDefinition[] {
  const pending = entries
    .filter(({ req, status, cancelled }) => req.op === 'define' && status !== 'done' && !cancelled)
    .map(({ req }) => definitionOf(req))
  const names = new Set(pending.map(({ name }) => name))
  return [...committed.filter(({ name }) => !names.has(name)), ...pending]
}

/** The x1 of x1 = 4, which keeps no value, as names for the lines that follow. */
export const termsGiven = (entries: readonly CasEntry[]): CasDefinition[] =>
  entries.flatMap(({ input }) => {
    const [, name, body = ''] = /^\s*([a-z]_?\d+)\s*=([^=]+)$/.exec(input) ?? []
    return name ? [{ name, params: [], body }] : []
  })

/** What is said below the answer. */
export const remarksOn = (
  { input, srcLatex = input, req, angle = 'rad', result }: CasEntry,
  definitions: readonly CasDefinition[] = [],
): string[] => [
  ...(result?.warnings ?? []),
  ...((req.sub === 'recurrence' && !input.startsWith('recurrencia') && sequenceIn(input)?.notes) || []),
  ...percentagesTaken(srcLatex, definitions),
  ...(req.op === 'evaluate' ? doubtfulAngle(req.expr ?? '', angle) : []),
  ...(takesWholeNumbers(req.op) ? [] : numeralsRead(srcLatex, definitions)),
  ...(result?.ok && !result.letters ? storingOf(input, result.text, req.defs ?? definitions) : []),
]

/**
 * The answer to a=3 looks as if it had been stored; where a has a value already, it says only whether that is 3. After V := 12, that
 * of V = 4·R is R, and V keeps its value.
 */
function storingOf(line: string, answer: string, definitions: readonly CasDefinition[]): string[] {
  const [, name, value = ''] =
    /^\s*([A-Za-z]\w*)\s*=\s*((?:(?!(?<![A-Za-z])\1(?![A-Za-z]))[^=])+)$/.exec(line) ?? []
  const isUnknown = !definitions.some((definition) => definition.name === name)
  const isValue =
    /^(?:True|False)$/.test(answer) ||
    (isUnknown && !/[A-Za-z,]/.test(answer.replace(NAMES_WITHOUT_VARIABLE, '')))
  return isValue && name?.replace(NAMES_WITHOUT_VARIABLE, '')
    ? [
        withGreekSigns(
          `Es una ecuación: para guardar el valor, escribe ${name} := ${value.replaceAll('*', '·')}`,
        ),
      ]
    : []
}

/** What `ans` stands for: a value, the solutions of an equation, or the y of a differential one. None for any other answer. */
export function valuesAnswered(op: string, text: string): string[] {
  const inside = /^\{(.*)\}$/s.exec(text)?.[1]
  if (inside === undefined)
    return text.includes('∈') ? [] : [op === 'dsolve' ? text.replace(/^\w+ = (?=[^=]+$)/, '') : text]
  return inside.includes('=') ? [] : splitTopLevel(inside).filter(Boolean)
}

/** The answer as a line in x for the graphing app; null when there is nothing to draw. */
export function entryPlotText(entry: CasEntry, definitions: readonly CasDefinition[] = []): string | null {
  const text = functionOfX(entry, definitions)
  return text && casTextToPlain(inAngleUnit(text, entry.angle ?? 'rad', 'rad'))
}

function functionOfX({ req, result }: CasEntry, definitions: readonly CasDefinition[]): string | null {
  if (!result?.ok || CAS_NON_PLOTTABLE_OPS.has(req.op)) return null
  const { name, params, body } = req.op === 'define' ? definitionOf(req) : { params: [], body: result.text }
  if (params.length > 1) return null
  const others = definitions.filter((other) => other.name !== name)
  if (params.length) return renamed(withDefinitions(body, others, params), params[0]!)
  if (!namesIn(body).size) return null
  // Beside a variable, letters that have got a value meanwhile stand for it.
  const values = others.filter(({ name }) => !/^[xyzt]$/.test(name))
  const written = withDefinitions(body, values)
  const text = namesIn(written).size ? written : body
  // What depends on t alone is drawn over t, not as a constant.
  const [only, ...rest] = namesIn(text)
  return !rest.length && /^[a-z]$/.test(only!) ? renamed(text, only!) : text
}

const namesIn = (text: string) => new Set(text.replace(NAMES_WITHOUT_VARIABLE, '').match(/[A-Za-z]\w*/g))

const NAMES_WITHOUT_VARIABLE = /\b(?:pi|e|i|E|I|oo|sqrt|exp|log|sin|cos|tan)\b/g

/** Also the t of 2t, but not the e of 1e-7. */
const renamed = (text: string, variable: string) =>
  text.replace(new RegExp(`(?<=(?<!\\w)\\d*)(?!e(?<=\\d.)[-+])${variable}\\b`, 'g'), 'x')
