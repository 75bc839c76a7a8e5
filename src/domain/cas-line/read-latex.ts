import type { CasDefinition } from '../../engines/engine.ts'
import { isCalculusSign } from '../../engines/text/calculus-signs.ts'
import { writeCasText } from '../../engines/text/cas-text.ts'
import { casCommandWords, withGreekXi } from '../../engines/text/command-bridge.ts'
import { valueGiven } from '../../engines/text/defined-names.ts'
import { isProbabilityNotation, PROBABILITY_IS_ELSEWHERE } from '../../engines/text/probability-notation.ts'
import { withQuantities } from '../../engines/text/quantity-notation.ts'
import { latexTokens } from '../../engines/text/read-latex.ts'
import { FormulaError } from '../../engines/tree/formula-error.ts'
import { readTokens } from '../../engines/tree/grammar.ts'
import { partsOf, type Tree } from '../../engines/tree/tree.ts'
import { callsAsWritten, type Spelling } from '../../engines/tree/write-text.ts'
import { casCommandNames } from '../cas-commands/catalog.ts'
import { requestToCommandText } from '../cas-commands/command-text.ts'
import { casDialect } from '../cas-commands/dialect.ts'
import { refuseConversion, refuseUnits, UNITS_ARE_ELSEWHERE } from '../cas-commands/elsewhere.ts'
import { namesShownIn, withDerivedNames } from '../cas-commands/names-shown.ts'
import { readCommand, refuseLooseNames, withoutCourtesy } from '../cas-commands/phrases.ts'
import { equationsApart } from '../cas-commands/request-of.ts'

/** The words that start a line of the notebook. */
export const casInputWords: readonly string[] = [
  ...casCommandWords,
  ...casCommandNames,
  'Define',
  'definir',
  'evaluate',
]

/**
 * The LaTeX of the input line as a line of text: nested calculus operators become calls, `\log` is decimal, and every
 * product has its sign. Throws a `FormulaError` for what the line cannot compute, with a sentence for the user.
 */
export function latexToCasText(written: string, definitions: readonly CasDefinition[] = []): string {
  const defined = definitions.map(({ name }) => name)
  if (isProbabilityNotation(written, defined)) throw new FormulaError(PROBABILITY_IS_ELSEWHERE)
  const latex = withDerivedNames(withQuantities(written, defined))
  for (const [refused, reason] of REFUSALS) if (refused.test(latex)) throw new FormulaError(reason)
  refuseConversion(latex)
  const [definition = ''] = DEFINE.exec(latex) ?? []
  const line = latex.slice(definition.length)
  const given = valueGiven(line)
  const [, stored = ''] = STORED.exec(line) ?? []
  const [, named = given?.name ?? stored] = NAMED.exec(line) ?? []
  const isName = named && (definition || !NAMED.test(line) || !namesShownIn(latex).has(named))
  const own = isName ? [{ name: named, params: [], body: '' }] : []
  const known = [...definitions, ...own]
  const dialect = casDialect(known, latex)
  const tokens = withoutCourtesy(latexTokens(rewritePieces(rewriteNabla(given?.latex ?? line)), dialect))
  refuseUnits(tokens)
  const names = known.map(({ name }) => name)
  const command = readCommand(tokens, dialect, names)
  if (command) return withGreekXi(requestToCommandText(command))
  refuseLooseNames(tokens, dialect, names)
  const tree = readTokens(equationsApart(tokens), dialect)
  // A limit from one side is a whole line.
  const isWhole = isCalculusSign(tree) && tree.name === 'limit'
  const isEquation = tokens.some(({ text }) => text === '=')
  const text = withGreekXi(
    writeCasText(tree, isWhole ? undefined : spellingFor(known, isEquation, hasDerivative(tree))),
  )
  return definition ? `Define ${text}` : text
}

const DEFINE = /^\s*(?:\\(?:operatorname|mathrm)\{)?(?:[Dd]efine|[Dd]efinir)\}?(?:\s*\\[,;:! ])*\s*/
/** The name in ab = 3, which would be a product. */
const NAMED = /^\s*([A-Za-z]\w+)\s*=/
/** 5 → Px */
const STORED = /(?:\\to|→|->)\s*([A-Za-z]\w+)\s*$/

/** Whether an error says, in a sentence for the user, what the line cannot compute. */
export function isRefusal(error: unknown): error is Error {
  // Faults of the program are of other kinds.
  return error instanceof FormulaError || Object(error).constructor === Error
}

