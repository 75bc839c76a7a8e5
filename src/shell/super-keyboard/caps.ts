import { ElementBuilder as h } from '../ui/dom.ts'
import { loadTypesetter, renderLatex } from '../ui/latex.ts'
import { SUPER_KEYS_BY_ID, type SuperKeyboardKey } from './keys.ts'

/** No template makes its row of keys higher than this. */
const MOST_HEIGHT_PX = 64
const SLICE_MS = 12

/** The buttons of the super keyboard. Their formulas are drawn by `typeset`, once they are on the screen. */
export function createKeyCaps(isFavorite: (id: string) => boolean) {
  /** Searches show the same keys again and again. */
  const drawn = new Map<string, Node>()

  function button(key: SuperKeyboardKey, { named = false } = {}) {
    const { id, name, wide } = key
    const element = h(
      'button.kp-key',
      {
        type: 'button',
        'aria-label': name,
        title: name,
        dataset: { id, ...(/^\d$/.test(key.latex) && { kind: 'num' }) },
      },
      h('span.kp-cap', {}),
      named && h('span.skb-name', {}, name),
    )
    element.classList.toggle('wide', Boolean(wide) && !named)
    element.classList.toggle('is-favorite', isFavorite(id))
    return element
  }

  /** Draws what is still empty, in slices that leave the page free to answer. */
  async function typeset(page: HTMLElement) {
    const empty = [...page.querySelectorAll<HTMLElement>('.kp-cap:empty')]
    if (!empty.length) return
    await loadTypesetter().catch(() => {})
    let slice: HTMLElement[] = []
    let began = performance.now()
    for (const cap of empty) {
      // Another page has taken its place.
      if (!cap.isConnected) return
      draw(cap)
      slice.push(cap)
      if (performance.now() - began < SLICE_MS) continue
      shrinkToFit(slice)
      slice = []
      await new Promise(requestAnimationFrame)
      began = performance.now()
    }
    shrinkToFit(slice)
    // The first formulas of a kind are measured before their typeface has arrived.
    if (document.fonts.status === 'loading') document.fonts.ready.then(() => shrinkToFit(empty))
  }

  function draw(cap: HTMLElement) {
    const id = cap.parentElement?.dataset.id ?? ''
    const known = drawn.get(id)
    if (known) return cap.append(known.cloneNode(true))
    renderLatex(cap, capLatex(SUPER_KEYS_BY_ID.get(id)?.latex ?? ''))
    if (cap.firstElementChild) drawn.set(id, cap.firstElementChild.cloneNode(true))
  }

  function showFavorite(root: HTMLElement, id: string, on: boolean) {
    for (const element of root.querySelectorAll(`.kp-key[data-id="${CSS.escape(id)}"]`)) {
      element.classList.toggle('is-favorite', on)
    }
  }

  return { button, typeset, showFavorite }
}

/** A template as its key shows it: gaps as little squares, functions by their name alone. */
function capLatex(latex: string): string {
  return latex
    .replace(/^(\\[a-z]+|\\operatorname\{[A-Za-z]+\})\\left\((#\?,?|#0)+\\right\)$/, '$1')
    .replace(/#[0?@]/g, '{\\square}')
}

/** Large templates are drawn smaller. All are measured first, so that the page is laid out once. */
function shrinkToFit(caps: HTMLElement[]) {
  for (const cap of caps) cap.style.fontSize = ''
  const scales = caps.map((cap) => {
    const name = cap.nextElementSibling?.getBoundingClientRect()
    const room = cap.parentElement!.getBoundingClientRect()
    const { width, height } = (cap.firstElementChild ?? cap).getBoundingClientRect()
    return Math.min((room.width - (name ? name.width + 16 : 14)) / width, (MOST_HEIGHT_PX - 10) / height)
  })
  caps.forEach((cap, i) => {
    if (scales[i]! < 1) cap.style.fontSize = `${scales[i]}em`
  })
}
