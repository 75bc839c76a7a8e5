/*
 * Converts one amount between grams, moles and particles, and works out how far a reaction goes
 * from the amounts of its reactants. For a reaction, the balanced coefficients turn each given
 * amount into moles per coefficient; the smallest quotient is the extent, and all that is
 * consumed, left over or formed follows from it. The sentences in `pasos` are added as the
 * calculation advances, so the order of the code is the order in which they are read. Computed
 * amounts are compared with `exceeds`, which keeps rounding from breaking a tie.
 */
import { findConstant } from '../../quantities/constants.ts'
import { prettyFormula } from '../formula.ts'
import { molarMass } from '../molar-mass.ts'
import { exceeds, formatSignificant as f, inRange } from '../numbers.ts'
import { balanceEquation } from './balance.ts'

const AVOGADRO = findConstant('N_A')!.value
/**
 * Only for the written steps; the arithmetic uses `AVOGADRO`.
 */
const AVOGADRO_TEXT = '6.02214076×10²³'

/** An amount of a substance in grams, moles and particles. */
export function convertAmount(formula: string, amount: number, unit: 'g' | 'mol' | 'part') {
  // The negated test also refuses NaN, while zero passes.
  if (!(amount >= 0)) throw new Error('La cantidad tiene que ser un número positivo.')
  const M = molarMass(formula).masa
  // Every unit goes through moles: 36 g of water ÷ 18.015 g/mol is about 1.998 mol.
  const mol = amount / { g: M, mol: 1, part: AVOGADRO }[unit]
  const [g, part] = [mol * M, mol * AVOGADRO]
  // The particles are by far the largest of the three figures, so they are the first to overflow.
  if (amount) inRange(part)
  const pasos = [`Masa molar de ${prettyFormula(formula)}: M = ${f(M, 6)} g/mol`]
  // Only the two quantities that were not given are explained, with the moles first if they had to
  // be derived.
  if (unit === 'g') pasos.push(`n = m / M = ${f(amount)} g ÷ ${f(M, 6)} g/mol = ${f(mol)} mol`)
  if (unit === 'part') pasos.push(`n = N / N_A = ${f(amount)} ÷ ${AVOGADRO_TEXT} = ${f(mol)} mol`)
  if (unit !== 'g') pasos.push(`m = n · M = ${f(mol)} mol × ${f(M, 6)} g/mol = ${f(g)} g`)
  if (unit !== 'part')
    pasos.push(`N = n · N_A = ${f(mol)} mol × ${AVOGADRO_TEXT} /mol = ${f(part)} partículas`)
  return { M, g, mol, part, pasos }
}

export interface GivenAmount {
  valor: number
  unidad: 'g' | 'mol'
}

export interface SpeciesBalance {
  /** As it is shown. */
  txt: string
  coef: number
  M: number
  esReactivo: boolean
  /** Null for a product, and for a reactant in excess. */
  mol0: number | null
  /** Consumed or formed. */
  molReacciona: number
  /**
   * What is left of a reactant or formed of a product. It is 0 for a reactant without an amount,
   * whose remainder is not known.
   */
  molFinal: number
  gFinal: number
}

export interface YieldResult {
  texto: string
  /** The index of the reactant that runs out. */
  limitante: number
  especies: SpeciesBalance[]
  /** In percent; null when no real mass was given, or nothing forms. */
  rendimiento: number | null
  pasos: string[]
}

