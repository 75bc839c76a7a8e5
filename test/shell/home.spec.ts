/*
 * Drives the home screen through the `device` fixture for keys and status, and through its `page`
 * for tiles, chips, pointer and clock. Tiles have the role `option` and areas the role `tab`, so
 * the tests find both by role and by accessible name. Choosing an area narrows the tiles, and
 * opening a tile shows in the status.
 */
import { expect, test } from '../device/fixture.ts'

test('a typed number waits for a second digit, and is forgotten when something else is opened', async ({
  device,
}) => {
  const { page } = device
  // With time standing still, the wait for a second digit cannot run out between the 2 and the 3.
  await device.stopClock()
  await device.press('2')
  await expect(page.getByText('2…')).toBeVisible()
  await device.press('3')
  await expect(device.status).toContainText('Grafos')

  await device.press('home', '2')
  await device.open('Matrices')
  // The lone 2 was still waiting when Matrices was opened. Had it been kept, it could now open its
  // own app and change the status.
  await page.clock.runFor(2000)
  await expect(device.status).toContainText('Matrices')
})

test('the d-pad moves over tiles and chips as the eye does', async ({ device }) => {
  const { page } = device
  await page.setViewportSize({ width: 390, height: 844 }) // four tiles in a row
  await device.press('down', 'right')
  await expect(device.selected).toHaveAccessibleName(/^6\. /)
  // From 6 the first up leads to 2, the second into the chips, and three rights go on to Álgebra.
  await device.press('up', 'up', 'right', 'right', 'right')
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Álgebra')
  await expect(page.getByRole('option')).toHaveText([/Matrices/, /Vectores/, /Complejos/])
  // The row fades out over 60 pixels where it goes on; the chosen area stands clear of that.
  await expect
    .poll(() =>
      page.getByRole('tab', { selected: true }).evaluate((chip) => {
        const [row, own] = [chip.parentElement!.getBoundingClientRect(), chip.getBoundingClientRect()]
        return Math.min(own.left - row.left, row.right - own.right)
      }),
    )
    .toBeGreaterThanOrEqual(59)
  await device.press('down', 'right', 'ok')
  await expect(device.status).toContainText('Vectores')

  await device.start()
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Álgebra')
})

test('announced apps come last, say that they are to come, and give way to real ones', async ({ device }) => {
  const { page } = device
  await device.start('?apps=sets,units,calculator')
  const tiles = page.getByRole('option')
  // Three apps come from the address and twelve are announced. `nth` counts from 0, so the first
  // announced tile is `nth(3)` and its name begins with 4.
  await expect(tiles).toHaveCount(3 + 12)
  await expect(tiles.nth(1)).toHaveAccessibleName('2. Conjuntos · Matemática discreta y lógica')
  await expect(tiles.nth(3)).toHaveAccessibleName('4. Programación (próximamente) · Cálculo general')
  await expect(page.getByRole('tab')).toHaveText(['Todas', 'General', 'Discreta', 'Ciencias'])
  await tiles.nth(3).click()
  await expect(page.getByText('«Programación» llegará en una próxima versión.')).toBeVisible()
})

test('dragging the chips sideways chooses none of them', async ({ device }) => {
  const { page } = device
  await page.setViewportSize({ width: 390, height: 844 })
  const chip = page.getByRole('tab', { name: 'Gráficas' })
  const { x, y } = (await chip.boundingBox())!
  await page.mouse.move(x + 20, y + 10)
  await page.mouse.down()
  // 80 pixels to the left in steps of 20, with the button pressed on a chip: the row has to move,
  // and the release must not count as a click.
  await page.mouse.move(x - 60, y + 10, { steps: 4 })
  await page.mouse.up()
  await expect(page.getByRole('button', { name: 'Ver áreas anteriores' })).toBeVisible()
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Todas')
})
