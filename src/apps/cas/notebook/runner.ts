import type CasEngine from '../../../engines/cas/engine.ts'
import type { CasRequest, CasResult } from '../../../engines/engine.ts'
import { normalizeCasText } from '../../../engines/text/command-bridge.ts'
import { inAngleUnit } from '../../../engines/text/hand-over.ts'
import { messageOf } from '../../../engines/text/wording.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { currentSettings } from '../../../shell/settings.ts'
import { type CasEntry, collectRequestDefinitions, definitionOf } from './entries.ts'
import type { NotebookState } from './state.ts'

/** Takes the entries to the engine and their answers back. `onChange` hears of every step of an entry's life. */
export function createRunner(
  state: NotebookState,
  engines: Pick<AppContext['engines'], 'get'>,
  onChange: (entry: CasEntry) => void,
) {
  const running = new Map<CasEntry, Promise<void>>()
  let engine: CasEngine | undefined

  function submitEntry(entry: CasEntry): Promise<void> {
    const work = run(entry).finally(() => running.delete(entry))
    running.set(entry, work)
    return work
  }

  async function run(entry: CasEntry) {
    try {
      engine = await engines.get('cas')
    } catch (error) {
      const reason = messageOf(error).replace(/^No se pudo cargar SymPy: /, '')
      return finish(
        entry,
        failure(`No se pudo cargar SymPy: ${reason.replace(/\.$/, '')}. Revisa la conexión y reintenta.`),
      )
    }
    if (entry.cancelled) return
    entry.status = 'running'
    onChange(entry)
    const request = await withAnswer(entry)
    if (entry.cancelled) return
    if (!request)
      return finish(entry, failure('Todavía no hay una respuesta anterior a la que llamar «ans».'))

    const { angle } = currentSettings()
    entry.angle = angle === 'rad' ? undefined : angle
    const job = engine.submit(request, {
      defs: collectRequestDefinitions(state.entries, entry, state.definitions),
      angle: entry.angle,
      mode: request.op === 'evaluate' ? state.mode : undefined,
    })
    entry.jobId = job.id
    const result = await job.promise
    if (result.ok && result.angle === 'rad') entry.angle = undefined
    if (result.ok && request.op === 'define') commit(request)
    finish(entry, result)
  }

  /** The request with the answer before it in the place of `ans`; null when there is none. */
  async function withAnswer({ req, ...entry }: CasEntry): Promise<CasRequest | null> {
    const fields = ['expr', 'body'].filter((field) => normalizeCasText(req[field]).match(ANS))
    if (!fields.length) return req
    const at = state.entries.findIndex(({ id }) => id === entry.id)
    for (const before of state.entries.slice(0, at).reverse()) {
      if (before.req.op === 'define') continue
      await running.get(before)
      const { result } = before
      if (!result?.ok) continue
      const meant = inAngleUnit(result.text, before.angle ?? 'rad', currentSettings().angle)
      const inserted = fields.map((field) => [
        field,
        normalizeCasText(req[field]).replace(ANS, () => `(${meant})`),
      ])
      return { ...req, ...Object.fromEntries(inserted) }
    }
    return null
  }

  function commit(request: CasRequest) {
    const definition = definitionOf(request)
    const at = state.definitions.findIndex(({ name }) => name === definition.name)
    state.definitions.splice(at < 0 ? state.definitions.length : at, at < 0 ? 0 : 1, definition)
  }

  function finish(entry: CasEntry, result: CasResult) {
    entry.status = 'done'
    entry.result = result
    onChange(entry)
  }

  return {
    submitEntry,
    submitAgain(entry: CasEntry) {
      delete entry.result
      delete entry.jobId
      entry.status = 'queued'
      onChange(entry)
      return submitEntry(entry)
    },
    cancel(entry: CasEntry) {
      entry.cancelled = true
      if (entry.jobId !== undefined && engine) engine.cancel(entry.jobId)
      else finish(entry, { ...failure('Cálculo cancelado.'), cancelled: true })
    },
  }
}

const ANS = /(?<!\w)ans(?!\w)/g

const failure = (error: string) => ({ ok: false as const, error, steps: [] as [], warnings: [] })
