import { slopeText } from '../../../domain/ode/typed-equation.ts'
import { type Formula, readFormula } from '../../../engines/numeric/formula.ts'
import { listItems } from '../../../engines/text/items.ts'
import { settleText } from '../../../engines/tree/number-marks.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'

/** The sentence that says why a text will not do, and the key of its field. */
export class Refusal extends Error {
  constructor(
    readonly field: string,
    sentence: string,
  ) {
    super(sentence)
  }
}

/**
 * Reads the texts of one section of the saved state; what will not do throws a refusal. Numbers that may have two readings are read
 * by all that the user has `written`.
 */
export function readerOf<Key extends string>(
  section: Readonly<Record<Key, unknown>>,
  written: readonly string[] = [],
) {
  function refuse(key: Key, sentence: string): never {
    throw new Refusal(key, sentence)
  }
  const numberIn = (key: Key, text: string, name: string, beside = written) =>
    readNumber(settleText(text, beside).text) ??
    refuse(key, text.trim() ? `${name}: «${text.trim()}» no es un número válido.` : `Falta ${name}.`)
  return {
    refuse,
    formula(key: Key, variables: string[], text = section[key] as string): Formula {
      const formula = readFormula(text, variables, { written })
      return formula.ok ? formula : refuse(key, formula.error)
    },
    /** The f of y′ = f(x, y), also where the equation was typed. `states` are the names of y, y′, … */
    slope(
      key: Key,
      [clock, ...states]: [string, ...string[]],
      variables: string[],
      text = section[key] as string,
    ) {
      const unknowns = variables.filter((name) => name !== clock)
      try {
        return this.formula(key, variables, slopeText(text, clock, states, unknowns))
      } catch (error) {
        return refuse(key, (error as Error).message)
      }
    },
    /** `empty` is what an empty field holds. */
    number: (key: Key, name: string, empty = '') => numberIn(key, (section[key] as string) || empty, name),
    numbers(key: Key, name: string, empty = ''): number[] {
      const items = listItems((section[key] as string) || empty)
      return items.map((item) => numberIn(key, item, name, [...items, ...written]))
    },
  }
}
