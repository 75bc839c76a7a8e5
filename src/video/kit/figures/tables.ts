import { type Ctx, type Faded, layer, type Point } from '../canvas.ts'
import { vtDrawTex, vtMeasureTex } from '../math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../palette.ts'
import { trazo, vtBox, vtDot, vtLine } from '../shapes.ts'
import { vtMeasure, vtText } from '../text.ts'
import { vtClamp, vtEase } from '../timing.ts'

type Row = readonly string[]

export interface MatrixOptions extends Faded {
  /** 30. */
  size?: number
  color?: string
  /** The least width of a cell: 1.2 sizes. With that of the widest to come, columns stay put while cells change. */
  ancho?: number
  /** A row on a plate. */
  resalta?: number
  /** The column before which the bar of an augmented matrix stands. */
  barra?: number
  colorCelda?: (row: number, column: number) => string | undefined
  /** A cell in a gold ring. */
  pivote?: readonly [row: number, column: number]
  /** A row that rolls from its old cells to its new ones as `p` goes to 1. */
  cambio?: { fila: number; antes: Row; p: number }
}

export interface MatrixGrid {
  x: number
  y: number
  w: number
  h: number
  /** The centre of a cell. */
  celda(row: number, column: number): Point
}

/** A matrix in brackets with its corner at (x, y). Every cell is a formula; one with a fraction is set smaller. */
export function vtMatrix(
  ctx: Ctx,
  rows: readonly Row[],
  x: number,
  y: number,
  options: MatrixOptions = {},
): MatrixGrid {
  const {
    a = 1,
    size = 30,
    ancho = 1.2 * size,
    color = V.ink,
    resalta,
    barra,
    colorCelda,
    pivote,
    cambio,
  } = options
  const sizeOf = (cell: string) => (cell.includes('frac') ? 0.62 : 1) * size
  const all = cambio ? [...rows, cambio.antes] : rows
  const widths = rows[0]!.map(
    (_, j) =>
      Math.max(ancho, ...all.map((row) => vtMeasureTex(ctx, row[j]!, sizeOf(row[j]!)).w)) + 0.7 * size,
  )
  const lefts = edges(x + 0.3 * size, widths)
  const step = 1.45 * size
  const [w, h] = [lefts.at(-1)! + 0.3 * size - x, rows.length * step + 0.3 * size]
  const celda = (i: number, j: number): Point => [
    lefts[j]! + widths[j]! / 2,
    y + 0.15 * size + (i + 0.5) * step,
  ]
  const drawRow = (row: Row, i: number, shift: number, a: number) => {
    for (const [j, cell] of row.entries()) {
      const [cx, cy] = celda(i, j)
      vtDrawTex(ctx, cell, cx, cy + shift + 0.28 * sizeOf(cell), {
        size: sizeOf(cell),
        color: colorCelda?.(i, j) ?? color,
        align: 'center',
        a,
      })
    }
  }
  layer(ctx, a, () => {
    if (resalta !== undefined) {
      vtBox(ctx, x + 6, celda(resalta, 0)[1] - step / 2, w - 12, step, {
        r: 6,
        fill: 'rgba(242,165,65,.20)',
      })
    }
    for (const [side, serif] of [
      [x, 9],
      [x + w, -9],
    ] as const) {
      trazo(
        ctx,
        [
          [side + serif, y],
          [side, y],
          [side, y + h],
          [side + serif, y + h],
        ],
        1,
        { color, w: 2.2 },
      )
    }
    if (barra !== undefined)
      vtLine(ctx, lefts[barra]!, y + 6, lefts[barra]!, y + h - 6, { color, w: 1.5, dash: [5, 5] })
    for (const [i, row] of rows.entries()) {
      const m = cambio?.fila === i ? vtEase(cambio.p) : 1
      if (m < 1) drawRow(cambio!.antes, i, -0.6 * step * m, 1 - m)
      drawRow(row, i, 0.6 * step * (1 - m), m)
    }
    if (pivote) vtDot(ctx, ...celda(...pivote), 0.62 * size, { stroke: V.oro, lw: 2.5 })
  })
  return { x, y, w, h, celda }
}

export interface TableOptions extends Faded {
  /** 16. Rows are 1.8 times as high. */
  size?: number
  /** For a light screen, in place of the dark frame. */
  claro?: boolean
  anchos?: readonly number[]
  /** How many rows have come; a fraction fades the next one in. */
  filasVisibles?: number
  /** A tinted row. */
  resalta?: number
}

/** A table of centred texts with its corner at (x, y). Returns its height with all rows. */
export function vtTable(
  ctx: Ctx,
  headers: Row,
  rows: readonly Row[],
  x: number,
  y: number,
  options: TableOptions = {},
): number {
  const { a = 1, size = 16, claro, filasVisibles = rows.length, resalta } = options
  const step = 1.8 * size
  const [fill, line, ink, accent] = claro
    ? [D.lcd, D.linea, D.tinta, D.acento]
    : [V.panel, V.linea, V.ink, V.acento]
  layer(ctx, a, () => {
    const widest = (header: string, j: number) =>
      Math.max(
        vtMeasure(ctx, header, size, 600),
        ...rows.map((row) => vtMeasure(ctx, row[j] ?? '', size, 400, FUENTES.mono)),
      )
    const widths = options.anchos ?? headers.map((header, j) => widest(header, j) + 1.6 * size)
    const lefts = edges(x, widths)
    const w = lefts.at(-1)! - x
    const shown = Math.ceil(vtClamp(filasVisibles, 0, rows.length))
    vtBox(ctx, x, y, w, (shown + 1) * step, { r: 8, fill, stroke: line, lw: 1.2 })
    for (const [i, row] of [headers, ...rows.slice(0, shown)].entries()) {
      const top = y + i * step
      layer(ctx, i ? filasVisibles - i + 1 : 1, () => {
        if (i) vtLine(ctx, x, top, x + w, top, { color: line, a: i === 1 ? 1 : 0.5 })
        if (i - 1 === resalta && i)
          vtBox(ctx, x + 2, top + 1, w - 4, step - 2, { r: 4, fill: 'rgba(242,165,65,.22)' })
        const look = i ? { w: 400, font: FUENTES.mono, color: ink } : { w: 600, color: accent }
        for (const [j, cell] of row.entries()) {
          vtText(ctx, cell, lefts[j]! + widths[j]! / 2, top + step / 2 + 1, {
            size,
            align: 'center',
            max: widths[j]! - 6,
            ...look,
          })
        }
      })
    }
  })
  return (rows.length + 1) * step
}

/** Where each column begins, and where the last one ends. */
function edges(start: number, widths: readonly number[]): number[] {
  const found = [start]
  for (const width of widths) found.push(found.at(-1)! + width)
  return found
}
