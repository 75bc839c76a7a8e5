import { equationToCasText } from '../../../../engines/text/cas-text.ts'
import { readNumber } from '../../../../engines/typed/numbers.ts'
import { optionsOf } from '../../../../kit/frames/controls.ts'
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
import { FAMILY_IDS, OrthoFamilyTable } from '../../analysis/orthogonal.ts'
import { controlsFor, type Field, focusMenu } from '../../parts/controls.ts'
import { createOutput } from '../../parts/output.ts'
import { createOdePlane } from '../../parts/plane.ts'
import { readerOf } from '../../parts/reading.ts'
import { askEngine, seriesReply } from '../../replies.ts'
import type { OdeApi, OdeState } from '../../state.ts'
import { SERIES_EXAMPLES, seriesLesson } from './series.ts'
import { airy, bessel, cauchyEuler, type Lesson, oscillator, polynomials, well } from './topics.ts'

interface Topic {
  id: OdeState['special']['mode']
  label: string
  /** The first takes the focus. */
  fields: Field[]
  extras?: HTMLElement[]
  lesson(signal: AbortSignal): Lesson | Promise<Lesson>
}

export function createSpecialTab(api: OdeApi): TgTab {
  const { ctx } = api
  const state = api.state.special
  const controls = controlsFor(state, api.persist)
  const read = readerOf(state)
  const plane = createOdePlane('Funciones especiales')
  const output = createOutput(controls, [plane])
  const narrow = { size: 'narrow', onChange: compute } as const
  const equation = controls.text('EDO lineal homogénea de 2.º orden', 'sexpr', { onChange: compute })
  const x0 = controls.text('x₀', 'x0', narrow)
  const terms = controls.text('Términos', 'terms', narrow)
  const nmax = controls.text('n máximo', 'nmax', narrow)
  const [a, b] = [controls.text('a', 'a', narrow), controls.text('b', 'b', narrow)]
  const z0 = controls.text('z₀ = a√(2mV₀)/ħ', 'z0', { ...narrow, size: 'half' })
  const kinds = tgSelect('Funciones', KINDS, state.kind, (kind) => change({ kind }))

  function readN(most: number) {
    const n = Math.round(readNumber(state.nmax) ?? Number.NaN)
    return n >= 0 && n <= most ? n : read.refuse('nmax', `n debe estar entre 0 y ${most}.`)
  }
  const readCoefficient = (key: 'a' | 'b') =>
    readNumber(state[key] || '0') ?? read.refuse(key, 'a y b deben ser números.')

  async function expand(signal: AbortSignal) {
    const count = Math.round(readNumber(state.terms) ?? 0) || 8
    const request = {
      sub: 'series',
      expr: state.sexpr,
      x0: equationToCasText(state.x0.replace(',', '.')),
      terms: count,
    } as const
    return seriesLesson(ctx, await askEngine(api, signal, request, seriesReply, state, 'last'))
  }

  const topics: Topic[] = [
    {
      id: 'series',
      label: 'Series de potencias y Frobenius',
      fields: [equation, x0, terms],
      extras: [
        tgExamples(
          SERIES_EXAMPLES.map(([sexpr, x0]) => ({ label: sexpr, run: () => change({ sexpr, x0 }) })),
        ),
      ],
      lesson: expand,
    },
    {
      id: 'bessel',
      label: 'Funciones de Bessel',
      fields: [nmax],
      extras: [kinds],
      lesson: () => bessel(ctx, readN(8), state.kind),
    },
    { id: 'airy', label: 'Funciones de Airy', fields: [], lesson: () => airy(ctx) },
    {
      id: 'euler',
      label: 'Ecuación de Cauchy-Euler',
      fields: [a, b],
      extras: [tgNote('x²y″ + a·x·y′ + b·y = 0')],
      lesson: () => cauchyEuler(ctx, readCoefficient('a'), readCoefficient('b')),
    },
    {
      id: 'qho',
      label: 'Oscilador armónico cuántico',
      fields: [nmax],
      lesson: () => oscillator(ctx, readN(12)),
    },
    {
      id: 'well',
      label: 'Pozo cuadrado finito',
      fields: [z0],
      lesson() {
        const strength = readNumber(state.z0) ?? 0
        return strength > 0 && strength < 200
          ? well(ctx, strength)
          : read.refuse('z0', 'z₀ debe estar entre 0 y 200.')
      },
    },
    ...FAMILY_IDS.map((id) => ({
      id,
      label: `Polinomios de ${OrthoFamilyTable[id].name}`,
      fields: [nmax],
      lesson: () => polynomials(ctx, id, readN(10)),
    })),
  ]
  const topic = () => topics.find(({ id }) => id === state.mode)!
  const modes = topics.map(({ id, label }) => [id, label] as const)
  const chooser = tgSelect('Tema', modes, state.mode, (mode) => change({ mode }))
  const partsOf = ({ fields, extras = [] }: Topic) => [...fields, ...extras]

  function change(values: Partial<OdeState['special']>) {
    controls.load(values)
    showTopic()
    compute()
  }

  function showTopic() {
    chooser.set(state.mode)
    const own = partsOf(topic())
    for (const part of topics.flatMap(partsOf)) part.hidden = !own.includes(part)
  }
  showTopic()

  function compute() {
    plane.update(null)
    output.run(
      topic().lesson,
      ({ figure, summary, details }) => {
        plane.show(figure, state.mode === 'well' ? ['z', ''] : undefined)
        return [summary, details]
      },
      state.mode === 'series' ? 'Calculando la serie con el CAS…' : undefined,
    )
  }

  return {
    ...output.lifecycle(compute, equation),
    el: formAndFigure({
      form: [
        chooser,
        equation,
        tgRow([x0, terms, nmax, a, b, z0], kinds, tgButton('Calcular (enter)', compute, { primary: true })),
        ...topics.flatMap(({ extras = [] }) => extras.filter((extra) => extra !== kinds)),
      ],
      answer: output.answer,
      figure: plane.el,
      details: output.details,
    }),
    menu: () => [
      optionsMenu('Funciones especiales', modes, (mode) => change({ mode })),
      ...focusMenu(() => topic().fields[0], plane),
    ],
  }
}

const KINDS = optionsOf({ J: 'Jₙ (1.ª especie)', Y: 'Yₙ (2.ª especie)', JY: 'Jₙ e Yₙ' })
