import { hiddenSides } from './scroll-row.ts'

/** What scrolls sideways by itself, as wide-content.css lists it. */
const FORMULAS =
  '.katex-display, .exact, .math, .tg-disp, .calc-expr, .calc-res, .calc-formula, .lgk-scroll, .scrolls'
const TABLES = '.table-scroll, .sh-grid, .sta-grid'

/**
 * Marks the sides on which a wide table goes on, and how much is to be seen of the column that its edge cuts: the first
 * digits of a number must not pass for all of it. Marks wide formulas too, for browsers whose styles can't tell.
 */
export function markWideContent(): void {
  const canStylesTell = CSS.supports('animation-timeline: scroll()')
  let isDue = false
  function mark() {
    isDue = false
    for (const el of document.querySelectorAll<HTMLElement>(
      canStylesTell ? TABLES : `${FORMULAS}, ${TABLES}`,
    )) {
      const isTable = el.matches(TABLES)
      // The first column of a table stays: nothing is hidden behind the left edge.
      const sides = isTable ? hiddenSides(el).replace(/^left ?/, '') : hiddenSides(el)
      if (sides && el.matches('.table-scroll')) el.style.setProperty('--cut', `${cutColumn(el)}px`)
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

/** What is to be seen of a column that goes on behind the right edge. */
function cutColumn(table: HTMLElement): number {
  const edge = table.getBoundingClientRect().left + table.clientWidth
  const cells = [...(table.querySelector('tr')?.children ?? [])].map((cell) => cell.getBoundingClientRect())
  const cut = cells.find(({ left, right }) => left < edge && right > edge + 1)
  // Of a column of texts the beginning can be read.
  return cut && cut.width < table.clientWidth / 2 ? edge - cut.left : 18
}
