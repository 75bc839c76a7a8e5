/*
 * Turns calls such as diff or solve into plain request records and hands them to one client, which
 * queues them for a worker. The named operations go through run and then submit, where empty
 * fields are dropped and the options are laid over the rest. init waits for the first start, but a
 * request submitted earlier simply queues and starts the worker itself. Failures, cancellations
 * and used-up time come back as results with ok false.
 */
import { type CasDefinition, type CasRequest, type CasResult, EngineBase } from '../engine.ts'
import { pythonFiles } from '../python/files.ts'
import { type CasJob, type CasJobOptions, CasWorkerClient, type CasWorkerInfo } from './client.ts'
import { buildCasRequest } from './records.ts'

export { DEFAULT_TIMEOUT_MS } from './client.ts'

/** What holds for a request besides its own fields. */
export interface CasRunOptions extends CasJobOptions {
  defs?: CasDefinition[]
  /** Absent for radians. */
  angle?: CasRequest['angle']
  mode?: CasRequest['mode']
}

/** Symbolic mathematics, answered by SymPy in a worker. No promise of a result ever rejects. */
export default class CasEngine extends EngineBase {
  override readonly id = 'cas'
  info: CasWorkerInfo = {}

  /**
   * Set by whoever loads the engine, before `init`. During the first start only `loading` is reported, with texts of its
   * progress: how `init` settles says the rest. Later the engine reports every change, as when it replaces its worker.
   */
  onStatus?: (status: 'idle' | 'loading' | 'ready' | 'error', message?: string, arrived?: string) => void

  /**
   * Turns true once init has succeeded. If the first start fails it stays false, and the rejection
   * of init carries the error.
   */
  private started = false
  private readonly client = new CasWorkerClient(
    () => new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' }),
    pythonFiles,
    (status, ...details) => {
      // The client reports 'ready' before it settles the start, so init has not resumed yet and
      // the first 'ready' is held back here.
      if (this.started || status === 'loading') this.onStatus?.(status, ...details)
    },
  )

  override async init(): Promise<void> {
    // Calls made while a worker lives share one start. If the worker is replaced during loading,
    // the old promise follows the new start, so init waits for the replacement.
    this.info = await this.client.start()
    this.started = true
  }

  /** The request's empty fields are dropped; the options replace its own. */
  submit({ op, ...fields }: CasRequest, { defs, angle, mode, ...options }: CasRunOptions = {}): CasJob {
    const request = buildCasRequest(op, fields)
    // An empty list counts as absent, so definitions that the request itself brings stay in force.
    if (defs?.length) request.defs = defs
    if (angle) request.angle = angle
    if (mode) request.mode = mode
    // What remains in options is the time limit and isSeen; the client fills in its defaults for
    // those left undefined.
    return this.client.submit(request, options)
  }

  run(request: CasRequest, options?: CasRunOptions): Promise<CasResult> {
    return this.submit(request, options).promise
  }

  cancel(id: number): boolean {
    return this.client.cancel(id)
  }
  cancelAll(): void {
    this.client.cancelAll()
  }
  /**
   * The request in flight is answered as cancelled, while the queued ones stay and run on the new
   * worker.
   */
  restart(): Promise<CasWorkerInfo> {
    return this.client.restart()
  }

  /** The limit of the requests that bring none of their own; at least a second. */
  setTimeoutMs(ms: number): void {
    // NaN falls to 0 and so to 1000, and 2500.7 becomes 2500. The upper bound is the longest delay
    // a timer takes; a larger one would fire at once.
    this.client.timeoutMs = Math.min(Math.max(1000, Math.trunc(ms) || 0), 2 ** 31 - 1)
  }

  override evaluate(expr: string, options: CasRunOptions = {}): Promise<CasResult> {
    return this.run({ op: 'evaluate', expr }, options)
  }
  override simplify(expr: string): Promise<CasResult> {
    return this.run({ op: 'simplify', expr })
  }
  override expand(expr: string): Promise<CasResult> {
    return this.run({ op: 'expand', expr })
  }
  override factor(expr: string): Promise<CasResult> {
    return this.run({ op: 'factor', expr })
  }
  nsimplify(expr: string): Promise<CasResult> {
    return this.run({ op: 'nsimplify', expr })
  }
  override solve(expr: string, variable?: string): Promise<CasResult> {
    return this.run({ op: 'solve', expr, var: variable })
  }
  override diff(expr: string, variable?: string, order = 1): Promise<CasResult> {
    return this.run({ op: 'diff', expr, var: variable, order })
  }
  override integrate(expr: string, variable?: string, lower?: string, upper?: string): Promise<CasResult> {
    // Bounds left undefined vanish from the request in submit, so the same operation serves with
    // and without them.
    return this.run({ op: 'integrate', expr, var: variable, lower, upper })
  }
  override limit(
    expr: string,
    variable?: string,
    point?: string,
    dir?: CasRequest['dir'],
  ): Promise<CasResult> {
    return this.run({ op: 'limit', expr, var: variable, point, dir })
  }
  override series(expr: string, variable?: string, point?: string, order?: number): Promise<CasResult> {
    return this.run({ op: 'series', expr, var: variable, point, order })
  }
  override dsolve(expr: string, ics?: string): Promise<CasResult> {
    return this.run({ op: 'dsolve', expr, ics })
  }
  override transform(kind: string, expr: string, variable?: string): Promise<CasResult> {
    return this.run({ op: 'transform', kind, expr, var: variable })
  }
  apart(expr: string, variable?: string): Promise<CasResult> {
    return this.run({ op: 'apart', expr, var: variable })
  }
  matrix(sub: string, expr: string): Promise<CasResult> {
    return this.run({ op: 'matrix', sub, expr })
  }
  summation(expr: string, variable?: string, lower?: string, upper?: string): Promise<CasResult> {
    return this.run({ op: 'summation', expr, var: variable, lower, upper })
  }
  product(expr: string, variable?: string, lower?: string, upper?: string): Promise<CasResult> {
    return this.run({ op: 'product', expr, var: variable, lower, upper })
  }
  gcd(expr: string): Promise<CasResult> {
    return this.run({ op: 'gcd', expr })
  }
  lcm(expr: string): Promise<CasResult> {
    return this.run({ op: 'lcm', expr })
  }
  isprime(number: string | number): Promise<CasResult> {
    // A number above 2^53 may have lost digits before it gets here, and from 1e21 on String writes
    // an exponent; large integers should come as strings.
    return this.run({ op: 'isprime', expr: String(number) })
  }
  factorint(number: string | number): Promise<CasResult> {
    return this.run({ op: 'factorint', expr: String(number) })
  }
}
