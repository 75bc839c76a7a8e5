/*
 * Checks the layout in two ways: against exact coordinates for small graphs, and against general
 * rules for many generated ones. The remaining tests cover finding a node by its source line and
 * the limits of the camera's scale. The exact figures depend on the constants for sizes and gaps
 * in the layout code, so changing one of those means working them out again.
 */
import { expect, test } from 'vitest'
import { fitted, zoomed } from './camera.ts'
import { type FlowEdge, type FlowNode, type FlowNodeType, findFlowNodeAtLine } from './graph.ts'
import { layoutFlowchart } from './layout.ts'

/**
 * The label doubles as the id, so labels within one graph must differ.
 */
const node = (label: string, type: FlowNodeType = 'process'): FlowNode => ({ id: label, type, label })
/**
 * Each string is split into its characters, so 'ab' is an arrow from a to b and ids must be one
 * character long.
 */
const edges = (...pairs: string[]): FlowEdge[] => pairs.map(([from, to]) => ({ from: from!, to: to! }))

test('a loop, as worked out by hand', () => {
  const layout = layoutFlowchart({
    nodes: [
      node('Inicio', 'start'),
      node('k := 0'),
      node('k < 3', 'decision'),
      node('k := k + 1'),
      node('Fin', 'end'),
    ],
    edges: [
      { from: 'Inicio', to: 'k := 0' },
      { from: 'k := 0', to: 'k < 3' },
      { from: 'k < 3', to: 'k := k + 1', label: 'Sí' },
      { from: 'k := k + 1', to: 'k < 3', back: true },
      { from: 'k < 3', to: 'Fin', label: 'No' },
    ],
  })
  // The decision's text is 5 × 7.3 = 36.5 wide, so its box is 1.2 × 36.5 + 56 = 99.8, rounded to
  // 100. The first row's centre is the margin of 20 plus half of 34, which gives 37.
  expect(layout.nodes.map(({ x, y, w, h }) => `${x},${y} ${w}×${h}`)).toEqual([
    '124.75,37 84×34',
    '124.75,110 72×32',
    '124.75,192 100×52',
    '70.5,275 101×32',
    '179,275 64×34',
  ])
  // Skips the plain first arrow. The one that goes back was given fourth but comes last, since the
  // layout puts those after all that go down.
  expect(
    layout.edges.slice(1).map((edge) => `${edge.points.join(' ')} | ${edge.labelPos} ${edge.labelAnchor}`),
  ).toEqual([
    '124.75,126 124.75,166 | null start',
    '74.75,192 70.5,192 70.5,259 | 68.75,186 end',
    '124.75,218 124.75,238 179,238 179,258 | 130.75,233 start',
    '121,283 134,283 134,302 229,302 229,179 149.75,179 | null start', // under «Fin», not behind it
  ])
  // The right edge of «Fin» is 211; the lane lies 18 beyond it at 229, and the margin of 20 makes
  // 249.
  expect([layout.width, layout.height]).toEqual([249, 312])
})

test('unmarked cycles get lanes, the inner one nearer; an arrow to nowhere is dropped', () => {
  const layout = layoutFlowchart({
    nodes: [...'abcd'].map((id) => node(id)),
    edges: edges('ab', 'bc', 'cd', 'da', 'cb', 'cc', 'az'),
  })
  // The second point of such an arrow lies on its lane. Each box is 64 wide and ends at 84, so the
  // first lane is at 102 and the next ones 14 apart.
  const lanes = layout.edges
    .filter(({ back }) => back)
    .map(({ from, to, points }) => [from + to, points[1]![0]])
  expect(lanes).toEqual([
    ['cc', 102],
    ['cb', 116],
    ['da', 130],
  ])
  expect(layout.edges).toHaveLength(6)
})

test('in tangled graphs no boxes overlap, and every arrow is square and ends on its target', () => {
  // A fixed seed makes every run produce the same graphs. The products stay below 2^53, so the
  // arithmetic is exact.
  let seed = 7
  const random = (below: number) => {
    seed = (seed * 48271) % 2147483647
    return seed % below
  }
  for (let round = 0; round < 30; round++) {
    // The leading number keeps ids unique, while the random tail varies the widths.
    const nodes = Array.from({ length: 25 }, (_, n) =>
      node(`${n}${'x'.repeat(random(20))}`, n % 3 ? 'process' : 'decision'),
    )
    const links = Array.from({ length: 35 }, () => ({
      from: nodes[random(25)]!.id,
      to: nodes[random(25)]!.id,
    }))
    const layout = layoutFlowchart({ nodes, edges: links })
    // Boxes in one row must leave at least 25.9 pixels between their sides.
    const overlaps = layout.nodes.filter((a) =>
      layout.nodes.some(
        (b) => a !== b && a.layer === b.layer && Math.abs(a.x - b.x) < (a.w + b.w) / 2 + 25.9,
      ),
    )
    expect(overlaps).toEqual([])
    for (const { to, points } of layout.edges.filter(({ back }) => !back)) {
      const { x, y, h } = layout.nodes.find(({ id }) => id === to)!
      expect(points.at(-1)).toEqual([x, y - h / 2])
      // Each piece must be level or upright; a sideways drift of up to 1.5 pixels still counts as
      // upright.
      expect(
        points.slice(1).every(([x, y], at) => Math.abs(x - points[at]![0]) <= 1.5 || y === points[at]![1]),
      ).toBe(true)
    }
  }
})

test.each([
  [3, 'inner'],
  [4, 'loop'],
  [1, 'start'],
  [9, null],
])('line %d belongs to %s', (line, id) => {
  const nodes = [
    { ...node('start', 'start'), line: 1, endLine: 5 },
    { ...node('loop', 'loop'), line: 2, endLine: 4 },
    { ...node('inner'), line: 3, endLine: null },
  ]
  expect(findFlowNodeAtLine(nodes, line)).toBe(id)
})

test('zooming out never enlarges a very wide drawing; a tall one is shown from its top', () => {
  const stage = { width: 300, height: 200 }
  const wide = fitted({ width: 3000, height: 100 }, stage)
  // Zooming by 0.8 would give 0.08, but the fitted scale of 300 / 3000 = 0.1 is the floor here.
  expect(zoomed(wide, 0.8, 150, 100, wide.scale).scale).toBe(0.1)
  expect(fitted({ width: 200, height: 5000 }, stage)).toMatchObject({ scale: 0.55, ty: 8 })
})
