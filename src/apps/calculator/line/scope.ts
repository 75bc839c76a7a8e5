import { casDialect } from '../../../domain/cas-commands/dialect.ts'
import { lettersIn } from '../../../domain/cas-commands/letters.ts'
import type { CasDefinition } from '../../../engines/engine.ts'
import { toCasText } from '../../../engines/text/cas-text.ts'
import type { DefinedNames } from '../../../engines/text/defined-names.ts'
import { readLine } from '../../../engines/tree/grammar.ts'

/** The user's names as the engines take them: `a` → value, `f(x)` → body, and `ans`. */
export type Scope = Record<string, string>

export function scopeOf({ vars, ans }: { vars: Scope; ans: string | null }): Scope {
  return ans === null ? vars : { ...vars, ans }
}

/**
 * The part of a scope that a text can depend on, also through other definitions. Names need not stand apart in a line
 * (2ab is a product), so one that merely occurs in it counts as used.
 */
export function namesUsedBy(text: string, scope: Scope): Scope {
  const used = new Set<string>()
  const visit = (text: string) => {
    for (const [key, value] of Object.entries(scope)) {
      if (used.has(key) || !text.includes(nameOf(key))) continue
      used.add(key)
      visit(value)
    }
  }
  visit(text)
  return Object.fromEntries(Object.entries(scope).filter(([key]) => used.has(key)))
}

/** `f` for the function kept as `f(x)`. */
export const nameOf = (key: string): string => key.split('(')[0]!

const definedBy = (key: string) => ({
  name: nameOf(key),
  params: (/\((.*)\)/.exec(key)?.[1] ?? '').split(',').filter(Boolean),
})

/** What the readers of lines must know of a scope. */
export const namesOf = (scope: Scope): DefinedNames => Object.keys(scope).map(definedBy)

/** A scope for the algebra engine, without the names that the request itself binds. */
export function casDefinitions(scope: Scope, bound: ReadonlySet<string>): CasDefinition[] {
  const own = namesOf(scope)
  return Object.entries(scope)
    .filter(([key]) => !bound.has(nameOf(key)))
    .map(([key, text]) => ({
      ...definedBy(key),
      body: TRUTHS[text] ?? toCasText(text, { own, isPast: true }),
    }))
}

/** Kept as a last answer, they are counted with as in the calculator. */
const TRUTHS: Record<string, string> = { true: '1', false: '0' }

/**
 * The letters that equations in engine text ask for though they have values: where there is an x, y or z, one of these, and
 * no more than there are equations. Those without a value are asked for anyway.
 */
export function unknownsIn(equations: string, scope: Scope): string[] {
  const isStored = (letter: string) => Object.hasOwn(scope, letter)
  // y′ = 2x and y dx = x dy are about x and y, whatever they hold.
  const derived = equations.match(/[A-Za-z](?=')|(?<=\bd)[xy]\b/g)
  if (derived) return [...new Set([...'txy', ...derived])].filter(isStored)
  // What the notebook does not know, it says itself.
  const dialect = { ...casDialect(namesOf(scope)), keepsUnknown: true }
  const letters = lettersIn(readLine(equations, dialect))
  const usual = [...'xyz'].filter((letter) => letters.includes(letter))
  const likely = usual.length
    ? usual
    : [...new Set([...'tuvw', ...letters])].filter((letter) => letters.includes(letter))
  const stored = likely.filter(isStored)
  const count = equations.match(/(?<![<>])=/g)?.length ?? 1
  return stored.slice(0, Math.max(0, count - (likely.length - stored.length)))
}
