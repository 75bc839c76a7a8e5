import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { type BlockKind, childLists } from '../../program/blocks.ts'
import { BLOCK_KINDS } from '../../program/kinds.ts'
import type { AlgorithmProgram } from '../../program/program.ts'
import type { RunOutcome } from '../../run/run.ts'
import type { StopInfo } from '../stops.ts'
import { drawPiece, type Piece } from './pieces.ts'
import { rowPieces } from './rows.ts'
import { RunOutputPanel, runMarks } from './run-marks.ts'
import { createBlockTools } from './tools.ts'

export interface TreeState {
  prog: AlgorithmProgram
  folded: ReadonlySet<string>
  outcome?: RunOutcome
  stale: boolean
}

/**
 * The rows of a program, one after another, each behind a coloured rail for every block that holds it. They are not
 * nested, so that a change redraws only the rows that differ. Clicks are told by `data-stop`, `-field` and `-action`.
 */
export class BlockTree {
  private readonly list = h('.alg-rows', { role: 'tree', 'aria-label': 'Bloques del programa', tabindex: 0 })
  readonly el = h('.alg-tree', {}, this.list)
  private readonly tools = createBlockTools()
  private rows = new Map<string, { look: string; el: HTMLElement }>()
  private selected?: HTMLElement

  draw(stops: Map<string, StopInfo>, { prog, folded, outcome, stale }: TreeState, names: string[]): void {
    const setting = { prog, folded, marks: runMarks(outcome, stale) }
    const before = this.rows
    this.rows = new Map()
    for (const stop of stops.values()) {
      const rails = stop.path.map(({ owner }) => owner.t)
      const pieces = rowPieces(stop, setting)
      const look = JSON.stringify([rails, pieces])
      const old = before.get(stop.key)
      this.rows.set(
        stop.key,
        old?.look === look ? old : { look, el: drawRow(stop, rails, pieces, folded, names) },
      )
    }
    for (const [key, row] of before) if (this.rows.get(key) !== row) row.el.remove()
    arrange(
      this.list,
      [...this.rows.values()].map(({ el }) => el),
    )
    this.list.nextElementSibling?.remove()
    if (outcome && 'res' in outcome && !stale) this.list.after(RunOutputPanel(outcome.res, prog))
  }

  select(stop: StopInfo): void {
    const row = this.rows.get(stop.key)!.el
    this.selected?.removeAttribute('aria-selected')
    this.selected = row
    row.ariaSelected = 'true'
    this.list.setAttribute('aria-activedescendant', row.id)
    if (stop.type === 'block') {
      this.tools.enableFor(stop)
      if (!row.contains(this.tools.el)) row.lastElementChild!.append(this.tools.el)
    } else this.tools.el.remove()
    const reveal = () => this.selected === row && row.scrollIntoView({ block: 'nearest' })
    reveal()
    // The rows above it grow when their letters arrive.
    if (document.fonts.status === 'loading') document.fonts.ready.then(reveal)
  }

  /** Below a long program nobody would see what it has shown. */
  revealOutput(): void {
    this.list.nextElementSibling?.scrollIntoView({ block: 'nearest' })
  }

  /** The element that shows a field. */
  slot(key: string, index: number): Element | null | undefined {
    return this.rows.get(key)?.el.querySelector(`[data-field="${index}"]`)
  }

  focus(): void {
    this.list.focus({ preventScroll: true })
  }
}

function drawRow(
  { key, type, node }: StopInfo,
  rails: BlockKind[],
  pieces: Piece[],
  folded: ReadonlySet<string>,
  names: string[],
) {
  const hasBody = type === 'block' && childLists(node!).length > 0
  return h(
    '.alg-row',
    {
      id: `alg-${key}`,
      role: 'treeitem',
      'aria-level': rails.length + 1,
      'aria-expanded': hasBody && String(!folded.has(node!.id)),
      dataset: { stop: key, type },
    },
    rails.map((kind) => h('span.alg-rail', { style: { '--tone': `var(${BLOCK_KINDS[kind].color})` } })),
    h(
      '.alg-line',
      {},
      pieces.map((piece) => drawPiece(piece, names)),
    ),
  )
}

/** Leaves alone the elements that are in their place: one that is moved is laid out anew. */
function arrange(parent: HTMLElement, children: HTMLElement[]) {
  let next = parent.firstElementChild
  for (const child of children) {
    // A row that has gone down is moved itself, and not all those that it has passed.
    if (child === next?.nextElementSibling) next = child
    if (child === next) next = next.nextElementSibling
    else parent.insertBefore(child, next)
  }
}
