/**
 * What this program writes into a plain field: beside 2,5 its 3.125 would become thousands, and 3.1250 doesn't. Where somebody has
 * `typed` 1,234, its 12.25 would make that a thousand: 12.2500 tells nothing of who writes. A formula field has points of its own.
 */
export const withoutDoubt = (text: string, typed = '') =>
  text.replace(
    /\d,\d/.test(typed) && DOUBTFUL.test(typed)
      ? /(?<![\w.])\d+\.(\d+)(?![\d.])/g
      : /(?<![\w.])[1-9]\d{0,2}\.(\d{3})(?![\d.]|e[-+\d])/g,
    (number, decimals: string) => number + '0'.repeat(Math.max(1, 4 - decimals.length)),
  )

/** As `isDoubtful` has it, which would bring the readers of formulas into the first page. */
const DOUBTFUL = /(?<![\d.,])[1-9]\d{0,2}[.,]\d{3}(?![\d.,])/

/**
 * LaTeX that this program puts into a formula field. Its points are set in a way of their own: they say nothing of how the user
 * writes numbers, and 3.125 stays what it is beside 2,5.
 */
export const withOwnPoints = (latex: string) => latex.replace(/(?<=\d)\.(?=\d)/g, OWN_POINT)
export const withPlainPoints = (latex: string) => latex.replaceAll(OWN_POINT, '.')
const OWN_POINT = String.raw`\mathrm{.}`

/** The algebra engine writes Matrix([[1, 2], [3, 4]]), which nobody types, and a vector as the matrix of its row. */
export const withPlainMatrices = (text: string) =>
  text.replace(/\bMatrix\((\[(?:[^()]|\([^()]*\))*\])\)/g, (_, rows: string) =>
    rows.replace(/^\[(\[[^[\]]*\])\]$/, '$1'),
  )
