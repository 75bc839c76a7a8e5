/** What the algebra engine answers to this app. One schema types a reply, and checks it when it is restored. */
import { equationToCasText } from '../../domain/cas-commands/equation-text.ts'
import { cancellable, runCas } from '../../kit/frames/cas-panel.ts'
import * as saved from '../../kit/frames/schema.ts'
import type { TgApi } from '../../kit/frames/tool-frame.ts'
import { longText, savedSteps } from '../../kit/saved-steps.ts'

const formula = saved.required(longText)
const maybeText = saved.optional(longText)
const texts = saved.list(longText, 50)
const curve = { x: formula, y: formula }
const roots = saved.list(saved.tuple(0, 0), 200)
const response = { tmax: saved.between(10, Number.MIN_VALUE, Infinity), poles: roots, zeros: roots }

/** `input` is the request that it answers: a reply is shown for no other. */
const reply = <Data>(data: saved.Schema<Data>) =>
  saved.record({ input: formula, data: saved.required(data), steps: savedSteps, warnings: texts })

/** Texts whose names end in `Js` speak of x, y (y0, y1… in higher orders), C1, C2… and p, whatever the user's letters. */
export const solveReply = reply(
  saved.record({
    checks: saved.required(saved.list({ id: formula, name: formula, ok: false, why: longText }, 30)),
    method: '',
    methodName: '',
    order: saved.required(saved.whole(1, 1, 100)),
    linear: false,
    x: 'x',
    y: 'y',
    general: maybeText,
    particular: maybeText,
    singular: texts,
    verify: saved.optional(saved.choice(['ok', 'unknown', 'implicit', 'parametric'])),
    consts: texts,
    generalJs: texts,
    singularJs: texts,
    particularJs: texts,
    /** From where to where each of them holds; null for an end that is open. */
    particularSpans: saved.list(saved.tuple(saved.nullable(0), saved.nullable(0)), 50),
    implicitJs: maybeText,
    implicitC: saved.optional(0),
    paramJs: saved.optional(curve),
    particularParamJs: saved.list(curve, 20),
    rhsJs: maybeText,
    /** The order of the derivative, the point and the value; null where it has letters. */
    ics: saved.list(saved.tuple(0, saved.nullable(0), saved.nullable(0)), 100),
  }),
)

export const laplaceReply = reply(
  saved.record({
    name: 'y',
    t: 't',
    y: formula,
    Y: formula,
    H: formula,
    verify: false,
    yJs: maybeText,
    polesOf: '',
    ...response,
  }),
)

export const transferReply = reply(
  saved.record({
    H: formula,
    stability: saved.required(saved.choice(['stable', 'marginal', 'unstable'])),
    verdict: formula,
    impulse: formula,
    step: formula,
    impulseJs: maybeText,
    stepJs: maybeText,
    num: saved.required(saved.list(0, 50)),
    den: saved.required(saved.list(0, 50)),
    ...response,
  }),
)

export const seriesReply = reply(
  saved.record({
    kind: formula,
    case: '',
    y1: formula,
    y2: formula,
    rec: maybeText,
    radius: saved.optional(saved.between(1, Number.MIN_VALUE, Infinity)),
    entire: false,
    y1Js: maybeText,
    y2Js: maybeText,
    x0: 0,
  }),
)

export type SolveData = saved.StateOf<typeof solveReply>['data']

export interface OdeRequest {
  sub: 'solve' | 'laplace' | 'transfer' | 'series'
  expr: string
  [field: string]: string | number
}

/** The reply to a request: the kept one if it answers just that, else the engine's, which is then kept. Rejects with the sentence to show. */
export async function askEngine<Key extends string, Reply extends { input: string }>(
  { cas, persist }: Pick<TgApi<unknown>, 'cas' | 'persist'>,
  signal: AbortSignal,
  request: OdeRequest,
  schema: saved.Schema<Reply>,
  kept: Record<Key, NoInfer<Reply> | null>,
  key: Key,
): Promise<Reply> {
  const input = JSON.stringify(request)
  if (kept[key]?.input === input) return kept[key]
  const expr = equationToCasText(request.expr)
  const answer = await runCas(cancellable(cas, signal), { op: 'edo', ...request, expr })
  if (!answer.ok) throw new Error(answer.error)
  const checked = schema.salvage({ ...answer, input })
  if (!checked) throw new Error('La respuesta es demasiado larga para mostrarla.')
  kept[key] = checked
  persist()
  return checked
}
