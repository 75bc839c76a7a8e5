/*
 * Checks how a typed line is drawn in its row: letters typed together are split as the linear text
 * read them, so nMm becomes n·Mm, while 2xyz stays closed up.
 */
import { expect, test } from 'vitest'
import { inputLatex } from './row.ts'

test.each([
  ['m:=nMm', 'm:=n*Mm', 'm:=n\\cdot \\mathrm{Mm}'],
  ['d:=VPe^{rt}', 'd:=VP*e^(r*t)', 'd:=\\mathrm{VP}\\cdot e^{rt}'],
  ['5BN', '5*BN', '5\\mathrm{BN}'],
  ['BN:=0,5PN', 'BN:=0.5*PN', '\\mathrm{BN}:=0{,}5\\mathrm{PN}'],
  ['w:=2xyz', 'w:=2*x*y*z', 'w:=2xyz'],
])('%s is drawn with its factors apart', (latex, linear, drawn) => {
  const result = { text: '1', latex: '1', numeric: '1', approx: false, warnings: [] }
  expect(inputLatex({ id: 1, rev: 0, angle: 'rad', mode: 'exact', latex, linear, result } as never)).toBe(
    drawn,
  )
})
