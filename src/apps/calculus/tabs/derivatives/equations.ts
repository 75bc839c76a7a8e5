import { readFormula } from '../../../../engines/numeric/formula.ts'
import { magnitudesAmong } from '../../../../engines/text/constant-as-letter.ts'
import { asNumber, splitSemicolonList } from '../../tools/reading.ts'

/** The two sides of a typed equation; an expression alone is equal to 0. */
export function equationSides(text: string): string[] {
  const sides = text.split('=')
  if (sides.length > 2 || sides.some((side) => !side.trim()))
    throw new Error('Escribe una ecuación, con un signo =.')
  return [sides[0]!, sides[1] ?? '0']
}

/**
 * A problem of related rates as the engine takes it. A datum is `x = 3`, `x' = 2` or `dx/dt = 2`. Where `find` is left out, the
 * only rate that is not given is sought. e and i are magnitudes, too.
 */
export function readRelatedRates({ equation, data, find }: Record<'equation' | 'data' | 'find', string>) {
  const given = { values: {} as Record<string, string>, rates: {} as Record<string, string> }
  for (const datum of splitSemicolonList(data)) {
    const [name = '', value, ...more] = datum.split('=').map((part) => part.trim())
    if (!value || more.length)
      throw new Error(`No entiendo el dato «${datum}»: escríbelo como x = 3 o x' = 2.`)
    const { letter, isRate } = readName(name)
    given[isRate ? 'rates' : 'values'][letter] = asNumber(value, name)
  }
  const own = magnitudesAmong(equation)
  const sides = equationSides(equation).map((side) => withLetters(side, own))
  const letters = [...new Set(sides.flatMap(({ params, uses }) => [...params, ...uses]))]
  const [unknown = '', ...more] = letters.filter((letter) => !(letter in given.rates))
  return {
    expr: sides.map(({ casText }) => casText).join(' = '),
    letters,
    find: readName(find || (more.length ? '' : unknown)).letter,
    ...given,
  }
}

function readName(text: string) {
  const rate = /^(?:(.+)['′’]|d(.+)\/dt)$/.exec(text)
  const name = rate ? (rate[1] ?? rate[2]!) : text
  const formula = readFormula(name, ['e', 'i'], { parameters: 'free' })
  if (!formula.ok || formula.casText !== [...formula.params, ...formula.uses][0]) {
    throw new Error(
      text ? `«${text}» no es el nombre de una magnitud.` : 'Escribe de qué magnitud buscas la razón.',
    )
  }
  return { letter: formula.casText, isRate: rate !== null }
}

function withLetters(text: string, own: string[]) {
  const formula = readFormula(text, own, { parameters: 'free' })
  if (!formula.ok) throw new Error(formula.error)
  return formula
}
