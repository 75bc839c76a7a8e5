import { indexOfLeast } from '../fractions.ts'
import { boundOn, type LpConstraint, type LpModel } from './model.ts'
import { type Optimum, quickSolveLp } from './simplex.ts'
import { formatLpValue } from './values.ts'

export interface BbNode {
  /** Its place in the list of nodes. */
  id: number
  /** The bounds that led to it, from the root down. */
  branches: string[]
  status: 'infeasible' | 'unbounded' | 'pruned' | 'integer' | 'branched' | 'limit' | 'error'
  note: string
  children: BbNode[]
  relaxation?: Optimum
}

export interface BbResult {
  status: 'optimal' | 'limit' | 'infeasible' | 'unbounded' | 'error'
  message: string
  nodes: BbNode[]
  /** The node of the best integer solution found. */
  best?: BbNode
}

/** Solves an integer programme, and keeps the whole tree so that each node can be explained. */
export function* branchAndBound(
  model: LpModel,
  { maxNodes = 250, order = 'dfs' }: { maxNodes?: number; order?: 'dfs' | 'bfs' } = {},
): Generator<void, BbResult> {
  const { vars, objName, integer } = model
  if (!integer.includes(true)) throw new Error('Marca alguna variable como entera (línea «entera x1, x2»).')
  const nodes: BbNode[] = []
  const open: OpenEntry[] = [{ branches: [], bounds: {} }]
  let best: BbNode | undefined
  function addNode(
    { parent, branches }: OpenEntry,
    status: BbNode['status'],
    note: string,
    relaxation?: Optimum,
  ) {
    const node: BbNode = { id: nodes.length, branches, status, note, children: [], relaxation }
    nodes.push(node)
    parent?.children.push(node)
    return node
  }

  while (open.length && nodes.length < maxNodes) {
    const entry = order === 'bfs' ? open.shift()! : open.pop()!
    const { status, message, optimum } = yield* quickSolveLp({
      ...model,
      cons: [...model.cons, ...Object.values(entry.bounds)],
    })
    if (status === 'unbounded') {
      // Only the root can be: every other region lies inside the root's.
      addNode(entry, status, 'Relajación no acotada.')
      return { status, message: 'La relajación lineal es no acotada.', nodes }
    }
    if (!optimum) {
      if (status === 'error') addNode(entry, status, message)
      else addNode(entry, 'infeasible', 'Relajación infactible: se poda.')
      continue
    }
    const { x, z } = optimum
    const incumbent = best?.relaxation?.z
    if (incumbent && z.cmp(incumbent) !== (model.sense === 'max' ? 1 : -1)) {
      const note = `Poda por cota: ${formatLpValue(z)} no mejora la mejor solución entera (${formatLpValue(incumbent)}).`
      addNode(entry, 'pruned', note, { x, z })
      continue
    }
    const chosen = indexOfLeast(
      x.map((value, j) => (integer[j] && !value.isInt() ? value.sub(value.floor()).sub(0.5).abs() : null)),
    )
    if (chosen < 0) {
      const note = `Solución entera con ${objName} = ${formatLpValue(z)}. Nueva mejor solución (incumbente).`
      best = addNode(entry, 'integer', note, { x, z })
      continue
    }
    const [name, value] = [vars[chosen]!, x[chosen]!]
    const sides = [boundOn(vars, name, '<=', value.floor()), boundOn(vars, name, '>=', value.ceil())]
    const note = `${name} = ${formatLpValue(value)} no es entera: se ramifica en ${sides[0]!.label} y ${sides[1]!.label}.`
    const parent = addNode(entry, 'branched', note, { x, z })
    for (const bound of order === 'bfs' ? sides : sides.reverse()) {
      const bounds = { ...entry.bounds, [name + bound.op]: bound }
      open.push({ parent, branches: [...entry.branches, bound.label], bounds })
    }
  }
  for (const entry of open) addNode(entry, 'limit', 'Sin explorar (límite de nodos).')

  const result = (status: BbResult['status'], message: string) => ({ status, message, nodes, best })
  const gaveUp = (what: string) =>
    best
      ? `${what}: la mejor solución entera encontrada podría no ser la óptima.`
      : `${what} sin solución entera.`
  if (nodes.some(({ status }) => status === 'error')) {
    return result('error', gaveUp('Una relajación superó el máximo de iteraciones'))
  }
  if (open.length) return result('limit', gaveUp('Se alcanzó el límite de nodos'))
  if (!best) return result('infeasible', 'No hay solución entera factible.')
  return result('optimal', `Óptimo entero: ${objName} = ${formatLpValue(best.relaxation!.z)}.`)
}

interface OpenEntry {
  parent?: BbNode
  branches: string[]
  /** One for each variable and side: a new one replaces the older, so that the tableau does not grow with the depth. */
  bounds: Record<string, LpConstraint>
}
