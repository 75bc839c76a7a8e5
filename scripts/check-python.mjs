// Reads the Python sources for names that are unused or undefined, and for what does not parse.
import fs from 'node:fs'
import path from 'node:path'
import { PositionEncoding, Workspace } from '@astral-sh/ruff-wasm-nodejs'
import { root } from './setup.mjs'

const linter = new Workspace({ 'target-version': 'py313', lint: { select: ['F'] } }, PositionEncoding.Utf16)
const faults = ['src', 'scripts']
  .flatMap((top) => fs.readdirSync(path.join(root, top), { recursive: true }).map((file) => `${top}/${file}`))
  .filter((file) => file.endsWith('.py'))
  .flatMap((file) =>
    linter
      .check(fs.readFileSync(path.join(root, file), 'utf8'))
      .map(({ start_location: at, code, message }) => `${file}:${at.row}: ${message} (${code})`),
  )

for (const fault of faults) console.error(fault)
process.exit(faults.length ? 1 : 0)
