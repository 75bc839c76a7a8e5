import { buckinghamPi } from '../../../domain/quantities/analysis/buckingham.ts'
import { checkHomogeneity, parseDeclarations } from '../../../domain/quantities/analysis/homogeneity.ts'
import { prettyVariableName } from '../../../domain/quantities/analysis/variable-names.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { type Children, optionElements, optionsOf } from '../../../kit/frames/controls.ts'
import {
  type TgTab,
  tgButton,
  tgError,
  tgExamples,
  tgFill,
  tgLatex,
  tgNote,
  tgRow,
  tgSelect,
  tgTable,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { unitsText } from '../line.ts'
import { MAX_LENGTH, type UnitsApi } from '../state.ts'

const MODES = optionsOf({ check: 'Homogeneidad de una fórmula', pi: 'Teorema Π de Buckingham' })

const HOMOGENEITY_EXAMPLES = [
  ['v = d/t', 'v: m/s; d: m; t: s'],
  ['E = m*c^2', 'E: J; m: kg'],
  ['x = x0 + v0*t + a*t^2/2', 'x: m; x0: m; v0: m/s; a: m/s^2; t: s'],
  ['F = G*M*m/r^2', ''],
  ['P = rho*g*h', 'P: Pa'],
  ['T = 2*pi*sqrt(L/g)', 'T: s'],
  ['E = h*f', 'h: J*s'],
  ['v = sqrt(2*g*h) + t', ''],
] as const

const PI_EXAMPLES = [
  ['Péndulo simple', 'T: s; L: m; g: m/s^2; m: kg'],
  ['Arrastre de una esfera', 'F: N; rho: kg/m^3; v: m/s; D: m; mu: Pa*s'],
  ['Caída libre', 't: s; h: m; g: m/s^2'],
  ['Flujo en tubería (Δp)', 'dp: Pa; L: m; D: m; rho: kg/m^3; v: m/s; mu: Pa*s'],
  ['Onda en una cuerda', 'v: m/s; T: N; mu: kg/m'],
  ['Radiación de cuerpo negro', 'u: J/m^3; T: K; k_B: J/K; hbar: J*s; c: m/s'],
] as const

export function createDimensionalTab({ ctx, state: { dim: state }, persist, expectAnswer }: UnitsApi): TgTab {
  function textField(key: 'formula' | 'decl' | 'piVars', label: string, title: string, placeholder: string) {
    const field = tgTextField(label, state[key], (text) => change({ [key]: text }), {
      title,
      placeholder,
      wide: true,
      live: true,
    })
    field.control!.setAttribute('maxlength', `${MAX_LENGTH}`)
    return field
  }
  const formula = textField('formula', 'Fórmula', 'Fórmula', 'E = m*c^2')
  const decl = textField('decl', 'Unidades (opcional)', 'Unidades de las variables', 'E: J; m: kg')
  const piVars = textField(
    'piVars',
    'Variables con su unidad',
    'Variables y sus unidades',
    'T: s; L: m; g: m/s^2',
  )
  const dependentField = tgSelect<string>('Dependiente', [], '', compute)
  const dependent = Object.assign(dependentField.control as HTMLSelectElement, {
    ariaLabel: 'Variable dependiente',
  })
  const mode = tgSelect('Modo', MODES, state.mode, (mode) => change({ mode }))
  const button = tgButton('', compute, { primary: true })
  const out = h('.tg-out', { 'aria-live': 'polite' })

  const example = (label: string, fields: Partial<typeof state>) => ({
    label,
    run() {
      dependent.replaceChildren()
      change(fields)
      for (const [key, field] of [
        ['formula', formula],
        ['decl', decl],
        ['piVars', piVars],
      ] as const)
        field.set(state[key])
      expectAnswer()
      compute()
    },
  })
  const examples = {
    check: HOMOGENEITY_EXAMPLES.map(([formula, decl]) => example(formula, { mode: 'check', formula, decl })),
    pi: PI_EXAMPLES.map(([title, piVars]) => example(title, { mode: 'pi', piVars })),
  }
  const forms = {
    check: h('.un-stack', {}, tgRow(formula, decl), tgExamples(examples.check)),
    pi: h('.un-stack', {}, tgRow(piVars, dependentField), tgExamples(examples.pi)),
  }

  /** An answer does not stay under another question. */
  function change(fields: Partial<typeof state>) {
    Object.assign(state, fields)
    persist()
    out.replaceChildren()
    mode.set(state.mode)
    for (const [id] of MODES) forms[id].hidden = id !== state.mode
    button.textContent = button.title = state.mode === 'pi' ? 'Calcular Π' : 'Comprobar'
    try {
      const names = Object.keys(parseDeclarations(state.piVars))
      dependent.replaceChildren(
        ...optionElements(
          names.map((name) => [name, name]),
          dependent.value,
        ),
      )
    } catch {
      // A declaration is half written: the list stays as it was.
    }
  }
  function compute() {
    try {
      tgFill(
        out,
        state.mode === 'pi'
          ? piGroups(ctx, state.piVars, dependent.value)
          : homogeneity(state.formula, state.decl),
      )
    } catch (error) {
      tgFill(out, tgError((error as Error).message, state.mode === 'pi' ? piVars : decl))
    }
  }
  change({})

  return {
    el: h('.un-stack', {}, h('.un-mode', {}, mode, button), forms.check, forms.pi, out),
    render() {},
    compute,
    handleKey({ action }) {
      if (action === 'esc') out.replaceChildren()
      return false
    },
    menu: () => [
      ...MODES.map(([mode, label]) => ({ label, run: () => change({ mode }) })),
      { label: 'Ejemplos de fórmulas', children: examples.check },
      { label: 'Ejemplos de Π', children: examples.pi },
    ],
  }
}

function homogeneity(formula: string, declarations: string): Children {
  const units = parseDeclarations(declarations)
  let read: string
  try {
    read = unitsText(formula)
  } catch (error) {
    return tgError((error as Error).message)
  }
  const { ok, homogeneous, message, sides, assumed } = checkHomogeneity(read, units)
  const caption = (at: number) =>
    sides.length === 1 ? 'expresión' : (['izquierda', 'derecha'][at] ?? `miembro ${at + 1}`)
  return [
    ok ? h('p.verdict', { 'data-ok': String(homogeneous) }, message) : tgError(message),
    sides.length > 0 &&
      tgTable(
        null,
        sides.map(({ text, formula, si }, at) => [
          caption(at),
          h('code', {}, text.replaceAll('*', '·')),
          `[${formula}]`,
          h('span.note', {}, si),
        ]),
      ),
    assumed.length > 0 && tgNote(`Supuesto (decláralo si no es así): ${assumed.join(' · ')}`),
  ]
}

function piGroups(ctx: AppContext, declarations: string, dependent: string): Children {
  const variables = Object.entries(parseDeclarations(declarations))
  const { message, dims, matrix, repeating, groups, relation } = buckinghamPi(variables, { dependent })
  const table = tgTable(
    ['', ...variables.map(([name]) => prettyVariableName(name))],
    matrix.map((row, at) => [dims[at], ...row.map((exponent) => writeNumber(exponent, { atMost: 4 }).text)]),
  )
  table.firstElementChild!.ariaLabel = 'Matriz dimensional'
  return [
    h('p.verdict', {}, message),
    table,
    tgNote(
      `Variables repetidas: ${repeating.map(prettyVariableName).join(', ') || '—'} · dimensiones: ${dims.join(' ')}`,
    ),
    ...groups.map(({ latex }, at) =>
      h('p.un-result', {}, `Π${'₁₂₃₄₅₆₇₈₉'[at] ?? at + 1} = `, tgLatex(ctx, `\\displaystyle ${latex}`)),
    ),
    relation && h('p.un-figure', {}, relation),
    tgNote('Cada grupo Π es adimensional; cualquier producto de potencias de ellos también lo es.'),
  ]
}
