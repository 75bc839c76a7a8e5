import { completeRows, pairClean } from '../../../domain/statistics/lists.ts'
import type { ModelComparison } from '../../../domain/statistics/regression/compare-models.ts'
import { createLatest } from '../../../kit/latest.ts'
import { holdsOwnData, MAX_ROWS, removeRow, replaceList, setListCell } from '../data/lists.ts'
import { shownPair } from '../state.ts'
import type { StatsApi } from '../tab.ts'
import type { RegressionExample } from './examples.ts'
import { fitInWorker } from './fit-in-worker.ts'
import { fitPoints } from './fitting.ts'

/** More points than these are fitted off the main thread, and not at all while one of them is being dragged. */
const FEW_POINTS = 200

/** Without fits, why there are none. */
type Outcome = ModelComparison & { error?: Error; isBusy?: boolean }
const NO_FITS: Outcome = { ranked: [], failed: [] }

/** The points of the two lists with their fits. `show` is told of every outcome; a quick one belongs to a drag. */
export function createSession({ state }: Pick<StatsApi, 'state'>, show: (quick: boolean) => void) {
  const { reg } = state
  const latest = createLatest()
  const pair = () => shownPair(state, reg)
  const lists = () => [state.lists[pair().x], state.lists[pair().y]] as const

  function edit(change: () => void) {
    // Also where nobody chose them, these lists stay x and y.
    Object.assign(reg, pair())
    change()
    state.example = false
  }
  function writeRow(row: number, x: number, y: number) {
    const [xs, ys] = lists()
    setListCell(ys, row, y)
    setListCell(xs, row, x)
  }

  const session = {
    fits: NO_FITS,
    /** Until the last fit that was asked for has come. */
    ready: Promise.resolve(),
    /** The name of the example that the lists hold. */
    example: '',
    points: () => pairClean(...lists()),

    /** A `quick` fit starts from the last one. */
    fit(quick = false) {
      const { model, compare, degree, method } = reg
      const from = quick ? session.fits.ranked : undefined
      const request = { ...session.points(), model, compare, degree, method, from }
      const isLong = request.x.length > FEW_POINTS
      const end = (fits: Outcome) => {
        session.fits = fits
        show(quick)
      }
      if (isLong && quick) return show(quick)
      if (isLong) end({ ...NO_FITS, isBusy: true })
      session.ready = latest.run(
        (signal) => (isLong ? fitInWorker(request, signal) : fitPoints(request)),
        end,
        (error) => end({ ...NO_FITS, error }),
      )
    },
    cancel: latest.cancel,

    /** A point's index counts only the rows that hold a pair. */
    move(index: number, x: number, y: number) {
      const row = completeRows(lists())[index]
      if (row !== undefined) edit(() => writeRow(row, x, y))
    },
    add(x: number, y: number) {
      const row = Math.max(...lists().map((list) => list.length))
      if (row < MAX_ROWS) edit(() => writeRow(row, x, y))
    },
    remove(index: number) {
      const row = completeRows(lists())[index]
      if (row === undefined) return
      edit(() => {
        for (const name of new Set(Object.values(pair()))) removeRow(state, name, row)
      })
    },
    /** Whether the example took the place of the user's own data. */
    load({ n, m, g, x, y }: RegressionExample): boolean {
      const isOwn = !session.example && holdsOwnData(state)
      edit(() => {
        if (reg.x === reg.y) Object.assign(reg, { x: 'L1', y: 'L2' })
        replaceList(state, pair().x, [...x], 'x')
        replaceList(state, pair().y, [...y], 'y')
        Object.assign(reg, { compare: false, model: m, degree: g ?? reg.degree })
      })
      session.example = n
      return isOwn
    },
  }
  return session
}
