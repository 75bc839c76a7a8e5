/*
 * Draws Karnaugh maps as SVG, with clickable cells and outlines round the groups. drawKarnaughMap
 * builds the cells once and keeps them by index; `show` then writes their values and replaces the
 * outlines. Rows and columns follow Gray code, so a group may wrap round an edge, and `spans`
 * turns such a group into two pieces that the inner drawing clips.
 */
import { covers, type Implicant, implicantPattern, type NormalForm } from '../../../domain/logic/minimize.ts'
import { svgElement as svg } from '../../../kit/frames/kit/kit-frame.ts'

export interface KarnaughMap {
  el: SVGSVGElement
  /** The cells in rows, as they lie on the screen across all the maps. */
  grid: SVGElement[][]
  /** Changes the cells in place, so that one keeps its focus. */
  show(value: (index: number) => '0' | '1' | 'X', groups: Implicant[], kind: NormalForm): void
}

/**
 * Six colours in rotation: group 6 has the same one as group 0.
 */
export const groupColour = (k: number) => `var(--plot-${(k % 6) + 1})`

/** For 2 to 6 variables: the first ones choose the map, the next ones the row, the last ones the column. */
export function drawKarnaughMap(vars: readonly string[], onCell: (index: number) => void): KarnaughMap {
  const n = vars.length
  // The variables are shared out as bits: 2 give one row and one column bit, 3 give 1 and 2, 4
  // give 2 and 2, and a fifth or sixth goes to the choice of map.
  const [mapBits, rowBits, columnBits] = [Math.max(0, n - 4), n < 4 ? 1 : 2, n < 3 ? 1 : 2]
  const [rows, columns] = [grayCodes(rowBits), grayCodes(columnBits)]
  const [gridWidth, gridHeight] = [columns.length * CELL, rows.length * CELL]
  const top = mapBits ? 56 : 40
  const [pitchX, pitchY] = [LEFT + gridWidth + GAP, top + gridHeight + GAP]
  const grid: SVGElement[][] = []
  const cells = new Map<number, SVGElement>()
  const text = (x: number, y: number, anchor: string, content: string | number, cls = 'lg-axis') =>
    svg('text', { x, y, 'text-anchor': anchor, class: cls }, content)
  // Single letters are run together, as in "AB"; one longer name is enough to put commas between
  // them all.
  const together = (names: string[]) => names.join(names.some((name) => name.length > 1) ? ',' : '')

  const maps = Array.from({ length: 2 ** mapBits }, (_, code) => {
    // Joins the codes of map, row and column into a truth table index, the first variable being
    // the highest bit. With 5 variables, map 1, row 10 and column 11 give 11011, which is 27.
    const indexAt = (row: number, column: number) => (((code << rowBits) | row) << columnBits) | column
    const cell = (row: number, i: number, column: number, j: number) => {
      const index = indexAt(row, column)
      const el = svg(
        'g',
        {
          class: 'lg-cell',
          role: 'button',
          tabindex: 0,
          transform: `translate(${j * CELL} ${i * CELL})`,
          onclick: () => onCell(index),
        },
        svg('rect', { width: CELL, height: CELL }),
        text(3, 9, 'start', index, 'lg-index'),
        text(17, 23, 'middle', '', 'lg-value'),
      )
      cells.set(index, el)
      const line = (code >> 1) * rows.length + i
      grid[line] = [...(grid[line] ?? []), el]
      return el
    }
    // An inner drawing cuts off the open ends of the groups.
    const groups = svg('svg', { class: 'lg-groups', width: gridWidth, height: gridHeight })
    const label = vars.slice(0, mapBits).map((name, k) => `${name}=${binary(code, mapBits)[k]}`)
    const el = svg(
      'g',
      { transform: `translate(${4 + LEFT + (code & 1) * pitchX} ${4 + top + (code >> 1) * pitchY})` },
      text(gridWidth / 2, 12 - top, 'middle', label.join(', '), 'lg-name'),
      svg('line', { x1: -40, y1: -30, x2: 0, y2: 0 }),
      text(-4, -22, 'end', together(vars.slice(-columnBits)), 'lg-name'),
      text(-40, -4, 'start', together(vars.slice(mapBits, -columnBits)), 'lg-name'),
      columns.map((column, j) => text(j * CELL + 17, -6, 'middle', binary(column, columnBits))),
      rows.map((row, i) => text(-6, i * CELL + 21, 'end', binary(row, rowBits))),
      rows.flatMap((row, i) => columns.map((column, j) => cell(row, i, column, j))),
      groups,
    )
    return { el, groups, indexAt }
  })

  function show(...[value, implicants, kind]: Parameters<KarnaughMap['show']>) {
    for (const [index, cell] of cells) {
      // Relies on the value being the last text added to the cell; anything appended after it
      // would be overwritten instead.
      cell.lastChild!.textContent = cell.dataset.value = value(index)
      cell.ariaLabel = `Celda ${index}: ${value(index)}`
    }
    for (const { groups, indexAt } of maps) {
      const outline = (implicant: Implicant, k: number) => {
        // Asked separately for each map, so a group that spans several is outlined in each, and a
        // map it does not touch gets nothing.
        const holds = (row: number, column: number) => covers(implicant, indexAt(row, column))
        // Four insets in rotation, 3, 5.2, 7.4 and 9.6, keep the borders of overlapping groups
        // apart.
        const inset = 3 + (k % 4) * 2.2
        const title = `${kind === 'pos' ? 'Maxtérminos' : 'Implicante'} ${implicantPattern(implicant, n)}`
        // An implicant covers a full product of rows and columns, so each axis can be worked out
        // alone and the pieces combined. The four corners wrap on both axes and give 2 x 2
        // rectangles.
        return spans(
          rows.map((row) => columns.some((column) => holds(row, column))),
          inset,
        ).flatMap(([y, bottom]) =>
          spans(
            columns.map((column) => rows.some((row) => holds(row, column))),
            inset,
          ).map(([x, right]) =>
            svg(
              'rect',
              { x, y, width: right - x, height: bottom - y, rx: 9, style: `color: ${groupColour(k)}` },
              svg('title', {}, title),
            ),
          ),
        )
      }
      // The old outlines are dropped as a whole; they hold no focus, unlike the cells.
      groups.replaceChildren(...implicants.flatMap(outline))
    }
  }
  // One map bit puts two maps side by side and a second adds another row. The last gap is taken
  // off, and 8 leaves a margin of 4 on each side.
  const [width, height] = [(mapBits ? 2 : 1) * pitchX - GAP + 8, (mapBits > 1 ? 2 : 1) * pitchY - GAP + 8]
  const el = svg(
    'svg',
    {
      class: 'lgk-svg lg-map',
      viewBox: `0 0 ${width} ${height}`,
      width: Math.round(width * (mapBits ? 1.15 : 1.4)),
      role: 'group',
      'aria-label': `Mapa de Karnaugh de ${n} variables`,
    },
    maps.map((map) => map.el),
  )
  return { el, grid, show }
}

const [CELL, LEFT, GAP] = [34, 46, 22]

/**
 * Neighbouring codes differ in a single bit, and so do the last and the first, which is why groups
 * may wrap. One bit uses only 0 and 1.
 */
const grayCodes = (bits: number) => [0, 1, 3, 2].slice(0, 2 ** bits)
const binary = (code: number, bits: number) => code.toString(2).padStart(bits, '0')

/** From where to where a group runs along one axis. One that wraps round is two pieces that run past the edges. */
function spans(isHeld: boolean[], inset: number): [from: number, to: number][] {
  // For [true, false, false, true] these are 0 and 3 with a hole between, so the group wraps. At
  // inset 3 the pieces run from -17 to 31 and from 105 to 153, past both edges of a grid 136 wide.
  const [first, last] = [isHeld.indexOf(true), isHeld.lastIndexOf(true)]
  // No cell on this axis is held, so the group has no outline in this map.
  if (first < 0) return []
  const [from, to] = [first * CELL + inset, (last + 1) * CELL - inset]
  if (isHeld.slice(first, last).every(Boolean)) return [[from, to]]
  return [
    [-CELL / 2, CELL - inset],
    [last * CELL + inset, (last + 1.5) * CELL],
  ]
}
