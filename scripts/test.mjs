// npm test: sets up what is missing, then runs the type check, the lint and all tests.
// With paths, only the tests in those files and folders: npm test -- src/shell/records/store.test.ts
// An app's folder brings its browser tests and its tour along: npm test -- src/apps/calculator
import { spawnSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import {
  installBrowser,
  installPackages,
  preparePython,
  removeStale,
  root,
  run,
  say,
  stop,
} from './setup.mjs'

const asked = process.argv.slice(2).map((name) => path.relative(root, path.resolve(name)))
const apps = asked.flatMap((name) => name.match(/^src\/apps\/([^/.]+)$/)?.[1] ?? [])
const total = { passed: 0, failed: 0 }

for (const name of asked) if (!fs.existsSync(path.join(root, name))) stop(`There is no ${name}.`)
const files = [...asked, ...apps.flatMap((id) => [`test/apps/${id}`, 'test/tour.spec.ts'])].flatMap(filesIn)
process.env.TOUR_APPS = apps.join()

installPackages()
preparePython()
// A folder for each run, so that several at once do not disturb each other.
const results = path.join(root, 'test-results', String(process.pid))
fs.mkdirSync(results, { recursive: true })
removeStale(path.dirname(results))

if (!asked.length) {
  suite('type check', () => check(run('tsc')))
  suite('lint', () => check(run('npm', 'run', '--silent', 'lint')))
}
for (const [name, pattern, runFiles] of [
  ['unit tests', /\.test\.ts$/, unitTests],
  ['Python tests', /\/test_[^/]*\.py$/, pythonTests],
  ['browser tests', /\.spec\.ts$/, browserTests],
]) {
  const chosen = files.filter((file) => pattern.test(file))
  if (!asked.length || chosen.length) suite(name, () => runFiles(chosen))
}

console.log(`${total.passed} passed, ${total.failed} failed`)
process.exit(total.failed || !total.passed ? 1 : 0)

function filesIn(name) {
  const found = fs.statSync(path.join(root, name), { throwIfNoEntry: false })
  if (!found?.isDirectory()) return found ? [name] : []
  return fs.readdirSync(path.join(root, name), { recursive: true }).map((file) => `${name}/${file}`)
}

function suite(name, runSuite) {
  say(name)
  const began = Date.now()
  const { passed, failed } = runSuite()
  total.passed += passed
  total.failed += failed
  say(`${name}: ${passed} passed, ${failed} failed in ${((Date.now() - began) / 1000).toFixed(1)} s`)
}

function check(ok) {
  return { passed: Number(ok), failed: Number(!ok) }
}

/** The counts from a runner's own report; a runner that failed without naming a test, or ran none, is one failure. */
function counted(ok, passed = 0, failed = 0) {
  return { passed, failed: failed || Number(!ok || passed === 0) }
}

function unitTests(chosen) {
  const file = path.join(results, 'unit.json')
  const reporters = ['--no-color', '--reporter=dot', '--reporter=json', `--outputFile.json=${file}`]
  const ok = run('vitest', 'run', ...reporters, ...chosen)
  const report = readReport(file)
  return counted(ok, report?.numPassedTests, report?.numFailedTests)
}

function pythonTests(chosen) {
  const options = { cwd: root, encoding: 'utf8', stdio: ['ignore', 'pipe', 'inherit'], maxBuffer: 1e8 }
  const { status, stdout } = spawnSync('node', ['scripts/test-python.mjs', ...chosen], options)
  process.stdout.write(stdout)
  const counts = stdout.match(/(\d+) passed, (\d+) failed\s*$/)
  return counted(status === 0, Number(counts?.[1] ?? 0), Number(counts?.[2] ?? 0))
}

function browserTests(chosen) {
  installBrowser()
  const file = path.join(results, 'browser.json')
  process.env.PLAYWRIGHT_JSON_OUTPUT_FILE = file
  const ok = run('playwright', 'test', '--reporter=dot,json', `--output=${results}/browser`, ...chosen)
  const report = readReport(file)
  for (const name of repeatedTests(report ?? {})) say(`passed only when repeated, and wants mending: ${name}`)
  const stats = report?.stats
  return counted(ok, stats && stats.expected + stats.flaky, stats?.unexpected)
}

function repeatedTests({ suites = [], specs = [] }) {
  const repeated = specs.filter(({ tests }) => tests.some(({ status }) => status === 'flaky'))
  return [
    ...repeated.map(({ file, line, title }) => `${file}:${line} ${title}`),
    ...suites.flatMap(repeatedTests),
  ]
}

function readReport(file) {
  try {
    return JSON.parse(fs.readFileSync(file, 'utf8'))
  } catch {
    return undefined
  }
}
