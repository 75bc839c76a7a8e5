/** At most `most` signs long, the ellipsis included. */
export const shortened = (text: string, most: number): string =>
  text.length > most ? `${text.slice(0, most - 1).trimEnd()}…` : text

/** As it is written by hand: with ≤ for <=. Quoted texts stay. */
export const withSigns = (text: string): string =>
  text.trim().replace(/"[^"]*"|[=<>!]=/g, (found) => SIGNS[found] ?? found)

const SIGNS: Partial<Record<string, string>> = { '==': '=', '<=': '≤', '>=': '≥', '!=': '≠' }
