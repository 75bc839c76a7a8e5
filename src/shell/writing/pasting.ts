import { oversize } from '../../engines/text/line-size.ts'
import { toast } from '../ui/toast.ts'

/**
 * Refuses what is too long or too deep for a line before any app reads it, and says so. Lists, tables and programs are
 * pasted into fields of several lines.
 */
export function refusesPaste(field: unknown, text: string): boolean {
  const refusal = field instanceof HTMLInputElement && oversize(text)
  if (refusal) toast(refusal, 'error')
  return Boolean(refusal)
}

/** Started once, by the shell. */
export function watchPasting(): void {
  const check = (event: ClipboardEvent) => {
    if (!refusesPaste(event.target, event.clipboardData?.getData('text/plain') ?? '')) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  document.addEventListener('paste', check, { capture: true })
}
