/*
 * Solves the shared linear model with some variables held to integers by branch and bound, and
 * lets the user walk through the resulting tree. A run parses the model text again, replaces its
 * integer flags with those of the form, and searches in slices that the answer's signal can stop.
 * The result then goes two ways: a summary into the answer region, and the tree with a card for
 * the chosen node into the explorer. Both regions belong to one run, so the explorer is emptied as
 * a run starts and filled after the answer.
 */
import { runInSlices } from '../../../engines/slices.ts'
import { heading, optionsOf, textButton } from '../../../kit/frames/controls.ts'
import { type NxView, nxBox, nxForm, nxSummary } from '../../../kit/frames/numeric/numeric-frame.ts'
import { tgFill } from '../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type BbNode, type BbResult, branchAndBound } from '../linear/branch-and-bound.ts'
import { type LpModel, parseLpModel } from '../linear/model.ts'
import { formatLpValue } from '../linear/values.ts'
import type { OptimApi } from '../state.ts'
import {
  answering,
  assignments,
  caveats,
  createAnswer,
  givenModel,
  optimumLines,
  STATUS_LABELS,
} from './parts.ts'
import { drawTree } from './tree.ts'

export function createIntegerView({ state, persist }: OptimApi): NxView {
  const answer = createAnswer()
  const explorer = h('.op-out')
  const settings = state.integer
  const form = nxForm(FIELDS, settings, () => {
    persist()
    run()
  })
  function run() {
    // A failure or a model without integers refills the answer region alone, so a tree left here
    // would belong to an earlier run.
    explorer.replaceChildren()
    return answer.compute(
      async (signal) => {
        const stated = parseLpModel(state.model.text)
        // The flags from the form take the place of the model's own and are not merged with them.
        // The rest of the parsed model is kept.
        const model = { ...stated, integer: await form.read('ints', (text) => integerFlags(stated, text)) }
        // Without an integer variable there is nothing to branch on: `result` becomes false, the
        // search is skipped and a hint is shown instead.
        const hasIntegers = model.integer.includes(true)
        return {
          model,
          result: hasIntegers && (await runInSlices(branchAndBound(model, settings), signal)),
        }
      },
      ({ model, result }) => {
        if (!result) return tgFill(answer.el, nxBox('warn', NO_INTEGERS))
        tgFill(answer.el, caveats(model, false), conclusion(model, result))
        showTree(explorer, model, result)
      },
    )
  }

  const el = h('.op-out', {}, givenModel(state), form.el, answer.el, explorer)
  function render() {
    form.sync()
    run()
  }
  const view = answering(el, answer, run, render)
  return {
    ...view,
    // Enter on a focused node acts as a click on it. SVG elements have no `click()` method, hence
    // the dispatched event, and since it can't be cancelled the call returns true, which reports
    // the key as handled. Other keys go on to the sideways scrolling.
    handleKey(key) {
      const node = key.action === 'enter' && explorer.querySelector('.op-node:focus')
      return node ? node.dispatchEvent(new Event('click')) : view.handleKey(key)
    },
  }
}

function integerFlags({ vars, integer }: LpModel, text: string): boolean[] {
  const names = text.split(/[\s,]+/).filter(Boolean)
  if (!names.length) return integer
  if (/^tod[ao]s$/i.test(text.trim())) return vars.map(() => true)
  const unknown = names.filter((name) => !vars.includes(name))
  if (unknown.length) throw new Error(`Variables desconocidas: ${unknown.join(', ')}.`)
  return vars.map((name) => names.includes(name))
}

function conclusion(model: LpModel, { status, message, nodes, best }: BbResult) {
  // The first node is the root, whose relaxation is the linear problem before any branching. It
  // can be absent, so its value is guarded below.
  const root = nodes[0]!.relaxation
  return [
    nxSummary(`Resultado: ${STATUS_LABELS[status]}`, optimumLines(model, best?.relaxation), [
      ['Nodos', nodes.length],
      ['Relajación LP', root && formatLpValue(root.z)],
      ['Enteras', model.vars.filter((_, j) => model.integer[j]).join(', ')],
    ]),
    nxBox(status === 'optimal' ? 'ok' : 'warn', message),
  ]
}

