import type { FlowNode, FlowNodeType } from './graph.ts'

/** A node's place in the drawing, in pixels: its centre, its size and its row. */
export interface Box {
  x: number
  y: number
  w: number
  h: number
  layer: number
}

export type Point = [x: number, y: number]

export const LINE_HEIGHT = 16
/** How far the corners of a loop's hexagon stand in, and how far an input or output box leans. */
export const BEVEL = 13
export const SLANT = 12

const CHARACTER_WIDTH = 7.3
const MIN_WIDTH = 64

export function flowNodeSize({ type, label }: Pick<FlowNode, 'type' | 'label'>): { w: number; h: number } {
  const lines = label.split('\n')
  const longest = lines.reduce((most, line) => Math.max(most, line.length), 0)
  const [w, h] = (SIZES[type] ?? plain)(longest * CHARACTER_WIDTH, lines.length * LINE_HEIGHT)
  return { w: Math.max(MIN_WIDTH, Math.round(w)), h: Math.round(h) }
}

/** The point of a box's right outline that lies `below` pixels under its centre. */
export function rightBoundary({ type, x, y, w, h }: Box & { type: FlowNodeType }, below: number): Point {
  const half = h / 2
  const r = Math.min(Math.abs(below), half)
  let inset = 0
  if (type === 'decision') inset = ((w / 2) * r) / half
  else if (type === 'loop') inset = (BEVEL * r) / half
  else if (type === 'io') inset = (SLANT * (below + half)) / h
  else if (type === 'start' || type === 'end') inset = half - Math.sqrt(half * half - r * r)
  return [x + w / 2 - inset, y + below]
}

type Size = (textWidth: number, textHeight: number) => [w: number, h: number]

const plain: Size = (w, h) => [w + 28, h + 16]
const rounded: Size = (w, h) => [w + 40, Math.max(34, h + 14)]
const SIZES: Partial<Record<FlowNodeType, Size>> = {
  start: rounded,
  end: rounded,
  decision: (w, h) => [1.2 * w + 56, 1.4 * h + 30],
  io: (w, h) => [w + 54, h + 16],
  loop: (w, h) => [w + 54, h + 20],
  call: (w, h) => [w + 46, h + 16],
}
