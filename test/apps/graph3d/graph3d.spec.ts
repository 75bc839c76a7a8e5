/*
 * Drives the 3D graphs as a user does, on a phone, without a connection and on a desktop.
 * `openSpace` opens the app with a scene, and its helpers read the list, the notes and the saved
 * state, which is polled because it is written some time after the action. The page's `drawing`
 * record tells what a locator can't: the frames drawn, their corners and what is held on the
 * graphics card.
 */
import { readFileSync } from 'node:fs'
import { DESKTOP, expect, PHONE, test } from '../../app.ts'
import { openSpace } from './space.ts'

const scene = (...lines: string[]) => ({
  items: lines.map((src) => ({ src })),
  settings: { quality: 'baja' },
})

test.describe('on a phone', () => {
  test.use(PHONE)

  test('by keypad alone: a line, its style, its box, an edit and the way back', async ({ app }) => {
    const { lines, notes, saved, button } = await openSpace(app, scene())
    await app.press('ok')
    await app.keyIn('a')
    await app.press('sin x rpar enter')
    await expect(lines).toHaveText(['a sin(x)'])
    await expect(app.screen.getByRole('slider', { name: 'Parámetro a' })).toBeInViewport()
    await app.press('menu 7 down down right down left down left down down down ok down down neg 2 down esc')
    // `toMatchObject` compares only the named properties, but an array must have the same length,
    // so this also proves that the list has one object.
    await expect.poll(saved).toMatchObject({
      items: [{ color: 1, cmap: 'grises', opacity: 0.95, contours: true }],
      settings: { box: { x: [-2, 5] } },
    })
    await app.press('menu 8 1 log x rpar enter')
    await expect(lines).toHaveText(['log10(x)'])
    await expect(notes).toHaveText(['Superficie z = f(x,y)'])
    // Its box was chosen for the object that was written over.
    await expect.poll(saved).toMatchObject({ settings: { box: { x: [-5, 5] } } })

    await app.press('right menu 6 menu 5 menu 7 esc')
    await expect(app.screen.getByRole('dialog')).toHaveCount(0)
    await app.press('esc')
    // Escape undoes one thing at a time. The dialog is already closed, and after the second press
    // the contour map must still be on; the third returns to 3D.
    await expect(button('Mapa de contorno')).toHaveAttribute('aria-pressed', 'true')
    await app.press('esc')
    await expect
      .poll(saved)
      .toMatchObject({ settings: { mode: '3d', autoRotate: false }, view: { theta: expect.closeTo(0.72) } })
  })

  test('by keypad alone: a slider is moved, limited and played, and its line deleted', async ({ app }) => {
    const { lines, saved, button, entry } = await openSpace(app, scene())
    await app.keyIn('ax')
    await app.press('enter ok up 3 enter up right right')
    // The 3 becomes the maximum and the two steps to the right raise the value to 1.2, both before
    // the slider is played.
    await expect.poll(saved).toMatchObject({ sliders: { a: { value: 1.2, max: 3 } } })
    await app.press('up up ok')
    await expect(button('Detener a')).toBeVisible()
    await app.press('up left ok')
    await expect(lines).toHaveCount(0)
    // With the last line gone, the focus has to land on the entry, or a user of the keypad alone
    // would have none.
    await expect(entry).toBeFocused()
  })

  test('two fingers zoom', async ({ app, page }) => {
    const { canvas, saved } = await openSpace(app, scene())
    const { x, y, width, height } = (await canvas.boundingBox())!
    const session = await page.context().newCDPSession(page)
    // The fingers lie `gap` pixels to either side of the middle, 30 above the lower edge. From 30
    // to 60 their distance doubles while their midpoint stays, so the view zooms and theta keeps
    // its 0.6.
    const apart = (gap: number) =>
      [-1, 1].map((side, id) => ({ id, x: x + width / 2 + side * gap, y: y + height - 30 }))
    await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: apart(30) })
    await session.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: apart(60) })
    await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    await expect.poll(saved).toMatchObject({ view: { dist: expect.closeTo(3.5), theta: 0.6 } })
  })

  test('it gives back what it held on the graphics card, and rests when nothing moves or it is hidden', async ({
    app,
    page,
  }) => {
    const { still, button, framesDrawn } = await openSpace(
      app,
      scene('z = a x y', 'P = (a, 1, 1)', '<a, x, y>', '(t, a, t)'),
    )
    await still()
    const held = await page.evaluate(() => drawing.held)
    await app.screen
      .getByRole('slider', { name: 'Parámetro a' })
      .evaluate(async (range: HTMLInputElement) => {
        for (let k = 0; k < 200; k++) {
          // The value runs from 0 to 3.9 five times over. Only at each fifth step is a frame
          // awaited, so several changes fall between two frames, and the theme switches at each
          // tenth.
          range.value = String((k % 40) / 10)
          range.dispatchEvent(new Event('input'))
          if (k % 10 === 0) document.documentElement.dataset.theme = k % 20 ? 'nord' : 'plata'
          if (k % 5 === 0) await new Promise(requestAnimationFrame)
        }
      })
    await still()
    // After 200 renewals the count must be the one from before; whatever replaced meshes left
    // behind would raise it.
    expect(await page.evaluate(() => drawing.held)).toBe(held)

    await button('Animar a').click()
    await app.press('menu 5 home')
    // The slider is still playing, yet the hidden app must draw nothing. Frames come again only
    // after the switch back.
    await still()
    await app.switchTo('graph3d')
    await expect(button('Detener a')).toBeVisible()
    expect(await framesDrawn()).toBeGreaterThan(0)
  })
})

