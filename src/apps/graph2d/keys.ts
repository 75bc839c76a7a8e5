import { walkList } from '../../kit/graph-parts.ts'
import { ARROWS, editText, fire, focusedField, isTextField, type TextField } from '../../kit/keys.ts'
import type { AppMenu } from '../../kit/menu.ts'
import type { AppContext } from '../../shell/apps/contract.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { translate } from '../../shell/texts.ts'
import { copyToClipboard } from '../../shell/ui/clipboard.ts'
import type { Writing } from '../../shell/writing/writing.ts'
import { type GraphSession, stepBack, tap } from './control/session.ts'
import { ZOOM_STEP } from './control/view-animator.ts'
import type { GraphScreen } from './views/screen.ts'

/** What the keys of the keypad and of a keyboard do: first to what lies on top, then to a field, then to the graph. */
export function createKeys(
  session: GraphSession,
  screen: GraphScreen,
  menu: AppMenu,
  writing: Writing,
  toast: AppContext['toast'],
) {
  const { panel, table } = screen

  function textField(): TextField | null {
    const field = focusedField(screen.el)
    return isTextField(field) ? field : null
  }

  function focusEntry() {
    if (!screen.isPanelShown()) screen.showPanel(true)
    panel.input.focus()
  }

  function onDevice({ action }: KeyEvent): boolean {
    const isDrawer = screen.isCompact() && screen.isPanelShown()
    if (action === 'menu') menu.open()
    else if (action === 'copy') copy()
    else if (
      isDrawer &&
      (action === 'tab' || (action === 'esc' && (textField() ?? panel.input) === panel.input))
    )
      screen.showPanel(false)
    else if (action !== 'tab') return false
    else if (textField() === panel.input) screen.focusCanvas()
    else if (!table.el.hidden && !table.el.contains(document.activeElement)) table.focus()
    else focusEntry()
    return true
  }

  function onTable(key: KeyEvent): boolean {
    if (!table.el.contains(document.activeElement)) return false
    if (key.action === 'esc') screen.focusCanvas()
    return key.action === 'esc' || table.onKey(key)
  }

  async function copy() {
    // Behind the first result, a message may have others.
    const [found] = session.analysis.result?.message.split(/ · | {2}/) ?? []
    const text = textField()?.value || found || session.graph.selected?.model.src
    if (!text) return
    if (await copyToClipboard(text)) toast(translate('shell.copied'), 'ok')
    else toast('No se pudo copiar.', 'error')
  }

  function onField(field: TextField, key: KeyEvent): boolean {
    const { action } = key
    if (action === 'enter') {
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
      // A slider's limit takes its value by being left.
      if (document.activeElement === document.body) field.focus()
      // The browser tells of a change after the Enter of a real keyboard alone.
      else if (document.activeElement === field) fire(field, 'change')
    } else if (action === 'esc' || action === 'up' || action === 'down') screen.focusCanvas()
    else return editText(field, key)
    return true
  }

  return function onKey(key: KeyEvent): boolean {
    if (menu.handleKey(key) || screen.ranges.onKey(key) || screen.styles.onKey(key) || onDevice(key))
      return true
    if (walkList(panel, key, screen.focusCanvas) || onTable(key)) return true
    const field = textField()
    if (!field && writing.edit(key)) return true
    if (field ? onField(field, key) : onGraph(session, screen, key)) return true
    // Into the field that is being written in, or else into a new line.
    if (!field && (key.ascii || key.action === 'paste')) focusEntry()
    return writing.type(key)
  }
}

function onGraph(session: GraphSession, { panel }: GraphScreen, { id, action, ascii }: KeyEvent): boolean {
  const { graph, tracer, analysis, view } = session
  const arrow = ARROWS[action ?? '']
  if (action === 'esc') return stepBack(session)
  if (action === 'zoom-in' || (id === '+' && ascii === id)) view.zoomBy(ZOOM_STEP)
  else if (action === 'zoom-out' || (id === '-' && ascii === id)) view.zoomBy(1 / ZOOM_STEP)
  else if (action === 'enter') {
    if (analysis.confirm()) return true
    if (panel.input.value.trim()) panel.submit()
    else if (graph.selected?.isField || graph.drawn.every((rt) => rt.isField))
      tap(session, { x: graph.vp.width / 2, y: graph.vp.height / 2 })
    else tracer.start()
  } else if (!arrow) return false
  else if (!tracer.current) {
    view.cancel()
    graph.vp.pan(-40 * arrow.right, -40 * arrow.down)
    graph.viewMoved()
  } else if (arrow.right) tracer.move(arrow.right)
  else if (arrow.down && !analysis.result?.pick) tracer.switchCurve(arrow.down)
  return true
}
