/** The one reading of a real function: what is computed, what is drawn and what the algebra engine gets come from one tree. */
import type { MathNode } from 'mathjs'
import type { AngleUnit } from '../engine.ts'
import { withGreekSigns } from '../tree/names.ts'
import { tokensOf } from '../tree/tokens.ts'
import { nameIn, type OwnNames, Words } from '../tree/words.ts'
import { compileTree } from './compile.ts'
import { translateMathError } from './errors.ts'
import { checkedTree } from './formula/checked-tree.ts'
import { parseAnswer, parseTyped, plainName } from './formula/parsing.ts'
import { writeFormula } from './formula/writing.ts'
import { mathNumber } from './library.ts'
import { rewriteAngleFunctions } from './tree-checks.ts'

export interface Formula {
  ok: true
  /** Of the variables in their order. NaN where it has no real value, or while a parameter has none. */
  fn: (...variables: number[]) => number
  /** The same with values for the parameters. None is silently 1. */
  bind(values: Record<string, number>): (...variables: number[]) => number
  /** The parameters that occur in it, in alphabetical order. Greek letters go by their names. */
  params: string[]
  /** The variables that occur in it. */
  uses: string[]
  /** What was compiled, for other walkers. `checkedTree` says what it can hold. */
  tree: MathNode
  /** For the algebra engine, in a request with the same angle unit. A request must declare the names that the engine has a meaning for (i, e, gamma). */
  casText: string
  /** For a line of the graphing apps, where angles are in radians: only of a formula in radians. */
  graphText: string
  /** That line with texts or values in the place of names: `{ t: 'x', k: 2 }`. */
  graphTextWith(replacements: Record<string, string | number>): string
}

/** A formula, or the Spanish sentence that says why the text is none. */
export type Reading = Formula | { ok: false; error: string }

export interface ReadingOptions {
  /**
   * The other names that may occur; `'free'` admits every letter, also with an index (k1, m_0). By default none may.
   * A listed name, like a variable, stays whole and wins over a constant or function of that name.
   */
  parameters?: 'free' | string[]
  /** What its angles are in; radians, unless it says otherwise. */
  angle?: AngleUnit
  /** What the same person has written into the other fields of the form. */
  written?: readonly string[]
  /** What the equation that it is a part of shows of its words: the T_a of k(T − Ta). */
  shown?: OwnNames['shown']
}

/** Reads what a user typed: `2 sen^2 x`, `√|x|`, `1,5x`. Here `log` is decimal. It never throws. */
export function readFormula(text: string, variables = ['x'], options: ReadingOptions = {}): Reading {
  return read(text, variables, options, 'typed')
}

/** Reads an answer of the algebra engine: `i`, `Heaviside`, `Piecewise`. Here `log` is natural. It never throws. */
export function readAnswer(text: string, variables = ['x'], options: ReadingOptions = {}): Reading {
  return read(text, variables, options, 'answer')
}

/** Compiles a checked tree, or a part of one, whose angles are in this unit. */
export function compileInUnit(
  tree: MathNode,
  angle: AngleUnit,
  variables: string[],
  fixed: Record<string, number> = {},
): (...variables: number[]) => number {
  const inRadians = angle === 'rad' ? tree : rewriteAngleFunctions(tree, mathNumber, angle)
  return compileTree(inRadians, variables, fixed, { real: true })
}

function read(
  text: string,
  given: string[],
  { parameters = [], angle = 'rad', written, shown }: ReadingOptions,
  source: 'typed' | 'answer',
): Reading {
  if (!text.trim()) return { ok: false, error: 'Escribe una expresión.' }
  const isFree = parameters === 'free'
  const listed = isFree ? given : [...given, ...parameters]
  const declared = listed.map(plainName)
  const variables = given.map(plainName)
  try {
    const head = source === 'typed' && (given.length || isFree) ? headOf(text, declared) : undefined
    const named = head?.variables ?? []
    if (isFree) declared.push(...named)
    const parsed =
      source === 'typed' ? parseTyped(head?.body ?? text, declared, { written, shown }) : parseAnswer(text)
    const { tree, names: found } = checkedTree(parsed, [...declared, ...namesIn(shown)], source, angle)
    const names = [...new Set([...found, ...named])].sort()
    const params = names.filter((name) => !variables.includes(name))
    const stray = isFree ? undefined : params.find((name) => !declared.includes(name))
    if (stray) {
      return {
        ok: false,
        error: `Sobra la letra «${withGreekSigns(stray)}»: usa solo ${listed.join(', ') || 'números'}.`,
      }
    }
    const bind = (values: Record<string, number>) => {
      const known = new Map(Object.entries(values).map(([name, value]) => [plainName(name), value]))
      const fixed = params.map((name) => [name, known.get(name) ?? Number.NaN])
      return compileInUnit(tree, angle, variables, Object.fromEntries(fixed))
    }
    return {
      ok: true,
      fn: bind({}),
      bind,
      params,
      uses: variables.filter((name) => names.includes(name)),
      tree,
      casText: writeFormula(tree, 'cas'),
      graphText: writeFormula(tree, 'graph'),
      graphTextWith(replacements) {
        const texts = Object.entries(replacements).map(([name, by]) => [plainName(name), `${by}`] as const)
        return writeFormula(tree, 'graph', new Map(texts))
      },
    }
  } catch (error) {
    return { ok: false, error: translateMathError(error) }
  }
}

/** A name such as CV is known only to the line that shows it. */
const namesIn = (shown: OwnNames['shown'] = new Map()) =>
  [...shown.values()].flatMap((one) => nameIn(one)?.text ?? [])

/**
 * `f(x) = x^2`, `y = x^2`, `CT = x^2` and `aₙ = x^2` are the function x^2, unless a letter of the name means something here or in the
 * function itself. The v₀ of v = v₀ + 2t is no v.
 */
function headOf(text: string, declared: string[]) {
  const [, name = '', inside, body = ''] =
    /^\s*(\p{L}[\p{L}\d_₀-₉ₙ]*)\s*(?:\(([^()=]*)\)\s*)?=([^=]+)$/su.exec(text) ?? []
  if (!name) return undefined
  const variables = inside?.split(/[,;]/).map(plainName) ?? []
  const tokens = tokensOf(name, new Words({ names: declared, keepsUnknown: true }))
  const letters = tokens.length > 1 ? tokens.map((token) => token.text) : [name]
  const isKnown = (letter: string) =>
    declared.includes(letter) || new RegExp(`(?<!\\p{L})${letter}(?![\\p{L}\\d₀-₉_])`, 'u').test(body)
  return variables.every((variable) => /^\p{L}\w*$/u.test(variable)) && !letters.some(isKnown)
    ? { variables, body }
    : undefined
}
