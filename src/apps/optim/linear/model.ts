/** A linear or integer programme, and the little language in which it is typed. */

import { type ExactFraction, fractionOne, fractionZero } from '../../../engines/exact/fraction.ts'
import { guessTexts, settleText } from '../../../engines/tree/number-marks.ts'
import { groupsWith } from '../../../engines/tree/plain-numeral.ts'
import { NAME, parseLinearExpression } from './expression.ts'
import { formatLpValue } from './values.ts'

export type Sense = 'max' | 'min'
export type Relation = '<=' | '>=' | '='
/**
 * A name with no sign condition counts as pos, that is ≥ 0. Pos is also what binary variables get.
 */
export type Sign = 'pos' | 'neg' | 'free'

/**
 * The variables stand on the left and the constant on the right. `b` may be negative here, because
 * buildStandardForm is what turns such rows round.
 */
export interface LpConstraint {
  a: ExactFraction[]
  op: Relation
  b: ExactFraction
  label: string
}

/**
 * `vars`, `c`, `sign`, `integer` and the `a` of each constraint run in parallel: index j means the
 * same variable in all of them. The simplex does not read `integer`, so on its own it solves the
 * model without that demand.
 */
export interface LpModel {
  sense: Sense
  objName: string
  vars: string[]
  c: ExactFraction[]
  cons: LpConstraint[]
  sign: Sign[]
  integer: boolean[]
}

export const RELATION_SIGNS = { '<=': '≤', '>=': '≥', '=': '=' } as const
export const OPPOSITE = { '<=': '>=', '>=': '<=', '=': '=' } as const

