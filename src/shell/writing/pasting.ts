import { oversize } from '../../engines/text/line-size.ts'
import { insertAtCaret } from '../ui/text-field.ts'
import { toast } from '../ui/toast.ts'

/** Numbers that were copied from a table, as a line takes them: 1, 2; 3, 4. Any other text stays. */
export function inOneLine(text: string): string {
  const rows = text
    .trim()
    .split(/\r?\n/)
    .map((row) => row.split('\t').map((cell) => cell.trim()))
  return rows.flat().every((cell) => NUMBER.test(cell)) ? rows.map((row) => row.join(', ')).join('; ') : text
}

const NUMBER = /^[-−+]?\d[\d.,/' ]* ?\p{L}{0,3}$/u

/**
 * Refuses what is too long or too deep for a line before any app reads it, and says so. Lists, tables and programs are
 * pasted into fields of several lines. Started once, by the shell.
 */
export function watchPasting(): void {
  const check = (event: ClipboardEvent) => {
    const text = event.clipboardData?.getData('text/plain') ?? ''
    const refusal = event.target instanceof HTMLInputElement && oversize(text)
    if (!refusal) return
    toast(refusal, 'error')
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  document.addEventListener('paste', check, { capture: true })
  // Last of all: cells take a table as it is.
  window.addEventListener('paste', (event) => {
    const field = event.target
    const text = event.clipboardData?.getData('text/plain') ?? ''
    if (event.defaultPrevented || !(field instanceof HTMLInputElement) || inOneLine(text) === text) return
    event.preventDefault()
    insertAtCaret(field, inOneLine(text))
  })
}
