import { optionsOf } from '../../../kit/frames/controls.ts'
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
import { MAX_TEXT, systemOf, type VectorFieldModel } from '../fields/model.ts'
import { SYSTEM_IDS, SYSTEMS } from '../fields/systems.ts'
import type { VectorTabContext } from '../state.ts'
import { nameLatex, previewLatex } from '../writing/latex.ts'
import { analysisCards } from './analysis.ts'
import { directionalSection, identitiesSection } from './field-sections.ts'
import { createOutput, type ExprField, exprField, fieldRow } from './parts.ts'

/** The system, the field, and its analysis. */
export function createFieldTab(api: VectorTabContext): TgTab & { analyze(): void } {
  const { ctx, model } = api
  const output = createOutput(api)
  const [inputsBox, scaleLine, sectionsBox] = [h('.vc-stack'), h('.vc-scales'), h('.vc-stack')]
  let inputs: ExprField[] = []
  let sections: { el: HTMLElement; clear(): void }[] = []

  const systems = SYSTEM_IDS.map((id) => [id, SYSTEMS[id].label] as const)
  const system = tgSelect('Sistema de coordenadas', systems, model.system, (system) => reshape({ system }))
  const kind = tgSelect(
    'Tipo de campo',
    optionsOf({ scalar: 'Escalar f', vector: 'Vectorial F' }),
    model.kind,
    (kind) => reshape({ kind }),
  )
  const parameter = exprField(api, 'a =', 'Parámetro a', model.a, {
    preview: false,
    onInput: (a) => edit({ a }),
  })
  const constants = tgTextField(
    'Constantes',
    model.consts,
    (consts) => {
      edit({ consts })
      for (const input of inputs) input.refresh()
    },
    { title: 'Constantes, p. ej. k=1, q=2', placeholder: 'k=1, q=2  (para integrar y graficar)', live: true },
  )
  constants.querySelector('input')!.maxLength = MAX_TEXT

  const customRow = (key: keyof typeof model.custom, labels: string[], then?: () => void) =>
    fieldRow(
      labels.map((label, i) =>
        exprField(api, label, label.replace('_', ''), model.custom[key][i]!, {
          preview: key !== 'coords',
          onInput(text) {
            model.custom[key][i] = text.trim()
            api.persist()
            then?.()
          },
        }),
      ),
    )
  const custom = tgSection(
    'Sistema personalizado',
    tgNote(
      'Coordenadas ortogonales definidas por sus factores de escala. r(q) y su inversa son opcionales (para integrar y graficar).',
    ),
    customRow('coords', ['q_1', 'q_2', 'q_3'], () => {
      reload()
      api.reshape()
    }),
    customRow('h', ['h_1', 'h_2', 'h_3'], showScales),
    customRow('toCart', ['x', 'y', 'z']),
    customRow('fromCart', ['q_1(x,y,z)', 'q_2(x,y,z)', 'q_3(x,y,z)']),
  )
  custom.classList.add('vc-custom')

  function edit(changes: Partial<VectorFieldModel>) {
    Object.assign(model, changes)
    api.persist()
  }

  function reshape(changes: Partial<VectorFieldModel>) {
    edit(changes)
    reload()
    api.reshape()
  }

  function showScales() {
    const { coords, h, dims } = systemOf(model)
    const factors = coords
      .slice(0, dims)
      .map((q, i) => `h_{${nameLatex(q)}} = ${previewLatex(h[i]!, model) ?? '?'}`)
    tgFill(
      scaleLine,
      factors.map((latex) => tgLatex(ctx, latex)),
    )
  }

  function reload() {
    clear()
    const { coords, dims, param } = systemOf(model)
    const names = coords.slice(0, dims).map(nameLatex)
    system.set(model.system)
    kind.set(model.kind)
    parameter.el.hidden = !param
    custom.hidden = model.system !== 'custom'
    const component = (q: string, i: number) =>
      exprField(api, `F_{${q}}\\,\\hat e_{${q}}:`, `Componente ${coords[i]}`, model.F[i] || '0', {
        onInput(text) {
          model.F[i] = text
          api.persist()
        },
      })
    const isScalar = model.kind === 'scalar'
    inputs = isScalar
      ? [exprField(api, `f(${names}) =`, 'Campo f', model.f, { onInput: (f) => edit({ f }) })]
      : names.map(component)
    sections = [...(isScalar ? [directionalSection(api)] : []), identitiesSection(api)]
    tgFill(
      inputsBox,
      inputs.map(({ el }) => el),
    )
    tgFill(
      sectionsBox,
      sections.map(({ el }) => el),
    )
    showScales()
  }

  function clear() {
    for (const part of [output, ...sections]) part.clear()
  }

  const analyze = () =>
    output.ask('Calculando con SymPy…', 'analyze', undefined, ({ data }) => analysisCards(api, data))
  const plot = () => api.plot({ title: model.kind === 'scalar' ? 'f y ∇f' : 'F', kind: model.kind })

  reload()
  const form = h(
    '.vc-stack',
    {},
    h('.vc-row', {}, system, kind),
    parameter.el,
    custom,
    inputsBox,
    scaleLine,
    constants,
    tgRow(tgButton('Calcular', analyze, { primary: true }), tgButton('Graficar campo', plot)),
  )
  return {
    el: h('.vc', {}, formAndFigure({ form, figure: output.el, details: sectionsBox })),
    answer: output.el,
    render() {},
    analyze,
    compute: analyze,
    destroy: clear,
    menu: () => [
      {
        label: 'Calcular operadores',
        run() {
          api.expectAnswer()
          analyze()
        },
      },
      optionsMenu('Sistema', systems, (system) => reshape({ system })),
      model.kind === 'scalar'
        ? { label: 'Cambiar a campo vectorial', run: () => reshape({ kind: 'vector' }) }
        : { label: 'Cambiar a campo escalar', run: () => reshape({ kind: 'scalar' }) },
      { label: 'Graficar campo', run: plot },
    ],
  }
}
