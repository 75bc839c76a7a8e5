import { type Ctx, clipped, type Faded, layer, type Rect, vtRectCenter } from '../canvas.ts'
import type { TypedLine } from '../device/presses.ts'
import { vtIcon } from '../icons.ts'
import { vtDrawTex, vtMeasureTex, vtTypeTex } from '../math/draw.ts'
import { DEVICE_COLORS as D } from '../palette.ts'
import { vtBox, vtLine } from '../shapes.ts'
import { vtMeasure, vtText } from '../text.ts'
import type { SceneTime } from '../timing.ts'

/** A line of the history of the calculator or of the CAS. */
export interface CalcEntry extends Faded {
  /** The formula that was entered, and its result. */
  e: string
  r?: string
  /** Paints the result in place of `r`, which then only measures it: right end and baseline. */
  dib?: (ctx: Ctx, right: number, baseline: number) => void
  /** The opacity of the result, and of the link to its steps. */
  pr?: number
  /** The opacity of the plate behind an exact result: 1. */
  placa?: number
  /** A pill beside the result, as "exacto", and its opacity. */
  tag?: string
  pt?: number
  /** A line under the result, as "≈ 0.5", and its opacity. */
  linea?: string
  pl?: number
  /** How many steps "Ver pasos" promises. */
  pasos?: number
  /** With the icons that copy, reuse, plot and delete. */
  acciones?: boolean
  /** Of the input: 24. The result is a little larger. */
  size?: number
}

/** Where an entry and its pieces are; a piece that it lacks has no width. */
export type EntryHits = Record<'rect' | 'entrada' | 'resultado' | 'tag' | 'linea' | 'pasos', Rect>

/** One entry from (x, y): its result beside the input where both fit, else under it. At opacity 0 it only measures. */
function vtHistoryEntry(ctx: Ctx, x: number, y: number, w: number, entry: CalcEntry): EntryHits {
  const {
    e,
    r = '',
    dib,
    a = 1,
    pr = 1,
    placa = 1,
    tag,
    pt = 1,
    linea,
    pl = 1,
    pasos,
    acciones,
    size = 24,
  } = entry
  const input = vtMeasureTex(ctx, e, size)
  const result = vtMeasureTex(ctx, r, 1.15 * size)
  const tagWidth = tag ? vtMeasure(ctx, tag, 14) + 20 : 0
  const beside = input.w + tagWidth + result.w + 70 <= w
  const inputY = y + 14 + (beside ? Math.max(input.asc, result.asc) : input.asc)
  const resultY = beside ? inputY : inputY + input.desc + 14 + result.asc
  const under = Math.max(inputY + input.desc, resultY + result.desc) + 8
  const right = x + w - 22
  const stepsText = `Ver pasos (${pasos})`
  const lineWidth = linea ? vtMeasure(ctx, linea, 16) : 0
  const lastRow = under + (linea && acciones ? 24 : 0)
  const hits: EntryHits = {
    rect: [x, y, w, lastRow - y + (linea || pasos || acciones ? 30 : 4)],
    entrada: [x + 14, inputY - input.asc, input.w, input.asc + input.desc],
    resultado: [right - result.w - 8, resultY - result.asc - 6, result.w + 16, result.asc + result.desc + 9],
    tag: [right - result.w - 20 - tagWidth, resultY - 0.29 * size - 12, tagWidth, 24],
    linea: [right + 6 - lineWidth, under + 2, lineWidth, 22],
    pasos: [x + 14, lastRow + 2, pasos ? vtMeasure(ctx, stepsText, 16, 600) : 0, 22],
  }
  layer(ctx, a, () => {
    vtDrawTex(ctx, e, x + 14, inputY, { size, color: D.tinta })
    layer(ctx, pr, () => {
      if (r) vtBox(ctx, ...hits.resultado, { r: 8, fill: D.acentoSuave, a: placa })
      if (dib) dib(ctx, right, resultY)
      else vtDrawTex(ctx, r, right, resultY, { size: 1.15 * size, color: D.tinta, align: 'right' })
      if (tag) {
        vtBox(ctx, ...hits.tag, { fill: D.lcd, stroke: D.rejMayor, lw: 1.2, a: pt })
        vtText(ctx, tag, ...vtRectCenter(hits.tag), { size: 14, color: D.tinta2, align: 'center', a: pt })
      }
      if (linea) vtText(ctx, linea, hits.linea[0], under + 14, { size: 16, color: D.tinta2, a: pl })
      if (pasos) vtText(ctx, stepsText, x + 14, lastRow + 14, { size: 16, w: 600, color: D.acento })
      for (const [i, icon] of (acciones ? ACTIONS : []).entries()) {
        vtIcon(ctx, icon, right - 4 - 32 * (ACTIONS.length - 1 - i), lastRow + 14, 16, D.tinta2)
      }
    })
    vtLine(ctx, x, y + hits.rect[3], x + w, y + hits.rect[3], { color: D.linea })
  })
  return hits
}

