/*
 * Drives the laboratory's plots with a real mouse and checks how their views react to zooming,
 * dragging, hiding and a change of theme. The tests reach an exhibit through open, which leaves
 * the pointer on the canvas, and then read the view from text outputs beside the plots rather than
 * from pixels. Views settle after drawing, so expected changes are polled for before a value is
 * kept for comparison.
 */
import type { Locator, Page } from '@playwright/test'
import { test as base, Device, expect } from '../device/fixture.ts'

/** The device with the laboratory's exhibits for apps. */
const test = base.extend<{ device: Device }>({
  // Replaces the device fixture with one on the laboratory page, so tests take device as usual and
  // still share its page object.
  async device({ page, address }, use) {
    await use(new Device(page, new URL('../lab/index.html', address).href))
  },
})

// Tall enough to see a whole plot over the keypad.
test.use({ viewport: { width: 900, height: 1400 } })

const figure = (page: Page, name: string) => page.getByRole('img', { name })

async function open(device: Device, exhibit: string, name: string): Promise<Locator> {
  await device.start()
  await device.open(exhibit)
  const canvas = figure(device.page, name)
  await canvas.scrollIntoViewIfNeeded()
  // Wheel events go to wherever the pointer is, so it must rest on the canvas before a test turns
  // the wheel.
  await canvas.hover()
  return canvas
}

/**
 * The first two numbers are the left and right edges of x; field plots add two more for y.
 */
const edges = async (page: Page) => (await page.getByLabel('Vista').innerText()).split(' ').map(Number)

test.describe('a chart', () => {
  test('shows its data whole until the reader zooms, and again after a double click', async ({
    device,
    page,
  }) => {
    const chart = await open(device, 'plots', 'Datos')
    const other = page.getByRole('button', { name: 'Otros datos' })
    await expect.poll(async () => (await edges(page))[1]).toBeGreaterThan(23)
    await other.click()
    await expect.poll(async () => (await edges(page))[1]).toBeGreaterThan(69)

    await chart.hover()
    await page.mouse.wheel(0, -200)
    await expect.poll(async () => (await edges(page))[1]).toBeLessThan(69)
    const chosen = await edges(page)
    // After a zoom, new data must leave the chosen view alone. The double click below gives that
    // up and fits the newest data, hence a right edge beyond 207 and not merely beyond 69.
    await other.click()
    expect(await edges(page)).toEqual(chosen)

    await chart.dblclick()
    await expect.poll(async () => (await edges(page))[1]).toBeGreaterThan(207)
  })

  test('keeps its view while it is hidden', async ({ device, page }) => {
    const chart = await open(device, 'plots', 'Datos')
    await page.mouse.wheel(0, -200)
    await expect.poll(async () => (await edges(page))[1]).toBeLessThan(23)
    const chosen = await edges(page)
    await device.press('home')
    await expect(chart).toBeHidden()
    await device.open('plots')
    await expect(chart).toBeVisible()
    expect(await edges(page)).toEqual(chosen)
  })

  test('takes the colours of another theme at once', async ({ device, page }) => {
    const chart = await open(device, 'plots', 'Datos')
    // Reads one pixel near the corner as red, green, blue and alpha, where the background shows.
    const paper = () =>
      chart.evaluate((canvas: HTMLCanvasElement) => [
        ...canvas.getContext('2d')!.getImageData(2, 2, 1, 1).data,
      ])
    expect(await paper()).toEqual([0xff, 0xfe, 0xfb, 255])
    await page.evaluate(() => {
      document.documentElement.dataset.theme = 'grafito'
    })
    await expect.poll(paper).toEqual([0x10, 0x11, 0x15, 255])
  })
})

