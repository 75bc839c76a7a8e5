import { graph2dSchema } from '../state.ts'
import { Graph2dController } from './controller.ts'
import { createSession } from './session.ts'

/** For tests: a graph with these lines in the standard view, and its fine geometry. */
export function graphWith(lines: string[], { width = 800, height = 600, saved = {} } = {}) {
  const graph = new Graph2dController({
    state: graph2dSchema.restore(saved),
    takeOver() {},
    persist() {},
    close() {},
  })
  graph.vp.setSize(width, height)
  graph.vp.assign(graph.standardView())
  const errors = lines.map((line) => graph.addExpr(line).error)
  while (!graph.advanceGeometry(false));
  return { ...createSession(graph), error: errors.find(Boolean), last: graph.rts.at(-1)! }
}
