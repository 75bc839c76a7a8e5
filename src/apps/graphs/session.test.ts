/*
 * Drives the session with no drawing behind it. The harness builds a state from an edge list,
 * records the last message and the edge being weighed, and reads the graph back as text.
 */
import { expect, test } from 'vitest'
import { formatEdgeList, parseEdgeList } from './graph/text.ts'
import { createGraphSession, type Spot } from './session.ts'
import { graphsSchema } from './state.ts'

function edit(edges: string) {
  const state = { ...graphsSchema.restore({}), graph: parseEdgeList(edges), src: 'A', dst: 'C' }
  const shown = { message: '', weighed: undefined as number | undefined }
  const session = createGraphSession(state, {
    changed() {},
    selected() {},
    say: (text) => Object.assign(shown, { message: text }),
    askWeight: (edge) => Object.assign(shown, { weighed: edge }),
  })
  // Each press comes a second after the last, well beyond the 380 ms of a double tap, unless a
  // test gives its own time.
  let time = 0
  const press = (spot: Partial<Spot>) => {
    time += 1000
    return session.press({ point: { x: 0, y: 0 }, time, ...spot })
  }
  return { state, shown, session, press, list: () => formatEdgeList(state.graph).replaceAll('\n', ';') }
}

// Vertex 2 is C, so edges 1 and 2 go with it and D stays isolated. The second removal returns
// false because the first emptied the selection.
test('a deletion leaves nothing pointing at what is gone', () => {
  const { state, shown, session, press, list } = edit('A B; B C; C D 5; A A')
  session.setMode('weight')
  press({ edge: 2 })
  expect(shown.weighed).toBe(2)
  session.setMode('move')
  expect(press({ vertex: 2 })).toBe(2)
  expect(session.removeSelected()).toBe(true)
  expect([list(), state.dst, shown.weighed, session.removeSelected()]).toEqual([
    'A B;A A;D',
    '',
    undefined,
    false,
  ])
})

test('a press does what the mode says, and a finger may come down beside a vertex', () => {
  const { session, press, list, shown } = edit('A B')
  // Edge 0 lies under the finger, so B, merely near, is taken only in edge mode; del therefore
  // removes the edge and keeps B.
  const [near, edge] = [{ near: 1 }, { edge: 0 }]
  for (const mode of ['move', 'node', 'edge', 'weight', 'del'] as const) {
    session.setMode(mode)
    press({ ...near, ...edge })
  }
  expect([list(), shown.message]).toEqual(['A;B', 'Arista A–B borrada. Ya no cuenta: destino C.'])
})

// A drag to nowhere clears the pending vertex; the drag 0 to 2 discards the tap on B before it.
// The last two taps on B make its loop.
test('each drag from one vertex to another gives that edge; two taps on vertices do, too', () => {
  const { session, press, list } = edit('A;B;C')
  session.setMode('edge')
  for (const [from, to] of [
    [0, 1],
    [1, 2],
    [2, undefined],
    [0, 0],
    [2, 2],
    [1, 1],
    [0, 2],
    [1, 1],
    [1, 1],
  ] as const)
    session.link(press({ vertex: from })!, to)
  expect(list()).toBe('A B;B C;A C;A C;B B')
})

test('two taps at one place and soon add a vertex there, or ask for the weight', () => {
  const { press, list, shown } = edit('A B')
  // 400 comes too late after 0, but 600 follows 400 by 200 ms and adds C. That pair is then used
  // up, so 700 counts as a first tap.
  for (const time of [0, 400, 600, 700]) press({ time })
  expect(list()).toBe('A B;C')
  press({ edge: 0, time: 2000 })
  press({ edge: 0, time: 2100, point: { x: 50, y: 0 } })
  expect(shown.weighed).toBeUndefined()
  press({ edge: 0, time: 2200, point: { x: 50, y: 0 } })
  expect(shown.weighed).toBe(0)
})
