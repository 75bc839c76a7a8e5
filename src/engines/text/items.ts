import { guessTexts, settleText } from '../tree/number-marks.ts'
import { cutAt, enclosed, placesOutside } from './brackets.ts'

/**
 * The items of a typed list, trimmed but as they were written: `1,5; 2`, `0,5, 1,5`, `1,2,3`, `(1, 2), (3, 4)`. A semicolon,
 * a line break and a comma with a blank always separate. A comma between digits separates only where none of these does, or
 * where it cannot be decimal. The brackets around the list are the caller's; a separator at the end adds no item.
 */
export function splitItems(text: string): string[] {
  // Nobody writes -0 for an item; 3-0,4-0 are two.
  const isBegun = (at: number) => /(?:^|[\s,;])[-−]0,\d$/.test(text.slice(Math.max(0, at - 3), at + 2))
  const places = placesOutside(text, ',;\n').filter((at) => !isBegun(at))
  const isTight = (at: number) => text[at] === ',' && isDigit(text[at - 1]) && isDigit(text[at + 1])
  const [tight, cuts] = [places.filter(isTight), places.filter((at) => !isTight(at))]
  const isChained = tight.some((at, k) => k > 0 && /^\d+$/.test(text.slice(tight[k - 1]! + 1, at)))
  const isSure = (at: number) =>
    text[at] === ';' || (/\s/.test(text.slice(at, at + 2)) && text.slice(at + 1).trim())
  const items = cutAt(text, cuts.some(isSure) && !isChained ? cuts : places)
  return items.at(-1) ? items : items.slice(0, -1)
}

/** Throws where -0,5 tells of decimal commas, and another may be one or not: the end of -0,5,1,5 is 1.5, or 1 and 5. */
export function demandClearCommas(text: string) {
  for (const part of text.split(/[;\n]|,\s/)) {
    const rest = part.replace(/(?<![^\s,([{])[-−]0,\d+/g, '')
    const [, whole, digits] = (rest !== part && /(\d+),(\d+)/.exec(rest)) || []
    if (whole) throw new Error(`¿${whole}.${digits}, o ${whole} y ${digits}? Separa los elementos con «;».`)
  }
}

/** The same for a list that may stand in brackets, perhaps with a name, as the points A(3, 4) and [3, 4] do. */
export function listItems(text: string): string[] {
  const list = text.replace(POINT_NAME, '').trim()
  return splitItems(enclosed(list) ?? enclosed(list, '[') ?? text)
}

/** The A of A(3, 4) and A = (3, 4), which is no function. */
export const POINT_NAME = /(?<![\p{L}\d])\p{Lu}['′₀-₉\d]*\s*=?\s*(?=[([])/u

const isDigit = (sign = '') => sign >= '0' && sign <= '9'

/** The same with decimal points; only what stands in brackets keeps its commas. */
export const pointedItems = (text: string): string[] =>
  splitItems(text).map((item) => (/[([{]/.test(item) ? item : item.replace(/(?<=\d),(?=\d)/g, '.')))

/**
 * A text with its numbers read by one another, and what to say of them. Its brackets hold items, as [1,250] does: their commas tell
 * of decimals only where they can be no others.
 */
export function settleItems(text: string): { text: string; notes: string[] } {
  if (!/[.,]\d{3}/.test(text)) return { text, notes: [] }
  const apart = text.replace(INSIDE, (items) =>
    splitItems(items).some((item) => /\d,\d/.test(item)) ? items : items.replace(/(?<=\d),(?=\d)/g, ', '),
  )
  const settled = settleText(apart)
  const isChanged = settled.guesses.some(({ isGrouped }) => isGrouped)
  return { text: isChanged ? settled.text : text, notes: guessTexts(settled.guesses) }
}

/** What stands between two brackets and is no condition. */
const INSIDE = /(?<=[()[\]{}])[^()[\]{}<>≤≥≠=|∪∩]*(?=[()[\]{}])/g

/** Where each of these pieces, which stand in the text in this order, begins in it. */
export function placesOf(text: string, pieces: readonly string[]): number[] {
  let end = 0
  return pieces.map((piece) => {
    const start = text.indexOf(piece, end)
    end = start + piece.length
    return start
  })
}
