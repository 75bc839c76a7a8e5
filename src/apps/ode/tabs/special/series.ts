import { heading } from '../../../../kit/frames/controls.ts'
import type { StateOf } from '../../../../kit/frames/schema.ts'
import { tgLatex, tgNote } from '../../../../kit/frames/tool-parts.ts'
import { fillBand } from '../../../../kit/plot/painters/notes.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import type { AppContext } from '../../../../shell/apps/contract.ts'
import { compileAnswer } from '../../parts/figure.ts'
import { longFormula, odeFormat, odeSteps, odeWarnings } from '../../parts/output.ts'
import type { seriesReply } from '../../replies.ts'
import { graphsFigure, type Lesson } from './lessons.ts'

/** Equations to expand about 0. */
export const SERIES_EXAMPLES = [
  "y'' - x y = 0",
  "(1 + x^2) y'' + y = 0",
  "(1 - x^2) y'' - 2x y' + 6y = 0",
  "2x y'' + y' + y = 0",
  "x y'' + y' + x y = 0",
  "x^2 y'' + x y' + (x^2 - 1) y = 0",
]

export function seriesLesson(
  ctx: AppContext,
  { data, steps, warnings }: StateOf<typeof seriesReply>,
): Lesson {
  const { x0, radius } = data
  const reach = 1.6 * (radius && radius < 50 ? radius : 3)
  const graphs = [data.y1Js, data.y2Js].flatMap((text, k) => {
    const f = compileAnswer(text)
    return f ? [[`y${'₁₂'[k]} (serie truncada)`, f] as [string, typeof f]] : []
  })
  const notes =
    data.y1Js && data.y2Js && graphs.length < 2 ? ['No se pudo graficar: la serie es demasiado larga.'] : []
  return {
    figure: {
      ...graphsFigure([x0 - reach, x0 + reach, -3, 3], graphs),
      under: (canvas, vp, colors) =>
        radius && fillBand(canvas, vp, x0 - radius, x0 + radius, withAlpha(colors.accent, 0.08)),
    },
    summary: [
      heading(data.kind === 'ordinary' ? 'Punto ordinario' : `Frobenius: ${data.case}`),
      longFormula(ctx, `y_1=${data.y1}`),
      longFormula(ctx, `y_2=${data.y2}`),
      data.rec && tgLatex(ctx, data.rec, true),
      radius &&
        tgNote(
          `Radio de convergencia R ≥ ${odeFormat(radius, 6)} (distancia a la singularidad más cercana).`,
        ),
      data.entire && tgNote('No hay más singularidades: las series de potencias convergen para todo x.'),
      ...odeWarnings([...warnings, ...notes]),
    ],
    details: [odeSteps(ctx, steps)],
  }
}
