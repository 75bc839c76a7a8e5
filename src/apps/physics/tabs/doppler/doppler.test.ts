/*
 * Runs five presets through the same path as the tab, from default settings with the preset's
 * fields on top to the planned scene, and looks for one expected figure in its analysis.
 */
import { expect, test } from 'vitest'
import { record } from '../../../../kit/frames/schema.ts'
import { planPass } from './pass.ts'
import { DopplerPresets, FIELDS } from './settings.ts'
import { analysisRows } from './texts.ts'

test.each([
  ['Ambulancia', '547,92 Hz'],
  ['Observador que corre', '558,31 Hz'],
  ['Ambos se mueven', '579,87 Hz'],
  ['Barrera (M = 1)', '∞ (barrera)'],
  ['Supersónico (M = 2)', '30,00°'],
])('%s: the analysis says %s', (preset, text) => {
  const [, fieldsOf] = DopplerPresets.find(([label]) => label === preset)!
  const scene = planPass({ ...record(FIELDS).defaults(), ...fieldsOf(343) })
  // No-break spaces are made plain first, so the expected texts can be typed with ordinary ones.
  expect(analysisRows(scene).join().replaceAll('\u00A0', ' ')).toContain(text)
})
