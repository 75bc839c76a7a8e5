import { settleColumn } from '../../../domain/tables/read-table.ts'
import { commonMark, guess, guessTexts, isDoubtful, shownMark } from '../../../engines/tree/number-marks.ts'
import { AGGREGATES } from '../functions/aggregates.ts'
import { FITS } from '../functions/fits.ts'
import { lookupSheetFunction, SIGNATURES } from '../functions/library.ts'
import { addressOf, placesIn, type Rectangle } from '../language/address.ts'
import { tightRuns } from '../language/call-commas.ts'
import { type FormulaNode, type RangeNode, type ReadFormula, referencesOf } from '../language/parser.ts'
import { isFormula } from '../language/pieces.ts'
import { isSheetError } from '../values/value.ts'
import type { ChangeSet } from './blocks.ts'
import type { ComputedSheet } from './exchange.ts'
import { constantNamed, readFormula } from './formula.ts'
import { usedCorner } from './workbook.ts'

/** Something that its writer may not expect, and what puts it right for who objects. */
export interface Remark {
  text: string
  objection?: { label: string; changes: ChangeSet }
}

/** Of a typed "1.250", whose mark may part thousands or decimals. */
export function numeralRemark({ cells }: ComputedSheet, address: string): Remark | undefined {
  const written = cells[address]?.trim() ?? ''
  return isDoubtful(written) ? thousandsRemark(cells, [address]) : undefined
}

/**
 * Of a formula: what its sums pass over in their ranges, and numbers there that were rather meant in thousands. The first
 * row of a sheet holds titles, unless nothing stands below it.
 */
export function formulaRemarks(sheet: ComputedSheet, address: string): Remark[] {
  const { cells } = sheet
  const formula = isFormula(cells[address] ?? '') && readFormula(cells[address]!)
  if (!formula || isSheetError(formula)) return []
  const { tree, tokens, numerals } = formula
  const names = new Set(tokens.flatMap(({ kind, text }) => (kind === 'operand' ? text : [])))
  return [
    // =2*R has no R of the user's.
    ...[...names].flatMap((name) => {
      const constant = constantNamed(name)
      return constant ? { text: `«${name}»: ${constant.name}` } : []
    }),
    ...commaRemarks(cells[address]!, tokens),
    ...(numerals.length ? numerals : decimalsBeside(cells, formula)).map((text) => ({ text })),
    ...blockRemarks(sheet, summedRanges(tree)),
  ]
}

/** How commas were read that others might read otherwise. */
function commaRemarks(written: string, tokens: ReadFormula['tokens']): Remark[] {
  const parted = tightRuns(tokens).find(({ numbers, call, looksDecimal }) => {
    if (SIGNATURES.accepts(call, Infinity)) return numbers.length > 2 || /\d\.\d/.test(written)
    // REDONDEAR(7,5) would do with 7.5 alone.
    if (SIGNATURES.accepts(call, 1)) return true
    // SI(A1>4,5,"apto") has its three arguments, and would have two with 4.5.
    return looksDecimal && [2, 3, 4].filter((count) => SIGNATURES.accepts(call, count)).length > 1
  })?.numbers
  const runs = written.match(/\d+(?:,\d+){2,}/g) ?? []
  const decimal = tokens.find(({ text }) => /^\d+,\d+$/.test(text) && runs.some((run) => run.includes(text)))
  return [
    ...(parted ? [{ text: `«${parted}» se lee como ${parted.length} números` }] : []),
    ...(decimal ? [{ text: `«${decimal.text}» se lee como ${decimal.text.replace(',', '.')}` }] : []),
  ]
}

/** The 1.345 of =A1*1.345 stays what it is. Where A1 holds 2,5, its writer may have meant thousands. */
function decimalsBeside(cells: ComputedSheet['cells'], { tree, tokens }: ReadFormula): string[] {
  const written = referencesOf(tree).map(
    (ref) => (ref.k === 'ref' && !ref.s && cells[addressOf(ref.c, ref.r)]) || '',
  )
  const mark = commonMark(written.map((text) => shownMark(text.trim())))
  const number = tokens.find(({ text }) => mark && isDoubtful(text) && !text.includes(mark))
  return number ? guessTexts([guess(number.text, false)]) : []
}

