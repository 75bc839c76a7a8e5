/*
 * Visits the page once, cuts the connection, reloads, and then fetches what the Python manifest
 * lists.
 */
import { expect, test } from '@playwright/test'

test('after one visit everything works without a connection, the algebra too', async ({ page, context }) => {
  test.setTimeout(120_000)
  await page.goto('/')
  // Going offline before this message could cut the storing short.
  await expect(page.getByText('Listo para usarse sin conexión.')).toBeVisible({ timeout: 60_000 })
  await context.setOffline(true)
  await page.reload()
  await expect(page.getByRole('listbox', { name: 'Biblioteca de apps' })).toBeVisible()
  await expect(page.getByText('SIN RED')).toBeVisible()
  // Collects the names of files whose length differs from the manifest, so a failure tells which
  // they are.
  const missing = await page.evaluate(async () => {
    const base = new URL('./python/', location.href)
    const { files } = await (await fetch(new URL('manifest.json', base))).json()
    const answers = await Promise.all(
      Object.values<{ name: string; bytes: number }>(files).map(async ({ name, bytes }) => {
        const response = await fetch(new URL(name, base))
        return (await response.arrayBuffer()).byteLength === bytes ? [] : [name]
      }),
    )
    return answers.flat()
  })
  expect(missing).toEqual([])
})
