import { requestToCommandText } from '../../../domain/cas-commands/command-text.ts'
import { casDialect } from '../../../domain/cas-commands/dialect.ts'
import { namesShownIn } from '../../../domain/cas-commands/names-shown.ts'
import { commandWord, readCommand, withoutCourtesyIn } from '../../../domain/cas-commands/phrases.ts'
import {
  classifyUnitsLine,
  type UnitsClassification,
} from '../../../domain/quantities/calculator/classify-line.ts'
import { dimensionOf, isPureUnit, isQuantity } from '../../../domain/quantities/calculator/names.ts'
import { isMeasurable } from '../../../domain/quantities/calculator/readings.ts'
import {
  latexToUnitsText,
  type UnitOfLetters,
  unitsOfLetters,
} from '../../../domain/quantities/calculator/units-text.ts'
import { checkDivisors } from '../../../domain/quantities/language/typed-text.ts'
import { findUnit } from '../../../domain/quantities/units/unit.ts'
import type { AngleUnit, CasRequest, CasSuccess } from '../../../engines/engine.ts'
import { evaluateWithExactCombinatorics } from '../../../engines/numeric/counting-lines.ts'
import type NumericEngine from '../../../engines/numeric/engine.ts'
import type { NumericOptions } from '../../../engines/numeric/engine.ts'
import { MathDiagnostic } from '../../../engines/numeric/errors.ts'
import { answerCalculus, readCalculusLine } from '../../../engines/text/calculus-lines.ts'
import { toCasText } from '../../../engines/text/cas-text.ts'
import { casCommandWords } from '../../../engines/text/command-bridge.ts'
import { refuseCongruences } from '../../../engines/text/congruences.ts'
import { constantAsLetter, isGoldenRatio } from '../../../engines/text/constant-as-letter.ts'
import { type DefinedNames, ownNames, valueGiven } from '../../../engines/text/defined-names.ts'
import { dialectOf, latexToEngineText } from '../../../engines/text/engine-text.ts'
import { namesIn } from '../../../engines/text/hand-over.ts'
import {
  isProbabilityNotation,
  PROBABILITY_IS_ELSEWHERE,
} from '../../../engines/text/probability-notation.ts'
import { withQuantities } from '../../../engines/text/quantity-notation.ts'
import { latexTokens, readLatex } from '../../../engines/text/read-latex.ts'
import { valueMissing, withValues } from '../../../engines/text/values-told.ts'
import { SEVERAL_VALUES } from '../../../engines/text/wording.ts'
import { isShownWhole } from '../../../engines/text/write-number.ts'
import { FormulaError } from '../../../engines/tree/formula-error.ts'
import type { Dialect } from '../../../engines/tree/grammar.ts'
import { builtinFunctionNames, withGreekSigns } from '../../../engines/tree/names.ts'
import type { Tree } from '../../../engines/tree/tree.ts'
import type { EngineManager } from '../../../shell/apps/engines.ts'
import { examController } from '../../../shell/exam/controller.ts'
import type { CalcHistoryEntry } from '../history/entry.ts'
import type { ResultMode } from '../modes.ts'
import {
  type CasSubmission,
  casSubmission,
  type LocalSubmission,
  telling,
} from '../operations/submissions.ts'
import type { CalculatorState } from '../state.ts'
import { numericEntry } from './answers.ts'
import { definedBy, lettersApart, withNames } from './equations.ts'
import { numericOptions } from './numeric.ts'
import { nameOf, namesOf, namesUsedBy, scopeOf } from './scope.ts'
import { compareMeasures, computeWithUnits } from './units.ts'

/** What a line comes to: a row of the history, or work that will fill one. */
export type LineOutcome =
  { kind: 'answer'; entry: NewEntry; unitAns?: string } | CasSubmission | LocalSubmission

/** An entry before it has its place in the history. */
export type NewEntry = Omit<CalcHistoryEntry, 'id' | 'rev' | 'angle'>

/**
 * Finds out what computes a line, in this order: the algebra engine for calculus written with its signs, the exact
 * counts, the algebra engine again for typed commands, the units, and at last the numeric engine. `source` is what the
 * user wrote, `shown` the same as the history shows it.
 */
