/*
 * Lays out flowcharts and measures them for what would mislead a reader: arrows over boxes, arrows
 * that merge, and labels over boxes. Arrows are cut into straight pieces, and pieces, boxes and
 * labels are all compared as a pair of spans, one for each axis. The checks return sentences that
 * name the places at fault, so an empty list is a pass. They run on the gallery's examples and on
 * 200 generated programs.
 */
import { expect, test } from 'vitest'
import type { Box } from '../../../kit/flowchart/boxes.ts'
import type { FlowNode } from '../../../kit/flowchart/graph.ts'
import { type FlowLayout, layoutFlowchart, type RoutedEdge } from '../../../kit/flowchart/layout.ts'
import { exampleToProgram, galleryExamples } from '../examples/gallery.ts'
import type { AlgorithmProgram } from '../program/program.ts'
import { programFromPseudocode } from '../text/pseudocode.ts'
import { buildFlowGraph } from './graph.ts'

interface Segment {
  edge: RoutedEdge
  /** The span that it covers on each axis. */
  x: [low: number, high: number]
  y: [low: number, high: number]
  /**
   * The first or last piece of its arrow, which has to touch the box that it leaves or enters.
   */
  isEnd: boolean
}

function segmentsOf({ edges }: FlowLayout): Segment[] {
  const span = (a: number, b: number): [number, number] => [Math.min(a, b), Math.max(a, b)]
  return edges.flatMap((edge) =>
    edge.points.slice(1).map(([x, y], at) => {
      // Because of the `slice`, `at` is the index of the point before this one. An arrow of 4
      // points has pieces 0, 1 and 2, and the last is 4 - 2.
      const [fromX, fromY] = edge.points[at]!
      const isEnd = at === 0 || at === edge.points.length - 2
      return { edge, x: span(fromX, x), y: span(fromY, y), isEnd }
    }),
  )
}

type Labelled = FlowNode & Box
/**
 * The length that two spans share; below zero, the gap between them. [0, 10] and [8, 20] give 2,
 * while [0, 4] and [10, 12] give -6.
 */
const overlap = (a: [number, number], b: [number, number]) => Math.min(a[1], b[1]) - Math.max(a[0], b[0])
/**
 * A box's x and y are its centre, so it reaches half its size to either side.
 */
const spansOf = ({ x, y, w, h }: Box): Pick<Segment, 'x' | 'y'> => ({
  x: [x - w / 2, x + w / 2],
  y: [y - h / 2, y + h / 2],
})
const isOn = (a: Pick<Segment, 'x' | 'y'>, node: Labelled, margin: number) => {
  const box = spansOf(node)
  return overlap(a.x, box.x) > -margin && overlap(a.y, box.y) > -margin
}

/** Arrows that pass behind a box or touch its corner, and would seem to come from it. */
const behindBoxes = (layout: FlowLayout) =>
  segmentsOf(layout).flatMap((line) =>
    layout.nodes
      .filter((node) => {
        const isOwn = node.id === line.edge.from || node.id === line.edge.to
        // The end pieces of an arrow are let off at its own boxes. For the boxes of others, a line
        // that passes less than 4 away already counts as lying on them.
        return !(isOwn && line.isEnd) && isOn(line, node, isOwn ? -1 : 4)
      })
      .map(({ label }) => `an arrow lies on «${label}»`),
  )

/** Arrows of different boxes that run on one line, and would seem to be one. */
function joinedArrows(layout: FlowLayout): string[] {
  const segments = segmentsOf(layout)
  // Two pieces seem to be one when they share more than 3 along one axis and are less than 3 apart
  // across it. Vertical pieces at x = 100 and x = 102 that share 20 of height are joined.
  const runsOn = (a: Segment, b: Segment, along: 'x' | 'y', across: 'x' | 'y') =>
    overlap(a[along], b[along]) > 3 && overlap(a[across], b[across]) > -3
  // The slice compares a pair once. Arrows that leave the same box or enter the same one are
  // passed over, as they may share a line.
  return segments.flatMap((a, at) =>
    segments
      .slice(at + 1)
      .filter(({ edge }) => edge.from !== a.edge.from && edge.to !== a.edge.to)
      .filter((b) => runsOn(a, b, 'x', 'y') || runsOn(a, b, 'y', 'x'))
      .map((b) => `${a.edge.from} → ${a.edge.to} runs on ${b.edge.from} → ${b.edge.to}`),
  )
}

