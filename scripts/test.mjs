// npm test: sets up what is missing, then runs the type check, the lint and all tests.
// With paths, only those test files: npm test -- src/shell/store.test.ts
import { spawnSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { build, installBrowser, installPackages, preparePython, root, run, say } from './setup.mjs'

const results = path.join(root, 'test-results')
const only = process.argv.slice(2)
const chosen = (pattern) => only.filter((file) => pattern.test(file))
const total = { passed: 0, failed: 0 }

function suite(name, runSuite) {
  say(name)
  const began = Date.now()
  const { passed, failed } = runSuite()
  total.passed += passed
  total.failed += failed
  say(`${name}: ${passed} passed, ${failed} failed in ${((Date.now() - began) / 1000).toFixed(1)} s`)
}

const check = (ok) => ({ passed: Number(ok), failed: Number(!ok) })

/** The counts from a runner's own report; a runner that failed without naming a test, or ran none, is one failure. */
function counted(ok, passed = 0, failed = 0) {
  return { passed, failed: failed || Number(!ok || passed === 0) }
}

function unitTests() {
  const file = path.join(results, 'unit.json')
  const ok = run(
    'vitest',
    'run',
    '--no-color',
    '--reporter=dot',
    '--reporter=json',
    `--outputFile.json=${file}`,
    ...chosen(/\.test\.ts$/),
  )
  const report = readReport(file)
  return counted(ok, report?.numPassedTests, report?.numFailedTests)
}

function browserTests() {
  const file = path.join(results, 'browser.json')
  process.env.PLAYWRIGHT_JSON_OUTPUT_FILE = file
  const ok = run('playwright', 'test', '--reporter=dot,json', ...chosen(/\.spec\.ts$/))
  const { stats } = readReport(file) ?? {}
  return counted(ok, stats && stats.expected + stats.flaky, stats?.unexpected)
}

function pythonTests() {
  const options = { cwd: root, encoding: 'utf8', stdio: ['ignore', 'pipe', 'inherit'], maxBuffer: 1e8 }
  const { status, stdout } = spawnSync('node', ['scripts/test-python.mjs', ...chosen(/\.py$/)], options)
  process.stdout.write(stdout)
  const counts = stdout.match(/(\d+) passed, (\d+) failed\s*$/)
  return counted(status === 0, Number(counts?.[1] ?? 0), Number(counts?.[2] ?? 0))
}

function readReport(file) {
  try {
    return JSON.parse(fs.readFileSync(file, 'utf8'))
  } catch {
    return undefined
  }
}

installPackages()
preparePython()
fs.rmSync(results, { recursive: true, force: true })
fs.mkdirSync(results, { recursive: true })

if (!only.length) {
  suite('type check', () => check(run('tsc')))
  suite('lint', () => check(run('npm', 'run', '--silent', 'lint')))
}
if (!only.length || chosen(/\.test\.ts$/).length) suite('unit tests', unitTests)
if (!only.length || chosen(/\.py$/).length) suite('Python tests', pythonTests)
if (!only.length || chosen(/\.spec\.ts$/).length) {
  installBrowser()
  build()
  suite('browser tests', browserTests)
}

console.log(`${total.passed} passed, ${total.failed} failed`)
process.exit(total.failed || !total.passed ? 1 : 0)
