/** What is multiplied and divided: a sum in brackets is a term's only as a whole, and an exponent with letters none of its factors. */
export function termsOf(line: string): string[] {
  const apart: string[] = []
  const takeOut = (text: string): string => {
    const opened = text.replace(/(\^ *)?[([{]([^()[\]{}]*)[)\]}]/gu, (_, raised = '', inner: string) => {
      if (!/[-+−]/.test(inner) && !(raised && /\p{L}/u.test(inner))) return ` ${inner} `
      apart.push(inner)
      return ' '
    })
    return opened === text ? text : takeOut(opened)
  }
  return [takeOut(line), ...apart].flatMap((text) =>
    text.replace(/Δ\p{L}|\p{L}{4,}/gu, ' ').split(/[-+−=;,¦]|(?:sen|sin|cos|tan|tg|ln|log|exp)/),
  )
}

/** Whether a letter stands in the line by itself. */
export const hasLetter = (line: string, letter: string) =>
  new RegExp(`(?<!\\p{L})${letter}(?![\\p{L}'])`, 'u').test(line)
