/*
 * Builds one linear equation per chemical symbol, plus one for the charge when a species is
 * charged, and reads the coefficients off the null space of that matrix. The parsed species keep
 * one order throughout, reactants and then products, so an index k stands for the same column,
 * coefficient, name and letter, and `split` is where the products begin. The system is solved in
 * exact fractions, reduced to a single positive vector and scaled to whole numbers. The
 * explanatory steps are written last, from those same values, once every check has passed.
 */
import { commonDenominator } from '../../../engines/exact/divisors.ts'
import { ExactFraction, fractionZero } from '../../../engines/exact/fraction.ts'
import { prettyFormula } from '../formula.ts'
import { type ChemSpecies, parseChemEquation } from './equation.ts'
import { nullSpaceBasis } from './null-space.ts'

export interface EquationBalance {
  /** One for each species, the reactants first. */
  coeficientes: number[]
  /**
   * The text as typed, without its coefficient and not prettified; `limitingReagent` passes it on
   * to `molarMass`.
   */
  reactivos: string[]
  productos: string[]
  /** The balanced equation, as it is shown. */
  texto: string
  /** What each row of the matrix counts: a symbol, or "carga". */
  elementos: string[]
  /** The reactants count as positive, the products as negative. */
  matriz: number[][]
  /**
   * The reduced form of the system that was finally solved. It has more rows than `matriz` when
   * typed coefficients were added as equations.
   */
  rref: string[][]
  pasos: { titulo: string; txt: string }[]
  comprobacion: { el: string; izq: number; der: number }[]
}

/**
 * The smallest whole coefficients that keep the atoms and the charge. Where several reactions are mixed, those that were
 * typed decide; else they are dropped. Throws when there are none, or several sets.
 */
export function balanceEquation(typed: string): EquationBalance {
  const { reactivos, productos } = parseChemEquation(typed)
  const species = [...reactivos, ...productos]
  const split = reactivos.length
  // Applied twice it gives back the original counts, which the check below relies on. `0 - count`
  // keeps an absent symbol at 0, where `-count` would give -0.
  const signed = (counts: number[]) => counts.map((count, k) => (k < split ? count : 0 - count))

  const elementos = [...new Set(species.flatMap(({ formula }) => [...formula.cuenta.keys()]))]
  const matriz = elementos.map((symbol) => {
    const row = signed(species.map(({ formula }) => formula.cuenta.get(symbol) ?? 0))
    // Caught before solving so that the message can name the symbol: in NaCl -> Na the row of Cl
    // is [1, 0], with nothing negative to cancel it.
    const [onLeft, onRight] = [row.some((n) => n > 0), row.some((n) => n < 0)]
    if (onLeft && onRight) return row
    const side = onLeft ? 'en los reactivos' : 'en los productos'
    throw new Error(`El ${symbol} aparece solo ${side}: así no se puede balancear. Revisa las fórmulas.`)
  })
  // The charge is not tested for standing on one side only, since it may cancel there: H^+ + OH^-
  // -> H2O gives the row [1, -1, 0].
  if (species.some(({ formula }) => formula.carga)) {
    elementos.push('carga')
    matriz.push(signed(species.map(({ formula }) => formula.carga)))
  }

  const equations = matriz.map((row) => row.map((entry) => new ExactFraction(entry)))
  // Solved first without the typed coefficients, which matter only if more than one independent
  // solution is left. `mixed` keeps that first count for the error messages.
  let { base, R, libres } = nullSpaceBasis(equations, species.length)
  const mixed = base.length
  const ratios = mixed > 1 ? typedRatios(species) : []
  if (ratios.length) ({ base, R, libres } = nullSpaceBasis([...equations, ...ratios], species.length))
  const solution = onlyPositiveSolution(base, mixed)
  // One entry is 1, so the least common denominator leaves no common factor.
  const scale = commonDenominator(solution)
  const coeficientes = solution.map((entry) => entry.mul(scale).toNumber())
  // The second `signed` turns the products positive again. For O in C3H8 + O2 -> CO2 + H2O, [0, 2,
  // 2, 1] times [1, 5, 3, 4] gives 10 on each side.
  const weighted = matriz.map((row) => signed(row).map((count, k) => count * coeficientes[k]!))
  const comprobacion = weighted.map((row, at) => ({
    el: elementos[at]!,
    izq: sum(row.slice(0, split)),
    der: sum(row.slice(split)),
  }))
  // Adding absolute values keeps opposite charges from hiding a large term, so both sides of the
  // check are exact whenever this passes.
  if (![...coeficientes, ...weighted.map((row) => sum(row.map(Math.abs)))].every(Number.isSafeInteger)) {
    throw new Error('Los coeficientes salen demasiado grandes. Revisa las fórmulas.')
  }

  const names = species.map(({ txt }) => prettyFormula(txt))
  const terms = names.map((name, k) => (coeficientes[k] === 1 ? name : `${coeficientes[k]} ${name}`))
  // A single basis vector was accepted, so there is exactly one free column, and the rank quoted
  // below is the number of species less one.
  const free = unknown(libres[0]!)
  return {
    coeficientes,
    reactivos: reactivos.map(({ txt }) => txt),
    productos: productos.map(({ txt }) => txt),
    texto: `${terms.slice(0, split).join(' + ')} → ${terms.slice(split).join(' + ')}`,
    elementos,
    matriz,
    rref: R.map((row) => row.map(String)),
    comprobacion,
    pasos: [
      {
        titulo: 'Incógnitas',
        txt: names.map((name, k) => `${unknown(k)} = coeficiente de ${name}`).join(' · '),
      },
      {
        titulo: 'Una ecuación por elemento',
        txt: [
          ...matriz.map((row, at) => `${elementos[at]}: ${linearForm(row)} = 0`),
          ...ratios.map((row) => `coeficientes fijados: ${linearForm(row.map((n) => n.toNumber()))} = 0`),
        ].join('\n'),
      },
      {
        titulo: 'Gauss-Jordan (fracciones exactas)',
        txt: `La matriz tiene rango ${species.length - 1} y ${species.length} incógnitas: queda 1 libre (${free}). Su núcleo es la recta de las soluciones.`,
      },
      {
        titulo: 'Solución en función de la libre',
        txt: solution
          .map((entry, k) => `${unknown(k)} = ${String(entry) === '1' ? '' : `${entry}·`}${free}`)
          .join(' · '),
      },
      {
        titulo: 'Enteros más pequeños',
        txt: `${String(scale) === '1' ? 'Ya son enteros' : `Se multiplica por ${scale}`}: ${coeficientes.map((value, k) => `${unknown(k)} = ${value}`).join(', ')}`,
      },
    ],
  }
}

