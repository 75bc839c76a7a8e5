import { expect, test } from 'vitest'
import type { AppPlugin } from '../shell/apps/contract.ts'
import { appRegistry } from '../shell/apps/registry.ts'

// As at the start of the application: a subtitle may name an app's number.
const plugins = import.meta.glob<AppPlugin>('../apps/*/plugin.ts', { eager: true, import: 'default' })
for (const plugin of Object.values(plugins).sort((a, b) => a.order - b.order)) appRegistry.register(plugin)
const chapters = [...(await import('./lessons/parts.ts')).LESSONS, ...(await import('./reel/list.ts')).REEL]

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
