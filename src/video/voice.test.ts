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

test('chapters name only apps that exist', () => {
  const named = chapters.flatMap(([, { app = [] }]) => app)
  expect(named.filter((id) => !appRegistry.get(id))).toEqual([])
})
