import type { AngleUnit } from '../../../engines/engine.ts'
import { AlgorithmError, fail, GIVES_NOTHING, grouped, translateRunError } from '../language/errors.ts'
import { type RunServices, Scope } from '../language/scope.ts'
import { BindingError, bindArguments } from '../language/signature.ts'
import { type AlgorithmFunction, describeValue, matchesType, type Value } from '../language/values.ts'
import type { AlgorithmBlock } from '../program/blocks.ts'
import { type AlgorithmProgram, isCallable } from '../program/program.ts'
import { RETURN_TYPES } from '../program/return-types.ts'
import { type Callable, type Library, ProgramAnalysis } from './analysis.ts'
import { BlockRunner, type RunBook, type Sink } from './block-runner.ts'
import type { CallRecorder, TraceRecorder } from './trace.ts'

export interface RunLimits {
  pasos: number
  ms: number
  /** Calls inside calls. */
  profundidad: number
  /** Rows of the trace, and of each loop's table. */
  traza: number
  tabla: number
}

/** What one call runs: a program, or a card with the scope that it was defined in. */
interface Target {
  source: AlgorithmProgram | AlgorithmBlock<'funcion'>
  analysis: ProgramAnalysis
  callable: Callable
  parent: Scope | null
}

/** A limit was reached. It ends the whole run, under its own words. */
class RunStop extends AlgorithmError {}

const RECURSION_HINT =
  'o la función se llama a sí misma sin llegar nunca a su caso base, o el problema es demasiado grande para resolverlo así (prueba con un valor menor o con un ciclo).'

const NOTHING_DONE =
  'El programa terminó sin dar ningún valor: termina con «devolver …» o con un renglón que calcule algo.'

/** One run: its limits, its calls and the other programs that it uses. */
export class RunContext implements RunServices, RunBook {
  pasos = 0
  private depth = 0
  private ownCalls: CallRecorder | null = null
  private readonly deadline: number
  private readonly libraryValues = new Map<string, Value>()

  constructor(
    private readonly root: ProgramAnalysis,
    private readonly sink: Sink,
    readonly limits: RunLimits,
    private readonly settings: { angle: AngleUnit; library: Library },
  ) {
    this.deadline = performance.now() + limits.ms
  }

  /** Gives nothing when the program only showed something. */
  runRoot(args: Value[], named: Map<string, Value>, tracer: TraceRecorder | null): Value | undefined {
    const target = programTarget(this.root)
    this.ownCalls = tracer?.ownCalls ?? null
    this.goDeeper()
    const runner = this.runnerFor(target, args, named, tracer)
    runner.run(target.source.cuerpo)
    const value = this.resultOf(target, runner)
    if (value === undefined && !this.pasos) fail(NOTHING_DONE)
    return value
  }

  tick(): void {
    const { pasos, ms } = this.limits
    if (++this.pasos > pasos) {
      throw new RunStop(
        `El programa dio más de ${grouped(pasos)} pasos y se detuvo: ¿un «mientras» cuya condición nunca llega a ser falsa, o un «para» enorme? Revisa que lo que la condición mira cambie en cada vuelta.`,
      )
    }
    if (performance.now() > this.deadline) {
      throw new RunStop(
        `El programa tardó más de ${grouped(ms / 1000)} s y se detuvo, para no congelar la calculadora. Revisa los ciclos.`,
      )
    }
  }

  guardCall(code: (scope: Scope) => Value, scope: Scope): Value {
    this.tick()
    this.goDeeper()
    const value = code(scope)
    this.depth--
    return value
  }

  libraryValue(name: string): Value | undefined {
    if (!this.libraryValues.has(name)) {
      const { angle, library } = this.settings
      const { program } = this.root
      const isRoot = name === program.nombre && isCallable(program)
      if (!isRoot && !Object.hasOwn(library, name)) return undefined
      const analysis = isRoot
        ? this.root
        : new ProgramAnalysis(
            library[name]!,
            angle,
            isCallable(program) ? { ...library, [program.nombre]: program } : library,
          )
      const call = this.functionOf(programTarget(analysis))
      const value = isCallable(analysis.program) ? call : call([])
      this.libraryValues.set(name, value ?? fail(`«${name}» ${GIVES_NOTHING}`))
    }
    return this.libraryValues.get(name)
  }

