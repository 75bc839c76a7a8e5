import './shell/older-browsers.ts'
import './styles/standard.css'
import './styles/themes.css'
import './styles/device.css'
import './styles/components.css'
import type { AppPlugin } from './shell/apps/contract.ts'
import { engineManager } from './shell/apps/engines.ts'
import { appRegistry } from './shell/apps/registry.ts'
import { type CatalogRecord, setCatalogLoaders } from './shell/catalog/sources.ts'
import { examController } from './shell/exam/controller.ts'
import { showStorageFailure } from './shell/exam/failure-screen.ts'
import { applyExamPolicy, followExamOfOtherTabs } from './shell/exam/mode.ts'
import type { AppHelp } from './shell/panels/help.ts'
import { setHelpSources } from './shell/panels/openers.ts'
import { watchSaving } from './shell/records/saving.ts'
import { applyFontScale, applySavedLanguage, applySavedTheme } from './shell/settings.ts'
import { createShell } from './shell/shell.ts'

const plugins = import.meta.glob<AppPlugin>('./apps/*/plugin.ts', { eager: true, import: 'default' })
const catalogs = import.meta.glob<CatalogRecord[]>('./apps/*/catalog.ts', { import: 'default' })
const help = import.meta.glob<AppHelp>('./apps/*/help.ts', { import: 'default' })
const root = document.getElementById('app')!

if (settleExam()) start()

/** An exam swaps the data under every key, so it comes before anything reads one. */
function settleExam(): boolean {
  try {
    examController.applyPending()
    return true
  } catch (error) {
    showStorageFailure(root, error)
    return false
  }
}

function start() {
  for (const plugin of Object.values(plugins).sort((a, b) => a.order - b.order)) appRegistry.register(plugin)
  setCatalogLoaders(catalogs)
  setHelpSources(help, () => import('./video/index.ts'))
  applyExamPolicy(appRegistry, engineManager)
  followExamOfOtherTabs()
  watchSaving()
  applySavedLanguage()
  applySavedTheme()
  applyFontScale()
  createShell(root)
  // Python takes a second or two to start: by the first symbolic line it should be there.
  addEventListener('load', () =>
    (window.requestIdleCallback ?? setTimeout)(() => engineManager.preload('cas')),
  )
}
