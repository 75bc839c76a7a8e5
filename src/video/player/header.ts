import { ChevronDown, ChevronUp, Clapperboard, ListVideo, Minimize2 } from 'lucide'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { iconClose, iconElement, iconExpand, iconPause, iconPlay } from '../../shell/ui/icons.ts'
import { playerButton } from './buttons.ts'
import type { Playback } from './playback.ts'

/** A modal window; a small one in a corner, over a calculator that stays usable; or a bar without the picture. */
export type PlayerMode = 'grande' | 'mini' | 'barra'

export interface PlayerWindow {
  mode(): PlayerMode
  setMode(mode: PlayerMode): void
  close(): void
}

const MINIMISE = 'Minimizar: el video sigue en una esquina mientras usa la calculadora'
const COLLAPSE = 'Contraer a una barra (la narración sigue)'

/** The player's title, the chapter's name and the buttons of the window. */
export function createHeader(playback: Playback, { mode, setMode, close }: PlayerWindow) {
  const toggleSize = () => setMode(mode() === 'grande' ? 'mini' : 'grande')
  const chapter = h('p.vt-capitulo')
  const play = playerButton('vt-barra-play', iconPlay, 'Reproducir o pausar', () => playback.toggle())
  const list = playerButton('vt-ver-caps', ListVideo, 'Mostrar u ocultar los capítulos', () =>
    playback.choose({ caps: !playback.state.caps }),
  )
  const collapse = playerButton('vt-colapsar', ChevronDown, COLLAPSE, () =>
    setMode(mode() === 'barra' ? 'mini' : 'barra'),
  )
  const size = playerButton('vt-min', Minimize2, MINIMISE, toggleSize)
  const el = h(
    'header.vt-cab',
    { ondblclick: (event: MouseEvent) => isOnButton(event) || toggleSize() },
    h('span.vt-logo', {}, iconElement(Clapperboard)),
    h('.vt-titulos', {}, h('h2', { id: 'vt-titulo' }, 'Video tutorial · Tavelo CAS'), chapter),
    [play, list, collapse, size, playerButton('vt-cerrar', iconClose, 'Cerrar el video (Esc)', close)].map(
      (button) => button.el,
    ),
  )

  return {
    el,
    showChapter(index: number, title: string) {
      chapter.textContent = `${index + 1}. ${title}`
    },
    showChoices() {
      play.show(playback.isPlaying ? iconPause : iconPlay)
      list.press(playback.state.caps)
      if (mode() === 'barra') collapse.show(ChevronUp, 'Mostrar el video')
      else collapse.show(ChevronDown)
      if (mode() === 'grande') size.show(Minimize2)
      else size.show(iconExpand, 'Ampliar el video')
    },
  }
}

/** By the event's path: the icon that was pressed may have been replaced since. */
export function isOnButton(event: Event): boolean {
  return event.composedPath().some((target) => target instanceof HTMLButtonElement)
}
