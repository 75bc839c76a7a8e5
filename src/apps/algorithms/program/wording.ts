/** "1 paso", "12.345 pasos". */
export const counted = (count: number, one: string, many = `${one}s`): string =>
  `${count.toLocaleString('es-ES')} ${count === 1 ? one : many}`

export const shortened = (text: string, most: number): string =>
  text.length > most ? `${text.slice(0, most - 1).trimEnd()}…` : text

/** As it is written by hand: with ≤, and without the brackets around each side of (1)/(2). Quoted texts stay. */
export const withSigns = (text: string): string =>
  text.trim().replace(PLAINER, (found, top, bottom) => top ?? bottom ?? SIGNS[found] ?? found)

const PLAINER = /"[^"]*"|[=<>!]=|(?<=\()\((\w+)\)(?=\/)|(?<=\/)\((\w+)\)(?=\))/g
const SIGNS: Partial<Record<string, string>> = { '==': '=', '<=': '≤', '>=': '≥', '!=': '≠' }
