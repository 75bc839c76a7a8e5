import { card } from '../../../kit/frames/kit/blocks.ts'
import { drawBlocks } from '../../../kit/frames/kit/blocks-view.ts'
import { showKitError } from '../../../kit/frames/kit/kit-parts.ts'
import { createLatest } from '../../../kit/latest.ts'
import { createStepPlayer } from '../../../kit/step-player.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Step } from '../algorithms/trace.ts'
import type { TabContext } from '../state.ts'
import { ALGORITHMS, runAlgorithm } from './algorithms.ts'
import { createStateTable, type StateTable } from './state-table.ts'

/** A run of the chosen algorithm as it is watched: the player, the step's message, the table of states and the result. */
export function createPlayback({ ctx, state, persist }: TabContext, redraw: () => void) {
  const message = h('p.gr-msg', { 'aria-live': 'polite' })
  const states = h('.gr-states')
  const result = h('.gr-result')
  /** What keeps the algorithm from running, which is mostly one of the fields. */
  const fault = h('.gr-fault')
  const latest = createLatest()
  let shown: { steps: Step[]; table: StateTable } | undefined
  let isInterrupted = false

  const player = createStepPlayer({
    speed: state.speed,
    onStep(index) {
      redraw()
      message.textContent = shown!.steps[index]!.msg
      shown!.table.show(index)
    },
    onSpeed(level) {
      state.speed = level
      persist()
    },
  })

  /** Forgets the run: its marks belong to the graph that it was computed on. */
  function drop() {
    latest.cancel()
    isInterrupted = false
    shown = undefined
    player.load(0)
    for (const area of [message, states, result, fault]) area.replaceChildren()
    redraw()
  }

  function run() {
    drop()
    result.append(h('p.busy', {}, 'Calculando…'))
    return latest.run(
      (signal) => runAlgorithm(state.graph, state, signal),
      (recording) => {
        shown = { steps: recording.steps, table: createStateTable(state.graph, recording) }
        states.append(shown.table.el)
        result.replaceChildren(...drawBlocks([card(ALGORITHMS[state.algo].label, recording.summary())], ctx))
        player.load(shown.steps.length, true)
      },
      (error) => {
        result.replaceChildren()
        showKitError(fault, error.message)
      },
    )
  }

  /** Nobody is looking. Work under way ends, and begins again with `resume`. */
  function suspend() {
    player.stop()
    if (!result.querySelector('.busy')) return
    drop()
    isInterrupted = true
  }
  const resume = () => void (isInterrupted && run())

  return {
    player,
    message,
    states,
    result,
    fault,
    run,
    drop,
    suspend,
    resume,
    step: () => shown?.steps[player.index()],
  }
}
