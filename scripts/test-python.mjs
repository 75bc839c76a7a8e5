// node scripts/test-python.mjs [files]: runs the tests of the Python sources inside the embedded Python, on all cores.
// Each thread loads all tests and takes the next one that nobody has taken.
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads'
import { startAlgebra } from './python/start.mjs'
import { root } from './setup.mjs'

if (isMainThread) await main()
else await work(workerData)

async function main() {
  const files = process.argv.length > 2 ? process.argv.slice(2).map((file) => path.resolve(file)) : allTests()
  const tests = files.reduce(
    (sum, file) => sum + fs.readFileSync(file, 'utf8').split('def test_').length - 1,
    0,
  )
  const taken = new Int32Array(new SharedArrayBuffer(4))
  const threads = Array.from({ length: Math.min(8, os.availableParallelism(), tests) }, () => {
    const worker = new Worker(import.meta.filename, { workerData: { files, taken } })
    return new Promise((resolve) => {
      worker.on('message', resolve)
      worker.on('error', (error) => resolve({ passed: 0, failures: [`A thread broke down: ${error.stack}`] }))
    })
  })
  const results = await Promise.all(threads)
  const passed = results.reduce((sum, result) => sum + result.passed, 0)
  const failures = [...new Set(results.flatMap((result) => result.failures))]
  for (const failure of failures) console.log(`${failure}\n`)
  console.log(`${passed} passed, ${failures.length} failed`)
  process.exit(failures.length || !passed ? 1 : 0)
}

function allTests() {
  const files = fs.readdirSync(path.join(root, 'src/python'), { recursive: true })
  return files
    .filter((file) => /(^|\/)tests\/test_[^/]*\.py$/.test(file))
    .sort()
    .map((file) => path.join(root, 'src/python', file))
}

async function work({ files, taken }) {
  const python = await startAlgebra()
  const mounted = path.join(root, 'src/python')
  python.FS.mkdirTree(mounted)
  python.FS.mount(python.FS.filesystems.NODEFS, { root: mounted }, mounted)
  python.runPython(`import sys; sys.path.append(${JSON.stringify(path.join(mounted, 'program'))})`)

  let deadline = Number.POSITIVE_INFINITY
  python.setInterruptBuffer({
    get 0() {
      if (performance.now() < deadline) return 0
      deadline += 10_000 // again, should the exception get lost
      return 2
    },
    set 0(_value) {},
  })
  const next = () => {
    deadline = performance.now() + 120_000
    return Atomics.add(taken, 0, 1)
  }
  python.runPython(fs.readFileSync(path.join(root, 'scripts/python/run-tests.py'), 'utf8'))
  const [passed, failures] = python.globals.get('run_tests')(python.toPy(files), next).toJs()
  parentPort.postMessage({ passed, failures })
}
