import { CONSTANT_TABLE, type ConstantRow } from './constants-table.ts'
import { hasWords, normalizeSearchText } from './search-text.ts'

export interface PhysicalConstant {
  /** What is typed: "k_B". Letter case matters. */
  id: string
  symbol: string
  name: string
  category: string
  /** In coherent SI units. */
  value: number
  /** The standard uncertainty; 0 when the value is exact. */
  uncertainty: number
  /** Empty for a pure number. */
  unit: string
  exact: boolean
  source: string
  /** The value recommended in 2018, where it was another. */
  v2018?: number
}

export const PHYSICAL_CONSTANTS: readonly PhysicalConstant[] = Object.entries(CONSTANT_TABLE).flatMap(
  ([category, rows]) =>
    (rows as readonly ConstantRow[]).map(([id, symbol, name, unit, value, uncertainty, v2018]) => ({
      id,
      symbol,
      name,
      category,
      value,
      uncertainty,
      unit,
      exact: uncertainty === 0,
      source:
        category === ('Valores convencionales' satisfies keyof typeof CONSTANT_TABLE)
          ? 'Valor convencional'
          : uncertainty === 0
            ? 'SI 2019'
            : 'CODATA 2022',
      ...(v2018 !== undefined && { v2018 }),
    })),
)

/** Named numbers that expressions with units know. τ is left to the momentum of a force, i to the current. */
export const DIMENSIONLESS_CONSTANTS: Readonly<Record<string, number>> = {
  pi: Math.PI,
  π: Math.PI,
  e: Math.E,
  phi: (1 + Math.sqrt(5)) / 2,
}

export function findConstant(id: string): PhysicalConstant | null {
  return byId.get(id) ?? null
}

/** The constants whose identifier, symbol and name have every word of the text, in the table's order. */
export function searchConstants(query: string): readonly PhysicalConstant[] {
  const wanted = normalizeSearchText(query).trim()
  return wanted
    ? folded.filter(({ text }) => hasWords(text, wanted)).map(({ constant }) => constant)
    : PHYSICAL_CONSTANTS
}

export const relativeUncertainty = ({ uncertainty, value }: PhysicalConstant) => uncertainty / Math.abs(value)

const byId = new Map(PHYSICAL_CONSTANTS.map((constant) => [constant.id, constant]))
byId.set('ħ', byId.get('hbar')!)
for (const [id, ...others] of [
  ['mu_0', 'mu0', 'μ_0', 'μ0'],
  ['epsilon_0', 'epsilon0', 'ε_0', 'ε0'],
] as const)
  for (const other of others) byId.set(other, byId.get(id)!)

const folded = PHYSICAL_CONSTANTS.map((constant) => ({
  constant,
  text: normalizeSearchText([constant.id, constant.symbol, constant.name].join('\n')),
}))
