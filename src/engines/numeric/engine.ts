import { type BigNumber, isBigNumber, isComplex, isFraction, isMatrix, type Matrix } from 'mathjs'
import { type AngleUnit, EngineBase, type Failure } from '../engine.ts'
import { withDegreeSigns } from '../text/degree-signs.ts'
import type { Notation } from '../text/write-number.ts'
import { isDefinition } from '../tree/definition.ts'
import type { ErrorCode } from '../tree/formula-error.ts'
import { builtinConstantNames, builtinFunctionNames, withGreekSigns } from '../tree/names.ts'
import { recognizeClosedForm } from './closed-form.ts'
import { compileTree } from './compile.ts'
import { codeOf, MathDiagnostic, translateMathError } from './errors.ts'
import { type FormattedValue, formatReal, formatValue } from './format.ts'
import { readFormula } from './formula.ts'
import { mathNumber } from './library.ts'
import { Decimal, degreeIn, toDouble, withPrecision } from './line/arithmetic.ts'
import { Definitions, splitParameters } from './line/definitions.ts'
import { Line } from './line/line.ts'
import { preprocess } from './preprocess.ts'
import { latexOf, readSymbolic, type SymbolicSuccess, symbolic, writeOut } from './symbolic.ts'
import { rewriteAngleFunctions, validateCalculatorNames } from './tree-checks.ts'

export { formatBigInt, formatReal, formatValue } from './format.ts'
export { preprocess } from './preprocess.ts'

export interface NumericOptions {
  angle: AngleUnit
  mode: 'exact' | 'decimal'
  /** Significant digits. */
  precision: number
  notation: Notation
  /** Long decimals of `bigPrecision` digits in place of doubles. */
  bignumber: boolean
  bigPrecision: number
  /** The user's definitions: name → value, and name(parameters) → body. */
  scope: Record<string, string>
}

/** What a definition line asks to be stored. */
export interface Assignment {
  key: string
  name: string
  value: string
}

export interface NumericSuccess extends FormattedValue {
  ok: true
  value: unknown
  warnings: string[]
  assign?: Assignment
}

export interface NumericFailure extends Failure {
  diagnostic?: ErrorCode | undefined
}

export type NumericResult = NumericSuccess | NumericFailure

/** Reads, computes and writes what a calculator line holds. It keeps nothing between calls and never rejects. */
export default class NumericEngine extends EngineBase {
  override readonly id = 'numeric'

  override async evaluate(text: string, options: Partial<NumericOptions> = {}): Promise<NumericResult> {
    try {
      return evaluateLine(
        String(text ?? '')
          .replace(/\s+/g, ' ')
          .trim(),
        normalizeNumericOptions(options),
      )
    } catch (error) {
      return failure(error)
    }
  }

  /** For screens that load the expression library only when they first need it. */
  readonly readFormula = readFormula

  /** A fast function of the named variables; where it has no real value it gives NaN. */
  override async compile(
    expression: string,
    variables: string[] = ['x'],
    { angle }: { angle?: AngleUnit } = {},
  ): Promise<{ ok: true; fn: (...values: number[]) => number } | Failure> {
    try {
      const tree = mathNumber.parse(preprocess(expression, { vars: variables }))
      return {
        ok: true,
        fn: compileTree(angle ? rewriteAngleFunctions(tree, mathNumber, angle) : tree, variables, {
          tvDeg: degreeIn[angle ?? 'rad'],
        }),
      }
    } catch (error) {
      return { ok: false, error: `Expresión no válida: ${translateMathError(error)}` }
    }
  }

  /** The expression with the user's definitions written out, so that it stands alone; x, y and t stay free. */
  async canonical(
    expression: string,
    { scope = {}, angle = 'rad' }: { scope?: Record<string, string>; angle?: AngleUnit } = {},
  ): Promise<{ ok: true; text: string } | Failure> {
    return attempt(() => ({ ok: true, text: writeOut(expression, new Definitions(scope), angle).toString() }))
  }

