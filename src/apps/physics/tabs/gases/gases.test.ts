/*
 * Checks the gas tab without a screen: typed texts go through withInitial and withFinal into
 * settings, solveProcess turns these into two states in SI units, and gasLawSteps turns the
 * process into LaTeX and reasons. The settings start from the defaults of FIELDS. Much depends on
 * their `written` list, which keeps the order in which values were entered and so decides which
 * value is computed. The later tests replay such entries one at a time through write.
 */
import katex from 'katex'
import { expect, test } from 'vitest'
import * as saved from '../../../../kit/frames/schema.ts'
import { askedStates, displayUnit, readMeasure, solveProcess, withFinal, withInitial } from './process.ts'
import { FIELDS, type Settings, UNITS } from './settings.ts'
import { gasLawSteps } from './steps.ts'

const solve = (changes: Partial<Settings>) => solveProcess({ ...saved.record(FIELDS).defaults(), ...changes })

// 10000 cm³ is 0.01 m³, the same as V₂, hence no change. 313.15 K is 40 °C, twice the 20 that was
// typed, so a ratio taken in Celsius would double the volume. 0 °F is about 255 K, so ending at
// 200 K is a cooling.
test.each<[Partial<Settings>, RegExp]>([
  [{ V2: 0.005 }, /la presión sube\.$/],
  [{ V2: 0.01, uV: 'cm³', V1: '10000' }, /no cambia\.$/],
  [{ law: 'charles', T1: '20', T2: 313.15 }, /^Al calentar.* Con °C saldría 20\sL: ¡falso!$/],
  [{ law: 'charles', T2: 200, uT: 'K', T1: '300' }, /^Al enfriar.*pesas\.$/],
  [{ law: 'charles', T2: 298.15 }, /tampoco\.$/],
  [{ law: 'gaylussac', uT: 'F', T1: '0', T2: 200 }, /la presión baja\.$/],
  [{ law: 'general' }, /^Junta/],
])('the reason for %o is %s', (changes, reason) => {
  const steps = gasLawSteps(solve(changes))
  expect(steps[2]!.why).toMatch(reason)
  // KaTeX throws on LaTeX that it cannot parse, so rendering is already a check in itself.
  for (const { latex } of steps) expect(katex.renderToString(latex)).not.toContain('indefinido')
})

// fieldText takes the fewest digits that come within 1e-11 of the value, so 14,7 must not return
// with a tail of nines. A tiny rounding remainder at 0 °F has no significant digits that give 0,
// so 0 itself is tried first.
test.each([
  ['P', 'atm', '1'],
  ['P', 'psi', '14,7'],
  ['V', 'L', '22,4'],
  ['T', 'F', '0'],
  ['T', 'C', '36,6'],
] as const)('%s in %s comes back from every other unit as %s', (variable, from, text) => {
  const convert = (text: string, a: string, b: string) =>
    displayUnit(b).fieldText(displayUnit(a).toSI(Number(text.replace(',', '.'))))
  for (const other of UNITS[variable]) expect(convert(convert(text, from, other), other, from)).toBe(text)
})

// 101325 × 450 / 300 is 151987.5, shown as 151988 because digitsOf keeps a whole part of up to
// nine digits. 22.414 × 1273.15 / 273.15 is about 104.47, shown with four digits. The braces stop
// TeX from putting a space after the decimal comma.
test.each<[Partial<Settings>, RegExp]>([
  [{ law: 'gaylussac', uP: 'Pa', P1: '101325', uT: 'K', T1: '300', T2: 450 }, /101325.*450.*300.*151988/],
  [{ law: 'charles', V1: '22,414', T1: '0', T2: 1273.15 }, /22\{,\}414.*1273\{,\}15.*273\{,\}15.*104\{,\}5/],
])('the data of %o go into the formula unrounded', (changes, formula) => {
  expect(gasLawSteps(solve(changes))[2]!.latex).toMatch(formula)
})

// A unit of the list is matched without regard to case. Any other is converted and told where its
// text is shortest: 1013 hPa would be 101300 in Pa but 101,3 in kPa, one character less. Without a
// unit, as in 2√4, the one already chosen stays.
test.each([
  ['T', '300 K', '300', 'K', 300],
  ['T', '300k', '300', 'K', 300],
  ['T', '25 ºC', '25', 'C', 298.15],
  ['P', '101,325kPa', '101,325', 'kPa', 101325],
  ['P', '2·10^5 Pa', '2·10^5', 'Pa', 2e5],
  ['V', '500 mL', '500', 'mL', 5e-4],
  ['V', '20 cm^3', '20', 'cm³', 2e-5],
  ['V', '2 m3', '2', 'm³', 2],
  ['V', '2√4', '2√4', 'L', 4e-3],
  ['V', '5 dm³', '5', 'L', 5e-3],
  ['P', '1013 hPa', '101,3', 'kPa', 101300],
] as const)('%s₁ takes %s as %s in %s', (variable, typed, number, unit, si) => {
  const before = saved.record(FIELDS).defaults()
  const after = { ...before, ...withInitial(before, variable, typed) }
  expect([after[`${variable}1`], after[`u${variable}`]]).toEqual([number, unit])
  // Nine decimals allow an error of 5e-10 in SI units, small even beside a volume of 2e-5 m³.
  expect(solveProcess(after).s1[variable]).toBeCloseTo(si, 9)
  // The final volume keeps its ratio to the initial one.
  if (variable === 'V') expect(after.V2 / si).toBeCloseTo(1.5)
})

