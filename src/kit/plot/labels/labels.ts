import type { LabelRoom, Pen, Point } from './room.ts'

/** A text of a drawing: the name of something, or its measure. */
export interface Label {
  text: string
  /** What it names, in pixels of the sheet: one place, or several that serve, the best one first. */
  at: Point | readonly Point[]
  /** On which side it best stands; the upper right without it. [0, 0] lays it over its place. */
  side?: Point
  /** From the place to the text: the radius of a dot, and some air. */
  gap?: number
  /** How far it may go for a free place. With 0 it stands there or nowhere, as the numbers of an axis do. */
  reach?: number
  /** How much better another place must be before it moves there. */
  steady?: number
  /** It stands in its place before all others choose theirs, whatever is drawn there. */
  isFixed?: boolean
  color?: string
  size?: number
  weight?: number
  italic?: boolean
  mono?: boolean
  /** What is written where the whole text finds no room. */
  short?: string
  /** Leaves the room to others: the reader finds it elsewhere too. */
  minor?: boolean
  /** The colour of what it stands on, where that is not the paper of the theme. */
  paper?: string
  /** Lays it on a plate with a rim of its colour. */
  plate?: boolean
}

/**
 * Notes a text of the drawing that is being painted. It is written when all is painted: in a free place near what it
 * names, or not at all. Of an index such as in "a_c", the letter after the line is lowered.
 */
export function writeLabel(ctx: CanvasRenderingContext2D, label: Label): void {
  if (label.text) sheets.get(ctx)!.labels.push({ ...label, alpha: ctx.globalAlpha })
}

/** The room of the drawing that is being painted, to tell it of lines, marks and controls that labels keep off. */
export const labelRoom = (ctx: CanvasRenderingContext2D): LabelRoom | undefined => sheets.get(ctx)?.room

/** A pen for the lines of a drawing that labels keep off. */
export const linePen = (ctx: CanvasRenderingContext2D): Pen => labelRoom(ctx)?.penOver(ctx) ?? ctx

/** The texts of one painting. */
export interface LabelSheet {
  room: LabelRoom
  labels: (Label & { alpha: number })[]
}

/** For whoever paints: the sheet that lies on a canvas. */
export const sheets = new WeakMap<CanvasRenderingContext2D, LabelSheet>()
