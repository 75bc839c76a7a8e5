/**
 * What a double click on a sign takes along, and where that begins: a number, which ends at its letter as in 3x, or a name.
 * Nothing for a sign that stands alone.
 */
export const wordAt = (text: string, at: number): RegExpExecArray | undefined =>
  [...text.matchAll(WORDS)].find(({ 0: { length }, index }) => index <= at && at < index + length)

/** 1F3A is a number by itself, 1e5 and 4k7 are wherever they stand. Those of 1,2,3 are three. */
const WORDS = /^[\dA-F]+$|[\d.]+(?:(?<!,[\d.]+),\d+(?!\d*,\d))?(?:[ekMR]\d+)?|\p{L}[\p{L}\d_]*/gu
