/*
 * Checks the served application from outside: the compressed size of the scripts and styles its
 * home page names, and a start that logs no error or warning.
 */
import { gzipSync } from 'node:zlib'
import { expect, test } from '@playwright/test'

test('the home screen needs at most 100 kB of script and styles', async ({ request }) => {
  const page = await (await request.get('/')).text()
  const files = [...page.matchAll(/(?:src|href)="([^"]+\.(?:js|css))"/g)].map(([, file]) => file!)
  // An empty list would add up to 0 bytes and pass the limit below.
  expect(files.length).toBeGreaterThan(1)
  let bytes = 0
  for (const file of files) bytes += gzipSync(await (await request.get(file)).body()).length
  expect(bytes).toBeLessThan(100_000)
})

test('the built application starts at home without complaints', async ({ page }) => {
  const complaints: string[] = []
  // Both listeners must stand before the navigation, or complaints made while loading would be
  // missed.
  page.on('console', (message) => {
    if (['error', 'warning'].includes(message.type())) complaints.push(message.text())
  })
  page.on('pageerror', (error) => complaints.push(error.message))
  await page.goto('/', { waitUntil: 'load' })
  await expect(page).toHaveTitle('Tavelo CAS')
  await page.getByRole('radio', { name: /Grados/ }).click()
  await expect(page.getByRole('radio', { checked: true })).toHaveText('DEG')
  expect(complaints).toEqual([])
})
