/*
 * Checks the texts of the chapters against what can be spoken, the clips on disk and the
 * registered apps. The reel takes part only in the first check; clips and apps are asked of the
 * lessons.
 */
import './registered-apps.ts'
import { readdirSync, statSync } from 'node:fs'
import { expect, test } from 'vitest'
import { appRegistry } from '../shell/apps/registry.ts'
import { LESSONS } from './lessons/parts.ts'
import { clipFor } from './narration/clips.ts'
import { REEL } from './reel/list.ts'

const chapters = [...LESSONS, ...REEL]

test('no symbol, digit or key glyph reaches the voice', () => {
  const unspeakable = chapters.flatMap(([file, { beats }]) =>
    beats.flatMap(({ t, v = t }, i) => {
      // Finds what is neither a Spanish letter, a space nor common punctuation; a text with such
      // signs needs a `v` that spells them out.
      const signs = v.match(/[^a-záéíóúüñ ,.;:¿?¡!]/gi)
      return signs ? `${file}, beat ${i}: ${signs.join(' ')}` : []
    }),
  )
  expect(unspeakable).toEqual([])
})

test('every sentence has a whole clip; `npm run narrate` makes those that are missing', () => {
  const folder = new URL('../../public/video_voz/', import.meta.url)
  const bytesPerSecond = 3000
  const texts = [...LESSONS.values()].flatMap(({ beats }) => beats.map(({ t, v = t }) => v))
  const faults = texts.flatMap((text) => {
    const [file, seconds] = clipFor(text) ?? []
    if (!file || !seconds) return `no clip: ${text}`
    // A file that is not there counts as 0 bytes, and so is reported.
    const size = statSync(new URL(file, folder), { throwIfNoEntry: false })?.size ?? 0
    const charactersPerSecond = (text.length * bytesPerSecond) / size
    // At 3000 bytes a second, 30 000 bytes last 10 s; 140 characters in them make 14 a second,
    // between the bounds of 9 and 20.
    const isWhole = Math.abs(size / bytesPerSecond - seconds) < 0.1 && charactersPerSecond < 20
    return isWhole && charactersPerSecond > 9 ? [] : `${seconds} s, ${size} bytes: ${text}`
  })
  expect(faults).toEqual([])
  // Equal sentences share a clip, and a leftover file breaks the count.
  expect(readdirSync(folder)).toHaveLength(new Set(texts).size)
})

test('the help of every app has a lesson to start, and lessons name only apps that exist', () => {
  const named = new Set([...LESSONS.values()].flatMap(({ app = [] }) => app))
  expect(named).toEqual(new Set(appRegistry.list().map(({ id }) => id)))
})
