import { expect, test } from 'vitest'
import { parseCssColor } from './plane-colors.ts'

test.each([
  ['#0f8', [0, 255, 136]],
  [' #12345678 ', [18, 52, 86]],
  ['rgb(10 20 30 / 50%)', [10, 20, 30]],
  ['rgba(1,2,3,.5)', [1, 2, 3]],
  ['red', [128, 128, 128]],
])('the colour %s', (text, channels) => {
  expect(parseCssColor(text)).toEqual(channels)
})
