/*
 * Turns a LaTeX line with derivatives, integrals, limits, sums and products into a tree of plans,
 * and answers that tree through a `run` callback that reaches the algebra engine. Parsing goes
 * from left to right: each operator becomes a node, a numbered placeholder takes its place in the
 * text, and its operand and bounds are parsed in the same way. Evaluation goes from the inside
 * out, writing the answers of inner nodes over their placeholders before the outer request is
 * sent. Mistakes in the line are thrown as `FormulaError`; evaluation turns them into a failed
 * result, while parsing lets them reach the caller.
 */
import type { AngleUnit, CasRequest, CasResult } from '../engine.ts'
import { toCasText } from './cas-text.ts'
import { latexToEngineText } from './engine-text.ts'
import { inAngleUnit } from './hand-over.ts'
import { FormulaError } from './latex-to-text.ts'
import { readBraceGroup } from './notations.ts'

export { toCasText } from './cas-text.ts'
export { evaluateWithExactCombinatorics, scanExactCombinatorics } from './counting-lines.ts'

/** A line with calculus operators: its LaTeX with \text{TVSYM0}, \text{TVSYM1}… in their places, and what they are. */
export interface SymbolicLinePlan {
  /**
   * TVSYM0 stands for `nodes[0]`, TVSYM1 for `nodes[1]`. The numbers start again at 0 in each
   * nested plan, so a placeholder means something only beside its own `nodes`.
   */
  latex: string
  nodes: SymbolicPlanNode[]
}

export interface SymbolicPlanNode {
  op: 'diff' | 'integrate' | 'limit' | 'summation' | 'product'
  body: SymbolicLinePlan
  /**
   * A single letter, or a Greek name without its backslash: `theta` for \theta.
   */
  var: string
  /** Of a derivative. */
  order?: number
  /** Of a definite integral, a sum or a product. */
  lower?: SymbolicLinePlan
  /**
   * Comes together with `lower` or not at all; an integral with just one bound is refused while it
   * is read.
   */
  upper?: SymbolicLinePlan
  /** Of a limit. */
  point?: SymbolicLinePlan
  /**
   * Left out when no sign is raised at the end of the point: x→0^+ gives '+', x→0 gives nothing.
   */
  dir?: '+' | '-'
}

