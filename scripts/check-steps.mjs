// npm run check:steps                                  random things in all apps, taken back and made again
// npm run check:steps -- matrices,ode --seed 7 --runs 3    the same ones again, in these apps
//
// Clicks, types and chooses at random in the real apps, on a desktop and on a phone by turns, and goes back and forth. Each step
// back has to give a state of the app's record that was there before, and all steps forward the last one. Prints what came
// up that never was, with all that led there. What plays or computes for seconds may be taken for a fault.
import {
  appsIn,
  installBrowser,
  installPackages,
  preparePython,
  readCall,
  root,
  serveForTests,
} from './setup.mjs'
import { openSources } from './sources.mjs'

const { seed, runs, acts, words } = readCall(
  { seed: Date.now() % 1e6, runs: 2, acts: 8 },
  Number.POSITIVE_INFINITY,
)
const asked = appsIn(words)

installPackages()
preparePython()
installBrowser()
const { chromium } = await import('@playwright/test')
const { load } = await openSources(root)
const { launchOptions } = await load('test/chromium.ts')
const { App, APP_IDS, DESKTOP, PHONE } = await load('test/app.ts')
const { differences, randomFrom, schemaOf, workIn } = await load('test/records.ts')
const baseURL = process.env.TAVELO_ADDRESS ?? (await serveForTests()).address
const browser = await chromium.launch(launchOptions)

const CONTROLS =
  'button:enabled, [role=tab], select:enabled, textarea:enabled, math-field, input:enabled:not([type=file], [type=color], [type=range])'
/** They play, leave, write files, or are the steps back of the app itself. */
const UNFIT =
  /deshacer|rehacer|export|import|descarg|imprim|copiar|pegar|iniciar|paus|anima|reproduc|ejecutar|foto|png|svg|csv/i

let faults = 0
const tasks = (asked.length ? asked : APP_IDS).flatMap((id) =>
  Array.from({ length: runs }, (_, at) => ({ id, seed: seed + at })),
)
const work = async () => {
  for (let task = tasks.shift(); task; task = tasks.shift()) {
    const fault = await tryOut(task)
    console.log(`${task.id} --seed ${task.seed}: ${fault ?? 'good'}`)
    faults += Number(Boolean(fault))
  }
}
await Promise.all([work(), work()])
console.log(`${faults} with faults. The same again: --seed ${seed} --runs ${runs} --acts ${acts}`)
process.exit(faults ? 1 : 0)

/** What went wrong, if anything did. */
async function tryOut({ id, seed }) {
  const pick = randomFrom(seed)
  const { settings = {}, ...screen } = seed % 2 ? PHONE : DESKTOP
  const context = await browser.newContext({ ...screen, serviceWorkers: 'block', baseURL, locale: 'es-ES' })
  context.setDefaultTimeout(20_000)
  await context.addInitScript('requestIdleCallback = () => 0')
  await context.addInitScript(noteTaken, `tavelo:${id}`)
  const page = await context.newPage()
  page.on('dialog', (dialog) => dialog.dismiss())
  const app = new App(page)
  const log = []
  try {
    await app.save('settings', settings)
    await app.open(id)
    const { roles } = await schemaOf(id)
    const look = async () => {
      await rest(page)
      return workIn(await recordOf(page, id), roles)
    }
    const seen = [await look()]
    const isLike = (state, now) => !differences(state, now).length
    async function go(key) {
      await page.keyboard.press(`ControlOrMeta+${key}`, { delay: 60 })
      log.push(key === 'z' ? 'undo' : 'redo')
      const now = await look()
      const missed = seen.map((state) => differences(state, now)).sort((a, b) => a.length - b.length)[0]
      if (missed.length) throw new Error(`never was there: ${missed.join(' ')}`)
      return now
    }
    for (let round = 0; round < 2; round++) {
      for (let act = 0; act < acts; act++) {
        if (!pick(6)) {
          await go('z')
          continue
        }
        log.push(await doSomething(app, pick))
        if ((await app.screen.getAttribute('data-app')) !== id) {
          log.push('back')
          await app.switchTo(id)
        }
        const now = await look()
        const taken = await page.evaluate(() => taken.splice(0))
        seen.push(...taken.map((record) => workIn(JSON.parse(record), roles)), now)
      }
      let [last, now] = [seen.at(-1), await look()]
      // What was only typed changes no record.
      for (const key of ['y', 'z', 'y']) {
        if (key === 'z') last = now
        for (let idle = 0; idle < 4; ) {
          const before = now
          now = await go(key)
          idle = isLike(before, now) ? idle + 1 : 0
        }
      }
      if (!isLike(last, now)) throw new Error(`not the last one: ${differences(last, now).join(' ')}`)
    }
    return app.errors[0]
  } catch ({ message }) {
    return `${message.split('\n', 3).join(' ')}\n  after ${log.join(', ')}`
  } finally {
    await context.close()
  }
}