  failureAt(error: unknown, id: string | null): AlgorithmError {
    const isOverflow = /call stack|too much recursion/i.test(String(error))
    const failure =
      error instanceof AlgorithmError
        ? error
        : isOverflow
          ? new RunStop(`Demasiadas llamadas encadenadas (más de ${grouped(this.depth)}): ${RECURSION_HINT}`)
          : new AlgorithmError(translateRunError(error))
    failure.bloque ??= id
    return failure
  }

  /** The depth comes back by itself where a call ends well; a run has no use for it after a failure. */
  private goDeeper(): void {
    const most = this.limits.profundidad
    if (this.depth >= most)
      throw new RunStop(`Demasiadas llamadas encadenadas (más de ${grouped(most)}): ${RECURSION_HINT}`)
    this.depth++
  }

  /** A target as formulas call it. Bound, since a function around it would be one more on the stack of a recursion. */
  private functionOf(target: Target): AlgorithmFunction {
    return this.runCall.bind(this, target)
  }

  /** Only this and the runner's own functions stay on the stack while the blocks of a call run. */
  private runCall(target: Target, args: Value[], named?: Map<string, Value>): Value | undefined {
    try {
      this.goDeeper()
      const isOwn = target.source === this.root.program
      const runner = this.runnerFor(target, args, named, isOwn ? this.ownCalls : null)
      runner.run(target.source.cuerpo)
      this.depth--
      return this.resultOf(target, runner)
    } catch (error) {
      throw this.failureOf(target, error)
    }
  }

  /** The failure of a call says whose it is. */
  private failureOf(target: Target, error: unknown): AlgorithmError {
    const failure = this.failureAt(error, null)
    const prefix = `${whoIs(target)}: `
    const isTold = failure instanceof RunStop || failure instanceof BindingError
    if (!isTold && !failure.message.startsWith(prefix)) failure.message = prefix + failure.message
    // The blocks of another program are not on the screen: the block that called it takes the blame.
    if (target.analysis !== this.root) failure.bloque = null
    return failure
  }

  private runnerFor(
    target: Target,
    args: Value[],
    named: Map<string, Value> | undefined,
    tracer: CallRecorder | null,
  ): BlockRunner {
    const { analysis, callable, parent } = target
    if (analysis.errores[0]) fail(analysis.errores[0].msg)
    const scope = new Scope(this, parent)
    const bound = bindArguments(callable.sig, args, named ?? new Map(), {
      who: whoIs(target),
      evalDefault: ({ name }) => callable.defaults.get(name)!(parent ?? scope),
    })
    for (const [name, value] of bound) scope.own.set(name, value)
    for (const card of callable.cards) {
      scope.own.set(
        card.nombre,
        this.functionOf({ source: card, analysis, callable: analysis.cards.get(card.id)!, parent: scope }),
      )
    }
    return new BlockRunner(this, analysis, scope, analysis === this.root ? this.sink : null, tracer)
  }

  private resultOf({ source, parent }: Target, { last }: BlockRunner): Value | undefined {
    if (last ? matchesType(last.value, source.tipo) : !source.tipo) return last?.value
    const who = parent ? `La función «${source.nombre}»` : 'Este programa'
    const given = last ? `da ${describeValue(last.value)}` : 'termina sin dar ninguno'
    const message = `${who} promete devolver un valor de tipo ${RETURN_TYPES[source.tipo].label}, y ${given}.`
    throw this.failureAt(new AlgorithmError(message), last?.id ?? null)
  }
}

const programTarget = (analysis: ProgramAnalysis): Target => ({
  source: analysis.program,
  analysis,
  callable: analysis.main,
  parent: null,
})

const whoIs = ({ source }: Target) => `«${source.nombre || 'programa'}»`
