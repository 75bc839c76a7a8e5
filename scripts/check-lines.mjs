// npm run check:lines                what textbooks and exams have, and lines that must stay as they are
// npm run check:lines -- exponent    only those whose cause begins so
// npm run check:lines -- mine.json   the lines of another file
//
// Says whether lines are read as people mean them. texts/pairs.json has lines as they stand on paper, each beside the same written
// without any doubt: both get one answer, or the first is refused or asked about. texts/stay.json has lines with their answers.
//
// Where the letters of a pair differ, `names` says how `line` calls those of `means`. `given` are letters with a value in Calculadora.
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { Worker } from 'node:worker_threads'
import { installPackages, preparePython, readCall, root, stop } from './setup.mjs'
import { openSources } from './sources.mjs'

const POINTS = [0.5, 2, 3] // where formulas in x are compared
const BROKEN = /^(?:TypeError|Tiempo agotado|El motor CAS)/

const { words } = readCall({}, 1)
const lines = linesOf(words[0])

installPackages()
preparePython()
const { parse } = await import('mathjs')
const { load, close } = await openSources(root)
const { computeLine } = await load('src/apps/calculator/line/compute-line.ts')
const { namesOf } = await load('src/apps/calculator/line/scope.ts')
const { latexToCasText } = await load('src/domain/cas-line/read-latex.ts')
const { requestFromText } = await load('src/domain/cas-line/request.ts')
const { classifyGraphLine } = await load('src/apps/graph2d/language/classify.ts')
const { compileFormula } = await load('src/apps/graph2d/language/formula.ts')
const { normalizeGraphText } = await load('src/apps/graph2d/language/line.ts')
const { evaluateLine } = await load('src/apps/units/line.ts')
const { withWholeDivisors } = await load('src/domain/quantities/calculator/divisors.ts')
const { CasWorkerClient } = await load('src/engines/cas/client.ts')
const { default: NumericEngine } = await load('src/engines/numeric/engine.ts')
const { readFormula } = await load('src/engines/numeric/formula.ts')
const { drawLine } = await load('src/engines/text/text-to-latex.ts')

/** What each app answers to a line, which it gets as its own field writes it. Throws what the app says instead of an answer. */
const APPS = {
  async calculator(line, ask, given) {
    const own = namesOf(given)
    const source = drawLine(withWholeDivisors(line, false, own), { own }).latex
    const modes = { angle: 'rad', mode: 'exact', notation: 'auto', digits: 10 }
    const state = { history: [], vars: given, ans: null, unitAns: null, modes, draft: '' }
    const outcome = await computeLine({ source, shown: source }, state, {
      get: async () => new NumericEngine(),
    })
    if (outcome.kind === 'answer') return outcome.entry.result.text
    if (outcome.kind === 'local') return outcome.answer.text
    return (await outcome.exec((request) => ask({ ...request, mode: outcome.mode }))).text
  },
  async cas(line, ask) {
    const request = requestFromText(latexToCasText(drawLine(line).latex))
    if (request.invalid) throw new Error(request.invalid)
    return (await ask({ ...request, typed: true })).text
  },
  units(line) {
    const [entry] = evaluateLine(line, { ans: null, sig: 10, notation: 'auto' }, 'deg')
    if (entry.kind === 'error') throw new Error(entry.error)
    return entry.text ?? entry.message
  },
  /** A field of a form that takes a formula in x. */
  form(line) {
    const formula = readFormula(line, ['x'], { angle: 'rad' })
    if (!formula.ok) throw new Error(formula.error)
    return POINTS.map((x) => rounded(formula.fn(x))).join(', ')
  },
  /** The kind of curve, how many letters get a slider, and the values of its formulas. */
  graph2d(line) {
    const { kind, params, parts } = classifyGraphLine(normalizeGraphText(line))
    const letters = Object.fromEntries(params.map((name, at) => [name, 1.3 + at]))
    const values = formulasIn(parts).flatMap((tree) => {
      const formula = compileFormula(tree, ['x', 'y'])(letters)
      return POINTS.map((x) => rounded(formula(x, x + 1)))
    })
    return [kind, params.length, ...values].join(', ')
  },
}

const count = { right: 0, refused: 0, wrong: 0, stays: 0, changed: 0 }
const waiting = lines.entries()
const verdicts = []
const threads = Math.min(4, os.availableParallelism(), lines.length)
await Promise.all(
  Array.from({ length: threads }, async () => {
    const algebra = new CasWorkerClient(startThread, {}, () => {})
    const ask = async (request) => {
      const answer = await algebra.call(request, { timeoutMs: 60_000 })
      if (!answer.ok) throw answer.error
      return answer
    }
    for (const [at, one] of waiting) verdicts[at] = await judge(one, ask)
  }),
)
await close()

