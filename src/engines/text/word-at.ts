/**
 * What a double click on a sign takes along, and where that begins: a number, which ends at its letter as in 3x, or a name.
 * Nothing for a sign that stands alone.
 */
export const wordAt = (text: string, at: number): RegExpExecArray | undefined =>
  [...text.replace(BRACKET, withItemsApart).matchAll(WORDS)].find(
    ({ 0: { length }, index }) => index <= at && at < index + length,
  )

/** 1F3A is a number by itself, 1e5 and 4k7 are wherever they stand. Those of 1,2,3 are three. */
const WORDS = /^[\dA-F]+$|[\d.]+(?:(?<!,[\d.]+),\d+(?!\d*,\d))?(?:[ekMR]\d+)?|\p{L}[\p{L}\d_]*/gu

const BRACKET = /(\p{L}[\p{L}\d]*)?([([{])[^()[\]{}]*/gu

/** Those of C(10,3) are two, that of sen(0,5) is one, and so is each of max(0,5; 2). */
const withItemsApart = (part: string, name: string | undefined, bracket: string) =>
  holdsItems(bracket, name) && !/;|, /.test(part) ? part.replaceAll(',', ';') : part

/** Whether a comma between digits parts items in a bracket, which may belong to a function. */
export const holdsItems = (bracket: string, name = ''): boolean =>
  bracket !== '(' || (name !== '' && isListCall(name))

/** Told when a reader of formulas loads: fields stand in the first page, the names of all functions do not. */
export function setListCalls(test: (name: string) => boolean): void {
  isListCall = test
}

let isListCall = (_name: string): boolean => false
