import { Quantity } from '../../../domain/quantities/quantity.ts'
import { casePatternMatches } from '../language/case-patterns.ts'
import { fail } from '../language/errors.ts'
import { isTrue } from '../language/operations.ts'
import type { Scope } from '../language/scope.ts'
import { describeValue, type Value } from '../language/values.ts'
import type { AlgorithmBlock, Arm } from '../program/blocks.ts'
import type { ProgramAnalysis } from './analysis.ts'
import { countingRounds, type Rounds, repeatedRounds, walkingRounds } from './rounds.ts'
import { type CallRecorder, cellText, type Loop } from './trace.ts'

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
  show(block: AlgorithmBlock<'mostrar'>, value: Value): void
}

/** A list of blocks being run, and the loop that it is a round of. */
interface Body {
  list: AlgorithmBlock[]
  next: number
  loop?: Round
}

interface Round {
  block: Loop
  rounds: Rounds | null
  /** This one included. */
  count: number
}

/**
 * Runs the body of one call. The bodies inside it stand in a list of their own instead of on the engine's stack, which
 * has room for little more than the calls of a recursion.
 */
export class BlockRunner {
  /** What was returned or else computed last, and by which block. */
  last: { value: Value; id: string } | undefined
  readonly loopVars: string[] = []
  readonly variables: Map<string, Value>
  private readonly bodies: Body[] = []

  constructor(
    private readonly book: RunBook,
    private readonly analysis: ProgramAnalysis,
    private readonly scope: Scope,
    private readonly sink: Sink | null,
    private readonly tracer: CallRecorder | null,
  ) {
    this.variables = scope.own
  }

  run(list: AlgorithmBlock[]): void {
    this.bodies.push({ list, next: 0 })
    for (let body = this.bodies.at(-1); body; body = this.bodies.at(-1)) {
      const block = body.list[body.next++]
      try {
        if (block) this.runBlock(block)
        else this.leaveBody()
      } catch (error) {
        throw this.book.failureAt(error, block?.id ?? body.loop!.block.id)
      }
    }
  }

  private readonly evaluate = (text: string) => this.analysis.code(text)(this.scope)

  private step(id: string): void {
    if (this.sink) this.sink.visitas[id] = (this.sink.visitas[id] ?? 0) + 1
    this.book.tick()
  }

  private runBlock(block: AlgorithmBlock): void {
    const { id, t } = block
    if (t === 'nota' || t === 'funcion') return
    if (t === 'linea') return void this.runLine(id)
    this.step(id)
    if (t === 'devolver') {
      this.last = { value: this.analysis.code(block.txt)(this.scope), id }
      while (this.bodies.length) this.leaveBody({ isLast: true })
    } else if (t === 'mostrar') {
      const value = this.evaluate(block.txt)
      this.sink?.show(block, value)
    } else if (t === 'romper' || t === 'continuar') {
      while (!this.bodies.at(-1)!.loop) this.bodies.pop()
      this.leaveBody({ isLast: t === 'romper' })
    } else if (t === 'si') this.runBranches(block)
    else if (t === 'segun') this.runCases(block)
    else this.enterLoop(block)
  }

  private runLine(id: string): void {
    const line = this.analysis.lines.get(id)
    if (!line) return
    this.step(id)
    const value = line.code(this.scope)
    if (value !== undefined && !line.defines) this.last = { value, id }
    if (line.assigned) this.tracer?.assign(this, this.book.pasos, id, line.assigned)
  }

  private runBranches({ id, ramas, sino }: AlgorithmBlock<'si'>): void {
    const k = this.firstArm(ramas, (arm) => isTrue(this.evaluate(arm.txt)))
    const arm = ramas[k]
    if (arm) this.take(id, k, arm.id, arm.cuerpo, () => `${k ? 'si no, si' : 'si'} ${arm.txt.trim()} ✓`)
    else if (sino) this.take(id, 'sino', 'sino', sino, () => 'si no ✓')
    else this.take(id, 'ninguna', null, [], () => 'si: nada se cumplió')
  }

  private runCases({ id, txt, casos, otro }: AlgorithmBlock<'segun'>): void {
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
    if (arm) this.take(id, k, arm.id, arm.cuerpo, () => `caso ${arm.txt.trim()} ✓ (${shown()})`)
    else if (otro) this.take(id, 'otro', 'otro', otro, () => `en otro caso ✓ (${shown()})`)
    else this.take(id, 'ninguna', null, [], () => `según: ningún caso (${shown()})`)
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
    list: AlgorithmBlock[],
    label: () => string,
  ): void {
    if (this.sink) {
      this.sink.ramas[id] ??= {}
      const counts = this.sink.ramas[id]
      counts[key] = (counts[key] ?? 0) + 1
    }
    this.tracer?.decision(this, this.book.pasos, id, rama, label)
    this.bodies.push({ list, next: 0 })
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

  private enterLoop(block: Loop): void {
    const rounds = this.roundsOf(block)
    if ('var' in block) this.loopVars.push(block.var)
    this.tracer?.enter(block)
    this.goRound({ block, rounds, count: 0 })
  }

  /** Begins the next round of a loop, or ends the loop when it has had its last. */
  private goRound({ block, rounds, count }: Round): void {
    const goesOn =
      block.t === 'mientras'
        ? isTrue(this.evaluate(block.txt))
        : block.t === 'repetir'
          ? !count || !isTrue(this.evaluate(block.txt))
          : count < rounds!.count
    if (!goesOn) return void this.leaveLoop(block)
    this.step(block.id)
    if (this.sink) this.sink.vueltas[block.id] = (this.sink.vueltas[block.id] ?? 0) + 1
    if ('var' in block) this.variables.set(block.var, rounds!.at(count))
    this.bodies.push({ list: block.cuerpo, next: 0, loop: { block, rounds, count: count + 1 } })
  }

  private leaveBody({ isLast = false } = {}): void {
    const { loop } = this.bodies.pop()!
    if (!loop) return
    this.tracer?.loopRow?.(this, loop.block, loop.count)
    if (isLast) this.leaveLoop(loop.block)
    else this.goRound(loop)
  }

  private leaveLoop(block: Loop): void {
    if ('var' in block) this.loopVars.pop()
  }
}
