import { isDimensionless } from '../dimensions.ts'
import { makeQuantity, type Quantity } from '../quantity.ts'

/** Of more ways to read the measures of one formula, no more are tried. */
const MOST_SPELLINGS = 16

/**
 * The members with a name, added to `vars`, in place of each measure: in P = m·9.8 m/s^2 the first m is a mass, the other a metre.
 * There is one spelling for each way to tell where the units end, since in 70 kg*g the g is no gram.
 */
export function nameMeasures(members: readonly string[], vars: Record<string, Quantity>): string[][] {
  const text = members.join('=')
  let spellings = ['']
  let end = 0
  for (const { 0: measure, 1: units = '', index } of text.matchAll(MEASURE)) {
    const number = measure.slice(0, -units.length)
    const named = endingsOf(number, units).map(([unit, quantity]) => {
      const name = `ñ${Object.keys(vars).length}`
      vars[name] = quantity
      return name + units.slice(unit.length)
    })
    if (!named.length) continue
    const before = text.slice(end, index)
    spellings = spellings
      .flatMap((start) => named.map((name) => start + before + name))
      .slice(0, MOST_SPELLINGS)
    end = index + measure.length
  }
  return end ? spellings.map((start) => (start + text.slice(end)).split('=')) : []
}

const POWER = String.raw`(?:\^(?:\d+|\(-?\d+\)))?`
/** 5, 5.2e-3, 5*10^3 and 10^3 */
const NUMBER = String.raw`(?:\d+\.?\d*(?:e-?\d+)?\*)?(?:10${POWER}|\d+\.?\d*(?:e-?\d+)?)`
const SYMBOL = String.raw`[\p{L}°]+[23]?(?![\p{L}\d_(])${POWER}(?!\^)`
const MEASURE = new RegExp(
  String.raw`(?<![\p{L}\d_.^]|\d/)${NUMBER} (${SYMBOL}(?:[*/ ](?:${SYMBOL}|\(\p{L}[^()]*\)))*)`,
  'gu',
)
/** Nobody divides by a letter s, m or K behind a unit, and J*s are joule-seconds. */
const MAY_END = /(?:(?<!J(?=.s))[* ]|\/(?![smK]))(?=\p{L}(?!\p{L}))|$/gu
/** 5 kg, 5 m and 5*10^3 t, but not 2 t, 2 h and 70 g, which may be letters. */
const UNMISTAKABLE = /10\^|\p{L}{2}|°|\/\(?[smK](?!\p{L})|[sm]\^\(-| [smKNJWCAVTΩ](?!\p{L})/u

function endingsOf(number: string, units: string): [unit: string, quantity: Quantity][] {
  const factors = number.split('*').map((factor) => Number(factor.replace(/^10\^\(?(-?\d+)\)?/, '1e$1')))
  const value = factors.reduce((a, b) => a * b)
  const ends = [...units.matchAll(MAY_END)].map(({ index }) => units.slice(0, index)).reverse()
  return ends.flatMap((unit) => {
    if (!UNMISTAKABLE.test(number + unit)) return []
    // Books write J/mol·K and mean that both divide.
    const meant = unit.replace(/\/([^/()]*\*[^/()]*)$/, '/($1)')
    return [...new Set([unit, meant])].flatMap((text) => {
      try {
        const quantity = makeQuantity(value, text)
        return isDimensionless(quantity.dim) ? [] : [[unit, quantity]]
      } catch {
        return []
      }
    })
  })
}
