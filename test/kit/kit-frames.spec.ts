/*
 * Works the menu, the tabbed frames and the long list of the laboratory page with keypad,
 * keyboard, mouse and touch. `open` starts the device and brings up one exhibit; from there a test
 * presses keys and reads fields, tabs, focus and results as a user would meet them. The tool
 * frame's tests put a recording engine in place of the real one, so that questions and
 * cancellations can be compared as a list. Further groups follow a tab that loads late through
 * being hidden and shown, and a small touch screen where scrolling competes with handles and
 * sliders.
 */
import { readFile } from 'node:fs/promises'
import type { Locator, Page } from '@playwright/test'
import { test as base, Device, expect } from '../device/fixture.ts'

/** The device with the laboratory's exhibits for apps. */
const test = base.extend<{ device: Device }>({
  // Only the address differs from the usual device. Starting it is left to `open`, which lets a
  // test prepare the page's storage first.
  async device({ page, address }, use) {
    await use(new Device(page, new URL('../lab/index.html', address).href))
  },
})

const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })
/**
 * Only a menu on display counts, so the locator finds nothing once the menu is closed.
 */
const menu = (page: Page) => page.locator('.g2d-menu:visible')

async function open(device: Device, exhibit: string) {
  await device.start()
  await device.open(exhibit)
  // Keys pressed while a note is still shown could come too early for the exhibit.
  await expect(device.page.locator('.app-note')).toHaveCount(0)
}

test.describe('menu', () => {
  test.beforeEach(({ device }) => open(device, 'menu'))

  test('the keypad reaches every entry', async ({ device, page }) => {
    const chosen = page.getByLabel('Elegido')
    // A locator is looked up anew at each check, so this one follows the current entry as it
    // moves.
    const current = menu(page).locator('[aria-current=true]')
    await device.press('menu', '3')
    await expect(chosen).toHaveText('Entrada 3, menú cerrado')
    // Goes round from the first entry to the last, which must also be scrolled into sight.
    await device.press('menu', 'up')
    await expect(current).toHaveText('12Última')
    await expect(current).toBeInViewport({ ratio: 0.99 })
    await device.press('right') // opens submenus only
    await expect(current).toHaveText('12Última')
    await device.press('ok')
    await expect(chosen).toHaveText('Última, menú cerrado')

    // 1 opens the submenu and 7 is out of its range, so the submenu simply stays.
    await device.press('menu', '1', '7') // the submenu has two entries
    await expect(menu(page)).toContainText('Ejemplos')
    await device.press('down', 'right')
    await expect(menu(page)).toContainText('Más')
    // del and esc both go up one level, from Más through Ejemplos to the main menu.
    await device.press('del', 'esc')
    await expect(menu(page)).toContainText('Menú')
    await device.press('1', '2', 'enter')
    await expect(chosen).toHaveText('Hondo, menú cerrado')
  })

  test('a press outside closes it, also on the button that opens it', async ({ page }) => {
    const button = page.getByRole('button', { name: 'Abrir' })
    await button.click()
    await expect(menu(page)).toBeVisible()
    // A press on the status bar leaves the menu open, unlike the press on the page below.
    await page.locator('.statusbar').click({ position: { x: 5, y: 5 } })
    await expect(menu(page)).toBeVisible()
    await page.getByLabel('Elegido').click()
    await expect(menu(page)).toBeHidden()
    await expect(async () => {
      await button.click()
      await expect(menu(page)).toBeVisible({ timeout: 100 })
    }).toPass()
    // Sends the press and the click with nothing in between. The press closes the menu, and the
    // click on its own button must not bring it back.
    await button.evaluate((element: HTMLElement) => {
      element.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
      element.click()
    })
    await expect(menu(page)).toBeHidden()
  })

  test('a real keyboard picks entries from inside a field', async ({ device, page }) => {
    const field = page.getByLabel('Texto')
    await device.press('menu')
    await field.focus()
    await page.keyboard.press('ArrowDown')
    await expect(menu(page).locator('[aria-current=true]')).toHaveText('2Entrada 2')
    // Goes to the menu and not into the focused field; the final value of a single 4 proves it.
    await page.keyboard.press('4')
    await expect(page.getByLabel('Elegido')).toHaveText('Entrada 4, menú cerrado')
    await page.keyboard.press('4')
    await expect(field).toHaveValue('4')
  })

  test('a tab beyond the edge is brought into view', async ({ page }) => {
    await page.getByRole('button', { name: 'Mostrar la 16' }).click()
    await expect(page.getByRole('button', { name: 'Pestaña 16' })).toBeInViewport({ ratio: 1 })
  })
})