  override async simplify(expression: string): Promise<SymbolicSuccess | Failure> {
    return attempt(() => symbolic(mathNumber.simplify(readSymbolic(expression))))
  }

  override async expand(expression: string): Promise<SymbolicSuccess | Failure> {
    return attempt(() => {
      const tree = readSymbolic(expression)
      try {
        return symbolic(mathNumber.rationalize(tree))
      } catch {
        return symbolic(mathNumber.simplify(tree))
      }
    })
  }

  override async diff(expression: string, variable = 'x', order = 1): Promise<SymbolicSuccess | Failure> {
    return attempt(() => {
      let tree = readSymbolic(expression, [variable])
      for (let k = 0; k < order; k++) tree = mathNumber.derivative(tree, variable)
      return symbolic(mathNumber.simplify(tree))
    })
  }
}

/** Fills in what is missing and replaces what is none of the values allowed. */
function normalizeNumericOptions(options: Partial<NumericOptions> = {}): NumericOptions {
  const { angle, mode, precision, notation, bignumber, bigPrecision, scope } = options
  const digits = Number(precision)
  return {
    angle: angle === 'deg' || angle === 'grad' ? angle : 'rad',
    mode: mode === 'exact' ? 'exact' : 'decimal',
    // No decimals at all is a choice of its own in fixed notation.
    precision: digits > 0 || (precision === 0 && notation === 'fix') ? digits : 12,
    notation: notation === 'fix' || notation === 'sci' || notation === 'eng' ? notation : 'auto',
    bignumber: Boolean(bignumber),
    bigPrecision: Number(bigPrecision) > 0 ? Math.min(Number(bigPrecision), 1000) : 64,
    scope: scope ?? {},
  }
}

const failure = (error: unknown): NumericFailure => ({
  ok: false,
  error:
    error instanceof RangeError && /call stack/i.test(error.message)
      ? 'La expresión tiene demasiados niveles: divídela en partes más pequeñas.'
      : translateMathError(error),
  diagnostic: codeOf(error),
})

function attempt<T>(run: () => T): T | Failure {
  try {
    return run()
  } catch (error) {
    return failure(error)
  }
}

const name = '[A-Za-z_\\u0370-\\u03ff][\\w\\u0370-\\u03ff]*'
const functionDefinition = new RegExp(`^(${name})\\s*\\(([^()]*)\\)\\s*(:=|=(?!=))\\s*(.+)$`, 's')
const variableDefinition = new RegExp(`^(${name})\\s*(:=|=(?!=))\\s*(.+)$`, 's')
const storeArrow = new RegExp(`^(.+?)\\s*(?:→|->)\\s*(${name})$`, 's')
const functionStoreArrow = new RegExp(`^(.+?)\\s*(?:→|->)\\s*(${name})\\s*\\(([^()]*)\\)$`, 's')
const equalsSign = /\s*(?<![<>=!:])=(?!=)\s*/

function evaluateLine(text: string, options: NumericOptions): NumericResult {
  if (!text) throw new Error('Escribe una expresión.')
  const asFunction = functionDefinition.exec(text)
  if (asFunction) {
    const [, name = '', parameters = '', sign, body = ''] = asFunction
    const params = splitParameters(parameters)
    const isHead = !builtinFunctionNames.has(name) && params.every((param) => isName.test(param))
    if (sign === ':=' || (isHead && defines(name, params, body, options.scope)))
      return defineFunction(name, parameters, body, options)
  }
  const asVariable = variableDefinition.exec(text)
  if (asVariable) {
    const [, name = '', sign, body = ''] = asVariable
    if (sign === ':=' || defines(name, [], body, options.scope)) return defineVariable(name, body, options)
  }
  const asArrow = storeArrow.exec(text)
  if (asArrow) return defineVariable(asArrow[2]!, asArrow[1]!, options)
  const asFunctionArrow = functionStoreArrow.exec(text)
  if (asFunctionArrow) {
    const [, body = '', name = '', parameters = ''] = asFunctionArrow
    return defineFunction(name, parameters, body, options)
  }
  return equalsSign.test(text) ? compareSides(text, options) : compute(text, options)
}

