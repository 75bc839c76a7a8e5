/*
 * Compares both sides of an integral theorem and shows whether they agree. Stokes and Gauss take
 * their inputs from `shapeForm` and use the field of the model; Green has its own form, with P and
 * Q and a plane region that can be edited there. Either form hands over nodes to show, a `fields`
 * function that reads the inputs when a request is built, and a `follow` that refreshes the
 * previews. The answer brings the two sides, each drawn with its parts, and the verdict.
 */
import { writeNumber } from '../../../engines/text/write-number.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { type TgTab, tgFill, tgLatex, tgNote, tgSelect } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { componentsOf, namesIn, readField, systemOf } from '../fields/model.ts'
import type { IntegralValue, OwnFields } from '../fields/request.ts'
import type { VectorTabContext } from '../state.ts'
import { createFormTab } from './form-tab.ts'
import {
  badge,
  DIGITS,
  type ExprField,
  exprField,
  fieldRow,
  integralLine,
  keepTogether,
  noForm,
  noteWithSystem,
  refreshAll,
  shapeForm,
  textsOf,
} from './parts.ts'

const THEOREMS = {
  green: {
    label: 'Green (circulación)',
    note: 'Campo plano (P, Q) en cartesianas.',
    left: '\\oint_C P\\,dx + Q\\,dy',
    right: '\\iint_D (Q_x - P_y)\\,dA',
  },
  greenflux: {
    label: 'Green (flujo)',
    note: 'Forma de flujo: ∮ P dy − Q dx = ∬ (Pₓ + Q_y) dA.',
    left: '\\oint_C P\\,dy - Q\\,dx',
    right: '\\iint_D (P_x + Q_y)\\,dA',
  },
  stokes: {
    label: 'Stokes',
    note: 'Superficie parametrizada en las coordenadas del sistema; su borde es la imagen del borde del rectángulo (u, v) recorrido en sentido antihorario.',
    left: '\\oint_{\\partial S} \\mathbf F\\cdot d\\mathbf r',
    right: '\\iint_S (\\nabla\\times\\mathbf F)\\cdot d\\mathbf S',
  },
  gauss: {
    label: 'Divergencia (Gauss)',
    note: 'Volumen parametrizado; las seis caras se orientan hacia fuera automáticamente.',
    left: '\\iint_{\\partial V} \\mathbf F\\cdot d\\mathbf S',
    right: '\\iiint_V \\nabla\\cdot\\mathbf F\\,dV',
  },
}

/**
 * The key names both the kept text and the field of the request, followed by the label and the
 * starting text. The order counts: the first two share a row, the last two the next, and
 * `greenForm` matches inputs to keys by position.
 */
const REGIONS: Record<'polar' | 'x', [key: string, label: string, value: string][]> = {
  polar: [
    ['r0', 'r_0', '0'],
    ['r1', 'r_1', '1'],
    ['t0', '\\theta_0', '0'],
    ['t1', '\\theta_1', '2*pi'],
  ],
  x: [
    ['a', 'a', '0'],
    ['b', 'b', '1'],
    ['g1', 'g_1(x)', 'x^2'],
    ['g2', 'g_2(x)', 'x'],
  ],
}

/** Both sides of Green, Stokes or Gauss. */
export function createTheoremsTab(api: VectorTabContext): TgTab {
  const { ctx, model } = api
  function side(label: string, value: IntegralValue) {
    // Negative parts go in brackets so that the joined sum reads as 1 + (-2).
    const parts = value.parts.map(({ numeric }) =>
      numeric < 0 ? `(${writeNumber(numeric, DIGITS).text})` : writeNumber(numeric, DIGITS).text,
    )
    return [
      integralLine(api, label, value),
      parts.length > 0 && tgNote(`${parts.length} tramos: ${parts.join(' + ')}`),
    ]
  }
  return createFormTab(api, {
    kept: 'theorem',
    labels: { selector: 'Teorema', exact: 'Forma exacta', button: 'Verificar', menu: 'Verificar' },
    choices: optionsOf(THEOREMS),
    form(choice) {
      const isGreen = choice === 'green' || choice === 'greenflux'
      // Only Green goes on with a scalar model, since its form can propose a field of its own.
      if (!isGreen && model.kind === 'scalar')
        return noForm('Stokes y la divergencia necesitan un campo vectorial (pestaña Campo).')
      if (!isGreen && systemOf(model).dims === 2) return noForm('En el plano usa el teorema de Green.')
      const { nodes, ...form } = isGreen
        ? greenForm(api, choice === 'green' ? 'circulation' : 'flux')
        : shapeForm(api, choice === 'stokes' ? 'cap' : 'volume')
      const { note } = THEOREMS[choice]
      return { nodes: [isGreen ? tgNote(note) : noteWithSystem(api, note), ...nodes], ...form }
    },
    // Both forms of Green are sent as the action `green`; the `form` field set in `greenForm`
    // tells them apart.
    ask: (choice, fields, output) =>
      output.ask(
        'Calculando ambos miembros…',
        choice === 'greenflux' ? 'green' : choice,
        fields,
        ({ latex, data }) =>
          h(
            'section.card.vc-card',
            {},
            tgLatex(ctx, latex, true),
            side(THEOREMS[choice].left, data.lhs),
            side(THEOREMS[choice].right, data.rhs),
            badge(data.agree ? 'Ambos miembros coinciden' : 'Los miembros NO coinciden', data.agree),
          ),
      ),
  })
}

