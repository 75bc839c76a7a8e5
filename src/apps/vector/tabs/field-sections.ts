/** The two folded tools of the field tab. Their inputs are no part of the model. */
import { writeNumber } from '../../../engines/text/write-number.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { tgButton, tgLatex, tgNote, tgSection } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { componentsOf, systemOf } from '../fields/model.ts'
import type { VectorTabContext } from '../state.ts'
import { nameLatex } from '../writing/latex.ts'
import {
  badge,
  createOutput,
  type ExprField,
  exprField,
  fieldRow,
  joinComponents,
  keepTogether,
  noteWithSystem,
  refreshAll,
  textsOf,
} from './parts.ts'

/**
 * Builds the directional derivative form for a scalar field, with one input per coordinate the
 * system really uses: two in the plane, three in space.
 */
export function directionalSection(api: VectorTabContext) {
  const { coords, dims } = systemOf(api.model)
  const names = coords.slice(0, dims)
  const plain = { preview: false }
  // The direction starts as 1, 1 and, in space, 0. The texts are not normalized here.
  const direction = joinComponents(
    names.map((q, i) => exprField(api, `u_{${nameLatex(q)}}`, `Dirección ${q}`, i < 2 ? '1' : '0', plain)),
  )
  const point = joinComponents(names.map((q) => exprField(api, nameLatex(q), `Punto ${q}`, '1', plain)))
  const output = createOutput(api)
  const formula = (latex: string) => tgLatex(api.ctx, latex, true)
  function compute() {
    api.expectAnswer()
    const texts = textsOf(point)
    // With every box blank the point is left out and the answer has no value there. Once one is
    // filled, the blanks count as 0: 2 and two blanks give (2, 0, 0).
    const place = texts.some(Boolean) ? texts.map((text) => text || '0') : []
    output.ask(
      'Calculando…',
      'directional',
      (read) => ({
        u: textsOf(direction).map((text) => read(text || '0')),
        point: place.map((text) => read(text)),
      }),
      ({ latex, data: { atPoint, gradNorm } }) => {
        // The decimal is added only when it says something new: a value whose exact form already
        // reads like the number gets no approximation.
        const number = typeof atPoint?.numeric === 'number' && writeNumber(atPoint.numeric).latex
        const decimal = number && number !== atPoint?.latex ? ` \\approx ${number}` : ''
        return [
          formula(latex),
          atPoint &&
            h('div', {}, tgNote(`En el punto (${place.join(', ')}):`), formula(`${atPoint.latex}${decimal}`)),
          formula(`\\max D_{\\hat u} f = \\|\\nabla f\\| = ${gradNorm.latex}`),
        ]
      },
    )
  }
  return folded(
    'Derivada direccional D_u f',
    output,
    compute,
    [],
    [
      noteWithSystem(api, 'Dirección u en la base local del sistema y punto (opcional) en sus coordenadas.'),
      fieldRow(direction),
      fieldRow(point),
      tgButton('Derivada direccional', compute),
    ],
  )
}

/**
 * Builds the form that checks vector identities on f, F and G. It proposes the model's own field
 * where the kind matches and sample expressions in the current coordinates for the rest.
 */
export function identitiesSection(api: VectorTabContext) {
  const { model } = api
  const { coords } = systemOf(model)
  const [q1, q2, q3] = coords
  const isScalar = model.kind === 'scalar'
  // Each proposal is a function, not a fixed text, so a refresh can read the model again after an
  // edit. All three coordinates are listed, even in the plane.
  const vector = (name: string, texts: () => string[]) =>
    keepTogether(
      coords.map((q, i) =>
        exprField(api, `${name}_{${nameLatex(q)}}`, `Identidades: ${name} ${q}`, () => texts()[i]!),
      ),
    )
  // A scalar model lends its f and a vector model its F; the other one gets a sample, such as
  // x^2*y for f in Cartesian coordinates.
  const f = exprField(api, 'f =', 'Identidades: f', () => (isScalar ? model.f : `${q1}^2*${q2}`))
  const F = vector('F', () => (isScalar ? [`${q2}*${q3}`, `${q1}^2`, `sin(${q1})`] : componentsOf(model)))
  const G = vector('G', () => [q3, '1', q1])
  const output = createOutput(api)
  function compute() {
    api.expectAnswer()
    // The request states the vector kind whatever the model holds, because F and G are sent along
    // with f.
    output.ask(
      'Verificando identidades…',
      'identities',
      (read) => ({
        kind: 'vector',
        f: read(f.input.value),
        F: textsOf(F).map((text) => read(text)),
        G: textsOf(G).map((text) => read(text)),
      }),
      ({ data }) =>
        data.checks.map(({ name, ok, latex }) =>
          h('.vc-check', {}, badge(name, ok), tgLatex(api.ctx, latex)),
        ),
    )
  }
  // Passed to folded so that they are refreshed when the model changes. The directional form
  // passes an empty list, since its starting texts do not depend on the model.
  const fields = [f, ...F, ...G]
  return folded('Identidades vectoriales', output, compute, fields, [
    noteWithSystem(
      api,
      'Se comprueban simbólicamente (y numéricamente si hace falta) en el sistema elegido.',
    ),
    ...fields.map(({ el }) => el),
    tgButton('Verificar identidades', compute),
  ])
}

/**
 * Wraps a form and its output in a section that starts closed, and returns the handles the field
 * tab uses to compute, clear and update it.
 */
function folded(
  title: string,
  output: ReturnType<typeof createOutput>,
  compute: () => void,
  fields: ExprField[],
  form: Children,
) {
  return {
    el: Object.assign(tgSection(title, form, output.el), { open: false }),
    compute,
    clear: output.clear,
    /** The model, or a field of this section, has changed. */
    follow() {
      // The fields take their new proposals before the output is told to follow, so that it meets
      // the texts as they now stand.
      refreshAll(fields)
      output.follow()
    },
  }
}