/** Whether a line with = defines its name; what cannot be read is for whoever computes it to refuse. */
function defines(name: string, params: string[], body: string, scope: Record<string, string>): boolean {
  const definitions = new Definitions(scope)
  const isThere = (name: string) => definitions.get(name)?.params !== undefined
  try {
    const value = definitions.read(body, [...params, ...(isThere(name) ? [] : [name])])
    return isDefinition({ name, params }, value, isThere)
  } catch {
    return true
  }
}

/** An equation whose letters have values is true or false; any other is there to be solved. */
function compareSides(text: string, options: NumericOptions): NumericSuccess {
  const sides = text.split(equalsSign)
  if (sides.length !== 2 || !sides.every(Boolean)) throw new MathDiagnostic('equation')
  try {
    return compute(sides.join(' == '), options)
  } catch {
    const [, name] = functionDefinition.exec(text) ?? []
    if (!name) throw new MathDiagnostic('equation')
    throw new MathDiagnostic(
      'function-equation',
      builtinFunctionNames.has(name)
        ? undefined
        : `Esto parece una ecuación. Para definir «${name}»${new Definitions(options.scope).get(name) ? ' de nuevo' : ''}, escríbelo con :=.`,
    )
  }
}

const TAKEN_LETTERS: Readonly<Record<string, string>> = {
  i: 'la unidad imaginaria, también en (1 + i)³',
  e: 'el número 2.718…, también en eˣ',
}

function defineVariable(name: string, body: string, options: NumericOptions): NumericResult {
  // φ and τ are angles and times, too.
  if ((builtinConstantNames.has(name) && !/^(?:phi|tau)$/.test(name)) || builtinFunctionNames.has(name)) {
    const meaning = TAKEN_LETTERS[name]
    throw new Error(
      meaning
        ? `«${name}» es ${meaning}: guarda el valor con otra letra.`
        : `«${withGreekSigns(name)}» es un nombre reservado; elige otro nombre de variable.`,
    )
  }
  const result = compute(body, options)
  return { ...result, assign: { key: name, name, value: result.store ?? result.text } }
}

function defineFunction(
  name: string,
  parameters: string,
  body: string,
  options: NumericOptions,
): NumericResult {
  if (builtinFunctionNames.has(name)) {
    throw new Error(`No se puede redefinir «${name}», es una función integrada.`)
  }
  const params = splitParameters(parameters)
  if (!params.length || !params.every((param) => isName.test(param))) {
    throw new Error('Parámetros no válidos. Ejemplo: f(x) := x^2 + 1')
  }
  const definitions = new Definitions(options.scope)
  // The last answer will be another one: a function keeps what it was.
  const ans = params.includes('ans') ? undefined : options.scope.ans
  const written = definitions
    .preprocess(body, params, [name])
    .replace(/(?<![\p{L}\d_])ans(?![\p{L}\d_])/gu, (found, _, whole) =>
      ans === undefined || found === whole || /^[\d.]+$/.test(ans) ? (ans ?? found) : `(${ans})`,
    )
  const tree = mathNumber.parse(written)
  const known = new Set([...definitions.names(), ...params, 'tvDeg'])
  known.delete(name)
  if (params.includes(name)) known.add(name)
  validateCalculatorNames(tree, mathNumber, known)

  const key = `${name}(${params.join(',')})`
  return {
    ok: true,
    text: `${key} = ${withDegreeSigns(written)}`,
    numeric: '',
    latex: `${latexOf(mathNumber.parse(name))}\\left(${params.map((param) => latexOf(mathNumber.parse(param)))}\\right) = ${latexOf(tree)}`,
    store: written,
    value: null,
    warnings: [],
    assign: { key, name, value: written },
  }
}

const isName = new RegExp(`^${name}$`)

