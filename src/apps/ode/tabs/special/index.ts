import { optionsOf } from '../../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import {
  formAndFigure,
  type TgTab,
  tgButton,
  tgExamples,
  tgNote,
  tgRow,
  tgSelect,
} from '../../../../kit/frames/tool-frame.ts'
import { optionsMenu } from '../../../../kit/menu.ts'
import { controlsFor, focusMenu } from '../../parts/controls.ts'
import { createOutput } from '../../parts/output.ts'
import { createOdePlane } from '../../parts/plane.ts'
import type { OdeApi, OdeState } from '../../state.ts'
import { SERIES_EXAMPLES } from './series.ts'
import { settleSection, TOPICS } from './topics.ts'

export function createSpecialTab(api: OdeApi): TgTab {
  const state = api.state.special
  const controls = controlsFor(state, api.persist)
  const plane = createOdePlane('Funciones especiales')
  const output = createOutput(controls, [plane])
  const narrow = { size: 'narrow', onChange: compute } as const
  const fields = {
    sexpr: controls.text('EDO lineal homogénea de 2.º orden', 'sexpr', { onChange: compute }),
    x0: controls.text('x₀', 'x0', { ...narrow, empty: '0' }),
    terms: controls.text('Términos', 'terms', { ...narrow, empty: '8' }),
    nmax: controls.text('n máximo', 'nmax', narrow),
    a: controls.text('a', 'a', narrow),
    b: controls.text('b', 'b', narrow),
    z0: controls.text('z₀ = a√(2mV₀)/ħ', 'z0', { ...narrow, size: 'half' }),
  }
  const { sexpr, ...short } = fields
  saidAs(sexpr, { name: 'EDO' })
  saidAs(fields.z0, { name: 'z₀' })
  const kind = tgSelect('Funciones', KINDS, state.kind, (kind) => change({ kind }))
  const examples = tgExamples(
    SERIES_EXAMPLES.map((sexpr) => ({ label: sexpr, run: () => change({ sexpr, x0: '', terms: '' }) })),
  )
  const equation = tgNote('x²y″ + a·x·y′ + b·y = 0')
  const chooser = unsaid(tgSelect('Tema', MODES, state.mode, (mode) => change({ mode })))

  function change(values: Partial<OdeState['special']>) {
    controls.load(values)
    showTopic()
    compute()
  }

  function showTopic() {
    chooser.set(state.mode)
    const shown: string[] = TOPICS[state.mode].parts
    for (const [name, part] of Object.entries({ ...fields, kind, examples, equation }))
      part.hidden = !shown.includes(name)
  }
  showTopic()

  function compute() {
    plane.update(null)
    output.run(
      (signal) => TOPICS[state.mode].lesson(api, signal),
      ({ figure, summary, details }) => {
        plane.show(figure, state.mode === 'well' ? ['z', ''] : undefined)
        return [[...summary, ...settleSection(state).notes.map(tgNote)], details]
      },
      state.mode === 'series' ? 'Calculando la serie con el CAS…' : undefined,
    )
  }

  return {
    ...output.lifecycle(compute, sexpr),
    el: formAndFigure({
      form: [
        chooser,
        sexpr,
        tgRow(Object.values(short), kind, tgButton('Calcular (enter)', compute, { primary: true })),
        examples,
        equation,
      ],
      answer: output.answer,
      figure: plane.el,
      isResult: true,
      details: output.details,
    }),
    menu: () => [
      optionsMenu('Funciones especiales', MODES, (mode) => change({ mode })),
      ...focusMenu(() => Object.values(fields).find((field) => !field.hidden), plane),
    ],
  }
}

const MODES = Object.entries(TOPICS).map(([id, { label }]) => [id as keyof typeof TOPICS, label] as const)
const KINDS = optionsOf({ J: 'Jₙ (1.ª especie)', Y: 'Yₙ (2.ª especie)', JY: 'Jₙ e Yₙ' })