/** The tree and the card of its chosen node. The two buttons are the d-pad's way from node to node. */
function showTree(host: HTMLElement, model: LpModel, result: BbResult) {
  // A node's id serves as its index in both `nodes` and `boxes`, so the two must keep the same
  // order.
  const { nodes, best } = result
  const { el, boxes } = drawTree(result, model.objName, visit)
  const tree = h(
    '.table-scroll.op-tree',
    { role: 'group', 'aria-label': 'Árbol de ramificación y acotación' },
    el,
  )
  const detail = h('.card.op-step', { 'aria-live': 'polite' })
  let chosen = 0
  function choose(id: number) {
    // The old mark goes before `chosen` is overwritten. Choosing the current node again removes
    // its mark and sets it anew.
    boxes[chosen]!.removeAttribute('aria-current')
    chosen = id
    boxes[id]!.setAttribute('aria-current', 'true')
    tgFill(detail, nodeCard(model, nodes[id]!))
  }
  // Moves the page to the card as well. The first choice calls `choose` directly, so a fresh
  // answer doesn't scroll the page.
  function visit(id: number) {
    choose(id)
    detail.scrollIntoView({ block: 'nearest' })
  }
  function centre() {
    const { x, y, width, height } = boxes[chosen]!.getBBox()
    // Puts the middle of the box in the middle of the viewport: x = 300 and width 80 in a viewport
    // of 400 scroll to 300 + (80 − 400) / 2 = 140, and 140 + 200 is the box's centre, 340. The
    // browser clamps values beyond the edges.
    tree.scrollTo(x + (width - tree.clientWidth) / 2, y + (height - tree.clientHeight) / 2)
  }
  const button = (text: string, by: number) => {
    const onclick = () => {
      // Adding the length keeps the remainder from going negative. With 5 nodes, one step back
      // from node 0 gives (0 − 1 + 5) % 5 = 4, the last one.
      visit((chosen + by + nodes.length) % nodes.length)
      centre()
    }
    return textButton(text, onclick)
  }
  tgFill(host, tree, h('.row', {}, button('◀ Nodo anterior', -1), button('Nodo siguiente ▶', 1)), detail)
  // Starts at the best solution, or at the root if none was found. The tree must already be in the
  // host, since `centre` measures its layout.
  choose(best?.id ?? 0)
  centre()
}

/**
 * A node without added branches is the plain relaxation, and one without a solved relaxation gets
 * no line of values.
 */
function nodeCard({ objName, vars }: LpModel, { id, branches, relaxation, note }: BbNode) {
  return [
    heading(`Nodo P${id}`),
    nxBox('help', `Restricciones añadidas: ${branches.join(', ') || 'ninguna (relajación lineal)'}`),
    relaxation &&
      h(
        'p',
        {},
        `${objName} = ${formatLpValue(relaxation.z)} · ${assignments(vars, relaxation.x).join(', ')}`,
      ),
    h('p', {}, note),
  ]
}

const NO_INTEGERS = 'No hay variables enteras: escribe «entera x1, x2» en el modelo o «todas» arriba.'

/**
 * The keys are those of `state.integer`, and `as const` keeps them as literal types for the form.
 */
const FIELDS = [
  {
    key: 'ints',
    label: 'Variables enteras',
    placeholder: 'las del modelo',
    title: '«todas», o x1, x2',
    size: 'mid',
  },
  {
    key: 'order',
    label: 'Exploración',
    said: false,
    type: 'select',
    size: 'mid',
    options: optionsOf({ dfs: 'En profundidad', bfs: 'En anchura' }),
  },
] as const
