import { type Dialect, readLine } from './grammar.ts'
import { writeText } from './write-text.ts'

/**
 * A typed text with one spelling for everything that has several, for the grammars of apps: decimal points, commas between items
 * only, one name for each function, brackets for every argument, a sign for every product. `log` of one argument is `log10`,
 * so any reader may take the text. Throws the sentence to show for what has two readings.
 */
export const canonicalText = (text: string, dialect?: Dialect): string => writeText(readLine(text, dialect))
