// For tests: registers every app, as the application does at its start. The lessons read the library as they load.
import type { AppPlugin } from '../shell/apps/contract.ts'
import { appRegistry } from '../shell/apps/registry.ts'

const plugins = import.meta.glob<AppPlugin>('../apps/*/plugin.ts', { eager: true, import: 'default' })
for (const plugin of Object.values(plugins).sort((a, b) => a.order - b.order)) appRegistry.register(plugin)
