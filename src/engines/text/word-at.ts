/**
 * What a double click on a sign takes along, and where that begins: a number, which ends at its letter as in 3x, or a name.
 * Nothing for a sign that stands alone. `holdsPoints`: a bracket of the text is a point or a vector, also where it is computed with.
 */
export function wordAt(text: string, at: number, holdsPoints = false): RegExpExecArray | undefined {
  const isBare = holdsPoints && !/[([{]/.test(text)
  const apart = isBare
    ? withItemsApart(text, undefined, '[')
    : text.replace(BRACKET, (part: string, name: string | undefined, bracket: string, from: number) => {
        const isPoint = !name && (holdsPoints || standsAlone(text, from, from + part.length))
        return withItemsApart(part, name, isPoint ? '[' : bracket)
      })
  return [...apart.matchAll(WORDS)].find(({ 0: { length }, index }) => index <= at && at < index + length)
}

/** 1F3A is a number by itself, 1e5 and 4k7 are wherever they stand. Those of 1,2,3 are three, those of 1..12 two. */
const WORDS =
  /^[\dA-F]+$|(?:\d+(?:\.\d+)*|(?<!\.)\.\d+)(?:(?<!,[\d.]+),\d+(?!\d*,\d))?(?:[ekMR]\d+)?|\p{L}[\p{L}\d_]*/gu

const BRACKET = /(\p{L}[\p{L}\d]*)?([([{])[^()[\]{}]*/gu

/** Those of C(10,3) are two, that of sen(0,5) is one, and so is each of max(0,5; 2). */
const withItemsApart = (part: string, name: string | undefined, bracket: string) =>
  holdsItems(bracket, name) && !/;|, /.test(part) ? part.replaceAll(',', ';') : part

/** Nobody computes with the bracket of (2,3), A = (2,3) or (0,0), (1,2): it is a point. That of =(2,5) is a cell's number. */
const standsAlone = (text: string, from: number, to: number) =>
  /(?:^|.=|[,;:([{])\s*$/.test(text.slice(0, from)) && /^\)\s*(?:$|[,;)\]}])/.test(text.slice(to))

/** Whether a comma between digits parts items in a bracket, which may belong to a function. */
export const holdsItems = (bracket: string, name = ''): boolean =>
  bracket !== '(' || (name !== '' && isListCall(name))

/** Told when a reader of formulas loads: fields stand in the first page, the names of all functions do not. */
export function setListCalls(test: (name: string) => boolean): void {
  isListCall = test
}

let isListCall = (_name: string): boolean => false