export async function computeLine(
  { source: written, shown }: { source: string; shown: string },
  state: CalculatorState,
  engines: Pick<EngineManager, 'get'>,
  forced?: ResultMode,
): Promise<LineOutcome> {
  const typed = withoutCourtesyIn(written)
  const defined = Object.keys(scopeOf(state)).map(nameOf)
  if (isProbabilityNotation(typed, defined)) {
    throw new FormulaError(PROBABILITY_IS_ELSEWHERE, 'probability')
  }
  const plain = withQuantities(typed, defined)
  const given = valueGiven(plain)
  const source = given?.latex ?? plain
  const mode = forced ?? state.modes.mode
  const own = namesOf(state.vars)
  const calculus = readCalculusLine(source, own)
  if (calculus) return calculusSubmission(calculus, shown, mode, state.modes.angle)

  const { answerCount } = await import('../operations/counting/detect.ts')
  const count = answerCount(source, scopeOf(state))
  if (count) return { kind: 'local', mode: 'exact', show: shown, ...count }

  const request = typedCommand(source, given ? [...own, { name: given.name, params: [] }] : own)
  if (request) return { ...casSubmission(request, shown), mode }

  const vars = namesOf(scopeOf(state)).map(({ name }) => name)
  const { functions } = ownNames(own)
  const linear = latexToUnitsText(source, { vars, functions })
  const found = readUnits(linear, state, !/[\d}]\s*\\,/.test(source))
  const units = unitsInLetters(source, linear, vars, functions)
  if (found.units) {
    for (const part of [found.expr, found.target]) if (part) checkDivisors(part, vars)
    return withUnits(linear, found, shown, state, engines, units)
  }
  if (units.length) throw new FormulaError(`${units.map(unitTold).join('; ')}. Aquí solo van números.`)
  const meant = namesShownIn(source, own)
  const text = latexToEngineText(source, { own, shown: meant })
  const names = namesIn(definedBy(text)?.formula ?? text.replace(/^.*:=|(?:->|→).*$/g, ''))
  const missing = withNames([], meant).find(({ name }) => names.has(name) && !vars.includes(name))
  if (missing) {
    const reason = valueMissing(missing.name)
    throw text.includes('=') ? toSolve(reason) : new FormulaError(reason, 'no-value')
  }
  if (/mod|phi|tau/.test(text)) refuseCongruences([readLatex(source, dialectOf(source, own))], vars)
  // V·cos φ has no golden ratio, but f(φ) and ans·φ may.
  const isAboutLetters = own.some(({ name, params }) => !params.length && names.has(name))
  const letter = isAboutLetters && greekWithout(text, scopeOf(state))
  if (letter && !/(?<!:)=/.test(text)) throw new FormulaError(valueMissing(letter), 'no-value')
  const answer = await withNumbers(text, shown, state, engines, forced)
  return withRemarks(answer, found.hiddenUnits.map(variableTold))
}

/** The same, its answer with these remarks before its own. */
export function withRemarks(outcome: LineOutcome, remarks: readonly string[] = []): LineOutcome {
  if (outcome.kind !== 'answer') return telling(outcome, remarks)
  const { result } = outcome.entry
  return {
    ...outcome,
    entry: { ...outcome.entry, result: { ...result, warnings: [...remarks, ...result.warnings] } },
  }
}

function calculusSubmission(line: Tree, show: string, mode: ResultMode, angle: AngleUnit) {
  const submission: CasSubmission = {
    kind: 'cas',
    mode,
    show,
    command: show,
    async exec(run) {
      const { request, ...answer } = await answerCalculus(line, run, { mode, angle })
      if (!answer.ok) throw new FormulaError(answer.error)
      if (request) submission.command = requestToCommandText(request)
      return answer as CasSuccess
    },
  }
  return submission
}

const variableTold = (name: string) => `«${name}» es tu variable, no la unidad`
const unitTold = ({ unit, product }: UnitOfLetters) => `«${unit}» es la unidad, no ${product}`

