/*
 * Draws Pascal's triangle as a grid of buttons, marks the cells of a pattern around the selected
 * one and writes its identity in LaTeX. Selects, clicks and arrow keys all end in `change`, which
 * merges the new fields into the saved state, clamps and persists them, and then brings the page
 * into line. The triangle has no rows until `onShow` calls `change` with nothing new.
 */
import { groupDigits } from '../../domain/counting/numbers.ts'
import { choiceList, type Option, optionsOf } from '../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../kit/frames/given.ts'
import type { KitTab } from '../../kit/frames/kit/kit-frame.ts'
import { ARROWS } from '../../kit/keys.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { entry, MOST_ROWS, PATTERNS, type Pattern } from './patterns.ts'
import type { CombinatoricsContext } from './state.ts'

export function createPascalTab({ ctx, state: { pascal: state }, persist }: CombinatoricsContext): KitTab {
  // `read` turns the select's text into the state fields it stands for, so that each control hands
  // `change` a ready patch.
  function choice(label: string, options: Option[], read: (value: string) => Partial<typeof state>) {
    const select = choiceList(label, options)
    select.addEventListener('change', () => change(read(select.value)))
    return select
  }
  // Both ends are included: 2 to 7 gives six options, with the number as text for their value.
  const numbers = (from: number, to: number, label: (n: number) => string) =>
    Array.from({ length: to - from + 1 }, (_, at): Option => [`${from + at}`, label(from + at)])
  const rows = choice(
    'Número de filas',
    numbers(1, MOST_ROWS, (n) => `filas: ${n}`),
    (value) => ({ rows: Number(value) }),
  )
  const pattern = choice('Patrón', optionsOf(PATTERNS), (value) => ({ pattern: value as Pattern }))
  const mod = choice(
    'm',
    numbers(2, 7, (m) => `m = ${m}`),
    (value) => ({ mod: Number(value) }),
  )
  // The formula says the rest itself.
  saidAs(rows, { name: 'Filas', value: () => (state.pattern === 'mod' ? `${state.rows}` : '') })
  for (const given of [pattern, mod]) unsaid(given)
  const triangle = h('.cmb-triangle', { role: 'grid', 'aria-label': 'Triángulo de Pascal' })
  const identity = h('p.cmb-identity', { 'aria-live': 'polite' })
  // Buttons by row number, kept even after their row leaves the triangle. Rows are first built in
  // order from 0, so there are no holes, which the loop over `cells.entries()` relies on.
  const cells: HTMLElement[][] = []

  function rowOf(n: number) {
    // A row that comes back reuses its buttons; only the div around them is new.
    cells[n] ??= Array.from({ length: n + 1 }, (_, k) => {
      const value = groupDigits(entry(n, k))
      const title = `C(${n}, ${k}) = ${value}`
      return h(
        'button',
        {
          type: 'button',
          role: 'gridcell',
          tabindex: -1,
          title,
          'aria-label': title,
          onclick: () => change({ n, k }),
        },
        value,
      )
    })
    return h('div', { role: 'row' }, cells[n])
  }

  /** Rows come and go, and cells change their marks, in place. */
  function change(fields: Partial<typeof state>) {
    Object.assign(state, fields)
    // n goes first because k is limited by the clamped n. With 5 rows, n = 9 and k = 7 become 5
    // and 5; a step past the left or top edge returns to 0.
    state.n = Math.max(0, Math.min(state.n, state.rows))
    state.k = Math.max(0, Math.min(state.k, state.n))
    persist()
    // Setting `value` from code fires no change event, so this does not call `change` again.
    for (const [select, value] of [
      [rows, state.rows],
      [pattern, state.pattern],
      [mod, state.mod],
    ] as const)
      select.value = `${value}`
    mod.hidden = state.pattern !== 'mod'
    // Row 0 counts as well, so 10 rows means 11 children. Surplus rows go from the end, and the
    // number of children is the number of the next row to add.
    while (triangle.children.length > state.rows + 1) triangle.lastChild!.remove()
    while (triangle.children.length <= state.rows) triangle.append(rowOf(triangle.children.length))
    // The middle entry is the largest of the last row, so its length is enough for the whole
    // triangle: with 10 rows, C(10, 5) = 252 needs 3.
    triangle.style.setProperty('--digits', `${groupDigits(entry(state.rows, state.rows >> 1)).length}`)
    const { marks, identity: latexOf } = PATTERNS[state.pattern]
    for (const [i, row] of cells.entries()) {
      for (const [j, cell] of row.entries()) {
        // The selected cell never shows the pattern's mark, even when it takes part. Comparing
        // before writing spares the page up to 496 needless writes at 30 rows.
        const mark = i === state.n && j === state.k ? 'is-selected' : marks(state, i, j) ? 'is-marked' : ''
        if (cell.className !== mark) cell.className = mark
      }
    }
    ctx.renderLatex(identity, latexOf(state))
    // The clamping above guarantees that this cell exists.
    cells[state.n]![state.k]!.scrollIntoView({ block: 'nearest', inline: 'center' })
  }

  return {
    el: h(
      '.cmb-pascal',
      {},
      h('.row', {}, rows, pattern, mod),
      h('.cmb-window.scrolls', {}, triangle),
      identity,
    ),
    fields: () => [],
    // Draws what was saved. The scroll to the selected cell has an effect only once the tab is on
    // the page.
    onShow: () => change({}),
    onKey({ action }) {
      const controls = [rows, pattern, mod].filter(({ hidden }) => !hidden)
      const at = controls.indexOf(document.activeElement as HTMLSelectElement)
      // With no control focused `at` is −1, so tab blurs nothing and focuses the first one. From
      // the last control there is no next, and the focus is simply dropped. A hidden `mod` is not
      // among the stops.
      if (action === 'tab' || (at >= 0 && (action === 'esc' || action === 'enter'))) {
        controls[at]?.blur()
        if (action === 'tab') controls[at + 1]?.focus()
        return true
      }
      // While a control has the focus the arrows are declined, which leaves them to the select.
      const move = at < 0 && ARROWS[action ?? '']
      if (!move) return false
      const n = state.n + move.down
      // Stepping below the last row adds one: from n = 10 of 10 rows, down gives 11 and 11. At
      // MOST_ROWS the rows stop growing and `change` brings n back.
      change({ n, k: state.k + move.right, rows: Math.min(MOST_ROWS, Math.max(state.rows, n)) })
      return true
    },
  }
}
