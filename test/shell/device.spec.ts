/*
 * Works the emulated device through its keypad, its panels and its settings, and measures whether
 * its parts fit on many window sizes. The fixture's diary is the main witness: it begins with
 * "visible" and gains an entry, the key and then its action, when a press gets through to the app,
 * so a press that a panel or the keypad keeps for itself leaves no trace there. Settings are
 * prepared by writing them to localStorage and calling start, which makes the page read them anew.
 */
import { expect, test } from '../device/fixture.ts'

test.describe('keypad', () => {
  test.beforeEach(async ({ device }) => {
    await device.open('Matrices')
    // With the clock stopped, a held key repeats as far as runFor moves the time, so the number of
    // repeats does not depend on the speed of the machine.
    await device.stopClock()
  })

  test('an armed shift is seen until its key is pressed', async ({ device }) => {
    await device.press('shift')
    await expect(device.key('shift')).toHaveAttribute('aria-pressed', 'true')
    await device.press('tab')
    await expect(device.key('shift')).toHaveAttribute('aria-pressed', 'false')
    // The app has nothing to redo: the previous tab.
    await expect(device.diary).toHaveText(['visible', 'shift tab redo', 'shift tab tab'])
  })

  test('holding ⌫ for a second deletes ten times; holding OK enters once', async ({ device }) => {
    const { page } = device
    for (const id of ['del', 'ok']) {
      await device.key(id).hover()
      await page.mouse.down()
      await page.clock.runFor(1000)
      await page.mouse.up()
      // Another second after the release would bring out a repeat that was still running, or a
      // second "ok enter".
      await page.clock.runFor(1000)
    }
    await expect(device.diary).toHaveText(['visible', ...Array(10).fill('del del'), 'ok enter'])
  })

  test('shift and alpha open the super keyboard, and esc closes only that', async ({ device }) => {
    const panel = device.page.getByRole('region', { name: 'Súper teclado' })
    await device.press('shift', 'alpha')
    await expect(panel).toBeVisible()
    await panel.getByRole('button', { name: 'Cerrar' }).click()
    await expect(panel).toBeHidden()
    // Neither the two keys together nor the button that closes the panel may leave an entry.
    await expect(device.diary).toHaveText(['visible'])
  })
})

test('panels are used from the keypad alone, and nothing pressed reaches the app below', async ({
  device,
}) => {
  const { page } = device
  const settings = page.getByRole('dialog', { name: 'Ajustes' })
  const reset = page.getByRole('dialog', { name: 'Restablecer datos' })
  await device.open('Matrices')
  await device.press('shift', 'home')
  await expect(settings.getByRole('combobox', { name: 'Tema' })).toBeFocused()
  await device.press('right', 'down', 'down', 'down', 'ok')
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'grafito')
  await expect(settings.getByRole('checkbox', { name: /llegarán pronto/ })).not.toBeChecked()

  await device.press('up', 'up', 'up', 'up', 'up') // over the close button to the last one
  await expect(settings.getByRole('button', { name: 'Borrar todos los datos…' })).toBeFocused()
  await device.press('ok')
  await expect(reset).toBeVisible()
  // The 7 is pressed where a number means nothing, to see that it is not handed down to the app.
  // The esc then closes the upper dialog and leaves the settings beneath it open.
  await device.press('7', 'esc')
  await expect(reset).toBeHidden()
  await expect(settings).toBeVisible()
  // The first esc closes the settings; the second finds no panel and goes to the app. That is the
  // one entry "esc esc" below, where the first word is the key and the second its action.
  await device.press('esc', 'esc')
  await expect(settings).toBeHidden()
  await expect(device.diary).toHaveText(['visible', 'esc esc'])
})

