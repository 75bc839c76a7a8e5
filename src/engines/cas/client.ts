import type { CasFailure, CasRequest, CasResult } from '../engine.ts'
import type { PythonFiles } from '../python/start.ts'
import { normalizeCasResult } from './records.ts'

export type ToCasWorker =
  { type: 'init'; files: PythonFiles } | { type: 'run'; id: number; request: CasRequest; limitMs: number }

export type FromCasWorker =
  /** `arrived`, while files come from the site, says how much: "6 de 15 MB". */
  | { type: 'progress'; message: string; arrived?: string }
  | { type: 'ready'; info: CasWorkerInfo; files: PythonFiles }
  | { type: 'boot-error'; message: string }
  | { type: 'result'; id: number; json: string }
  /** The request's time ran out; the worker is ready for the next one. */
  | { type: 'interrupted'; id: number }
  /** The worker can answer nothing any more. */
  | { type: 'fatal'; message: string }

/** The versions that a started worker reports. */
export interface CasWorkerInfo {
  python?: string
  sympy?: string
  version?: string
}

/** A submitted request. The promise never rejects. */
export interface CasJob {
  id: number
  promise: Promise<CasResult>
}

export interface CasJobOptions {
  timeoutMs?: number
  /** False while nobody looks at the place of the answer. Such a request gives way to those that somebody waits for. */
  isSeen?: () => boolean
}

export const DEFAULT_TIMEOUT_MS = 20_000

type StatusListener = (status: 'loading' | 'ready' | 'error', message?: string, arrived?: string) => void

interface StartUp {
  promise: Promise<CasWorkerInfo>
  settle(info: CasWorkerInfo | Promise<CasWorkerInfo>): void
  failure: string
}

interface Job {
  id: number
  request: CasRequest
  timeoutMs: number
  isSeen: () => boolean
  answered: boolean
  resolve(result: CasResult): void
}

/**
 * Keeps one worker busy with a queue of requests, one at a time and in order (those first whose answer somebody waits
 * to see), and replaces it when it breaks.
 *
 * A caller whose request is cancelled or runs out of time is answered at that moment. The worker then gets a short grace
 * to come back by itself (most cancelled requests end within it, and a worker interrupts a request whose time is up)
 * before it is ended: a new one costs half a second.
 */
