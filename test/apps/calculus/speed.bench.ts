/*
 * Measures how long the calculus page takes for three kinds of work, each on a fresh page of the
 * given context. State is saved before the page opens, so the page starts on the wanted tool. The
 * clock runs inside the page, between an event and its effect, which keeps the round trips of the
 * test out of the figures. The default export pairs a label, which names the aim, with a function
 * that resolves to milliseconds.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { labOf } from './lab.ts'

/** The median of the work for one move of the point: the live line, its layout, and the frame that draws it. */
async function dragStep(context: BrowserContext) {
  const app = new App(await context.newPage())
  await app.save('calculus', {
    tab: 'dv',
    dvTool: 'tangent',
    tangent: { expr: 'exp(-x^2)*sin(3x)', x0: '0' },
  })
  await app.open('calculus')
  const { pane, settled } = labOf(app)
  await settled()
  return pane.locator('.calc-tool').evaluate(async (tool: HTMLElement) => {
    const frame = () =>
      new Promise<number>((resolve) => requestAnimationFrame(() => resolve(performance.now())))
    const times: number[] = []
    for (let i = 0; i < 31; i++) {
      // Both frame requests fall before the next frame: this one ahead of whatever the key handler
      // schedules, the other behind it. The gap between their times is therefore the work drawn in
      // that frame.
      const frameBegins = frame()
      const began = performance.now()
      tool.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true }))
      tool.getBoundingClientRect()
      const moving = performance.now() - began
      const [from, to] = await Promise.all([frameBegins, frame()])
      times.push(moving + to - from)
    }
    return times.sort((a, b) => a - b)[15]!
  })
}

/** The examples that took longest when all were timed. */
const HEAVIEST = [
  ['Funciones', 'analyze', 'sen x'],
  ['Derivadas', 'kin', 'amortiguado'],
  ['Integrales', 'tech', 'F.P. caso 4'],
  ['Áreas y volúmenes', 'volume', 'toro'],
] as const

async function slowestExample(context: BrowserContext) {
  const app = new App(await context.newPage())
  await app.open('calculus')
  const { chooser, examples, compute, settled } = labOf(app)
  // Nothing is filled in, so this only computes once and waits, which keeps the loading of the
  // engine out of the times below.
  await compute({})
  let slowest = 0
  for (const [tab, tool, label] of HEAVIEST) {
    await app.tab(tab)
    await chooser.selectOption(tool)
    await settled()
    const time = await examples.getByText(label, { exact: true }).evaluate(async (button: HTMLElement) => {
      const began = performance.now()
      button.click()
      while (button.closest('.calc-tool')!.querySelector('.busy')) await new Promise(requestAnimationFrame)
      return performance.now() - began
    })
    slowest = Math.max(slowest, time)
  }
  return slowest
}

async function divergentComparison(context: BrowserContext) {
  const app = new App(await context.newPage())
  await app.save('calculus', { tab: 'in', inTool: 'numint', numint: { expr: '1/x^2', a: '-1', b: '2' } })
  await app.open('calculus')
  return labOf(app)
    .pane.locator('.btn.primary')
    .evaluate((button: HTMLElement) => {
      const began = performance.now()
      button.click()
      // Asking for the box forces the layout, so its cost falls inside the measured time.
      button.getBoundingClientRect()
      return performance.now() - began
    })
}

export default {
  'a step of the tangent point (aim: 16 ms)': dragStep,
  'comparing methods on a divergent integral (aim: 200 ms)': divergentComparison,
  'the slowest of the heaviest examples, engine warm (aim: 3 s)': slowestExample,
}
