import { readFormula } from '../../../engines/numeric/formula.ts'
import { cancellable, type GetCas, runCas } from '../../../kit/frames/cas-panel.ts'
import { createLatest } from '../../../kit/latest.ts'
import type { TaylorModel } from '../approximation/model.ts'
import type { TaylorTabState } from '../state.ts'

/** The algebra engine's record of a series. Formulas are LaTeX. */
export interface TaylorInfo {
  poly: string
  sum?: string
  radius?: string
  /** A method's name, ": " and a formula. */
  radiusMethod?: string
  ends?: { x: string; conv: boolean | null }[]
}

export interface ExactForms {
  info?: TaylorInfo
  error?: string
  /** The polynomial comes first; the general term may still be on its way. */
  isBusy?: boolean
}

/** Asks for the exact forms, and keeps the last whole answer for as long as function, centre and degree stay. */
export function createExactForms(cas: GetCas) {
  const latest = createLatest()
  let held: { key: string; forms: ExactForms } | null = null

  /** Calls `show` at once with what is known, and again as more comes, until the next call or `cancel`. */
  function ask(
    { formula }: TaylorModel,
    t: TaylorTabState,
    delayMs: number,
    show: (forms: ExactForms) => void,
  ) {
    const typed = readFormula(t.typedCentre || String(t.a), [])
    const request = {
      op: 'taylor_info',
      expr: formula.casText,
      point: typed.ok ? typed.casText : String(t.a),
      order: t.N,
    }
    const key = JSON.stringify(request)
    latest.cancel()
    if (held?.key === key) return show(held.forms)
    show({ isBusy: true })
    latest.run(
      async (signal): Promise<ExactForms> => {
        await new Promise((resolve) => setTimeout(resolve, delayMs))
        const engine = cancellable(cas, signal)
        const first = await runCas(engine, request, 15_000)
        if (!first.ok) return { error: first.error }
        const info: TaylorInfo = JSON.parse(first.text)
        if (!signal.aborted) show({ info, isBusy: true })
        const second = await runCas(engine, { ...request, term: true }, 15_000)
        return { info: second.ok ? { ...info, ...JSON.parse(second.text) } : info }
      },
      (forms) => {
        if (forms.info) held = { key, forms }
        show(forms)
      },
      ({ message }) => show({ error: message }),
    )
  }
  return { ask, cancel: latest.cancel }
}
