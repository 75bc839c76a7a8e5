/*
 * Works out concentrations from weighed amounts, the mass to weigh for a wanted molarity, and the
 * missing term of a dilution. The three functions do not call each other; each takes null for a
 * blank field and returns its numbers with the sentences that explain them. In `solutionFromMass`
 * everything turns on the total mass of the solution, which may come from solvent plus solute or
 * from volume times density, and which percent and ppm need.
 */
import { prettyFormula } from './formula.ts'
import { molarMass } from './molar-mass.ts'
import { exceeds, formatSignificant as f, inRange, requirePositive } from './numbers.ts'

/** Null where it was not given, or cannot be computed from what was. */
type Given = number | null

export interface Concentrations {
  /** Moles of solute. */
  n: number
  /**
   * Moles per litre of solution, while `molalidad` is per kilogram of solvent.
   */
  molaridad: Given
  molalidad: Given
  /** Percent by mass. */
  pmm: Given
  ppm: Given
  pasos: string[]
}

/** `Vml` and `densidad` (g/mL) are those of the solution. */
export function solutionFromMass({
  formula,
  gSoluto,
  Vml = null,
  gDisolvente = null,
  densidad = null,
}: {
  formula: string
  gSoluto: Given
  Vml?: Given
  gDisolvente?: Given
  densidad?: Given
}): Concentrations {
  const M = molarMass(formula).masa
  const m = requirePositive(gSoluto, 'La masa de soluto')
  const n = m / M
  const pasos = [`n = m / M = ${f(m)} g ÷ ${f(M, 6)} g/mol = ${f(n)} mol de ${prettyFormula(formula)}`]
  const result: Concentrations = { n, molaridad: null, molalidad: null, pmm: null, ppm: null, pasos }
  // Grams of the whole solution; null until one of the blocks below can work it out.
  let total: Given = null

  // Checked even if no later step needs it, and before it is used as a divisor.
  if (densidad !== null) requirePositive(densidad, 'La densidad')
  // 49 g of acid in 51 g of water: the density tells their volume.
  if (densidad !== null && Vml === null && gDisolvente !== null) {
    total = inRange(m + requirePositive(gDisolvente, 'La masa de disolvente'))
    // Filling in `Vml` lets the next block compute the molarity as if the volume had been typed.
    // With 49 + 51 = 100 g at 1.25 g/mL it is 80 mL.
    Vml = inRange(total / densidad)
    pasos.push(`Volumen = masa de disolución / ρ = ${f(total)} g ÷ ${f(densidad)} g/mL = ${f(Vml)} mL`)
  }
  if (Vml !== null) {
    const litres = requirePositive(Vml, 'El volumen') / 1000
    result.molaridad = inRange(n / litres)
    pasos.push(`Molaridad: M = n / V = ${f(n)} mol ÷ ${f(litres)} L = ${f(result.molaridad)} mol/L`)
    // Skipped when the volume was itself derived from the total, which would only repeat the same
    // relation backwards.
    if (densidad !== null && total === null) {
      total = inRange(Vml * densidad)
      // Equal masses are refused too. This keeps `total - m` above zero for the molality computed
      // at the end.
      if (!exceeds(total, m)) {
        throw new Error(
          `El soluto (${f(m)} g) tiene que pesar menos que toda la disolución (${f(total)} g). Revisa el volumen y la densidad.`,
        )
      }
      pasos.push(`Masa de disolución = V · ρ = ${f(Vml)} mL × ${f(densidad)} g/mL = ${f(total)} g`)
    }
  }
  if (gDisolvente !== null) {
    const kg = requirePositive(gDisolvente, 'La masa de disolvente') / 1000
    result.molalidad = inRange(n / kg)
    pasos.push(
      `Molalidad: m = n / kg de disolvente = ${f(n)} mol ÷ ${f(kg)} kg = ${f(result.molalidad)} mol/kg`,
    )
    // A total already obtained with the density is kept.
    total ??= inRange(m + gDisolvente)
  }
  if (total === null) {
    // A volume alone gives the molarity and nothing else, so the other three stay null.
    if (Vml !== null) return result
    throw new Error(
      'Da el volumen de la disolución (para la molaridad) o la masa de disolvente (para la molalidad).',
    )
  }

  // 49 g in 100 g gives 49 % and 490 000 ppm.
  result.pmm = 100 * (m / total)
  result.ppm = 1e6 * (m / total)
  pasos.push(
    `% m/m = m soluto / m disolución × 100 = ${f(m)} ÷ ${f(total)} × 100 = ${f(result.pmm, 4)} %`,
    `ppm = m soluto / m disolución × 10⁶ = ${f(result.ppm, 4)} ppm (mg por kg)`,
  )
  // Here the total came from volume times density, so the solvent is what remains after the
  // solute. The factor 1000 turns moles per gram into moles per kilogram.
  if (gDisolvente === null) {
    result.molalidad = 1000 * (n / (total - m))
    pasos.push(
      `Molalidad: disolvente = ${f(total)} − ${f(m)} = ${f(total - m)} g → m = ${f(result.molalidad)} mol/kg`,
    )
  }
  return result
}

