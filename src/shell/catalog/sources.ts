import type { HomeAreaId } from '../areas.ts'

type CatalogKind = 'funcion' | 'comando' | 'constante' | 'herramienta' | 'app'

/** Something that the user can type or open. */
export interface CatalogEntry {
  id: string
  /** What the user types, or the name of the app. */
  name: string
  kind: CatalogKind
  /** The app that handles the entry. */
  app: string
  /** The tab of that app where a tool is, as it is shown. */
  tab?: string
  /** A category of `topicTaxonomy` with one of its topics, or `apps` with a home area. */
  category: string
  sub: string
  /** The topic as it is shown. */
  area: string
  signature: string
  /** One paragraph. */
  description: string
  /** A complete line to try. */
  example?: string
  /** A template for formula fields, with the gaps of `insertTemplate`. */
  latex?: string
  aliases?: readonly string[]
  /** A function of the app's own language, which has no others. */
  isOwn?: true
  /** Of an app: the functions of other apps' formulas that its fields take, or `all`. Without it, those that have a curve. */
  functions?: string
}

/**
 * An entry as an app writes it: the default export of its `catalog.ts` is a list of these. What is left out follows
 * from the app's folder and from the topic. The one of kind `app` describes the app itself.
 */
export type CatalogRecord =
  | (Omit<CatalogEntry, 'id' | 'kind' | 'app' | 'area'> & {
      kind: Exclude<CatalogKind, 'app'>
      app?: string
      area?: string
    })
  | (Pick<CatalogEntry, 'description' | 'aliases' | 'functions'> & { kind: 'app'; sub?: HomeAreaId })

/** The apps' entries by the path of their file, `…/apps/<id>/catalog.ts`, to be loaded with the catalog. */
export type CatalogLoaders = Record<string, () => Promise<readonly CatalogRecord[]>>

let loaders: CatalogLoaders = {}

/** Called once at start, by the only module that knows the app folders. */
export function setCatalogLoaders(found: CatalogLoaders): void {
  loaders = found
}

export const catalogLoaders = (): CatalogLoaders => loaders
