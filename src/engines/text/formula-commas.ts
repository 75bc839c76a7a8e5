import { type CommaRules, type CommaToken, meaningOfCommas } from '../typed/commas.ts'
import { takenByCommand } from './command-bridge.ts'
import type { Formula, FormulaItem } from './latex-tree.ts'
import { isCallName } from './notations.ts'

/** Reads the commas of a formula as those of typed text: decimal commas become points, and separators commas. */
export function settleCommas(formula: Formula, rules: CommaRules = {}, before?: '^' | '/'): void {
  const tokens: (CommaToken & { item?: FormulaItem })[] = before ? [{ t: 'op', v: before }] : []
  /** The formulas whose items are tokens of the same text. */
  const levels: Formula[] = []

  function add(items: Formula): void {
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
        tokens.push({ t: 'id', v: OPAQUE, tight: true })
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
    tokens.push({ t: 'id', v: OPAQUE, tight })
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
    if (before?.kind === 'number' && after?.kind === 'number') {
      after.text = `${before.text.replaceAll('.', '')}.${after.text}`
      joined.add(before).add(comma)
    }
  }
  for (const level of levels) level.splice(0, level.length, ...level.filter((item) => !joined.has(item)))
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
