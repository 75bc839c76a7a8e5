import type { FamilyKey } from './families.ts'
import { MEASUREMENTS } from './measurements.ts'

type Block = 's' | 'p' | 'd' | 'f'
type StateOfMatter = 'sólido' | 'líquido' | 'gas' | 'sintético'

/** What was never measured is null. */
export interface ElementRecord {
  z: number
  simbolo: string
  nombre: string
  /** In u: the standard atomic weight or, where there is none, the mass number of the most stable isotope. */
  masa: number
  masaEsIsotopo: boolean
  periodo: number
  /** Null for the lanthanides and the actinides. */
  grupo: number | null
  bloque: Block
  familia: FamilyKey
  /** At 25 °C. */
  estado: StateOfMatter
  /** On Pauling's scale. */
  electronegatividad: number | null
  /** Covalent, in pm. */
  radio: number | null
  /** The first, in kJ/mol. */
  ionizacion: number | null
  /** In K. */
  fusion: number | null
  ebullicion: number | null
  /** In g/cm³; of gases, at 0 °C and 1 atm. */
  densidad: number | null
  /** Of its discovery; negative before the common era. */
  anio: number | null
  /** Its usual oxidation states. */
  oxidacion: readonly number[]
}

/** The atomic numbers that end the seven periods. */
export const NOBLE_GASES = [2, 10, 18, 36, 54, 86, 118]

const NON_METALS = ['H', 'C', 'N', 'O', 'P', 'S', 'Se']
const METALLOIDS = ['B', 'Si', 'Ge', 'As', 'Sb', 'Te', 'Po']
const GASES = ['H', 'He', 'N', 'O', 'F', 'Ne', 'Cl', 'Ar', 'Kr', 'Xe', 'Rn']
const LIQUIDS = ['Br', 'Hg']

/** The 118, in order of Z. */
export const ELEMENTS: readonly ElementRecord[] = MEASUREMENTS.map((row, at) => {
  const [simbolo, nombre, masa, electronegatividad, radio, ionizacion, ...rest] = row
  const [fusion, ebullicion, densidad, anio, oxidacion] = rest
  const z = at + 1
  const periodo = NOBLE_GASES.findIndex((last) => z <= last) + 1
  const grupo = groupOf(z, periodo)
  return {
    z,
    simbolo,
    nombre,
    masa,
    masaEsIsotopo: z === 43 || z === 61 || (z >= 84 && z <= 89) || z >= 93,
    periodo,
    grupo,
    bloque: grupo === null ? 'f' : grupo <= 2 || z === 2 ? 's' : grupo <= 12 ? 'd' : 'p',
    familia: familyOf(simbolo, periodo, grupo),
    estado:
      z >= 95
        ? 'sintético'
        : GASES.includes(simbolo)
          ? 'gas'
          : LIQUIDS.includes(simbolo)
            ? 'líquido'
            : 'sólido',
    electronegatividad,
    radio,
    ionizacion,
    fusion,
    ebullicion,
    densidad,
    anio,
    oxidacion,
  }
})

export const elementByZ = (z: number | string): ElementRecord | undefined => ELEMENTS[Number(z) - 1]

/** Letter case matters: Co is cobalt, CO is nothing. */
export const elementBySymbol = (symbol: string) => ELEMENTS.find(({ simbolo }) => simbolo === symbol)

/** Rows 0 to 6 are the periods and row 7 is a gap; the lanthanides and the actinides stand below it. */
export function gridPosition(z: number): { fila: number; col: number } {
  const { periodo, grupo } = elementByZ(z)!
  return grupo
    ? { fila: periodo - 1, col: grupo - 1 }
    : { fila: periodo + 2, col: z - NOBLE_GASES[periodo - 2]! - 1 }
}

/** Where the two lower rows belong in the table. */
export const F_BLOCK_MARKERS = [
  { fila: 5, col: 2, txt: '57–71' },
  { fila: 6, col: 2, txt: '89–103' },
]

/** The first two of a period are counted from its start, the others from its end. */
function groupOf(z: number, period: number): number | null {
  const fromStart = z - (NOBLE_GASES[period - 2] ?? 0)
  const fromEnd = 18 - (NOBLE_GASES[period - 1]! - z)
  if (fromStart <= 2 && z !== 2) return fromStart
  return period >= 6 && fromEnd <= 3 ? null : fromEnd
}

function familyOf(symbol: string, period: number, group: number | null): FamilyKey {
  if (NON_METALS.includes(symbol)) return 'nometal'
  if (METALLOIDS.includes(symbol)) return 'metaloide'
  if (group === null) return period === 6 ? 'lantanido' : 'actinido'
  if (group <= 2) return group === 1 ? 'alcalino' : 'alcalinoterreo'
  if (group >= 17) return group === 17 ? 'halogeno' : 'noble'
  return group <= 12 ? 'transicion' : 'postransicion'
}
