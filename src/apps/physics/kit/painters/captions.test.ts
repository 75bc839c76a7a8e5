/*
 * Checks that drawCaptions moves a caption clear of a wide text listed before it. The fake context
 * gives letters a fixed size and notes each fillText call in an array, which the test reads
 * afterwards.
 */
import { expect, test } from 'vitest'
import { type Caption, drawCaptions } from './captions.ts'
import type { Sheet } from './lines.ts'

/** Letters of 7 by 9 pixels, and what was written where. */
function sheetOf(width: number, height: number) {
  const written: [text: string, x: number, y: number][] = []
  const ctx = {
    measureText: (text: string) => ({
      actualBoundingBoxLeft: 0,
      actualBoundingBoxRight: 7 * text.length,
      actualBoundingBoxAscent: 9,
      actualBoundingBoxDescent: 0,
    }),
    fillText: (text: string, x: number, y: number) => written.push([text, x, y]),
    strokeText() {},
    save() {},
    restore() {},
  }
  const sheet = { ctx, vp: { width, height }, colors: { textScale: 1 }, labels: true } as unknown as Sheet
  return { sheet, written }
}

test('a caption keeps off a text that is too long for a small drawing', () => {
  const { sheet, written } = sheetOf(106, 106)
  const look = { color: '#000' }
  // Its 28 characters of 7 pixels make 196, far more than the 106 pixels of the sheet.
  const status: Caption = { text: 'Baja · θ = 30° > θc = 26,57°', at: [8, 24], isDrawn: true, ...look }
  drawCaptions(sheet, [status, { text: 'N = 17 N', at: [10, 26], ...look }])
  expect(written).toHaveLength(1)
  // The caption asked for y 26, so it has to have moved down.
  expect(written[0]![2]).toBeGreaterThan(24 + 9)
})
