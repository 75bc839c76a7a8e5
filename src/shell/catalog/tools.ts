import type { CatalogRecord } from './sources.ts'

/** How an app describes itself. `aliases` are the other words that find it, between commas; `functions`, those that it knows. */
export const describeApp = (description: string, aliases: string, functions?: string): CatalogRecord => ({
  kind: 'app',
  description,
  aliases: aliases.split(', '),
  functions,
})

/** Writes the records of an app's tools on one topic; `aliases` as above. */
export const toolsOn =
  (category: string, sub: string) =>
  (tab: string, name: string, signature: string, description: string, aliases = ''): CatalogRecord => ({
    kind: 'herramienta',
    category,
    sub,
    tab,
    name,
    signature,
    description,
    aliases: aliases.split(', ').filter(Boolean),
  })
