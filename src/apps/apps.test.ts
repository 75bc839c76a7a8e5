// What every app tells the catalog and the help.
import { expect, test } from 'vitest'
import type { CatalogRecord } from '../shell/catalog/sources.ts'
import { topicTaxonomy } from '../shell/home/topics.ts'
import type { AppHelp } from '../shell/panels/help.ts'

/**
 * The glob is lazy: each path maps to a function that loads the module when called and gives its
 * default export.
 */
const catalogs = import.meta.glob<CatalogRecord[]>('./*/catalog.ts', { import: 'default' })
const helps = import.meta.glob<AppHelp>('./*/help.ts', { import: 'default' })
/**
 * The plugin files decide which apps are tested: './calculator/plugin.ts' gives 'calculator'.
 */
const ids = Object.keys(import.meta.glob('./*/plugin.ts')).map((path) => path.split('/')[1]!)
const topics = topicTaxonomy.flatMap(({ id, sub }) => sub.map((topic) => `${id}/${topic.id}`))

test.each(ids)('%s has its help, describes itself, and its entries have a topic and a tab', async (id) => {
  expect((await helps[`./${id}/help.ts`]!()).summary).not.toBe('')
  const records = await catalogs[`./${id}/catalog.ts`]!()
  expect(records.filter(({ kind }) => kind === 'app')).toHaveLength(1)
  for (const record of records) {
    if (record.kind === 'app') continue
    // Entries under 'apps' are exempt from the topic list. The second argument of expect names the
    // failing record.
    if (record.category !== 'apps') expect(topics, record.name).toContain(`${record.category}/${record.sub}`)
    if (record.kind === 'herramienta') expect(record.tab, record.name).toBeTruthy()
  }
})
