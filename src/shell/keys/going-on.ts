/** The last answer, as a formula. */
export const ANS = '\\mathrm{ans}'

/** Lets an empty line go on from the last answer, as on any calculator: there, × 2 is written `ans × 2`. */
export function goOnFromAnswer(line: HTMLElement, hasAnswer: () => boolean): void {
  lines.set(line, hasAnswer)
}

export const hasAnswer = (line: HTMLElement): boolean => Boolean(lines.get(line)?.())

const lines = new WeakMap<HTMLElement, () => boolean>()