/** Throws what is wrong, in Spanish. `warnings` tell of what was read otherwise than its writer may think. */
export function parseLpModel(text: string): LpModel & { warnings: string[] } {
  const settled = settleText(text, [text], { tellsAll: true })
  // The order matters. Subscripts come first, so that x_1 and x₁ both become x1, and digit groups
  // are joined before the text is cut into statements. Blank pieces go last, so that the objective
  // is at index 0.
  const lines = settled.text
    .replace(/_?([₀-₉\d])/g, (_, digit: string) => digit.normalize('NFKC'))
    .replaceAll('⩽', '≤')
    .replaceAll('⩾', '≥')
    .replace(GROUPED, (number) => number.replace(/\D/g, ''))
    .split(/[\n;]/)
    .map((piece) =>
      piece
        .replace(/#.*/, '')
        .replace(/(\d)\s*%/g, '$1/100')
        // As the end of a phrase.
        .replace(/[,.]\s*$/, '')
        .trim(),
    )
    .flatMap(statementsIn)
    .filter(Boolean)
  if (!lines.length) throw new Error('Escribe el modelo: «max z = 3x + 5y» y una restricción por línea.')
  const [, keyword, objName = 'z', goal] = OBJECTIVE.exec(lines[0]!) ?? []
  if (!keyword) throw new Error('La primera línea debe empezar por «max» o «min», p. ej. «max z = 3x + 5y».')
  const objective = parseLinearExpression(goal!)
  const { named, declared, written } = readLines(lines)
  // Variables of the objective come first, then the others in the order they are named. With «max
  // z = 3x + 5y» and «w + y <= 4» the order is x, y, w.
  const vars = [...new Set([...objective.terms.keys(), ...named])]
  for (const line of lines) {
    // In «x + y <= 40 horas» the unit would be read as a variable. It is refused when the
    // objective lacks it and `named` holds it just once, from this line alone, which is why
    // `named` keeps duplicates.
    const [amount, unit] = AMOUNT_WITH_UNIT.exec(line) ?? []
    if (!amount || objective.terms.has(unit!) || named.filter((name) => name === unit).length > 1) continue
    throw new Error(`«${amount}»: escribe solo el número, sin unidad (${unit} no aparece en nada más).`)
  }
  const { pos, neg, free, binary, integer } = declared

  // x ≤ 0 tells the sign of x, unless x is known to be ≥ 0: then both hold.
  const rows = written.filter(({ nonPositive: name }) => !name || pos.has(name) || binary.has(name))
  // Each binary variable adds a row x ≤ 1 to `cons`, so it counts towards the limit. Sign
  // conditions do not count: a model with nothing but x ≥ 0 has no constraints.
  const count = rows.length + binary.size
  if (!count) throw new Error('El modelo no tiene restricciones.')
  if (vars.length > MOST.variables || count > MOST.constraints) {
    throw new Error(`Como mucho ${MOST.variables} variables y ${MOST.constraints} restricciones.`)
  }
  const spread = (terms: Map<string, ExactFraction>) => vars.map((name) => terms.get(name) ?? fractionZero)
  function signOf(name: string): Sign {
    // The order settles conflicting declarations: binary wins over free, and free over a sign. A
    // variable declared both ≥ 0 and ≤ 0 is pos, and its row x ≤ 0 was kept above to hold it at 0.
    if (binary.has(name)) return 'pos'
    return free.has(name) ? 'free' : neg.has(name) && !pos.has(name) ? 'neg' : 'pos'
  }

  const warnings = vars
    .filter((name) => signOf(name) === 'free' && (pos.has(name) || neg.has(name)))
    .map((name) => `${name} se declaró libre: no se tiene en cuenta su condición de signo.`)
  // A constant does not change which point is best, but the reported z is computed from `c` alone
  // and lacks it.
  if (!objective.k.isZero()) {
    warnings.push(
      `La constante ${formatLpValue(objective.k)} del objetivo no se tiene en cuenta: súmala al valor de ${objName}.`,
    )
  }
  warnings.push(...guessTexts(settled.guesses), ...misreadings(lines.join(' '), vars))

  // The keyword group holds just the stem, max or min with or without an accent, so its last
  // letter decides even for «Maximizar».
  return {
    sense: /x$/i.test(keyword) ? 'max' : 'min',
    objName,
    vars,
    c: spread(objective.terms),
    cons: [
      ...rows.map(({ terms, op, b }, i) => ({ a: spread(terms), op, b, label: `R${i + 1}` })),
      ...[...binary].map((name) => boundOn(vars, name, '<=', fractionOne)),
    ],
    sign: vars.map(signOf),
    integer: vars.map((name) => integer.has(name) || binary.has(name)),
    warnings,
  }
}

/** A constraint on one variable, labelled as it reads. */
export function boundOn(vars: string[], name: string, op: Relation, b: ExactFraction): LpConstraint {
  const a = vars.map((other) => (other === name ? fractionOne : fractionZero))
  return { a, op, b, label: `${name} ${RELATION_SIGNS[op]} ${formatLpValue(b)}` }
}

function* misreadings(text: string, vars: string[]) {
  // In 2e3 the factor is 2 and the name is e3. The lookbehind keeps x2e3 from matching, since
  // there the digit belongs to a name.
  const [power, factor, name] = /(?<![\p{L}\d_])([\d.]+)(e\d+)/iu.exec(text) ?? []
  if (power) yield `«${power}» se lee como ${factor} por la variable ${name}, no como potencia de 10.`
  for (const [at, name] of vars.entries()) {
    if (name.length > 1 && [...name].every((letter) => vars.includes(letter))) {
      yield `«${name}» se lee como una sola variable, no como un producto: en un modelo lineal no los hay.`
    }
    // Looking only at earlier names reports a pair such as X and x once, at the later of the two.
    const twin = vars.slice(0, at).find((other) => other.toLowerCase() === name.toLowerCase())
    if (twin) yield `${twin} y ${name} son variables distintas: se distinguen mayúsculas y minúsculas.`
  }
}

const GROUPED = new RegExp(String.raw`(?<![\p{L}\d_.,])${groupsWith(' \u00a0\u202f')}(?!\d)`, 'gu')

const MOST = { variables: 50, constraints: 60 }

/**
 * A full stop after the keyword is skipped unless a digit follows, so «max .5x» keeps its decimal.
 * In «z(x, y) =» the argument list is passed over. Without a name and =, the rest is the goal.
 */
const OBJECTIVE = new RegExp(
  String.raw`^(m[aá]x|m[ií]n)(?:imi[zc]\p{L}*)?\b(?:\.(?!\d)|\s*:)?\s*(?:(${NAME})\s*(?:\([^()]*\)\s*)?=)?(.*)$`,
  'iu',
)
/** Alone in its line; or before a constraint, where it cannot be the name of a variable. */
const HEADING =
  /^(?:(?:s\s*\.?\s*a\s*\.?|st)\s*(?::|$)|s\.\s*[at]\b\.?\s*:?|(?:sujet[oa]\s+a|subject\s+to)\b\s*:?|restricciones\s*:)\s*/i
/**
 * This has one capturing group, and must keep to that: DECLARATION reads it as group 1, and
 * readLines swaps the groups of NAMES_FIRST by number. A new word that does not begin like the
 * free or binary ones is taken as integer.
 */
const KIND = String.raw`(libres?|free|irrestrict\w*|bin|binary|binari[ao]s?|enter[ao]s?|int|integer)`
const DECLARATION = new RegExp(String.raw`^${KIND}[\s:]+(${NAME}(?:[\s,]+${NAME})*)$`, 'iu')
/** x, y enteras */
const NAMES_FIRST = new RegExp(String.raw`^(${NAME}(?:\s*,\s*${NAME})*)\s+(?:(?:es|son)\s+)?${KIND}$`, 'iu')
/**
 * It needs two names or more. A single x >= 0 goes through readConstraint, which finds the sign
 * condition itself.
 */
const SIGN_LIST = new RegExp(String.raw`^(${NAME}(?:\s*,\s*${NAME})+)\s*(?:>=|≥|=>)\s*0$`, 'u')
/** Not within f(x, y). */
const BETWEEN_STATEMENTS = /,\s+(?![^()]*\))|\s+(?=s\.\s*a\b|sujet[oa]\s+a\b)/i
/** In `x >= 0,y >= 0` and `x >= 0 e y >= 0`. */
const BETWEEN_SIGNS = new RegExp(
  String.raw`(?<=[=≥≤]\s*0)(?:\s*,\s*(?=\p{L})|\s+(?:[ey∧]\s+)?(?=${NAME}\s*[<>=≤≥]))`,
  'u',
)
/** The end of `x + y <= 40 horas`. */
const AMOUNT_WITH_UNIT = new RegExp(String.raw`(?<=\p{L}.*[=≤≥]\s*)[\d.,/]+\s*\(?(?!e\d)(${NAME})\)?$`, 'u')

