// npm run check:answers                      what the algebra engine answers otherwise than before, of 2362 problems
// npm run check:answers -- limit             of those of one kind, such as limit or dsolve
// npm run check:answers -- limit --keep      the same, and takes today's answers over as the ones to compare with
//
// The answers were held against outside calculations. Another form may be meant, another value or a failure rarely is: ask of each
// line whether it was meant, and only then keep it.
import fs from 'node:fs'
import os from 'node:os'
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads'
import { startAlgebra } from './python/start.mjs'
import { installPackages, preparePython, readCall, stop } from './setup.mjs'

/** The second try is for a busy machine. */
const MILLISECONDS = [20_000, 60_000]
const file = new URL('texts/answers.jsonl', import.meta.url)

if (isMainThread) await main()
else await work(workerData)

async function main() {
  const { keep, words } = readCall({ keep: false }, 1)
  const [kind = ''] = words
  const known = fs.readFileSync(file, 'utf8').trim().split('\n').map(JSON.parse)
  const asked = known.filter(({ request }) => nameOf(request).includes(kind))
  if (!asked.length) stop(`There is no problem of the kind «${kind}».`)
  installPackages()
  preparePython()

  const taken = new Int32Array(new SharedArrayBuffer(4))
  const requests = asked.map(({ request }) => request)
  const threads = Array.from({ length: Math.min(8, os.availableParallelism(), asked.length) }, () => {
    const worker = new Worker(import.meta.filename, { workerData: { requests, taken } })
    return new Promise((resolve, reject) => worker.on('message', resolve).on('error', reject))
  })
  const answers = new Map((await Promise.all(threads)).flat())

  let changed = 0
  for (const [at, one] of asked.entries()) {
    const now = answers.get(at)
    if (now === one.said) continue
    changed++
    const { op, sub, ...fields } = one.request
    const texts = Object.values(fields).filter((value) => typeof value === 'string' && value)
    console.log(`${nameOf(one.request)}  ${texts.join('  ')}`)
    console.log(`    was  ${one.said.slice(0, 300)}\n    is   ${now.slice(0, 300)}`)
    one.said = now
  }
  if (keep) fs.writeFileSync(file, known.map((one) => `${JSON.stringify(one)}\n`).join(''))
  console.log(`${changed} of ${asked.length} answers changed${keep && changed ? ', and are kept' : ''}`)
  process.exit(changed && !keep ? 1 : 0)
}

function nameOf({ op, sub }) {
  return [op, sub].filter(Boolean).join(' ')
}

/** Answers the next request that no thread has taken, until there is none. */
async function work({ requests, taken }) {
  let deadline = Number.POSITIVE_INFINITY
  const start = async () => {
    const python = await startAlgebra()
    python.setInterruptBuffer({
      get 0() {
        if (performance.now() < deadline) return 0
        deadline += 5000 // again, should the exception get lost
        return 2
      },
      set 0(_value) {},
    })
    return python.globals.get('answer')
  }
  let answer = await start()
  const ask = async (request, longest) => {
    const end = performance.now() + longest
    deadline = end
    try {
      return said(JSON.parse(answer(JSON.stringify(request))))
    } catch (error) {
      const isLate = performance.now() > end
      deadline = Number.POSITIVE_INFINITY
      answer = await start()
      return isLate
        ? undefined
        : `✗ the engine broke down: ${String(error.message).trim().split('\n').at(-1)}`
    } finally {
      deadline = Number.POSITIVE_INFINITY
    }
  }
  const answers = []
  for (let at = Atomics.add(taken, 0, 1); at < requests.length; at = Atomics.add(taken, 0, 1)) {
    let found
    for (const longest of MILLISECONDS) found ??= await ask(requests[at], longest)
    answers.push([at, found ?? '✗ no answer within a minute'])
  }
  parentPort.postMessage(answers)
}

/** Some answers, as a double integral's, have several parts instead of one text. */
function said({ ok, text, latex, error, warnings = [], steps, inputLatex, plot, ...parts }) {
  const answer = ok === false ? `✗ ${error}` : (text ?? latex ?? JSON.stringify(parts).slice(0, 600))
  return [answer, ...warnings].join(' · ').replace(/\s+/g, ' ')
}
