/*
 * Converts three resistances from triangle to star or back, and shows the result with both
 * drawings, the steps and an ohmmeter check. The controls call refresh, which goes through
 * createOutcome to `results`; there the fields of the chosen direction are parsed, the other
 * network is derived, and both go on to the drawings and the steps. Each direction has fields of
 * its own, so changing the mode does not overwrite the other's values.
 */
import './style.css'
import { formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  deltaOhmmeter,
  deltaToWye,
  wyeOhmmeter,
  wyeToDelta,
} from '../../../../domain/physics/electricity/resistor-networks.ts'
import { parseElectricValue } from '../../../../domain/physics/electricity/typed-values.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import { tgExamples, tgNote, tgRow, tgSection, tgSteps } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { named } from '../../kit/fields.ts'
import { formatReadings } from '../../kit/format.ts'
import { defineTab, type Lab } from '../../kit/lab.ts'
import { createOutcome, headline } from '../../kit/outcome.ts'
import { wrappedTable } from '../../kit/readouts.ts'
import { drawDeltaWye } from './drawing.ts'
import { deltaToWyeSteps, wyeToDeltaSteps } from './steps.ts'

/**
 * Values are kept as typed text, so that entries such as `4,7k` survive; `results` parses them.
 */
const FIELDS = {
  mode: named({ d2y: 'Δ → Y', y2d: 'Y → Δ' }),
  ...{ ab: '10', bc: '20', ca: '30', a: '10', b: '20', c: '40' },
}

export default defineTab('triángulo ⇄ estrella', FIELDS, (lab) => {
  const { el, refresh } = createOutcome(() => results(lab))
  // Builds the fields and examples of one direction. Both sets are created once, and the mode only
  // decides which one shows.
  function inputs(mode: keyof typeof DIRECTIONS) {
    const { keys, examples } = DIRECTIONS[mode]
    const fields = keys.map((key) =>
      lab.textField(key, `R${key} (Ω)`, refresh, { w: '84px', placeholder: '10 o 4,7k' }),
    )
    // Pairs example values with keys by position: `10, 20, 30 Ω` loads ab = 10, bc = 20 and ca =
    // 30.
    const loaders = Object.entries(examples).map(([label, values]) =>
      lab.entry(label, Object.fromEntries(keys.map((key, at) => [key, values[at]])), refresh),
    )
    const rows = h('.ph-controls', {}, tgRow(fields), tgExamples(loaders))
    return lab.showWhen(() => lab.settings.mode === mode, rows)
  }
  const form = h(
    '.ph-controls',
    {},
    tgRow(unsaid(lab.segmented('mode', 'Convertir', refresh))),
    inputs('d2y'),
    inputs('y2d'),
  )
  return { content: [form, el], compute: refresh }
})

/**
 * The order of `keys` is binding: the example values and the x, y, z of `results` follow it.
 */
const DIRECTIONS = {
  d2y: {
    keys: ['ab', 'bc', 'ca'],
    examples: {
      Equilibrada: ['30', '30', '30'],
      '10, 20, 30 Ω': ['10', '20', '30'],
      Comerciales: ['1k', '2k2', '4k7'],
    },
  },
  y2d: {
    keys: ['a', 'b', 'c'],
    examples: {
      Equilibrada: ['10', '10', '10'],
      '10, 20, 40 Ω': ['10', '20', '40'],
      Comerciales: ['470R', '1k', '3k3'],
    },
  },
} as const

function results({ settings, ctx }: Lab<typeof FIELDS>) {
  const fromDelta = settings.mode === 'd2y'
  const [x, y, z] = DIRECTIONS[settings.mode].keys.map((key) => parseElectricValue(settings[key], 'Ω')) as [
    number,
    number,
    number,
  ]
  // The triangle has to be settled first, because the star may be worked out from it. Triangle
  // values 10, 20 and 30 give a = 10·30/60 = 5, b = 10·20/60 ≈ 3.33 and c = 20·30/60 = 10.
  const delta = fromDelta ? { ab: x, bc: y, ca: z } : wyeToDelta({ a: x, b: y, c: z })
  const wye = fromDelta ? deltaToWye(delta) : { a: x, b: y, c: z }
  const [given, result] = fromDelta ? [delta, wye] : [wye, delta]
  const ohms = (R: number) => formatEngineering(R, 'Ω')
  // Each network is measured on its own, so the table is a real check: between a and b, 10 ∥ 50 ≈
  // 8.33 in the triangle and 5 + 3.33 in the star.
  const [inDelta, inWye] = [deltaOhmmeter(delta), wyeOhmmeter(wye)]
  // The rows use the triangle's keys in both modes, since they name the three pairs of nodes.
  const readings = wrappedTable(
    [
      'Entre los nudos (el tercero al aire)',
      'Triángulo: R ∥ (suma de las otras dos)',
      'Estrella: suma de las dos ramas',
    ],
    DIRECTIONS.d2y.keys.map((nodes) => [[...nodes].join(' y '), ohms(inDelta[nodes]), ohms(inWye[nodes])]),
  )
  const balanced = fromDelta ? 'de la estrella valen R_Δ / 3' : 'del triángulo valen 3·R_Y'
  // The balanced note compares parsed numbers rather than the typed text. When it does not apply,
  // `false` takes its place in the list.
  return [
    headline(formatReadings(...Object.entries(result).map(([nodes, R]) => `R${nodes} = ${ohms(R)}`))),
    x === y && y === z && tgNote(`Red equilibrada: las tres ${balanced}.`),
    h(
      '.dy-pair',
      {},
      drawDeltaWye(given, false),
      h('span', { 'aria-hidden': 'true' }, '⇄'),
      drawDeltaWye(result, true),
    ),
    tgSection('Pasos', tgSteps(ctx, (fromDelta ? deltaToWyeSteps : wyeToDeltaSteps)(delta, wye))),
    tgSection(
      'Comprobación con el óhmetro',
      readings,
      tgNote(
        'Las dos redes son equivalentes porque entre cada par de nudos miden lo mismo: por fuera no se pueden distinguir. Por eso una se puede cambiar por la otra para resolver un puente o una red que no es ni serie ni paralelo.',
      ),
    ),
  ]
}