/** Of a line such as `x + y <= 4, x, y >= 0`. */
function statementsIn(line: string): string[] {
  const statements: string[] = []
  for (const part of line.split(BETWEEN_STATEMENTS)) {
    const last = statements.at(-1)
    // A piece with no relation sign is the start of a list and takes the next piece. Here «x»
    // follows a finished constraint and is pushed, then «y >= 0» joins it as «x, y >= 0». An
    // objective may lack a sign and still be complete.
    if (last === undefined || BETWEEN_SIDES.test(last) || OBJECTIVE.test(last)) statements.push(part)
    else statements.push(`${statements.pop()}, ${part}`)
  }
  return statements.flatMap((statement) => statement.split(BETWEEN_SIGNS))
}

/** What the lines after the objective say. */
function readLines(lines: string[]) {
  const names = () => new Set<string>()
  const declared = { pos: names(), neg: names(), free: names(), binary: names(), integer: names() }
  const named: string[] = []
  const written: (ReturnType<typeof readConstraint> & { nonPositive?: string })[] = []
  function declare(kind: keyof typeof declared, list: string) {
    for (const name of list.split(/[\s,]+/)) {
      named.push(name)
      declared[kind].add(name)
    }
  }
  // Index 0 is the objective and is left out. «x, y enteras» is turned into «enteras x, y», so
  // that one pattern reads both orders. Both halves of a chain keep the same index for error
  // messages, and a lone heading becomes an empty string, skipped below.
  const statements = lines.flatMap((line, at) =>
    at
      ? withoutChain(line.replace(HEADING, '').replace(NAMES_FIRST, '$2 $1')).map(
          (line) => [at, line] as const,
        )
      : [],
  )
  for (const [at, line] of statements) {
    if (!line) continue
    const [, keyword, list] = DECLARATION.exec(line) ?? []
    const nonNegative = SIGN_LIST.exec(line)?.[1]
    if (keyword) {
      declare(
        /^(libre|free|irr)/i.test(keyword) ? 'free' : /^bin/i.test(keyword) ? 'binary' : 'integer',
        list!,
      )
    } else if (nonNegative) declare('pos', nonNegative)
    else {
      const row = readConstraint(line, at + 1)
      named.push(...row.terms.keys())
      // Terms that cancel are still named but do not count here: x + y >= x leaves only y, and so
      // says y ≥ 0.
      const [first, second] = [...row.terms].filter(([, value]) => !value.isZero())
      if (!first) throw new Error(`Línea ${at + 1}: la restricción no tiene variables.`)
      const [name, value] = first
      // One variable against 0 is a sign condition, not a row. Dividing by a negative coefficient
      // turns the relation: −2x <= 0 means x ≥ 0.
      if (second || !row.b.isZero() || row.op === '=') written.push(row)
      else if (row.op === (value.sign() > 0 ? '>=' : '<=')) declared.pos.add(name)
      else {
        declared.neg.add(name)
        // The row is kept as well, because a later line may declare the same variable ≥ 0 or
        // binary. Only when all lines are read can parseLpModel decide whether to drop it.
        written.push({ ...row, nonPositive: name })
      }
    }
  }
  return { named, declared, written }
}