// Each row gives the exhibit, the keys through menu and submenu, and the tab they must lead to.
for (const [exhibit, keys, opened] of [
  ['kit frame', ['menu', '2', '1'], 'Resultados'],
  ['numeric frame', ['menu', '1', '2'], 'Matriz'],
  ['tool frame', ['menu', '1', '2'], 'Controles'],
] as const) {
  test(`${exhibit}: menu, submenu and entry with the keypad, and the tab is there again later`, async ({
    device,
    page,
  }) => {
    await open(device, exhibit)
    await device.press(...keys)
    await expect(tab(page, opened)).toHaveAttribute('aria-selected', 'true')
    await expect(page.getByRole('tabpanel')).toHaveAccessibleName(opened)
    // Sooner than the state is saved by itself.
    await open(device, exhibit)
    // Passes only if the choice was kept when the exhibit was opened a second time.
    await expect(tab(page, opened)).toHaveAttribute('aria-selected', 'true')
  })
}

test('kit frame: the keypad writes the symbols of each field', async ({ device, page }) => {
  await open(device, 'kit frame')
  for (const [field, written] of [
    ['Fórmula', '7∨'],
    ['Conjunto', '7∪'],
    ['Intervalo', '7∪'],
    ['Predicados', '7+'],
  ] as const) {
    // One round for each field, entered by a single down from the one before. The same plus key
    // writes ∨, ∪ or + according to the kind of field.
    await device.press('down', 'shift', 'del', '7', '+')
    await expect(page.getByRole('textbox', { name: field })).toHaveValue(written)
  }
  await device.press('esc', '8') // back to the field that was left last, whose old value goes
  await expect(page.getByLabel('Predicados')).toHaveValue('8')
  await page.getByRole('button', { name: 'Insertar ∃' }).click()
  await expect(page.getByLabel('Predicados')).toHaveValue('8∃')

  // Enter on the keypad and Enter on the keyboard must each count once.
  await device.press('enter')
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Veces')).toHaveText('2')
  await device.press('left') // moves the caret
  await expect(tab(page, 'Campos')).toHaveAttribute('aria-selected', 'true')
  // Outside a field left changes the tab, and going past the first one leads to the last.
  await device.press('esc', 'left') // past the first tab
  await expect(tab(page, 'Resultados')).toHaveAttribute('aria-selected', 'true')
  await device.press('5') // the last field is on a hidden tab
  await expect(page.getByLabel('Nodos')).toHaveValue(/5/)
})

test('numeric frame: a form filled in and computed with the keypad', async ({ device, page }) => {
  await open(device, 'numeric frame')
  const figures = page.locator('.nx-kpi').first()
  // x³ − 2x − 5, Wallis's example; the first figure waits for the numeric engine.
  await expect(figures).toHaveText('Raíz2.0945515')
  // Writes x² - 9 into the emptied field.
  await device.press('down', 'shift', 'del', 'x', 'sq', '-', '9', 'enter')
  await expect(figures).toHaveText('Raíz3')

  await device.press('down', 'right')
  await expect(page.getByRole('combobox')).toHaveValue('secant')
  // Heading, 35 first rows, the gap and 4 last rows; 35 + 22 + 4 are the 61 rows offered below.
  await expect(page.getByRole('row')).toHaveCount(1 + 35 + 1 + 4)
  await expect(page.getByRole('cell', { name: '… 22 filas más …' })).toBeVisible()
  await page.getByRole('button', { name: 'Ver las 61 filas' }).click()
  await expect(page.getByRole('row')).toHaveCount(62)

  // On a real keyboard Tab goes on to the next field, and Enter computes from inside one.
  await page.getByLabel('Valor inicial x₀').fill('-2')
  await page.keyboard.press('Enter')
  // The start is typed with a hyphen, but the figure is shown with a true minus sign.
  await expect(figures).toHaveText('Raíz−3')
  await page.keyboard.press('Tab')
  await expect(page.getByLabel('Pasos')).toBeFocused()

  // Goes into the field for the steps, which has just got the focus, and the line break computes.
  // Steps 0 to 5000 make 5001 rows.
  await page.keyboard.type('5000\n')
  await page.getByRole('button', { name: 'Ver las 5001 filas' }).click()
  // Far beyond the end: the browser stops at the last possible position.
  await page.locator('.is-tall').evaluate((table) => table.scrollTo(0, 1e9))
  await expect(page.locator('.nx-scroll.is-tall .is-last td').first()).toHaveText('5000')
  // The page may hold only the rows near the ones in sight, not all 5001.
  expect(await page.getByRole('row').count()).toBeLessThan(50)
})

