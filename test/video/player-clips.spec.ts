/*
 * Plays a short film in which both sentences are listed with clips, and checks which voice speaks.
 * `openFilm` puts the film, the saved place and one known audio element into the page before it
 * opens the player. The test then reads that element and `standIn.said`, which together tell a
 * clip from the device's voice.
 */
import type { Page } from '@playwright/test'
import { installStandInVoice } from '../../src/video/narration/stand-in-voice.ts'
import { expect, test } from '../device/fixture.ts'

/** Eight seconds of 440 Hz, as a WAV file of 8000 bytes a second. */
function tone(): Buffer {
  const samples = Buffer.from(
    Array.from({ length: 64_000 }, (_, i) => 128 + 40 * Math.sin(i * 0.11 * Math.PI)),
  )
  // Each number becomes four bytes, low byte first on common machines. So `0x1_0001` holds two
  // 16-bit ones, PCM and one channel, and `0x8_0001` holds a block of 1 byte and 8 bits a sample.
  const words = (...values: number[]) => Buffer.from(Uint32Array.from(values).buffer)
  return Buffer.concat([
    Buffer.from('RIFF'),
    words(36 + samples.length),
    Buffer.from('WAVEfmt '),
    words(16, 0x1_0001, 8000, 8000, 0x8_0001),
    Buffer.from('data'),
    words(samples.length),
    samples,
  ])
}

/** Opens a film of two sentences, each with a clip, and leaves the narrator's audio element in `window.audio`. */
async function openFilm(page: Page) {
  await page.evaluate(installStandInVoice, ['es-ES'])
  await page.evaluate(async () => {
    const load = (path: string) => import(`/src/video/${path}.ts`)
    const [{ abrirVideo }, { VT }, { NarrationManifest }] = await Promise.all(
      ['index', 'timeline', 'narration/clips'].map(load),
    )
    const beats = [{ t: 'Grabada', atLeast: 20 }, { t: 'Perdida' }]
    VT.partes.trial = [{ ch: 'Prueba', icono: 'calculator', draw() {}, beats }]
    VT.listas[VT.lista] = ['trial']
    NarrationManifest.frases = { Grabada: ['00000000000000aa.mp3', 8], Perdida: ['00000000000000bb.mp3', 2] }
    localStorage.setItem('tavelo:video', '{"t": 3.6}')
    const audio = new Audio()
    // Every later `new Audio()` yields this same element, so the test can read what the player
    // does with it.
    Object.assign(window, { audio, Audio: new Proxy(Audio, { construct: () => audio }) })
    await abrirVideo()
  })
}

test('a clip takes over in mid-sentence, at the chosen speed; a sentence from its start is for the device to read', async ({
  device: { page },
}) => {
  await page.route('**/video_voz/*aa.mp3', (route) =>
    route.fulfill({ body: tone(), contentType: 'audio/wav', headers: { 'accept-ranges': 'bytes' } }),
  )
  await openFilm(page)
  // The wait begins before the click, or a quick request would be missed.
  const prefetch = page.waitForRequest(/bb\.mp3/)
  await page.locator('.vt-grande').click()
  await prefetch
  await page.waitForFunction('audio.played.length > 0')
  expect(await page.evaluate('audio.played.start(0)')).toBeCloseTo(3, 1)
  await page.getByRole('combobox', { name: 'Velocidad' }).selectOption('1,5×')
  expect(await page.evaluate('audio.playbackRate')).toBe(1.5)
  await page.locator('.vt-play').click()
  expect(await page.evaluate('[audio.paused, standIn.said]')).toEqual([true, []])

  const line = page.locator('.vt-linea')
  // 20.4 of 25.5 is 80 % of the line, just past the 20 seconds asked for the first sentence.
  await line.click({ position: { x: ((await line.boundingBox())!.width * 20.4) / 25.5, y: 10 } })
  await page.locator('.vt-play').click()
  await expect.poll(() => page.evaluate('standIn.said[0]?.text')).toBe('Perdida')
})
