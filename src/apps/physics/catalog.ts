/*
 * Lists the physics app in the catalog, followed by one tool entry for each tab, whose title and
 * `about.ts` supply the texts, so a new tab needs no entry written here.
 */
import type { CatalogRecord } from '../../shell/catalog/sources.ts'
import { ABOUT_TABS } from './about.ts'

export default [
  {
    kind: 'app',
    description: 'Laboratorio de física: simulaciones con su solución paso a paso, constantes y tablas.',
    aliases: ['laboratorio', 'simulación', 'mecánica'],
  },
  ...ABOUT_TABS.map(
    ({ title, file: { description, aliases } }): CatalogRecord => ({
      kind: 'herramienta',
      tab: title,
      category: 'apps',
      sub: 'aplicadas',
      area: 'Física',
      name: title,
      signature: `Física › ${title}`,
      description,
      aliases,
    }),
  ),
] satisfies CatalogRecord[]