test.describe('tool frame', () => {
  /** What the algebra engine has been asked, in the place of the engine: it never answers by itself. */
  const asked = (page: Page) => page.evaluate(() => (window as unknown as { asked: string[] }).asked)

  test.beforeEach(async ({ device, page }) => {
    await open(device, 'tool frame')
    await page.evaluate(async (path) => {
      const asked: string[] = []
      const { engineManager } = await import(path)
      // The page's own engine manager is changed in place, so this must run after the exhibit has
      // been opened and before anything is asked.
      engineManager.get = async () => ({
        submit({ expr }: { expr: string }) {
          // The id is the index of the question in the list. Cancellations are added to the same
          // list, which never shortens, so an id keeps pointing at its question.
          const id = asked.push(expr) - 1
          // It stays pending for good, so a later question always finds something to cancel.
          return { id, promise: new Promise(() => {}) }
        },
        cancel: (id: number) => asked.push(`no ${asked[id]}`),
      })
      Object.assign(window, { asked })
    }, '/src/shell/apps/engines.ts')
  })

  test('Enter after an edit asks once, and a newer question cancels the older one', async ({
    device,
    page,
  }) => {
    const field = page.getByLabel('f(x)')
    await device.press('x') // the keypad writes into the main field
    await expect(field).toHaveValue('x')
    await device.press('shift', 'del', '7', 'enter')
    await expect.poll(() => asked(page)).toEqual(['7'])

    await field.click()
    await page.keyboard.type('x')
    await page.keyboard.press('Enter')
    await page.getByLabel('Desde').click() // leaving the field tells of the edit again
    // The typed x took the place of the 7. Three lines and no more: leaving the field did not ask
    // a second time.
    await expect.poll(() => asked(page)).toEqual(['7', 'no 7', 'x'])
  })

  test('an error in the place of a pending answer cancels it', async ({ device, page }) => {
    await device.press('x', 'shift', 'del', '7', 'enter')
    await expect.poll(() => asked(page)).toEqual(['7'])
    // `7+` cannot be read, so no question follows. The pending one must still be cancelled, or its
    // answer could arrive beside the error.
    await device.press('+', 'enter')
    await expect.poll(() => asked(page)).toEqual(['7', 'no 7'])
    await expect(page.getByLabel('f(x)')).toHaveAttribute('aria-invalid', 'true')
  })

  test('what the keypad wrote counts when the field is left', async ({ device, page }) => {
    await page.getByLabel('Hasta').click()
    // The upper limit is emptied and written by the keypad alone, with no enter: leaving the field
    // has to be enough.
    await device.press('shift', 'del', '2')
    await page.getByLabel('Desde').click()
    await expect(page.getByText('Área ≈')).toHaveText('Área ≈ 1.7416') // sen 2 − 2 cos 2
  })

  test('so does a value that is again what it was before Enter', async ({ page }) => {
    const upper = page.getByLabel('Hasta')
    const before = await upper.inputValue()
    // The first value is confirmed with Enter, the second by leaving the field. The second equals
    // what the field held at the start and must count all the same: sen π - π cos π is π.
    for (const [value, area] of [
      ['2\n', '1.7416'],
      [before, '3.1416'], // π
    ] as const) {
      await upper.click()
      await page.keyboard.press('Control+a')
      await page.keyboard.type(value)
      if (value === before) await page.getByLabel('Desde').click()
      await expect(page.getByText('Área ≈')).toHaveText(`Área ≈ ${area}`)
    }
  })

  test('the d-pad works every kind of control', async ({ device, page }) => {
    await device.press('tab')
    // The rounds build on each other, since each starts at the control where the last one ended.
    // Six times down reaches the sixth control; four times up returns to the second, which stood
    // at rad and goes on to gra.
    for (const [keys, said] of [
      ['down right', '1.3'],
      ['down right', 'rad'],
      ['down left', 'deg'],
      ['down 7', '7'],
      ['down ok', 'false'],
      ['down right ok', '3D'],
      ['up up up up right', 'gra'],
    ] as const) {
      await device.press(...keys.split(' '))
      // The keys serve as the message, so a failure names its round.
      await expect(page.getByLabel('Dicho'), keys).toHaveText(said)
    }
  })

  test('a real keyboard works while nothing has the focus', async ({ page }) => {
    await page.evaluate(() => (document.activeElement as HTMLElement).blur())
    await page.keyboard.press('Enter')
    await expect.poll(() => asked(page)).toHaveLength(1)
    // Looked up at each use, so it means whichever field has the focus at that moment.
    const field = page.locator('.tg-in:focus')
    await page.keyboard.press('Tab')
    const first = await field.getAttribute('aria-label')
    await page.keyboard.press('Tab')
    // The second Tab must reach a different field, and the tab itself must not change.
    await expect(field).not.toHaveAttribute('aria-label', first!)
    await expect(tab(page, 'Integral')).toHaveAttribute('aria-selected', 'true')
  })
})

