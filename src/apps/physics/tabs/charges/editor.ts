import type { PointCharge } from '../../../../domain/physics/electricity/electrostatics.ts'
import type { Lab } from '../../kit/lab.ts'
import { COULOMBS, type FIELDS, type Item, MOST_CHARGES } from './settings.ts'

export type ChargesLab = Lab<typeof FIELDS>
export type Editor = ReturnType<typeof createEditor>

/** The changes that the plane, the list, the keys and the menu make to the charges. Each ends in `changed`. */
export function createEditor(lab: ChargesLab, changed: () => void, refuse: (message: string) => void) {
  const { settings } = lab
  const selected = (): Item | undefined =>
    settings.sel === 'test' ? settings.test : settings.list.find(({ id }) => id === settings.sel)
  const idOf = (item?: Item) => (!item ? null : 'id' in item ? item.id : 'test')

  function replace(list: typeof settings.list, selection?: Item) {
    lab.assign({ list, sel: idOf(selection) })
    changed()
  }
  function add(sign: number, x: number, y: number) {
    const { list, addQ, unit } = settings
    if (list.length >= MOST_CHARGES) return refuse(`Caben como mucho ${MOST_CHARGES} cargas.`)
    const charge = { id: 1 + Math.max(0, ...list.map(({ id }) => id)), q: sign * addQ * COULOMBS[unit], x, y }
    replace([...list, charge], charge)
  }
  return {
    selected,
    add,
    select(item?: Item) {
      if (item !== selected()) lab.assign({ sel: idOf(item) })
    },
    edit(item: Item, changes: Partial<PointCharge>) {
      Object.assign(item, changes)
      replace(settings.list, item)
    },
    remove: (item?: Item) =>
      replace(
        settings.list.filter((other) => other !== item),
        selected() === item ? undefined : selected(),
      ),
    place: (charges: readonly PointCharge[]) =>
      replace(
        charges.map(({ q, x, y }, at) => ({ id: at + 1, q, x: tidy(x, charges), y: tidy(y, charges) })),
      ),
    /** Next to the test charge, at the first spot that is free. */
    addNearby() {
      const { list, test } = settings
      const spots = Array.from({ length: MOST_CHARGES + 1 }, (_, at) => ({
        x: Math.round(test.x) + 1 + (at % 5),
        y: Math.round(test.y) + 1 - Math.floor(at / 5),
      }))
      const free = spots.find((spot) => list.every(({ x, y }) => Math.hypot(x - spot.x, y - spot.y) >= 0.5))!
      add(1, free.x, free.y)
    },
  }
}

/** A cosine that should be 0 is 0; what is small only because the whole figure is small stays. */
function tidy(coordinate: number, figure: readonly PointCharge[]) {
  const size = Math.max(...figure.map(({ x, y }) => Math.hypot(x, y)))
  return Math.abs(coordinate) < 1e-12 * size ? 0 : coordinate
}
