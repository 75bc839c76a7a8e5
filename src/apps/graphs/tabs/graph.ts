/*
 * Builds the tab where a graph is drawn and algorithms run on it. Controls and editor act through
 * the session, which changes the state and calls back; a changed graph or algorithm drops the
 * recorded run, refreshes the controls and saves, while a new selection only redraws. Running
 * hands over to the playback, which holds the player, the message, the fault and the result.
 * Session, playback, editor and weight row refer to one another, so the order in which they are
 * created matters.
 */
import { checkBox, choiceList, textButton } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { type KitTab, kitField } from '../../../kit/frames/kit/kit-frame.ts'
import { isTextField } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { noteValueField } from '../../../shell/writing/field.ts'
import { createGraphEditor } from '../drawing/editor.ts'
import { GRAPH_EXAMPLES, type GraphExample } from '../examples.ts'
import { emptyGraph, type GraphModel } from '../graph/model.ts'
import { createGraphSession } from '../session.ts'
import type { EditorMode, TabContext } from '../state.ts'
import { ALGORITHM_IDS, ALGORITHMS, type AlgorithmId } from './algorithms.ts'
import { createPlayback } from './playback.ts'
import { layoutButtons, toolBar } from './tool-bar.ts'
import { createWeightRow } from './weight-row.ts'

export interface GraphTab extends KitTab {
  replaceGraph(graph: GraphModel): void
}