// For P and T, withInitial stores a text that it cannot read as it stands. The error comes from
// solveProcess, where readMeasure gives NaN and solveInitial demands a number.
test.each(['300 atm', '2 kg', 'K'])('a pressure or temperature of %s is refused', (typed) => {
  const before = saved.record(FIELDS).defaults()
  const variable = typed === '300 atm' ? 'T' : 'P'
  expect(() => solveProcess({ ...before, ...withInitial(before, variable, typed) })).toThrow('Escribe')
})

test('the range of a very cold gas is not reversed', () => {
  // 0.2 × 0.2 K is 0.04 K and 3 × 0.2 K is 0.6 K. T₂ = 0.3 K lies between them and so moves
  // neither end.
  const [low, high] = solve({ law: 'charles', uT: 'K', T1: '0,2', T2: 0.3 }).ranges.T
  expect([low, high]).toEqual([expect.closeTo(0.04), expect.closeTo(0.6)])
})

/** What is written into the fields, as "V1 10 L" or "P2 3", one after the other. */
function write(settings: Settings, ...entries: string[]): Settings {
  // A shallow copy is enough, since withInitial and withFinal build a new `written` list and leave
  // the old one alone. The caller can start from the same settings again.
  const after = { ...settings }
  for (const entry of entries) {
    const [, variable, state, text] = /^(.)(.) (.*)$/.exec(entry) as unknown as [string, 'P', string, string]
    // Read with the units as the earlier entries left them: "P2 3" means 3 atm after "P1 2 atm".
    // Only a final value is stored in SI units; an initial one stays text.
    const value = readMeasure(after, variable, text)
    Object.assign(
      after,
      state === '1' ? withInitial(after, variable, text) : withFinal(after, variable, value),
    )
  }
  return after
}

/**
 * The items must be distinct, because the filter drops all copies of the first one. Three items
 * give 6 orders and five give 120.
 */
const orders = <Item>(items: readonly Item[]): Item[][] =>
  items.length < 2
    ? [[...items]]
    : items.flatMap((first) => orders(items.filter((item) => item !== first)).map((rest) => [first, ...rest]))

/** Problems as textbooks set them, one after the other on the same screen. */
const PROBLEMS: [string, Settings['law'], string[], string, number][] = [
  ['the pressure of 2 mol in 10 L at 300 K', 'boyle', ['n1 2', 'V1 10 L', 'T1 300 K'], 'P1', 498_868],
  ['the volume of a mole at 0 °C and 1 atm', 'boyle', ['n1 1 mol', 'T1 0 C', 'P1 1 atm'], 'V1', 0.022414],
  ['the moles in 5 L at 2 atm and 27 °C', 'charles', ['P1 2 atm', 'V1 5 L', 'T1 27 C'], 'n1', 0.40602],
  ['the temperature of 0.5 mol in 10 L at 1 atm', 'general', ['n1 0,5', 'V1 10 L', 'P1 1 atm'], 'T1', 243.73],
  ['2 L at 3 atm let out into 6 L', 'boyle', ['P1 3 atm', 'V1 2 L', 'V2 6 L'], 'P2', 101_325],
  ['10 L at 2 atm pressed to 5 atm', 'boyle', ['P1 2 atm', 'V1 10 L', 'P2 5 atm'], 'V2', 0.004],
  ['5 L heated from 300 K to 450 K', 'charles', ['V1 5 L', 'T1 300 K', 'T2 450 K'], 'V2', 0.0075],
  ['3 L at 27 °C heated until they are 4 L', 'charles', ['V1 3 L', 'T1 27 C', 'V2 4 L'], 'T2', 400.2],
  [
    'a tyre of 2 atm at 20 °C in the sun at 60 °C',
    'gaylussac',
    ['P1 2 atm', 'T1 20 C', 'T2 60 C'],
    'P2',
    230_302,
  ],
  [
    'a can of 1 atm at 300 K that bursts at 3 atm',
    'gaylussac',
    ['P1 1 atm', 'T1 300 K', 'P2 3 atm'],
    'T2',
    900,
  ],
  [
    'a balloon of 4 L at 1 atm and 300 K where there are 0.5 atm and 240 K',
    'general',
    ['P1 1 atm', 'V1 4 L', 'T1 300 K', 'P2 0,5 atm', 'T2 240 K'],
    'V2',
    0.0064,
  ],
]

