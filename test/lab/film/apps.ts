// What the application has set up by the time that it loads the film.
import '../../../src/styles/standard.css'
import '../../../src/styles/themes.css'
import '../../../src/video/registered-apps.ts'
import { type CatalogRecord, setCatalogLoaders } from '../../../src/shell/catalog/sources.ts'
import type { AppHelp } from '../../../src/shell/panels/help.ts'
import { setHelpSources } from '../../../src/shell/panels/openers.ts'

setCatalogLoaders(import.meta.glob<CatalogRecord[]>('/src/apps/*/catalog.ts', { import: 'default' }))
setHelpSources(
  import.meta.glob<AppHelp>('/src/apps/*/help.ts', { import: 'default' }),
  () => import('../../../src/video/index.ts'),
)
