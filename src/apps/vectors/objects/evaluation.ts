import { type Components, plus, scalar, type VectorValue, vector } from '../algebra/components.ts'
import { messageOf, VectorError } from '../algebra/error.ts'
import { ZERO } from '../algebra/surd.ts'
import { evaluateScalarText, runVectorCommand } from '../language/command.ts'
import type { VectorEnv } from '../language/evaluate.ts'

/** A named vector or number. It is free, with texts of its own, or it has a definition and follows what that names. */
export interface VectorItem {
  id: string
  name: string
  kind: 'vec' | 'num'
  /** A place in the theme's palette. */
  color: number
  visible: boolean
  def?: string
  comps?: string[]
  /** Where a vector is applied: a point, the tip of another vector, or else the origin. */
  tail?: string[] | { after: string } | null
  value?: string
  /** Of a free number's slider. */
  min?: number
  max?: number
  step?: number
}

/** A value, with the application point if it is a vector; or the reason why there is none. */
export interface ObjectEvaluation {
  val?: VectorValue
  tail?: Components
  error?: string
}

export type Evaluations = Map<string, ObjectEvaluation>
export type Settings = Omit<VectorEnv, 'get'>

/** Every object's evaluation by its id, and the environment in which a new text can name them. */
export function evaluateObjects(
  items: readonly VectorItem[],
  settings: Settings,
): { evals: Evaluations; env: VectorEnv } {
  const byName = new Map(items.map((item) => [item.name, item]))
  const byId = new Map(items.map((item) => [item.id, item]))
  const evals: Evaluations = new Map()
  const begun = new Set<VectorItem>()
  const env: VectorEnv = {
    ...settings,
    get(name) {
      const item = byName.get(name)
      if (!item) return undefined
      const { val, error } = evaluate(item)
      if (!val) throw new VectorError(`${name} tiene un error: ${error}`)
      return val
    },
  }

  function evaluate(item: VectorItem): ObjectEvaluation {
    if (evals.has(item.id)) return evals.get(item.id)!
    if (begun.has(item)) throw new VectorError(`${item.name} depende de sí mismo (definición circular).`)
    begun.add(item)
    const evaluation: ObjectEvaluation = {}
    try {
      evaluation.val = ownValue(item, env)
    } catch (error) {
      evaluation.error = messageOf(error)
    }
    evals.set(item.id, evaluation)
    return evaluation
  }

  function place(item: VectorItem): ObjectEvaluation {
    const evaluation = evaluate(item)
    if (evaluation.tail || evaluation.val?.t !== 'v') return evaluation
    // Set first, so that a chain that comes back here ends.
    evaluation.tail = evaluation.val.c.map(() => ZERO)
    try {
      const point = applicationPoint(item)
      if (point?.length === evaluation.tail.length) evaluation.tail = point
    } catch {
      // A point that cannot be read is the origin.
    }
    return evaluation
  }

  function applicationPoint({ tail }: VectorItem): Components | undefined {
    if (Array.isArray(tail)) return tail.map((text) => evaluateScalarText(text, env).number)
    const leader = tail && byId.get(tail.after)
    const placed = leader ? place(leader) : {}
    return placed.val?.t === 'v' ? plus(placed.tail!, placed.val.c) : undefined
  }

  for (const item of items) place(item)
  return { evals, env }
}

export const AXES = ['x', 'y', 'z']

function ownValue({ kind, def, comps = [], value = '0' }: VectorItem, env: VectorEnv): VectorValue {
  if (def !== undefined) {
    const result = runVectorCommand(def, env).value
    if (kind === 'vec' && result.t === 's') throw new VectorError('La definición da un número, no un vector.')
    if (kind === 'num' && result.t === 'v') throw new VectorError('La definición da un vector, no un número.')
    return result
  }
  if (kind === 'num') return scalar(evaluateScalarText(value, env).number)
  if (comps.length < 2 || comps.length > 3) throw new VectorError('Un vector tiene 2 o 3 componentes.')
  return vector(
    comps.map((text, axis) => {
      if (!text.trim()) throw new VectorError(`Falta la componente ${AXES[axis]}.`)
      return evaluateScalarText(text, env).number
    }),
  )
}