/**
 * The group makes split return the signs too, at the odd places. Two-character signs come first,
 * or <= would be cut at <.
 */
const BETWEEN_SIDES = /(<=|>=|=<|=>|[≤≥=<>])/

/** Undefined for < and >, which no programme has. */
const relationOf = (sign: string): Relation | undefined =>
  /^(?:<=|=<|≤)$/.test(sign) ? '<=' : /^(?:>=|=>|≥)$/.test(sign) ? '>=' : sign === '=' ? '=' : undefined

/** `2 <= x <= 5` says two things. */
function withoutChain(line: string): string[] {
  const [low, first = '', middle, second = '', high, ...more] = line.split(BETWEEN_SIDES)
  const op = relationOf(first)
  // Both signs must point the same way. 2 <= x <= 5 becomes x >= 2 and x <= 5; other chains pass
  // unchanged, and readConstraint refuses them for having more than one sign.
  const isChain = high !== undefined && !more.length && op && op !== '=' && op === relationOf(second)
  return isChain ? [`${middle}${OPPOSITE[op]}${low}`, `${middle}${op}${high}`] : [line]
}

function readConstraint(line: string, number: number) {
  const parts = line.split(BETWEEN_SIDES)
  const op = relationOf(parts[1] ?? '')
  if (parts.length !== 3 || !op) {
    throw new Error(`Línea ${number}: cada restricción necesita un solo ≤, ≥ o = («${line}»).`)
  }
  const [{ terms, k }, right] = [parseLinearExpression(parts[0]!), parseLinearExpression(parts[2]!)]
  // The right side's terms move left and the left side's constant moves right: 3x + 2 <= x + 10
  // gives 2x <= 8.
  for (const [name, value] of right.terms) terms.set(name, (terms.get(name) ?? fractionZero).sub(value))
  return { terms, op, b: right.k.sub(k) }
}
