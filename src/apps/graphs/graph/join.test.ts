/*
 * Checks how the edits of two windows to one graph are joined through the roles of the state's
 * schema. Vertices are written as letters and edges as pairs of one-digit places.
 */
import { expect, test } from 'vitest'
import { join } from '../../../shell/records/join.ts'
import { graphsSchema } from '../state.ts'

/** Of two vertices with one name, one has a small letter. */
const graph = (vertices: string, edges: string, id?: string) => ({
  graph: {
    id,
    nodes: [...vertices].map((letter) => ({ label: letter.toUpperCase(), x: letter })),
    edges: edges.split(' ').map(([u, v]) => ({ u: Number(u), v: Number(v) })),
  },
})

// Each row gives base, theirs, ours and the result. In the first, our `c` lands at place 3 behind
// their `C`, so our edge 02 becomes 03 instead of ending at their vertex.
test.each<[string, object, object, object, object]>([
  [
    'edges to vertices that both have added, under one name',
    graph('AB', '01'),
    graph('ABC', '01 12'),
    graph('ABc', '01 02'),
    graph('ABCc', '01 12 03'),
  ],
  [
    'a vertex that one deletes, and one that the other adds',
    graph('ABC', '01 12'),
    graph('ABCD', '01 12 23 13'),
    graph('AC', '01'),
    graph('ACD', '01 12'),
  ],
  [
    'a list that is applied over one that another window has applied',
    graph('ABC', '01 12', 'first'),
    graph('ABCD', '01 03', 'theirs'),
    graph('ABC', '01 02', 'ours'),
    graph('ABC', '01 02', 'ours'),
  ],
  [
    'an edge that is added where another window has applied a list',
    graph('ABC', '01 12'),
    graph('ABD', '12', 'theirs'),
    graph('ABC', '01 12 10'),
    graph('ABD', '12', 'theirs'),
  ],
])('%s', (_, base, theirs, ours, expected) => {
  expect(join(base, theirs, ours, graphsSchema.roles)).toEqual(expected)
})
