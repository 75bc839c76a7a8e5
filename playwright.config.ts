import { defineConfig } from '@playwright/test'
import { launchOptions } from './test/chromium.ts'

export default defineConfig({
  testDir: 'test',
  globalSetup: './scripts/serve-for-tests.mjs',
  outputDir: 'test-results/browser',
  fullyParallel: true,
  workers: 4,
  forbidOnly: Boolean(process.env.CI),
  // Each test starts a browser context, many start Python: a busy machine needs patience, not a red run.
  timeout: 180_000,
  expect: { timeout: 60_000 },
  retries: process.env.CI ? 2 : 0,
  reporter: 'list',
  use: { baseURL: process.env.TAVELO_ADDRESS, locale: 'es-ES', actionTimeout: 90_000, launchOptions },
})
