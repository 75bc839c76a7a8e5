/**
 * Lines that leave for another app, which has its own names and may have its own angle unit. They were written from a tree or
 * by an engine, so that each call has its brackets; and an answer may hold what no line does: «si a = 1: sin(a)».
 */
import type { AngleUnit, CasDefinition } from '../engine.ts'
import { functionAliases, inverseTrigFunctionNames, trigFunctionNames } from '../tree/names.ts'
import { closingBracket, rewriteCalls, splitTopLevel } from './brackets.ts'

/** A text whose angles are in `from`, for a reader that takes them in `to`: sin(30) in degrees is sin(30*pi/180). */
export function inAngleUnit(text: string, from: AngleUnit, to: AngleUnit): string {
  if (from === to) return text
  const scaled = (value: string, over: AngleUnit, under: AngleUnit) =>
    `${grouped(value)}*${HALF_TURN[over]}/${HALF_TURN[under]}`
  return rewriteCalls(withoutDegreeSigns(text, from), (typed, inside) => {
    const name = functionAliases.get(typed) ?? typed
    const call = `${typed}(${inside})`
    if (GIVES_ANGLE.has(name)) return `(${scaled(call, from, to)})`
    // Degrees with minutes are the same angle everywhere.
    if (!TAKES_ANGLE.has(name) || /°\s*\d/.test(inside)) return call
    return `${typed}(${scaled(inside, to, from)})`
  })
}

/**
 * A text of the algebra engine with these variables and functions written out in it. `bound` are the names that
 * mean something else in the text itself, though not in the bodies of the functions that it calls.
 */
export function withDefinitions(
  text: string,
  definitions: readonly CasDefinition[],
  bound: readonly string[] = [],
): string {
  const values = new Map<string, string>()
  const functions = new Map<string, CasDefinition>()
  const bodyOf = ({ name, params, body }: CasDefinition) =>
    withDefinitions(
      // Numbered places, which no name of an inner body can be taken for.
      body.replace(NAME, (word) => (params.includes(word) ? `#${params.indexOf(word)}` : word)),
      definitions.filter((other) => other.name !== name),
    )
  const names = namesIn(text)
  for (const definition of definitions.filter(({ name }) => names.has(name) && !bound.includes(name))) {
    if (definition.params.length) functions.set(definition.name, definition)
    else values.set(definition.name, bodyOf(definition))
  }
  return rewriteCalls(withValues(text, values), (name, inside) => {
    const definition = functions.get(name)
    const args = splitTopLevel(inside)
    if (definition?.params.length !== args.length) return `${name}(${inside})`
    return `(${bodyOf(definition).replace(/#(\d+)/g, (_, place) => `(${args[place]})`)})`
  })
}

/** The names that occur in a text. */
export const namesIn = (text: string): ReadonlySet<string> => new Set(text.match(NAME))

export const ONE_DEGREE = { rad: '(pi/180)', deg: '1', grad: '(10/9)' }

const HALF_TURN = { rad: 'pi', deg: '180', grad: '200' }
const TAKES_ANGLE = new Set([...trigFunctionNames, 'cis'])
const GIVES_ANGLE = new Set([...inverseTrigFunctionNames, 'arg'])

/** Also the x of 2x, but not the e of 1e-7. */
const NAME = /(?![eE](?<=[\d.].)[-+]?\d)[A-Za-z]\w*/g

const grouped = (text: string) => (/^\w+$/.test(text) ? text : `(${text})`)

const withValues = (text: string, values: ReadonlyMap<string, string>) =>
  text.replace(NAME, (name) => (values.has(name) ? `(${values.get(name)})` : name))

/** Each 30° as the number that it is in this unit. Degrees with minutes stay. */
function withoutDegreeSigns(text: string, unit: AngleUnit): string {
  const sign = text.search(/°(?!\s*\d)/)
  if (sign < 0) return text
  const before = text.slice(0, sign).trimEnd()
  const open = before
    .split('')
    .findLastIndex((char, at) => char === '(' && closingBracket(before, at) === before.length - 1)
  const start = (open < 0 ? before : before.slice(0, open)).search(/[\w.]*(?:(?<=\d[eE])[-+]\d+)?$/)
  const value =
    unit === 'deg' ? before : `${before.slice(0, start)}(${before.slice(start)}*${ONE_DEGREE[unit]})`
  return withoutDegreeSigns(value + text.slice(sign + 1), unit)
}
