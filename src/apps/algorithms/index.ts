/*
 * Mounts the algorithms app: it builds one block editor over the stored program library and
 * surrounds it with a top bar, tabs, breadcrumbs and a status line. Changes flow from the editor
 * through refresh, which hands the open tab a fresh TabState; commands flow back through the top
 * bar, the menu and the key and paste listeners. The listeners sit on the document, so isVisible
 * decides whether this app may answer them. The editor, the crumbs and the screen refer to one
 * another inside callbacks, which must not run before mount has built all three.
 */
import '../../styles/kit.css'
import './style.css'
import { ANGLE_NAMES } from '../../engines/text/wording.ts'
import { createTabbedScreen, type TabbedScreen } from '../../kit/frames/tabbed-screen.ts'
import type { AppContext, AppHandle, AppModule } from '../../shell/apps/contract.ts'
import { currentSettings } from '../../shell/settings.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { createWriting } from '../../shell/writing/writing.ts'
import { openAssistant } from './assistant/assistant-dialog.ts'
import { mainMenuItems } from './dialogs/menus.ts'
import { BlockBreadcrumbs } from './editor/breadcrumbs.ts'
import { BlockEditor, type StatusKind } from './editor/editor.ts'
import { paste } from './editor/input/pasting.ts'
import { followPointer } from './editor/input/pointer.ts'
import { runEdited } from './editor/running.ts'
import { openGallery } from './examples/gallery-dialog.ts'
import { routeKey, routePress } from './keys.ts'
import { librarySchema, ProgramLibrary } from './program/library.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createProgramTab } from './tabs/program.ts'
import type { AlgorithmsTab, TabState } from './tabs/tab.ts'
import { VIEWS } from './tabs/tabs.ts'
import { createTopBar, type TopBarCommands } from './top-bar.ts'

export default { mount } satisfies AppModule

