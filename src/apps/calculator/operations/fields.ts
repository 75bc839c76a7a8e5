import { onlyLetter } from '../../../domain/cas-commands/letters.ts'
import type { CasDefinition, CasRequest } from '../../../engines/engine.ts'
import { CombinatoricsError, DivisionByZero } from '../../../engines/exact/counts.ts'
import { calculatorReading, evaluateExactly } from '../../../engines/exact/evaluate.ts'
import { ExactFraction } from '../../../engines/exact/fraction.ts'
import { splitTopLevel } from '../../../engines/text/brackets.ts'
import { toCasText } from '../../../engines/text/cas-text.ts'
import type { DefinedNames } from '../../../engines/text/defined-names.ts'
import { latexToEngineText } from '../../../engines/text/engine-text.ts'
import { namesIn, withDefinitions } from '../../../engines/text/hand-over.ts'
import { capitalized } from '../../../engines/text/wording.ts'
import { FormulaError } from '../../../engines/tree/formula-error.ts'
import { guessTexts, settleAmount, settleText, wholeNumeral } from '../../../engines/tree/number-marks.ts'
import { plainNumeral } from '../../../engines/tree/plain-numeral.ts'
import type { Takes } from '../../../engines/tree/token.ts'
import { readBound, readDegrees } from '../../../engines/typed/numbers.ts'
import { type Option, optionsOf } from '../../../kit/frames/controls.ts'

export interface OperationField<Value = unknown> {
  label: string
  /** The example that it begins with, or the choice. */
  value: string
  /** It may stay empty: this holds then. */
  unless?: {
    /** In words: «la que hay». */
    is: string
    /** By the engine texts of the fields before it. */
    found(texts: Readonly<Record<string, string>>): string
  }
  /** A letter that may stay empty: then it is the one that the algebra engine takes for the variable of this request. */
  variableOf?: { request: CasRequest; formulas: readonly string[] }
  /** Nobody is asked for it. */
  isHidden?: true
  /** It is asked for only while this holds, by what stands in the other fields. */
  when?(typed: Record<string, string>): boolean
  /** Numbers or matrices: a letter stands for the value that it has. */
  isGiven?: true
  /** Of a list of choices. */
  options?: Option[]
  /** The items that it takes where its example does not tell, by what stands in the other fields. */
  takes?(typed: Record<string, string>): Takes
  /** It takes whole numbers or money: there the one mark of 12.000 parts thousands. */
  thousands?: 'whole' | 'money'
  /** Its number is taken in hundredths, with a % or without. */
  isPercentage?: true
  /** It holds signs that are no formula: 0.1(6), ff, °F. */
  isNumeral?: true
  /** It holds a number with its unit. */
  isAmount?: true
  /** Gets engine text, and what the user has defined. */
  read(text: string, own: DefinedNames): Value
}

/** A formula; `parse` reads it, and calls it by these words when it refuses it: "la función". */
export function math(label: string, value: string): OperationField<string>
export function math<Value>(
  label: string,
  value: string,
  parse: (text: string, words: string, own: DefinedNames) => Value,
  words: string,
): OperationField<Value>
export function math(
  label: string,
  value: string,
  parse = (text: string, _: string, __: DefinedNames): unknown => text,
  words = '',
): OperationField {
  return { label, value, read: (text, own) => parse(text, words, own) }
}

/** For numbers, or a matrix: there a letter stands for its value. */
export function given(label: string, value: string): OperationField<string>
export function given<Value>(
  label: string,
  value: string,
  parse: (text: string, words: string, own: DefinedNames) => Value,
  words: string,
): OperationField<Value>
export function given(...parts: [string, string]): OperationField {
  return { ...math(...parts), isGiven: true }
}

/** A list of choices; the first one is chosen unless `value` names another. */
export function choice<Id extends string>(
  label: string,
  labels: Record<Id, string> | Option<Id>[],
  value?: NoInfer<Id>,
): OperationField<Id> {
  const options = Array.isArray(labels) ? labels : optionsOf(labels)
  return { label, options, value: value ?? options[0]![0], read: (id) => id as Id }
}

