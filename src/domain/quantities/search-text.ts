/** A text as searches compare it: without letter case nor accents. */
export const normalizeSearchText = (text: string) => withoutAccents(text.toLowerCase())

/** Whether a text has every word of a search, in any order. Both come from `normalizeSearchText`. */
export const hasWords = (text: string, search: string) =>
  search.split(/\s+/).every((word) => text.includes(word))

export const withoutAccents = (text: string) => text.normalize('NFD').replace(/[\u0300-\u036f]/g, '')