/** How far a reaction goes. A reactant without an amount is in excess; `real` is the grams obtained of one product. */
export function limitingReagent(
  equation: string,
  amounts: readonly (GivenAmount | null)[],
  { real = null, indiceProducto = 0 }: { real?: number | null; indiceProducto?: number } = {},
): YieldResult {
  const { texto, reactivos, productos, coeficientes } = balanceEquation(equation)
  const pasos = [`Ecuación balanceada: ${texto}`]
  const species = [...reactivos, ...productos].map((formula, k) => ({
    txt: prettyFormula(formula),
    coef: coeficientes[k]!,
    M: molarMass(formula).masa,
    esReactivo: k < reactivos.length,
  }))

  const given = species.flatMap(({ txt, coef, M, esReactivo }, k) => {
    // Amounts are matched to reactants by position. Null or missing means in excess, but an amount
    // whose `valor` is 0 is an object, so it stays and can be the limiting one.
    const amount = amounts[k]
    if (!esReactivo || !amount) return []
    const { valor, unidad } = amount
    if (!(valor >= 0)) throw new Error(`La cantidad de ${txt} no puede ser negativa.`)
    const mol = unidad === 'g' ? valor / M : valor
    const weighed = unidad === 'g' ? `${f(valor)} g ÷ ${f(M, 6)} g/mol = ` : ''
    pasos.push(`${txt}: ${weighed}${f(mol)} mol;  n / coef = ${f(mol)} / ${coef} = ${f(mol / coef)}`)
    return { k, txt, mol, ratio: mol / coef }
  })
  if (!given.length) throw new Error('Da la cantidad de al menos un reactivo.')
  // Replaced only by a quotient that is clearly smaller, so the first reactant wins a tie.
  const limiting = given.reduce((least, next) => (exceeds(least.ratio, next.ratio) ? next : least))
  const extent = limiting.ratio
  pasos.push(
    whyLimiting(
      given.filter(({ ratio }) => !exceeds(ratio, extent)).map(({ txt }) => txt),
      given.length,
      extent,
    ),
  )

  const especies = species.map((one, k): SpeciesBalance => {
    const { txt, coef, M, esReactivo } = one
    const mol0 = given.find((reactant) => reactant.k === k)?.mol ?? null
    const molReacciona = extent * coef
    // Without `exceeds`, rounding could show a tiny or negative remainder: 0.1 × 3 gives slightly
    // more than 0.3.
    const leftOver = mol0 && exceeds(mol0, molReacciona) ? mol0 - molReacciona : 0
    const molFinal = esReactivo ? leftOver : molReacciona
    const gFinal = molFinal && inRange(molFinal * M)
    const result = `${f(molFinal)} mol = ${f(gFinal)} g`
    if (!esReactivo) pasos.push(`${txt} teórico: ${coef} × ${f(extent)} = ${result}`)
    else if (leftOver) pasos.push(`Sobra ${txt}: ${f(mol0)} − ${f(molReacciona)} = ${result}`)
    return { ...one, mol0, molReacciona, molFinal, gFinal }
  })

  // `pasos` is shared, not copied, so sentences pushed from here on also appear in this result.
  const result = { texto, limitante: limiting.k, especies, rendimiento: null, pasos }
  if (real === null) return result
  if (real < 0) throw new Error('La masa real no puede ser negativa.')
  // `indiceProducto` counts from the first product, not from the first species.
  const product = especies.slice(reactivos.length)[indiceProducto]
  if (!product) throw new Error('Ese producto no está en la ecuación.')
  if (!product.gFinal) {
    pasos.push('Como no se forma producto, no hay rendimiento que calcular.')
    return result
  }
  // A real mass of 0 gives a yield of 0, not null. For 9 g out of 18.016 g it is 49.955 %.
  const rendimiento = real && inRange((100 * real) / product.gFinal)
  pasos.push(
    `Rendimiento = real / teórico × 100 = ${f(real)} g ÷ ${f(product.gFinal)} g × 100 = ${f(rendimiento, 4)} %`,
  )
  // A yield above 100 % is explained, not refused.
  if (exceeds(rendimiento, 100)) {
    pasos.push('Más del 100 %: el producto está húmedo o impuro, o hay un error en las medidas.')
  }
  return { ...result, rendimiento }
}

function whyLimiting(spent: string[], givenCount: number, extent: number): string {
  const [first] = spent
  // Tested first: with a zero extent nothing reacts, however many amounts were given.
  if (!extent) return `No hay nada de ${first}: es el limitante, y no se forma ningún producto.`
  if (givenCount === 1) return `Solo se dio ${first}: se supone que los demás reactivos están en exceso.`
  return spent.length > 1
    ? `${spent.join(' y ')} tienen el mismo cociente n/coef (${f(extent)} mol de «reacción»): se acaban a la vez. Se toma ${first} como limitante.`
    : `El limitante es ${first}: tiene el menor cociente n/coef (${f(extent)} mol de «reacción»). Se acaba primero y decide cuánto producto sale.`
}
