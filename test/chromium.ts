import { execFileSync } from 'node:child_process'

/** The browser of the tests: CHROMIUM_PATH, or the one on the PATH. */
export const executablePath =
  process.env.CHROMIUM_PATH ??
  execFileSync('sh', ['-c', 'command -v chromium || command -v google-chrome'], { encoding: 'utf8' }).trim()
