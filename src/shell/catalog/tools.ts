import type { CatalogRecord } from './sources.ts'

/** Writes the records of an app's tools on one topic. `aliases` are the other words that find a tool. */
export const toolsOn =
  (category: string, sub: string) =>
  (
    tab: string,
    name: string,
    signature: string,
    description: string,
    ...aliases: string[]
  ): CatalogRecord => ({
    kind: 'herramienta',
    category,
    sub,
    tab,
    name,
    signature,
    description,
    aliases,
  })
