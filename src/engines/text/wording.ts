/** "1 fila", "3 filas": for nouns whose plural ends in s. */
export const counted = (count: number, noun: string) => `${count} ${noun}${count === 1 ? '' : 's'}`

export const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

/** What was thrown, as a text. */
export const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))