/** Whether a line may hold a derivative, an integral, a limit, a sum or a product. */
export const symbolicOperatorPattern =
  /\\(?:int|iint|iiint|oint|lim|sum|prod)(?![A-Za-z])|\\[dtc]?frac\s*\{?\s*(?:\\mathrm\s*\{?\s*)?(?:d|\\differentialD|\\partial)(?![A-Za-z])/

/**
 * `2\int x dx+1` gives the text `2\text{TVSYM0}+1` and one node with body ` x ` and variable x.
 * Operators inside an operand belong to the plan of that node, not to this one.
 */
export function parseSymbolicLine(latex: string): SymbolicLinePlan {
  const nodes: SymbolicPlanNode[] = []
  let written = ''
  for (let i = 0; i < latex.length; ) {
    const found = latex[i] === '\\' ? readOperator(latex, i) : null
    if (found) {
      // The whole source of the operator is searched, so an empty slot in a bound or in the order
      // of a derivative counts as much as one in the operand.
      if (/\\placeholder\s*(?:\[[^\]]*\])?\s*\{\s*\}/.test(latex.slice(i, found.end))) {
        throw new FormulaError('Completa los huecos (□) de la plantilla antes de calcular.')
      }
      // The number is the index that the node is about to get, so this has to come before the
      // push.
      written += `\\text{TVSYM${nodes.length}}`
      nodes.push(found.node)
      i = found.end
    } else {
      // A whole token is copied, so a \text{…} group passes in one piece and nothing inside it is
      // read as an operator.
      const end = nextToken(latex, i).end
      written += latex.slice(i, end)
      i = end
    }
  }
  return { latex: written, nodes }
}

/** The variables that a plan's operators bind, at any depth: the user's values of these names do not count there. */
export function boundVariables(plan: SymbolicLinePlan): Set<string> {
  const names = new Set<string>()
  for (const { body, lower, upper, point, ...node } of plan.nodes) {
    names.add(node.var)
    // Bounds and points are plans too and can hold operators with variables of their own.
    for (const part of [body, lower, upper, point]) {
      for (const name of part ? boundVariables(part) : []) names.add(name)
    }
  }
  return names
}

type EvaluatedParts = { body: string; lower?: string; upper?: string; point?: string }

/**
 * Expects the parts as finished engine text. Without bounds in the node, an integral goes out as
 * an indefinite one.
 */
function planNodeToRequest(node: SymbolicPlanNode, parts: EvaluatedParts): CasRequest {
  const { body, lower, upper, point } = parts
  const request: CasRequest = { op: node.op, expr: body, var: node.var }
  if (node.op === 'diff') return { ...request, order: node.order ?? 1 }
  if (node.op === 'limit') return { ...request, point, ...(node.dir && { dir: node.dir }) }
  return node.lower && node.upper ? { ...request, lower, upper } : request
}

/**
 * Answers a line through the algebra engine, one request at a time, innermost operators first.
 * `request` is the last one, whose answer this is.
 */
export async function evaluateSymbolicPlan(
  plan: SymbolicLinePlan,
  run: (request: CasRequest) => Promise<CasResult>,
  { mode, angle = 'rad' }: { mode?: 'exact' | 'decimal'; angle?: AngleUnit } = {},
): Promise<CasResult & { request?: CasRequest }> {
  const warnings: string[] = []
  // Starts as the caller's mode, but one inexact inner answer turns it to decimal for the final
  // request.
  let wanted = mode
  // Set once an inner answer has come with an angle unit, so that the result can still name the
  // unit of the line when the last answer names none.
  let named: AngleUnit | undefined
  // Calls `toText` for the parts, which calls this again for the nodes inside them; that recursion
  // puts the innermost requests first. Each await ends before the next begins, so `run` never has
  // two requests of one line open.
  const answerNode = async (node: SymbolicPlanNode) => {
    const parts: EvaluatedParts = { body: await toText(node.body) }
    for (const name of ['lower', 'upper', 'point'] as const) {
      const part = node[name]
      if (part) parts[name] = await toText(part)
    }
    const request = planNodeToRequest(node, parts)
    const answer = await run(request)
    // One failed part ends the whole line: the catch below makes this message the result.
    if (!answer.ok) throw new FormulaError(answer.error || 'El CAS no pudo calcularlo.')
    return { ...answer, request }
  }
  // Answers are pushed in the order of `nodes`, so the position of each one is the number in its
  // placeholder.
  const toText = async ({ latex, nodes }: SymbolicLinePlan): Promise<string> => {
    const answers: string[] = []
    for (const node of nodes) {
      const { text, whole, inexact, warnings: told, angle: unit } = await answerNode(node)
      // A decimal that stands in for a closed form would come back as an exact fraction.
      if (inexact) wanted = 'decimal'
      // Only answers that go into a larger text are tested. A line that is one operator and
      // nothing else may answer with such a word.
      if (NO_VALUE.test(text)) {
        throw new FormulaError('Una parte de la línea no tiene un valor finito con el que seguir.')
      }
      // A part without typed angles comes in radians; the line goes on in its own unit.
      answers.push(unit ? inAngleUnit(whole ?? text, unit, angle) : (whole ?? text))
      if (unit) named = angle
      warnings.push(...told)
    }
    return casTextWithAnswers(latex, answers)
  }

  try {
    // For a line such as d/dx x² the node's own answer is the result, steps included, and no
    // `evaluate` request follows.
    if (plan.nodes.length === 1 && /^\s*\\text\{TVSYM0\}\s*$/.test(plan.latex)) {
      const answer = await answerNode(plan.nodes[0]!)
      // `warnings` holds those of the nested parts, filled in by the await above; they come before
      // those of the last request.
      return { ...answer, warnings: [...warnings, ...answer.warnings] }
    }
    // This call also settles `wanted`, `named` and `warnings`, so the final request and result
    // have to be built after it.
    const expr = await toText(plan)
    if (expr.includes('=')) {
      throw new FormulaError('Para ecuaciones usa Operaciones → Álgebra → Resolver ecuación.')
    }
    const request: CasRequest = { op: 'evaluate', expr, ...(wanted && { mode: wanted }) }
    const answer = await run(request)
    // The unit of the last answer goes before the one noted from the parts; a failed answer gets
    // none.
    const unit = answer.ok && (answer.angle ?? named)
    return {
      ...answer,
      warnings: [...warnings, ...answer.warnings],
      ...(answer.ok && { request }),
      ...(unit && { angle: unit }),
    }
  } catch (error) {
    // Other errors, such as one thrown by `run` itself, go on to the caller.
    if (!(error instanceof FormulaError)) throw error
    return { ok: false, error: error.message, steps: [], warnings: [] }
  }
}

/** The command that a user could type for a request; the history shows it. */
export function casRequestToCommand(request: CasRequest): string {
  const { op, expr, order, lower, upper, point, dir, ics, kind, sub } = request
  // Empty arguments are dropped with their commas, so an integral without bounds becomes
  // `integrate(x^2, x)`.
  const call = (name: string, ...args: unknown[]) =>
    `${name}(${args.filter((arg) => arg !== undefined && arg !== null && arg !== '').join(', ')})`
  switch (op) {
    case 'diff':
      // The order is written from 2 upwards: `diff(x^5, x, 3)`, but `diff(x^5, x)` for a first
      // derivative.
      return call('diff', expr, request.var, order && order > 1 ? order : '')
    case 'integrate':
      return call('integrate', expr, request.var, lower, upper)
    case 'limit':
      return call('limit', expr, request.var, point, dir)
    case 'summation':
      return call('sum', expr, request.var, lower, upper)
    case 'product':
      return call('product', expr, request.var, lower, upper)
    case 'series':
      return call('series', expr, request.var, point, order)
    case 'transform':
      return call(kind === 'z' ? 'ztrans' : (kind ?? op), expr, request.var)
    case 'matrix':
      return call(sub ?? op, expr)
    case 'solve':
      return call(request.domain === 'complex' ? 'csolve' : 'solve', expr, request.var)
    case 'dsolve':
      return call('dsolve', expr, ics)
    case 'evaluate':
      return expr ?? ''
    default:
      return call(op, expr, request.var)
  }
}

/** Answers that say that there is no value. */
const NO_VALUE = /(?:^|\W)(?:nan|zoo|undefined|diverge|no existe)(?:\W|$)/

const GREEK = 'theta|alpha|beta|phi|omega|tau'
/**
 * Adds two groups to every pattern that holds it, the Greek name and then the letter. Just one of
 * them matches, hence the pairs joined by `??` further down; another group in here would shift the
 * numbers that follow.
 */
const VARIABLE = `(?:\\\\(${GREEK})(?![A-Za-z])|([A-Za-z]))`
/**
 * Has no capturing group, so it leaves the group numbers alone.
 */
const DIFFERENTIAL = `(?:\\\\differentialD(?![A-Za-z])|\\\\mathrm\\s*(?:\\{\\s*d\\s*\\}|d)|\\\\partial(?![A-Za-z])|d)\\s*`
const differential = new RegExp(`^${DIFFERENTIAL}${VARIABLE}`)
/**
 * Nothing but the order may follow the d. \frac{df}{dx} does not match and so stays an ordinary
 * fraction.
 */
const derivativeTop = new RegExp(`^${DIFFERENTIAL}(?:\\^\\s*(?:\\{(.*)\\}|(\\w)))?$`, 's')
/**
 * Groups 1 and 2 are the variable, 3 and 4 the order: `dx^2` gives x in group 2 and 2 in group 4.
 */
const derivativeBottom = new RegExp(`^${DIFFERENTIAL}${VARIABLE}\\s*(?:\\^\\s*(?:\\{(.*)\\}|(\\w)))?$`, 's')
/**
 * Group 1 is what stands before a differential at the very end of a numerator: `2dx` gives 2 and
 * x.
 */
const fractionDifferential = new RegExp(`^(.*?)${DIFFERENTIAL}${VARIABLE}$`, 's')

interface Operator {
  node: SymbolicPlanNode
  end: number
}

interface Token {
  text: string
  end: number
  /** How it changes the nesting depth. */
  step: -1 | 0 | 1
}

/**
 * Each answer goes in between brackets, so that it stays one factor: `2TVSYM0` with the answer x+1
 * becomes `2*(x+1)`.
 */
function casTextWithAnswers(latex: string, answers: string[]): string {
  const text = toCasText(latexToEngineText(latex))
  // The answers come in last: in them `log` is the natural logarithm.
  return text.replace(/(?<=([\w)\]!]?))\s*TVSYM(\d+)(?=\s*((?!TVSYM)[\w(])?)/g, (_, before, index, after) => {
    // Between two neighbouring placeholders only the second writes the sign, since the digit of
    // the first counts as an operand before it: `TVSYM0TVSYM1` becomes `(a)*(b)`.
    return `${before ? '*' : ''}(${answers[Number(index)]})${after ? '*' : ''}`
  })
}