test.describe('without a connection', () => {
  test.use({ serviceWorkers: 'allow' })

  test('the app opens for the first time, and its worker starts', async ({ app, page, context }) => {
    await page.goto('/')
    // The message says that the files are stored. Going offline earlier could leave some of them
    // out.
    await expect(page.getByText('Listo para usarse sin conexión.')).toBeVisible()
    await context.setOffline(true)
    const { add, notes } = await openSpace(app, scene())
    await add('x² + y² + z² = 16')
    await expect(notes).toHaveText(['Superficie implícita'])
    // The surface alone would not prove that a worker started, as the app also draws one where
    // workers are lacking.
    expect(page.workers().map((worker) => worker.url())).toContainEqual(expect.stringContaining('mc-worker'))
  })
})

test.describe('on a desktop', () => {
  // `viewport` comes after the spread so that it wins over one in `DESKTOP`.
  test.use({ ...DESKTOP, viewport: { width: 1200, height: 640 } })

  test('a sphere is drawn, turned, saved as a picture, and outlasts a lost context', async ({
    app,
    page,
  }) => {
    const { add, notes, coloured, canvas, saved, menu } = await openSpace(app, scene())
    const bare = await coloured()
    await add('x² + y² + z² = 16')
    await expect(notes).toHaveText(['Superficie implícita'])
    // The share is compared with that of the empty scene, since axes and box may be coloured too.
    expect(await coloured()).toBeGreaterThan(bare + 0.05)

    await canvas.hover({ position: { x: 100, y: 200 } })
    await page.mouse.down()
    await canvas.hover({ position: { x: 200, y: 200 } })
    await page.mouse.up()
    await page.mouse.wheel(0, -100)
    await expect
      .poll(saved)
      .toMatchObject({ view: { theta: expect.closeTo(-0.3), dist: expect.closeTo(6.21) } })

    await canvas.evaluate(async (canvas: HTMLCanvasElement) => {
      const loss = canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!
      const heard = (type: string) =>
        new Promise((done) => canvas.addEventListener(type, () => setTimeout(done)))
      // The browser reports the loss in a later task, so the listener added afterwards still hears
      // it. The context can be restored only once that event has been handled, and the timeout in
      // `heard` lets the page's own listeners finish first.
      loss.loseContext()
      await heard('webglcontextlost')
      loss.restoreContext()
      await heard('webglcontextrestored')
    })
    expect(await coloured()).toBeGreaterThan(bare + 0.05)

    const [download] = await Promise.all([page.waitForEvent('download'), menu('Exportar PNG')])
    expect(download.suggestedFilename()).toBe('grafica-3d.png')
    expect(readFileSync(await download.path()).length).toBeGreaterThan(20_000)
  })

  test('an edit outlasts the work on other lines; Escape drops it; the list outlasts a reload', async ({
    app,
    page,
  }) => {
    const { add, lines, notes, button, saved } = await openSpace(app, scene('x^2 + y^2 + z^2 = a'))
    await add('z = x')
    await button('Animar a').click()
    await lines.last().click()
    await page.keyboard.press('Backspace')
    await page.keyboard.type('y')
    // The field is changed by script because a click would take the focus from the line being
    // edited, and the edit is what must survive.
    await app.screen.getByLabel('Máximo de a').evaluate((field: HTMLInputElement) => {
      field.value = '-6,5'
      field.dispatchEvent(new Event('change'))
    })
    // With a at −6.5 or less, x² + y² + z² = a has no points, so the first line reports that
    // nothing is found in the box.
    await expect(notes.first()).toContainText('en la caja visible: x, y, z de −5 a 5')
    await expect(app.screen.getByLabel('Editar objeto')).toHaveValue('z = y')
    await page.keyboard.press('Escape')
    await expect(lines.last()).toHaveText('z = x')
    // One leaves the list, the next stops the slider.
    await page.keyboard.press('Escape')
    await page.keyboard.press('Escape')
    // The new maximum lies below the old minimum, which gives way to one unit under it: −7.5.
    await expect.poll(saved).toMatchObject({ sliders: { a: { min: -7.5, max: -6.5 } } })

    await app.open('graph3d')
    await add('(1, 2, 3, 4)')
    await expect(notes.last()).toHaveText('Una tupla lleva 2 o 3 componentes.')
    await button('Borrar objeto').click()
    // A faulty tuple stays in the list with its note; the object that goes is the sphere.
    await expect(lines).toHaveText(['z = x', '(1, 2, 3, 4)'])
  })

  test('examples replace the scene or join it, up to thirty objects; a solid is swept', async ({
    app,
    page,
  }) => {
    // Twenty-eight points leave room for two objects, so the example joins only in part and the
    // limit is told.
    const { menu, lines, button, still, saved } = await openSpace(app, scene(...Array(28).fill('(1, 1, 1)')))
    await menu('Añadir un ejemplo', 'Cálculo y campos', 'Plano tangente')
    await expect(page.getByText('Caben 30 objetos')).toBeVisible()
    await expect(lines).toHaveCount(30)
    await menu('Galería', 'Cálculo y campos', 'sen x + 1.5')
    await expect(lines).toHaveText(['rev(sin(x) + 1.5, 0, 2pi)'])
    await expect.poll(saved).toMatchObject({ settings: { box: { x: [-1, 7] } } })
    await button('Estilos del objeto').click()
    await app.screen.getByLabel('x mínimo').fill('0')
    await app.screen.getByLabel('x mínimo').press('Enter')
    await expect.poll(saved).toMatchObject({ settings: { box: { x: [0, 7] } } })
    await button('Estilos del objeto').click()
    await menu('Borrar todo')
    // Its box was chosen for the example.
    await expect.poll(saved).toMatchObject({ items: [], settings: { box: { x: [-5, 5] } } })
    await menu('Deshacer')
    // Undoing brings back the object together with the box as the user had changed it, from 0 and
    // not from the example's −1.
    await expect.poll(saved).toMatchObject({ items: [{}], settings: { box: { x: [0, 7] } } })
    await still()
    const from = await page.evaluate(() => drawing.frames)
    await button('Animar la generación').click()
    await still()
    const [whole, ...swept] = await page.evaluate(
      (from) => drawing.log.slice(from - 1).map(({ corners }) => corners),
      from,
    )
    expect(Math.min(...swept)).toBeLessThan(whole!)
    expect(swept.at(-1)).toBe(whole)
  })

  test('without WebGL and without workers the list and the contour map still work', async ({ app, page }) => {
    await page.addInitScript(() => {
      const { getContext } = HTMLCanvasElement.prototype
      // The script runs before the page's own, so the app finds only 2D contexts. A `function` is
      // needed here, as `this` has to be the canvas that asks.
      HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, kind: string) {
        return kind === '2d' ? getContext.call(this, kind) : null
      } as typeof getContext
      Object.assign(window, { Worker: undefined })
    })
    const { notes, button, add, coloured } = await openSpace(app, scene('x^2 + y^2 = 4'))
    await expect(notes).toHaveText(['Superficie implícita'])
    await expect(app.screen.getByRole('status')).toContainText('no ofrece WebGL')
    await button('Mapa de contorno').click()
    // A sphere is no surface z = f(x,y), so the map is refused with a reason, until the line x y
    // gives it something to draw.
    await expect(app.screen.getByRole('status')).toHaveText(
      'El mapa de contorno necesita una superficie z = f(x,y).',
    )
    await add('x y')
    await expect.poll(coloured).toBeGreaterThan(0.5)
    // Of a sphere there is no map: the old surface's would stay.
    await add('x^2 + y^2 + z^2 = 4')
    await expect(button('Mapa de contorno')).toHaveAttribute('aria-pressed', 'false')
  })
})
