/*
 * Pins down how references move when a formula is copied or when lines are inserted or removed,
 * and which cells a header stands for, by comparing the rewritten text.
 */
import { expect, test } from 'vitest'
import { lineReference, placeOf } from './address.ts'
import { type Axis, shiftFormula, shiftFormulaStructure } from './references.ts'

// "$" holds its column or row still, and a reference pushed off the sheet becomes #REF!. Text that
// is no formula, or can't be read, comes back unchanged.
test.each([
  ['=A1+$B$1 + B$2*$c3', 1, 1, '=B2+$B$1 + C$2*$C4'],
  ['=A1', -1, 0, '=#REF!'],
  ['=1+Hoja2!Y1:Z2', 0, 1, '=1+#REF!'],
  ["=SUMA('It''s'!A:B)&\"A1\"&LOG10(A1)", 5, 1, "=SUMA('It''s'!B:C)&\"A1\"&LOG10(B6)"],
  ['=SUMA(A$2:A$1001)', 1, 1, '=SUMA(B$2:B$1001)'],
  ['A1', 1, 1, 'A1'],
  ['=A1+"', 1, 1, '=A1+"'],
])('%s copied %d down and %d right', (raw, rows, columns, shifted) => {
  expect(shiftFormula(raw, rows, columns)).toBe(shifted)
})

// Here "$" gives no hold. Positions count from 0: 1 by -3 removes rows 2 to 4, so A5 becomes A2
// and A1:A5 shrinks to A1:A2.
test.each<[string, Axis, number, number, string]>([
  ['=SUMA(A1:A5)+$A$3+A2', 'r', 2, 2, '=SUMA(A1:A7)+$A$5+A2'],
  ['=SUMA(A5:A1)', 'r', 2, 1, '=SUMA(A6:A1)'],
  ['=A3+A5', 'r', 1, -3, '=#REF!+A2'],
  ['=SUMA(A1:A5;A2:A4;A3:A9;A1:A3)', 'r', 1, -3, '=SUMA(A1:A2;#REF!;A2:A6;A1:A1)'],
  ['=SUMA(A:C)', 'r', 0, 1, '=SUMA(A:C)'],
  ['=SUMA(A:C)+Otra!C1', 'c', 1, -1, '=SUMA(A:B)+Otra!C1'],
  ['=Z1', 'c', 0, 1, '=AA1'],
])('%s along %s at %d by %d', (raw, axis, at, count, shifted) => {
  // Only references without a sheet name move, which is why Otra!C1 stays.
  expect(shiftFormulaStructure(raw, axis, at, count, (prefix) => prefix === null)).toBe(shifted)
})

test.each([
  ['C1', { c: 0 }, 'A:A'],
  ['A6', { c: 0 }, 'A1:A5'], // a total below its data, which a whole column would count in
  ['A1', { c: 0 }, 'A2:A5'],
  ['C9', { r: 1 }, 'A2:C2'],
  ['D2', { r: 1 }, 'A2:C2'],
] as const)('in %s, the header of %o means %s', (cell, line, reference) => {
  expect(lineReference(line, placeOf(cell)!, placeOf('C5')!)).toBe(reference)
})
