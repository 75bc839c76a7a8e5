import { greekNames } from '../tree/names.ts'
import type { Takes } from '../tree/token.ts'
import { cutAt, placesOutside } from './brackets.ts'

/** A counting notation such as C_{5,2}: its name, its items, and where it stands. */
export interface NotationMatch {
  name: string
  args: string[]
  /** The superscript of P_n^{a,b,…}, else null. */
  sup: string | null
  start: number
  /** The index after the last script. */
  end: number
}

/** How many subscript items each notation takes. */
const ITEMS: Record<string, number[]> = { CR: [2], VR: [2], PC: [1], C: [2], V: [2], P: [1, 2] }

const WRAPPED =
  /\\(?:operatorname\*?|mathrm|mathit|text|textrm|textit|mathsf)\s*\{\s*(?:\\(?:mathrm|mathit|text|textrm)\s*\{\s*(CR|VR|PC|C|V|P)\s*\}|(CR|VR|PC|C|V|P))\s*\}/y
const BARE = /(CR|VR|PC|C|V|P)/y
const DEFINED = /^\s*(?::=|\\(?:coloneqq?|colonequals)(?![A-Za-z]))/

const greekCommands = new Set(greekNames.values())
let userNames = new Set<string>()
let userFunctions: Record<string, Takes> = {}

