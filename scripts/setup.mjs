// What the other commands need, installed only where it is missing.
import { execFileSync, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { parseArgs } from 'node:util'

export const root = path.resolve(import.meta.dirname, '..')

export const say = (text) => console.log(`[tavelo] ${text}`)

export function stop(text) {
  console.error(`[tavelo] ${text}`)
  process.exit(1)
}

/**
 * What a command was called with: its options, where these defaults stand for those not given, and at most so many words. Who asks
 * for `--help`, or calls it otherwise, reads how it is called, with which its file begins.
 */
export function readCall(defaults, mostWords = 0) {
  const [start] = fs.readFileSync(process.argv[1], 'utf8').split(/\n(?!\/\/)/, 1)
  const howItIsCalled = start.replace(/^\/\/ ?/gm, '')
  if (process.argv.includes('--help')) {
    console.log(howItIsCalled)
    process.exit()
  }
  const options = Object.fromEntries(
    Object.entries(defaults).map(([name, value]) => [
      name,
      typeof value === 'boolean'
        ? { type: 'boolean', default: value }
        : { type: 'string', default: String(value) },
    ]),
  )
  try {
    const { values, positionals } = parseArgs({ options, allowPositionals: mostWords > 0 })
    if (positionals.length > mostWords) throw new Error(`«${positionals[mostWords]}» is one word too many`)
    for (const name of Object.keys(defaults).filter((name) => typeof defaults[name] === 'number')) {
      if (!/^\d+$/.test(values[name])) throw new Error(`--${name} takes a whole number`)
      values[name] = Number(values[name])
    }
    return { ...values, words: positionals }
  } catch (error) {
    stop(`${error.message.split('. ', 1)}\n\n${howItIsCalled}`)
  }
}

/** The apps that these words name, also several with commas between them. Ends the command when there is none of a name. */
export function appsIn(words) {
  const ids = words.flatMap((word) => word.split(','))
  const unknown = ids.find((id) => !fs.existsSync(path.join(root, 'src/apps', id, 'plugin.ts')))
  if (unknown !== undefined) stop(`There is no app «${unknown}».`)
  return ids
}

/** Runs a command of the project's own tools (`vite`, `tsc`, …) or of the system; true when it succeeded. */
export function run(command, ...args) {
  const PATH = `${path.join(root, 'node_modules/.bin')}${path.delimiter}${process.env.PATH}`
  const options = {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, PATH },
    shell: process.platform === 'win32',
  }
  return spawnSync(command, args, options).status === 0
}

/** Installs the packages when the lock file has changed since the last time. */
export function installPackages() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19))
    stop(`Node.js 20.19 or newer is needed; this is ${process.version}.`)
  const wanted = createHash('sha256')
    .update(readOr(path.join(root, 'package-lock.json')))
    .digest('hex')
  const mark = path.join(root, 'node_modules/.tavelo-installed')
  if (readOr(mark) === wanted) return
  say('installing the packages…')
  if (!run('npm', 'ci', '--no-audit', '--no-fund', '--loglevel=error')) {
    stop('The packages could not be installed. Is there a connection? Then try again.')
  }
  fs.writeFileSync(mark, wanted)
}

/** Assembles the embedded Python; quick when it is up to date. */
export function preparePython() {
  if (!run('node', 'scripts/prepare-python.mjs'))
    stop('The embedded Python could not be assembled (see above).')
}

const SOURCES = ['index.html', 'package-lock.json', 'vite.config.ts', 'src', 'public']

/** Builds the application into `dist` when a source has changed since the last build. */
export function build() {
  const mark = path.join(root, 'dist/.built')
  const wanted = stampOf(SOURCES)
  if (readOr(mark) === wanted) return
  buildInto('dist')
  fs.writeFileSync(mark, wanted)
}

/** Removes from the folder what no run has touched for longer than a run lasts. */
export function removeStale(folder) {
  for (const name of fs.readdirSync(folder)) {
    const entry = path.join(folder, name)
    const touched = fs.statSync(entry, { throwIfNoEntry: false })?.mtimeMs
    if (Date.now() - touched > 45 * 60_000) fs.rmSync(entry, { recursive: true, force: true })
  }
}

/** Serves the built application on a port that is free, so that several runs can go on at once. */
export async function serveForTests() {
  const { preview } = await import('vite')
  const server = await preview({
    root,
    build: { outDir: buildForTests() },
    preview: { port: 0, host: '127.0.0.1' },
    logLevel: 'error',
  })
  return { address: server.resolvedUrls.local[0], close: () => server.close() }
}

/** The browser that the tests drive, from Debian's packages where none is found. */
export function installBrowser() {
  const found = () =>
    process.env.CHROMIUM_PATH ||
    ['chromium-headless-shell', 'chromium', 'google-chrome'].some(
      (name) => spawnSync('sh', ['-c', `command -v ${name}`]).status === 0,
    )
  if (found()) return
  const packages = [
    '-o',
    'DPkg::Lock::Timeout=300',
    'install',
    '-y',
    '--no-install-recommends',
    'chromium-headless-shell',
  ]
  const command = `apt-get ${packages.join(' ')}`
  if (process.getuid?.() !== 0 || spawnSync('sh', ['-c', 'command -v apt-get']).status !== 0) {
    stop(
      `The browser tests need Chromium. Install it, on Debian with\n\n  sudo ${command}\n\nor name it in CHROMIUM_PATH.`,
    )
  }
  say('installing Chromium…')
  execFileSync('apt-get', ['-qq', 'update'], { stdio: 'inherit' })
  execFileSync('apt-get', ['-qq', ...packages], { stdio: ['ignore', 'ignore', 'inherit'] })
  if (!found()) stop('Chromium was installed but is not on the PATH; name it in CHROMIUM_PATH.')
}

/** A folder with the application as its sources are now, which no later build changes while a test reads it. */
function buildForTests() {
  const builds = path.join(root, '.cache/builds')
  const folder = path.join(builds, stampOf(SOURCES).slice(0, 16))
  if (!fs.existsSync(folder)) {
    const unfinished = `${folder}-${process.pid}`
    buildInto(unfinished)
    if (!fs.existsSync(folder)) fs.renameSync(unfinished, folder)
  }
  fs.utimesSync(folder, new Date(), new Date())
  removeStale(builds)
  return folder
}

function buildInto(folder) {
  say('building…')
  process.env.NODE_ENV = 'production' // a development server in this process has said otherwise
  if (!run('vite', 'build', '--logLevel', 'warn', '--outDir', folder)) stop('The build failed (see above).')
}

function stampOf(names) {
  const hash = createHash('sha256')
  for (const name of names) {
    const top = path.join(root, name)
    if (!fs.existsSync(top)) continue
    const files = fs.statSync(top).isDirectory() ? fs.readdirSync(top, { recursive: true }).sort() : ['']
    for (const file of files) {
      const { size, mtimeMs, isFile } = describe(path.join(top, file))
      if (isFile) hash.update(`${name}/${file} ${size} ${mtimeMs}\n`)
    }
  }
  return hash.digest('hex')
}

function describe(file) {
  const stat = fs.statSync(file)
  return { size: stat.size, mtimeMs: stat.mtimeMs, isFile: stat.isFile() }
}

function readOr(file, otherwise = '') {
  return fs.existsSync(file) ? fs.readFileSync(file, 'utf8') : otherwise
}
