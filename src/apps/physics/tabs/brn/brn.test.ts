/*
 * Checks what the three modes of the fluid-flow tab say in their reports. Each case lays a few
 * changes over the default settings, builds the experiment of the resulting mode and matches a
 * pattern against its whole report.
 */
import { expect, test } from 'vitest'
import * as saved from '../../../../kit/frames/schema.ts'
import { shapedPipe } from './pipe.ts'
import { FIELDS, PipePresets, type Settings } from './settings.ts'
import { drainingTank } from './tank.ts'
import { venturiMeter } from './venturi.ts'

/**
 * Callbacks do nothing and the particle lists are empty, because a report is read without painting
 * or stepping.
 */
const MODES = {
  tubo: (settings: Settings) =>
    shapedPipe(
      settings,
      [],
      () => {},
      () => {},
    ),
  venturi: (settings: Settings) => venturiMeter(settings, [], () => {}),
  torricelli: (settings: Settings) => drainingTank(settings, { t: 0 }),
}

test.each<[Partial<Settings>, RegExp]>([
  [PipePresets.Cavitación, /Cavitación: la presión mínima/],
  [{ ...PipePresets.Cavitación, P1: 60 }, /Imposible: en x = 5 m .* no aguanta tracción/],
  // The losses of the meter are in both of its readings.
  [{ modo: 'venturi', Qv: 10, Cd: 0.9, P1: 127 }, /Caída de presión[^\]]*14,98 kPa.*127 kPa \/ 112 kPa/],
  // The speeds don't need it.
  [{ modo: 'venturi', Qv: 10, mano: 'agua' }, /no marca nada.*1,27 m\/s.*5,09 m\/s/],
  [{ modo: 'torricelli', H: 2 }, /√\(2gH\)","6,263 m\/s/],
])('what is said of %o', (changes, text) => {
  const settings = { ...saved.record(FIELDS).defaults(), ...changes }
  // As one JSON string, a single pattern can span neighbouring cells. Non-breaking spaces become
  // plain ones so the patterns can be typed normally.
  expect(JSON.stringify(MODES[settings.modo](settings).report()).replaceAll('\u00A0', ' ')).toMatch(text)
})
