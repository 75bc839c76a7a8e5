import { writeEquation } from '../../engines/text/cas-text.ts'
import { withQuantities } from '../../engines/text/quantity-notation.ts'
import { latexTokens } from '../../engines/text/read-latex.ts'
import { drawLine } from '../../engines/text/text-to-latex.ts'
import { readLine, readTokens } from '../../engines/tree/grammar.ts'
import { casDialect } from './dialect.ts'
import { withDerivedNames } from './names-shown.ts'

/** A typed differential equation with its conditions as the algebra engine reads it: the letters mean what they mean in CAS. */
export function equationToCasText(text: string): string {
  const isChemical = CONCENTRATION.test(text)
  const line = withDerivedNames(isChemical ? withQuantities(drawLine(text).latex) : text).replace(
    HIGH_ORDER,
    (_, order) => `y${"'".repeat(order)}`,
  )
  const { shown, ...others } = casDialect([], line)
  // A primed letter is a derivative here.
  const dialect = { ...others, shown: new Map([...shown!].filter(([word]) => !word.endsWith("'"))) }
  return writeEquation(isChemical ? readTokens(latexTokens(line, dialect), dialect) : readLine(line, dialect))
}

/** d[A]/dt = −k[A] */
const CONCENTRATION = /\[[A-Z]\w*[-+]?\]/

/** y^(4) is a derivative, and y⁴ a power. */
const HIGH_ORDER = /(?<!\p{L})y *\^ *\(([1-9])\)/gu
