import { type ChemSpecies, parseChemEquation } from '../../../domain/chemistry/reactions/equation.ts'
import * as saved from '../../../kit/frames/schema.ts'

const reaction = saved.record({
  reactivos: saved.list({ de: '', v: '', u: saved.choice(['g', 'mol']) }, 250),
  /** What was weighed of each, and which one the yield is of. */
  productos: saved.list({ de: '', g: '', obtenido: false }, 250),
})

/** What was written for one reaction. Its reactants tell which one it is, whatever their order and their coefficients. */
export type Reaction = saved.StateOf<typeof reaction>

const EXAMPLE = 'H2 + O2 -> H2O'
const EXAMPLE_AMOUNTS: Amounts = { H2: { v: '4', u: 'g' }, O2: { v: '16', u: 'g' } }
const EXAMPLE_REACTION: Reaction = {
  reactivos: Object.entries(EXAMPLE_AMOUNTS).map(([de, amount]) => ({ de, ...amount })),
  productos: [{ de: 'H2O', g: '', obtenido: true }],
}

/** The equation, and what was written for each reaction, the latest first. */
export const reactionFields = { eq: EXAMPLE, reacciones: saved.list(reaction, 100, [EXAMPLE_REACTION]) }

/** What was written for the reaction of an equation, and blanks where nothing was. Throws where it can't be read. */
export function reactionOf(equation: string, written: readonly Reaction[]): Reaction {
  const { reactivos, productos } = parseChemEquation(equation)
  const blank: Reaction = {
    reactivos: reactivos.map((species) => ({ de: nameOf(species), v: '', u: 'g' })),
    productos: productos.map((species) => ({ de: nameOf(species), g: '', obtenido: false })),
  }
  const before = written.find((one) => haveSameReactants(one, blank))
  const found = {
    reactivos: filledIn(blank.reactivos, before?.reactivos),
    productos: filledIn(blank.productos, before?.productos),
  }
  if (!found.productos.some(({ obtenido }) => obtenido)) found.productos[0]!.obtenido = true
  return found
}

export const haveSameReactants = (one: Reaction, other: Reaction): boolean =>
  reactantsOf(one) === reactantsOf(other)

const reactantsOf = ({ reactivos }: Reaction) => String(reactivos.map(({ de }) => de).sort())
const nameOf = ({ formula }: ChemSpecies) => formula.texto

/** Each species as it was written, by its name; one that is new has taken the place of one that is gone: it was corrected. */
function filledIn<Species extends { de: string }>(blank: Species[], before: readonly Species[] = []) {
  const left = [...before]
  const kept = blank.map(({ de }) => {
    const at = left.findIndex((one) => one.de === de)
    return at < 0 ? undefined : left.splice(at, 1)[0]
  })
  return blank.map((species, k) => ({ ...species, ...(kept[k] ?? left.shift()), de: species.de }))
}

type Amounts = Record<string, { v: string; u: 'g' | 'mol' }>

/** As it was saved when amounts and masses belonged to a place or to a formula, in whatever reaction. */
interface Earlier {
  /** By the places of the reactants, or by their formulas. */
  datos?: Amounts
  /** The place of the product that was obtained, or its formula. */
  prod?: string
  real?: string
  masas?: Record<string, string>
}

/** Today's record out of an earlier one: the amounts for its equation, and those by formula also for the example. */
export function withReactions({ datos, prod, real, pedido, ...rest }: Record<string, unknown>): unknown {
  if (rest.reacciones || !(datos || prod || real || pedido)) return rest
  const earlier = (pedido ?? { datos, prod, real }) as Earlier
  const equations = [String(rest.eq ?? EXAMPLE), ...(pedido ? [EXAMPLE] : [])]
  const reacciones = equations.flatMap((equation) => earlierReaction(equation, earlier))
  return reacciones.length ? { ...rest, reacciones } : rest
}

function earlierReaction(
  equation: string,
  { datos = EXAMPLE_AMOUNTS, prod = '', real = '', masas }: Earlier,
) {
  if (!canRead(equation)) return []
  const { reactivos, productos } = parseChemEquation(equation)
  const amounts = reactivos.map(({ txt }, k) => datos?.[txt] ?? datos?.[k])
  const example = [datos?.H2 ?? datos?.[0], datos?.O2 ?? datos?.[1]]
  // Left as they were, the example's amounts are nobody's in another reaction.
  const isUntouched = EXAMPLE_REACTION.reactivos.every(({ v }, k) => example[k]?.v === v)
  const isExample = String(reactivos.map(nameOf).sort()) === reactantsOf(EXAMPLE_REACTION)
  const obtained = productos.find(({ txt }) => txt === prod) ?? productos[Number(prod)] ?? productos[0]
  return {
    reactivos: reactivos.map((species, k) => ({
      de: nameOf(species),
      ...((isExample || !isUntouched || !example.includes(amounts[k])) && amounts[k]),
    })),
    productos: productos.map((species) => ({
      de: nameOf(species),
      g: masas?.[species.txt] ?? (species === obtained ? real : ''),
      obtenido: species === obtained,
    })),
  }
}

function canRead(equation: string): boolean {
  try {
    return Boolean(parseChemEquation(equation))
  } catch {
    return false
  }
}
