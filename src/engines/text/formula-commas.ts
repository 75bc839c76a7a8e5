import { FormulaError } from '../tree/formula-error.ts'
import { type CommaRules, type CommaToken, meaningOfCommas } from '../typed/commas.ts'
import { takenByCommand } from './command-bridge.ts'
import { type Formula, type FormulaItem, plainText } from './latex-tree.ts'
import { isCallName } from './notations.ts'

/** Reads the commas of a formula as those of typed text: decimal commas become points, and separators commas. */
export function settleCommas(formula: Formula, rules: CommaRules = {}, before?: '^' | '/'): void {
  const tokens: (CommaToken & { item?: FormulaItem })[] = before ? [{ t: 'op', v: before }] : []
  /** The formulas whose items are tokens of the same text. */
  const levels: Formula[] = []

  function add(items: Formula): void {
    joinLeadingCommas(items)
    levels.push(items)
    let tight = true
    for (const item of items) {
      if (item.kind !== 'blank') addItem(item, tight)
      tight = item.kind !== 'blank'
    }
  }

  function addItem(item: FormulaItem, tight: boolean): void {
    switch (item.kind) {
      case 'number':
      case 'word':
      case 'sign':
        tokens.push({ t: KINDS[item.kind], v: item.text, tight, item })
        return
      case 'fence':
        if (item.open in CLOSERS) {
          tokens.push({ t: 'op', v: item.open, tight })
          add(item.inside)
          tokens.push({ t: 'op', v: CLOSERS[item.open]!, tight: true })
          return
        }
        break
      case 'power':
      case 'mark':
        addItem(item.base, tight)
        tokens.push({ t: 'op', v: item.kind === 'power' ? '^' : item.text, tight: true })
        if (item.kind === 'mark') return
        settleCommas(item.exponent, { ...rules, line: 'one' }, '^')
        tokens.push(closedPart(item.exponent))
        return
      case 'subscript': {
        settleCommas(item.sub)
        const name = item.base.kind === 'word' ? item.base.text : OPAQUE
        tokens.push({ t: 'id', v: name === 'log' ? 'log_' : name, tight })
        return
      }
    }
    for (const part of partsOf(item))
      settleCommas(
        part,
        { ...rules, line: item.kind === 'binomial' ? 'list' : 'one' },
        item.kind === 'fraction' ? '/' : undefined,
      )
    if (item.kind === 'fraction') {
      tokens.push(
        { ...closedPart(item.top), t: 'id', tight },
        { t: 'op', v: '/', tight: true },
        closedPart(item.bottom),
      )
    } else if (item.kind === 'root' && !item.index) {
      tokens.push({ t: 'op', v: '√', tight }, closedPart(item.inside))
    } else tokens.push({ t: 'id', v: OPAQUE, tight })
  }

  add(formula)
  const meanings = meaningOfCommas(tokens, {
    points: true,
    takes: takenByCommand,
    ...rules,
    isFunc: (name) => name !== OPAQUE && isCallName(name),
  })
  if (!meanings.size) return
  const joined = new Set<FormulaItem | undefined>()
  for (const [at, meaning] of meanings) {
    const comma = tokens[at]!.item
    if (meaning !== '.') {
      if (comma?.kind === 'sign') comma.text = meaning
      continue
    }
    const [before, after] = [tokens[at - 1]!.item, tokens[at + 1]!.item]
    if (!before) {
      throw new FormulaError(
        `La coma de «${tokens[at - 1]!.v},${tokens[at + 1]!.v}» queda fuera: escríbela dentro para los decimales, o separa con punto y coma.`,
      )
    }
    if (before.kind === 'number' && after?.kind === 'number') {
      after.text = `${before.text.replaceAll('.', '')}.${after.text}`
      joined.add(before).add(comma)
    }
  }
  for (const level of levels) level.splice(0, level.length, ...level.filter((item) => !joined.has(item)))
}

/** ,5 is a half where no item can end. */
function joinLeadingCommas(items: Formula): void {
  for (let at = items.length - 2; at >= 0; at--) {
    const [before, comma, number] = [items[at - 1], items[at]!, items[at + 1]!]
    const isFree = !before || (before.kind === 'sign' && !/[,|}]/.test(before.text))
    if (comma.kind !== 'sign' || comma.text !== ',' || number.kind !== 'number' || !isFree) continue
    if (/^\d+$/.test(number.text)) items.splice(at, 2, { ...number, text: `0.${number.text}` })
  }
}

/** An exponent, a denominator or what stands under a root: the comma after 2⁰,5 may have been typed for 2^0,5. */
function closedPart(part: Formula): CommaToken {
  const text = plainText(part)
  return {
    t: /^\d+$/.test(text) ? 'num' : 'id',
    v: /^(?:\d+|[a-z])$/.test(text) ? text : OPAQUE,
    tight: true,
  }
}

const KINDS = { number: 'num', word: 'id', sign: 'op' }
const OPAQUE = '□'
const CLOSERS: Record<string, string> = { '(': ')', '[': ']', '{': '}' }

function partsOf(item: FormulaItem): Formula[] {
  switch (item.kind) {
    case 'fence':
    case 'accent':
      return [item.inside]
    case 'fraction':
    case 'binomial':
      return [item.top, item.bottom]
    case 'root':
      return item.index ? [item.inside, item.index] : [item.inside]
    case 'matrix':
      return item.rows.flat()
    case 'system':
      return item.rows
    default:
      return []
  }
}
