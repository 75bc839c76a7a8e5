/*
 * Builds the tab where the field is defined and analyzed. Typing writes straight into the shared
 * model and persists it, while a change of system or kind goes through reshape, which also
 * rebuilds the inputs, the folded sections and the forms of other tabs. After any edit, follow
 * updates the notices, the previews and the state of the answers. Asking for the analysis sends
 * the point along and turns the reply into cards.
 */
import { listItems } from '../../../engines/text/items.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import {
  formAndFigure,
  type TgTab,
  tgButton,
  tgFill,
  tgLatex,
  tgNote,
  tgRow,
  tgSection,
  tgSelect,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  componentsOf,
  MAX_TEXT,
  movedTo,
  strayLetters,
  systemOf,
  type VectorFieldModel,
} from '../fields/model.ts'
import { ownField } from '../fields/plotted.ts'
import { SYSTEM_IDS, SYSTEMS } from '../fields/systems.ts'
import type { VectorTabContext } from '../state.ts'
import { nameLatex, previewLatex } from '../writing/latex.ts'
import { analysisCards } from './analysis.ts'
import { directionalSection, identitiesSection } from './field-sections.ts'
import { createOutput, type ExprField, exprField, fieldRow, joinComponents, warning } from './parts.ts'

/** The system, the field, and its analysis. */
export function createFieldTab(api: VectorTabContext): TgTab & { analyze(): void } {
  const { ctx, model } = api
  const output = createOutput(api)
  const [inputsBox, scaleLine, sectionsBox] = [h('.vc-stack'), h('.vc-scales'), h('.vc-stack')]
  const [goneText, strays] = [tgNote(''), warning('')]
  let inputs: ExprField[] = []
  let sections: ReturnType<typeof identitiesSection>[] = []

  function edit(changes: Partial<VectorFieldModel>) {
    Object.assign(model, changes)
    api.persist()
  }
  /** The forms depend on the system and the kind. */
  function reshape(changes: Partial<VectorFieldModel> = {}) {
    // The model has to change first, because both this tab's forms and those of the other tabs are
    // built from it.
    edit(changes)
    reload()
    api.reshape()
  }

  /** What each kind of field held before that, until something else is written. */
  const gone: Partial<Record<VectorFieldModel['kind'], string>> = {}
  // Moves the field to another system. The texts of the old system are stored in model.left, so
  // that they can come back later.
  function changeSystem(system: VectorFieldModel['system']) {
    const { f, F } = model
    model.left[model.system] = { f, F }
    const moved = movedTo(system, model)
    const own = model.left[system]
    // An unchanged f, or the very same F array, means nothing was lost. Otherwise the old text is
    // kept for the notice that it no longer counts.
    Object.assign(gone, {
      scalar: moved.f === f ? '' : `f ${f}`,
      vector: moved.F === F ? '' : `F ${componentsOf(model).join(', ')}`,
    })
    // If the move leaves only zeros, what was last written in the target system returns. Going
    // from polar to Cartesian and back can thus recover the polar field; without a stored one the
    // zeros stay.
    reshape({
      system,
      f: (moved.f === '0' && own?.f) || moved.f,
      F: (moved.F.every((text) => text === '0') && own?.F) || moved.F,
    })
  }

  const systems = SYSTEM_IDS.map((id) => [id, SYSTEMS[id].label] as const)
  const system = saidAs(tgSelect('Sistema de coordenadas', systems, model.system, changeSystem), {
    name: 'Coordenadas',
  })
  const kind = unsaid(
    tgSelect('Tipo de campo', optionsOf({ scalar: 'Escalar f', vector: 'Vectorial F' }), model.kind, (kind) =>
      reshape({ kind }),
    ),
  )
  // The answer names those that count.
  const constants = unsaid(
    tgTextField('Constantes', model.consts, (consts) => edit({ consts }), {
      title: 'Constantes, p. ej. k=1, q=2',
      placeholder: 'k=1, q=2',
      live: true,
    }),
  )
  const pointField = tgTextField('Punto', '', (point) => edit({ point }), {
    title: 'Punto',
    holds: 'points',
    live: true,
  })
  const point = pointField.querySelector('input')!
  constants.querySelector('input')!.maxLength = point.maxLength = MAX_TEXT
  // Built once, outside reload, so typing a coordinate name rebuilds the rest of the form without
  // replacing the input in use.
  const custom = customSystem(api, reshape, showScales)

  // Only the coordinates in use are shown: the plane polar system gives factors 1 and r and leaves
  // out z. A factor without a preview shows as a question mark.
  function showScales() {
    const { coords, h: factors, dims } = systemOf(model)
    const scale = (q: string, i: number) => `h_{${nameLatex(q)}} = ${previewLatex(factors[i]!, model) ?? '?'}`
    tgFill(
      scaleLine,
      coords.slice(0, dims).map((q, i) => tgLatex(ctx, scale(q, i))),
    )
  }

  // Gives the inputs for the current system and kind: the parameter a where the system has one,
  // then either f or one component per coordinate in use.
  function fieldInputs(): ExprField[] {
    const { coords, dims, param } = systemOf(model)
    const names = coords.slice(0, dims).map(nameLatex)
    const component = (q: string, i: number) =>
      exprField(api, `F_{${q}}\\,\\hat e_{${q}}:`, `Componente ${coords[i]}`, model.F[i] || '0', {
        // `with` returns a new array, so the F stored in model.left for another system is not
        // altered by this edit.
        onInput: (text) => edit({ F: model.F.with(i, text) as typeof model.F }),
      })
    // An array in a template is joined with commas, which gives f(x,y,z).
    const f = () => exprField(api, `f(${names}) =`, 'Campo f', model.f, { onInput: (f) => edit({ f }) })
    const own = { preview: false, onInput: (a: string) => edit({ a }) }
    return [
      ...(param ? [exprField(api, 'a =', 'Parámetro a', model.a, own)] : []),
      ...(model.kind === 'scalar' ? [f()] : joinComponents(names.map(component))),
    ]
  }

  function reload() {
    const { coords, dims } = systemOf(model)
    // Has to come before `sections` is replaced, or the outputs of the old sections would no
    // longer be reachable to be cleared.
    clear()
    system.set(model.system)
    kind.set(model.kind)
    custom.hidden = model.system !== 'custom'
    point.value = model.point
    point.placeholder = coords.slice(0, dims).join(', ')
    inputs = fieldInputs()
    // The directional derivative applies to scalar fields only; the identities are offered for
    // both kinds.
    sections = [...(model.kind === 'scalar' ? [directionalSection(api)] : []), identitiesSection(api)]
    const elements = (parts: { el: HTMLElement }[]) => parts.map(({ el }) => el)
    tgFill(inputsBox, elements(inputs))
    tgFill(sectionsBox, elements(sections))
    showScales()
    // Comes last because it refreshes the inputs and sections just built.
    follow()
  }

  /** What repeats or explains the data, after any edit of them. */
  function follow() {
    const old = gone[model.kind]
    goneText.hidden = !old
    goneText.textContent = `Ya no cuenta: ${old}.`
    const names = strayLetters(model).map(withGreekSigns).join(', ')
    strays.hidden = !names
    const own = systemOf(model).coords.slice(0, systemOf(model).dims).map(withGreekSigns).join(', ')
    strays.textContent = `Se toma como constante lo que no es coordenada ni tiene valor en Constantes: ${names}. Si depende de ${own}, escribe allí su fórmula.`
    for (const { refresh } of inputs) refresh()
    for (const part of [output, ...sections]) part.follow()
  }

  function clear() {
    for (const part of [output, ...sections]) part.clear()
  }

  // Does not call expectAnswer itself; the menu entry and the loading of an example do so before
  // calling it.
  function analyze() {
    output.ask(
      'Calculando con SymPy…',
      'analyze',
      (read) => ({ point: listItems(point.value).map((text) => read(text, [])) }),
      ({ data }) => analysisCards(api, data).filter(Boolean),
    )
  }
  /** Enter in a section asks for the answer of that. */
  function compute() {
    // Sections are found by the focused element; with the focus anywhere else, the whole analysis
    // runs.
    const section = sections.find(({ el }) => el.contains(document.activeElement))
    if (section) section.compute()
    else analyze()
  }
  const plot = () => api.plot(ownField(model))

  // Fills the boxes for the first time, once every control it touches has been created.
  reload()
  const form = h(
    '.vc-stack',
    {},
    h('.vc-row', {}, system, kind),
    custom,
    goneText,
    strays,
    inputsBox,
    scaleLine,
    h('.vc-row', {}, constants, pointField),
    tgRow(tgButton('Calcular', analyze, { primary: true }), tgButton('Graficar campo', plot)),
  )
  return {
    el: h(
      '.vc',
      {
        // Typing bubbles up to here and dismisses the notice about the lost field, but only for
        // the current kind; the other keeps its own until it is shown and edited.
        oninput() {
          gone[model.kind] = undefined
          follow()
        },
      },
      formAndFigure({ form, figure: output.el, isResult: true, details: sectionsBox }),
    ),
    answer: output.el,
    render() {},
    analyze,
    compute,
    destroy: clear,
    // Built on each opening, so the entry for changing the kind offers the one not in use.
    menu: () => [
      {
        label: 'Calcular operadores',
        run() {
          api.expectAnswer()
          analyze()
        },
      },
      optionsMenu('Sistema', systems, changeSystem),
      model.kind === 'scalar'
        ? { label: 'Cambiar a campo vectorial', run: () => reshape({ kind: 'vector' }) }
        : { label: 'Cambiar a campo escalar', run: () => reshape({ kind: 'scalar' }) },
      { label: 'Graficar campo', run: plot },
    ],
  }
}

