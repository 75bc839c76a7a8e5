// npm run narrate: has the tutorial's sentences read aloud, after some of them have changed. It writes the clips that
// are missing to public/video_voz, removes those that no sentence needs, and lists them all for the player.
// It needs pico2wave, sox and lame: on Debian, libttspico-utils (of the section non-free), sox and lame.
import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { readCall, root, run, say } from './setup.mjs'
import { openSources } from './sources.mjs'

readCall({})

const KBIT_PER_SECOND = 24
const folder = path.join(root, 'public/video_voz')
const work = fs.mkdtempSync(path.join(os.tmpdir(), 'narrate-'))
fs.mkdirSync(folder, { recursive: true })

const table = {}
for (const text of await spokenTexts()) {
  const name = `${createHash('sha256').update(text).digest('hex').slice(0, 16)}.mp3`
  const file = path.join(folder, name)
  if (!fs.existsSync(file)) record(text, file)
  table[text] = [name, Math.round(fs.statSync(file).size / (KBIT_PER_SECOND * 1.25)) / 100]
}
fs.rmSync(work, { recursive: true })

const wanted = new Set(Object.values(table).map(([name]) => name))
for (const name of fs.readdirSync(folder)) if (!wanted.has(name)) fs.rmSync(path.join(folder, name))
const list = path.join(root, 'src/video/narration/clips.json')
fs.writeFileSync(list, JSON.stringify(table))
run('biome', 'format', '--write', list)
say(`${wanted.size} sentences have their clips.`)
process.exit()

async function spokenTexts() {
  const { load } = await openSources(root)
  await load('src/video/registered-apps.ts')
  const { LESSONS } = await load('src/video/lessons/parts.ts')
  return [...LESSONS.values()].flatMap(({ beats }) => beats.map(({ t, v = t }) => v))
}

function record(text, file) {
  const [spoken, trimmed] = ['spoken.wav', 'trimmed.wav'].map((name) => path.join(work, name))
  execFileSync('pico2wave', ['--lang=es-ES', `--wave=${spoken}`, text])
  // The voice begins and ends with a third of a second of nothing. A little has to stay, for the encoder fades in.
  const untilSound = ['silence', '1', '0.01', '0.3%', 'reverse']
  const effects = [...untilSound, ...untilSound, 'pad', '0.05', '0.1', 'gain', '-n', '-1']
  execFileSync('sox', [spoken, trimmed, ...effects])
  execFileSync('lame', ['--quiet', '-t', '-m', 'm', '--cbr', '-b', KBIT_PER_SECOND, trimmed, file])
}
