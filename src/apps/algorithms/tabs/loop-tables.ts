import type { RunResult } from '../run/run.ts'
import type { Loop } from '../run/trace.ts'

/** What was chosen, from one run to the next. */
export interface ChosenLoops {
  loop?: string
  /** By loop, the column in its chart. */
  columns: Map<string, string>
}

export type LoopTables = ReturnType<typeof createLoopTables>

/** The tables of a run's loops: the one that is shown, its current row, and the column that is charted against the rounds. */
export function createLoopTables({ ciclos }: RunResult, loops: Loop[], chosen: ChosenLoops) {
  const tables = {
    loops,
    loop: loops.find(({ id }) => id === chosen.loop) ?? loops[0]!,
    row: 0,
    data: () => ciclos![tables.loop.id]!,

    numericColumns() {
      const { columnas, filas } = tables.data()
      return columnas.filter((name) => filas.some(({ nums }) => nums[name] !== null))
    },

    /** The column in the chart; none without numbers. */
    charted(): string | undefined {
      const columns = tables.numericColumns()
      return [chosen.columns.get(tables.loop.id), 'y', columns.at(-1)].find((name) => columns.includes(name!))
    },

    /** What the chart shows, and its name. */
    chart() {
      const { filas, unidades = {} } = tables.data()
      const column = tables.charted()
      if (!column) return
      const unit = Object.hasOwn(unidades, column) ? unidades[column] : ''
      const across = filas.every(({ vuelta }, k) => vuelta === k + 1) ? 'vuelta' : 'fila'
      const values = filas.map(({ nums }) => nums[column] ?? null)
      return { column, unit, values, across, current: tables.row }
    },

    show(loop: Loop, row = 0) {
      tables.loop = loop
      chosen.loop = loop.id
      tables.select(row)
    },

    select(row: number) {
      tables.row = Math.max(0, Math.min(tables.data().filas.length - 1, row))
    },

    stepLoop: (by: number) => tables.show(neighbour(loops, tables.loop, by)),

    stepColumn(by: number) {
      const column = tables.charted()
      if (column) chosen.columns.set(tables.loop.id, neighbour(tables.numericColumns(), column, by))
    },
  }
  return tables
}

const neighbour = <T>(all: T[], one: T, by: number) => all.at((all.indexOf(one) + by) % all.length)!
