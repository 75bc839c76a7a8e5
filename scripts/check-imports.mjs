// Imports run one way: apps → kit → shell → domain → engines. An app never imports another app,
// the tutorial may use anything but apps, and only main.ts gathers everything.
import fs from 'node:fs'
import path from 'node:path'

const src = path.resolve(import.meta.dirname, '../src')
const reach = {
  engines: [],
  domain: ['engines'],
  shell: ['engines', 'domain'],
  kit: ['engines', 'domain', 'shell'],
  apps: ['engines', 'domain', 'shell', 'kit'],
  video: ['engines', 'domain', 'shell', 'kit'],
}
const wrong = []

for (const file of fs.readdirSync(src, { recursive: true })) {
  const [room, app] = file.split(path.sep)
  if (!/\.tsx?$/.test(file) || !(room in reach)) continue
  const text = fs.readFileSync(path.join(src, file), 'utf8')
  for (const [, target] of text.matchAll(/(?:from|import)\s*\(?\s*['"](\.[^'"]+)['"]/g)) {
    const [toRoom, toApp] = path.relative(src, path.resolve(src, path.dirname(file), target)).split(path.sep)
    const allowed = toRoom === room ? room !== 'apps' || app === toApp : reach[room].includes(toRoom)
    // Styles and the embedded Python's sources are files, not code that runs on the page.
    if (!allowed && !['styles', 'python'].includes(toRoom)) wrong.push(`src/${file} imports ${target}`)
  }
}

for (const line of wrong) console.error(`wrong direction: ${line}`)
process.exit(wrong.length ? 1 : 0)
