/*
 * Tries the incline, the projectile, the race of curves and Kepler's laws on a phone, by touch and
 * keypad. A test first stores the settings of one tab and then opens the app, so it starts from
 * known values. For drags, the canvas is probed for points where its cursor turns to a grabbing
 * hand, and raw touch events are sent from there. What comes of it is read from sliders and texts,
 * polled where the page needs time to follow.
 */
import type { Locator } from '@playwright/test'
import { type App, expect, PHONE, test } from '../../app.ts'

test.use(PHONE)

const slider = (app: App, name: string) => app.screen.getByRole('slider', { name, exact: true })

async function open(app: App, tab: string, settings: object = {}) {
  await app.save('physics', { tab, [tab]: settings })
  await app.open('physics')
}

/** The highest and the lowest place of the page at which the canvas offers something to drag. */
async function handlesOf(canvas: Locator) {
  // The points found are viewport coordinates, and so are those of the touch events, so the canvas
  // has to be in view before it is measured and must not scroll between the probe and the drag.
  await canvas.evaluate((el) => el.scrollIntoView({ block: 'center' }))
  return canvas.evaluate((el) => {
    const { left, top, right, bottom } = el.getBoundingClientRect()
    const found: { x: number; y: number }[] = []
    // Rows go from top to bottom, which makes the first hit the highest and the last one the
    // lowest. A handle narrower than the 6 px step could slip through.
    for (let y = top; y < bottom; y += 6) {
      for (let x = left; x < right; x += 6) {
        // The cursor is read straight after the event, so this relies on the canvas setting it
        // synchronously in its own handler.
        el.dispatchEvent(new PointerEvent('pointermove', { clientX: x, clientY: y }))
        if (el.style.cursor === 'grab') found.push({ x, y })
      }
    }
    // With no handle found both are undefined, and the caller fails when it reads a coordinate.
    return { highest: found[0]!, lowest: found.at(-1)! }
  })
}

