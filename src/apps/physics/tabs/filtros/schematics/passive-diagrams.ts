/*
 * Lays out passive networks as Diagrams and attaches the current phasor of each stretch, for the
 * moving dots. Ladders are placed from left to right by walking their branches, while the twin T,
 * which is no ladder, has a layout of its own. Both hang between an upper wire and a common rail.
 * Flow paths have to follow the same coordinates as the wires and parts, so a change to one layout
 * must reach both.
 */
import { type ComplexNumber, complex } from '../../../../../engines/complex/number.ts'
import { type Branch, ladderPhasors } from '../circuits/branches.ts'
import { type NetworkId, type NetworkValues, networkBranches, twinTCurrents } from '../circuits/networks.ts'
import type { Diagram } from './diagram.ts'

/** A stretch of a circuit, and the phasor of the current along it. */
export interface Flow {
  /**
   * The direction of the path is the one in which `current` counts as positive.
   */
  path: string
  current: ComplexNumber
}

/** With the currents that 1 V of frequency f drives through it. */
export function networkDiagram(id: NetworkId, values: NetworkValues, f: number): Diagram & { flows: Flow[] } {
  if (id === 'twinT') return twinTDiagram(values, f)
  const branches = networkBranches(id, values)
  const { shunts, ...diagram } = ladderDiagram(branches)
  const {
    input: [, top],
    rail,
  } = diagram
  // Series branches are dropped, so that `down` and `shunts` share one index: entry `at` is the
  // same branch in both.
  const down = ladderPhasors(branches, f).currents.filter((_, at) => branches[at]!.lugar === 'paralelo')
  // Each shunt closes a loop with the one before it. The upper wire carries what this shunt and
  // all later ones take, and the rail brings the same back. With three shunts, the first stretch
  // carries the sum of three currents and the last only its own.
  const flows = shunts.flatMap((x, at) => {
    const [before, onward] = [shunts[at - 1] ?? LEFT, sumOf(down.slice(at))]
    return [
      { path: `M${before} ${top}H${x}`, current: onward },
      { path: `M${x} ${top}V${rail}`, current: down[at]! },
      { path: `M${x} ${rail}H${before}`, current: onward },
    ]
  })
  return { ...diagram, flows }
}

/** `shunts` tells where each shunt branch stands. */
export function ladderDiagram(branches: readonly Branch[]): Diagram & { shunts: number[] } {
  // A tank in the upper wire has its second part 72 higher, so the wire drops from 60 to 132 to
  // leave that part at 60.
  const top = branches.some(({ lugar, isTank }) => lugar === 'serie' && isTank) ? 132 : 60
  const rail = top + 120
  const parts: Diagram['parts'] = []
  const shunts: number[] = []
  /** How far the upper wire has come, and from where on no label takes the room under it. */
  let [x, free] = [LEFT + 6, LEFT + 6]
  let wires = `M${LEFT} ${top}H${x}`
  for (const { lugar, parts: own, isTank } of branches) {
    // Pairs paths with the parts of the branch by position, so a branch may not have more parts
    // than paths are given.
    const place = (...paths: string[]) =>
      parts.push(...own.map((part, at) => ({ ...part, path: paths[at]! })))
    if (lugar === 'serie' && isTank) {
      // Leaves 14 on either side of the tank for the uprights that join its two parts.
      const [from, to] = [x + 14, x + 14 + LENGTH]
      place(`M${from} ${top}H${to}`, `M${from} ${top - 72}H${to}`)
      wires += `M${x} ${top}H${from}V${top - 72}M${to} ${top - 72}V${top}H${to + 14}`
      x = to + 14
    } else if (lugar === 'serie') {
      place(...own.map((_, at) => `M${x + at * LENGTH} ${top}H${x + (at + 1) * LENGTH}`))
      x += own.length * LENGTH
    } else {
      // A shunt moves right when the label of the last one needs the room. For single parts R, C,
      // R, C: the first shunt stands at 128 and keeps the room to 202, the second R ends at 210,
      // but the second shunt goes to 222.
      const at = Math.max(x, free + (isTank ? 92 : 20))
      wires += `M${x} ${top}H${at}`
      if (isTank) {
        // The left part runs up and the right one down, which turns both labels outwards.
        const [left, right, upper, lower] = [at - 20, at + 20, top + 20, rail - 20]
        place(`M${left} ${lower}V${upper}`, `M${right} ${upper}V${lower}`)
        wires += `M${at} ${top}V${upper}M${left} ${upper}H${right}M${left} ${lower}H${right}M${at} ${lower}V${rail}`
      } else place(`M${at} ${top}V${own[1] ? top + 60 : rail}`, `M${at} ${top + 60}V${rail}`)
      shunts.push(at)
      x = at
      free = at + (isTank ? 94 : 74)
    }
  }
  // The output stays clear of the last shunt's label, even when no series part follows it.
  const end = Math.max(x + 6, free + 12)
  wires += `M${x} ${top}H${end}M${LEFT} ${rail}H${end}`
  return {
    size: [end + RIGHT, rail + 18],
    wires,
    parts,
    input: [LEFT, top],
    output: [end, top],
    rail,
    shunts,
  }
}

