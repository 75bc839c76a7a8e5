/// <reference lib="webworker" />
import { downloadPieces } from '../../../engines/python/download.ts'
import {
  addModules,
  addressesOf,
  type Python,
  type PythonFiles,
  startPython,
} from '../../../engines/python/start.ts'
import standIn from '../../../python/program/tv_numpy.py?raw'
import type { FromIntel, Operation, ToIntel } from './client.ts'

/**
 * The two excluded files are not loaded as modules from here; `tv_numpy.py` is imported separately
 * and added as `numpy.py` only when the manifest lists no NumPy wheel.
 */
const sources = import.meta.glob<string>(['../../../python/program/*.py', '!**/tv_{program,numpy}.py'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

/** The function of the module `intel` that answers each operation, and its arguments in order. */
const FUNCTIONS: Record<Operation, [name: string, ...args: string[]]> = {
  complete: ['complete', 'code', 'line', 'col'],
  resolve: ['resolve', 'i'],
  signatures: ['signatures', 'code', 'line', 'col'],
  hover: ['hover', 'code', 'line', 'col'],
  diagnose: ['diagnose', 'code'],
  flow: ['flowchart', 'code', 'scope'],
}

const post = (message: FromIntel) => self.postMessage(message)
/**
 * Names stay here even when loading failed, so each is tried once in the life of the worker.
 */
const triedImports = new Set<string>()
/**
 * The one start that `init` and all questions share; `answer` waits for the same promise.
 */
let booting: ReturnType<typeof boot> | undefined

self.onmessage = async ({ data }: MessageEvent<ToIntel>) => {
  try {
    // An error that `answer` throws lands in the catch below and is posted as a boot error, on
    // which the client drops this worker.
    if (data.type === 'req')
      return post({ type: 'res', id: data.id, result: await answer(data.op, data.args) })
    booting ??= boot(data.files)
    const { intel, files } = await booting
    // Posted before the warm-up, so the client can send its first question without waiting for it.
    post({ type: 'ready', info: JSON.parse(intel.version()), files })
    intel.warm_up()
  } catch (error) {
    // Forgets the failed start, so that another `init` would boot afresh.
    booting = undefined
    post({ type: 'boot-error', message: `No se pudo cargar Jedi: ${(error as Error).message}` })
  }
}

async function boot(given: PythonFiles) {
  post({ type: 'progress', message: 'Cargando Jedi…' })
  const { python, files } = await startPython(given, (arrived) =>
    post({ type: 'progress', message: `Descargando Python, solo esta vez: ${arrived}` }),
  )
  const archive = await downloadPieces(addressesOf(files, 'intel.zip'))
  // The archive has to be in Python's file system before `install` is given its path.
  python.FS.writeFile('/lib/intel.zip', new Uint8Array(await archive.arrayBuffer()))
  addModules(
    python,
    '/tavelo_intel',
    files.manifest!.wheels.numpy ? sources : { ...sources, 'numpy.py': standIn },
  )
  const intel = python.pyimport('intel')
  intel.install('/lib/intel.zip')
  return { python, files, intel }
}

/** Throws when the runtime itself has broken. */
async function answer(op: Operation, args: Record<string, unknown>): Promise<unknown> {
  if (!booting || !Object.hasOwn(FUNCTIONS, op)) return null
  const { python, intel } = await booting
  const [name, ...names] = FUNCTIONS[op]
  // Only questions about a place in the code carry `col`; the others are answered without loading
  // packages.
  if ('col' in args) await loadImports(python, String(args.code))
  try {
    // A null argument, such as the scope of a whole program's flowchart, is passed as undefined,
    // which Python receives as None.
    return JSON.parse(intel[name](...names.map((name) => args[name] ?? undefined)))
  } catch (error) {
    // A Python exception spoils only this answer, and its last 300 characters are kept because the
    // message stands at the end of a traceback.
    if ((error as Error).name !== 'PythonError') throw error
    return { error: String(error).slice(-300) }
  }
}

/** Read line by line, because a program that is being written seldom parses. */
async function loadImports(python: Python, code: string) {
  // Takes the first name after the keyword: `from numpy.linalg import inv` gives `numpy`.
  const names = [...code.matchAll(/^[ \t]*(?:from|import)[ \t]+([a-z]\w*)/gim)].map(([, name]) => name!)
  for (const name of names.filter((name) => !triedImports.has(name))) {
    triedImports.add(name)
    // A download may outlast the client's time limit, 15 seconds by default; each progress message
    // restarts that clock.
    const alive = setInterval(() => post({ type: 'progress', message: `Cargando ${name}…` }), 2000)
    await python
      .loadPackagesFromImports(`import ${name}`, { messageCallback() {}, errorCallback() {} })
      .catch(() => {})
    clearInterval(alive)
  }
}
