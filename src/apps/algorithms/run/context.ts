import type { AngleUnit } from '../../../engines/engine.ts'
import { AlgorithmError, fail, grouped, translateRunError } from '../language/errors.ts'
import { type RunServices, Scope } from '../language/scope.ts'
import { BindingError, bindArguments } from '../language/signature.ts'
import { type AlgorithmFunction, describeValue, matchesType, type Value } from '../language/values.ts'
import type { AlgorithmBlock } from '../program/blocks.ts'
import { type AlgorithmProgram, isCallable } from '../program/program.ts'
import { RETURN_TYPES } from '../program/return-types.ts'
import { type Callable, type Library, ProgramAnalysis } from './analysis.ts'
import { BlockRunner, type RunBook, type Sink } from './block-runner.ts'
import type { TraceRecorder } from './trace.ts'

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

const RECURSION_HINT = '¿una función que se llama a sí misma sin llegar nunca a su caso base?'

/** One run: its limits, its calls and the other programs that it uses. */
export class RunContext implements RunServices, RunBook {
  pasos = 0
  private depth = 0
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

  runRoot(args: Value[], named: Map<string, Value>, tracer: TraceRecorder | null): Value {
    return this.deeper(() => this.runTarget(programTarget(this.root), args, named, tracer))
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

  guardCall(compute: () => Value): Value {
    this.tick()
    return this.deeper(compute)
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
      this.libraryValues.set(name, isCallable(analysis.program) ? call : call([]))
    }
    return this.libraryValues.get(name)
  }

  failureAt(error: unknown, id: string | null): AlgorithmError {
    const isOverflow = /call stack|too much recursion/i.test(String(error))
    const failure =
      error instanceof AlgorithmError
        ? error
        : isOverflow
          ? new RunStop(`Demasiadas llamadas encadenadas: ${RECURSION_HINT}`)
          : new AlgorithmError(translateRunError(error))
    failure.bloque ??= id
    return failure
  }

  private deeper(compute: () => Value): Value {
    const most = this.limits.profundidad
    if (this.depth >= most)
      throw new RunStop(`Demasiadas llamadas encadenadas (más de ${most}): ${RECURSION_HINT}`)
    this.depth++
    try {
      return compute()
    } finally {
      this.depth--
    }
  }

  /** A target as formulas call it: its failures say whose they are. */
  private functionOf(target: Target): AlgorithmFunction {
    return (args, named = new Map()) => {
      try {
        return this.deeper(() => this.runTarget(target, args, named, null))
      } catch (error) {
        const failure = this.failureAt(error, null)
        const prefix = `${whoIs(target)}: `
        if (
          !(
            failure instanceof RunStop ||
            failure instanceof BindingError ||
            failure.message.startsWith(prefix)
          )
        ) {
          failure.message = prefix + failure.message
        }
        // The blocks of another program are not on the screen: the block that called it takes the blame.
        if (target.analysis !== this.root) failure.bloque = null
        throw failure
      }
    }
  }

  private runTarget(
    target: Target,
    args: Value[],
    named: Map<string, Value>,
    tracer: TraceRecorder | null,
  ): Value {
    const { source, analysis, callable, parent } = target
    if (analysis.errores[0]) fail(analysis.errores[0].msg)
    const scope = new Scope(this, parent)
    const bound = bindArguments(callable.sig, args, named, {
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
    const runner = new BlockRunner(this, analysis, scope, analysis === this.root ? this.sink : null, tracer)
    runner.run(source.cuerpo)
    const { value, id } =
      runner.last ??
      fail(
        'El programa terminó sin dar ningún valor: termina con «devolver …» o con un renglón que calcule algo.',
      )
    if (matchesType(value, source.tipo)) return value
    const who = parent ? `La función «${source.nombre}»` : 'Este programa'
    const message = `${who} promete devolver un valor de tipo ${RETURN_TYPES[source.tipo].label}, y da ${describeValue(value)}.`
    throw this.failureAt(new AlgorithmError(message), id)
  }
}

const programTarget = (analysis: ProgramAnalysis): Target => ({
  source: analysis.program,
  analysis,
  callable: analysis.main,
  parent: null,
})

const whoIs = ({ source }: Target) => `«${source.nombre || 'programa'}»`
