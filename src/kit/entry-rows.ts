/** Enough rows to fill a screen. */
const ROWS_AT_ONCE = 5
const SLICE_MS = 12
const SPARE_PX = 4

/**
 * The rows of a history in `list`, the newest at the bottom. Each entry is drawn once; when there are many at the start,
 * the older ones follow after the first frame.
 */
export function createEntryRows<Entry extends object>(
  list: HTMLElement,
  draw: (entry: Entry) => HTMLElement,
  emptyNote: () => HTMLElement,
) {
  const rows = new Map<Entry, HTMLElement>()
  let shown: readonly Entry[] = []
  let drawing: ReturnType<typeof setTimeout> | undefined

  /** Draws what is missing, newest first, for as long as nobody notices; the rest follows. */
  function drawFromEnd() {
    clearTimeout(drawing)
    const start = performance.now()
    let next: HTMLElement | null = null
    let drawn = 0
    for (const entry of shown.toReversed()) {
      let row = rows.get(entry)
      if (!row) {
        if (drawn && rows.size >= ROWS_AT_ONCE && performance.now() - start > SLICE_MS) {
          drawing = setTimeout(drawAbove)
          return
        }
        row = draw(entry)
        rows.set(entry, row)
        list.insertBefore(row, next)
        drawn++
      }
      next = row
    }
  }

  /** What is drawn above must not move what is being read. */
  function drawAbove() {
    const fromEnd = list.scrollHeight - list.scrollTop
    drawFromEnd()
    list.scrollTop = list.scrollHeight - fromEnd
  }

  return {
    /** Brings the list in line with the entries: a changed one is another object. */
    render(entries: readonly Entry[]) {
      shown = entries
      const present = new Set(entries)
      for (const [entry, row] of rows) {
        if (present.has(entry)) continue
        row.remove()
        rows.delete(entry)
      }
      if (!rows.size) list.replaceChildren()
      if (entries.length) drawFromEnd()
      else list.append(emptyNote())
    },
    /** The row of an entry on show, which is drawn now if it has to be. */
    rowOf(entry: Entry): HTMLElement | undefined {
      while (shown.includes(entry) && !rows.has(entry)) drawFromEnd()
      return rows.get(entry)
    },
    /** The entry whose row an event came from. */
    entryAt: ({ target }: Event): Entry | undefined =>
      shown.find((entry) => rows.get(entry)?.contains(target as Node)),
    /** Scrolls just enough; what is taller than the list shows its beginning, or what matters most in it. */
    reveal(part: Element, first = part) {
      const room = list.getBoundingClientRect()
      const { bottom } = part.getBoundingClientRect()
      const { top } = first.getBoundingClientRect()
      if (bottom + SPARE_PX > room.bottom) {
        list.scrollTop += Math.min(bottom + SPARE_PX - room.bottom, top - SPARE_PX - room.top)
      } else if (top - SPARE_PX < room.top) list.scrollTop += top - SPARE_PX - room.top
    },
  }
}
