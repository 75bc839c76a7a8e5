// npm run bench [words]: the figures that matter to a person, as medians; nothing passes or fails.
//
// src/**/*.bench.ts exports a record of names and functions; each function is timed.
// test/**/*.bench.ts exports a record of names and functions that get an empty browser context with the built
// application's address, and return the milliseconds that they measured, or a record of several such figures. What takes
// minutes says itself how many "times" are enough.
// A name that ends in "[kB]" gives its figure that unit.
import fs from 'node:fs'
import {
  installBrowser,
  installPackages,
  preparePython,
  readCall,
  root,
  serveForTests,
  stop,
} from './setup.mjs'
import { openSources } from './sources.mjs'

const { words } = readCall({}, Number.POSITIVE_INFINITY)
const find = (folder, pattern) =>
  fs
    .readdirSync(`${root}/${folder}`, { recursive: true })
    .map((file) => `${folder}/${file}`)
    .filter((file) => pattern.test(file) && words.every((word) => file.includes(word)))

const quantile = (sorted, q) => sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * q))]

function report(name, times) {
  const sorted = times.toSorted((a, b) => a - b)
  const show = (ms) => (ms >= 100 ? ms.toFixed(0) : ms.toPrecision(3)).padStart(8)
  const [low, median, high] = [0.25, 0.5, 0.75].map((q) => show(quantile(sorted, q)))
  const [, subject, unit = 'ms'] = name.match(/^(.*?)(?: \[(\w+)\])?$/)
  console.log(`${median} ${unit}  (${low} to ${high}, ${times.length} times)  ${subject}`)
}

async function time(run) {
  const times = []
  const end = performance.now() + 1000
  do {
    const began = performance.now()
    await run()
    times.push(performance.now() - began)
  } while (performance.now() < end || times.length < 3)
  return times
}

const [files, browserFiles] = ['src', 'test'].map((folder) => find(folder, /\.bench\.ts$/))
if (!files.length && !browserFiles.length) stop(`No *.bench.ts has «${words.join(' ')}» in its path.`)

installPackages()
const sources = await openSources(root)

for (const file of files) {
  console.log(`\n${file}`)
  for (const [name, run] of Object.entries((await sources.load(file)).default)) report(name, await time(run))
}

if (browserFiles.length) {
  preparePython()
  installBrowser()
  const { chromium } = await import('@playwright/test')
  const { launchOptions } = await sources.load('test/chromium.ts')
  const site = await serveForTests()
  const browser = await chromium.launch(launchOptions)
  for (const file of browserFiles) {
    console.log(`\n${file}`)
    for (const [name, measure] of Object.entries((await sources.load(file)).default)) {
      const runs = []
      for (let i = 0; i < (measure.times ?? 5); i++) {
        const context = await browser.newContext({ baseURL: site.address, locale: 'es-ES' })
        try {
          runs.push(await measure(context))
        } catch (error) {
          console.log(`  not measured: ${name}: ${error.message.split('\n')[0]}`)
        }
        await context.close()
      }
      if (typeof runs[0] === 'number') report(name, runs)
      for (const key of Object.keys(runs[0] ?? {})) {
        report(
          `${name}: ${key}`,
          runs.map((run) => run[key]),
        )
      }
    }
  }
  await browser.close()
  await site.close()
}
await sources.close()
process.exit(0)
