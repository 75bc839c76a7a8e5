/*
 * Lays the elements out on a fixed map of places, finds the way from one to the next, and builds
 * the grid that shows them. The map is filled once, when the module loads, and both `neighbour`
 * and `createGrid` read it. Colours and texts are redone by `dress`, while the cursor and the
 * search result are classes that it doesn't touch, so either can change without the other.
 */
import {
  ELEMENTS,
  type ElementRecord,
  F_BLOCK_MARKERS,
  gridPosition,
} from '../../../domain/chemistry/elements/elements.ts'
import { ELEMENT_FAMILIES } from '../../../domain/chemistry/elements/families.ts'
import { formatElementProperty } from '../../../domain/chemistry/elements/properties.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type CellText, type Colouring, cellLines, paint } from './looks.ts'

/** Ten rows of eighteen places. */
const GRID_LAYOUT = Array.from({ length: 10 }, () => Array<ElementRecord | undefined>(18).fill(undefined))
// Places that no element claims stay `undefined`, and count as gaps from here on.
for (const element of ELEMENTS) {
  const { fila, col } = gridPosition(element.z)
  GRID_LAYOUT[fila]![col] = element
}

/** The next element in a direction, over the gaps; the same one at the edge. */
export function neighbour(z: number, down: number, right: number): number {
  // Seventeen steps span the widest row: from hydrogen in column 0, going right passes sixteen
  // gaps and finds helium at the last step. Places beyond the map read as `undefined`, like gaps,
  // so an edge needs no check of its own.
  const { fila, col } = gridPosition(z)
  for (let steps = 1; steps < 18; steps++) {
    const found = GRID_LAYOUT[fila + steps * down]?.[col + steps * right]
    if (found) return found.z
  }
  return z
}

/** The 118 cells with their headers. The grid itself holds the focus, and names the cursor's cell. */
export function createGrid(onPick: (z: number) => void) {
  // Cells are looked up as `cells[z - 1]` throughout, which requires `ELEMENTS` to be in order of
  // atomic number with none left out.
  const cells = ELEMENTS.map(({ z, nombre }) =>
    h(
      '.pt-cell',
      {
        id: `pt-z${z}`,
        role: 'gridcell',
        'aria-label': `${nombre}, número atómico ${z}`,
        onclick: () => onPick(z),
      },
      h('small.pt-z', {}, z),
      h('b'),
      h('small.pt-second'),
    ),
  )
  const header = (role: string, name: string, number: number) =>
    h('.pt-head', { role, 'aria-label': `${name} ${number}` }, number)
  // A place without an element shows the marker that belongs there, or nothing. The zero-width
  // space lets the marker's text break after its dash in a narrow cell.
  const gap = (fila: number, col: number) =>
    h(
      '.pt-head',
      { role: 'gridcell' },
      F_BLOCK_MARKERS.find((at) => at.fila === fila && at.col === col)?.txt.replace('–', '–\u200b'),
    )
  const el = h(
    '.pt-grid',
    {
      role: 'grid',
      tabindex: 0,
      'aria-label': 'Tabla periódica: flechas para moverse, enter para abrir la ficha',
    },
    h(
      'div',
      { role: 'row' },
      gap(-1, -1),
      GRID_LAYOUT[0]!.map((_, col) => header('columnheader', 'grupo', col + 1)),
    ),
    GRID_LAYOUT.map((row, fila) =>
      h(
        'div',
        { role: 'row' },
        fila < 7 ? header('rowheader', 'periodo', fila + 1) : gap(fila, -1),
        row.map((element, col) => (element ? cells[element.z - 1]! : gap(fila, col))),
      ),
    ),
  )

  /** Takes a class from the one cell that has it, and gives it to another. */
  function moveMark(className: string, z?: number) {
    // Only the first match loses the class, which suffices because it is given out nowhere but in
    // the next line.
    el.querySelector(`.${className}`)?.classList.remove(className)
    // Without a `z` the mark is just taken away, which is how `highlight` clears itself.
    if (z) cells[z - 1]!.classList.add(className)
  }

  return {
    el,
    dress({ colourOf, property }: Colouring, text: CellText) {
      el.dataset.text = text
      for (const element of ELEMENTS) {
        const { z, nombre, familia } = element
        const cell = paint(cells[z - 1]!, colourOf(element))
        // Relies on the order in which the cell was built: number, large line, small line. The
        // number never changes and is skipped.
        const [, main, second] = cell.children
        ;[main!.textContent, second!.textContent] = cellLines(element, text, property)
        // Colouring by any category, also by state or block, leaves `property` undefined, and the
        // title then names the family.
        const detail = property
          ? formatElementProperty(element, property.k)
          : ELEMENT_FAMILIES[familia].nombre
        cell.title = `${nombre} · Z = ${z} · ${detail} · pulsa para ver su ficha`
      }
    },
    highlight: (z?: number) => moveMark('is-found', z),
    showCursor(z: number) {
      moveMark('is-cursor', z)
      // The focus stays on the grid, so this attribute is what tells a screen reader which cell is
      // current.
      el.setAttribute('aria-activedescendant', cells[z - 1]!.id)
    },
    // With `nearest`, a cell that is already in full view causes no scrolling.
    reveal: (z: number) => cells[z - 1]!.scrollIntoView({ block: 'nearest', inline: 'nearest' }),
  }
}
