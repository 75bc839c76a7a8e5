/*
 * Starts a Python worker, hands it one program at a time and turns its messages into calls of the
 * run's handlers and a single result. start() makes a booting worker the current one, run() waits
 * for it, and receive() passes on what it posts until 'done'. Stopping a run or an internal
 * failure ends that worker and puts the spare, or a fresh one, in its place. The files that
 * earlier runs wrote are kept on this side, so that a new worker can be given them.
 */
import type { PythonFiles } from '../../../engines/python/start.ts'
import type { WrittenFiles } from './written-files.ts'

export type ToRunner =
  | { type: 'init'; files: PythonFiles }
  | { type: 'run'; id: number; code: string; inputs: string[]; written?: WrittenFiles | undefined }
  | { type: 'reply'; rid: number; value: unknown }

export type FromRunner =
  | { type: 'progress' | 'boot-error' | 'loading'; message: string }
  | { type: 'ready'; info: RunnerInfo; files: PythonFiles }
  | { type: 'stdout' | 'stderr'; text: string }
  | { type: 'event'; kind: string; payload: Payload }
  | { type: 'request'; rid: number; kind: string; payload: Payload }
  | { type: 'done'; id: number; result: PythonRunResult; written: WrittenFiles }

type Payload = { exprs?: string[]; expr?: string; prompt?: string }

export interface RunnerInfo {
  /** Whether a program can wait for an answer from the page. */
  canSuspend: boolean
}

export interface PythonRunResult {
  ok: boolean
  ms?: number
  stopped?: boolean
  /** The runtime itself failed, and can run nothing more. */
  broken?: boolean
  error?: RunError
}

/** Its position, where it has one, counts lines and characters from 1. */
export interface RunError {
  type?: string
  title: string
  message: string
  traceback: string
  line?: number | null
  col?: number | null
  endLine?: number | null
  endCol?: number | null
}

export interface RunHandlers {
  stdout(text: string): void
  stderr(text: string): void
  loading(message: string): void
  event(kind: string, payload: Payload): void
  request(kind: string, payload: Payload): unknown
}

export type RunnerStatus = 'idle' | 'loading' | 'ready' | 'running' | 'error'

interface Options {
  createWorker(): Worker
  files: PythonFiles
  onStatus(status: RunnerStatus, message?: string): void
  bootTimeoutMs?: number
}

interface Boot {
  worker: Worker
  ready: Promise<RunnerInfo>
  end(reason: string): void
}

/** A run that lasts this long may well be stopped. */
const SPARE_AFTER_MS = 500

/**
 * Runs one program at a time in a worker. The only sure way to stop one is to end its worker; while a run goes on, a
 * spare is started to take over.
 */
export class PythonRunner {
  private current?: Boot
  private spare?: Boot
  private started?: Promise<RunnerInfo>
  /**
   * Set from the call of run() until finish(), so also while Python still loads; a second run is
   * refused during that time.
   */
  private active?: { id: number; handlers: RunHandlers; resolve(result: PythonRunResult): void }
  /** What the programs that have ended had written by then, and the worker that has it. */
  private written?: { by: Worker; files: WrittenFiles }
  private spareTimer?: ReturnType<typeof setTimeout>
  private lastId = 0

  constructor(private readonly options: Options) {}

  get running(): boolean {
    return Boolean(this.active)
  }

  /** The same promise until the worker is dropped. */
  start(): Promise<RunnerInfo> {
    if (this.started) return this.started
    // A spare is taken with its boot under way or even complete, so its promise may settle at
    // once.
    const boot = this.spare ?? this.boot()
    this.current = boot
    this.spare = undefined
    this.options.onStatus('loading', 'Cargando Python…')
    this.started = boot.ready
    // A boot that was dropped meanwhile must not touch the status or a newer run, hence the check
    // of `current` in both branches.
    boot.ready.then(
      () => this.current === boot && this.options.onStatus('ready'),
      (error) => {
        if (this.current !== boot) return
        // This clears `started`, so that the next start() boots again instead of returning the
        // rejected promise.
        this.drop()
        this.finish(failure('Python no disponible', error.message))
        this.options.onStatus('error', error.message)
      },
    )
    return this.started
  }

  /** Never rejects. */
  run(code: string, { inputs = [] }: { inputs?: string[] }, handlers: RunHandlers): Promise<PythonRunResult> {
    if (this.active) return Promise.resolve(failure('Ocupado', 'Ya hay un programa en ejecución.'))
    const id = ++this.lastId
    return new Promise((resolve) => {
      this.active = { id, handlers, resolve }
      const send = () => {
        // The run may have been stopped while Python loaded, and another one begun; the id tells
        // them apart.
        if (this.active?.id !== id) return
        this.options.onStatus('running')
        // The worker that reported these files still has them, so they are sent along only when
        // another has taken its place.
        const isKnown = this.written?.by === this.current?.worker
        this.post({ type: 'run', id, code, inputs, written: isKnown ? undefined : this.written?.files })
        // finish() clears this timer: a run of 200 ms starts no spare, one of 600 ms does, unless
        // one is there already.
        this.spareTimer = setTimeout(() => {
          this.spare ??= this.boot()
        }, SPARE_AFTER_MS)
      }
      // A failed boot needs nothing here: the handler in start() has finished the run with the
      // error.
      this.start().then(send, () => {})
    })
  }

