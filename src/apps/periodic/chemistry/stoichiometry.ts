import { prettyFormula } from '../../../domain/chemistry/formula.ts'
import { exceeds, formatSignificant as f, readOptional } from '../../../domain/chemistry/numbers.ts'
import { type ChemSpecies, parseChemEquation } from '../../../domain/chemistry/reactions/equation.ts'
import {
  convertAmount,
  limitingReagent,
  type SpeciesBalance,
} from '../../../domain/chemistry/reactions/stoichiometry.ts'
import { readNumeral } from '../../../engines/typed/numerals.ts'
import { belongsTo } from '../../../kit/frames/belonging.ts'
import { type Option, optionsOf } from '../../../kit/frames/controls.ts'
import { needed } from '../../../kit/frames/needed.ts'
import { optional } from '../../../kit/frames/optional.ts'
import { tgSection, tgTable } from '../../../kit/frames/tool-parts.ts'
import { toolList } from '../../../kit/tool-list.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { isExample } from '../../../shell/writing/examples.ts'
import { enterField, isWrittenOver } from '../../../shell/writing/field.ts'
import { bindControls, controlBar, periodicField, plainOptions, setControl } from '../controls.ts'
import type { PeriodicTabContext } from '../frame.ts'
import { explainedSteps, resultTiles, settledForm, showResult } from '../results.ts'
import type { PeriodicState } from '../state.ts'
import type { ChemTool } from './tool.ts'
import { keepWhileUsual } from './usual-unit.ts'

type Saved = PeriodicState['quimica']['estequiometria']

/** Particles have none. */
const UNITS = { g: 'g', mol: 'mol', part: undefined }
const STOICH_UNITS = optionsOf({ g: 'gramos', mol: 'moles', part: 'partículas' })

export function createStoichiometryTool({ state }: PeriodicTabContext): ChemTool {
  const record = state.quimica.estequiometria
  const reaction = reactionSection(record)
  const tools = toolList({ 'Gramos y moles': amountSection(record), 'Masas en una reacción': reaction.el })
  return { el: h('section', {}, tools), weigh: reaction.weigh }
}

function amountSection(record: Saved) {
  const output = h('.tg-out')
  const update = () =>
    showResult(output, () => {
      const { fields, note } = settledForm({ v: record.v })
      const amount = readOptional(fields.v, 'Cantidad', UNITS[record.u])
      if (amount === null) throw new Error('Escribe la cantidad.')
      const { M, g, mol, part, pasos } = convertAmount(record.f, amount, record.u)
      return [
        resultTiles([
          ['masa', `${f(g)} g`],
          ['moles', `${f(mol)} mol`, 'ok'],
          ['partículas', f(part)],
          ['M', `${f(M, 6)} g/mol`],
        ]),
        note,
        explainedSteps(pasos),
      ]
    })
  const { text, number, select } = bindControls(record, update)
  const amount = number('v', 'Cantidad', 'cantidad')
  const unit = optional(select('u', 'Unidad', STOICH_UNITS))
  // Nobody weighs 88 particles: they are grams.
  keepWhileUsual(unit, amount, (name) => name !== 'part' || (readNumeral(amount.value) ?? 1e10) >= 1e10)
  update()
  return tgSection(
    'Gramos ↔ moles ↔ partículas',
    controlBar(
      ...needed(
        periodicField('fórmula', text('f', 'Fórmula', 'H2O'), 'short'),
        periodicField('cantidad', amount, 'short'),
      ),
      periodicField('unidad', unit),
    ),
    output,
  )
}