test('kit frame: a real keyboard types symbols from outside the fields, and presses buttons', async ({
  device,
  page,
}) => {
  await open(device, 'kit frame')
  await page.keyboard.press('+')
  // With nothing focused the key goes to the first field, at its end and already as that field's
  // symbol.
  await expect(page.getByRole('textbox', { name: 'Fórmula' })).toHaveValue('p → (q ∨ r)∨')
  // Enter on a focused button has to press that button, which here adds ¬ after the symbol just
  // written.
  await page.getByRole('button', { name: 'Insertar ¬' }).press('Enter')
  await expect(page.getByRole('textbox', { name: 'Fórmula' })).toHaveValue('p → (q ∨ r)∨¬')
})

test.describe('a tab that loads late', () => {
  test('runs only while it is seen, and is rebuilt from its checked record', async ({ device, page }) => {
    // Runs before the page's own scripts, so it has to be set up before `open`. The radius is far
    // out of range and `integral` is a list; the tab must still open, with the radius at 2.
    await page.addInitScript(() =>
      localStorage.setItem('tavelo:tool-frame', '{"tab":"clock","clock":{"radius":1e9},"integral":[]}'),
    )
    await open(device, 'tool frame')
    await expect(page.getByRole('slider', { name: 'Radio' })).toHaveValue('2')
    await device.press('tab')
    // From here on time passes only when `runFor` moves it, which makes the ticks countable.
    await device.stopClock()
    const ticks = async () => Number(await page.getByLabel('Tics').textContent())
    // Measures a difference, so the ticks of earlier rounds do not matter. Ten in 1000 ms is one
    // every 100 ms.
    async function ticksInASecond() {
      const before = await ticks()
      await page.clock.runFor(1000)
      return (await ticks()) - before
    }
    const hidePage = (value: boolean) =>
      page.evaluate((value) => {
        // The real page stays visible, so the property is overlaid on the document and the event
        // sent by hand. It has to be configurable, because a later call defines it again.
        Object.defineProperty(document, 'hidden', { value, configurable: true })
        document.dispatchEvent(new Event('visibilitychange'))
      }, value)

    // The order matters, as each act starts from the state the last one left. Hiding and showing
    // the page while the home screen is up must not wake the clock of a tab that nobody sees.
    for (const [act, expected] of [
      [() => tab(page, 'Reloj').click(), 10],
      [() => hidePage(true), 0],
      [() => hidePage(false), 10],
      [() => device.press('home'), 0],
      [() => hidePage(true).then(() => hidePage(false)), 0],
      [() => device.open('tool frame'), 10],
    ] as const) {
      await act()
      // `String(act)` gives the source of the function, which tells in a failure which act it was.
      expect(await ticksInASecond(), String(act)).toBe(expected)
    }

    await page.getByRole('slider', { name: 'Radio' }).fill('3')
    // The second menu entry puts the radius back to 2. The clock must go on afterwards at its
    // usual pace, neither stopped nor doubled.
    await device.press('menu', '2')
    await expect(page.getByRole('slider', { name: 'Radio' })).toHaveValue('2')
    expect(await ticksInASecond()).toBe(10)
  })

  test('says when it could not be fetched, and can be had again', async ({ device, page }) => {
    await open(device, 'tool frame')
    // Set before the tab is first chosen, because its code is fetched only then.
    await page.route('**/tabs/clock.ts*', (route) => route.abort())
    await tab(page, 'Reloj').click()
    // The route is still blocked, so trying again fails too and the message has to stay.
    await page.getByRole('button', { name: 'Reintentar' }).click()
    await expect(page.getByRole('alert')).toContainText('No se pudo abrir esta pestaña.')
    await page.unrouteAll()
    await page.getByRole('button', { name: 'Recargar' }).click()
    await device.open('tool frame')
    // The tab is not chosen again after the reload: it was remembered and now loads.
    await expect(page.getByLabel('Tics')).toBeVisible()
  })
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 360, height: 640 }, hasTouch: true })

  /** An upright swipe that begins beside the middle of the element. */
  async function swipe(element: Locator, length: number, aside = 0) {
    // Sends touches through the browser's debugging protocol, so that the browser itself decides
    // between scrolling and passing them to the page. This works in Chromium only. The position is
    // measured anew for each swipe, and `aside` moves the start to the right and up by the same
    // amount: -50 starts 50 pixels left of the middle and 50 below it.
    const touch = await element.page().context().newCDPSession(element.page())
    const { x, y, width, height } = (await element.boundingBox())!
    const move = (type: 'touchStart' | 'touchMove', dy: number) =>
      touch.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: [{ x: x + width / 2 + aside, y: y + height / 2 - aside + dy }],
      })
    await move('touchStart', 0)
    // Seven equal moves, so a swipe of 70 advances by 10 pixels at a time.
    for (let part = 1; part <= 7; part++) await move('touchMove', (length * part) / 7)
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }

  test('a result or an error comes into view, and the field at fault is marked', async ({ device, page }) => {
    await open(device, 'numeric frame')
    const [root, field] = [page.locator('.nx-kpi').first(), page.getByLabel('Función f(x)')]
    await expect(root).toHaveText('Raíz2.0945515')
    await expect(root).not.toBeInViewport()
    // `x-` is unfinished, so computing shows an error, which must be scrolled to by itself.
    await device.press('down', 'shift', 'del', 'x', '-', 'enter')
    await expect(page.getByRole('tabpanel').getByRole('alert')).toBeInViewport({ ratio: 1 })
    await expect(field).toHaveAttribute('aria-invalid', 'true')
    // Completes `x-4`. The mark has to go with this edit, before anything is computed again.
    await device.press('4')
    await expect(field).toBeInViewport({ ratio: 1 })
    await expect(field).not.toHaveAttribute('aria-invalid')
    await page.getByRole('button', { name: 'Calcular (enter)' }).click()
    await expect(root).toHaveText('Raíz4')
    await expect(root).toBeInViewport({ ratio: 1 })
  })

  test('the down key goes through the fields, then through all that follows, then round', async ({
    device,
    page,
  }) => {
    await open(device, 'numeric frame')
    await expect(page.locator('.nx-kpi').first()).toHaveText('Raíz2.0945515')
    await device.press('down', 'down', 'down', 'down')
    await expect(page.getByLabel('Pasos')).toBeFocused()
    // Two goals in turn: first the end of the table, then the first field again.
    for (const reached of [
      () => expect(page.locator('tr.is-last')).toBeInViewport({ ratio: 0.5, timeout: 1 }),
      () => expect(page.getByLabel('Función f(x)')).toBeFocused({ timeout: 1 }),
    ]) {
      // Each attempt presses down once and looks for a single millisecond, without a pause between
      // attempts. A longer look would only slow down the many presses.
      await expect(() => device.press('down').then(reached)).toPass({ intervals: [0], timeout: 40_000 })
    }
  })

  test('a plot is seen whole; a finger scrolls past it, unless it holds a handle', async ({
    device,
    page,
  }) => {
    await open(device, 'tool frame')
    await tab(page, 'Reloj').click()
    const [plot, pane] = [page.getByRole('img', { name: 'Reloj' }), page.getByRole('tabpanel')]
    await plot.evaluate((canvas) => canvas.scrollIntoView({ block: 'nearest' }))
    await expect(plot).toBeInViewport({ ratio: 0.99 })
    // Adds empty space below the plot, so that the pane has room to scroll, and scrolls a little.
    // The plot's tools must stay in view even then.
    await pane.evaluate((el) => {
      el.append(Object.assign(document.createElement('div'), { style: 'block-size: 60cqb' }))
      el.scrollBy(0, 60)
    })
    for (const tool of await page.getByRole('toolbar', { name: 'del plano' }).getByRole('button').all())
      await expect(tool).toBeInViewport({ ratio: 0.99 })

    const scrolled = () => pane.evaluate(({ scrollTop }) => scrollTop)
    const before = await scrolled()
    const radius = page.getByRole('slider', { name: 'Radio' })
    // Starts in the middle, where it takes hold of the handle: the radius changes and the pane
    // stays still.
    await swipe(plot, 70)
    await expect(radius).not.toHaveValue('2')
    expect(await scrolled()).toBe(before)
    // Starts away from the handle, so the same downward swipe scrolls the pane back up instead.
    await swipe(plot, 70, -50)
    await expect.poll(scrolled).toBeLessThan(before - 20)

    // Scrolling has left the drawing, and with it the handle, where it was.
    const drawn = await radius.inputValue()
    await swipe(plot, 14)
    await expect(radius).not.toHaveValue(drawn)
  })

  test('a finger scrolls from a slider without moving it; its written value is tapped and typed', async ({
    device,
    page,
  }) => {
    await open(device, 'tool frame')
    await tab(page, 'Reloj').click()
    const [slider, pane] = [page.getByRole('slider', { name: 'Radio' }), page.getByRole('tabpanel')]
    // Upwards and from the middle of the slider: the pane has to move and the value has to stay.
    await swipe(slider, -70)
    await expect.poll(() => pane.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(10)
    await expect(slider).toHaveValue('2')
    const value = page.getByLabel('Valor de Radio')
    // The slider counts in metres, while its written value is in centimetres.
    await expect(value).toHaveValue('200 cm')

    await value.tap()
    await device.press('3', '2', '0')
    await expect(slider, 'half a number is no number').toHaveValue('2')
    await device.press('enter')
    await expect(slider).toHaveValue('3.2')
    await expect(value).toHaveValue('320 cm')
    // Digits typed while the slider has the focus go to its written value: 150 cm is 1.5.
    await slider.focus()
    await device.press('1', '5', '0', 'enter')
    await expect(value).toHaveValue('150 cm')
    await slider.focus()
    await page.keyboard.type('9\n')
    // 9 cm lies below the smallest value, and the field tells the limit instead of taking it.
    await expect(value).toHaveValue('mín. 100 cm')
    await value.tap()
    // A decimal comma and a unit of one's own are understood: 1,5 m sets the slider to 1.5.
    await page.keyboard.type('1,5 m\n')
    await expect(slider).toHaveValue('1.5')
    await value.tap()
    await device.press('2', '5', '0', 'enter')
    await expect(value).toHaveValue('250 cm')
  })
})

