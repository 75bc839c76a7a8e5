/*
 * Spreads the cost of an asset, down to its salvage value, over the periods of its life or over
 * the units it produces. The schedule gets one charging function for the chosen method and calls
 * it with the period number and the current book value, then limits what it asks for. The periods
 * must be charged in ascending order, because each book value depends on the charges before it and
 * the declining balance remembers whether it has switched to a straight line.
 */
import { type DecimalNumber, decimal, ONE, sum, withoutNoise, ZERO } from '../numbers/decimal.ts'

export type Asset = { cost: DecimalNumber; salvage: DecimalNumber } & (
  | { method: 'linea' | 'sda'; life: number }
  /** `fija` is Matheson's rate, the one that ends exactly at the salvage value. */
  | { method: 'saldo'; life: number; rate: DecimalNumber | 'fija'; switchToSL: boolean }
  | { method: 'unidades'; units: readonly DecimalNumber[]; totalUnits?: DecimalNumber }
)

export interface DepreciationRow {
  k: number
  /** Of the depreciable base; in a declining balance, of the book value. */
  rate: DecimalNumber
  dep: DecimalNumber
  accumulated: DecimalNumber
  book: DecimalNumber
  note?: string
}

/** A row for each period, at least one. The book value never falls below the salvage value. */
export function depreciationSchedule(asset: Asset): DepreciationRow[] {
  const { cost, salvage } = asset
  if (salvage.lt(0) || salvage.gt(cost))
    throw new Error('El valor de salvamento debe estar entre 0 y el costo.')
  const charge = chargeOf(asset)
  // What may still be depreciated, that is, the book value less the salvage value. Keeping it at
  // zero or above is what keeps the book value from passing its floor.
  let left = cost.minus(salvage)
  return Array.from({ length: asset.method === 'unidades' ? asset.units.length : asset.life }, (_, at) => {
    const row = charge(at + 1, left.plus(salvage))
    // Residues that are tiny beside the cost are dropped; otherwise a method that ends exactly at
    // the salvage value could get a false note about being limited.
    const rest = withoutNoise(left.minus(row.dep), cost)
    // With cost 1000, salvage 100 and a rate of 0.4, the fifth period starts at 129.6 and asks for
    // 51.84, but only 29.6 is left. The charge takes `left` here, before the next line sets it to
    // zero.
    if (rest.lt(0)) Object.assign(row, { dep: left, note: 'Se limita para no bajar del salvamento.' })
    left = rest.lt(0) ? ZERO : rest
    const book = left.plus(salvage)
    return { k: at + 1, ...row, accumulated: cost.minus(book), book }
  })
}

/**
 * By default the total is the sum of the listed units, which depreciates the asset in full. A
 * smaller total makes the schedule limit the charges: 2 and 2 units of 3, over a base of 900, give
 * 600 and then 300.
 */
export function unitsOfLife({ units, totalUnits = sum(units) }: Extract<Asset, { method: 'unidades' }>) {
  if (!units.length) throw new Error('Faltan las unidades producidas por periodo.')
  if (totalUnits.lte(0)) throw new Error('El total de unidades debe ser positivo.')
  return totalUnits
}

export function decliningRate({ cost, salvage, life, rate }: Extract<Asset, { method: 'saldo' }>) {
  if (rate === 'fija' && salvage.lte(0))
    throw new Error('La tasa fija (Matheson) requiere salvamento positivo.')
  // For 100 left of 1000 after 5 periods this is 1 − 0.1^(1/5), about 0.369. A salvage value equal
  // to the cost gives 0, which the next check refuses.
  const used = rate === 'fija' ? ONE.minus(salvage.div(cost).pow(ONE.div(life))) : rate
  if (used.lte(0) || used.gt(1)) throw new Error('La tasa de saldo decreciente debe estar entre 0 y 100 %.')
  return used
}

/** What the method asks for in period k, with this book value at its start. */
type Charge = (k: number, book: DecimalNumber) => Pick<DepreciationRow, 'rate' | 'dep' | 'note'>

function chargeOf(asset: Asset): Charge {
  const share = (part: DecimalNumber | number, whole: DecimalNumber | number) => ({
    rate: decimal(part).div(whole),
    dep: asset.cost.minus(asset.salvage).times(part).div(whole),
  })
  switch (asset.method) {
    case 'linea':
      return () => share(1, asset.life)
    case 'sda':
      // With a life of 3 the shares are 3/6, 2/6 and 1/6.
      return (k) => share(asset.life - k + 1, (asset.life * (asset.life + 1)) / 2)
    case 'unidades': {
      const total = unitsOfLife(asset)
      return (k) => share(asset.units[k - 1]!, total)
    }
    case 'saldo': {
      const rate = decliningRate(asset)
      let isStraight = false
      return (k, book) => {
        const declining = book.times(rate)
        const straight = book.minus(asset.salvage).div(asset.life - k + 1)
        // The switch comes when spreading the rest evenly charges strictly more: with 216 left, no
        // salvage and two periods to go, 108 beats 86.4. Once made, it holds to the end, and only
        // that first row carries the note.
        const switches =
          asset.switchToSL && !isStraight && withoutNoise(straight.minus(declining), asset.cost).gt(0)
        isStraight ||= switches
        if (!isStraight) return { rate, dep: declining }
        const note = switches ? 'Cambio a línea recta: deprecia más que el saldo decreciente.' : undefined
        return { rate: book.isZero() ? ZERO : straight.div(book), dep: straight, note }
      }
    }
  }
}
