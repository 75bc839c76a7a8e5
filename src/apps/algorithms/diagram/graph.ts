/*
 * Turns the block tree of a program, or of one of its functions, into the nodes and edges of a
 * flowchart. buildFlowGraph gives a Builder the start node, and the drawing methods then hand on
 * lists of arrows that have a source but no target yet: adding a node gives the pending arrows
 * their target, and what a block returns is pending for the next one. Returns, breaks and
 * continues leave that stream and wait in shared lists until the end node or the enclosing loop
 * collects them.
 */
import type { FlowEdge, FlowGraph, FlowLabel, FlowNode, FlowNodeType } from '../../../kit/flowchart/graph.ts'
import { type AlgorithmBlock, allBlocks, armsOf, type BlockKind } from '../program/blocks.ts'
import { type AlgorithmProgram, programTitle } from '../program/program.ts'
import { blockHeadText, blockLines } from '../text/pseudocode.ts'
import { boxLabel, segunCaseLabel } from './labels.ts'

export interface BlockNode extends FlowNode {
  /** Null for the start and the end of the program. */
  block: string | null
  kind: BlockKind | 'inicio' | 'fin'
  /** On the question of a branch or a case, which one it is. */
  armIndex?: number
  /** On a loop, the nodes inside it that leave it early. */
  leavers?: string[]
}

export interface BlockGraph extends FlowGraph<BlockNode> {
  /** The blocks that stand behind a «devolver», a «romper» or a «continuar». */
  unreachable: string[]
}

/**
 * flowRunMarks recognises an empty line by comparing labels with this text, so it has to pass
 * through boxLabel unbroken, which means at most 26 characters.
 */
export const EMPTY_LINE = '(renglón vacío)'

/** Of the auxiliary function named `scope`, or else of the program. An arm's node has the arm's id. */
export function buildFlowGraph(
  program: AlgorithmProgram,
  { scope }: { scope?: string | null } = {},
): BlockGraph {
  const builder = new Builder(program)
  const cards = allBlocks(program.cuerpo).filter((block) => block.t === 'funcion')
  const card = cards.find(({ nombre }) => nombre === scope)
  const title = card ? blockHeadText(card).replace(/^función /, '') : program.nombre && programTitle(program)
  const label = boxLabel(title ? `Inicio: ${title}` : 'Inicio')
  const start: BlockNode = {
    id: ':inicio',
    type: 'start',
    label,
    block: card?.id ?? null,
    kind: card ? 'funcion' : 'inicio',
  }
  const end: BlockNode = { id: ':fin', type: 'end', label: 'Fin', block: null, kind: 'fin' }
  builder.nodes.push(start)
  let truncated = false
  try {
    const exits = builder.sequence((card ?? program).cuerpo, [{ from: start.id }])
    builder.link([...exits, ...builder.returns], end.id)
  } catch (error) {
    // Only the size limit is caught: the nodes and edges drawn so far are kept, and the end node
    // is added without an arrow leading to it.
    if (!(error instanceof TooLong)) throw error
    truncated = true
  }
  const { nodes, edges, unreachable } = builder
  const functions = cards.map(({ id, nombre }) => ({ id, name: nombre, ...builder.linesOf(id) }))
  return { nodes: [...nodes, end], edges, functions, scope: card?.nombre ?? null, truncated, unreachable }
}

const MAX_NODES = 400

class TooLong extends Error {}

/** An arrow that still lacks its target. */
type Exit = Pick<FlowEdge, 'from' | 'label'>

interface OpenLoop {
  breaks: Exit[]
  continues: Exit[]
  leavers: string[]
}

class Builder {
  readonly nodes: BlockNode[] = []
  readonly edges: FlowEdge[] = []
  readonly returns: Exit[] = []
  readonly unreachable: string[] = []
  private readonly loops: OpenLoop[] = []
  private readonly spans: ReturnType<typeof blockLines>

  constructor(program: AlgorithmProgram) {
    this.spans = blockLines(program)
  }

  linesOf(id: string) {
    return this.spans.get(id) ?? { line: null, endLine: null }
  }

  link(exits: Exit[], to: string, back = false) {
    for (const { from, label = null } of exits) this.edges.push({ from, to, label, back })
  }

  /** Draws blocks that are entered by `entries`, and gives the arrows that leave them. */
  sequence(blocks: AlgorithmBlock[], entries: Exit[]): Exit[] {
    // Once a block gives no exits, the rest of the list cannot be reached: a «si» after a
    // «devolver» goes into `unreachable` by its own id, and neither it nor its contents are drawn.
    let exits = entries
    for (const block of blocks) {
      if (exits.length) exits = this.block(block, exits)
      else if (!isPassive(block)) this.unreachable.push(block.id)
    }
    return exits
  }

