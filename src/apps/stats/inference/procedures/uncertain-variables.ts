/*
 * Reads a block of text, one uncertain variable to a line, into names with a value v and an
 * uncertainty u. A line is split into name, value and spread; the bracket notation is first
 * rewritten to the ± form, so that one path handles both. The first line that cannot be read stops
 * the whole parse with a StatsError that names the line or the variable.
 */
import { typedNumber } from '../../../../domain/statistics/readers.ts'
import { StatsError } from '../../../../domain/statistics/stats-error.ts'
import type { UncertainVariable } from '../../../../domain/statistics/uncertainty/measurements.ts'
import { degreesInUse } from '../../../../engines/numeric/angle-in-use.ts'
import { withoutBars } from '../../../../engines/tree/plain-line.ts'
import { readNumeral } from '../../../../engines/typed/numerals.ts'

const SAMPLE_LINE = 'L = 1.250 ± 0.002'

/** One variable to a line: `g = 9,81 ± 1 %`, `T := 2.24 +/- 0.02 [s]`, `α = 45°30′ ± 0,5°`, `G = 6,674(15)e-11`. Lines that begin with # or // are remarks. */
export function parseUncertainVariables(text: string): UncertainVariable[] {
  const variables: UncertainVariable[] = []
  for (const line of text.split('\n').map((line) => line.trim())) {
    if (!line || /^(#|\/\/)/.test(line)) continue
    const [, name, rest] = /^(\p{L}[\p{L}\d_₀-₉]*)\s*:?=(.*)$/u.exec(withoutBars(line)) ?? []
    // Without a ± the spread is '0', an exact value. Anything in more means a second ±, as in
    // 9,81(2) ± 0,1, and the line is refused.
    const [value = '', spread = '0', ...more] =
      (rest && spelledOut(rest.replace(/\[[^\]]*\]$/, '')).split(/±|\+\/?-/)) || []
    if (!name || more.length)
      throw new StatsError(`No entiendo la línea «${line}». Escríbela así:  ${SAMPLE_LINE}`)
    const v = numberOrAngle(value)
    if (!Number.isFinite(v)) throw new StatsError(`El valor de «${name}» no es un número${beside(value)}.`)
    const percentage = /^(.*)%\s*$/.exec(spread)?.[1]
    // A percentage is relative to the size of the value: 9,81 ± 1 % gives 0.0981. The absolute
    // value keeps u from turning negative for a negative v.
    const u = percentage === undefined ? numberOrAngle(spread) : (Math.abs(v) * typedNumber(percentage)) / 100
    // Written as a negated range so that NaN, which fails every comparison, is refused too.
    if (!(u >= 0 && u < Infinity))
      throw new StatsError(
        `La incertidumbre de «${name}» debe ser un número positivo (o cero)${beside(spread)}.`,
      )
    if (variables.some((other) => other.name === name)) throw new StatsError(`«${name}» está dos veces.`)
    variables.push({ name, v, u })
  }
  if (!variables.length) throw new StatsError(`Escribe al menos una variable, una por línea:  ${SAMPLE_LINE}`)
  return variables
}

/** What is told of a text such as 0,1 cm³. */
const beside = (text: string) =>
  /\d\s*\p{L}[^±]*$/u.test(text) ? ', sin unidades: la del resultado va en «Unidad»' : ''

/** 9,81(2) is 9,81 ± 0,02: the digits in brackets are the uncertainty of the last ones. */
const spelledOut = (text: string) =>
  text.replace(/^(\s*-?\d+(?:[.,](\d+))?)\((\d+)\)(.*)$/, (_, number, decimals = '', digits, power) => {
    // For 6,674(15)e-11 there are three decimals, so 15 / 1000 gives 0.015, and the text becomes
    // 6,674e-11±0.015e-11. toFixed keeps a tiny spread out of exponent notation, which would clash
    // with the power appended after it.
    const spread = (Number(digits) / 10 ** decimals.length).toFixed(decimals.length)
    return `${number}${power}±${spread}${power}`
  })

/**
 * Value and spread are judged separately: only a text with a degree sign goes through the angle
 * conversion. A numeral that cannot be read becomes NaN, which the caller's checks turn into an
 * error.
 */
const numberOrAngle = (text: string) =>
  /[°º]/.test(text) ? degreesInUse(readNumeral(text, { unit: 'degrees' }) ?? Number.NaN) : typedNumber(text)