async function touchDrag({ page }: App, { x, y }: { x: number; y: number }, dx: number, dy: number) {
  const session = await page.context().newCDPSession(page)
  // Part 0 is falsy and so becomes the touchStart; the others are moves. With dx = 20 the finger
  // stands at +0, +6, +12 and +20 px.
  for (const part of [0, 0.3, 0.6, 1]) {
    const touchPoints = [{ x: x + part * dx, y: y + part * dy }]
    await session.send('Input.dispatchTouchEvent', { type: part ? 'touchMove' : 'touchStart', touchPoints })
  }
  // A touchEnd has to carry an empty list of points.
  await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

test('the incline: block and ring follow a finger, the balance closes, a slack string is refused', async ({
  app,
}) => {
  await open(app, 'incline', { s0: 1, polea: true, m2: 2.5, fuerza: true, F: 5 })
  const canvas = app.screen.locator('.ph-scene canvas')
  const { lowest } = await handlesOf(canvas)
  // The lowest hit lies at the lower edge of its handle, so the finger starts 12 px further up,
  // inside it. The drag from the highest hit below goes 12 px down for the same reason.
  await touchDrag(app, { x: lowest.x, y: lowest.y - 12 }, 20, -20)
  await expect
    .poll(async () => Number(await slider(app, 'x₀ (m, desde el pie)').inputValue()))
    .toBeGreaterThan(1.2)
  // The first drag has changed the scene, so the handles are looked for again.
  const { highest } = await handlesOf(canvas)
  await touchDrag(app, { x: highest.x, y: highest.y + 12 }, 0, 40)
  await expect.poll(async () => Number(await slider(app, 'θ (°)').inputValue())).toBeLessThan(28)

  await app.press('enter')
  await expect(app.screen.locator('.pi-status')).toHaveText('Fin: llega a la cima')
  // The back-reference \1 asks for the same figure twice: the sum of the balance has to equal the
  // work W_F.
  await expect(app.screen.locator('.pi-balance')).toHaveText(/= ([\d,]+) J\s+\(W_F = \1 J\) ✓/)

  const chart = app.screen.locator('.ph-graph canvas').first()
  await chart.evaluate((el) => el.scrollIntoView({ block: 'center' }))
  const { x, y } = (await chart.boundingBox())!
  // A finger moving 90 px up over the chart has to scroll the page, so the chart itself must rise
  // by more than 30 px.
  await touchDrag(app, { x: x + 120, y: y + 120 }, 0, -90)
  await expect.poll(async () => (await chart.boundingBox())!.y).toBeLessThan(y - 30)

  await slider(app, 'F (N)').fill('200')
  await expect(app.screen.getByRole('alert')).toContainText('La cuerda se afloja')
  await expect(app.screen.locator('.pi-status')).toBeHidden()
})

test('the incline keeps μₖ under μₛ, and the start on the track', async ({ app }) => {
  await open(app, 'incline')
  await app.screen.getByLabel('Materiales').selectOption({ index: 2 })
  // The coefficient that was moved wins and takes the other along: μₛ = 0.2 pulls μₖ down to 0.2,
  // and later μₖ = 0.6 lifts μₛ to 0.6. Values of one's own also clear the chosen material.
  await slider(app, 'μₛ, estático').fill('0.2')
  await expect(slider(app, 'μₖ, dinámico')).toHaveValue('0.2')
  await expect(app.screen.getByText('se toma μₖ = μₛ')).toBeVisible()
  await expect(app.screen.getByLabel('Materiales')).toHaveValue('')
  await slider(app, 'μₖ, dinámico').fill('0.6')
  await expect(slider(app, 'μₛ, estático')).toHaveValue('0.6')

  await slider(app, 'L (m)').fill('2')
  await expect(slider(app, 'x₀ (m, desde el pie)')).toHaveValue('2')
  await app.screen.getByLabel('Ejemplo').selectOption('Desliza con rozamiento')
  await expect(slider(app, 'x₀ (m, desde el pie)')).toHaveValue('5')
  // The two figures fit a slide of 5 m from rest: the mean speed 4.854 / 2 = 2.427 m/s, kept up
  // for 2.06 s, gives 5.00 m.
  await expect(app.screen.getByText('En t = 2,06 s llega al pie con |v| = 4,854 m/s.')).toBeVisible()
})

test('own values leave the rest of an example as it is, and a running simulation names them all', async ({
  app,
}) => {
  await open(app, 'incline')
  await app.screen.getByLabel('Ejemplo', { exact: true }).selectOption('Polea: m₂ lo sube')
  await app.press('enter')
  for (const [name, value] of [
    ['m (kg)', '3'],
    ['θ (°)', 'π/9'],
  ] as const) {
    await app.screen.getByLabel(`Valor de ${name}`, { exact: true }).fill(value)
    await app.page.keyboard.press('Enter')
  }
  // The angle stays as it was typed, π/9, and the mass becomes 3, while the other values are still
  // those of the example.
  await expect(app.screen.locator('.given:visible')).toHaveText(
    'θ π/9 rad · m 3 kg · μₛ 0,50 · μₖ 0,30 · g 9,81 m/s² · L 5 m · v₀ 0,0 m/s · x₀ 1,00 m · m₂ 2,5 kg',
  )
})

test('a flight in air outlives a visit to the race, and lands', async ({ app }) => {
  await open(app, 'proj')
  await app.screen.getByRole('button', { name: 'Cuadrático' }).click()
  await expect(app.screen.getByRole('row', { name: /Alcance/ })).toHaveText(/40,77\sm31,32\sm/)
  const live = app.screen.locator('.ph-live:visible')
  await app.press('enter')
  // The clock must have left zero before the tab is changed, or there would be no flight in the
  // air to outlive the visit.
  await expect(live).not.toContainText('t = 0,00')
  await app.tab('Cicloide')
  // Both times in the row have to agree to five decimals.
  await expect(app.screen.getByRole('row', { name: /Recta/ })).toHaveText(/1,15116\ss.*= 1,15116\ss/)
  await app.tab('Tiro parabólico')
  await expect(live).toContainText('t = 2,67 s')
})

test("Kepler's calculator works both ways from the keypad", async ({ app }) => {
  await open(app, 'kepler', { law: 'l3', calcT: '', calcM: '8', from: 'T' })
  await expect(app.screen.getByRole('alert')).toHaveText('Escribe un periodo T positivo, en años.')
  const [a, T] = ['a (UA)', 'T (años)'].map((name) => app.screen.getByRole('textbox', { name }))
  await app.screen.getByRole('button', { name: 'Calculadora de periodos' }).tap()
  await expect(a!).toBeInViewport({ ratio: 1 })
  await T!.focus()
  // With T in years, a in AU and M in solar masses, a³ = M·T². For M = 8, T = 1 gives a = 2, and a
  // = 0.5 gives T = √(0.125 / 8) = 0.125.
  await app.press('1 enter')
  await expect(a!).toHaveValue('2')
  await a!.fill('0,5')
  await app.press('enter')
  await expect(T!).toHaveValue('0,125')

  // The Moon around the Earth: 27.4 days.
  await app.screen.getByRole('textbox', { name: 'M central' }).fill('5,97·10^24 kg')
  await a!.fill('384400 km')
  await app.press('enter')
  // The text holds TeX, where {,} is a decimal comma without a space after it.
  await expect(app.screen.locator('.kp-result')).toContainText('27{,}4')
})