export class CasWorkerClient {
  info: CasWorkerInfo = {}
  /** The limit of the requests that bring none of their own. */
  timeoutMs = DEFAULT_TIMEOUT_MS
  private nextId = 1
  private readonly queue: Job[] = []
  private active: Job | null = null
  private worker: Worker | null = null
  private startUp: StartUp | null = null
  private isReady = false
  /** Of the start-up, or of the request in flight. */
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly createWorker: () => Worker,
    /** What the next worker starts from; each one that starts hands it on. */
    private readonly files: PythonFiles,
    private readonly onStatus: StatusListener,
  ) {}

  /** Resolves when the worker can answer. Shared by everybody until it fails. */
  start(): Promise<CasWorkerInfo> {
    return this.begin(START_FAILED)
  }

  submit(
    request: CasRequest,
    { timeoutMs = this.timeoutMs, isSeen = () => true }: CasJobOptions = {},
  ): CasJob {
    const id = this.nextId++
    const promise = new Promise<CasResult>((resolve) => {
      this.queue.push({ id, request, timeoutMs, isSeen, answered: false, resolve })
    })
    this.start()
    if (this.active && !this.active.answered && !this.active.isSeen()) this.postpone(this.active)
    this.pump()
    return { id, promise }
  }

  call(request: CasRequest, options?: CasJobOptions): Promise<CasResult> {
    return this.submit(request, options).promise
  }

  /** True when the request was still waiting for its answer. */
  cancel(id: number): boolean {
    const index = this.queue.findIndex((job) => job.id === id)
    if (index >= 0) answer(this.queue.splice(index, 1)[0]!, cancelled())
    else if (this.active?.id === id && !this.active.answered) this.abandon(cancelled(), CANCEL_GRACE_MS)
    else return false
    return true
  }

  cancelAll(): void {
    for (const job of this.queue.splice(0)) answer(job, cancelled())
    if (this.active) this.cancel(this.active.id)
  }

  restart(): Promise<CasWorkerInfo> {
    return this.replace(START_FAILED)
  }

  /** Cancels everything and stops the worker; the next request starts a new one. */
  terminate(): void {
    this.cancelAll()
    const before = this.startUp
    this.stop()
    before?.settle(Promise.reject(new Error('El motor CAS se cerró.')))
  }

  get pending(): number {
    return this.queue.length + (this.active && !this.active.answered ? 1 : 0)
  }

  /** `failure` is what the waiting requests are told when the worker does not start. */
  private begin(failure: string): Promise<CasWorkerInfo> {
    if (this.startUp) return this.startUp.promise
    let settle!: StartUp['settle']
    const promise = new Promise<CasWorkerInfo>((resolve) => {
      settle = resolve
    })
    promise.catch(() => {}) // a failure is reported and answers the queue, whether or not somebody waits for the start
    this.startUp = { promise, settle, failure }
    this.onStatus('loading', 'Cargando SymPy…')

    const worker = this.createWorker()
    worker.onmessage = ({ data }: MessageEvent<FromCasWorker | undefined>) => {
      if (worker === this.worker && data) this.receive(data)
    }
    worker.onerror = (event) => {
      event.preventDefault()
      if (worker !== this.worker) return
      if (this.isReady) this.breakDown()
      else this.failStart(event.message || 'El worker de SymPy falló al iniciar.')
    }
    this.worker = worker
    this.limitStart()
    worker.postMessage({ type: 'init', files: this.files } satisfies ToCasWorker)
    return promise
  }

  /** Counts from the last sign of life: on a slow line everything may take minutes. */
  private limitStart(): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(
      () => this.failStart('La carga de SymPy tardó demasiado. Revisa tu conexión.'),
      START_LIMIT_MS,
    )
  }

  private receive(message: FromCasWorker): void {
    if (message.type === 'progress') {
      this.limitStart()
      this.onStatus('loading', message.message, message.arrived)
    } else if (message.type === 'ready') this.succeedStart(message.info, message.files)
    else if (message.type === 'boot-error') this.failStart(message.message || START_FAILED)
    else if (message.type === 'result') this.finish(message.id, () => normalizeCasResult(message.json))
    else if (message.type === 'interrupted') this.finish(message.id, timedOut)
    else if (message.type === 'fatal') this.breakDown(message.message)
  }

  private succeedStart(info: CasWorkerInfo, files: PythonFiles): void {
    clearTimeout(this.timer)
    this.isReady = true
    this.info = info
    Object.assign(this.files, files)
    this.onStatus('ready')
    this.startUp!.settle(info)
    this.pump()
  }

  private failStart(message: string): void {
    const { settle, failure } = this.startUp!
    this.stop()
    this.onStatus('error', message)
    for (const job of this.queue.splice(0)) answer(job, failed(failure))
    settle(Promise.reject(new Error(message)))
  }

  private pump(): void {
    if (!this.worker || !this.isReady || this.active) return
    if (!this.queue.length) return
    const seen = this.queue.findIndex((job) => job.isSeen())
    const job = this.queue.splice(Math.max(seen, 0), 1)[0]!
    this.active = job
    this.timer = setTimeout(() => this.abandon(timedOut(job), INTERRUPT_GRACE_MS), job.timeoutMs)
    const { id, request, timeoutMs: limitMs } = job
    this.worker.postMessage({ type: 'run', id, request, limitMs } satisfies ToCasWorker)
  }

  private finish(id: number, result: (job: Job) => CasResult): void {
    const job = this.active
    if (job?.id !== id) return
    clearTimeout(this.timer)
    this.active = null
    answer(job, result(job))
    this.pump()
  }

  /** The request in flight is asked again later. */
  private postpone(job: Job): void {
    this.queue.push({ ...job })
    job.resolve = () => {}
    this.abandon(cancelled(), CANCEL_GRACE_MS)
  }

  /** Answers the request in flight and replaces the worker unless it comes back by itself. */
  private abandon(result: CasFailure, graceMs: number): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.replace(RESTART_FAILED), graceMs)
    answer(this.active!, result)
  }

  /** The worker is lost. Without work nothing is started, lest one that breaks each time is started for ever. */
  private breakDown(message?: string): void {
    if (this.active) answer(this.active, failed(message || 'El motor CAS falló.'))
    if (this.queue.length) this.replace(RESTART_FAILED)
    else this.stop()
  }

  private replace(failure: string): Promise<CasWorkerInfo> {
    const before = this.startUp
    if (this.active) answer(this.active, cancelled())
    this.stop()
    const next = this.begin(failure)
    before?.settle(next)
    return next
  }

  private stop(): void {
    clearTimeout(this.timer)
    this.worker?.terminate()
    this.worker = null
    this.startUp = null
    this.active = null
    this.isReady = false
  }
}

const START_FAILED = 'No se pudo cargar SymPy.'
const RESTART_FAILED = 'No se pudo reiniciar SymPy.'

const START_LIMIT_MS = 120_000
const CANCEL_GRACE_MS = 250
const INTERRUPT_GRACE_MS = 1000

const failed = (error: string): CasFailure => ({ ok: false, error, steps: [], warnings: [] })

const cancelled = (): CasFailure => ({ ...failed('Cálculo cancelado.'), cancelled: true })

function timedOut({ timeoutMs }: Job): CasFailure {
  const seconds = Math.round(timeoutMs / 1000)
  const error = `Tiempo agotado (${seconds} s). El cálculo es demasiado costoso; prueba a simplificarlo.`
  return { ...failed(error), timeout: true }
}

function answer(job: Job, result: CasResult): void {
  if (job.answered) return
  job.answered = true
  job.resolve(result)
}
