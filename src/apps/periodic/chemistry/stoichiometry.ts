import { prettyFormula } from '../../../domain/chemistry/formula.ts'
import { exceeds, formatSignificant as f, readOptional } from '../../../domain/chemistry/numbers.ts'
import { obtainedProduct, parseChemEquation } from '../../../domain/chemistry/reactions/equation.ts'
import {
  convertAmount,
  limitingReagent,
  type SpeciesBalance,
} from '../../../domain/chemistry/reactions/stoichiometry.ts'
import { type Option, optionsOf, showOptions } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { tgSection, tgTable } from '../../../kit/frames/tool-parts.ts'
import { toolList } from '../../../kit/tool-list.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { enterField } from '../../../shell/writing/field.ts'
import {
  bindControls,
  controlBar,
  fieldsOfChoice,
  periodicField,
  plainOptions,
  setControl,
} from '../controls.ts'
import type { PeriodicTabContext } from '../frame.ts'
import { explainedSteps, resultTiles, settledForm, showResult } from '../results.ts'
import type { PeriodicState } from '../state.ts'
import type { ChemTool } from './tool.ts'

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
  const unit = unsaid(select('u', 'Unidad', STOICH_UNITS))
  const amount = saidAs(number('v', 'Cantidad', 'cantidad'), { unit: () => unit.selectedOptions[0]!.text })
  update()
  return tgSection(
    'Gramos ↔ moles ↔ partículas',
    controlBar(
      periodicField('fórmula', text('f', 'Fórmula', 'H2O'), 'short'),
      periodicField('cantidad', amount, 'short'),
      periodicField('unidad', unit),
    ),
    output,
  )
}

function reactionSection(record: Saved) {
  const asked = record.pedido
  const output = h('.tg-out')
  const bar = controlBar()
  const equation = unsaid(bindControls(record, update).text('eq', 'Ecuación', 'N2 + H2 -> NH3'))
  const product = bindControls(asked, update).select('prod', 'Producto obtenido', [])
  saidAs(product, { value: () => (weighedIn(record) ? undefined : '') })
  /** A mass of water is none of carbon dioxide. */
  const masses = new Map<string, HTMLElement[]>()
  const showMass = fieldsOfChoice(bar)
  /** The equation that the bar was built for. It stays while its own fields are written in. */
  let builtFor: string | undefined
  /** The reactants since an amount was last written: those that the equation has lost are told until then. */
  let recent = new Set<string>()

  function buildBar() {
    builtFor = record.eq
    bar.replaceChildren()
    const { reactivos, productos } = parseChemEquation(record.eq)
    const amounts = reactivos.map(({ txt }) => ({ txt, own: asked.datos[txt] ?? { v: '', u: 'g' as const } }))
    for (const { txt } of amounts) recent.add(txt)
    const gone = () =>
      [...recent]
        .filter((txt) => asked.datos[txt]?.v && !amounts.some((amount) => amount.txt === txt))
        .map((txt) => `${prettyFormula(txt)} ${asked.datos[txt]!.v} ${asked.datos[txt]!.u}`)
    saidAs(equation, { gone })
    function written() {
      for (const { txt, own } of amounts) asked.datos[txt] = own
      recent = new Set(amounts.map(({ txt }) => txt))
      update()
    }
    showOptions(
      product,
      productos.map(({ txt }): Option => [txt, prettyFormula(txt)]),
      obtainedProduct(record.eq, asked.prod),
    )
    bar.append(
      ...amounts.map(({ txt, own }) => {
        const { number, select } = bindControls(own, written)
        return periodicField(prettyFormula(txt), [
          number('v', `Cantidad de ${txt}`, 'en exceso'),
          select('u', `Unidad de ${txt}`, plainOptions(['g', 'mol'])),
        ])
      }),
      periodicField('producto obtenido', product),
    )
  }

  function update() {
    showResult(output, () => {
      if (builtFor !== record.eq) buildBar()
      const weighed = obtainedProduct(record.eq, asked.prod)
      if (!masses.has(weighed)) {
        const mass = bindControls(asked.masas, update).number(weighed, 'Masa real de producto', 'sin pesar')
        masses.set(weighed, [periodicField('masa real (g)', mass, 'short')])
      }
      showMass(masses.get(weighed)!)
      return workedReaction(record)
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
      setControl(equation, reaction)
      enterField(bar.querySelector('input') ?? equation)
    },
  }
}

/** The mass that was weighed of the product that was obtained. */
const weighedIn = ({ eq, pedido: { prod, masas } }: Saved) => masas[obtainedProduct(eq, prod)] ?? ''

function workedReaction(record: Saved) {
  const {
    eq,
    pedido: { datos, prod },
  } = record
  const { reactivos, productos } = parseChemEquation(eq)
  const masses = reactivos.map(({ txt }) => [txt, datos[txt]?.v ?? ''])
  const { fields, note } = settledForm<Record<string, string>>({
    real: weighedIn(record),
    ...Object.fromEntries(masses),
  })
  const amounts = reactivos.map(({ txt }) => {
    const { u } = datos[txt] ?? { u: 'g' }
    const valor = readOptional(fields[txt]!, `Cantidad de ${prettyFormula(txt)}`, u)
    return valor === null ? null : { valor, unidad: u }
  })
  const { texto, especies, limitante, rendimiento, pasos } = limitingReagent(eq, amounts, {
    real: readOptional(fields.real!, 'Masa real', 'g'),
    indiceProducto: productos.findIndex(({ txt }) => txt === obtainedProduct(eq, prod)),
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
