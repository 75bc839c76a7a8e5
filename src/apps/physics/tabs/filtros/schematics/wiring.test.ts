/** Each drawing is solved as the circuit that its lines make, and must give what its formula says. */
import { expect, test } from 'vitest'
import { solveLinearSystem } from '../../../../../domain/linear-algebra/lu.ts'
import { type ComplexNumber, complex } from '../../../../../engines/complex/number.ts'
import { record } from '../../../../../kit/frames/schema.ts'
import type { Point } from '../../../kit/painters/lines.ts'
import { terminated } from '../circuits/branches.ts'
import { NETWORK_IDS, networkTransfer } from '../circuits/networks.ts'
import { cascadeResponse } from '../circuits/stages.ts'
import { designFilter } from '../designer/design.ts'
import { evaluate } from '../designer/polynomials.ts'
import { responseAt, TURN } from '../designer/transfer.ts'
import { FILTER_TYPE_IDS } from '../designer/transformations.ts'
import { FILTER_FIELDS, type FiltersTabState } from '../settings.ts'
import { type Diagram, linesOf } from './diagram.ts'
import { ladderDiagram, networkDiagram } from './passive-diagrams.ts'
import { stageDiagram } from './stage-diagrams.ts'

/**
 * One frequency serves all the tests, and S is jω there.
 */
const F = 870
const S = complex(0, TURN * F)
const design = (changes: Partial<FiltersTabState>) => designFilter(record(FILTER_FIELDS).restore(changes))
/**
 * The error is relative, so small outputs are held to the same standard as large ones. A wanted
 * value of zero cannot pass.
 */
const expectSame = (found: ComplexNumber, wanted: ComplexNumber, name: string) =>
  expect(found.sub(wanted).abs() / wanted.abs(), name).toBeLessThan(1e-7)

/**
 * Works only for level and upright segments: both products are at most zero just when the point is
 * between the ends in x and in y. On a level segment the second is a square, so y must match
 * exactly.
 */
const liesOn = (line: Point[], [x, y]: Point) =>
  line.slice(1).some((b, at) => (x - line[at]![0]) * (x - b[0]) <= 0 && (y - line[at]![1]) * (y - b[1]) <= 0)

/** Nodal analysis with ideal op-amps and 1 V at the input: the output, and the current of each part along its path. */
function solve({ wires, parts, input, output, rail, grounds, opamps = [] }: Diagram) {
  // Like the drawing, takes a part's first stroke as its two ends.
  const ends = parts.map(({ path }) => linesOf(path)[0] as [Point, Point])
  // Two inputs, then the output. The offsets must agree with the drawn op-amp symbol: one at [270,
  // 140] has pins at [270, 118], [270, 162] and [354, 140].
  const pins = opamps.map(({ at: [x, y] }): [Point, Point, Point] => [
    [x, y - 22],
    [x, y + 22],
    [x + 84, y],
  ])
  // Without grounds, the rail below the input is earth.
  const earth: Point[] = grounds ?? [[input[0], rail!]]
  const points = [...linesOf(wires).flat(), ...ends.flat(), ...pins.flat(), input, output, ...earth]
  // Disjoint sets of points: a key with no entry is the root of its set, and any other leads
  // towards its root.
  const joined = new Map<string, string>()
  const rootOf = (key: string): string => (joined.has(key) ? rootOf(joined.get(key)!) : key)
  // All grounds become one node first, then each wire joins the points on it. Only ends, corners
  // and pins are points, so two wires that merely cross stay apart.
  for (const group of [
    earth,
    ...linesOf(wires).map((line) => points.filter((point) => liesOn(line, point))),
  ]) {
    // The Set holds distinct roots, so no root is ever joined to itself, which would make rootOf
    // recurse without end.
    const [first, ...others] = new Set(group.map((point) => rootOf(String(point))))
    for (const other of others) joined.set(other, first!)
  }
  const nodes = [...new Set(points.map((point) => rootOf(String(point))))]
  const node = (point: Point) => nodes.indexOf(rootOf(String(point)))

  const Y = nodes.map(() => nodes.map(() => complex(0)))
  const admittances = parts.map(({ kind, value }) =>
    kind === 'R' ? complex(1 / value) : kind === 'C' ? S.scale(value) : S.scale(value).inv(),
  )
  // Each part adds its admittance to the diagonal entries of its two nodes and subtracts it from
  // the two that link them.
  for (const [at, pair] of ends.entries()) {
    const [a, b] = pair.map(node) as [number, number]
    for (const [i, j] of [
      [a, a],
      [b, b],
      [a, b],
      [b, a],
    ] as const)
      Y[i]![j] = Y[i]![j]!.add(admittances[at]!.scale(i === j ? 1 : -1))
  }
  // Replaces the current balance of a node by an equation between voltages: a = b, or a = the
  // right-hand side if there is no b. Sources and op-amp outputs supply an unknown current, so
  // their balance says nothing. It overwrites the row, and so must come after the admittances are
  // added.
  const equate = (row: Point, a: Point, b?: Point) => {
    Y[node(row)] = nodes.map((_, at) => complex(Number(at === node(a)) - Number(b && at === node(b) ? 1 : 0)))
  }
  equate(input, input)
  equate(earth[0]!, earth[0]!)
  // An ideal op-amp holds its inputs equal, so which of the two is a or b makes no difference.
  for (const [a, b, out] of pins) equate(out, a, b)
  // The complex system as a real one of twice the size: real parts of the voltages come first,
  // imaginary parts after them.
  const A = [
    ...Y.map((row) => [...row.map(({ re }) => re), ...row.map(({ im }) => -im)]),
    ...Y.map((row) => [...row.map(({ im }) => im), ...row.map(({ re }) => re)]),
  ]
  // The right-hand side is 1 in the row of the input and 0 elsewhere, which fixes the input at 1 V
  // and earth at 0.
  const x = solveLinearSystem(
    A,
    A.map((_, at) => Number(at === node(input))),
  )!
  const voltage = (point: Point) => complex(x[node(point)]!, x[node(point) + nodes.length]!)
  return {
    output: voltage(output),
    ends,
    currents: ends.map(([a, b], at) => voltage(a).sub(voltage(b)).mul(admittances[at]!)),
  }
}

