import { Quantity } from '../../../domain/quantities/quantity.ts'
import { casePatternMatches } from '../language/case-patterns.ts'
import { fail } from '../language/errors.ts'
import { isTrue } from '../language/operations.ts'
import type { Scope } from '../language/scope.ts'
import { describeValue, type Value } from '../language/values.ts'
import type { AlgorithmBlock, Arm } from '../program/blocks.ts'
import type { ProgramAnalysis } from './analysis.ts'
import { countingRounds, type Rounds, repeatedRounds, walkingRounds } from './rounds.ts'
import { cellText, type Loop, type TraceRecorder } from './trace.ts'

/** What a body needs of the run that it is part of. */
export interface RunBook {
  readonly pasos: number
  readonly limits: { pasos: number }
  /** Counts a step; throws when the run has gone on for too long. */
  tick(): void
  /** The error to pass on for whatever was thrown at a block. */
  failureAt(error: unknown, id: string): Error
}

/** Where a body's marks and output are kept. */
export interface Sink {
  /** By block, the steps counted on it. */
  visitas: Record<string, number>
  /** By «si» or «según», how often each arm was taken: its index, "sino", "otro" or "ninguna". */
  ramas: Record<string, Record<string, number>>
  /** By loop, the rounds of all its runs together. */
  vueltas: Record<string, number>
  show(id: string, value: Value): void
}

/** How a list of blocks was left before its end. */
type Exit = 'devolver' | 'romper' | 'continuar' | undefined

/** Runs the body of one call. */
export class BlockRunner {
  /** What was returned or else computed last, and by which block. */
  last: { value: Value; id: string } | undefined
  readonly loopVars: string[] = []
  readonly variables: Map<string, Value>

  constructor(
    private readonly book: RunBook,
    private readonly analysis: ProgramAnalysis,
    private readonly scope: Scope,
    private readonly sink: Sink | null,
    private readonly tracer: TraceRecorder | null,
  ) {
    this.variables = scope.own
  }

  run(list: AlgorithmBlock[]): Exit {
    for (const block of list) {
      try {
        const exit = this.runBlock(block)
        if (exit) return exit
      } catch (error) {
        throw this.book.failureAt(error, block.id)
      }
    }
    return undefined
  }

  private readonly evaluate = (text: string) => this.analysis.code(text)(this.scope)

  private step(id: string): void {
    if (this.sink) this.sink.visitas[id] = (this.sink.visitas[id] ?? 0) + 1
    this.book.tick()
  }

  private runBlock(block: AlgorithmBlock): Exit {
    const { id } = block
    if (block.t === 'nota' || block.t === 'funcion') return undefined
    if (block.t === 'linea') return this.runLine(id)
    this.step(id)
    switch (block.t) {
      case 'mostrar': {
        const value = this.evaluate(block.txt)
        this.sink?.show(id, value)
        return undefined
      }
      case 'devolver':
        this.last = { value: this.evaluate(block.txt), id }
        return block.t
      case 'romper':
      case 'continuar':
        return block.t
      case 'si':
        return this.runBranches(block)
      case 'segun':
        return this.runCases(block)
      default:
        return this.runLoop(block)
    }
  }

  private runLine(id: string): undefined {
    const line = this.analysis.lines.get(id)
    if (!line) return
    this.step(id)
    const value = line.code(this.scope)
    if (!line.defines) this.last = { value, id }
    if (line.assigned) this.tracer?.assign(this, this.book.pasos, id, line.assigned)
  }

  private runBranches({ id, ramas, sino }: AlgorithmBlock<'si'>): Exit {
    const k = this.firstArm(ramas, (arm) => isTrue(this.evaluate(arm.txt)))
    const arm = ramas[k]
    if (arm)
      return this.take(id, k, arm.id, arm.cuerpo, () => `${k ? 'si no, si' : 'si'} ${arm.txt.trim()} ✓`)
    if (sino) return this.take(id, 'sino', 'sino', sino, () => 'si no ✓')
    return this.take(id, 'ninguna', null, [], () => 'si: nada se cumplió')
  }

  private runCases({ id, txt, casos, otro }: AlgorithmBlock<'segun'>): Exit {
    const value = this.evaluate(txt)
    if (typeof value === 'object' && !(value instanceof Quantity)) {
      fail(`«según» elige por un número o un texto; ${describeValue(value)} no lo es.`)
    }
    const shown = () => (typeof value === 'string' ? `"${cellText(value)}"` : cellText(value))
    const k = this.firstArm(casos, (arm) =>
      this.analysis.patterns
        .get(arm.id)!
        .some((pattern) => casePatternMatches(value, pattern, this.evaluate)),
    )
    const arm = casos[k]
    if (arm) return this.take(id, k, arm.id, arm.cuerpo, () => `caso ${arm.txt.trim()} ✓ (${shown()})`)
    if (otro) return this.take(id, 'otro', 'otro', otro, () => `en otro caso ✓ (${shown()})`)
    return this.take(id, 'ninguna', null, [], () => `según: ningún caso (${shown()})`)
  }

  private firstArm(arms: Arm[], holds: (arm: Arm) => boolean): number {
    return arms.findIndex((arm) => {
      try {
        return holds(arm)
      } catch (error) {
        throw this.book.failureAt(error, arm.id)
      }
    })
  }

  private take(
    id: string,
    key: string | number,
    rama: string | null,
    body: AlgorithmBlock[],
    label: () => string,
  ): Exit {
    if (this.sink) {
      this.sink.ramas[id] ??= {}
      const counts = this.sink.ramas[id]
      counts[key] = (counts[key] ?? 0) + 1
    }
    this.tracer?.decision(this, this.book.pasos, id, rama, label)
    return this.run(body)
  }

  private roundsOf(loop: Loop): Rounds | null {
    const { evaluate } = this
    const most = this.book.limits.pasos
    if (loop.t === 'veces') return repeatedRounds(evaluate(loop.txt), most)
    if (loop.t === 'paracada') return walkingRounds(this.analysis.domains.get(loop.id)!, evaluate, most)
    if (loop.t !== 'para') return null
    return countingRounds(
      evaluate(loop.desde.txt),
      evaluate(loop.hasta.txt),
      loop.paso?.txt.trim() ? evaluate(loop.paso.txt) : null,
    )
  }

  private runLoop(loop: Loop): Exit {
    const rounds = this.roundsOf(loop)
    const counter = 'var' in loop ? loop.var : null
    const goesOn = (done: number) => {
      if (loop.t === 'mientras') return isTrue(this.evaluate(loop.txt))
      return loop.t === 'repetir' ? !done || !isTrue(this.evaluate(loop.txt)) : done < rounds!.count
    }
    if (counter) this.loopVars.push(counter)
    this.tracer?.enter(loop)
    let exit: Exit
    for (let done = 0; exit !== 'romper' && exit !== 'devolver' && goesOn(done); done++) {
      this.step(loop.id)
      if (this.sink) this.sink.vueltas[loop.id] = (this.sink.vueltas[loop.id] ?? 0) + 1
      if (counter) this.variables.set(counter, rounds!.at(done))
      exit = this.run(loop.cuerpo)
      this.tracer?.loopRow(this, loop, done + 1)
    }
    if (counter) this.loopVars.pop()
    return exit === 'devolver' ? exit : undefined
  }
}
