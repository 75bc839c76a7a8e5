import { expect, test } from 'vitest'
import { type ComplexNumber, complex } from '../../engines/complex/number.ts'
import { complexFunctionTable, nthRoots } from './functions.ts'

const expectClose = (z: ComplexNumber, re: number, im: number, tol = 1e-15) =>
  expect(z.sub(complex(re, im)).div(complex(re, im)).abs(), `${z.re}, ${z.im}`).toBeLessThanOrEqual(tol)

// Values computed with sixty digits, where the textbook formulas cancel or overflow.
test.each([
  ['asin', -1e8, 3, -1.5707962967948965, 19.11382792451231],
  ['asin', 1e-9, -1e-9, 1e-9, -1e-9],
  ['acos', 1.0000000001, 1e-12, 7.070979134694725e-8, -1.4142312979825243e-5],
  ['asinh', -1e9, 2, -21.416413017506358, 2e-9],
  ['acosh', 1.0000000001, -1e-12, 1.4142312979825243e-5, -7.070979134694725e-8],
  ['atan', 1e-10, 0.5, 1.3333333333333334e-10, 0.5493061443340549],
  ['atanh', -0.9999999999, 1e-10, -11.686212239400122, 0.3926990610386323],
  ['tan', 1, 400, 0, 1],
  ['tanh', -800, 0.3, -1, 0],
  ['sin', 3, -500, 9.903747254807967e215, 6.947728819805435e216],
  ['ln', 1.000000001, 1e-9, 1.000000082740371e-9, 9.99999999e-10],
  ['ln', 1.5e308, 1.5e308, 709.9482473405542, 0.7853981633974483],
  ['sqrt', 1.6e308, 1.6e308, 1.3897376910404626e154, 5.756481997700297e153],
  ['sqrt', -3e-320, 4e-320, 9.99994433575849e-161, 1.999988867151698e-160],
  // On the cuts, as the algebra engine has them.
  ['asin', 2, 0, 1.5707963267948966, -1.3169578969248166],
  ['acos', -2, 0, Math.PI, -1.3169578969248166],
  ['atan', 0, 2, 1.5707963267948966, 0.5493061443340549],
  ['asinh', 0, -2, -1.3169578969248166, -1.5707963267948966],
  ['acosh', -2, 0, 1.3169578969248166, Math.PI],
  ['atanh', 2, 0, 0.5493061443340549, -1.5707963267948966],
  ['sqrt', -4, -0, 0, 2],
] as const)('%s(%d + %di)', (name, re, im, expectedRe, expectedIm) => {
  expectClose(complexFunctionTable.get(name)!(complex(re, im)), expectedRe, expectedIm)
})

// Near its poles and along the imaginary direction Γ itself magnifies the rounding of its argument.
test.each([
  [5, 0, 24, 0, 0],
  [0.5, 0, Math.sqrt(Math.PI), 0, 1e-15],
  [141.5, 0, 1.5971089116512594e242, 0, 1e-13],
  [170.5, 0, 5.56209241456e305, 0, 2e-13],
  [-169.5, 0, 5.6482208842233253e-306, 0, 2e-13],
  [-3.0000000001, 0, 1666666528.556707, 0, 1e-14],
  [-5.3, 0.2, 0.011014897250063233, 0.009983680383189563, 1e-14],
  [140, 40, -3.3216421724254937e236, -4.5941358919796523e235, 1e-13],
  [-2, 250, -1.181765300852391e-177, 7.099763012229809e-177, 1e-12],
])('Γ(%d + %di)', (re, im, expectedRe, expectedIm, tol) => {
  expectClose(complexFunctionTable.get('gamma')!(complex(re, im)), expectedRe, expectedIm, tol)
})

test('arithmetic at the edges of the doubles', () => {
  expectClose(complex(2, 3).pow(complex(0.5, -1.5)), 1.1447757763007345, -8.213741979640783)
  expectClose(complex(1e200, 1e200).pow(complex(1.5)), 6.435942529055826e299, 1.5537739740300373e300)
  expectClose(complex(3e-310, 1e-310).div(complex(4e-310, -2e-310)), 0.5, 0.5)
  expectClose(complex(1.7e308, 1.7e308).div(complex(1.7e308, -1e308)), 0.30591259640102825, 1.179948586118252)
  const pole = complex(1, 2).div(complex(0))
  expect([pole.re, pole.im]).toEqual([Infinity, Infinity])
  expect(pole.inv()).toEqual(complex(0))
  expect(complex(0).div(complex(0)).isNaN()).toBe(true)
  expect(complex(1e200, 1e200).mul(complex(1e200, 1e200)).isNaN()).toBe(false)
  expect(complex(-1, -0).arg()).toBe(Math.PI)
})

test('roots', () => {
  const [first, second, third] = nthRoots(complex(-8), 3)
  expectClose(first!, 1, Math.sqrt(3))
  expect(second).toEqual(complex(-2))
  expectClose(third!, 1, -Math.sqrt(3))
  expect(nthRoots(complex(1), 0.9)).toEqual([])
})