  private block(block: AlgorithmBlock, entries: Exit[]): Exit[] {
    switch (block.t) {
      case 'si':
      case 'segun':
        return this.choice(block, entries)
      case 'para':
      case 'paracada':
      case 'veces':
        // These two labels are more than text: flowRunMarks tells a new round from an exit by
        // them, and FlowWalk sorts «fin» and «No» last.
        return this.headedLoop(
          this.add(block, 'loop', blockHeadText(block), entries),
          block.cuerpo,
          'repetir',
          'fin',
        )
      case 'mientras':
        return this.headedLoop(this.add(block, 'decision', block.txt, entries), block.cuerpo, 'Sí', 'No')
      case 'repetir':
        return this.untilLoop(block, entries)
      case 'nota':
        return block.texto.trim() ? [{ from: this.add(block, 'note', block.texto, entries).id }] : entries
      default: {
        // A kind without a case above needs an entry in PLAIN_NODES; without one this line throws,
        // and buildFlowGraph passes the error on.
        const [type, label] = PLAIN_NODES[block.t]!
        this.add(block, type, label ?? (blockHeadText(block) || EMPTY_LINE), entries)
        return this.jump(block)
      }
    }
  }

  private choice(block: AlgorithmBlock<'si' | 'segun'>, entries: Exit[]): Exit[] {
    const exits: Exit[] = []
    // `failed` carries the arrow that leads to the next question. With arms a and b and no final
    // part, a's «Sí» enters its body, a's «No» leads to b, and b's «No» comes back unchanged from
    // the empty last sequence, so it leaves the choice beside the exits of both bodies.
    let failed = entries
    for (const [armIndex, { id, txt, cuerpo }] of armsOf(block).entries()) {
      const question = block.t === 'si' ? txt : segunCaseLabel(block.txt, txt)
      this.add(block, 'decision', question, failed, id).armIndex = armIndex
      exits.push(...this.sequence(cuerpo, [{ from: id, label: 'Sí' }]))
      failed = [{ from: id, label: 'No' }]
    }
    return [...exits, ...this.sequence((block.t === 'si' ? block.sino : block.otro) ?? [], failed)]
  }

  private headedLoop(head: BlockNode, body: AlgorithmBlock[], into: FlowLabel, out: FlowLabel): Exit[] {
    // An empty body gives back its own entry arrow, so the head then gets a back edge to itself.
    const { rounds, breaks, leavers } = this.loopBody(body, [{ from: head.id, label: into }])
    head.leavers = leavers
    this.link(rounds, head.id, true)
    return [{ from: head.id, label: out }, ...breaks]
  }

  private untilLoop(block: AlgorithmBlock<'repetir'>, entries: Exit[]): Exit[] {
    // Index of the first node that the body will add, where each further round starts. With an
    // empty body it is the question itself.
    const first = this.nodes.length
    const { rounds, breaks, leavers } = this.loopBody(block.cuerpo, entries)
    // When every path through the body breaks or returns, the question is never asked: it gets no
    // node, and only the breaks lead on.
    if (!rounds.length) return breaks
    this.add(block, 'decision', block.txt, rounds).leavers = leavers
    this.link([{ from: block.id, label: 'No' }], this.nodes[first]!.id, true)
    return [{ from: block.id, label: 'Sí' }, ...breaks]
  }

  /** `rounds` are the arrows with which a round ends. */
  private loopBody(body: AlgorithmBlock[], entries: Exit[]) {
    const loop: OpenLoop = { breaks: [], continues: [], leavers: [] }
    // Pushed before the body is drawn, so that `jump` finds this loop, and popped after it, so
    // that later jumps belong to the loop outside.
    this.loops.push(loop)
    const exits = this.sequence(body, entries)
    this.loops.pop()
    return { ...loop, rounds: [...exits, ...loop.continues] }
  }

  private jump({ t, id }: AlgorithmBlock): Exit[] {
    const exit = { from: id }
    const loop = this.loops.at(-1)
    if (t === 'devolver') {
      this.returns.push(exit)
      // A «devolver» leaves every open loop at once, a «romper» just the innermost. flowRunMarks
      // subtracts the visits of these leavers to work out how often a loop ended by its own
      // condition.
      for (const { leavers } of this.loops) leavers.push(id)
    } else if (t === 'romper' && loop) {
      loop.breaks.push(exit)
      loop.leavers.push(id)
    } else if (t === 'continuar' && loop) loop.continues.push(exit)
    else return [exit]
    return []
  }

  private add(
    block: AlgorithmBlock,
    type: FlowNodeType,
    text: string,
    entries: Exit[],
    id = block.id,
  ): BlockNode {
    // Checked before anything is pushed, so a graph cut short here has no edge to an absent node.
    if (this.nodes.length >= MAX_NODES) throw new TooLong()
    const node = { id, type, label: boxLabel(text), block: block.id, kind: block.t, ...this.linesOf(id) }
    this.nodes.push(node)
    this.link(entries, id)
    return node
  }
}

/** Nothing is lost by not reaching these: a function can be called wherever it stands. */
const isPassive = (block: AlgorithmBlock) =>
  block.t === 'funcion' || block.t === 'nota' || (block.t === 'linea' && !block.txt.trim())

const PLAIN_NODES: Partial<Record<BlockKind, [FlowNodeType, label?: string]>> = {
  linea: ['process'],
  mostrar: ['io'],
  devolver: ['return'],
  funcion: ['def'],
  romper: ['jump', 'romper: sale del ciclo'],
  continuar: ['jump', 'continuar: vuelta siguiente'],
}
