import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { iconElement, iconPlay } from '../../shell/ui/icons.ts'
import type { PlayerMode } from './header.ts'
import type { Film, Playback } from './playback.ts'

/** In a narrower picture the frame's own subtitle is too small to read. */
const LEAST_WIDTH_FOR_SUBTITLE = 720
/** A chapter's picture fades in over its first seconds. */
const FADE_IN = 0.35

export const TURN = '⤢ Ver de lado'

/** The picture, with what is said under it and the notes that pass over it. */
export function createScene(film: Film, playback: Playback, onResize: () => void, onTurn: () => void) {
  const canvas = h('canvas', { role: 'img', 'aria-label': 'Animación del video tutorial' })
  const context = canvas.getContext('2d', { alpha: false })!
  const subtitle = h('p.vt-cc', { 'aria-live': 'polite' })
  const notice = passingNote(h('p.vt-aviso', {}, 'Sin voz para esta frase'), 2500)
  const badge = passingNote(h('p.vt-salto'), 700)
  const play = h(
    'button.vt-btn.vt-grande',
    { type: 'button', title: 'Reproducir', 'aria-label': 'Reproducir', onclick: () => playback.play() },
    iconElement(iconPlay, { size: 44 }),
  )
  const turn = h('button.vt-girar', { type: 'button', onclick: onTurn }, TURN)
  const el = h('.vt-escena', {}, canvas, subtitle, notice.el, badge.el, play, turn)

  let size = { width: 0, height: 0, isRoomy: false }
  function measure() {
    const ratio = Math.min(devicePixelRatio, 2)
    size = {
      width: Math.round(canvas.clientWidth * ratio),
      height: Math.round(canvas.clientHeight * ratio),
      // Of the whole scene, which does not change with the answer.
      isRoomy: Math.min(el.clientWidth, (el.clientHeight * 16) / 9) >= LEAST_WIDTH_FOR_SUBTITLE,
    }
  }
  new ResizeObserver(() => {
    measure()
    onResize()
  }).observe(canvas)

  return {
    el,
    play,
    /** Shown only on a phone that is held upright. */
    turn,
    measure,
    notice,

    paint(mode: PlayerMode) {
      const { t, cc } = playback.state
      const { sc, bi, lt } = film.ubicar(t)
      const beat = sc.beats[bi]!
      const isInFrame = mode === 'grande' && size.isRoomy
      const text = cc && !isInFrame ? beat.t : ''
      if (subtitle.textContent !== text) subtitle.textContent = text

      const { width, height } = size
      if (mode === 'barra' || width < 10) return
      if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height })
      // Paused before anything has appeared, it shows what the first beat arrives at.
      const shown = !playback.isPlaying && lt < FADE_IN ? sc.inicio + beat.s + 0.95 * beat.d : t
      film.dibujar(context, shown, width, height, { subtitulos: cc && isInFrame })
    },

    skipBy(seconds: number) {
      playback.seekTo(playback.state.t + seconds)
      badge.el.textContent = seconds < 0 ? `⟲ ${-seconds}` : `${seconds} ⟳`
      badge.el.dataset.lado = seconds < 0 ? 'izq' : 'der'
      badge.show(true)
    },
  }
}

/** A note that leaves by itself, so long after it was last shown. */
function passingNote(el: HTMLElement, milliseconds: number) {
  let timer: ReturnType<typeof setTimeout> | undefined
  function show(isShown: boolean) {
    clearTimeout(timer)
    el.hidden = !isShown
    if (isShown) timer = setTimeout(() => show(false), milliseconds)
  }
  show(false)
  return { el, show }
}