for (const [exhibit, name] of [
  ['plots', 'Curvas'],
  ['plots', 'Polares'],
  ['field plots', 'Mapa de alturas'],
  ['tool plane', 'Triángulo'],
] as const) {
  test(`${name}: no zoom freezes the page`, async ({ device, page }) => {
    await open(device, exhibit, name)
    // Four turns zoom in by 18000 in all, five zoom out by 45000 and the last comes back by 9000,
    // so both extremes of scale get drawn and dragged.
    for (const turn of [-3000, -3000, -3000, -9000, 9000, 9000, 9000, 9000, 9000, -9000]) {
      await page.mouse.wheel(0, turn)
      await page.mouse.down()
      await page.mouse.move(200, 200)
      await page.mouse.up()
      // The drag left the pointer at (200, 200) of the page; the next turn needs it over the
      // figure again.
      await figure(page, name).hover()
      const pause = await page.evaluate(async () => {
        const began = performance.now()
        // The timer set inside the frame callback fires only once that frame's work is done, so
        // the measured time includes a slow redraw.
        await new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
        return performance.now() - began
      })
      expect(pause).toBeLessThan(1000)
    }
  })
}

test('a field keeps its scale through every hide and show', async ({ device, page }) => {
  await open(device, 'field plots', 'Curvas y región')
  await page.mouse.wheel(0, 100)
  await expect.poll(() => edges(page)).toHaveLength(4)
  const before = await edges(page)
  // Several rounds make even a small drift in scale add up until it shows.
  for (let i = 0; i < 3; i++) {
    await device.press('home')
    await device.open('field plots')
  }
  await figure(page, 'Curvas y región').hover()
  await page.mouse.wheel(0, -100)
  await expect.poll(() => edges(page)).not.toEqual(before)
  const after = await edges(page)
  // A turn of −100 scales the span by exp(−0.15) ≈ 0.861, so a width of 6 would become about 5.16.
  // Any change of scale while hidden would spoil this ratio.
  expect(after[1]! - after[0]!).toBeCloseTo((before[1]! - before[0]!) * Math.exp(-0.15), 2)
})

test('a plane: drag a point, place one, stretch an axis, move with the keypad', async ({ device, page }) => {
  const plane = await open(device, 'tool plane', 'Triángulo')
  const points = page.getByRole('status', { name: 'Puntos' })
  const fit = page.getByTitle('Ajustar la vista')
  const view = async () => (await page.getByLabel('Origen y escala').innerText()).split(' ').map(Number)
  const [originX, originY, scale] = (await view()) as [number, number, number]
  // Turns plane coordinates into canvas pixels; y is subtracted because pixels grow downwards. It
  // keeps the origin and scale read at the start, even after an axis has been stretched.
  const at = (x: number, y: number) => ({ x: originX + x * scale, y: originY - y * scale })
  const drag = async (from: [number, number], to: [number, number]) => {
    const { x, y } = (await plane.boundingBox())!
    await page.mouse.move(x + at(...from).x, y + at(...from).y)
    await page.mouse.down()
    await page.mouse.move(x + at(...to).x, y + at(...to).y, { steps: 8 })
    await page.mouse.up()
  }

  await drag([-3, -2], [-4, 1])
  await expect(points).toContainText('A(-4.0, 1.0)')
  await plane.click({ position: at(2, -3) })
  await expect(points).toContainText('D(2.0, -3.0)')
  await plane.click({ position: at(1, 0) }) // on the axis, which a drag would stretch
  await expect(points).toContainText('D(1.0, 0.0)')

  // Pulling the axis from 2 to 4 doubles the x scale alone. The pixel that stood for (2, −3) then
  // means (1, −3), which the next click confirms.
  await drag([2, 0], [4, 0])
  await plane.click({ position: at(2, -3) })
  await expect(points).toContainText('D(1.0, -3.0)')
  await drag([2, 0], [-3, 0]) // past the origin, where the scale would turn negative
  expect((await view())[2]).toBeGreaterThan(0)

  await fit.click()
  await plane.focus()
  await device.press('left', 'up')
  // Equality with the first origin and scale also proves that the fit undid the stretching; each
  // arrow key then shifts the origin by 40 pixels.
  await expect.poll(view).toEqual([originX + 40, originY + 40, scale])
})
