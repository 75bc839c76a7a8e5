import type { AppHost } from '../apps/host.ts'
import { appRegistry } from '../apps/registry.ts'
import { bus } from '../bus.ts'
import type { InsertionMode } from '../catalog/insertion.ts'
import type { CatalogEntry } from '../catalog/sources.ts'
import type { KeypadMode } from '../device/tools.ts'
import type { KeyEvent } from '../keys/model.ts'
import type { OverlayStack } from '../overlays.ts'
import type { Settings } from '../settings.ts'
import { translate } from '../texts.ts'
import { toast } from '../ui/toast.ts'
import { isExample } from '../writing/examples.ts'
import { isMathField, writtenIn } from '../writing/field.ts'
import { makeRoomForCommand } from '../writing/room.ts'
import type { AppHelp } from './help.ts'
import type { LoadTutorial, Tutorial, TutorialOptions } from './tutorial.ts'

/** What the panels may ask of the device. */
export interface PanelHost {
  apps: AppHost
  overlays: OverlayStack
  setLayout(layout: Settings['layout']): void
  setKeypadMode(mode: KeypadMode): void
  setOsKeyboard(flag: boolean): void
  routeKey(key: KeyEvent): boolean
}

interface CatalogStart {
  select?: string
  query?: string
}

export type Panels = ReturnType<typeof createPanels>

/** The apps' help texts by the path of their file, `…/apps/<id>/help.ts`. */
let helpLoaders: Record<string, () => Promise<AppHelp>> = {}
let loadTutorial: LoadTutorial = () => Promise.reject(new Error('the tutorial has no loader'))

/** Called once at start, by the only module that knows the app folders and the tutorial. */
export function setHelpSources(help: typeof helpLoaders, tutorial: LoadTutorial): void {
  helpLoaders = help
  loadTutorial = tutorial
}

export async function loadAppHelp(app: string | null): Promise<AppHelp | undefined> {
  return Object.entries(helpLoaders).find(([path]) => path.endsWith(`/${app}/help.ts`))?.[1]()
}

/** The panels over the screen; each is a module of its own, loaded when it is first opened. */
export function createPanels({ apps, overlays, routeKey, ...device }: PanelHost) {
  let tutorial: Tutorial | undefined
  /** The panel asked for last and, while it loads, what is to be done when it is there. */
  let latest: { waiting?: (() => void)[] | undefined } = {}

  /** Closes what is open, loads, and shows the panel unless the user has gone elsewhere meanwhile. */
  async function show<Module>(load: Promise<Module>, open: (module: Module) => unknown) {
    const early: (() => void)[] = []
    const turn: typeof latest = { waiting: early }
    latest = turn
    overlays.closeAll()
    try {
      const module = await load
      if (turn !== latest) return
      turn.waiting = undefined
      const opened = open(module)
      // If that has asked for another panel, they wait for it in turn.
      for (const act of early) act()
      await opened
    } catch (error) {
      console.error('[shell] panel:', error)
      turn.waiting = undefined
      if (turn === latest) toast('No se pudo abrir. Comprueba la conexión y vuelve a intentarlo.', 'error')
    }
  }

  const openSettings = () =>
    show(import('./settings.ts'), (settings) =>
      settings.openSettings({ overlays, ...device, openHelp, openManual }),
    )

  const openCatalog = (start: CatalogStart = {}) =>
    show(Promise.all([import('../catalog/panel.ts'), loadEntries()]), ([panel, entries]) =>
      panel.openCatalog({
        overlays,
        entries,
        current: apps.current(),
        written: writtenInLine(),
        choose: chooseCatalogEntry,
        ...start,
      }),
    )

  const openManual = () =>
    show(import('./manual.ts'), (manual) =>
      manual.openManual({
        overlays,
        openVideo,
        loadChapters: async () => (await loadTutorial()).capitulos(),
      }),
    )

  async function openVideo(options: TutorialOptions = {}) {
    try {
      tutorial = await loadTutorial()
      await tutorial.abrirVideo(options)
    } catch (error) {
      console.error('[shell] tutorial:', error)
      toast('No se pudo abrir el video tutorial.', 'error')
    }
  }

  /** Explains the open app; at home, what holds everywhere. */
  const openHelp = () => {
    const app = apps.current()
    return show(Promise.all([import('./help.ts'), loadAppHelp(app)]), ([panel, help]) =>
      panel.openHelp(overlays, app, help, openCatalog, openVideo),
    )
  }

  /** Explains the function that is being written; without one, the open app. */
  const openContextHelp = () =>
    show(findWrittenEntry(), (entry) =>
      entry ? openCatalog({ select: entry.id, query: entry.name }) : openHelp(),
    )

  /** The catalog's entry for the function that is being written in the app's formula. */
  async function findWrittenEntry(): Promise<CatalogEntry | null> {
    const field = apps.writing()?.target()
    // Nobody is writing the pi that a field begins with.
    if (!field || isExample(field)) return null
    const [{ contextName, latexBeforeCaret, latexToPlain }, { findEntry, offeredIn }, entries] =
      await Promise.all([import('../catalog/context.ts'), import('../catalog/search.ts'), loadEntries()])
    const before = isMathField(field)
      ? latexToPlain(latexBeforeCaret(field))
      : field.value.slice(0, field.selectionStart ?? undefined)
    return findEntry(offeredIn(entries, apps.current()), contextName(before), apps.current())
  }

  const loadEntries = async () => (await import('../catalog/entries.ts')).loadCatalog()

  /** What a command of the catalog would take. */
  function writtenInLine(): string {
    const field = apps.writing()?.target()
    return field ? writtenIn(field) : ''
  }

  async function chooseCatalogEntry(entry: CatalogEntry, mode: InsertionMode) {
    const { insertionPlan, plainTemplate } = await import('../catalog/insertion.ts')
    const field = apps.writing()?.target()
    const plan = insertionPlan(entry, apps.current(), mode, writtenInLine())
    const reason = appRegistry.blockReason(plan.open)
    if (reason) {
      const name = appRegistry.get(plan.open)?.name.es ?? plan.open
      toast(translate('shell.blocked', { name, reason }), 'error')
      return
    }
    overlays.closeAll()
    // The field that was in use gets the focus back first.
    await Promise.resolve()
    if (plan.via === 'field') {
      // As if it had been typed.
      const ascii = plan.text ?? plainTemplate(entry)
      if (entry.kind === 'comando' && field?.dataset.draft !== undefined) makeRoomForCommand(field, ascii)
      if (routeKey({ id: 'text', latex: plan.latex, ascii, means: 'value', shift: false, alpha: false }))
        return
    }
    if ('event' in plan) bus.emit(plan.event, plan.payload)
    apps.openApp(plan.open, plan.via === 'open' ? plan.tab : undefined)
  }

  return {
    openSettings,
    openCatalog,
    openManual,
    openContextHelp,
    openVideo,
    /** Puts something off until the panel that was asked for is open; false when none is on its way. */
    defer: (act: () => void) => Boolean(latest.waiting?.push(act)),
    /** The user goes elsewhere: a panel on its way does not open any more. */
    leave() {
      latest = {}
    },
    isVideoBig: () => tutorial?.videoGrande() ?? false,
  }
}
