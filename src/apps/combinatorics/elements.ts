/** What the cases of a count can be made of. */

export const ELEMENT_CATEGORIES = {
  none: ['Sin elementos (1, 2, 3…)', ''],
  numbers: ['Números', '1 2 3 4 5 6 7 8 9 10 11 12 13 14 15'],
  letters: ['Letras', 'ABCDEFGHIJKLMNO'],
  faces: ['😀 Caras', '😀😃😄😁😆😅😂🤣😊😇🙂🙃😉😌😍🥰😘😗😙😚'],
  animals: ['🐶 Animales', '🐶🐱🐭🐰🦊🐻🐼🐯🦁🐮🐷🐸🐵🐔🐧🐦🦆🦅🦉🦇'],
  food: ['🍎 Comida', '🍎🍊🍋🍌🍉🍇🍓🍒🍑🍍🥝🍅🍆🥑🥦🌽🥕🌶️🍔🍕'],
  sports: ['⚽ Deportes', '⚽🏀🏈⚾🎾🏐🏉🎱🏓🏸🏒⛳🥊🥋🛹🏹🎯🎳🏆🥇'],
  custom: ['Personalizado', ''],
} as const
export type Category = keyof typeof ELEMENT_CATEGORIES

export const CATEGORIES = Object.keys(ELEMENT_CATEGORIES) as Category[]

export const itemsOf = ({ category, custom }: { category: Category; custom: string }) =>
  parseCustomElements(category === 'custom' ? custom : ELEMENT_CATEGORIES[category][1])

/** Parted by commas, or else by blanks, or else one sign each. At most 40 different ones. */
export function parseCustomElements(typed: string): string[] {
  const text = typed.trim()
  const separator = [/[,;]/, /\s+/].find((pattern) => pattern.test(text))
  const pieces = separator
    ? text.split(separator)
    : [...new Intl.Segmenter('es').segment(text)].map(({ segment }) => segment)
  return [...new Set(pieces.map((piece) => piece.trim()).filter(Boolean))].slice(0, 40)
}
