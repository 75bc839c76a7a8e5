import { ElementBuilder as h } from '../ui/dom.ts'

/**
 * Some phones enlarge every text of a page by a factor of their own, and the legends would no longer fit on the keys.
 * This measures that factor and keeps what has to fit (`--tz-comp`) at most a tenth larger than it was drawn.
 */
export function watchTextZoom(dock: HTMLElement): void {
  // With a line height of its own, the letter would measure the font instead of the zoom.
  const style = {
    position: 'fixed',
    top: 0,
    visibility: 'hidden',
    font: '100px/1 sans-serif',
    pointerEvents: 'none',
  }
  const probe = h('span', { 'aria-hidden': 'true', style }, 'M')
  dock.append(probe)
  let shown = 0

  function show(ratio: number) {
    if (ratio === shown) return
    shown = ratio
    document.documentElement.style.setProperty('--tz-comp', String(textZoomCompensation(ratio)))
  }
  function measure() {
    const height = probe.getBoundingClientRect().height
    if (height) show(height / 100)
  }
  // Most devices have no such zoom; supposing so saves them from laying out the page twice at the start.
  show(1)
  new ResizeObserver(measure).observe(probe)
  addEventListener('resize', measure)
  document.addEventListener('visibilitychange', () => document.visibilityState === 'visible' && measure())
}

/** What to multiply a font size by under the text zoom `ratio`. */
function textZoomCompensation(ratio: number): number {
  if (!Number.isFinite(ratio) || ratio <= 0) return 1
  return Math.round((Math.min(Math.max(ratio, 1), 1.1) / ratio) * 1000) / 1000
}
