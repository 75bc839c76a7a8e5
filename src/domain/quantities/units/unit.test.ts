/*
 * Checks how unit texts become SI factors, display texts and Spanish error messages. A text is
 * first looked up whole as a symbol or name, and is read as an expression only when that finds
 * nothing. The last tests go through the whole registry and the evaluator, so a new unit is
 * covered without a case of its own.
 */
import { expect, test } from 'vitest'
import { sameDimension } from '../dimensions.ts'
import { evaluateQuantity } from '../language/evaluate.ts'
import { makeQuantity, powQuantity } from '../quantity.ts'
import { UNIT_FAMILIES } from './families.ts'
import { UNIT_REGISTRY } from './registry.ts'
import { findUnit, parseUnit } from './unit.ts'

// Factors as GNU units gives them. Every one of the first line would also read as a prefix and another unit.
test.each([
  ...Object.entries({ min: 60, ft: 0.3048, ct: 2e-4, cd: 1, ch: 20.1168, ha: 1e4, at: 98066.5, rd: 0.01 }),
  ...Object.entries({ au: 149597870700, pt: 0.000473176473, qt: 0.000946352946, yd: 0.9144, Pa: 1 }),
  ...Object.entries({ acre: 4046.8564224, slug: 14.593902937206366, hp: 745.69987158227025, CV: 735.49875 }),
  ...Object.entries({
    psi: 6894.7572931683599,
    inHg: 3386.388640341,
    torr: 133.32236842105263,
    BTU: 1055.05585262,
  }),
  ...Object.entries({
    TR: 3516.8528420666671,
    statohm: 898755178736.81787,
    Oe: 250 / Math.PI,
    pdl: 0.138254954376,
  }),
  ...Object.entries({
    bu: 0.03523907016688,
    flozUK: 2.84130625e-5,
    pc: 3.085677581491367e16,
    fc: 10.763910416709722,
  }),
  ['km/h', 1 / 3.6],
  ['J/(kg K)', 1],
  ['kg·m²/(s³·A)', 1],
  ['m¹ᐟ²', 1],
  ['cm^(-3/2)', 1000],
  ['mi/gal', 1609.344 / 0.003785411784],
  ['kph', 1 / 3.6],
])('%s is %d in SI', (text, factor) => {
  // Dividing first makes the tolerance relative, so flozUK near 3e-5 and pc near 3e16 are held to
  // the same precision.
  expect(parseUnit(text).factor / factor).toBeCloseTo(1, 12)
})

// An alias such as kph shows its definition, so it needs parentheses under a power or a bar: km/h²
// would square only the hour.
test.each([
  ['kg*m/s^2', 'kg·m/s²'],
  ['J/(kg*K)', 'J/(kg·K)'],
  ['(m/s)^2', '(m/s)²'],
  ['(m^2)^2', '(m²)²'],
  ['kph^2', '(km/h)²'],
  ['m/kph', 'm/(km/h)'],
  ['m^(-2)', 'm⁻²'],
  ['2 m', '2·m'],
  ['kohm', 'kΩ'],
  ['um', 'µm'],
])('%s shows as %s', (typed, shown) => {
  expect(parseUnit(typed).text).toBe(shown)
})

// In «2m» the reader stops after the 2, as no sign joins it to m. In «1e-3*m» the number ends at
// the minus, and "1e" is not finite.
test.each([
  ['2m', 'No entiendo la unidad «2m».'],
  ['1e-3*m', 'Número no válido en la unidad «1e-3*m».'],
  ['m^x', 'Exponente no válido en la unidad «m^x».'],
  ['m^(2', 'Falta cerrar el exponente en «m^(2».'],
  ['J/(kg', 'Falta cerrar un paréntesis en la unidad «J/(kg».'],
  ['kg*foo', 'No conozco la unidad «foo».'],
  ['constructor', 'No conozco la unidad «constructor».'],
  ['m/', 'No entiendo la unidad «m/».'],
])('%s is no unit', (text, message) => {
  expect(() => parseUnit(text)).toThrow(message)
})

test('a temperature scale keeps its zero only on its own', () => {
  expect(parseUnit('°C')).toMatchObject({ offset: 273.15, kind: 'abs' })
  // Parentheses send the text through the reader, which builds its units with offset 0.
  expect(parseUnit('(°C)')).toMatchObject({ offset: 0, kind: null })
  expect(parseUnit('J/°C')).toMatchObject({ offset: 0, kind: null })
})

test('every unit, its square and its inverse read back from what they show', () => {
  const texts = new Set([...UNIT_FAMILIES.flatMap(({ units }) => units), ...UNIT_REGISTRY.keys()])
  const wrong = [...texts].flatMap((text) => {
    const one = makeQuantity(1, text)
    // A unit with an offset is tested only as itself, because powers drop the shifted zero.
    const powers = one.unit?.offset ? [one] : [one, powQuantity(one, 2), powQuantity(one, -1)]
    return powers.flatMap(({ unit, dim, si }) => {
      if (!unit) return []
      const back = parseUnit(unit.text)
      const typed = evaluateQuantity(`1 ${unit.text}`)
      const same =
        Math.abs(back.factor / unit.factor - 1) < 1e-12 &&
        back.offset === unit.offset &&
        sameDimension(back.dim, dim) &&
        Math.abs(typed.si / si - 1) < 1e-12
      // Failures are collected as text, so one run names all the units that do not read back.
      return same ? [] : [`${text}: ${unit.text}`]
    })
  })
  // Without this floor, an almost empty registry would pass too.
  expect(texts.size).toBeGreaterThan(1300)
  expect(wrong).toEqual([])
})

test('slips and other readings are no prefixed forms', () => {
  expect(['ht', 'dB', 'hbar', 'Pt', 'kkg', 'mmin'].filter((text) => findUnit(text))).toEqual([])
})
