import { normalCdf } from '../../../domain/statistics/functions/normal.ts'
import type { PertActivity } from './activities.ts'

/** An activity with its earliest and latest start and finish. */
interface PertRow extends PertActivity {
  ES: number
  EF: number
  LS: number
  LF: number
  slack: number
  critical: boolean
  successors: PertRow[]
  /** Those that follow it on a critical path. */
  criticalSuccessors: PertRow[]
}

export interface PertSchedule {
  /** Each activity after its predecessors. */
  rows: PertRow[]
  duration: number
  /** The first ones: there can be exponentially many. */
  criticalPaths: string[][]
  hasMorePaths: boolean
  /** The critical path of largest variance, listed or not; null when no activity has three estimates. */
  riskiest: { path: string[]; variance: number } | null
}

const MAX_PATHS = 21

export function schedulePert(activities: PertActivity[]): PertSchedule {
  const rows = inTopologicalOrder(activities)
  for (const row of rows) {
    row.EF = row.ES + row.dur
    for (const next of row.successors) next.ES = Math.max(next.ES, row.EF)
  }
  const duration = Math.max(...rows.map(({ EF }) => EF))
  const coincide = (a: number, b: number) => Math.abs(a - b) <= toleranceOf(duration)
  for (const row of [...rows].reverse()) {
    const latest = Math.min(duration, ...row.successors.map(({ LS }) => LS))
    row.critical = coincide(latest, row.EF)
    row.slack = row.critical ? 0 : latest - row.EF
    row.LS = row.ES + row.slack
    row.LF = row.EF + row.slack
    if (row.critical)
      row.criticalSuccessors = row.successors.filter(({ critical, ES }) => critical && coincide(ES, row.EF))
  }

  const starts = rows.filter(({ critical, preds }) => critical && !preds.length)
  const paths: string[][] = []
  function walk(row: PertRow, before: string[]) {
    if (paths.length > MAX_PATHS) return
    const path = [...before, row.id]
    if (!row.criticalSuccessors.length) paths.push(path)
    for (const next of row.criticalSuccessors) walk(next, path)
  }
  for (const start of starts) walk(start, [])
  return {
    rows,
    duration,
    criticalPaths: paths.slice(0, MAX_PATHS),
    hasMorePaths: paths.length > MAX_PATHS,
    riskiest: rows.some(({ variance }) => variance !== null) ? riskiestPath(rows, starts) : null,
  }
}

/** The time left between the project's end and the deadline; negative when it ends late. */
export function deadlineMargin({ duration }: PertSchedule, deadline: number): number {
  return Math.abs(deadline - duration) <= toleranceOf(duration) ? 0 : deadline - duration
}

/** The probability of ending in time, with the duration taken as normal. */
export const chanceInTime = (margin: number, variance: number) =>
  variance > 0 ? normalCdf(margin / Math.sqrt(variance)) : Number(margin >= 0)

/** Times that differ by no more are the same: 10⁻⁹, but for projects whose scale makes that too much or too little. */
const toleranceOf = (duration: number) => Math.max(1e-9 * Math.min(1, duration), 1e-13 * duration)

function inTopologicalOrder(activities: PertActivity[]): PertRow[] {
  const blank = { ES: 0, EF: 0, LS: 0, LF: 0, slack: 0, critical: false }
  const rows = activities.map(
    (activity): PertRow => ({ ...activity, ...blank, successors: [], criticalSuccessors: [] }),
  )
  const byId = new Map(rows.map((row) => [row.id, row]))
  for (const row of rows) for (const pred of row.preds) byId.get(pred)!.successors.push(row)
  const waiting = new Map(rows.map((row) => [row, row.preds.length]))
  const order = rows.filter(({ preds }) => !preds.length)
  for (const { successors } of order) {
    for (const next of successors) {
      waiting.set(next, waiting.get(next)! - 1)
      if (!waiting.get(next)) order.push(next)
    }
  }
  const stuck = rows.filter((row) => waiting.get(row))
  if (stuck.length)
    throw new Error(`Hay un ciclo de dependencias entre: ${stuck.map(({ id }) => id).join(', ')}.`)
  return order
}

function riskiestPath(rows: PertRow[], starts: PertRow[]) {
  const onward = new Map<PertRow, { path: string[]; variance: number }>()
  const worstFrom = (options: PertRow[]) =>
    options.map((row) => onward.get(row)!).sort((a, b) => b.variance - a.variance)[0] ?? {
      path: [],
      variance: 0,
    }
  for (const row of [...rows].reverse()) {
    const { path, variance } = worstFrom(row.criticalSuccessors)
    onward.set(row, { path: [row.id, ...path], variance: variance + (row.variance ?? 0) })
  }
  return worstFrom(starts)
}
