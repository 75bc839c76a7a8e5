/*
 * Puts the program's many readers of typed text behind one simple signature, so that the same text
 * can be handed to each of them by name. Three functions build the tables: for formulas with
 * letters, for plain numbers and for whole lines. Each entry supplies the surroundings its reader
 * expects, such as letters, angle unit, sets or a stand-by engine, and reduces the result to a
 * number or a short text where it can. A refusal shows as undefined, null, NaN or an error. Small
 * helpers at the end turn failed results into errors and complex numbers into real ones.
 */
import { compileText } from '../src/apps/algorithms/language/compiler.ts'
import { emptyScope } from '../src/apps/algorithms/language/scope.ts'
import { computeLine } from '../src/apps/calculator/line/compute-line.ts'
import { readLine } from '../src/apps/complex/mathematics/line.ts'
import { parseNumeral } from '../src/apps/finance/numbers/numerals.ts'
import { compileFormula } from '../src/apps/graph2d/language/formula.ts'
import { normalizeGraphText } from '../src/apps/graph2d/language/line.ts'
import { compilePiece } from '../src/apps/graph3d/piece.ts'
import { readCell } from '../src/apps/matrices/library/operand.ts'
import { parseIntExpr } from '../src/apps/numtheory/arithmetic/expression.ts'
import { evalSetExpr, parseSetDefinitions } from '../src/apps/sets/algebra/evaluate.ts'
import { parseSetExpr } from '../src/apps/sets/algebra/expression.ts'
import { evaluateWorkbook } from '../src/apps/sheet/book/evaluate.ts'
import { isSheetError } from '../src/apps/sheet/values/value.ts'
import { parseCellNumber } from '../src/apps/stats/data/list-text.ts'
import { readValue } from '../src/apps/units/conversion.ts'
import { evaluateLine } from '../src/apps/units/line.ts'
import { SurdNumber } from '../src/apps/vectors/algebra/surd.ts'
import { evaluateScalarText } from '../src/apps/vectors/language/command.ts'
import { equationToCasText } from '../src/domain/cas-commands/equation-text.ts'
import { latexToCasText } from '../src/domain/cas-line/read-latex.ts'
import { requestFromText } from '../src/domain/cas-line/request.ts'
import { readOptional } from '../src/domain/chemistry/numbers.ts'
import { parseFolDefinitions } from '../src/domain/logic/first-order/definitions.ts'
import { evalFol } from '../src/domain/logic/first-order/evaluate.ts'
import { parseFolFormula } from '../src/domain/logic/first-order/syntax.ts'
import { formulaToText, parseFormula } from '../src/domain/logic/formula.ts'
import { parseElectricValue } from '../src/domain/physics/electricity/typed-values.ts'
import { typedNumber } from '../src/domain/statistics/readers.ts'
import { ComplexNumber } from '../src/engines/complex/number.ts'
import type { AngleUnit, CasRequest } from '../src/engines/engine.ts'
import NumericEngine from '../src/engines/numeric/engine.ts'
import { readAnswer, readFormula } from '../src/engines/numeric/formula.ts'
import { toCasText } from '../src/engines/text/cas-text.ts'
import { latexToEngineText } from '../src/engines/text/engine-text.ts'
import { drawLine } from '../src/engines/text/text-to-latex.ts'
import { settleAmount } from '../src/engines/tree/number-marks.ts'
import { readNumber } from '../src/engines/typed/numbers.ts'
import { readNumeral } from '../src/engines/typed/numerals.ts'
import { evalComplexExpr } from '../src/kit/complex/compile.ts'
import type { EngineManager } from '../src/shell/apps/engines.ts'

export interface Situation {
  /** The values of the letters, for readers that know letters. */
  letters: Readonly<Record<string, number>>
  /** The unit of angles, for readers that ask for one. */
  angle: AngleUnit
  /** What the algebra engine answers. */
  ask(request: CasRequest): string | Promise<string>
}

/** Gives the value of a text; nothing, NaN or an error for one that it refuses. */
type Reader = (text: string) => unknown