  stop(): void {
    this.replace({ ok: false, stopped: true })
  }

  /**
   * Unlike stop(), this leaves no worker behind, neither the current one nor the spare.
   */
  terminate(): void {
    this.finish({ ok: false, stopped: true })
    this.drop()
    this.spare?.end(ENDED)
    this.spare = undefined
  }

  private boot(): Boot {
    const { createWorker, files, bootTimeoutMs = 180_000 } = this.options
    const worker = createWorker()
    // Assigned inside the promise's executor, which runs synchronously, so it is set by the time
    // boot() returns.
    let end!: Boot['end']
    const ready = new Promise<RunnerInfo>((resolve, reject) => {
      let timer: ReturnType<typeof setTimeout>
      /** Counts from the last sign of life: on a slow line everything may take minutes. */
      const limit = () => {
        clearTimeout(timer)
        timer = setTimeout(
          () => end('La carga de Python tardó demasiado. Revisa tu conexión.'),
          bootTimeoutMs,
        )
      }
      limit()
      let isReady = false
      end = (reason) => {
        clearTimeout(timer)
        worker.terminate()
        // A spare that fails by itself is forgotten, so that start() does not pick up its rejected
        // promise.
        if (this.spare?.worker === worker) this.spare = undefined
        // Once the worker is ready the promise is settled and this does nothing; ending it then
        // just terminates the worker.
        reject(new Error(reason))
      }
      worker.onmessage = ({ data }: MessageEvent<FromRunner>) => {
        // With the default of 180 s, a boot that reports after 170 s has until 350 s.
        if (data.type === 'progress' && !isReady) limit()
        if (data.type === 'boot-error') end(data.message)
        else if (data.type === 'ready' && !isReady) {
          isReady = true
          clearTimeout(timer)
          // Written into the object that later boots pass on, so that a spare or a replacement is
          // given the files reported here.
          Object.assign(files, data.files)
          resolve(data.info)
        } else if (this.current?.worker === worker) this.receive(data)
      }
      worker.onerror = (event) => {
        event.preventDefault()
        // A ready current worker is replaced and its run gets the failure. One that is still
        // booting, or a spare, is ended.
        if (isReady && this.current?.worker === worker) this.replace(failure('Fallo interno', event.message))
        else end(event.message || 'El worker de Python falló al iniciar.')
      }
    })
    ready.catch(() => {}) // nobody waits for a spare
    worker.postMessage({ type: 'init', files } satisfies ToRunner)
    return { worker, ready, end }
  }

  private async receive(message: FromRunner): Promise<void> {
    const { active } = this
    if (message.type === 'progress') this.options.onStatus('loading', message.message)
    if (!active) return
    const { handlers } = active
    if (message.type === 'stdout' || message.type === 'stderr') handlers[message.type](message.text)
    else if (message.type === 'loading') handlers.loading(message.message)
    else if (message.type === 'event') handlers.event(message.kind, message.payload)
    else if (message.type === 'request') {
      // The async wrapper turns a handler that throws at once into a rejection as well. Both are
      // answered with null, so that the program does not wait for a reply that never comes.
      const ask = async () => handlers.request(message.kind, message.payload)
      const value = await ask().catch(() => null)
      // During the wait the run may have ended and its worker been replaced; the answer would then
      // reach a program that never asked.
      if (this.active === active) this.post({ type: 'reply', rid: message.rid, value: value ?? null })
    } else if (message.type === 'done' && message.id === active.id) {
      // A broken run leaves `written` as it was, so the next worker gets the files of the last run
      // that ended soundly.
      if (message.result.broken) return this.replace(message.result)
      this.written = { by: this.current!.worker, files: message.written }
      this.finish(message.result)
      this.options.onStatus('ready')
    }
  }

  private post(message: ToRunner): void {
    this.current?.worker.postMessage(message)
  }

  private finish(result: PythonRunResult): void {
    clearTimeout(this.spareTimer)
    this.active?.resolve(result)
    this.active = undefined
  }

  private replace(result: PythonRunResult): void {
    this.finish(result)
    this.drop()
    // This must follow drop(): while `started` is set, start() would return the old promise and
    // boot nothing.
    this.start()
  }

  private drop(): void {
    this.current?.end(ENDED)
    this.current = this.started = undefined
  }
}

const ENDED = 'Python se cerró.'

const failure = (title: string, message: string): PythonRunResult => ({
  ok: false,
  error: { title, message, traceback: '' },
})
