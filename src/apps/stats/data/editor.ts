import {
  type Guess,
  guess,
  isDoubtful,
  settleNumerals,
  shownMark,
} from '../../../engines/tree/number-marks.ts'
import { ARROWS } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { dropExampleData, emptyLists } from '../state.ts'
import { type StatsApi, UNDO_HINT } from '../tab.ts'
import { type PasteOptions, parseCellNumber, pasteColumns } from './list-text.ts'
import {
  arithmeticSequence,
  type Cell,
  frequenciesOf,
  hasData,
  holdsOwnData,
  type ListName,
  replaceList,
  rowCount,
  STATS_LISTS,
  setListCell,
} from './lists.ts'

/** The chosen cell, and the text that is being typed for it. */
export interface Cursor {
  r: number
  c: number
  entry: string | null
}

/** How numbers were read, and what changes that. */
export interface ReadingNote {
  text: string
  objection: string
  object(): void
}

/** The six lists, edited as on a calculator. `show` is told when they have changed, and when only the cursor has. */
export function createListEditor(
  { state, persist, ctx }: StatsApi,
  show: { lists(note?: ReadingNote): void; cursor(): void },
) {
  const cursor: Cursor = Object.assign(state.cur, { entry: null })
  const list = () => STATS_LISTS[cursor.c]!
  /** The numbers as they were typed: they tell whether the mark of those like 1.250 parts thousands. */
  const typed: string[] = []
  /** Tells the same where they don't: a number with the decimal mark of the last pasted table. */
  let pasted: string[] = []
  /** The pending entry goes on from what the cell holds, whose point is the program's own. */
  let isReopened = false
  let doubtful: { list: ListName; r: number; written: string }[] = []
  /** The column from which Tab has set out, while a row is being written: Enter goes back to it. */
  let rowStart: number | null = null

  function refresh(note?: ReadingNote) {
    cursor.r = Math.min(cursor.r, rowCount(state) - 1)
    if (!note) doubtful = []
    show.lists(note)
  }

  function changed(note?: ReadingNote) {
    cursor.entry = null
    isReopened = false
    state.example = false
    persist()
    refresh(note)
  }

  /** Writes the pending entry; false when it is no number, and then it stays to be corrected. */
  function commit(): boolean {
    if (cursor.entry === null) return true
    const value = parseCellNumber(cursor.entry)
    if (Number.isNaN(value)) {
      ctx.toast(`«${cursor.entry}» no es un número válido.`, 'error')
      return false
    }
    const written = cursor.entry.trim()
    if (dropExampleData(state)) ctx.toast('Se quitaron los datos de ejemplo; quedan solo los tuyos.', 'info')
    setListCell(state.lists[list()], cursor.r, value)
    doubtful = doubtful.filter((cell) => cell.list !== list() || cell.r !== cursor.r)
    if (!isReopened) {
      typed.push(written)
      if (isDoubtful(written)) doubtful.push({ list: list(), r: cursor.r, written })
    }
    const known = typed.some(shownMark) ? typed : [...typed, ...pasted]
    changed(doubtful.length ? readDoubtful(settleNumerals(known)) : undefined)
    return true
  }

  function readDoubtful(settle: (written: string) => Guess): ReadingNote {
    for (const { list, r, written } of doubtful) {
      const cells = state.lists[list]
      const readings = [true, false].map((isGrouped) => Number(guess(written, isGrouped).read))
      if (readings.includes(cells[r] ?? Number.NaN)) cells[r] = Number(settle(written).read)
    }
    const { written, read, isGrouped } = settle(doubtful[0]!.written)
    return {
      text: `«${written}» se lee como ${Number(read)}`,
      objection: isGrouped ? 'Son decimales' : 'Son miles',
      object() {
        typed.length = 0
        pasted = []
        readDoubtful((other) => guess(other, !isGrouped))
        changed()
      },
    }
  }

  function moveTo(r: number, c: number) {
    if (!commit()) return
    rowStart = null
    cursor.r = Math.max(0, Math.min(rowCount(state) - 1, r))
    cursor.c = Math.max(0, Math.min(STATS_LISTS.length - 1, c))
    show.cursor()
  }

  /** The Tab key of a real keyboard. */
  function nextCell(back: boolean) {
    const start = rowStart ?? cursor.c
    moveTo(cursor.r, cursor.c + (back ? -1 : 1))
    rowStart = start
  }

  function setEntry(entry: string | null) {
    cursor.entry = entry
    isReopened &&= !!entry?.includes('.')
    show.cursor()
  }

  function cancel(): boolean {
    if (cursor.entry === null) return false
    setEntry(null)
    return true
  }

  /** Puts in the place of lists, by default the cursor's, what `change` makes of them, with the pending entry in it. */
  function rewrite(change: (cells: Cell[]) => Cell[], names: readonly ListName[] = [list()]) {
    for (const name of names) {
      const cells = change(state.lists[name])
      replaceList(state, name, cells, hasData(cells) ? state.titles[name] : '')
    }
    changed()
  }

  /** The other lists whose rows seem to go with those of the cursor's. */
  const companions = () =>
    STATS_LISTS.filter(
      (name) =>
        name !== list() &&
        hasData(state.lists[name]) &&
        (state.lists[name].length === state.lists[list()].length || name === frequenciesOf(state, list())),
    )

  /** Empty cells come last. What stands in the same rows of other lists stays beside its value. */
  function sort(descending: boolean) {
    if (!commit()) return
    const [name, cells, others] = [list(), state.lists[list()], companions()]
    const last = descending ? -Infinity : Infinity
    const order = [...cells.keys()].sort(
      (a, b) => ((cells[a] ?? last) - (cells[b] ?? last) || 0) * (descending ? -1 : 1),
    )
    rewrite((own) => order.map((row) => own[row] ?? null), [name, ...others])
    if (others.length) ctx.toast(`${others.join(', ')}: sus filas se han movido con las de ${name}.`, 'info')
  }

  /** Below the cursor, the cells of its list move by a row. */
  function shift(change: (cells: Cell[]) => Cell[]) {
    if (!commit()) return
    const [name, others] = [list(), companions()]
    rewrite(change)
    if (others.length)
      ctx.toast(
        `Solo se ha movido ${name}: sus filas ya no van con las de ${others.join(', ')}. ${UNDO_HINT}`,
        'info',
      )
  }

  function clearList() {
    const name = list()
    if (!state.lists[name].length && !state.titles[name]) return
    const isOwn = !state.example
    replaceList(state, name, [])
    changed()
    if (isOwn) ctx.toast(`Lista ${name} borrada. ${UNDO_HINT}`, 'info')
  }

  /** A file goes in from the first row. Whoever meant the other reading of a number has the text read again. */
  function paste(text: string, options: PasteOptions = {}) {
    if (options.isFile && !commit()) cancel()
    if (options.isFile) cursor.r = 0
    const { lists, titles, example } = state
    const before = { lists: { ...lists }, titles: { ...titles }, example }
    const report = pasteColumns(state, text, cursor, options)
    if (!report) return ctx.toast('No hay números que pegar.', 'error')
    doubtful = []
    ctx.toast(report.text, report.kind)
    const { decimal, doubt } = report
    pasted = decimal ? [`0${decimal}5`] : []
    const object = () => {
      Object.assign(state, before)
      paste(text, { ...options, ...doubt!.other })
    }
    changed(doubt && { ...doubt, object })
  }

  function handleKey({ action, ascii = '' }: KeyEvent): boolean {
    const move = action && ARROWS[action]
    if (move) moveTo(cursor.r + move.down, cursor.c + move.right)
    else if (action === 'enter') moveTo(cursor.r + 1, rowStart ?? cursor.c)
    else if (action === 'esc' || action === 'undo') return cancel()
    else if (action === 'clear') cancel() || clearList()
    else if (action === 'del') {
      if (cursor.entry !== null) setEntry(cursor.entry.slice(0, -1))
      else rewrite((cells) => cells.map((cell, r) => (r === cursor.r ? null : cell)))
      // What is no number is refused as a whole: √9 without its root would be 9, and 5² without its power 5.
    } else if (!action && (cursor.entry ? ascii : ascii.trim())) {
      setEntry((cursor.entry ?? '') + (ascii === '+-' ? '-' : ascii))
    } else return false
    return true
  }

  return {
    cursor,
    moveTo,
    leave: () => void commit(),
    /** For lists that have changed elsewhere. */
    refresh: () => refresh(),
    /** For a cell that is to be mended: what it holds. */
    reopen() {
      if (cursor.entry !== null) return
      isReopened = true
      setEntry(String(state.lists[list()][cursor.r] ?? ''))
    },
    handleKey,
    nextCell,
    /** The list under the cursor, on which the operations below work. */
    list,
    commit,
    cancel,
    paste,
    clearList,
    clearAll() {
      const isOwn = holdsOwnData(state)
      emptyLists(state)
      typed.length = 0
      pasted = []
      Object.assign(cursor, { r: 0, c: 0 })
      changed()
      if (isOwn) ctx.toast(`Listas borradas. ${UNDO_HINT}`, 'info')
    },
    insertRow: () => shift((cells) => (cursor.r < cells.length ? cells.toSpliced(cursor.r, 0, 0) : cells)),
    deleteRow: () => shift((cells) => cells.toSpliced(cursor.r, 1)),
    sort,
    fillSeq(start: number, end: number, step: number) {
      const terms = arithmeticSequence(start, end, step)
      if (!commit()) return
      if (terms) {
        replaceList(state, list(), terms)
        changed()
      } else ctx.toast('Sucesión no válida (máx. 100 000 términos).', 'error')
    },
  }
}