const PLANE_FIELD = 'El teorema de Green necesita un campo plano: P y Q dependen solo de x e y.'
const WITHOUT_Z =
  'El campo de la pestaña Campo tiene componente z. El teorema de Green es del plano, y toma solo las otras dos: para el campo entero usa Stokes.'

function greenForm(api: VectorTabContext, form: 'circulation' | 'flux') {
  const { model } = api
  // Only a Cartesian vector model can lend its components as they are. Otherwise an example stands
  // in: with P = -y^3 and Q = x^3, Q_x - P_y is 3x^2 + 3y^2, which gives 3π/2 over the unit disk.
  const texts = () =>
    model.system === 'cartesian' && model.kind === 'vector' ? componentsOf(model) : ['-y^3', 'x^3', '0']
  // The proposal is passed as a function, so a refresh can take over components that have changed
  // in the model.
  const components = keepTogether(
    ['P', 'Q'].map((name, i) => exprField(api, `${name}(x,y) =`, name, () => texts()[i]!)),
  )
  // Replaced whenever the region changes. `follow` and `fields` read the variable at each call, so
  // they work on the inputs now shown.
  let ends: ExprField[] = []
  const spatial = tgNote(WITHOUT_Z)
  function follow() {
    refreshAll([...components, ...ends])
    spatial.hidden = texts()[2] === '0'
  }
  const box = h('.vc-stack')
  const { forms } = api.state

  // The region and `ends` have to change together, because `fields` looks up the keys of the
  // current region by the position of each input. The inputs are made anew, but `exprField` brings
  // back what was written in them before.
  function choose(region: typeof forms.region) {
    forms.region = region
    api.persist()
    ends = REGIONS[region].map(([key, label, value]) => exprField(api, label, key, value))
    const ring =
      'Con r₀ > 0 la región es un anillo (múltiplemente conexa): la frontera interior se recorre en sentido horario.'
    tgFill(box, fieldRow(ends.slice(0, 2)), fieldRow(ends.slice(2)), region === 'polar' && tgNote(ring))
  }
  // Fills `ends` and the box for the saved region, before anything reads them.
  choose(forms.region)

  const selector = unsaid(
    tgSelect(
      'Región',
      optionsOf({ polar: 'Disco / anillo (polares)', x: 'Región tipo I: a ≤ x ≤ b, g₁ ≤ y ≤ g₂' }),
      forms.region,
      choose,
    ),
  )
  const fields: OwnFields = (read) => {
    const [P, Q] = textsOf(components).map((text) => {
      // Checked ahead of `read` so that a z gets the message about plane fields.
      if (namesIn(readField(text || '0', model)).includes('z')) throw new Error(PLANE_FIELD)
      return read(text, ['x', 'y'])
    })
    const limits = textsOf(ends).map((text, i) => {
      const [key] = REGIONS[forms.region][i]!
      // Only g1 and g2 may depend on x; the other limits are read with no letters.
      return [key, read(text, key[0] === 'g' ? ['x'] : [])]
    })
    // The limits become named entries beside the type: a polar region carries r0, r1, t0 and t1.
    return { P, Q, form, region: { type: forms.region, ...Object.fromEntries(limits) } }
  }
  return { nodes: [spatial, ...components.map(({ el }) => el), selector, box], fields, follow }
}
