import { type DimensionVector, NAMED_DIMENSIONS } from '../dimensions.ts'
import {
  BINARY_PREFIXES,
  MISREAD_FORMS,
  SI_PREFIXES,
  type TemperatureKind,
  UNIT_TABLE,
  type UnitRow,
  type UnitSystem,
} from './table.ts'

/** What is known of one symbol. */
export interface UnitRecord {
  sym: string
  dim: DimensionVector
  /** The SI value of one unit. */
  factor: number
  /** The SI value of the scale's zero. */
  offset: number
  name: string
  /** Every SI prefix makes a form of it. */
  prefixable: boolean
  prefixed: boolean
  /** Of a prefixed form: the symbol without its prefix. */
  root?: string
  system: UnitSystem
  /** The symbol that results show. */
  show: string
  kind: TemperatureKind | null
  plural?: string
  /** Of a name that stands for a composed unit: what it stands for. */
  compound?: string
}

/** Every symbol that can be typed, prefixed forms included. A prefixed form never takes a real unit's symbol. */
export const UNIT_REGISTRY: ReadonlyMap<string, UnitRecord> = buildRegistry()

function buildRegistry() {
  const registry = new Map<string, UnitRecord>()
  for (const row of UNIT_TABLE) for (const record of ownForms(row)) registry.set(record.sym, record)
  const plain = new Set(registry.keys())
  for (const row of UNIT_TABLE) {
    for (const record of prefixedForms(row)) {
      const taken = [record.sym, record.show].some((symbol) => plain.has(symbol) || MISREAD_FORMS.has(symbol))
      if (!taken) registry.set(record.sym, record)
    }
  }
  return registry
}

function ownForms([symbols, dimension, factor, name, system, traits = {}]: UnitRow): UnitRecord[] {
  const all = symbols.split(' ')
  return all.map((sym) => ({
    sym,
    dim: NAMED_DIMENSIONS[dimension],
    factor,
    offset: traits.offset ?? 0,
    name,
    prefixable: traits.prefixes ?? false,
    prefixed: false,
    system,
    show: all[0]!,
    kind: traits.kind ?? null,
    plural: traits.plural,
  }))
}

function prefixedForms(row: UnitRow): UnitRecord[] {
  const { prefixes, binary } = row[5] ?? {}
  const using = [...(prefixes ? SI_PREFIXES : []), ...(binary ? BINARY_PREFIXES : [])]
  return ownForms(row).flatMap((root) =>
    using.map(([prefix, factor, prefixName]) => ({
      ...root,
      sym: prefix + root.sym,
      factor: factor * root.factor,
      name: joinNames(prefixName, root.name),
      prefixable: false,
      prefixed: true,
      root: root.sym,
      show: (factor === 1e-6 ? 'µ' : prefix) + root.show,
    })),
  )
}

/** kilo + metro = kilómetro: of all units, only the metre moves the stress to its prefix. */
function joinNames(prefix: string, name: string): string {
  const stressed = prefix.replace(/[aio]$/, (vowel) => 'áíó'['aio'.indexOf(vowel)]!)
  return (name === 'metro' ? stressed : prefix) + name
}