test('a long list draws only the rows in sight, and goes to a file and back', async ({ device, page }) => {
  await open(device, 'long list')
  const cell = (name: string) => page.getByRole('cell', { name, exact: true })
  await page.getByRole('button', { name: 'Ir a la 70 000' }).click()
  // Brings the list itself into the window; the button has only moved the rows inside it.
  await cell('año 70000').evaluate((el) => el.closest('.is-tall')!.scrollIntoView({ block: 'nearest' }))
  await expect(cell('año 70000')).toBeInViewport({ ratio: 0.9 })
  expect(await page.getByRole('row').count()).toBeLessThan(50)
  await page.locator('.is-tall').evaluate((scroller) => scroller.scrollTo(0, 1e9))
  await expect(cell('año 100000')).toBeInViewport({ ratio: 0.9 })

  // The wait starts together with the click, since a chooser that opened before anyone waited
  // would be missed.
  async function choose(buffer: Buffer) {
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      page.getByText('Importar').click(),
    ])
    await chooser.setFiles({ name: 'datos.csv', mimeType: 'text/csv', buffer })
  }
  // One byte more than the million allowed.
  await choose(Buffer.alloc(1_000_001))
  await expect(page.getByText('El archivo es demasiado grande (máx. 1 MB).').first()).toBeVisible()
  // In this encoding ñ and á are single bytes that are not valid UTF-8, so the import has to
  // recognise the older encoding. Each line becomes one cell, and the long list is gone.
  await choose(Buffer.from('señal\nángulo', 'latin1'))
  await expect(page.getByRole('cell')).toHaveText(['señal', 'ángulo'])

  const [file] = await Promise.all([page.waitForEvent('download'), page.getByText('Exportar').click()])
  expect(file.suggestedFilename()).toBe('lista.csv')
  // The export is UTF-8 with a byte order mark, which reading as utf8 keeps, and has no line break
  // at the end.
  expect(await readFile(await file.path(), 'utf8')).toBe('\ufeffseñal\nángulo')
})
