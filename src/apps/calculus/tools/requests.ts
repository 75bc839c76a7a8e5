import type { CasRequest, CasSuccess } from '../../../engines/engine.ts'
import type { GetCas } from '../../../kit/frames/tool-frame.ts'

/** The engine's answer; a failure throws the sentence to show. Texts must be the engine's own: see `reading.ts`. */
export async function runCasOp(getCas: GetCas, request: CasRequest): Promise<CasSuccess> {
  const engine = await getCas().catch((error: Error) => {
    throw new Error(`No se pudo usar el CAS: ${error.message}`)
  })
  const answer = await engine.run(request)
  if (!answer.ok) throw new Error(answer.error || 'Error desconocido.')
  return answer
}

/** The answer of one of the engine's calculus tools. */
export const runCalcLab = (getCas: GetCas, fields: { sub: string } & Record<string, unknown>) =>
  runCasOp(getCas, { op: 'calc_lab', ...fields })

/**
 * Lets one piece of work run at a time. Of those that are asked for meanwhile only the last is kept, and only the
 * last one asked for is told how it ended: an answer belongs to the input that stands in the fields.
 */
export function createTurns<Result>(show: (result: Result) => void, fail: (error: Error) => void) {
  let wanted: (() => Promise<Result>) | undefined
  let isRunning = false

  async function runWanted() {
    isRunning = true
    // Enter both ends an edit and computes: two wishes in one moment are one.
    await Promise.resolve()
    while (wanted) {
      const work = wanted
      try {
        const result = await work()
        if (wanted === work) show(result)
      } catch (error) {
        if (wanted === work) fail(error instanceof Error ? error : new Error(String(error)))
      }
      if (wanted === work) wanted = undefined
    }
    isRunning = false
  }

  return {
    ask(work: () => Promise<Result>) {
      wanted = () => work()
      if (!isRunning) void runWanted()
    },
    /** The input has changed: nobody waits for an answer any more. */
    forget() {
      wanted = undefined
    },
  }
}
