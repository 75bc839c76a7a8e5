/*
 * Tests the 3D viewer by what it paints, since the model's angle and zoom are not read directly.
 * Pictures are shrunk to a coarse grid and compared by their largest channel difference, on a
 * scale from 0 to 255. Waiting for settled before taking a picture matters, because drawing
 * happens in animation frames.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../device/fixture.ts'

const solid = (page: Page) => page.getByRole('img', { name: 'Sólido de revolución' })

/** The drawing on a coarse grid, where a fraction of a pixel makes no difference. */
const picture = (page: Page) =>
  solid(page).evaluate((canvas: HTMLCanvasElement) => {
    const small = new OffscreenCanvas(60, 30).getContext('2d')!
    small.imageSmoothingQuality = 'high'
    small.drawImage(canvas, 0, 0, 60, 30)
    return [...small.getImageData(0, 0, 60, 30).data]
  })
/**
 * One cell that differs strongly is enough for a large result; an average would hide a small moved
 * part. Both lists must have the same length.
 */
const difference = (a: number[], b: number[]) => Math.max(...a.map((value, i) => Math.abs(value - b[i]!)))

/**
 * Loads the page afresh and returns a function that turns offsets within the canvas into page
 * coordinates.
 */
async function open(page: Page, address: string) {
  await page.goto(new URL('../lab/index.html?open=viewer3d&layout=desktop', address).href)
  await expect(solid(page)).toBeVisible()
  await settled(page)
  const { x, y } = (await solid(page).boundingBox())!
  return (dx: number, dy: number) => ({ x: x + dx, y: y + dy })
}

/** Until everything that was asked for has been drawn. */
const settled = (page: Page) =>
  page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))))

test('a box is seen from above, with its near sides in front', async ({ page, address }) => {
  await open(page, address)
  const seen = await page.evaluate(async (path) => {
    const { createMiniViewer3D } = await import(path)
    const viewer = createMiniViewer3D({ label: 'Caja' })
    document.querySelector('.tg-pane')!.prepend(viewer.el)
    // The bits of k give x, y and z, so corner 5 is [1, 0, 1]. Faces list their corners around the
    // edge: 4, 5, 7, 6, as 4, 5, 6, 7 would cross itself.
    const v = [0, 1, 2, 3, 4, 5, 6, 7].map((k) => [k & 1, (k >> 1) & 1, k >> 2])
    const sides = {
      '#ff0000': [2, 3, 7, 6], // up
      '#00ff00': [0, 1, 5, 4], // down
      '#0000ff': [4, 5, 7, 6], // near
      '#00ff01': [0, 1, 3, 2], // far
      '#808080': [0, 2, 6, 4],
      '#909090': [1, 3, 7, 5],
    }
    // Each face is a layer of its own, so the near ones must cover the far ones across layers and
    // not just within one.
    viewer.setLayers(
      Object.entries(sides).map(([color, face]) => ({ v, f: [face], color, alpha: 1, edges: false })),
    )
    await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)))
    const canvas: HTMLCanvasElement = viewer.el.querySelector('canvas')
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
    const found = { red: 0, green: 0, blue: 0 }
    for (let i = 0; i < data.length; i += 4) {
      const [r = 0, g = 0, b = 0] = data.subarray(i, i + 3)
      if (r > 100 && g + b < 20) found.red++
      // Counts both the underside and the far side, whose colours differ by one only because
      // object keys must be unique. The limits leave room for shading, and the greys match none of
      // the three tests.
      if (g > 100 && r < 20) found.green++
      if (b > 100 && r + g < 20) found.blue++
    }
    return found
  }, '/src/kit/viewer3d/viewer3d.ts')
  expect(seen.red).toBeGreaterThan(500)
  expect(seen.blue).toBeGreaterThan(500)
  expect(seen.green).toBe(0)
})

test('a pinch only zooms, and the finger that stays turns the model without a jump', async ({
  page,
  address,
}) => {
  const place = await open(page, address)
  const first = await picture(page)
  const session = await page.context().newCDPSession(page)
  // Speaks to the browser's debugging protocol, which lets each finger be moved under its own id.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', id: number, dx: number, dy: number) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: [{ ...place(dx, dy), id }] })
  await touch('touchStart', 1, 50, 60)
  await touch('touchStart', 2, 100, 60)
  // The distance between the fingers grows from 50 to 100 pixels, a zoom of 2. The remaining
  // finger later moves by (40, 20).
  await touch('touchMove', 2, 150, 60)
  await touch('touchEnd', 2, 150, 60)
  await touch('touchMove', 1, 90, 80)
  await settled(page)
  const touched = await picture(page)
  expect(difference(touched, first)).toBeGreaterThan(50)

  const { x, y } = (await open(page, address))(50, 60)
  await page.mouse.move(x, y)
  // The same zoom by wheel: a turn of about −462 gives exp(0.0015 · 462) ≈ 2. The drag after it
  // repeats the (40, 20), so a turn during the pinch or a jump on lifting would make the pictures
  // differ.
  await page.mouse.wheel(0, -Math.log(2) / 0.0015)
  await page.mouse.down()
  await page.mouse.move(x + 40, y + 20)
  await page.mouse.up()
  await expect.poll(async () => difference(await picture(page), touched)).toBeLessThan(10)
})

test('the keys turn and zoom the model that has the focus', async ({ page, address }) => {
  await open(page, address)
  const first = await picture(page)
  const key = (id: string) => page.locator(`.keypad :is([data-id="${id}"], [data-dir="${id}"])`).click()
  await key('left')
  await settled(page)
  // Without focus on the model the key must not change a single value.
  expect(difference(await picture(page), first)).toBe(0)
  await solid(page).focus()
  await key('left')
  await key('+')
  await settled(page)
  expect(difference(await picture(page), first)).toBeGreaterThan(50)
  // The opposite keys have to lead back to the first picture, within a small tolerance for
  // rounding.
  await key('right')
  await key('-')
  await expect.poll(async () => difference(await picture(page), first)).toBeLessThan(10)
})
