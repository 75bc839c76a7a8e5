import type { Lockfile, LockfileInfo, PyodideAPI, PyodideConfig } from 'pyodide'
import { download, downloadNow, downloadPieces, interrupted } from './download.ts'
import type { Picture, PictureAnswer, PictureRequest } from './picture.ts'
import { hideAlgebra } from './without-algebra.ts'

export type Python = PyodideAPI

/**
 * What a worker starts Python from. The first one is only told the folder and downloads the rest; what it hands back
 * lets the next worker start at once.
 */
export interface PythonFiles {
  /** Address of the folder that `scripts/prepare-python.mjs` fills. */
  base: string
  manifest?: Manifest
  module?: WebAssembly.Module
  /** A compressed picture of the memory with everything imported; null when it turned out to be unusable. */
  picture?: Blob | null
  /** Python starts without SymPy and all that is made of it. */
  isWithoutAlgebra?: boolean
}

interface Manifest {
  info: LockfileInfo
  /** The packages that are loaded when a program imports them. */
  wheels: Lockfile['packages']
  /** Places in the memory, from and to, where the runtime's own tables stay as they are. */
  unchanged: [from: number, to: number][]
  files: Record<FileRole, { bytes: number; pieces: string[] }>
}

type FileRole =
  'loader.mjs' | 'runtime.mjs' | 'runtime.wasm' | 'stdlib.zip' | 'site.zip' | 'intel.zip' | 'memory.bin'

// Restoring a picture needs private parts of the runtime: hence its exact version in package.json.
type Load = (options: PyodideConfig & { _loadSnapshot?: Uint8Array }) => Promise<Python>
type CreateRuntime = (settings: unknown) => Promise<{
  HEAPU8: Uint8Array
  HEAP32: Int32Array
  __PyRuntime: number
  __PyEM_EMSCRIPTEN_TRAMPOLINE_OFFSET: number
  growMemory(bytes: number): void
  API: { restoreSnapshot(picture: Uint8Array): unknown }
}>

/**
 * Starts Python inside a worker, with SymPy importable: from the picture of the memory or, when that is missing or
 * damaged, in the ordinary way, which takes three times as long. An error's message is a reason in Spanish.
 * `onArrival` hears as long as something arrives, and how much of all has come: "6 de 15 MB".
 */
export async function startPython(
  given: PythonFiles,
  onArrival?: (amount: string) => void,
): Promise<{ python: Python; files: PythonFiles }> {
  const { base } = given
  const manifest: Manifest =
    given.manifest ?? (await download(`${base}manifest.json`, (response) => response.json()))
  const addresses = (role: FileRole) => addressesOf({ base, manifest }, role)
  const script = (role: FileRole) => {
    const [address] = addresses(role) as [string]
    return import(/* @vite-ignore */ address).catch(() => interrupted(address))
  }

  const onData = sumUp(manifest.files['memory.bin'].bytes + manifest.files['runtime.wasm'].bytes, onArrival)
  // The picture has the algebra in it.
  const picture = given.isWithoutAlgebra ? null : given.picture
  const opening = openPicture(picture, addresses('memory.bin'), onData)
  opening.catch(() => {}) // looked at below
  const [{ loadPyodide }, { default: createRuntime }, module] = await Promise.all([
    script('loader.mjs'),
    script('runtime.mjs'),
    given.module ?? downloadPieces(addresses('runtime.wasm'), onData).then(compile),
  ])
  const files: PythonFiles = { ...given, manifest, module, picture: null }
  const load: Load = (options) =>
    withModule(module, () =>
      loadPyodide({
        indexURL: base,
        createPyodideModule: createRuntime,
        lockFileContents: { info: manifest.info, packages: manifest.wheels },
        packageBaseUrl: base,
        env: { PYTHONHASHSEED: '0' }, // the same order of terms in every session
        stdout() {},
        stderr() {},
        ...options,
      }),
    )

  try {
    const python = await restore(load, createRuntime, opening, manifest.unchanged)
    for (const [path, role] of Object.entries(ARCHIVES)) {
      readWhenOpened(python, path, addresses(role), manifest.files[role].bytes)
    }
    return { python, files: { ...files, picture: (await opening).packed } }
  } catch (error) {
    console.warn('The picture of the memory cannot be used; starting Python in the ordinary way.', error)
  }
  const [python, packages] = await Promise.all([
    downloadPieces(addresses('stdlib.zip'), onData).then((library) =>
      load({ stdLibURL: URL.createObjectURL(library) }),
    ),
    downloadPieces(addresses('site.zip'), onData).then((packages) => packages.arrayBuffer()),
  ])
  const site = new Uint8Array(packages)
  if (given.isWithoutAlgebra) hideAlgebra(site)
  python.FS.writeFile(SITE, site)
  python.runPython(`import sys; sys.path.append('${SITE}')`)
  return { python, files }
}

export const addressesOf = ({ base, manifest }: PythonFiles, role: FileRole) =>
  manifest!.files[role].pieces.map((name) => base + name)

