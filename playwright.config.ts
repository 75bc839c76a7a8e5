import { defineConfig } from '@playwright/test'
import { executablePath } from './test/chromium.ts'

const port = Number(process.env.PORT ?? 4173)
const url = `http://127.0.0.1:${port}/`

export default defineConfig({
  testDir: 'test',
  outputDir: 'test-results',
  fullyParallel: true,
  workers: 4,
  forbidOnly: Boolean(process.env.CI),
  // Each test starts a browser context and often a development server: a busy machine needs patience, not a red run.
  timeout: 90_000,
  expect: { timeout: 15_000 },
  retries: process.env.CI ? 2 : 0,
  reporter: 'list',
  use: { baseURL: url, locale: 'es-ES', launchOptions: { executablePath } },
  webServer: {
    command: `npx vite preview --bypass-lock --host 127.0.0.1 --strictPort --port ${port}`,
    url,
    reuseExistingServer: false,
  },
})