/** The grams to weigh for so many mL of a molarity. */
export function prepareSolution(formula: string, molarity: Given, mL: Given): { g: number; pasos: string[] } {
  const M = molarMass(formula).masa
  const concentration = requirePositive(molarity, 'La concentración')
  const litres = requirePositive(mL, 'El volumen') / 1000
  // For 250 mL of NaCl at 0.5 mol/L: 0.5 × 0.25 = 0.125 mol, about 7.3 g.
  const n = concentration * litres
  const g = inRange(n * M)
  return {
    g,
    pasos: [
      `n = M · V = ${f(concentration)} mol/L × ${f(litres)} L = ${f(n)} mol`,
      `m = n · M = ${f(n)} mol × ${f(M, 6)} g/mol = ${f(g)} g de ${prettyFormula(formula)}`,
      'Se pesan, se disuelven en menos agua y se enrasa en un matraz aforado hasta el volumen final.',
    ],
  }
}

export const DILUTION_NAMES = { C1: 'C₁', V1: 'V₁', C2: 'C₂', V2: 'V₂' }
type DilutionKey = keyof typeof DILUTION_NAMES

/** For each unknown, the two that multiply and the one that divides. */
const SOLVED = {
  C1: ['C2', 'V2', 'V1'],
  V1: ['C2', 'V2', 'C1'],
  C2: ['C1', 'V1', 'V2'],
  V2: ['C1', 'V1', 'C2'],
} as const

/** Solves C₁·V₁ = C₂·V₂ for the one that is null. Both sides are in the same `units`, where these are known. */
export function dilution(given: Record<DilutionKey, Given>, units: { C?: string; V?: string } = {}) {
  // The second name is taken only to detect that more than one was left blank.
  const [incognita, another] = (Object.keys(SOLVED) as DilutionKey[]).filter((key) => given[key] === null)
  if (!incognita || another)
    throw new Error('Deja en blanco exactamente una de las cuatro (C₁, V₁, C₂ o V₂).')
  // With C₁ = 12, C₂ = 3 and V₂ = 100, V₁ is 3 · 100 / 12 = 25.
  const [a, b, c] = SOLVED[incognita]
  const known = (key: DilutionKey) => requirePositive(given[key], DILUTION_NAMES[key])
  const valor = inRange((known(a) * known(b)) / known(c))
  // Puts the solved value among the given ones, so the comparisons below work whichever was blank.
  const { C1, V1, C2, V2 } = { ...given, [incognita]: valor } as Record<DilutionKey, number>
  const measure = (x: number, unit = '') => `${f(x)} ${unit}`.trimEnd()
  const resultado = measure(valor, units[incognita.startsWith('C') ? 'C' : 'V'])
  const pasos = [
    'Los moles de soluto no cambian al añadir disolvente: C₁·V₁ = C₂·V₂',
    `${DILUTION_NAMES[incognita]} = ${DILUTION_NAMES[a]}·${DILUTION_NAMES[b]} / ${DILUTION_NAMES[c]} = ${resultado}`,
  ]
  // Only a remark: the value is still returned. As the products are equal, C₂ above C₁ goes with
  // V₂ below V₁, so this note and the next exclude each other.
  if (exceeds(C2, C1)) {
    pasos.push(
      '¡Ojo! C₂ sale mayor que C₁: eso no es diluir, es concentrar (habría que evaporar disolvente).',
    )
  }
  if (exceeds(V2, V1)) {
    // In the example of 25 and 100, 75 of solvent are added; the volumes are taken as additive.
    pasos.push(
      `Se toman ${measure(V1, units.V)} de la disolución concentrada y se añade disolvente hasta ${measure(V2, units.V)} (se añaden ${measure(V2 - V1, units.V)}).`,
    )
  }
  return { incognita, valor, resultado, pasos }
}