/**
 * Null means that an ordinary command starts here and is copied as it stands. An operator that is
 * recognised but incomplete throws instead.
 */
function readOperator(latex: string, start: number): Operator | null {
  const command = /^\\([A-Za-z]+)/.exec(latex.slice(start, start + 20))?.[1] ?? ''
  if (/^[dtc]?frac$/.test(command)) return readDerivative(latex, start + command.length + 1)
  if (/^(?:iint|iiint|iiiint|oint|oiint|oiiint)$/.test(command)) {
    throw new FormulaError(
      'Las integrales sobre una región o una curva (∬, ∭, ∮) no se calculan en esta línea: escríbela como integral iterada, ∫ₐᵇ∫ₐᵇ f dy dx.',
    )
  }
  if (!/^(?:int|lim|sum|prod)$/.test(command)) return null
  const scripts = readScripts(latex, start + command.length + 1)
  // An integral ends at its differential; the operators below have no closing mark, so the end of
  // their operand has to be worked out.
  if (command === 'int') return readIntegral(latex, scripts)

  // The limits are read first because the name of the variable decides how far the operand
  // reaches.
  const limits = command === 'lim' ? readLimit(scripts) : readRange(command, scripts)
  const end = boundOperandEnd(latex, scripts.end, limits.var)
  const operand = latex.slice(scripts.end, end)
  if (isBlank(operand)) throw new FormulaError('Falta la expresión después del operador.')
  // Finds a term such as a_n or a_{n} in a sum over n. The match stops before the closing brace,
  // so the message drops just the opening one.
  const indexed = new RegExp(`(?<![A-Za-z\\\\])[a-z]_(?:\\{\\s*)?${limits.var}(?![A-Za-z])`).exec(
    operand,
  )?.[0]
  if (indexed && command !== 'lim') {
    throw new FormulaError(
      `«${indexed.replace('{', '')}» cambia con el índice y sus valores no se conocen: escribe los sumandos o factores uno a uno.`,
    )
  }
  return { node: { ...limits, body: parseSymbolicLine(operand) }, end }
}

