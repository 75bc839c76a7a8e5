/** A formula as gates in columns, fed from one vertical bus for each variable. */
import type { Connective } from '../../../domain/logic/connectives.ts'
import { type Formula, negation } from '../../../domain/logic/formula.ts'

export type GateType = 'NOT' | 'AND' | 'OR' | 'XOR' | 'NAND' | 'NOR' | 'XNOR'
type Point = [x: number, y: number]

/** Each part carries the formula whose value it shows. */
export interface CircuitLayout {
  width: number
  height: number
  buses: { name: string; x: number }[]
  /** `y` is the height of the gate's middle. */
  gates: { type: GateType; x: number; y: number; h: number; formula: Formula }[]
  wires: { points: Point[]; formula: Formula }[]
  output: Point
}

export const GATE_WIDTH = 44

export const isInverting = (type: GateType) => ['NOT', 'NAND', 'NOR', 'XNOR'].includes(type)

/** Throws when the circuit would be too large to follow. */
export function layoutCircuit(formula: Formula, vars: readonly string[]): CircuitLayout {
  const root = circuitTree(formula)
  const pitch = Math.max(18, ...vars.map((name) => 7 * Math.min(name.length, 12) + 6))
  const buses = vars.map((name, k) => ({ name, x: 5 + pitch * (k + 0.5) }))
  const left = 30 + vars.length * pitch
  const { gates, wires }: Pick<CircuitLayout, 'gates' | 'wires'> = { gates: [], wires: [] }
  let leaves = 0

  // Each input's wire turns in a lane of its own, so the gap before a column grows with its widest gate.
  const levels: GateNode[][] = []
  for (let level = [root]; level.some(({ type }) => type); level = level.flatMap(({ kids }) => kids))
    levels.push(level)
  const columns: number[] = []
  for (const level of levels.toReversed()) {
    const lanes = Math.max(...level.map(({ kids }) => kids.length))
    columns.unshift(
      (columns.length ? columns[0]! + GATE_WIDTH + 8 : left - 14) + 14 + LANE * Math.max(lanes, 2),
    )
  }

  /** Answers where the node's signal comes out. */
  function place({ type, kids, formula }: GateNode, depth: number): Point {
    if (!type) {
      if (++leaves > MOST_LEAVES)
        throw new Error(`El circuito tiene más de ${MOST_LEAVES} conexiones: no se dibuja.`)
      const bus = buses.find(({ name }) => formula.type === 'var' && formula.name === name)
      return [bus?.x ?? left - 2, 11 + leaves * 30]
    }
    const sources = kids.map((kid) => place(kid, depth + 1))
    const x = columns[depth]!
    const y = sources.reduce((sum, source) => sum + source[1], 0) / sources.length
    const h = Math.max(26, kids.length * 14 + 8)
    for (const [k, source] of sources.entries()) {
      const pin = y - h / 2 + (h * (k + 1)) / (kids.length + 1)
      // The outermost wires turn nearest to the gate: then none crosses another.
      const lane = x - 12 - LANE * (source[1] < pin ? k : kids.length - 1 - k)
      const end = x + (type.endsWith('OR') ? 6 : 0)
      wires.push({ points: [source, [lane, source[1]], [lane, pin], [end, pin]], formula: kids[k]!.formula })
    }
    gates.push({ type, x, y, h, formula })
    return [x + GATE_WIDTH + (isInverting(type) ? 8 : 0), y]
  }
  const out = place(root, 0)
  const output: Point = [root.type ? out[0] + 26 : left + 40, out[1]]
  wires.push({ points: [out, output], formula })
  return { width: output[0] + 30, height: 38 + leaves * 30, buses, gates, wires, output }
}

/** The outline of a gate whose left side has its middle at the origin. */
export function gatePath(type: GateType, h: number): string {
  const [w, half] = [GATE_WIDTH, h / 2]
  if (type === 'NOT') return `M0 ${3 - half}L${w} 0L0 ${half - 3}Z`
  if (type.endsWith('AND')) return `M0 ${-half}H${w / 2}A${w / 2} ${half} 0 0 1 ${w / 2} ${half}H0Z`
  const shield = `M0 ${-half}Q${0.55 * w} ${-half} ${w} 0Q${0.55 * w} ${half} 0 ${half}Q${0.28 * w} 0 0 ${-half}Z`
  const arc = `Q${0.28 * w - 6} 0 -6`
  // There and back, so that the second curve encloses nothing to fill.
  return type.startsWith('X') ? `${shield}M-6 ${-half}${arc} ${half}${arc} ${-half}` : shield
}

const LANE = 7
const MOST_LEAVES = 300

/** Without a type it is a variable or a constant. */
interface GateNode {
  type?: GateType
  kids: GateNode[]
  formula: Formula
}

const GATES: Record<Connective, GateType> = {
  and: 'AND',
  or: 'OR',
  imp: 'OR',
  xor: 'XOR',
  nand: 'NAND',
  nor: 'NOR',
  iff: 'XNOR',
}

function circuitTree(formula: Formula): GateNode {
  if (formula.type === 'not') return { type: 'NOT', kids: [circuitTree(formula.a)], formula }
  if (formula.type !== 'bin') return { kids: [], formula }
  const { op, a, b } = formula
  const kids: GateNode[] = []
  const collect = (operand: Formula) => {
    const joins =
      operand.type === 'bin' && operand.op === op && ['and', 'or', 'xor'].includes(op) && kids.length < 3
    if (joins) [operand.a, operand.b].forEach(collect)
    else kids.push(circuitTree(operand))
  }
  ;[op === 'imp' ? negation(a) : a, b].forEach(collect)
  return { type: GATES[op], kids, formula }
}