/** The units of a line that are no products, though their letters have values. In s(t) := 2at, the t has none. */
function unitsInLetters(
  latex: string,
  linear: string,
  vars: readonly string[],
  functions: Dialect['functions'],
): UnitOfLetters[] {
  const [, params = ''] = /^\s*\p{L}\w*\s*\(([^()]*)\)\s*:?=/u.exec(linear) ?? []
  return unitsOfLetters(
    latex,
    vars.filter((name) => !params.split(/\W+/).includes(name)),
    functions,
  )
}

/** What is measured in a line, whose units may stand tight behind their numbers. Throws where a variable would keep a unit. */
function readUnits(linear: string, state: CalculatorState, isTight: boolean): UnitsClassification {
  const names = namesOf(scopeOf(state))
  const named = (isFunction: boolean) =>
    names.filter(({ params }) => params.length > 0 === isFunction).map(({ name }) => name)
  const [, defined, sign, line = linear] =
    /^\s*(?!ans\b)([\p{L}_][\p{L}\w]*)\s*(:?=)(?!=)(.*)$/u.exec(linear) ?? []
  const vars = sign === '=' ? [...named(false), ...lettersApart(line)] : named(false)
  const given = { vars, functions: named(true), unitAns: state.unitAns !== null }
  const found = classifyUnitsLine(line, given)
  if (found.units && !sign) return found
  const { target, expr } = found
  const name = defined ?? target
  const own = named(false)
  const unit = name && sign === '=' ? unitGiven(expr, isTight) : ''
  const isEquation = !unit && sign === '=' && hasLetters(expr, isTight && own.includes(name!))
  // x = ans keeps the number of the last answer.
  const isMeasure = !isEquation && (sign !== '=' || isMeasurable(expr, Object.keys(state.vars)))
  if (name && isMeasure && classifyUnitsLine(expr, { ...given, ...(unit && { vars: own }) }).units) {
    const [, number, word = ''] = /(?<![\p{L}\w.^])([\d.]+) *(\p{L}{1,2})(?![\p{L}\w])/u.exec(expr) ?? []
    const isProduct = isTight && (word.length === 1 || [...word].some((letter) => own.includes(letter)))
    const hint = isProduct ? ` Si «${word}» no es la unidad, escribe ${[number, ...word].join('·')}.` : ''
    const reason = `Una variable guarda un número solo: escribe ${withGreekSigns(name)} := y el número, sin su unidad.${hint}`
    // N = 2mg, where N has a value and one of the letters has none
    const asksForLetter =
      isProduct && own.includes(name) && expr.match(/\p{L}/gu)!.some((letter) => !own.includes(letter))
    throw asksForLetter ? toSolve(reason) : new FormulaError(reason)
  }
  // After 7 → km, 30 km would be 210.
  if (target && /^\p{L}{2,}$/u.test(target) && !given.vars.includes(target) && dimensionOf(target))
    throw new FormulaError(
      `«${target}» es una unidad: escribe también la de lo que conviertes. Para guardar un número, ${target} := …`,
    )
  return { ...found, units: false }
}

/** The unit of x = 20 m/s. Written tight, a single letter may be one of a formula, as in A = 12h, and so may those of a = 2F/m. */
function unitGiven(value: string, isTight: boolean): string {
  const [, unit = ''] = MEASURE.exec(value) ?? []
  return isPureUnit(unit, new Set()) && (!isTight || (unit.includes('/') && isQuantity(unit))) ? unit : ''
}

/** Whether a value has letters, as in y = 2m + 1 and E = ½mv². Those of A = 5h/2 count as such where A `isThere` already. */
function hasLetters(value: string, isThere: boolean): boolean {
  const words = [...value.matchAll(/\d *(\p{L}{2}\w*)/gu)].map(([, word = '']) => word)
  return (isThere || lettersApart(value).length > 0) && !words.some(findUnit)
}

const MEASURE = /^(?:[^\p{L}]|(?<=\d)e(?=[-+]?\d))*[\d)] *(\p{L}.*)$/u

