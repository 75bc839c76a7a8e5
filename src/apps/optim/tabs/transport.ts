/*
 * Runs the tab where transport and assignment problems are typed in and solved. One form serves
 * both: the mode decides which fields are shown, which texts are read and which solver runs. Any
 * change is merged into the shared settings, saved and rendered, and rendering also starts a new
 * calculation. The solvers are generators run in slices under an abort signal, and their parts
 * fill the answer when they are done.
 */
import { parseMatrixText, parseVectorText } from '../../../engines/numeric/numerical-tools.ts'
import { runInSlices } from '../../../engines/slices.ts'
import {
  type Guess,
  guessTexts,
  isDoubtful,
  isToTell,
  settleNumerals,
} from '../../../engines/tree/number-marks.ts'
import { optionsOf, textButton } from '../../../kit/frames/controls.ts'
import { type NxView, nxBox, nxForm } from '../../../kit/frames/numeric/numeric-frame.ts'
import { tgFill } from '../../../kit/frames/tool-parts.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { OptimApi, OptimState } from '../state.ts'
import { readEntry } from '../transport/table.ts'
import { solveTransport } from '../transport/transport.ts'
import { answering, createAnswer, showOnly } from './parts.ts'
import { describeAssignment, describeTransport } from './transport-tables.ts'

export function createTransportView({ state, persist }: OptimApi): NxView {
  const settings = state.transport
  const answer = createAnswer()
  const form = nxForm(FIELDS, settings, () => change({}))

  // Reads the numbers with one common judgement on their notation, solves, and puts a warning in
  // front when a doubtful number was read in a way worth telling.
  async function solve(signal: AbortSignal) {
    const doubts: Guess[] = []
    const { mode, cost, supply, demand, acost } = settings
    // Collects the numerals of the current problem, so that they can be judged together. The
    // pattern must end in a digit: "1.200, 3" gives "1.200" and "3", without the separating comma.
    // A text with no digits makes match return null, hence the empty list.
    const entries = (mode === 'assign' ? acost : `${cost} ${supply} ${demand}`).match(/[\d.,]*\d/g) ?? []
    const settle = settleNumerals(entries, { areWhole: true })
    const parts = await describe(signal, (entry) => {
      const guess = isDoubtful(entry) ? settle(entry) : undefined
      if (guess && isToTell(guess)) doubts.push(guess)
      // A number without a guess is read just as it was typed.
      return readEntry(guess?.read ?? entry)
    })
    // The doubts are gathered while describe reads the texts, so this test has to come after the
    // await although the warning stands first.
    return [doubts.length > 0 && nxBox('warn', guessTexts(doubts).join(' ')), ...parts]
  }
  async function describe(signal: AbortSignal, read: typeof readEntry) {
    const { mode, method, sense } = settings
    const matrix = (key: 'cost' | 'acost') => form.read(key, (text) => parseMatrixText(text, read))
    const list = (key: 'supply' | 'demand', name: string) =>
      form.read(key, (text) => {
        // An empty list gets a message that names what is lacking, before the parser sees the
        // text.
        if (!text.trim()) throw new Error(`Faltan las ${name}.`)
        return parseVectorText(text, read)
      })
    // Assignment returns before the transport texts are read, so a mistake in those hidden fields
    // cannot stop it.
    if (mode === 'assign') return runInSlices(describeAssignment(await matrix('acost'), sense), signal)
    // The texts are read one after another: costs, supplies, demands. When several are faulty, the
    // first in that order is the one reported.
    const problem = {
      costs: await matrix('cost'),
      supply: await list('supply', 'ofertas'),
      demand: await list('demand', 'demandas'),
    }
    const result = await runInSlices(solveTransport(problem, method, sense), signal)
    // The method must be one of the ids in METHODS, since its label is looked up there without a
    // fallback.
    return describeTransport(result, METHODS.find(([id]) => id === method)![1], sense)
  }
  const run = () => answer.compute(solve, (parts) => tgFill(answer.el, parts))
  // The form is synchronised first because the menu can alter the settings without touching its
  // fields; then the fields of the other problem are hidden and the calculation starts.
  function render() {
    form.sync()
    showOnly(form, [
      'mode',
      'sense',
      ...(settings.mode === 'assign' ? ['acost'] : ['cost', 'supply', 'demand', 'method']),
    ])
    run()
  }
  function change(fields: Partial<OptimState['transport']>) {
    Object.assign(settings, fields)
    persist()
    render()
  }

  const button = h('p.row', {}, textButton('Calcular', run, { primary: true }))
  const el = h('.op-columns', {}, h('.op-out', {}, form.el, button), answer.el)
  return {
    ...answering(el, answer, run, render),
    // Choosing an initial solution also switches to transport, because the method plays no part in
    // an assignment.
    menu: () => [
      optionsMenu('Transporte: solución inicial', METHODS, (method) => change({ mode: 'transport', method })),
      { label: 'Asignación (húngaro)', run: () => change({ mode: 'assign' }) },
    ],
  }
}

/**
 * FIELDS reads this while the module loads, so it has to be declared first; the menu offers the
 * same options.
 */
const METHODS = optionsOf({ nw: 'Esquina noroeste', mincost: 'Costo mínimo', vogel: 'Vogel' })

/**
 * The two cost matrices have separate keys, so switching between the problems keeps what was typed
 * for each.
 */
const FIELDS = [
  {
    key: 'mode',
    label: 'Problema',
    said: false,
    type: 'select',
    size: 'mid',
    options: optionsOf({ transport: 'Transporte', assign: 'Asignación (húngaro)' }),
  },
  {
    key: 'sense',
    label: 'Objetivo',
    type: 'select',
    size: 'mid',
    options: optionsOf({ min: 'Minimizar costo', max: 'Maximizar ganancia' }),
    said: false,
  },
  { key: 'cost', label: 'Costos cᵢⱼ (una fila por origen)', said: 'Costos', type: 'textarea', size: 'wide' },
  { key: 'supply', label: 'Ofertas', size: 'mid' },
  { key: 'demand', label: 'Demandas', size: 'mid' },
  { key: 'method', label: 'Solución inicial', said: false, type: 'select', options: METHODS, size: 'mid' },
  {
    key: 'acost',
    label: 'Matriz de costos (filas = agentes, columnas = tareas)',
    said: 'Costos',
    type: 'textarea',
    size: 'wide',
  },
] as const
