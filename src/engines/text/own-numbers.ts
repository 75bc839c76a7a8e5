/**
 * What this program writes into a plain field: beside 2,5 its 3.125 would become thousands, and 3.1250 doesn't. A formula field has
 * points of its own.
 */
export const withoutDoubt = (text: string) =>
  text.replace(/(?<![\w.])[1-9]\d{0,2}\.\d{3}(?![\d.]|e[-+\d])/g, '$&0')

/**
 * LaTeX that this program puts into a formula field. Its points are set in a way of their own: they say nothing of how the user
 * writes numbers, and 3.125 stays what it is beside 2,5.
 */
export const withOwnPoints = (latex: string) => latex.replace(/(?<=\d)\.(?=\d)/g, OWN_POINT)
export const withPlainPoints = (latex: string) => latex.replaceAll(OWN_POINT, '.')
const OWN_POINT = String.raw`\mathrm{.}`