/** Every reader of whole formulas. */
export function formulaReaders({ letters, angle, ask }: Situation): Record<string, Reader> {
  // Names and values come from the same object in the same order. The compiled functions take
  // their arguments by position, so the two lists must stay parallel.
  const names = Object.keys(letters)
  const values = Object.values(letters)
  // The same letters in two other shapes: as text for the calculator's scope, and as complex
  // numbers for the complex readers.
  const scope = Object.fromEntries(names.map((name) => [name, String(letters[name])]))
  const numbers = new Map(names.map((name) => [name, new ComplexNumber(letters[name]!, 0)]))
  const latexOf = (text: string) => drawLine(text).latex
  // Asks the algebra engine and then reads its answer as a formula in the letters, so that an
  // answer such as 2x becomes a number. If it cannot be read or comes to NaN, the answer's own
  // text is returned.
  const computed = async (request: CasRequest) => {
    // The unit is sent only when it is not radians, and a unit that the request already carries
    // wins, because the request is spread last.
    const answer = await ask(angle === 'rad' ? request : { angle, ...request })
    const formula = readAnswer(answer, names, { angle })
    const value = formula.ok ? formula.fn(...values) : Number.NaN
    return Number.isNaN(value) ? answer : value
  }
  const evaluated = (expr: string) => computed({ op: 'evaluate', expr })

  return {
    // The text goes through LaTeX, as from a formula field, before it becomes engine text. A
    // numeric value is preferred; otherwise the answer's text is given.
    async calculator(text) {
      const answer = sure(
        await new NumericEngine().evaluate(latexToEngineText(latexOf(text)), { angle, scope }),
      )
      return typeof answer.value === 'number' ? answer.value : answer.text
    },
    'calculator commands': (text) => evaluated(toCasText(latexToEngineText(latexOf(text)))),
    // Typed text is turned into LaTeX and back into algebra text before the request is made. A
    // request marked invalid throws here and never reaches the engine.
    notebook: (text) => computed({ ...valid(requestFromText(latexToCasText(latexOf(text)))), typed: true }),
    'notebook text': (text) => computed({ ...valid(requestFromText(text)), typed: true }),
    'differential equations': (text) => evaluated(equationToCasText(text)),
    'most forms': (text) => sure(readFormula(text, names, { angle })).fn(...values),
    'matrix cell'(text) {
      // A cell that cannot be read is passed on as it is, a refusal. One with a value of its own
      // gives that number, and any other is evaluated by the algebra engine.
      const cell = readCell(text)
      return cell && (cell.value?.toNumber() ?? evaluated(cell.text))
    },
    // Three steps: compile with x as the variable, bind the other letters, then call with the
    // value of x. Both graph readers need the letters to include their variables.
    graph2d: (text) => compileFormula(normalizeGraphText(text), ['x'])(letters)(letters.x!),
    graph3d: (text) => compilePiece(text, ['x', 'y']).bind(letters)(letters.x!, letters.y!),
    complex(text) {
      // Lines without a value, such as definitions, are answered with their kind.
      const line = readLine(latexOf(text), numbers, angle)
      return 'value' in line ? realOf(line.value) : line.kind
    },
    'complex field': (text) => realOf(evalComplexExpr(text, numbers, { angle })),
    vectors(text) {
      // The letters i, j and k are withheld even if the situation gives them values. Other known
      // letters become scalars, and unknown ones give undefined.
      const get = (name: string) =>
        name in letters && !'ijk'.includes(name)
          ? { t: 's' as const, v: SurdNumber.from(letters[name]!) }
          : undefined
      return evaluateScalarText(text, { dim: 3, angle, get }).number.toNumber()
    },
    algorithms(text) {
      // The names are needed to compile the text and the values to run it, so the letters are
      // passed twice: as a list of variables and in a fresh scope.
      const known = emptyScope()
      for (const name of names) known.own.set(name, letters[name]!)
      return compileText(text, { names: { vars: names, functions: [] }, angle })(known)
    },
  }
}

/** Every reader of numbers. Some compute. */
export const numberReaders = ({ angle }: Pick<Situation, 'angle'>): Record<string, Reader> => ({
  // The text becomes the formula of the single cell A1, so it must come without its equals sign. A
  // sheet keeps an error as a cell's value; here it is thrown, so that it counts as a refusal.
  sheet(text) {
    const value = evaluateWorkbook([{ name: 'H', cells: { A1: `=${text}` } }])[0]!.get('A1')?.value
    if (isSheetError(value)) throw new Error(value.msg)
    return value
  },
  // Only the first result is looked at. Its text is read back into a number, with 15 significant
  // digits asked for so that little is lost; if that fails, the text itself is given. Results of
  // another kind give undefined.
  units(text) {
    const [entry] = evaluateLine(text, { ans: null, sig: 15, notation: 'auto' }, angle)
    return entry.kind === 'value' ? (readNumeral(entry.text) ?? entry.text) : undefined
  },
  conversion: readValue,
  chemistry: (text) => readOptional(text, 'Cantidad'),
  'number field': (text) => readNumber(text),
  'plain number': (text) => readNumeral(text),
  'degrees field': (text) => readNumber(text, { unit: 'degrees' }),
  'statistics field': typedNumber,
  'statistics cell': parseCellNumber,
  'electric value': (text) => parseElectricValue(text),
  // The amount's marks are settled first and the numeral is read from what remains. If there is
  // none, the result is undefined.
  finance: (text) => parseNumeral(settleAmount(text).text)?.toNumber(),
  'number theory': (text) => Number(parseIntExpr(text)),
})

