import katex from 'katex'
import { expect, test } from 'vitest'
import * as saved from '../../../../kit/frames/schema.ts'
import { displayUnit, readInitial, solveProcess, withInitial, withMoles } from './process.ts'
import { FIELDS, type Settings, UNITS } from './settings.ts'
import { gasLawSteps } from './steps.ts'

const solve = (changes: Partial<Settings>) => solveProcess({ ...saved.record(FIELDS).defaults(), ...changes })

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
  for (const { latex } of steps) expect(katex.renderToString(latex)).not.toContain('indefinido')
})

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

test.each<[Partial<Settings>, RegExp]>([
  [{ law: 'gaylussac', uP: 'Pa', P1: '101325', uT: 'K', T1: '300', T2: 450 }, /101325.*450.*300.*151988/],
  [{ law: 'charles', V1: '22,414', T1: '0', T2: 1273.15 }, /22\{,\}414.*1273\{,\}15.*273\{,\}15.*104\{,\}5/],
])('the data of %o go into the formula unrounded', (changes, formula) => {
  expect(gasLawSteps(solve(changes))[2]!.latex).toMatch(formula)
})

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
] as const)('%s₁ takes %s as %s in %s', (variable, typed, number, unit, si) => {
  const before = saved.record(FIELDS).defaults()
  const after = { ...before, ...withInitial(before, variable, typed) }
  expect([after[`${variable}1`], after[`u${variable}`]]).toEqual([number, unit])
  expect(readInitial(after, variable)).toBeCloseTo(si, 9)
  // The final volume keeps its ratio to the initial one.
  if (variable === 'V') expect(after.V2 / si).toBeCloseTo(1.5)
})

test.each(['300 atm', '2 MPa', 'K'])('a pressure or temperature of %s is refused', (typed) => {
  const before = saved.record(FIELDS).defaults()
  const variable = typed === '300 atm' ? 'T' : 'P'
  expect(() => readInitial({ ...before, ...withInitial(before, variable, typed) }, variable)).toThrow(
    'Escribe',
  )
})

test('the range of a very cold gas is not reversed', () => {
  const [low, high] = solve({ law: 'charles', uT: 'K', T1: '0,2', T2: 0.3 }).ranges.T
  expect([low, high]).toEqual([expect.closeTo(0.04), expect.closeTo(0.6)])
})

test.each<[Partial<Settings>, Partial<Settings>, string]>([
  // 2 mol at 25 °C in 10 L, asked for before and after the volume is written.
  [{ V1: '10' }, { P1: '1', V1: expect.stringMatching(/^48,93\d\d$/) as string }, 'V'],
  [{ V1: '5', V2: 0.01 }, { P1: expect.stringMatching(/^4,893\d\d$/) as string, V1: '10', V2: 0.02 }, 'P'],
])('what is not written follows from the amount of gas', (before, after, found) => {
  let settings = { ...saved.record(FIELDS).defaults(), ...before }
  const write = (changes: Partial<Settings>) => Object.assign(settings, changes)
  if (found === 'P') write(withInitial(settings, 'V', '10'))
  settings = write(withMoles(settings, 2))
  expect(settings).toMatchObject(after)
  expect(solveProcess(settings)).toMatchObject({ found, n: expect.closeTo(2) })
  // A temperature that is written now changes the amount, and the answer is none any more.
  expect(solveProcess({ ...settings, ...withInitial(settings, 'T', '50') }).found).toBe(false)
})
