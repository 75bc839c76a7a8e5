import { FlowchartView } from '../../../kit/flowchart/view.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type BlockGraph, type BlockNode, buildFlowGraph } from '../diagram/graph.ts'
import { edgeKey, type FlowRunMarks, flowRunMarks } from '../diagram/marks.ts'
import { FlowWalk } from '../diagram/walk.ts'
import { type AlgorithmsTab, runButton, type TabContext, type TabState } from './tab.ts'

export function createFlowTab({ goToBlock, run }: TabContext): AlgorithmsTab {
  const view = new FlowchartView<BlockNode>({ onNodeClick: openCard, onScope: showScope })
  const notice = h('.alg-notice', { role: 'status' })
  const info = h('p.alg-flow-info', { 'aria-live': 'polite' })
  const hint = h(
    'p.alg-flow-hint',
    {},
    '▲ ▼ ◀ ▶ sigue las flechas · OK su tarjeta · shift ▲ ▼ zoom · shift ◀ ▶ función',
  )
  let state: TabState
  let graph: BlockGraph
  let marks: FlowRunMarks | undefined
  let scope: string | null = null
  let walk = new FlowWalk('')
  let drawn = ''

  const selected = () => graph.nodes.find(({ id }) => id === walk.at)!
  const oneLine = ({ label }: BlockNode) => label.replaceAll('\n', ' ')

  function refresh() {
    graph = buildFlowGraph(state.prog, { scope })
    scope = graph.scope
    marks = state.result && !state.stale ? flowRunMarks(graph, state.result) : undefined
    // First, as it decides how much room the drawing has.
    notice.replaceChildren(...noticeOf(state, graph, run))
    const serialised = JSON.stringify(graph)
    if (serialised !== drawn) view.render(graph, { name: state.prog.nombre || 'algoritmo' })
    drawn = serialised
    if (!selected()) walk = new FlowWalk(graph.nodes[0]!.id)
    view.setMarks({
      dashed: new Set(graph.nodes.filter(({ type }) => type === 'note').map(({ id }) => id)),
      dim: marks?.unvisited,
      error: marks?.error,
      badges: marks?.badges,
      path: (edge) => marks?.taken.has(edgeKey(edge)) ?? false,
    })
    showSelected(false)
  }

  function showSelected(reveal: boolean) {
    view.setHighlight(walk.at, reveal)
    info.textContent = [oneLine(selected()), marks?.notes.get(walk.at)].filter(Boolean).join(' — ')
  }

  function showScope(name: string | null) {
    scope = name
    walk = new FlowWalk('')
    refresh()
  }

  function stepScope(direction: -1 | 1) {
    const scopes = [null, ...new Set(graph.functions.map(({ name }) => name))]
    if (scopes.length === 1) info.textContent = 'Este programa no tiene funciones auxiliares.'
    else showScope(scopes.at((scopes.indexOf(scope) + direction) % scopes.length)!)
  }

  function openCard(node: BlockNode) {
    if (node.id !== walk.at) walk = new FlowWalk(node.id)
    showSelected(false)
    if (node.block) goToBlock(node.armIndex === undefined ? node.block : node.id)
    else info.textContent = `El ${node.type === 'end' ? 'final' : 'principio'} no tiene tarjeta.`
  }

  return {
    el: h(
      '.alg-flow',
      { role: 'group', 'aria-label': 'Diagrama de flujo del programa' },
      notice,
      view.el,
      info,
      hint,
    ),
    help: 'Diagrama: ▲ ▼ ◀ ▶ siguen las flechas · OK o esc van a la tarjeta · shift ▲ ▼ zoom · shift ◀ ▶ funciones · 0 ajusta',
    update(next) {
      // A function of the same name in another program is another one.
      if (next.id !== state?.id) scope = null
      state = next
      refresh()
    },
    onShow() {
      view.onShow()
      showSelected(true)
    },
    refreshColors: () => view.redraw(),
    onKey(key) {
      const { action, shift } = key
      if (action === 'enter' || action === 'esc') openCard(selected())
      else if (action !== 'up' && action !== 'down' && action !== 'left' && action !== 'right')
        return view.onKey(key)
      else if (!shift) {
        walk.move(action, graph)
        showSelected(true)
      } else if (action === 'left' || action === 'right') stepScope(action === 'left' ? -1 : 1)
      else view.onKey({ ...key, action: action === 'up' ? 'zoom-in' : 'zoom-out' })
      return true
    },
  }
}

function noticeOf(
  { result, stale }: TabState,
  { unreachable, truncated }: BlockGraph,
  run: () => void,
): HTMLElement[] {
  const line = (text: string, kind = 'info') => h('span', { dataset: { kind } }, text)
  const lines: HTMLElement[] = []
  if (!result) lines.push(line('Ejecuta el programa para ver por dónde pasa.'), runButton(run))
  else if (stale)
    lines.push(line('El programa cambió: ejecútalo otra vez para ver por dónde pasa.'), runButton(run))
  else if (result.error) lines.push(line(`■ El programa se detuvo: ${result.error.msg}`, 'error'))
  else lines.push(line('En verde, por donde pasó la última ejecución; atenuado, lo que no se ejecutó.'))
  const lost = unreachable.length
  const never = lost === 1 ? 'bloque nunca se alcanza' : 'bloques nunca se alcanzan'
  if (lost) lines.push(line(`⚠ ${lost} ${never} (detrás de devolver, romper o continuar).`, 'warn'))
  if (truncated) lines.push(line('⚠ Diagrama recortado: el programa es muy largo.', 'warn'))
  return lines
}
