/** What the five tabs write their answers with. */
import type { CasRequest } from '../../../engines/engine.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { nxFormatNumber } from '../../../kit/frames/table.ts'
import { createCasPanel, runCas, tgLatex, tgNote, tgSteps } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { parseNumberList, type Range } from '../analysis/reading.ts'
import type { PointType, StationaryPoint } from '../analysis/stationary.ts'
import type { Api } from '../state.ts'

export const num = (x: number, digits = 7) => nxFormatNumber(x, digits)
export const vector = (p: number[]) => `(${p.map((x) => num(x)).join(', ')})`

/** Only the digits that its error leaves. */
export function settledText({ value, error }: { value: number; error: number }): string {
  const digits = Math.floor(Math.log10(Math.abs(value))) - Math.ceil(Math.log10(2 * error)) + 1
  return num(value, Math.max(1, Math.min(10, digits || 1)))
}

export const badge = (ok: boolean, text: string) =>
  h('span.badge.mv-badge', { 'data-kind': ok ? 'ok' : 'bad' }, text)
export const verdict = (id: string, ...content: Children[]) =>
  h(
    'p.verdict.mv-verdict',
    { 'data-v': id, 'data-ok': { existe: 'true', 'no-existe': 'false' }[id] },
    ...content,
  )

const TYPE_COLORS: Partial<Record<PointType, string>> = {
  mínimo: '--plot-3',
  máximo: '--plot-2',
  silla: '--plot-5',
}
export const colorOf = (type: PointType) => TYPE_COLORS[type] ?? '--plot-4'
export const typeLabel = (type: PointType) =>
  h('span.mv-type', { 'data-t': type, style: `color: var(${colorOf(type)})` }, type)

export const curveNotes = (points: StationaryPoint[]) =>
  points
    .filter(({ isCurve }) => isCurve)
    .map(({ p, f, type }) =>
      tgNote(
        type === 'singular'
          ? `Hay toda una curva de puntos singulares, como ${vector(p)}: allí el método no se aplica.`
          : `Las soluciones con f = ${num(f)} no están aisladas: forman toda una curva o superficie, y ${vector(p)} es una de ellas.`,
      ),
    )

/** How far solutions were looked for, where that was not typed: a box of four numbers says nothing of z. */
export function searchNote(typed: string, searched: readonly Range[], [, , letter]: string[]) {
  const [[, reach], , z] = searched as [Range, Range, Range?]
  if (!typed.trim())
    return tgNote(
      `La búsqueda parte de coordenadas entre −${reach} y ${reach}. Para buscar más lejos, escribe la caja.`,
    )
  return z && !parseNumberList(typed, 6) && tgNote(`En ${letter}, la caja va de ${num(z[0])} a ${num(z[1])}.`)
}

/** The place of an exact answer: what `show` makes of a tool's data, then its warnings and its steps. */
export function createExactPanel(api: Api) {
  const panel = createCasPanel()
  return {
    ...panel,
    ask<Data>(sub: string, fields: Omit<CasRequest, 'op'>, show: (data: Data) => Children) {
      panel.run(api.cas, async (cas) => {
        const reply = await runCas(cas, { ...fields, op: 'multivar', sub })
        if (!reply.ok) return reply
        return [show(reply.data as Data), reply.warnings.map(tgNote), tgSteps(api.ctx, reply.steps)].flat()
      })
    },
  }
}

export const typesetters = ({ ctx }: Api) => ({
  inline: (latex: string) => tgLatex(ctx, latex),
  display: (latex: string) => tgLatex(ctx, latex, true),
})

/** "No solutions" is a claim: it is made only when the system was solved completely. */
export const noExactPoints = (isComplete: boolean) =>
  tgNote(
    isComplete
      ? 'Sin soluciones reales exactas.'
      : 'No se obtuvieron puntos aislados en forma exacta: mira el resultado numérico.',
  )