const ACTIONS = ['copy', 'undo-2', 'chart-line', 'calculator', 'trash-2'] as const

/** Entries on squared paper. Each makes room as it fades in, and the newest stays in view. Returns them in order. */
export function drawHistory(ctx: Ctx, rect: Rect, entries: readonly CalcEntry[]): EntryHits[] {
  const [x, y, w, h] = rect
  const heights = entries.map(
    (entry) => vtHistoryEntry(ctx, x, y, w, { ...entry, a: 0 }).rect[3] * (entry.a ?? 1),
  )
  let top = y - Math.max(0, heights.reduce((sum, height) => sum + height, 0) - h)
  const hits: EntryHits[] = []
  clipped(ctx, rect, () => {
    ctx.fillStyle = D.rejMenor
    for (let across = 24; across < w; across += 24) ctx.fillRect(x + across, y, 1, h)
    for (let down = 24; down < h; down += 24) ctx.fillRect(x, y + down, w, 1)
    for (const [i, entry] of entries.entries()) {
      hits.push(vtHistoryEntry(ctx, x, top, w, entry))
      top += heights[i]!
    }
  })
  return hits
}

export interface InputLineOptions extends Faded {
  /** A formula, and the fraction of it that has been typed. */
  entrada?: readonly [tex: string, typed: number]
  /** Or anything else, from the left end of the baseline. */
  contenido?: (ctx: Ctx, x: number, baseline: number) => void
  placeholder?: string
  /** The sign on its button; without one, the arrow of enter. */
  boton?: string
  /** The label of a switch at its left end, between the formula editor and plain text. */
  escritura?: string
}

/** The field in which one writes, with its button. Returns both. */
export function vtInputLine(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  h: number,
  { a = 1, entrada, contenido, placeholder = '', boton, escritura }: InputLineOptions = {},
): Record<'campo' | 'boton' | 'escritura', Rect> {
  const toggle: Rect = [x, y, escritura ? 48 : 0, h]
  const campo: Rect = [x + toggle[2], y, w - 58 - toggle[2], h]
  const left = campo[0] + 12
  const button: Rect = [x + w - 50, y, 50, h]
  layer(ctx, a, () => {
    vtBox(ctx, ...campo, { r: 9, fill: D.lcd, stroke: D.acento, lw: 1.8 })
    vtBox(ctx, ...button, { r: 11, fill: D.acento })
    if (boton)
      vtText(ctx, boton, ...vtRectCenter(button), { size: 26, w: 600, color: D.tTinta, align: 'center' })
    else vtIcon(ctx, 'corner-down-left', ...vtRectCenter(button), 22, D.tTinta)
    if (escritura)
      vtText(ctx, escritura, x + 21, y + h / 2, { size: 16, w: 600, color: D.acento, align: 'center' })
    if (contenido) contenido(ctx, left, y + 0.62 * h)
    else if (entrada) {
      const em = vtMeasureTex(ctx, entrada[0], 1)
      const size = Math.min(24, (h - 6) / (em.asc + em.desc), (campo[2] - 24) / em.w)
      vtTypeTex(ctx, ...entrada, left, y + h / 2 + (size * (em.asc - em.desc)) / 2, {
        size,
        color: D.tinta,
      })
    } else vtText(ctx, placeholder, left, y + h / 2 + 1, { size: 18, w: 400, color: D.tinta2 })
  })
  return { campo, boton: button, escritura: toggle }
}

/** The entry that a typed line leaves in the history, once its last key is up. */
export function answeredLine(
  t: SceneTime,
  { input = '', result, steps, when: [beat, , end] }: TypedLine,
): CalcEntry {
  return {
    e: input,
    r: result,
    pasos: steps?.length,
    a: t.cue(beat, end, 0.04),
    pr: t.cue(beat, end + 0.02, 0.04),
  }
}
