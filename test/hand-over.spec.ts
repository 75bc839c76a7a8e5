import { Device, expect, test } from './device/fixture.ts'

// On the development server, where a test can reach the event bus.
test('work that arrives while the notebook is loading is done once, in order', async ({ page, address }) => {
  const device = new Device(page, new URL('/', address).href)
  await device.start()
  await page.evaluate(
    async (events) => {
      const path = '/src/shell/bus.ts'
      const { bus } = await import(/* @vite-ignore */ path)
      for (const event of events) bus.emit('cas:input', event)
    },
    [{ expr: 'diff(x^2, x)' }, { expr: ' ' }, { expr: 'nthRoot(8, 3)' }, { expr: 'x+1', insert: true }],
  )
  await device.open('CAS')
  await expect(page.getByRole('textbox', { name: /Línea de entrada/ })).toBeFocused()
  const results = page.locator('.nb-entry [data-part="result"]')
  await expect(results).toContainText(['2x', '2'])
  await expect(results).toHaveCount(2)
  await device.press('enter')
  await expect(results.nth(2)).toContainText('x+1')
})
