import { homeAreas } from '../areas.ts'
import type { KeyEvent } from '../keys/model.ts'
import { currentSettings, updateSettings } from '../settings.ts'
import { translate } from '../texts.ts'
import type { HomeTile } from './tiles.ts'

/** How long a typed digit waits for a second one. */
const SECOND_DIGIT_MS = 1000

/** What its screen does for it. */
export interface HomeView {
  /** Something here has changed. */
  show(): void
  /** The place of the nearest tile of the row above (-1) or below (1). */
  neighbour(from: number, direction: 1 | -1): number | undefined
  open(id: string): void
  message(text: string): void
}

/** The apps, area by area, and which of them is chosen: by its number, with the d-pad or by pointer. */
export class HomeLibrary {
  /** Those with an app that works, after the one that stands for all. */
  readonly areas: readonly { id: string; name: string; short: string }[]
  area: string
  /** The tiles on show; another array whenever they change. */
  shown: readonly HomeTile[] = []
  selected = 0
  /** Whether the d-pad moves over the areas or over the tiles. */
  zone: 'chips' | 'grid' = 'grid'
  /** The digit that waits for a second one. */
  typed = ''
  private timer: ReturnType<typeof setTimeout> | undefined
  private showsUpcoming = false

  constructor(
    private readonly tiles: readonly HomeTile[],
    private readonly view: HomeView,
  ) {
    const all = translate('shell.allAreas')
    const used = homeAreas.filter((area) => tiles.some((tile) => tile.ready && tile.area === area.id))
    this.areas = [{ id: 'all', name: all, short: all }, ...used]
    const { homeArea } = currentSettings()
    this.area = this.areas.some(({ id }) => id === homeArea) ? homeArea : 'all'
    this.filter()
  }

  selectArea(id: string): void {
    this.zone = 'chips'
    if (id !== this.area) {
      this.area = id
      this.selected = 0
      updateSettings({ homeArea: id })
      this.filter()
    }
    this.view.show()
  }

  /** The settings may have changed, and say whether announced apps are shown. */
  followSettings(): void {
    if (this.showsUpcoming === currentSettings().showUpcoming) return
    this.filter()
    this.view.show()
  }

  select(index: number): void {
    if (!this.shown[index]) return
    this.zone = 'grid'
    this.selected = index
    this.view.show()
  }

  open(index = this.selected): void {
    this.dropTyped()
    this.select(index)
    const tile = this.shown[index]
    if (tile?.ready) this.view.open(tile.id)
    else if (tile) this.view.message(translate('shell.soon', { name: tile.name }))
  }

  /** Forgets a typed digit that waits for another. */
  dropTyped(): void {
    clearTimeout(this.timer)
    if (!this.typed) return
    this.typed = ''
    this.view.show()
  }

  onKey({ id, action }: Pick<KeyEvent, 'id' | 'action'>): boolean {
    if (/^\d$/.test(id)) {
      this.type(id)
      return true
    }
    this.dropTyped()
    const { selected, view } = this
    const by = action === 'left' || action === 'up' ? -1 : 1
    if (action === 'left' || action === 'right') {
      const area = this.areas[this.areas.findIndex(({ id }) => id === this.area) + by]
      if (this.zone === 'grid') this.select(selected + by)
      else if (area) this.selectArea(area.id)
    } else if (action === 'up' || action === 'down') {
      const next = this.zone === 'grid' ? view.neighbour(selected, by) : by > 0 ? selected : undefined
      if (next !== undefined) this.select(next)
      else if (by < 0) this.selectArea(this.area)
    } else if (action !== 'enter') return false
    else if (this.zone === 'grid') this.open()
    else this.select(selected)
    return true
  }

  private filter() {
    this.dropTyped()
    this.showsUpcoming = currentSettings().showUpcoming
    this.shown = this.tiles.filter(
      ({ area, ready }) => (this.area === 'all' || this.area === area) && (ready || this.showsUpcoming),
    )
    this.selected = Math.max(0, Math.min(this.selected, this.shown.length - 1))
  }

  /** A number opens its tile at once when no longer one is possible. */
  private type(digit: string) {
    const text = this.typed + digit
    const number = Number(text)
    const count = this.shown.length
    this.dropTyped()
    if (!number || !count) return
    if (number > count) return this.view.message(`No hay ninguna app con el número ${text}.`)
    if (text.length > 1 || 10 * number > count) return this.open(number - 1)
    this.typed = text
    this.timer = setTimeout(() => this.open(number - 1), SECOND_DIGIT_MS)
    this.select(number - 1)
  }
}