test('a textbook problem has its answer in whatever order its data are written, and after any other', () => {
  const first = saved.record(FIELDS).defaults()
  // What the other problems leave behind, with their units and `written` lists, is where the next
  // one starts. The law can be set after writing, as neither withInitial nor withFinal reads it.
  const left = PROBLEMS.map(([, law, data]) => ({ ...write(first, ...data), law }))
  for (const [problem, law, data, asked, answer] of PROBLEMS) {
    for (const before of [first, ...left]) {
      for (const order of orders(data)) {
        const settings = write({ ...before, law }, ...order)
        const { s1, s2, n, follows, result } = solveProcess(settings)
        const value = asked[1] === '2' ? s2[asked[0] as 'P'] : { ...s1, n }[asked[0] as 'P']
        // The ratio makes the tolerance relative, about 0.00005, for answers that run from 0.004
        // m³ to 498,868 Pa.
        expect(value / answer, `${problem}: ${order.join(', ')}`).toBeCloseTo(1, 4)
        expect([`${follows}1`, `${result}2`]).toContain(asked)
        expect(askedStates(settings)).toContain(Number(asked[1]))
      }
    }
  }
})

// Values never written count as oldest, and among equals the first name in the list wins. That
// list has V before P, but once both n₁ and T₁ are written it has P before V.
test.each([
  // 2 mol at 25 °C: before a volume is written it is V₁ that changes, and then P₁.
  [['n1 2'], 'V', 0.04893],
  [['V1 10', 'n1 2'], 'P', 495_782],
  [['n1 2', 'V1 10'], 'P', 495_782],
  // The 10 L stood there already.
  [['n1 2', 'T1 300 K'], 'P', 498_868],
] as const)('after %o, %s₁ follows', (entries, follows, value) => {
  const process = solveProcess(write(saved.record(FIELDS).defaults(), ...entries))
  expect(process).toMatchObject({ follows, n: 2 })
  expect(process.s1[follows] / value).toBeCloseTo(1, 3)
})

// In the last case n₁ comes after V₂, so the initial state is asked for first. In the second only
// P₁ and V₁ follow P₂, which is neither an amount nor a whole state, so the final one is meant.
test.each<[Settings['law'], string[], (1 | 2)[]]>([
  // T₁ follows from the last problem's n. No answer of Boyle's rests on it; one of Charles's does.
  ['boyle', ['T1 27 C', 'n1 0,5', 'V1 5', 'P1 1', 'V1 12', 'P2 3'], [2]],
  ['boyle', ['T1 27 C', 'n1 0,5', 'P2 3', 'P1 1', 'V1 12'], [2]],
  ['charles', ['T1 27 C', 'n1 0,5', 'P1 1', 'V1 12', 'T2 400 K'], [2, 1]],
  ['boyle', ['V2 8', 'n1 0,5', 'P1 1', 'V1 12'], [1, 2]],
])('by %s, after %o, the answer names the computed values of the states %o', (law, entries, states) => {
  expect(askedStates({ ...write(saved.record(FIELDS).defaults(), ...entries), law })).toEqual(states)
})

test('the amount of the last gas is emptied, and the temperature that was written counts again', () => {
  const settings = write(saved.record(FIELDS).defaults(), 'T1 27 C', 'n1 0,5', 'V1 10', 'P1 2', 'P2 5')
  // T₁ is the oldest of the four entries and is computed, but its field still holds 27. Emptying
  // n₁ makes n the unknown, and the 27 °C are read again as 300.15 K.
  expect(solveProcess(settings).follows).toBe('T')
  expect(solveProcess(write(settings, 'n1 '))).toMatchObject({
    follows: 'n',
    s1: { T: 300.15 },
    n: expect.closeTo(0.812, 3),
  })
})

test('a final volume that was written stays when the initial one is written after it', () => {
  // Were V₂ not in `written`, withVolume would scale it along with V₁, and going from 10 L to 5 L
  // would halve it.
  const settings = write(saved.record(FIELDS).defaults(), 'V2 20 L', 'V1 5 L')
  expect(solveProcess(settings).s2.V).toBe(0.02)
})

test.each<[Settings['law'], string[]]>([
  ['boyle', ['n1 2', 'V1 10', 'P2 3']],
  ['charles', ['V2 3', 'P1 2', 'V1 4', 'n1 1']],
  ['gaylussac', ['P2 3', 'P1 2', 'T1 300 K', 'n1 1']],
  ['general', ['n1 1', 'P2 3', 'V2 4']],
])('the steps of %s after %o name what is sought, and typeset', (law, entries) => {
  const process = solveProcess({ ...write(saved.record(FIELDS).defaults(), ...entries), law })
  const steps = gasLawSteps(process)
  for (const { latex } of steps) expect(katex.renderToString(latex)).not.toMatch(/indefinido|undefined|NaN/)
  // n₁ is written in each case, so what follows is P, T, V and V in turn, never n.
  expect(steps[0]!.latex + steps[1]!.latex).toContain(`${process.follows}_1 &= \\frac`)
  expect(steps.map(({ latex }) => latex).join()).toContain(`${process.result}_2 &= `)
})
