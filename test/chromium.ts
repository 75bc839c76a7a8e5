import { execFileSync } from 'node:child_process'

/** The one without a window of its own starts a page for a fraction of the work. */
const FIND = 'command -v chromium-headless-shell || command -v chromium || command -v google-chrome'

/** The browser of the tests and benchmarks: CHROMIUM_PATH, or the one on the PATH. */
export const launchOptions = {
  executablePath: process.env.CHROMIUM_PATH ?? execFileSync('sh', ['-c', FIND], { encoding: 'utf8' }).trim(),
  args: [
    '--font-render-hinting=none', // texts as wide as in a browser with a window
    '--enable-unsafe-swiftshader', // WebGL without a graphics card
  ],
}
