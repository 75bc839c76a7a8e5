/*
 * Lays out 60 generated graphs and checks that edges keep their distance from vertices they do not
 * touch, that vertices stay inside the box, and that listing the same edges backwards moves
 * nothing. The two-column layout gets the first of these checks on one graph of its own.
 */
import { expect, test } from 'vitest'
import type { GraphModel } from '../graph/model.ts'
import { bipartition } from '../graph/properties.ts'
import { parseEdgeList } from '../graph/text.ts'
import { EDITOR_BOX, forceLayout, twoColumnLayout } from './layouts.ts'

/**
 * The fixed start makes each run draw the same lists: 9 * 48271 = 434439, and 434439 % 15 = 9
 * gives the first round 18 lines.
 */
let seed = 9
function random(below: number) {
  seed = (seed * 48271) % 2147483647
  return seed % below
}

/** How near an edge comes to a vertex that it does not touch, by points along the edge. */
function leastRoom({ nodes, edges }: GraphModel): number {
  const parts = Array.from({ length: 101 }, (_, k) => k / 100)
  return Math.min(
    ...edges.flatMap(({ u, v }) =>
      nodes.flatMap((node, x) =>
        x === u || x === v
          ? []
          : parts.map((t) =>
              Math.hypot(
                node.x - nodes[u]!.x - t * (nodes[v]!.x - nodes[u]!.x),
                node.y - nodes[u]!.y - t * (nodes[v]!.y - nodes[u]!.y),
              ),
            ),
      ),
    ),
  )
}

test('no edge runs under a vertex that it does not touch, and the order of the edges changes nothing', () => {
  for (let round = 0; round < 60; round++) {
    const lines = Array.from({ length: 9 + random(15) }, (_, at) => {
      const from = at < 9 ? at + 1 : random(10)
      // An offset from 1 to 9 can never lead back to `from`, so there are no loops.
      return `${from} ${(from + 1 + random(9)) % 10}`
    })
    const graph = forceLayout(parseEdgeList(lines.join('; ')))
    expect(leastRoom(graph), lines.join('; ')).toBeGreaterThan(16)
    expect(
      graph.nodes.every(({ x, y }) => x > 0 && y > 0 && x < EDITOR_BOX.width && y < EDITOR_BOX.height),
    ).toBe(true)
    const turned = forceLayout(
      parseEdgeList(
        lines
          .map((line) => line.split(' ').reverse().join(' '))
          .reverse()
          .join('; '),
      ),
    )
    const byName = ({ nodes }: GraphModel) =>
      Object.fromEntries(nodes.map(({ label, x, y }) => [label, [x, y]]))
    // By name, because the reversed list may number the vertices differently.
    expect(byName(turned)).toEqual(byName(graph))
  }
  // Two triangles: with two columns, each has an edge whose ends share one, which is the case that
  // needs clearing.
  const house = parseEdgeList('A B; B C; C A; C D; D E; E F; F D; A F')
  expect(leastRoom(twoColumnLayout(house, bipartition(house).side))).toBeGreaterThan(16)
})
