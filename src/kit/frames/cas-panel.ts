import type CasEngine from '../../engines/cas/engine.ts'
import type { CasRunOptions } from '../../engines/cas/engine.ts'
import type { CasRequest, CasResult, Failure } from '../../engines/engine.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { createLatest } from '../latest.ts'
import type { Children } from './controls.ts'
import { tgError, tgFill, tgNote } from './tool-parts.ts'

/** Gives the ready algebra engine: the `cas` of a frame's api. */
export type GetCas = () => Promise<Pick<CasEngine, 'run' | 'submit' | 'cancel'>>

/** Asks the algebra engine. Never rejects: whatever goes wrong is a result with the sentence to show. */
export async function runCas(
  getEngine: () => Promise<Pick<CasEngine, 'run'>>,
  request: CasRequest,
  timeoutMs = 30_000,
): Promise<CasResult> {
  try {
    const result = await (await getEngine()).run(request, { timeoutMs })
    return result.ok ? result : { ...result, error: result.error || 'Error del motor CAS.' }
  } catch (error) {
    const message = error instanceof Error ? error.message : ''
    return { ok: false, error: message || 'No se pudo cargar el CAS.', steps: [], warnings: [] }
  }
}

export interface CasPanel {
  el: HTMLElement
  /** Like `show` and `fail`, it cancels a run that is on its way: that answer belongs to an older input. */
  busy(text?: string): void
  show(...nodes: Children[]): void
  fail(text: string): void
  /**
   * Shows that it is working, and then what `work` gives: the nodes of an answer, or a failure. A newer run takes the
   * place of an older one and cancels its requests, as long as `work` makes them through the getter that it is handed.
   * `work` gives what is to be shown, and does not call the panel itself.
   */
  run(getEngine: GetCas, work: (cas: GetCas) => Promise<Children | Failure>, busyText?: string): Promise<void>
}

/** The place of an exact answer that comes later than the numbers around it. */
export function createCasPanel(): CasPanel {
  const el = h('.tg-cas', { 'aria-live': 'polite' })
  const latest = createLatest()

  function show(...nodes: Children[]) {
    latest.cancel()
    tgFill(el, ...nodes)
  }
  const busy = (text = 'Calculando la forma exacta con SymPy…') =>
    show(h('p.note.busy.for-algebra.tg-note.tg-busy', {}, text))
  const fail = (text: string) => show(tgError(`CAS: ${text}`))

  return {
    el,
    busy,
    show,
    fail,
    run(getEngine, work, busyText) {
      busy(busyText)
      return latest.run(
        (signal) => work(cancellable(getEngine, signal)),
        (answer) => {
          // Nobody's fault, and the numbers around it stand.
          if (isTimeout(answer)) show(tgNote('El cálculo exacto tarda demasiado y se ha detenido.'))
          else if (isFailure(answer)) fail(answer.error)
          else show(answer)
        },
        ({ message }) => fail(message),
      )
    },
  }
}

const isFailure = (answer: Children | Failure): answer is Failure =>
  typeof answer === 'object' && answer !== null && 'ok' in answer

const isTimeout = (answer: Children | Failure) => isFailure(answer) && 'timeout' in answer

const CANCELLED: CasResult = {
  ok: false,
  error: 'Cálculo cancelado.',
  cancelled: true,
  steps: [],
  warnings: [],
}

/** The engine, with everything that is asked through it cancelled by the signal. */
export function cancellable(getEngine: GetCas, signal: AbortSignal): GetCas {
  return async () => {
    const engine = await getEngine()
    const submit: CasEngine['submit'] = (request, options) => {
      // Two runs in one moment, as when Enter ends an edit, send only the requests of the second.
      if (signal.aborted) return { id: 0, promise: Promise.resolve(CANCELLED) }
      const job = engine.submit(request, options)
      const cancel = () => engine.cancel(job.id)
      signal.addEventListener('abort', cancel)
      job.promise.finally(() => signal.removeEventListener('abort', cancel))
      return job
    }
    return askedThrough(engine, submit)
  }
}

/** The engine, with what is asked through it giving way to others while `place` is out of sight. */
export function givingWay(engine: Awaited<ReturnType<GetCas>>, place: Element | undefined) {
  const isSeen = () => !place || place.checkVisibility()
  return askedThrough(engine, (request, options) => engine.submit(request, { isSeen, ...options }))
}

const askedThrough = (engine: Pick<CasEngine, 'cancel'>, submit: CasEngine['submit']) => ({
  submit,
  run: (request: CasRequest, options?: CasRunOptions) => submit(request, options).promise,
  cancel: (id: number) => engine.cancel(id),
})
