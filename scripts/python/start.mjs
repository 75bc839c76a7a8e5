import fs from 'node:fs'
import path from 'node:path'
import { gunzipSync } from 'node:zlib'
import { root, stop } from '../setup.mjs'
import { algebraSources } from './sources.mjs'

/** Python in this thread with the algebra package, from the picture of the memory as in the application. */
export async function startAlgebra() {
  const served = path.join(root, 'public/python')
  if (!fs.existsSync(path.join(served, 'manifest.json'))) stop('First run: node scripts/prepare-python.mjs')
  const { files } = JSON.parse(fs.readFileSync(path.join(served, 'manifest.json'), 'utf8'))
  const file = (role) => path.join(served, files[role].name)
  const [{ loadPyodide }, { default: createRuntime }] = await Promise.all([
    import('pyodide'),
    import(file('runtime.mjs')),
  ])
  const memory = gunzipSync(fs.readFileSync(file('memory.bin')))
  const python = await loadPyodide({
    stdLibURL: file('stdlib.zip'),
    env: { PYTHONHASHSEED: '0' },
    stdout: console.log,
    stderr: console.log,
    _loadSnapshot: memory,
    createPyodideModule: async (settings) => {
      const runtime = await createRuntime(settings)
      runtime.growMemory(memory.length)
      return runtime
    },
  })
  python.FS.writeFile('/lib/site.zip', fs.readFileSync(file('site.zip')))
  python.FS.writeFile('/lib/intel.zip', fs.readFileSync(file('intel.zip')))
  python.runPython(fs.readFileSync(path.join(root, 'src/engines/cas/package.py'), 'utf8'))
  python.globals.get('install')(algebraSources())
  return python
}
