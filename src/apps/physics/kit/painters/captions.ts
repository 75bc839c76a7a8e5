import { type Label, writeLabel } from '../../../../kit/plot/labels/labels.ts'
import { drawLabel, type LabelLook, type Point, type Sheet } from './lines.ts'

/** A text of a crowded scene, and the place of the canvas where it would best stand, or several, the best one first. */
export interface Caption extends LabelLook {
  text: string
  at: Point | readonly Point[]
  color: string
}

/** Writes the names of a scene, if the reader wants them. The first ones choose their places first. */
export function drawCaptions(
  { ctx, colors, labels }: Sheet,
  captions: readonly Caption[],
  reach?: number,
): void {
  if (!labels) return
  for (const { text, at, ...look } of captions)
    drawLabel(ctx, text, at, colors, { weight: 700, reach, ...look })
}

/** Writes a name beside what it names, if the reader wants names. */
export function drawName({ ctx, colors, labels }: Sheet, label: Label): void {
  if (labels) writeLabel(ctx, { weight: 700, paper: colors.bg, ...label })
}