/** Uses one of the controls on show, and tells which. */
async function doSomething({ page, screen }, pick) {
  const within = (await page.locator('[role=menu]:visible, [role=dialog]:visible').count())
    ? page.locator('[role=menu]:visible, [role=dialog]:visible').last()
    : screen
  const controls = within.locator(CONTROLS).filter({ visible: true })
  const count = await controls.count()
  if (!count) {
    await page.keyboard.press('Escape')
    return 'Escape'
  }
  const control = controls.nth(pick(count))
  const { kind, name, value, options } = await control.evaluate((el) => ({
    kind: el.matches('input[type=checkbox]') ? 'button' : el.localName,
    name: el.ariaLabel || el.labels?.[0]?.textContent || el.title || el.textContent,
    value: el.value ?? '',
    options: [...(el.options ?? [])].map(({ value }) => value),
  }))
  const called = `${name.trim().slice(0, 40)}`
  if (UNFIT.test(called)) return '–'
  const isQuick = { timeout: 3000 }
  try {
    if (kind === 'select') {
      const chosen = options[pick(options.length)]
      await control.focus(isQuick)
      await page.keyboard.press('Shift')
      await control.selectOption(chosen, isQuick)
      return `«${called}» ${chosen}`
    }
    await control.click(isQuick)
    if (kind === 'button') return `[${called}]`
    const text = anotherText(value, pick)
    await page.keyboard.press('ControlOrMeta+a')
    await page.keyboard.type(text)
    const end = ['Enter', 'Tab', ''][pick(3)]
    if (end) await page.keyboard.press(end, { delay: 60 })
    return `«${called}» ${text} ${end}`
  } catch {
    return `(${called})`
  }
}

/** Mostly the same with another digit: that still means something there. */
function anotherText(value, pick) {
  const digits = [...value.matchAll(/\d/g)]
  if (!digits.length || !pick(4)) return ['3', '7', 'x^2+1', 'b:=7', '2'][pick(5)]
  const { index } = digits[pick(digits.length)]
  return (value.slice(0, index) + (1 + pick(9)) + value.slice(index + 1)).replaceAll('\n', ' ')
}

/** Waits until nothing computes. */
async function rest(page) {
  await page.waitForTimeout(150)
  const busy = page
    .locator('.app-host:visible :is(.busy, .tg-busy, [aria-busy=true])')
    .filter({ visible: true })
  for (let tries = 0; tries < 300 && (await busy.count()); tries++) await page.waitForTimeout(100)
  await page.waitForTimeout(100)
}

/** In the page: keeps the record as it was when a half-written text had been taken, and before what was used next did anything. */
function noteTaken(key) {
  globalThis.taken = []
  const note = () => {
    dispatchEvent(new Event('blur'))
    taken.push(localStorage.getItem(key) ?? '{}')
  }
  for (const type of ['change', 'focusout'])
    document.addEventListener(type, () => setTimeout(note), { capture: true })
}

/** The record as it would be saved now. */
async function recordOf(page, id) {
  return page.evaluate((id) => {
    dispatchEvent(new Event('blur'))
    return JSON.parse(localStorage.getItem(`tavelo:${id}`) ?? '{}')
  }, id)
}
