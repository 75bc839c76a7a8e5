import { expect, test } from 'vitest'
import * as saved from '../../../../kit/frames/schema.ts'
import { press } from './press.ts'
import { FIELDS, type Settings } from './settings.ts'
import { vessels } from './vessels.ts'

const settingsWith = (changes: Partial<Settings>) => ({ ...saved.record(FIELDS).defaults(), ...changes })

test.each<[Partial<Settings>, string]>([
  [{ sup: 'glicerina' }, 'La glicerina es más densa que el agua'],
  [{ sup: 'agua' }, 'el mismo líquido'],
  [{ D1: 10, D2: 9 }, 'El émbolo grande debe tener más diámetro'],
])('%o is refused', (changes, reason) => {
  const settings = settingsWith(changes)
  const solve = () =>
    changes.D2 ? press(settings, () => {}, { strength: 0, d1: 0 }) : vessels(settings, () => {})
  expect(solve).toThrow(reason)
})
