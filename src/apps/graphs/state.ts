import type { KitTabContext } from '../../kit/frames/kit/kit-form.ts'
import * as saved from '../../kit/frames/schema.ts'
import { TOP_SPEED } from '../../kit/step-player.ts'
import { exampleGraph, FIRST_GRAPH, ISOMORPHISM_EXAMPLES, PERT_EXAMPLES } from './examples.ts'
import { joinGraphs } from './graph/join.ts'
import { restoreGraph } from './graph/model.ts'
import { ALGORITHM_IDS } from './tabs/algorithms.ts'

/** What a press does. */
const EDITOR_MODES = ['move', 'node', 'edge', 'del', 'weight'] as const
export type EditorMode = (typeof EDITOR_MODES)[number]

/** Room for the matrix of the largest graph. */
const longText = (initial = '') => saved.text(initial, 200_000)

export const graphsSchema = saved.record({
  tab: saved.place(saved.choice(['algo', 'data', 'pert', 'iso'])),
  graph: new saved.Schema(() => exampleGraph(FIRST_GRAPH), restoreGraph, false, {
    joinWhole: joinGraphs,
    // That the same list was applied again is nothing to take back.
    fields: { id: { is: 'answer' } },
  }),
  /** What a press on the drawing does. */
  cur: saved.view(saved.choice(EDITOR_MODES)),
  algo: saved.choice(ALGORITHM_IDS, 'dijkstra'),
  src: 'A',
  dst: 'E',
  showW: saved.view(false),
  speed: saved.whole(2, 0, TOP_SPEED),
  edgeText: longText(),
  matrixText: longText(),
  pertText: longText(PERT_EXAMPLES[0].text),
  pertT: PERT_EXAMPLES[0].deadline,
  iso1: ISOMORPHISM_EXAMPLES[0].first,
  iso2: ISOMORPHISM_EXAMPLES[0].second,
})
export type GraphsState = saved.StateOf<typeof graphsSchema>

/** What the tabs are built with. */
export interface TabContext extends KitTabContext<GraphsState> {
  /** Before a computation that the frame does not know of, such as an example's. */
  expectAnswer(): void
}
