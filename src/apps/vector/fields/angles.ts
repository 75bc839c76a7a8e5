import type { CasRequest } from '../../../engines/engine.ts'
import { anglesIn } from '../../../engines/tree/lost-degrees.ts'

/** What a request holds of these; each formula in the engine's writing. */
interface Given {
  consts: Record<string, string>
  region?: { t0?: string; t1?: string }
}

/**
 * The angles of a request: what stands at the place of θ or φ, and the values and ends of the letters that stand there, or by
 * themselves in a function of angles.
 */
export function anglesOf(request: CasRequest, coords: readonly string[]): (string | undefined)[] {
  const { consts, region } = request as unknown as Given
  const listOf = (key: string) => [(request as never)[key] ?? []].flat() as string[]
  const places = ['point', 'curve', 'surface', 'volume'].map(listOf)
  const placed = places.flatMap((texts) => texts.filter((_, i) => /^(theta|phi)$/.test(coords[i] ?? '')))
  const formulas = [...places, ...['f', 'F', 'P', 'Q'].map(listOf)].flat().join()
  const values = [...placed, ...anglesIn(formulas)].flatMap((text) => [
    text,
    consts[text],
    ...listOf(`range_${text}`),
  ])
  return [...values, region?.t0, region?.t1]
}
