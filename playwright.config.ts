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
  reporter: 'list',
  use: { baseURL: url, locale: 'es-ES', launchOptions: { executablePath } },
  webServer: {
    command: `npx vite preview --bypass-lock --host 127.0.0.1 --strictPort --port ${port}`,
    url,
    reuseExistingServer: false,
  },
})
