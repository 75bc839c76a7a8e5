/**
 * An answer as it enters a formula that somebody is writing: whatever stands before or behind it there meets its whole value. So it
 * has brackets, unless it is one number, name, call or group.
 */
export const asOneValue = (text: string): string => (isOnePiece(text) ? text : `(${text})`)

/** The same for LaTeX that has units, or a number in any notation. */
export const latexAsOneValue = (latex: string): string =>
  /^\d+(?:\.\d+)?$/.test(latex) ? latex : `\\left(${latex}\\right)`

const isOnePiece = (text: string) => ONE_PIECE.test(outsideBrackets(text.trim()))

/** What stands outside all brackets, with a sign in the place of each. */
export function outsideBrackets(text: string): string {
  let outside = text
  for (let before = ''; before !== outside; ) {
    before = outside
    outside = outside.replace(/[([{][^()[\]{}]*[)\]}]/g, GROUP)
  }
  return outside
}

/** A bracket with all that it holds. */
export const GROUP = '\ufffc'
/** 1.5e20 is drawn as a product, 1.5·10²⁰, and exp(2) as a power: with ^3 behind it, e² would become e^(2³). */
const ONE_PIECE = new RegExp(`^(?:\\d+(?:\\.\\d+)?|∞|(?!exp${GROUP})(?:\\p{L}[\\p{L}\\w]*)?${GROUP}?)$`, 'u')