function compute(text: string, options: NumericOptions): NumericSuccess {
  const line = new Line(text, options.angle, options.scope)
  const exact = line.exactValue()
  const isWholeFactorial = line.hasFactorial && isFraction(exact) && Number(exact.d) === 1
  if (exact !== undefined && (options.mode === 'exact' || isWholeFactorial)) {
    const formatted = formatValue(exact, formatting(options), mathNumber)
    return {
      ok: true,
      ...formatted,
      value: exact,
      warnings: [...line.warnings, ...line.valuesTold(formatted.text)],
    }
  }

  const precision = options.bignumber
    ? options.bigPrecision
    : Math.max(40, Math.min(options.precision, 100) + 15)
  const decimal = exact === undefined ? line.decimalValue(precision) : asLongDecimal(exact, precision)
  const value = options.bignumber ? decimal : asDouble(decimal)
  checkFinite(value, /\bInfinity\b|∞|\boo\b/.test(text))
  const formatted = isBigNumber(decimal)
    ? writeDigits(decimal, value, options)
    : formatValue(value, formatting(options), mathNumber)
  // An exact form that was found is kept as such: √2 stored as a decimal would not square to 2 again.
  const store = options.mode === 'exact' && !formatted.approx ? formatted.text : formatted.store
  const warnings = [...line.warnings, ...line.valuesTold(formatted.text)]
  return { ok: true, ...formatted, store, value, warnings }
}

const formatting = ({ mode, notation, precision }: NumericOptions) => ({ mode, notation, digits: precision })

function asLongDecimal(exact: unknown, precision: number): unknown {
  if (!isFraction(exact)) return exact
  const { s, n, d } = exact as unknown as { s: bigint; n: bigint; d: bigint }
  return withPrecision(precision, () => new Decimal(String(s * n)).div(String(d)))
}

/** Numbers beyond this power of ten could not be typed again. */
const largestPower = 1000

/** As doubles, but for a number that is too large for one and can still be typed. */
function asDouble(value: unknown): unknown {
  if (isMatrix(value)) return value.map((entry: unknown) => toDouble(entry))
  const double = toDouble(value)
  const isOutOfRange = isBigNumber(value) && value.isFinite() && !Number.isFinite(double)
  return isOutOfRange && value.e <= largestPower ? value : double
}

const entriesOf = (matrix: Matrix) => (matrix.toArray() as unknown[]).flat()

/** Refuses a value with a part that is not a number, or that is not finite unless infinities were typed. */
function checkFinite(value: unknown, allowsInfinity: boolean): void {
  const parts = isMatrix(value) ? entriesOf(value) : isComplex(value) ? [value.re, value.im] : []
  for (const part of parts) checkFinite(part, allowsInfinity)
  if (typeof value === 'number' || isBigNumber(value)) {
    if (Number.isNaN(Number(value))) throw new MathDiagnostic('undefined')
    const isEndless = isBigNumber(value) ? !value.isFinite() : !Number.isFinite(value)
    if (isEndless && !allowsInfinity) throw new MathDiagnostic('overflow')
  }
}

/** Writes a real number from all its digits: a double alone would show rounding in the last ones asked for. */
function writeDigits(digits: BigNumber, value: unknown, options: NumericOptions): FormattedValue {
  const decimal = formatReal(digits, options.notation, options.precision)
  const shared = { numeric: decimal.text, store: String(value) }
  if (options.mode === 'decimal') {
    const rest = digits.minus(decimal.text).abs()
    const isRounded = digits.isFinite() && rest.gt(digits.abs().times(ROUNDING))
    return { ...decimal, ...shared, ...(isRounded && { approx: true }) }
  }
  const form = recognizeClosedForm(digits.toNumber())
  return form && isSame(form.text, digits) ? { ...form, ...shared } : { ...decimal, ...shared, approx: true }
}

/** What the last of so many digits may be off by. */
const ROUNDING = 1e-25

/** Whether a recognised form agrees far beyond the digits that it was recognised by. */
function isSame(form: string, digits: BigNumber): boolean {
  const value = new Line(form, 'rad', {}).longValue(40)
  return isBigNumber(value) && value.minus(digits).abs().lte(digits.abs().times(ROUNDING))
}
