import { classifyEquation } from '../../../domain/geometry/conic-equation.ts'
import type { ConicAnalysis } from '../../../domain/geometry/conics.ts'
import { settleParts } from '../../../engines/tree/one-writer.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import { type TgTab, tgNote, tgRow } from '../../../kit/frames/tool-frame.ts'
import { analysisBounds, drawConicAnalysis } from '../../../kit/plot/painters/conic.ts'
import { GENERAL_EXAMPLES } from '../examples.ts'
import { conicActions, showSwitches } from './conic-controls.ts'
import { conicResult } from './conic-result.ts'
import { type ConicsApi, createConicPlane, crumb } from './parts.ts'

/** Any equation of the second degree, classified and drawn. */
export function createGeneralTab(api: ConicsApi): TgTab {
  const section = api.state.gen
  let analysis: ConicAnalysis | null = null
  const sheet = createSheet(api, section, () => {
    analysis = classifyEquation(section.eq)
    return { ...conicResult(analysis), notes: settleParts(section.eq).notes }
  })
  const plane = createConicPlane(api, section.style, {
    label: 'Cónica en el plano cartesiano',
    bounds: () => analysisBounds(analysis),
    draw: (ctx, vp, colors, style) => drawConicAnalysis(ctx, vp, analysis, colors, style, section),
  })
  return sheet.tab({
    form: [
      crumb('ecuación general'),
      tgRow(sheet.field('eq', 'Ecuación', { wide: true, placeholder: 'x^2 + 4y^2 - 2x + 16y + 13 = 0' })),
    ],
    views: [plane],
    more: [
      conicActions(api.ctx, () => analysis),
      showSwitches(api, section.show, plane),
      tgNote(
        'Escribe cualquier ecuación de segundo grado en x e y; puede tener paréntesis, fracciones y términos a ambos lados.',
      ),
    ],
    menu: () => [
      sheet.choices(
        'Ejemplos',
        GENERAL_EXAMPLES.map(([name, eq]) => [`${name}: ${eq}`, { eq }]),
      ),
    ],
  })
}
