// npm run check:texts                              what people write at school, and 2000 random formulas
// npm run check:texts -- --seed 7 --count 500      the same ones again
// npm run check:texts -- 'log3(9)' 'e^xy'          what each reader makes of these
//
// Gives every text to every reader of typed mathematics, and holds the answers against what it means. A reader may refuse a
// text, but never read it as something else: those are listed, each with its smallest example. Then it gives as many lines of any
// kind, also spoilt ones, to whatever answers lines, and lists where one fails, is refused in no plain words, or takes too long.
import fs from 'node:fs'
import { installPackages, preparePython, readCall, root } from './setup.mjs'
import { findFaults } from './texts/faults.mjs'
import { evaluate, formulas, hasLetters, LETTERS, smaller, write } from './texts/formulas.mjs'
import { openReaders, short } from './texts/readers.mjs'

const { seed, count, words } = readCall({ seed: Date.now() % 1e6, count: 2000 }, Number.POSITIVE_INFINITY)

/** What a reader has of its own, so that these texts say nothing about it. */
const OWN = {
  complex: /log/i, // natural there
  'complex field': /log/i,
  vectors: /k/, // a unit vector
  algorithms: /[:%]/, // a range, and the rest of a division
  sheet: /^\d+(,\d+)?[+-]\d+%$/, // a percentage is a number there
  'degrees field': /:/, // minutes follow
  'number theory': /[.,]/,
  finance: /^\d+[.,]\d{3}$/, // money has no third decimal
}

installPackages()
preparePython()
const readers = await openReaders(root, { letters: LETTERS, angle: 'rad' })
let isGood = true
if (words.length) for (const text of words) await show(text)
else {
  const next = formulas(seed)
  const random = Array.from({ length: count }, () => ofNode(next()))
  for (const [what, texts] of Object.entries({ 'school texts': schoolTexts(), 'random formulas': random }))
    isGood = (await check(what, texts)) && isGood
  isGood = (await checkLines()) && isGood
  console.log(`\nThe same formulas again: --seed ${seed} --count ${count}`)
}
await readers.close()
process.exit(isGood ? 0 : 1)

async function show(text) {
  console.log(`\n«${text}»`)
  print(await Promise.all(readers.names.map((name) => answerOf(name, text))))
}

async function answerOf(name, text) {
  const { value, refused } = await readers.read(name, text)
  return { name, value, shown: refused ? `refused: ${refused}` : short(value) }
}

/** Those that agree stand on one line. */
function print(answers) {
  const namesOf = new Map()
  for (const { name, shown } of answers) namesOf.set(shown, [...(namesOf.get(shown) ?? []), name])
  for (const [shown, names] of namesOf) console.log(`  ${shown.slice(0, 110).padEnd(26)} ${names.join(', ')}`)
}

/** A text with its value, from the tree of a random formula. */
function ofNode(node) {
  return { node, text: write(node), value: evaluate(node), hasLetters: hasLetters(node) }
}

/** In the file stands beside each text what it means, in JavaScript with the letters and what Math has. */
function schoolTexts() {
  const names = [...Object.getOwnPropertyNames(Math), ...Object.keys(LETTERS)]
  const compute = (meaning, letters) =>
    new Function(...names, `return ${meaning}`)(...names.map((name) => Math[name] ?? letters[name]))
  const groups = JSON.parse(fs.readFileSync(new URL('texts/school-texts.json', import.meta.url), 'utf8'))
  return Object.values(groups).flatMap((meanings) =>
    Object.entries(meanings).map(([text, meaning]) => ({
      text,
      value: compute(meaning, LETTERS),
      hasLetters: Number.isNaN(compute(meaning, {})),
    })),
  )
}

/** Prints who read how many of them rightly, and what was read wrongly; false when there was any. */
async function check(what, texts) {
  const judged = []
  const waiting = texts.entries()
  // Several at a time, so that the algebra engine and the other readers work side by side.
  const work = async () => {
    for (const [at, one] of waiting) judged[at] = { ...one, verdicts: await judge(one) }
  }
  await Promise.all(Array.from({ length: 8 }, work))

  const wrong = judged.filter(isWrong)
  console.log(`\n${texts.length} ${what}: ${wrong.length || 'none'} read wrongly by some reader`)
  console.log(`${' '.repeat(24)}${['right', 'refused', 'wrong'].map((word) => word.padStart(9)).join('')}`)
  for (const name of readers.names) {
    const count = (verdict) =>
      judged.filter(({ verdicts }) => verdicts.some((one) => one.name === name && one.verdict === verdict))
    const figures = ['right', 'refused', 'wrong'].map((verdict) => String(count(verdict).length).padStart(9))
    console.log(name.padEnd(24) + figures.join(''))
  }
  for (const { text, value, verdicts, count, from } of await causesOf(wrong)) {
    console.log(`\n${count} × «${text}» is ${short(value)}${from === text ? '' : `, as in «${from}»`}`)
    print(verdicts.filter(({ verdict }) => verdict === 'wrong'))
  }
  return !wrong.length
}

/** The same for lines that need no meaning. */
async function checkLines() {
  const faults = await findFaults(seed, count)
  console.log(`\n${count} lines of any kind: ${faults.length || 'no'} faults`)
  for (const { what, name, line, said } of faults)
    console.log(`  ${what}: «${line}»   ${name}: ${short(said)}`)
  return !faults.length
}

function judge({ text, value, hasLetters }) {
  const asked = readers.names.filter(
    (name) => !(hasLetters && readers.isForNumbers(name)) && !OWN[name]?.test(text),
  )
  return Promise.all(asked.map((name) => judgeOne(name, text, value)))
}

async function judgeOne(name, text, value) {
  const answer = await answerOf(name, text)
  const isNear = Math.abs(answer.value - value) <= 1e-6 * Math.max(1, Math.abs(value))
  return { ...answer, verdict: typeof answer.value !== 'number' ? 'refused' : isNear ? 'right' : 'wrong' }
}

function isWrong({ verdicts }) {
  return verdicts.some(({ verdict }) => verdict === 'wrong')
}

/** The smallest formulas that are still read wrongly, with how many have the same shape, the most frequent first. */
async function causesOf(wrong) {
  const causes = new Map()
  for (const one of wrong) {
    const { name } = one.verdicts.find(({ verdict }) => verdict === 'wrong')
    const small = one.node ? ofNode(await shrink(name, one.node)) : one
    const shape = small.text.replace(/\p{L}/gu, 'x').replace(/\d+([.,]\d+)?/g, '3')
    const cause = causes.get(shape) ?? { ...small, verdicts: await judge(small), count: 0, from: one.text }
    causes.set(shape, { ...cause, count: cause.count + 1 })
  }
  return [...causes.values()].sort((a, b) => b.count - a.count)
}

async function shrink(name, node) {
  // Shorter is simpler, and so are 3 and x.
  const effort = (text) => text.length + text.replace(/[3x]/g, '').length / 100
  for (const other of smaller(node)) {
    const { text, value } = ofNode(other)
    if (Number.isNaN(value) || effort(text) >= effort(write(node))) continue
    if ((await judgeOne(name, text, value)).verdict === 'wrong') return shrink(name, other)
  }
  return node
}
