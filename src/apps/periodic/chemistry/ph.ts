/*
 * Works out the pH of a strong or weak acid or base from its concentration and, for the weak ones,
 * from K or pK. Choosing a kind runs `update`, which first puts the matching constant fields in
 * the bar and then has the answer computed again. `solve` reads the texts, calls `solutionPH` and
 * returns the pH with its tiles, its mark on the scale and the steps.
 */
import { formatSignificant as f, readOptional } from '../../../domain/chemistry/numbers.ts'
import { formatPH, solutionPH } from '../../../domain/chemistry/ph.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { onlyLatest } from '../../../kit/frames/only-latest.ts'
import { tgNote } from '../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { bindControls, controlBar, fieldsOfChoice, periodicField } from '../controls.ts'
import type { PeriodicTabContext } from '../frame.ts'
import { explainedSteps, resultTiles } from '../results.ts'
import { type Answer, type ChemTool, createAnswer, onlyOf } from './tool.ts'

/** Of each weak kind, its constant in both forms. */
const CONSTANTS = { 'acido-debil': ['Ka', 'pKa'], 'base-debil': ['Kb', 'pKb'] } as const

export function createPhTool(context: PeriodicTabContext): ChemTool {
  const record = context.state.quimica.ph
  const answer = createAnswer(context, 'ph', 'pH', solve, (fields) => onlyOf(fields.tipo, CONSTANTS, fields))
  const { number, select } = bindControls(record, update)
  const kind = select(
    'tipo',
    'Tipo',
    optionsOf({
      'acido-fuerte': 'ácido fuerte (HCl, HNO₃…)',
      'base-fuerte': 'base fuerte (NaOH, KOH…)',
      'acido-debil': 'ácido débil (Ka)',
      'base-debil': 'base débil (Kb)',
    }),
  )
  const concentration = periodicField('concentración (mol/L)', number('C', 'Concentración', 'mol/L'))
  const constants = Object.entries(CONSTANTS).map(([kind, [K, pK]]) => {
    const fields = [
      periodicField(K, number(K, 'Constante', K), 'short'),
      periodicField(pK, number(pK, 'pK', pK), 'short'),
    ]
    // K and pK say the same thing, since pK = −log₁₀ K: a Ka of 1.8e-5 is a pKa of 4.74. Hence the
    // limit of 1, so that the two can't disagree.
    onlyLatest(1, ...fields)
    return [kind, fields] as const
  })
  const bar = controlBar(periodicField('tipo', kind, 'wide'), concentration)
  const show = fieldsOfChoice(bar)

  // `Ka || Kb` counts on the constants of the other kind being out of the way, which is what
  // `onlyOf` is given `CONSTANTS` for. Otherwise a Ka left from an acid would win over the Kb of a
  // base.
  function solve({ tipo, C, Ka, Kb, pKa, pKb }: typeof record): Answer {
    const { pH, pOH, H, OH, ionizacion, pasos } = solutionPH({
      tipo,
      C: readOptional(C, 'Concentración', 'mol/L'),
      K: readOptional(Ka || Kb, 'Constante', 'mol/L'),
      pK: readOptional(pKa || pKb, 'pK'),
    })
    const tiles = resultTiles([
      ['pH', formatPH(pH), 'ok'],
      ['pOH', formatPH(pOH)],
      ['[H₃O⁺]', `${f(H, 4)} M`],
      ['[OH⁻]', `${f(OH, 4)} M`],
      ionizacion !== null && ['ionización', `${f(ionizacion, 3)} %`],
    ])
    return { value: pH, shown: [tiles, scale(pH), explainedSteps(pasos)] }
  }

  // The strong kinds have no entry in `constants`, so the fallback to an empty list leaves no
  // constant field in the bar.
  function update() {
    show(constants.find(([kind]) => kind === record.tipo)?.[1] ?? [])
    answer.update()
  }
  update()

  return {
    el: h(
      'section',
      {},
      bar,
      tgNote(
        'Ejemplos: ácido acético Ka = 1.8e-5 · amoníaco Kb = 1.8e-5 · ácido fórmico Ka = 1.8e-4 · HF Ka = 6.8e-4. Monopróticos, a 25 °C (Kw = 10⁻¹⁴).',
      ),
      answer.el,
    ),
    menu: [{ label: 'Insertar el pH en la calculadora', run: answer.insert }],
  }
}

/**
 * The mark is held between 0 and 14 so that it stays on the bar: pH 7 sits at 50 %, and pH −0.3 at
 * 0 %, though the label still says −0.3.
 */
const scale = (pH: number) =>
  h(
    '.pt-ph',
    { role: 'img', 'aria-label': `Escala de pH: ${f(pH, 3)}` },
    h('i', { style: { left: `${(100 * Math.min(14, Math.max(0, pH))) / 14}%` } }),
    [0, 7, 14].map((tick) => h('span', {}, tick)),
  )
