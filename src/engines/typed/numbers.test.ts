import { expect, test } from 'vitest'
import { listItems, splitItems } from '../text/items.ts'
import { plainNumeral } from '../tree/plain-numeral.ts'
import { readBound, readDegrees, readNumber } from './numbers.ts'
import { type NumberOptions, readNumeral } from './numerals.ts'

const numbers: [typed: string, value: number | null, options?: NumberOptions][] = [
  ['3,5', 3.5],
  [' −5 ', -5],
  ['– 5', -5],
  ['.5', 0.5],
  [',5', 0.5],
  ['1.234', 1.234],
  ['1,234', 1.234],
  ['1.234,50', 1234.5],
  ['1,234.50', 1234.5],
  ['1.234.567', 1234567],
  ['10 000', 10000],
  ['10 000,5', 10000.5], // a non-breaking blank
  ['1 234 567', 1234567], // narrow ones
  ["12'500", 12500],
  ['0,125', 0.125],
  ['1.234,5,6', null],
  ['12.34,5', null],
  ['10 00', null],
  ['1 2', null],
  ['1, 5', null],
  ['1..2', null],
  ['1,5e-9', 1.5e-9],
  ['2,5×10⁻³', 0.0025],
  ['1,8x10^-5', 1.8e-5],
  ['6,022·10^23', 6.022e23],
  ['10⁻⁷', 1e-7],
  ['3·10^(-2)', 0.03],
  ['-10^2', -100],
  ['1/3', 1 / 3],
  ['−3,5/2', -1.75],
  ['3/3 * 10²', 100],
  ['3/10²', 0.03],
  ['95 %', 0.95],
  ['1/2%', null],
  ['π/2', Math.PI / 2],
  ['√2/2', Math.SQRT1_2],
  ['log(1000) + ln(e)', 4],
  ['(-8)^(1/3)', -2],
  ['2sen(π/6)', 1],
  ['x+1', null],
  ['1/0', null],
  ['1e999', null],
  ['∞', null],
  ['12 €', null],
  ['', null],
  ['4k7', 4700, { unit: 'prefix' }],
  ['100n', 1e-7, { unit: 'prefix' }],
  ['60 W', null, { unit: 'prefix' }],
  ['10e-6', 1e-5, { unit: 'prefix' }],
  ['2,2µ', 2.2e-6, { unit: 'prefix' }],
  ['1 000', 1000, { unit: 'prefix' }],
  ['4q', null, { unit: 'prefix' }],
  ['40°30′', 40.5, { unit: 'degrees' }],
  ['12:30', 12.5, { unit: 'degrees' }],
  ["45'5", 45.5, { unit: 'degrees' }],
  ['60° 1/4', 60.25, { unit: 'degrees' }],
  ["2(90° − 12°30') + 30'", 155.5, { unit: 'degrees' }],
  ['12∠15∠36', 12.26, { unit: 'degrees' }],
  ['−12 30', -12.5, { unit: 'degrees' }],
  ['10 000', 10000, { unit: 'degrees' }],
  ['360/8', 45, { unit: 'degrees' }],
  ['cos π/3 + π·0', 0.5, {}],
  ['sen(30°)', null, { unit: 'degrees' }],
]
test.each(numbers)('the number «%s» is %d', (typed, value, options) => {
  expect(readNumber(typed, options)).toEqual(value === null ? null : expect.closeTo(value, 14))
})

test.each([
  ['7π/6', 210],
  ['-3pi/4', -135],
  ['0,5 rad', 90 / Math.PI],
  ['180/π', 180 / Math.PI],
  ['2cos π/3', 1],
  ['2tan⁻¹ 1', 90],
  ['12:30', 12.5],
  ['rad', null],
])('%s is %d degrees', (typed, value) => {
  expect(readDegrees(typed)).toEqual(value === null ? null : expect.closeTo(value, 12))
})

test('a numeral keeps every digit, and does no arithmetic', () => {
  expect(plainNumeral('−0,100000000000000000000000000001')).toBe('-0.100000000000000000000000000001')
  expect(plainNumeral('1.234,50')).toBe('1234.50')
  expect(['3/4', '95 %', 'e', '1/2/3', 'Infinity', '1e999'].map((text) => readNumeral(text))).toEqual([
    0.75,
    0.95,
    null,
    null,
    null,
    null,
  ])
})

test('a bound may be infinite', () => {
  expect([' ∞', '−∞', '+inf', '-oo', '2,5', 'x'].map(readBound)).toEqual([
    Number.POSITIVE_INFINITY,
    Number.NEGATIVE_INFINITY,
    Number.POSITIVE_INFINITY,
    Number.NEGATIVE_INFINITY,
    2.5,
    null,
  ])
})

test.each([
  ['1,2,3', ['1', '2', '3']],
  ['1,5; 2,5; 3', ['1,5', '2,5', '3']],
  ['0,5, 1,5', ['0,5', '1,5']],
  ['-0,5,2', ['-0,5', '2']],
  ['3-0,4-0', ['3-0', '4-0']],
  ['1,5;', ['1,5']],
  ['1,5,', ['1', '5']],
  ['1,2,3, 4', ['1', '2', '3', '4']],
  ['a,b,1,5', ['a', 'b', '1', '5']],
  ['a, b, 1,5', ['a', 'b', '1,5']],
  ['(1,5; 2), f(3, 4)', ['(1,5; 2)', 'f(3, 4)']],
  ['1\r\n2,5\n', ['1', '2,5']],
  ['1;;2', ['1', '', '2']],
  [' ', []],
])('the items of %j', (typed, items) => expect(splitItems(typed)).toEqual(items))

test.each([
  ['(1; -2; 0,5) ', ['1', '-2', '0,5']],
  ['(1, 2), (3, 4)', ['(1, 2)', '(3, 4)']],
  ["P'(1, 2)", ['1', '2']],
  ['A = (1,5; 2)', ['1,5', '2']],
  ['C(5, 2), 3', ['C(5, 2)', '3']],
])('the items of %j, which may stand in parentheses', (typed, items) =>
  expect(listItems(typed)).toEqual(items),
)