/** Equations between commas: in 0,5x+y=2,x-2y=1 the first comma is decimal. */
export const takesEquations = (): Takes => (items) =>
  items.every((item) => item.some(({ text }) => text === '='))

/** The letter that the formulas in these fields are about, as in a typed line with this request, unless another is written. */
export const letterOf = (request: CasRequest, ...formulas: string[]): OperationField<string> => ({
  ...math('Variable', '', parseVariable, 'la variable'),
  unless: {
    is: 'la que hay',
    found: (texts) => onlyLetter(...formulas.map((key) => texts[key]!)) || 'x',
  },
  variableOf: { request, formulas },
})

/** It may stay empty: then `usual` holds. */
export const orUsual = <Value>(field: OperationField<Value>, usual: string) => ({
  ...field,
  unless: { is: usual, found: () => usual },
})

/** For one whole number, or several. */
export const whole = <Value>(field: OperationField<Value>) => ({ ...field, thousands: 'whole' as const })

export const money = <Value>(field: OperationField<Value>) => ({ ...field, thousands: 'money' as const })

export const percentage = <Value>(field: OperationField<Value>) => ({ ...field, isPercentage: true as const })

/**
 * What a field holds, as engine text, and as a formula that reads the same wherever it is put. One whose example has
 * several items takes a list: there 2,4 are two.
 */
export function readField(
  key: string,
  { value, options, takes, thousands, isPercentage, isNumeral }: OperationField,
  typed: Record<string, string>,
  own: DefinedNames = [],
): { text: string; latex: string } {
  let latex = typed[key]!
  if (options) return { text: latex, latex }
  const line = takes?.(typed) ?? (isList(value) ? 'list' : 'one')
  if (isPercentage) latex = latex.replace(/(?:\\[,;: ])*\\%$/, '')
  if (thousands === 'money') latex = settleAmount(latex).text
  if (line !== 'one') latex = partAtBlanks(latex, line)
  else if (thousands === 'whole') latex = wholeNumeral(latex)
  const text = isNumeral ? digitsOf(latex) : latexToEngineText(latex, { line, own })
  return { text, latex: line === 'one' && latex.includes(',') ? withPoints(latex, text, own) : latex }
}

/** What a field holds with their values in the place of its letters, and the numbers that these are. */
export function withGivenValues(
  text: string,
  { thousands }: Pick<OperationField, 'thousands'>,
  own: readonly CasDefinition[],
) {
  const names = namesIn(text)
  // A value of 1.234 is none of 1234, also in a field for whole numbers.
  const values = own.map(({ body, ...one }) => ({ ...one, body: body.replace(/\.\d{3}(?!\d)/g, '$&0') }))
  const letters = own.filter(({ name, params }) => names.has(name) && !params.length)
  // (3) alone is 3.
  const alone = /(?<=^|[[{(,;]\s*)\((-?[\d.]+|\[.*\])\)(?=\s*(?:$|[\]}),;]))/g
  return {
    text: withDefinitions(text, thousands ? values : own).replace(alone, '$1'),
    told: letters.filter(({ body }) => !body.startsWith('[')).map(({ name, body }) => [name, body] as const),
  }
}

const isList = (example: string) => /(?<!\\),/.test(example)

/** The signs of a numeral, whatever holds them: ff, 0.1(6) or with a bar over the 6. */
const digitsOf = (latex: string) =>
  latex
    .replace(/\\overline\s*\{?(\d+)\}?/g, '($1)')
    .replace(/\\(?:left|right|mathrm|operatorname|[,;: ])|[{}\s]/g, '')
    .replace(',', '.')

/** Decimal points read the same inside any bracket. Where a comma parts items, it stays. */
function withPoints(latex: string, text: string, own: DefinedNames): string {
  const pointed = latex.replace(/\d[\d.]*,\d+/g, (numeral) => plainNumeral(numeral) ?? numeral)
  return latexToEngineText(pointed, { line: 'one', own }) === text ? pointed : latex
}

