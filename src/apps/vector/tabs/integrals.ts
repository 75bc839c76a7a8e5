/*
 * Builds the tab that integrates the current field over a curve or a surface. The model's kind
 * picks one half of TEXTS, and the choice key, `line` or `flux`, then picks a pair there: its
 * formula labels the result, its sentence heads the form. `createFormTab` is given both steps as
 * callbacks, one that makes the inputs for a choice and one that sends their `fields` through
 * `output` and builds the result card.
 */
import { optionsOf } from '../../../kit/frames/controls.ts'
import { type TgTab, tgNote } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { systemOf } from '../fields/model.ts'
import type { VectorTabContext } from '../state.ts'
import { createFormTab } from './form-tab.ts'
import { badge, integralLine, noForm, noteWithSystem, shapeForm } from './parts.ts'

const TEXTS = {
  vector: {
    line: [
      '\\int_C \\mathbf F\\cdot d\\mathbf r',
      'Trabajo / circulación ∫ F·dr del campo de la pestaña Campo.',
    ],
    flux: [
      '\\iint_S \\mathbf F\\cdot d\\mathbf S',
      'Flujo ∬ F·dS del campo de la pestaña Campo (normal r_u × r_v).',
    ],
  },
  scalar: {
    line: ['\\int_C f\\,ds', 'Integral de f respecto de la longitud de arco: ∫ f ds.'],
    flux: ['\\iint_S f\\,dS', 'Integral de f respecto del área: ∬ f dS.'],
  },
} as const

/** The field over a curve or a surface. */
export function createIntegralsTab(api: VectorTabContext): TgTab {
  const texts = TEXTS[api.model.kind]
  return createFormTab(api, {
    kept: 'integral',
    labels: {
      selector: 'Tipo de integral',
      exact: 'Intentar forma exacta',
      button: 'Calcular integral',
      menu: 'Calcular',
    },
    choices: optionsOf({ line: 'Integral de línea', flux: 'Integral de superficie' }),
    form(choice) {
      // A surface needs three components to map into, so a two-dimensional system gets a note in
      // place of inputs, with `fields` undefined.
      if (choice === 'flux' && systemOf(api.model).dims === 2) {
        return noForm(
          'En el plano (polares) no hay superficies: usa la integral de línea o el teorema de Green.',
        )
      }
      // `nodes` is taken out only to put the note before it; `fields` and `follow` pass through
      // untouched.
      const { nodes, ...form } = shapeForm(api, choice === 'line' ? 'curve' : 'surface')
      return { nodes: [noteWithSystem(api, texts[choice][1]), ...nodes], ...form }
    },
    ask: (choice, fields, output) =>
      output.ask('Integrando…', choice, fields, ({ data }) => {
        // The answer carries its value under `line` or under `flux`, so the key that is present
        // decides which to read.
        const value = 'line' in data ? data.line : data.flux
        return h(
          'section.card.vc-card',
          {},
          integralLine(api, texts[choice][0], value),
          value.exact
            ? badge('forma exacta y cuadratura coinciden', value.agree)
            : tgNote(
                'No se encontró una forma exacta (o está desactivada): valor por cuadratura de Gauss-Legendre.',
              ),
        )
      }),
  })
}
