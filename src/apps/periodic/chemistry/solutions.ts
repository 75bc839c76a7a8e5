/*
 * Offers three calculations on solutions: concentrations from a mass of solute, the mass to weigh
 * for a given molarity, and a dilution. They share one saved record, whose `modo` decides which
 * bar is visible, which fields count and which entry of `SOLVERS` runs. An edit runs `update`,
 * which sets the visible bar before the answer is computed, and the solver returns a value with
 * its tiles and steps.
 */
import { formatSignificant as f, readOptional, readPair } from '../../../domain/chemistry/numbers.ts'
import {
  DILUTION_NAMES,
  dilution,
  prepareSolution,
  solutionFromMass,
} from '../../../domain/chemistry/solutions.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { onlyLatest } from '../../../kit/frames/only-latest.ts'
import { tgNote } from '../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { bindControls, controlBar, periodicField } from '../controls.ts'
import type { PeriodicTabContext } from '../frame.ts'
import { explainedSteps, resultTiles } from '../results.ts'
import type { PeriodicState } from '../state.ts'
import { type Answer, type ChemTool, createAnswer, onlyOf } from './tool.ts'

type Saved = PeriodicState['quimica']['disoluciones']

/**
 * The fields that belong to each mode, handed to `onlyOf`. The names don't overlap (`V` and `pV`
 * are separate volumes), so a figure typed in one mode is not taken for one of another. A new
 * field has to be listed here as well as put in its bar.
 */
const FIELDS: Record<Saved['modo'], (keyof Saved)[]> = {
  masa: ['f', 'g', 'V', 'gd', 'rho'],
  prep: ['pf', 'pM', 'pV'],
  dil: ['C1', 'V1', 'C2', 'V2'],
}

export function createSolutionsTool(context: PeriodicTabContext): ChemTool {
  const record = context.state.quimica.disoluciones
  const answer = createAnswer(
    context,
    'disoluciones',
    'Resultado',
    (fields) => SOLVERS[fields.modo](fields),
    (fields) => onlyOf(fields.modo, FIELDS, fields),
  )
  const { text, number, select } = bindControls(record, update)
  const solute = (key: keyof Saved) => periodicField('soluto', text(key, 'fórmula'))
  // A field whose caption is just its label is a short one; a longer caption gets the normal
  // width. The text for an empty field is the label too unless another is given.
  const amount = (key: keyof Saved, label: string, caption = label, empty = label) =>
    periodicField(caption, number(key, label, empty), caption === label ? 'short' : undefined)
  // Any two of them give the third.
  const mixture = [
    saidAs(amount('V', 'mL de disolución', 'volumen de disolución (mL)', 'desconocido'), { name: 'volumen' }),
    saidAs(amount('gd', 'g de disolvente', 'masa de disolvente (g)', 'desconocida'), { name: 'disolvente' }),
    amount('rho', 'g/mL', 'densidad (g/mL)', 'desconocida'),
  ]
  // With 10 g of solute, 90 g of solvent and 1 g/mL, the volume can only be 100 mL, so a third
  // figure could contradict the other two.
  onlyLatest(2, ...mixture)
  const amounts = (['C1', 'V1', 'C2', 'V2'] as const).map((key) => amount(key, DILUTION_NAMES[key]))
  // Three of the four settle the last: 50 mL at 2 mol/L brought to 0.5 mol/L makes 200 mL.
  onlyLatest(3, ...amounts)
  // The bars are built once and later only hidden or shown. Their keys must be the values of
  // `modo`, because `update` compares the two.
  const bars = {
    masa: controlBar(solute('f'), amount('g', 'g de soluto', 'masa de soluto (g)'), ...mixture),
    prep: controlBar(
      solute('pf'),
      amount('pM', 'mol/L', 'molaridad (mol/L)'),
      amount('pV', 'mL', 'volumen final (mL)'),
    ),
    dil: controlBar(
      ...amounts,
      tgNote(
        'Deja en blanco la incógnita. Usa las mismas unidades de concentración a los dos lados, y lo mismo con los volúmenes.',
      ),
    ),
  }
  const mode = select(
    'modo',
    'Qué calcular',
    optionsOf({
      masa: 'a partir de la masa de soluto',
      prep: 'preparar una disolución',
      dil: 'dilución C₁V₁ = C₂V₂',
    }),
  )

  function update() {
    for (const [name, bar] of Object.entries(bars)) bar.hidden = name !== record.modo
    answer.update()
  }
  update()

  return {
    el: h(
      'section',
      {},
      controlBar(periodicField('qué calcular', unsaid(mode), 'wide')),
      Object.values(bars),
      answer.el,
    ),
    menu: [{ label: 'Insertar el resultado en la calculadora', run: answer.insert }],
  }
}

/**
 * One solver for each mode, which the type enforces. They get texts, not numbers, and do their own
 * reading, so the name and the unit of a quantity are set here.
 */
const SOLVERS: Record<Saved['modo'], (record: Saved) => Answer> = {
  masa({ f: formula, g, V, gd, rho }) {
    const { n, molaridad, molalidad, pmm, ppm, pasos } = solutionFromMass({
      formula,
      gSoluto: readOptional(g, 'Masa de soluto', 'g'),
      Vml: readOptional(V, 'Volumen de disolución', 'mL'),
      gDisolvente: readOptional(gd, 'Masa de disolvente', 'g'),
      densidad: readOptional(rho, 'Densidad', 'g/mL'),
    })
    // Results that the given data can't settle come as null and get no tile; the moles of solute
    // are shown regardless. The value of the answer is the molarity, which may itself be null.
    const tiles = resultTiles([
      ['moles de soluto', `${f(n)} mol`],
      molaridad !== null && ['molaridad', `${f(molaridad)} M`, 'ok'],
      molalidad !== null && ['molalidad', `${f(molalidad)} m`],
      pmm !== null && ['% m/m', `${f(pmm, 4)} %`],
      ppm !== null && ['ppm', f(ppm, 4)],
    ])
    return { value: molaridad, shown: [tiles, explainedSteps(pasos)] }
  },
  prep({ pf, pM, pV }) {
    const [molarity, volume] = [
      readOptional(pM, 'Molaridad', 'mol/L'),
      readOptional(pV, 'Volumen final', 'mL'),
    ]
    // The amounts may be null here. `volume!` in the tile relies on `prepareSolution` not
    // returning when the volume is missing, so the call has to stay ahead of it.
    const { g, pasos } = prepareSolution(pf, molarity, volume)
    const tiles = resultTiles([[`para ${f(volume!)} mL hay que pesar`, `${f(g)} g`, 'ok']])
    return { value: g, shown: [tiles, explainedSteps(pasos)] }
  },
  dil({ C1, V1, C2, V2 }) {
    // Concentrations are read as one pair and volumes as another, so that both sides of the
    // equation share a unit; `given` then sorts them back into sides 1 and 2.
    const C = readPair([DILUTION_NAMES.C1, DILUTION_NAMES.C2], [C1, C2], ['mol/L', 'g/L', '%'])
    const V = readPair([DILUTION_NAMES.V1, DILUTION_NAMES.V2], [V1, V2], ['mL'])
    const given = { C1: C.one, V1: V.one, C2: C.other, V2: V.other }
    const { incognita, valor, resultado, pasos } = dilution(given, { C: C.unit, V: V.unit })
    const tiles = resultTiles([[DILUTION_NAMES[incognita], resultado, 'ok']])
    return { value: valor, shown: [tiles, explainedSteps(pasos)] }
  },
}
