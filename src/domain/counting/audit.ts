import { evaluateExactly } from '../../engines/exact/evaluate.ts'
import { fromSubscript, fromSuperscript } from '../../engines/tree/scripts.ts'

/**
 * The exact value of a formula that the user writes to check a count, with warnings where it can be read two ways.
 * What cannot be read throws a `CombinatoricsError` with the sentence to show.
 */
export function auditFormula(text: string): { num: bigint; den: bigint; warnings: string[] } {
  return evaluateExactly(
    text
      // PR(11; 4, 4, 2): the number of elements stands first.
      .replace(/(?<![\p{L}\d])PR?\(\s*(\d+)\s*;(\s*\d+\s*(?:[,;]\s*\d+\s*)+)\)/giu, 'P_{$1}^{$2}')
      .replaceAll(';', ',')
      // V₁₀³ and P₅ are printed so; 5!/3!2! has both factorials below.
      .replace(
        /([₀-₉]+)([⁰¹²³⁴-⁹]+)/g,
        (_, below, above) => `_{${fromSubscript(below)}}^{${fromSuperscript(above)}}`,
      )
      .replace(/[₀-₉]+/g, fromSubscript)
      .replace(/([/:]\s*)((?:(?:\d+|\([^()]*\))!){2,})/g, '$1($2)')
      .replace(/(?<=[\d!)]\s*)x(?=\s*[\d(])/gi, '*')
      // 10! : 3!, 8 sobre 3, C5,2 and P5.
      .replaceAll(':', '/')
      .replace(/(\d+)\s+sobre\s+(\d+)/gi, 'C($1,$2)')
      .replace(/(?<![\p{L}\d]\s*)(C|V|CR|VR|P|PC)(\d+)(?:,(\d+))?/gu, (_, name, n, r) =>
        r ? `${name}(${n},${r})` : `${name}(${n})`,
      ),
  )
}

/**
 * The same for a formula as books and the result's own card write it: C(n, r) = n!/(r!(n − r)!). Each side has its value,
 * and `numbers` says what the letters stand for.
 */
export function auditSides(text: string, numbers: Readonly<Record<string, string>> = {}) {
  const letters = Object.keys(numbers).join('|')
  const written = letters
    ? text.replace(new RegExp(`(?<![\\p{L}\\\\])(?:${letters})(?!\\p{L})`, 'gu'), (letter, at: number) =>
        /\d\s*$/.test(text.slice(0, at)) ? `(${numbers[letter]})` : numbers[letter]!,
      )
    : text
  const sides = written.split('=')
  // What stands first may be no more than a name: D_6 = 265.
  const named = sides.length > 1 && !/[-+*/·×÷!−]/.test(sides[0]!) && !isReadable(sides[0]!)
  return sides.slice(named ? 1 : 0).map((side) => ({ written: side.trim(), ...auditFormula(side) }))
}

function isReadable(text: string): boolean {
  try {
    return Boolean(auditFormula(text))
  } catch {
    return false
  }
}

/**
 * The formula with each denominator in brackets up to its last factor, and its value: who writes 8!/2!·2! may mean
 * 8!/(2!·2!).
 */
export function withWholeDenominators(text: string) {
  const written = text.replace(
    /([/:÷])((?:[\w!^·*×∙\s]|\([^()]*\))+)/g,
    (_, sign, below) => `${sign}(${below.trim()})${/\s*$/.exec(below)![0]}`,
  )
  try {
    return { written, ...auditFormula(written) }
  } catch {
    return undefined
  }
}
