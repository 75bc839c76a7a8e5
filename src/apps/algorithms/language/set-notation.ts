import { fail } from './errors.ts'
import { splitOutside, splitRange, topLevel, wordPattern } from './scanning.ts'

export interface SetSign {
  sign: string
  /** The function that a formula with this sign is read as. */
  name: string
  latex: string
  /** 1 for relations; ∩ binds tightest. */
  precedence: 1 | 2 | 3
  python: string
}

const rows: [string, string, string, SetSign['precedence'], string][] = [
  ['∩', 'tvInter', '\\cap', 3, '&'],
  ['∪', 'tvUnion', '\\cup', 2, '|'],
  ['∖', 'tvMinus', '\\setminus', 2, '-'],
  ['△', 'tvSym', '\\triangle', 2, '^'],
  ['∈', 'tvIn', '\\in', 1, 'in'],
  ['∉', 'tvNotin', '\\notin', 1, 'not in'],
  ['⊂', 'tvProperSubset', '\\subset', 1, '<'],
  ['⊆', 'tvSubset', '\\subseteq', 1, '<='],
  ['⊃', 'tvProperSuperset', '\\supset', 1, '>'],
  ['⊇', 'tvSuperset', '\\supseteq', 1, '>='],
  ['⊈', 'tvNsubset', '\\nsubseteq', 1, '<='],
]

/** The operators and relations of sets, by the name of their function. */
export const SET_SIGNS: ReadonlyMap<string, SetSign> = new Map(
  rows.map(([sign, name, latex, precedence, python]) => [name, { sign, name, latex, precedence, python }]),
)

export const SET_FUNCTIONS = ['tvSet', 'tvSetRange', ...SET_SIGNS.keys()]

const signsOf = (level: number) =>
  rows.flatMap(([sign, , , precedence]) => (precedence === level ? sign : [])).join('')
const anySign = new RegExp(`[${rows.map(([sign]) => sign).join('')}]`)
/** What ends a comparison or an operand of sets. */
const boundary = new RegExp(`${wordPattern('and|or|xor|not')}|[,?:]|[<>=!]=|[<>=≤≥≠]`, 'u')

/** Writes set literals, operators and relations as calls. The text holds no quotes. */
export function rewriteSetExpression(text: string): string {
  const written = text.replaceAll('\\', '∖').replaceAll('∆', '△').replaceAll('∅', '{}')
  if (!/[{}]/.test(written) && !anySign.test(written)) return written
  if (written.split('{').length !== written.split('}').length)
    fail('Las llaves «{ }» de un conjunto están mal emparejadas.')
  return rewrite(
    written.replace(/\|([^|]*)\|/g, (bars, inside) => (anySign.test(inside) ? ` abs(${inside})` : bars)),
  )
}

function rewrite(text: string): string {
  const flat = rewriteGroups(text)
  const boundaries = topLevel(flat).match(new RegExp(boundary, 'gu')) ?? []
  return splitOutside(flat, boundary)
    .map((piece, k) => asCalls(piece, 1) + (boundaries[k] ?? ''))
    .join('')
}

function rewriteGroups(text: string): string {
  let result = ''
  let copied = 0
  for (const { 0: group, index } of topLevel(text).matchAll(/[([{]░*[)\]}]/g)) {
    const inside = text.slice(index + 1, index + group.length - 1)
    const range = splitRange(inside)
    result += text.slice(copied, index)
    if (group[0] !== '{') result += group[0] + rewrite(inside) + group.at(-1)
    else result += range ? ` tvSetRange(${range.map(rewrite).join(',')})` : ` tvSet(${rewrite(inside)})`
    copied = index + group.length
  }
  return result + text.slice(copied)
}

function asCalls(text: string, level: number): string {
  if (level > 3) return text
  const pattern = new RegExp(`[${signsOf(level)}]`, 'g')
  const signs = topLevel(text).match(pattern) ?? []
  if (level === 1 && signs.length > 1) {
    fail(
      'Escribe una sola relación de conjuntos (∈, ∉, ⊂…) en cada comparación; para unir varias usa ∧: x ∈ A ∧ x ∉ B.',
    )
  }
  return splitOutside(text, pattern)
    .map((operand) => asCalls(operand, level + 1))
    .reduce((left, right, k) => {
      const [sign, name] = rows.find((row) => row[0] === signs[k - 1])!
      if (!left.trim() || !right.trim())
        fail(`Falta un valor ${left.trim() ? 'después' : 'antes'} de «${sign}».`)
      return ` ${name}(${left},${right}) `
    })
}
