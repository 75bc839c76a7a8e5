import type { BrowserContext } from '@playwright/test'

/** Milliseconds from the first click on the device's button until the film's first frame has been painted. */
async function firstFrame(context: BrowserContext) {
  const page = await context.newPage()
  await page.addInitScript('requestIdleCallback = () => 0')
  await page.goto('/')
  return page
    .getByRole('button', { name: 'Video tutorial: cómo usar' })
    .evaluate(async (button: HTMLElement) => {
      const began = performance.now()
      button.click()
      while (!document.querySelector('.vt-capitulo:not(:empty)')) await new Promise(requestAnimationFrame)
      return performance.now() - began
    })
}

export default { 'tutorial: click to first frame': firstFrame }
