import { attempt } from '../records/storage.ts'
import { STORAGE_PREFIX } from '../records/store.ts'
import { ElementBuilder as h } from './dom.ts'

/**
 * Copies a text of this program and tells whether that worked, also where the page may not use the clipboard directly. Pasted in any
 * of its windows, the text is read as the program has written it, and an answer enters a field as its value, whatever is shown of it.
 */
export async function copyToClipboard(
  text: string,
  { latex: value, plain }: CopiedValue = {},
): Promise<boolean> {
  const isCopied = await write(text)
  if (isCopied) note({ mark: markOf(text), value, plain })
  return isCopied
}

/** An answer with all its digits: for a formula, and for a plain field. */
export interface CopiedValue {
  latex?: string | undefined
  plain?: string | undefined
}

async function write(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return copyBySelection(text)
  }
}

function copyBySelection(text: string): boolean {
  const focused = document.activeElement
  const area = h('textarea', { style: { position: 'fixed', opacity: 0 }, 'aria-hidden': 'true' })
  area.value = text
  document.body.append(area)
  area.select()
  try {
    return document.execCommand('copy')
  } catch {
    return false
  } finally {
    area.remove()
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
  }
}

/**
 * The clipboard forgets who has written its text, and 3.125 may be three thousand there. So this program remembers the last one of its
 * own, for all its windows. A formula that a person has written comes with its `latex`, which marks the numbers that are the program's.
 */
export function noteCopied(text: string, latex?: string): void {
  note({ mark: markOf(text), latex })
}

/** What is on the clipboard now was typed by a person. */
export const forgetCopied = (): void => attempt(() => localStorage.removeItem(KEY), undefined)

/** Whether a pasted text is one that this program has written. */
export function isOwnCopy(text: string): boolean {
  const note = noteOf(text)
  return note !== undefined && note.latex === undefined
}

/** A pasted formula as it stood in its field, with the marks of the program's own numbers; of an answer, its value. */
export function copiedLatex(text: string): string | undefined {
  const note = noteOf(text)
  return note?.latex ?? note?.value
}

/** The value of a pasted answer, for a plain field. */
export const copiedValue = (text: string): string | undefined => noteOf(text)?.plain

interface CopyNote {
  mark: string
  latex?: string | undefined
  value?: string | undefined
  plain?: string | undefined
}

const note = (copy: CopyNote) => attempt(() => localStorage.setItem(KEY, JSON.stringify(copy)), undefined)

function noteOf(text: string): CopyNote | undefined {
  const note = attempt(() => JSON.parse(localStorage.getItem(KEY) || 'null'), null)
  return note && note.mark === markOf(text) ? note : undefined
}

const KEY = `${STORAGE_PREFIX}copied`

/** Tables are long, and systems change the ends of their lines. */
function markOf(text: string): string {
  const line = text.trim().replace(/\s+/g, ' ')
  return `${line.length} ${line.slice(0, 500)} ${line.slice(-500)}`
}
