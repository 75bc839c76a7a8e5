/** "1 paso", "12.345 pasos". */
export const counted = (count: number, one: string, many = `${one}s`): string =>
  `${count.toLocaleString('es-ES')} ${count === 1 ? one : many}`

/** At most `most` signs long, the ellipsis included. */
export const shortened = (text: string, most: number): string =>
  text.length > most ? `${text.slice(0, most - 1).trimEnd()}…` : text

/** As it is written by hand: with ≤ for <=. Quoted texts stay. */
export const withSigns = (text: string): string =>
  text.trim().replace(/"[^"]*"|[=<>!]=/g, (found) => SIGNS[found] ?? found)

const SIGNS: Partial<Record<string, string>> = { '==': '=', '<=': '≤', '>=': '≥', '!=': '≠' }
