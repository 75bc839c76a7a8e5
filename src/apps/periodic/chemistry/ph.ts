import { formatSignificant as f, readOptional } from '../../../domain/chemistry/numbers.ts'
import { formatPH, solutionPH } from '../../../domain/chemistry/ph.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { emptyWithMeaning, onlyLatest } from '../../../kit/frames/only-latest.ts'
import { tgNote } from '../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { bindControls, controlBar, periodicField } from '../controls.ts'
import type { PeriodicTabContext } from '../frame.ts'
import { explainedSteps, resultTiles } from '../results.ts'
import { type Answer, type ChemTool, createAnswer } from './tool.ts'

export function createPhTool(context: PeriodicTabContext): ChemTool {
  const record = context.state.quimica.ph
  const answer = createAnswer(context, 'ph', 'pH', solve)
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
  const [K, pK] = [number('K', 'Constante', 'Ka o Kb'), number('pK', 'pK', 'pKa o pKb')]
  const constants = [K, pK].map((constant) => periodicField('', constant, 'short'))
  onlyLatest(1, K, pK)
  // The Ka of an acid is no Kb.
  for (const constant of [K, pK])
    emptyWithMeaning(constant, () => (kind.value.endsWith('debil') ? kind.value : ''), kind)
  const concentration = periodicField('concentración (mol/L)', number('C', 'Concentración', 'mol/L'))
  const isWeak = () => record.tipo.endsWith('debil')

  function solve({ tipo, C, K, pK }: typeof record): Answer {
    const { pH, pOH, H, OH, ionizacion, pasos } = solutionPH({
      tipo,
      C: readOptional(C, 'Concentración', 'mol/L'),
      ...(isWeak() && { K: readOptional(K, 'Constante', 'mol/L'), pK: readOptional(pK, 'pK') }),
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

  function update() {
    for (const [at, field] of constants.entries()) {
      field.hidden = !isWeak()
      field.firstElementChild!.textContent = `${at ? 'pK' : 'K'}${record.tipo === 'base-debil' ? 'b' : 'a'}`
    }
    answer.update()
  }
  update()

  return {
    el: h(
      'section',
      {},
      controlBar(periodicField('tipo', kind, 'wide'), concentration, ...constants),
      tgNote(
        'Ejemplos: ácido acético Ka = 1.8e-5 · amoníaco Kb = 1.8e-5 · ácido fórmico Ka = 1.8e-4 · HF Ka = 6.8e-4. Monopróticos, a 25 °C (Kw = 10⁻¹⁴).',
      ),
      answer.el,
    ),
    menu: [{ label: 'Insertar el pH en la calculadora', run: answer.insert }],
  }
}

const scale = (pH: number) =>
  h(
    '.pt-ph',
    { role: 'img', 'aria-label': `Escala de pH: ${f(pH, 3)}` },
    h('i', { style: { left: `${(100 * Math.min(14, Math.max(0, pH))) / 14}%` } }),
    [0, 7, 14].map((tick) => h('span', {}, tick)),
  )
