/** Signals and differential equations as a course on transforms writes them: with letters, u(t − 2), δ(t) and y″. */
import { equationToCasText } from '../../../../domain/cas-commands/equation-text.ts'
import { namesShownIn } from '../../../../domain/cas-commands/names-shown.ts'
import { readFormula } from '../../../../engines/numeric/formula.ts'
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

/** A differential equation and its conditions, parted by commas or semicolons. */
export const asInitialValueProblem: FieldReader = (text) => {
  if (!text) throw new Error('Escribe la ecuación y sus condiciones.')
  return equationToCasText(text.replace(/[\s,;]+$/, ''))
}

/** The engine's text. The impulses are letters meanwhile. */
function signalText(text: string, variables: string[]): string {
  const held: string[] = []
  const hold = (piece: string) => ` Z${900 + held.push(piece)} `
  const plain = text
    .replace(IMPULSE, (_, inside: string) => {
      const at = signalText(inside, variables)
      return hold(variables[0] === 'n' ? `KroneckerDelta(${at}, 0)` : `DiracDelta(${at})`)
    })
    .replace(/(?<![a-z]{2})(?:u\s*\(|H\s*\((?=[^a-z()]*[tn]\b))/g, ' Heaviside(')
  // ms² + k is about m·s².
  const hasVariable = (word: string) => variables.some((name) => word.includes(name))
  const words = [...namesShownIn(text.includes('=') ? text : `y = ${text}`)]
  const shown = new Map(words.filter(([word]) => !hasVariable(word)))
  const formula = readFormula(plain, variables, { parameters: 'free', shown })
  if (!formula.ok) throw new Error(formula.error)
  return formula.casText.replace(/\bZ_?9(\d\d)\b/g, (_, at: string) => held[Number(at) - 1]!)
}

const IMPULSE = /(?:δ|DiracDelta|[dD]elta)\s*\(((?:[^()]|\([^()]*\))*)\)/g