function readDerivative(latex: string, afterCommand: number): Operator | null {
  const top = readArgument(latex, afterCommand)
  const bottom = top && readArgument(latex, top.end)
  const above = top && derivativeTop.exec(top.text.trim())
  const below = bottom && derivativeBottom.exec(bottom.text.trim())
  // Any other fraction goes back to the caller as ordinary text; the errors below are for what is
  // surely a derivative.
  if (!above || !below) return null
  const order = above[1] ?? above[2] ?? '1'
  const orderBelow = below[3] ?? below[4]
  // The order may be missing below: \frac{d^2}{dx} passes, while \frac{d}{dx^2} is refused as 1
  // against 2.
  if (orderBelow !== undefined && orderBelow.trim() !== order.trim()) {
    throw new FormulaError('En dⁿ/dxⁿ el orden de arriba y el de abajo deben coincidir.')
  }
  // Accepts 1 to 99. An empty template slot is let through, so that `parseSymbolicLine` can ask
  // for it to be filled in; until then the order counts as 1.
  if (!/^\s*[1-9]\d?\s*$/.test(order) && !order.includes('\\placeholder')) {
    throw new FormulaError('El orden de la derivada tiene que ser un número entero positivo.')
  }
  const start = skipBlanks(latex, bottom.end)
  // A bracketed group is the whole operand: in d/dx(x²+3x)+1 the 1 stays outside. For (x+1)^2
  // `groupEnd` gives null, and the operand runs to the end of the term.
  const end = groupEnd(latex, start) ?? operandEnd(latex, start)
  const operand = latex.slice(start, end)
  if (isBlank(operand)) throw new FormulaError('Escribe la función que quieres derivar después de d/dx.')
  const variable = below[1] ?? below[2]!
  if (isDerivativeUnclear(latex, start, end, variable)) {
    throw new FormulaError(
      'No se sabe hasta dónde llega la derivada: escribe d/dx(x²+3x) para derivarlo todo, o (d/dx x²)+3x.',
    )
  }
  return {
    node: {
      op: 'diff',
      body: parseSymbolicLine(operand),
      var: variable,
      order: Number(order) || 1,
    },
    end,
  }
}

