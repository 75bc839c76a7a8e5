import { FormulaError } from '../tree/formula-error.ts'
import { builtinConstantNames, builtinFunctionNames } from '../tree/names.ts'
import { namesIn } from './hand-over.ts'

/**
 * The e or i of an equation that is a letter, as in M = C(1 + i)^t and c = e·a, and not the number: by the rule of the algebra
 * engine (`tv_constants_meant.py`), whatever values the `others` hold.
 */
export function constantAsLetter(
  equation: string,
  others: readonly string[] = lettersOf(equation),
): 'e' | 'i' | undefined {
  const names = namesIn(equation)
  // In b² = a²(1 − e²) it is a letter's square.
  const text = equation
    .replaceAll(' ', '')
    .replace(others.length > 1 ? /(?<!\w)e\^[2-4](?![\w.^])/g : /$^/, 'e')
  return (['e', 'i'] as const).find(
    (name) =>
      names.has(name) &&
      (!NUMBER_SHOWN[name].test(text) || (name === 'e' && FACTOR.test(text))) &&
      ![...others, ...(text.match(ANGLE_OR_INTEREST) ?? [])].every((other) =>
        BESIDE_NUMBER[name].includes(other),
      ),
  )
}

/** For graphs, where e is the number and each of the `others` has a slider: r = p/(1 + e cos θ) is about another e. */
export function refuseLetterE(formula: string, others: readonly string[]) {
  if (!others.includes('e') && constantAsLetter(formula, others) === 'e')
    throw new FormulaError(
      '¿e es el número 2,718… u otra letra? Escribe e^1 para el número, o usa otra letra, como E.',
    )
}

/**
 * Those of e and i that are letters in a typed formula whose letters are all magnitudes, for `readFormula` to keep: i always, e unless
 * it is raised to more than a numeral.
 */
export const magnitudesAmong = (text: string): string[] => (RAISED.test(text) ? ['i'] : ['e', 'i'])
const RAISED = /e\s*(?:\^\s*(?!\d+(?![\p{L}\d.,(]))|[⁻ˣᵗ])/u

/** φⁿ is the golden ratio's, though φ is a letter beside others: nobody raises an angle to one. */
export const isGoldenRatio = (formula: string): boolean => GOLDEN.test(formula)
const GOLDEN = /(?<![\p{L}_])(?:phi|φ)\s*\^\s*[-({\s]*[a-z]/u

const lettersOf = (equation: string) =>
  [...namesIn(equation)].filter((name) => !builtinConstantNames.has(name) && !builtinFunctionNames.has(name))

/** The first e of i = (e/R)(1 − e^(−t/τ)) may be a letter, unlike that of N₀/e = N₀·e^(−λt). */
const FACTOR = /(?<![\w./^])e(?:\(|[*/](?=[A-Za-z(])(?!e\^))/

/** n = sen i/sen 30° is about an angle, and (1 + i)^n = 2 about interest. */
const ANGLE_OR_INTEREST = /(?:sin|cos|tan)\(i\)|\(1\+i\)\^[a-z]/g

const BESIDE_NUMBER = { e: 'xy', i: 'abkmntuxyzw' }
const NUMBER_SHOWN = {
  // e^x and ln(2e)
  e: /(?<!\w)e\^|(?<!\w)(?:ln|log10|log|exp)\([^()]*(?<!\w)e(?!\w)/,
  // e^(iπ), |a + bi|, 2 − i, 3 + 4i and cos θ + i·sen θ, but not the 1 + i of interest
  i: new RegExp(
    [
      '(?<!\\w)(?:e\\^|exp)\\(?(?=[^()=]*(?<!\\w)i(?!\\w))[^()=]*(?:pi|theta|phi|alpha|beta|omega)',
      '(?<!\\w)(?:conj|re|im|arg|abs|cis)\\(|^[zw]=|=[zw]$',
      '(?<![\\w.*^/])(?!1[+-])[\\d.]+[+-](?:[\\d.]+\\*)?i(?![\\w*^/(])',
      '(?<![\\w*^/])(?:[\\d.]+\\*)?i[+-][\\d.]+(?![\\w.*^/(])',
      '\\+i\\*sin\\(',
    ].join('|'),
  ),
}
