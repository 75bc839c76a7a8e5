/*
 * Checks the colouring of the plane and the mapping of grid lines, from single colours up to
 * painted pixels and traced runs. Functions are compiled from text, so these cases also pass
 * through the expression compiler.
 */
import { expect, test } from 'vitest'
import { complex } from '../../../engines/complex/number.ts'
import { runAtOnce } from '../../../engines/slices.ts'
import { compileZFunction } from '../../../kit/complex/compile.ts'
import { compileMobius, gridFamilies, mapPolylines } from './conformal-map.ts'
import { domainColor, paintDomainImage } from './domain-coloring.ts'

// Contours are off, since they would darken these colours. A modulus of 1 gives lightness 0.5, so
// the channels are 255 · 0.975 = 249 and 255 · 0.025 = 6.
test.each([
  [1, 0, [249, 6, 6]],
  [-1, 0, [6, 249, 249]],
  [-0.5, Math.sqrt(0.75), [6, 249, 6]],
  [0, 0, [0, 0, 0]],
  [Number.POSITIVE_INFINITY, 0, [255, 255, 255]],
  [Number.NaN, 0, [128, 128, 128]],
])('the colour of %d + %di', (re, im, color) => {
  expect(domainColor(re, im, false)).toEqual(color)
})

// The two centres are 1 and 1 − 2i; the function throws at the second.
test('pixels show their centres, from the top; where the function throws they are grey', () => {
  const image = { data: new Uint8ClampedArray(8), width: 1, height: 2 }
  runAtOnce(paintDomainImage(image, { xmin: 0, xmax: 2, ymin: -3, ymax: 1 }, compileZFunction('z∠0'), false))
  expect([...image.data]).toEqual([249, 6, 6, 255, 128, 128, 128, 255])
})

// The vertical line x = −1.5 and the horizontal one y = 0.
const [vertical, axis] = [gridFamilies('cart')[3]!.pts, gridFamilies('cart')[8]!.pts]

// The pole at 0.01 lies on the axis and splits it; the one at 0.01i is only passed, at a height of
// 100.
test.each([
  ['sqrt(z)', vertical, 2],
  ['sqrt(z)/20', vertical, 2],
  ['z^2', vertical, 1],
  ['1/(z-0.01)', axis, 2],
  ['1/(z-0.01i)', axis, 1],
  ['0/0', axis, 0],
])('%s maps a line to as many runs as it has pieces, at any zoom', (text, line, count) => {
  for (const tolerance of [1e-2, 1e-7]) {
    expect(mapPolylines(line, compileZFunction(text), tolerance)).toHaveLength(count)
  }
})

test('a Möbius transformation is degenerate by its coefficients, not by their size', () => {
  // Here ad is only 2e-18, yet bc is 0, so the map is 2z. Below, 0.1 · 3 differs from 0.3 by
  // rounding alone.
  expect(compileMobius({ a: '2e-9', b: '', c: '', d: '1e-9' }, 'rad')(complex(1, 1))).toEqual(complex(2, 2))
  expect(() => compileMobius({ a: '0,1', b: '0,3', c: '1', d: '3' }, 'rad')).toThrow('degenerada')
})
