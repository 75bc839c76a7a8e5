/// <reference lib="webworker" />
import { addModules, type Python, type PythonFiles, startPython } from '../../../engines/python/start.ts'
import { OutputBatcher } from './batcher.ts'
import type { FromRunner, PythonRunResult, ToRunner } from './client.ts'
import { readWrittenFiles, writeFilesAgain } from './written-files.ts'

/**
 * The Python modules are bundled as text, except intel.py and flow.py, and boot() installs them.
 */
const sources = import.meta.glob<string>(['../../../python/program/*.py', '!**/{intel,flow}.py'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

const post = (message: FromRunner) => self.postMessage(message)
const output = new OutputBatcher((type, text) => post({ type, text }))
/**
 * Requests that the page has yet to answer, by `rid`. Each resolver takes JSON text and is deleted
 * once it has been called.
 */
const waiting = new Map<number, (json: string) => void>()
let lastRequest = 0
let booting: ReturnType<typeof boot> | undefined
let booted: Awaited<typeof booting>

self.onmessage = async ({ data }: MessageEvent<ToRunner>) => {
  if (data.type === 'init') init(data.files)
  else if (data.type === 'reply') {
    // A missing value becomes null, because JSON.stringify(undefined) gives no text at all.
    waiting.get(data.rid)?.(JSON.stringify(data.value ?? null))
    waiting.delete(data.rid)
  } else {
    // This comes before the run, so that the program finds what earlier ones wrote in another
    // worker.
    if (booted && data.written) writeFilesAgain(booted.python, data.written)
    const result = await run(data.code, data.inputs)
    // A broken runtime is not asked for its files, since reading them goes through it; an empty
    // record is sent instead.
    post({
      type: 'done',
      id: data.id,
      result,
      written: !booted || result.broken ? {} : readWrittenFiles(booted.python),
    })
  }
}

async function init(files: PythonFiles) {
  try {
    // A second 'init' waits for the same boot. After a failure `booting` is cleared, so that a
    // later one can try again.
    booting ??= boot(files)
    booted = await booting
    post({ type: 'ready', info: { canSuspend: booted.canSuspend }, files: booted.files })
  } catch (error) {
    booting = undefined
    post({ type: 'boot-error', message: `No se pudo cargar Python: ${(error as Error).message}` })
  }
}

async function boot(given: PythonFiles) {
  const { python, files } = await startPython(given, (arrived) =>
    post({ type: 'progress', message: `Descargando Python: ${arrived}` }),
  )
  post({ type: 'progress', message: 'Preparando Python…' })
  addModules(python, '/tavelo_program', sources)
  const host = python.pyimport('tv_host')
  host.bridge = PythonHostBridge
  const program = python.pyimport('tv_program')
  if (given.isWithoutAlgebra) program.refuse_algebra()
  connectOutput(python)
  // Python can only be suspended inside a call that promises; where the browser cannot, that call fails.
  const canSuspend: boolean = await host.can_wait.callPromising().catch(() => false)
  withdrawStorage()
  return { python, files, program, canSuspend }
}

/** What the module `tv_host` reaches the page through. */
const PythonHostBridge = {
  tell(message: string) {
    // Held output is posted before the message, here and in the two methods below, so that the
    // page receives both in the order in which the program made them.
    output.flush()
    post({ type: 'loading', message })
  },
  emit(kind: string, json: string) {
    output.flush()
    post({ type: 'event', kind, payload: JSON.parse(json) })
  },
  request(kind: string, json: string) {
    output.flush()
    post({ type: 'request', rid: ++lastRequest, kind, payload: JSON.parse(json) })
    // The executor runs synchronously, so `lastRequest` is still the id just posted. The reply can
    // only arrive in a later event, when the resolver is already stored.
    return new Promise((resolve) => waiting.set(lastRequest, resolve))
  },
}

function connectOutput(python: Python) {
  const writer = (stream: 'stdout' | 'stderr') => {
    // Each stream has its own decoder, which keeps the bytes of an unfinished character for the
    // next write. An `é` cut into C3 and A9 gives an empty text first and then `é`; a shared
    // decoder would mix the two streams' bytes.
    const decoder = new TextDecoder()
    return {
      isatty: false,
      write(bytes: Uint8Array) {
        output.push(stream, decoder.decode(bytes, { stream: true }))
        // All bytes count as taken, also those that the decoder still holds back.
        return bytes.length
      },
    }
  }
  python.setStdout(writer('stdout'))
  python.setStderr(writer('stderr'))
  // Since `isatty` is false, Python would gather its text in blocks; this way each finished line
  // is handed on.
  python.runPython('sys.stdout.reconfigure(line_buffering=True)')
  // No timer fires while Python computes, but it keeps looking here for an interruption.
  const neverInterrupting = {
    // Each reading is used to post output that is due. The 0 means that no interruption is asked
    // for, so the program goes on.
    get 0() {
      output.flushIfDue()
      return 0
    },
    // Without a setter, an assignment from strict code would throw.
    set 0(_value) {},
  }
  python.setInterruptBuffer(neverInterrupting as unknown as Uint8Array)
}

/** A program reaches this scope through `js`, and could overwrite the offline copy: by itself, or in a worker of its own. */
function withdrawStorage() {
  // Some of these names sit on the scope itself and others on its prototypes, so the whole chain
  // is walked. Reflect.deleteProperty returns false where a deletion is refused, while `delete`
  // would throw here.
  for (let scope = self; scope; scope = Object.getPrototypeOf(scope)) {
    for (const name of ['caches', 'indexedDB', 'Worker']) Reflect.deleteProperty(scope, name)
  }
}

async function run(code: string, inputs: string[] = []): Promise<PythonRunResult> {
  if (!booted) {
    return {
      ok: false,
      error: { title: 'Motor no listo', message: 'Python aún se está cargando.', traceback: '' },
    }
  }
  const { python, program, canSuspend } = booted
  output.reset()
  // Problems with packages are posted as stderr and do not reject, so the program runs in any
  // case.
  await loadImports(python, code)
  // While the program sleeps or waits for an answer, Python does not look at the interrupt buffer,
  // but timers do fire.
  const whileAsleep = setInterval(() => output.flushIfDue(), 50)
  try {
    program.set_inputs(JSON.stringify(inputs))
    return JSON.parse(
      canSuspend ? await Promise.race([program.run.callPromising(code), breakdown]) : program.run(code),
    )
  } catch (error) {
    // Whatever is thrown here counts as a failure of the runtime: `broken` makes the page replace
    // this worker.
    const text = String(error)
    return {
      ok: false,
      broken: true,
      error: {
        type: 'Error',
        title: 'Fallo interno',
        message: /call stack|too much recursion/.test(text) ? TOO_DEEP : text.slice(-400),
        traceback: text.slice(-1200),
      },
    }
  } finally {
    clearInterval(whileAsleep)
    // The rest of the output must leave before the caller posts 'done', after which the page no
    // longer has a run to give it to.
    output.flush()
  }
}

const TOO_DEEP =
  'Hay más llamadas anidadas de las que admite el navegador: usa un bucle en vez de la recursión.'

/** When the runtime breaks under a call that promises, that call never ends. */
const breakdown = new Promise((_, reject) => {
  // Only a reason marked `pyodide_fatal_error` ends the run; other unhandled rejections leave it
  // going.
  self.onunhandledrejection = ({ reason }) => reason?.pyodide_fatal_error && reject(reason)
  self.addEventListener('error', (event) => {
    if (!event.error?.pyodide_fatal_error) return
    event.preventDefault()
    reject(event.error)
  })
})

async function loadImports(python: Python, code: string) {
  const fail = (reason: unknown) =>
    post({ type: 'stderr', text: `No se pudieron cargar los paquetes: ${reason}\n` })
  await python
    .loadPackagesFromImports(code, {
      // Messages that begin otherwise are left out; `Loading numpy` becomes `Cargando numpy`.
      messageCallback(text) {
        if (text.startsWith('Loading'))
          post({ type: 'loading', message: text.replace('Loading', 'Cargando') })
      },
      errorCallback: fail,
    })
    .catch((error) => error.name === 'PythonError' || fail(error.message)) // the run tells what is wrong with the text
}
