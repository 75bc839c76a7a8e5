/*
 * Checks which voice is picked from short written lists, with and without the network, by
 * comparing the name alone.
 */
import { expect, test } from 'vitest'
import { chooseVoice } from './voices.ts'

/** "name language"; those named Online speak from a server. */
const voices = (...texts: string[]) =>
  texts.map((text) => {
    const [name, lang] = text.split(' ') as [string, string]
    return { name, lang, localService: !name.includes('Online') }
  })

// The order of a list matters only between voices of equal rank. `est-EE` begins with the same
// letters as Spanish but has no hyphen after `es`, so that list yields nothing.
test.each([
  [['Ana es-ES', 'Luz es-MX'], true, 'Luz'],
  [['Ana es-ES', 'Luz es_MX'], true, 'Luz'],
  [['Luz es-CO', 'SolNatural es-CO'], true, 'SolNatural'],
  [['AnaNatural es-ES', 'Luz es-419'], true, 'Luz'],
  [['Tom en-US', 'Mar es-AR', 'Paz es'], true, 'Mar'],
  [['Ana es-ES', 'SolOnline es-CO'], true, 'SolOnline'],
  [['Ana es-ES', 'SolOnline es-CO'], false, 'Ana'],
  [['Tom en-US', 'SolOnline es-CO'], false, undefined],
  [['Tom en-US', 'Tiit est-EE'], true, undefined],
])('among %j, with network %s: %s', (list, hasNetwork, name) => {
  expect(chooseVoice(voices(...list), hasNetwork)?.name).toBe(name)
})