/** The same of a whole column below its title. */
export const columnRemarks = (sheet: ComputedSheet, c: number, firstRow: number): Remark[] =>
  blockRemarks(sheet, [{ c1: c, r1: firstRow, c2: c, r2: usedCorner(sheet.cells).r }])

function blockRemarks(sheet: ComputedSheet, blocks: readonly Rectangle[]): Remark[] {
  const { cells, values } = sheet
  const last = usedCorner(cells)
  const addresses = new Set<string>()
  for (const block of blocks) {
    const used = { ...block, c2: Math.min(block.c2, last.c), r2: Math.min(block.r2, last.r) }
    for (const { c, r } of placesIn(used)) {
      const address = addressOf(c, r)
      const { value, formula } = values.get(address) ?? {}
      const isTitle = typeof value === 'string' && r === 0 && used.r2 > 0
      if (cells[address] && !formula && !isTitle) addresses.add(address)
    }
  }
  const typed = [...addresses]
  const texts = typed.filter((address) => typeof values.get(address)?.value === 'string')
  const columns = new Set(typed.map((address) => address[0]))
  const thousands = [...columns].flatMap((letter) => {
    const column = typed.filter((address) => address[0] === letter)
    const written = column.map((address) => cells[address]!.trim())
    const settled = settleColumn(written)
    return column.filter((_, i) => isDoubtful(written[i]!) && Number(settled[i]) >= 1000)
  })
  return [
    ...(texts.length ? [textsRemark(cells, texts)] : []),
    ...(thousands.length ? [thousandsRemark(cells, thousands)] : []),
  ]
}

function textsRemark(cells: ComputedSheet['cells'], addresses: readonly string[]): Remark {
  const named = addresses
    .slice(0, 3)
    .map((address) => `${address} («${cells[address]!.trim().slice(0, 20)}»)`)
  const more = addresses.length > 3 ? ` y ${addresses.length - 3} más` : ''
  return { text: `No cuenta${addresses.length > 1 ? 'n' : ''} ${named.join(', ')}${more}` }
}

/** All numerals of those columns that are written alike are read alike. */
function thousandsRemark(cells: ComputedSheet['cells'], addresses: readonly string[]): Remark {
  const written = cells[addresses[0]!]!.trim()
  const columns = new Set(addresses.map((address) => address[0]))
  const mark = /[.,]/.exec(written)![0]
  const alike = Object.entries(cells).filter(
    ([address, text]) => columns.has(address[0]!) && isDoubtful(text.trim()) && text.includes(mark),
  )
  return {
    text: `«${written}» se lee como ${Number(written.replace(',', '.'))}`,
    objection: {
      label: 'Son miles',
      changes: Object.fromEntries(alike.map(([address, text]) => [address, text.trim().replace(mark, '')])),
    },
  }
}

const { CONTAR: _count, CONTARA: _filled, 'CONTAR.BLANCO': _blank, ...SUMS } = AGGREGATES
const sums = new Set([...Object.values(SUMS), ...Object.values(FITS)])

/** The ranges of this sheet that go into functions of numbers. */
export function summedRanges(tree: FormulaNode): RangeNode[] {
  const found: RangeNode[] = []
  const waiting = [tree]
  for (let node = waiting.pop(); node; node = waiting.pop()) {
    if (node.k === 'call') {
      const isSum = sums.has(lookupSheetFunction(node.name)!)
      for (const arg of node.args) {
        if (arg.k !== 'range') waiting.push(arg)
        else if (isSum && !arg.s) found.push(arg)
      }
    } else if ('b' in node) waiting.push(node.b, node.a)
    else if ('a' in node) waiting.push(node.a)
  }
  return found
}
