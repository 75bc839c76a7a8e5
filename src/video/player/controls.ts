/*
 * Builds the bar with the buttons, the clock, the speeds and the timeline. What the viewer presses
 * or drags goes to `playback`, and the buttons, clock and fill do not change on their own: the
 * caller runs `showChoices` after a choice and `showTime` as the film advances, and both read the
 * playback's state again.
 */
import { Captions, Volume2, VolumeX } from 'lucide'
import { formatFilmTime } from '../../shell/panels/tutorial.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { iconExpand, iconPause, iconPlay, iconSkipBack, iconSkipForward } from '../../shell/ui/icons.ts'
import { playerButton } from './buttons.ts'
import type { Film, Playback } from './playback.ts'
import { SPEEDS } from './saved-state.ts'

const PLAY = 'Reproducir / pausar (espacio)'

/** The bar under the picture. */
export function createControls(film: Film, playback: Playback, toggleFullscreen: () => void) {
  // Taken once, so the playback has to change this object in place; with a replaced one the bar
  // would go on showing the old values.
  const { state } = playback
  const play = playerButton('vt-play', iconPlay, PLAY, () => playback.toggle())
  const clock = h('span.vt-tiempo', {}, '0:00 / 0:00')
  const slider = createSlider(film, playback)
  // The handler reads `speed` only on a change, when the constant is already set. A speed of 1.5
  // would be written 1,5×, while its value keeps the point that `Number` needs.
  const speed: HTMLSelectElement = h(
    'select.vt-vel',
    { 'aria-label': 'Velocidad', onchange: () => playback.choose({ vel: Number(speed.value) }) },
    SPEEDS.map((value) =>
      h('option', { value, selected: value === state.vel }, `${String(value).replace('.', ',')}×`),
    ),
  )
  const voice = playerButton('vt-voz', Volume2, 'Narración por voz', () =>
    playback.choose({ voz: !state.voz }),
  )
  const subtitles = playerButton('vt-subt', Captions, 'Subtítulos', () => playback.choose({ cc: !state.cc }))
  const el = h(
    '.vt-ctrl',
    {},
    playerButton('vt-ant', iconSkipBack, 'Capítulo anterior (RePág)', () => playback.jumpChapter(-1)).el,
    play.el,
    playerButton('vt-sig', iconSkipForward, 'Capítulo siguiente (AvPág)', () => playback.jumpChapter(1)).el,
    clock,
    slider.el,
    speed,
    voice.el,
    subtitles.el,
    playerButton('vt-full', iconExpand, 'Pantalla completa', toggleFullscreen).el,
  )

  return {
    el,
    showChoices() {
      // The title names both actions, the accessible label only the one that a press would do now.
      if (playback.isPlaying) play.show(iconPause, PLAY, 'Pausar')
      else play.show(iconPlay, PLAY, 'Reproducir')
      voice.show(state.voz ? Volume2 : VolumeX)
      voice.press(state.voz)
      subtitles.press(state.cc)
    },
    /** Changes the page about once a second, in which the fill grows by less than a pixel. */
    showTime() {
      const [time, length] = [formatFilmTime(state.t), formatFilmTime(film.total)]
      const text = `${time} / ${length}`
      // The written text serves as the memory of what was last shown; while it stays equal, the
      // slider is left alone too.
      if (clock.textContent === text) return
      clock.textContent = text
      slider.show(state.t, `${time} de ${length}`)
    },
  }
}

function createSlider(film: Film, playback: Playback) {
  // In a film of 200 seconds, 50 gives 25%. The fill, the marks and the bubble share this scale.
  const percent = (t: number) => `${(100 * t) / film.total}%`
  const fill = h('.vt-relleno')
  const bubble = h('.vt-globo', { hidden: true })
  const el = h(
    '.vt-linea',
    {
      role: 'slider',
      tabindex: 0,
      'aria-label': 'Línea de tiempo',
      'aria-valuemin': 0,
      'aria-valuemax': Math.round(film.total),
    },
    fill,
    film.escenas.slice(1).map(({ inicio }) => h('span.vt-marca', { style: { left: percent(inicio) } })),
    bubble,
  )

  function seekToPointer({ clientX }: PointerEvent) {
    const { left, width } = el.getBoundingClientRect()
    // On a bar 600 pixels wide, a press 150 pixels from its left edge asks for a quarter of the
    // film.
    playback.seekTo(((clientX - left) / width) * film.total)
    // Read back after the seek, because a captured pointer beyond the ends gives a fraction below
    // 0 or above 1.
    const { t } = playback.state
    bubble.textContent = `${formatFilmTime(t)} · ${film.ubicar(t).sc.ch}`
    bubble.style.setProperty('--at', percent(t))
    bubble.hidden = false
  }
  el.addEventListener('pointerdown', (event) => {
    if (event.button !== 0) return
    // The capture keeps the moves coming when the pointer leaves the bar, and is also what tells
    // `pointermove` that a drag is under way.
    el.setPointerCapture(event.pointerId)
    seekToPointer(event)
  })
  el.addEventListener('pointermove', (event) => el.hasPointerCapture(event.pointerId) && seekToPointer(event))
  // The capture ends on a release and on a cancelled press alike, so this hides the bubble for
  // both.
  el.addEventListener('lostpointercapture', () => {
    bubble.hidden = true
  })

  return {
    el,
    show(t: number, text: string) {
      fill.style.width = percent(t)
      el.setAttribute('aria-valuenow', String(Math.round(t)))
      el.setAttribute('aria-valuetext', text)
    },
  }
}