function mount(host: HTMLElement, ctx: AppContext): AppHandle {
  const root = host.appendChild(h('.alg'))
  const statusLine = h('p.alg-status', { role: 'status', 'aria-live': 'polite' })
  // The last status that was not a hint. endHints puts it back when a passing hint is over.
  let lasting: [text: string, kind: StatusKind] = ['', 'info']
  const state = { tab: 'program' }
  const isOnProgram = () => state.tab === 'program'
  ctx.store.keep('algorithms', librarySchema.roles)
  const programs = new ProgramLibrary({
    load: () => ctx.store.get('algorithms', {}),
    save: (library) => ctx.store.set('algorithms', library),
  })
  const crumbs = BlockBreadcrumbs((key) => {
    // A field that cannot be closed yet keeps the selection where it is, so its text is not lost
    // by jumping to another block.
    if (!editor.finishEdit()) return
    editor.select(key)
    focus()
  })
  const writing = createWriting(root)
  const editor = new BlockEditor({
    ctx,
    programs,
    writing,
    dialogHost: root,
    status,
    endHints: () => status(...lasting),
    onChange: refresh,
    onSelect: crumbs.update,
    refocus: focus,
  })

  // Wraps a command so that it runs only once the open field has been accepted; when finishEdit
  // gives a falsy result, nothing opens.
  const afterEdit = (command: () => unknown) => () => void (editor.finishEdit() && command())
  const commands: TopBarCommands = {
    run: () => runEdited(editor),
    undo: () => editor.undo(),
    redo: () => editor.undo(true),
    openMenu: afterEdit(() => screen.menu.open()),
    openAssistant: afterEdit(() => openAssistant(editor)),
    openGallery: afterEdit(() => openGallery(editor)),
  }
  const topBar = createTopBar(commands)
  root.append(topBar.el)
  const screen: TabbedScreen<AlgorithmsTab> = createTabbedScreen(root, {
    prefix: 'tg',
    label: 'Algoritmos',
    tabs: TAB_NAMES,
    state,
    // The open tab is only mirrored in an attribute of the root. A new mount starts again on the
    // program tab.
    persist: () => root.setAttribute('data-open', state.tab),
    bus: ctx.bus,
    eager: false,
    tabKey: false,
    // An id with no entry in VIEWS gets the program tab, the one page built around the editor
    // itself.
    build: (id) =>
      VIEWS[id]?.({ ctx, goToBlock, run: commands.run }) ??
      createProgramTab(editor, crumbs.el, commands.openMenu),
    show(tab) {
      // A field left open has no place on another tab, so it is closed before the new page
      // receives its state.
      if (!isOnProgram()) editor.cancelEdit()
      tab.update?.(tabState(editor))
      tab.onShow?.()
      if (tab.help) status(tab.help)
      // Focus stays put while it is inside an overlay or the on-screen keyboard; taking it would
      // interrupt what is being done there.
      if (!document.activeElement?.closest('.overlay, .superkb')) focus()
    },
    menu() {
      editor.finishEdit()
      const tabs = Object.entries(TAB_NAMES).map(([id, label]) => ({
        label: id === state.tab ? `● ${label}` : label,
        run: () => screen.select(id),
      }))
      // isOnProgram is passed as a plain boolean, fixed at the moment the menu opens.
      return mainMenuItems(editor, { ...commands, isOnProgram: isOnProgram(), tabs })
    },
  })
  root.append(statusLine)
  for (const tab of [...root.querySelectorAll<HTMLElement>('[role="tab"]')].slice(1))
    tab.title = `${tab.textContent} (tab · shift + tab)`

  function status(text: string, kind: StatusKind = 'info') {
    // Hints are shown but not remembered. After a result «x = 3» and then a hint, endHints shows
    // «x = 3» again.
    if (kind !== 'hint') lasting = [text, kind]
    statusLine.textContent = statusLine.title = text
    statusLine.dataset.kind = kind === 'hint' ? 'info' : kind
  }

  function refresh() {
    const { canUndo, canRedo } = editor.history
    // Undo also stays available with an empty edit history as long as the library holds a removed
    // program.
    topBar.update(editor.entry.prog, { canUndo: canUndo || programs.hasRemoved, canRedo })
    screen.page()?.update?.(tabState(editor))
  }

  function focus() {
    // Focus goes to the innermost thing in use: an open dialog keeps it, then comes the edited
    // field, then the block tree. On other tabs the pane takes it, unless focus is already inside;
    // tabIndex -1 makes the pane focusable by script without adding a stop for the tab key.
    if (editor.dialog) return
    if (editor.editing) editor.fe.focus()
    else if (isOnProgram()) editor.tree.focus()
    else if (!screen.pane().contains(document.activeElement))
      Object.assign(screen.pane(), { tabIndex: -1 }).focus()
  }

  function goToBlock(id: string) {
    screen.select('program')
    if (!editor.reveal(id)) status('Ese bloque ya no está en el programa.', 'warn')
  }

  let isVisible = false
  let angle = currentSettings().angle
  function followAngle() {
    // While hidden, the remembered angle is left as it was, so the call in onShow still notices a
    // change made elsewhere. A result that is up to date is computed again; otherwise a message
    // says that the new angle counts from the next run.
    if (!isVisible || angle === currentSettings().angle) return
    angle = currentSettings().angle
    if (editor.result && !editor.stale) runEdited(editor)
    else status(`Ángulos en ${ANGLE_NAMES[angle]}: se usarán al ejecutar.`)
  }
  const leaveAngle = ctx.bus.on('settings:angle', followAngle)

  const keys = { editor, screen, isOnProgram }
  const takePress = (event: KeyboardEvent) => {
    // The body counts as ours because focus falls back to it when the focused element is removed
    // from the page.
    const isOurs = root.contains(event.target as Node) || event.target === document.body
    if (
      !isVisible ||
      !isOurs ||
      event.isComposing ||
      document.querySelector('.overlay') ||
      !routePress(event, keys)
    )
      return
    event.preventDefault()
    event.stopPropagation()
  }
  const takePaste = (event: ClipboardEvent) => {
    const isOurs = root.contains(event.target as Node) || event.target === document.body
    if (!isVisible || !isOurs || editor.dialog || !isOnProgram() || document.querySelector('.overlay')) return
    // When paste takes nothing, the event goes on and the browser pastes in its usual way.
    if (!paste(editor, event.clipboardData?.getData('text/plain') ?? '')) return
    event.preventDefault()
    event.stopPropagation()
  }
  document.addEventListener('keydown', takePress, { capture: true })
  document.addEventListener('paste', takePaste, { capture: true })
  // The page is loaded anew in the middle of a block.
  const finish = () => void editor.finishEdit()
  addEventListener('pagehide', finish)
  followPointer(editor, root)
  // The program is loaded before the tab is selected because showing a tab reads the editor's
  // entry. Both come after the screen exists, since refresh uses it.
  editor.load(programs.current())
  screen.select('program')

  return {
    onKey: (key) => routeKey(key, keys),
    hasOwnSteps: true,
    isWriting: () => Boolean(editor.dialog),
    takeOver: () => editor.takeOver(),
    writing,
    onShow() {
      if (isVisible) return
      // Set before followAngle, which returns at once while the app is hidden.
      isVisible = true
      screen.handle.onShow()
      followAngle()
    },
    onHide() {
      isVisible = false
      screen.handle.onHide()
    },
    unmount() {
      screen.handle.unmount()
      leaveAngle()
      // The capture flag must match the one used when adding, or the listener would stay on the
      // document.
      document.removeEventListener('keydown', takePress, { capture: true })
      document.removeEventListener('paste', takePaste, { capture: true })
      removeEventListener('pagehide', finish)
      root.remove()
    },
  }
}

/**
 * Builds a new snapshot for each update, with the angle read from the settings at that moment.
 */
function tabState({ entry, result, stale, programs }: BlockEditor): TabState {
  const { id, prog, prueba } = entry
  return { id, prog, prueba, result, stale, angle: currentSettings().angle, library: programs.library(id) }
}
