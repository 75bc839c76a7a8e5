import { appRegistry } from '../apps/registry.ts'
import { areaName } from '../areas.ts'
import { topicTaxonomy } from '../home/topics.ts'
import { FORMULA_ENTRIES } from './formula-entries.ts'
import { type CatalogEntry, type CatalogRecord, catalogLoaders } from './sources.ts'

let loading: Promise<CatalogEntry[]> | undefined

/**
 * Everything that can be typed or opened: what all formulas understand, what each app adds, and the apps. What an exam
 * hides is left out.
 */
export async function loadCatalog(): Promise<CatalogEntry[]> {
  loading ??= gather()
  return (await loading).filter(({ app }) => !appRegistry.blockReason(app))
}

async function gather(): Promise<CatalogEntry[]> {
  const apps = await Promise.all(
    Object.entries(catalogLoaders()).map(async ([path, load]) => {
      const id = path.match(/([^/]+)\/catalog\.ts$/)?.[1] ?? path
      try {
        return { id, records: await load() }
      } catch (error) {
        console.error(`[catálogo] no se pudieron leer las entradas de "${id}":`, error)
        // What is missing now may be there at the next opening.
        loading = undefined
        return { id, records: [] }
      }
    }),
  )
  const typed = [{ id: 'calculator', records: FORMULA_ENTRIES }, ...apps].flatMap(({ id, records }) =>
    records.flatMap((record) => (record.kind === 'app' ? [] : [completeEntry(id, record)])),
  )
  const described = new Map(
    apps.flatMap(({ id, records }) =>
      records.flatMap((record) => (record.kind === 'app' ? [[id, record]] : [])),
    ),
  )
  return [...typed, ...appRegistry.list().map((plugin) => appEntry(plugin, described.get(plugin.id)))]
}

function completeEntry(folder: string, record: Exclude<CatalogRecord, { kind: 'app' }>): CatalogEntry {
  const topic = topicTaxonomy
    .find(({ id }) => id === record.category)
    ?.sub.find(({ id }) => id === record.sub)
  return { app: folder, area: topic?.name ?? record.category, ...record, id: `${folder}:${record.name}` }
}

function appEntry(
  { id, name, category }: ReturnType<typeof appRegistry.list>[number],
  described?: Extract<CatalogRecord, { kind: 'app' }>,
): CatalogEntry {
  const area = areaName(category)
  return {
    description: `Abre la app ${name.es}.`,
    ...described,
    id: `app:${id}`,
    name: name.es,
    kind: 'app',
    app: id,
    category: 'apps',
    sub: category,
    area,
    signature: area,
  }
}
