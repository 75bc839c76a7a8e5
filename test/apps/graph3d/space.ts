import { type App, expect } from '../../app.ts'

/** What the page has asked of the graphics card. */
interface Drawing {
  frames: number
  /** Buffers and textures that are alive. */
  held: number
  /** When each frame was drawn, and how many corners its meshes had. */
  log: { at: number; corners: number }[]
}

declare global {
  var drawing: Drawing
}

/** The 3D graphs with this saved record, as their user handles them. */
export async function openSpace(app: App, record?: object) {
  const { screen, page } = app
  await page.addInitScript(watchDrawing)
  if (record) await app.save('graph3d', record)
  await app.open('graph3d')
  const canvas = screen.locator('.g3d-canvas:visible')
  const entry = screen.getByLabel('Nuevo objeto 3D')
  const button = (name: string) => screen.getByRole('button', { name }).first()

  /** The frames that are drawn while ten could be. */
  const framesDrawn = () =>
    page.evaluate(async () => {
      const before = drawing.frames
      for (let k = 0; k < 10; k++) await new Promise(requestAnimationFrame)
      return drawing.frames - before
    })
  const still = () => expect.poll(framesDrawn, { intervals: [0], timeout: 40_000 }).toBe(0)

  return {
    ...{ canvas, entry, button, framesDrawn, still },
    lines: screen.locator('.graph-source'),
    notes: screen.locator('.graph-line .graph-note'),
    saved: () => page.evaluate(() => JSON.parse(localStorage.getItem('tavelo:graph3d') ?? '{}')),

    async add(line: string) {
      await entry.fill(line)
      await entry.press('Enter')
    },

    async menu(...labels: string[]) {
      await button('Menú').click()
      for (const label of labels)
        await screen.getByRole('menuitem').filter({ hasText: label }).first().click()
    },

    /** The part of the picture that is coloured, neither paper nor grey. */
    async coloured(): Promise<number> {
      await still()
      return page.evaluate(
        async (png) => {
          const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${png}`)).blob())
          const ctx = new OffscreenCanvas(image.width, image.height).getContext('2d')!
          ctx.drawImage(image, 0, 0)
          const { data } = ctx.getImageData(0, 0, image.width, image.height)
          const isColoured = (_: number, at: number) =>
            at % 4 === 0 && Math.abs(data[at]! - data[at + 1]!) + Math.abs(data[at + 1]! - data[at + 2]!) > 50
          return (4 * data.filter(isColoured).length) / data.length
        },
        (await canvas.screenshot()).toString('base64'),
      )
    },
  }
}

function watchDrawing() {
  globalThis.drawing = { frames: 0, held: 0, log: [] }
  const gl = WebGL2RenderingContext.prototype as unknown as Record<string, (...all: number[]) => unknown>
  function watch(name: string, note: (...all: number[]) => unknown) {
    const real = gl[name]!
    gl[name] = function (...all) {
      note(...all)
      return real.apply(this, all)
    }
  }
  watch('clear', () => {
    drawing.frames = drawing.log.push({ at: performance.now(), corners: 0 })
  })
  watch('drawElements', (_, count) => {
    drawing.log.at(-1)!.corners += count
  })
  for (const kind of ['Buffer', 'Texture']) {
    watch(`create${kind}`, () => drawing.held++)
    watch(`delete${kind}`, () => drawing.held--)
  }
}
