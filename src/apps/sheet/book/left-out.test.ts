/*
 * Checks both sides of a left-out reading: the remark at the total and the one at the reading
 * itself. The cases give the cells of a single sheet, which `remarks` evaluates first, because
 * what counts as a reading depends on computed values. Where a remark is due, its text and the
 * rewritten formula must match exactly.
 */
import { expect, test } from 'vitest'
import { evaluateWorkbook } from './evaluate.ts'
import { leftOutRemarks, uncountedRemark } from './left-out.ts'
import type { Cells } from './workbook.ts'

function remarks(cells: Cells, address: string) {
  const sheet = { name: 'Hoja1', cells }
  const computed = { ...sheet, values: evaluateWorkbook([sheet])[0]! }
  return { told: leftOutRemarks(computed, address)[0], atReading: uncountedRemark(computed, address) }
}

/**
 * The word in A1 ends a run that goes upwards, so A2 is the topmost reading that can be counted.
 */
const DATA = { A1: 'precio', A2: '3', A3: '4' }

// In "at both ends", A3:A4 first grows down to A5, then the longer formula is searched again and
// grows up to A2. That is why A5 is named before A2.
test.each<[string, Cells, string, string]>([
  ['below', { ...DATA, A4: '9', A5: '=SUMA(A2:A3)' }, 'A5', 'A4 (9): =SUMA(A2:A4)'],
  ['under the title', { ...DATA, A4: '9', A6: '=SUMA(A3:A4)' }, 'A6', 'A2 (3): =SUMA(A2:A4)'],
  ['in the first row', { A1: '5', A2: '3', A3: '4', A4: '=SUMA(A2:A3)' }, 'A4', 'A1 (5): =SUMA(A1:A3)'],
  ['at both ends', { ...DATA, A4: '9', A5: '1', A6: '=SUMA(A3:A4)' }, 'A6', 'A5 (1) y A2 (3): =SUMA(A2:A5)'],
  [
    'where the data went on',
    { ...DATA, A4: '9', A5: '1', D1: '=MEDIA(A2:A3)' },
    'D1',
    'A4:A5: =MEDIA(A2:A5)',
  ],
  [
    'of computed amounts',
    { B2: '=A2*2', B3: '=A3*2', B4: '=A4*2', B5: '=SUMA($B$2:B3)', A4: '1' },
    'B5',
    'B4 (=A4*2): =SUMA($B$2:B4)',
  ],
  ['in a row', { A2: '7', B2: '1', C2: '2', D2: '3', E2: '=SUMA(B2:C2)' }, 'E2', 'D2 (3): =SUMA(B2:D2)'],
  [
    'of a slope',
    { A1: '1', A2: '2', A3: '3', B1: '2', B2: '4', B3: '6,1', D1: '=PENDIENTE(B1:B2;A1:A2)' },
    'D1',
    'B3 (6,1): =PENDIENTE(B1:B3;A1:A3)',
  ],
])('a total that leaves out a line %s says so, and can count it', (_, cells, address, expected) => {
  const { told } = remarks(cells, address)
  expect(told && `${told.text}: ${told.objection!.changes[address]}`).toBe(`Deja fuera ${expected}`)
})

// The last case mirrors "in a row" above: a row is only followed to the right, so the 0,5 in A2 is
// not missed.
test.each<[string, Cells, string]>([
  ['a heading of years', { A2: 'luz', B1: '2024', C1: '2025', B2: '3', B3: '4', B4: '=SUMA(B2:B3)' }, 'B4'],
  ['another total', { ...DATA, A4: '=SUMA(A2:A3)', A5: '=PROMEDIO(A2:A3)' }, 'A5'],
  ['what follows from the total', { ...DATA, A4: '=SUMA(A2:A3)', A5: '=A4*0,21', A6: '=A4+A5' }, 'A4'],
  [
    'the group after it',
    { A1: '1', A2: '2', A3: '3', A4: '4', B2: '=SUMA(A1:A2)', B4: '=SUMA(A3:A4)' },
    'B2',
  ],
  [
    'what a running total comes to later',
    { A1: '1', A2: '2', A3: '3', B1: '=SUMA(A$1:A1)', B2: '=SUMA(A$1:A2)', B3: '=SUMA(A$1:A3)' },
    'B2',
  ],
  ['what the readings of a row belong to', { A2: '0,5', B2: '1', C2: '2', D2: '=PROMEDIO(B2:C2)' }, 'D2'],
])('%s is not left out', (_, cells, address) => {
  expect(remarks(cells, address).told).toBeUndefined()
})

test('a reading tells of all the totals that leave it out, and is counted in each', () => {
  // A5 lies below the new reading but sums its own column, so the range of A6 stops at A4 too.
  const { atReading } = remarks({ ...DATA, A4: '9', A5: '=SUMA(A2:A3)', A6: '=MAX(A2:A3)' }, 'A4')
  expect(atReading).toEqual({
    text: 'No entra en A5 (=SUMA(A2:A3)), A6 (=MAX(A2:A3))',
    objection: { label: 'Contar también', changes: { A5: '=SUMA(A2:A4)', A6: '=MAX(A2:A4)' } },
  })
})
