import { cycleFocus } from '../../shell/overlays.ts'
import { isFullscreen } from '../../shell/ui/fullscreen.ts'
import type { PlayerWindow } from './header.ts'
import type { Playback } from './playback.ts'

/** The keys of a real keyboard: all of them in the big player, in the small one only while it has the focus. */
export function createPlayerKeys(
  panel: HTMLElement,
  playback: Playback,
  { mode, setMode, close }: PlayerWindow,
  skipBy: (seconds: number) => void,
) {
  return function handleKey(event: KeyboardEvent): void {
    const target = event.target instanceof Element ? event.target : document.body
    const isBig = mode() === 'grande'
    if (event.ctrlKey || event.metaKey || event.altKey || !(isBig || panel.contains(target))) return
    const isInList = target.matches('select')
    const actions: Record<string, false | (() => void)> = {
      ' ': !isInList && !target.matches('button') && (() => playback.toggle()),
      PageDown: () => playback.jumpChapter(1),
      PageUp: () => playback.jumpChapter(-1),
      ArrowRight: !isInList && (() => skipBy(5)),
      ArrowLeft: !isInList && (() => skipBy(-5)),
      Escape: !isFullscreen() && (isBig ? close : () => setMode('grande')),
      Tab: isBig && (() => cycleFocus(panel, event.shiftKey ? -1 : 1)),
    }
    const action = actions[event.key]
    if (!action) return
    event.preventDefault()
    action()
  }
}
