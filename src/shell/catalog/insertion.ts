import type { BusEvents } from '../bus.ts'
import type { CatalogEntry } from './sources.ts'

/** `insert` puts an entry where the user can go on writing, `example` has its example computed. */
export type InsertionMode = 'insert' | 'example'

type Payload = { latex: string } | { text: string }

type PlannedEvent =
  { event: 'cas:input'; payload: BusEvents['cas:input'] } | { event: 'calc:insert'; payload: Payload }

/** Where a choice in the catalog goes. The shell carries it out. */
export type InsertionPlan =
  | { via: 'open'; open: string; tab?: string | undefined }
  | ({ via: 'event'; open: string } & PlannedEvent)
  /** Into the field in use in the open app; without one, as the event. */
  | ({ via: 'field'; open: string; latex?: string; text?: string } & PlannedEvent)
  | { via: 'field'; open: string; latex?: undefined; text: string }

export function insertionPlan(
  entry: CatalogEntry,
  app: string | null | undefined,
  mode: InsertionMode = 'insert',
  /** What somebody has written in the line in use, or selected there. */
  written = '',
): InsertionPlan {
  const { kind, example, latex } = entry
  if (entry.isOwn) return { via: 'field', open: entry.app, text: `${entry.name}(` }
  if (kind === 'app' || kind === 'herramienta' || !example)
    return { via: 'open', open: entry.app, tab: entry.tab }
  if (entry.app === 'cas') {
    const command = latex && { latex, text: plainTemplate(entry) }
    const payload =
      mode === 'insert' ? { expr: example, insert: true, ...(command && { command }) } : { expr: example }
    const inCas = { open: 'cas', event: 'cas:input', payload } as const
    const isElsewhere = app && app !== 'cas' && app !== 'calculator'
    const template = isElsewhere
      ? example.startsWith(DERIVATIVE.text) && DERIVATIVE
      : written && latex && { latex }
    return mode === 'insert' && template
      ? { via: 'field', ...template, ...inCas }
      : { via: 'event', ...inCas }
  }
  const payload = payloadFor(entry, example, mode)
  const calculator = { open: 'calculator', event: 'calc:insert', payload } as const
  if (!app || app === 'calculator') return { via: 'event', ...calculator }
  return { via: 'field', ...payload, ...calculator }
}

/** What a plain field gets where a formula has a template: the name of a function, a sign, or how a definition begins. */
export function plainTemplate({ name, signature }: CatalogEntry): string {
  if (signature.includes(` ${name} `)) return ` ${name} `
  const definition = signature.startsWith(`${name} `) && /^.*=/.exec(signature)?.[0]
  return definition || name + (signature.startsWith(`${name}(`) ? '(' : '')
}

/** The one command of the algebra engine that formulas everywhere may have: what its key writes. */
const DERIVATIVE = { latex: '\\frac{d}{dx}\\left(#0\\right)', text: 'diff(' }

/** Whoever inserts a function has numbers of their own. */
function payloadFor({ kind, name, latex }: CatalogEntry, example: string, mode: InsertionMode): Payload {
  if (mode === 'example' || example === `${name}()`) return { text: example }
  if (kind === 'constante' && !latex) return { text: name }
  return { latex: latex ?? `\\operatorname{${name}}\\left(#0\\right)` }
}