function readIntegral(latex: string, { sub, sup, end: start }: Scripts): Operator {
  // A lone capital letter or gamma below the sign names a curve, so it gets its own message before
  // the one about a missing bound.
  if (sub !== undefined && sup === undefined && /^\s*(?:[A-Z]|\\[gG]amma)\s*$/.test(sub)) {
    throw new FormulaError(
      'La integral sobre una curva C se calcula en la app Cálculo vectorial (pestaña Integrales); aquí escríbela parametrizada como ∫ₐᵇ.',
    )
  }
  // A differential standing by itself is preferred; one inside a numerator is looked for only when
  // there is none.
  const found = findDifferential(latex, start) ?? findDifferentialInFraction(latex, start)
  if (!found) {
    throw new FormulaError(
      'Falta el diferencial de la integral (dx, dt…): escríbelo al final del integrando.',
    )
  }
  if (isBlank(found.integrand)) throw new FormulaError('Escribe el integrando entre ∫ y el diferencial.')
  if (isBlank(sub ?? '') !== isBlank(sup ?? '')) {
    throw new FormulaError('Para la integral definida escribe los dos límites (abajo y arriba).')
  }
  // After the check above the bounds are both filled in or both blank, so testing one is enough.
  const limits = isBlank(sub ?? '') ? {} : { lower: parseSymbolicLine(sub!), upper: parseSymbolicLine(sup!) }
  return {
    node: { op: 'integrate', body: parseSymbolicLine(found.integrand), var: found.variable, ...limits },
    end: found.end,
  }
}

