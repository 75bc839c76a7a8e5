/** Below this share of its size a formula is no longer read at a glance: it scrolls instead. */
const SMALLEST = 0.72

let resized: ResizeObserver | undefined
const fitted = new WeakMap<Element, number>()

/** Keeps a typeset formula on the screen: one that is a little too wide for its place is written smaller. */
export function keepFitted(element: HTMLElement): void {
  const place = element.querySelector(':scope > .katex-display') ?? element
  resized ??= new ResizeObserver((entries) => resize(entries.map(({ target }) => target as HTMLElement)))
  fitted.delete(place)
  resized.unobserve(place)
  resized.observe(place)
}

function resize(all: HTMLElement[]) {
  const places = all.filter((place) => place.clientWidth && fitted.get(place) !== place.clientWidth)
  for (const place of places) place.style.fontSize = ''
  const shares = places.map((place) => place.clientWidth / place.scrollWidth)
  for (const [i, place] of places.entries()) {
    fitted.set(place, place.clientWidth)
    const share = shares[i]!
    if (share >= 1 || share < SMALLEST) continue
    // Its height changes with it, which is no news.
    resized!.unobserve(place)
    place.style.fontSize = `${share * Number.parseFloat(getComputedStyle(place).fontSize)}px`
    requestAnimationFrame(() => resized!.observe(place))
  }
}