async function withUnits(
  linear: string,
  found: UnitsClassification,
  latex: string,
  state: CalculatorState,
  engines: Pick<EngineManager, 'get'>,
  ofLetters: readonly UnitOfLetters[],
): Promise<LineOutcome> {
  const engine = await engines.get('numeric')
  const { mode, notation, digits } = state.modes
  const line = found.compared ? found.expr : linear
  const answer = await computeWithUnits(line, found, state, engine, ofLetters.map(unitTold))
  const doubtful = found.target ? [] : ofLetters.filter(({ isApart }) => !isApart)
  const told = [...answer.hiddenUnits.map(variableTold), ...doubtful.map(unitTold)]
  if (found.compared) {
    const result = await compareMeasures(found.compared, answer.inOneUnit, engine)
    const values = answer.usedVars.filter((name) => name !== 'ans')
    const warnings = [...withValues(values.map((name) => [name, state.vars[name]!])), ...told]
    return { kind: 'answer', entry: { latex, linear, mode, kind: 'units', result: { ...result, warnings } } }
  }
  const { text, value, notes, dimension, formula, reuse, unitAns } = answer
  const si = answer.si ?? ''
  const units = { dimension, formula, si, siLatex: answer.siLatex ?? '', reuse }
  const approx = !isShownWhole(value, { notation, digits })
  const result = { text, latex: answer.latex, numeric: si, store: String(value), approx, units }
  const entry: NewEntry = {
    ...{ latex, linear, mode, kind: 'units' },
    result: { ...result, warnings: [...notes, ...told] },
  }
  return { kind: 'answer', entry, unitAns }
}