test('the twelve stages', () => {
  const seen = new Set<string>()
  for (const tipo of FILTER_TYPE_IDS) {
    for (const top of ['sk', 'mfb', 'khn', 'tt'] as const) {
      const { real } = design({ tipo, top, n: 3 })
      for (const stage of real.tipo === 'activo' ? real.etapas : []) {
        // All unequal, or two parts could change places unnoticed.
        const ideal = Object.fromEntries(
          Object.entries(stage.ideal).map(([name, value], at) => [name, value * (1 + at / 7)]),
        )
        expectSame(
          solve(stageDiagram(stage.tipo, ideal)).output,
          cascadeResponse([{ ...stage, ideal }], 'ideal', F),
          stage.tipo,
        )
        seen.add(stage.tipo)
      }
    }
  }
  // Fails if some stage type is never reached by the designs above, and so would go untested.
  expect(seen.size).toBe(12)
})

test.each(['lpf', 'hpf', 'bpf', 'brf'] as const)('the ladders of a %s', (tipo) => {
  for (const n of [1, 4, 5]) {
    const { real, f } = design({ tipo, n, aprox: 'cheby1', tec: 'pasivo' })
    // Narrows the type, and makes a design without a ladder fail rather than pass with nothing
    // compared.
    if (real.tipo !== 'pasivo') throw new Error('no ladder')
    const { elementos, Rs, RL, factor } = real.red
    expectSame(
      solve(ladderDiagram(terminated(elementos, Rs, RL))).output,
      responseAt(f, F).scale(factor),
      `order ${n}`,
    )
  }
})

test.each(NETWORK_IDS)('%s, and the currents of its dots', (id) => {
  for (const [Rs, RL] of [
    [0, Infinity],
    [70, Infinity],
    [0, 900],
    [70, 900],
  ] as const) {
    const values = { R: 1300, L: 0.1, C: 150e-9, Rs, RL }
    const diagram = networkDiagram(id, values, F)
    const { output, ends, currents } = solve(diagram)
    const { num, den } = networkTransfer(id, values)
    expectSame(output, evaluate(num, S).div(evaluate(den, S)), `${Rs}, ${RL}`)
    // Looks for the flow that covers both ends of the part. Flows through upright parts run
    // downwards, so the current of a part drawn upwards, such as 2C in the twin T, changes sign
    // first. A part that no flow covers has to carry no current.
    for (const [at, pair] of ends.entries()) {
      const flow = diagram.flows.find(({ path }) => pair.every((end) => liesOn(linesOf(path)[0]!, end)))
      const along = pair[0][1] > pair[1][1] ? currents[at]!.neg() : currents[at]!
      expect(along.sub(flow?.current ?? complex(0)).abs(), diagram.parts[at]!.name).toBeLessThan(1e-12)
    }
  }
})
