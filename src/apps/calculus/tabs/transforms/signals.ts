/** Signals and differential equations as a course on transforms writes them: with letters, u(t − 2), δ(t) and y″. */
import { readFormula } from '../../../../engines/numeric/formula.ts'
import { greekNames } from '../../../../engines/tree/names.ts'
import { withoutLookAlikes } from '../../../../engines/tree/signs.ts'
import type { FieldReader } from '../../tools/reading.ts'

/** A function of `variable`, in which every other letter is a parameter but `foreign`, the variable of its transform. */
export const asSignal =
  (variable: string, foreign: string): FieldReader =>
  (text) => {
    if (!text.trim()) throw new Error('Escribe una función.')
    const written = signalText(text, [variable])
    // Taken for a parameter, the x of x² would give the transform of a constant.
    const has = (name: string) => new RegExp(`\\b${name}\\b`).test(written)
    const stray = has(foreign) ? foreign : !has(variable) && ['x', 't'].find(has)
    if (stray) throw new Error(`Sobra la letra «${stray}»: escribe la función en ${variable}.`)
    return written
  }

/** An equation and its conditions, parted by commas or semicolons. The comma of 0,5 parts nothing. */
export const asInitialValueProblem: FieldReader = (typed) => {
  const text = withoutLookAlikes(typed).replaceAll('‴', "'''")
  const parts = text.split(/;|,(?=\s*(?:\p{L}'*\s*\([^()]*\)\s*=|$))/u).filter((part) => part.trim())
  if (parts.length === 0) throw new Error('Escribe la ecuación y sus condiciones.')
  const unknown = /(\p{L})'|d(?:\^?\d|[²³])?(\p{L})\/d/u.exec(text)?.slice(1).join('') ?? 'y'
  // The unknown, its derivatives and their values are the engine's to read.
  const primed = `${unknown}(?:'+(?:\\s*\\((?:[a-z]|[^a-z()]*)\\))?|\\^\\(\\d\\)|(?<![a-z]{2}.)\\s*\\((?:[a-z]|[^a-z()]*)\\))`
  const own = new RegExp(`d(?:\\^?\\d|[²³])?${unknown}/d[a-z](?:\\^\\d|[²³])?|${primed}`, 'g')
  return parts
    .map((part) =>
      part
        .split('=')
        .map((side) => signalText(side, ['t', unknown], own))
        .join(' = '),
    )
    .join(', ')
    .replace(/\p{Script=Greek}/gu, (letter) => greekNames.get(letter) ?? letter)
}

/** The engine's text. What `kept` matches goes through as it stands; it and the impulses are letters meanwhile. */
function signalText(text: string, variables: string[], kept?: RegExp): string {
  const held: string[] = []
  const hold = (piece: string) => ` Z${900 + held.push(piece)} `
  const plain = (kept ? text.replace(kept, hold) : text)
    .replace(IMPULSE, (_, inside: string) => {
      const at = signalText(inside, variables)
      return hold(variables[0] === 'n' ? `KroneckerDelta(${at}, 0)` : `DiracDelta(${at})`)
    })
    .replace(/(?<![a-z]{2})(?:u\s*\(|H\s*\((?=[^a-z()]*[tn]\b))/g, ' Heaviside(')
  const formula = readFormula(plain, variables, { parameters: 'free' })
  if (!formula.ok) throw new Error(formula.error)
  return formula.casText.replace(/\bZ_?9(\d\d)\b/g, (_, at: string) => held[Number(at) - 1]!)
}

const IMPULSE = /(?:δ|DiracDelta|[dD]elta)\s*\(((?:[^()]|\([^()]*\))*)\)/g
