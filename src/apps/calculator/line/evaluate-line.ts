import { classifyUnitsLine } from '../../../domain/quantities/calculator/classify-line.ts'
import { latexToUnitsText } from '../../../domain/quantities/calculator/units-text.ts'
import type { CasRequest } from '../../../engines/engine.ts'
import type { Assignment } from '../../../engines/numeric/engine.ts'
import type { DiagnosticCode } from '../../../engines/numeric/errors.ts'
import { builtinFunctionNames } from '../../../engines/numeric/names.ts'
import { toCasText } from '../../../engines/text/cas-text.ts'
import {
  casCommandWords,
  parseCasCommand,
  withCommandBrackets,
} from '../../../engines/text/command-bridge.ts'
import { evaluateWithExactCombinatorics } from '../../../engines/text/counting-lines.ts'
import { FormulaError, latexToEngineText } from '../../../engines/text/latex-to-text.ts'
import {
  casRequestToCommand,
  parseSymbolicLine,
  SymbolicLineError,
  symbolicOperatorPattern,
} from '../../../engines/text/line-plans.ts'
import { setUserFunctionNames } from '../../../engines/text/notations.ts'
import { DOWNLOAD_FAILED, isFailedDownload } from '../../../shell/apps/downloads.ts'
import type { EngineManager } from '../../../shell/apps/engines.ts'
import { examController } from '../../../shell/exam/controller.ts'
import type { CalcEntryResult } from '../history/entry.ts'
import type { ResultMode } from '../modes.ts'
import type { CasSubmission, LocalSubmission } from '../operations/submissions.ts'
import type { CalculatorState } from '../state.ts'
import { numericEntry } from './answers.ts'
import { numericOptions } from './numeric.ts'
import { type CalcRunner, FAILED } from './runner.ts'
import { nameOf, namesUsedBy, type Scope, scopeOf } from './scope.ts'
import { computeWithUnits } from './units.ts'

export interface LineParts {
  state: CalculatorState
  engines: EngineManager
  runner: CalcRunner
  detectLocal(latex: string, scope: Scope): Promise<Omit<LocalSubmission, 'show'> | null>
  update(options?: { toEnd: boolean }): void
  showError(message: string, code?: DiagnosticCode): void
}

export interface Line {
  /** What the user wrote. */
  source: string
  /** The same as the history shows it. */
  shown: string
  /** The line is taken: its field can be emptied, and the next one written while this one is computed. */
  accept(): void
  /** It has no answer, and goes back to the user. */
  giveBack?(): void
}

/**
 * Finds out what computes a line, in this order: the algebra engine for calculus written with its signs, the exact
 * counts, the algebra engine again for typed commands, the units, and at last the numeric engine.
 */
