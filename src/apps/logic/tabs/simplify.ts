import { formulaToText, formulaVariables, parseFormula } from '../../../domain/logic/formula.ts'
import {
  booleanText,
  type Implicant,
  implicantPattern,
  implicantTerm,
  minimizeBoolean,
  parseMintermList,
} from '../../../domain/logic/minimize.ts'
import { formulaMinterms } from '../../../domain/logic/truth.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { createKitForm, createKitOutput, kitButton, kitSplit } from '../../../kit/frames/kit/kit-form.ts'
import { kitBadge, kitCard, kitLazyFold, kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ARROWS } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { drawKarnaughMap, groupColour, type KarnaughMap } from '../drawings/karnaugh.ts'
import { minimizeSteps } from './minimize-steps.ts'
import {
  CONNECTIVE_KEYS,
  type LogicTab,
  type LogicTabContext,
  readingNotes,
  someOf,
  typeset,
} from './parts.ts'

interface Problem {
  vars: string[]
  ones: number[]
  free: number[]
}

/** Typesetting more terms than these would hold the page up. */
const MOST_TYPESET = 16

export function createSimplifyTab(context: LogicTabContext): LogicTab {
  const { ctx, state, persist } = context
  const form = createKitForm(context, 'logic')
  let problem: Problem = { vars: [], ones: [], free: [] }
  let map: KarnaughMap | undefined
  const [mapPlace, legend] = [h('div'), h('ul.lg-legend')]

  function readProblem(): Problem {
    const formula = state.simpMode === 'formula' ? form.read('simpFormula', parseFormula) : undefined
    const vars = formula ? formulaVariables(formula) : form.read('simpVars', readVariables)
    if (!vars.length) throw new Error('La fórmula no tiene variables.')
    if (vars.length > 10) throw new Error('Máximo 10 variables para simplificar.')
    const rows = (key: 'simpOnes' | 'simpDcs') =>
      form.read(key, (text) => parseMintermList(text, vars.length))
    const [ones, free] = [formula ? formulaMinterms(formula, vars) : rows('simpOnes'), rows('simpDcs')]
    return { vars, ones: ones.filter((row) => !free.includes(row)), free }
  }

  /** The map stays the same element while its variables do. */
  function showMap(groups: Implicant[], isNew: boolean) {
    const { vars, ones, free } = problem
    if (vars.length < 2 || vars.length > 6) {
      map = undefined
      return mapPlace.replaceChildren(
        kitNote('El mapa se dibuja con 2 a 6 variables; con más, usa los pasos de Quine-McCluskey.'),
      )
    }
    if (isNew || !map) {
      map = drawKarnaughMap(vars, toggle)
      const enter = kitButton(
        'Recorrer las celdas',
        () => map!.grid[0]![0]!.focus(),
        'ghost',
        'Las flechas eligen una celda, enter la cambia y esc sale',
      )
      mapPlace.replaceChildren(kitCard(`Mapa de Karnaugh · ${vars.length} variables`, map.el, legend, enter))
    }
    map.show((row) => (ones.includes(row) ? '1' : free.includes(row) ? 'X' : '0'), groups, state.simpShow)
    const line = (implicant: Implicant, k: number) => {
      const term = formulaToText(implicantTerm(implicant, vars, state.simpShow))
      const text = `${implicantPattern(implicant, vars.length)}  →  ${state.simpShow === 'pos' && implicant.mask < 2 ** vars.length - 1 ? `(${term})` : term}`
      return h('li', {}, h('i', { style: { background: groupColour(k) } }), text)
    }
    legend.replaceChildren(...groups.map(line))
  }

  const notes = () => (state.simpMode === 'formula' ? readingNotes(context, ['simpFormula'], load) : [])
  const output = createKitOutput(() => {
    const before = problem.vars.join()
    try {
      problem = readProblem()
    } catch (error) {
      map = undefined
      mapPlace.replaceChildren()
      throw error
    }
    const { vars, ones, free } = problem
    const result = minimizeBoolean(vars, ones, free)
    showMap(result[state.simpShow].implicants, vars.join() !== before)
    const side = (kind: 'sop' | 'pos') => {
      const { implicants, formula, isMinimal } = result[kind]
      return [
        h('p.lg-boolean', {}, kitBadge(kind.toUpperCase()), ` ${booleanText(implicants, vars, kind)}`),
        implicants.length <= MOST_TYPESET
          ? typeset(ctx, formula)
          : kitNote(`${implicants.length} términos: demasiados para escribirlos con conectivos.`),
        !isMinimal &&
          h(
            'p.warning',
            {},
            'La búsqueda se detuvo antes de terminar: esta expresión es correcta, pero puede no ser mínima.',
          ),
      ]
    }
    const given = `Σm(${someOf(ones)})${free.length ? ` + d(${someOf(free)})` : ''} · variables ${vars.join(', ')}`
    return [
      kitCard('Expresión mínima', side('sop'), side('pos'), kitNote(given)),
      kitLazyFold('Quine-McCluskey paso a paso', () => minimizeSteps(result.sop.qm, vars.length, ones)),
    ]
  }, notes)

  /** 0 → 1 → X → 0 */
  function toggle(row: number) {
    const { vars, ones, free } = problem
    const listed = (rows: number[], has: boolean) =>
      [...rows.filter((other) => other !== row), ...(has ? [row] : [])]
        .sort((one, other) => one - other)
        .join(', ')
    state.simpOnes = listed(ones, !ones.includes(row) && !free.includes(row))
    state.simpDcs = listed(free, ones.includes(row))
    Object.assign(state, { simpMode: 'minterms', simpVars: vars.join(', ') })
    persist()
    load()
  }

  function load() {
    form.sync()
    byFormula.hidden = state.simpMode !== 'formula'
    byMinterms.hidden = !byFormula.hidden
    output.show()
  }

  function walkMap({ action, ascii }: KeyEvent): boolean {
    const grid = map?.grid ?? []
    const cell = document.activeElement as SVGElement
    const i = grid.findIndex((row) => row.includes(cell))
    if (i < 0) return false
    const move = ARROWS[action ?? '']
    if (move)
      grid
        .at((i + move.down) % grid.length)!
        .at((grid[i]!.indexOf(cell) + move.right) % grid[i]!.length)!
        .focus()
    else if (action === 'enter' || ascii === ' ') cell.dispatchEvent(new Event('click'))
    else if (action === 'esc') mapPlace.querySelector('button')!.focus()
    else return false
    return true
  }

  const plain = { sym: 'plain' } as const
  const byFormula = h(
    '.lgk-stack',
    {},
    form.field('simpFormula', 'Fórmula', '¬A ∧ ¬B ∨ A ∧ B ∧ C'),
    form.symbols(CONNECTIVE_KEYS),
  )
  const byMinterms = h(
    '.lgk-stack',
    {},
    form.field('simpVars', 'Variables (o su número)', 'A, B, C, D', plain),
    form.field('simpOnes', 'Mintérminos Σm', '0, 1, 2, 5-7', plain),
  )
  const choices = h(
    '.row',
    {},
    form.choice(
      'simpMode',
      'Entrada',
      optionsOf({ formula: 'Desde una fórmula', minterms: 'Desde mintérminos' }),
      load,
    ),
    form.choice(
      'simpShow',
      'Agrupar',
      optionsOf({ sop: 'Agrupar unos (SOP)', pos: 'Agrupar ceros (POS)' }),
      load,
    ),
  )
  return {
    el: kitSplit(
      [
        choices,
        byFormula,
        byMinterms,
        h(
          '.row',
          {},
          form.field('simpDcs', 'Indiferencias (X)', '—', plain),
          kitButton('Simplificar', output.show, 'primary'),
        ),
        kitNote(
          'Toca una celda del mapa para cambiarla (0 → 1 → X). Numeración: la primera variable es el bit más significativo.',
        ),
      ],
      mapPlace,
      output.el,
    ),
    fields: form.fields,
    run: output.show,
    onKey: walkMap,
    onShow: () => void (output.el.hasChildNodes() || load()),
    load,
  }
}

function readVariables(text: string): string[] {
  if (/^\s*\d+\s*$/.test(text)) {
    if (Number(text) < 1 || Number(text) > 10) throw new Error('Entre 1 y 10 variables.')
    return [...'ABCDEFGHIJ'.slice(0, Number(text))]
  }
  const names = text.split(/[\s,;]+/).filter(Boolean)
  if (!names.length) throw new Error('Escribe las variables (A, B, C) o su número.')
  if (new Set(names).size < names.length) throw new Error('Hay variables repetidas.')
  if (names.length > 10) throw new Error('Máximo 10 variables.')
  return names
}
