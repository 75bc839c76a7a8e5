/*
 * Keeps a flowchart in step with the open program. Edits and file changes mark the drawing stale,
 * a timer or the next showing asks the intel client for a new graph, and the view renders the
 * answer. Clicks in the drawing lead to lines of code, and the cursor's line leads back to a
 * block.
 */
import { type FlowNode, findFlowNodeAtLine } from '../../kit/flowchart/graph.ts'
import { FlowchartView } from '../../kit/flowchart/view.ts'
import type { JediClient } from './intel/client.ts'

interface Parts {
  intel: JediClient
  file(): { name: string; code: string }
  goToLines(from: number, to: number): void
}

const PAUSE_MS = 600

/** The flowchart of the open file. It is drawn again only while it is seen, after a pause in the typing. */
export function createFlowPane({ intel, file, goToLines }: Parts) {
  let nodes: FlowNode[] = []
  let scope: string | null = null
  let isStale = true
  let version = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  const view = new FlowchartView({
    onNodeClick({ id, line, endLine }) {
      if (!line) return
      goToLines(line, endLine ?? line)
      view.setHighlight(id, false)
    },
    onScope(name) {
      scope = name
      refreshFlowchart()
    },
  })

  async function refreshFlowchart() {
    clearTimeout(timer)
    isStale = false
    const [asked, { name, code }] = [++version, file()]
    const graph = await intel.request('flow', { code, scope })
    // Each edit and each request raises `version`, so an answer about an older text is dropped
    // here.
    if (asked !== version) return
    // Without an answer the drawing stays stale, and the next showing asks again.
    isStale = !graph
    nodes = graph && 'nodes' in graph ? graph.nodes : []
    view.render(graph ?? { error: 'No se pudo preparar el diagrama.' }, { name })
  }

  function markStale(delayMs: number) {
    isStale = true
    version++
    clearTimeout(timer)
    // While hidden no timer is set; `onShow` finds the stale mark instead.
    if (!view.el.hidden) timer = setTimeout(refreshFlowchart, delayMs)
  }

  return {
    view,
    onShow() {
      if (isStale) refreshFlowchart()
      view.onShow()
    },
    onEdit: () => markStale(PAUSE_MS),
    onOtherFile() {
      scope = null
      nodes = []
      view.setHighlight(null)
      view.clear()
      markStale(0)
    },
    onCursor: (line: number) => view.setHighlight(findFlowNodeAtLine(nodes, line), !view.el.hidden),
    dispose: () => clearTimeout(timer),
  }
}