/** The differential that ends the integrand; inner integrals take theirs first. */
function findDifferential(latex: string, start: number) {
  // Integrals opened inside this one and still waiting for their differential. In ∫∫ x dx dy the
  // outer integral counts one, gives it dx and takes dy itself.
  let inner = 0
  let depth = 0
  const first = skipBlanks(latex, start)
  for (let i = first; i < latex.length; ) {
    const token = nextToken(latex, i)
    depth += token.step
    // A bracket that was opened before the integral closes here, so its differential cannot lie
    // further on.
    if (depth < 0) break
    if (depth === 0 && token.text === '\\int') inner++
    // Differentials inside brackets are passed over. One at the very start has no integrand before
    // it and is left for the check after the loop.
    const match =
      depth === 0 &&
      i > first &&
      /^\\(?:differentialD|mathrm)|^d/.test(token.text) &&
      differential.exec(latex.slice(i))
    if (match) {
      const end = i + match[0].length
      if (inner === 0) return { integrand: latex.slice(start, i), variable: match[1] ?? match[2]!, end }
      inner--
      i = end
    } else i = token.end
  }
  // ∫dx has 1 as its integrand.
  const alone = differential.exec(latex.slice(first))
  return alone ? { integrand: '1', variable: alone[1] ?? alone[2]!, end: first + alone[0].length } : null
}

/** ∫ dx/x, with the differential on top of the fraction. */
function findDifferentialInFraction(latex: string, start: number) {
  // The search stays within the first term, so a fraction after a plus sign is not taken for this
  // integral.
  const end = operandEnd(latex, start)
  for (let i = start; i < end; i = nextToken(latex, i).end) {
    const command = /^\\[dtc]?frac(?![A-Za-z])/.exec(latex.slice(i, i + 8))?.[0]
    const top = command && readArgument(latex, i + command.length)
    const bottom = top && readArgument(latex, top.end)
    const match = top && fractionDifferential.exec(top.text.trim())
    if (!match || !bottom) continue
    // What stands before the fraction is kept as a factor: `2\frac{dx}{x}` gives the integrand
    // `2\frac{1}{x}`.
    const rest = latex.slice(start, i)
    return {
      integrand: `${rest}\\frac{${match[1]!.trim() || '1'}}{${bottom.text}}`,
      variable: match[2] ?? match[3]!,
      end: bottom.end,
    }
  }
  return null
}

function readLimit({ sub = '' }: Scripts): Omit<SymbolicPlanNode, 'body'> {
  const match = new RegExp(
    `^\\s*${VARIABLE}\\s*(?:\\\\(?:to|rightarrow|longrightarrow)(?![A-Za-z])|->|→)(.*)$`,
    's',
  ).exec(sub)
  if (!match) throw new FormulaError('Escribe bajo «lim» la variable y el punto: x→a.')
  // The sign is cut off the end of the point: `0^+`, `0^{+}` and `0{}^+` all leave the point 0 and
  // the direction +.
  const side = /(?:\{\s*\})?\s*\^\s*(?:\{\s*([+-])\s*\}|([+-]))\s*$/.exec(match[3]!)
  const point = side ? match[3]!.slice(0, side.index) : match[3]!
  // Tested after the cut, so that x→^+ counts as a limit without a point.
  if (isBlank(point)) throw new FormulaError('Falta el punto al que tiende la variable.')
  const dir = (side?.[1] ?? side?.[2]) as '+' | '-' | undefined
  return { op: 'limit', var: match[1] ?? match[2]!, point: parseSymbolicLine(point), ...(dir && { dir }) }
}

function readRange(command: string, { sub = '', sup = '' }: Scripts): Omit<SymbolicPlanNode, 'body'> {
  const word = command === 'sum' ? 'sumatoria' : 'productoria'
  // For `n=1` the index is in group 1 or 2 and the first value, 1, in group 3.
  const match = new RegExp(`^\\s*${VARIABLE}\\s*=(.*)$`, 's').exec(sub)
  if (!match || isBlank(match[3]!)) {
    throw new FormulaError(`Escribe bajo la ${word} el índice y su primer valor: n=1.`)
  }
  if (isBlank(sup)) throw new FormulaError(`Escribe el límite superior de la ${word}.`)
  return {
    op: command === 'sum' ? 'summation' : 'product',
    var: match[1] ?? match[2]!,
    lower: parseSymbolicLine(match[3]!),
    upper: parseSymbolicLine(sup),
  }
}