export function createLineEvaluator(parts: LineParts): (line: Line, forced?: ResultMode) => Promise<void> {
  const { state, engines, runner, detectLocal, update } = parts
  let last = Promise.resolve()
  let current: Line | undefined

  return function evaluateLine(written, forced) {
    // 2+3= asks for the value, as on a desk calculator.
    const line = { ...written, source: written.source.replace(/^([^=<>:]+)=\s*$/, '$1') }
    if (!line.source) return last
    line.accept()
    last = last.then(() => evaluate(line, forced))
    return last
  }

  function showError(message: string, code?: DiagnosticCode) {
    current?.giveBack?.()
    parts.showError(message, code)
  }

  async function evaluate(line: Line, forced?: ResultMode): Promise<void> {
    current = line
    const { source, shown } = line
    const mode = forced ?? state.modes.mode
    setUserFunctionNames(Object.keys(state.vars))
    try {
      const plan = symbolicOperatorPattern.test(source) ? parseSymbolicLine(source) : null
      if (plan?.nodes.length) {
        runner.runPlan(shown, plan, mode, source)
        return
      }
      const local = await detectLocal(source, scopeOf(state))
      if (local) {
        const error = runner.runLocal({ ...local, show: shown }, 'exact')
        if (error) showError(error)
        return
      }
      const text = latexToEngineText(source)
      const request = typedCommand(text, state.vars)
      if (request) {
        const command = casRequestToCommand(request)
        const exec: CasSubmission['exec'] = (run) => run(request)
        runner.runCas(
          { show: shown, command, restore: source, bound: variablesOf(request, state.vars), exec },
          mode,
        )
        return
      }
      if (!(await computeUnits(line))) await computeNumber(line, text, forced)
    } catch (error) {
      if (error instanceof FormulaError || error instanceof SymbolicLineError) {
        showError(error.message)
        return
      }
      console.error('[calculadora] la línea no se pudo calcular:', error)
      showError(isFailedDownload(error) ? DOWNLOAD_FAILED : UNEXPECTED)
    }
  }

  /** False when the line has no units. */
  async function computeUnits({ source, shown }: Line): Promise<boolean> {
    const vars = Object.keys(scopeOf(state)).map(nameOf)
    const text = latexToUnitsText(source, { vars })
    const found = classifyUnitsLine(text, { vars, unitAns: state.unitAns !== null })
    if (!found.units) return false
    const answer = await computeWithUnits(text, found, state, await engines.get('numeric'))
    if (!answer.ok) {
      showError(answer.error)
      return true
    }
    const { value, latex, si, siLatex, dimension, formula, notes, unitAns, reuse } = answer
    runner.push({
      latex: shown,
      linear: text,
      mode: state.modes.mode,
      kind: 'units',
      result: {
        text: answer.text,
        latex,
        numeric: si ?? '',
        store: String(value),
        approx: false,
        warnings: [...notes],
        units: { dimension, formula, si: si ?? '', siLatex: siLatex ?? '', reuse },
      },
    })
    state.ans = String(value)
    state.unitAns = unitAns
    update({ toEnd: true })
    return true
  }

  async function computeNumber({ shown }: Line, text: string, forced?: ResultMode): Promise<void> {
    const linear = text.replace(/\{/g, '[').replace(/\}/g, ']')
    const scope = scopeOf(state)
    const used = namesUsedBy(linear, scope)
    // Decimals are measured or rounded values: a fraction made of them would claim too much.
    const hasDecimals = [linear, ...Object.values(used)].some((written) => /\.\d/.test(written))
    const mode = forced ?? (hasDecimals ? 'decimal' : state.modes.mode)
    const engine = await engines.get('numeric')
    const answer = await evaluateWithExactCombinatorics(
      engine,
      linear,
      numericOptions(state.modes, mode, scope),
    )
    if (!answer.ok) {
      showError(answer.error || FAILED, answer.diagnostic)
      return
    }
    const result = numericEntry(answer, text.includes('{'))
    runner.push({ latex: shown, linear, mode, ...(Object.keys(used).length && { used }), result })
    if (answer.assign) state.vars = withAssignment(state.vars, answer.assign)
    if (!definesFunction(result)) {
      state.ans = result.store ?? result.text
      state.unitAns = null
    }
    update({ toEnd: true })
  }
}

/** The definitions with a new one; a variable takes the place of a function of its name, and the reverse. */
function withAssignment(vars: Scope, { key, name, value }: Assignment): Scope {
  const others = Object.entries(vars).filter(([known]) => nameOf(known) !== name)
  return { ...Object.fromEntries(others), [key]: value }
}

export const definesFunction = ({ assign }: CalcEntryResult): boolean => Boolean(assign?.key.includes('('))

const UNEXPECTED =
  'No pudimos completar la operación. Revisa la expresión e inténtalo de nuevo; si el problema continúa, conserva la expresión para revisarla.'

/** Those that can take the rest of a line after a blank; the others are functions too. */
const COMMANDS = casCommandWords.filter((word) => !builtinFunctionNames.has(word))

/** The request behind a line such as derivar(x², x). A name that the user has defined is the user's. */
function typedCommand(typed: string, vars: Scope): CasRequest | null {
  const text = withCommandBrackets(typed, COMMANDS)
  const word = /^\s*([A-Za-z]+)\s*\(/.exec(text)?.[1]
  if (!word || !casCommandWords.includes(word) || Object.keys(vars).some((key) => nameOf(key) === word)) {
    return null
  }
  const request = parseCasCommand(toCasText(text))
  // sum([1, 2, 3]) adds a list: there is no variable to sum over.
  const addsList = request?.op === 'summation' && !/^[a-z]\w*$/i.test(request.var ?? '')
  const isNumericToo = builtinFunctionNames.has(word)
  const isDefinition = /^[^()]*\([^()]*\)\s*:?=/.test(text)
  if (!request && !isNumericToo && !isDefinition) {
    const hint = /\d,\d/.test(text)
      ? 'Con decimales, separa los argumentos con punto y coma: derivar(0,5x^2; x).'
      : 'Un comando ocupa toda la línea: para seguir operando con él, usa ans o la app CAS.'
    throw new FormulaError(`Revisa los argumentos de «${word}». ${hint}`)
  }
  return isNumericToo && (addsList || examController.isEngineBlocked('cas')) ? null : request
}

/**
 * What a command varies: the user's values of these names are not sent with it. Where none is written, the algebra
 * engine takes x, and without an x whatever letter it finds.
 */
function variablesOf({ op, expr = '', var: written }: CasRequest, vars: Scope): string[] {
  if (written) return written.split(',').map((name) => name.trim())
  if (!VARYING.has(op)) return []
  return /(?<![A-Za-z])x(?![A-Za-z])/.test(expr) && op !== 'dsolve' ? ['x'] : Object.keys(vars)
}

const VARYING = new Set(
  'diff integrate apart limit series solve dsolve transform summation product'.split(' '),
)
