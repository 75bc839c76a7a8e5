/*
 * Checks the numtheory app by its answers, by the steps of its sieve and by the number of workers
 * that are running. The sieve test controls the page's clock, so no real time has to pass. The
 * worker test follows one long factorization through each way of ending it. The helpers look only
 * inside the tab panel that is exposed to the user.
 */
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const pane = (app: App) => app.screen.getByRole('tabpanel')
const answer = (app: App) => pane(app).locator('.nt-out')
const field = (app: App, name: string) => pane(app).getByRole('textbox', { name, exact: true })

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone writes a number, changes the operation and works a list', async ({ app }) => {
    // The saved state has an operation that does not exist, an empty number and a width of 7 bits.
    // The app must still open, and later shows 8 bits.
    await app.save('numtheory', { primosOp: 'gone', f_prim_n: '', basesOp: 'c2', f_c2_w: '7' })
    await app.open('numtheory')
    await app.keyIn('11!+1')
    await app.press('enter')
    await expect(pane(app).getByText('Primo', { exact: true })).toBeInViewport()
    await app.press('up right')
    // The product of the two factors is 2^64 + 1.
    await expect(answer(app)).toContainText('274 177 · 67 280 421 310 721')
    await app.tab('Bases')
    await expect(answer(app)).toContainText('-5 en 8 bits')
    await app.press('down down down right enter')
    // −5 in 16 bits is 65 536 − 5 = 65 531, or 0xFFFB.
    await expect(answer(app)).toContainText('0xFFFB')
  })

  test('the sieve goes step by step, and stops when it is hidden', async ({ app, page }) => {
    await app.save('numtheory', { primosOp: 'criba', f_criba_n: '30' })
    // The clock is installed before the app opens, so the page's timers run on it from the start.
    await page.clock.install()
    await app.open('numtheory')
    await expect(answer(app)).toContainText('Paso 1/5')
    await app.press('right +')
    await expect(answer(app)).toContainText('p = 3: se tachan 4 múltiplos (9, 15, 21, 27).')
    // 2 crosses out the 14 even numbers from 4 to 30, and 3 adds the 4 that are named above.
    await expect(answer(app).locator('.is-crossed')).toHaveCount(18)
    // The clock can only be paused at a time ahead of it, hence the ten minutes.
    await page.clock.pauseAt(Date.now() + 600_000)
    await app.press('*')
    await app.tab('MCD')
    // Three seconds pass while the sieve is hidden; had it gone on playing, it would be beyond
    // step 3 on return.
    await page.clock.runFor(3000)
    await app.tab('Primos')
    await expect(answer(app)).toContainText('Paso 3/5')
    await app.press('*')
    await page.clock.runFor(3000)
    // 7² = 49 exceeds 30, so what is left is prime: ten numbers, from 2 to 29.
    await expect(answer(app)).toContainText('Siguiente primo 7: su cuadrado supera 30')
    await expect(answer(app).locator('.is-prime')).toHaveCount(10)
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('long work is ended by the button, by leaving and by a newer request', async ({ app, page }) => {
    const working = () => page.workers().length
    await app.save('numtheory', { primosOp: 'fact', f_fact_n: '2^1024+1' })
    await app.open('numtheory')
    await expect.poll(working).toBe(1)
    await pane(app).getByRole('button', { name: 'Cancelar' }).click()
    await expect(answer(app)).toContainText('Cálculo cancelado.')
    await expect.poll(working).toBe(0)

    await app.open('numtheory')
    await expect.poll(working).toBe(1)
    await app.press('home')
    await expect.poll(working).toBe(0)

    await app.switchTo('numtheory')
    await expect(answer(app)).toContainText('Calculando…')
    await field(app, 'n').fill('91')
    await page.keyboard.press('Enter')
    await expect(answer(app)).toContainText('7 · 13')
    // One worker, not two, shows that the new request ended the one before it.
    await expect.poll(working).toBe(1)
  })

  test('a message follows the keys through RSA and comes back', async ({ app }) => {
    await app.save('numtheory', { tab: 'cripto', f_cifrar_m: 'Año ñu 🙂', f_cifrar_kind: 't' })
    await app.open('numtheory')
    await app.press('menu 2 3')
    await expect(field(app, 'Primo p')).toHaveValue('1000000007')
    await pane(app).getByRole('button', { name: 'Cifrar con estas claves' }).click()
    await expect(answer(app)).toContainText('Bytes por bloque: 7.')
    // The test fills in no field on the way, so the keys and the encrypted text must be carried
    // over by the buttons.
    await pane(app).getByRole('button', { name: 'Descifrar' }).click()
    await expect(answer(app)).toContainText('Mensaje descifradoAño ñu 🙂')
  })
})
