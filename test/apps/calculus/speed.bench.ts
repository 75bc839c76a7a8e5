import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { labOf } from './lab.ts'

/** The median of the work for one move of the point: the live line, its layout, and the frame that draws it. */
async function dragStep(context: BrowserContext) {
  const app = new App(await context.newPage())
  await app.save('calculus', { tab: 'dv', tangent: { expr: 'exp(-x^2)*sin(3x)', x0: '0' } })
  await app.open('calculus')
  const { pane, settled } = labOf(app)
  await settled()
  return pane.locator('.calc-tool').evaluate(async (tool: HTMLElement) => {
    const frame = () =>
      new Promise<number>((resolve) => requestAnimationFrame(() => resolve(performance.now())))
    const times: number[] = []
    for (let i = 0; i < 31; i++) {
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

const slowestExample = (tab: string) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.open('calculus')
  await app.tab(tab)
  const { chooser, examples, toolIds, compute, settled } = labOf(app)
  await compute({})
  let slowest = 0
  for (const tool of await toolIds()) {
    await chooser.selectOption(tool)
    await settled()
    for (const example of await examples.all()) {
      const time = await example.evaluate(async (button: HTMLElement) => {
        const began = performance.now()
        button.click()
        while (button.closest('.calc-tool')!.querySelector('.busy')) await new Promise(requestAnimationFrame)
        return performance.now() - began
      })
      slowest = Math.max(slowest, time)
    }
  }
  return slowest
}

export default {
  'a step of the tangent point (aim: 16 ms)': dragStep,
  'the slowest example of Funciones, engine warm (aim: 3 s)': slowestExample('Funciones'),
  'the same of Límites': slowestExample('Límites'),
  'the same of Derivadas': slowestExample('Derivadas'),
  'the same of Integrales': slowestExample('Integrales'),
  'the same of Áreas y volúmenes': slowestExample('Áreas y volúmenes'),
  'the same of Series': slowestExample('Series'),
  'the same of Transformadas': slowestExample('Transformadas'),
  'the same of Sucesiones': slowestExample('Sucesiones'),
}