/** The graph that is edited, and the algorithms that are watched on it. */
export function createGraphTab(context: TabContext): GraphTab {
  const { state, persist } = context
  // These callbacks name constants declared further down, which cannot be read before their
  // declarations have run. That works because createGraphSession calls none of them while it is
  // being created.
  const session = createGraphSession(state, {
    changed() {
      playback.drop()
      showState()
      persist()
    },
    selected: () => editor.render(),
    say: (text) => message.replaceChildren(text),
    askWeight: (edge) => (edge === undefined ? weightRow.close() : weightRow.open(state.graph, edge)),
  })
  const { setGraph, replaceGraph } = session
  const playback = createPlayback(context, () => editor.render())
  const { player, message } = playback
  const editor = createGraphEditor(context, session, playback.step)
  const weightRow = createWeightRow((edge, weight, note) => {
    // Any new weight goes through the session's changed, which also closes the weight row and
    // drops the run.
    session.setWeight(edge, weight, note)
    // On a phone the message stands out of sight, below the graph.
    if (note) context.ctx.toast(note)
  })

  const algorithms = ALGORITHM_IDS.map((id) => [id, ALGORITHMS[id].label] as const)
  const chooser = choiceList('Algoritmo', algorithms, undefined, {
    onchange() {
      state.algo = chooser.value as AlgorithmId
      // Called without a message, this clears the old one along with the selection and the run,
      // and showState then enables the ends that the new algorithm takes.
      session.changed()
    },
  })
  const end = (label: string, key: 'src' | 'dst') =>
    kitField({
      label,
      key,
      state,
      persist() {
        // The outer persist from the context, not this method. The run is dropped as well, since
        // it was computed for the former ends.
        persist()
        playback.drop()
      },
    })
  const [source, destination] = [end('Origen', 'src'), end('Destino', 'dst')]
  // The result is headed by the algorithm, and its routes begin and end there.
  for (const given of [chooser, source.wrap, destination.wrap]) unsaid(given)
  for (const { input } of [source, destination]) noteValueField(input)
  // An edit of the same graph, so it keeps its id; clearing goes through replaceGraph, which gives
  // a new one.
  const directed = checkBox('Dirigido', false, (isOn) => setGraph({ ...state.graph, directed: isOn }))
  // Changes only what is drawn, so a run on show is kept.
  const weights = checkBox('Pesos', false, (isOn) => {
    state.showW = isOn
    persist()
    editor.render()
  })
  const tools = toolBar(state.cur, {
    mode: setMode,
    undo: () => context.ctx.bus.emit('app:travel', { direction: 'undo' }),
    clear: () => replaceGraph(emptyGraph(state.graph.directed)),
  })
  // A layout moves the vertices of state.graph in place and its return value is not used. Edges
  // and weights are untouched, so the session is not told and the run stays.
  const layouts = layoutButtons((layout) => {
    if (!state.graph.nodes.length) return message.replaceChildren('No hay vértices que colocar.')
    layout(state.graph)
    persist()
    editor.render()
    reveal(stage)
  })
  const stage = h('.gr-stage.held', {}, editor.el)
  const el = h(
    '.gr-algo',
    {},
    h('.gr-column', {}, tools, weightRow.el, stage, h('.gr-options', {}, layouts, directed, weights)),
    h(
      '.gr-column',
      {},
      h(
        '.gr-run',
        {},
        chooser,
        source.wrap,
        destination.wrap,
        textButton('Ejecutar', run, { primary: true }),
      ),
      playback.fault,
      player.el,
      message,
      playback.result,
      playback.states,
    ),
  )

  // Copies the state into the controls. An end that the algorithm does not take is disabled but
  // keeps its text: the destination typed for dijkstra is still there after a visit to bfs.
  function showState() {
    chooser.value = state.algo
    source.input.value = state.src
    source.input.disabled = !ALGORITHMS[state.algo].src
    destination.input.value = state.dst
    destination.input.disabled = !ALGORITHMS[state.algo].dst
    directed.set(state.graph.directed)
    weights.set(state.showW)
  }

  // The session closes the weight row and redraws through its callbacks, so the first call, at the
  // end of the set-up, needs both to exist.
  function setMode(mode: EditorMode) {
    session.setMode(mode)
    persist()
    editor.el.dataset.mode = mode
  }

  async function run() {
    // The arrows and signs go to the player only when no control holds them.
    if (el.contains(document.activeElement)) editor.el.focus({ preventScroll: true })
    await playback.run()
    // Without steps to play there is only the fault to show. Otherwise the stage is scrolled to
    // last, so it has the final word when both do not fit.
    reveal(...(player.has() ? [message, stage] : [playback.fault]))
  }

  // The session must load first, since run reads the algorithm, the ends and the graph from the
  // state.
  function load(example: GraphExample) {
    session.load(example)
    context.expectAnswer()
    return run()
  }

  // Returns true when the key was used. Only keys that apply at the moment enter the table, and
  // later entries replace earlier ones: with the weight row open, esc closes it and leaves the run
  // alone. While the user writes in a field here, only the weight row's keys remain.
  function onKey({ action, ascii }: KeyEvent): boolean {
    const active = document.activeElement
    const isWriting = isTextField(active) && el.contains(active)
    // Lists, sliders and elements marked data-walked use the left and right arrows themselves.
    const isWalking = active?.matches('select, [type=range], [data-walked]')
    const watching = { '-': player.prev, '+': player.next, '*': player.toggle, esc: playback.drop }
    const keys: Record<string, () => unknown> = {
      ...(!isWriting && { del: session.removeSelected }),
      ...(!isWriting && player.has() && watching),
      ...(!isWriting && player.has() && !isWalking && { left: player.prev, right: player.next }),
      ...(!weightRow.el.hidden && { esc: weightRow.close }),
      ...(active === weightRow.input && { enter: weightRow.apply }),
    }
    const respond = keys[action ?? ascii ?? '']
    // Only an explicit false lets the key pass on, as removeSelected returns with nothing
    // selected; a handler that returns nothing has used it.
    return respond !== undefined && respond() !== false
  }

  showState()
  setMode(state.cur)
  return {
    el,
    answer: stage,
    // A function, so the inputs are looked up at each call.
    fields: () => [source.input, destination.input, weightRow.input],
    menu: () => [
      {
        label: 'Ejemplos',
        children: GRAPH_EXAMPLES.map((example) => ({ label: example.label, run: () => load(example) })),
      },
    ],
    onShow: playback.resume,
    onHide: playback.suspend,
    onKey,
    run,
    replaceGraph,
  }
}

/**
 * With nearest, a part that is already in full view does not move.
 */
function reveal(...parts: Element[]) {
  for (const part of parts) part.scrollIntoView({ block: 'nearest' })
}
