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
