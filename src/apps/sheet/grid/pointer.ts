import type { lineReference, Place } from '../language/address.ts'
import type { Selection } from './selection.ts'
import type { CellTable } from './table.ts'

interface PointerOwner {
  /** Whether the formula that is being written takes the cell: then nothing is selected. */
  onPoint(cell: Place): boolean
  /** The same with a whole column or row. */
  onPointLine(line: Parameters<typeof lineReference>[0]): boolean
  /** Before anything is selected. */
  onPress(): void
  onDoubleClick(): void
  /** The last column and row in use. */
  usedCorner(): Place
}

/**
 * Selects cells, rows and columns. A mouse drags a block from any cell. A finger does so from the active cell only,
 * since from all others it scrolls the sheet.
 */
export function attachPointer(table: CellTable, selection: Selection, owner: PointerOwner): void {
  const { el } = table
  let tapped: Element | null = null
  /** The cell that went into a formula with this press. */
  let pointed: Place | null = null
  /** Something did: the formula keeps the focus. */
  let isTaken = false

  function select(target: Element, extend: boolean) {
    const { c, r } = (target as HTMLElement).dataset
    const cell = c && r ? { c: +c, r: +r } : null
    if (cell) isTaken = owner.onPoint(cell)
    else if (c || r) isTaken = owner.onPointLine(c ? { c: +c } : { r: +r! })
    pointed = isTaken ? cell : null
    if (isTaken) return
    owner.onPress()
    if (c && r) return selection.moveTo({ c: +c, r: +r }, extend ? selection.anchor : undefined)
    const used = owner.usedCorner()
    if (c) selection.moveTo({ c: +c, r: 0 }, { c: +c, r: Math.max(0, used.r) })
    else if (r) selection.moveTo({ c: 0, r: +r }, { c: Math.max(0, used.c), r: +r })
  }

  el.addEventListener('pointerdown', (event) => {
    const target = (event.target as Element).closest('td, th')
    tapped = pointed = null
    isTaken = false
    if (event.button !== 0 || !target) return
    if (event.pointerType !== 'mouse' && !target.matches('.is-act')) {
      tapped = target
      return
    }
    select(target, event.shiftKey)
    if (!pointed && target.matches('.sh-cell')) el.setPointerCapture(event.pointerId)
  })
  el.addEventListener('pointermove', (event) => {
    const place = el.hasPointerCapture(event.pointerId) && table.placeNear(event.clientX, event.clientY)
    const { active, anchor } = selection
    if (place && (place.c !== active.c || place.r !== active.r)) selection.moveTo(place, anchor)
  })
  // A finger that scrolls ends in `pointercancel` instead.
  el.addEventListener('pointerup', (event) => {
    if (tapped) return select(tapped, event.shiftKey)
    const place = pointed && table.placeNear(event.clientX, event.clientY)
    if (place && (place.c !== pointed!.c || place.r !== pointed!.r)) owner.onPoint(place)
  })
  el.addEventListener('mousedown', (event) => isTaken && event.preventDefault())
  el.addEventListener('dblclick', ({ clientX, clientY }) => {
    if (document.elementFromPoint(clientX, clientY)?.matches('.is-act')) owner.onDoubleClick()
  })
}