/** The user's own coordinates, by their scale factors. */
function customSystem(api: VectorTabContext, onRename: () => void, onScale: () => void) {
  const { custom } = api.model
  // Makes one row of inputs for a list of the custom system. The label serves as LaTeX and,
  // without its first underscore, as the plain name: q_1 becomes q1.
  const fieldsOf = (key: keyof typeof custom, labels: string[]) =>
    labels.map((label, i) =>
      exprField(api, label, label.replace('_', ''), custom[key][i]!, {
        preview: key !== 'coords',
        onInput(text) {
          custom[key][i] = text.trim()
          api.persist()
          // Names appear in labels throughout the forms, so a rename rebuilds them. A scale factor
          // only redraws the line of factors, and the position formulas are just saved.
          if (key === 'coords') onRename()
          if (key === 'h') onScale()
        },
      }),
    )
  const names = fieldsOf('coords', ['q_1', 'q_2', 'q_3'])
  const scales = fieldsOf('h', ['h_1', 'h_2', 'h_3'])
  const position = fieldsOf('toCart', ['x', 'y', 'z'])
  const inverse = fieldsOf('fromCart', ['q_1(x,y,z)', 'q_2(x,y,z)', 'q_3(x,y,z)'])
  for (const { input } of scales) input.placeholder = '1'
  const rows = [names, scales, position, inverse]
  const el = tgSection(
    'Sistema personalizado',
    tgNote(
      'Coordenadas ortogonales definidas por sus factores de escala. r(q) y su inversa son opcionales (para integrar y graficar).',
    ),
    rows.map(fieldRow),
  )
  el.classList.add('vc-custom')
  return el
}
