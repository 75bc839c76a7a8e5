import { AIRY_ZERO } from '../../../../domain/physics/diffraction/factors.ts'
import { isMissingOrder, principalMaxima } from '../../../../domain/physics/diffraction/orders.ts'
import {
  type DiffractionSetup,
  hasSlits,
  isRound,
  openingOf,
  placeOfSine,
  sourceLines,
} from '../../../../domain/physics/diffraction/setup.ts'

/** The sine that sets the scale of a pattern: its first minimum, or behind several slits its first order. */
export const firstSine = (setup: DiffractionSetup, nm: number): number =>
  ((isRound(setup) ? AIRY_ZERO : 1) * nm) / (1000 * (hasSlits(setup) ? setup.d : openingOf(setup)))

/** The minima ±1 … ±count of an opening of this width, those that exist; the lowest orders first. */
export function minimaOf(setup: DiffractionSetup, nm: number, width: number, count: number) {
  return Array.from({ length: count }, (_, k) => [k + 1, -k - 1])
    .flat()
    .map((m) => ({ m, x: placeOfSine(setup, (m * nm) / (1000 * width)) }))
    .filter(({ x }) => Number.isFinite(x))
}

/** The first line's orders in view, up to the second zero of the envelope. None when they would stand too close to tell. */
export function markedOrders(setup: DiffractionSetup, view: { xmin: number; xmax: number; width: number }) {
  const highest = Math.floor((2 * setup.d) / setup.a + 1e-9)
  const orders = principalMaxima(setup, sourceLines(setup)[0]!.nm, view.xmin, view.xmax, highest)
  if (orders.length > view.width / 6) return []
  return orders
    .map((order) => ({ ...order, isMissing: isMissingOrder(setup, order.m) }))
    .sort(
      (one, other) => Number(other.isMissing) - Number(one.isMissing) || Math.abs(one.m) - Math.abs(other.m),
    )
}
