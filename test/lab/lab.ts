// The device with whatever lies in this folder in place of the apps, for trying the parts that apps are made of.
// Each file is an app module. `?open=numeric-frame&theme=grafito&layout=desktop` goes straight to one.
import '../../src/styles/standard.css'
import '../../src/styles/themes.css'
import '../../src/styles/device.css'
import '../../src/styles/components.css'
import type { AppModule } from '../../src/shell/apps/contract.ts'
import { appRegistry } from '../../src/shell/apps/registry.ts'
import { bus } from '../../src/shell/bus.ts'
import { watchSaving } from '../../src/shell/records/saving.ts'
import { applySavedTheme, applyTheme, updateSettings } from '../../src/shell/settings.ts'
import { createShell } from '../../src/shell/shell.ts'

const exhibits = import.meta.glob<{ default: AppModule }>(['./*.ts', '!./lab.ts'])
const query = new URLSearchParams(location.search)

for (const [order, [path, load]] of Object.entries(exhibits).entries()) {
  const id = path.slice(2, -3)
  const name = id.replaceAll('-', ' ')
  appRegistry.register({ id, name: { es: name }, icon: 'Shapes', category: 'general', order, load })
}
watchSaving()
applySavedTheme()
if (query.has('theme')) applyTheme(query.get('theme')!)
if (query.has('layout')) updateSettings({ layout: query.get('layout') as 'handheld' | 'desktop' })
createShell(document.getElementById('app')!)
if (query.has('open')) bus.emit('app:open', { id: query.get('open')! })
