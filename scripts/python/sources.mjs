import fs from 'node:fs'
import path from 'node:path'
import { root } from '../setup.mjs'

const folder = path.join(root, 'src/python/cas')

/** The algebra package as JSON text: file names, without their rooms, and texts. */
export function algebraSources() {
  const files = fs.readdirSync(folder, { recursive: true })
  const sources = files.filter((file) => file.endsWith('.py') && !file.startsWith('tests')).sort()
  return JSON.stringify(
    Object.fromEntries(
      sources.map((file) => [path.basename(file), fs.readFileSync(path.join(folder, file), 'utf8')]),
    ),
  )
}