test('help and manual are reached from the keypad, and of two panels asked for the latter opens', async ({
  device,
}) => {
  const { page } = device
  let letThrough = () => {}
  // A promise that the test settles itself. Until letThrough is called, the request for the
  // settings panel's module hangs, so the panel asked for second is ready first.
  const asked = new Promise<void>((resolve) => {
    letThrough = resolve
  })
  await page.route('**/shell/panels/settings.ts*', async (route) => {
    await asked
    await route.continue()
  })
  // Settings are asked for and get stuck, then the catalogue is asked for and must open without
  // waiting for them.
  await device.press('shift', 'home', 'shift', 'menu')
  await expect(page.getByRole('dialog', { name: 'Catálogo' })).toBeVisible()
  letThrough()
  await device.press('shift', 'home')
  // This locator must match exactly one element, so the check also fails if two dialogs are open
  // at once.
  await expect(page.getByRole('dialog')).toHaveAccessibleName('Ajustes')
  await device.press('up', 'up', 'up', 'ok') // over the close button and the one that erases
  await expect(page.getByRole('dialog')).toHaveAccessibleName('Manual de usuario')
  await device.press('shift', 'home')
  await expect(page.getByRole('dialog')).toHaveAccessibleName('Ajustes')
  await device.press('up', 'up', 'up', 'up', 'ok')
  await expect(page.getByRole('dialog')).toHaveAccessibleName('Ayuda')
})

test('settings in large letters fit a small phone', async ({ device }) => {
  const { page } = device
  await page.setViewportSize({ width: 360, height: 640 })
  // Written before start, because the page has to load with the larger letters already set.
  await page.evaluate(() => localStorage.setItem('tavelo:settings', '{"fontScale":1.5}'))
  await device.start()
  await device.press('shift', 'home')
  // How many pixels of the uppermost panel's content lie beyond its width; 0 means that it cannot
  // be scrolled sideways.
  const room = () =>
    page
      .locator('.ov-body')
      .last()
      .evaluate((body) => body.scrollWidth - body.clientWidth)
  await expect(page.getByRole('dialog')).toHaveAccessibleName('Ajustes')
  expect(await room()).toBe(0)
  await page.getByRole('button', { name: 'Activar modo examen…' }).click()
  await expect(page.getByRole('button', { name: 'Empezar examen' })).toBeVisible()
  expect(await room()).toBe(0)
})

test('from a real keyboard, the keypad is one stop with arrows inside', async ({ device }) => {
  await device.key('7').focus()
  const { keyboard } = device.page
  // From 7 the arrows go by place: right to 8, then down to 5. Home goes to the key whose id is
  // "home", and Tab leaves the keypad instead of going on to the next key.
  await keyboard.press('ArrowRight')
  await expect(device.key('8')).toBeFocused()
  await keyboard.press('ArrowDown')
  await expect(device.key('5')).toBeFocused()
  await keyboard.press('Home')
  await expect(device.key('home')).toBeFocused()
  await keyboard.press('Tab')
  expect(await device.page.locator('.keypad :focus').count()).toBe(0)
})

test('theme, layout, keypad and angle unit are found again after a reload', async ({ device }) => {
  const { page } = device
  await page.getByRole('button', { name: 'Tema' }).click()
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: 'Cambiar a modo escritorio' }).click()
  await page.getByRole('button', { name: 'Teclado completo · tocar: compacto' }).click()
  await page.getByRole('radio', { name: /Gradianes/ }).click()
  // The unit is changed twice, first by a click and then by an arrow, and it is the later choice,
  // DEG, that must be there after the reload.
  await page.getByRole('radio', { name: /Gradianes/ }).press('ArrowLeft')
  await device.start()
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'nord')
  await expect(page.getByRole('button', { name: 'Cambiar a modo calculadora' })).toBeVisible()
  await expect(device.key('sin')).toBeHidden()
  await expect(device.key('7')).toBeVisible()
  await expect(page.getByRole('radio', { checked: true })).toHaveText('DEG')
})

/** The least side of anything that a finger or a pointer must hit. */
const SCREENS = [
  [360, 740, 32],
  [375, 553, 30],
  [390, 844, 38],
  [740, 360, 30],
  [820, 1180, 34],
  [1280, 800, 34],
  [1600, 1000, 34],
] as const

