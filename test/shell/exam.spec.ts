/*
 * Takes the app into an exam and out again, and checks what is kept, what is hidden and what is
 * barred in between. Data under "tavelo:" is what the apps work with; when an exam begins it moves
 * to "tavelo-vault:", and it comes back when the exam ends. Most checks therefore read
 * localStorage through stored as well as the screen. The tests with appTest drive the real apps,
 * two of them by running Python programs that try to get at the network or at SymPy.
 */
import http from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, type Page, test } from '@playwright/test'
import { APP_IDS, test as appTest } from '../app.ts'
import { programOf } from '../apps/program/program.ts'

const OWN = {
  'tavelo:calculator': '{"entries":[{"expr":"2+2"}]}',
  'tavelo:stats': '{"lists":[[1,2,3]]}',
  'tavelo:settings': '{"theme":"aurora","angle":"deg","osKeyboard":true}',
}

/**
 * The colon belongs to the default prefix: without it, the entries under "tavelo-vault:" would be
 * found as well.
 */
const stored = (page: Page, prefix = 'tavelo:') =>
  page.evaluate(
    (prefix) => Object.fromEntries(Object.entries(localStorage).filter(([key]) => key.startsWith(prefix))),
    prefix,
  )

const key = (page: Page, id: string) => page.locator(`.keypad [data-id="${id}"]`)

async function openSettings(page: Page) {
  await key(page, 'shift').click()
  await key(page, 'home').click()
  await expect(page.getByRole('dialog', { name: 'Ajustes' })).toBeVisible()
}

test.beforeEach(async ({ page }) => {
  await page.addInitScript((own) => {
    // This script runs on every load of the page, also on those that begin and end an exam. The
    // mark in sessionStorage survives them, so the data is written once; otherwise it would be put
    // back by the test and not by the app.
    if (sessionStorage.seeded) return
    sessionStorage.seeded = 'yes'
    for (const [name, text] of Object.entries(own)) localStorage.setItem(name, text)
  }, OWN)
  await page.goto('/')
})

test('an exam starts with blank data, ends only with its PIN, and gives everything back', async ({
  page,
}) => {
  await openSettings(page)
  await page.getByRole('button', { name: 'Activar modo examen…' }).click()
  const setup = page.getByRole('dialog', { name: 'Modo examen' })
  // Two digits are too few, so the dialog has to stay open and say why.
  await setup.getByPlaceholder('4 a 8 cifras').fill('12')
  await setup.getByRole('button', { name: 'Empezar examen' }).click()
  await expect(setup.getByRole('alert')).toHaveText('El PIN debe tener de 4 a 8 cifras (solo números).')
  await setup.getByPlaceholder('4 a 8 cifras').fill('1234')
  await setup.getByLabel('Repite el PIN').fill('1234')
  await setup.getByLabel('Repite el PIN').press('Enter')

  await expect(page.getByText('EXAMEN')).toBeVisible()
  await expect(page.getByRole('radio', { checked: true })).toHaveText('DEG')
  // The previous work is out of reach of the apps: nothing but settings is left under their
  // prefix.
  expect(Object.keys(await stored(page))).toEqual(['tavelo:settings'])
  await expect(page.evaluate(() => fetch('https://example.org/'))).rejects.toThrow(
    'Conexión bloqueada en modo examen.',
  )
  // The exam writes under the same name as the earlier work, so giving that work back means
  // replacing this text.
  await page.evaluate(() => localStorage.setItem('tavelo:calculator', 'exam answers'))

  await openSettings(page)
  await expect(page.getByRole('button', { name: 'Borrar todos los datos…' })).toBeDisabled()
  await page.getByRole('button', { name: 'Salir del modo examen…' }).click()
  const exit = page.getByRole('dialog', { name: 'Salir del modo examen' })
  // The whole dialog works from the emulated keypad.
  for (const digit of ['1', '1', '1', '1', 'enter']) await key(page, digit).click()
  await expect(exit.getByRole('alert')).toHaveText('PIN incorrecto.')
  await expect(exit.getByRole('listitem').first()).toContainText('PIN incorrecto')
  for (const digit of ['1', '2', '3', '4', 'enter']) await key(page, digit).click()

  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.getByText('EXAMEN')).toHaveCount(0)
  // The page that leaves the exam has no such text either, while it starts anew.
  await expect.poll(async () => (await stored(page))['tavelo:calculator']).toBe(OWN['tavelo:calculator'])
  // Read after the poll above has seen the calculator's data, as the restored entries are not
  // there at once.
  const restored = await stored(page)
  expect(restored['tavelo:stats']).toBe(OWN['tavelo:stats'])
  // Settings are compared by content, since their text need not be the same after the app has
  // saved them.
  expect(JSON.parse(restored['tavelo:settings']!)).toMatchObject({ theme: 'aurora', osKeyboard: true })
})

