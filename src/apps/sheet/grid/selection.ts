import { addressOf, type Place, type Rectangle, rectangleBetween, withinSheet } from '../language/address.ts'
import type { Move } from './formula-bar.ts'

/** The block between the cell where a selection began and the active cell. */
export class Selection {
  anchor: Place
  /** The column from which Tab has set out, while a row is being written. */
  private rowStart: number | null = null

  constructor(
    public active: Place,
    private readonly onMove: () => void,
  ) {
    this.anchor = active
  }

  get block(): Rectangle {
    return rectangleBetween(this.anchor, this.active)
  }

  /** Of the active cell. */
  get address(): string {
    return addressOf(this.active.c, this.active.r)
  }

  /** "B3", or "A1:C5". */
  get name(): string {
    const { c1, r1, c2, r2 } = this.block
    return c1 === c2 && r1 === r2 ? this.address : `${addressOf(c1, r1)}:${addressOf(c2, r2)}`
  }

  /** Stops at the edges of the sheet. Without an anchor, the cell alone is selected. */
  moveTo(place: Place, anchor?: Place): void {
    this.active = withinSheet(place)
    this.anchor = anchor ? withinSheet(anchor) : this.active
    this.rowStart = null
    this.onMove()
  }

  /** Tab goes along a row, and Enter to the beginning of the next one. */
  go(move: Move): void {
    const start = this.rowStart ?? this.active.c
    if (move === 'enter') this.moveTo({ c: start, r: this.active.r + 1 })
    else if (move === 'up' || move === 'down') this.moveBy(0, move === 'up' ? -1 : 1)
    else {
      this.moveBy(move === 'back' ? -1 : 1, 0)
      this.rowStart = start
    }
  }

  moveBy(right: number, down: number, extend = false): void {
    this.moveTo({ c: this.active.c + right, r: this.active.r + down }, extend ? this.anchor : undefined)
  }
}