function reactionSection(record: Saved) {
  const output = h('.tg-out')
  const bar = controlBar()
  const equation = bindControls(record, update).text('eq', 'Ecuación', 'N2 + H2 -> NH3')
  /** The equation that the bar was built for. It stays while its own fields are written in. */
  let builtFor: string | undefined
  /** Another equation is being written, and not a sign of this one corrected. */
  let isAnother = true
  for (const type of ['focusin', 'change']) equation.addEventListener(type, () => (isAnother = false))
  equation.addEventListener('beforeinput', () => (isAnother ||= isWrittenOver(equation)))
  let asked = record.pedido
  let offered: string[] = []

  function buildBar() {
    builtFor = record.eq
    bar.replaceChildren()
    const { reactivos, productos } = parseChemEquation(record.eq)
    const de = [reactivos, productos].map(formulasOf).join(' -> ')
    if (record.pedido.de === de) asked = record.pedido
    else if (isAnother) asked = { de, datos: {}, prod: '', real: '' }
    else asked.de = de
    const products = productos.map(({ txt }): Option => [txt, prettyFormula(txt)])
    // The formula of the chosen one may be being corrected.
    const at = offered.indexOf(asked.prod)
    offered = productos.map(({ txt }) => txt)
    if (!offered.includes(asked.prod)) asked.prod = offered[at] ?? offered[0]!

    const written = () => {
      record.pedido = asked
      update()
    }
    const { number, select } = bindControls(asked, written)
    const amounts = reactivos.map(({ txt }) => {
      asked.datos[txt] ??= { v: '', u: 'g' }
      const amount = bindControls(asked.datos[txt], written)
      return [
        optional(amount.number('v', `Cantidad de ${txt}`), 'en exceso'),
        amount.select('u', `Unidad de ${txt}`, plainOptions(['g', 'mol'])),
      ]
    })
    const product = select('prod', 'Producto obtenido', products)
    const real = optional(number('real', 'Masa real de producto'), 'sin pesar')
    belongsTo(real, product, ...amounts.flat())
    bar.append(
      ...reactivos.map(({ txt }, k) => periodicField(prettyFormula(txt), amounts[k]!)),
      periodicField('producto obtenido', product),
      periodicField('masa real (g)', real, 'short'),
    )
  }

  /** Whoever writes an amount does not have the example's others: left blank, they are in excess. */
  function forgetExample({ target }: Event) {
    const amounts = [...bar.querySelectorAll<HTMLInputElement>('.pt-pair input')]
    if (!amounts.includes(target as HTMLInputElement)) return
    for (const other of amounts)
      if (other !== target && other.value && isExample(other)) setControl(other, '')
  }
  bar.addEventListener('input', forgetExample, true)

  function update() {
    showResult(output, () => {
      if (builtFor !== record.eq) buildBar()
      return workedReaction(record.eq, asked)
    })
  }
  update()
  return {
    el: tgSection(
      'Reactivo limitante y rendimiento',
      periodicField('ecuación (se balancea sola)', equation),
      bar,
      output,
    ),
    /** What is typed next is the amount of the first reactant. */
    weigh(reaction: string) {
      isAnother = true
      setControl(equation, reaction)
      enterField(bar.querySelector('input') ?? equation)
    },
  }
}

/** The same in whichever order they are written. */
const formulasOf = (side: readonly ChemSpecies[]) =>
  side
    .map(({ txt }) => txt)
    .sort()
    .join(' + ')

function workedReaction(eq: string, { datos, real, prod }: Saved['pedido']) {
  const { reactivos, productos } = parseChemEquation(eq)
  const masses = reactivos.map(({ txt }) => [txt, datos[txt]!.v])
  const { fields, note } = settledForm<Record<string, string>>({ real, ...Object.fromEntries(masses) })
  const amounts = reactivos.map(({ txt }) => {
    const { u } = datos[txt]!
    const valor = readOptional(fields[txt]!, `Cantidad de ${prettyFormula(txt)}`, u)
    return valor === null ? null : { valor, unidad: u }
  })
  const { texto, especies, limitante, rendimiento, pasos } = limitingReagent(eq, amounts, {
    real: readOptional(fields.real!, 'Masa real', 'g'),
    indiceProducto: productos.findIndex(({ txt }) => txt === prod),
  })
  return [
    h('p.pt-big', {}, h('b', {}, texto)),
    resultTiles(
      especies
        .filter((species) => !species.esReactivo)
        .map(({ txt, gFinal }) => [`${txt} que se forma`, `${f(gFinal)} g`, 'ok']),
    ),
    tgTable(
      ['especie', 'coef.', 'M (g/mol)', 'inicial (mol)', 'reacciona (mol)', 'final (mol)', 'final (g)'],
      especies.map((species, k) => rowOf(species, k === limitante)),
    ),
    rendimiento !== null &&
      resultTiles([['rendimiento', `${f(rendimiento, 4)} %`, exceeds(rendimiento, 100) ? 'warn' : 'ok']]),
    note,
    explainedSteps(pasos),
  ]
}

function rowOf(
  { txt, coef, M, esReactivo, mol0, molReacciona, molFinal, gFinal }: SpeciesBalance,
  isLimiting: boolean,
) {
  const lead = [isLimiting ? `${txt} (limitante)` : txt, coef, f(M, 6)]
  return esReactivo && mol0 === null
    ? [...lead, 'en exceso', f(molReacciona), '—', '—']
    : [...lead, f(mol0 ?? 0), f(molReacciona), f(molFinal), f(gFinal)]
}
