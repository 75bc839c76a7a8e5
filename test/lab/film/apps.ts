// What the application has set up by the time that it loads the film.
import '../../../src/styles/standard.css'
import '../../../src/styles/themes.css'
import type { AppPlugin } from '../../../src/shell/apps/contract.ts'
import { appRegistry } from '../../../src/shell/apps/registry.ts'
import { type CatalogRecord, setCatalogLoaders } from '../../../src/shell/catalog/sources.ts'
import type { AppHelp } from '../../../src/shell/panels/help.ts'
import { setHelpSources } from '../../../src/shell/panels/openers.ts'

const plugins = import.meta.glob<AppPlugin>('/src/apps/*/plugin.ts', { eager: true, import: 'default' })
for (const plugin of Object.values(plugins).sort((a, b) => a.order - b.order)) appRegistry.register(plugin)
setCatalogLoaders(import.meta.glob<CatalogRecord[]>('/src/apps/*/catalog.ts', { import: 'default' }))
setHelpSources(
  import.meta.glob<AppHelp>('/src/apps/*/help.ts', { import: 'default' }),
  () => import('../../../src/video/index.ts'),
)
