import type { PythonFiles } from '../../../engines/python/start.ts'
import type { FlowFailure, FlowGraph } from '../../../kit/flowchart/graph.ts'

/** A place in a program: its line counts from 1, its column from 0, in characters. */
export type Place = { code: string; line: number; col: number }

/** Lines and columns count from 1. */
interface PyDiagnostic {
  line: number
  col: number
  endLine: number | null
  endCol: number | null
  message: string
  severity: 'error' | 'warning'
}

export interface Signature {
  label: string
  /** Where each parameter stands in the label. */
  params: [start: number, end: number][]
  index: number | null
  doc: string
}

/** What each operation is given, and what it answers. */
interface Operations {
  complete: [Place, { i: number; name: string; type: string; module: string }[]]
  resolve: [{ i: number }, { detail: string; doc: string }]
  signatures: [Place, Signature[]]
  hover: [Place, { header: string; type: string; doc: string; module: string }]
  diagnose: [{ code: string }, PyDiagnostic[]]
  flow: [{ code: string; scope: string | null }, FlowGraph | FlowFailure]
}

export type Operation = keyof Operations

export interface IntelInfo {
  jedi: string | null
  pyflakes: boolean
}

export type ToIntel =
  | { type: 'init'; files: PythonFiles }
  | { type: 'req'; id: number; op: Operation; args: Record<string, unknown> }

export type FromIntel =
  | { type: 'progress' | 'boot-error'; message: string }
  | { type: 'ready'; info: IntelInfo; files: PythonFiles }
  | { type: 'res'; id: number; result: unknown }

interface Options {
  createWorker(): Worker
  files: PythonFiles
  onStatus(status: 'loading' | 'ready' | 'error', message?: string, info?: IntelInfo): void
  timeoutMs?: number
}

interface Question {
  id: number
  op: Operation
  args: Record<string, unknown>
  resolve(result: unknown): void
}

/**
 * Asks the code-intelligence worker one question at a time. Of those that wait, only the newest of each kind is kept:
 * quick typing would otherwise build a queue of questions about texts that are gone.
 */
export class JediClient {
  private worker?: Worker
  private started?: { promise: Promise<IntelInfo>; reject(error: Error): void }
  private isReady = false
  private readonly waiting = new Map<Operation, Question>()
  private asked?: Question
  private timer?: ReturnType<typeof setTimeout>
  private lastId = 0

  constructor(private readonly options: Options) {}

  /** The same promise until the worker is dropped. */
  start(): Promise<IntelInfo> {
    if (this.started) return this.started.promise
    const { createWorker, files, onStatus } = this.options
    onStatus('loading', 'Cargando Jedi…')
    const worker = createWorker()
    this.worker = worker
    let reject!: (error: Error) => void
    const promise = new Promise<IntelInfo>((resolve, refuse) => {
      reject = refuse
      worker.onmessage = ({ data }: MessageEvent<FromIntel>) => {
        if (worker !== this.worker) return
        if (data.type === 'ready') {
          Object.assign(files, data.files)
          this.isReady = true
          onStatus('ready', undefined, data.info)
          resolve(data.info)
          this.askNext()
        } else if (data.type === 'res') this.receive(data.id, data.result)
        else if (data.type === 'boot-error') this.fail(data.message)
        else if (this.asked) this.restartClock()
      }
    })
    promise.catch(() => {}) // told through onStatus
    this.started = { promise, reject }
    worker.onerror = (event) => {
      event.preventDefault()
      if (worker === this.worker) this.fail(event.message || 'El worker de Jedi falló.')
    }
    worker.postMessage({ type: 'init', files } satisfies ToIntel)
    return promise
  }

  /** Null when there is no answer: it failed, took too long, or a newer question took its place. */
  request<Op extends Operation>(op: Op, args: Operations[Op][0]): Promise<Operations[Op][1] | null> {
    return new Promise<unknown>((resolve) => {
      this.waiting.get(op)?.resolve(null)
      this.waiting.set(op, { id: ++this.lastId, op, args, resolve })
      this.start()
      this.askNext()
    }) as Promise<Operations[Op][1] | null>
  }

  /** The next request starts a new worker. */
  terminate(): void {
    clearTimeout(this.timer)
    this.worker?.terminate()
    this.started?.reject(new Error('Jedi no disponible'))
    for (const question of [this.asked, ...this.waiting.values()]) question?.resolve(null)
    this.waiting.clear()
    this.worker = this.started = this.asked = undefined
    this.isReady = false
  }

  private askNext(): void {
    const [next] = this.waiting.values()
    if (!next || this.asked || !this.isReady) return
    const { id, op, args } = next
    this.waiting.delete(op)
    this.asked = next
    this.restartClock()
    this.worker!.postMessage({ type: 'req', id, op, args } satisfies ToIntel)
  }

  private receive(id: number, result: unknown): void {
    if (this.asked?.id !== id) return
    clearTimeout(this.timer)
    // Only a flowchart has a failure to show.
    const isFailure = this.asked.op !== 'flow' && 'error' in Object(result)
    this.asked.resolve(isFailure ? null : result)
    this.asked = undefined
    this.askNext()
  }

  private restartClock(): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.fail('Jedi tardó demasiado.'), this.options.timeoutMs ?? 15_000)
  }

  private fail(message: string): void {
    this.terminate()
    this.options.onStatus('error', message)
  }
}
