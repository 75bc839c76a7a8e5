import { definitionOf, withDefinition } from '../../../domain/cas-line/definitions.ts'
import type CasEngine from '../../../engines/cas/engine.ts'
import type { CasRequest, CasResult } from '../../../engines/engine.ts'
import { withOwnLetters } from '../../../engines/text/defined-names.ts'
import { inAngleUnit } from '../../../engines/text/hand-over.ts'
import { replacedBy } from '../../../engines/text/values-told.ts'
import { messageOf, SEVERAL_VALUES } from '../../../engines/text/wording.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { currentSettings } from '../../../shell/settings.ts'
import { type CasEntry, valuesAnswered } from './entries.ts'
import type { NotebookState } from './state.ts'

/** Takes the entries to the engine and their answers back. `onChange` hears of every step of an entry's life. */
export function createRunner(
  state: NotebookState,
  engines: Pick<AppContext['engines'], 'get'>,
  onChange: (entry: CasEntry) => void,
) {
  /** The entries that wait for an answer; what comes for any other comes too late. */
  const runs = new Map<CasEntry, Promise<void>>()
  let engine: CasEngine | undefined

  /** Also asks anew for what has an answer. */
  function submit(entry: CasEntry) {
    delete entry.result
    entry.status = 'queued'
    onChange(entry)
    runs.set(
      entry,
      compute(entry).then((result) => {
        if (result && runs.has(entry)) finish(entry, result)
      }),
    )
  }

  async function compute(entry: CasEntry): Promise<CasResult | undefined> {
    try {
      engine = await engines.get('cas')
    } catch (error) {
      const reason = messageOf(error).replace(/^No se pudo cargar SymPy: /, '')
      return failure(`No se pudo cargar SymPy: ${reason.replace(/\.$/, '')}. Revisa la conexión y reintenta.`)
    }
    if (!runs.has(entry)) return
    entry.status = 'running'
    onChange(entry)
    // A definition before it may yet be refused, as sin := 3 is.
    for (const before of state.entries.slice(0, state.entries.indexOf(entry)))
      if (before.req.op === 'define') await runs.get(before)
    if (!runs.has(entry)) return
    // Not those that are made below it while it waits for an answer.
    const { definitions } = state
    const { request, refusal = '' } = await withAnswer(entry)
    if (!runs.has(entry)) return
    if (!request) return failure(refusal)

    const { angle } = currentSettings()
    const mode = request.op === 'evaluate' ? state.mode : undefined
    entry.angle = angle === 'rad' ? undefined : angle
    const defs = request.defs ?? [...definitions]
    const job = engine.submit(request, { defs, angle: entry.angle, mode })
    entry.jobId = job.id
    const result = await job.promise
    if (!result.ok && refusal) return failure(refusal)
    if (!result.ok || !runs.has(entry)) return result
    // The other form was asked for meanwhile.
    if (mode && mode !== state.mode) return compute(entry)
    if (result.angle === 'rad') entry.angle = undefined
    if (request.op !== 'define') return result
    const replaced = replacedBy(definitionOf(request), state.definitions)
    // Another list: the one that was saved is what a step back returns.
    state.definitions = withDefinition(state.definitions, request)
    return { ...result, warnings: [...result.warnings, ...replaced] }
  }

  /**
   * The request with the answer before it in the place of `ans`, whose own letters hold no value. `refusal` says why there
   * is none, or why several solutions are of no use.
   */
  async function withAnswer(entry: CasEntry): Promise<{ request?: CasRequest; refusal?: string }> {
    const { req } = entry
    const fields = ['expr', 'body'].filter((field) => String(req[field] ?? '').match(ANS))
    if (!fields.length) return { request: req }
    for (const before of state.entries.slice(0, state.entries.indexOf(entry)).reverse()) {
      if (before.req.op === 'define') continue
      await runs.get(before)
      const { result } = before
      if (!result?.ok) continue
      const values = valuesAnswered(before.req.op, result.precise ?? result.text)
      if (!values.length) return { refusal: 'La última respuesta no es un valor al que llamar «ans».' }
      const value = values.length > 1 ? `{${values.join(', ')}}` : values[0]!
      const meant = inAngleUnit(
        req.op === 'define' ? withOwnLetters(value, result) : value,
        before.angle ?? 'rad',
        currentSettings().angle,
      )
      const inserted = fields.map((field) => [field, String(req[field]).replace(ANS, () => `(${meant})`)])
      return {
        // Never empty: an empty field is not sent, and `ans` would hide with which values it was computed.
        request: { ...req, ...Object.fromEntries(inserted), letters: result.letters || 'ans' },
        ...(values.length > 1 && { refusal: SEVERAL_VALUES }),
      }
    }
    return { refusal: 'Todavía no hay una respuesta anterior a la que llamar «ans».' }
  }

  function finish(entry: CasEntry, result: CasResult) {
    runs.delete(entry)
    entry.status = 'done'
    entry.result = result
    onChange(entry)
  }

  return {
    submit,
    cancel(entry: CasEntry) {
      entry.cancelled = true
      finish(entry, { ...failure('Cálculo cancelado.'), cancelled: true })
      if (entry.jobId !== undefined) engine?.cancel(entry.jobId)
    },
  }
}

const ANS = /(?<!\w)ans(?!\w)/g

const failure = (error: string) => ({ ok: false as const, error, steps: [] as [], warnings: [] })
