import '../registered-apps.ts'
import { afterEach, expect, test, vi } from 'vitest'
import { examController } from '../../shell/exam/controller.ts'
import { createNarrator } from '../narration/narrator.ts'
import { installStandInVoice } from '../narration/stand-in-voice.ts'
import { VT } from '../timeline.ts'
import { Playback } from './playback.ts'
import { readPlayerState } from './saved-state.ts'

// Three chapters of 9.5 s, each with beats of 4 s at 0.6 and 4.6.
VT.partes.trial = ['A', 'B', 'C'].map((ch) => ({
  ch,
  icono: 'calculator',
  draw() {},
  beats: [{ t: `${ch} 1`, v: `${ch} uno` }, { t: `${ch} dos` }],
}))
VT.listas.trial = ['trial']
VT.lista = 'trial'
VT.construir()

function watch(saved: object = {}, languages = ['es-ES']) {
  installStandInVoice(languages)
  vi.stubGlobal('navigator', { onLine: true })
  vi.stubGlobal(
    'Audio',
    class {
      async play() {}
    },
  )
  const seen = { notices: 0, savedAt: -1 }
  const state = readPlayerState({ get: () => JSON.stringify(saved) })
  const playback = new Playback(VT, createNarrator(), state, {
    onChange() {},
    onSentence(isHeard) {
      if (!isHeard) seen.notices++
    },
    save({ t }) {
      seen.savedAt = t
    },
  })
  playback.begin()
  const run = (seconds: number, eachFrame = () => {}) => {
    for (let frame = 0; frame < seconds * 50; frame++) {
      playback.advance(0.02)
      eachFrame()
    }
  }
  return { playback, state, seen, run }
}

const said = () => standIn.said.map(({ text }) => text)

afterEach(() => vi.restoreAllMocks())

test('a clock that is set back neither rewinds the film nor cuts the sentence', () => {
  const { playback, state, run } = watch()
  playback.play()
  run(6, () => state.t < 4 && standIn.finish())
  playback.advance(-3)
  expect(state.t).toBeCloseTo(6)
  expect(standIn.said.at(-1)).not.toHaveProperty('end')
})

test('every sentence is read once, in its spoken form, and at the end the film stops and rewinds', () => {
  const { playback, seen, run } = watch({ vel: 1.5 })
  playback.play()
  run(18.9, standIn.finish)
  expect(playback.isPlaying).toBe(true)
  run(0.2)
  expect(said()).toEqual(['A uno', 'A dos', 'B uno', 'B dos', 'C uno', 'C dos'])
  expect(standIn.said[0]!.rate).toBeCloseTo(1.47)
  expect([playback.isPlaying, seen]).toEqual([false, { notices: 0, savedAt: 0 }])
})

test('the picture waits for a long sentence, and only a beat longer for one that hangs', () => {
  const { playback, state, run } = watch()
  playback.play()
  run(2)
  expect(state.t).toBeCloseTo(2)
  run(4)
  expect(state.t).toBeCloseTo(4.55)
  standIn.finish()
  run(7.9)
  expect(state.t).toBeCloseTo(8.55)
  run(1.2)
  expect(said()).toEqual(['A uno', 'A dos', 'B uno'])
})

test('a sentence that a pause cuts off is said again from its start, and one that was said is not', () => {
  const { playback, state, run } = watch()
  playback.play()
  run(2)
  playback.pause()
  expect(state.t).toBeCloseTo(2)
  playback.play()
  expect(state.t).toBeCloseTo(0.61)
  run(2)
  standIn.finish()
  playback.toggle()
  playback.toggle()
  expect([state.t.toFixed(2), said()]).toEqual(['2.61', ['A uno', 'A uno']])
})

test('a viewing that begins in mid-sentence finds no voice of the device for it', () => {
  const { playback, state } = watch({ t: 7 })
  playback.play()
  expect([state.t, said()]).toEqual([7, []])
})

test.each([
  [5.1, ['A uno', 'A dos'], 0],
  [5.3, ['A uno'], 1],
])('a seek to %d s, with a beat at 4.6, reads %j and gives %d notices', (t, texts, notices) => {
  const { playback, seen, run } = watch()
  playback.play()
  playback.seekTo(t)
  run(1)
  expect([said(), standIn.said[0]!.end, seen.notices]).toEqual([texts, 'cut', notices])
})

test('without a Spanish voice there is one notice a viewing; a voice that comes late is used', () => {
  const { playback, seen, run } = watch({}, ['en-US'])
  playback.play()
  run(30)
  expect([said(), seen.notices]).toEqual([[], 1])
  playback.begin()
  playback.play()
  expect(seen.notices).toBe(2)
  standIn.setVoices([{ lang: 'es_MX', localService: true }])
  run(0.1)
  expect(said()).toEqual(['A uno'])
})

test('a sentence that fails is reported and holds nothing up', () => {
  const { playback, state, seen, run } = watch()
  playback.play()
  standIn.fail()
  run(5)
  expect(seen.notices).toBe(1)
  expect(state.t).toBeCloseTo(5)
})

test.each([
  ['connected', true, true, 1],
  ['offline', false, true, 0],
  ['in an exam without network', true, false, 0],
])('a voice on a server, %s', (_, onLine, isAllowed, sentences) => {
  const { playback } = watch()
  standIn.setVoices([{ lang: 'es-CO', localService: false }])
  vi.stubGlobal('navigator', { onLine })
  vi.spyOn(examController, 'allowsNetwork').mockReturnValue(isAllowed)
  playback.play()
  expect(said()).toHaveLength(sentences)
})

test.each([
  [9.5 + 1.5, -1, 0.01],
  [9.5 + 2.5, -1, 9.51],
  [1, -1, 0.01],
  [1, 1, 9.51],
  [22, 1, 22],
] as const)('from %d s, %d chapter leads to %d s', (t, by, to) => {
  const { playback, state } = watch({ t })
  playback.jumpChapter(by)
  expect(state.t).toBeCloseTo(to)
})

test('a chapter or a saved place beyond the film is brought inside it', () => {
  const { playback, state } = watch({ t: 1e9 })
  expect(state.t).toBeCloseTo(28.5)
  playback.playChapter(998)
  expect(state.t).toBeCloseTo(19.01)
})

test.each(['{"t":"x","vel":0,"cc":1,"voz":null,"caps":"no"}', '{"t":-3,"vel":"x"}', '[1]', '{broken'])(
  'what cannot be used of %s takes its default',
  (text) => {
    expect(readPlayerState({ get: () => text })).toEqual({ t: 0, vel: 1, cc: true, voz: true, caps: true })
  },
)
