// What every app is tested for without writing a test: each of its tabs, on a phone and on a desktop.
import type { Page } from '@playwright/test'
import { APP_IDS, type App, DESKTOP, expect, PHONE, test } from './app.ts'

const { TOUR_APPS, TOUR_PICTURES, THEME } = process.env
const APPS = APP_IDS.filter((id) => !TOUR_APPS || TOUR_APPS.split(',').includes(id))

for (const [size, options] of Object.entries({ phone: { ...PHONE, settings: {} }, desktop: DESKTOP })) {
  test.describe(size, () => {
    test.use({ ...options, settings: { ...options.settings, ...(THEME && { theme: THEME }) } })

    for (const id of APPS) {
      test(`${id}: every tab is sound, and rests while hidden`, async ({ app, page }) => {
        test.slow()
        await page.addInitScript(countFrames)
        await app.open(id)
        await eachTab(app, async (tab, at) => {
          await expect(app.screen.locator(BUSY).filter({ visible: true })).toHaveCount(0)
          await framesAsked(page, 2)
          const name = [size, THEME, String(at + 1).padStart(2, '0'), tab.replace(/[^\p{L}\d]+/gu, '-')]
          if (TOUR_PICTURES) {
            await page.screenshot({ path: `${TOUR_PICTURES}/${id}/${name.filter(Boolean).join('-')}.png` })
          }
          await expect
            .configure({ soft: true })
            .poll(() => app.screen.evaluate(flaws), tab)
            .toEqual([])
          if (size !== 'phone') return
          await app.press('home')
          await expect.poll(() => framesAsked(page, 10), `frames of ${tab} while hidden`).toBe(0)
          await app.switchTo(id)
        })
      })
    }
  })
}

type Leaf = string | number | boolean | null

/** What becomes of every value of a record that holds no others. */
const SPOILERS: Record<string, (value: Leaf) => unknown> = {
  nothing: () => null,
  'other kinds': (value) => (typeof value === 'string' ? [7] : { length: 'siete' }),
  'huge numbers': (value) => (typeof value === 'number' ? 1e9 : value),
  'negative fractions': (value) => (typeof value === 'number' ? -0.5 : value),
  'strange words': (value) => (typeof value === 'string' ? 'constructor' : value),
}

for (const id of APPS) {
  test(`${id}: a spoiled record does not stop it`, async ({ app, page }) => {
    test.slow()
    await app.open(id)
    await eachTab(app)
    await page.reload()
    const record = await page.evaluate((id) => JSON.parse(localStorage.getItem(`tavelo:${id}`) ?? '{}'), id)
    for (const [name, spoiler] of Object.entries(SPOILERS)) {
      await test.step(name, async () => {
        await app.save(id, spoil(record, spoiler))
        await app.open(id)
        await eachTab(app)
        expect(app.errors, `after ${name}`).toEqual([])
      })
    }
  })
}

/** Lists also get items that belong nowhere. */
function spoil(value: unknown, spoiler: (value: Leaf) => unknown): unknown {
  if (Array.isArray(value)) return [...value.map((item) => spoil(item, spoiler)), null, {}, [], 'x']
  if (!value || typeof value !== 'object') return spoiler(value as Leaf)
  return Object.fromEntries(Object.entries(value).map(([field, inner]) => [field, spoil(inner, spoiler)]))
}

/** What an app shows while it waits for an engine or for a tab's code. */
const BUSY = '.busy, .tg-busy, [aria-busy=true]'

/** Opens each tab, and each tab of a strip inside it. An app without tabs is visited once. */
async function eachTab(app: App, visit?: (tab: string, at: number) => Promise<void>) {
  const strips = app.screen.getByRole('tablist').filter({ visible: true })
  let visited = 0
  async function descend(path: string[]) {
    const tabs = strips.nth(path.length).getByRole('tab')
    const count = await tabs.count()
    if (!count) return visit?.(path.join(' ') || 'app', visited++)
    for (let at = 0; at < count; at++) {
      const name = await tabs.nth(at).innerText()
      await tabs.nth(at).click()
      await expect(app.screen.locator('.app-note').filter({ visible: true })).toHaveCount(0)
      await descend([...path, name])
    }
  }
  await descend([])
}

/** Runs in the page: what a person would see to be wrong at a glance. */
function flaws(screen: HTMLElement): string[] {
  const shown = (selector: string) =>
    [...screen.querySelectorAll<HTMLElement>(selector)].filter((el) => el.checkVisibility())
  // biome-ignore lint/performance/useDomNodeTextContent: only what is shown counts
  const text = [screen.innerText, ...shown('input').map((el) => (el as HTMLInputElement).value)].join('\n')
  const wide = [
    document.documentElement,
    screen,
    ...shown('[role=tabpanel]').flatMap((el) => [el, el.parentElement!]),
  ]
  return [
    ...(text.match(/.{0,30}(\bNaN\b|\bundefined\b|\bInfinity\b|\[object \w+\]).{0,30}/g) ?? []),
    // The typesetter shows in red what it cannot read.
    ...shown('.katex-error, .katex [style*="rgb(204, 0, 0)"]').map((el) => `not typeset: ${el.textContent}`),
    ...wide
      .filter((el) => el.scrollWidth > el.clientWidth + 1)
      .map(
        (el) => `${el.className || el.tagName} overflows sideways by ${el.scrollWidth - el.clientWidth} px`,
      ),
  ]
}

type Counted = Window & { framesAsked?(frames: number): Promise<number> }

/** How many animation frames the page asks for while the screen shows that many. */
function framesAsked(page: Page, frames: number) {
  return page.evaluate((frames) => (window as Counted).framesAsked!(frames), frames)
}

/** Runs in the page, before its own scripts. */
function countFrames() {
  const request = requestAnimationFrame.bind(window)
  let asked = 0
  window.requestAnimationFrame = (draw) => {
    asked++
    return request(draw)
  }
  ;(window as Counted).framesAsked = async (frames) => {
    const before = asked
    for (let i = 0; i < frames; i++) await new Promise(request)
    return asked - before
  }
}
