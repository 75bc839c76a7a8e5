import fs from 'node:fs'
import path from 'node:path'
import { gunzipSync } from 'node:zlib'
import { root, stop } from '../setup.mjs'
import { algebraSources } from './sources.mjs'

/** Python in this thread with the algebra package, from the picture of the memory as in the application. */
export async function startAlgebra() {
  const served = path.join(root, 'public/python')
  if (!fs.existsSync(path.join(served, 'manifest.json'))) stop('First run: node scripts/prepare-python.mjs')
  const { files, unchanged } = JSON.parse(fs.readFileSync(path.join(served, 'manifest.json'), 'utf8'))
  const read = (role) =>
    Buffer.concat(files[role].pieces.map((piece) => fs.readFileSync(path.join(served, piece))))
  const [{ loadPyodide }, { default: createRuntime }] = await Promise.all([
    import('pyodide'),
    import(path.join(served, files['runtime.mjs'].pieces[0])),
  ])
  const memory = gunzipSync(read('memory.bin'))
  const python = await loadPyodide({
    stdLibURL: path.join(served, 'manifest.json'), // any file: the archives are written below
    env: { PYTHONHASHSEED: '0' },
    stdout: console.log,
    stderr: console.log,
    _loadSnapshot: memory,
    createPyodideModule: async (settings) => {
      const runtime = await createRuntime(settings)
      for (const place of unchanged)
        memory.set(runtime.HEAPU8.subarray(...place), memory.readUInt32LE(4) + place[0])
      runtime.growMemory(memory.length)
      return runtime
    },
  })
  python.FS.writeFile('/lib/python314.zip', read('stdlib.zip'))
  for (const name of ['site.zip', 'intel.zip']) python.FS.writeFile(`/lib/${name}`, read(name))
  python.runPython(fs.readFileSync(path.join(root, 'src/engines/cas/package.py'), 'utf8'))
  python.globals.get('install')(algebraSources())
  python.globals.get('limit_depth')()
  return python
}
