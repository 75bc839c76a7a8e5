import type { namesShownIn } from '../../../domain/cas-commands/names-shown.ts'
import type { DefinedNames } from '../../../engines/text/defined-names.ts'
import { namesIn } from '../../../engines/text/hand-over.ts'
import { builtinConstantNames, builtinFunctionNames } from '../../../engines/tree/names.ts'

/** What the user has defined and the names that an equation shows, for a reader of the text that was made with them: it takes none apart. */
export const withNames = (own: DefinedNames, shown: ReturnType<typeof namesShownIn>): DefinedNames => [
  ...own,
  ...[...shown.values()].flatMap((name) => (name === 'product' ? [] : [{ name: name.text, params: [] }])),
]

/** The y of y = mx + n, and what it is to be. */
export function definedBy(equation: string): { name: string; formula: string } | undefined {
  const [, name, formula] = /^\s*([\p{L}_][\p{L}\w]*)\s*=(?!=)([^=]+)$/u.exec(equation) ?? []
  return name && formula ? { name, formula } : undefined
}

/** The letters of a formula that are no units, which stand behind a number: the h of A = bh/2, but not the km of d = 3 km. */
export const lettersApart = (formula: string): string[] =>
  formula.match(/(?<![\p{L}\w.]|\d *)(?:\p{L}|(?<!\) *)\p{L}+)(?![\p{L}\w])/gu) ?? []

/**
 * The e or i of an equation that is a letter, as in M = C(1 + i)^t and c = e·a, and not the number. The rule is that of the
 * algebra engine (`tv_constants_meant.py`), whatever values the other letters hold.
 */
export function constantAsLetter(equation: string): 'e' | 'i' | undefined {
  const names = namesIn(equation)
  const others = [...names].filter(
    (name) => !builtinConstantNames.has(name) && !builtinFunctionNames.has(name),
  )
  // In b² = a²(1 − e²) it is a letter's square.
  const text = equation
    .replaceAll(' ', '')
    .replace(others.length > 1 ? /(?<!\w)e\^[2-4](?![\w.^])/g : /$^/, 'e')
  return (['e', 'i'] as const).find(
    (name) =>
      names.has(name) &&
      !NUMBER_SHOWN[name].test(text) &&
      !others.every((other) => BESIDE_NUMBER[name].includes(other)),
  )
}

const BESIDE_NUMBER = { e: 'xy', i: 'abkmntuxyzw' }
const NUMBER_SHOWN = {
  // e^x and ln(2e)
  e: /(?<!\w)e\^|(?<!\w)(?:ln|log10|log|exp)\([^()]*(?<!\w)e(?!\w)/,
  // e^(iπ), |a + bi|, 2 − i, 3 + 4i and cos θ + i·sen θ, but not the 1 + i of interest
  i: new RegExp(
    [
      '(?<!\\w)(?:e\\^|exp)\\(?(?=[^()=]*(?<!\\w)i(?!\\w))[^()=]*(?:pi|theta|phi|alpha|beta|omega)',
      '(?<!\\w)(?:conj|re|im|arg|abs|cis)\\(|(?<!\\w)[zw](?!\\w)',
      '(?<![\\w.*^/])(?!1[+-])[\\d.]+[+-](?:[\\d.]+\\*)?i(?![\\w*^/(])',
      '(?<![\\w*^/])(?:[\\d.]+\\*)?i[+-][\\d.]+(?![\\w.*^/(])',
      '\\+i\\*sin\\(',
    ].join('|'),
  ),
}
