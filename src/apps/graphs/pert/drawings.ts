/*
 * Turns a finished schedule into two SVG drawings, a network of activities and a Gantt chart. For
 * the network, the rows become numbered nodes and arcs, the arcs give each node a column, and the
 * layout turns columns into centres between which the arrows are routed. The Gantt chart scales
 * times straight onto an axis of fixed length. Both rely on the schedule's own times and critical
 * marks and end in the same SVG wrapper.
 */
import { makeTicks } from '../../../kit/plot/ticks.ts'
import { svgElement } from '../../../shell/ui/dom.ts'
import { coordinates, type Point } from '../drawing/geometry.ts'
import { layeredLayout } from '../drawing/layouts.ts'
import { formatGraphNumber } from '../graph/naming.ts'
import type { PertSchedule } from './schedule.ts'

/** Whole, or with two decimals. */
export const formatTime = (time: number): string => formatGraphNumber(time, 2).replace(/\.\d$/, '$&0')

const BOX_HEIGHT = 36
/** The least room between two columns of boxes. */
const GAP = 34
/** Of a character of the times in a box. */
const CHARACTER_WIDTH = 6

/** Each activity a box, each dependency an arrow. The drawing grows until the boxes and their texts fit. */
export function drawNetwork(schedule: PertSchedule): SVGElement {
  const { nodes, arcs } = networkOf(schedule)
  // A node's layer is the length of the longest chain of arcs leading to it. One pass is enough
  // only because a tail's layer is final before its outgoing arcs are read. With B and C after A,
  // and D after both, A is in 1, B and C in 2, D in 3 and FIN in 4.
  const layers = nodes.map(() => 0)
  for (const { from, to } of arcs) layers[to] = Math.max(layers[to]!, layers[from]! + 1)
  const boxWidth = Math.max(
    52,
    ...nodes.map(({ name, times }) => Math.max(8 * name.length, CHARACTER_WIDTH * times.length + 8)),
  )
  const fullest = Math.max(...layers.map((layer) => layers.filter((other) => other === layer).length))
  const margin = boxWidth / 2 + 14
  // FIN is the last node and lies in the highest layer, so its layer is the number of steps
  // between columns. With boxes 52 wide the margin is 40, and FIN in layer 4 needs 80 + 4 × 86 =
  // 424.
  const least = {
    width: 2 * margin + layers.at(-1)! * (boxWidth + GAP),
    height: (fullest + 1) * (BOX_HEIGHT + 14),
  }
  // The size preferred for the number of nodes is kept within bounds, but the least size wins over
  // them. Ten nodes ask for 800 by 260.
  const width = Math.max(least.width, Math.min(1100, Math.max(420, 80 * nodes.length)))
  const height = Math.max(least.height, Math.min(420, Math.max(200, 26 * nodes.length)))
  const centres = layeredLayout(layers, { width, height }, margin)

  const arrows = arcs.map(({ from, to, critical }) => {
    const [tail, head] = [centres[from]!, centres[to]!]
    // Only boxes in columns strictly between the two ends can be in the way, so an arrow to the
    // next column is always straight.
    const between = centres.filter(({ x }) => x > tail.x && x < head.x)
    const d = arcPath(
      { x: tail.x + boxWidth / 2, y: tail.y },
      { x: head.x - boxWidth / 2 - 2, y: head.y },
      between,
      boxWidth,
    )
    return svgElement('path', {
      d,
      class: critical ? 'gr-arc is-critical' : 'gr-arc',
      'marker-end': 'url(#gr-pert-arrow)',
    })
  })
  // The name moves up to leave room for the times; INICIO and FIN have none, so theirs stays in
  // the middle.
  const boxes = nodes.map(({ name, times, critical }, node) =>
    svgElement(
      'g',
      { class: critical && 'is-critical', transform: `translate(${coordinates(centres[node]!)})` },
      svgElement('rect', {
        x: -boxWidth / 2,
        y: -BOX_HEIGHT / 2,
        width: boxWidth,
        height: BOX_HEIGHT,
        rx: 6,
      }),
      svgElement('text', { y: times ? -3 : 4 }, name),
      times && svgElement('text', { y: 12, class: 'gr-times' }, times),
    ),
  )
  // The tip reaches 0.9 units past the end of the path (10 − 9, scaled by 9/10), which fits in the
  // 2 units that the arrows stop short of a box.
  const arrowHead = svgElement(
    'marker',
    {
      id: 'gr-pert-arrow',
      viewBox: '0 0 10 10',
      refX: 9,
      refY: 5,
      markerWidth: 9,
      markerHeight: 9,
      markerUnits: 'userSpaceOnUse',
      orient: 'auto',
    },
    svgElement('path', { d: 'M0 0L10 5L0 10Z' }),
  )
  const label = `Red PERT; ruta crítica ${schedule.criticalPaths.map((path) => path.join('-')).join(' / ')}`
  return chart('gr-pert', label, width, height, [arrowHead, ...arrows, ...boxes])
}

const TIME_AXIS = 478

