/*
 * Works out, on entry to a loop, how many rounds it has and which value its variable takes in
 * each. BlockRunner picks the builder by the kind of loop, keeps the result until the loop ends
 * and asks for one value at a time, so a long range is not laid out in memory. Bad bounds are
 * refused before the first round. So is a range, list or number of times over the step limit,
 * while «para» leaves that limit to the step counter.
 */
import { isDimensionless, sameDimension } from '../../../domain/quantities/dimensions.ts'
import { Quantity } from '../../../domain/quantities/quantity.ts'
import { FiniteSet } from '../../../domain/sets/finite-set.ts'
import { fail, grouped } from '../language/errors.ts'
import { countSteps, isMagnitude } from '../language/operations.ts'
import type { LoopDomain } from '../language/scanning.ts'
import { describeValue, entriesOf, type Value } from '../language/values.ts'

/** The rounds of a counted loop, with the value that its variable takes in each. */
export interface Rounds {
  count: number
  /**
   * k counts from 0 and has to stay below count; a list has nothing beyond it.
   */
  at(k: number): Value
}

/** The rounds of «para»: the end is included. */
export function countingRounds(from: Value, to: Value, step: Value | null): Rounds {
  if (!isMagnitude(from) || !isMagnitude(to)) fail('«desde» y «hasta» tienen que ser números.')
  if (step !== null && !isMagnitude(step)) fail('El paso tiene que ser un número.')
  const given = step === null ? [from, to] : [from, to, step]
  const quantities = given.filter((item) => item instanceof Quantity)
  const first = quantities[0]
  if (first) {
    if (step === null) fail('Con unidades hay que decir el paso (por ejemplo 0.5 s).')
    // A bare 0 goes with any unit, so 0 to 2 s by 0.5 s is accepted, while a bare 1 needs
    // quantities without dimension.
    const fits = (item: number | Quantity) =>
      item instanceof Quantity
        ? sameDimension(item.dim, first.dim, true)
        : item === 0 || isDimensionless(first.dim, true)
    if (!given.every(fits)) fail('«desde», «hasta» y el paso tienen que ser de la misma clase de magnitud.')
  }
  const [a = 0, b = 0, bySI = 1] = given.map((item) => (item instanceof Quantity ? item.si : item))
  // A step of 10 °C is ten degrees, not 283.15 K.
  const by = bySI - ((step instanceof Quantity && step.unit?.offset) || 0)
  if (by === 0) fail('El paso no puede ser 0: el ciclo no avanzaría.')
  if (!Number.isFinite(a) || !Number.isFinite(by)) fail('«desde» y el paso tienen que ser números finitos.')
  const unit = quantities.find((item) => item.unit)?.unit
  // Multiplying from the start keeps rounding errors from adding up. What is left where zero is
  // due is cleared: from -0.3 by 0.1, round 3 gives about 5.6e-17, which becomes 0. The start
  // itself, k = 0, stays as given.
  const place = (k: number) => (Math.abs(a + k * by) < 1e-12 * Math.abs(by) && k ? 0 : a + k * by)
  return { count: countSteps(a, b, by), at: first ? (k) => new Quantity(place(k), first.dim, unit) : place }
}

/** The rounds of «para cada». */
export function walkingRounds(domain: LoopDomain, evaluate: (text: string) => Value, most: number): Rounds {
  if ('a' in domain) {
    const [a, b] = [evaluate(domain.a), evaluate(domain.b)]
    if (a instanceof Quantity || b instanceof Quantity) {
      fail(
        'Un rango de «para cada» cuenta de 1 en 1 y sin unidades: con magnitudes usa «para t desde 0 s hasta 2 s paso 0.5 s».',
      )
    }
    if (typeof a !== 'number' || typeof b !== 'number') fail('Un rango va de un número a otro: «1..10».')
    const rounds = countingRounds(a, b, null)
    if (rounds.count > most) {
      fail(
        `Ese rango tiene ${grouped(rounds.count)} elementos: más de los ${grouped(most)} pasos que se permiten.`,
      )
    }
    return rounds
  }
  // The items are computed once, before the first round, so the body can't change how many there
  // are.
  const items = 'partes' in domain ? domain.partes.map(evaluate) : elementsOf(evaluate(domain.txt))
  if (items.length > most) {
    fail(
      `Ese «para cada» daría ${grouped(items.length)} vueltas: más de las ${grouped(most)} que se permiten.`,
    )
  }
  return { count: items.length, at: (k) => items[k]! }
}

/** The rounds of «repetir … veces». */
export function repeatedRounds(times: Value, most: number): Rounds {
  // Written as a negation so that NaN and the infinities fail too, since their difference is NaN.
  // A tiny rounding error passes: 2.9999999999 runs 3 times.
  if (typeof times !== 'number' || !(Math.abs(times - Math.round(times)) <= 1e-9)) {
    fail(`«repetir … veces» tiene que ser un número entero, sin unidades: ${describeValue(times)} no sirve.`)
  }
  const count = Math.round(times)
  if (count < 0) fail(`No se puede repetir ${grouped(count)} veces: el número de veces es 0 o más.`)
  if (count > most)
    fail(`Repetir ${grouped(count)} veces pasa de los ${grouped(most)} pasos que se permiten.`)
  return { count, at: (k) => k }
}

function elementsOf(value: Value): Value[] {
  if (Array.isArray(value)) return [...entriesOf(value)]
  if (value instanceof FiniteSet) return value.values() as Value[]
  if (typeof value === 'string') return [...value]
  // A lone number or quantity is walked as a list of one.
  if (typeof value !== 'boolean' && typeof value !== 'function') return [value]
  return fail(
    `«para cada» recorre un vector, una matriz, un conjunto ({1, 3, 5}), una lista (2, 3, 5), un rango (1..10) o las letras de un texto; ${describeValue(value)} no lo es.`,
  )
}
