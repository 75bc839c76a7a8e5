import { isTextField, rewrite, type TextField } from '../ui/text-field.ts'
import { findControl, type Rewritten, rewritten } from '../undo/written.ts'
import { attempt } from './storage.ts'

/** Kept for the tab alone: a text that no record holds, since its app has refused it as it stood. */
const HALF_WRITTEN_KEY = 'tavelo-half-written'

/** To be called when the page goes, and the app has heard that the field was left. */
export function keepHalfWritten(field: TextField): void {
  const root = field.closest<HTMLElement>('.app-host')
  if (!root || !field.value || !field.matches('[aria-invalid=true], [data-edited]')) return
  const [text] = rewritten(field, root, { was: '', is: field.value, behind: 0 })
  const kept = JSON.stringify({ app: root.dataset.app, ...text })
  if (text) attempt(() => sessionStorage.setItem(HALF_WRITTEN_KEY, kept), undefined)
}

export const dropHalfWritten = () => attempt(() => sessionStorage.removeItem(HALF_WRITTEN_KEY), undefined)

/** Writes it again, once its app is there. */
export function goOnWriting(app: string, root: ParentNode): void {
  const text = attempt(() => sessionStorage.getItem(HALF_WRITTEN_KEY), null)
  const written: (Rewritten & { app: string }) | null = JSON.parse(text ?? 'null')
  if (written?.app !== app) return
  dropHalfWritten()
  const field = findControl(root, written)
  if (!isTextField(field) || field.value === written.is) return
  field.focus({ preventScroll: true })
  rewrite(field, written.is)
}