export function drawGantt({ rows, duration }: PertSchedule): SVGElement {
  const left = Math.max(70, ...rows.map(({ id }) => 8 * id.length + 10))
  const height = 26 + 22 * rows.length
  // The floor keeps the scale finite when the project lasts 0; otherwise 0 × Infinity would put
  // NaN into the coordinates.
  const scale = TIME_AXIS / Math.max(duration, 1e-9)
  const grid = tickTimes(duration, scale).flatMap((time) => {
    const x = left + time * scale
    return [
      svgElement('line', { x1: x, x2: x, y1: 14, y2: height }),
      svgElement('text', { x, y: 11, class: 'gr-times' }, Number(time.toPrecision(12))),
    ]
  })
  // A bar is at least 1 wide, so an activity of no duration still shows. The thin slack bar runs
  // from EF to LF: with ES 3, EF 5 and slack 6 it ends at 11.
  const bars = rows.map(({ id, ES, EF, dur, slack, critical }, at) =>
    svgElement(
      'g',
      { class: critical && 'is-critical', transform: `translate(${left} ${18 + 22 * at})` },
      svgElement('text', { x: -6, y: 13, class: 'gr-id' }, id),
      svgElement('rect', { x: ES * scale, y: 2, width: Math.max(1, dur * scale), height: 16, rx: 3 }),
      slack > 0 &&
        svgElement('rect', { x: EF * scale, y: 8, width: slack * scale, height: 4, class: 'gr-slack' }),
    ),
  )
  // The last number of the axis is centred on its end.
  const right = Math.max(12, 3 * String(Math.ceil(duration)).length + 3)
  return chart('gr-gantt', 'Diagrama de Gantt', left + TIME_AXIS + right, height, [...grid, ...bars])
}

function tickTimes(duration: number, scale: number): number[] {
  if (duration > 60 || (duration > 0 && duration < 1))
    return makeTicks(0, duration, scale, { targetPx: 70 }).majors
  // Durations from 1 to 60, and 0, come here: 14 gets a tick at each unit, 23 gets 0, 5, 10, 15
  // and 20. The 1e-9 saves the last tick when rounding leaves the duration just below a multiple
  // of the step.
  const step = duration <= 20 ? 1 : 5
  return Array.from({ length: Math.floor(duration / step + 1e-9) + 1 }, (_, at) => at * step)
}

/** It shrinks with its card only as far as its texts can be read; then it scrolls. */
function chart(name: string, label: string, width: number, height: number, parts: SVGElement[]): SVGElement {
  const svg = svgElement(
    'svg',
    { class: `lgk-svg ${name}`, role: 'img', 'aria-label': label, viewBox: `0 0 ${width} ${height}` },
    parts,
  )
  svg.style.minInlineSize = `${0.85 * width}px`
  return svg
}

/** The activities between a start and an end. Every arc comes after those that lead to its tail. */
function networkOf({ rows }: PertSchedule) {
  const terminal = (name: string) => ({ name, times: '', critical: true })
  // INICIO is node 0, the row at index `at` is node `at + 1`, and FIN comes last; the arcs count
  // on these numbers. Names are cut by code points, so no surrogate pair is split.
  const nodes = [
    terminal('INICIO'),
    ...rows.map(({ id, ES, dur, EF, critical }) => ({
      name: [...id].slice(0, 7).join(''),
      times: [ES, dur, EF].map(formatTime).join('|'),
      critical,
    })),
    terminal('FIN'),
  ]
  const arcs = rows.flatMap((row, at) => {
    const { preds, successors, criticalSuccessors, critical } = row
    // indexOf compares by identity, so successors must be the very objects in `rows`: a copy would
    // give −1 and point the arc at INICIO.
    const own = successors.map((next) => ({
      from: at + 1,
      to: rows.indexOf(next) + 1,
      critical: criticalSuccessors.includes(next),
    }))
    // Put first because drawNetwork must set this node's layer before it reads the node's outgoing
    // arcs. Appended, it would leave the successors a layer too low.
    if (!preds.length) own.unshift({ from: 0, to: at + 1, critical })
    if (!successors.length) own.push({ from: at + 1, to: rows.length + 1, critical })
    return own
  })
  return { nodes, arcs }
}

/** Straight, unless it would pass behind a box and seem to come from it: then along the nearest free lane. */
function arcPath(start: Point, end: Point, boxes: Point[], boxWidth: number): string {
  const clearance = BOX_HEIGHT / 2 + 4
  const heightAt = (x: number) => start.y + ((x - start.x) / (end.x - start.x)) * (end.y - start.y)
  // A straight line is highest and lowest at the two sides of the box, so testing those is enough.
  // It misses when both lie more than 22 above the centre, or both more than 22 below.
  const isMissed = ({ x, y }: Point) => {
    const [a, b] = [heightAt(x - boxWidth / 2) - y, heightAt(x + boxWidth / 2) - y]
    return Math.min(a, b) > clearance || Math.max(a, b) < -clearance
  }
  if (boxes.every(isMissed)) return `M${coordinates(start)}L${coordinates(end)}`
  const taken = [...new Set(boxes.map(({ y }) => y))]
  const detour = (y: number) => Math.abs(y - start.y) + Math.abs(y - end.y)
  // Candidates are the heights of both ends and the lanes 25 above and below each row of boxes,
  // tried from the shortest detour. One always fits: the lane above the topmost row is farther
  // still from the others.
  const y = [start.y, end.y, ...taken.flatMap((each) => [each - clearance - 3, each + clearance + 3])]
    .sort((a, b) => detour(a) - detour(b))
    .find((lane) => taken.every((each) => Math.abs(each - lane) > clearance))!
  // Both bends lie in the gaps beside the end boxes, 28 from each end of the arrow, so the level
  // stretch is reached before the next column begins.
  return `M${coordinates(start)}L${coordinates({ x: start.x + GAP - 6, y }, { x: end.x - GAP + 6, y }, end)}`
}