for (const [at, { verdict, came, wanted }] of verdicts.entries()) {
  count[verdict]++
  if (verdict !== 'wrong' && verdict !== 'changed') continue
  const { app, line, means, cause } = lines[at]
  console.log(`\n«${line}»   ${app}${cause ? `, ${cause}` : ''}`)
  console.log(`  is     ${wanted}${means ? `   as «${means}»` : ''}\n  says   ${came}`)
}
console.log(
  `\n${count.right} read as meant, ${count.refused} refused or asked about, ${count.wrong} read otherwise; ` +
    `${count.changed} of ${count.stays + count.changed} that must stay have changed`,
)
process.exit(count.wrong + count.changed ? 1 : 0)

function linesOf(word = '') {
  const isFile = word.endsWith('.json')
  const files = isFile
    ? [path.resolve(word)]
    : ['pairs', 'stay'].map((name) => `${root}/scripts/texts/${name}.json`)
  const found = files
    .flatMap((file) => JSON.parse(fs.readFileSync(file, 'utf8')))
    .filter(({ cause = '' }) => isFile || cause.startsWith(word))
  return found.length ? found : stop(`There is no cause «${word}».`)
}

async function judge({ app, line, means, answer, given = {}, names = {} }, ask) {
  const read = async (text) => {
    try {
      return { came: String(await APPS[app](text, ask, given)), isAnswer: true }
    } catch (error) {
      return { came: String(error), isAnswer: false }
    }
  }
  const { came, isAnswer } = await read(line)
  if (means === undefined)
    return { verdict: isAnswer && isSame(came, answer) ? 'stays' : 'changed', came, wanted: answer }
  const right = await read(means)
  const wanted = right.came.replace(/(?<![\p{L}\d_])\p{L}+/gu, (name) => names[name] ?? name)
  const isRight = right.isAnswer && (isAnswer ? isSame(came, wanted) : !BROKEN.test(came))
  return { verdict: !isRight ? 'wrong' : isAnswer ? 'right' : 'refused', came, wanted }
}

/** Whether two answers have the same value, however they are written. Only in a set such as {1, 2} the order does not count. */
function isSame(one, other) {
  const [left, right] = [one, other].map((text) => text.replace(/[\s_]/g, ''))
  if (left === right) return true
  const [values, rest] = [left, right].map(valuesIn)
  if (!values || values.length !== rest?.length) return false
  const isSet = /^\{[^=]*\}$/.test(left)
  return values.every((value) => {
    const at = rest.findIndex((x) => distance(x, value) <= 1e-8 * Math.max(size(x), size(value)))
    if (at >= 0) rest.splice(at, 1)
    return isSet ? at >= 0 : at === 0
  })
}

/** The numbers that an answer comes to, where each of its letters has some value; nothing for one that is no formula. */
function valuesIn(answer) {
  try {
    const tree = parse(`[${answer.replace(/^\{(.*)\}$/, '$1')}]`)
    const scope = { ln: Math.log }
    tree.traverse((node, place) => {
      if (node.isSymbolNode && place !== 'fn' && !/^(?:pi|e|E|i)$/.test(node.name))
        scope[node.name] = numberFor(node.name)
    })
    const values = tree.evaluate(scope).toArray().flat(9)
    return values.every((value) => Number.isFinite(size(value))) ? values : undefined
  } catch {
    return undefined
  }
}

/** Between 1 and 2, and another one for each name. */
function numberFor(name) {
  return 1 + ([...name].reduce((sum, letter) => sum * 31 + letter.codePointAt(0), 7) % 9973) / 9973
}

function size(value) {
  return typeof value === 'number' ? Math.abs(value) : Math.hypot(value.re, value.im)
}

function distance(a, b) {
  return Math.hypot((a.re ?? a) - (b.re ?? b), (a.im ?? 0) - (b.im ?? 0))
}

function rounded(value) {
  return Number(value.toPrecision(9))
}

/** The formulas in the parts of a curve, at any depth. */
function formulasIn(part) {
  if (!part || typeof part !== 'object') return []
  return typeof part.kind === 'string' ? [part] : Object.values(part).flatMap(formulasIn)
}

/** A thread of Node that stands for the browser's worker. */
function startThread() {
  const thread = new Worker(path.join(root, 'scripts/python/algebra-thread.mjs'))
  return thread.on('message', (data) => thread.onmessage({ data }))
}
