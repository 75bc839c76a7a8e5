import { Quantity, unitText } from '../../../domain/quantities/quantity.ts'
import { cutAfter } from '../language/errors.ts'
import { type Value, valueToText } from '../language/values.ts'
import { type AlgorithmBlock, allBlocks } from '../program/blocks.ts'
import { type AlgorithmProgram, parameterName } from '../program/program.ts'
import { assignedNames } from './analysis.ts'

export interface TraceRow {
  paso: number
  id: string
  /** The variable assigned, or what was decided. */
  nombre: string
  valores: Record<string, string>
  decision?: true
  /** The id of the branch or case taken, "sino", "otro", or null when none was. */
  rama?: string | null
}

export interface Trace {
  columnas: string[]
  filas: TraceRow[]
  cortada: boolean
}

export interface LoopTable {
  columnas: string[]
  /** `nums` holds a quantity's value in the unit of its column. */
  filas: { vuelta: number; valores: Record<string, string>; nums: Record<string, number | null> }[]
  cortada: boolean
  unidades?: Record<string, string>
}

export type Loop = AlgorithmBlock<'para' | 'paracada' | 'veces' | 'mientras' | 'repetir'>

/** Where a run stands: its variables, and the counters of the loops that it is in. */
interface Position {
  variables: ReadonlyMap<string, Value>
  loopVars: readonly string[]
}

/** A value as it fits a cell. */
export const cellText = (value: Value) => cutAfter(valueToText(value, 20), 80)

/** What is written down of a call. */
export type CallRecorder = Pick<TraceRecorder, 'assign' | 'decision' | 'enter'> &
  Partial<Pick<TraceRecorder, 'loopRow'>>

/** Writes down a run's assignments, decisions and rounds. Beyond its limits it formats nothing. */
export class TraceRecorder {
  /** For the calls that the program makes to itself. A loop's table is of the first call alone. */
  readonly ownCalls: CallRecorder = {
    assign: (...step) => this.asRecursive().assign(...step),
    decision: (...step) => this.asRecursive().decision(...step),
    enter: (loop) => this.enter(loop),
  }
  readonly ciclos: Record<string, LoopTable> = {}
  private readonly rows: TraceRow[] = []
  private isCut = false
  private readonly assigned = new Set<string>()
  private readonly entered = new Set<string>()
  private readonly parameters: string[]
  private isRecursive = false
  private readonly texts = new Map<string, { value: Value; text: string }>()
  private readonly firstQuantities = new Map<string, Quantity>()

  constructor(
    private readonly limits: { traza: number; tabla: number },
    private readonly program: AlgorithmProgram,
  ) {
    this.parameters = program.params.map(parameterName)
  }

  private asRecursive(): this {
    this.isRecursive = true
    return this
  }

  assign(at: Position, paso: number, id: string, nombre: string): void {
    // A list changes in place, so being the same value does not mean having the same text.
    this.texts.delete(nombre)
    if (!this.hasRoom()) return
    this.assigned.add(nombre)
    this.rows.push({ paso, id, nombre, valores: this.values(at) })
  }

  decision(at: Position, paso: number, id: string, rama: string | null, label: () => string): void {
    if (this.hasRoom())
      this.rows.push({ paso, id, rama, decision: true, nombre: label(), valores: this.values(at) })
  }

  enter(loop: Loop): void {
    if (!this.isCut) this.entered.add(loop.id)
  }

  loopRow({ variables, loopVars }: Position, loop: Loop, vuelta: number): void {
    this.ciclos[loop.id] ??= {
      columnas: [...new Set([...loopVars, ...assignedNames(loop.cuerpo)])],
      filas: [],
      cortada: false,
    }
    const table = this.ciclos[loop.id]!
    table.cortada = table.filas.length >= this.limits.tabla
    if (table.cortada) return
    const column = <T>(cell: (name: string, value?: Value) => T) =>
      Object.fromEntries(table.columnas.map((name) => [name, cell(name, variables.get(name))]))
    table.filas.push({
      vuelta,
      valores: column((name, value) => (value === undefined ? '—' : this.text(name, value))),
      nums: column((name, value) => {
        if (!(value instanceof Quantity))
          return typeof value === 'number' && Number.isFinite(value) ? value : null
        const key = `${loop.id} ${name}`
        if (!this.firstQuantities.has(key)) {
          this.firstQuantities.set(key, value)
          table.unidades = { ...table.unidades, [name]: unitText(value) }
        }
        const { unit } = this.firstQuantities.get(key)!
        return unit ? value.valueIn(unit) : value.si
      }),
    })
  }

  trace(): Trace {
    const counters = allBlocks(this.program.cuerpo).flatMap((block) =>
      'var' in block && this.entered.has(block.id) ? block.var : [],
    )
    // They tell one call from the next.
    const parameters = this.isRecursive ? this.parameters : []
    const columnas = [...new Set([...parameters, ...counters, ...this.assigned])]
    return { columnas, filas: this.rows, cortada: this.isCut }
  }

  private hasRoom(): boolean {
    this.isCut = this.rows.length >= this.limits.traza
    return !this.isCut
  }

  private values({ variables, loopVars }: Position): Record<string, string> {
    const present = [...this.parameters, ...this.assigned, ...loopVars].filter((name) => variables.has(name))
    return Object.fromEntries(present.map((name) => [name, this.text(name, variables.get(name)!)]))
  }

  private text(name: string, value: Value): string {
    if (this.texts.get(name)?.value !== value) this.texts.set(name, { value, text: cellText(value) })
    return this.texts.get(name)!.text
  }
}
