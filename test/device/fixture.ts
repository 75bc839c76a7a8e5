import { test as base, expect, type Page } from '@playwright/test'
import { createServer } from 'vite'

export { expect }

/** The device with the thirty-one trial apps of `apps.ts`, at home. */
export const test = base.extend<{ device: Device }, { address: string }>({
  address: [
    // biome-ignore lint/correctness/noEmptyPattern: the form that the test runner asks for
    async ({}, use, { workerIndex }) => {
      const server = await createServer({
        root: `${import.meta.dirname}/../..`,
        cacheDir: `node_modules/.vite-device-${workerIndex}`,
        logLevel: 'error',
        optimizeDeps: { entries: ['test/device/index.html'] },
        server: { host: '127.0.0.1', port: 5300 + workerIndex, hmr: false, watch: null },
      })
      await server.listen()
      await use(`${server.resolvedUrls!.local[0]}test/device/index.html`)
      await server.close()
    },
    { scope: 'worker' },
  ],
  async device({ page, address }, use) {
    const device = new Device(page, address)
    await device.start()
    await use(device)
  },
})

export class Device {
  readonly status
  readonly diary
  readonly selected

  constructor(
    readonly page: Page,
    private readonly address: string,
  ) {
    this.status = page.locator('.statusbar')
    this.diary = page.getByRole('list', { name: 'Diario' }).filter({ visible: true }).getByRole('listitem')
    this.selected = page.getByRole('option', { selected: true })
  }

  async start(query = '') {
    await this.page.goto(this.address + query)
    // The first page of a worker waits for the development server to prepare the libraries.
    const library = this.page.getByRole('listbox', { name: 'Biblioteca de apps' })
    await expect(library).toBeVisible()
  }

  /** Presses keys of the emulated keypad by their ids; `up`, `down`, `left`, `right` and `ok` are the d-pad. */
  async press(...ids: string[]) {
    for (const id of ids) await this.key(id).click()
  }

  /** From here on time passes only by `page.clock.runFor`. */
  async stopClock() {
    await this.page.clock.install({ time: 0 })
    await this.page.clock.pauseAt(1000)
  }

  key(id: string) {
    return this.page.locator(`.keypad :is([data-id="${id}"], [data-dir="${id}"])`)
  }

  async open(name: string) {
    await this.page.getByRole('option', { name: `. ${name} ·` }).click()
    await expect(this.status).toContainText(name)
  }
}
