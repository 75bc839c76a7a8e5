import { casCommandNames } from '../../../domain/cas-commands/catalog.ts'
import { withDecimalLogs } from '../../../engines/text/cas-text.ts'
import {
  casCommandWords,
  cleanMathFieldAscii,
  normalizeCasText,
  withCommandBrackets,
} from '../../../engines/text/command-bridge.ts'
import { FormulaError, latexToAsciiMath } from '../../../engines/text/latex-to-text.ts'
import {
  parseSymbolicLine,
  type SymbolicLinePlan,
  type SymbolicPlanNode,
  symbolicOperatorPattern,
} from '../../../engines/text/line-plans.ts'
import { builtinFunctionNames } from '../../../engines/tree/names.ts'
import type { CommaRules } from '../../../engines/typed/commas.ts'

/** The words that start a line of the notebook. */
export const casInputWords: readonly string[] = [
  ...casCommandWords,
  ...casCommandNames,
  'Define',
  'definir',
  'evaluate',
]

/** Words that are never taken for products of letters. */
export const casKnownWords: readonly string[] = (
  'sin cos tan cot sec csc asin acos atan acot asec acsc arcsin arccos arctan atan2 sinh cosh tanh coth sech csch ' +
  'asinh acosh atanh sen tg exp log ln log10 sqrt cbrt root Abs abs sign floor ceiling ceil factorial binomial gamma ' +
  'beta zeta erf erfc Heaviside DiracDelta KroneckerDelta Max Min max min re im conjugate arg Mod mod Matrix Eq ' +
  'Piecewise Derivative diff integrate limit summation product trace norm cis nCr nPr VR CR PR PC subfactorial catalan ' +
  'bell stirling2 stirling1 multinomial pi oo inf infinity True False grad gradiente div divergencia rot curl rotacional ' +
  'laplacian laplaciano alpha delta epsilon eta theta iota kappa lambda lamda mu nu xi omicron rho sigma tau upsilon phi ' +
  'chi psi omega varsigma varpi Gamma Delta Theta Lambda Xi Pi Sigma Upsilon Phi Psi Omega ans ' +
  // What the engine writes in its answers, so that an answer can be typed back.
  'Si Ci Shi Chi Ei li erfi fresnels fresnelc LambertW polylog expint uppergamma lowergamma digamma polygamma loggamma ' +
  'harmonic besselj bessely besseli besselk elliptic_f elliptic_e elliptic_k fibonacci EulerGamma GoldenRatio Catalan ' +
  'And Or Not Integral Sum Product Limit nan zoo identidad ceros unos resolver dot cross traza norma frac'
).split(' ')

/**
 * The LaTeX of the input line as text for the algebra engine: nested calculus operators become calls, `\log` is
 * decimal, and letters typed together are a product unless they are a name. `names` are those that the user has given.
 * Throws a `FormulaError` for what the line cannot compute, with a sentence for the user.
 */
export function latexToCasText(latex: string, names: Iterable<string> = [], commas?: CommaRules): string {
  for (const [refused, reason] of REFUSALS) if (refused.test(latex)) throw new FormulaError(reason)
  const [command = '', upright, word = upright ?? ''] = COMMAND_AND_BLANK.exec(latex) ?? []
  if (casInputWords.includes(word) && !/^defin/i.test(word)) {
    const rest = latex.slice(command.length)
    const isIntegral = /^int/i.test(word) && /d\s*[a-z]\s*$/.test(rest)
    return isIntegral
      ? latexToCasText(`\\int ${rest}`, names, commas)
      : withCommandBrackets(`${word} ${latexToCasText(rest, names, commas)}`, casInputWords)
  }
  const rewritten = rewriteCasLatex(latex)
  const known = new Set([...casKnownWords, ...casInputWords, ...builtinFunctionNames, ...names])
  if (!symbolicOperatorPattern.test(rewritten))
    return finishCasText(latexToAsciiMath(rewritten, commas), known)
  const plan = parseSymbolicLine(rewritten)
  return normalizeCasText(planToCasText(plan, true, known))
}

/** Whether an error says, in a sentence for the user, what the line cannot compute. */
export function isRefusal(error: unknown): error is Error {
  // Faults of the program are of other kinds.
  return error instanceof FormulaError || Object(error).constructor === Error
}

/** `resolver 2x = 6`: a blank after the command stands for the brackets around the rest of the line. */
const COMMAND_AND_BLANK =
  /^\s*(?:(?:\\(?:operatorname|mathrm)\{)+([A-Za-z]+)\}+|([A-Za-z]+))(?:\s*\\[,;:! ])+\s*(?=\S)/

