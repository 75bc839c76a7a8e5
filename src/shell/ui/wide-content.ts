import { hiddenSides } from './scroll-row.ts'

/** What scrolls sideways by itself, as wide-content.css lists it. */
const FORMULAS =
  '.katex-display, .exact, .math, .tg-disp, .calc-expr, .calc-res, .calc-formula, .lgk-scroll, .scrolls'
const TABLES = '.table-scroll, .sh-grid, .sta-grid'

/** Marks the sides on which a wide formula or table goes on, for browsers whose styles can't tell. */
export function markWideContent(): void {
  let isDue = false
  function mark() {
    isDue = false
    for (const el of document.querySelectorAll<HTMLElement>(`${FORMULAS}, ${TABLES}`)) {
      // The first column of a table stays: nothing is hidden behind the left edge.
      const sides = el.matches(TABLES) ? hiddenSides(el).replace(/^left ?/, '') : hiddenSides(el)
      if (sides !== (el.dataset.beyond ?? '')) el.dataset.beyond = sides
    }
  }
  const soon = () => {
    if (!isDue) setTimeout(mark, 150)
    isDue = true
  }
  new MutationObserver(soon).observe(document.body, { childList: true, subtree: true })
  addEventListener('scroll', soon, { capture: true, passive: true })
  addEventListener('resize', soon)
}