interface Scripts {
  sub?: string
  sup?: string
  end: number
}

/**
 * Takes the scripts in either order, with or without \limits before them. A second one of the same
 * kind ends the reading and stays in the text that follows; `end` is `start` when there is none.
 */
function readScripts(latex: string, start: number): Scripts {
  const scripts: Scripts = { end: start }
  for (;;) {
    const sign = /^\s*(?:\\(?:no)?limits(?![A-Za-z])\s*)?([_^])/.exec(
      latex.slice(scripts.end, scripts.end + 40),
    )
    const name = sign?.[1] === '_' ? 'sub' : 'sup'
    const argument = sign && scripts[name] === undefined && readArgument(latex, scripts.end + sign[0].length)
    if (!argument) return scripts
    scripts[name] = argument.text
    scripts.end = argument.end
  }
}

/** What a command or script takes: the inside of a group, a command, or one character. */
function readArgument(latex: string, from: number): { text: string; end: number } | null {
  const start = from + /^\s*/.exec(latex.slice(from))![0].length
  if (start >= latex.length) return null
  if (latex[start] === '{') {
    // An unclosed group throws, because null already means that nothing is left to read.
    const group = readBraceGroup(latex, start)
    if (!group) throw new FormulaError('Faltan llaves de cierre en la expresión.')
    return { text: group[0], end: group[1] }
  }
  // Without braces one character is the whole argument, as in TeX: \frac12 has 1 on top and 2
  // below.
  const end = start + (/^\\(?:[A-Za-z]+|[\s\S])/.exec(latex.slice(start, start + 40))?.[0].length ?? 1)
  return { text: latex.slice(start, end), end }
}

/** The next command or character; a delimiter goes with its \left or \right, a name with its \begin or \end. */
function nextToken(latex: string, at: number): Token {
  const command = /^\\(?:[A-Za-z]+|[\s\S])/.exec(latex.slice(at, at + 40))?.[0]
  if (command === '\\left' || command === '\\right') {
    // The delimiter is swallowed with its command, otherwise the bracket in \left( would raise the
    // depth twice.
    const delimiter = readArgument(latex, at + command.length)
    return { text: command, end: delimiter?.end ?? latex.length, step: command === '\\left' ? 1 : -1 }
  }
  if (command === '\\begin' || command === '\\end') {
    const name = readBraceGroup(latex, at + command.length)
    return { text: command, end: name?.[1] ?? latex.length, step: command === '\\begin' ? 1 : -1 }
  }
  // The group goes along unread, so letters in a text or in a placeholder never pass for a
  // differential or a variable.
  if (command && /^\\(?:text\w*|operatorname|mbox)$/.test(command)) {
    return {
      text: command,
      end: readBraceGroup(latex, at + command.length)?.[1] ?? at + command.length,
      step: 0,
    }
  }
  if (command) return { text: command, end: at + command.length, step: 0 }
  const char = latex[at]!
  return { text: char, end: at + 1, step: '{(['.includes(char) ? 1 : '})]'.includes(char) ? -1 : 0 }
}

/**
 * Compared with a whole token. Products and fractions are missing on purpose of the rule: they
 * keep the operand going.
 */