test('a second tab stops writing as soon as an exam begins', async ({ page, context }) => {
  // Opened before the exam begins, so it is a running app that has to hear of the exam without a
  // reload.
  const other = await context.newPage()
  await other.goto('/')
  await openSettings(page)
  await page.getByRole('button', { name: 'Activar modo examen…' }).click()
  await page.getByRole('button', { name: 'Empezar examen' }).click()
  await expect(page.getByText('EXAMEN')).toBeVisible()
  await expect(other.getByText('EXAMEN')).toBeVisible()
  // Both tabs share one localStorage. If the second saved its own state late, another name would
  // turn up here.
  expect(Object.keys(await stored(other))).toEqual(['tavelo:settings'])
})

appTest('the work of all apps outlives an exam, though none had saved it yet', async ({ app, page }) => {
  appTest.slow()
  await page.evaluate(() => localStorage.clear())
  // The delays of saving never run out.
  await page.addInitScript(`{
    const later = setTimeout
    setTimeout = (act, ms, ...rest) => later(act, ms === 250 || ms === 300 ? 1e9 : ms, ...rest)
  }`)
  // Scripts added with addInitScript take effect from the next load on. The delay of 1e9 ms is
  // below 2^31, beyond which a timer would fire at once.
  await page.reload()
  for (const id of APP_IDS) {
    await app.switchTo(id)
    await app.press('7 enter')
  }
  await openSettings(page)
  await page.getByRole('button', { name: 'Activar modo examen…' }).click()
  await page.getByRole('button', { name: 'Empezar examen' }).click()
  await expect(page.locator('.sb-exam')).toBeVisible()
  // No timer has saved anything, so what is in the vault was written because the exam began.
  const vault = await stored(page, 'tavelo-vault:')
  expect(APP_IDS.filter((id) => !vault[`tavelo-vault:${id}`])).toEqual([])

  const tiles = await page
    .locator('[role=option][data-id]')
    .evaluateAll((all) => all.map((el) => el.dataset.id))
  // These five apps have no tile in an exam with the settings as they come. The list must follow
  // the order of APP_IDS.
  expect(APP_IDS.filter((id) => !tiles.includes(id))).toEqual([
    'calculus',
    'cas',
    'multivar',
    'program',
    'vector',
  ])
  await app.switchTo('calculator')
  await app.press('8 enter')
  await expect(app.screen.locator('.calc-res')).toHaveAttribute('title', '8')

  await openSettings(page)
  await page.getByRole('button', { name: 'Salir del modo examen…' }).click()
  // Waiting for the load starts before the click; afterwards, a quick reload could already be
  // over.
  await Promise.all([page.waitForEvent('load'), page.locator('.ov-exam .danger').click()])
  const restored = await stored(page)
  // Texts are compared exactly with the vault. The calculator shows its 7 again, and the 8 from
  // the exam is gone.
  for (const id of APP_IDS) expect(restored[`tavelo:${id}`], id).toBe(vault[`tavelo-vault:${id}`])
  await app.switchTo('calculator')
  await expect(app.screen.locator('.calc-res')).toHaveAttribute('title', '7')
})

