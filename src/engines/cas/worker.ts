/// <reference lib="webworker" />
import type { CasRequest } from '../engine.ts'
import { InterruptedDownload, interrupted } from '../python/download.ts'
import { type Python, type PythonFiles, startPython } from '../python/start.ts'
import type { CasWorkerInfo, FromCasWorker, ToCasWorker } from './client.ts'
import packageEntrance from './package.py?raw'

/**
 * Assigned at the very end of start, so a request that comes earlier gets the answer that the
 * engine is not ready.
 */
let python: Python | null = null
/**
 * Shared by repeated 'init' messages and cleared after a failure, so that a later one can try
 * again.
 */
let startUp: Promise<{ info: CasWorkerInfo; files: PythonFiles }> | null = null

/** When the request being answered has used up its time, by `performance.now()`. */
let deadline = Number.POSITIVE_INFINITY

const post = (message: FromCasWorker) => self.postMessage(message)

self.onmessage = ({ data }: MessageEvent<ToCasWorker | undefined>) => {
  if (data?.type === 'init') init(data.files)
  // The answer is computed synchronously, and no other message is handled meanwhile. A
  // cancellation therefore cannot be sent here; the client ends the worker if it does not come
  // back in time.
  if (data?.type === 'run') post(answer(data.id, data.request, data.limitMs))
}

async function init(files: PythonFiles) {
  try {
    startUp ??= start(files)
    post({ type: 'ready', ...(await startUp) })
  } catch (error) {
    startUp = null
    const reason = (error instanceof Error && error.message) || String(error)
    post({ type: 'boot-error', message: `No se pudo cargar SymPy: ${reason}` })
  }
}

async function start(given: PythonFiles) {
  post({ type: 'progress', message: 'Cargando Python…' })
  const started = await startPython(given, (arrived) =>
    post({ type: 'progress', message: `Descargando SymPy, solo esta vez: ${arrived}`, arrived }),
  )
  post({ type: 'progress', message: 'Cargando SymPy…' })
  started.python.runPython(packageEntrance)
  // The picture of the memory holds the package; only during development can the sources be newer than it.
  if (!started.files.picture || import.meta.env.DEV) {
    const { default: sources } = await import('./sources.ts').catch(() => interrupted('sources.js'))
    started.python.globals.get('install')(sources)
  }
  started.python.globals.get('limit_depth')()
  // The runtime only reads and writes element 0, so an object with accessors can take the place of
  // a byte array. The deadline is still infinite here, so the start-up calls below are not
  // interrupted.
  started.python.setInterruptBuffer(interrupts as unknown as Uint8Array)

  post({ type: 'progress', message: 'Preparando el motor…' })
  const ask = started.python.globals.get('answer')
  const { sympy, version } = JSON.parse(ask('{"op":"ping"}'))
  // The result is dropped; the cost of a first derivative is paid before 'ready' is posted.
  ask('{"op":"diff","expr":"sin(x)^2"}')
  python = started.python
  return { info: { python: python.version, sympy, version }, files: started.files }
}

/** The runtime looks at element 0 now and then; 2 interrupts it. An exception can get lost, so it is raised again. */
const interrupts = {
  // With a limit of 20000 set at 1000, reads give 0 until 21000 and then 2. The next interrupt
  // comes 100 ms later if the calculation is still running.
  get 0() {
    if (performance.now() < deadline) return 0
    deadline = performance.now() + 100
    return 2
  },
  // The runtime resets the element after taking the signal; without a setter that assignment would
  // throw in strict code.
  set 0(_value) {},
}

function answer(id: number, request: CasRequest, limitMs: number): FromCasWorker {
  if (!python) {
    return { type: 'result', id, json: '{"ok":false,"error":"El motor CAS aún no está listo."}' }
  }
  try {
    deadline = performance.now() + limitMs
    const json: string | undefined = python.globals.get('answer')(JSON.stringify(request ?? {}))
    // Lifted before recover runs, which would otherwise be interrupted as well.
    deadline = Number.POSITIVE_INFINITY
    if (json) return { type: 'result', id, json }
    python.globals.get('recover')()
    return { type: 'interrupted', id }
  } catch (error) {
    // No Python exception gets here: the runtime itself broke.
    const isOverflow = /call stack|too much recursion/.test(String(error))
    // An empty message leaves the wording to the client, which has a general text for a lost
    // worker.
    const message = error instanceof InterruptedDownload ? `No se pudo cargar SymPy: ${error.message}` : ''
    return { type: 'fatal', message: isOverflow ? 'No conozco un método para calcular esto.' : message }
  }
}
