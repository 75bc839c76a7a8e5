/*
 * Reads the rows of a composite figure into signed, placed figures and builds the form that edits
 * them. The form changes the caller's rows in place and then calls `onChange`, so the rows on
 * screen and in the state are the same objects.
 */
import { numberTexts, readNumbers } from '../../../domain/geometry/read-numbers.ts'
import { numeralNotes } from '../../../engines/tree/number-marks.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { cut, saidAs, unsaid } from '../../../kit/frames/given.ts'
import { tgButton, tgNote, tgRow, tgSelect, tgTextField } from '../../../kit/frames/tool-frame.ts'
import { demand, readMeasure } from '../measures.ts'
import { type CompositeEntry, FIGURES, type FigureId } from '../plane/figures.ts'
import { stack } from '../screen/sheet.ts'
import { type GeometryState, MOST_COMPOSITE_ROWS } from '../state.ts'

type Row = GeometryState['area']['comp'][number]
type Typed = Omit<Row, 'others'>

/**
 * This order is also the order of the numbers in a row's `p`.
 */
const keysOf = (fig: FigureId) => FIGURES[fig].params.map(([key]) => key)

/** The figures, whose numbers are read by one another, and what to say of that. */
export function readComposite(rows: readonly Typed[]): { figures: CompositeEntry[]; notes: string[] } {
  // The numbers of all rows are gathered before any row is read, since each reading takes the
  // whole set into account.
  const written = rows.flatMap(({ fig, p, at }) => [
    ...numberTexts(p, keysOf(fig).length),
    ...numberTexts(at, 2),
  ])
  return { figures: rows.map((row) => readRow(row, written)), notes: numeralNotes(written) }
}

function readRow({ sign, fig, p, at }: Typed, written: readonly string[]): CompositeEntry {
  const keys = keysOf(fig)
  // The callback gets the place of a number in the list, which tells it the measure being read.
  const measures = readNumbers(p, keys.length, (text, i) => readMeasure(keys[i], text), written)
  const position = readNumbers(at, 2, undefined, written)
  // One unreadable row stops the whole figure, and the assertions below rely on this check.
  demand(
    measures && position,
    `${FIGURES[fig].name}: escribe ${keys.length} medidas (${keys.join(', ')}) y una posición «x, y».`,
  )
  const params = Object.fromEntries(keys.map((key, i) => [key, measures[i]!]))
  return { sign, fig, params, dx: position[0]!, dy: position[1]! }
}

/** The rows of a composite figure, which it changes in place. */
export function compositeForm(rows: Row[], onChange: () => void): HTMLElement[] {
  function rowView(row: Row): HTMLElement {
    function edit(fields: Partial<Row>) {
      Object.assign(row, fields)
      onChange()
    }
    const measuresField = () =>
      unsaid(tgTextField(keysOf(row.fig).join(', '), row.p, (p) => edit({ p }), { w: '96px' }))
    let measures = measuresField()
    // The old figure's text is stored before `edit` changes `row.fig`. From a circle with '1' to a
    // square and back, '1' returns; a figure not used before starts with its initial measures. The
    // new field is made after the edit because it reads the row.
    function choose(fig: FigureId) {
      row.others[row.fig] = row.p
      edit({ fig, p: row.others[fig] ?? FIGURES[fig].params.map(([, , initial]) => initial).join(', ') })
      const old = measures
      measures = measuresField()
      old.replaceWith(measures)
    }
    // The index is looked up at the click, since earlier removals shift it. The count comes before
    // the focus: at the limit the add button is still disabled and could not take it.
    function remove() {
      rows.splice(rows.indexOf(row), 1)
      el.remove()
      recount()
      add.focus()
    }
    const el = tgRow(
      unsaid(
        tgSelect('Signo', optionsOf({ 1: '+ suma', '-1': '− resta' }), `${row.sign}`, (sign) =>
          edit({ sign: sign === '1' ? 1 : -1 }),
        ),
      ),
      unsaid(tgSelect('Figura', optionsOf(FIGURES), row.fig, choose)),
      measures,
      unsaid(tgTextField('posición', row.at, (at) => edit({ at }), { w: '64px' })),
      tgButton('✕', remove, { title: 'Quitar esta figura' }),
    )
    return el
  }
  function recount() {
    add.disabled = rows.length >= MOST_COMPOSITE_ROWS
    onChange()
  }
  const list = saidAs(stack(rows.map(rowView)), {
    name: 'Figuras',
    value: () =>
      cut(rows.map(({ sign, fig, p }) => `${sign < 0 ? '−' : '+'} ${FIGURES[fig].name} ${p}`).join(' ')),
  })
  const add = tgButton('+ Añadir figura', () => {
    rows.push({ sign: 1, fig: 'cuadrado', p: '2', at: '0, 0', others: {} })
    // Read back from the list, so that the view edits the row that the list holds.
    list.append(rowView(rows.at(-1)!))
    recount()
  })
  // Set directly, because `recount` would also report a change.
  add.disabled = rows.length >= MOST_COMPOSITE_ROWS
  return [
    list,
    tgRow(add),
    tgNote('Cada figura se dibuja desplazada a «posición». Las restas deben quedar dentro de las sumas.'),
  ]
}
