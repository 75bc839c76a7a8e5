export type TextField = HTMLInputElement | HTMLTextAreaElement

export function isTextField(element: unknown): element is TextField {
  if (element instanceof HTMLInputElement) return !WITHOUT_TEXT.has(element.type)
  return element instanceof HTMLTextAreaElement
}

/** Fields that tell nothing of their selection, such as those for numbers, are edited at their end. */
export function selectionOf({ selectionStart, selectionEnd, value }: TextField): [number, number] {
  return [selectionStart ?? value.length, selectionEnd ?? value.length]
}

/** Tells the listeners of a field that it was written in (`input`) or that its value now holds (`change`). */
export function fire(field: Element, type: 'input' | 'change'): void {
  field.dispatchEvent(new Event(type, { bubbles: true }))
}

const WITHOUT_TEXT = new Set(['checkbox', 'radio', 'range', 'button', 'submit', 'reset', 'file', 'color'])