/** What is typed, its numerals read by those of the whole form, and what to tell of each field. */
export function settleForm(fields: Record<string, OperationField>, typed: Record<string, string>) {
  const settled = { ...typed }
  const doubts: Record<string, string[]> = {}
  const isValue = ([key, { options, value }]: [string, OperationField]) =>
    !options && !isList(value) && typed[key] !== value
  const values = Object.entries(fields).filter(isValue)
  const written = values.map(([key]) => typed[key]!)
  for (const [key, { thousands }] of values) {
    const latex = typed[key]!
    const { text, guesses } = thousands ? settleAmount(latex) : settleText(latex, written)
    if (!thousands) settled[key] = text
    if (thousands !== 'whole') doubts[key] = guessTexts(guesses)
  }
  return { typed: settled, doubts }
}

/** 7,5 6 8,25 are three numbers where several are taken; 12 000 is one. */
function partAtBlanks(latex: string, takes: Takes): string {
  if (!BLANK_LIST.test(latex)) return latex
  const items = latex.split(BLANKS)
  return Array.isArray(takes) && !takes.includes(items.length) ? latex : items.join(';')
}

const BLANKS = /(?:\\[,;: ]|\s)+(?=[-\\\d])/
const NUMBER = String.raw`-?(?:(?!0\d)\d(?:[\d.,]*\d)?|\\frac(?:\{\d+\}|\d){2})`
const BLANK_LIST = new RegExp(
  String.raw`^(?:\\left)?(?:\\[a-z]+ ?|\\?[([{])?${NUMBER}(?:(?:\\[,;: ]|\s)+${NUMBER})+(?:\\right)?(?:\\[a-z]+|\\?[)\]}])?$`,
)

/*
 * The readers take the engine text of a field, and the words by which a refusal calls it: "la matriz A". A fraction
 * arrives as (7)/(3), a point as [1,2], a set as {1,2}.
 */

/** An expression for the algebra engine. */
export function parseExpression(text: string, label: string, own: DefinedNames): string {
  const written = withoutOuterBlanks(text)
  if (!written) throw new FormulaError(`Escribe ${label}.`)
  if (/[=<>]/.test(written)) {
    throw new FormulaError(`En ${label} no va ningún signo =, < ni >: escribe solo la expresión.`)
  }
  return toCasText(written, { own })
}

/** A name that stands for a variable. */
export function parseVariable(text: string, label: string): string {
  const name = text.trim()
  if (/^[A-Za-z]\w*$/.test(name) && !['e', 'i', 'pi'].includes(name)) return name
  throw new FormulaError(`Escribe una letra en ${label}, como x o t.`)
}

export function parseNumberList(text: string, label = 'la lista'): number[] {
  const inside = withoutBrackets(text)
  if (!inside) throw new FormulaError(`Escribe ${label}: {1, 2, 3}.`)
  return listItems(inside).map((item) => {
    const value = numberValue(item)
    if (!Number.isFinite(value)) throw new FormulaError(`En ${label}, «${plain(item)}» no es un número.`)
    return value
  })
}

export function parseSingleNumber(text: string, label: string): number {
  const values = text.trim() ? parseNumberList(text, label) : []
  if (values.length !== 1) throw new FormulaError(`Escribe un solo número en ${label}.`)
  return values[0]!
}

