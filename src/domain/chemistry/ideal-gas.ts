/*
 * Solves the ideal gas law for whichever variable is left null and returns the value with the
 * written steps that lead to it. The known values are converted to SI and checked before any
 * formula runs, then one branch per unknown computes in SI. Each branch ends in the shared
 * `answer`, which gives the result in the chosen unit. Results that overflow or vanish are refused
 * with an error.
 */
import { findConstant } from '../quantities/constants.ts'
import { parseUnit } from '../quantities/units/unit.ts'
import { exceeds, formatSignificant, inRange } from './numbers.ts'

export const PRESSURE_UNITS = ['atm', 'Pa', 'kPa', 'bar', 'mmHg', 'psi'] as const
export const VOLUME_UNITS = ['L', 'mL', 'm³', 'cm³'] as const
export const TEMPERATURE_UNITS = ['K', '°C'] as const

type Variable = 'P' | 'V' | 'n' | 'T'

export interface GasState extends Record<Variable, number | null> {
  uP?: (typeof PRESSURE_UNITS)[number]
  uV?: (typeof VOLUME_UNITS)[number]
  uT?: (typeof TEMPERATURE_UNITS)[number]
}

const GAS_CONSTANT = findConstant('R')!.value
const R = formatSignificant(GAS_CONSTANT, 10)
const ZERO_CELSIUS = 273.15

/**
 * Besides the messages, its keys give the list of variables and the order of the checks: with both
 * T and P wrong, the error is about T.
 */
const NOT_POSITIVE = {
  T: 'La temperatura absoluta tiene que ser mayor que 0 K.',
  P: 'La presión tiene que ser positiva.',
  V: 'El volumen tiene que ser positivo.',
  n: 'La cantidad n tiene que ser positiva.',
}

/** Solves PV = nRT for the one that is null, in the unit chosen for it. */
export function idealGas({ uP = 'atm', uV = 'L', uT = 'K', ...given }: GasState) {
  const variables = Object.keys(NOT_POSITIVE) as Variable[]
  const [incognita, another] = variables.filter((key) => given[key] === null)
  // `another` is set when two or more are null, and `incognita` is missing when none is.
  if (!incognita || another) throw new Error('Deja en blanco exactamente una de las cuatro: P, V, n o T.')
  const [pascals, cubicMetres] = [parseUnit(uP).factor, parseUnit(uV).factor]
  const offset = uT === '°C' ? ZERO_CELSIUS : 0
  // The unknown's null counts as 0 in this arithmetic, so its entry here means nothing and the
  // check below skips it.
  const si = { P: given.P! * pascals, V: given.V! * cubicMetres, n: given.n!, T: given.T! + offset }
  // Written as !(x > 0) so that NaN is refused too. Temperature is tested in kelvin, so -10 °C
  // passes.
  const wrong = variables.find((key) => key !== incognita && !(si[key] > 0))
  if (wrong) throw new Error(NOT_POSITIVE[wrong])

  const { P, V, n, T } = si
  const pasos = [`R = ${R} J/(mol·K) = 0.082057 L·atm/(mol·K)`]
  if (offset && incognita !== 'T') pasos.push(`T = ${f(given.T)} °C + 273.15 = ${f(T)} K`)
  /** The step ends in SI units, and goes on to the chosen ones when they are others. */
  const answer = (valor: number, unidad: string, step: string) => {
    // A step that already ends in the chosen unit, as with Pa or m³, is not given the same result
    // twice.
    pasos.push(step.endsWith(` ${unidad}`) ? step : `${step} = ${formatSignificant(valor)} ${unidad}`)
    return { incognita, valor, unidad, pasos }
  }

  if (incognita === 'P') {
    const found = (n * GAS_CONSTANT * T) / V
    return answer(
      inRange(found / pascals),
      uP,
      `P = nRT / V = ${f(n)} × ${R} × ${f(T)} ÷ ${f(V)} m³ = ${f(found)} Pa`,
    )
  }
  if (incognita === 'V') {
    const found = (n * GAS_CONSTANT * T) / P
    return answer(
      inRange(found / cubicMetres),
      uV,
      `V = nRT / P = ${f(n)} × ${R} × ${f(T)} ÷ ${f(P)} Pa = ${f(found)} m³`,
    )
  }
  if (incognita === 'n') {
    const found = inRange((P * V) / (GAS_CONSTANT * T))
    return answer(
      found,
      'mol',
      `n = PV / RT = ${f(P)} Pa × ${f(V)} m³ ÷ (${R} × ${f(T)}) = ${formatSignificant(found)} mol`,
    )
  }
  // The range is checked in kelvin, before the shift, because a result in °C may rightly be zero
  // or negative.
  const found = inRange((P * V) / (n * GAS_CONSTANT))
  // Within rounding of 273.15 K the answer in °C is exactly 0, not the tiny remainder of the
  // subtraction. In kelvin the offset is 0 and the value passes unchanged.
  const shifted = exceeds(found, offset) || exceeds(offset, found) ? found - offset : 0
  return answer(shifted, uT, `T = PV / nR = ${f(P)} × ${f(V)} ÷ (${f(n)} × ${R}) = ${f(found)} K`)
}

/** Six digits: an atmosphere has as many in pascals. */
const f = (x: number | null) => formatSignificant(x, 6)