const REFUSALS: [RegExp, string][] = [
  [/\\placeholder(?![A-Za-z])/, 'Completa los huecos (□) de la plantilla antes de calcular.'],
  [/\\(?:pm|mp)(?![A-Za-z])|[±∓]/, '«±» da dos resultados: calcula por separado con + y con −.'],
  [
    /\\(?:mid|sim)(?![A-Za-z])|\\operatorname\{(?:Po|Exp|Var)\}|\\mathcal\{N\}|F_\{[^{}]*,|\\chi\^\{2\}_/,
    'Las probabilidades y las distribuciones se calculan en la app Estadística.',
  ],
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

function rewriteCasLatex(latex: string): string {
  return (
    markLeibniz(rewritePieces(rewriteNabla(latex.replaceAll('∫', '\\int '))))
      // Typed as letters it is x·i; the Greek letter is a command.
      .replace(/(?<![\\A-Za-z])xi(?![A-Za-z])/g, 'x\\cdot i')
      .replace(/\\b?mod(?![A-Za-z])/g, '\\text{TVMOD}')
      .replace(/\\%(?:\\,|\s)*de(?=\\,|\s|\d)/g, '\\%\\cdot ')
      .replace(/\\%/g, '\\cdot\\frac{1}{100}')
  )
}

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

/** dy/dx and d²y/dx² stay as they are typed: the reader of formulas would make a call of them. */
function markLeibniz(latex: string): string {
  const quotient =
    /\\[dt]?frac\s*\{\s*d\s*(?:\^\s*(?:\{\s*(\d)\s*\}|(\d)))?\s*([A-Za-z])\s*\}\s*\{\s*d\s*([A-Za-z])\s*(?:\^\s*(?:\{\s*\d\s*\}|\d))?\s*\}/g
  return latex.replace(quotient, (_, group, digit, name, variable) =>
    leibniz(name, variable, group ?? digit ?? 1),
  )
}

const leibniz = (name: string, variable: string, order: string | number) =>
  `{\\text{TVLEIB${name}${variable}${order}}}`

function planToCasText({ latex, nodes }: SymbolicLinePlan, topLevel: boolean, names: Set<string>): string {
  if (nodes.length === 1 && /^(?:\s|\\,)*\\text\{TVSYM0\}(?:\s|\\,)*$/.test(latex)) {
    return nodeToCasText(nodes[0]!, topLevel, names)
  }
  const isEquation = topLevel && /(?<!:)=/.test(latex)
  const calls: string[] = []
  const written = latex.replace(/\\text\{TVSYM(\d+)\}/g, (placeholder, index) => {
    const node = nodes[Number(index)]!
    const unknown = node.body.latex.trim()
    // In d/dx y = 2x the y is the unknown function, not a constant.
    if (isEquation && node.op === 'diff' && /^[a-z]$/i.test(unknown) && unknown !== node.var) {
      return leibniz(unknown, node.var, node.order ?? 1)
    }
    calls[Number(index)] = nodeToCasText(node, false, names)
    return placeholder
  })
  return finishCasText(latexToAsciiMath(written), names)
    .replace(/(?<=[\w)])\s*(?=TVSYM\d)/g, '*')
    .replace(/(TVSYM\d+)\s*(?=[\w(])/g, '$1*')
    .replace(/TVSYM(\d+)/g, (_, index) => `(${calls[index]})`)
}

function nodeToCasText(node: SymbolicPlanNode, topLevel: boolean, names: Set<string>): string {
  const text = (plan: SymbolicLinePlan) => planToCasText(plan, false, names)
  const call = (...args: (string | number)[]) =>
    `${node.op}(${[text(node.body), node.var, ...args].join(', ')})`
  if (node.op === 'diff') return (node.order ?? 1) > 1 ? call(node.order!) : call()
  if (node.op === 'limit') {
    if (node.dir && !topLevel) {
      throw new FormulaError(
        'Un límite lateral (x→a⁺ o x→a⁻) va solo en la línea: calcúlalo aparte y usa su resultado.',
      )
    }
    return node.dir ? call(text(node.point!), node.dir) : call(text(node.point!))
  }
  return node.lower && node.upper ? call(text(node.lower), text(node.upper)) : call()
}

function finishCasText(ascii: string, names: Set<string>): string {
  const text = cleanMathFieldAscii(ascii).replace(/\s*TVMOD\s*/g, ' % ')
  const [, defined] =
    /^(?:define|definir)\s+([A-Za-z]\w*)/i.exec(text) ??
    /^([A-Za-z]\w*)\s*(?:\([^()]*\))?\s*:=/.exec(text) ??
    []
  const split = splitUnknownWords(text, defined ? new Set([...names, defined]) : names).replace(
    /TVLEIB(\w)(\w)(\d)/g,
    (_, name, variable, order) =>
      order === '1' ? `d${name}/d${variable}` : `d^${order}${name}/d${variable}^${order}`,
  )
  return withDecimalLogs(normalizeCasText(rejoinDifferentials(split)))
}

/**
 * xy is x·y, while `precio` is a name. Before a parenthesis three letters are enough, so that a mistyped function is missed
 * by its name.
 */
function splitUnknownWords(text: string, names: Set<string>): string {
  return text.replace(/(?<![A-Za-z_]\w*)[A-Za-z]{2,}(?!\w)(\s*\()?/g, (found, call = '') => {
    const word = call ? found.slice(0, -call.length) : found
    return (names.has(word) || word.length > (call ? 2 : 4) ? word : [...word].join('*')) + call.trim()
  })
}

/** M dx + N dy = 0 is an equation in differentials. */
function rejoinDifferentials(text: string): string {
  const isStandalone = (variable: string) => new RegExp(`(?<![A-Za-z_])d\\*${variable}(?!\\w)`).test(text)
  if (!text.includes('=') || !isStandalone('x') || !isStandalone('y')) return text
  return text.replace(/(?<![A-Za-z_])d\*([xy])(?!\w)/g, 'd$1')
}
