import { FormulaError } from '../tree/formula-error.ts'

/**
 * The LaTeX of a line with a name for each concentration: in K = [NH₃]²/([N₂][H₂]³) a capital in square brackets begins a formula, and
 * [NH₃] is c_NH3. So it is in any line once c_NH3 has a value. Lines about matrices keep their brackets, and so does what has a value of
 * its own in them. Refuses Δ(PV), which is no product.
 */
export function withQuantities(latex: string, defined: readonly string[] = []): string {
  if (VARIATION.test(latex) && !defined.includes('Delta')) throw new FormulaError(NO_FACTOR)
  if (ABOUT_MATRICES.test(latex) || /^(?:\\(?:left|right|cdot)|[A-Z[\]=+\-\s])*$/.test(latex)) return latex
  const [, beside] = (FIRST.test(latex) && AT_TIME.exec(latex)) || []
  if (beside) throw new FormulaError(`¿[${beside}]_t o [${beside}]·t? Escribe uno de los dos.`)
  const isEquation = latex.includes('=')
  const named = new Map<string, string>()
  return latex.replace(BRACKET, (all, inside: string, group = '', sign = '', at: number) => {
    const formula = inside.replace(/\\(?:left|right|[,;: ])|[\s{}_^()]/g, '')
    const name = `c_${formula.replace(/[-+]$/, '')}${group}${sign}`
    if (!FORMULA.test(formula) || defined.includes(formula) || !(isEquation || defined.includes(name)))
      return all
    const before = latex.slice(0, at).trimEnd()
    if ((named.get(name) ?? formula) !== formula)
      throw new FormulaError(
        `[${named.get(name)}] y [${formula}] son concentraciones: ponle una letra a cada una.`,
      )
    named.set(name, formula)
    const drawn = ` c_{${name.slice(2)}}`
    if (LOGARITHM.test(before)) return `\\left(${drawn}\\right)`
    return /(?:[\p{L}\d)}\]]|\\right\])$/u.test(before) && !OPERATOR.test(before) ? `\\cdot${drawn}` : drawn
  })
}

const BRACKET = /\\left\[((?:(?!\\left\[|\\right\]).)*)\\right\](?:_(?:\{(\w+)\}|(\w)))?/g
/** Beside [A]₀, [A]t is rather what is left after a time. */
const FIRST = /\\right\]_\{?0/
const AT_TIME = /\\left\[([A-Z][A-Za-z\d]*)\\right\]t(?![A-Za-z])/
/** Nothing but a charge stands in it. */
const FORMULA = /^[A-Z][A-Za-z\d]*[-+]?$/
const ABOUT_MATRICES = /matrix|\\det|operatorname\{(?:tr|inv|rang|rank|transp|norm|eigen|auto)/
const LOGARITHM = /\\(?:log|ln)(?:_\{?\w+\}?)?$/
/** Also the d of d[A]/dt */
const OPERATOR = /\\(?:cdot|times|div|Delta|left\(|left\[|le|ge|ne|to|approx)$|(?<![A-Za-z])d$/

/** Not Δ(T), whose bracket does nothing. */
const VARIATION = /(?:\\Delta|Δ)\s*(?:\\left)?\(/
const NO_FACTOR =
  'Δ(…) es una variación, no un producto: ponle una letra, o escribe la diferencia, como P₂·V₂ − P₁·V₁.'
