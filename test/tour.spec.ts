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
        await app.eachTab(async (tab, at) => {
          await app.finishWork()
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

test.describe('by hand', () => {
  test.use({ ...PHONE, viewport: { width: 390, height: 664 } })

  for (const id of APPS) {
    test(`${id}: every control does something, and every field takes a digit`, async ({ app, page }) => {
      test.slow()
      // Whoever waits for the algebra says so: that is enough to be seen.
      await page.route(/^\w+:\/\/[^/]+\/python\//, () => {})
      await page.addInitScript(watchForEffects)
      await app.open(id)
      const dead: string[] = []
      await app.eachTab(async (tab) => {
        // Python draws it.
        if (tab === 'Diagrama') return
        for (const name of await pressAll(app, id)) dead.push(`${tab}: ${name}`)
      })
      expect(dead, 'nothing was seen to happen').toEqual([])
    })

    test(`${id}: what somebody has written goes on where it is tapped, and what it replaced comes back`, async ({
      app,
      page,
    }) => {
      test.slow()
      await page.route(/^\w+:\/\/[^/]+\/python\//, () => {})
      await app.open(id)
      const lost: string[] = []
      await app.eachTab(async (tab) => {
        const before = await valuesAtRest(app)
        for (const name of await goOnWriting(app)) lost.push(`${tab}: ${name}`)
        for (let steps = 0; steps < MOST_STEPS && String(await valuesOf(app)) !== String(before); steps++) {
          await page.keyboard.press('ControlOrMeta+z')
          // Most apps are mounted anew for it.
          await expect(app.screen.locator('.app-note').filter({ visible: true })).toHaveCount(0)
        }
        expect.soft(await valuesOf(app), `${tab}, taken back`).toEqual(before)
      })
      expect(lost).toEqual([])
    })
  }
})

test.describe('on phones', () => {
  test.use(PHONE)
  const LOWEST = { width: 375, height: 553 }
  const SIZES = [{ width: 390, height: 664 }, LOWEST, { width: 360, height: 740 }]

  for (const id of APPS) {
    test(`${id}: nothing lies on a control or cuts it, at first and after an answer`, async ({
      app,
      page,
    }) => {
      test.slow()
      await app.open(id)
      await app.eachTab(async (tab) => {
        for (const view of ['at first', 'after Enter']) {
          if (view !== 'at first') await app.press('enter')
          await app.finishWork()
          for (const size of SIZES) {
            await page.setViewportSize(size)
            await expect
              .configure({ soft: true, timeout: 5000 })
              .poll(
                () => app.screen.evaluate(hiddenControls),
                `${tab}, ${size.width} × ${size.height}, ${view}`,
              )
              .toEqual([])
            if (size !== LOWEST) continue
            expect
              .soft(await app.screen.evaluate(unreadCells), `${tab}, ${view}: cells never seen`)
              .toEqual([])
          }
        }
        await app.press('esc')
      })
    })
  }
})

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
    await app.eachTab()
    await page.reload()
    const record = await page.evaluate((id) => JSON.parse(localStorage.getItem(`tavelo:${id}`) ?? '{}'), id)
    for (const [name, spoiler] of Object.entries(SPOILERS)) {
      await test.step(name, async () => {
        await app.save(id, spoil(record, spoiler))
        await app.open(id)
        await app.eachTab()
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

/** Taps every control on show, those too that come to light by it, and gives the names of the dead ones. */
async function pressAll(app: App, id: string): Promise<string[]> {
  const { page } = app
  const dead: string[] = []
  const { tabs: before } = await page.evaluate(() => (window as Watched).placeNow!())
  const seven = (await page.locator('.keypad [data-id="7"]').boundingBox())!
  for (;;) {
    const control = await page.evaluate(() => (window as Watched).nextControl!())
    if (!control) return dead
    await page.keyboard.press('Shift') // else it may be the second tap of a double one: no finger is as quick
    await page.touchscreen.tap(control.x, control.y)
    const effect = await page.evaluate(() => (window as Watched).effectSeen!())
    let { works } = effect
    let after: Place = effect
    if (works && control.takesText) {
      await page.touchscreen.tap(seven.x + 9, seven.y + 9)
      works = await page.evaluate(() => (document.activeElement as HTMLInputElement).value === '7')
    }
    if (!works) dead.push(control.name)
    // Back to where it was, out of a menu, a dialog or another app.
    for (let tries = 0; tries < 4 && after.isCovered; tries++) {
      await app.press('esc')
      after = await page.evaluate(() => (window as Watched).placeNow!())
    }
    if (after.app !== id) {
      await app.switchTo(id)
      after = await page.evaluate(() => (window as Watched).placeNow!())
    }
    if (String(after.tabs) !== String(before)) {
      for (const name of before) await app.tab(name)
      // Its own controls have changed it for good.
      if (String((await page.evaluate(() => (window as Watched).placeNow!())).tabs) !== String(before))
        return dead
    }
  }
}

const MOST_STEPS = 80
const fieldsOf = ({ screen }: App) =>
  screen.locator('input:not([type]), input[type=text], textarea, math-field').filter({ visible: true })
const valuesOf = (app: App) =>
  fieldsOf(app).evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value))

/** The first answer of a tab may bring fields of its own, a moment later. */
async function valuesAtRest(app: App): Promise<string[]> {
  const before = await valuesOf(app)
  await app.page.evaluate(async () => {
    for (let frame = 0; frame < 20; frame++) await new Promise(requestAnimationFrame)
  })
  const values = await valuesOf(app)
  return values.length === before.length ? values : valuesAtRest(app)
}

/** Writes something of one's own in each kind of field on show, leaves it, and adds a sign to it. */
async function goOnWriting(app: App): Promise<string[]> {
  const { page } = app
  const lost: string[] = []
  const fields = fieldsOf(app)
  const seen = new Set<string>()
  for (let at = 0; at < (await fields.count()); at++) {
    const field = fields.nth(at)
    const { kind, name } = await field.evaluate((el: HTMLInputElement) => ({
      kind: `${el.localName} ${el.className} ${el.parentElement!.className} ${el.readOnly || el.disabled || (el.maxLength > 0 && el.maxLength < 4)}`,
      name: el.ariaLabel || el.closest('label')?.textContent || el.localName,
    }))
    if (seen.has(kind) || kind.endsWith('true')) continue
    seen.add(kind)
    const value = () => field.evaluate((el: HTMLInputElement) => el.value)
    await field.tap()
    await page.keyboard.press('ControlOrMeta+a')
    await page.keyboard.type('7+2')
    // What is written beside a slider is read first: then the slider moves.
    await field.evaluate(
      (el) =>
        new Promise<unknown>((done) => {
          if (el.matches('.tg-sval')) addEventListener('input', done, { capture: true, once: true })
          else done(true)
          el.blur()
        }),
    )
    const own = await value()

    // A slider has said how far it goes.
    if (/^m[áí][xn]\./.test(own)) continue
    // Sooner it would be a double tap, which selects a word.
    await page.waitForTimeout(400)
    await field.tap()
    await page.keyboard.type('+')
    const after = await value()
    // Over a number alone, a sign begins another one.
    const isAnother = /^-?[\d.,]+$/.test(own) && after === '+'
    if (!isAnother && after.length !== own.length + 1) lost.push(`${name}: «${own}» → «${after}»`)
  }
  return lost
}

interface Control {
  name: string
  x: number
  y: number
  takesText: boolean
}

/** Where the page is after a tap: each question to the browser takes time, so that one answers them all. */
interface Place {
  app?: string
  /** Those that are chosen, the outer one first. */
  tabs: string[]
  /** A menu, a dialog or a panel lies over the tab. */
  isCovered: boolean
}

type Watched = Window & {
  nextControl?(): Control | null
  placeNow?(): Place
  effectSeen?(): Promise<Place & { works: boolean }>
}

/** Runs in the page, before its own scripts: finds the controls one after the other, and notices what a tap brings about. */
function watchForEffects() {
  const CONTROLS = 'button, summary, input, textarea, math-field, [role=option], [role=switch]'
  /** A tap on what is chosen already has nothing to do. */
  const IDLE =
    ':disabled, [aria-disabled=true], [role=tab], [aria-pressed=true], [aria-selected=true], [aria-checked=true], :checked'
  /** Of what comes to light by the taps, such as the rows of a history, the first ones of a kind stand for all. */
  const MOST_ALIKE = 4
  const seen = new WeakSet<Element>()
  /** What the tab had at first, also by its names: taps build some of it anew. */
  const first = new Set<Element | string>()
  let firstOf: string | undefined
  const alike = new Map<string, number>()
  let effects = 0
  const note = () => void effects++

  for (const type of ['scroll', 'input', 'change', 'fullscreenchange'])
    addEventListener(type, note, { capture: true, passive: true })
  for (const { prototype } of [CanvasRenderingContext2D, WebGL2RenderingContext]) {
    for (const name of ['clearRect', 'fillRect', 'stroke', 'drawArrays', 'drawElements']) {
      const own = Object.getOwnPropertyDescriptor(prototype, name)?.value
      if (own) {
        Object.defineProperty(prototype, name, {
          value(...args: unknown[]) {
            note()
            return own.apply(this, args)
          },
        })
      }
    }
  }
  addEventListener('focusin', ({ target }) => {
    if ((target as Element).matches('input, textarea, math-field')) note()
  })
  const download = HTMLAnchorElement.prototype.click
  HTMLAnchorElement.prototype.click = function () {
    note()
    if (!this.download) download.call(this)
  }
  addEventListener('DOMContentLoaded', () =>
    new MutationObserver((changes) => {
      const isReal = ({ target, attributeName }: MutationRecord) =>
        !/^(?:data-walked|tabindex|inputmode|readonly|contenteditable)$/.test(attributeName ?? '') &&
        !(target instanceof Element && target.closest('.kp-dock'))
      if (changes.some(isReal)) note()
    }).observe(document.body, { subtree: true, childList: true, characterData: true, attributes: true }),
  )

  const values = () =>
    [
      ...document.querySelectorAll<HTMLInputElement>(
        '.app-host:not([hidden]) :is(input, select, textarea, math-field)',
      ),
    ]
      .map(({ value, checked }) => `${value}${checked}`)
      .join('\n')
  let before = { effects, values: '' }

  const watched = window as Watched
  const nameOf = (el: HTMLElement) =>
    (el.ariaLabel || el.title || el.closest('label')?.textContent || el.textContent || el.localName)
      .trim()
      .slice(0, 50)

  watched.nextControl = () => {
    const screen = document.querySelector('.app-host:not([hidden])')!
    const tabs = String(watched.placeNow!().tabs)
    const shown = [...screen.querySelectorAll<HTMLInputElement>(CONTROLS)].filter((el) =>
      el.checkVisibility({ visibilityProperty: true }),
    )
    if (firstOf !== tabs) for (const el of shown) first.add(el).add(`${tabs} ${el.localName} ${nameOf(el)}`)
    firstOf = tabs
    for (const el of shown) {
      if (seen.has(el) || el.matches(IDLE)) continue
      seen.add(el)
      const name = nameOf(el)
      const kind = `${el.localName} ${el.className} ${el.parentElement!.className} ${tabs}`
      alike.set(kind, (alike.get(kind) ?? 0) + 1)
      const isFirst = first.delete(`${tabs} ${el.localName} ${name}`) || first.has(el)
      if (!isFirst && alike.get(kind)! > MOST_ALIKE) continue
      el.scrollIntoView({ block: 'center', inline: 'center' })
      const { left, top, width, height } = el.getBoundingClientRect()
      const [x, y] = [left + width / 2, top + height / 2]
      const hit = document.elementFromPoint(x, y)
      const isCovered = !hit || !(el.contains(hit) || hit.contains(el) || el.closest('label')?.contains(hit))
      // What fits already stays as it is, and who writes in a field has it.
      if (isCovered || /^(?:Ajustar|Encuadrar)/.test(name) || el === document.activeElement) continue
      const takesText =
        el.matches('[inputmode=none]') && el.type === 'text' && !el.readOnly && !el.matches('[data-draft]')
      before = { effects, values: values() }
      return { name: `${el.localName} «${name}»`, x, y, takesText }
    }
    return null
  }
  watched.placeNow = () => {
    const screen = document.querySelector<HTMLElement>('.app-host:not([hidden])')
    const shown = (selector: string) =>
      [...(screen?.querySelectorAll(selector) ?? [])].filter((el) => el.checkVisibility())
    return {
      app: screen?.dataset.app,
      tabs: shown('[role=tab][aria-selected=true]').map((tab) => tab.textContent),
      isCovered: shown('[aria-modal=true], .overlay, [role=menu]').length > 0,
    }
  }
  watched.effectSeen = async () => {
    const isSeen = () => effects !== before.effects || values() !== before.values
    for (let frames = 0; frames < 60 && !isSeen(); frames++) await new Promise(requestAnimationFrame)
    return { works: isSeen(), ...watched.placeNow!() }
  }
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

/** Runs in the page: the controls that something cuts or lies on, where no scrolling mends it. */
async function hiddenControls(screen: HTMLElement): Promise<string[]> {
  // The layout follows a new size in the next frame.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
  const nameOf = (el: Element) => `${el.localName}.${(el.getAttribute('class') ?? '').replaceAll(' ', '.')}`
  const isHeld = (el: Element | null): boolean =>
    el !== null && (getComputedStyle(el).position === 'sticky' || isHeld(el.parentElement))
  const dialog = [...screen.querySelectorAll('[aria-modal=true]')].find((el) => el.checkVisibility())
  const found = new Set<string>()

  for (const control of (dialog ?? screen).querySelectorAll<HTMLElement>(
    'button, summary, input, select, textarea, math-field',
  )) {
    // A row that scrolls sideways says by itself that there is more.
    if (!control.checkVisibility({ visibilityProperty: true }) || control.closest('.hscroll')) continue
    const label = control.closest('label')
    const name = `«${(control.ariaLabel || (label ?? control).textContent).trim().slice(0, 40)}»`
    let { left, top, right, bottom } = control.getBoundingClientRect()
    let hasScrolled = false
    for (let box = control.parentElement; box && box !== screen.parentElement; box = box.parentElement) {
      const { overflowX, overflowY } = getComputedStyle(box)
      if (overflowX === 'visible') continue
      const room = box.getBoundingClientRect()
      const isCut =
        (overflowX !== 'auto' && (left < room.left - 1 || right > room.right + 1)) ||
        (overflowY !== 'auto' && (top < room.top - 1 || bottom > room.bottom + 1))
      left = Math.max(left, room.left)
      right = Math.min(right, room.right)
      top = Math.max(top, room.top)
      bottom = Math.min(bottom, room.bottom)
      if (isCut && right > left && bottom > top) found.add(`${name} is cut by ${nameOf(box)}`)
      hasScrolled ||= box.scrollTop > 0
    }
    if (right - left < 4 || bottom - top < 4) continue
    const [x, y] = [(left + right) / 2, (top + bottom) / 2]
    for (const point of [
      [x, y],
      [x, top + 2],
      [x, bottom - 2],
      [left + 2, y],
      [right - 2, y],
    ] as const) {
      const hit = document.elementFromPoint(...point)
      if (!hit || hit.contains(control) || control.contains(hit) || label?.contains(hit)) continue
      // What has been scrolled under something held is out of sight, as it is beyond the edge of the pane.
      if (!(hasScrolled && isHeld(hit))) found.add(`${name} lies under ${nameOf(hit)}`)
    }
  }
  return [...found]
}

/** Runs in the page: the cells of results that something covers wherever the screen is scrolled to. */
function unreadCells(screen: HTMLElement): string[] {
  if (screen.querySelector('[aria-modal=true]')?.checkVisibility()) return []
  const isShown = (el: Element) => el.checkVisibility({ visibilityProperty: true })
  const isRead = (cell: Element) => {
    const { left, top, width, height } = cell.getBoundingClientRect()
    // A cell may be higher than the room.
    return (height < 48 ? [0.25, 0.75] : [0.5]).every((part) => {
      const hit = document.elementFromPoint(left + width / 2, top + part * height)
      // Formulas reach over the rows beside them with boxes that are empty.
      return screen.contains(hit) && (cell.closest('tbody, dl')!.contains(hit) || hit!.contains(cell))
    })
  }
  const panes = [...screen.querySelectorAll('*')].filter(
    (el) =>
      el.scrollHeight > el.clientHeight + 1 &&
      isShown(el) &&
      /auto|scroll/.test(getComputedStyle(el).overflowY),
  )
  const places = panes.map((pane) => [pane, pane.scrollTop] as const)
  // The first cells of a long table stand for all.
  let unread = [...screen.querySelectorAll(':is(tbody, dl) :is(td, dd)')]
    .filter((cell) => cell.textContent.trim() && isShown(cell))
    .slice(0, 100)
    .filter((cell) => !isRead(cell))
  for (const [pane, place] of places) {
    for (let top = 0; unread.length && top < pane.scrollHeight; top += 24) {
      pane.scrollTop = top
      unread = unread.filter((cell) => !isRead(cell))
    }
    pane.scrollTop = place
  }
  // Those of a wide table, or of one that scrolls by itself.
  unread = unread.filter((cell) =>
    (['end', 'center', 'start'] as const).every((block) => {
      cell.scrollIntoView({ block, inline: 'center' })
      return !isRead(cell)
    }),
  )
  for (const [pane, place] of places) pane.scrollTop = place
  return unread.map((cell) => `«${cell.textContent.trim().slice(0, 40)}»`)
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
