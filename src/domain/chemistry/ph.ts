import { writeNumber } from '../../engines/text/write-number.ts'
import { exceeds, formatSignificant as f, inRange } from './numbers.ts'

type SoluteKind = 'acido-fuerte' | 'base-fuerte' | 'acido-debil' | 'base-debil'

/** The ionic product of water at 25 °C, and the concentration of either ion in pure water. */
const WATER_KW = 1e-14
const NEUTRAL = 1e-7
/** Below this concentration, the ions of the water count. */
const DILUTE = 1e-6

interface Solute {
  tipo: SoluteKind
  /** In mol/L. */
  C: number | null
  /** Ka or Kb; it holds over `pK`. */
  K?: number | null
  pK?: number | null
}

/** `x` is the concentration of H₃O⁺ for an acid, and of OH⁻ for a base. */
interface Equilibrium {
  x: number
  /** In percent; null for what dissociates completely. */
  ionizacion: number | null
  pasos: string[]
}

/** The pH of a monoprotic acid or base. */
export function solutionPH({ tipo, C, K = null, pK = null }: Solute) {
  if (!C || C < 0) throw new Error('La concentración tiene que ser un número positivo (mol/L).')
  const isAcid = tipo.startsWith('acido')
  const { x, ionizacion, pasos } = tipo.endsWith('debil') ? weak(isAcid, C, K, pK) : strong(isAcid, C)
  const own = 0 - Math.log10(inRange(x))
  const [H, OH, pH, pOH] = isAcid ? [x, WATER_KW / x, own, 14 - own] : [WATER_KW / x, x, 14 - own, own]
  const verdict = isAcid ? 'Disolución ácida (pH < 7).' : 'Disolución básica (pH > 7).'
  pasos.push(
    isAcid
      ? `pH = −log[H₃O⁺] = ${formatPH(pH)};  pOH = 14 − pH = ${formatPH(pOH)}`
      : `pOH = −log[OH⁻] = ${formatPH(pOH)};  pH = 14 − pOH = ${formatPH(pH)}`,
    exceeds(x, NEUTRAL) ? verdict : 'Disolución neutra.',
  )
  return { pH, pOH, H, OH, ionizacion, pasos }
}

/** With three decimals: pH and pOH, rounded alike, add up to 14. */
export const formatPH = (value: number): string => writeNumber(value, { atMost: 3 }).text

const ionOf = (isAcid: boolean) => (isAcid ? '[H₃O⁺]' : '[OH⁻]')

function strong(isAcid: boolean, C: number): Equilibrium {
  const x = (C + Math.hypot(C, 2 * NEUTRAL)) / 2
  const ion = ionOf(isAcid)
  const pasos = [`${isAcid ? 'Ácido' : 'Base'} fuerte: se disocia por completo, ${ion} ≈ C = ${f(C)} M.`]
  if (C < DILUTE) pasos.push(`Tan diluido que el agua cuenta: ${ion} = (C + √(C² + 4Kw)) / 2 = ${f(x)} M.`)
  return { x, ionizacion: null, pasos }
}

function weak(isAcid: boolean, C: number, given: number | null, pK: number | null): Equilibrium {
  const name = isAcid ? 'Ka' : 'Kb'
  const K = given ?? (pK === null ? 0 : inRange(10 ** -pK))
  if (!(K > 0)) throw new Error(`Falta la constante ${name} (o p${name}).`)
  const pasos: string[] = []
  if (given === null) pasos.push(`K = 10^(−pK) = ${f(K)}`)
  else if (pK !== null)
    pasos.push(`Se usa ${name} = ${f(K)} y no el p${name}: borra la constante para usar el pK.`)

  // The root of the quadratic, in the form where nothing cancels.
  const alone = (2 * C) / (1 + Math.sqrt(1 + (4 * C) / K))
  pasos.push(
    `Equilibrio: x² / (C − x) = ${name}, con x = ${ionOf(isAcid)}.`,
    `Cuadrática: x = (−${name} + √(${name}² + 4·${name}·C)) / 2 = ${f(alone)} M`,
  )
  if (alone < DILUTE) {
    const x = withWater(K, C)
    const ionizacion = 100 / (1 + x / K)
    pasos.push(
      `¡Ojo! x sale menor que 10⁻⁶ M: el agua aporta iones comparables. Se resuelve el balance de cargas con el agua, x = ${name}·C / (${name} + x) + Kw / x, y da x = ${f(x)} M; ionización = ${f(ionizacion, 3)} %`,
    )
    return { x, ionizacion, pasos }
  }
  const ionizacion = 100 * (alone / C)
  const verdict = ionizacion < 5 ? '(< 5 %: la aproximación vale)' : '(> 5 %: hay que usar la cuadrática)'
  pasos.push(
    `Aproximación x ≈ √(${name}·C) = ${f(Math.sqrt(K * C))} M; ionización = ${f(ionizacion, 3)} % ${verdict}`,
  )
  return { x: alone, ionizacion, pasos }
}

/** The root of the charge balance, by bisection: the solute gives less than `DILUTE`, the water at most `NEUTRAL`. */
function withWater(K: number, C: number): number {
  let [low, high] = [NEUTRAL, NEUTRAL + DILUTE]
  for (let halving = 0; halving < 60; halving++) {
    const x = (low + high) / 2
    if (x < C / (1 + x / K) + WATER_KW / x) low = x
    else high = x
  }
  return low
}
