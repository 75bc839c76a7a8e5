import { splitTopLevel, withLastBrackets } from '../../../engines/text/brackets.ts'
import { splitItems } from '../../../engines/text/items.ts'
import { readVectorEquation, readVectorSum, withoutLabel } from '../../../engines/text/vector-lines.ts'
import { settleParts } from '../../../engines/tree/one-writer.ts'
import { substitute, type Tree, ungrouped, withParts } from '../../../engines/tree/tree.ts'
import { writeText } from '../../../engines/tree/write-text.ts'
import { readConstant } from './formula.ts'
import { collectNames, formula, normalizeGraphText } from './line.ts'
import { parseRangeSuffix } from './range-suffix.ts'

/**
 * A typed line as the list takes it: with its last brackets, without the name in `r: y = 2x`, `A(1; 2)` as
 * `A = (1; 2)`, `x ∈ [0, 2]` as a range, and a line that is written with vectors, `(x, y) = (1, 2) + t(3, 4)`, as y against x
 * or as a curve in t.
 */
export function asListed(typed: string): string {
  const line = withRange(withTheta(withoutLabel(withLastBrackets(typed.trim()))))
  try {
    return (line.length < 300 && written(line)) || line
  } catch {
    // What is wrong with it is said when it is read.
    return line
  }
}

/** The points of `A(0, 0), B(4, 0)` and `A(0, 0) B(4, 0)`, which are a line each; none where one thing is no point. */
export function pointsOf(typed: string): string[] {
  const { text } = settleParts(typed)
  const items = splitItems(text.replace(/\)(?=\s*\p{Lu}\d*\s*=?\s*\()|\)\s+(?:y\s+)?(?=[\p{Lu}(])/gu, '), '))
  const arePoints = items.every((item) => /^(?:\p{Lu}\d*\s*=?\s*)?\([^()=]*[,;][^()=]*\)$/u.test(item))
  return items.length > 1 && arePoints ? items : []
}

/** Formulas that were pasted together, `x + 1; x - 2`, are a line each; numbers are no curves, and a range belongs to its own. */
export function linesOf(typed: string): string[] {
  const lines = splitTopLevel(settleParts(typed).text, ';').filter((line) => line.trim())
  return lines.length > 1 && /\p{L}/u.test(typed) && !/[<>≤≥∈]/.test(typed) ? lines : []
}

/** The polar curve `r = 1 + cos φ` as `r = 1 + cos θ`. */
const withTheta = (line: string) =>
  /^r *(?:\( *[φϕ] *\) *)?=/.test(line) && !/θ|theta|(?<!\p{L})t(?!\p{L})/u.test(line)
    ? line.replace(/[φϕ]/g, 'θ')
    : line

/** `x², x ∈ [0, 2]` as `x², 0 <= x <= 2`. */
function withRange(line: string): string {
  const [whole, variable, open, interval = '', close] =
    /[\s,;]*(?:\b(?:con|para|si)\s+)?([xtθ])\s*∈\s*([[(\]])(.+)([)[\]])$/u.exec(line) ?? []
  const [from, to, ...more] = splitItems(interval)
  if (!whole || !to || more.length) return line
  const [after, before] = [open === '[' ? '<=' : '<', close === ']' ? '<=' : '<']
  return `${line.slice(0, -whole.length)}, ${from} ${after} ${variable} ${before} ${to}`
}

/** Throws for what has three coordinates, or is a function of two variables: another app draws it. */
export function refuseSpace(typed: string) {
  if (/^\s*\p{L}\s*\(\s*x\s*[,;]\s*y\s*\)\s*=/u.test(typed)) {
    throw new Error(
      'Una función de dos variables se dibuja en Gráficas 3D. Aquí, una curva de nivel: x^2 + y^2 = 4.',
    )
  }
  const place = typed.replace(
    /^\s*\p{L}\d*\s*(?:(?:\(\s*t\s*\)\s*)?[=:≡]\s*(?=\()|(?<=\p{Lu}\d*\s*)(?=\())/u,
    '',
  )
  if (readVectorEquation(typed, ['x', 'y', 'z']) || readVectorSum(place)?.coordinates.length === 3) {
    throw new Error('Con tres coordenadas se dibuja en Gráficas 3D. Aquí un punto lleva dos: (1; 2).')
  }
}

/** Nothing for a line of any other kind. */
function written(line: string): string | undefined {
  const [, name, place] = /^([A-Z]\d*) *(\([^()=]*[,;][^()=]*\))$/.exec(line) ?? []
  if (name) return `${name} = ${place}`
  const [x, y, range] = splitItems(line)
  const pair = range && readVectorEquation(`${x}; ${y}`, ['x', 'y'])
  if (pair && parseRangeSuffix(`${pair}, ${range}`).min) return `${pair}, ${range}`
  const { base, min, max } = parseRangeSuffix(line)
  const named = /^[a-w] *[=:≡] *(\(.*)$/s.exec(base)?.[1]
  const equation = readVectorEquation(base, ['x', 'y'])
  const sum = readVectorSum(equation ?? named ?? base)
  if (sum?.coordinates.length !== 2) return
  if (!equation && sum.count < 2) return

  // In x = 1 + 2λ, y = 3 − λ no letter stands before a vector, and it is λ that runs.
  const isGeneral = equation && sum.factors === '1'
  const letters = collectNames(normalizeGraphText(isGeneral ? sum.coordinates.join('+') : sum.factors))
  const running =
    ['t', 'lambda', 'mu', ...(isGeneral ? [] : letters)].find((name) => letters.has(name)) ?? 't'
  const coordinates = sum.coordinates.map((text) =>
    substitute(plain(normalizeGraphText(text)), { [running]: T }),
  )
  const curve = `(${coordinates.map((tree) => writeText(tree)).join(', ')})`
  if (min) return `${curve}, ${min} <= t <= ${max}`
  const [p, q, r] = ['0', '1', '2'].map((t) =>
    coordinates.map((tree) => readConstant(substitute(tree, { t: formula(t) }))),
  )
  const [dx, dy] = [0, 1].map((k) => q![k]! - p![k]!) as [number, number]
  const isStraight = [dx, dy].every((step, k) => Math.abs(r![k]! - q![k]! - step) <= 1e-12 * Math.abs(r![k]!))
  if (!isStraight || !(dx || dy)) return curve
  return dx ? `y = ${p![1]} + (${dy})(x - (${p![0]}))/(${dx})` : `x = ${p![0]}`
}

/** Without the brackets that are in the text only because others stand around them. */
const plain = (tree: Tree): Tree => withParts(ungrouped(tree), plain)

const T: Tree = { kind: 'name', name: 't' }
