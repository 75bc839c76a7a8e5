import { expect, test } from 'vitest'
import { formatSliderValue, letterSet, patchSlider, sliderSchema } from './sliders.ts'

test.each([
  [{ min: 7 }, { value: 7, min: 7, max: 8, step: 0.01 }],
  [{ max: -9 }, { value: -9, min: -10, max: -9, step: 0.01 }],
  [
    { min: 0, max: 0.05 },
    { value: 0.05, min: 0, max: 0.05, step: 0.001 },
  ],
  [{ value: 9 }, { value: 5, min: -5, max: 5, step: 0.1 }],
])('a new slider after %o', (patch, expected) => {
  expect(patchSlider(sliderSchema.defaults(), patch)).toEqual(expected)
})

test.each([
  [-0.5, 0.01, '−0.50'],
  [-0.01, 0.25, '0.0'],
  [12, 5, '12'],
  [6.67e-11, 1e-12, '6.7×10⁻¹¹'],
])('%d at a step of %d reads %s', (value, step, text) => {
  expect(formatSliderValue({ value, step, min: -20, max: 20 })).toBe(text)
})

test.each([
  ['a = 2/3', { name: 'a', patch: { value: 2 / 3, min: -5, max: 5 } }],
  ['v₀ = 20', { name: 'v0', patch: { value: 20, min: -5, max: 20 } }],
  ['a=12,5', { name: 'a', patch: { value: 12.5, min: -5, max: 12.5 } }],
  ['b = 2', undefined],
  ['a = x', undefined],
  ['a = b = 2', undefined],
])('the line «%s» sets a letter in use', (line, expected) => {
  expect(letterSet(line, { a: sliderSchema.defaults(), v0: sliderSchema.defaults() })).toEqual(expected)
})
