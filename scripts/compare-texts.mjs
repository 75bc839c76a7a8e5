// npm run compare:texts             which everyday texts mean something else than at the last commit
// npm run compare:texts -- v1.13    than at that commit
//
// Gives some 800 texts to every reader of typed mathematics, as it stands and as it stood, and lists each answer that changed.
// What was refused and is read now, or the other way round, stands here too. Ask of each line whether it was meant.
import fs from 'node:fs'
import { installPackages, preparePython, readCall, root } from './setup.mjs'
import { sourcesAt } from './sources-at.mjs'
import { openReaders, short } from './texts/readers.mjs'

const [commit = 'HEAD'] = readCall({}, 1).words
const local = (file) => fs.readFileSync(new URL(`texts/${file}`, import.meta.url), 'utf8')
const school = Object.values(JSON.parse(local('school-texts.json'))).flatMap(Object.keys)
const texts = [...new Set([...school, ...local('everyday-texts.txt').split('\n').filter(Boolean)])]

installPackages()
preparePython()
const [then, now] = [await readIn(sourcesAt(commit)), await readIn(root)]

let count = 0
for (const text of texts) {
  const readersOf = new Map()
  for (const [name, answer] of now.get(text)) {
    const before = then.get(text).get(name)
    if (before === undefined || before === answer) continue
    const change = `${before.slice(0, 70)}  →  ${answer.slice(0, 110)}`
    readersOf.set(change, [...(readersOf.get(change) ?? []), name])
  }
  for (const [change, names] of readersOf) console.log(`«${text}»  ${change}   [${names.join(', ')}]`)
  if (readersOf.size) count++
}
console.log(`${count} of ${texts.length} texts are read otherwise than at ${commit}`)

/** What each reader makes of each text. */
async function readIn(folder) {
  const readers = await openReaders(folder, { letters: { x: 3, y: 2, a: 5, t: 4 }, angle: 'deg' })
  const answers = new Map()
  for (const text of texts) {
    const ofText = readers.names.map(async (name) => {
      const { value, refused } = await readers.read(name, text)
      return [name, refused ? 'refused' : short(value)]
    })
    answers.set(text, new Map(await Promise.all(ofText)))
  }
  await readers.close()
  return answers
}
