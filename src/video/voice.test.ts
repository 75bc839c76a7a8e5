import './registered-apps.ts'
import { expect, test } from 'vitest'
import { appRegistry } from '../shell/apps/registry.ts'
import { LESSONS } from './lessons/parts.ts'
import { REEL } from './reel/list.ts'

const chapters = [...LESSONS, ...REEL]

test('no symbol, digit or key glyph reaches the voice', () => {
  const unspeakable = chapters.flatMap(([file, { beats }]) =>
    beats.flatMap(({ t, v = t }, i) => {
      const signs = v.match(/[^a-záéíóúüñ ,.;:¿?¡!]/gi)
      return signs ? `${file}, beat ${i}: ${signs.join(' ')}` : []
    }),
  )
  expect(unspeakable).toEqual([])
})

test('the help of every app has a lesson to start, and lessons name only apps that exist', () => {
  const named = new Set([...LESSONS.values()].flatMap(({ app = [] }) => app))
  expect(named).toEqual(new Set(appRegistry.list().map(({ id }) => id)))
})