/** Tells the names that the user has defined, so that C_1 or f are read as theirs. */
export function setUserFunctionNames(names: Iterable<string>): void {
  const heads = [...names].map((name) => /^([^(]+)(?:\((.*)\))?$/.exec(name.trim()) ?? [name, name])
  userNames = new Set(heads.map(([, name]) => name!.trim()))
  userFunctions = Object.fromEntries(
    heads.flatMap(([, name, params]) => (params === undefined ? [] : [[name, [params.split(',').length]]])),
  )
}

/** What the user has defined, for a reader of lines: f(2,5) has one value where f takes one. */
export const ownNames = () => ({
  names: [...userNames].filter((name) => !Object.hasOwn(userFunctions, name)),
  functions: userFunctions,
})

export function isUserName(name: string): boolean {
  return userNames.has(name)
}

/** Whether a name before a parenthesis is called; a small letter is a factor. */
export const isCallName = (name: string): boolean => name.length > 1 || /[A-Z]/.test(name) || isUserName(name)

/** The counting notation whose name starts at `index`, or null. */
export function matchNotationAt(latex: string, index: number): NotationMatch | null {
  WRAPPED.lastIndex = index
  let found = WRAPPED.exec(latex)
  if (!found) {
    // Inside a command's name, as the P of \Psi, there is none.
    if (/\\[A-Za-z]*$/.test(latex.slice(Math.max(0, index - 40), index))) return null
    BARE.lastIndex = index
    found = BARE.exec(latex)
  }
  if (!found) return null
  const name = found[1] ?? found[2]!
  const scripts: { _?: string; '^'?: string } = {}
  let end = index + found[0].length
  for (let sign = scriptSign(latex, end); sign; sign = scriptSign(latex, end)) {
    const [mark, after] = sign
    const argument = scriptArgument(latex, after)
    if (!argument || scripts[mark] !== undefined || (mark === '^' && name !== 'P')) break
    scripts[mark] = argument[0]
    end = argument[1]
  }
  if (scripts._ === undefined) return null
  const args = splitTopLevelCommas(scripts._)
  const sup = scripts['^'] ?? null
  if (args.includes('') || !ITEMS[name]!.includes(args.length) || (sup !== null && args.length !== 1))
    return null
  if (args.length === 1) {
    const item = args[0]!.replace(/[\s{}]/g, '')
    if (userNames.has(`${name}_${item}`) || (sup === null && /^[A-Za-z]{2,}$/.test(item))) return null
  }
  return DEFINED.test(latex.slice(end, end + 40)) ? null : { name, args, sup, start: index, end }
}

/** Every counting notation of a text, from left to right. */
export function findNotations(latex: string): NotationMatch[] {
  const found: NotationMatch[] = []
  for (let i = 0; i < latex.length; i++) {
    const match = '\\CVP'.includes(latex[i]!) ? matchNotationAt(latex, i) : null
    if (!match) continue
    found.push(match)
    i = match.end - 1
  }
  return found
}

/** Writes the counting notations as calls: 3C_{5,2} is 3·C(5, 2), and P_5^{2,3} is PR(5, 2, 3). */
export function rewriteNotations(latex: string): string {
  let written = ''
  let from = 0
  for (const { name, args, sup, start, end } of findNotations(latex)) {
    const before = latex.slice(from, start)
    const items = [...args, ...(sup === null ? [] : splitTopLevelCommas(sup))].map(rewriteNotations)
    const product = endsWithOperand(before || written) ? '\\cdot ' : ''
    written += `${before}${product}\\operatorname{${sup === null ? name : 'PR'}}\\left(${items.join(',')}\\right)`
    from = end
  }
  return written + latex.slice(from)
}

/** Writes transforms such as \mathcal{L}\left\{f\right\} as calls of laplace, ilaplace, fourier and ztrans. */
export function rewriteTransforms(latex: string): string {
  const head =
    /\\mathcal\s*\{?\s*([LFZ])\s*\}?\s*(\^\s*(?:\{\s*[-−]\s*1\s*\}|[-−]\s*1))?\s*(?:\\left\s*)?(?:\\\{|\\lbrace(?![A-Za-z]))/g
  const brace = /(?:\\left\s*)?(?:\\\{|\\lbrace(?![A-Za-z]))|(?:\\right\s*)?(?:\\\}|\\rbrace(?![A-Za-z]))/g
  let written = ''
  let from = 0
  for (let match = head.exec(latex); match; match = head.exec(latex)) {
    const [, letter, inverse] = match
    const start = match.index + match[0].length
    if (inverse && letter !== 'L') continue
    let depth = 1
    brace.lastIndex = start
    let closing = brace.exec(latex)
    for (; closing; closing = brace.exec(latex)) {
      depth += /\{|lbrace/.test(closing[0]) ? 1 : -1
      if (depth === 0) break
    }
    if (!closing) continue
    const name = inverse ? 'ilaplace' : { L: 'laplace', F: 'fourier', Z: 'ztrans' }[letter as 'L' | 'F' | 'Z']
    const inside = rewriteTransforms(latex.slice(start, closing.index))
    written += `${latex.slice(from, match.index)}\\operatorname{${name}}\\left(${inside}\\right)`
    from = closing.index + closing[0].length
    head.lastIndex = from
  }
  return written + latex.slice(from)
}

/** The items between commas that stand outside every bracket, trimmed; an empty text is one empty item. */
export function splitTopLevelCommas(latex: string): string[] {
  const braces = latex.replace(/\\([lr])brace(?![A-Za-z])/g, (command, side) =>
    (side === 'l' ? '{' : '}').padEnd(command.length),
  )
  return cutAt(latex, placesOutside(braces, ','))
}

/** The content of the brace group that starts at `index`, blanks skipped, and the index after it; null without one. */
export function readBraceGroup(text: string, index: number): [string, number] | null {
  let start = index
  while (/\s/.test(text[start] ?? '')) start++
  if (text[start] !== '{') return null
  for (let i = start, depth = 0; i < text.length; i++) {
    if (text[i] === '\\') i++
    else if (text[i] === '{') depth++
    else if (text[i] === '}' && --depth === 0) return [text.slice(start + 1, i), i + 1]
  }
  return null
}

/** The items of a set written with braces, \{a, b\}; null when the text is no set. */
export function parseBraceList(text: string): string[] | null {
  const set = /^(?:\\left\s*)?(?:\\\{|\\lbrace(?![A-Za-z]))(.*?)(?:\\right\s*)?(?:\\\}|\\rbrace)$/s.exec(
    text.trim(),
  )
  if (!set) return null
  const inside = set[1]!.replace(/\\(?:left|right)(?![A-Za-z])/g, '')
  let depth = 0
  for (const brace of inside.replace(/\\lbrace(?![A-Za-z])/g, '{').replace(/\\rbrace(?![A-Za-z])/g, '}')) {
    if (brace === '{') depth++
    else if (brace === '}' && --depth < 0) return null
  }
  return depth ? null : splitTopLevelCommas(inside).filter((item) => item)
}

function scriptSign(latex: string, index: number): ['_' | '^', number] | null {
  const sign = /^\s*([_^])/.exec(latex.slice(index, index + 20))
  return sign && [sign[1] as '_' | '^', index + sign[0].length]
}

function scriptArgument(latex: string, index: number): [string, number] | null {
  const single = /^\s*([A-Za-z0-9])/.exec(latex.slice(index, index + 20))
  return single ? [single[1]!, index + single[0].length] : readBraceGroup(latex, index)
}

/** 2\times C_{5,2} has its sign already: a command at the end is an operand only when it is a letter. */
function endsWithOperand(before: string): boolean {
  const text = before.trimEnd()
  const command = /\\(?:var)?([A-Za-z]+)$/.exec(text)?.[1]
  if (command) return greekCommands.has(command)
  return /[A-Za-z0-9)}\]!.]$/.test(text)
}
