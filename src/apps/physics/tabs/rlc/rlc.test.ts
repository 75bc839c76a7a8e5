import { expect, test } from 'vitest'
import * as saved from '../../../../kit/frames/schema.ts'
import { acHeadline } from './ac-results.ts'
import { dcSolution } from './dc-results.ts'
import { curveFrequencies } from './resonance.ts'
import { liveLine } from './results.ts'
import { type AcRun, buildRlcScenario, type DcRun, flipSwitch } from './scenario.ts'
import { FIELDS, RLC_DC_EXAMPLES, type Settings } from './settings.ts'

const build = (changes: Partial<Settings>) => buildRlcScenario(saved.record(FIELDS).restore(changes))

/** The value of a formula as a student would read it off the screen. */
function evaluate(latex: string, t: number): number {
  const code = latex
    .replaceAll('{,}', '.')
    .replace(/\\times 10\^\{(-?\d+)\}/g, 'e$1')
    .replace(/e\^\{(.*?)\}/g, 'Math.exp($1)')
    .replace(
      /(\))?\\(cos|operatorname\{sen\})/g,
      (_, end, name) => `${end ? ')*' : ''}Math.${name === 'cos' ? 'cos' : 'sin'}`,
    )
    .replace(/\\,(?=[Mt])/g, '*')
    .replace(/\\,|\\\\&\\quad/g, '')
  return new Function('t', `return ${code}`)(t)
}

test.each([
  ...Object.values(RLC_DC_EXAMPLES),
  { kind: 'rc' },
  { kind: 'rl' },
  { R: '5', L: '1', C: '0,25', V: '3' },
] as const)('the written solution is the one that is played, also after a flip: %o', (example) => {
  const first = build(example) as DcRun
  for (const run of [first, flipSwitch(first, first.W / 11)]) {
    for (const [name, latex] of Object.entries(dcSolution(run))) {
      const t = run.W / 17
      const played = run.at(t)[name.replace('_', '') as 'i']
      expect(Math.abs(evaluate(latex, t) - played) / (name === 'i' ? run.imax : run.vmax)).toBeLessThan(2e-3)
    }
  }
})

test.each([
  ['1', 0.02, false],
  ['1', 0.11, true],
  ['0', 1000, false],
  // Near critical damping, more than 2 % is left after 5τ.
  ['99', 0.00102, false],
  ['101', 0.00116, false],
  ['101', 0.0014, true],
])('with R = %s, at %d s the steady state is announced: %s', (R, t, isSteady) => {
  expect(liveLine(build({ R }), t).includes('permanente')).toBe(isSteady)
})

test('the resonance typed with seven digits is resistive', () => {
  expect(acHeadline(build({ fuente: 'ac', f: '795.7747' }) as AcRun)).toMatch(
    /500\smA · φ\s=\s0° · resistivo/,
  )
})

test('a narrow peak is drawn to its top', () => {
  const run = build({ fuente: 'ac', R: '0.1' }) as AcRun
  expect(curveFrequencies(run).filter((f) => Math.abs(f - 795.77) < 0.8).length).toBeGreaterThan(8)
})
