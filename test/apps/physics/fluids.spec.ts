/*
 * Drives the tabs on temperature, gases, floating bodies, pipe flow and hydrostatics as a user
 * would, by keypad and touch on a phone and by mouse and keyboard on a desktop. Each test starts
 * through openTab, which seeds the tab's settings; drags mostly start with grab, which finds a
 * handle by the cursor the stage shows. What is expected is mostly a physical result, read from a
 * field, a text or an accessible name.
 */
import type { Locator } from '@playwright/test'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

/**
 * The settings are stored under the tab's own name: 'arq' with { y: 0 } becomes { tab: 'arq', arq:
 * { y: 0 } }. Saving comes first, so that the app opens on them.
 */
async function openTab(app: App, tab: string, settings = {}) {
  await app.save('physics', { tab, [tab]: settings })
  await app.open('physics')
}

/** Takes hold of the first handle down a vertical of the stage, and gives its place on the page. */
async function grab(app: App, stage: Locator, across: number) {
  // Mouse positions count from the viewport, so the scroll has to come before the box is measured.
  await stage.scrollIntoViewIfNeeded()
  const box = (await stage.boundingBox())!
  const x = box.x + across * box.width
  // The probe starts 50 px down and goes in steps of 12 px, so a handle less than 12 px high could
  // be stepped over.
  for (let y = box.y + 50; y < box.y + box.height; y += 12) {
    await app.page.mouse.move(x, y)
    // An empty inline cursor means that nothing here can be taken hold of.
    if (await stage.evaluate(({ style }) => style.cursor)) {
      // The button stays down on return: the caller moves the mouse and has to release it.
      await app.page.mouse.down()
      return { x, y }
    }
  }
  throw new Error('Nothing to drag.')
}

