import { ElementBuilder as h } from './dom.ts'

export type ToastKind = 'info' | 'ok' | 'error'

let container: HTMLElement | undefined

/** A short notice that leaves by itself: after 6 s for an error, after 3.5 s otherwise. */
export function toast(text: string, kind: ToastKind = 'info'): void {
  if (!container?.isConnected) {
    container = h('.toasts', { role: 'status', 'aria-live': 'polite' })
    const screen = document.querySelector('.screen') ?? document.body
    screen.append(container)
  }
  // Enter ends an edit and also computes: the same complaint is shown once.
  for (const shown of [...container.children]) if (shown.textContent === text) shown.remove()
  const notice = h('.toast', { dataset: { kind } }, text)
  container.append(notice)
  setTimeout(() => notice.remove(), kind === 'error' ? 6000 : 3500)
}
