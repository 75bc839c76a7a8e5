// Imports run one way: apps → kit → shell → domain → engines. An app never imports another app,
// the tutorial may use anything, though of an app only what builds no elements: its tables and its mathematics.
// Only main.ts gathers everything.
// No file comes back to itself through its imports, in TypeScript or in Python.
import fs from 'node:fs'
import path from 'node:path'

const src = path.resolve(import.meta.dirname, '../src')
const REACH = {
  engines: [],
  domain: ['engines'],
  shell: ['engines', 'domain'],
  kit: ['engines', 'domain', 'shell'],
  apps: ['engines', 'domain', 'shell', 'kit'],
  video: ['engines', 'domain', 'shell', 'kit'],
}

const files = fs.readdirSync(src, { recursive: true }).filter((file) => /\.(ts|py)$/.test(file))
/** The Python modules import each other by bare names, whatever their rooms. */
const pythonModules = new Map(
  files.filter((file) => file.endsWith('.py')).map((file) => [path.basename(file, '.py'), file]),
)
const imports = new Map(files.map((file) => [file, importsOf(file)]))
const faults = [...wrongDirections(), ...twins(), ...circles()]

for (const fault of faults) console.error(fault)
process.exit(faults.length ? 1 : 0)

/** `runs` is false for what does not run when the file is loaded: types, and code that is fetched `later`. */
function importsOf(file) {
  const text = fs.readFileSync(path.join(src, file), 'utf8')
  if (file.endsWith('.py')) {
    const names = [...text.matchAll(/^\s*(?:from|import) (\w+)/gm)].map(([, name]) => name)
    return names
      .filter((name) => pythonModules.has(name))
      .map((name) => ({ target: pythonModules.get(name), runs: true, later: false }))
  }
  const statements = /(?:^(?:import|export) (type )?(?:[^'=]*? from )?|(import\()\s*)'(\.[^']+)'/gm
  return [...text.matchAll(statements)].map(([, type, later, target]) => ({
    target: path.join(path.dirname(file), target),
    runs: !type && !later,
    later: Boolean(later),
  }))
}

function* wrongDirections() {
  for (const [file, targets] of imports) {
    const [room, app] = file.split(path.sep)
    if (!(room in REACH)) continue
    for (const { target } of targets) {
      const [toRoom, toApp] = target.split(path.sep)
      const allowed =
        toRoom === room
          ? room !== 'apps' || app === toApp
          : REACH[room].includes(toRoom) || (room === 'video' && !reached(target).has('shell/ui/dom.ts'))
      // Styles and the embedded Python's sources are files, not code that runs on the page.
      if (!allowed && !['styles', 'python'].includes(toRoom))
        yield `wrong direction: ${file} imports ${target}`
    }
  }
}

/** The file, and all that runs when it is loaded. */
function reached(file) {
  const files = new Set([file])
  for (const file of files)
    for (const { target, runs } of imports.get(file) ?? []) if (runs) files.add(target)
  return files
}

function* twins() {
  for (const file of files.filter((file) => file.endsWith('.py'))) {
    const other = pythonModules.get(path.basename(file, '.py'))
    if (other !== file) yield `one module name for two files: ${file} and ${other}`
  }
}

function* circles() {
  const done = new Set()
  function* follow(file, way) {
    if (way.includes(file)) yield `circle of imports: ${[...way.slice(way.indexOf(file)), file].join(' → ')}`
    else if (!done.has(file)) {
      for (const { target, later } of imports.get(file) ?? [])
        if (!later) yield* follow(target, [...way, file])
      done.add(file)
    }
  }
  for (const file of files) yield* follow(file, [])
}
