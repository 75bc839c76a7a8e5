/*
 * Builds the chapter navigation once from the film, and afterwards only moves the mark of the
 * current chapter. A click passes the button's position to `onChoose` and marks nothing by itself;
 * the mark moves when the caller runs `showChapter` with an index in that same order.
 */
import { Clapperboard } from 'lucide'
import { formatFilmTime } from '../../shell/panels/tutorial.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { type IconNode, iconElement } from '../../shell/ui/icons.ts'
import { VIDEO_ICONS } from '../kit/icons.ts'
import type { Film } from './playback.ts'

export function createChapterList(film: Film, onChoose: (index: number) => void) {
  const icons: Record<string, IconNode> = VIDEO_ICONS
  const buttons = film
    .capitulos()
    .map(({ n, ch, icono, inicio }, index) =>
      h(
        'button',
        { type: 'button', dataset: { cap: index }, onclick: () => onChoose(index) },
        h('span.vt-n', {}, n),
        iconElement(icons[icono] ?? Clapperboard),
        h('span.vt-ct', {}, ch),
        h('span.vt-d', {}, formatFilmTime(inicio)),
      ),
    )
  const el = h(
    'nav.vt-capitulos',
    { 'aria-label': 'Capítulos' },
    h(
      'h3.vt-capitulos-cab',
      {},
      'Capítulos ',
      h('span', {}, `${buttons.length} · ${formatFilmTime(film.total)}`),
    ),
    h(
      'ol',
      {},
      buttons.map((button) => h('li', {}, button)),
    ),
  )
  // Undefined until the first `showChapter`, so a resize before that scrolls nothing.
  let current: HTMLElement | undefined
  const reveal = () => current?.scrollIntoView({ block: 'nearest' })
  // The list forgets how far it was scrolled whenever it is hidden.
  new ResizeObserver(reveal).observe(el)

  return {
    el,
    showChapter(index: number) {
      // An index outside the list leaves no button marked and nothing to scroll to.
      current = buttons[index]
      for (const button of buttons) button.setAttribute('aria-current', String(button === current))
      reveal()
    },
  }
}
