/** A schedule as a table and as bars. Both stay quick with 100 000 payments. */
import { tableParts } from '../../../kit/frames/table.ts'
import { createWindowedRows } from '../../../kit/windowed-rows.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { AMOUNTS, type AmortizationSchedule, type Amounts } from '../money/amortization.ts'
import { AMORT_HEADERS } from '../money/amortization-csv.ts'
import { type DecimalNumber, mapWithPauses } from '../numbers/decimal.ts'
import { formatAmount } from '../numbers/format.ts'
import type { Chart } from '../parts/chart.ts'

export interface ShownSchedule {
  schedule: AmortizationSchedule
  decimals: number
  /** The payment that is marked and scrolled to. */
  highlighted?: number
}

/**
 * `shown` is shared by `set` and the row builders, which read the marked payment and the decimals
 * from it when a row is made.
 */
export function createScheduleTable() {
  const [body, foot] = [h('tbody'), h('tfoot')]
  const el = h(
    '.table-scroll.is-tall.fi-schedule',
    { tabindex: 0, role: 'region', 'aria-label': 'Tabla de amortización (desplazable)' },
    h('table.nx-table', {}, tableParts().head(AMORT_HEADERS), body, foot),
  )
  let shown: ShownSchedule | undefined

  // Serves payments and totals. A zero extra payment leaves its cell blank, and so does the
  // balance, which the totals row does not have.
  function row(name: string | number, amounts: Amounts, balance?: DecimalNumber) {
    const values = [
      ...AMOUNTS.map((key) => (key === 'extra' && amounts.extra.isZero() ? undefined : amounts[key])),
      balance,
    ]
    return h(
      'tr',
      { class: name === shown?.highlighted && 'is-last' },
      h('th', { scope: 'row' }, name),
      values.map((value) => h('td', {}, value && formatAmount(value, shown?.decimals))),
    )
  }
  // The `!` relies on `set`, which shows 0 rows when there is no schedule, so no index is asked
  // for then.
  const rows = createWindowedRows(el, body, (index) => {
    const payment = shown!.schedule.rows[index]!
    return row(payment.k, payment, payment.balance)
  })

  function set(next?: ShownSchedule) {
    // Has to come before the footer and `rows.show`, because building their rows reads `shown`.
    shown = next
    const count = shown?.schedule.rows.length ?? 0
    foot.replaceChildren(shown ? row('Total', shown.schedule.totals) : '')
    rows.show(count)
    if (!shown?.highlighted) return
    // Coming from below leaves it near the top, under two others.
    el.scrollTop = el.scrollHeight
    // Payments count from 1 and rows from 0: payment 10 has index 9, and revealing index 7 puts
    // payments 8 and 9 above it. The first two payments are held at index 0.
    rows.reveal(Math.max(0, shown.highlighted - 3))
  }
  return { el, set }
}

export function* amortizationBars({ rows }: AmortizationSchedule): Generator<void, Chart> {
  /** The heights at which principal, interest and extra payment end. */
  const bars = yield* mapWithPauses(rows, ({ principal, payment, extra }) => {
    // The payment already contains principal and interest. For 10 000 at 1 % over 12 months the
    // first bar ends at about [788.49, 888.49, 888.49], the last layer having no height.
    const regular = payment.toNumber()
    return [principal.toNumber(), regular, regular + extra.toNumber()] as const
  })
  const tops = Float64Array.from(bars, (bar) => bar[2])
  // Payment i is centred on x = i, with a margin at both ends. Reducing avoids spreading up to 100
  // 000 heights into one call's arguments, which can exceed an engine's limit.
  return {
    box: [0.3, bars.length + 0.7, 0, 1.05 * tops.reduce((most, top) => Math.max(most, top), 0)],
    legend: [
      ['plot-1', 'abono a capital'],
      ['plot-2', 'interés'],
      ['plot-3', 'abono extra'],
    ],
    paint(ctx, vp, colors) {
      const width = Math.max(1, Math.min(28, 0.78 * vp.sx))
      // Holds heights within one pixel of the canvas, so zooming in does not produce huge
      // rectangles.
      const screenY = (value: number) => Math.max(-1, Math.min(vp.height + 1, vp.toScreenY(value)))
      const end = Math.min(bars.length, Math.ceil(vp.xmax))
      // Of the payments that share a column of pixels, the highest stands for all.
      for (let at = Math.max(0, Math.floor(vp.xmin) - 1); at < end; ) {
        const column = Math.floor(vp.toScreenX(at + 1))
        let highest = at
        // This loop advances `at`, which is why the outer `for` has no step. It always moves on by
        // at least one payment.
        while (++at < end && vp.toScreenX(at + 1) < column + 1) if (tops[at]! > tops[highest]!) highest = at
        const left = width > 1 ? vp.toScreenX(highest + 1) - width / 2 : column
        // Layers are stacked upwards, each starting where the one below ended.
        let floor = screenY(0)
        for (const [layer, height] of bars[highest]!.entries()) {
          ctx.fillStyle = colors.series[layer]!
          ctx.fillRect(left, screenY(height), width, floor - screenY(height))
          floor = screenY(height)
        }
      }
    },
  }
}
