/** The sections of the derivatives tab that have functions of their own: the chain rule and the Jacobian. */
import { plainName } from '../../../engines/numeric/formula/parsing.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { dressed } from '../../../kit/frames/controls.ts'
import {
  tgButton,
  tgError,
  tgFieldsOf,
  tgFill,
  tgNote,
  tgRow,
  tgSection,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h, svgElement as svg } from '../../../shell/ui/dom.ts'
import { buildChainTree, type ChainTree, checkChain } from '../analysis/chain.ts'
import { lettersOf, readForm, readOrName, splitList } from '../analysis/reading.ts'
import { type Api, schema } from '../state.ts'
import { badge, createExactPanel, num, typesetters } from './parts.ts'

/** Built anew, with what another window has saved, a section that was asked goes on answering. */
const asked = new Set<'chain' | 'jacobian'>()

/** Like the other section, it answers again whenever one of its fields has been edited. */
export function chainSection(api: Api) {
  const form = api.state.deriv
  const field = tgFieldsOf(api, form, run)
  const { display } = typesetters(api)
  const output = h('.tg-out')
  const exact = createExactPanel(api)

  // The tree and the numeric table are filled in directly, while the symbolic result arrives
  // through the callback of `exact.ask`. Being a function declaration, it can be handed to `field`
  // above.
  function run() {
    // Marked before anything can fail, so that a section with faulty input also runs again after a
    // rebuild and shows its error.
    asked.add('chain')
    try {
      // Only the two texts of this section are passed on, so the point or the Jacobian fields of
      // the same form play no part here.
      const { settled, notes } = readForm({ z: form.z, inner: form.inner }, schema.defaults().deriv)
      const tree = buildChainTree(settled.z, settled.inner)
      const { z, indep, branches } = tree
      tgFill(
        output,
        drawTree(tree),
        notes.map(tgNote),
        tgNote(
          `Comprobación numérica en (${indep.map(withGreekSigns).join(', ')}) = (${indep.map(() => 1).join(', ')}): regla de la cadena frente a sustitución directa.`,
        ),
        tgTable(
          ['', 'cadena', 'directa'],
          checkChain(tree).map(({ name, chain, direct }) => [
            `∂z/∂${withGreekSigns(name)}`,
            num(chain),
            num(direct),
          ]),
        ),
      )
      // From a list to an object keyed by intermediate variable: x = s t; y = s + t gives the keys
      // x and y.
      const inner = Object.fromEntries(branches.map(({ name, formula }) => [name, formula.casText]))
      type Reply = { chain: { formula: string; expanded: string; result: string; check: boolean }[] }
      // `check` is the engine's own verdict and does not depend on the numeric table above.
      exact.ask<Reply>('chain', { z: z.casText, inner, indep }, ({ chain }) =>
        chain.flatMap(({ formula, expanded, result, check }) => [
          display(formula),
          display(`= ${expanded} = ${result}`),
          badge(check, check ? 'coincide con la sustitución directa' : 'no coincide'),
        ]),
      )
    } catch (error) {
      // The error takes the place of the tree and the table, and the exact panel is given nothing
      // to show, so no result of an earlier input is left beside it.
      tgFill(output, tgError((error as Error).message))
      exact.show()
    }
  }

  const z = field('z', 'z =')
  const inner = field('inner', 'con', {
    wide: true,
    title: 'Variables intermedias, p. ej. x = s t; y = s + t',
    placeholder: 'x = s t; y = s + t',
  })
  const fields = tgRow(z, inner, tgButton('Aplicar', run))
  // The tab has to be there first: the algebra engine asks whether it is seen.
  if (asked.has('chain')) queueMicrotask(run)
  // The class is what the key handler of the tab looks for: Enter in an input under `.own-answer`
  // runs this section and not the whole tab.
  return dressed(tgSection('Regla de la cadena', fields, output, exact.el), 'own-answer')
}

/**
 * Has no numeric part: results and errors both go to the exact panel. The names of the variables
 * are settled first, since the functions are then read against them.
 */
