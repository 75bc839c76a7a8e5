import { namesShownIn } from '../../../../domain/cas-commands/names-shown.ts'
import { type Formula, readFormula } from '../../../../engines/numeric/formula.ts'
import { magnitudesAmong } from '../../../../engines/text/constant-as-letter.ts'
import { functionGiven } from '../../../../engines/text/defined-names.ts'
import { anglesIn, askDegrees, looksLikeDegrees } from '../../../../engines/tree/lost-degrees.ts'
import { fromSubscript } from '../../../../engines/tree/scripts.ts'
import { asNumber, compileCalcFunction } from '../../tools/reading.ts'

/** The two sides of a typed equation; an expression alone is equal to 0. */
export function equationSides(text: string): string[] {
  const sides = text.split('=')
  if (sides.length > 2 || sides.some((side) => !side.trim()))
    throw new Error('Escribe una ecuación, con un signo =.')
  return [sides[0]!, sides[1] ?? '0']
}

/** The function that is 0 where an equation holds: x³ − 10 of x³ = 10. f(x) = x³ − 10, with or without = 0, is the function itself. */
export function compileZero(text: string): Formula {
  const plain = text.replace(/=\s*0\s*$/, '')
  try {
    return compileCalcFunction(plain)
  } catch (error) {
    const [left, right, ...more] = plain.split('=')
    if (!right?.trim() || !left?.trim() || more.length) throw error
    return compileCalcFunction(`(${left}) - (${right})`)
  }
}

/**
 * A problem of related rates as the engine takes it. A datum is `x = 3`, `x' = 2` or `dx/dt = 2`. Where `find` is left out, the
 * only rate that is not given is sought. e and i are magnitudes, too, and words mean what they mean in any equation: FR = ma.
 */
export function readRelatedRates({
  equation,
  data: typed,
  find,
}: Record<'equation' | 'data' | 'find', string>) {
  // A comma parts two only before the next name: 0,5 is a number.
  const data = typed
    .split(/;|,(?=[^,;=]*=)/)
    .filter((datum) => datum.trim())
    .map((datum) => datum.split('=').map((part) => part.trim()))
  const told = new Set([...data.map(([name = '']) => name), find].map((name) => name.replace(RATE, '$1$2')))
  // With data of P and x, Px is a product.
  const products = (equation.match(/\p{L}{2,}/gu) ?? []).filter(
    (word) => !told.has(word) && [...word].every((letter) => told.has(letter)),
  )
  const shown = new Map([
    // A primed letter is a rate here.
    ...[...namesShownIn(fromSubscript(equation))].filter(([word]) => !word.endsWith("'")),
    ...products.map((word) => [word, { factors: [...word] }] as const),
  ])
  const read = (text: string, own: string[]) => readFormula(text, own, { parameters: 'free', shown })
  // V(r, h) = πr²h is about V.
  const relation = functionGiven(equation) ? equation.replace(/\([^()]*\)/, ' ') : equation
  const sides = equationSides(relation).map((side) => {
    const formula = read(side, magnitudesAmong(equation))
    if (!formula.ok) throw new Error(formula.error)
    return formula
  })
  const letters = [...new Set(sides.flatMap(({ params, uses }) => [...params, ...uses]))]

  function readName(text: string) {
    const rate = RATE.exec(text)
    const formula = read(rate ? (rate[1] ?? rate[2]!) : text, ['e', 'i'])
    if (!formula.ok || formula.casText !== [...formula.params, ...formula.uses][0]) {
      throw new Error(
        text ? `«${text}» no es el nombre de una magnitud.` : 'Escribe de qué magnitud buscas la razón.',
      )
    }
    // P1 is the P₁ of the equation.
    const isSame = (letter: string) => letter.replace('_', '') === formula.casText.replace('_', '')
    return { letter: letters.find(isSame) ?? formula.casText, isRate: rate !== null }
  }

  const expr = sides.map(({ casText }) => casText).join(' = ')
  const angles = ['theta', 'phi', ...anglesIn(expr)]
  const given = { values: {} as Record<string, string>, rates: {} as Record<string, string> }
  for (const datum of data) {
    const [name = '', value, ...more] = datum
    if (!value || more.length)
      throw new Error(`No entiendo el dato «${datum.join(' = ')}»: escríbelo como x = 3 o x' = 2.`)
    const { letter, isRate } = readName(name)
    if (!isRate && angles.includes(letter) && looksLikeDegrees(value)) throw new Error(askDegrees(value))
    given[isRate ? 'rates' : 'values'][letter] = asNumber(value, name)
  }
  const [unknown = '', ...more] = letters.filter((letter) => !(letter in given.rates))
  return {
    expr,
    letters,
    find: readName(find || (more.length ? '' : unknown)).letter,
    ...given,
  }
}

/** x' and dx/dt */
const RATE = /^(?:(.+)['′’]|d(.+)\/dt)$/
