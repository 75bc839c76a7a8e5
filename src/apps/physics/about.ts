import { inTabOrder } from './registry.ts'

/** What the catalog and the help say of a tab: the default export of its `about.ts`. */
export interface AboutTab {
  /** For the catalog: what can be seen and worked out there. */
  description: string
  /** Other words that a student would look for. */
  aliases: readonly string[]
  /** For the help: what is not seen at a glance. */
  tip: string
}

export const ABOUT_TABS = inTabOrder(
  import.meta.glob<AboutTab>('./tabs/*/about.ts', { eager: true, import: 'default' }),
)
