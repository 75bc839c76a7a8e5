import { type FiniteSet, formatSetValue, type SetValue } from '../../../domain/sets/finite-set.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import {
  createKitForm,
  createKitOutput,
  kitButton,
  kitCode,
  kitSplit,
} from '../../../kit/frames/kit/kit-form.ts'
import { kitBadge, kitCard, kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { parseSetDefinitions, universeOf } from '../algebra/evaluate.ts'
import { parseSetExpr, setNamesOf } from '../algebra/expression.ts'
import { allRegions, expressionOfRegions, regionLabel, regionOf, vennRegions } from '../algebra/regions.ts'
import { drawVennDiagram } from '../drawings/venn.ts'
import type { SetsTab, SetsTabContext } from '../state.ts'
import { large, SET_KEYS, setText } from './parts.ts'

export function createVennTab(context: SetsTabContext): SetsTab {
  const { state, persist } = context
  const form = createKitForm(context, 'sets')
  const selection = new Set<number>()
  let names: string[] = []
  let diagram: ReturnType<typeof drawVennDiagram> | undefined

  const output = createKitOutput(() => {
    const { sets } = parseSetDefinitions(state.defs)
    const node = form.read('vennExpr', parseSetExpr)
    const lists = [
      state.vennSets.split(/[\s,;]+/),
      setNamesOf(node),
      [...sets.keys()].filter((name) => name !== 'U').slice(0, 3),
      ['A', 'B'],
    ]
    const drawn = lists
      .map((list) => [...new Set(list)].filter((name) => name && name !== 'U'))
      .find(({ length }) => length)!
    if (drawn.length > 4) throw new Error('El diagrama admite hasta 4 conjuntos.')
    const shaded = vennRegions(node, drawn)
    if (drawn.join() !== names.join()) selection.clear()
    names = drawn

    const members = names.every((name) => sets.has(name)) ? names.map((name) => sets.get(name)!) : undefined
    const universe = universeOf(sets)
    const elements = members?.reduce((all, set) => all.union(set), universe).values() ?? []
    const content = allRegions(names.length).map((): SetValue[] => [])
    for (const element of elements) content[regionOf(element, members!)]!.push(element)
    const labelOf = (region: number) => {
      const inside = content[region]!
      const texts = {
        elements: listed(inside, names.length < 4 ? 4 : 2),
        count: String(inside.length),
        none: '',
      }
      return members
        ? { text: texts[state.vennMode], more: ` · ${inside.length} elemento(s): ${setText(inside, 100)}` }
        : { text: '', more: '' }
    }
    diagram = drawVennDiagram({ names, shaded, labelOf, onRegion: toggle })
    showSelection()
    const value = elements.filter((element) => shaded.includes(regionOf(element, members!)))
    const leaving = names.filter((_, i) => members && !(members[i] as FiniteSet).subsetOf(universe))
    const written =
      shaded.map((region) => `(${regionLabel(region, names)})`).join(' ∪ ') || 'ninguna región (∅)'
    return [
      kitCard(
        `Venn de ${names.join(', ')}`,
        diagram.el,
        chosen,
        h('p', {}, kitBadge(`${shaded.length} de ${content.length} regiones`), ` ${written}`),
        members
          ? kitCode(`= ${setText(value)}  (cardinal ${value.length})`)
          : kitNote('Define los conjuntos en «Operaciones» para ver los elementos en cada región.'),
        leaving.length > 0 &&
          h(
            'p.warning',
            {},
            `${leaving.join(', ')} se sale de U: el diagrama incluye también esos elementos.`,
          ),
      ),
    ]
  })

  function toggle(region: number) {
    if (!selection.delete(region)) selection.add(region)
    showSelection()
  }
  function showSelection() {
    diagram?.select(selection)
    chosen.hidden = !selection.size
    expression.textContent = expressionOfRegions([...selection], names)
  }
  function useSelection() {
    state.vennExpr = expression.textContent
    // The expression may not name every set of the diagram.
    if (setNamesOf(parseSetExpr(state.vennExpr)).length < names.length) state.vennSets = names.join(', ')
    persist()
    selection.clear()
    load()
  }
  function clearSelection() {
    selection.clear()
    showSelection()
  }
  function load() {
    form.sync()
    output.show()
  }
  const expression = large('')
  const chosen = kitCard(
    'Regiones elegidas',
    expression,
    h(
      '.row',
      {},
      kitButton('Usar como expresión', useSelection),
      kitButton('Borrar selección', clearSelection),
    ),
  )

  return {
    el: kitSplit(
      [
        form.field('vennExpr', 'Expresión a sombrear', '(A ∪ B) ∩ Cᶜ'),
        form.symbols(SET_KEYS.slice(0, 6)),
        form.field('vennSets', 'Conjuntos del diagrama (opcional)', 'A, B, C, D'),
        form.choice(
          'vennMode',
          'Rótulos',
          optionsOf({ elements: 'Ver elementos', count: 'Ver cardinales', none: 'Sin rótulos' }),
          output.show,
        ),
        kitButton('Dibujar', output.show, 'primary'),
        kitNote(
          'Hasta 4 conjuntos (con 4 se usan elipses: 16 regiones). Los elementos salen de los conjuntos definidos en «Operaciones». Toca regiones para construir una expresión.',
        ),
      ],
      output.el,
    ),
    fields: form.fields,
    run: output.show,
    onShow: output.show,
    load,
  }
}

/** 1,2,3…+4 */
function listed(values: SetValue[], most: number): string {
  const shown = values.length > most ? values.slice(0, most - 1) : values
  return (
    shown.map(formatSetValue).join(',') + (values.length > most ? `…+${values.length - shown.length}` : '')
  )
}
