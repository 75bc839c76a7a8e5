/** Lines that leave for another app, which has its own names and may have its own angle unit. */
import type { AngleUnit, CasDefinition } from '../engine.ts'
import { functionAliases, inverseTrigFunctionNames, trigFunctionNames } from '../numeric/names.ts'
import { closingAt, splitTopLevel } from './command-bridge.ts'

/** A text whose angles are in `from`, for a reader that takes them in `to`: sin(30) in degrees is sin(30*pi/180). */
export function inAngleUnit(text: string, from: AngleUnit, to: AngleUnit): string {
  if (from === to) return text
  const scaled = (value: string, over: AngleUnit, under: AngleUnit) =>
    `${grouped(value)}*${HALF_TURN[over]}/${HALF_TURN[under]}`
  return rewriteCalls(text, (typed, inside) => {
    const name = functionAliases.get(typed) ?? typed
    const call = `${typed}(${inside})`
    if (GIVES_ANGLE.has(name)) return `(${scaled(call, from, to)})`
    // Degrees with minutes are the same angle everywhere.
    if (!TAKES_ANGLE.has(name) || /°\s*\d/.test(inside)) return call
    return `${typed}(${scaled(inside.replaceAll('°', `*${ONE_DEGREE[from]}`), to, from)})`
  })
}

/** A text of the algebra engine with these variables and functions written out in it. */
export function withDefinitions(text: string, definitions: readonly CasDefinition[]): string {
  const values = new Map<string, string>()
  const functions = new Map<string, CasDefinition>()
  const bodyOf = ({ name, params, body }: CasDefinition) =>
    withDefinitions(
      body,
      definitions.filter((other) => other.name !== name && !params.includes(other.name)),
    )
  const names = new Set(text.match(NAME))
  for (const definition of definitions.filter(({ name }) => names.has(name))) {
    if (definition.params.length) functions.set(definition.name, definition)
    else values.set(definition.name, bodyOf(definition))
  }
  return rewriteCalls(withValues(text, values), (name, inside) => {
    const definition = functions.get(name)
    const args = splitTopLevel(inside)
    if (definition?.params.length !== args.length) return `${name}(${inside})`
    return `(${withValues(bodyOf(definition), new Map(definition.params.map((param, k) => [param, args[k]!])))})`
  })
}

export const ONE_DEGREE = { rad: '(pi/180)', deg: '1', grad: '(10/9)' }

const HALF_TURN = { rad: 'pi', deg: '180', grad: '200' }
const TAKES_ANGLE = new Set([...trigFunctionNames, 'cis'])
const GIVES_ANGLE = new Set([...inverseTrigFunctionNames, 'atan2', 'arg'])

/** Not the e of 1e-7. */
const NAME = /(?<![\w.])[A-Za-z]\w*/g

const grouped = (text: string) => (/^\w+$/.test(text) ? text : `(${text})`)

const withValues = (text: string, values: ReadonlyMap<string, string>) =>
  text.replace(NAME, (name) => (values.has(name) ? `(${values.get(name)})` : name))

/** Rewrites every call, whatever its name, inner ones first. */
function rewriteCalls(text: string, rewrite: (name: string, inside: string) => string): string {
  const call = /([A-Za-z]\w*)\s*\(/.exec(text)
  const open = call ? call.index + call[0].length - 1 : 0
  const close = closingAt(text, open)
  if (!call || close < 0) return text
  const inside = rewriteCalls(text.slice(open + 1, close), rewrite)
  return text.slice(0, call.index) + rewrite(call[1]!, inside) + rewriteCalls(text.slice(close + 1), rewrite)
}