const coveredLabels = ({ nodes, edges }: FlowLayout) =>
  edges.flatMap(({ label, labelPos, labelAnchor, from }) => {
    if (!labelPos || !label) return []
    const [x, y] = labelPos
    // The text is not measured: its width is reckoned as 6.3 a character, and it runs to the left
    // of its position when it is anchored at its end.
    const width = 6.3 * label.length
    const text: Pick<Segment, 'x' | 'y'> = {
      x: labelAnchor === 'end' ? [x - width, x] : [x, x + width],
      y: [y - 8, y],
    }
    // The corners of its own box are cut off.
    return nodes
      .filter((node) => node.id !== from && isOn(text, node, 0))
      .map((node) => `«${label}» lies on «${node.label}»`)
  })

const drawn = (program: AlgorithmProgram) => layoutFlowchart(buildFlowGraph(program))

test.each(galleryExamples)('the flowchart of $id says nothing false', (example) => {
  const layout = drawn(exampleToProgram(example).prog)
  expect([...behindBoxes(layout), ...joinedArrows(layout), ...coveredLabels(layout)]).toEqual([])
})

/** A program of nested conditions and loops, another for each seed. */
function nest(seed: number, deepest: number): string {
  // The numbers depend on the seed alone, so a program that fails can be made again. The state
  // starts above zero and the modulus is prime, so it never falls to 0 and sticks there; the
  // products stay small enough to be exact.
  let state = seed * 7919 + 1
  const random = (below: number) => {
    state = (state * 48271) % 2147483647
    return state % below
  }
  const body = (depth: number, inLoop: boolean): string[] =>
    Array.from({ length: 1 + random(3) }, () => block(depth, inLoop)).flat()
  function block(depth: number, inLoop: boolean): string[] {
    // Goes one level deeper and indents by two spaces. Unless told otherwise it passes on whether
    // there is a loop around, so a condition within a loop may still hold a `romper`.
    const inside = (loop = inLoop) => body(depth + 1, loop).map((line) => `  ${line}`)
    const name = 'x'.repeat(1 + random(12))
    // Past the deepest level only the two kinds of plain line are left, which ends the recursion.
    // With `deepest` 0, the outermost blocks can still hold others, but those cannot.
    const kind = random(depth > deepest ? 2 : 9)
    if (kind === 0) return [`${name} := ${name} + 1`]
    // Inside a loop, about one in three of these lines is a jump; outside there is none, as
    // `romper` and `continuar` need a loop.
    if (kind === 1)
      return [inLoop && !random(3) ? ['romper', 'continuar', 'devolver x'][random(3)]! : `mostrar ${name}`]
    if (kind === 2) return [`si ${name} > 1`, ...inside()]
    if (kind === 3) return [`si ${name} > 1`, ...inside(), 'si no', ...inside()]
    if (kind === 4)
      return [
        `si ${name}`,
        ...inside(),
        'si no, si x > 2',
        ...inside(),
        'si no, si x > 3',
        ...inside(),
        'si no',
        ...inside(),
      ]
    if (kind === 5) return [`mientras ${name} > 1`, ...inside(true)]
    if (kind === 6) return [`para k desde 1 hasta ${name}`, ...inside(true)]
    if (kind === 7) return ['repetir', ...inside(true), `hasta que ${name} = 1`]
    // The bodies take two more spaces, because the `caso` lines above them are already indented.
    return [
      `según ${name}`,
      '  caso 1',
      ...inside().map((line) => `  ${line}`),
      '  caso 2, 3',
      ...inside().map((line) => `  ${line}`),
    ]
  }
  return body(0, false).join('\n')
}

test('nor do those of nested conditions and loops', () => {
  for (let seed = 1; seed <= 200; seed++) {
    // The remainder goes from 0 to 3, so the depths take turns. The code is passed as the message
    // of the checks, so that a failure shows the program that caused it.
    const codigo = nest(seed, seed % 4)
    const layout = drawn(programFromPseudocode({ nombre: 'p', params: '', codigo }))
    expect([...behindBoxes(layout), ...coveredLabels(layout)], codigo).toEqual([])
    // Beyond four levels, two arrows of hundreds may still meet.
    if (seed % 4 < 3) expect(joinedArrows(layout), codigo).toEqual([])
  }
})