test.describe('on a phone', () => {
  test.use(PHONE)

  test('a temperature typed with its letter is committed once, and its note stays', async ({ app }) => {
    await openTab(app, 'thermo')
    const celsius = app.screen.getByLabel('Temperatura en Celsius')
    await expect(celsius).toHaveValue('25')
    await app.keyIn('300k')
    await app.press('enter')
    // 300 K − 273.15 = 26.85 °C, and 26.85 · 1.8 + 32 = 80.33 °F. The letter outweighs the field,
    // which is the one for Celsius.
    await expect(celsius).toHaveValue('26,85')
    await expect(app.screen.getByText('Escribiste «300k» en la casilla de Celsius')).toBeInViewport()
    await expect(app.screen.getByRole('img')).toHaveAccessibleName(
      /^Tres termómetros marcan 26,85\s°C, 80,33\s°F y 300\sK/,
    )
  })

  test('a number keyed in at once replaces the initial pressure', async ({ app }) => {
    await openTab(app, 'gases')
    await expect(app.screen.getByText('P₂ = 0,6667 atm')).toBeAttached()
    await app.keyIn('4.5')
    await app.press('enter')
    // The final pressure is two thirds of the initial one: 1 atm gave 0.6667, so 4.5 gives 3.
    await expect(app.screen.getByText('P₂ = 3 atm')).toBeAttached()
  })

  test('a list of units converts, a number is in the unit that stands there, and one value too many is told of', async ({
    app,
  }) => {
    await openTab(app, 'gases')
    const [initial, given] = [
      app.screen.getByLabel('T₁', { exact: true }),
      app.screen.locator('.given').first(),
    ]
    await initial.fill('300')
    await app.press('enter')
    // The 300 typed before was in °C, so the switch converts it: 300 + 273.15 = 573.15 K. The 25
    // typed next is then 25 K.
    await app.screen.getByLabel('Unidad de temperatura').selectOption('K')
    await expect(initial).toHaveValue('573,15')
    // The order matters. By PV = nRT three of these values settle the fourth, so the amount typed
    // last is one too many, and T₁, the first typed of the four, is the one that gives way.
    for (const [field, typed] of [
      ['T₁', '25'],
      ['P₁', '2'],
      ['V₁', '12'],
      ['n (mol)', '0,5'],
    ] as const) {
      await app.screen.getByLabel(field, { exact: true }).fill(typed)
      await app.press('enter')
    }
    await expect(given).toHaveText(
      'Ley Boyle-Mariotte · P₁ 2 atm · V₁ 12 L · n 0,5 mol · V₂ 18 L. Ya no cuenta: T₁ 25 K.',
    )
    // Undoing the last entry takes the amount away and makes T₁ count again.
    await app.page.keyboard.press('Control+z')
    await expect(given).toHaveText('Ley Boyle-Mariotte · P₁ 2 atm · V₁ 12 L · T₁ 25 K · V₂ 18 L')
  })

  test('without its initial pressure, a gas has no final one', async ({ app }) => {
    await openTab(app, 'gases')
    const final = app.screen.getByLabel('P₂ exacto')
    await expect(final).toHaveValue('0,66667')
    // Text that is no number empties the result instead of leaving the old one, and a valid value
    // brings it back: 3 · 2/3 = 2.
    for (const [initial, found] of [
      ['abc', ''],
      ['3', '2'],
    ] as const) {
      await app.screen.getByLabel('P₁', { exact: true }).fill(initial)
      await app.press('enter')
      await expect(final).toHaveValue(found)
    }
  })

  test('the pressure that an amount of gas has is seen as soon as it is asked for', async ({ app, page }) => {
    await page.setViewportSize({ width: 375, height: 553 })
    await openTab(app, 'gases')
    await app.screen.getByLabel('V₁', { exact: true }).tap()
    // What stood there already is given all the same.
    await app.press('1 0')
    await app.screen.getByLabel('n (mol)').tap()
    await app.press('2 enter')
    // P = nRT / V = 2 · 0.08206 · 298.15 / 10 = 4.893 atm, at 25 °C. The ratio of 1 asks for the
    // whole line to be in view on this low screen.
    await expect(app.screen.getByText(/^P₁ = 4,893\satm$/)).toBeInViewport({ ratio: 1 })
  })

  test('a finger drags the cube, and it floats back by itself', async ({ app, page }) => {
    await openTab(app, 'arq', { modo: 'dina' })
    await app.screen.getByRole('button', { name: 'Cubo libre' }).tap()
    const stage = app.screen.getByRole('img', { name: 'Tanque con un cubo' })
    const { x, y } = await grab(app, stage, 0.47)
    // The mouse has served to find the cube and lets go, since a finger is to do the dragging.
    // Playwright's touchscreen has a tap but no drag, so the touches go through the DevTools
    // protocol, which ties the test to Chromium.
    await page.mouse.up()
    const session = await page.context().newCDPSession(page)
    await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y: y + 20 }] })
    await session.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x, y: y + 120 }] })
    await expect(app.screen.getByText(/^y\s=\s0\scm · sumergido\s100/)).toBeAttached()
    await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    // Any share from 70 to 79 will do, as the cube may still be bobbing about its level of rest.
    await expect(app.screen.getByText(/sumergido\s7\d/)).toBeAttached()
  })

  test('the whole stage is seen over the keypad, and without motion a dropped cube is at rest', async ({
    app,
    page,
  }) => {
    // Set before the tab opens, so that the preference holds from its first showing.
    await page.emulateMedia({ reducedMotion: 'reduce' })
    await openTab(app, 'arq', { y: 0 })
    const stage = app.screen.getByRole('img', { name: 'Tanque con un cubo' })
    await stage.scrollIntoViewIfNeeded()
    await expect(stage).toBeInViewport({ ratio: 0.99 })
    await expect(app.screen.getByText(/sumergido\s100/)).toBeAttached()
    await app.screen.getByRole('button', { name: 'Soltar desde arriba' }).tap()
    await expect(app.screen.getByText(/sumergido\s75/)).toBeAttached()
    // A button that offers to start shows that no simulation is running after the drop.
    await expect(app.screen.getByRole('button', { name: 'Iniciar' })).toBeAttached()
  })

  test('the keypad works the hanging cube: a slider outlives its steps, and the others follow', async ({
    app,
  }) => {
    await openTab(app, 'arq', { modo: 'dina', mat: 'Aluminio', d: 18 })
    await app.screen.getByRole('slider', { name: 'Agua al principio' }).focus()
    // The second press reaches the slider only if it kept its focus through the redraw after the
    // first. Two steps of the water bring d from 18 to 17.
    await app.press('left left')
    await expect(app.screen.getByRole('slider', { name: 'Bajada del cubo d' })).toHaveValue('17')
    await expect(app.screen.getByText('T = 16,69 N')).toBeAttached()
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a trembling hand on the piston does not shrink the gas', async ({ app, page }) => {
    await openTab(app, 'gases', { V2: 0.1 })
    const { x, y } = await grab(app, app.screen.getByRole('img', { name: 'Cilindro con gas' }), 0.44)
    const volume = app.screen.getByLabel('V₂ exacto')
    await page.mouse.move(x, y + 20)
    const first = await volume.inputValue()
    // Number does not read a decimal comma, so it is turned into a point first.
    expect(Number(first.replace(',', '.'))).toBeLessThan(100)
    // One pixel to and fro ends where it began, so the volume must too. An error that added up at
    // each move would show here.
    for (const down of [21, 20, 21, 20]) await page.mouse.move(x, y + down)
    await expect(volume).toHaveValue(first)
    await page.mouse.up()
    // A value that was clicked, left for a button and clicked again is still replaced by what is typed.
    await volume.click()
    await app.screen.getByRole('button', { name: 'Ley general' }).click()
    await volume.click()
    await page.keyboard.type('7')
    await expect(volume).toHaveValue('7')
    await app.screen.getByLabel('n (mol)').fill('-1')
    await page.keyboard.press('Enter')
    await expect(page.getByText('n debe ser positiva')).toBeInViewport()
    // The refused amount leaves the initial volume as it was.
    await expect(app.screen.getByLabel('V₁', { exact: true })).toHaveValue('10')
  })

  test('the rhombus of a narrow throat lifts it', async ({ app, page }) => {
    await openTab(app, 'brn', { nodes: [12, 2, 12].map((r) => ({ r, z: 0 })), Q: 5 })
    const stage = app.screen.getByRole('img', { name: 'Simulación de Bernoulli' })
    const box = (await stage.boundingBox())!
    // The middle of the width is where the second of the three points stands. The axis lies 38 px
    // below the middle of the stage, half of the 76 added to its height.
    const [x, axis] = [box.x + box.width / 2, box.y + (box.height + 76) / 2]
    await page.mouse.move(x, axis)
    await page.mouse.down()
    await page.mouse.move(x, axis - 30)
    await page.mouse.up()
    // Rows count from zero, so this is the third. The text of the cells runs together: the radius
    // is still 2 cm and the height is now 1 m.
    await expect(app.screen.getByRole('row').nth(2)).toContainText(/2\scm1\sm/)
  })

  test('the press keeps the grab offset', async ({ app, page }) => {
    await openTab(app, 'hid', { modo: 'prensa', d1: 15 })
    const { x, y } = await grab(app, app.screen.getByRole('img', { name: 'Hidrostática. Arrastra' }), 0.25)
    await page.mouse.move(x, y + 10)
    await page.mouse.up()
    // Ten pixels down must add a little to the 15 at the start. The range allows for where on the
    // handle the probe of grab happened to land.
    await expect(app.screen.getByRole('slider', { name: 'Bajada d₁' })).toHaveValue(/^1[6-8]/)
  })

  test('a layer that would sink stays chosen, and is refused', async ({ app }) => {
    await openTab(app, 'hid', { sup: 'agua', liq: 'glicerina' })
    // Water rests on glycerine but not on oil, which is lighter. The choice of water must stand
    // and be refused, not be swapped quietly for another.
    await app.screen.getByRole('combobox', { name: 'Líquido', exact: true }).selectOption('aceite')
    await expect(app.screen.getByRole('combobox', { name: 'Capa de arriba' })).toHaveValue('agua')
    await expect(app.screen.getByRole('alert')).toContainText('no se quedaría encima')
    await expect(app.screen.locator('.given')).toContainText('Arriba Agua')
  })
})