const REFUSALS: [RegExp, string][] = [
  [/\\degree\s*[CF](?![A-Za-z])/, UNITS_ARE_ELSEWHERE],
  [/\\placeholder(?![A-Za-z])/, 'Completa los huecos (□) de la plantilla antes de calcular.'],
  [/\\(?:pm|mp)(?![A-Za-z])|[±∓]/, '«±» da dos resultados: calcula por separado con + y con −.'],
  [/\\(?:mid|sim)(?![A-Za-z])/, PROBABILITY_IS_ELSEWHERE],
  [
    /\\left\[[^[\]()]*\\right\)|\\left\([^[\]()]*\\right\]/,
    'Un intervalo no se calcula: escribe la condición, como 0 ≤ x < 5.',
  ],
  [
    /\\(?:iint|iiint|iiiint|oint|oiint|oiiint)(?![A-Za-z])/,
    'Las integrales sobre una región o una curva (∬, ∭, ∮) no se calculan en esta línea: escríbela como integral iterada, ∫ₐᵇ∫ₐᵇ f dy dx.',
  ],
]

const NABLA_OPERAND =
  'Escribe el operando de ∇ entre paréntesis: ∇(f), ∇·(P, Q, R), ∇×(P, Q, R) o ∇²(f) (cartesianas x, y, z; para otros sistemas usa la app Cálculo vectorial).'

/** ∇², ∇·, ∇× and ∇ as calls; their operand has to stand in parentheses or be a vector written as a matrix. */
function rewriteNabla(latex: string): string {
  const named = latex
    .replaceAll('∇', '\\nabla ')
    .replace(/\\nabla\s*\^\s*(?:2|\{\s*2\s*\})/g, '\\operatorname{laplacian}')
    .replace(/\\nabla\s*\\cdot(?![A-Za-z])/g, '\\operatorname{div}')
    .replace(/\\nabla\s*\\times(?![A-Za-z])/g, '\\operatorname{rot}')
    .replace(/\\nabla(?![A-Za-z])/g, '\\operatorname{grad}')
  return named.replace(
    /\\operatorname\{(?:grad|div|rot|laplacian)\}\s*(\\left\s*\(|\(|\\begin\{([pb]matrix)\}[\s\S]*?\\end\{\2\})?/g,
    (call, operand?: string, matrix?: string) => {
      if (!operand) throw new FormulaError(NABLA_OPERAND)
      return matrix ? call.replace(operand, () => `\\left(${operand}\\right)`) : call
    },
  )
}

/** A brace with two columns is a function in pieces: each expression with its condition. */
function rewritePieces(latex: string): string {
  return latex.replace(/\\begin\{cases\}([\s\S]*?)\\end\{cases\}/g, (cases, inside: string) => {
    const rows = inside.split('\\\\').filter((row) => row.trim())
    if (!rows.every((row) => row.includes('&'))) return cases
    const pieces = rows.map(
      (row) => `\\left(${row.replace('&', ',').replace(/\\text\{\s*si\s*\}/, '')}\\right)`,
    )
    return `\\operatorname{Piecewise}\\left(${pieces.join(',')}\\right)`
  })
}

/** Whether a tree has y′ or dy/dx. Beside it, the L of y′(L) = 0 is a place. */
const hasDerivative = (tree: Tree): boolean =>
  (tree.kind === 'operation' && /^'+$/.test(tree.sign)) ||
  (tree.kind === 'name' && /^d\p{L}$/u.test(tree.name)) ||
  partsOf(tree).some(hasDerivative)

/** dy/dx, which is y'(x) in the tree, and what the signs of calculus cannot say inside a line. */
function spellingFor(
  definitions: readonly CasDefinition[],
  isEquation: boolean,
  hasPlaces: boolean,
): Spelling {
  const defined = definitions.map(({ name }) => name)
  return (tree, write) => {
    if (tree.kind !== 'call') return callsAsWritten(tree, write)
    const [body, variable, ...others] = tree.parts
    if (isCalculusSign(tree)) {
      if (tree.name === 'limit' && others.length > 1) {
        throw new FormulaError(
          'Un límite lateral (x→a⁺ o x→a⁻) va solo en la línea: calcúlalo aparte y usa su resultado.',
        )
      }
      // In d/dx y = 2x the y is the unknown function, not a constant.
      const isUnknown = isEquation && tree.name === 'diff' && body!.kind === 'name'
      return isUnknown && write(body!) !== write(variable!)
        ? leibniz(write(body!), write(variable!), others[0] ? Number(write(others[0])) : 1)
        : undefined
    }
    // P(x) = x² + 1 says what P is.
    if (isEquation && tree.name === 'P' && !variable) return `P(${write(body!)})`
    const [, name = '', primes = ''] = /^([A-Za-z]+(?:_\w+)?)('+)$/.exec(tree.name) ?? []
    if (!name || body?.kind !== 'name' || hasPlaces) return undefined
    // After U := V², dU/dV is 2V.
    const isHeld = definitions.some((one) => one.name === name && !one.params.length)
    if (isHeld && !isEquation) return `diff(${name}, ${body.name}, ${primes.length})`
    const isGreek = /^[A-Za-z]{2}/.test(name)
    return isGreek || defined.includes(name) ? undefined : leibniz(name, body.name, primes.length)
  }
}

const leibniz = (name: string, variable: string, order: number) =>
  order > 1 ? `d^${order}${name}/d${variable}^${order}` : `d${name}/d${variable}`
