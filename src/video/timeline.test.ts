/*
 * Checks how the film's clock lays out chapters and finds instants, and how layers and keys follow
 * the progress of a chapter. A trial film of two chapters is set up anew before each test.
 */
import './registered-apps.ts'
import { beforeEach, expect, test } from 'vitest'
import type { VideoScene } from './chapter.ts'
import { vtKeySchedule, vtKeySequence } from './kit/device/presses.ts'
import { vtBeatWindow } from './kit/timing.ts'
import { VT } from './timeline.ts'

const chapter = (ch: string, ...beats: VideoScene['beats']): VideoScene => ({
  ch,
  icono: 'box',
  beats,
  draw() {},
})

beforeEach(() => {
  VT.partes.trial = [
    chapter('Uno', { t: 'Breve.' }, { t: 'x', v: 'a'.repeat(140) }, { t: 'Lenta.', atLeast: 7 }),
    chapter('Dos', { t: 'a'.repeat(75) }, { t: 'a'.repeat(97) }),
  ]
  // `missing` names no part, and must add no chapters.
  VT.listas.trial = ['trial', 'missing']
  VT.lista = 'trial'
  VT.escenas = []
})

test('a beat lasts as long as it is spoken, four seconds or what its picture asks', () => {
  expect(VT.capitulos().map(({ n, inicio }) => [n, inicio])).toEqual([
    [1, 0],
    [2, expect.closeTo(23.3)],
  ])
  const { beats, k } = VT.escenas[0]!
  // Six characters fall to the floor of 4 s, 140 / 14 + 0.8 makes 10.8, and 7 is asked for. With
  // 0.6 of silence before and 0.9 after, the chapter lasts 23.3.
  expect(beats.map(({ d }) => d)).toEqual([4, 10.8, 7])
  expect(k.b(1, 0.5)).toBeCloseTo(10 / 23.3)
  // A beat past the end counts as the last one.
  expect(k.b(9)).toBe(k.b(2))
})

test('seeking the start of a beat finds that beat, and the ends of the film hold', () => {
  // Starts are added up as a caller would, roundings included.
  for (const [i, { inicio, beats }] of VT.construir().entries()) {
    for (const [bi, { s }] of beats.entries()) expect(VT.ubicar(inicio + s)).toMatchObject({ i, bi })
  }
  expect(VT.ubicar(-1)).toMatchObject({ i: 0, bi: 0, lt: 0 })
  expect(VT.ubicar(VT.total + 1)).toMatchObject({ i: 1, bi: 1 })
})

test("two beats' layers are never seen together, and the last one stays", () => {
  const { k } = VT.construir()[0]!
  for (let p = 0; p < 1; p += 0.001) expect(vtBeatWindow(p, k, 0, 1) * vtBeatWindow(p, k, 1, 2)).toBe(0)
  expect(vtBeatWindow(1, k, 2, 3)).toBe(1)
})

test('a modifier is lit from its press until the key that it changes is let go', () => {
  // Five keys share the span, so each sample falls in the middle of one.
  const lit = [0.1, 0.3, 0.5, 0.7, 0.9].map((p) => vtKeySequence(p, 0, 1, '5 shift var alpha ddx'))
  expect(lit.map(({ shiftOn, alphaOn }) => (shiftOn ? 's' : '') + (alphaOn ? 'a' : ''))).toEqual([
    '',
    's',
    's',
    'a',
    'a',
  ])
  const presses = [
    [0.1, 'shift'],
    [0.5, 'sin'],
  ] as const
  // `sin`, pressed at 0.5, is held until 0.6, and shift stays lit with it.
  expect([0.3, 0.55, 0.7].map((p) => vtKeySchedule(p, presses, 0.1).shiftOn)).toEqual([true, true, false])
})
