/** A text as searches compare it: without letter case nor accents. */
export const normalizeSearchText = (text: string) => withoutAccents(text.toLowerCase())

export const withoutAccents = (text: string) => text.normalize('NFD').replace(/[\u0300-\u036f]/g, '')