appTest('in an exam that locks the network, no program reaches a server', async ({ app, page }) => {
  const reached: string[] = []
  const server = http.createServer((request, response) => {
    reached.push(request.url!)
    response.writeHead(200, { 'Access-Control-Allow-Origin': '*' }).end()
  })
  // A WebSocket asks for an upgrade, which Node reports by this event and not to the handler
  // above. It is counted and then cut off, since reaching the server is what matters.
  server.on('upgrade', ({ url }, socket) => {
    reached.push(url!)
    socket.destroy()
  })
  // Port 0 lets the system choose a free one, which is why the address is put together afterwards.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const address = `127.0.0.1:${(server.address() as AddressInfo).port}`
  const ways = [
    `run_sync(pyfetch('http://${address}/pyfetch'))`,
    `open_url('http://${address}/open_url')`,
    `js.WebSocket.new('ws://${address}/socket')`,
    `js.EventSource.new('http://${address}/events')`,
    `js.FontFace.new('a', 'url(http://${address}/font)').load()`,
    `js.eval("import('http://${address}/import')")`,
    `js.eval("import('data:text/javascript,fetch(%22http://${address}/data%22)')")`,
    `urlopen('http://${address}/', timeout=1)`,
  ]
  // Each way has its own try, so one that fails does not keep the next from being tried. The
  // second of sleep gives requests that nobody waits for the time to arrive before "fin".
  const program = [
    'import js, time',
    'from urllib.request import urlopen',
    'from pyodide.ffi import run_sync',
    'from pyodide.http import open_url, pyfetch',
    ...ways.flatMap((way) => ['try:', `    ${way}`, 'except Exception: pass']),
    'time.sleep(1)',
    'print("fin")',
  ].join('\n')
  const tryAll = async () => {
    await app.switchTo('program')
    await programOf(app).run(program)
    await programOf(app).says('fin')
    // splice empties the list as it counts, so the next run starts from zero.
    return reached.splice(0).length
  }
  // Outside an exam each way must arrive, one request apiece. Without this, the 0 below could just
  // mean that the program does not work.
  expect(await tryAll()).toBe(ways.length)

  await openSettings(page)
  await page.getByRole('button', { name: 'Activar modo examen…' }).click()
  // Programming is hidden in an exam unless this box is cleared, and the test needs it.
  await page.getByRole('checkbox', { name: /^Programación Oculta/ }).uncheck()
  await Promise.all([page.waitForEvent('load'), page.getByRole('button', { name: 'Empezar examen' }).click()])
  expect(await tryAll()).toBe(0)
  server.close()
  app.errors.length = 0
})

appTest('in an exam without the CAS, a program has no SymPy either', async ({ app, page }) => {
  appTest.slow()
  await openSettings(page)
  await page.getByRole('button', { name: 'Activar modo examen…' }).click()
  await page.getByRole('checkbox', { name: /^Programación Oculta/ }).uncheck()
  await Promise.all([page.waitForEvent('load'), page.getByRole('button', { name: 'Empezar examen' }).click()])
  await app.switchTo('program')
  const ways = [
    'import sympy',
    'from sympy.solvers import solve',
    '__import__("sympy")',
    'import importlib; importlib.import_module("sympy")',
    'import sys; sys.meta_path.pop(); import sympy',
    'import tavelo_cas',
    'import tavelo; tavelo.cas("factor(x^2-1)")',
  ]
  // mpmath must go on working while SymPy is barred. The program also writes a module of its own
  // that imports SymPy, and tries it like the others. An exception of another kind than the two
  // caught would end the program before "fin". The last import stands outside any try, so it comes
  // after everything else has been printed.
  const program = [
    'import mpmath',
    'print("raíz", mpmath.findroot(lambda x: x**2 - 2, 1))',
    'print(__import__("tv_sent_lines").graph_lines([[1, 2], [3, 4], "x^2", 2.5]))',
    'open("mine.py", "w").write("import sympy")',
    `for way in ${JSON.stringify([...ways, 'import mine'])}:`,
    '    try: exec(way); print("¡abierto!", way)',
    '    except (ImportError, RuntimeError) as refusal: print("no:", refusal)',
    'print("fin")',
    'import sympy',
  ].join('\n')
  const python = programOf(app)
  await python.run(program)
  await python.says('fin')
  await python.says('raíz 1.4142135623731')
  // The two lists are taken as the x and the y of points, so [1, 2] and [3, 4] become (1, 3) and
  // (2, 4); a bare number becomes a horizontal line.
  await python.says("['datos((1.0, 3.0), (2.0, 4.0))', 'x^2', 'y = 2.5']")
  await python.says('El CAS está bloqueado en modo examen')
  // Checked once "fin" is there, when each way has had its turn.
  await expect(python.output).not.toContainText('¡abierto!')
})
