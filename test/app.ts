import fs from 'node:fs'
import { test as base, expect, type Locator, type Page } from '@playwright/test'
import { CONTROL_KEYS, FUNCTION_KEYS, MAIN_KEYS, SIDE_KEYS } from '../src/shell/keys/tables.ts'
import type { Settings } from '../src/shell/settings.ts'

export { expect }

const folder = `${import.meta.dirname}/../src/apps`
export const APP_IDS = fs.readdirSync(folder).filter((id) => fs.existsSync(`${folder}/${id}/plugin.ts`))

/** The two screens that every app is made for: `test.use(PHONE)`. */
export const PHONE = { viewport: { width: 360, height: 740 }, hasTouch: true, isMobile: true }
export const DESKTOP = { viewport: { width: 1366, height: 800 }, settings: { layout: 'desktop' } } as const

/** The built application. A test fails when the page throws or writes an error to the console. */
export const test = base.extend<{ app: App; settings: Partial<Settings> }>({
  settings: [{}, { option: true }],
  // Copying the whole program for offline use would be most of a test's work.
  serviceWorkers: 'block',
  async app({ page, settings, serviceWorkers }, use) {
    const app = new App(page)
    await app.save('settings', settings)
    // The page starts the algebra engine when it is idle, two seconds of work. Here it starts when it is asked for, but
    // where the program is copied for offline use: that waits for the engine.
    if (serviceWorkers === 'block') await page.addInitScript('requestIdleCallback = () => 0')
    await use(app)
    expect(app.errors, 'errors in the console').toEqual([])
  },
})

/** Benchmarks run without the tests' configuration. */
const PATIENCE = { timeout: 60_000 }

/** The device with one app open, as its user handles it. Benchmarks make their own: `new App(await context.newPage())`. */
export class App {
  /** The open app's part of the screen. */
  readonly screen: Locator
  /** What the page has thrown or logged as an error; a test that expects one takes it out. */
  readonly errors: string[] = []
  private records = 0

  constructor(readonly page: Page) {
    this.screen = page.locator('.app-host:visible')
    page.on('console', (message) => message.type() === 'error' && this.errors.push(message.text()))
    page.on('pageerror', (error) => this.errors.push(error.stack ?? error.message))
  }

  /** Loads the page anew, with what was saved, and opens the app. */
  async open(id: string) {
    await this.page.goto('/')
    await this.switchTo(id)
  }

  /** Goes to an app by way of the home screen. */
  async switchTo(id: string) {
    if (await this.screen.count()) await this.press('home')
    await this.page.locator(`[role=option][data-id="${id}"]`).click()
    await expect(this.screen).toHaveAttribute('data-app', id, PATIENCE)
    await expect(this.screen.locator('> .app-note')).toHaveCount(0, PATIENCE)
  }

  /** Puts a record into the storage before the next load of the page, once. */
  async save(key: string, record: unknown) {
    await this.page.addInitScript(
      ([key, text, mark]) => {
        if (location.protocol !== 'http:' || sessionStorage.getItem(mark)) return
        sessionStorage.setItem(mark, 'done')
        localStorage.setItem(key, text)
      },
      [`tavelo:${key}`, JSON.stringify(record), `record ${this.records++}`] as const,
    )
  }

  /** Presses keys of the emulated keypad by their ids: `'sin 3 0 rpar enter'`. The d-pad is `up down left right ok`. */
  async press(ids: string) {
    for (const id of ids.split(' ')) {
      await this.page.locator(`.keypad :is([data-id="${id}"], [data-dir="${id}"])`).click()
    }
  }

  /** Writes a text on the emulated keypad, sign by sign, with shift and alpha where they are needed. */
  async keyIn(text: string) {
    for (const sign of text) await this.press(keysFor(sign))
  }

  async tab(name: string) {
    await this.screen.getByRole('tab', { name, exact: true }).filter({ visible: true }).click()
  }

  /** Opens each tab, and each tab of a strip inside it. An app without tabs is visited once. */
  async eachTab(visit?: (tab: string, at: number) => Promise<void>) {
    const strips = this.screen.getByRole('tablist').filter({ visible: true })
    let visited = 0
    const descend = async (path: string[]) => {
      const tabs = strips.nth(path.length).getByRole('tab')
      const count = await tabs.count()
      if (!count) return visit?.(path.join(' ') || 'app', visited++)
      for (let at = 0; at < count; at++) {
        const name = await tabs.nth(at).innerText()
        await tabs.nth(at).click()
        await expect(this.screen.locator('.app-note').filter({ visible: true })).toHaveCount(0, PATIENCE)
        await descend([...path, name])
      }
    }
    await descend([])
  }

  /** The lists on show that are too narrow for one of their choices, by their names. */
  async cutLists(): Promise<string[]> {
    return this.screen.locator('select:visible').evaluateAll((lists: HTMLSelectElement[]) => {
      const isCut = (list: HTMLSelectElement) => {
        const { width } = list.getBoundingClientRect()
        list.style.inlineSize = 'max-content'
        const whole = list.getBoundingClientRect().width
        list.style.inlineSize = ''
        return whole > width
      }
      return lists.filter(isCut).map(({ ariaLabel, labels }) => ariaLabel ?? labels[0]?.textContent ?? '')
    })
  }

  /** Waits until the app no longer waits for an engine or for a tab's code. */
  async finishWork() {
    const busy = this.screen.locator('.busy, .tg-busy, [aria-busy=true]')
    await expect(busy.filter({ visible: true })).toHaveCount(0, PATIENCE)
  }
}

const KEYS = [...MAIN_KEYS, ...FUNCTION_KEYS, ...SIDE_KEYS, ...CONTROL_KEYS]

function keysFor(sign: string): string {
  const plain = KEYS.find((key) => key.main.ascii === sign && key.id !== 'ee')
  if (plain) return plain.id
  const lettered = KEYS.find((key) => key.alpha === sign.toLowerCase())
  if (lettered) return `alpha ${sign === lettered.alpha ? '' : 'shift '}${lettered.id}`
  const shifted = KEYS.find((key) => key.shift?.ascii === sign)
  if (shifted) return `shift ${shifted.id}`
  throw new Error(`No key writes "${sign}".`)
}