export function jacobianSection(api: Api) {
  const form = api.state.deriv
  const field = tgFieldsOf(api, form, run)
  const { display } = typesetters(api)
  const exact = createExactPanel(api)

  function run() {
    asked.add('jacobian')
    try {
      // The order of this list is sent along with the functions, so typing the variables also lets
      // the user choose their order.
      const vars = form.jv.trim() ? splitList(form.jv).map(plainName) : lettersOf(form.jf)
      // Asks for at least one name, each a letter followed by ASCII letters, digits or
      // underscores, and no repeats: for r, r the set has size 1 against a length of 2.
      const areNames =
        vars.length && vars.every((name) => /^[a-z]\w*$/i.test(name)) && new Set(vars).size === vars.length
      if (!areNames) throw new Error('Escribe variables distintas, separadas por comas.')
      const { settled, notes } = readForm({ jf: form.jf }, schema.defaults().deriv)
      // A closing semicolon is dropped before the split, or 'x y; x + y;' would give a third,
      // empty function. A letter that is not in `vars` is reported by name.
      const funcs = settled.jf
        .replace(/;\s*$/, '')
        .split(';')
        .map((text) => readOrName(text, vars, '', (names) => `Variable desconocida: ${names}`).casText)
      // A reply without `det` stands for a matrix that is not square, as with two functions of
      // three variables.
      exact.ask<{ name: string; J: string; det?: string }>(
        'jacobian',
        { funcs, vars },
        ({ name, J, det }) => [
          display(`J = ${name} = ${J}`),
          det ? display(`\\det J = ${det}`) : tgNote('No es cuadrada: no hay determinante.'),
          ...notes.map(tgNote),
        ],
      )
    } catch (error) {
      exact.show(tgError((error as Error).message))
    }
  }

  const functions = field('jf', 'F =', { wide: true, title: 'Funciones separadas por ;' })
  const fields = tgRow(
    functions,
    field('jv', 'variables', { placeholder: 'las letras' }),
    tgButton('Calcular', run),
  )
  if (asked.has('jacobian')) queueMicrotask(run)
  return dressed(tgSection('Jacobiano', fields, exact.el), 'own-answer')
}

/**
 * Draws three rows: z on top, the intermediate variables below it and the independent ones at the
 * bottom. A variable is repeated under each branch that uses it, so x and y both depending on s
 * and t make four leaves, one for each path from z.
 */
function drawTree({ branches }: ChainTree): SVGElement {
  type Vertex = { name: string; x: number; y: number }
  const leaves = branches.flatMap(({ children }) => children).length
  // Four leaves would need 232, so the minimum of 240 applies; five take 290.
  const width = Math.max(240, 58 * leaves)
  const node = ({ name, x, y }: Vertex) => [
    svg('circle', { cx: x, cy: y, r: 15 }),
    svg('text', { x, y, 'text-anchor': 'middle' }, name),
  ]
  // Gives the edge, its label and the child, but not the parent, which is drawn elsewhere. The 15
  // taken off at both ends is the radius of the circles.
  function hanging(child: Vertex, from: Vertex) {
    // The label stands on the side the child leans to and its text runs away from the line. A
    // child straight below counts as left.
    const side = child.x > from.x ? 1 : -1
    const place = { x: (from.x + child.x) / 2 + 5 * side, y: (from.y + child.y) / 2 - 3 }
    return [
      svg('line', { x1: from.x, y1: from.y + 15, x2: child.x, y2: child.y - 15 }),
      svg(
        'text',
        { ...place, class: 'mv-edge', 'text-anchor': side > 0 ? 'start' : 'end' },
        `∂${from.name}/∂${child.name}`,
      ),
      ...node(child),
    ]
  }
  // No edge leads to the root, so its node is added separately when the parts are put together.
  const root = { name: 'z', x: width / 2, y: 25 }
  // Runs on across the branches, so the leaves share one evenly spaced row; it has to advance once
  // per leaf.
  let leaf = 0
  const parts = branches.flatMap(({ name, children }, i) => {
    // The centre of one of as many equal slots as there are branches: two on a width of 240 stand
    // at 60 and 180.
    const mid = { name: withGreekSigns(name), x: (width * (i + 0.5)) / branches.length, y: 95 }
    // By the same rule four leaves on 240 stand at 30, 90, 150 and 210.
    const below = children.flatMap((child) =>
      hanging({ name: withGreekSigns(child), x: (width * (leaf++ + 0.5)) / leaves, y: 165 }, mid),
    )
    return [...hanging(mid, root), ...below]
  })
  const label = 'Árbol de dependencias de la regla de la cadena'
  return svg(
    'svg',
    { class: 'mv-tree', role: 'img', 'aria-label': label, width, height: 190, viewBox: `0 0 ${width} 190` },
    ...node(root),
    ...parts,
  )
}
