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

/** Announces what appears below `screen` and carries `data-announce`. */
export function watchScreenAnnouncements(screen: HTMLElement): void {
  function announceAdded(node: Node) {
    if (!(node instanceof Element)) return
    const marked = node.matches('[data-announce]') ? node : node.querySelector('[data-announce]')
    if (marked) announceText(marked.getAttribute('data-announce') ?? '')
  }

  new MutationObserver((changes) => {
    for (const change of changes) change.addedNodes.forEach(announceAdded)
  }).observe(screen, { childList: true, subtree: true })
}
