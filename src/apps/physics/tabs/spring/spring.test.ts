/*
 * Runs the spring from its default settings plus a few changes, then checks the written solution
 * and the bounds of the scene. The steps go through KaTeX, while the scene is tried on an endless
 * resonance and on a very long stretch.
 */
import katex from 'katex'
import { expect, test } from 'vitest'
import * as saved from '../../../../kit/frames/schema.ts'
import { startRun } from './run.ts'
import { sceneBounds } from './scene.ts'
import { FIELDS, type Settings } from './settings.ts'
import { springSteps } from './steps.ts'

const start = (changes: Partial<Settings>) => startRun({ ...saved.record(FIELDS).defaults(), ...changes })

test.each<[Partial<Settings>, string]>([
  [{ mode: 'vertical' }, 'Equilibrio colgado'],
  [{ m: 1, k: 4, b: 4 }, 'Solución'],
  [{ b: 50, forced: true }, 'Fuerza externa (estacionaria)'],
  [{ b: 1, forced: true }, 'Pico de resonancia'],
  [{ forced: true, w: Math.sqrt(20) }, 'Resonancia sin amortiguamiento'],
])('the steps of %o can be typeset, and include %s', (changes, title) => {
  const steps = springSteps(start(changes))
  expect(steps.map((step) => step.title)).toContain(title)
  // KaTeX throws on LaTeX that it cannot parse, so rendering is itself part of the check.
  for (const { latex } of steps) expect(katex.renderToString(latex)).not.toContain('indefinido')
})

test('scene and arrows keep up with a resonance that has no end', () => {
  const run = start({ forced: true, w: Math.sqrt(20) })
  // 14 400 steps of 1/240 s make 60 s; with F₀ = 2 and m = 1 the speed then nears 2·60/2 = 60 m/s.
  for (let i = 0; i < 240 * 60; i++) run.step(1 / 240)
  // F₀·t/(2m) after a minute, where the first ten seconds foresaw a sixth of it.
  expect(run.peak.v).toBeGreaterThan(58)
  expect(run.peak.x).toBeLessThanOrEqual(1.3 * run.L)
})

test('a spring that stretches by 49 m leaves room to see the block', () => {
  // The stretch is mg/k = 5·9.81/1 ≈ 49 m, against a starting displacement of only 0.05 m.
  const run = start({ mode: 'vertical', m: 5, k: 1, x0: 0.05 })
  const [, , bottom, top] = sceneBounds(run)
  expect(top - bottom).toBeLessThan(11 * run.L)
})
