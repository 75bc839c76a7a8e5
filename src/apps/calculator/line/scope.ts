import type { CasDefinition } from '../../../engines/engine.ts'
import { toCasText } from '../../../engines/text/cas-text.ts'
import type { DefinedNames } from '../../../engines/text/defined-names.ts'
import { withDefinitions } from '../../../engines/text/hand-over.ts'

/** The user's names as the engines take them: `a` → value, `f(x)` → body, and `ans`. */
export type Scope = Record<string, string>

export function scopeOf({ vars, ans }: { vars: Scope; ans: string | null }): Scope {
  return ans === null ? vars : { ...vars, ans }
}

/** The same where nothing can be done with units: there an answer such as 3 m is no `ans`. */
export const scopeWithoutUnits = (state: {
  vars: Scope
  ans: string | null
  unitAns: string | null
}): Scope => scopeOf(state.unitAns === null ? state : { ...state, ans: null })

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

/** `f(x)` → body as a definition. */
export const definitionAs = (key: string, body: string): CasDefinition => ({
  name: nameOf(key),
  params: (/\((.*)\)/.exec(key)?.[1] ?? '').split(',').filter(Boolean),
  body,
})

export const definitionsIn = (scope: Scope): CasDefinition[] =>
  Object.entries(scope).map(([key, body]) => definitionAs(key, body))

/** What the readers of lines must know of a scope. */
export const namesOf = (scope: Scope): DefinedNames => definitionsIn(scope)

/** A scope for the algebra engine, which knows which of the names a request is about. */
export function casDefinitions(scope: Scope): CasDefinition[] {
  const own = namesOf(scope)
  return definitionsIn(scope).map(({ body, ...definition }) => ({
    ...definition,
    body: TRUTHS[body] ?? toCasText(body, { own, isPast: true }),
  }))
}

/** A line for the notebook, with the names that it uses. There, `ans` is another answer: this one is written out. */
export function casLine(expr: string, latex: string, scope: Scope) {
  const known = casDefinitions(namesUsedBy(expr, scope))
  const written = withDefinitions(
    expr,
    known.filter(({ name }) => name === 'ans'),
  )
  return {
    expr: written,
    ...(written === expr && { latex }),
    defs: known.filter(({ name }) => name !== 'ans'),
  }
}

/** Kept as a last answer, they are counted with as in the calculator. */
const TRUTHS: Record<string, string> = { true: '1', false: '0' }
