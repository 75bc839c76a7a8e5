// npm run tour -- film [words] [instants]: a contact sheet in .cache/tour/film/ for each chapter of the tutorial
// whose file has one of the words in its name, with two frames of every beat; and its faults and frame times.
// Instants, as 2:.5 for the middle of beat 2, show those frames alone, and larger.
import fs from 'node:fs'
import path from 'node:path'
import { runnerImport } from 'vite'
import { root } from './setup.mjs'

export async function tourFilm(asked) {
  const instants = asked.filter((word) => word.includes(':')).map((word) => word.split(':').map(Number))
  const words = asked.filter((word) => !word.includes(':'))
  const folder = path.join(root, '.cache/tour/film')
  fs.mkdirSync(folder, { recursive: true })

  const { module } = await runnerImport(path.join(root, 'test/film/lab.ts'))
  const lab = await module.openFilmLab()
  const chapters = await lab.ask('chapters')
  const names = chapters.filter((name) => !words.length || words.some((word) => name.includes(word)))
  let ok = names.length > 0
  if (!ok) console.log(`No chapter has such a name. There are:\n${chapters.join('\n')}`)
  for (const name of names) {
    const file = path.join(folder, `${name.replace('/', '-')}${instants.length ? '-close' : ''}.png`)
    const faults = instants.length ? [] : await lab.ask('faults', name)
    fs.writeFileSync(file, await lab.ask('sheet', name, instants), 'base64')
    console.log(file)
    if (instants.length) continue
    const { mean, worst } = await lab.frameTimes(name)
    console.log(`  frames: mean ${mean.toFixed(1)} ms, worst ${worst.toFixed(0)} ms`)
    for (const fault of faults) console.log(`  FAULT ${fault}`)
    ok &&= !faults.length
  }
  await lab.close()
  return ok
}