/** The room for the names of the two voltages, and the length of a part in the upper wire. */
const [LEFT, RIGHT, LENGTH] = [40, 46, 82]

const sumOf = (currents: ComplexNumber[]) => currents.reduce((sum, current) => sum.add(current), complex(0))

/**
 * An `Rs` of zero becomes plain wire and an infinite `RL` is left out, together with its flow.
 * With both present the Ts part at 128, meet again at 334, and the load stands at 360.
 */
function twinTDiagram(values: NetworkValues, f: number): Diagram & { flows: Flow[] } {
  const { R, C, Rs, RL } = values
  const isLoaded = RL < Infinity
  // Where the two Ts part, their middles, where they meet again, and the load.
  const from = LEFT + (Rs ? 6 + LENGTH : 28)
  const [upper, lower, to, load] = [from + 88, from + 124, from + 206, from + 232]
  const end = isLoaded ? load + 80 : load
  const parts: Diagram['parts'] = [
    { name: 'R', kind: 'R', value: R, path: `M${from} 50H${upper}` },
    { name: 'R', kind: 'R', value: R, path: `M${upper} 50H${to}` },
    { name: '2C', kind: 'C', value: 2 * C, path: `M${upper} 244V164` },
    { name: 'C', kind: 'C', value: C, path: `M${from} 150H${upper - 8}` },
    { name: 'C', kind: 'C', value: C, path: `M${lower} 150H${to}` },
    { name: 'R/2', kind: 'R', value: R / 2, path: `M${lower} 150V244` },
  ]
  if (Rs) parts.push({ name: 'Rs', kind: 'R', value: Rs, path: `M${LEFT + 6} 100H${from}` })
  if (isLoaded) parts.push({ name: 'RL', kind: 'R', value: RL, path: `M${load} 100V244` })
  // The lower T crosses the stem of the upper one at height 150. Its wire starts 8 before the
  // stem, where C ends, because a corner or an end on the stem would join the two.
  const wires = `M${LEFT} 100H${Rs ? LEFT + 6 : from}M${from} 50V150M${upper} 50V164M${upper - 8} 150H${lower}M${to} 50V150M${to} 100H${end}M${LEFT} 244H${end}`

  const i = twinTCurrents(values, f)
  // What enters the middle of the lower T and does not leave towards the output goes down through
  // R/2.
  const [total, throughLower] = [i.intoUpper.add(i.intoLower), i.intoLower.sub(i.outOfLower)]
  const flows = [
    { path: `M${LEFT} 100H${from}`, current: total },
    { path: `M${from} 100V50H${upper}`, current: i.intoUpper },
    { path: `M${upper} 50H${to}V100`, current: i.outOfUpper },
    { path: `M${upper} 50V244`, current: i.intoUpper.sub(i.outOfUpper) },
    { path: `M${from} 100V150H${lower}`, current: i.intoLower },
    { path: `M${lower} 150H${to}V100`, current: i.outOfLower },
    { path: `M${lower} 150V244`, current: throughLower },
    { path: `M${lower} 244H${upper}`, current: throughLower.add(i.load) },
    { path: `M${upper} 244H${LEFT}`, current: total },
    ...(isLoaded ? [{ path: `M${to} 100H${load}V244H${lower}`, current: i.load }] : []),
  ]
  return { size: [end + RIGHT, 262], wires, parts, input: [LEFT, 100], output: [end, 100], rail: 244, flows }
}
