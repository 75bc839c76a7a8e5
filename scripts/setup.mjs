// What the other commands need, installed only where it is missing.
import { execFileSync, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'

export const root = path.resolve(import.meta.dirname, '..')

export const say = (text) => console.log(`[tavelo] ${text}`)

export function stop(text) {
  console.error(`[tavelo] ${text}`)
  process.exit(1)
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
  const wanted = stampOf(['package-lock.json', 'package.json'])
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

/** Builds the application when a source has changed since the last build. */
export function build() {
  const sources = ['index.html', 'package-lock.json', 'vite.config.ts', 'src', 'public']
  const mark = path.join(root, 'dist/.built')
  const wanted = stampOf(sources)
  if (readOr(mark) === wanted) return
  say('building…')
  if (!run('vite', 'build', '--logLevel', 'warn')) stop('The build failed (see above).')
  fs.writeFileSync(mark, wanted)
}

/** The browser that the tests drive, from Debian's packages where none is found. */
export function installBrowser() {
  const found = () =>
    process.env.CHROMIUM_PATH ||
    ['chromium', 'google-chrome'].some((name) => spawnSync('sh', ['-c', `command -v ${name}`]).status === 0)
  if (found()) return
  const packages = ['-o', 'DPkg::Lock::Timeout=300', 'install', '-y', '--no-install-recommends', 'chromium']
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
