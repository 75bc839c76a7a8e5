import { dot } from '../../../domain/linear-algebra/dense.ts'
import { plainName } from '../../../engines/numeric/formula/parsing.ts'
import { readFormula } from '../../../engines/numeric/formula.ts'
import { differentiable } from './derivatives.ts'
import { readIn, readOrName } from './reading.ts'

export type ChainTree = ReturnType<typeof buildChainTree>

/** z in its intermediate variables, which are defined as in `x = s t; y = s + t` or `x(t) = 2t, y(t) = t²`. Throws what is wrong with them. */
export function buildChainTree(zText: string, definitions: string) {
  const typed = definitions
    .split(BETWEEN)
    .filter((part) => part.trim())
    .map((part) => {
      const [, name, text] = DEFINITION.exec(part) ?? []
      if (!name) throw new Error(`«${part.trim()}» debe tener la forma nombre = expresión.`)
      return { name: plainName(name), text: text! }
    })
  if (!typed.length) throw new Error('Define al menos una variable intermedia.')
  const mids = typed.map(({ name }) => name)
  if (new Set(mids).size < mids.length) throw new Error('Hay una variable intermedia definida dos veces.')
  const z = readOrName(
    zText,
    mids,
    '',
    (extra) => `z solo puede depender de ${mids.join(', ')} (sobra ${extra}).`,
  )
  const branches = typed.map(({ name, text }) => {
    const formula = readFormula(text, mids, { parameters: 'free' })
    if (!formula.ok) throw new Error(`${name}: ${formula.error}`)
    if (formula.uses.length) throw new Error(`${name} no puede depender de otra variable intermedia.`)
    return { name, text, children: formula.params }
  })
  const indep = [...new Set(branches.flatMap(({ children }) => children))].sort()
  if (!indep.length) throw new Error('Las variables intermedias no dependen de ninguna variable.')
  return {
    z,
    mids,
    indep,
    branches: branches.map((branch) => ({ ...branch, formula: readIn(branch.text, indep) })),
  }
}

/** x₁ and x(t), and the = behind them */
const [NAME, GIVEN] = [String.raw`\p{L}[\w₀-₉]*`, String.raw`\s*(?:\([^()=]*\)\s*)?=`]
const DEFINITION = new RegExp(`^\\s*(${NAME})${GIVEN}(.*)$`, 'u')
/** The comma of 0,5t parts nothing. */
const BETWEEN = new RegExp(`;|,(?=\\s*${NAME}${GIVEN})`, 'u')

/** ∂z/∂v where every independent variable is 1: by the rule, and by differences of the composed function. */
export function checkChain({ z, mids, indep, branches }: ChainTree) {
  const ones = indep.map(() => 1)
  const inner = branches.map(({ formula }) => differentiable(formula, indep))
  const outer = differentiable(z, mids).gradient(inner.map((mid) => mid.value(ones)))
  return indep.map((name, i) => {
    const at = (step: number) => z.fn(...inner.map((mid) => mid.value(ones.with(i, 1 + step))))
    const direct = (8 * (at(1e-4) - at(-1e-4)) - at(2e-4) + at(-2e-4)) / 12e-4
    return {
      name,
      chain: dot(
        outer,
        inner.map((mid) => mid.gradient(ones)[i]!),
      ),
      direct: Math.abs(direct) < 1e-10 * Math.abs(at(0)) ? 0 : direct,
    }
  })
}
