/*
 * Checks through homeBytes how much code the home page needs, then loads it and expects no console
 * warning, error or uncaught exception.
 */
import { expect, test } from '@playwright/test'
import { homeBytes } from '../home-size.ts'

test('the home screen needs at most 100 kB of script and styles', async ({ request }) => {
  expect(await homeBytes(request)).toBeLessThan(100_000)
})

test('the built application starts at home without complaints', async ({ page }) => {
  const complaints: string[] = []
  // Both listeners stand before goto, or messages from the load itself would be missed.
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
