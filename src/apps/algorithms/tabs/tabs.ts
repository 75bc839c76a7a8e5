import type { AlgorithmsTab, TabContext } from './tab.ts'

/** The tabs that follow «Programa»; each is loaded when it is first opened. */
export const VIEWS: [id: string, label: string, create: (context: TabContext) => Promise<AlgorithmsTab>][] = [
  ['flow', 'Diagrama', async (context) => (await import('./flow.ts')).createFlowTab(context)],
]