/** An angle in degrees: `30`, `30°`, `45°30′15″`. */
export function parseDegrees(text: string, label: string): number {
  const value = readDegrees(text.replace(/'\s*\*/g, "'"))
  return value ?? parseSingleNumber(text, label)
}

export function parsePositiveNumber(text: string, label: string): number {
  const value = parseSingleNumber(text, label)
  if (!(value > 0)) throw new FormulaError(`${capitalized(label)} debe ser positivo.`)
  return value
}

export function parseInteger(text: string, label: string): bigint {
  const written = withoutBrackets(text, '(')
  const digits = plainNumeral(wholeNumeral(written)) ?? written
  if (!/^-?\d+$/.test(digits)) throw new FormulaError(`${capitalized(label)} debe ser un número entero.`)
  return BigInt(digits)
}

export function parsePoint(text: string, label: string): [x: number, y: number] {
  const values = text.trim() ? parseNumberList(text, label) : []
  if (values.length !== 2) throw new FormulaError(`Escribe ${label} como (x, y).`)
  return [values[0]!, values[1]!]
}

/** The rows of a matrix, its entries as text for the algebra engine. */
export function parseMatrixText(text: string, label: string, own: DefinedNames): string[][] {
  const written = text.trim()
  if (!written) {
    throw new FormulaError(`Escribe ${label}: [[1,2],[3,4]] o con la plantilla de matriz.`)
  }
  const inside = withoutBrackets(written, '[')
  const rows = written.startsWith('[[')
    ? splitTopLevel(inside).map((row) => splitTopLevel(withoutBrackets(row, '[')))
    : splitTopLevel(inside, ';').map((row) => splitTopLevel(row))
  const columns = rows[0]?.length
  if (!columns) throw new FormulaError(`${capitalized(label)} está vacía.`)
  if (rows.some((row) => row.length !== columns)) {
    throw new FormulaError(`Todas las filas de ${label} deben tener el mismo número de columnas.`)
  }
  return rows.map((row) => row.map((entry) => parseExpression(entry, `una entrada de ${label}`, own)))
}

export const matrixText = (rows: string[][]) => `[${rows.map((row) => `[${row.join(',')}]`).join(',')}]`

/** An integer, a decimal or a fraction, exactly. */
export function parseRational(text: string, label = 'el número'): ExactFraction {
  const fractions = text.replace(/(\d*)\.(\d+)|(\d+)\./g, (_, whole = '', decimals = '', alone = '') =>
    alone ? alone : `(${whole}${decimals}/${10n ** BigInt(decimals.length)})`,
  )
  try {
    const { num, den } = evaluateExactly(fractions, calculatorReading())
    return new ExactFraction(num, den)
  } catch (error) {
    if (!(error instanceof CombinatoricsError)) throw error
    if (error instanceof DivisionByZero) throw new FormulaError('El denominador no puede ser 0.')
    throw new FormulaError(`Escribe ${label} como entero, decimal o fracción.`)
  }
}

/** The items of a list, between commas or semicolons. An empty place between two of them is an empty item. */
export function listItems(text: string): string[] {
  const items: string[] = []
  let depth = 0
  let start = 0
  for (let i = 0; i <= text.length; i++) {
    const char = text[i]
    if (char === undefined || (depth === 0 && (char === ',' || char === ';'))) {
      items.push(text.slice(start, i).trim())
      start = i + 1
    } else if ('([{'.includes(char)) depth++
    else if (')]}'.includes(char)) depth--
  }
  return items
}

/** The text without the brackets around the whole of it, if there are any: (1)/(2) keeps its own. */
export function withoutBrackets(text: string, kinds = '([{'): string {
  const written = text.trim()
  if (!written || !kinds.includes(written[0]!)) return written
  for (let i = 0, depth = 0; i < written.length; i++) {
    if ('([{'.includes(written[i]!)) depth++
    else if (')]}'.includes(written[i]!) && --depth === 0) {
      return i === written.length - 1 ? written.slice(1, -1).trim() : written
    }
  }
  return written
}

/** 3, -(7)/(3) or sqrt(2)/2 as a double; NaN for what has no value of its own. */
export const numberValue = (text: string): number => readBound(text) ?? Number.NaN

const withoutOuterBlanks = (text: string) => text.replace(/\s+/g, ' ').trim()

/** (1)/(2) as the student wrote it. */
const plain = (text: string) => text.replace(/\((-?[\w.]+)\)(?=\/|$)/g, '$1')
