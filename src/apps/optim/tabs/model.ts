/*
 * Edits the model text that is kept in the shared state, and shows it as a formula and in standard
 * form. Typing reaches `compute` through a short timer, while a committed change, a loaded example
 * or a render gets there at once. Each computation saves the state, parses the text and rebuilds
 * the description, and a parse error takes the place of the answer. Solving is left to the other
 * tabs, which the links open.
 */
import { heading, labelled, optionsOf, textButton } from '../../../kit/frames/controls.ts'
import { type NxView, nxBox, nxForm } from '../../../kit/frames/numeric/numeric-frame.ts'
import { tgExampleList, tgFill } from '../../../kit/frames/tool-parts.ts'
import { choicesMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { MODEL_EXAMPLES } from '../examples.ts'
import { lpModelToLatex, standardFormToLatex } from '../linear/latex.ts'
import { parseLpModel } from '../linear/model.ts'
import { buildStandardForm } from '../linear/standard-form.ts'
import type { OptimApi } from '../state.ts'
import { bullets, caveats, createAnswer, formula, scrollSideways, section } from './parts.ts'

export function createModelView({ state, persist, setTab, expectAnswer }: OptimApi): NxView {
  const answer = createAnswer()
  let pause: ReturnType<typeof setTimeout> | undefined
  const label = 'Modelo (max/min en la 1.ª línea; luego una restricción por línea o separadas por «;»)'
  const form = nxForm(
    [{ key: 'text', label, type: 'textarea', size: 'wide', said: false }],
    state.model,
    compute,
  )
  form.inputs.text.setAttribute('rows', '7')
  // Until the pause ends, the answer on show belongs to the former text and is marked stale.
  form.inputs.text.addEventListener('input', () => {
    // The answer follows line by line, and so do the steps back.
    form.inputs.text.removeAttribute('data-edited')
    answer.el.setAttribute('data-stale', '')
    clearTimeout(pause)
    // Each keystroke restarts the wait: with keys at 0 and 200 ms, the computation comes at 600
    // ms.
    pause = setTimeout(compute, 400)
  })

  function compute() {
    // A change committed during the pause computes now, and the pending timer would only do the
    // same work again.
    clearTimeout(pause)
    answer.el.removeAttribute('data-stale')
    persist()
    // Parsing happens inside the work function so that what it throws is shown as the answer's
    // error.
    answer.compute(
      () => describe(parseLpModel(state.model.text)),
      (parts) => tgFill(answer.el, ...parts),
    )
  }
  function render() {
    form.sync()
    compute()
  }
  function load(text: string) {
    state.model.text = text
    // The list of integer variables names those of the former model. If it stayed, the integer tab
    // could reject them as unknown; empty, it falls back on what the new text declares.
    state.integer.ints = ''
    render()
  }

  const examples = choicesMenu('Ejemplos', MODEL_EXAMPLES, load)
  const links = LINKS.map(([tab, name]) => textButton(name, () => setTab(tab)))
  const el = h(
    '.op-columns',
    {},
    h(
      '.op-out',
      {},
      form.el,
      labelled('Ejemplos', tgExampleList(examples, 'Cargar un ejemplo')),
      h('.row', {}, links),
      section('Sintaxis', nxBox('help', SYNTAX)),
    ),
    answer.el,
  )
  return {
    el,
    render,
    // This tab has nothing of its own to solve, so running it moves on to the simplex tab.
    run() {
      setTab('simplex')
      expectAnswer()
    },
    handleKey: scrollSideways(el),
    // Stops a pending computation from firing after the tab is hidden.
    onHide: () => clearTimeout(pause),
    menu: () => [examples],
  }
}

/**
 * Builds the standard form once and takes its formula, the counts and the notes from it, so that
 * they agree with one another.
 */
function describe(model: ReturnType<typeof parseLpModel>) {
  const form = buildStandardForm(model)
  // Counts columns by their kind: 's' for slacks, 'e' for excesses and 'a' for artificials. A
  // count of artificials above zero adds the remark on big M and two phases.
  const count = (kind: string) => form.cols.filter((col) => col.kind === kind).length
  const { vars, cons } = model
  return [
    caveats(model, false),
    heading('Modelo'),
    formula(lpModelToLatex(model)),
    nxBox(
      'help',
      `${vars.length} variables de decisión y ${cons.length} restricciones. `,
      vars.length === 2 && 'Con 2 variables se puede usar el método gráfico.',
    ),
    heading('Forma estándar'),
    formula(standardFormToLatex(form, model.objName)),
    nxBox(
      'help',
      `Holguras: ${count('s')} · excesos: ${count('e')} · artificiales: ${count('a')}`,
      count('a') ? ' (requieren gran M o dos fases).' : '.',
    ),
    bullets(form.notes),
  ]
}

/**
 * The keys are the tab names handed to `setTab`.
 */
const LINKS = optionsOf({
  graph: 'Método gráfico',
  simplex: 'Simplex',
  dual: 'Dual y sensibilidad',
  integer: 'Entera',
})

/**
 * Written by hand and not derived from the parser, so a change in the accepted syntax needs one
 * here too.
 */
const SYNTAX =
  'max z = 3x1 + 5x2 · restricciones con <=, >= o = (también ≤ ≥) · coeficientes enteros, decimales o fracciones (3/2x) · «libre x3» para variables sin signo · «x <= 0» para no positivas · «entera x1, x2» y «binaria y» para la pestaña Entera. Todas las demás variables son ≥ 0.'