/**
 * What answers whole lines, of any kind: each gives what is said, or throws why it says nothing. The lines of fields with formulas are
 * also taken as LaTeX, which begins with a backslash.
 */
export function lineReaders({ angle }: Pick<Situation, 'angle'>): Record<string, Reader> {
  // Only a backslash at the very start marks a line as LaTeX; any other line is drawn into LaTeX
  // first.
  const latexOf = (line: string) => (line.startsWith('\\') ? line : drawLine(line).latex)
  // Answers each request for an engine with a new numeric one, whichever is asked for. Only get
  // exists, so the cast holds as long as nothing else of the manager is used.
  const engines = { get: async () => new NumericEngine() } as unknown as Pick<EngineManager, 'get'>
  // Radians go with exact answers, any other unit with decimal ones.
  const modes = { angle, mode: angle === 'rad' ? 'exact' : 'decimal', notation: 'auto', digits: 12 } as const
  // Gives lines something to refer to: a variable, a function and a last answer.
  const state = {
    history: [],
    vars: { a: '3', 'f(x)': 'x^2+1' },
    ans: '1/2',
    unitAns: null,
    modes,
    draft: '',
  }
  // Used both to read a set expression and to evaluate it, so the names known to the two steps
  // agree.
  const sets = parseSetDefinitions('U = {1..10}; A = {1, 2, 3}; B = {2, 4}').sets
  const numbers = new Map([['a', new ComplexNumber(3, 0)]])
  return {
    // An outcome that is no answer, such as a refusal, is told by its kind and not thrown.
    async calculator(line) {
      const source = latexOf(line)
      const outcome = await computeLine({ source, shown: source }, state, engines)
      return outcome.kind === 'answer' ? outcome.entry.result.text : outcome.kind
    },
    // Only the operation is returned, since nothing is computed: the request is made and checked,
    // but no engine is asked.
    notebook(line) {
      const { invalid, op } = requestFromText(latexToCasText(latexOf(line)))
      if (invalid) throw new Error(invalid)
      return op
    },
    'notebook text'(line) {
      const { invalid, op } = requestFromText(line)
      if (invalid) throw new Error(invalid)
      return op
    },
    complex: (line) => readLine(latexOf(line), numbers, angle).kind,
    // Here an error is thrown with its message, while the number reader for units gives undefined
    // for it.
    units(line) {
      const [entry] = evaluateLine(line, { ans: null, sig: 10, notation: 'auto' }, angle)
      if (entry.kind === 'error') throw new Error(entry.error)
      return entry.kind
    },
    propositions: (line) => formulaToText(parseFormula(line)),
    // The definitions hold a domain and no predicates, so a formula can rely only on the numbers 1
    // to 6 and what the language itself knows.
    predicates: (line) => evalFol(parseFolDefinitions('D = {1..6}')).evaluate(parseFolFormula(line)),
    sets: (line) => String(evalSetExpr(parseSetExpr(line, sets), sets)),
  }
}

/**
 * Drops an imaginary part that is tiny beside the real one, with a floor of 1 for small numbers.
 * With re = 1000 the limit is 1e-6, so im = 5e-7 gives 1000; with re = 0.5 it is 1e-9, so im =
 * 1e-8 gives a text with both parts.
 */
const realOf = ({ re, im }: ComplexNumber) =>
  Math.abs(im) < 1e-9 * Math.max(1, Math.abs(re)) ? re : `${re} + ${im}i`

/**
 * Turns a result that says ok or not into one that is ok, or throws its error. The narrowed type
 * lets callers use the fields of success directly.
 */
function sure<Answer extends { ok: boolean }>(answer: Answer): Extract<Answer, { ok: true }> {
  if (!answer.ok) throw new Error((answer as { error?: string }).error)
  return answer as Extract<Answer, { ok: true }>
}

/**
 * Returns the same request, so it can wrap a call in place. A missing or empty invalid field
 * passes.
 */
function valid<Request extends object>(request: Request): Request {
  if ('invalid' in request && request.invalid) throw new Error(String(request.invalid))
  return request
}