/** Writes modules, given by their paths and texts, into a folder that Python looks in first. */
export function addModules(python: Python, folder: string, sources: Record<string, string>): void {
  python.FS.mkdirTree(folder)
  for (const [path, text] of Object.entries(sources)) {
    python.FS.writeFile(`${folder}/${path.slice(path.lastIndexOf('/') + 1)}`, text)
  }
  python.runPython(`import sys; sys.path.insert(0, '${folder}')`)
}

const SITE = '/lib/site.zip'
const ARCHIVES = { '/lib/python314.zip': 'stdlib.zip', [SITE]: 'site.zip' } as const

/** Tells four times a second how much has come: a start from files at hand is over by then. */
function sumUp(total: number, onArrival?: (amount: string) => void): (bytes: number) => void {
  const megabytes = (bytes: number) => Math.round(bytes / 1e6)
  let [arrived, told] = [0, performance.now()]
  return (bytes) => {
    arrived += bytes
    if (performance.now() - told < 250) return
    told = performance.now()
    onArrival?.(`${megabytes(Math.min(arrived, total))} de ${megabytes(total)} MB`)
  }
}

function openPicture(
  kept: Blob | null | undefined,
  urls: string[],
  onData: (bytes: number) => void,
): Promise<Picture> {
  if (kept === null) return Promise.reject(new Error('It was unusable before.'))
  const worker = new Worker(new URL('./picture.ts', import.meta.url), { type: 'module' })
  const opened = new Promise<Picture>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<PictureAnswer>) =>
      typeof data === 'number' ? onData(data) : resolve(data)
    worker.onerror = (event) => {
      event.preventDefault()
      reject(new Error(event.message))
    }
  })
  worker.postMessage({ urls, kept } satisfies PictureRequest)
  return opened.finally(() => worker.terminate())
}

/** Starts the runtime as it was when the picture was taken; it is created while the picture is still being unpacked. */
async function restore(
  load: Load,
  createRuntime: CreateRuntime,
  opening: Promise<Picture>,
  unchanged: Manifest['unchanged'],
) {
  const python = await load({
    stdLibURL: UNREAD,
    _loadSnapshot: new Uint8Array(0), // a stand-in for the one below
    createPyodideModule: (async (settings: unknown) => {
      const runtime = await createRuntime(settings)
      const { bytes, parts } = await opening
      const [[, first], ...others] = parts as [Picture['parts'][0], ...Picture['parts']]
      const head = new Uint32Array(first.buffer)[1]! // the memory begins behind a head of this many bytes
      // One word is this browser's, not the picture's: how Python calls C. With Node's way it cannot be suspended.
      const word =
        (runtime.__PyRuntime + runtime.HEAP32[runtime.__PyEM_EMSCRIPTEN_TRAMPOLINE_OFFSET / 4]!) / 4
      const trampoline = runtime.HEAP32[word]!
      const tables = unchanged.map(([from, to]) => [runtime.HEAPU8.slice(from, to), from] as const)
      runtime.growMemory(bytes - head)
      runtime.HEAPU8.set(first.subarray(head))
      for (const [at, part] of others) runtime.HEAPU8.set(part, at - head)
      for (const [table, at] of tables) runtime.HEAPU8.set(table, at)
      runtime.HEAP32[word] = trampoline
      const { restoreSnapshot } = runtime.API
      runtime.API.restoreSnapshot = () => restoreSnapshot(first.slice(0, head))
      return runtime
    }) as unknown as PyodideConfig['createPyodideModule'],
  })
  python.runPython('import random; random.seed()') // else every start draws the same numbers
  return python
}

/**
 * A file that is fetched when something in it is imported late. Python reads files synchronously.
 * A failed download is fatal on purpose: as a Python exception it would be taken for a method that does not apply.
 */
function readWhenOpened({ FS }: Python, path: string, urls: string[], bytes: number) {
  FS.writeFile(path, '')
  const { node } = FS.lookupPath(path, {})
  node.usedBytes = bytes
  Object.defineProperty(node, 'contents', {
    configurable: true,
    get() {
      try {
        const contents = downloadNow(urls, bytes)
        Object.defineProperty(node, 'contents', { value: contents, writable: true })
        return contents
      } catch (error) {
        // The runtime ends here and would log a crash, though mostly its worker was just cancelled.
        console.error = console.warn
        throw error
      }
    },
  })
}

function compile(packed: Blob): Promise<WebAssembly.Module> {
  const code = packed.stream().pipeThrough(new DecompressionStream('gzip'))
  return WebAssembly.compileStreaming(new Response(code, { headers: { 'Content-Type': 'application/wasm' } }))
}

const UNREAD = 'data:,unread'

/** Runs `start` while the runtime's request for its WebAssembly file is answered with the compiled module. */
async function withModule<T>(module: WebAssembly.Module, start: () => Promise<T>): Promise<T> {
  const { fetch } = self
  const { instantiateStreaming } = WebAssembly
  self.fetch = (input, init) =>
    input.toString() === UNREAD || input.toString().endsWith('/pyodide.asm.wasm')
      ? Promise.resolve(new Response(''))
      : fetch(input, init)
  WebAssembly.instantiateStreaming = async (_source, imports) => ({
    module,
    instance: await WebAssembly.instantiate(module, imports),
  })
  try {
    return await start()
  } finally {
    Object.assign(self, { fetch })
    Object.assign(WebAssembly, { instantiateStreaming })
  }
}
