import { translate } from '../texts.ts'
import { ElementBuilder as h } from './dom.ts'

let region: HTMLElement | undefined

/** Has a screen reader say the text; the same text twice is read twice. */
export function announceText(text: string): void {
  if (!region?.isConnected) {
    region = h('.sr-only', { role: 'status', 'aria-live': 'polite', 'aria-atomic': 'true' })
    document.body.append(region)
  }
  const live = region
  live.textContent = ''
  setTimeout(() => {
    live.textContent = text
  }, 30)
}

/**
 * Announces what appears below `screen`: elements that carry `data-announce`, and new results of the calculator's
 * history, but not the history that was already there when the screen was opened.
 */
export function watchScreenAnnouncements(screen: HTMLElement): () => void {
  let lastEntry: string | undefined

  function announceAdded(node: Node) {
    if (!(node instanceof Element)) return
    const marked = node.matches('[data-announce]') ? node : node.querySelector('[data-announce]')
    if (marked) return announceText(marked.getAttribute('data-announce') ?? '')
    if (!node.matches('.calc-entry') || node !== node.parentElement?.lastElementChild) return
    const result = node.querySelector('.calc-res')?.getAttribute('title')
    if (!result || node.id === lastEntry) return
    if (lastEntry !== undefined) announceText(translate('shell.result', { text: result }))
    lastEntry = node.id
  }

  const observer = new MutationObserver((changes) => {
    for (const change of changes) change.addedNodes.forEach(announceAdded)
  })
  observer.observe(screen, { childList: true, subtree: true })
  return () => observer.disconnect()
}
