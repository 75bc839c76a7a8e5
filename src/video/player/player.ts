import './style.css'
import { createStorageAccess } from '../../shell/records/storage.ts'
import { ElementBuilder as h, hideElement } from '../../shell/ui/dom.ts'
import { isFullscreen, toggleFullscreen } from '../../shell/ui/fullscreen.ts'
import { prepareChapter } from '../frame.ts'
import type { Narrator } from '../narration/narrator.ts'
import { createChapterList } from './chapter-list.ts'
import { createControls } from './controls.ts'
import { createFocusKeeper } from './focus.ts'
import { type Corner, createTapReader, watchMoves } from './gestures.ts'
import { createHeader, isOnButton, type PlayerMode, type PlayerWindow } from './header.ts'
import { createPlayerKeys } from './keys.ts'
import { type Film, Playback } from './playback.ts'
import { readPlayerState, writePlayerState } from './saved-state.ts'
import { createScene, TURN } from './scene.ts'

export type Player = ReturnType<typeof createPlayer>

const CONTROLS_STAY_MS = 3000

/** The window in which the film plays. It stays in the page, hidden and idle while it is closed. */
export function createPlayer(film: Film, narrator: Narrator) {
  let isOpen = false
  let mode: PlayerMode = 'grande'
  let frame: number | undefined
  let lastTick: number | undefined
  let shownChapter = -1
  let controlsTimer: ReturnType<typeof setTimeout> | undefined

  const storage = createStorageAccess()
  /** Where the user has dragged the small player. */
  let chosenCorner: Corner | undefined

  const playback: Playback = new Playback(film, narrator, readPlayerState(storage), {
    onChange: showChoices,
    onSentence: (isHeard) => scene.notice.show(!isHeard),
    save: (state) => writePlayerState(storage, state),
  })
  const playerWindow: PlayerWindow = { mode: () => mode, setMode: setPlayerMode, close: closePlayer }
  const header = createHeader(playback, playerWindow)
  const scene = createScene(film, playback, renderPlayerFrame, toggleWholeScreen)
  const controls = createControls(film, playback, toggleWholeScreen)
  const chapters = createChapterList(film, (index) => playback.playChapter(index))
  const panel = h(
    'section.vt',
    { role: 'dialog', 'aria-labelledby': 'vt-titulo', tabindex: -1 },
    header.el,
    h('.vt-cuerpo', {}, h('.vt-video', {}, scene.el, controls.el), chapters.el),
  )
  const root = h('.vt-raiz', { hidden: true }, h('.vt-velo', { onclick: closePlayer }), panel)
  document.body.append(root)

  const isBig = () => isOpen && mode === 'grande'
  const wasDragged = watchMoves(panel, header.el, scene.el, playerWindow, (corner) => {
    chosenCorner = corner
    panel.dataset.esquina = corner
  })
  const taps = createTapReader(
    () => (root.classList.contains('sin-controles') ? showControls() : playback.toggle()),
    scene.skipBy,
  )
  const handleKey = createPlayerKeys(panel, playback, playerWindow, scene.skipBy)

  const focus = createFocusKeeper(panel, isBig, () => (playback.isPlaying ? panel : scene.play))

  scene.el.addEventListener('click', (event) => {
    if (isOnButton(event) || wasDragged()) return
    if (mode === 'mini') setPlayerMode('grande')
    else taps.read(event)
  })
  for (const type of ['pointerdown', 'focusin']) controls.el.addEventListener(type, showControls)
  document.addEventListener('keydown', (event) => isOpen && handleKey(event))
  document.addEventListener(
    'visibilitychange',
    () => document.hidden && playback.isPlaying && playback.pause(),
  )
  document.addEventListener('fullscreenchange', () => !isFullscreen() && isSideways() && toggleWholeScreen())
  addEventListener('popstate', () => {
    if (!isBig()) return closePlayer()
    setPlayerMode('mini')
    enterHistory()
  })

  /** Shows the big player; with a chapter's index, playing from there. */
  function open(chapter?: number) {
    if (!isOpen) {
      isOpen = true
      root.hidden = false
      shownChapter = -1
      enterHistory()
      playback.begin()
    }
    setPlayerMode('grande')
    if (chapter !== undefined) playback.playChapter(chapter)
  }

  function closePlayer() {
    if (!isOpen) return
    isOpen = false
    taps.cancel()
    playback.pause()
    focus.giveBack()
    hideElement(root)
    if (isSideways() || isFullscreen()) toggleWholeScreen()
    if (history.state?.vt) history.back()
  }

  function setPlayerMode(next: PlayerMode) {
    const wasBig = mode === 'grande'
    mode = next
    root.dataset.modo = mode
    if (wasBig && mode !== 'grande') {
      if (isSideways()) toggleWholeScreen()
      panel.dataset.esquina = chosenCorner ?? `${emptiestCorner(panel)} libre`
    }
    panel.ariaModal = String(mode === 'grande')
    showChoices()
    scene.measure()
    if (mode === 'grande') focus.take()
    // The player is made small in order to type, but whoever walks its buttons with the keyboard stays among them.
    else if (wasBig && !header.el.querySelector(':focus-visible')) focus.giveBack()
  }

  const isSideways = () => root.classList.contains('de-lado')

  /** A phone held upright shows the film on its side, three times as large; without full screen it fills the page. */
  function toggleWholeScreen() {
    const isUpright = matchMedia('(orientation: portrait) and (pointer: coarse)').matches
    if (!isUpright && !isSideways()) return toggleFullscreen(scene.el)
    const isWanted = root.classList.toggle('de-lado')
    scene.turn.textContent = isWanted ? 'Salir' : TURN
    return isWanted === isFullscreen() || toggleFullscreen(root)
  }

  function showChoices() {
    if (playback.isPlaying && document.activeElement === scene.play) panel.focus({ preventScroll: true })
    scene.play.hidden = playback.isPlaying
    root.classList.toggle('sin-capitulos', !playback.state.caps)
    document.body.classList.toggle('vt-modal-abierto', isBig())
    header.showChoices()
    controls.showChoices()
    showControls()
    if (isOpen && frame === undefined) frame = requestAnimationFrame(playerTick)
  }

  /** On a touch screen the controls step back while the film plays. */
  function showControls() {
    root.classList.remove('sin-controles')
    clearTimeout(controlsTimer)
    if (!playback.isPlaying || !matchMedia('(pointer: coarse)').matches) return
    controlsTimer = setTimeout(() => root.classList.add('sin-controles'), CONTROLS_STAY_MS)
  }

  /** One frame after each change, and one after another while the film plays. */
  function playerTick(now: number) {
    playback.advance((now - (lastTick ?? now)) / 1000)
    renderPlayerFrame()
    lastTick = playback.isPlaying ? now : undefined
    frame = playback.isPlaying ? requestAnimationFrame(playerTick) : undefined
  }

  function renderPlayerFrame() {
    if (!isOpen) return
    scene.paint(mode)
    controls.showTime()
    const { i, sc } = film.ubicar(playback.state.t)
    if (i === shownChapter) return
    shownChapter = i
    header.showChapter(i, sc.ch)
    chapters.showChapter(i)
    for (const chapter of film.escenas.slice(i, i + 2))
      if (chapter.prepare) prepareChapter(chapter).then(renderPlayerFrame)
  }

  return { open, isBig }
}

/** The corner where the small player covers no key, and least of the open app. */
function emptiestCorner(panel: HTMLElement): Corner {
  const inUse = [...document.querySelectorAll('main.screen, .keypad')]
  const covered = (corner: Corner) => {
    panel.dataset.esquina = corner
    const mine = panel.getBoundingClientRect()
    return inUse.reduce((sum, element) => {
      const { left, right, top, bottom } = element.getBoundingClientRect()
      const width = Math.min(right, mine.right) - Math.max(left, mine.left)
      const height = Math.min(bottom, mine.bottom) - Math.max(top, mine.top)
      return sum + Math.max(0, width) * Math.max(0, height) * (element.matches('.keypad') ? 10 : 1)
    }, 0)
  }
  // Of two that are alike, the first: the library of apps begins at the left.
  const corners = ['arriba der', 'arriba izq', 'abajo der', 'abajo izq'] as const
  return corners
    .map((corner) => ({ corner, area: covered(corner) }))
    .reduce((a, b) => (b.area < a.area ? b : a)).corner
}

/** An entry of the player's own, so that the back button acts on the player and not on the page. */
function enterHistory() {
  try {
    history.pushState({ vt: 1 }, '')
  } catch {
    // The player has buttons for the same.
  }
}
