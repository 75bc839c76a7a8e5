/*
 * Lays out a branch and bound tree and draws it as an SVG whose nodes can be chosen by mouse or
 * keyboard. A first walk from the root gives each node a horizontal slot, and the edges and boxes
 * then take their coordinates from those slots, so the walk must come first. The depth of a node
 * is the number of its branches.
 */
import { writeNumber } from '../../../engines/text/write-number.ts'
import { svgElement as svg } from '../../../shell/ui/dom.ts'
import type { BbNode, BbResult } from '../linear/branch-and-bound.ts'
import { formatLpValue } from '../linear/values.ts'

/** The tree of a branch and bound. `boxes` are its nodes by id, each a button. */
export function drawTree({ nodes, best }: BbResult, objName: string, onChoose: (id: number) => void) {
  const slots: number[] = []
  let leaves = 0
  function place({ id, children }: BbNode): number {
    const below = children.map(place)
    // A leaf takes the next free column and a parent stands midway between its first and last
    // child. If the root has a leaf and a node with two leaves, the leaves get 0, 1 and 2, that
    // node 1.5 and the root 0.75.
    slots[id] = below.length ? (below[0]! + below.at(-1)!) / 2 : leaves++
    return slots[id]
  }
  place(nodes[0]!)
  /** The middle of a box's upper side. */
  const topOf = ({ id, branches }: BbNode) => [slots[id]! * 96 + 48, branches.length * 78 + 6] as const

  const edges = nodes.flatMap((parent) =>
    parent.children.flatMap((child) => {
      // An edge runs from the lower side of the parent, 44 below its top, to the upper side of the
      // child. Its label sits on the outer side of the line and names the child's latest branch.
      const [[x1, top], [x2, y2]] = [topOf(parent), topOf(child)]
      const y1 = top + 44
      const isLeft = x2 < x1
      const at = {
        x: (x1 + x2) / 2 + (isLeft ? -4 : 4),
        y: (y1 + y2) / 2,
        'text-anchor': isLeft ? 'end' : 'start',
      }
      return [svg('line', { x1, y1, x2, y2 }), svg('text', at, child.branches.at(-1))]
    }),
  )
  const boxes = nodes.map((node) => {
    const { id, status } = node
    const [x, y] = topOf(node)
    const z = node.relaxation?.z
    const exact = z && formatLpValue(z)
    // A value of more than six characters is rounded to fit the box, while the accessible label
    // keeps the exact one.
    const short = z && (exact!.length > 6 ? `≈${writeNumber(z.toNumber(), 4).text}` : exact)
    // An SVG group has no keyboard behaviour of its own. Preventing the default stops Space from
    // scrolling the page, and stopping the propagation keeps handlers further up from acting on
    // the same key.
    const onkeydown = (event: KeyboardEvent) => {
      if (event.key !== 'Enter' && event.key !== ' ') return
      event.preventDefault()
      event.stopPropagation()
      onChoose(id)
    }
    return svg(
      'g',
      {
        class: `op-node is-${status}${node === best ? ' is-best' : ''}`,
        role: 'button',
        tabindex: 0,
        'aria-label': `Nodo ${id}: ${NODE_LABELS[status]}${z ? `, ${objName} = ${z}` : ''}`,
        onclick: () => onChoose(id),
        onkeydown,
      },
      svg('rect', { x: x - 44, y, width: 88, height: 44, rx: 7 }),
      svg('text', { x, y: y + 15 }, `P${id}`, short && ` · ${short}`),
      svg('text', { x, y: y + 32 }, NODE_LABELS[status]),
    )
  })
  // One column of 96 per leaf and one level of 78 per depth, the root included: a deepest node
  // with 2 branches gives a height of 234.
  const [width, height] = [leaves * 96, (Math.max(...nodes.map(({ branches }) => branches.length)) + 1) * 78]
  return { el: svg('svg', { width, height, viewBox: `0 0 ${width} ${height}` }, edges, boxes), boxes }
}

/**
 * Typed by the status, so a new status will not compile until it has a label.
 */
const NODE_LABELS: Record<BbNode['status'], string> = {
  infeasible: 'infactible',
  unbounded: 'no acotado',
  pruned: 'podado',
  integer: 'entera',
  branched: 'ramificado',
  limit: 'sin explorar',
  error: 'sin terminar',
}
