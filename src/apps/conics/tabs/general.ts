import { parseConicEquation } from '../../../domain/geometry/conic-equation.ts'
import { type ConicAnalysis, classifyConic, type GeneralConic } from '../../../domain/geometry/conics.ts'
import { type TgTab, tgNote, tgRow, tgTextField } from '../../../kit/frames/tool-frame.ts'
import { analysisBounds, drawConicAnalysis } from '../../../kit/plot/painters/conic.ts'
import { GENERAL_EXAMPLES } from '../examples.ts'
import { conicActions, showSwitches } from './conic-controls.ts'
import { conicResult, createOutput, failure } from './output.ts'
import { type ConicsApi, computedTab, createConicPlane, tabScreen } from './parts.ts'

/** Any equation of the second degree, classified and drawn. */
export function createGeneralTab(api: ConicsApi): TgTab {
  const section = api.state.gen
  let q: GeneralConic | null = null
  let analysis: ConicAnalysis | null = null

  const output = createOutput(api.ctx)
  const plane = createConicPlane(api, section.style, {
    label: 'Cónica en el plano cartesiano',
    bounds: () => analysisBounds(analysis),
    draw: (ctx, vp, colors, style) => drawConicAnalysis(ctx, vp, analysis, colors, style, section),
  })
  const field = tgTextField('Ecuación', section.eq, commit, {
    wide: true,
    placeholder: 'x^2 + 4y^2 - 2x + 16y + 13 = 0',
  })
  const el = tabScreen('ecuación general', {
    form: [tgRow(field)],
    answer: output.answer,
    figure: plane.el,
    details: [
      output.details,
      conicActions(api.ctx, () => q),
      showSwitches(section.show, () => {
        api.persist()
        plane.redraw()
      }),
      tgNote(
        'Escribe cualquier ecuación de segundo grado en x e y; puede tener paréntesis, fracciones y términos a ambos lados.',
      ),
    ],
  })
  const tab = computedTab(el, plane, compute)

  function commit(text: string) {
    section.eq = text
    api.persist()
    tab.render()
  }
  function compute() {
    const read = parseConicEquation(section.eq)
    q = read.ok ? read.q : null
    analysis = read.ok ? classifyConic(read.q) : read
    output.show(read.ok ? conicResult(analysis, read.q) : failure(read.error))
    plane.redraw()
  }

  return {
    ...tab,
    menu: () => [
      {
        label: 'Ejemplos',
        children: GENERAL_EXAMPLES.map(([name, equation]) => ({
          label: `${name}: ${equation}`,
          run() {
            field.set(equation)
            commit(equation)
          },
        })),
      },
    ],
  }
}
