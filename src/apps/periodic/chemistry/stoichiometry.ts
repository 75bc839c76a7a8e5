/*
 * Holds two tools over one saved record: a converter between grams, moles and particles, and a
 * worked reaction with its limiting reagent and yield. In the second, the equation decides which
 * fields the bar has; `reactionOf` fetches what was written before for the same reactants, and the
 * fields write into that very object. An edit to them moves the reaction to the front of
 * `record.reacciones` and computes again without rebuilding the bar. The tool also exposes
 * `weigh`, through which another tool can hand over an equation.
 */
import { prettyFormula } from '../../../domain/chemistry/formula.ts'
import { exceeds, formatSignificant as f, readOptional } from '../../../domain/chemistry/numbers.ts'
import {
  convertAmount,
  limitingReagent,
  type SpeciesBalance,
} from '../../../domain/chemistry/reactions/stoichiometry.ts'
import { choiceList, type Option, optionsOf } from '../../../kit/frames/controls.ts'
import { cut, saidAs, unsaid, withUnit } from '../../../kit/frames/given.ts'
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
import { haveSameReactants, type Reaction, reactionOf } from './reactions.ts'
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
      // Null means that the field is blank. It has to stop here, since `convertAmount` needs a
      // number.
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
  // The unit is looked up when asked for, not once, so it follows the select.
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
  const output = h('.tg-out')
  const bar = controlBar()
  const equation = unsaid(bindControls(record, update).text('eq', 'Ecuación', 'N2 + H2 -> NH3'))
  const showMass = fieldsOfChoice(bar)
  /** The equation that the bar was built for. It stays while its own fields are written in. */
  let builtFor: string | undefined
  // The object that the bar's fields write into. It may be a fresh one that is not yet in
  // `record.reacciones`; `written` puts it there at the first edit.
  let shown: Reaction | undefined
  /** The one whose amounts counted before. It is told of until one is written for another. */
  let left: Reaction | undefined
  saidAs(equation, { gone: () => (left && shown && !haveSameReactants(left, shown) ? writtenIn(left) : []) })

  // The text is noted and the bar emptied before `reactionOf` runs, which throws on an equation it
  // can't read. A half-typed equation thus leaves an empty bar, while `shown` keeps the last
  // reaction that could be read.
  function buildBar() {
    builtFor = record.eq
    bar.replaceChildren()
    const reaction = reactionOf(record.eq, record.reacciones)
    // Only a reaction with something written replaces `left`. Typing from H2 + O2 with 4 g and 16
    // g through blank reactions on the way to another one therefore still remembers the first.
    if (shown && writtenIn(shown).length) left = shown
    shown = reaction
    const { reactivos, productos } = reaction

    // Runs after a field has changed `reaction` itself. The entry with the same reactants is
    // dropped and this one goes first: writing in B turns [A, B] into [B, A]. `record.eq` is
    // unchanged, so `update` leaves the bar and the focus alone.
    function written() {
      left = undefined
      const others = record.reacciones.filter((one) => !haveSameReactants(one, reaction))
      record.reacciones = [reaction, ...others]
      update()
    }
    const masses = productos.map((species) =>
      periodicField(
        'masa real (g)',
        bindControls(species, written).number('g', 'Masa real de producto', 'sin pesar'),
        'short',
      ),
    )
    // Never −1, because `reactionOf` marks the first product when none is marked.
    const obtained = productos.findIndex(({ obtenido }) => obtenido)
    const names = productos.map(({ de }, k): Option => [String(k), prettyFormula(de)])
    const product = choiceList('Producto obtenido', names, String(obtained))
    product.addEventListener('change', () => {
      // Moves the mark so that exactly one product has it; `obtainedIn` and the yield depend on
      // that. The option values are positions as text, hence the `String(k)`.
      for (const [k, species] of productos.entries()) species.obtenido = String(k) === product.value
      showMass([masses[Number(product.value)]!])
      written()
    })
    bar.append(
      ...reactivos.map((species) => {
        const { number, select } = bindControls(species, written)
        return periodicField(prettyFormula(species.de), [
          number('v', `Cantidad de ${species.de}`, 'en exceso'),
          select('u', `Unidad de ${species.de}`, plainOptions(['g', 'mol'])),
        ])
      }),
      periodicField(
        'producto obtenido',
        saidAs(product, { value: () => (obtainedIn(reaction).g ? undefined : '') }),
      ),
    )
    showMass([masses[obtained]!])
  }

  function update() {
    // Building the bar within the callback sends the error of an unreadable equation the same way
    // as one from the calculation. It also means that `shown` is set by the time it is used.
    showResult(output, () => {
      if (builtFor !== record.eq) buildBar()
      return workedReaction(record.eq, shown!)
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
      // The equation is set first, so that the bar is rebuilt and its first input is the new
      // reactant's amount. If the bar has no input, the focus goes to the equation.
      setControl(equation, reaction)
      enterField(bar.querySelector('input') ?? equation)
    },
  }
}

const obtainedIn = ({ productos }: Reaction) => productos.find(({ obtenido }) => obtenido)!

/** The amounts and the masses of a reaction, as they are told: «H₂ 4 g». */
const writtenIn = ({ reactivos, productos }: Reaction) => [
  ...reactivos.filter(({ v }) => v).map(({ de, v, u }) => `${prettyFormula(de)} ${withUnit(cut(v), u)}`),
  ...productos
    .filter(({ g }) => g)
    .map(({ de, g }) => `masa real de ${prettyFormula(de)} ${withUnit(cut(g), 'g')}`),
]

function workedReaction(eq: string, reaction: Reaction) {
  const { reactivos, productos } = reaction
  // The amounts are keyed by position next to `real`, as in { real: '15', 0: '4', 1: '16' }, so
  // that the whole form is settled in one go.
  const { fields, note } = settledForm<Record<string, string>>({
    real: obtainedIn(reaction).g,
    ...Object.fromEntries(reactivos.map(({ v }, k) => [k, v])),
  })
  // Null stands for a reactant in excess. The list must keep the order of the equation, since
  // `limitingReagent` gets no formulas with it.
  const amounts = reactivos.map(({ de, u }, k) => {
    const valor = readOptional(fields[k]!, `Cantidad de ${prettyFormula(de)}`, u)
    return valor === null ? null : { valor, unidad: u }
  })
  // For H2 + O2 with 4 g and 16 g, there are about 2 mol and 0.5 mol; oxygen runs out first and
  // some 18 g of water form, so 15 g obtained is a yield of about 83 %.
  const { texto, especies, limitante, rendimiento, pasos } = limitingReagent(eq, amounts, {
    real: readOptional(fields.real!, 'Masa real', 'g'),
    indiceProducto: productos.indexOf(obtainedIn(reaction)),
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
  // Both branches add four cells to the three of `lead`, to match the seven headings. Without a
  // known start, a reactant has no final amount to show; a product without one started from 0.
  return esReactivo && mol0 === null
    ? [...lead, 'en exceso', f(molReacciona), '—', '—']
    : [...lead, f(mol0 ?? 0), f(molReacciona), f(molFinal), f(gFinal)]
}
