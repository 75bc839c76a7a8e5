const examples = new Set<string>()

/**
 * Tells of a text of several lines that an app brings as its example. Until it is changed it is replaced by what is typed,
 * as any old value is; a list of one's own is added to.
 */
export function noteExample(text: string): void {
  if (text.includes('\n')) examples.add(text)
}

export const isExample = (text: string): boolean => examples.has(text)
