import { walkList } from '../../kit/graph-parts.ts'
import { ARROWS, applyKeyToFocusedField, focusedField, isTextField } from '../../kit/keys.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { rewrite } from '../../shell/ui/text-field.ts'
import type { Writing } from '../../shell/writing/writing.ts'
import type { Graph3dController } from './controller.ts'
import type { Graph3dScreen } from './views/screen.ts'
import { ZOOM_STEP } from './views/toolbar.ts'

/** What the keys of the keypad and of a keyboard do: first to what lies on top, then to a field, then to the scene. */
export function createKeys(graph: Graph3dController, screen: Graph3dScreen, writing: Writing) {
  const { menu, views, styles, panel } = screen

  function onField(key: KeyEvent): boolean | null {
    const field = focusedField(screen.el)
    if (key.action === 'tab') return null
    if (isTextField(field) && writing.type(key)) return true
    // Leaving it with a line would add that.
    if (key.action === 'esc' && field === panel.input) rewrite(panel.input, '')
    const answer = applyKeyToFocusedField(screen.el, key)
    // A limit takes its value by being left, and the d-pad goes on from it.
    if (key.action === 'enter' && field?.closest('.sliders')) field.focus()
    return answer
  }

  /** What is typed outside every field begins a new line. */
  function onWriting(key: KeyEvent): boolean {
    if ((!key.ascii && key.action !== 'paste') || styles.isOpen()) return false
    panel.input.focus()
    return writing.type(key)
  }

  return function onKey(key: KeyEvent): boolean {
    if (menu.handleKey(key) || views.handleKey(key)) return true
    if (key.action === 'menu') menu.open()
    if (key.action === 'menu' || styles.onKey(key) || walkList(panel, key, screen.focusCanvas)) return true
    return onField(key) ?? (onScene(graph, screen, key) || onWriting(key))
  }
}

function onScene(
  graph: Graph3dController,
  { panel, zoom }: Graph3dScreen,
  { action, ascii, shift }: KeyEvent,
): boolean {
  const { viewer } = graph
  const arrow = ARROWS[action ?? '']
  if (action === 'esc') return stepBack(graph)
  if (action === 'zoom-in' || ascii === '+') zoom(ZOOM_STEP)
  else if (action === 'zoom-out' || ascii === '-' || ascii === '−') zoom(1 / ZOOM_STEP)
  else if (action === 'enter') panel.input.focus()
  else if (action === 'tab') {
    const { items } = graph.state
    const next = items.at((items.indexOf(graph.selected!) + (shift ? -1 : 1)) % items.length)
    if (next) graph.select(next)
    panel.revealSelected()
  } else if (!arrow) return false
  else if (shift || viewer.mode() === 'move') viewer.pan(-0.05 * arrow.right, -0.05 * arrow.down)
  else viewer.rotate(0.12 * arrow.right, 0.1 * arrow.down)
  return true
}

/** Ends one thing at a time; false when there is nothing left to end. */
function stepBack(graph: Graph3dController): boolean {
  const { autoRotate, mode } = graph.state.settings
  if (autoRotate) graph.toggle('autoRotate')
  else if (graph.playingSliders().length) graph.player.stopAll()
  else if (mode === 'contour') graph.toggle('mode')
  else return false
  return true
}
