// npm run compare:screens -- physics,trig --since 69a8a5bc: what looks otherwise in these apps, or in all, than at that
// commit, or than at the last one. No test misses a label, a cut column or a curve drawn flat: somebody has to look.
//
// Opens every tab on a desktop and on two phones, as it stands and as it stood, before and after Enter. Each state that
// differs leaves a picture in .cache/screens: before, now, and their difference, side by side. What moves, blinks or was
// still loading differs, too.
import fs from 'node:fs'
import path from 'node:path'
import { appsIn, installBrowser, installPackages, preparePython, readCall, root } from './setup.mjs'
import { openSources } from './sources.mjs'
import { sourcesAt } from './sources-at.mjs'

const { since, words } = readCall({ since: 'HEAD' }, Number.POSITIVE_INFINITY)
const asked = appsIn(words)

installPackages()
preparePython()
installBrowser()
const { chromium } = await import('@playwright/test')
const { load } = await openSources(root)
const { launchOptions } = await load('test/chromium.ts')
const { App, APP_IDS, DESKTOP, PHONE } = await load('test/app.ts')
const SIZES = {
  desktop: DESKTOP,
  phone: PHONE,
  'small phone': { ...PHONE, viewport: { width: 375, height: 553 } },
}

const addresses = []
for (const folder of [sourcesAt(since), root]) {
  const { serveForTests } = await import(path.join(folder, 'scripts/setup.mjs'))
  addresses.push((await serveForTests()).address)
}
const browser = await chromium.launch(launchOptions)
const folder = path.join(root, '.cache/screens')
fs.rmSync(folder, { recursive: true, force: true })
fs.mkdirSync(folder, { recursive: true })

const changes = []
const table = await browser.newPage()
for (const size of Object.keys(SIZES)) {
  for (const id of asked.length ? asked : APP_IDS) {
    const [before, now] = await Promise.all(addresses.map((address) => picturesOf(id, address, size)))
    for (const state of new Set([...before.keys(), ...now.keys()])) {
      const { share, panels } = await table.evaluate(compare, [before.get(state), now.get(state)])
      if (!share) continue
      const name = `${id} ${state}, ${size}`
      fs.writeFileSync(path.join(folder, `${name.replace(/[^\p{L}\d]+/gu, '-')}.png`), panels, 'base64')
      changes.push({ share, name })
    }
  }
}
for (const { share, name } of changes.sort((a, b) => b.share - a.share))
  console.log(`${(100 * share).toFixed(2).padStart(6)} %  ${name}`)
console.log(`${changes.length} states look otherwise than at ${since}: ${folder}`)
process.exit()

/** Each tab, before and after Enter. */
async function picturesOf(id, baseURL, size) {
  const { settings = {}, ...screen } = SIZES[size]
  const still = { reducedMotion: 'reduce', serviceWorkers: 'block' }
  const context = await browser.newContext({ ...screen, ...still, baseURL, locale: 'es-ES' })
  context.setDefaultTimeout(90_000)
  // Else the algebra engine starts in every app.
  await context.addInitScript('requestIdleCallback = () => 0')
  const app = new App(await context.newPage())
  const pictures = new Map()
  try {
    await app.save('settings', settings)
    await app.open(id)
    await app.eachTab(async (tab) => {
      pictures.set(tab, await pictureAtRest(app))
      await app.page.keyboard.press('Enter')
      pictures.set(`${tab} after Enter`, await pictureAtRest(app))
      await app.page.keyboard.press('Escape')
    })
  } catch (error) {
    console.log(`${id}, ${size}: ${error.message.split('\n', 3).join(' ')}`)
  }
  await context.close()
  return pictures
}

/** What is computed in slices comes a moment later. */
async function pictureAtRest(app) {
  let [last, picture] = ['', '']
  for (let tries = 0; tries < 10 && (!picture || picture !== last); tries++) {
    await app.page.waitForTimeout(400)
    await app.finishWork()
    last = picture
    picture = (await app.screen.screenshot()).toString('base64')
  }
  return picture
}

/** Runs in a page. A tab that is new or gone has only one picture. */
async function compare(pictures) {
  const images = pictures.map(
    (picture) => picture && Object.assign(new Image(), { src: `data:image/png;base64,${picture}` }),
  )
  await Promise.all(images.map((image) => image?.decode()))
  const { width, height } = images.find(Boolean)
  const canvas = Object.assign(document.createElement('canvas'), { width: 3 * width, height })
  const context = canvas.getContext('2d')
  context.globalCompositeOperation = 'difference' // on an empty place, the picture itself
  for (const [at, image] of images.entries()) {
    if (image) for (const panel of [at, 2]) context.drawImage(image, panel * width, 0)
  }
  const dots = new Uint32Array(context.getImageData(2 * width, 0, width, height).data.buffer)
  // Edges may be smoothed in another way each time.
  const share = dots.filter((dot) => dot & 0xe0e0e0).length / dots.length
  return { share, panels: canvas.toDataURL().split(',')[1] }
}
