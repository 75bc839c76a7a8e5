type Fields = { readonly [field: string]: unknown }

/**
 * A record that another window has saved, seen from where this one is: with its own tab, selection, view and half-written
 * line. Whoever writes on must not find himself in another cell.
 */
export function fromOwnPlace(own: Fields, saved: Fields, isTop = true): Fields {
  const fields = Object.entries(saved).map(([name, value]) => {
    const here = own[name]
    if (here === undefined) return [name, value]
    // Deeper down, a text of that name may be somebody's variable.
    if (PLACE.test(name) && (isTop || name === 'line' || typeof value !== 'string')) return [name, here]
    return [name, isTop && isFields(value) && isFields(here) ? fromOwnPlace(here, value, false) : value]
  })
  return Object.fromEntries(fields)
}

/** Whether two records differ at most by where somebody is in the app. */
export const differOnlyInPlace = (own: Fields, other: Fields): boolean =>
  JSON.stringify(fromOwnPlace(own, other)) === JSON.stringify(own)

/** Fields of these names tell where in its app somebody is, and what he is writing there. */
const PLACE = /^(?:tab|zone|\w+Tool|sel|cur|cursor|view\d?|active|currentId|line)$/

const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