async function withNumbers(
  text: string,
  latex: string,
  state: CalculatorState,
  engines: Pick<EngineManager, 'get'>,
  forced?: ResultMode,
): Promise<LineOutcome> {
  const linear = text.replace(/\{/g, '[').replace(/\}/g, ']')
  const scope = scopeOf(state)
  const used = namesUsedBy(linear, scope)
  // Decimals are measured or rounded values: a fraction made of them would claim too much.
  const hasDecimals = [linear, ...Object.values(used)].some((written) => /\.\d/.test(written))
  const mode = forced ?? (hasDecimals ? 'decimal' : state.modes.mode)
  const options = numericOptions(state.modes, mode, scope)
  const engine = await engines.get('numeric')
  const answer = await evaluateWithExactCombinatorics(engine, linear, options)
  const definition = definedBy(linear)
  if (!answer.ok) {
    const { error, diagnostic } = answer
    const hasUnknown = diagnostic === 'no-value' || diagnostic === 'no-definition'
    // After 3x², +1 goes on from a formula.
    if (hasUnknown && (await isFormula(used.ans, engine, options))) {
      if (/^[^=<>→]*$/.test(linear)) {
        const asked = casSubmission(
          { op: 'evaluate', expr: toCasText(linear, { own: namesOf(scope) }) },
          latex,
        )
        const hasSeveral = /^\[[^[]/.test(used.ans!)
        return hasSeveral ? { ...asked, exec: (run) => asked.exec(run).catch(refuseSeveral) } : asked
      }
      throw new FormulaError(
        'La última respuesta tiene letras sin valor: guárdala como función, con f(x) := ans.',
        'no-value',
      )
    }
    if (hasUnknown && used.ans !== undefined && error.includes('«ans»'))
      throw new FormulaError('La última respuesta no es un valor al que llamar «ans».')
    const own = Object.keys(scope).map(nameOf)
    const isCommand = (word: string) =>
      casCommandWords.includes(word) && !builtinFunctionNames.has(word) && !own.includes(word)
    if (linear.match(/\p{L}+(?=\()/gu)?.some(isCommand)) throw new FormulaError(TAKES_THE_LINE)
    if (hasUnknown && /<|(?<!-)>/.test(linear))
      throw new FormulaError('Esto parece una inecuación. Para resolverla usa el CAS.', 'inequality')
    const [, letter] = (hasUnknown && SMALL_COUNT.exec(latex)) || []
    const hint = letter ? ` Para contar va en mayúscula: ${letter.toUpperCase()}(5, 2).` : ''
    // e = vt, but not i = 0.05
    const isTaken = definition && /^[ei]$/.test(definition.name) && namesIn(definition.formula).size > 0
    if (definition && (hasUnknown || isTaken)) throw toSolve(error + hint)
    throw new FormulaError(error + hint, diagnostic)
  }
  const without = definition && greekWithout(definition.formula, scope)
  if (without) throw toSolve(valueMissing(without))
  const constant = answer.assign && definition && constantAsLetter(linear)
  if (constant) {
    throw toSolve(
      `En una ecuación «${constant}» es una letra: para darle un valor, usa otra. Si es ${NUMBERS[constant]}, escribe ${withGreekSigns(definition.name)} := …`,
    )
  }
  if (
    answer.text === 'false' &&
    (isAskedFor(linear) || greekWithout(linear, scope) || constantAsLetter(linear))
  )
    throw new MathDiagnostic('equation')
  const result = numericEntry(answer, text.includes('{'))
  return {
    kind: 'answer',
    entry: { latex, linear, mode, ...(Object.keys(used).length && { used }), result },
  }
}

const NUMBERS = { e: 'el número 2.718…', i: 'la unidad imaginaria' }

/** An equation in which a letter has no value. In an exam without CAS somebody may give it one. */
const toSolve = (reason: string) =>
  new FormulaError(reason, examController.isEngineBlocked('cas') ? 'no-value' : 'equation')

/** The φ or τ of an equation: 1.618… and 2π only stand among numbers. */
const greekWithout = (equation: string, scope: object) =>
  isGoldenRatio(equation)
    ? undefined
    : ['phi', 'tau'].find((name) => namesIn(equation).has(name) && !Object.hasOwn(scope, name))

/** 5e = 10 is no comparison of numbers, and neither is 1210 = 1000(1 + i)². */
function isAskedFor(equation: string) {
  const count = (name: string) => equation.match(new RegExp(`(?<![A-Za-z_])${name}(?!\\w)`, 'g'))?.length ?? 0
  const isRaised = /(?<![A-Za-z_])e *\^|(?<![A-Za-z])exp\(/.test(equation)
  const isNumber = isRaised || /(?<![A-Za-z])(?:ln|log)\w*\(/.test(equation)
  return (
    /^[^=<>!]+=[^=<>!]+$/.test(equation) && ((!isRaised && count('i') === 1) || (!isNumber && count('e') > 0))
  )
}

/** c(10,3), as the key C writes it: v(2,5) may as well be a speed after 2.5 s. */
const SMALL_COUNT = /(?<![A-Za-z\\])([cvp])(?:\\left)?\(\d+\s*[,;]/

const TAKES_THE_LINE = 'Un comando ocupa toda la línea: para seguir operando con él, usa ans o la app CAS.'

const refuseSeveral = () => {
  throw new FormulaError(SEVERAL_VALUES)
}

/** Whether a text has letters without a value, which only the algebra engine computes with. */
async function isFormula(text: string | undefined, engine: NumericEngine, options: Partial<NumericOptions>) {
  const value = text === undefined ? undefined : await engine.evaluate(text, options)
  return value?.ok === false && value.diagnostic === 'no-value'
}

/** The request behind a line such as derivar(x², x) or derivada de x². A name that the user has defined is the user's. */
function typedCommand(latex: string, own: DefinedNames): CasRequest | null {
  const defined = own.map(({ name }) => name)
  const dialect = casDialect(own, latex)
  // What is wrong with a line without a command is said by whoever computes it: 5 W/(m²·°C) has units.
  const word = commandWord(latexTokens(latex, { ...dialect, keepsUnknown: true, isDraft: true }), defined)
  if (!word) return null
  const line = latexTokens(latex, dialect)
  const isNumericToo = builtinFunctionNames.has(word)
  if (isNumericToo && examController.isEngineBlocked('cas')) return null
  const request = readCommand(line, dialect, defined)
  if (request) return isNumericToo && request.op === 'evaluate' ? null : request
  const isDefinition = line.some(({ text }) => text === ':=' || text === '=')
  if (isNumericToo || isDefinition) return null
  const hint = line.some(({ kind }) => kind === 'comma')
    ? 'Con decimales, separa los argumentos con punto y coma: derivar(0,5x^2; x).'
    : TAKES_THE_LINE
  throw new FormulaError(`Revisa los argumentos de «${word}». ${hint}`)
}
