import { ExactFraction } from '../../../engines/exact/fraction.ts'
import { type ChemFormula, parseChemFormula, refuseLongText } from '../formula.ts'

export interface ChemSpecies {
  /** As typed, without its coefficient. */
  txt: string
  /** The coefficient that was typed. */
  fijo?: ExactFraction
  formula: ChemFormula
}

/** The species on each side of the arrow. */
export function parseChemEquation(typed: string): { reactivos: ChemSpecies[]; productos: ChemSpecies[] } {
  refuseLongText(typed)
  const sides = typed.split(/<?(?<!\^\d*)[-–—=]+>|[→⟶⇌⇄↔=]/)
  if (sides.length > 2) throw new Error('La ecuación lleva más de una flecha: escribe una sola reacción.')
  const [left, right] = sides
  if (right === undefined) {
    throw new Error('Escribe la ecuación con una flecha (->, → o =), por ejemplo H2 + O2 -> H2O.')
  }
  return { reactivos: readSide(left!, 'reactivos'), productos: readSide(right, 'productos') }
}

/** A lone zero is none: 0H^- is a mistyped OH^-. */
const COEFFICIENT = /^(\d+[.,/]\d+|[1-9]\d*)\s*(?=[A-Za-z([{])/

/** Any + but that of a charge: in Na+ + Cl- the first stands at its ion, and no species follows it. */
const SEPARATOR = /(?<!\^\d*)(?:(?<=\s|^)\+|\+(?!\s*(?:\+|$|\((?:s|l|g|ac|aq)\))))/

function readSide(side: string, name: string): ChemSpecies[] {
  if (!/\D/.test(side.trim())) throw new Error(`Faltan los ${name}.`)
  return side.split(SEPARATOR).map((piece) => {
    const [matched, fixed] = COEFFICIENT.exec(piece.trim()) ?? ['']
    const txt = piece.trim().slice(matched.length)
    // In Zn + Cu+2 a lone 2 is left.
    if (/^\d*$/.test(txt)) {
      throw new Error(
        `Falta una especie junto a un «+» de los ${name}. Las cargas se escriben con ^: Na^+, Fe^3+.`,
      )
    }
    return {
      txt,
      formula: parseChemFormula(txt),
      ...(fixed && { fijo: ExactFraction.from(fixed.replace(',', '.')) }),
    }
  })
}