for (const [width, height, least] of SCREENS) {
  test(`everything fits and can be hit at ${width} × ${height}`, async ({ device }) => {
    const { page } = device
    await page.setViewportSize({ width, height })
    // Both layouts are tried on each size, the desktop one with letters half as large again, where
    // things run out of room sooner.
    for (const settings of [{ layout: 'handheld' }, { layout: 'desktop', fontScale: 1.5 }]) {
      await page.evaluate((saved) => localStorage.setItem('tavelo:settings', saved), JSON.stringify(settings))
      await device.start()
      for (const keypad of ['completo', 'compacto', 'oculto']) {
        // The function is sent to the page as source text, so it can use nothing from this module.
        // The least side is therefore passed as an argument.
        const faults = await page.evaluate(findLayoutFaults, least)
        expect(faults, `${settings.layout}, ${keypad}`).toEqual([])
        // The button is named after the present state and a click moves on to the next, so the
        // states must be listed in the order in which they follow each other. The check comes
        // before the click.
        await page.getByRole('button', { name: `Teclado ${keypad}` }).click()
      }
    }
  })
}

test('upright on a laptop, the screen uses the window and has half of its height', async ({ device }) => {
  await device.start()
  // At a height of 600 the screen needs 300 pixels or more, at 1080 it needs 540. The width stays
  // at 1366, of which more than 1300 must be used.
  for (const height of [600, 650, 720, 768, 900, 1080]) {
    await device.page.setViewportSize({ width: 1366, height })
    const screen = (await device.page.locator('.screen').boundingBox())!
    expect(screen.height, `of ${height}`).toBeGreaterThanOrEqual(height / 2)
    expect(screen.width).toBeGreaterThan(1300)
  }
})

/** Runs in the page: what sticks out, overlaps or is too small for a finger. */
function findLayoutFaults(least: number): string[] {
  const faults: string[] = []
  const box = (selector: string) => document.querySelector(selector)!.getBoundingClientRect()
  if (document.documentElement.scrollWidth > innerWidth) faults.push('the page scrolls sideways')

  const screen = box('.screen')
  const buttons = [...document.querySelectorAll<HTMLElement>('.kp-dock button, .dev-tools > button')]
  // offsetParent is null for a button inside something with display: none, so keys that the
  // present keypad leaves out are not measured.
  const shown = buttons.filter((button) => button.offsetParent)
  // The sides of a DOMRect are getters of its prototype, which a spread does not copy; toJSON
  // turns them into plain properties first.
  const boxes = shown.map((button) => ({ name: button.title, ...button.getBoundingClientRect().toJSON() }))
  for (const { name, left, right, top, bottom, width, height } of boxes) {
    // One pixel of tolerance, as places and sizes may be fractions.
    if (left < -1 || top < -1 || right > innerWidth + 1 || bottom > innerHeight + 1)
      faults.push(`${name} sticks out`)
    // Two rectangles meet if they overlap in both directions, so all four conditions are needed. A
    // key that merely touches the edge of the screen is no fault.
    if (
      right > screen.left + 1 &&
      left < screen.right - 1 &&
      bottom > screen.top + 1 &&
      top < screen.bottom - 1
    )
      faults.push(`${name} lies over the screen`)
    // The shorter side counts. With a least side of 32, a key of 60 × 31.5 still passes and one of
    // 60 × 31 does not.
    if (Math.min(width, height) < least - 0.5) faults.push(`${name} is ${width} × ${height}`)
  }
  boxes.forEach((a, i) => {
    // Starting behind a compares each pair once and no button with itself.
    for (const b of boxes.slice(i + 1)) {
      // The length of the shared stretch, negative if there is a gap. Sides from 0 to 40 and from
      // 38 to 80 share 2 pixels across, which is a fault if they share more than 1 downwards, too.
      const across = Math.min(a.right, b.right) - Math.max(a.left, b.left)
      const down = Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top)
      if (across > 1 && down > 1) faults.push(`${a.name} overlaps ${b.name}`)
    }
  })

  const tiles = [...document.querySelectorAll<HTMLElement>('.home-tile')]
  for (const tile of tiles) {
    // scrollHeight and scrollWidth count content that runs over the tile, also where it is cut off
    // and cannot be seen.
    if (tile.scrollHeight > tile.clientHeight + 1 || tile.scrollWidth > tile.clientWidth + 1)
      faults.push(`${tile.title} does not fit its tile`)
  }
  return faults
}