/** One equation for each typed coefficient after the first: the two keep their ratio. */
function typedRatios(species: ChemSpecies[]): ExactFraction[][] {
  const typed = species.flatMap(({ fijo }, at) => (fijo ? [{ fijo, at }] : []))
  // For 2 KMnO4 + 5 H2O2 the row is [-5, 2, 0, …], that is 2b − 5a = 0. With fewer than two typed
  // coefficients there is no ratio, and the result is empty.
  const [first, ...others] = typed
  return others.map(({ fijo, at }) =>
    species.map((_, k) => (k === at ? first!.fijo : k === first!.at ? fijo.neg() : fractionZero)),
  )
}

function onlyPositiveSolution(basis: ExactFraction[][], mixed: number): ExactFraction[] {
  const [solution] = basis
  // An empty basis with `mixed` above zero means that solutions existed until the typed ratios
  // ruled them out.
  if (!solution && mixed)
    throw new Error('Con los coeficientes que fijaste no se puede balancear. Revísalos.')
  if (!solution) {
    throw new Error(
      'No hay ningún juego de coeficientes que la balancee (el sistema solo tiene la solución trivial). Revisa las fórmulas: suele faltar o sobrar una especie.',
    )
  }
  // Each ratio removes at most one dimension, and n typed coefficients give n − 1 ratios; hence
  // the message asks for `mixed` of them.
  if (basis.length > 1) {
    throw new Error(
      `La ecuación mezcla ${mixed} reacciones independientes: hay infinitos balanceos que no son múltiplos unos de otros. Sepárala en reacciones más sencillas o fija algún coeficiente. Hacen falta ${mixed}, como en 2 KMnO4 + 5 H2O2 + …`,
    )
  }
  // The free entry is 1, so changing all the signs cannot help: CO2 + O2 -> CO gives 1, −1/2, 1.
  if (solution.some((entry) => entry.sign() <= 0)) {
    throw new Error(
      'Para balancearla habría que pasar alguna especie al otro lado (sale un coeficiente cero o negativo). Revisa qué es reactivo y qué es producto.',
    )
  }
  return solution
}

/** a to z, then a1, b1 and so on. */
const unknown = (k: number) => String.fromCharCode(97 + (k % 26)) + (Math.floor(k / 26) || '')

/**
 * Leaves out zero terms, a factor of 1 and a leading plus: [0, 2, -2, -1] becomes 2b −2c −d.
 */
const linearForm = (row: number[]) =>
  row
    .flatMap((n, k) => (n ? `${n > 0 ? '+' : '−'}${Math.abs(n) === 1 ? '' : Math.abs(n)}${unknown(k)}` : []))
    .join(' ')
    .replace(/^\+/, '')

const sum = (terms: number[]) => terms.reduce((total, term) => total + term, 0)