const ENDS_OPERAND = /^(?:[-+=,<>]|\\(?:pm|mp|le|ge|leq|geq|lt|gt|ne|neq|to|approx))$/
/** After these a sign belongs to the operand: 2·(−x), x^−1. */
const AWAITS_OPERAND = /(?:[\^_{(*/]|\\(?:cdot|times|div))\s*$/

/** Where the operand that starts here ends: before the next sum, relation or comma, or where its group closes. */
function operandEnd(latex: string, from: number): number {
  const start = skipBlanks(latex, from)
  let depth = 0
  for (let i = start; i < latex.length; ) {
    const token = nextToken(latex, i)
    // This bracket closes a group opened before the operand, so it stays outside.
    if (depth + token.step < 0) return i
    // A sign at the very start belongs to the operand: `-x+1` ends at the plus.
    if (
      depth === 0 &&
      i > start &&
      ENDS_OPERAND.test(token.text) &&
      !AWAITS_OPERAND.test(latex.slice(start, i))
    )
      return i
    // The end of a cell or a row in a matrix or a table.
    if (depth === 0 && (token.text === '&' || token.text === '\\\\')) return i
    depth += token.step
    i = token.end
  }
  return latex.length
}

/**
 * Where the operand of a limit, a sum or a product ends. The variable means nothing outside it, so terms that still
 * name it belong to it: lim √(x²+x) − x.
 */
function boundOperandEnd(latex: string, from: number, variable: string): number {
  let end = operandEnd(latex, from)
  // Goes on term by term, each starting with its sign. With x, `x+1-x` first ends after x; `+1`
  // does not name x, but `-x` does, so the end moves behind it and takes the 1 along.
  for (let next = end; /^[-+]/.test(latex.slice(next, next + 1)); ) {
    const start = next
    next = operandEnd(latex, start)
    const term = latex.slice(start, next)
    // The variable may be bound by that operator itself, so finding its name there would prove
    // nothing.
    if (symbolicOperatorPattern.test(term)) break
    if (names(term, variable)) end = next
  }
  return end
}

/** Whether d/dx x² + 3x could be the derivative of the first term or of the whole; d/dx y + y = 0 is clear. */
function isDerivativeUnclear(latex: string, start: number, end: number, variable: string): boolean {
  const operand = latex.slice(start, end).trim()
  // Clear when no sign follows, or when brackets already mark the whole operand.
  if (!/^[-+]/.test(latex.slice(end, end + 1)) || groupEnd(latex, start) === end) return false
  if (/^[A-Za-z]$/.test(operand) && operand !== variable) return false
  const term = latex.slice(end, operandEnd(latex, end))
  if (symbolicOperatorPattern.test(term)) return false
  // Reached with a sign and another term behind. (x+1)^2+3 is clear, since it opens with a bracket
  // and 3 does not name x; (x+1)^2+3x and x^2+3 are not.
  return !/^(?:\\left\s*)?[([]/.test(operand) || names(term, variable)
}

/**
 * Compares whole tokens, so the x in \exp is no x, and `theta` is found as \theta.
 */
function names(latex: string, variable: string): boolean {
  for (let i = 0; i < latex.length; ) {
    const token = nextToken(latex, i)
    if (token.text === variable || token.text === `\\${variable}`) return true
    i = token.end
  }
  return false
}

/** The end of the bracketed group that starts here, unless something raises it. */
function groupEnd(latex: string, start: number): number | null {
  if (!/^(?:\\left\s*)?[([]/.test(latex.slice(start, start + 10))) return null
  let depth = 0
  for (let i = start; i < latex.length; ) {
    const token = nextToken(latex, i)
    depth += token.step
    i = token.end
    // A power, factorial or prime applies to the group, so the operand does not end at its
    // bracket.
    if (depth === 0) return /^\s*[\^!']/.test(latex.slice(i)) ? null : i
  }
  return null
}

/**
 * Skips the spacing commands of TeX as well, such as \, and \quad; gives `from` back when there is
 * nothing to skip.
 */
function skipBlanks(latex: string, from: number): number {
  return from + /^(?:\s|\\[,;:! ]|\\q?quad(?![A-Za-z]))*/.exec(latex.slice(from))![0].length
}

function isBlank(latex: string): boolean {
  return skipBlanks(latex, 0) === latex.length
}
