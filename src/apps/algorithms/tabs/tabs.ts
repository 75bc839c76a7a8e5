import type { AlgorithmsTab, TabContext } from './tab.ts'

/** The tabs that follow «Programa»; each is loaded when it is first opened. */
export const VIEWS: [id: string, label: string, create: (context: TabContext) => Promise<AlgorithmsTab>][] = [
  ['trace', 'Traza', async (context) => (await import('./trace.ts')).createTraceTab(context)],
  ['tables', 'Tablas', async (context) => (await import('./tables.ts')).createTablesTab(context)],
  ['flow', 'Diagrama', async (context) => (await import('./flow.ts')).createFlowTab(context)],
  ['python', 'Python', async (context) => (await import('./python.ts')).createPythonTab(context)],
]
