import { Device, expect, test } from '../../device/fixture.ts'

// On the development server, where a test can reach the event bus.
test('a scene that arrives before the app is open is built in order, and undone', async ({
  page,
  address,
}) => {
  const device = new Device(page, new URL('/', address).href)
  await device.start()
  const box = { x: [0, 6], y: [-1.5, 1.5], z: [-1.5, 1.5] }
  await page.evaluate(
    async (events) => {
      const path = '/src/shell/bus.ts'
      const { bus } = await import(/* @vite-ignore */ path)
      for (const event of events) bus.emit('expr:plot3d', event)
      bus.emit('app:open', { id: 'graph3d' })
    },
    [
      { expr: ' rev(1/x, 1, 6) ', clear: true, animate: true, box, opacity: 0.5, color: 4 },
      { expr: ' ', clear: true },
      { expr: 'y^2 + z^2 = 1', box: { ...box, z: [1, 1] } },
    ],
  )
  await expect(page.locator('.graph-note')).toHaveText([
    'Sólido de revolución (eje x)',
    'Superficie implícita',
  ])
  await expect
    .poll(() => page.evaluate(() => JSON.parse(localStorage.getItem('tavelo:graph3d') ?? '{}')))
    .toMatchObject({ items: [{ src: 'rev(1/x, 1, 6)', opacity: 0.5, color: 4 }, {}], settings: { box } })
  // The scene that it took the place of comes back at one stroke.
  await device.press('shift', 'esc')
  await expect(page.locator('.graph-source')).toHaveText(['z = x^2 - y^2'])
})
