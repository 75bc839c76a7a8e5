/*
 * Checks whether a formula is homogeneous or finds the dimensionless groups of a set of variables,
 * according to the mode. Both forms exist from the start and change shows the one in use. Each
 * edit goes through change, which stores it, clears the old answer and renews the list of
 * dependent variables; compute then answers on request. The functions homogeneity and piGroups
 * turn a result into elements, and what they throw is shown by compute as an error.
 */
import { prettyVariableName } from '../../../domain/quantities/analysis/variable-names.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { type Children, optionElements } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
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
import {
  checkFormula,
  FIELDS,
  findGroups,
  HOMOGENEITY_EXAMPLES,
  MODES,
  PI_EXAMPLES,
  variablesOf,
} from '../dimensional.ts'
import { MAX_LENGTH, type UnitsApi } from '../state.ts'

export function createDimensionalTab({ ctx, state: { dim: state }, persist, expectAnswer }: UnitsApi): TgTab {
  // The key picks both the wording in FIELDS and the field of the state, so the two must use the
  // same names.
  function textField(key: keyof typeof FIELDS) {
    const [label, title, placeholder] = FIELDS[key]
    const options = { title, placeholder, wide: true, live: true }
    const field = tgTextField(label, state[key], (text) => change({ [key]: text }), options)
    field.control!.setAttribute('maxlength', `${MAX_LENGTH}`)
    return field
  }
  const [formula, decl, piVars] = [textField('formula'), textField('decl'), textField('piVars')]
  saidAs(piVars, { name: 'Variables' })
  const dependentField = tgSelect<string>('Dependiente', [], '', compute)
  const dependent = Object.assign(dependentField.control as HTMLSelectElement, {
    ariaLabel: 'Variable dependiente',
  })
  const mode = tgSelect('Modo', MODES, state.mode, (mode) => change({ mode }))
  unsaid(mode)
  const button = tgButton('', compute, { primary: true })
  const out = h('.tg-out', { 'aria-live': 'polite' })

  const example = (label: string, fields: Partial<typeof state>) => ({
    label,
    run() {
      // Emptied first, because change keeps the chosen variable if the new list has it too.
      // Without options the value is empty, and the example starts without the choice made for an
      // earlier one.
      dependent.replaceChildren()
      // The state is set before the fields are filled from it. An example of one mode leaves the
      // texts of the other as they were.
      change(fields)
      formula.set(state.formula)
      decl.set(state.decl)
      piVars.set(state.piVars)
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
    // Both forms stay in the page and just one is shown, so what was typed in the other is still
    // there on coming back.
    for (const [id] of MODES) forms[id].hidden = id !== state.mode
    button.textContent = button.title = state.mode === 'pi' ? 'Calcular Π' : 'Comprobar'
    try {
      // May throw while a declaration is being typed. It is called before the list is touched, so
      // the old options and the choice survive. The current value is likewise read before
      // replaceChildren removes the options, so a variable that is still declared stays chosen.
      const names = variablesOf(state.piVars)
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
      // The error is given the field that holds the declarations of the current mode, even where
      // the formula is the one that fails.
      tgFill(out, tgError((error as Error).message, state.mode === 'pi' ? piVars : decl))
    }
  }
  // Shows the form of the saved mode, names the button and fills the list of variables, without
  // computing.
  change({})

  return {
    el: h('.un-stack', {}, h('.un-mode', {}, mode, button), forms.check, forms.pi, out),
    render() {},
    compute,
    // Esc clears the answer but still gives false, so the key also counts as unhandled and the
    // texts stay.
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
  const { ok, homogeneous, isOpen, message, sides, assumed } = checkFormula(formula, declarations)
  // A lone expression has no sides to name. Two are left and right, and from the third on they are
  // numbered from 1, so the place 2 gives «miembro 3».
  const caption = (at: number) =>
    sides.length === 1 ? 'expresión' : (['izquierda', 'derecha'][at] ?? `miembro ${at + 1}`)
  // An open result gets no data-ok at all, as it is neither true nor false. If ok is false the
  // message is shown as an error, and the sides that were read still follow in the table.
  return [
    ok ? h('p.verdict', { 'data-ok': isOpen ? undefined : String(homogeneous) }, message) : tgError(message),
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
  const { message, dims, matrix, repeating, groups, relation } = findGroups(declarations, dependent)
  // A row for each dimension and a column for each variable. The headings come from variablesOf
  // and the numbers from findGroups, so both have to keep the variables in the same order.
  const table = tgTable(
    ['', ...variablesOf(declarations).map(prettyVariableName)],
    matrix.map((row, at) => [dims[at], ...row.map((exponent) => writeNumber(exponent, { atMost: 4 }).text)]),
  )
  table.firstElementChild!.ariaLabel = 'Matriz dimensional'
  // There are subscripts for the first nine groups; a tenth, at place 9, finds none and is written
  // Π10. An empty relation adds no line, and without repeating variables a dash stands in the
  // note.
  return [
    h('p.verdict', {}, message),
    ...groups.map(({ latex }, at) =>
      h('p.un-result', {}, `Π${'₁₂₃₄₅₆₇₈₉'[at] ?? at + 1} = `, tgLatex(ctx, `\\displaystyle ${latex}`)),
    ),
    relation && h('p.un-figure', {}, relation),
    table,
    tgNote(
      `Variables repetidas: ${repeating.map(prettyVariableName).join(', ') || '—'} · dimensiones: ${dims.join(' ')}`,
    ),
    tgNote('Cada grupo Π es adimensional; cualquier producto de potencias de ellos también lo es.'),
  ]
}
